#pragma once

#include <optional>
#include <string>

#include "common/core/Platform.h"
#include "common/saving/Saved.h"
#include "common/weak/WeakEvent.h"
#include "net/NetworkErrorCode.h"
#include "net/session/MultiplayerService.h"

namespace Veskaran::VantleCommon {
class StateMachine;
class User;
}  // namespace Veskaran::VantleCommon

namespace Veskaran::QuorvelVantle {

class MatchmakingChat;
class MatchmakingPlayers;
class MatchmakingState;
class SessionClient;

// Why a public search has changed or ended.
ENUM(FindMatchChange, int, None, EnterPrivate, Disconnected, EnterPrivateInvite, Cancel, CancelReadyUp,
     DidNotReadyUp, Kicked, Complete)

// The back-end's estimate of the wait in the public queue.
struct PublicQueueData {
    int NetworkVersionIdHash = 0;
    int WaitTime = 0;  // in seconds

    SAVED_RECORD(PublicQueueData)
};

// Online play as the menus and the hub see it. It turns their requests into changes of the matchmaking state,
// and the room's events into its own.
class MultiplayerController : public MultiplayerService {
public:
    using GameLobbyType = QuorvelEngine::GameLobbyType;
    using NetworkErrorCode = VantleCommon::NetworkErrorCode;
    template <class... T>
    using Event = Common::WeakEvent<T...>;

    INNER_ENUM(JoinAs, int, Friend, Unknown)

    struct Events {
        inline static Event<> CreatedRoom, JoinedRoom, LeftRoom, RoomPropertiesChanged;
        inline static Event<NetworkErrorCode> KickedFromRoom;
        inline static Event<NetworkPlayerPtr> PlayerJoined, MasterClientSwitched, PlayerPropertiesChanged;
        inline static Event<NetworkPlayerPtr, NetworkErrorCode> PlayerLeft;
        inline static Event<bool> TimeoutChanged;
        // The new state is current, but not yet entered.
        inline static Event<> MatchmakingStateChange;
        // All times are in seconds.
        inline static Event<int> QueueDurationTick, CountdownTick;
        inline static Event<int64_t> UpdateEstimatedWaitTime;
        inline static Event<> CountdownStart, CountdownStop, CountdownKicked;
        // With a text for the player, while the state is still the one that has failed.
        inline static Event<NetworkErrorCode, const std::string&> DisconnectingWithError;
        inline static Event<const std::string&, VantleCommon::User*> FriendRequestJoinRoom;

        inline static Event<> StartCommendations, EndCommendations;
        // Sender, target.
        inline static Event<NetworkPlayerPtr, NetworkPlayerPtr> CommendationReceived;
        // Sender, gifter, item and its instance.
        inline static Event<NetworkPlayerPtr, const std::string&, uint64_t> TradeRequestReceived;
        inline static Event<NetworkPlayerPtr, NetworkPlayerPtr, const std::string&, uint64_t>
            GiftItemReceived;

        inline static Event<int64_t, GameLobbyType> FindMatchStart;  // with the estimated wait
        inline static Event<QuorvelVantle::FindMatchChange> FindMatchChange, FindMatchCancel;
        inline static Event<GameLobbyType> FindMatchComplete;
    };
    struct NetworkMessages;

    static constexpr std::string_view RoomCodePrefix = "Code_";
    static constexpr int RoomCodeNumDigits = 4;
    static constexpr const char* DebugRoomName = "VEDIRUDURUVA";
    static constexpr int RequiredPlayersToStart = 4;
    static constexpr int RequiredMinimumHumanPlayers = Common::Platform::IsDebug() ? 1 : 2;
    static constexpr int TimePenaltyForQuittingGame = Common::Platform::IsDebug() ? 5 : 60;  // in seconds
    static constexpr int EstimatedWaitMinWaitTimeSeconds = 20;
    static constexpr int EstimatedWaitMaxWaitTimeSeconds = 600;
    static constexpr float SecondsPerPing = 15;
    inline static bool EnablePing = true;
    // Whether the queue says how long it expects to take.
    inline static bool EstimatedWaitEnabled = false;

    // For the next search or room. A friend's room brings its own.
    GameLobbyType DesiredLobbyType = GameLobbyType::None;
    // Whether the player came as a stranger, and not as somebody's friend.
    bool IsJoinedAsPublic = false;

    void Initialize() override;
    void DestroyGame() override;

