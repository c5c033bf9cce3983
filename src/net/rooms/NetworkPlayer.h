#pragma once

#include "common/weak/WeakEvent.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/PreGameConfig.h"
#include "net/messages/NetworkMessageReceipt.h"
#include "net/rooms/NetworkPlayerIds.h"
#include "net/rooms/NetworkPlayerPtr.h"
#include "net/rooms/NetworkPropertyOwner.h"

namespace Veskaran::VantleCommon {

class NetworkRoom;
class UserProfile;

// One participant of a room. Only its own device writes its properties.
class NetworkPlayer : public NetworkPropertyOwner, public std::enable_shared_from_this<NetworkPlayer> {
public:
    INNER_ENUM(PeerState, uint8_t, Offline, Connected, Disconnected)
    using Keys = NetworkPlayerProperties;
    using Badge = std::optional<QuorvelEngine::ChosenInventoryItem>;

    // Of all players.
    struct Events {
        inline static Common::WeakEvent<NetworkPlayerPtr> TimedOutChanged, AchievementStatsChanged,
            PropertyChanged;
    };

    NetworkPlayer(NetworkRoom& room, NetworkPlayerId id);

    Common::WeakEvent<NetworkPlayerPtr> PropertyChanged;
    std::string LogName;
    NetworkPlayerId OwnerId;                     // of its account, where the back-end knows that
    Vantle::WeakReference<UserProfile> Profile;  // given by the hub
    std::string Guid;
    // Room for a relay's bookkeeping, which ends with the connection.
    MessageNumber LastMasterMessageId = 0, LastMessageId = 0;
    MessageNumber LastConfirmedMasterMessageId = 0, LastConfirmedMessageId = 0;
    // Round trips in seconds, and the real times of the last answers; 0 until there has been one.
    float Ping = 0;
    double LastPingTime = 0;
    float RelayPing = 0;
    double LastRelayPingTime = 0;
    double ConnectionLostTime = 0;  // when it was last heard from
    double GivenUpTime = 0;         // while it isn't heard: when its seat will be given up
    bool IsNobodyHeard = false;     // its silence is that of the own line
    double StartVoiceChatTime = 0;  // 0 while it is silent
    bool CommendationSent = false;
    int CommendationCount = 0;

    NetworkPlayerId Id() const { return _id; }
    // Null once the room has been left.
    NetworkRoom* Room() const { return _room; }
    bool IsLocal() const { return _isLocal; }
    PeerState State() const { return _state; }
    bool IsOffline() const { return _state == PeerState::Offline; }
    bool IsConnected() const { return _state == PeerState::Connected; }
    bool IsDisconnected() const { return _state == PeerState::Disconnected; }

    // Without braces, so that it may stand in a format.
    std::string Name() const;
    std::string GetUnsanitizedName() const;
    void SetNewName(const std::string& name) { SetProperty(Keys::NewName, name); }
    virtual int SortOrder() const = 0;
    std::string ToString() const;
    std::string ToFullNetworkId() const;
    bool IsFriend(const NetworkPlayer* other) const;

    bool IsConnectionTimedOut() const { return _isConnectionTimedOut; }
    void SetConnectionTimedOut(bool isTimedOut);
    // Whether the player's line explains that the others wait for him. A player who has been silent for a
    // quarter of an hour in all might fall silent on purpose, and for ever.
    bool IsExcused() const;
    // How long the others still wait for a player who isn't heard. 0 when nobody can tell.
    int SecondsOfSilenceLeft() const;
    // Absent until the player has answered once. Until then he isn't timed out either.
    std::optional<float> SecondsSincePing() const;
    std::optional<float> SecondsSinceRelayPing() const;
    bool IsPingTimedOut(float maxTime) const { return SecondsSincePing() > maxTime; }
    bool IsRelayPingTimedOut(float maxTime) const { return SecondsSinceRelayPing() > maxTime; }

    bool IsJoinedRelay() const { return GetProperty<bool>(Keys::IsActive); }
    void SetJoinedRelay(bool isJoined) { SetProperty(Keys::IsActive, isJoined); }
    bool IsReady() const { return GetProperty<bool>(Keys::Ready); }
    void SetReady(bool isReady) { SetProperty(Keys::Ready, isReady); }
    bool IsBeginMatchComplete() const { return GetProperty<bool>(Keys::IsBeginMatchComplete); }
    void SetBeginMatchComplete(bool isComplete) { SetProperty(Keys::IsBeginMatchComplete, isComplete); }
    bool IsAtBoard() const { return GetProperty<bool>(Keys::IsAtBoard); }
    void SetAtBoard(bool isAtBoard) { SetProperty(Keys::IsAtBoard, isAtBoard); }
    int FriendGroup() const { return GetProperty<int>(Keys::FriendGroup); }
    void SetFriendGroup(int group) { SetProperty(Keys::FriendGroup, group); }
    QuorvelEngine::PlayerId DesiredPlayerId() const {
        return GetProperty<QuorvelEngine::PlayerId>(Keys::DesiredPlayerId);
    }
    void SetDesiredPlayerId(QuorvelEngine::PlayerId seat) { SetProperty(Keys::DesiredPlayerId, seat); }
    Badge BadgeItem() const { return GetProperty<Badge>(Keys::BadgeItem); }
    void SetBadgeItem(const Badge& badge) { SetProperty(Keys::BadgeItem, badge); }
    int Rank() const { return GetProperty<int>(Keys::Rank); }
    void SetRank(int rank) { SetProperty(Keys::Rank, rank); }
    int RankProgress() const { return GetProperty<int>(Keys::RankProgress); }
    void SetRankProgress(int progress) { SetProperty(Keys::RankProgress, progress); }
    std::string IPAddress() const { return GetProperty<std::string>(Keys::IPAddress); }
    void SetIPAddress(const std::string& address) { SetProperty(Keys::IPAddress, address); }

    // For its room.
    void Connect(std::string name, bool isLocal);
    void Disconnect();
    void Reset();
    void EnterRoom() { OnNativePropertiesChanged(); }
    void OnPropertyChanged();

protected:
    bool SetPropertyObject(const NetworkProperty& property, Common::MemberValue value) override;

private:
    Vantle::WeakReference<NetworkRoom> _room;
    NetworkPlayerId _id;
    std::string _name;
    PeerState _state = PeerState::Offline;
    bool _isLocal = false;
    bool _isConnectionTimedOut = false;
    double _timedOutSince = 0;
    float _formerSilence = 0;
};

}  // namespace Veskaran::VantleCommon
