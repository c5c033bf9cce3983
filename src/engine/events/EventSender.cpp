#include "engine/events/EventSender.h"

#include "engine/core/Game.h"
#include "engine/core/Player.h"
#include "engine/events/NetworkGameEvent.h"

namespace Veskaran::QuorvelEngine {

bool IsFromHostOf(const NetworkGameEvent* event, const Player* player) {
    if (!player->IsAIPlayer()) return event->FromPlayer == player->Info().Id;
    const PlayerId host = player->Info().HostPlayerId;
    return event->FromPlayer == (host == PlayerId::Invalid ? Game::Instance()->AuthorityPlayerId() : host);
}

}  // namespace Veskaran::QuorvelEngine
