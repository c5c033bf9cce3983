#include "engine/events/NetworkGameEventManager.h"

#include <algorithm>
#include <exception>

#include "common/core/Random.h"
#include "common/logging/Complaints.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(NetworkGameEventManager, _genNetworkEventId, _syncNetworkIds)

NetworkGameEventPtr SendGameEventPeer(NetworkGameEventPtr networkGameEvent) {
    BaseGame::Instance()->NetworkGameEventManager()->SendGameEventPeer(networkGameEvent);
    return networkGameEvent;
}

NetworkGameEventPtr SendGameEventSync(NetworkGameEventPtr networkGameEvent) {
    BaseGame::Instance()->NetworkGameEventManager()->SendGameEventSync(networkGameEvent);
    return networkGameEvent;
}

NetworkGameEventPtr SendGameEventSyncExact(NetworkGameEventPtr networkGameEvent) {
    BaseGame::Instance()->NetworkGameEventManager()->SendGameEventSyncExact(networkGameEvent);
    return networkGameEvent;
}

void ExpectGameEvent(NetworkGameEvent beginning, std::function<bool(const NetworkGameEvent&)> condition) {
    BaseGame::Instance()->NetworkGameEventManager()->Expect(std::move(beginning), std::move(condition));
}

// --- Authority and pauses

void NetworkGameEventManager::BeginProcessing() {
    _genNetworkEventId = int(BaseGame::Instance()->LocalPlayerId()) * 10000;
    _pauseProcessCount = 0;
    ProcessEventsIfReady();
}

void NetworkGameEventManager::ResumeProcessing() {
    --_pauseProcessCount;
    ProcessEventsIfReady();
}

bool NetworkGameEventManager::IsAuthority() const {
    const PlayerId local = BaseGame::Instance()->LocalPlayerId();
    return local != PlayerId::Invalid && local == _authorityId;
}

void NetworkGameEventManager::SetAuthority(PlayerId authorityId) {
    if (_isClientServer || authorityId == _authorityId) return;
    const PlayerId previous = std::exchange(_authorityId, authorityId);
    _formerAuthorityId = previous;
    if (!_turns.empty()) _turns.back().Authority = authorityId;  // it changes as a turn begins
    if (BaseGame::Instance()->IsMultiplayer()) _network->ChangeRelayHost(authorityId);
    BaseGame::Message::AuthoritySwitched::Send(authorityId, previous, LogTag::Gameplay);
}

void NetworkGameEventManager::SetClientServerAuthority(PlayerId authorityId) {
    SetAuthority(authorityId);
    _isClientServer = true;
}

// --- Sending

void NetworkGameEventManager::Stamp(NetworkGameEvent& networkGameEvent) {
    if (networkGameEvent.IsProcessing)
        Log::Error("NetworkGameEvent has been processed already: {0}", networkGameEvent);
    networkGameEvent.Id = _genNetworkEventId++;
    networkGameEvent.FromPlayer = BaseGame::Instance()->LocalPlayerId();
    networkGameEvent.LocalTimestamp = Vantle::Clock::RealTimeSinceStart();
}

void NetworkGameEventManager::CountAsUnderWay(const NetworkGameEvent& networkGameEvent) {
    ++_eventsUnderWay;
    ++_ownUnprocessed[&networkGameEvent.Class()];
}

void NetworkGameEventManager::SendToAll(const NetworkGameEventPtr& networkGameEvent,
                                        MatchNetwork::Road road) {
    CountAsUnderWay(*networkGameEvent);
    _network->SendToAll(networkGameEvent, road);
}

bool NetworkGameEventManager::IsUnderWay(const EventClass& eventClass) const {
    const auto found = _ownUnprocessed.find(&eventClass);
    return found != _ownUnprocessed.end() && found->second > 0;
}

void NetworkGameEventManager::SendGameEventPeer(const NetworkGameEventPtr& networkGameEvent) {
    Stamp(*networkGameEvent);
    if (!BaseGame::Instance()->IsMultiplayer()) return AddRemoteEvent(networkGameEvent);
    if (!_isClientServer) return SendToAll(networkGameEvent, MatchNetwork::Road::Relay);
    if (IsAuthority()) return SendToAll(networkGameEvent, MatchNetwork::Road::Direct);
    CountAsUnderWay(*networkGameEvent);
    _network->SendToMaster(networkGameEvent);
}

