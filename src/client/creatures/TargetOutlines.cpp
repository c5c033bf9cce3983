#include "client/creatures/TargetOutlines.h"

#include <algorithm>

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
    return tile && figure.LastActualAlpha() > 0 &&
           TileHighlighter::HoverOver(*tile, figure.Creature()).Shows == BoardHover::Highlight::Combat;
}

namespace {

// Whether a step or a fight is open to the hero: their marks are all beside him.
bool MayAct(const CreatureController& own) {
    const QuorvelEngine::Tile* here = own.Creature()->GetTile();
    return here && std::ranges::any_of(here->AdjacentTiles(), [](const QuorvelEngine::Tile* tile) {
               const TileHighlight* mark = TileHighlighter::GetHighlight(tile->MapPos());
               return mark && mark->Type != TileHighlightType::Card;
           });
}

}  // namespace

void TargetOutlines::OnLateUpdate() {
    const CreatureControllerManager& views = *CreatureControllerManager::Instance();
    std::vector<Vantle::Hold> heads;
    for (CreatureController* figure : views.CreatureControllers()) {
        const bool isTarget = IsTarget(*figure);
        const bool isGoal = TileHighlighter::IsPointedAt(figure->Creature()->MapPos());
        figure->Figure().Aura = !isTarget ? figure->StealthOutline() : isGoal ? Goal : Outline;
        if (isTarget) heads.push_back(figure->RaiseCollider());
    }
    CreatureController* own = views.FindHeroController(LocalHero());
    if (own && MayAct(*own)) heads.push_back(own->RaiseCollider());
    _heads = std::move(heads);
}

}  // namespace Veskaran::QuorvelVantle
