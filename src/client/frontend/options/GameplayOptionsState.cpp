#include "client/frontend/options/GameplayOptionsState.h"

#include "client/frontend/options/VolumeSliders.h"
#include "client/frontend/rules/GameplayModifierUIEntry.h"
#include "client/session/options/OptionsController.h"
#include "client/ui/menus/ScreenName.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "client/ui/menus/UISideScrollingList.h"
#include "shell/app/App.h"
#include "shell/app/AppAccount.h"
#include "shell/states/StateMachine.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::GameMode;

SAVED_MEMBERS_OF(MobileOptionsState, GameplayModifierState, Volumes, BatterySaverList)

void GameplayOptionsState::SetupDefaultValues() {
    const GameMode mode = CurrentGameMode();
    const bool showsTheMatch = Context == GameplayModifierMenuContext::InGame &&
                               (mode == GameMode::PrivateMultiplayer || mode == GameMode::PublicMultiplayer ||
                                mode == GameMode::Prologue);
    for (GameplayModifierUIEntry* entry : Entries())
        showsTheMatch ? entry->SetDisplayValueToActiveInGameValue()
                      : entry->SetDisplayValueToSavedValue(mode);
}

void GameplayOptionsState::OnConfirmSelect() {
    StoreOptions();
    Message::GameplayOptionChanged::Send();
    Leave();
}

// A greyed row shows the match's choice, which isn't the player's own.
void GameplayOptionsState::StoreOptions() const {
    for (const GameplayModifierUIEntry* entry : Entries())
        if (const auto* option = entry->GetSelectedOptionAsset(); option && entry->InteractionEnabled())
            OptionsController::Instance()->SetGameplayOption(entry->GameplayModifier(), *option);
    ApplyToMatch();
}

void MobileOptionsState::StateEnter() {
    Volumes->Begin();
    GameplayOptionsState::StateEnter();
    Volumes->Changed.Add(this, &MobileOptionsState::OnVolumeChanged);
    _initialBatterySaver = OptionsController::Instance()->BatterySaverEnabled();
    BatterySaverList->AddItem("UI_ON", true);
    BatterySaverList->AddItem("UI_OFF", false);
    BatterySaverList->SetCurrentItemForValue(_initialBatterySaver);
    BatterySaverList->OnSelectPrevious.Add(this, &MobileOptionsState::OnBatterySaverChanged);
    BatterySaverList->OnSelectNext.Add(this, &MobileOptionsState::OnBatterySaverChanged);
}

void MobileOptionsState::StateExit() {
    StoreOptions();
    Volumes->Save();
    Volumes->FadeSamples();
    GameplayOptionsState::StateExit();
}

void MobileOptionsState::RevertToDefaultValues() {
    Volumes->Undo();
    BatterySaverList->SetCurrentItemForValue(_initialBatterySaver);
    OnBatterySaverChanged();
    GameplayOptionsState::RevertToDefaultValues();
}

bool MobileOptionsState::CheckOtherDefaultValues() const { return Volumes->IsUnchanged(); }

void MobileOptionsState::OnBatterySaverChanged() {
    OptionsController::Instance()->SetBatterySaverEnabled(BatterySaverList->GetCurrentItemValue<bool>());
}

void MobileOptionsState::ConfigureNavigationItems() {
    if (Context != GameplayModifierMenuContext::Frontend) return;
    const auto addWayTo = [this](ScreenName screen, const char* label, UINavigationItemAlignment alignment) {
        UINavigationPanel::Instance()->AddMouseKeyboardTouchButton(
            label, [this, screen] { StateMachine()->ChangeState(screen); }, alignment);
    };
    addWayTo("LanguageSelectState", "OPTIONS_LANGUAGE", UINavigationItemAlignment::Center);
    if (VantleCommon::App::Instance()->Account().IsLoggedIn())
        addWayTo("AccountInfoState", "UI_ACCOUNT_INFO", UINavigationItemAlignment::Center);
    else
        addWayTo("AccountSelectState", "UI_GDPR_GO_ONLINE", UINavigationItemAlignment::Center);
    addWayTo("CreditsState", "Vsk", UINavigationItemAlignment::Right);
}

}  // namespace Veskaran::QuorvelVantle
