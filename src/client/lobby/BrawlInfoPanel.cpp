#include "client/lobby/BrawlInfoPanel.h"

#include "assets/GameplayModifierAssets.h"
#include "assets/MetaGameAssets.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/session/Lobby.h"
#include "client/session/options/GameplayModifierSetupMP.h"
#include "client/ui/UILabel.h"
#include "client/ui/UIShowHideTween.h"
#include "common/core/Platform.h"
#include "stage/tween/UITweener.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/controls/UIButton.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::InputController;

SAVED_MEMBERS(BrawlInfoPanel, BrawlInfoRoot, CloseButton, BrawlInfoControllerIcon, ShowHideTween,
              BrawlLogoBanner, BrawlTitleBanner, BrawlLogoTitle, BrawlTitle, BrawlDescription,
              BrawlTitleLogoAnchor, RuleList, RuleEntry, BrawlLogoAnchor, RuleDarkening,
              ClickToCloseShowHideTween)

void BrawlInfoPanel::OnWake() {
    BrawlInfoRoot->Clicked.Add(this, &BrawlInfoPanel::ToggleBrawlInfo);
    CloseButton->Clicked.Add(this, &BrawlInfoPanel::HideBrawlInfo);
    RuleDarkening->Clicked.Add(this, &BrawlInfoPanel::HideBrawlInfo);
    InputController::Events::OnBackPressed.Add(this, &BrawlInfoPanel::OnBackPressed);
    Lobby::Events::CountdownStart.Add(this, &BrawlInfoPanel::HideBrawlInfo);
}

// The gamepad's button opens the panel only on the room's screen, and has another use elsewhere.
void BrawlInfoPanel::OnUpdate() {
    BrawlInfoControllerIcon->SetActive(
        BrawlInfoRoot->SceneObject().ActiveSelf() && FrontendManager::HasInstance() &&
        !ModalInput::IsBlocking() &&
        FrontendManager::Instance()->StateMachine().IsShowing("MultiplayerQueueState"));
}

void BrawlInfoPanel::RefreshBrawl() {
    const auto& brawl = GameplayModifierSetupMP::Instance();
    const bool isBrawl = Lobby::Session().DesiredLobbyType == QuorvelEngine::GameLobbyType::PublicEvent &&
                         brawl.HasBrawlHouseRules() && brawl.BrawlBranding();
    BrawlInfoRoot->SceneObject().SetActive(isBrawl);
    if (!isBrawl) return HideBrawlInfo();
    BrawlLogoBanner->SetSprite(brawl.BrawlBranding()->SmallBannerSprite);
    BrawlLogoTitle->SetText(FrontendManager::BrawlTitle());
    ShowLogo(brawl.BrawlBranding()->LargeLogoPrefab);
}

void BrawlInfoPanel::ShowLogo(const std::string& logoTemplate) {
    if (std::exchange(_logoTemplate, logoTemplate) == logoTemplate) return;
    if (_logo) Vantle::World::Destroy(*_logo);
    _logo = Vantle::Prefab(logoTemplate).Instantiate(BrawlLogoAnchor);
}

void BrawlInfoPanel::ToggleBrawlInfo() { ShowHideTween->IsVisible ? HideBrawlInfo() : ShowBrawlInfo(); }

void BrawlInfoPanel::ShowBrawlInfo() {
    if (ShowHideTween->IsVisible || Lobby::Session().IsPrivateAndFull()) return;
    if (FrontendManager::HasInstance()) FrontendManager::Instance()->CloseStore();
    FillPage();
    ShowHideTween->Show();
    ShowHideTween->GetShowTweens().at(0)->AddOnFinished([this] { ShowClickToClose(); });
    _input.Block();
}

void BrawlInfoPanel::HideBrawlInfo() {
    if (!ShowHideTween->IsVisible) return;
    HideClickToClose();
    ShowHideTween->Hide();
    _input.Release();
}

void BrawlInfoPanel::ShowClickToClose() {
    if (!ShowHideTween->IsVisible || InputController::Instance()->IsController()) return;
    ClickToCloseShowHideTween->SceneObject().Component<UILabel>()->SetText(
        Common::Platform::IsMobilePlatform() ? "UI_TAP_TO_CLOSE" : "UI_CLICK_TO_CLOSE");
    ClickToCloseShowHideTween->Show();
}

void BrawlInfoPanel::HideClickToClose() { ClickToCloseShowHideTween->Hide(); }

void BrawlInfoPanel::OnBackPressed(InputController::BackButtonEvent& event) {
    if (ShowHideTween->IsVisible && !ModalInput::IsCovered() && event.Consume()) HideBrawlInfo();
}

void BrawlInfoPanel::FillPage() {
    for (Vantle::SceneObject* part : std::exchange(_pageParts, {}))
        if (part) Vantle::World::Destroy(*part);

    const auto& rules = GameplayModifierSetupMP::Instance();
    const QuorvelEngine::BrawlBrandingAsset& branding = *rules.BrawlBranding();
    BrawlTitleBanner->SetSprite(branding.LargeBannerSprite);
    BrawlTitle->SetText(FrontendManager::BrawlTitle());
    BrawlDescription->SetText(branding.Description);
    _pageParts.emplace_back(Vantle::Prefab(branding.LargeLogoPrefab).Instantiate(BrawlTitleLogoAnchor));

    for (const auto* modifier : rules.ModifiersOfType(QuorvelEngine::GameplayModifierType::HouseRule)) {
        const auto forced = rules.BrawlHouseRuleOverrides().find(modifier);
        if (forced == rules.BrawlHouseRuleOverrides().end()) continue;
        Vantle::SceneObject* entry = _pageParts.emplace_back(RuleEntry.Instantiate(RuleList));
        const std::vector<UILabel*> labels = entry->ComponentsBelow<UILabel>();
        labels.at(0)->SetText(Common::Format("{0} - {1}",
                                             QuorvelEngine::AssetTexts::Get(modifier->NameStringTableId()),
                                             QuorvelEngine::AssetTexts::Get(forced->second->OptionName)));
        labels.at(1)->SetText(forced->second->Description);
    }
}

}  // namespace Veskaran::QuorvelVantle
