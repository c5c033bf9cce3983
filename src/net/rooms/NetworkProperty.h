#pragma once

#include <array>
#include <string>
#include <vector>

namespace Veskaran::VantleCommon {

// A key of the tables that all members of a room share. Values are stored as texts.
struct NetworkProperty {
    std::string Name;
    bool IsSearchable = false;
};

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
    static constexpr size_t MaxGameplayModifiers = 20;

    NetworkRoomProperties();

    inline static const NetworkProperty HashedVersion{"HashedVersion", true}, LobbyType{"LobbyType", true},
        RoomName{"RoomName", true}, IsOpen{"IsOpen"}, IsVisible{"IsVisible"}, MatchType{"MatchType"},
        GameGuid{"GameGuid"}, NumAIPlayers{"NumAIPlayers"}, AverageRank{"AverageRank"},
        MinimumRank{"MinimumRank"}, MaximumRank{"MaximumRank"}, RankTicker{"RankTicker"},
        RankOrder{"RankOrder"};
    // The chosen option of each house rule, in the order of the database.
    static const std::array<NetworkProperty, MaxGameplayModifiers> GameplayModifiers;
};

class NetworkPlayerProperties : public NetworkPropertyCollection {
public:
    NetworkPlayerProperties();

    inline static const NetworkProperty FriendGroup{"FriendGroup"}, Ready{"Ready"},
        IsBeginMatchComplete{"IsBeginMatchComplete"}, IsActive{"IsActive"}, BadgeItem{"BadgeItem"},
        Rank{"Rank"}, RankProgress{"RankProgress"}, DesiredPlayerId{"DesiredPlayerId"},
        IPAddress{"IPAddress"};
};

}  // namespace Veskaran::VantleCommon
