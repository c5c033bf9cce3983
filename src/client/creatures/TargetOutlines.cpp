#include "client/creatures/TargetOutlines.h"

#include <algorithm>

#include "client/board/highlights/TileHighlighter.h"
#include "client/creatures/CreatureControllerManager.h"
#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "stage/render/models/ModelRenderer.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(TargetOutlines, Outline, Goal)

// The cursor shows a fight over the same figures.
bool IsTarget(const CreatureController& figure) {
    const QuorvelEngine::Tile* tile = figure.Creature() ? figure.Creature()->GetTile() : nullptr;
    return tile && TileHighlighter::HasInstance() && figure.LastActualAlpha() > 0 &&
           TileHighlighter::Instance()->HoverOver(*tile, figure.Creature()).Shows ==
               BoardHover::Highlight::Combat;
}

void TargetOutlines::OnLateUpdate() {
    if (!TileHighlighter::HasInstance()) return;
    std::erase_if(_targets, [](const Target& target) { return !target.Figure; });
    for (CreatureController* figure : CreatureControllerManager::Instance()->CreatureControllers())
        Show(*figure, IsTarget(*figure));
    const QuorvelEngine::Player* player = QuorvelEngine::BaseGame::Instance()->LocalPlayer();
    CreatureController* own =
        player ? CreatureControllerManager::Instance()->FindController(player->Creature()) : nullptr;
    if (_targets.empty() || !own)
        _ownHead.Release();
    else if (!_ownHead)
        _ownHead = own->RaiseCollider();
}

void TargetOutlines::Show(CreatureController& figure, bool isTarget) {
    Vantle::Color& outline = figure.Figure().Aura;
    auto target =
        std::ranges::find(_targets, &figure, [](const Target& each) { return each.Figure.Target(); });
    if (isTarget) {
        if (target == _targets.end())
            target = _targets.insert(target, {&figure, outline, outline, figure.RaiseCollider()});
        if (outline != target->Shown) target->Before = outline;
        const bool isGoal = TileHighlighter::Instance()->IsPointedAt(figure.Creature()->MapPos());
        outline = target->Shown = isGoal ? Goal : Outline;
    } else if (target != _targets.end()) {
        if (outline == target->Shown) outline = target->Before;
        _targets.erase(target);
    }
}

}  // namespace Veskaran::QuorvelVantle