void NetworkGameEventManager::SendGameEventSync(const NetworkGameEventPtr& networkGameEvent) {
    Stamp(*networkGameEvent);
    if (!BaseGame::Instance()->IsMultiplayer() || !_isClientServer) {
        // Every peer takes the next number and the next random value, the authority or not, so that all stay
        // in step.
        networkGameEvent->SyncId = GetNextSyncId(networkGameEvent->Class());
        networkGameEvent->SyncRandom = BaseGame::Instance()->SyncRandom().NextInt();
    }
    if (!BaseGame::Instance()->IsMultiplayer()) {
        AddRemoteEvent(networkGameEvent);
        AddLocalSyncEvent(networkGameEvent);
        return;
    }
    if (IsAuthority())
        SendToAll(networkGameEvent, _isClientServer ? MatchNetwork::Road::Direct : MatchNetwork::Road::Relay);
    if (_isClientServer) return;
    networkGameEvent->FromPlayer = _authorityId;  // whose copy it waits for
    AddLocalSyncEvent(networkGameEvent);
}

void NetworkGameEventManager::SendGameEventSyncExact(const NetworkGameEventPtr& networkGameEvent) {
    networkGameEvent->IsSyncParams = true;
    networkGameEvent->IsSyncRecover = true;
    SendGameEventSync(networkGameEvent);
}

void NetworkGameEventManager::Expect(NetworkGameEvent beginning,
                                     std::function<bool(const NetworkGameEvent&)> condition) {
    if (!BaseGame::Instance()->IsMultiplayer()) return;
    beginning.Id = _genNetworkEventId;
    beginning.FromPlayer = _authorityId;
    _prompts.push_back({std::move(beginning), std::move(condition)});
    ProcessEventsOrDefer();
}

// --- Receiving

void NetworkGameEventManager::OnRemoteEvent(const NetworkGameEventPtr& networkGameEvent, PlayerId sender) {
    // In a client-server match the master passes on what others sent; elsewhere each peer speaks for its own
    // seat.
    const PlayerId expected = _isClientServer ? _authorityId : networkGameEvent->FromPlayer;
    if (sender != expected) {
        networkGameEvent->Warn("Receive", "Dropped, because it came from {0}", sender);
        return;
    }
    if (networkGameEvent->FromPlayer == BaseGame::Instance()->LocalPlayerId()) --_eventsUnderWay;
    networkGameEvent->LocalTimestamp = Vantle::Clock::RealTimeSinceStart();
    AddRemoteEvent(networkGameEvent);
}

void NetworkGameEventManager::OnRemoteEventToAuthority(const NetworkGameEventPtr& networkGameEvent,
                                                       PlayerId sender) {
    if (!IsAuthority() || sender != networkGameEvent->FromPlayer) {
        networkGameEvent->Warn("Receive", "Dropped, because it came from {0}", sender);
        return;
    }
    _network->SendToAll(networkGameEvent, MatchNetwork::Road::Direct);
}

// Queues the change of the relay's host like an event, so that every peer judges it by the same state.
void NetworkGameEventManager::OnRelayTaken(PlayerId seat) {
    const auto taking = std::make_shared<NetworkGameEvent>(NetworkGameEvents::TakeRelay::Class(),
                                                           std::vector<EventParameter>());
    taking->FromPlayer = seat;
    taking->LocalTimestamp = Vantle::Clock::RealTimeSinceStart();
    AddRemoteEvent(taking);
}

void NetworkGameEventManager::AddRemoteEvent(const NetworkGameEventPtr& networkGameEvent) {
    networkGameEvent->ClearForReceipt();
    _remoteQueue.push_back(networkGameEvent);
    ProcessEventsIfReady();
}

void NetworkGameEventManager::AddLocalSyncEvent(const NetworkGameEventPtr& networkGameEvent) {
    _localSyncQueue.push_back(networkGameEvent);
    ProcessEventsOrDefer();
}

// --- Processing

// Handlers may call this again. A long queue would then overflow the stack, so beyond some depth the calls
// return, and the innermost loop goes on in their place.
void NetworkGameEventManager::ProcessEventsIfReady() {
    constexpr int MaxNesting = 500;
    if (_nesting >= (BaseGame::Instance()->IsMultiplayer() ? 1 : MaxNesting)) return;
    ++_nesting;
    AnnounceFinishedEvent();
    while (const NetworkGameEventPtr next = PopGameEvent()) {
        ProcessGameEvent(next);
        AnnounceFinishedEvent();
    }
    _hasDeferred = false;
    --_nesting;
}

void NetworkGameEventManager::ProcessEventsOrDefer() {
    _hasDeferred = BaseGame::Instance()->IsMultiplayer();
    if (_hasDeferred) return;
    AnnounceFinishedEvent();
    ProcessEventsIfReady();
}

