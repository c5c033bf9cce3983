/*
 * Sets up a staggered five-by-five board with two heroes and gives its tests short ways to build
 * cards, lay perils and run the planner. The constructor fills Match first and takes the other
 * pointers from it, so they live no longer than Match does. Copy and CopyStats lead to the
 * planner's simulated player, while Self and Rival are the real creatures, and a test may compare
 * the two.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/ai/planning/NewAIPlayer.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/PlayerManager.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {

enum class DiceSymbol : int;

// A small match of the human, out of the way in the last corner, and a player that plans paths in the first.
class PlanningTest : public testing::Test {
protected:
    using Stat = CreatureStatsType;

    explicit PlanningTest(const TestMatch::Rows& rows = {". . . . .", " . . . .", ". . . . .", " . . . .",
                                                         ". . . . ."})
        : Match(rows) {
        // The switch is set before the heroes are added, because the cast below needs Self to have
        // been given a NewAIPlayer.
        Match.Config().NewAIEnabled = true;
        Rival = Match.AddHero(At(4, 4));
        Self = Match.AddHero(At(0, 0));
        Planning = dynamic_cast<NewAIPlayer*>(Self->Hero()->Player());
        Match->PlayerManager()->CompleteSetup();
    }

    static Pos At(int column, int row) { return TestMatch::At(column, row); }
    SimPlayer& Copy() const { return Planning->SimPlayer(); }
    SimCreatureStats& CopyStats() const { return Copy().SimCreature().SimCreatureStats(); }

    // A free card that changes a stat of the creature that it is played on.
    static CardDefinition StatCard(const std::string& name, Stat stat, int change,
                                   CardCreatureTarget target = CardCreatureTarget::Creature) {
        CardDefinition definition;
        definition.AssetIdString = name;
        definition.Type = CardType::Trickery;
        definition.Action = CardAction::Instant;
        definition.TargetType = CardTargetType::Creature;
        definition.CreatureTarget = target;
        CardEffect& effect = definition.Effects.emplace_back();
        effect.Type = CardEffectType::Instant;
        effect.InstantStatsType = stat;
        effect.InstantStatsChangeAmount = change;
        return definition;
    }
    Card* AddCardWith(DiceSymbol symbol) {
        CardDefinition definition;
        definition.OriginalSymbol = symbol;
        return Match.AddCard(definition, Self);
    }
    // The rival's. Failing it costs 2 Health.
    Peril* LayPeril(Pos pos, std::vector<DiceSymbol> symbols) {
        // StatCard makes an instant card, so the action is changed to a peril here. Its effect of
        // -2 Health stays and becomes the price of failing.
        CardDefinition definition = StatCard("Pit", Stat::Health, -2);
        definition.Action = CardAction::Peril;
        definition.PerilStat = Stat::Wits;
        definition.PerilSymbols = std::move(symbols);
        TestMatch::Tile(pos)->AddPeril(Match.AddCard(definition), Rival->TurnTaker(),
                                       Match->GenerateSyncInstanceId(), {});
        return TestMatch::Tile(pos)->Peril();
    }
    // The goal is set before the search starts. The result is a reference to the planner's own
    // paths, so read it before searching again.
    const std::vector<PlanningPath>& Search(Pos goal) const {
        Planning->AIPlanner().SetMetaGoal(goal);
        Planning->AIPlanner().PathTo(goal, SimpleTransaction::Create());
        return Planning->AIPlanner().PlanningPaths();
    }

    TestMatch Match;
    Creature* Rival;
    Creature* Self;
    NewAIPlayer* Planning;
};

}  // namespace Veskaran::QuorvelEngine
