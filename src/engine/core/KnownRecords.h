#pragma once

#include <string_view>

#include "data/GameDatabaseAssetId.h"

// Authored records that rules, achievements or views know by themselves, each by what it is to them. All
// others are found by what they do.
namespace Veskaran::QuorvelEngine::Known {

struct Record {
    std::string_view Name;

    operator GameDatabaseAssetId() const { return GameDatabaseAssetId(Name); }
};

// Cards.

inline constexpr Record Stranger{"FOL07"}, RoyalPardon{"ITM08"}, LeftBoot{"ITM24"}, RightBoot{"ITM26"},
    KingsMail{"KING01"}, Lightning{"MAG04"}, BadGround{"MAG28"}, RottenFog{"MAG46"}, Disguise{"TRK09"},
    Guards{"TRK21"}, Alliance{"TRK25"};

// Heroes.

inline constexpr Record Collector{"Rabbit01"}, Armourer{"Rabbit02"}, Prowler{"Rat02"}, Conjurer{"Rat03"};

// Clans, the map of the prologue, and the die of whoever has chosen no other.

inline constexpr Record Bandits{"Bandit"}, Bears{"Bear"}, PrologueMap{"MapSummer"}, ClassicDie{"Default"};

// The heroes' powers.

inline constexpr Record Pierces{"POW01"}, Vanishes{"POW08"}, PicksPockets{"POW09"}, Boasts{"POW10"},
    DrawsSpells{"POW12"}, Reflects{"POW13"}, Fortifies{"POW14"}, TakesRoot{"POW15"}, Peeks{"POW16"},
    Slaughters{"POW17"};

}  // namespace Veskaran::QuorvelEngine::Known
