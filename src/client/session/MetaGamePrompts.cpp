// The hub's messages to the player, and how it follows online play from screen to screen.

#include "assets/MetaGameAssets.h"
#include "client/session/ConnectionLoss.h"
#include "client/session/FriendsServer.h"
#include "client/session/HubLobby.h"
#include "client/session/HubParty.h"
#include "client/session/MetaGame.h"
#include "client/ui/menus/Flight.h"
#include "client/ui/menus/PromptPanel.h"
#include "common/logging/Log.h"
#include "common/saving/JsonText.h"
#include "engine/combat/Combat.h"
#include "engine/core/BaseGame.h"
#include "localisation/StringTable.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/session/MultiplayerController.h"
#include "net/session/states/SearchStates.h"
#include "services/ranks/PlayerRanking.h"
#include "shell/app/App.h"
#include "vantle/scene/Application.h"

namespace Veskaran::QuorvelVantle {
namespace {

using Vantle::World;
using VantleCommon::App;
using VantleCommon::StringTable;

std::string PenaltyText(const char* key) {
    return StringTable::Text(key, MultiplayerController::TimePenaltyForQuittingGame);
}

// Whether the match is decided. Leaving it then harms nobody, and loses nothing.
bool IsMatchOver() {
    const QuorvelEngine::BaseGame* game = QuorvelEngine::BaseGame::Instance();
    return game && game->IsDecided();
}

// For a question about leaving the match.
void CancelOnceMatchIsOver() {
    if (PromptPanel::HasInstance()) PromptPanel::Instance()->CancelOnce(&IsMatchOver);
}

bool IsInMatchWithOthers() {
    const MultiplayerController& session = MetaGame::Instance()->Multiplayer();
    return !IsMatchOver() && (session.IsInPlayerSelectionState() || session.IsInGameState());
}

// Whether leaving now would spoil the match for strangers. Computer players don't count.
bool WouldLetStrangersDown() {
    const MetaGame& hub = *MetaGame::Instance();
    return !hub.IsSinglePlayer && IsInMatchWithOthers() && hub.Multiplayer().IsPublic() &&
           hub.Multiplayer().NumHumanPlayers() > 1;
}

// The question names what leaving costs, if it costs anything.
std::string WithPriceOfLeaving(const std::string& question) {
    return VantleCommon::PlayerRanking::IsAtStake() ? StringTable::Text("UI_ASK_LEAVE_PRICE", question)
                                                    : question;
}

// Whether the fight's own sign tells that a rival is silent. The general sign would cover his name there.
bool DoesFightTellOfSilence() {
    const QuorvelEngine::BaseGame* game = QuorvelEngine::BaseGame::Instance();
    return game && game->Combat()->LocalPlayerInCombat() && !SecondsOfOwnSilenceLeft();
}

void LeaveQueue() {
    if (auto* frontend = World::Find<FrontendScreen>()) frontend->MultiplayerLeaveQueue();
}

// Whether the room with the typed code doesn't exist, or takes nobody in.
bool HasWrongCode(VantleCommon::NetworkErrorCode error) {
    using enum VantleCommon::NetworkErrorCode;
    return dynamic_cast<const JoinRoomState*>(MetaGame::Instance()->Multiplayer().CurrentState()) &&
           (error == RoomDoesNotExist || error == RoomFull || error == RoomClosed);
}

// Asks for another code. Meanwhile the player is back in his own room. If his friend joins him there, the
// question closes.
Vantle::Routine OfferAnotherCode(std::string message, std::shared_ptr<void> showing) {
    co_await Vantle::Seconds(0.1f);
    if (PromptPanel::HasInstance()) PromptPanel::Instance()->Dismiss();
    MetaGame::Instance()->StartMultiplayer();
    showing.reset();
    const auto hasCompany = [before = 0]() mutable {  // himself, and friends who have stayed there
        const int now = MetaGame::Instance()->Multiplayer().NumHumanPlayers();
        if (before == 0) before = now;
        return now > before;
    };
    const auto tryAgain = [] { HubLobby::Instance().Want(HubLobby::Wish::TypeCode); };
    MetaGame::Instance()->ShowPrompt(message, tryAgain, nullptr, "MP_TRY_AGAIN");
    if (PromptPanel::HasInstance()) PromptPanel::Instance()->CancelOnce(hasCompany);
}

void OnGetBrawlHouseRulesSuccess(const std::string& functionResult) {
    if (functionResult.empty()) return;
    QuorvelEngine::BrawlRulesData rules;
    Common::ObjectRegion none;
    std::string error;
    const bool isRead = Common::FromJson(functionResult, rules, none, error);
    Log::CheckError(LogTag::None, isRead, "The brawl's house rules can't be read: {0}", error);
    MetaGame::Message::BrawlHouseRules::Send(isRead ? &rules : nullptr);
}

void OnPlayFabError(const std::string& error) { Log::Error("{0}", error); }

}  // namespace

bool MetaGame::IsInFrontendScene() { return App::LoadedLevelName() == Scenes::Frontend; }

void MetaGame::ShowPrompt(const std::string& text, Action onOK, Action onCancel, const std::string& okText,
                          const std::string& cancelText) {
    if (HubScreen* screen = World::Find<HubScreen>())
        return screen->ShowPrompt(text, std::move(onOK), std::move(onCancel), okText, cancelText);
    // The loading screen has only the box of the prompt.
    if (!PromptPanel::HasInstance()) return;
    PromptPanel& prompt = *PromptPanel::Instance();
    prompt.Show(text, okText, cancelText, std::move(onOK), std::move(onCancel),
                [&prompt] { Flight().FlyOut(prompt.Transform()); });
    Flight().FlyIn(prompt.Transform());
}

void MetaGame::ShowMessage(const std::string& text, Action onOK) {
    if (HubScreen* screen = World::Find<HubScreen>())
        screen->ShowMessage(text, "", std::move(onOK));
    else if (onOK)
        onOK();
}

// Leaving.

void MetaGame::ShowPromptLeaveMultiplayer(Action onOK, Action onCancel) {
    const MultiplayerController& session = Multiplayer();
    if (WouldLetStrangersDown())
        ShowPromptLeaveMultiplayerPenalty(onOK, onCancel);
    else if ((IsSinglePlayer && !IsMatchOver()) || IsInMatchWithOthers())
        ShowPromptSingleplayerExit(onOK, onCancel);
    else if (session.IsMatchmaking() && (session.IsPublic() || session.NumHumanPlayers() > 1))
        ShowPromptLeaveMatchmaking(onOK, onCancel);
    else if (onOK)
        onOK();
}

void MetaGame::ShowPromptLeaveMatchmaking(Action onOK, Action onCancel) {
    ShowPrompt(StringTable::Text("UI_ASK_LEAVE_MATCHMAKING"), onOK, onCancel, "UI_ASK_LEAVE_MATCHMAKING_OK",
               "UI_ASK_LEAVE_MATCHMAKING_CANCEL");
}

// A match alone may pass the time until the friends' match is launched. A player who isn't ready for that one
// would keep his friends waiting, so he leaves their room.
void MetaGame::ShowPromptPlayAlone(Action start) {
    MultiplayerController& session = Multiplayer();
    const VantleCommon::NetworkPlayerPtr self = session.LocalNetworkPlayer();
    if (!self || self->IsReady() || session.IsAmongStrangers()) return start();
    const Action leave = [&session, start] {
        session.Disconnect();
        start();
    };
    if (session.NumHumanPlayers() < 2) return leave();
    ShowPrompt(StringTable::Text("UI_ASK_LEAVE_TO_PLAY"), leave, nullptr, "UI_ASK_LEAVE_MATCHMAKING_OK",
               "UI_ASK_LEAVE_MATCHMAKING_CANCEL");
}

void MetaGame::ShowPromptMatchmakingExit(Action onOK, Action onCancel) {
    ShowPrompt(StringTable::Text("UI_ASK_LEAVE_MATCHMAKING_PARTY"), onOK, onCancel,
               "UI_ASK_LEAVE_MATCHMAKING_OK", "UI_ASK_LEAVE_MATCHMAKING_CANCEL");
}

void MetaGame::ShowPromptSingleplayerExit(Action onOK, Action onCancel) {
    std::string question = StringTable::Text("UI_ASK_LEAVE_GAME");
    if (!IsSinglePlayer && !Multiplayer().IsInGameState())
        question = StringTable::Text("UI_ASK_LEAVE_CHOICE");
    else if (!IsSinglePlayer && Multiplayer().NumHumanPlayers() > 1)
        question = WithPriceOfLeaving(
            StringTable::Text("MP_LOST_MEET_AGAIN", StringTable::Text("UI_ASK_LEAVE_FRIENDS")));
    else if (!IsSinglePlayer && HubParty::Instance().HasParty()) {
        question = StringTable::Text("UI_ASK_LEAVE_LAST");
        onOK = [onOK] {
            HubLobby::Instance().Want(HubLobby::Wish::ReturnToParty);
            if (onOK) onOK();
        };
    }
    ShowPrompt(question, onOK, onCancel);
    CancelOnceMatchIsOver();
}

void MetaGame::ShowPromptLeaveMultiplayerPenalty(Action onOK, Action onCancel) {
    const auto abandon = [this, onOK] {
        if (WouldLetStrangersDown()) Multiplayer().SetJerkTimer();
        if (onOK) onOK();
    };
    ShowPrompt(WithPriceOfLeaving(StringTable::Text("UI_ASK_LEAVE_MULTIPLAYER_ABANDON")), abandon, onCancel,
               "UI_ASK_LEAVE_MULTIPLAYER_OK", "UI_ASK_LEAVE_MULTIPLAYER_CANCEL");
    CancelOnceMatchIsOver();
}

// Asks before the window closes during a match with others, since there is no way back into it, and while
// others play by this game. Closing it again during the question quits at once.
bool MetaGame::AskBeforeClosing() {
    const bool servesOthers = FriendsServer::Instance().ServesOthers();
    const bool isInMatch = !IsSinglePlayer && IsInMatchWithOthers() && Multiplayer().NumHumanPlayers() > 1;
    if ((!servesOthers && !isInMatch) || !_closingQuestion.expired()) return false;
    const auto question = std::make_shared<char>();
    _closingQuestion = question;
    const auto quit = [question] { Vantle::Application::Quit(); };
    if (servesOthers)
        ShowPrompt(StringTable::Text("UI_MULTIPLAYER_SERVE_END"), quit, nullptr, "MAINMENU_QUIT");
    else
        ShowPromptLeaveMultiplayer(quit);
    return true;
}

// Closing the window during a match with strangers counts as leaving it.
void MetaGame::OnQuit() {
    EndDecidedMatch();
    if (IsInMatchWithOthers()) VantleCommon::PlayerRanking::OnEndGameEarly();
    if (WouldLetStrangersDown()) Multiplayer().SetJerkTimer();
}

void MetaGame::ShowMessageLeftMultiplayerPenalty() {
    Multiplayer().SetJerkTimer();
    ShowMessage(PenaltyText("MP_MSG_JERK_ABANDON"));
}

void MetaGame::ShowMessageKickedMultiplayerPenalty() {
    Multiplayer().SetJerkTimer();
    ShowMessage(PenaltyText("MP_MSG_JERK_KICKED"));
}

// Tells that the connection is lost. A match with others tells that itself, from its loading on. A player who
// plays alone or reads meanwhile stays where he is.
void MetaGame::OnDisconnect(NetworkErrorCode error, const std::string& message) {
    EndDecidedMatch();
    const bool isInMatch = !IsSinglePlayer && GameExists() && !IsInFrontendScene();
    if (isInMatch || !_showingDisconnectError.expired()) return;
    if (Multiplayer().IsUnderWay() && !message.empty()) {
        const auto showing = std::make_shared<char>();
        _showingDisconnectError = showing;
        StartRoutine(HasWrongCode(error) ? OfferAnotherCode(message, showing)
                                         : ShowDisconnectError(WhatBecomesOfSession(message),
                                                               CanReturnAfter(message), showing));
    }
    if (!IsSinglePlayer) DestroyGame(GameExitReason::Disconnected, error);
    if (_showingDisconnectError.expired()) LeaveQueue();
}

Vantle::Routine MetaGame::ShowDisconnectError(std::string message, bool canReturn,
                                              std::shared_ptr<void> showing) {
    co_await Vantle::Seconds(0.1f);
    co_await Vantle::Until([] { return World::Find<HubScreen>() != nullptr; });
    if (PromptPanel::HasInstance()) PromptPanel::Instance()->Dismiss();
    const Action close = [this, showing = std::move(showing)] {
        _showingDisconnectError.reset();
        LeaveQueue();
    };
    if (!canReturn || !IsInFrontendScene()) {
        ShowMessage(message, close);
        co_return;
    }
    const Action toRoom = [close] {
        close();
        HubLobby::Instance().Play(QuorvelEngine::GameLobbyType::Private);
    };
    ShowPrompt(message, toRoom, close, "MP_TO_NEXT_ROOM", "MP_RETURN_LATER");
}

// Closes the room's screen when its session has ended, for whatever reason.
void MetaGame::OnFindMatchCancel(FindMatchChange reason) {
    if (reason == FindMatchChange::Disconnected && _showingDisconnectError.expired()) LeaveQueue();
}

// The queue.

void MetaGame::OnMatchmakingCountdownStart() {
    if (Multiplayer().IsMatchmaking() && Multiplayer().IsPublic()) MultiplayerReadyPanelShow();
}

void MetaGame::OnMatchmakingCountdownKicked() {
    if (Multiplayer().IsMatchmaking() && Multiplayer().IsPublic()) ShowMessageKickedMultiplayerPenalty();
}

void MetaGame::MultiplayerReadyPanelShow() {
    if (HubScreen* screen = World::Find<HubScreen>()) screen->MultiplayerShowGameReady();
}

void MetaGame::MultiplayerReadyPanelHide() {
    if (HubScreen* screen = World::Find<HubScreen>()) screen->MultiplayerHideGameReady();
}

void MetaGame::UpdateEye() {
    const MultiplayerController& session = Multiplayer();
    const bool showEye =
        session.IsMatchmaking() ||
        (session.IsAnyPeerTimedOut() && World::Find<OverlayScreen>() && !DoesFightTellOfSilence());
    if (std::exchange(_shouldShowEye, showEye) != showEye) MultiplayerShowEye(showEye);
}

void MetaGame::MultiplayerShowEye(bool showEye) {
    HubScreen::ShouldShowMultiplayerEye = showEye;
    if (HubScreen* screen = World::Find<HubScreen>()) screen->MultiplayerShowEye(showEye);
}

void MetaGame::MultiplayerShowQueue() {
    if (IsInFrontendScene()) {
        if (auto* frontend = World::Find<FrontendScreen>()) frontend->MultiplayerShowConnecting();
        return;
    }
    FrontendScreen::ShowMultiplayerQueueStateOnLoad = true;
    if (FrontendScreen::HasEverBeenLoaded) App::LoadLevel(Scenes::Frontend);
}

void MetaGame::OnFriendRequestJoinRoom(const std::string& inviteId, VantleCommon::User* user) {
    ShowPromptLeaveMultiplayer([this, inviteId, user] { JoinRoomInvite(inviteId, user); });
}

void MetaGame::JoinRoomInvite(const std::string& inviteId, VantleCommon::User* user) {
    if (auto* splash = World::Find<SplashSequence>()) splash->ForceSkip();
    DestroyGame(GameExitReason::AcceptInvite);
    Multiplayer().JoinRoomId(inviteId, user, MultiplayerController::JoinAs::Friend);
    MultiplayerShowQueue();
}

// Asks the account for the brawl's rules. The callbacks don't use the hub, which may be gone by then. Only
// one question is under way at a time: a stranger can cause many by starting countdowns, and all calls to the
// account wait for each other.
void MetaGame::GetBrawlHouseRules() {
    if (!_brawlQuestion.expired()) return;
    const auto question = std::make_shared<char>();
    _brawlQuestion = question;
    App::Instance()->Account().ExecuteCloudScript(
        "GetBrawlHouseRules", [question](const std::string& result) { OnGetBrawlHouseRulesSuccess(result); },
        &OnPlayFabError);
}

// What may be chosen.

bool MetaGame::IsAvailable(const QuorvelEngine::UnlockableGameDatabaseAsset* asset) const {
    bool available = asset != nullptr;
    if (asset) CheckIsAvailableInCurrentMultiplayerContext(*asset, available);
    return available;
}

void MetaGame::CheckIsAvailableInCurrentMultiplayerContext(
    const QuorvelEngine::UnlockableGameDatabaseAsset& asset, bool& available) const {
    const QuorvelEngine::BaseGame* game = QuorvelEngine::BaseGame::Instance();
    if (game && game->IsPublicMultiplayer()) available = available && !asset.IsLockedInPublicMultiplayer;
}

}  // namespace Veskaran::QuorvelVantle
