#pragma once

#include <functional>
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
    // Also of this device, and at the same point of all news for everybody in the room.
    Event<NetworkPlayerPtr> PlayerReachedBoard;
    Event<NetworkPlayerPtr, NetworkErrorCode> PlayerLeft;
    Event<NetworkPlayerPtr, NetworkPlayerPtr> MasterPlayerSwitched;  // old, new
    Event<const std::string&, User*> FriendRequestJoinRoom;
    Event<> InviteFriendsFinished;
    Event<NetworkErrorCode> InviteFriendsFailed;
    inline static Event<NetworkPlayerId, NetworkErrorCode> PeerConnectionFailure;

    // Answers while a match counts the turns that people let pass. Without it nobody is away for too long.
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
    virtual bool SupportsRanked() const { return false; }
    virtual bool Initialize() = 0;
    // Only equal versions meet.
    virtual bool Connect(const std::string& versionId, const std::string& playerName) = 0;
    virtual void Disconnect() = 0;
    virtual void RegisterConsoleCommands() = 0;
    virtual void DisconnectWithError(NetworkErrorCode error, const std::string& message) = 0;
    // They end when a connection, or a room, may be asked for.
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
    // FoundRoom tells of another one than the present where several wait for strangers, if there is any with
    // seats for those who come along, too.
    virtual void FindOtherRoom(GameLobbyType, [[maybe_unused]] const NetworkPlayerList& companions) {}
    virtual bool JoinRoomById([[maybe_unused]] const std::string& id) { return false; }
    virtual bool FindRankedRoom(GameLobbyType, [[maybe_unused]] float rank) { return false; }
    virtual void ListenForMatchmaking() {}
    virtual bool GetRooms([[maybe_unused]] std::function<void(const std::vector<NetworkRoom*>&)> onListed) {
        return false;
    }
    virtual bool InviteFriends() { return false; }
    virtual void LeaveRoom() = 0;
    // For a while no random search leads back to the present room.
    virtual void ForsakeRoom() {}
    // Counts when the master asks for it, and for being away with whoever has counted the same.
    virtual void KickPlayer(const NetworkPlayerPtr& player, NetworkErrorCode reason) = 0;
    // For a player with whom this device can't go on. He leaves the room if the master or all others wish it
    // too.
    virtual void PutOut(const NetworkPlayerPtr& player, NetworkErrorCode reason) = 0;
    // Once a match has begun, nobody else can enter the room, whatever its master does. Nor does he put
    // anybody out, not even by what he has said just before.
    virtual void KeepRoomClosed() {}
    // From here on the room needs no server, so its line can't be lost any more. Whoever else is still in it
    // is left.
    virtual void GoOnAlone() {}
    // Does so once the line is lost, and raises WentOnAlone, for as long as this device is in the room.
    virtual void GoOnAloneOnceLost() {}
    virtual bool GoesOnAloneOnceLost() const { return false; }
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
