#include "client/hud/notices/widgets/UIStepRefusal.h"

#include "client/board/MapController.h"
#include "client/hud/cards/UIValidationErrorMessageController.h"
#include "client/hud/notices/widgets/HudWidgets.h"
#include "client/hud/shelf/Foreground.h"
#include "client/match/PlayerInput.h"
#include "engine/board/Tile.h"
#include "engine/cards/ValidationCode.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "localisation/StringTable.h"
#include "stage/ui/UIWidget.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(UIStepRefusal, Caption, ShowTime)

void UIStepRefusal::OnWake() {
    _messageRegister.Add<PlayerInput::Message::InvalidMove>(this, &UIStepRefusal::OnInvalidMove);
    _messageRegister.Add<PlayerInput::Message::SelectTile>(this, &UIStepRefusal::OnSelectTile);
}

void UIStepRefusal::OnInvalidMove(Tile* tile) {
    const Player& player = *BaseGame::Instance()->LocalPlayer();
    const ValidationCode reason = PlayerInput::ValidateStep(player, *tile);
    if (reason == ValidationCode::DisabledForPrologue) return;  // the narrator says it
    const CreatureStats* stats = player.Creature()->CreatureStats();
    const bool isOwn = tile->MapPos() == player.Creature()->MapPos();
    if (isOwn && (reason != ValidationCode::NoActionPoints || stats->ActionPoints() > 0))
        return Say(*tile, VantleCommon::StringTable::Text("UI_STEP_ONTO_ONESELF"));
    std::string words(ToLocalizedString(reason));
    const int cost = tile->GetMovementCost(stats);
    const bool isTired = reason == ValidationCode::NoActionPoints && !isOwn;
    if (isTired && !tile->IsAdjacentTo(player.Creature()->MapPos()))
        words.append("\n").append(ToLocalizedString(ValidationCode::NotAdjacent));
    else if (isTired && cost > 1)
        words = VantleCommon::StringTable::Text("UI_STEP_POINTS", cost);
    Say(*tile, words);
}

// The gate to the rules opens only in one's own turn, and says nothing before. A click that puts the dawn's
// summary away isn't meant for the tile.
void UIStepRefusal::OnSelectTile(Tile* tile) {
    const BaseGame& game = *BaseGame::Instance();
    if (!game.IsPrologue() && !IsUp(Foreground::Summary) && !game.LocalPlayer()->IsOnTurn())
        Say(*tile, ToLocalizedString(ValidationCode::NotMyTurn));
}

void UIStepRefusal::Say(const Tile& tile, std::string_view reason) {
    _tile = &tile;
    _timeLeft = ShowTime;
    _turnState = BaseGame::Instance()->LocalPlayer()->TurnState();
    _place = {};
    Caption->PresentValidationError(reason);
}

void UIStepRefusal::OnLateUpdate() {
    if (!_tile) return;
    const Vantle::Vector2 size = Caption->BackgroundSprite->Size();
    PlaceWordsOverBoard(Transform(), MapController::Instance()->GetWorldPos(_tile->MapPos()),
                        {-size.x / 2, -size.y / 2, size.x, size.y}, _place);
    _timeLeft -= Vantle::Clock::DeltaTime();
    // In another turn the reason wouldn't be true.
    const bool isSameTurn = BaseGame::Instance()->LocalPlayer()->TurnState() == _turnState;
    if (_timeLeft > 0 && isSameTurn && !IsUp(Foreground::OverBoard)) return;
    _tile = nullptr;
    Caption->HideValidationError();
}

}  // namespace Veskaran::QuorvelVantle
