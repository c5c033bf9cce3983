#include <algorithm>

#include "common/util/ListExtensions.h"
#include "engine/combat/Combat.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameplayModifiers.h"
#include "engine/core/HeldTransaction.h"
#include "engine/core/ITurnTaker.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/king/KingsDeclarationManager.h"
#include "vantle/core/Clock.h"

// Finds out why a multiplayer match stands still. All limits are seconds of real time.
namespace Veskaran::QuorvelEngine {
namespace {

constexpr float NMATimeout_PingTimeout = 30;
constexpr float ErrorTimeout_RelayPingTimeout = 60;
constexpr float NMATimeout_MessageNotComplete = 60;
constexpr float NMATimeout_MessageSyncNotSent = 70;
constexpr float NMATimeout_MessageSyncNotReceived = 80;
constexpr float NMATimeout_AIGeneral = 90;
constexpr float NMATimeout_HumanGeneral = 180;

constexpr float SecondsAtRest = 30;    // after which the rules lead to nothing more by themselves
constexpr size_t TurnsOfPatience = 8;  // about a round
// The patience with a player in one turn, far beyond what the clocks leave to somebody who lets each run out.
constexpr float SecondsOfPatience = 15 * 60;

const char* ReasonOf(NMAType type) {
    switch (type) {
        case NMAType::None: return "";
        case NMAType::ProcessingNotComplete: return "NMA: Message processing did not complete";
        case NMAType::SyncNotSent: return "NMA: Sync message never sent locally";
        case NMAType::SyncNotReturned: return "NMA: Sync message never returned by authority";
        case NMAType::AITimedOut: return "NMA: AI turn timed out";
        case NMAType::HumanTimedOut: return "NMA: Human turn timed out";
        case NMAType::PeerTimedOut: return "NMA: Peer timed out";
    }
    return "";
}

bool IsOlderThan(std::optional<float> age, float limit) { return age && *age > limit; }

float AgeOf(const NetworkGameEvent& networkGameEvent) {
    return Vantle::Clock::RealTimeSinceStart() - networkGameEvent.LocalTimestamp;
}

bool HasTimedTurns(const BaseGame& game) {
    const GameplayModifierTimersEngineData* timers = TimersOf(game);
    return timers && timers->TurnTimer.Enabled;
}

// People who have to decide something, whoever has the turn.
std::vector<PlayerId> DecidingPlayers(const BaseGame& game) {
    for (const Player* player : game.Players())
        if (!player->IsAIPlayer() && game.KingsDecManager()->IsChoosingKingsDec(player))
            return {player->Info().Id};
    return game.Combat()->AwaitedPlayers();
}

}  // namespace

float NetworkGameEventManager::TimeSinceLastProcessed() const {
    return Vantle::Clock::RealTimeSinceStart() - _lastProcessedTime;
}

NetworkGameEventPtr NetworkGameEventManager::UnmatchedEvent() {
    const NetworkGameEventPtr head = _remoteQueue.empty() ? nullptr : _remoteQueue.front();
    if (!head || !ReadyToProcess()) return nullptr;
    const bool isMatched = head->SyncId == 0 ? IsPrompted(*head) : HasLocalCopy(*head);
    return isMatched ? nullptr : head;
}

// While a view takes its time, and may wait for its player, the rules haven't come to rest. Nor does the time
// count in which a device sleeps or stands still.
void NetworkGameEventManager::WatchForMisleader() {
    const double now = Vantle::Clock::ScaledTime();
    const NetworkGameEventPtr unmatched = UnmatchedEvent();
    if (std::exchange(_unmatchedEvent, unmatched) != unmatched) _unmatchedSince = _atRestSince = now;
    if (!unmatched) return;
    if (!HeldTransaction::DescribeOpen().empty()) _atRestSince = now;
    if (now - _atRestSince > SecondsAtRest || now - _unmatchedSince > NMATimeout_HumanGeneral)
        GiveUpOnMisleader();
}

bool NetworkGameEventManager::GiveUpOnMisleader() {
    const NetworkGameEventPtr head = UnmatchedEvent();
    if (!head) return false;
    head->Warn("Receive", "Refused for good, since nothing has led to it");
    _misleaders.insert(head->FromPlayer);
    Message::GaveUpOnPlayer::Send(head->FromPlayer);
    ProcessEventsIfReady();
    return true;
}

// In an honest match all that a turn leads to has come before the next one begins. Waiting for much longer
// leaves room for peers that show things at different paces. Where an authority was lost, its turn is broken
// off while each still shows for its own while what had begun, such as the King's declaration. What follows
// from that may come when somebody else leads here, and nobody there, so it is nobody's fault.
void NetworkGameEventManager::BeginTurn() {
    if (!BaseGame::Instance()->IsMultiplayer()) return;
    _requestsOfTurn.clear();
    _secondsAwaited.clear();
    if (_turns.empty())
        for (Prompt& prompt : _prompts) prompt.IsGivenUp = true;
    if (_wasAuthorityLost && _turnsSinceLoss++ < TurnsOfPatience) _turns.clear();
    _turns.push_back({_genNetworkEventId, _authorityId});
    if (_turns.size() <= TurnsOfPatience) return;
    const int patienceEnd = _turns[1].FirstEvent;
    for (const NetworkGameEventPtr& copy : _localSyncQueue)
        if (copy->Id < patienceEnd) GiveUpOnWhoLeftOut(*copy);
    for (const Prompt& prompt : _prompts)
        if (prompt.IsDue() && prompt.Beginning.Id < patienceEnd) GiveUpOnWhoLeftOut(prompt.Beginning);
    _turns.pop_front();
}

void NetworkGameEventManager::GiveUpOnWhoLeftOut(const NetworkGameEvent& ownEvent) const {
    const auto next = std::ranges::upper_bound(_turns, ownEvent.Id, {}, &Turn::FirstEvent);
    if (next == _turns.begin()) return;  // it was given up with an authority that was lost
    const PlayerId authority = std::prev(next)->Authority;
    if (authority == BaseGame::Instance()->LocalPlayerId()) return;
    Log::Warn(LogTag::NetworkGame, "{0} has left out what follows from the rules: {1}", authority,
              ownEvent.ToStringWithParams());
    Message::GaveUpOnPlayer::Send(authority);
}

// Nobody, if in doubt. An event that the match's leader has yet to raise comes before all that hangs on it.
std::vector<PlayerId> NetworkGameEventManager::AwaitedPlayers() const {
    const BaseGame& game = *BaseGame::Instance();
    for (const NetworkGameEventPtr& copy : _localSyncQueue)
        if (!_turns.empty() && copy->Id >= _turns.back().FirstEvent) return {copy->FromPlayer};
    const PlayerId leader = game.AuthorityPlayerId();
    const PerilChallenge* peril = game.ActivePerilChallenge();
    if (peril && peril->HumanPlayerInPeril() && peril->Player()->Info().Id != leader) return {};
    const std::vector<PlayerId> deciding = DecidingPlayers(game);
    return deciding.empty() ? std::vector{leader} : deciding;
}

void NetworkGameEventManager::WatchForDawdler() {
    const BaseGame& game = *BaseGame::Instance();
    if (!game.AFKTimersActive() || !ReadyToProcess() || !_remoteQueue.empty()) return;
    for (const PlayerId seat : AwaitedPlayers()) {
        if (seat == game.LocalPlayerId() || !_network->IsHeard(seat)) continue;
        float& seconds = _secondsAwaited[seat];
        seconds += Vantle::Clock::DeltaTime();
        if (seconds <= SecondsOfPatience) continue;
        seconds = 0;
        Log::Warn(LogTag::NetworkGame, "{0} has held up the match for too long", seat);
        Message::GaveUpOnPlayer::Send(seat);
    }
}

void NetworkGameEventManager::DetectNMA() {
    const BaseGame* game = BaseGame::Instance();
    if (!game || !game->IsMultiplayer() || game->State() != GameState::Play) return;
    WatchForMisleader();
    WatchForDawdler();
    if (HasNMA()) return;
    const Stall stall = FindStall();
    if (stall.Type != NMAType::None) ReportNMA(stall);
}

NetworkGameEventManager::Stall NetworkGameEventManager::FindStall() const {
    // While a peer is silent, nothing else can be blamed.
    bool isAnySilent = false;
    const Stall silent = FindSilentPeer(isAnySilent);
    if (isAnySilent) return silent;

    if (_lastProcessedMessage && !_lastProcessedMessage->IsComplete() &&
        TimeSinceLastProcessed() > NMATimeout_MessageNotComplete)
        return {NMAType::ProcessingNotComplete, _lastProcessedMessage};

    const NetworkGameEventPtr head = _remoteQueue.empty() ? nullptr : _remoteQueue.front();
    if (head && head->SyncId != 0 && !head->IsProcessing && AgeOf(*head) > NMATimeout_MessageSyncNotSent)
        return {NMAType::SyncNotSent, head};

    const NetworkGameEventPtr oldest = _localSyncQueue.empty() ? nullptr : _localSyncQueue.front();
    if (oldest && !oldest->IsProcessing && AgeOf(*oldest) > NMATimeout_MessageSyncNotReceived) {
        const bool isReachable =
            Common::Contains(_network->ConnectedSeats(), _authorityId) &&
            !IsOlderThan(_network->SecondsSincePing(_authorityId), NMATimeout_PingTimeout);
        return isReachable ? Stall{NMAType::SyncNotReturned, oldest} : Stall{};
    }
    return FindTurnStall();
}

NetworkGameEventManager::Stall NetworkGameEventManager::FindSilentPeer(bool& isAnySilent) const {
    for (const PlayerId seat : _network->ConnectedSeats()) {
        const std::optional<float> age = _network->SecondsSinceRelayPing(seat);
        isAnySilent |= IsOlderThan(age, NMATimeout_PingTimeout);
        if (IsOlderThan(age, ErrorTimeout_RelayPingTimeout))
            return {NMAType::PeerTimedOut, _lastProcessedMessage};
    }
    return {};
}

NetworkGameEventManager::Stall NetworkGameEventManager::FindTurnStall() const {
    const BaseGame& game = *BaseGame::Instance();
    const ITurnTaker* current = game.TurnManager()->Current();
    if ((!current || !current->IsHumanPlayer()) && DecidingPlayers(game).empty())
        return TimeSinceLastProcessed() > NMATimeout_AIGeneral
                   ? Stall{NMAType::AITimedOut, _lastProcessedMessage}
                   : Stall{};
    // Without a turn timer a person may take as long as he likes.
    return HasTimedTurns(game) && TimeSinceLastProcessed() > NMATimeout_HumanGeneral
               ? Stall{NMAType::HumanTimedOut, _lastProcessedMessage}
               : Stall{};
}

void NetworkGameEventManager::ReportNMA(const Stall& stall) {
    _firstNMAType = stall.Type;
    _firstNMAMessage = stall.Event;
    const std::string eventName = stall.Event ? stall.Event->Class().Name() : "None";
    const std::string report = Common::Format("{0}: {1}", ReasonOf(stall.Type), eventName);
    Log::ErrorType(LogTag::Game, LogErrorType::NMA, "{0}", report);
    Message::DetectedNMA::Send(stall.Type, eventName, report);
}

}  // namespace Veskaran::QuorvelEngine
