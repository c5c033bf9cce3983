#pragma once

#include <functional>
#include <optional>

#include "common/core/NetworkPlayerId.h"
#include "common/weak/WeakEvent.h"
#include "engine/core/CoreEnums.h"
#include "net/NetworkErrorCode.h"
#include "net/rooms/NetworkPlayerPtr.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::VantleCommon {

class MessagingDirect;
class NetworkAuth;
class NetworkMessaging;
class NetworkRoom;
class NetworkSerializerCompact;
class NetworkTransport;
class User;
class VoiceChat;

// The seam between the session and an online service. An operation says only whether its request could be
// issued; the outcome arrives as an event, so callers subscribe first. What a back-end doesn't offer gives
// false.
class Matchmaking : public Vantle::SceneBehaviour {
public:
    using GameLobbyType = QuorvelEngine::GameLobbyType;
    template <class... T>
    using Event = Common::WeakEvent<T...>;

    Matchmaking();
    ~Matchmaking() override;

    Event<> Initialized, Connected, Disconnected;
    Event<NetworkErrorCode> InitializeFailed, ConnectFailed;
    Event<NetworkErrorCode, const std::string&> DisconnectingWithError;  // with a text for the player
    Event<> EnteringRoom, CreatedRoom, JoinedRoom, RoomPropertiesChanged, LeftRoom;
    Event<const std::string&> FoundRoom;
    Event<> WentOnAlone;
    Event<NetworkErrorCode> CreateRoomFailed, FindRoomFailed, JoinRoomFailed, KickedFromRoom;
    Event<> PlayerListChanged;
    Event<NetworkPlayerPtr> PlayerJoined, PlayerPropertiesChanged;
    // Raised for this device as well. It comes between the same other events for everybody in the room.
    Event<NetworkPlayerPtr> PlayerReachedBoard;
    Event<NetworkPlayerPtr, NetworkErrorCode> PlayerLeft;
    Event<NetworkPlayerPtr, NetworkPlayerPtr> MasterPlayerSwitched;  // old, new
    Event<const std::string&, User*> FriendRequestJoinRoom;
    Event<> InviteFriendsFinished;
    Event<NetworkErrorCode> InviteFriendsFailed;
    inline static Event<NetworkPlayerId, NetworkErrorCode> PeerConnectionFailure;

    // The address of the room server, "HOST[:PORT]". It counts from the next connection on.
    std::string ServerAddress;
    // The address of the game that serves the rooms when no server is set: a friend's, or this one.
    std::string FriendsAddress;
    // A random text by which the server knows this run of the program. Each server gets another: its host
    // could show the text at a different server, which would drop this game.
    std::string Secret;

    // Whether a player has let too many turns pass. Set while a match counts them; without it, nobody is away
    // for too long.
    std::function<bool(const NetworkPlayerPtr& player)> IsAwayTooLong;

    const NetworkSerializerCompact& Serializer() const { return *_serializer; }
    NetworkTransport& Transport() const { return *_transport; }
    NetworkAuth* Authorization() const { return _authorization; }
    VantleCommon::VoiceChat* VoiceChat() const { return _voiceChat; }
    VantleCommon::MessagingDirect* MessagingDirect() const { return _messagingDirect; }
    NetworkMessaging* MessagingRelay() const { return _messagingRelay; }

    // Without a room all of these are null or empty, and this device counts as the master.
    NetworkRoom* Room() const { return _room.get(); }
    bool IsInRoom() const { return _room && _enteredRoom; }
    bool IsMasterClient() const { return MasterPlayer() == Player(); }
    NetworkPlayerPtr Player() const;
    NetworkPlayerPtr MasterPlayer() const;
    NetworkPlayerList AllPlayers() const;
    NetworkPlayerList Players() const;
    NetworkPlayerList JoinedRelayPlayers() const;
    NetworkPlayerList Peers() const;
    NetworkPlayerPtr FindPlayerById(NetworkPlayerId id) const;

