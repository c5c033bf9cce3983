#pragma once

#include <vector>

#include "engine/Forward.h"
#include "engine/ai/planning/PlanningPath.h"

namespace Veskaran::QuorvelEngine {

class Simulatable;

// Plays a path out on a player's copies, node by node.
class PathWalk {
public:
    PathWalk(NewAIPlayer& player, PlanningPath& path) : _player(player), _path(path) {}

    // Applies the next node and returns it. Null at the end: after the last node, after a move that has
    // failed, or when the copies run out of levels. A walk that weighs works out fights and risks afresh.
    const PlanningNode* Advance(bool weighsRisks);
    // Of the node last applied: its place in the path, and the other copy that it has struck, if any.
    size_t NodeIndex() const { return _nextIndex - 1; }
    const Simulatable* Target() const { return _target; }

    // Closes all levels that the walk has opened. No destructor does, since a search may outlast its match.
    void Undo();

private:
    void Move(const PlanningNode& node);
    void PlayCard(const PlanningNode& node);
    void FacePeril(PlanningNode& node, bool weighsRisks);
    void Fight(PlanningNode& node, bool weighsRisks);

    NewAIPlayer& _player;
    PlanningPath& _path;
    size_t _nextIndex = 0;
    bool _hasFailed = false;
    Simulatable* _target = nullptr;
    std::vector<Simulatable*> _levels;
};

}  // namespace Veskaran::QuorvelEngine
