/*
 * Adds up, copies and saves the counts of one player's match. The shared counters sit in the
 * GameplayStatistics base, while HeroesKilled, the accolades and the result belong to the record
 * itself; this split decides what SyncRecordDetails copies.
 */
#include "engine/quests/PlayerGameplayRecord.h"

namespace Veskaran::QuorvelEngine {

void PlayerGameplayRecord::Init() {}

GameDatabaseAssetId PlayerGameplayRecord::ClanAssetId() const { return GameDatabaseAssetId::Invalid; }

int PlayerGameplayRecord::NumberOfHeroKills() const {
    // A hero killed twice and another killed once give 3; an empty map gives 0.
    int kills = 0;
    for (const auto& [hero, count] : HeroesKilled) kills += count;
    return kills;
}

void PlayerGameplayRecord::SyncRecordDetails(const PlayerGameplayRecord& record) {
    // The cast limits the assignment to the base, so this record keeps its own player,
    // subscriptions, HeroesKilled and result.
    static_cast<GameplayStatistics&>(*this) = record;
}

void PlayerGameplayRecord::ConfigurePostGameResults(bool isWinner, VictoryType winType) {
    IsWinner = isWinner;
    GameWinType = winType;
}

std::vector<AccoladeType> PlayerGameplayRecord::AccoladesListForDisplay() const { return Accolades; }

void PlayerGameplayRecord::OnSaveGamePreSerialize() {}

void PlayerGameplayRecord::OnSaveGameDeserialized() {}

// Accolades, IsWinner, GameWinType, SignetsChanged and AmuletsChanged aren't listed, so the save
// doesn't carry them.
SAVED_MEMBERS(PlayerGameplayRecord, _serializedPlayerId, CardAssetIdsUnlocked, CardAssetIdsStolen,
              HeroesKilled, HeroesKilledInCombat, BanesKilledInCombat, QuestsCompleted, AllQuestsCompleted,
              NumberOfFollowersEquipped, NumberOfTreasuresEquipped, NumberOfItemsEquipped,
              TreasuresEquippedFromExploring, KingsGuardsKilledInCombat, NumberOfSpellKills,
              NumberOfTrickeryKills, NumberOfSpellPerilsPlayed, NumberOfTrickeryPerilsPlayed, GoldEarned,
              NumberOfSettlementsCaptured, ConcurrentSettlementsCaptured, NumberOfTilesWalkedAcross,
              NumberOfWoundsHealed, TotalAmountOfRotGained, AmountOfRotGainedFromSpells,
              AmountOfRotGivenToOthers, NumberOfAPSpentInStealth, NumberOfDeaths, GoldSpent,
              NumberOfDiplomaticCardsPlayed, NumberOfSpellCardsPlayed, NumberOfTrickeryCardsPlayed,
              NumberOfPerilsWon, NumberOfKingsGuardsKilled, NumberOfKingsGuardKillsWithRoyalPardonEquipped,
              NumberOfLightningStrikesPlayedToHeroesInPalace, GoldEarnedFromExploring,
              NumberOfStealthRevealsAtNight, NumberOfTimesCorrupted, PortalsFoundExploring)

}  // namespace Veskaran::QuorvelEngine
