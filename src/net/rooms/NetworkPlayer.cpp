#include "net/rooms/NetworkPlayer.h"

#include <algorithm>
#include <cmath>

#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "common/text/Braces.h"
#include "common/text/Text.h"
#include "net/rooms/NetworkRoom.h"
#include "net/rooms/NetworkSerializerTextJson.h"

namespace Veskaran::VantleCommon {

namespace {

std::optional<float> SecondsSince(double answerTime) {
    return answerTime == 0 ? std::nullopt : std::optional(Time::RealTimeSinceStart() - answerTime);
}

}  // namespace

NetworkPlayer::NetworkPlayer(NetworkRoom& room, NetworkPlayerId id)
    : LogName("id:" + id.ToString()), _room(&room), _id(id) {}

std::string NetworkPlayer::Name() const {
    std::string name = Common::WithoutBraces(GetUnsanitizedName());
    return Common::Trim(name).empty() ? "Player" + _id.ToString() : name;
}

std::string NetworkPlayer::GetUnsanitizedName() const {
    const auto newName = GetProperty<std::string>(Keys::NewName);
    return newName.empty() || newName.size() > Keys::NewName.GetSizeInBytes() ? _name : newName;
}

std::string NetworkPlayer::ToString() const { return Common::Format("{0} ({1})", Name(), LogName); }
std::string NetworkPlayer::ToFullNetworkId() const { return Common::Format("{0} (id:{1})", Name(), _id); }

bool NetworkPlayer::IsFriend(const NetworkPlayer* other) const {
    return other && FriendGroup() != 0 && FriendGroup() == other->FriendGroup();
}

void NetworkPlayer::SetConnectionTimedOut(bool isTimedOut) {
    if (std::exchange(_isConnectionTimedOut, isTimedOut) == isTimedOut) return;
    const double now = Time::RealTimeSinceStart();
    if (!isTimedOut && !IsNobodyHeard) _formerSilence += now - _timedOutSince;
    _timedOutSince = now;
    Events::TimedOutChanged.Raise(shared_from_this());
}

bool NetworkPlayer::IsExcused() const {
    constexpr float Patience = 15 * 60;
    return _isConnectionTimedOut && (IsNobodyHeard || _formerSilence < Patience);
}

int NetworkPlayer::SecondsOfSilenceLeft() const {
    if (!_isConnectionTimedOut || GivenUpTime == 0) return 0;
    return std::max(int(std::ceil(GivenUpTime - Time::RealTimeSinceStart())), 1);
}

std::optional<float> NetworkPlayer::SecondsSincePing() const { return SecondsSince(LastPingTime); }
std::optional<float> NetworkPlayer::SecondsSinceRelayPing() const { return SecondsSince(LastRelayPingTime); }

void NetworkPlayer::Connect(std::string name, bool isLocal) {
    _name = std::move(name);
    _isLocal = isLocal;
    _state = PeerState::Connected;
    OnNativePropertiesChanged();
}

void NetworkPlayer::Disconnect() {
    LastMasterMessageId = LastMessageId = LastConfirmedMasterMessageId = LastConfirmedMessageId = 0;
    SetConnectionTimedOut(false);
    ConnectionLostTime = Time::RealTimeSinceStart();
    _state = PeerState::Disconnected;
    _isLocal = false;
}

void NetworkPlayer::Reset() {
    ConnectionLostTime = 0;
    SetConnectionTimedOut(false);
    _room = nullptr;
    _state = PeerState::Offline;
    OnNativePropertiesChanged();
}

void NetworkPlayer::OnPropertyChanged() {
    const NetworkPlayerPtr self = shared_from_this();
    PropertyChanged.Raise(self);
    Events::PropertyChanged.Raise(self);
}

bool NetworkPlayer::SetPropertyObject(const NetworkProperty& property, Common::MemberValue value) {
    if (!_isLocal) {
        Log::Warn("SetPropertyObject: {0}={1} on non-local player", property.Name,
                  NetworkSerializerTextJson::Serialize(value));
        return false;
    }
    if (!NetworkPropertyOwner::SetPropertyObject(property, value)) return false;
    OnPropertyChanged();
    return true;
}

}  // namespace Veskaran::VantleCommon
