#include "net/rooms/NetworkPropertyCollection.h"

#include <algorithm>

#include "assets/GameplayModifierAssets.h"

namespace Veskaran::VantleCommon {

const NetworkProperty* NetworkPropertyCollection::FindProperty(std::string_view key) const {
    const auto found = std::ranges::find(_properties, key, &NetworkProperty::Name);
    return found == _properties.end() ? nullptr : *found;
}

const std::vector<NetworkPropertyInt32> NetworkRoomProperties::GameplayModifiers = [] {
    std::vector<NetworkPropertyInt32> keys;
    while (keys.size() < QuorvelEngine::GameplayModifierAsset::MaxGameplayModifiers)
        keys.emplace_back("GameplayModifier" + std::to_string(keys.size()));
    return keys;
}();

NetworkRoomProperties::NetworkRoomProperties() {
    _properties = {&HashedVersion, &LobbyType,  &RoomName,     &IsOpen,      &IsVisible,
                   &MatchType,     &GameGuid,   &NumAIPlayers, &AverageRank, &MinimumRank,
                   &MaximumRank,   &RankTicker, &RankOrder};
    for (const NetworkProperty& modifier : GameplayModifiers) _properties.push_back(&modifier);
}

NetworkPlayerProperties::NetworkPlayerProperties() {
    _properties = {&FriendGroup, &Ready,        &IsBeginMatchComplete, &IsAtBoard, &IsActive, &BadgeItem,
                   &Rank,        &RankProgress, &DesiredPlayerId,      &IPAddress, &NewName};
}

}  // namespace Veskaran::VantleCommon
