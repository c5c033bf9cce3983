/*
 * Hands each move confirmation to Player first and then answers it for the bot: the palace is
 * accepted in principle, an entry cost only if the creature can afford it.
 */
#include "engine/ai/BotPlayer.h"

#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/effects/StatusEffectConfig.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(BotPlayer, OldAIPlayer)

void BotPlayer::ConfirmMovementOntoPalace(Tile* tile, ConfirmationAction processConfirmationAction) {
    Player::ConfirmMovementOntoPalace(tile, std::move(processConfirmationAction));
    // The answer comes after the call above, which receives the action that is to be confirmed.
    AnswerConfirmation(true);
}

void BotPlayer::ConfirmMovementOntoTileWithEntryCost(Tile* tile, const StatusEffectTileEntryCost* entryCost,
                                                     ConfirmationAction processConfirmationAction) {
    Player::ConfirmMovementOntoTileWithEntryCost(tile, entryCost, std::move(processConfirmationAction));
    AnswerConfirmation(entryCost->CanAfford(*Creature()));
}

// A bot goes ahead three times in four.
void BotPlayer::AnswerConfirmation(bool canConfirm) const {
    if (!IsLocalHosted()) return;
    // A draw divisible by 4 declines even an affordable move, while a move that can't be afforded
    // is declined whatever is drawn.
    const bool isWilling = BaseGame::Instance()->GameplayRandom().NextInt() % 4 != 0;
    NetworkGameEvents::ProcessPlayerMoveConfirmation::SendPeer(Info().Id, canConfirm && isWilling);
}

}  // namespace Veskaran::QuorvelEngine