void NetworkGameEventManager::ProcessDeferredEvents() {
    if (_hasDeferred) ProcessEventsIfReady();
}

// An event that a subscriber sends waits until all subscribers have heard of the event.
void NetworkGameEventManager::AnnounceFinishedEvent() {
    if (!_finishedEvent) return;
    const NetworkGameEventPtr finished = std::exchange(_finishedEvent, nullptr);
    ++_pauseProcessCount;
    Message::FinishedEvent::Send(finished.get());
    --_pauseProcessCount;
}

// From the set-up on, only the authority may host the relay, since the host can hold up everybody's messages
// for seconds. An honest game keeps to that, so a player who doesn't is given up.
void NetworkGameEventManager::JudgeRelayHost(const NetworkGameEvent& taking) const {
    if (_stage == EventStage::Lobby || taking.FromPlayer == _authorityId) return;
    taking.Warn("Receive", "Its sender is given up, because somebody else leads the match");
    Message::GaveUpOnPlayer::Send(taking.FromPlayer);
}

bool NetworkGameEventManager::Admit(NetworkGameEvent& networkGameEvent) {
    const PlayerId from = networkGameEvent.FromPlayer;
    if (!BaseGame::Instance()->IsMultiplayer() && from == BaseGame::Instance()->LocalPlayerId()) return true;

    const EventClass& eventClass = networkGameEvent.Class();
    if (!HasItsForm(networkGameEvent) || !IsInTime(eventClass) ||
        !IsFromRightfulSender(networkGameEvent, IsFromAuthority(networkGameEvent)) ||
        HasAskedTooOften(networkGameEvent)) {
        static Common::Complaints complaints;
        if (complaints.MayWrite())
            networkGameEvent.Warn("Receive", "Refused, because {0} may not raise it so", from);
        Message::RefusedEvent::Send(&networkGameEvent);
        networkGameEvent.Complete();
        return false;
    }
    const bool isOwnToAuthority =
        eventClass.Sender() == EventSender::Authority || eventClass.Sender() == EventSender::Prompted;
    if (from == _authorityId && isOwnToAuthority) _formerAuthorityId = PlayerId::Invalid;
    return true;
}

// Whether the event has a number and a seed where it should. Among peers, synchronised events have both, and
// no other event has either: with a seed of his own, its sender could choose what chance decides next.
bool NetworkGameEventManager::HasItsForm(const NetworkGameEvent& networkGameEvent) const {
    const bool isNumbered = networkGameEvent.SyncId != 0;
    return isNumbered == (networkGameEvent.Class().IsSync() && !_isClientServer) &&
           (isNumbered || networkGameEvent.SyncRandom == 0);
}

// After a change of authority, the former one still raises the events that were due before, and the new one
// all others. If both could raise an event, the slower one would be given up for misleading the others.
bool NetworkGameEventManager::IsFromAuthority(const NetworkGameEvent& networkGameEvent) const {
    const PlayerId from = networkGameEvent.FromPlayer;
    if (from == _authorityId || _isClientServer) return from == _authorityId;
    if (networkGameEvent.Class().IsSync()) return HasLocalCopy(networkGameEvent);
    return FindPrompt(networkGameEvent) != _prompts.end() ||
           (from == _formerAuthorityId && !NeedsPrompt(networkGameEvent));
}

// The authority has to answer each request. If a player could ask without end, it would talk so much that the
// room's service puts it out. A player who just plays asks about once for each of his cards.
bool NetworkGameEventManager::HasAskedTooOften(const NetworkGameEvent& networkGameEvent) const {
    constexpr int MostOfTurn = 100;
    const auto requests = _requestsOfTurn.find(networkGameEvent.FromPlayer);
    return networkGameEvent.FromPlayer != _authorityId && requests != _requestsOfTurn.end() &&
           requests->second >= MostOfTurn && IsRequest(networkGameEvent);
}

bool NetworkGameEventManager::IsInTime(const EventClass& eventClass) const {
    const EventStage stage = eventClass.Stage();
    return stage == _stage || (stage == EventStage::Match && _stage != EventStage::Lobby);
}

