#pragma once

#include <vector>

#include "data/GameDatabaseAssetId.h"

namespace Veskaran::QuorvelEngine {

// What one player did in a match, in numbers.
struct GameplayStatistics {
    std::vector<GameDatabaseAssetId> CardAssetIdsUnlocked;  // cards that the player came to hold
    std::vector<GameDatabaseAssetId> CardAssetIdsStolen;    // out of the player's equipment

    int HeroesKilledInCombat = 0;
    int BanesKilledInCombat = 0;
    int QuestsCompleted = 0;
    bool AllQuestsCompleted = false;  // one of the last tier
    int NumberOfFollowersEquipped = 0;
    int NumberOfTreasuresEquipped = 0;
    int NumberOfItemsEquipped = 0;
    int TreasuresEquippedFromExploring = 0;
    int KingsGuardsKilledInCombat = 0;
    int NumberOfSpellKills = 0;
    int NumberOfTrickeryKills = 0;
    int NumberOfSpellPerilsPlayed = 0;
    int NumberOfTrickeryPerilsPlayed = 0;
    int GoldEarned = 0;
    int NumberOfSettlementsCaptured = 0;
    int ConcurrentSettlementsCaptured = 0;  // the most held at once
    int NumberOfTilesWalkedAcross = 0;
    int NumberOfWoundsHealed = 0;
    int TotalAmountOfRotGained = 0;
    int AmountOfRotGainedFromSpells = 0;
    int AmountOfRotGivenToOthers = 0;
    int NumberOfAPSpentInStealth = 0;
    int NumberOfDeaths = 0;
    int GoldSpent = 0;
    int NumberOfDiplomaticCardsPlayed = 0;
    int NumberOfSpellCardsPlayed = 0;
    int NumberOfTrickeryCardsPlayed = 0;
    int NumberOfPerilsWon = 0;
    int NumberOfKingsGuardsKilled = 0;
    int NumberOfKingsGuardKillsWithRoyalPardonEquipped = 0;
    int NumberOfLightningStrikesPlayedToHeroesInPalace = 0;
    int GoldEarnedFromExploring = 0;
    int NumberOfStealthRevealsAtNight = 0;
    int NumberOfTimesCorrupted = 0;
    int PortalsFoundExploring = 0;
    int PrestigeLostToKing = 0;  // by attacking him
};

}  // namespace Veskaran::QuorvelEngine
