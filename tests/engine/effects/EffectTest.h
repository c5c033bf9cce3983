/*
 * Gives tests a hero on a small map, with shorthands that read and set its stats and send the
 * messages for the start and end of its turn.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/cards/Card.h"
#include "engine/core/TurnManager.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {

// A small match with one hero in its first corner.
class EffectTest : public testing::Test {
protected:
    explicit EffectTest(const TestMatch::Rows& rows) : Match(rows) {}

    static Pos At(int column, int row) { return TestMatch::At(column, row); }
    static int StatOf(const Creature* creature, CreatureStatsType stat) {
        return creature->CreatureStats()->GetStat(stat);
    }
    int StatOf(CreatureStatsType stat) const { return StatOf(Self, stat); }
    void SetStat(CreatureStatsType stat, int value) const { Self->CreatureStats()->SetStat(stat, value); }
    void StartTurn() const { TurnManager::Message::TurnTakerStartTurn::Send(Self->TurnTaker()); }
    void EndTurn() const { TurnManager::Message::TurnTakerEndTurn::Send(Self->TurnTaker()); }

    TestMatch Match;
    // Has to stay below Match: members are initialised in the order they are declared, and this
    // one already calls Match.
    Creature* Self = Match.AddHero(At(0, 0));
};

}  // namespace Veskaran::QuorvelEngine
