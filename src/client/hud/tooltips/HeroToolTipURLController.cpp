/*
 * Turns a hero's link into his creature, which ShownCreature hands to the tooltip, and sends the
 * camera after him on a click. ProcessURL sets the creature and Hide clears it, so OnClick has to
 * read the link again before it asks whether the click is blocked.
 */
#include "client/hud/tooltips/HeroToolTipURLController.h"

#include "client/board/camera/MapCameraController.h"
#include "client/match/LocalHero.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"

namespace Veskaran::QuorvelVantle {

bool HeroToolTipURLController::ProcessURL(std::string_view url) {
    const QuorvelEngine::Player* player = PlayerOfHero(QuorvelEngine::GameDatabaseAssetId(IdOf(url)));
    // An unknown hero also clears the creature of an earlier link, and the false result refuses
    // the URL.
    _creature = player ? player->Creature() : nullptr;
    return _creature;
}

void HeroToolTipURLController::Hide() {
    ToolTipURLController::Hide();
    _creature = nullptr;
}

bool HeroToolTipURLController::IsOnClickBlocked() const {
    // Without a creature or a running game nothing is blocked; OnClick checks for the creature by
    // itself.
    return _creature && QuorvelEngine::BaseGame::Instance() && !_creature->IsVisibleToLocalPlayer();
}

std::optional<CursorType> HeroToolTipURLController::CursorShape(const CursorDrag&) const {
    return IsOnClickBlocked() ? std::optional(CursorType::Blocked) : std::nullopt;
}

// The press has already put the tooltip away, and with it the hero.
void HeroToolTipURLController::OnClick() {
    const std::string_view url = ExtractUrlByHoveredLabel();
    if (!url.empty() && ProcessURL(url) && !IsOnClickBlocked() && MapCameraController::HasInstance())
        MapCameraController::Instance()->FollowCreature(_creature);
}

}  // namespace Veskaran::QuorvelVantle
