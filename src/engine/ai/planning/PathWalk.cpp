/*
 * Plays a planned path out on simulated copies, one node per call, in a way that can be taken
 * back. Advance picks a handler by the node's type; the handler lists in _levels the copies whose
 * levels belong to the step, and Undo reverts them, the latest first.
 */
#include "engine/ai/planning/PathWalk.h"

#include "common/util/ListExtensions.h"
#include "engine/ai/planning/NewAIPlayer.h"
#include "engine/ai/simulation/SimPlayer.h"

namespace Veskaran::QuorvelEngine {

const PlanningNode* PathWalk::Advance(bool weighsRisks) {
    if (_hasFailed || _nextIndex == _path.Nodes.size() || !_player.HasRoomForStep()) return nullptr;
    PlanningNode& node = *_path.Nodes[_nextIndex++];
    _target = nullptr;
    switch (node.Type) {
        case PlanningNodeType::Start: break;
        case PlanningNodeType::Movement: Move(node); break;
        case PlanningNodeType::CardPlayToCreature: PlayCard(node); break;
        case PlanningNodeType::Peril: FacePeril(node, weighsRisks); break;
        case PlanningNodeType::Combat: Fight(node, weighsRisks); break;
    }
    return &node;
}

void PathWalk::Undo() {
    while (!_levels.empty()) Common::PopLast(_levels)->RevertCurrentSimChange();
}

void PathWalk::Move(const PlanningNode& node) {
    SimPlayer& own = _player.SimPlayer();
    // Undo reverts one level for each entry, so the encounter has to leave exactly one open on
    // this copy, on failure too.
    _levels.push_back(&own);
    _hasFailed =
        own.SimulateTileEncounter(node.Tile, TileEncounterType::SimApplyActiveMove).TileEncounterResult ==
        TileEncounterResult::Failure;
    // A step that fails in a later turn can still be planned anew.
    if (_hasFailed) _path.IsInvalid = own.SimCreature().SimCreatureStats().ActionPoints() >= 0;
}

void PathWalk::PlayCard(const PlanningNode& node) {
    SimCreature& target = _player.GetSimTarget(*node.CreatureTarget);
    if (&target != &_player.SimPlayer().SimCreature()) _target = &target.Root();
    // Both levels must be open before the card is played, or Undo could not take its effects back.
    // For a card on the hero himself _target is null, and one level is enough.
    for (Simulatable* side : {static_cast<Simulatable*>(&_player.SimPlayer()), _target})
        if (side) _levels.emplace_back(side)->StartSimChange(SimChangeSourceType::ApplyCardPlay);
    _player.AIPlanner().SimPlayCardToCreature(node.Card, target);
}

void PathWalk::FacePeril(PlanningNode& node, bool weighsRisks) {
    SimPlayer& own = _player.SimPlayer();
    // Scaling works on a copy, so it leaves the result in the node, which other paths may share,
    // at its full size.
    SimChangeResult failure = *node.SimChangeResult;
    if (weighsRisks) {
        own.RunPerilSim(node);
        failure.Multiply(own.AIConfig(), node.PerilFailChance);
    }
    _levels.emplace_back(&own)->ApplySimChange(SimChangeSourceType::ApplyPeril, failure, node.Tile);
}

void PathWalk::Fight(PlanningNode& node, bool weighsRisks) {
    SimPlayer& own = _player.SimPlayer();
    _target = &_player.GetSimTarget(*node.CreatureTarget).Root();
    if (weighsRisks) own.RunCombatSim(node);
    // A combat without a result opens no level, though Target() already names the defender. With
    // one, the defender's result has to be set too.
    if (!node.SimChangeResult) return;
    _levels.emplace_back(&own)->ApplySimChange(SimChangeSourceType::ApplyCombat, *node.SimChangeResult,
                                               node.Tile);
    _levels.emplace_back(_target)->ApplySimChange(SimChangeSourceType::ApplyCombat,
                                                  *node.SimDefenderChangeResult, node.Tile);
}

}  // namespace Veskaran::QuorvelEngine
