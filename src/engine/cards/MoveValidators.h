#pragma once

#include "engine/cards/Validator.h"

namespace Veskaran::QuorvelEngine {

class BaseHero;
class Creature;
class Player;

// A step and the action points it costs.
struct ActionCostPos {
    int actionCost;
    Pos pos;
};

// May a creature take this step of its own?
class ActiveMoveValidator : public Validator<ActionCostPos> {
public:
    ActiveMoveValidator();
    static ValidationContext MakeContext(const Player* player);
    static ValidationContext MakeContext(const BaseCreature* creature,
                                         const BaseCreatureStats* creatureStats);
};

// May a creature be moved onto this tile by something else?
class PassiveMoveValidator : public Validator<Pos> {
public:
    PassiveMoveValidator();
    static ValidationContext MakeContext(const BaseCreature* creature);
};

// May a creature spend so many action points now? The context of an active move serves as well.
class ActionValidator : public Validator<int> {
public:
    ActionValidator();
    static ValidationContext MakeContext(const Player* player);
};

// May a creature attack this tile? The context of an active move serves as well.
class CombatValidator : public Validator<Pos> {
public:
    CombatValidator();
    static ValidationContext MakeContext(const BaseHero* hero);
    static ValidationContext MakeContext(const BaseHero* hero, const BaseCreatureStats* stats, Pos castlePos);
};

}  // namespace Veskaran::QuorvelEngine
