#include "client/frontend/FrontendManager.h"

#include "assets/economy/InventoryAssets.h"
#include "assets/economy/StoreAssets.h"
#include "client/frontend/FrontendNeighbours.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/session/HubLobby.h"
#include "client/session/HubParty.h"
#include "client/session/MatchAgain.h"
#include "client/session/MetaGame.h"
#include "client/session/PlayerSaveData.h"
#include "client/ui/menus/MessagePanel.h"
#include "data/GameDatabase.h"
#include "localisation/StringTable.h"
#include "persistence/SaveGame.h"
#include "services/account/Account.h"
#include "shell/app/App.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using namespace VantleCommon;

// What a match, the prologue or the loading screen has left for the menus to show.

bool FrontendManager::ProcessTransitions() {
    if (SaveGame::Instance()->IsLoading()) return false;
    FrontendStateMachine& screens = StateMachine();
    const Action toMainMenu = [&screens] { screens.ChangeToMainMenu(); };
    const auto take = [](bool& flag) { return std::exchange(flag, false); };

    if (ShouldShowMultiplayerEye) MultiplayerShowEye(true);
    const bool isStoreNext = ShowStoreOfferMessageOnLoad || IsMessageShowing() || StorePanel->IsOpen();
    if (!isStoreNext && take(ShowFirstSingleplayerPromptOnLoad)) {
        ShowPrompt(
            "UI_FIRST_SINGLEPLAYER_GAME", [] { MetaGame::Instance()->StartSingleplayerGame(); }, toMainMenu,
            "UI_YEAH", "UI_NOT_YET");
        return true;
    }
    // The player's friends wait in their room. Rewards and offers come when he is back in the menu.
    if (HubLobby::Instance().Take(HubLobby::Wish::ReturnToParty) && HubParty::Instance().HasParty()) {
        HubLobby::Instance().Play(QuorvelEngine::GameLobbyType::Private);
        return true;
    }
    if (MatchAgain::StartWished() || ProcessRewardItemTransition()) return true;
    if (take(ShowAFKKickStateOnLoad)) {
        ShowMessage("MP_MSG_AFK_KICKED", "", toMainMenu);
        return true;
    }
    if (const MatchLeftBehind match = HubParty::Instance().TakeMatchLeftBehind();
        match != MatchLeftBehind::None) {
        const bool goesOn = match == MatchLeftBehind::GoesOn;
        const Action toFriends = [toMainMenu] {
            HubLobby::Instance().Want(HubLobby::Wish::ReturnToParty);
            toMainMenu();
        };
        if (HubParty::Instance().HasParty())
            ShowPrompt(goesOn ? "MP_MSG_FRIENDS_WENT_ON" : "MP_MSG_FRIENDS_HAD_LEFT", toFriends, toMainMenu,
                       "MP_TO_NEXT_ROOM", "MP_TO_MENU");
        else
            ShowMessage(goesOn ? "MP_MSG_MATCH_WENT_ON" : "MP_MSG_MATCH_IS_OVER", "", toMainMenu);
        return true;
    }

    if (take(ShowMultiplayerShowGameReadyOnLoad)) MultiplayerShowGameReady();
    if (take(ShowDisconnectedStateOnLoad))
        HubParty::Instance().WasAmongStrangers()
            ? ShowPrompt(
                  "MP_LOST_LOADING_PUBLIC", [] { HubLobby::Instance().SearchOn(); }, toMainMenu,
                  "MP_SEARCH_ON", "MP_TO_MENU")
            : ShowMessage("MP_LOST_LOADING", "", toMainMenu);
    else if (take(ShowHeroSelectStateOnLoad))
        SingleplayerStartGame();
    else if (take(ShowMultiplayerQueueStateOnLoad))
        screens.ChangeTo("MultiplayerConnectState");
    else if (take(ShowPrologueSelectOnLoad))
        screens.ChangeTo("PrologueSelectState");
    else if (take(ShowCollectionOnLoad))
        screens.ChangeTo("InventoryState");
    else if (IsMessageShowing())
        return false;  // before anything is asked of the player, he reads what has happened to him
    else if (take(ShowRateWindowOnLoad))
        AskWhetherEnjoying();
    else if (take(ShowStoreOfferMessageOnLoad) && Account::Current().IsLoggedIn())
        ShowStoreOffer();
    else
        return false;
    return true;
}

bool FrontendManager::ProcessRewardItemTransition() const {
    const bool isAtRest =
        StateMachine().IsShowing("MainMenuState") || StateMachine().IsShowing("UnlockNotificationState");
    return isAtRest && !ModalInput::IsBlocking() && !StorePanel->IsOpen() && Rewards->ShowNextReward();
}

void FrontendManager::ShowStoreOffer() {
    const QuorvelEngine::GameDatabaseAssetId offer = MetaGame::Instance()->EndGameStoreOffer();
    const QuorvelEngine::InventoryAsset& item =
        *QuorvelEngine::GameDatabase::Lookup<QuorvelEngine::StoreItemAsset>(offer)->InventoryItemAsset();
    StoreOfferMessagePanel->TextLabel->SetText(StringTable::Text(
        "UI_STORE_OFFER_MESSAGE", item.LocalizedTitle(), item.PriceSoftCurrency.FinalPriceOrDefault()));
    StateMachine().ChangeTo("UnlockNotificationState");
    ShowStoreOfferMessagePanel("", [this, offer] {
        StateMachine().ChangeToMainMenu();
        ShowStore(offer);
    });
}

void FrontendManager::AskWhetherEnjoying() {
    if (Common::Platform::IsMobilePlatform())
        ShowPrompt(
            "UI_ENJOY_PROMPT", [this] { OnEnjoyingSelect(); }, [this] { OnNotEnjoyingSelect(); },
            "UI_ENJOY_YES", "UI_ENJOY_NO");
}

void FrontendManager::OnEnjoyingSelect() {
    const Action dismiss = [] { PlayerSaveData::Instance()->SetHasDismissedRateGameDialogue(true); };
    App::Instance()->OpenRateWindow(
        dismiss, [] { PlayerSaveData::Instance()->UpdateLastSnoozedRateGameDialogue(); }, dismiss);
}

void FrontendManager::OnNotEnjoyingSelect() {
    PlayerSaveData::Instance()->UpdateLastNotEnjoyingGame();
    ShowPrompt(
        "UI_FEEDBACK_PROMPT", [] { App::Instance()->OpenURL(BuildSetting("FeedbackURL")); }, nullptr,
        "UI_FEEDBACK_YES", "UI_FEEDBACK_NO");
}

}  // namespace Veskaran::QuorvelVantle
