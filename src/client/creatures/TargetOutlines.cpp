/*
 * Sets the outline of every creature's figure anew each frame, so a target's colour gives way to
 * the stealth outline as soon as the figure stops being a target.
 */
#include "client/creatures/TargetOutlines.h"

#include "client/board/MapController.h"
#include "client/board/highlights/TileHighlighter.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/HeroController.h"
#include "engine/board/Tile.h"
#include "engine/creatures/Creature.h"
#include "stage/render/models/ModelRenderer.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(TargetOutlines, Outline, Goal)

// The cursor shows a fight over the same figures.
bool IsTarget(const CreatureController& figure) {
    const QuorvelEngine::Tile* tile = figure.Creature()->GetTile();
    // A figure that is off the board or fully faded is no target, whatever the cursor would show.
    return tile && figure.LastActualAlpha() > 0 &&
           TileHighlighter::HoverOver(*tile, figure.Creature()).Shows == BoardHover::Highlight::Combat;
}

void TargetOutlines::OnLateUpdate() {
    const CreatureControllerManager& views = *CreatureControllerManager::Instance();
    for (CreatureController* figure : views.CreatureControllers()) {
        const bool isGoal = TileHighlighter::IsPointedAt(figure->Creature()->MapPos());
        // Pointing only matters for a target: it gets the goal colour under the pointer and the
        // ordinary one otherwise.
        figure->Figure().Aura = !IsTarget(*figure) ? figure->StealthOutline() : isGoal ? Goal : Outline;
    }
}

}  // namespace Veskaran::QuorvelVantle