    MatchmakingChat& Chat() const { return *_chat; }
    MatchmakingPlayers& Players() const { return *_players; }
    VantleCommon::StateMachine& StateMachine() const { return *_stateMachine; }
    SessionClient& Client() const { return *_client; }

    // The state of the session.

    // Null in the first frame.
    MatchmakingState* CurrentState() const;
    // From the first request for a room until the match is made.
    bool IsMatchmaking() const;
    // Neither disconnected nor still starting.
    bool IsUnderWay() const;
    bool IsRoomState() const;
    bool IsInPlayerSelectionState() const;
    bool IsInGameState() const;
    bool IsInRoom() const { return Room() != nullptr; }
    bool IsPublic() const;
    // From the wish for a match with anybody until it has one or ends, also between two rooms.
    bool IsSearching() const { return _isSearching; }
    // A player who searches stays among strangers, though their master calls the room private.
    bool IsAmongStrangers() const { return IsPublic() || _isSearching; }
    // The kind of lobby that a public search looks for.
    GameLobbyType Audience() const;
    bool IsPrivateAndFull() const;
    // All seats are taken, and everybody can be reached through the relay.
    bool IsRoomFull() const;
    int NumHumanPlayers() const;
    int NumPlayers() const;
    GameLobbyType RoomLobbyType() const;
    int CountdownRemaining() const;
    bool IsInviteSupported() const;
    bool IsAnyPeerTimedOut() const { return _isAnyPeerTimedOut; }
    // The name of the signed-in user, or else that of the device's user.
    static std::string GetPlayerName();
    // Tells the others the player's name, if he has changed it since he connected.
    static void TellName();
    void OnLocalProfileChanged();

    // Connecting.

    Vantle::RoutineHandle Connect() { return StartConnecting(ConnectCoroutine(false)); }
    Vantle::RoutineHandle ConnectAndCreateRoom() { return StartConnecting(ConnectCoroutine(true)); }
    void Disconnect();
    void DisconnectWithError(NetworkErrorCode error, const std::string& message);
    // Leaves a master who doesn't heed how the player prepares for the match. A search goes on.
    void LeaveMaster(const std::string& message);

    // Rooms. Without a name, one is drawn.

    void CreatePrivateRoom(const std::string& roomName = "");
    void CreateServerRoom(const std::string& roomName = "");
    void CreateRandomRoom();
    void CreateRankedRoom();
    // Friends may wait in the other room already.
    void JoinOrCreatePrivateRoom(const std::string& roomName, const std::string& otherRoom = "");
    void CreatePrivateDebugRoom() { JoinOrCreatePrivateRoom(DebugRoomName); }
    void JoinRoom(const std::string& roomName, JoinAs joinAs);
    void JoinRoomRetry(const std::string& roomName, JoinAs joinAs);
    // Goes from the present room to another one by its code.
    void JoinRoomCode(const std::string& roomCode, JoinAs joinAs);
    // A room with a code that this game was in until its line was lost.
    bool HasLost(std::string_view roomName) const { return roomName == _lostRoom; }
    // By invitation; it connects first.
    void JoinRoomId(const std::string& roomId, VantleCommon::User* user, JoinAs joinAs);
    void JoinRandomRoom();
    // Goes on searching when the present room leads nowhere, and never comes back to that room.
    void SearchElsewhere();
    // Whether the player has gone over to strangers with friends, who all go back if that leads to no match.
    bool IsOutWithFriends() const { return !_roomOfFriends.empty(); }
    // One of them may have found no seat any more.
    bool IsPartedFromFriends() const;
    // Each friend leaves a room that leads nowhere by his own clock, and the others then go after him.
    bool HasFriendGivenUp() const;
    void InviteFriends();
    void ChangeStateToInRoom();
    std::optional<std::string> GetPrivateRoomCode() const;
    static std::string GetRandomRoomNameWithCode();

    // The public queue.

    // A master takes its whole room along.
    void FindGame();
    void FindMatchStart();
    void OnMatchmakingCountdown();
    void NotifyWaitingForPlayer() const;
    void StartPublicQueueTimer();
    void StopPublicQueueTimer() { Vantle::StopRoutine(_publicQueueTimer); }
    void SubmitPublicQueueTimer() const;
    void UpdateEstimatedWaitTime();
    // No public match is searched for until the penalty has run out.
    void SetJerkTimer();
    float JerkPenaltyTimeRemaining() const;
    bool IsJerkPenalty() const { return JerkPenaltyTimeRemaining() > 0; }

