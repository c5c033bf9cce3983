#include "client/frontend/rules/HouseRulesState.h"

#include "client/frontend/FrontendManager.h"
#include "client/frontend/rules/GameplayModifierUIEntry.h"
#include "client/input/InputController.h"
#include "client/session/MetaGame.h"
#include "client/session/PlayerSaveData.h"
#include "client/session/options/GameplayModifierSetupMP.h"
#include "client/ui/menus/ModalInput.h"
#include "client/ui/menus/ScreenName.h"
#include "localisation/StringTable.h"
#include "net/session/MultiplayerController.h"
#include "persistence/SaveGame.h"
#include "shell/states/StateMachine.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using MenuContext = GameplayModifierMenuContext;
using QuorvelEngine::GameMode;
using VantleCommon::InputController;
using VantleCommon::SaveGameCategory;

namespace {

const char* WarningIn(MenuContext context) {
    switch (context) {
        case MenuContext::MultiplayerLobby: return "OPTIONS_HOUSE_RULES_PROGRESSION_WARNING_MULTIPLAYER";
        case MenuContext::CustomGameLobby: return "OPTIONS_HOUSE_RULES_PROGRESSION_WARNING";
        default: return "UI_ACTIVE_HOUSE_RULES";
    }
}

}  // namespace

SAVED_MEMBERS_OF(HouseRulesState, GameplayModifierState, WarningLabel)

void HouseRulesState::StateEnter() {
    VantleCommon::SaveGameRuntime& store = *VantleCommon::SaveGame::Instance();
    if (store.GetBool(SaveGameCategory::Tutorial, PlayerSaveData::HasViewedHouseRulesMessageKey))
        return Setup();
    store.SetBool(SaveGameCategory::Tutorial, PlayerSaveData::HasViewedHouseRulesMessageKey, true);
    SceneObject().SetActive(false);
    const Vantle::WeakReference<HouseRulesState> screen = this;
    MetaGame::Instance()->ShowMessage("OPTIONS_HOUSE_RULES_FIRST_TIME_WARNING", [screen] {
        if (screen && screen->IsCurrentState()) screen->Setup();
    });
}

void HouseRulesState::Setup() { GameplayModifierState::StateEnter(); }

void HouseRulesState::StateUpdate() {
    GameplayModifierState::StateUpdate();
    // Where OK is the only way out, a gamepad's button for "back" leads there, too.
    const InputController& input = *InputController::Instance();
    if (input.IsController() && !HasBackItem() && !ModalInput::IsBlocking() &&
        InputController::Actions().Back().WasPressed())
        return StateBack();
    const bool isGuest = Context == MenuContext::MultiplayerLobby && !GameplayModifierSetupMP::MayChoose();
    const bool applies =
        Context != MenuContext::MultiplayerLobby || GameplayModifierSetupMP::Instance().IsCustomMultiplayer(
                                                        MetaGame::Instance()->Multiplayer().RoomLobbyType());
    WarningLabel->SceneObject().SetActive((applies || isGuest) && !Common::Platform::IsMobilePlatform());
    using VantleCommon::StringTable;
    const std::string warning = applies ? StringTable::Text(WarningIn(Context)) : "";
    WarningLabel->SetText(isGuest ? StringTable::Text("OPTIONS_HOUSE_RULES_HOST_DECIDES") + " " + warning
                                  : warning);
}

std::string HouseRulesState::Describe(const GameplayModifierUIEntry& entry) const {
    return entry.DescribeOptions();
}

// A master's changes reach the room as they are made, so there is nothing to go back on.
bool HouseRulesState::HasBackItem() const {
    return Context != MenuContext::MultiplayerLobby || !GameplayModifierSetupMP::MayChoose();
}

// A guest only reads, and has nothing to confirm.
void HouseRulesState::ConfigureNavigationItems() {
    const bool isGuest = Context == MenuContext::MultiplayerLobby && HasBackItem();
    if (!isGuest) AddOkItem();
}

void HouseRulesState::SetupDefaultValues() {
    for (GameplayModifierUIEntry* entry : Entries()) {
        if (Context == MenuContext::InGame)
            entry->SetDisplayValueToActiveInGameValue();
        else if (KeepsChoices)
            entry->SetDisplayValueToActiveLobbyValue(false);
        else if (Context != MenuContext::MultiplayerLobby)
            entry->SetToDefaultValue(GameMode::SingleplayerMatch);
        else if (GameplayModifierSetup::Of(true).TryGetSelectedOptionAsset(entry->GameplayModifier()))
            entry->SetDisplayValueToActiveLobbyValue(true);
        else
            entry->SetToDefaultValue(GameMode::PrivateMultiplayer);
    }
}

void HouseRulesState::OnValueChanged(GameplayModifierUIEntry* entry) {
    entry->SetGameplayModifierOption(IsMultiplayer());
    GameplayModifierState::OnValueChanged(entry);
}

void HouseRulesState::OnConfirmSelect() {
    if (Context == MenuContext::CustomGameLobby)
        return FrontendManager::StartOverSavedMatch([] { MetaGame::Instance()->StartCustomGame(); });
    ApplyToMatch();
    Leave();
}

void HouseRulesState::Leave() {
    if (Context == MenuContext::MultiplayerLobby)
        return void(StateMachine()->ChangeState(ScreenName("MultiplayerQueueState")));
    if (Context == MenuContext::CustomGameLobby)
        MetaGame::Instance()->DestroyGame(MetaGame::GameExitReason::EnterMultiplayerCustom);
    GameplayModifierState::Leave();
}

}  // namespace Veskaran::QuorvelVantle
