#include "net/session/states/SetupStates.h"

#include <algorithm>
#include <cmath>

#include "common/core/Time.h"
#include "engine/core/Game.h"
#include "engine/core/GameplayModifiers.h"
#include "engine/core/players/Player.h"
#include "engine/events/NetworkGameEventManager.h"
#include "localisation/StringTable.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/matchmaking/VoiceChat.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoom.h"
#include "net/session/MatchmakingChat.h"
#include "net/session/MatchmakingPlayers.h"
#include "net/session/PlayerSetup.h"
#include "net/session/SessionClient.h"
#include "shell/states/StateMachine.h"
#include "vantle/scene/SceneObject.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::Game;
using QuorvelEngine::PlayerGameState;

namespace {

// In a public match, whatever its room's rules are.
constexpr int MostSecondsToChoose = 90;
// A line may be silent for so many seconds, and then bring everything at once.
constexpr float SilencePatience = 30;

}  // namespace

void AbstractSetupState::StateEnter() {
    Session::PlayerJoined.Register(EventRegister, this, &AbstractSetupState::OnPlayerJoined);
    Session::PlayerLeft.Register(EventRegister, this, &AbstractSetupState::OnPlayerLeft);
    Session::LeftRoom.Register(EventRegister, this, &AbstractSetupState::ReturnToQueue);
}

void AbstractSetupState::OnPlayerJoined() {
    if (!IsLaunching()) ReturnToQueue();
}

// The others read in their room why they are back there. Whoever is left alone by the last of his friends as
// the match is launched goes on to the room where they meet after it, and has to be told before.
void AbstractSetupState::OnPlayerLeft(NetworkPlayerPtr player, NetworkErrorCode error) {
    const bool leadsToNextRoom =
        IsLaunching() && !Game::Instance()->IsPublicMultiplayer() && Multiplayer().NumHumanPlayers() == 1;
    ReturnToQueue();
    if (leadsToNextRoom) return Client().ShowMessage(VantleCommon::StringTable::Text("MP_LOST_LOADING"));
    const char* key =
        error == NetworkErrorCode::Timeout ? "MP_MSG_MATCH_CALLED_OFF_LOST" : "MP_MSG_MATCH_CALLED_OFF";
    Multiplayer().Chat().AddLocalMessage("", VantleCommon::StringTable::Text(key, player->Name()));
}

void AbstractSetupState::ReturnToQueue() {
    Multiplayer().UndoMatch();
    Client().ShowQueue();
}

Vantle::Routine AbstractSetupState::GiveUpAfter(int seconds) {
    co_await Vantle::RealSeconds(float(seconds));
    if (!Game::Instance()->IsPublicMultiplayer() || IsLaunching()) co_return;
    co_await PutOutIdlers(&VantleCommon::NetworkPlayer::IsBeginMatchComplete);
    if (!IsLaunching()) ReturnToQueue();
}

// Making the match.

void BeginMatchState::StateEnter() {
    AbstractSetupState::StateEnter();
    _isAwaited = false;
    CloseRoom();
    Session::PlayerPropertiesChanged.Register(EventRegister, this, &BeginMatchState::CheckReady);
    NetworkMessages::AllPlayersReady::EventFrom.Register(EventRegister, this,
                                                         &BeginMatchState::OnAllPlayersReady);
    Session::FindMatchComplete.Raise(Room()->LobbyType());
    StartRoutine(BeginMatchCoroutine(Multiplayer().IsPublic(), Room()->LobbyType(), Room()->GameGuid()));
}

Vantle::Routine BeginMatchState::BeginMatchCoroutine(bool isPublic, GameLobbyType lobbyType,
                                                     std::string gameGuid) {
    co_await Client().ReturnToFrontend();
    Client().ShowConnecting();
    if (!Client().CreateGame(isPublic, lobbyType, gameGuid))
        co_return DisconnectWithError(NetworkErrorCode::Failure, "MP_ERROR_SESSION_CREATE_FAIL");
    Multiplayer().BeginMatch();
    Game::Instance()->NetworkGameEventManager()->BeginProcessing();
    Matchmaking()->VoiceChat()->Begin();
    Client().OnCreateGame();
    LocalPlayer()->SetBeginMatchComplete(true);
    if (_isAwaited && IsCurrentState()) StateMachine()->ChangeState<PlayerSelectionState>();
    constexpr int Patience = 60;
    co_await GiveUpAfter(Patience);
}

void BeginMatchState::CheckReady(NetworkPlayerPtr) {
    if (!IsMasterClient() ||
        !std::ranges::all_of(Matchmaking()->Players(), &VantleCommon::NetworkPlayer::IsBeginMatchComplete))
        return;
    NetworkMessages::AllPlayersReady::Create()->SendToOthers();
    OnAllPlayersReady(LocalPlayer());
}

void BeginMatchState::OnAllPlayersReady(const NetworkPlayerPtr& sender) {
    if (!IsMaster(sender)) return;
    _isAwaited = true;
    if (LocalPlayer()->IsBeginMatchComplete()) StateMachine()->ChangeState<PlayerSelectionState>();
}

// Choosing heroes.

