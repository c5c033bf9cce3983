/*
 * Compares the players' records at the end of a match and hands out titles. Two tables hold most
 * of the rules: one gives a title to the highest count, the other draws among all players who meet
 * a condition. ConfigurePlayerAccolades works through the first table, the lowest spender and the
 * second table, then gives Squire to whoever is still without a title. Titles are appended to each
 * record's Accolades, which PlayerGameplayRecord::Init clears, so a second run without that would
 * add them twice.
 */
#include "engine/records/PlayerAccoladesController.h"

#include <algorithm>

#include "common/core/Random.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/records/PlayerGameplayRecord.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Goes to the player with the most, the first of several.
struct MostRule {
    AccoladeType Accolade;
    // A pointer to a member of the statistics, so that FindMost can serve every row whichever
    // number it compares.
    int GameplayStatistics::*Count;
    // Inclusive. The default of 1 keeps a title from going to someone who never did the thing at
    // all.
    int Minimum = 1;
};

// Rows are worked through in this order, which is also the order of the titles in a record.
// Follower and treasure counts fall when a card is unequipped, so those rows judge what is
// equipped at the end.
constexpr MostRule MostRules[] = {
    {AccoladeType::EquippedThreeOrMoreFollowers, &GameplayStatistics::NumberOfFollowersEquipped, 3},
    {AccoladeType::EquippedThreeOrMoreTreasures, &GameplayStatistics::NumberOfTreasuresEquipped, 3},
    {AccoladeType::MoreThan4SettlementsHeldAtAnyPoint, &GameplayStatistics::ConcurrentSettlementsCaptured, 4},
    {AccoladeType::MostSettlementsCaptured, &GameplayStatistics::NumberOfSettlementsCaptured},
    {AccoladeType::MostHeroesKilledInCombat, &GameplayStatistics::HeroesKilledInCombat},
    {AccoladeType::MostBanesKilledInCombat, &GameplayStatistics::BanesKilledInCombat},
    {AccoladeType::MostKingsGuardsKilledInCombat, &GameplayStatistics::KingsGuardsKilledInCombat},
    {AccoladeType::MostSpellKills, &GameplayStatistics::NumberOfSpellKills},
    {AccoladeType::MostTrickeryKills, &GameplayStatistics::NumberOfTrickeryKills},
    {AccoladeType::MostSpellPerilsPlayed, &GameplayStatistics::NumberOfSpellPerilsPlayed},
    {AccoladeType::MostTrickeryPerilsPlayed, &GameplayStatistics::NumberOfTrickeryPerilsPlayed},
    {AccoladeType::MostGoldEarned, &GameplayStatistics::GoldEarned},
    {AccoladeType::MostTilesWalkedAcross, &GameplayStatistics::NumberOfTilesWalkedAcross},
    {AccoladeType::MostWoundsHealed, &GameplayStatistics::NumberOfWoundsHealed},
    {AccoladeType::MostRotGained, &GameplayStatistics::TotalAmountOfRotGained},
    {AccoladeType::MostRotGainedFromSpells, &GameplayStatistics::AmountOfRotGainedFromSpells},
    {AccoladeType::MostRotGivenToOthers, &GameplayStatistics::AmountOfRotGivenToOthers},
    {AccoladeType::MostAPSpentInStealth, &GameplayStatistics::NumberOfAPSpentInStealth},
    {AccoladeType::MostDeaths, &GameplayStatistics::NumberOfDeaths},
    {AccoladeType::CooperativeCardsPlayedMoreThanTwice, &GameplayStatistics::NumberOfDiplomaticCardsPlayed,
     3},
};

// Goes to one of the players of whom it is true.
struct DrawnRule {
    AccoladeType Accolade;
    // A plain function pointer, so the conditions in the table can't capture anything and must
    // rest on the statistics alone.
    bool (*IsTrueOf)(const GameplayStatistics& statistics);
};

constexpr DrawnRule DrawnRules[] = {
    {AccoladeType::AllQuestsCompleted, [](const GameplayStatistics& s) { return s.AllQuestsCompleted; }},
    {AccoladeType::NoHeroKills, [](const GameplayStatistics& s) { return s.HeroesKilledInCombat == 0; }},
    {AccoladeType::ZeroDeaths, [](const GameplayStatistics& s) { return s.NumberOfDeaths == 0; }},
    {AccoladeType::NoSpellsCast, [](const GameplayStatistics& s) { return s.NumberOfSpellCardsPlayed == 0; }},
    {AccoladeType::NoTrickeryCardsPlayed,
     [](const GameplayStatistics& s) { return s.NumberOfTrickeryCardsPlayed == 0; }},
};

using Records = std::vector<PlayerGameplayRecord*>;

// Null means that nobody qualified; the title is then left out.
void Give(PlayerGameplayRecord* record, AccoladeType accolade) {
    if (record) record->Accolades.push_back(accolade);
}

PlayerGameplayRecord* FindMost(const Records& records, const MostRule& rule) {
    PlayerGameplayRecord* best = nullptr;
    // With counts of 2, 5 and 5 the second record wins, because only a strictly higher count
    // replaces the best so far. If all stay below the minimum, the result is null.
    for (PlayerGameplayRecord* record : records)
        if (record->*rule.Count >= rule.Minimum && (!best || record->*rule.Count > best->*rule.Count))
            best = record;
    return best;
}

// A hero who spent nothing doesn't count.
PlayerGameplayRecord* FindThriftiest(const Records& records) {
    PlayerGameplayRecord* best = nullptr;
    // Spending 0, 7 and 4 gives the third record. On a tie the earlier record stays.
    for (PlayerGameplayRecord* record : records)
        if (record->GoldSpent > 0 && (!best || record->GoldSpent < best->GoldSpent)) best = record;
    return best;
}

}  // namespace

void PlayerAccoladesController::ConfigurePlayerAccolades(const std::vector<Player*>& players) const {
    Records records;
    // Keeps the order of the players, which settles ties and the order of the candidates in the
    // draws.
    for (const Player* player : players) records.push_back(player->GameplayRecord());

    for (const MostRule& rule : MostRules) Give(FindMost(records, rule), rule.Accolade);
    Give(FindThriftiest(records), AccoladeType::LeastGoldSpent);
    // One generator serves all draws, so the order of the rules and of the players is part of the
    // outcome and must match between peers.
    Random chance(BaseGame::Instance()->Seed());  // the same on every peer
    for (const DrawnRule& rule : DrawnRules) {
        Records candidates;
        std::ranges::copy_if(records, std::back_inserter(candidates),
                             [&](const PlayerGameplayRecord* record) { return rule.IsTrueOf(*record); });
        Give(chance.Pick(candidates), rule.Accolade);
    }
    // Has to come last, since it looks for records that no rule above has given anything.
    // Afterwards every record has at least one title.
    for (PlayerGameplayRecord* record : records)
        if (record->Accolades.empty()) Give(record, AccoladeType::Squire);
}

}  // namespace Veskaran::QuorvelEngine
