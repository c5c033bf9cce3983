/*
 * Receives the transactions that the rules send with their messages, accepts those nobody has
 * taken yet, and completes them later from the pump. Some only wait for their place in the queue,
 * some for a condition such as a board at rest, and some are kept in a list until a closing
 * message releases them. The King's death is spread over two handlers: turns stop as soon as his
 * health is gone, and the match ends after his death is over and no creature is busy.
 */
#include "engine/presenter/MatchPresenter.h"

#include <algorithm>
#include <utility>

#include "engine/ai/AIPlayer.h"
#include "engine/board/Tile.h"
#include "engine/board/TileEncounterManager.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/combat/Combat.h"
#include "engine/core/Game.h"
#include "engine/core/GameMessages.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/NPC.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/creatures/stats/CreatureStatsChange.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclaration.h"
#include "engine/king/KingsDeclarationInfo.h"
#include "engine/king/KingsEffects.h"
#include "engine/presenter/Pump.h"

namespace Veskaran::QuorvelEngine {
namespace {

// The null check comes first so that no creature is not mistaken for the King when the game has
// none.
bool IsKing(const Creature* creature) { return creature && creature == BaseGame::Instance()->King(); }

// Also true when there are no creatures at all.
bool IsNobodyBusy() {
    const std::vector<Creature*>& creatures = BaseGame::Instance()->Creatures();
    return std::none_of(creatures.begin(), creatures.end(),
                        [](const Creature* creature) { return creature->Busy(); });
}

}  // namespace

MatchPresenter::MatchPresenter(Pump& pump) : _pump(pump) {
    using Self = MatchPresenter;
    // The template arguments of LetPass spell out the parameters that the message carries before
    // its transaction, so they have to change along with the message's signature.
    _messages.Add<TurnManager::Message::PrepareToChangePhase>(this, &Self::LetPass<PhaseType>);
    _messages.Add<Creature::Message::MoveStart>(this, &Self::LetPass<Creature*, CreatureMoveType>);
    _messages.Add<NPC::Message::Spawn>(this, &Self::LetPass<NPC*, bool>);
    _messages.Add<King::Message::EndTurn>(this, &Self::LetPass<>);
    _messages.Add<Creature::Message::Routed>(this, &Self::OnRouted);
    _messages.Add<AIPlayer::Message::PrepareToTakeAction>(this, &Self::OnPrepareToTakeAction);
    _messages.Add<AIPlayer::Message::WaitForBusyCreature>(this, &Self::LetPass<AIPlayer*, Pos>);
    _messages.Add<AIPlayer::Message::PrepareToBurnCombatCard>(this, &Self::OnPrepareToBurnCard);
    _messages.Add<AIPlayer::Message::PrepareToBurnPerilCard>(this, &Self::OnPrepareToBurnCard);
    _messages.Add<Creature::Message::DeathBegin>(this, &Self::OnDeathBegin);
    _messages.Add<CreatureStats::Message::ChangeHealth>(this, &Self::OnChangeHealth);
    _messages.Add<Creature::Message::DeathEnd>(this, &Self::OnDeathEnd);
    _messages.Add<KingsEffects::Message::PrepareToApplyEffectInSequence>(this,
                                                                         &Self::LetPass<Pos, Creature*>);
    _messages.Add<KingsEffects::Message::ApplyEffectInSequence>(this, &Self::OnApplyEffectInSequence);
    _messages.Add<KingsEffects::Message::ApplyEffect>(this, &Self::OnApplyEffect);
    _messages.Add<KingsEffects::Message::ApplySequenceComplete>(this, &Self::OnApplySequenceComplete);
    _messages.Add<KingsEffects::Message::BeginKingsDecNightPhase>(this, &Self::OnBeginKingsDecNightPhase);
    _messages.Add<KingsEffects::Message::EndKingsDecNightPhaseSequence>(
        this, &Self::OnEndKingsDecNightPhaseSequence);
    _messages.Add<KingsDeclaration::Message::Begin>(this, &Self::OnBeginDeclaration);
    _messages.Add<BaseGame::Message::SpawnNightSpiritStone>(this, &Self::OnSpawnNightSpiritStone);
    _messages.Add<PlayerManager::Message::HumanPlayerLeft>(this, &Self::OnHumanPlayerLeft);
}

// The effect is calculated here, once, and travels with the request beside the id of the
// declaration. The index is used as drawn, so there has to be at least one potential declaration.
void MatchPresenter::ChooseDeclaration(const KingsDeclaration& declaration) {
    BaseGame& game = *BaseGame::Instance();
    const auto& choices = declaration.PotentialDeclarations();
    const int index = game.GameplayRandom().Next(0, int(choices.size()));
    const PrecalculatedEffect effect = game.King()->PrecalculateKingsDecEffect(*choices[size_t(index)]);
    NetworkGameEvents::ChooseKingsDeclarationRequest::SendPeer(choices[size_t(index)]->AssetId, effect);
}

// The other subscribers still need the state as it is, so nothing completes inside the message.
void MatchPresenter::CompleteLater(const TransactionPtr& transaction) { _pump.CompleteLater(transaction); }

void MatchPresenter::OnRouted(Creature*, Pos, TransactionPtr moveTransaction,
                              TransactionPtr networkTransaction) {
    // The network transaction alone decides whether somebody else handles the rout; the state of
    // the move transaction isn't asked.
    if (networkTransaction->Accepted()) return;
    networkTransaction->Accept();
    _pump.Add([moveTransaction, networkTransaction] {
        // The move completes before the network transaction, so whatever hangs on the move has
        // been set off by the time the event counts as done.
        moveTransaction->Complete();
        networkTransaction->Complete();
    });
}

// Serves as a condition for the pump, so it is asked again until it holds, and must change
// nothing.
bool MatchPresenter::IsBoardAtRest() {
    const BaseGame& game = *BaseGame::Instance();
    const auto isDying = [](const Creature* creature) {
        return creature->CreatureState() == CreatureState::Dying;
    };
    // A dying creature holds up every peer, while waiting events and running encounters hold up
    // only the authority. A peer without authority that has two events waiting and nobody dying is
    // therefore at rest.
    if (std::any_of(game.Creatures().begin(), game.Creatures().end(), isDying)) return false;
    // The authority waits until everything has come that it has set off. The others follow it, since the rest
    // of an encounter may come only after their own next step.
    return !game.IsAuthority() || (!game.NetworkGameEventManager()->HasWaitingEvents() &&
                                   game.TileEncounterManager()->ActiveTileEncounterList().empty());
}

// Unlike IsBoardAtRest, this looks at waiting events on every peer, and of the creatures it asks
// only the player's own.
bool MatchPresenter::IsReadyToAct(const Player& player) {
    return !player.Creature()->Busy() && !BaseGame::Instance()->Combat()->InCombat() &&
           !BaseGame::Instance()->NetworkGameEventManager()->HasWaitingEvents();
}

void MatchPresenter::OnPrepareToTakeAction(AIPlayer* player, TransactionPtr takeAction) {
    if (takeAction->Accepted()) return;
    // Accepted now although it may complete much later, so that nobody asked afterwards takes it
    // too. While the player isn't ready, the pump passes this piece over and runs others behind
    // it.
    takeAction->Accept();
    _pump.AddWhen([player] { return IsReadyToAct(*player); }, [takeAction] { takeAction->Complete(); });
}

// Each burnt card counts for the choice of the next, and all of them come before the dice.
void MatchPresenter::OnPrepareToBurnCard(AIPlayer*, TransactionPtr burnCard) { _pump.CompleteNext(burnCard); }

void MatchPresenter::OnDeathBegin(Creature* creature, CreatureHealthChangeSource,
                                  TransactionPtr transaction) {
    if (transaction->Accepted()) return;
    transaction->Accept();
    _pump.Add([creature, transaction] {
        // A hero respawns before the transaction completes, so what follows the death finds him
        // respawned already. Other creatures have nothing to do here but complete.
        if (creature->Hero()) creature->Hero()->Respawn(true);
        transaction->Complete();
    });
}

// Turns are switched off inside the message rather than through the pump, so no piece that is
// already queued can run between the King's death and the stop.
void MatchPresenter::OnChangeHealth(const CreatureStatsChange& change) {
    const Creature* creature = change.AffectedCreature();
    if (IsKing(creature) && creature->CreatureStats()->IsDead())
        BaseGame::Instance()->TurnManager()->SetEnabled(false);
}

void MatchPresenter::OnDeathEnd(Creature* creature) {
    // The match ends from the pump, once the pieces ahead have had their chance and the last busy
    // creature is done.
    if (IsKing(creature)) _pump.AddWhen(IsNobodyBusy, [] { Game::Instance()->End(); });
}

void MatchPresenter::OnApplyEffectInSequence(Creature*, TransactionPtr transaction) {
    if (transaction->Accepted()) return;
    transaction->Accept();
    // The sequence goes on only when the consequences of the effect before, such as deaths, are
    // through.
    _pump.AddWhen(IsBoardAtRest, [transaction] { transaction->Complete(); });
}

void MatchPresenter::OnApplyEffect(const KingsDeclarationInfo*, TransactionPtr transaction) {
    if (transaction->Accepted()) return;
    transaction->Accept();
    // Kept without a piece in the pump, so it can't complete before OnApplySequenceComplete hands
    // it over.
    _appliedEffects.push_back(transaction);
}

void MatchPresenter::OnApplySequenceComplete() {
    // The exchange empties the list before the loop, so a transaction accepted later belongs to
    // the next sequence and none is queued twice. Each gets a piece of its own: three held effects
    // complete in three runs of the pump, in the order they came.
    for (const TransactionPtr& transaction : std::exchange(_appliedEffects, {}))
        _pump.Add([transaction] { transaction->Complete(); });
}

// The two transactions go separate ways. The end of the phase is held until the night's sequence
// is over, while its start passes through the pump, even if somebody else has accepted the end.
void MatchPresenter::OnBeginKingsDecNightPhase(TransactionPtr nightPhaseComplete,
                                               TransactionPtr nightPhaseStart) {
    if (!nightPhaseComplete->Accepted()) {
        nightPhaseComplete->Accept();
        _nightPhases.push_back(nightPhaseComplete);
    }
    CompleteLater(nightPhaseStart);
}

void MatchPresenter::OnEndKingsDecNightPhaseSequence() {
    // Releases the held phases in the same way as the applied effects, emptying the list first.
    for (const TransactionPtr& transaction : std::exchange(_nightPhases, {}))
        _pump.Add([transaction] { transaction->Complete(); });
}

void MatchPresenter::OnBeginDeclaration(KingsDeclaration* declaration) {
    const Player* chooser = declaration->KingsDecChooser();
    // Without a chooser, or with one who isn't a computer player on this peer, nothing is chosen
    // here.
    if (!chooser || !chooser->IsLocalAIPlayer()) return;
    const auto choice = SimpleTransaction::Create([declaration] { ChooseDeclaration(*declaration); });
    // Sent before the choice can complete, so a subscriber may accept it and decide when the
    // declaration is drawn. If none does, it is completed straight away.
    Message::PrepareToChooseDeclaration::Send(declaration, choice);
    CompleteUnlessAccepted(choice);
}

void MatchPresenter::OnSpawnNightSpiritStone(Tile* tile, TransactionPtr transaction) {
    if (transaction->Accepted()) return;
    transaction->Accept();
    _pump.Add([tile, transaction] {
        // The spawn gets an inner transaction, and the outer one completes only through it.
        // Completing the outer one directly would let the night go on before the spirit stone is
        // done.
        tile->SpawnSpiritStone(nullptr,
                               SimpleTransaction::Create([transaction] { transaction->Complete(); }));
    });
}

void MatchPresenter::OnHumanPlayerLeft(const std::string&, PlayerId playerId) {
    BaseGame* game = BaseGame::Instance();
    // Once the match has ended, a player who leaves is no longer disconnected from it.
    if (game->State() != GameState::End) game->PlayerManager()->DisconnectPlayer(playerId);
}

}  // namespace Veskaran::QuorvelEngine
