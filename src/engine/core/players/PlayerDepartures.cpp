// Humans who leave an online match. Their seats go on under a computer player, on every peer at the same
// point of the event order.

#include <algorithm>

#include "engine/ai/AIPlayer.h"
#include "engine/combat/Combat.h"
#include "engine/core/Game.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/core/players/RemotePlayer.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/KingsDeclarationManager.h"

namespace Veskaran::QuorvelEngine {

void PlayerManager::RegisterDepartures() {
    NetworkGameEvents::DisconnectPlayer::RegisterCallback(this, &PlayerManager::OnDisconnectPlayer);
    NetworkGameEvents::DisconnectPlayerRecover::RegisterCallback(this,
                                                                 &PlayerManager::OnDisconnectPlayerRecover);
}

RemotePlayer* PlayerManager::GetRemotePlayer(PlayerId playerId) const {
    return dynamic_cast<RemotePlayer*>(GetPlayer(playerId));
}

void PlayerManager::HandlePlayerLeft(Player* player) {
    if (!player) return;
    const GameState state = Game::Instance()->State();
    if (state == GameState::Play || state == GameState::End)
        Message::HumanPlayerLeft::Send(player->Info().Name, player->Info().Id);
    else
        ResetAndRemovePlayer(player);
}

void PlayerManager::DisconnectPlayer(PlayerId playerId) {
    RemotePlayer* player = GetRemotePlayer(playerId);
    if (!player || player->IsDisconnected || player->IsDisconnectedLocal) return;
    player->IsDisconnectedLocal = true;
    _disconnectingPlayers.push_back(player);
    NetworkGameEvents::DisconnectPlayer::SendPeer(Game::Instance()->LocalPlayerId(), playerId);
}

// Several peers may report the same departure; the first report decides, and its sender takes over from an
// authority who has left. Before there is a hero, the match is given up instead.
void PlayerManager::OnDisconnectPlayer(PlayerId fromPlayerId, PlayerId leftPlayerId) {
    RemotePlayer* player = GetRemotePlayer(leftPlayerId);
    if (player && player->Creature() && !player->IsDisconnected) AnnounceDeparture(player, fromPlayerId);
}

void PlayerManager::AnnounceDeparture(RemotePlayer* player, PlayerId reporterId) {
    Game* game = Game::Instance();
    PlayerId authorityId = game->AuthorityPlayerId();
    player->IsDisconnected = true;
    player->IsDisconnectedAuthority = player->Info().Id == authorityId;
    if (!player->IsDisconnectedLocal) _disconnectingPlayers.push_back(player);
    if (player->IsDisconnectedAuthority) {
        authorityId = reporterId;
        game->NetworkGameEventManager()->SetAuthority(reporterId);
        game->NetworkGameEventManager()->SyncRecover();
    }
    NetworkGameEvents::DisconnectPlayerRecover::SyncRecover(authorityId, player->Info().Id);
}

void PlayerManager::OnDisconnectPlayerRecover(PlayerId, PlayerId leftPlayerId, TransactionPtr transaction) {
    RemotePlayer* player = GetRemotePlayer(leftPlayerId);
    if (player && !player->IsDisconnectedRecover) {
        player->IsDisconnectedRecover = true;
        player->SetHostPlayerId(PlayerId::Invalid);
        if (IsFlowLostWith(player)) Game::Instance()->AbortCurrentGameFlow(transaction);
        DisconnectConvertPlayerToAI(player);
        std::erase(_disconnectingPlayers, player);
    }
    CompleteUnlessAccepted(transaction);
}

// Whether the match waits for something that only the departed human's peer would have done.
bool PlayerManager::IsFlowLostWith(const RemotePlayer* player) const {
    const Game* game = Game::Instance();
    const KingsDeclarationManager* declarations = game->KingsDecManager();
    // A friend who is choosing a declaration asks nobody else, and keeps his choice.
    const bool waitsForFriend = std::ranges::any_of(_players, [&](const Player* other) {
        return other != player && other->IsHumanPlayer() && declarations->IsChoosingKingsDec(other);
    });
    return (player->IsDisconnectedAuthority && !waitsForFriend) || player->HasPendingRequest() ||
           game->Combat()->IsInCombat(player->Creature()) || declarations->IsChoosingKingsDec(player);
}

void PlayerManager::DisconnectConvertPlayerToAI(RemotePlayer* disconnectedPlayer) {
    const PlayerId seat = disconnectedPlayer->Info().Id;
    Message::ConvertPlayerToAI::Send(seat, LogTag::NetworkGame);
    disconnectedPlayer->ClearMessageRegister();
    std::erase(_remotePlayers, disconnectedPlayer);
    std::erase(_players, disconnectedPlayer);
    // The computer player takes over the place in the turn list.
    Game::Instance()->TurnManager()->RemoveTurnTaker(disconnectedPlayer, false);

    AIPlayer* player = InitAIPlayer(seat);
    player->SetupFromRemotePlayer(disconnectedPlayer);
    // From this list the newcomer forms an opinion of everybody.
    Message::SetupPlayerList::Send(_players, LogTag::Game);
    InitSimTargets();
    // The places of a decided match stand.
    if (Game::Instance()->IsDecided()) return;
    CreatureStats* stats = player->Creature()->CreatureStats();
    stats->ChangeStatRelative(CreatureStatsType::Health, -stats->Health(),
                              {.HealthSource = CreatureHealthChangeSource::Disconnect});
}

}  // namespace Veskaran::QuorvelEngine
