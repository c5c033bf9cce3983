/*
 * Draws who gets a card that leaves its hero and sees the move through. FickleSwap shuffles the
 * candidates' ids and sends them in an event; OnBeginFickleSwap takes the first hero, lets
 * subscribers respond to the draw and then has the card moved. Nested transactions keep this
 * order, and at the end CompleteResolveFickleSwap completes _fickleSwapTransaction and with it the
 * caller's.
 */
#include "engine/cards/Card.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/events/NetworkGameEvents.h"

// A fickle card leaves its hero at the end of a turn: a draw names who receives it.
namespace Veskaran::QuorvelEngine {

void Hero::FickleSwap(Card* fickleCard, std::vector<Hero*> adjacentHeroes,
                      TransactionPtr fickleSwapTransaction) {
    fickleSwapTransaction->Accept();
    _fickleSwapTransaction = GameFlowTransaction::Create(
        GameFlowTransactionType::FickleSwap, [fickleSwapTransaction] { fickleSwapTransaction->Complete(); });
    _fickleSwapTransaction->Accept();

    // Everybody's chance is a share of the slots; this hero holds one slot more than its turns give it.
    constexpr size_t slotCount = 20;
    adjacentHeroes.push_back(this);
    const size_t heroCount = adjacentHeroes.size();
    std::vector<InstanceId> drawnIds;
    for (size_t i = 0; i < slotCount; ++i)
        drawnIds.push_back(adjacentHeroes[i % heroCount]->Creature()->InstanceId());
    // Slot number heroCount belongs to the first neighbour. With two neighbours the turns give 7,
    // 7 and 6 slots, and this line makes them 6, 7 and 7. A hero without neighbours owns every
    // slot already.
    if (heroCount < slotCount) drawnIds[heroCount] = _creature->InstanceId();
    BaseGame::Instance()->SyncRandom().Shuffle(drawnIds);
    NetworkGameEvents::BeginFickleSwap::SyncExact(_creature->InstanceId(), fickleCard->InstanceId(),
                                                  drawnIds);
}

void Hero::OnBeginFickleSwap(Card* fickleCard, const std::vector<Hero*>& shuffledHeroes,
                             TransactionPtr networkTransaction) {
    networkTransaction->Accept();
    Hero* target = shuffledHeroes.empty() ? this : shuffledHeroes.front();
    const auto swap = SimpleTransaction::Create([networkTransaction] { networkTransaction->Complete(); });
    if (target == this) {
        swap->InsertCompleteAction([this] { CompleteResolveFickleSwap(); });
    } else {
        // The player must have this before ResolveFickleSwap runs, because the forced unequip or
        // equip there is what it waits for. Just one of the two players gets it.
        const auto cardMoved = SimpleTransaction::Create([this] { CompleteResolveFickleSwap(); });
        if (Player()->IsLocalHumanPlayer())
            Player()->SetForceUnequipCardCompleteTransaction(cardMoved);
        else
            target->Player()->SetForceEquipCardCompleteTransaction(cardMoved);
        swap->InsertCompleteAction([=, this] { ResolveFickleSwap(fickleCard, target); });
    }

    const auto prepared = SimpleTransaction::Create([=, this] {
        Message::BeginFickleSwap::Send(this, fickleCard, shuffledHeroes, swap, LogTag::Gameplay);
        CompleteUnlessAccepted(swap);
    });
    Message::PrepareToFickleSwap::Send(this, prepared, LogTag::Gameplay);
    CompleteUnlessAccepted(prepared);
}

void Hero::ResolveFickleSwap(Card* fickleCard, Hero* target) {
    Player()->ForceUnequipCardSync(fickleCard, UnequippedCardDestination::Fickle);
    target->Player()->ForceEquipCard(fickleCard, ForceEquipCardSource::EndTurn);
}

void Hero::CompleteResolveFickleSwap() {
    const auto ended = SimpleTransaction::Create([this] {
        // Moved out of the field before it completes, so a swap begun by its actions is not
        // overwritten. Where FickleSwap did not run, the field is empty and just the message goes
        // out.
        if (const GameFlowTransactionPtr flow = std::move(_fickleSwapTransaction)) flow->Complete();
    });
    Message::EndFickleSwap::Send(this, ended, LogTag::Gameplay);
    CompleteUnlessAccepted(ended);
}

}  // namespace Veskaran::QuorvelEngine
