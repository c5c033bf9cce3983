#include "client/hud/quests/ThroneMarker.h"

#include <utility>

#include "client/board/MapController.h"
#include "client/board/tiles/TileController.h"
#include "client/hud/quests/QuestIconController.h"
#include "client/match/GameController.h"
#include "client/match/LocalHero.h"
#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/effects/SpecialStatusManager.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(ThroneMarker, MarkerTemplate, MarkerModel)

void ThroneMarker::OnWake() {
    using Self = ThroneMarker;
    _messages.Add<SpecialStatusManager::Message::SpiritWalkerActiveChanged>(this, &Self::Refresh);
    _messages.Add<Creature::Message::MoveEnd>(this, &Self::Refresh);
    _messages.Add<Creature::Message::SnapPosition>(this, &Self::Refresh);
    _messages.Add<Player::Message::StartTurn>(this, &Self::Refresh);
    _messages.Add<Player::Message::TakeAction>(this, &Self::Refresh);
    _messages.Add<GameController::Message::BoardCleared>(this, &Self::OnGameEnd);
    _messages.Add<BaseGame::Message::End>(this, &Self::OnGameEnd);
}

// From here on nobody goes anywhere.
void ThroneMarker::OnGameEnd() {
    _messages.Clear();
    MoveTo(nullptr);
}

void ThroneMarker::Refresh() {
    const BaseGame* game = BaseGame::HasInstance() ? BaseGame::Instance() : nullptr;
    const bool isPlayed = game && game->LocalPlayer() && game->LocalPlayer()->Creature();
    MoveTo(isPlayed ? LocalHero::WayToThrone() : nullptr);
}

void ThroneMarker::MoveTo(const Tile* goal) {
    if (std::exchange(_goal, goal) == goal) return;
    if (_icon) std::exchange(_icon, nullptr)->DestroyIcon();
    // A player beside the King sees the arrow over him.
    if (!goal || goal->MapPos() == Pos::KingPos) return;
    _icon = MarkerTemplate.Create<QuestIconController>(&Transform());
    _icon->Transform().SetPosition(MapController::Instance()->GetWorldPos(goal));
    _icon->CreateIcon(MarkerModel, CreatureStatsType::None, nullptr, true);
    if (const TileController* tile = MapController::Instance()->GetTileController(goal))
        _icon->StandFor(*tile);
}

}  // namespace Veskaran::QuorvelVantle
