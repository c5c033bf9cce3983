#pragma once

#include <string_view>

// The achievements that a match can bring, by the names of their assets.
namespace Veskaran::QuorvelEngine::Achievement {

// In combat.
inline constexpr std::string_view LeaderAttacksKing = "ACH_100_017";
inline constexpr std::string_view KingKilledUnharmed = "ACH_100_014";
inline constexpr std::string_view HeroKilledBareHanded = "ACH_100_039";
inline constexpr std::string_view HeroKilledByChosenStat = "ACH_100_020";
inline constexpr std::string_view HeroAnnihilated = "ACH_100_023";
inline constexpr std::string_view BurntDicePierce = "ACH_100_019";
inline constexpr std::string_view WallOfShields = "ACH_100_028";
inline constexpr std::string_view DeadlyBow = "ACH_100_024";
inline constexpr std::string_view KingsItemCopied = "ACH_100_032";
inline constexpr std::string_view SameHeroKilledAgain = "ACH_100_034";
inline constexpr std::string_view KingsGuardsKilled = "ACH_100_045";
inline constexpr std::string_view PardonedKills = "ACH_100_029";
inline constexpr std::string_view Betrayal = "ACH_100_036";

// With cards and equipment.
inline constexpr std::string_view FollowerWonBack = "ACH_100_043";
inline constexpr std::string_view FullyEquipped = "ACH_100_021";
inline constexpr std::string_view DungeonTreasures = "ACH_100_030";
inline constexpr std::string_view ArmedAndDangerous = "ACH_100_025";
inline constexpr std::string_view MatchingItems = "ACH_100_027";
inline constexpr std::string_view LightningInPalace = "ACH_100_033";
inline constexpr std::string_view FreshBountyAnswered = "ACH_100_044";

// On the board.
inline constexpr std::string_view PerilsWon = "ACH_100_037";
inline constexpr std::string_view PortalsFound = "ACH_100_035";
inline constexpr std::string_view GoldFound = "ACH_100_040";
inline constexpr std::string_view EarlyInPalace = "ACH_100_041";
inline constexpr std::string_view BaneHealed = "ACH_100_031";
inline constexpr std::string_view FullOfRot = "ACH_100_042";
inline constexpr std::string_view PurgedAfterCorruption = "ACH_100_038";
inline constexpr std::string_view RobbedOfAllGold = "ACH_100_022";

// At the end of the match.
inline constexpr std::string_view NeverSeenAtNight = "ACH_100_026";
inline constexpr std::string_view WonByKillingKing = "ACH_100_010";
inline constexpr std::string_view WonByBanishingKing = "ACH_100_013";
inline constexpr std::string_view WonByRot = "ACH_100_012";
inline constexpr std::string_view WonByPrestige = "ACH_100_011";
inline constexpr std::string_view WonByPrestigeLate = "ACH_100_016";
inline constexpr std::string_view WonWithoutDying = "ACH_100_015";
inline constexpr std::string_view WonWithoutKillingHeroes = "ACH_100_018";
inline constexpr std::string_view PrologueFinished = "ACH_100_001";
inline constexpr std::string_view ManyMatchesWon = "ACH_100_050";
inline constexpr int ManyMatches = 50;

}  // namespace Veskaran::QuorvelEngine::Achievement