void PlayerSelectionState::StateEnter() {
    using Self = PlayerSelectionState;
    AbstractSetupState::StateEnter();
    _isOver = false;
    _begin = Time::RealTimeSinceStart();
    SceneObject().ComponentAbove<PlayerSetup>()->SetPlayerGameState(PlayerGameState::PreGameSetup);
    MessageRegister.Add<PlayerSetup::Message::PlayerChangedGameState>(this, &Self::OnPlayerChangedGameState);
    NetworkMessages::PlayerSetupCountdown::EventFrom.Register(EventRegister, this,
                                                              &Self::OnPlayerSetupCountdown);
    NetworkMessages::AllPlayersReady::EventFrom.Register(EventRegister, this, &Self::OnAllPlayersReady);
    Client().ShowHeroSelect();
    StartRoutine(GiveUpAfter(std::max(SecondsToChoose(), MostSecondsToChoose) + int(SilencePatience)));
    StartRoutine(LeaveWhoeverIgnoresWishes());
    // The master might never start it, and choose all the same once the time is up.
    if (!IsMasterClient() && SecondsToChoose() > 0)
        _countdown = StartRoutine(CountdownCoroutine(SecondsToChoose()));
}

// Among friends, too, who have no clock: the player can't go on, nor back.
Vantle::Routine PlayerSelectionState::LeaveWhoeverIgnoresWishes() {
    co_await Vantle::Until([this] { return IsChoosing() && Selection().IsIgnored(); });
    Multiplayer().LeaveMaster(Text("MP_ERROR_DISCONNECTED"));
}

void PlayerSelectionState::StateExit() {
    StopCountdown();
    AbstractSetupState::StateExit();
}

PlayerSelection& PlayerSelectionState::Selection() const {
    return *SceneObject().ComponentAbove<PlayerSelection>();
}

void PlayerSelectionState::OnPlayerChangedGameState() {
    const auto isReady = [](const QuorvelEngine::Player* player) {
        return player->PlayerGameState() == PlayerGameState::PreGameReady;
    };
    if (std::ranges::all_of(Game::Instance()->NetworkPlayers(), isReady)) SendAllPlayersReady();
}

void PlayerSelectionState::SendAllPlayersReady() {
    if (!IsCurrentState() || !IsMasterClient() || Selection().IsPlayerSelectionLocked) return;
    Selection().MakeAISelections();
    Selection().IsPlayerSelectionLocked = true;
    const NetworkMessages::Choices choices = Selection().Choices();
    NetworkMessages::AllPlayersReady::Create(choices)->SendToOthers();
    OnAllPlayersReady(LocalPlayer(), choices);
}

// Only the first such message counts: some may make the match by it already.
void PlayerSelectionState::OnAllPlayersReady(const NetworkPlayerPtr& sender,
                                             const NetworkMessages::Choices& choices) {
    if (_isOver || !IsMaster(sender) || !Selection().Conclude(sender, choices)) return;
    _isOver = true;
    Multiplayer().Players().HearMatch();
    StopCountdown();
    Event::AllPlayersReady.Raise();
}

// The selection's clock. Every peer runs one, to show it.

int PlayerSelectionState::SecondsToChoose() {
    const auto* timers =
        Game::Instance()
            ->GetFirstActiveGameplayModifierOfType<QuorvelEngine::GameplayModifierTimersEngineData>();
    return timers ? timers->HeroSelectTimer.Duration : 0;
}

int PlayerSelectionState::LeastSecondsLeft() const {
    const float elapsed = Time::RealTimeSinceStart() - _begin;
    return int(std::max(float(SecondsToChoose()) - SilencePatience - elapsed, 0.f));
}

void PlayerSelectionState::SendPlayerSetupCountdown() {
    if (IsCurrentState() && IsMasterClient() && SecondsToChoose() > 0)
        NetworkMessages::PlayerSetupCountdown::Create(SecondsToChoose())->SendToAll();
}

void PlayerSelectionState::OnPlayerSetupCountdown(const NetworkPlayerPtr& sender, int time) {
    if (!IsMaster(sender) || SecondsToChoose() == 0) return;
    StopCountdown();
    _countdown = StartRoutine(CountdownCoroutine(std::clamp(time, LeastSecondsLeft(), SecondsToChoose())));
}

Vantle::Routine PlayerSelectionState::CountdownCoroutine(int time) {
    co_await Vantle::NextFrame();
    Event::CountdownStart.Raise();
    const double start = Time::RealTimeSinceStart();
    for (;;) {
        _countdownRemaining = int(std::ceil(std::max(time - (Time::RealTimeSinceStart() - start), 0.)));
        Event::CountdownTick.Raise(_countdownRemaining);
        if (_countdownRemaining == 0) co_return ForceSelectionAndReady();
        co_await Vantle::RealSeconds(1);
    }
}

void PlayerSelectionState::StopCountdown() {
    if (!IsCountdown()) return;
    Vantle::StopRoutine(_countdown);
    _countdownRemaining = 0;
    Event::CountdownStop.Raise();
}

void PlayerSelectionState::ForceSelectionAndReady(const PlayerSelection::HeroFilter& filter) {
    StopCountdown();
    if (!IsCurrentState() || Selection().IsPlayerSelectionLocked) return;
    Selection().ForcePlayerSelection(filter);
    SendAllPlayersReady();
}

}  // namespace Veskaran::QuorvelVantle
