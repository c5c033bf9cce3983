#include "client/frontend/MainMenuState.h"

#include "assets/CardAssets.h"
#include "assets/MetaGameAssets.h"
#include "client/frontend/FrontendNeighbours.h"
#include "client/frontend/gallery/CardPages.h"
#include "client/fx/ParticleSystemController.h"
#include "client/session/MetaGame.h"
#include "client/session/PlayerSaveData.h"
#include "client/session/options/GameplayModifierSetupMP.h"
#include "client/ui/localised/TimeLeft.h"
#include "client/ui/menus/UILabelButton.h"
#include "client/ui/menus/UILabelButtonMenu.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "localisation/StringTable.h"
#include "services/account/Account.h"
#include "services/inventory/Inventory.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;

// The badges on the main menu's entries: the prologue's progress, new cards, and the brawl with its
// countdown.

namespace {

constexpr int PrologueActCount = 4;

void Pulse(ParticleSystemController* particles, bool isOn) {
    if (particles) isOn ? particles->Play() : particles->StopAndClear();
}

}  // namespace

// Until an act is completed the way to the prologue pulses.
void MainMenuState::ShowPrologueProgress(bool isGroupOpen) {
    int completed = 0;
    for (int act = 0; act < PrologueActCount; ++act)
        completed += PlayerSaveData::Instance()->CheckPrologueActCompleted(QuorvelEngine::PrologueAct(act));
    const bool beckons = completed == 0;
    Pulse(SinglePlayerPulseParticles, beckons && !isGroupOpen);
    Pulse(ProloguePulseParticles, beckons && isGroupOpen);
    PrologueProgressLabel->SetText(completed > 0 && completed < PrologueActCount
                                       ? Common::Format("{0}/{1}", completed, PrologueActCount)
                                       : "");
}

void MainMenuState::OnRefreshCardGalleryNewIcon() const {
    NewCardsInGallery->SetActive(HasNewCard(
        QuorvelEngine::GameDatabase::Instance()->GetDerivedAssets<const QuorvelEngine::CardAsset>()));
}

bool MainMenuState::HasBrawl() {
    return MeetsStrangers() && GameplayModifierSetupMP::Instance().HasBrawlHouseRules();
}

void MainMenuState::OnBrawlHouseRulesUpdated() {
    const auto& brawl = GameplayModifierSetupMP::Instance();
    const bool hasRules = HasBrawl();
    if (const auto title =
            StringTable::Instance()->TryGetText(GameplayModifierSetupMP::BrawlTitleStringTableId))
        MultiplayerPublicEventButton->Label->SetText(std::string(*title));

    const QuorvelEngine::BrawlBrandingAsset* branding = hasRules ? brawl.BrawlBranding() : nullptr;
    if (hasRules && !branding) return Log::Error("OnBrawlHouseRulesUpdated: Missing BrawlBrandingAsset");
    constexpr Vector3 BesideLabel{104, 0, 0};
    if (_brawlModeParticles) World::Destroy(_brawlModeParticles->SceneObject());
    _brawlModeParticles =
        branding ? ParticleSystemController::Create(branding->HighlightParticles,
                                                    &MultiplayerPublicEventButton->Transform(), BesideLabel)
                 : nullptr;
    if (branding) BrawlModeIcon->SetSprite(branding->SmallLogoSprite);
    MultiplayerPublicEventTimer->SetColor(branding ? branding->TimerColor : Color{0.5f, 0.5f, 0.5f, 1});
    if (IsCurrentState()) {
        Tween::To(BrawlModeIcon->Transform(), 0.3f)
            .Scale(hasRules ? 1.f : 0.f)
            .Ease(hasRules ? EaseType::BackOut : EaseType::BackIn);
        ShowBrawlHighlight(RightMenu->CurrentOpenSubMenu() == MultiplayerButton);
    }
    RefreshBrawlTimer();
}

void MainMenuState::ShowBrawlHighlight(bool isGroupOpen) const { Pulse(_brawlModeParticles, isGroupOpen); }

std::string MainMenuState::FormatBrawlCountdown(long seconds) {
    if (seconds >= 60) return TimeLeftText(std::chrono::seconds(seconds));
    return seconds >= 1 ? StringTable::Text("UI_TIME_SECONDS", seconds) : "";
}

void MainMenuState::RefreshBrawlTimer() const {
    const long seconds = GameplayModifierSetupMP::Instance().NextBrawlUpdate() - std::time(nullptr);
    const std::string left = HasBrawl() ? FormatBrawlCountdown(seconds) : "";
    MultiplayerPublicEventTimer->SetText(left.empty() ? "" : StringTable::Text("MAINMENU_BRAWL_LEFT", left));
}

Routine MainMenuState::RefreshBrawlTimerCoroutine() {
    while (true) {
        RefreshBrawlTimer();
        co_await Seconds(60);
    }
}

// The player may have earned or spent something there. An open store asks by itself.
Routine MainMenuState::FollowOtherDevices() {
    while (true) {
        auto* inventory = MetaGame::Instance()->Service<Inventory>();
        if (inventory && Account::Current().IsLoggedIn() && !FrontendStore::Get().IsOpen())
            inventory->StartRoutine(inventory->LoadCoroutine());
        co_await Seconds(60);
    }
}

}  // namespace Veskaran::QuorvelVantle
