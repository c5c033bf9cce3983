/*
 * Binds a tab to a turn taker by id and not by pointer. Registering stores the id and fills the
 * tooltip from the creature's asset. Later questions look the id up in the running game again, so
 * a caller must expect null once there is no game.
 */
#include "client/hud/tooltips/TurnTakerTabs.h"

#include "assets/CreatureAssets.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/king/King.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/controls/UIToggle.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

void ITurnTakerTab::OnWake() {
    Toggle = SceneObject().Component<Vantle::UIToggle>();
    if (!Toggle) Toggle = &SceneObject().AddComponent<Vantle::UIToggle>();
}

void ITurnTakerTab::RegisterTurnTaker(const ITurnTaker& turnTaker) {
    _turnTakerId = turnTaker.Id();
    // The id is stored by now, so a missing asset or tooltip controller costs only the text.
    const auto* asset = GameDatabase::Lookup<CreatureAsset>(turnTaker.Creature()->AssetId());
    auto* toolTip = SceneObject().Component<ToolTipController>();
    if (asset && toolTip) toolTip->UpdateToolTip(asset->NameStringTableId(), asset->ToolTipBodyText);
}

ITurnTaker* ITurnTakerTab::TurnTaker() const {
    return BaseGame::Instance() ? BaseGame::Instance()->GetTurnTaker(_turnTakerId) : nullptr;
}

void HeroTab::RegisterTurnTaker(const ITurnTaker& turnTaker) {
    ITurnTakerTab::RegisterTurnTaker(turnTaker);
    SceneObject().Component<Vantle::UISprite>()->SetSprite(turnTaker.Creature()->ChatPortraitSpriteName());
}

Player* HeroTab::Player() const { return TurnTaker() ? TurnTaker()->AsPlayer() : nullptr; }

// The cast gives null for a turn taker who is no king, and for null itself.
King* KingTab::King() const { return dynamic_cast<QuorvelEngine::King*>(TurnTaker()); }

}  // namespace Veskaran::QuorvelVantle