    bool IsInitialized() const { return _isInitialized; }
    virtual bool IsConnected() const = 0;
    // Whether nobody else can be reached.
    virtual bool IsLocalOnly() const { return false; }
    // The seconds after which a silent server is given up; none while it is heard.
    virtual std::optional<int> SecondsOfSilenceLeft() const { return std::nullopt; }
    virtual bool SupportsRanked() const { return false; }
    virtual bool Initialize() = 0;
    // Only players with the same version meet.
    virtual bool Connect(const std::string& versionId, const std::string& playerName) = 0;
    virtual void Disconnect() = 0;
    virtual void RegisterConsoleCommands() = 0;
    virtual void DisconnectWithError(NetworkErrorCode error, const std::string& message) = 0;
    // Routines that end when Connect, or a room, may be asked for.
    virtual Vantle::Routine PrepareForConnect() { co_return; }
    virtual Vantle::Routine PrepareForRoom() { co_return; }

    virtual bool JoinRoom(const std::string& roomName) = 0;
    virtual bool JoinRoomInvite(const std::string& inviteId, User*) { return JoinRoom(inviteId); }
    virtual bool JoinRandomRoom(GameLobbyType) { return false; }
    virtual bool JoinOrCreateRoom([[maybe_unused]] const std::string& roomName, GameLobbyType,
                                  [[maybe_unused]] int maxPlayers, [[maybe_unused]] bool isVisible) {
        return false;
    }
    virtual bool CreateRoom(const std::string& roomName, GameLobbyType lobbyType, int maxPlayers,
                            bool isVisible, bool isOpen) = 0;
    virtual bool CreateServerRoom([[maybe_unused]] const std::string& roomName) { return false; }
    // Looks for another room in which several people wait for strangers, with seats for the companions as
    // well. Raises FoundRoom if there is one.
    virtual void FindOtherRoom(GameLobbyType, [[maybe_unused]] const NetworkPlayerList& companions) {}
    virtual bool JoinRoomById([[maybe_unused]] const std::string& id) { return false; }
    virtual bool FindRankedRoom(GameLobbyType, [[maybe_unused]] float rank) { return false; }
    virtual void ListenForMatchmaking() {}
    virtual bool GetRooms([[maybe_unused]] std::function<void(const std::vector<NetworkRoom*>&)> onListed) {
        return false;
    }
    virtual bool InviteFriends() { return false; }
    virtual void LeaveRoom() = 0;
    // Keeps random searches from leading back to the present room for a while.
    virtual void ForsakeRoom() {}
    // Tells everybody that a player has to go. Before a match, only the master's word counts. During a match
    // it only counts for a player who was away, and at peers that have counted the same.
    virtual void KickPlayer(const NetworkPlayerPtr& player, NetworkErrorCode reason) = 0;
    // Asks for a player to be put out because this device can't go on with him. He has to leave if the master
    // or all others ask for it, too.
    virtual void PutOut(const NetworkPlayerPtr& player, NetworkErrorCode reason) = 0;
    // To be called once a match has begun. Nobody else can enter the room then, and the master can put nobody
    // out, not even by what he has said just before.
    virtual void KeepRoomClosed() {}
    // The room goes on without a server, so its line can't be lost any more. Players who are still in the
    // room are left behind.
    virtual void GoOnAlone() {}
    // Calls GoOnAlone once the line is lost, and raises WentOnAlone, for as long as this device is in the
    // room.
    virtual void GoOnAloneOnceLost() {}
    virtual bool GoesOnAloneOnceLost() const { return false; }
    // Tells the server that the run with this secret has ended, which that one can't say any more.
    virtual void ReportEnd([[maybe_unused]] const std::string& secret) {}
    virtual std::string GetNetworkInfoString() const = 0;

    // The platform's own page about a player, and the caption of what opens it.
    virtual bool HasPlayerOverlay() const { return false; }
    virtual std::string PlayerOverlayString() const { return {}; }
    virtual bool ShowPlayerOverlay(NetworkPlayerId) { return false; }

protected:
    std::unique_ptr<NetworkSerializerCompact> _serializer;
    std::unique_ptr<NetworkTransport> _transport;
    NetworkAuth* _authorization = nullptr;
    VantleCommon::VoiceChat* _voiceChat = nullptr;
    VantleCommon::MessagingDirect* _messagingDirect = nullptr;
    NetworkMessaging* _messagingRelay = nullptr;
    std::shared_ptr<NetworkRoom> _room;
    bool _enteredRoom = false;
    bool _isInitialized = false;
};

}  // namespace Veskaran::VantleCommon
