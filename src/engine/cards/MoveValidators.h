#pragma once

#include "engine/Forward.h"
#include "engine/cards/Validator.h"

namespace Veskaran::QuorvelEngine {

// A step and the action points it costs.
struct ActionCostPos {
    int actionCost;
    Pos pos;

    operator Pos() const { return pos; }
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

// May a creature spend so many action points now? It takes the context of an active move.
class ActionValidator : public Validator<int> {
public:
    ActionValidator();
};

// May a creature attack this tile? It takes the context of an active move.
class CombatValidator : public Validator<Pos> {
public:
    CombatValidator();
};

}  // namespace Veskaran::QuorvelEngine