void NetworkGameEventManager::AdvanceStage(const NetworkGameEvent& networkGameEvent) {
    const EventClass* eventClass = &networkGameEvent.Class();
    if (eventClass == &NetworkGameEvents::BeginSetupGame::Class()) {
        _stage = EventStage::SetUp;
        _seeds.Reinitialise(*static_cast<const int*>(networkGameEvent.Params[0].Value.get()));
        // Neighbouring seeds begin with similar numbers, so the first ones are skipped.
        for (int draw = 0; draw < 20; ++draw) _seeds.Next();
        // Another player may have become the relay's host while heroes were chosen.
        if (BaseGame::Instance()->IsMultiplayer() && !_isClientServer)
            _network->ChangeRelayHost(_authorityId);
    }
    if (eventClass == &NetworkGameEvents::StartGame::Class()) _stage = EventStage::Play;
    if (eventClass == &NetworkGameEvents::ActivateNewTurnTaker::Class()) BeginTurn();
    if (IsRequest(networkGameEvent)) ++_requestsOfTurn[networkGameEvent.FromPlayer];
}

// Peers take the seed from a sequence that they share. If it came with the event, the authority could choose
// what chance decides.
int NetworkGameEventManager::SeedFor(const NetworkGameEvent& networkGameEvent) {
    const bool isShared = BaseGame::Instance()->IsMultiplayer() && networkGameEvent.SyncId != 0;
    return isShared ? _seeds.NextInt() : networkGameEvent.SyncRandom;
}

bool NetworkGameEventManager::IsFromConnectedPlayer(const NetworkGameEvent& networkGameEvent) const {
    const Player* player = BaseGame::Instance()->PlayerManager()->GetPlayer(networkGameEvent.FromPlayer);
    return player && !player->IsDisconnected && !_misleaders.contains(networkGameEvent.FromPlayer);
}

// Of two equal prompts, one that is still due comes before one that was given up.
std::vector<NetworkGameEventManager::Prompt>::const_iterator NetworkGameEventManager::FindPrompt(
    const NetworkGameEvent& networkGameEvent) const {
    const auto find = [&](bool isGivenUp) {
        return std::ranges::find_if(_prompts, [&](const Prompt& prompt) {
            return prompt.IsGivenUp == isGivenUp &&
                   networkGameEvent.FromPlayer == prompt.Beginning.FromPlayer &&
                   networkGameEvent.BeginsAs(prompt.Beginning) &&
                   (!prompt.Condition || prompt.Condition(networkGameEvent));
        });
    };
    const auto due = find(false);
    return due != _prompts.end() ? due : find(true);
}

// An event that needs no prompt uses up only one that is due. Those that were given up are left for events
// that need them.
void NetworkGameEventManager::TakePrompt(const NetworkGameEvent& networkGameEvent) {
    const auto prompt = FindPrompt(networkGameEvent);
    if (prompt != _prompts.end() && (prompt->IsDue() || NeedsPrompt(networkGameEvent)))
        _prompts.erase(prompt);
}

bool NetworkGameEventManager::IsPrompted(const NetworkGameEvent& networkGameEvent) const {
    return !BaseGame::Instance()->IsMultiplayer() || !NeedsPrompt(networkGameEvent) ||
           FindPrompt(networkGameEvent) != _prompts.end();
}

bool NetworkGameEventManager::HasLocalCopy(const NetworkGameEvent& remote) const {
    return std::ranges::any_of(_localSyncQueue,
                               [&](const NetworkGameEventPtr& copy) { return copy->SyncCompare(remote); });
}

// This peer's own copy of a remote event: the first of its class that is expected from the same sender, or
// from a player who has left.
NetworkGameEventManager::Queue::iterator NetworkGameEventManager::FindLocalCopy(
    const NetworkGameEvent& remote) {
    return std::ranges::find_if(_localSyncQueue, [&](const NetworkGameEventPtr& copy) {
        return &copy->Class() == &remote.Class() &&
               (copy->FromPlayer == remote.FromPlayer || !IsFromConnectedPlayer(*copy));
    });
}

bool NetworkGameEventManager::WasProcessed(const NetworkGameEvent& networkGameEvent) {
    if (networkGameEvent.IsProcessing)
        networkGameEvent.Error("Processed Ignore", "Message will not be processed");
    return networkGameEvent.IsProcessing;
}

// After the loss of an authority, the new one may give up events that the old one still owed. Any other copy
// that doesn't match the authority's event is a mistake.
void NetworkGameEventManager::DropLocalCopy(NetworkGameEvent& local, const NetworkGameEvent& remote) const {
    const bool wasGivenUp = _wasAuthorityLost && !local.IsSyncRecover && local.SyncId < remote.SyncId;
    if (!wasGivenUp) {
        local.Error("Sync Mismatch", "Out of sync.  Remote {0}", remote);
        GiveUpOnWhoLeftOut(local);
    }
    local.Complete();
}

