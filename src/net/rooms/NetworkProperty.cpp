#include "net/rooms/NetworkProperty.h"

#include <algorithm>

namespace Veskaran::VantleCommon {

const NetworkProperty* NetworkPropertyCollection::FindProperty(std::string_view key) const {
    const auto found = std::ranges::find(_properties, key, &NetworkProperty::Name);
    return found == _properties.end() ? nullptr : *found;
}

const std::array<NetworkProperty, NetworkRoomProperties::MaxGameplayModifiers>
    NetworkRoomProperties::GameplayModifiers = [] {
        std::array<NetworkProperty, MaxGameplayModifiers> keys;
        for (size_t index = 0; index < keys.size(); ++index)
            keys[index].Name = "GameplayModifier" + std::to_string(index);
        return keys;
    }();

NetworkRoomProperties::NetworkRoomProperties() {
    _properties = {&HashedVersion, &LobbyType,  &RoomName,     &IsOpen,      &IsVisible,
                   &MatchType,     &GameGuid,   &NumAIPlayers, &AverageRank, &MinimumRank,
                   &MaximumRank,   &RankTicker, &RankOrder};
    for (const NetworkProperty& modifier : GameplayModifiers) _properties.push_back(&modifier);
}

NetworkPlayerProperties::NetworkPlayerProperties() {
    _properties = {&FriendGroup, &Ready,        &IsBeginMatchComplete, &IsActive, &BadgeItem,
                   &Rank,        &RankProgress, &DesiredPlayerId,      &IPAddress};
}

}  // namespace Veskaran::VantleCommon
