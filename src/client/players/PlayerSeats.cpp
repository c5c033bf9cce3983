#include "client/players/PlayerSeats.h"

#include "client/players/AIPlayerController.h"
#include "client/players/LocalPlayerController.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

PlayerController& AddController(Vantle::SceneObject& seat, const Player& player) {
    if (player.IsAIPlayer()) return seat.AddComponent<AIPlayerController>();
    if (&player == BaseGame::Instance()->LocalPlayer()) return seat.AddComponent<LocalPlayerController>();
    return seat.AddComponent<RemotePlayerController>();
}

}  // namespace

void PlayerSeats::OnStart() {
    if (!BaseGame::HasInstance()) return;
    for (const Player* player : BaseGame::Instance()->Players())
        AddController(Vantle::World::NewObject("Player", &Transform()), *player).Init(*player);
}

void RegisterPlayerComponents() { Vantle::RegisterComponents<PlayerSeats>(); }

}  // namespace Veskaran::QuorvelVantle
