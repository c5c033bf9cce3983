#include "engine/events/EventSender.h"

#include "common/logging/Log.h"
#include "engine/core/Game.h"
#include "engine/core/Player.h"
#include "engine/events/NetworkGameEvent.h"

namespace Veskaran::QuorvelEngine {

bool IsFromHostOf(const NetworkGameEvent* event, const Player* player) {
    if (!player->IsAIPlayer()) return event->FromPlayer == player->Info().Id;
    const PlayerId host = player->Info().HostPlayerId;
    return event->FromPlayer == (host == PlayerId::Invalid ? Game::Instance()->AuthorityPlayerId() : host);
}

bool MayActFor(const NetworkGameEvent* event, ITurnTaker* turnTaker) {
    const Player* player = turnTaker->AsPlayer();
    return Log::CheckWarn(
        LogTag::NetworkGame,
        event->FromPlayer == Game::Instance()->AuthorityPlayerId() || (player && IsFromHostOf(event, player)),
        "{0} can't act for {1}", event->FromPlayer, turnTaker);
}

}  // namespace Veskaran::QuorvelEngine
