#pragma once

#include <vector>
#include "net/rooms/NetworkProperty.h"

namespace Veskaran::VantleCommon {

// The keys that a back-end keeps for its rooms, or for its players.
class NetworkPropertyCollection {
public:
    const std::vector<const NetworkProperty*>& GetAllProperties() const { return _properties; }
    // Null for an unknown key.
    const NetworkProperty* FindProperty(std::string_view key) const;

protected:
    std::vector<const NetworkProperty*> _properties;
};

class NetworkRoomProperties : public NetworkPropertyCollection {
public:
    NetworkRoomProperties();

    inline static const NetworkPropertyInt32 HashedVersion{"HashedVersion", true},
        LobbyType{"LobbyType", true}, RoomName{"RoomName", true};
    inline static const NetworkPropertyBool IsOpen{"IsOpen"}, IsVisible{"IsVisible"};
    inline static const NetworkPropertyGuid GameGuid{"GameGuid"};
    inline static const NetworkPropertyByte MatchType{"MatchType"}, NumAIPlayers{"NumAIPlayers"},
        AverageRank{"AverageRank"}, MinimumRank{"MinimumRank"}, MaximumRank{"MaximumRank"},
        RankTicker{"RankTicker"}, RankOrder{"RankOrder"};
    // The chosen option of each house rule, in the order of the database.
    static const std::vector<NetworkPropertyInt32> GameplayModifiers;
};

class NetworkPlayerProperties : public NetworkPropertyCollection {
public:
    NetworkPlayerProperties();

    inline static const NetworkPropertyInt32 FriendGroup{"FriendGroup"}, Rank{"Rank"},
        RankProgress{"RankProgress"}, DesiredPlayerId{"DesiredPlayerId"};
    inline static const NetworkPropertyBool Ready{"Ready"}, IsBeginMatchComplete{"IsBeginMatchComplete"},
        IsAtBoard{"IsAtBoard"}, IsActive{"IsActive"};
    inline static const NetworkPropertyInt64 BadgeItem{"BadgeItem"};
    inline static const NetworkPropertyString IPAddress{"IPAddress", 45};
    // Of whoever takes another name than the one with which he came.
    inline static const NetworkPropertyBinary NewName{"NewName", 128};
};

// A console's service has no use for some of the keys.
class NetworkRoomPropertiesPSN : public NetworkRoomProperties {
public:
    NetworkRoomPropertiesPSN() { std::erase(_properties, &IsVisible); }
};

class NetworkPlayerPropertiesPSN : public NetworkPlayerProperties {
public:
    NetworkPlayerPropertiesPSN() {
        std::erase(_properties, &DesiredPlayerId);
        std::erase(_properties, &IPAddress);
    }
};

}  // namespace Veskaran::VantleCommon
