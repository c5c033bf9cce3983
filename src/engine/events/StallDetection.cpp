#include <algorithm>

#include "common/util/ListExtensions.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameplayModifiers.h"
#include "engine/core/ITurnTaker.h"
#include "engine/core/TurnManager.h"
#include "engine/events/NetworkGameEventManager.h"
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

constexpr size_t TurnsOfPatience = 8;  // about a round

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

// Where views take their time, and may wait for their player, only much time tells that the rules have come
// to rest.
void NetworkGameEventManager::WatchForMisleader() {
    if (const NetworkGameEventPtr unmatched = UnmatchedEvent(); unmatched != _unmatchedEvent) {
        _unmatchedEvent = unmatched;
        _unmatchedSince = Vantle::Clock::RealTimeSinceStart();
    }
    if (_unmatchedEvent && Vantle::Clock::RealTimeSinceStart() - _unmatchedSince > NMATimeout_HumanGeneral)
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
// leaves room for peers that show things at different paces.
void NetworkGameEventManager::BeginTurn() {
    if (!BaseGame::Instance()->IsMultiplayer()) return;
    _requestsOfTurn.clear();
    if (_turns.empty())
        for (Prompt& prompt : _prompts) prompt.IsGivenUp = true;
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

void NetworkGameEventManager::DetectNMA() {
    const BaseGame* game = BaseGame::Instance();
    if (!game || !game->IsMultiplayer() || game->State() != GameState::Play) return;
    WatchForMisleader();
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
    if (!current || !current->IsHumanPlayer())
        return TimeSinceLastProcessed() > NMATimeout_AIGeneral
                   ? Stall{NMAType::AITimedOut, _lastProcessedMessage}
                   : Stall{};
    // Without a turn timer a person may take as long as he likes.
    const auto* timers = game.GetFirstActiveGameplayModifierOfType<GameplayModifierTimersEngineData>();
    const bool isTimed = game.GameplayModifierBoolEnabled(GameplayModifierBooleanType::FuryMode) ||
                         (timers && timers->TurnTimer.Enabled);
    return isTimed && TimeSinceLastProcessed() > NMATimeout_HumanGeneral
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
