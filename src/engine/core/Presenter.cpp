#include "engine/core/Presenter.h"

#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/NPC.h"
#include "engine/quests/King.h"

namespace Veskaran::QuorvelEngine {

Presenter::Presenter() {
    _messages.Add<Creature::Message::MoveStart>(this, &Presenter::OnMoveStart);
    _messages.Add<Creature::Message::Routed>(this, &Presenter::OnRouted);
    _messages.Add<Creature::Message::DeathBegin>(this, &Presenter::OnDeathBegin);
    _messages.Add<NPC::Message::Spawn>(this, &Presenter::OnSpawn);
    _messages.Add<King::Message::EndTurn>(this, &Presenter::OnKingEndTurn);
    _messages.Add<TurnManager::Message::PrepareToChangePhase>(this, &Presenter::OnPrepareToChangePhase);
}

void Presenter::OnMoveStart(Creature*, CreatureMoveType, TransactionPtr transaction) {
    CompleteUnlessAccepted(transaction);
}

void Presenter::OnRouted(Creature*, Pos, TransactionPtr moveTransaction, TransactionPtr networkTransaction) {
    if (networkTransaction->Accepted()) return;
    moveTransaction->AcceptAndComplete();
    networkTransaction->AcceptAndComplete();
}

// A hero stands at its castle again before its death is over.
void Presenter::OnDeathBegin(Creature* creature, CreatureHealthChangeSource, TransactionPtr transaction) {
    if (transaction->Accepted()) return;
    if (creature->Hero()) creature->Hero()->Respawn(true);
    transaction->AcceptAndComplete();
}

void Presenter::OnSpawn(NPC*, bool, TransactionPtr transaction) { CompleteUnlessAccepted(transaction); }

void Presenter::OnKingEndTurn(TransactionPtr transaction) { CompleteUnlessAccepted(transaction); }

void Presenter::OnPrepareToChangePhase(PhaseType, TransactionPtr transaction) {
    CompleteUnlessAccepted(transaction);
}

}  // namespace Veskaran::QuorvelEngine