NetworkGameEventPtr NetworkGameEventManager::PopGameEvent() {
    while (ReadyToProcess() && !_remoteQueue.empty()) {
        const NetworkGameEventPtr head = _remoteQueue.front();
        if (&head->Class() == &NetworkGameEvents::TakeRelay::Class()) {
            _remoteQueue.pop_front();
            if (IsFromConnectedPlayer(*head)) JudgeRelayHost(*head);
            continue;
        }
        if (!IsFromConnectedPlayer(*head) || WasProcessed(*head) || !Admit(*head)) {
            if (HasItsForm(*head)) TakePrompt(*head);
            _remoteQueue.pop_front();
            continue;
        }
        if (head->SyncId == 0) {
            if (!IsPrompted(*head)) return nullptr;
            TakePrompt(*head);
            _remoteQueue.pop_front();
            return head;
        }
        // The event waits until this peer has made its own copy of it. Only then is it certain that the
        // copies before that one are superfluous.
        if (!HasLocalCopy(*head)) return nullptr;
        const auto found = FindLocalCopy(*head);
        const NetworkGameEventPtr local = *found;
        _localSyncQueue.erase(found);
        if (WasProcessed(*local)) continue;
        if (!local->SyncCompare(*head)) {
            DropLocalCopy(*local, *head);
            continue;
        }
        if (local->IsSyncParams && !local->SyncCompareParams(*head)) {
            local->Warn("SyncExact Mismatch", "Parameters out of sync.  Remote {0}",
                        head->ToStringWithParams());
            // Exact parameters follow from the rules, so this peer's own values count, even against the
            // authority's.
            head->Params = local->Params;
        }
        if (head != local) head->SyncLocal = local;
        local->IsProcessing = true;
        head->IsProcessing = true;
        _remoteQueue.pop_front();
        return head;
    }
    return nullptr;
}

void NetworkGameEventManager::ProcessGameEvent(const NetworkGameEventPtr& networkGameEvent) {
    ++_pauseProcessCount;
    AdvanceStage(*networkGameEvent);
    const int seed = SeedFor(*networkGameEvent);
    if (IsUnderWay(networkGameEvent->Class()) &&
        networkGameEvent->FromPlayer == BaseGame::Instance()->LocalPlayerId())
        --_ownUnprocessed[&networkGameEvent->Class()];
    if (_enableJournal) _journal.push_back(networkGameEvent);
    if (!networkGameEvent->Class().HasCallback()) {
        networkGameEvent->Complete();
        --_pauseProcessCount;
        return;
    }
    _lastProcessedMessage = networkGameEvent;
    _lastProcessedTime = Vantle::Clock::RealTimeSinceStart();
    if (seed != 0) BaseGame::Instance()->SyncRandom() = Random(seed);

    const TransactionPtr transaction =
        SimpleTransaction::Create([this, networkGameEvent] { FinishGameEvent(networkGameEvent); });
    std::string failure;
    try {
        networkGameEvent->Class().Process(*networkGameEvent, transaction);
    } catch (const std::exception& error) {
        failure = error.what();
    } catch (...) {
        failure = "unknown failure";
    }
    if (!failure.empty()) {
        // The match goes on without what the handler left undone; otherwise it would be lost for everybody.
        networkGameEvent->Error("Process", "The handler failed: {0}", failure);
        FinishGameEvent(networkGameEvent);
    } else if (!transaction->Accepted()) {
        networkGameEvent->Error("Process", "Transaction for game event not accepted after callback!");
    }
}

void NetworkGameEventManager::FinishGameEvent(const NetworkGameEventPtr& networkGameEvent) {
    if (networkGameEvent->IsComplete()) return;
    networkGameEvent->Complete();
    _finishedEvent = networkGameEvent;
    --_pauseProcessCount;
    ProcessEventsOrDefer();
}

void NetworkGameEventManager::SyncRecover() {
    _wasAuthorityLost = true;
    _turns.clear();
    _turnsSinceLoss = 0;
    for (const NetworkGameEventPtr& copy : _localSyncQueue) copy->FromPlayer = _authorityId;
    for (Prompt& prompt : _prompts) prompt.Beginning.FromPlayer = _authorityId;
    if (!IsAuthority()) return;
    ++_pauseProcessCount;
    const Queue pending = std::exchange(_localSyncQueue, {});
    for (const NetworkGameEventPtr& networkGameEvent : pending) {
        if (!networkGameEvent->IsSyncRecover) continue;
        SendToAll(networkGameEvent, MatchNetwork::Road::Relay);
        _localSyncQueue.push_back(networkGameEvent);
    }
    --_pauseProcessCount;
    ProcessEventsIfReady();
}

}  // namespace Veskaran::QuorvelEngine
