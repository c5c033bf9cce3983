/*
 * Builds the nodes of a plan, each of which looks up its tile on the board as it is made, and
 * finds where a path ends and from where it gets there.
 */
#include "engine/ai/planning/PlanningPath.h"

#include "engine/ai/simulation/SimCreature.h"
#include "engine/board/TileManager.h"
#include "engine/core/BaseGame.h"

namespace Veskaran::QuorvelEngine {

PlanningNode::PlanningNode(PlanningNodeType type, QuorvelEngine::Pos pos)
    : Type(type), Pos(pos), Tile(BaseGame::Instance()->TileManager()->GetTile(pos)) {}

PlanningNode::PlanningNode(SimCreature& attacker, SimCreature& defender)
    : PlanningNode(PlanningNodeType::Combat, defender.MapPos()) {
    CreatureTarget = defender.RealCreature();
    CombatResult.emplace(&attacker, &defender);
    AttackerDiceRollConfig = attacker.CurrentDiceRollConfig();
    DefenderDiceRollConfig = defender.CurrentDiceRollConfig();
}

Pos PlanningPath::EndPos() const { return Nodes.empty() ? Pos::InvalidPos : Nodes.back()->Pos; }

Pos PlanningPath::GetLastMovementPos() const {
    // Several nodes may share the last position, so all of them are skipped: Start on A, Movement
    // to B and Peril on B give A.
    for (auto node = Nodes.rbegin(); node != Nodes.rend(); ++node)
        if ((*node)->Pos != EndPos()) return (*node)->Pos;
    return Pos::InvalidPos;
}

}  // namespace Veskaran::QuorvelEngine
