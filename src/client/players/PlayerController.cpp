#include "client/players/PlayerController.h"

#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/HeroController.h"
#include "client/players/AIPlayerController.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/core/players/PlayerManager.h"
#include "localisation/StringIndex.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringIndex;

void PlayerController::OnWake() {
    _messageRegister.Add<PlayerManager::Message::ConvertPlayerToAI>(this,
                                                                    &PlayerController::OnConvertPlayerToAI);
}

void PlayerController::Init(const QuorvelEngine::Player& player) {
    _playerId = player.Info().Id;
    SceneObject().SetName(Common::Format("{0}{1} {2}", StringIndex::Strings(StringIndex::UI_PLAYER),
                                         StringIndex::Strings(StringIndex::SENTENCE_COLON),
                                         player.Info().Name));
}

Player* PlayerController::Player() const { return BaseGame::Instance()->GetPlayer(_playerId); }
HeroController* PlayerController::HeroController() const {
    return static_cast<QuorvelVantle::HeroController*>(
        CreatureControllerManager::ViewOf(Player()->Creature()));
}

bool PlayerController::IsPlayingSpecialAnimation() const {
    return HeroController() && HeroController()->IsPlayingSpecialAnimation();
}

void PlayerController::OnConvertPlayerToAI(PlayerId playerId) {
    if (playerId != _playerId) return;
    _messageRegister.Clear();
    SceneObject().AddComponent<AIPlayerController>().Init(*Player());
    Vantle::World::Destroy(*this);
}

}  // namespace Veskaran::QuorvelVantle
