#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/Forward.h"
#include "engine/ai/simulation/SimChangeResult.h"
#include "engine/combat/CombatResult.h"

namespace Veskaran::QuorvelEngine {

class SimDiceRollConfig;

ENUM(PlanningNodeType, int, Start, Movement, CardPlayToCreature, Peril, Combat)

// One step of a plan.
struct PlanningNode {
    PlanningNode(PlanningNodeType type, QuorvelEngine::Pos pos);
    // The combat that the two have just started.
    PlanningNode(SimCreature& attacker, SimCreature& defender);

    PlanningNodeType Type;
    QuorvelEngine::Pos Pos;
    QuorvelEngine::Tile* Tile;
    QuorvelEngine::Card* Card = nullptr;  // that is played, or that lies there as a peril
    Creature* CreatureTarget = nullptr;   // of the card, or the defender

    // The rest refers to the copies, and is good for the search that made the node only.

    // The consequences for the player of failing the peril, or of the combat.
    std::optional<QuorvelEngine::SimChangeResult> SimChangeResult;
    float PerilFailChance = 0;
    std::optional<QuorvelEngine::CombatResult> CombatResult;
    SimDiceRollConfig* AttackerDiceRollConfig = nullptr;
    SimDiceRollConfig* DefenderDiceRollConfig = nullptr;
    std::optional<QuorvelEngine::SimChangeResult> SimDefenderChangeResult;
};

// A candidate plan. Paths share the nodes of their common beginning.
struct PlanningPath {
    using NodeList = std::vector<std::shared_ptr<PlanningNode>>;

    NodeList Nodes;
    float TotalScore = 0;
    // A move on it fails while the hero still has action points.
    bool IsInvalid = false;

    // Each is Pos::InvalidPos where there is none.
    Pos EndPos() const;
    // The tile from which the path comes to its end.
    Pos GetLastMovementPos() const;
};

}  // namespace Veskaran::QuorvelEngine
