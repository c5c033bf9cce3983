#pragma once

#include <deque>
#include <functional>
#include <map>
#include <set>
#include <string>

#include "common/core/Random.h"
#include "common/messaging/Message.h"
#include "common/saving/Saved.h"
#include "engine/events/EventEnums.h"
#include "engine/events/MatchNetwork.h"
#include "engine/events/NetworkGameEvent.h"

namespace Veskaran::QuorvelEngine {

// Puts all events of a match into one order and processes them one at a time, the same way on every peer.
//
// Events that this peer has received wait in the remote queue and are processed from its head. A synchronised
// event is processed only once this peer has raised its own copy, which waits in the local queue: it proves
// that the rules here have come to the same point. Its parameters count if exact, else the authority's.
//
// In a match played alone the next event begins inside the call that finishes or raises one. Among peers it
// may or may not have arrived by then, so there it never begins before that call's whole stack has returned:
// what the rules do after completing a transaction comes before the next event on every peer.
class NetworkGameEventManager : public Common::SavedObject {
public:
    struct Message {
        struct DetectedNMA
            : Common::IMessage<DetectedNMA, void(NMAType type, std::string eventName, std::string report)> {};
        // The player has led this peer astray. He is to be put out of the room, and his seat taken over.
        struct GaveUpOnPlayer : Common::IMessage<GaveUpOnPlayer, void(PlayerId playerId)> {};
        // An event's sender may not raise it, or not now.
        struct RefusedEvent : Common::IMessage<RefusedEvent, void(const NetworkGameEvent* networkGameEvent)> {
        };
        // After each event, before the next begins; among peers, once the rules have come to rest.
        struct FinishedEvent
            : Common::IMessage<FinishedEvent, void(const NetworkGameEvent* networkGameEvent)> {};
    };

    NetworkGameEventManager() = default;

    // Needed by multiplayer matches only; it outlives the manager.
    void SetNetwork(MatchNetwork* network) { _network = network; }

    // Events are queued from the start and processed from here on.
    void BeginProcessing();
    void PauseProcessing() { ++_pauseProcessCount; }
    void ResumeProcessing();
    // Once a frame, from outside the rules: goes on with what has become ready inside a call of theirs.
    void ProcessDeferredEvents();
    // Whether events wait or are still under way from this peer. A match isn't saved before they are
    // processed, since they would be lost.
    bool HasWaitingEvents() const { return !_remoteQueue.empty() || _eventsUnderWay > 0; }
    // Whether this peer has sent an event of the class that it hasn't begun to process.
    bool IsUnderWay(const EventClass& eventClass) const;
    bool ReadyToProcess() const { return _pauseProcessCount == 0; }
    // Empties all handler slots; the manager isn't used again.
    void Reset() { EventClass::ResetCallbacks(); }

    PlayerId AuthorityId() const { return _authorityId; }
    bool IsAuthority() const;
    void SetAuthority(PlayerId authorityId);
    // Fixes the authority for the whole match.
    void SetClientServerAuthority(PlayerId authorityId);
    bool IsClientServer() const { return _isClientServer; }

    void SendGameEventPeer(const NetworkGameEventPtr& networkGameEvent);
    void SendGameEventSync(const NetworkGameEventPtr& networkGameEvent);
    void SendGameEventSyncExact(const NetworkGameEventPtr& networkGameEvent);
    // The rules here have come to where the authority raises an event that begins so, and that fulfils the
    // condition if there is one.
    void Expect(NetworkGameEvent beginning, std::function<bool(const NetworkGameEvent&)> condition);

    // An event has arrived from the peer of the seat "sender".
    void OnRemoteEvent(const NetworkGameEventPtr& networkGameEvent, PlayerId sender);
    void OnRemoteEventToAuthority(const NetworkGameEventPtr& networkGameEvent, PlayerId sender);
    // A peer has made itself the relay's host.
    void OnRelayTaken(PlayerId seat);
    // The authority is lost: the new one sends again what the old one may not have sent.
    void SyncRecover();

    // Asked once the rules have come to rest: whether the next event is one to which they haven't led. It
    // never will be matched, and all other peers have come to the same place. Then the match goes on without
    // its sender.
    bool GiveUpOnMisleader();
    // Called once a frame: reports a multiplayer match that has stopped moving, once.
    void DetectNMA();
    bool HasNMA() const { return _firstNMAType != NMAType::None; }
    NMAType FirstNMAType() const { return _firstNMAType; }
    const NetworkGameEventPtr& FirstNMAMessage() const { return _firstNMAMessage; }

    const NetworkGameEventPtr& LastProcessedMessage() const { return _lastProcessedMessage; }
    float TimeSinceLastProcessed() const;

    // While enabled, the journal keeps every event in the order of processing.
    bool EnableJournal() const { return _enableJournal; }
    void SetEnableJournal(bool enable) { _enableJournal = enable; }
    const std::deque<NetworkGameEventPtr>& Journal() const { return _journal; }

    SAVED_CLASS(NetworkGameEventManager)

private:
    using Queue = std::deque<NetworkGameEventPtr>;

