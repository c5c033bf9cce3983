// The root state's answers to what cards do to the local player.
#include "client/hud/cards/draw/CardDrawGameState.h"
#include "client/hud/cards/draw/CardDrawMenu.h"
#include "client/hud/cards/highlight/CardAffectingPlayerState.h"
#include "client/hud/cards/highlight/UIHighlightLayout.h"
#include "client/play/PlayGameState.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/effects/StatusEffect.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

bool IsShownToLocalPlayer(const Creature* target) {
    return UIHighlightLayout::HasInstance() && target == BaseGame::Instance()->LocalPlayer()->Creature();
}

}  // namespace

CardAffectingPlayerState* PlayGameState::TriggerCardAffectingPlayerState() {
    return PresentIfFree<CardAffectingPlayerState>();
}

void PlayGameState::StartCardDraw(int handCapacity, TransactionPtr transaction) {
    if (!CardDrawMenu::HasInstance()) return;
    if (auto* state = Present<CardDrawGameState>(__func__))
        state->Begin(handCapacity, std::move(transaction));
}

void PlayGameState::HandleCardPlayedOnLocalPlayer(ITurnTaker* cardPlayer, Card*, Creature* target) {
    if (IsShownToLocalPlayer(target) && cardPlayer->Creature() != target) TriggerCardAffectingPlayerState();
}

void PlayGameState::HandleLocalPlayerMisled(PersistentEffect* effect, Creature* affected) {
    const auto* status = dynamic_cast<const StatusEffect*>(effect);
    if (!status || !IsShownToLocalPlayer(affected) || !status->Card() ||
        status->SimpleEffectType() != SimplePersistentEffectType::Misleading)
        return;
    const Creature* culprit = status->CardSourceCreature();
    if (!culprit || culprit == affected) return;
    if (auto* state = TriggerCardAffectingPlayerState()) state->ShowWhoMisled(*status);
}

void PlayGameState::HandleLocalPlayerTakePerilEffectOffTurn(Creature* perilOwner, Card*, Player* player) {
    if (IsShownToLocalPlayer(player->Creature()) && perilOwner != player->Creature())
        TriggerCardAffectingPlayerState();
}

void PlayGameState::HandleLocalPlayerForcedEquipCard(Player* player, Card* card, int slotIndex, bool,
                                                     ForceEquipCardSource source,
                                                     TransactionPtr transaction) {
    if (!IsShownToLocalPlayer(player->Creature())) return;
    if (auto* state = PresentFind<CardAffectingPlayerState>())
        state->ForceEquipCard(card, slotIndex, source, std::move(transaction));
}

void PlayGameState::HandleLocalPlayerFickleCardUnequipped(Creature* creature, Card* card,
                                                          UnequippedCardDestination destination,
                                                          int slotIndex, TransactionPtr transaction) {
    if (destination != UnequippedCardDestination::Fickle || !IsShownToLocalPlayer(creature)) return;
    if (auto* state = TriggerCardAffectingPlayerState())
        state->FickleCardUnequipped(card, slotIndex, std::move(transaction));
}

}  // namespace Veskaran::QuorvelVantle
