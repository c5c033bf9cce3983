#include "client/hud/notices/prestige/PrestigeLeader.h"

#include "client/board/camera/CameraManager.h"
#include "client/creatures/KingController.h"
#include "client/hud/cards/draw/CardDrawMenu.h"
#include "client/hud/notices/prestige/PrestigeLeaderSlot.h"
#include "client/hud/overlay/OverlayUI.h"
#include "client/hud/shelf/HeroShelfController.h"
#include "client/hud/shelf/UIHeartDisplayPanel.h"
#include "client/hud/tooltips/StatLabel.h"
#include "client/input/InputController.h"
#include "client/match/GameController.h"
#include "client/match/PauseManager.h"
#include "client/match/ReadingTime.h"
#include "common/core/Platform.h"
#include "common/core/Time.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/king/King.h"
#include "localisation/StringTable.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;
using VantleCommon::StringTable;

using SlotType = PrestigeLeaderSlot::SlotType;
using VantleCommon::InputController;

SAVED_MEMBERS(PrestigeLeader, DayHeading, PanelBackgroundSprite, KingDetails, DayHeadingLabel, KingHearts,
              LeaderSlots, SlotSpacing, LeaderPanelAppearanceTime, DelayBetweenSlots,
              DayLabelAppearanceConfig, DayLabelDisappearanceConfig, DailyPrestigeSound)
SAVED_MEMBERS(PlayerSummaryButton, Summary)

namespace {
bool ShowsTheLeader(const PrestigeLeaderSlot& slot) {
    return slot.Player() == BaseGame::Instance()->PrestigeLeader();
}
}

void PrestigeLeader::OnWake() {
    _messageRegister.Add<KingController::Message::ShowDawnSummary>(this, &PrestigeLeader::ShowDawnSummary);
}

bool PrestigeLeader::InteractionEnabled() {
    const bool isPlaying =
        BaseGame::HasInstance() && BaseGame::Instance()->State() == QuorvelEngine::GameState::Play;
    return isPlaying && !Time::Paused() && !CardDrawMenu::IsDrawing() &&
           !OverlayUI::Instance()->IsPauseMenuActive() &&
           !CameraManager::Instance()->EncounterRenderingEnabled();
}

// Only a new press opens it: a key that was held through a dawn or a fight doesn't.
void PrestigeLeader::OnUpdate() {
    const bool isAsked =
        InputController::Actions().ShowSummaryPanel().IsPressed() || _shouldShowViaPlayerSummaryButton;
    const bool wasAsked = std::exchange(_isSummaryPanelButtonPressed, isAsked);
    if (IsDisplayingDawnSummary()) return;
    const bool shouldShow = isAsked && InteractionEnabled() && InputController::Instance()->KeysEnabled();
    const bool isMeantForShelf =
        HeroShelfController::HasInstance() && HeroShelfController::Instance()->OffersPlayerOverlay();
    if (shouldShow && !wasAsked && !isMeantForShelf) ShowPrestigeSlotsWithoutAnimation();
    if (!shouldShow && _openedFromPlayerInput) HidePrestigeSlotsWithoutAnimation();
}

std::vector<PrestigeLeaderSlot*> PrestigeLeader::FillSlots() {
    std::vector<PrestigeLeaderSlot*> filled;
    for (Player* player : BaseGame::Instance()->PlayersInTurnOrder()) {
        if (filled.size() == LeaderSlots.size()) break;
        PrestigeLeaderSlot* slot = filled.emplace_back(LeaderSlots[filled.size()]);
        slot->SceneObject().SetActive(true);
        slot->UpdateSlotDetails(*player, PrestigeLeaderSlot::BannerMessageType::PrestigeLeader);
        slot->ResetToHiddenForShowTweens();
    }
    float x = -SlotSpacing * float(filled.size() - 1) / 2;
    for (PrestigeLeaderSlot* slot : filled) {
        slot->Transform().SetLocalPosition({x, slot->Transform().LocalPosition().y, 0});
        x += SlotSpacing;
    }
    return filled;
}

