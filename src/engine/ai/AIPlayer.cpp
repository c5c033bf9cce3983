#include "engine/ai/AIPlayer.h"

#include "engine/core/Game.h"
#include "engine/core/RemotePlayer.h"
#include "engine/records/PlayerGameplayRecord.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(AIPlayer, Player, _aiLevel)

bool AIPlayer::IsLocalHosted() const {
    const Game* game = Game::Instance();
    const PlayerId hostPlayerId = Info().HostPlayerId;
    return hostPlayerId == PlayerId::Invalid ? game->IsAuthority() : hostPlayerId == game->LocalPlayerId();
}

void AIPlayer::SetupFromRemotePlayer(Player* disconnectedPlayer) {
    _wasRemotePlayer = disconnectedPlayer->IsRemoteNetworkPlayer();
    Player::SetupFromRemotePlayer(disconnectedPlayer);
    GameplayRecord()->SyncRecordDetails(*disconnectedPlayer->GameplayRecord());
}

}  // namespace Veskaran::QuorvelEngine