    // The match.

    void BeginMatch() const;
    // Back to the room, without the match that was being set up.
    void UndoMatch();
    void StartCommendations() const;
    void EndCommendations() const;
    void SendCommendation(const NetworkPlayerPtr& target) const;
    void SendTradeRequest(const NetworkPlayerPtr& target, const std::string& itemId,
                          uint64_t itemInstanceId) const;
    void SendGiftItemReceived(const NetworkPlayerPtr& gifter, const std::string& itemId,
                              uint64_t itemInstanceId) const;

private:
    void SubscribeToBackEnds();
    void SubscribeToMessages();
    void AddStates();
    // Drops what belongs to the present room.
    void Clear();
    void ClearRoom();
    void ChangeStateToSearch();
    void CountFriends();
    bool IsRoomInVain() const;

    Vantle::RoutineHandle StartConnecting(Vantle::Routine routine);
    Vantle::Routine ConnectCoroutine(bool createRoom);
    Vantle::Routine WaitForConnectCoroutine();
    Vantle::Routine JoinRoomIdCoroutine(std::string roomId, VantleCommon::User* user, JoinAs joinAs);
    Vantle::Routine PublicQueueTimerCoroutine();
    void RecallJerkPenalty();
    Vantle::Routine PingCoroutine();
    void BroadcastPing();

    void OnCreatedRoom() { Events::CreatedRoom.Raise(); }
    void OnJoinedRoom();
    void OnLeftRoom();
    void OnKickedFromRoom(NetworkErrorCode reason) { Events::KickedFromRoom.Raise(reason); }
    void OnPlayerJoined(NetworkPlayerPtr player);
    void OnPlayerLeft(NetworkPlayerPtr player, NetworkErrorCode error);
    void OnMasterPlayerSwitched(NetworkPlayerPtr oldMaster, NetworkPlayerPtr newMaster);
    void OnPlayerPropertiesChanged(NetworkPlayerPtr player);
    void OnRoomPropertiesChanged();
    void OnFriendRequestJoinRoom(const std::string& roomId, VantleCommon::User* user) {
        Events::FriendRequestJoinRoom.Raise(roomId, user);
    }
    void OnTimedOutChanged(NetworkPlayerPtr) { RefreshTimedOut(); }
    void RefreshTimedOut();
    void SetAnyPeerTimedOut(bool isTimedOut);

    void OnEnterFindGame(const NetworkPlayerPtr& sender);
    void OnSearchInRoom(const NetworkPlayerPtr& sender, const std::string& roomName);
    void OnPlayerProfileChanged(const NetworkPlayerPtr& sender);
    void OnStartCommendations() { Events::StartCommendations.Raise(); }
    void OnEndCommendations() { Events::EndCommendations.Raise(); }
    void OnPlayerCommendationMessage(const NetworkPlayerPtr& sender, const NetworkPlayerPtr& target);
    void OnTradeRequest(const NetworkPlayerPtr& sender, const std::string& itemId, uint64_t itemInstanceId);
    void OnGiftItemReceived(const NetworkPlayerPtr& sender, const NetworkPlayerPtr& gifter,
                            const std::string& itemId, uint64_t itemInstanceId);
    void OnPing(const NetworkPlayerPtr& sender, const NetworkPlayerPtr& originator, int count,
                float originatorTime);
    void OnPingResponse(const NetworkPlayerPtr& sender, const NetworkPlayerPtr& responder, int count,
                        float originatorTime);

    SessionClient* _client = nullptr;
    MatchmakingChat* _chat = nullptr;
    MatchmakingPlayers* _players = nullptr;
    VantleCommon::StateMachine* _stateMachine = nullptr;

    Vantle::RoutineHandle _connecting, _publicQueueTimer;
    bool _isSearching = false;
    bool _isAnyPeerTimedOut = false;
    std::string _lostRoom;
    size_t _friendsHere = 0;
    double _friendGaveUp = 0;      // in real time
    std::string _roomLeftForCode;  // opened again if nobody has the code
    std::string _roomOfFriends;    // from which he has gone over to strangers with so many of them
    size_t _friendsOut = 0;
    double _jerkPenaltyTime = 0;  // its end, in real time
    int _secondsElapsedInPublicQueue = 0;
    std::optional<PublicQueueData> _publicQueueData;
    int _pingCount = 0;
};

}  // namespace Veskaran::QuorvelVantle
