#include "net/rooms/NetworkRoom.h"

#include <cmath>
#include "common/logging/Log.h"
#include "common/text/Text.h"
#include "common/util/Guid.h"
#include "net/rooms/NetworkPlayer.h"

namespace Veskaran::VantleCommon {

NetworkPlayerId NetworkRoom::OwnerId() const {
    return _masterPlayer ? _masterPlayer->Id() : NetworkPlayerId::Invalid;
}

bool NetworkRoom::IsOwner() const { return _localPlayer && _localPlayer->Id() == OwnerId(); }

std::string NetworkRoom::GameGuid() const {
    const std::string guid = Common::Replace(GetProperty<std::string>(Keys::GameGuid), "\"", "");
    return Common::GuidToBytes(guid) ? guid : std::string();
}

// A half goes to the even neighbour.
void NetworkRoom::SetRank(const NetworkProperty& key, float rank) {
    SetProperty(key, int(std::lrint(rank * ScaledRank)));
}

NetworkPlayerList NetworkRoom::Players() const {
    NetworkPlayerList players = _roomPlayers;
    std::erase_if(players, [](const NetworkPlayerPtr& player) { return !player->IsConnected(); });
    return players;
}

NetworkPlayerList NetworkRoom::JoinedRelayPlayers() const {
    NetworkPlayerList players = _roomPlayers;
    std::erase_if(players, [](const NetworkPlayerPtr& player) { return !player->IsJoinedRelay(); });
    return players;
}

NetworkPlayerList NetworkRoom::Peers() const {
    NetworkPlayerList players = Players();
    std::erase(players, _localPlayer);
    return players;
}

NetworkPlayerPtr NetworkRoom::FindPlayerById(NetworkPlayerId id) const {
    const auto found = _allPlayers.find(id);
    return found == _allPlayers.end() ? nullptr : found->second;
}

NetworkPlayerPtr NetworkRoom::FindPlayerByName(std::string_view name) const {
    for (const auto& [id, player] : _allPlayers)
        if (player->Name() == name) return player;
    return nullptr;
}

void NetworkRoom::OnPlayerJoined(NetworkPlayerPtr player) {
    if (std::ranges::find(_roomPlayers, player->Id(), &NetworkPlayer::Id) != _roomPlayers.end())
        return Log::Error("Player already joined room: {0}", player);
    const auto self = shared_from_this();
    _allPlayers[player->Id()] = player;
    _roomPlayers.push_back(player);
    if (player->IsLocal()) _localPlayer = player;
    player->PropertyChanged.Add(this, &NetworkRoom::OnPlayerPropertyChanged);
    PlayerJoined.Raise(player);
    PlayerListChanged.Raise();
}

void NetworkRoom::OnPlayerLeft(NetworkPlayerPtr player, NetworkErrorCode error) {
    if (!player->IsConnected()) return;
    const auto self = shared_from_this();
    std::erase(_roomPlayers, player);
    _allPlayers.erase(player->Id());
    player->Disconnect();
    PlayerLeft.Raise(player, error);
    PlayerListChanged.Raise();
}

void NetworkRoom::ChangeMaster(NetworkPlayerPtr newMaster) {
    const NetworkPlayerPtr oldMaster = std::exchange(_masterPlayer, newMaster);
    if (oldMaster && newMaster && oldMaster != newMaster) MasterPlayerSwitched.Raise(oldMaster, newMaster);
}

void NetworkRoom::Leave() {
    PlayerPropertyChanged.Clear();
    PlayerListChanged.Clear();
    PlayerJoined.Clear();
    PlayerLeft.Clear();
    MasterPlayerSwitched.Clear();
    _roomPlayers.clear();
    _allPlayers.clear();
    _masterPlayer = nullptr;
    if (const NetworkPlayerPtr local = std::exchange(_localPlayer, nullptr)) local->Reset();
    EndLife();
}

std::string NetworkRoom::PropertiesAsString(const std::map<std::string, std::string>& table) {
    std::string text;
    for (const auto& [key, value] : table) text += Common::Format("{0} = {1}, ", key, value);
    return text;
}

std::string NetworkRoom::GetPlayerListString(const NetworkPlayerPtr& relayHost) const {
    const auto seconds = [](float ping) {
        return ping == 0 ? std::string("?") : Common::Format("{0}", ping);
    };
    std::string list;
    for (const NetworkPlayerPtr& player : _roomPlayers) {
        const bool isMaster = player == _masterPlayer;
        const char* role = player == relayHost ? "RELAY HOST" : "RELAY PEER";
        if (IsClientServer()) role = isMaster ? "SERVER" : "CLIENT";
        const std::string address = player->IPAddress().empty() ? "?" : player->IPAddress();
        list += Common::Format(
            "    - [{0,-6}] [{9,-12}] [{1,-12}]: {2,-35} : owner ({6}), ping ({3}), relayPing({4}), ip "
            "({5}), timedOut ({7}), state ({8})\n",
            player->IsLocal() ? "LOCAL" : "REMOTE", role, player, seconds(player->Ping),
            seconds(player->RelayPing), address, player->OwnerId, player->IsConnectionTimedOut(),
            player->State(), isMaster ? "ROOM OWNER" : "ROOM PEER");
    }
    return list;
}

}  // namespace Veskaran::VantleCommon