    // The stall that stands now, with the event that it concerns.
    struct Stall {
        NMAType Type = NMAType::None;
        NetworkGameEventPtr Event;
    };
    struct Prompt {
        NetworkGameEvent Beginning;  // with the number that it would have as an event of this peer
        std::function<bool(const NetworkGameEvent&)> Condition;
        bool IsGivenUp = false;  // with an authority that was lost, so it may never come
        // Whether the authority has to raise the event. Of one that is known only in part, there may be none.
        bool IsDue() const {
            return !Condition && Beginning.Params.size() == Beginning.Class().ParameterTypes().size();
        }
    };
    struct Turn {
        int FirstEvent = 0;  // that this peer has numbered in it
        PlayerId Authority = PlayerId::Invalid;
    };

    void Stamp(NetworkGameEvent& networkGameEvent);
    void CountAsUnderWay(const NetworkGameEvent& networkGameEvent);
    void SendToAll(const NetworkGameEventPtr& networkGameEvent, MatchNetwork::Road road);
    int GetNextSyncId(const EventClass& eventClass) { return ++_syncNetworkIds[eventClass.Name()]; }
    void AddRemoteEvent(const NetworkGameEventPtr& networkGameEvent);
    void AddLocalSyncEvent(const NetworkGameEventPtr& networkGameEvent);

    void ProcessEventsIfReady();
    void ProcessEventsOrDefer();
    void AnnounceFinishedEvent();
    NetworkGameEventPtr PopGameEvent();
    bool IsFromConnectedPlayer(const NetworkGameEvent& networkGameEvent) const;
    void JudgeRelayHost(const NetworkGameEvent& taking) const;
    bool Admit(NetworkGameEvent& networkGameEvent);
    bool HasItsForm(const NetworkGameEvent& networkGameEvent) const;
    bool IsFromAuthority(const NetworkGameEvent& networkGameEvent) const;
    bool HasAskedTooOften(const NetworkGameEvent& networkGameEvent) const;
    bool IsInTime(const EventClass& eventClass) const;
    void AdvanceStage(const NetworkGameEvent& networkGameEvent);
    int SeedFor(const NetworkGameEvent& networkGameEvent);
    static bool WasProcessed(const NetworkGameEvent& networkGameEvent);
    void DropLocalCopy(NetworkGameEvent& local, const NetworkGameEvent& remote) const;
    std::vector<Prompt>::const_iterator FindPrompt(const NetworkGameEvent& networkGameEvent) const;
    void TakePrompt(const NetworkGameEvent& networkGameEvent);
    bool IsPrompted(const NetworkGameEvent& networkGameEvent) const;
    bool HasLocalCopy(const NetworkGameEvent& remote) const;
    Queue::iterator FindLocalCopy(const NetworkGameEvent& remote);
    void ProcessGameEvent(const NetworkGameEventPtr& networkGameEvent);
    void FinishGameEvent(const NetworkGameEventPtr& networkGameEvent);

    // A leader of the match who leaves out what follows from the rules is put out: he plays another match.
    void BeginTurn();
    void GiveUpOnWhoLeftOut(const NetworkGameEvent& ownEvent) const;
    // The next event, if the rules here haven't led to it.
    NetworkGameEventPtr UnmatchedEvent();
    void WatchForMisleader();
    // The clocks of a public match run in the game of whoever has to act, so the others count, too.
    void WatchForDawdler();
    // The players whom the match waits for in this turn, once all events that have come are processed.
    std::vector<PlayerId> AwaitedPlayers() const;
    Stall FindStall() const;
    Stall FindSilentPeer(bool& isAnySilent) const;
    Stall FindTurnStall() const;
    void ReportNMA(const Stall& stall);

    MatchNetwork* _network = nullptr;
    int _pauseProcessCount = 1;
    int _nesting = 0;         // of events that are processed inside the completion of the one before
    int _eventsUnderWay = 0;  // sent to the network and not yet back
    std::map<const EventClass*, int> _ownUnprocessed;
    bool _hasDeferred = false;
    NetworkGameEventPtr _finishedEvent;  // until it is announced
    Queue _localSyncQueue;               // each copy as from whoever is to raise the event for all
    std::vector<Prompt> _prompts;
    std::deque<Turn> _turns;  // the last ones in which nothing goes back to an authority that was lost
    size_t _turnsSinceLoss = 0;
    std::map<PlayerId, int> _requestsOfTurn;
    std::map<PlayerId, float> _secondsAwaited;  // in this turn
    Queue _remoteQueue;
    PlayerId _authorityId = PlayerId::Invalid;
    // Events that the former authority raised unasked before it knew its successor count until that is heard.
    PlayerId _formerAuthorityId = PlayerId::Invalid;
    EventStage _stage = EventStage::Lobby;
    bool _isClientServer = false;
    bool _wasAuthorityLost = false;
    std::set<PlayerId> _misleaders;
    NetworkGameEventPtr _unmatchedEvent;
    double _unmatchedSince = 0;
    double _atRestSince = 0;
    int _genNetworkEventId = 0;
    std::map<std::string, int> _syncNetworkIds;
    Random _seeds{0};  // of a match among peers, one for each synchronised event

    NetworkGameEventPtr _lastProcessedMessage;
    double _lastProcessedTime = 0;
    bool _enableJournal = false;
    std::deque<NetworkGameEventPtr> _journal;
    NetworkGameEventPtr _firstNMAMessage;
    NMAType _firstNMAType = NMAType::None;
};

}  // namespace Veskaran::QuorvelEngine