void PrestigeLeader::UpdateKingDetails() {
    const King* king = BaseGame::Instance()->King();
    KingDetails->SceneObject().SetActive(king != nullptr);
    if (!king) return;
    StatLabel::FollowAll(KingDetails->SceneObject(), king);
    KingHearts->SetupHearts(king->CreatureStats());
}

void PrestigeLeader::ShowPrestigeSlotsWithoutAnimation() {
    _openedFromPlayerInput = true;
    _clearView = GameController::Instance()->WorldToolTipBlocks.Take();
    PanelBackgroundSprite->SetAlpha(1);
    KingDetails->SetAlpha(1);
    UpdateKingDetails();
    for (PrestigeLeaderSlot* slot : FillSlots())
        slot->DisplayWithoutAnimation(SlotType::Summary, ShowsTheLeader(*slot));
}

void PrestigeLeader::HidePrestigeSlotsWithoutAnimation() {
    _openedFromPlayerInput = _shouldShowViaPlayerSummaryButton = false;
    PanelBackgroundSprite->SetAlpha(0);
    KingDetails->SetAlpha(0);
    _clearView.Release();
    for (PrestigeLeaderSlot* slot : LeaderSlots) slot->SceneObject().SetActive(false);
    Events::PrestigeSlotsHidden.Raise();
}

void PrestigeLeader::ShowDawnSummary(TransactionPtr onCompleteTransaction) {
    _dayPhaseStartTweenChain.Stop();
    _dawn.Hold(std::move(onCompleteTransaction));
    if (_openedFromPlayerInput) HidePrestigeSlotsWithoutAnimation();
    _clearView = GameController::Instance()->WorldToolTipBlocks.Take();
    _floor = GameController::Instance()->Floor.Take();
    DayHeadingLabel->SetText(StringTable::Text("PRESTIGELEADER_DAWN", BaseGame::Instance()->DayIndex() + 1));
    UpdateKingDetails();

    const Tween appearance = Tween::Sequence(this), disappearance = Tween::Sequence(this);
    for (size_t i = 0; PrestigeLeaderSlot * slot : FillSlots()) {
        appearance.Insert(float(i) * DelayBetweenSlots,
                          slot->AppearanceTween(SlotType::Summary, ShowsTheLeader(*slot), true));
        disappearance.Insert(float(LeaderSlots.size() - ++i) * DelayBetweenSlots, slot->DisappearanceTween());
    }
    const auto fadeIn = [this](Vantle::UIWidget* part) {
        return DayLabelAppearanceConfig.Play(part).Alpha(1);
    };
    const auto fadeOut = [this](Vantle::UIWidget* part) {
        return DayLabelDisappearanceConfig.Play(part).Alpha(0);
    };

    DailyPrestigeSound.PlayOneShot();
    _dayPhaseStartTweenChain = Tween::Sequence(this)
                                   .Append(fadeIn(DayHeading))
                                   .Append(fadeIn(PanelBackgroundSprite))
                                   .Append(fadeIn(KingDetails))
                                   .Append(appearance)
                                   .AppendDelay(ReadingTime(LeaderPanelAppearanceTime))
                                   .Append(fadeOut(DayHeading))
                                   .Append(disappearance)
                                   .Append(fadeOut(KingDetails))
                                   .Append(fadeOut(PanelBackgroundSprite))
                                   .OnComplete([this] {
                                       HidePrestigeSlotsWithoutAnimation();
                                       _floor.Release();
                                       _dawn.Complete();
                                   });
}

void PlayerSummaryButton::OnStart() {
    if (!Common::Platform::IsMobilePlatform()) return SceneObject().SetActive(false);
    SceneObject().Component<Vantle::UIButton>()->Clicked.Add(Summary.Target(),
                                                             &PrestigeLeader::OnPlayerSummaryClicked);
}

void PlayerSummaryButton::OnUpdate() {
    const bool isShown = PrestigeLeader::InteractionEnabled() && !PauseManager::Instance()->BlurEnabled();
    if (std::exchange(_isShown, isShown) != isShown)
        SceneObject().Notify(isShown ? "OnShow" : "OnHide", Vantle::Reach::Own);
}

}  // namespace Veskaran::QuorvelVantle
