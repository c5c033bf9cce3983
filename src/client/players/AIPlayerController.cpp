/*
 * Slows a computer player down by holding the transactions that the rules send out before its
 * steps. OnWake subscribes the handlers; a typical one checks that the message concerns its own
 * player and starts a routine that holds the transaction, waits, and then completes it or lets it
 * go. Two flags about the latest tile encounter are set by the quest and health handlers, cleared
 * when the creature's next encounter starts, and read by ResolveTakeAction to lengthen its pause.
 * Steps within a combat or peril are held back only while ShownEncounters is held.
 */
#include "client/players/AIPlayerController.h"

#include <algorithm>

#include "client/dice/DiceController.h"
#include "client/fx/GameplayTime.h"
#include "client/match/GameController.h"
#include "client/match/ITurnScript.h"
#include "engine/ai/AIPlayer.h"
#include "engine/board/TileEncounter.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/combat/Combat.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/core/HeldTransaction.h"
#include "engine/core/KnownRecords.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/creatures/stats/CreatureStatsChange.h"
#include "engine/king/KingsDeclaration.h"
#include "engine/presenter/MatchPresenter.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Routine;

void AIPlayerController::OnWake() {
    using Self = AIPlayerController;
    PlayerController::OnWake();
    Common::MessageRegister& on = _messageRegister;
    on.Add<MatchPresenter::Message::PrepareToChooseDeclaration>(this, &Self::HandleOnAnnounce);
    on.Add<PlayerMessages::StartTurn>(this, &Self::OnStartTurn);
    on.Add<AIPlayer::Message::PrepareToTakeAction>(this, &Self::OnTakeAction);
    on.Add<AIPlayer::Message::WaitForBusyCreature>(this, &Self::OnWaitForBusyCreature);
    on.Add<Creature::Message::StartCardBurning>(this, &Self::OnCreatureStartCardBurning);
    // Burning for a combat and burning for a peril are paced alike, so both messages go to one
    // handler.
    on.Add<AIPlayer::Message::PrepareToBurnCombatCard>(this, &Self::OnPrepareToBurnCard);
    on.Add<AIPlayer::Message::PrepareToBurnPerilCard>(this, &Self::OnPrepareToBurnCard);
    on.Add<AIPlayer::Message::PrepareToRollDiceEarly>(this, &Self::OnPrepareToRollDiceEarly);
    on.Add<AIPlayer::Message::FinishedDrawingCards>(this, &Self::OnFinishedDrawingCards);
    on.Add<AIPlayer::Message::PrepareToCompleteQuest>(this, &Self::OnCompleteQuest);
    on.Add<TileEncounter::Message::Start>(this, &Self::OnStartTileEncounter);
    on.Add<CreatureStats::Message::ChangeHealth>(this, &Self::OnChangeHealth);
    on.Add<BaseGame::Message::End>(this, &Self::OnGameEnd);
}

// Messages about other computer players arrive here too, so handlers ask this before they touch
// the transaction. Otherwise one player's controller would delay another's step.
bool AIPlayerController::IsOwn(const AIPlayer* player) const { return player == Player(); }

// The presenter, the creature and this controller's special animations must all be at rest.
// ResolveTakeAction asks twice, before and after its pause, as any of them can become busy in
// between.
bool AIPlayerController::IsCreatureReady() const {
    return MatchPresenter::IsReadyToAct(*Player()) && !Player()->Creature()->IsShownBusy() &&
           !IsPlayingSpecialAnimation();
}

Routine AIPlayerController::Delay(float seconds, TransactionPtr transaction) {
    // The hold is taken before the wait begins, so the step cannot go ahead during the pause. The
    // routine uses nothing of the controller and can therefore be static.
    HeldTransaction held(transaction);
    co_await GameplayTime::WaitForSecondsExt(seconds);
    held.Complete();
}

// The turn.

void AIPlayerController::OnStartTurn(QuorvelEngine::Player* player, TransactionPtr transaction) {
    // The start of another player's turn is not delayed here. It is merely an occasion for a bot
    // to think about its rumour.
    if (player != Player()) return OnOthersTurnStart();
    // A rumour wait left over from the others' turns ends with the bot's own turn.
    // SelectQuestAtAnyTime counts on this for its longest wait.
    Vantle::StopRoutine(_selectQuestAtAnyTimeLoop);
    // The lambda refers to a parameter of this method, so it must be called before the method
    // returns and must not be stored.
    const auto accept = [&] {
        transaction->Accept();
        return transaction;
    };
    // When a script takes the start of the turn, the usual delay is left out.
    if (ITurnScript::OfferStartOfTurn(player, accept)) return;
    // On other peers the transaction stays open until the authority's encounter is over.
    if (BaseGame::Instance()->IsAuthority()) StartRoutine(Delay(DelayStartTurn, transaction));
}

void AIPlayerController::OnFinishedDrawingCards(AIPlayer* player, int cardCount, TransactionPtr transaction) {
    if (!IsOwn(player)) return;
    // The Conjurer's power shows the top cards of the decks first.
    const float least = player->Creature()->AssetId() == Known::Conjurer ? SargonMinimumCardDrawDelay : 0;
    // Five cards take 1.625 seconds, but the Conjurer still waits 4. From 13 cards on, at 4.225
    // seconds, the number of cards decides for the Conjurer too. With no cards and another
    // creature the result is 0 and the transaction is not held at all.
    const float seconds = std::max(float(cardCount) * DelayStartTurnPerCard, least);
    if (seconds > 0) StartRoutine(Delay(seconds, transaction));
}

void AIPlayerController::OnTakeAction(AIPlayer* player, TransactionPtr transaction) {
    if (IsOwn(player)) StartRoutine(ResolveTakeAction(transaction));
}

Routine AIPlayerController::ResolveTakeAction(TransactionPtr transaction) {
    HeldTransaction action(transaction);
    // The pause is counted from the moment the creature comes to rest, so a long animation does
    // not use it up.
    co_await Vantle::Until([&] { return IsCreatureReady(); });
    float seconds = BaseGame::Instance()->QuickAITurnsEnabled() ? DelayBeforeActionQuick : DelayBeforeAction;
    // The outcome of a quest is seen before the next player's turn.
    const bool endsTurn = Player()->Creature()->CreatureStats()->ActionPoints() <= 0;
    // Matters with quick turns, where the 0 seconds become 0.5. The normal 2 seconds are already
    // longer.
    if (_lastTileEncounterHadQuest && endsTurn) seconds = std::max(seconds, DelayAfterQuest);
    // Added after the minimum for quests, so it always lengthens the pause: a quick last action
    // after a quest and a tile effect waits 0.5 + 0.25 = 0.75 seconds.
    if (_lastTileEncounterCausedTileEffect) seconds += TileEffectExtraDelayBeforeAction;
    co_await GameplayTime::WaitForSecondsExt(seconds);
    co_await Vantle::NextFrame();
    // Something may have begun during the pause, so readiness is tested anew, and a moment that is
    // playing is waited out as well.
    co_await Vantle::Until([&] { return IsCreatureReady() && !GameController::Instance()->IsInMoment(); });
    // An earlier card may have ended the turn meanwhile.
    const bool isTurnOver =
        !Player()->IsOnTurn() || BaseGame::Instance()->GameplayState() == GameplayState::EndingTurn;
    // Completing the transaction would let the action go ahead in a turn that is over, so it is
    // let go instead.
    if (isTurnOver)
        action.Release();
    else
        action.Complete();
}

void AIPlayerController::OnWaitForBusyCreature(AIPlayer* player, Pos, TransactionPtr transaction) {
    if (IsOwn(player)) StartRoutine(ResolveWaitForBusyCreature(transaction));
}

Routine AIPlayerController::ResolveWaitForBusyCreature(TransactionPtr transaction) {
    HeldTransaction action(transaction);
    // Looks at all creatures of the game, not just the player's own, and for at most 5 seconds, so
    // that one that stays busy cannot stall the turn. The further 2 seconds follow in either case.
    const double deadline = Time::ScaledTime() + MaxWaitForBusyCreatures;
    while (Time::ScaledTime() < deadline &&
           std::ranges::any_of(BaseGame::Instance()->Creatures(), &Creature::IsShownBusy))
        co_await Vantle::NextFrame();
    co_await GameplayTime::WaitForSecondsExt(DelayAfterBusyCreatures);
    action.Complete();
}

void AIPlayerController::OnCompleteQuest(AIPlayer* player, TransactionPtr transaction) {
    if (!IsOwn(player)) return;
    // Remembered past this step's own delay, for the pause before the next action.
    _lastTileEncounterHadQuest = true;
    StartRoutine(Delay(DelayQuest, transaction));
}

void AIPlayerController::OnStartTileEncounter(TileEncounter* encounter) {
    // The flags describe the latest encounter of this creature. Encounters of others must not
    // clear them, or the longer pause would be lost.
    if (encounter->Creature() == Player()->Creature())
        _lastTileEncounterCausedTileEffect = _lastTileEncounterHadQuest = false;
}

void AIPlayerController::OnChangeHealth(const CreatureStatsChange& change) {
    const Creature* creature = Player()->Creature();
    // Damage counts as a tile effect only if the environment caused it during an encounter of this
    // creature; losses from other sources add no pause.
    if (change.AffectedCreature() == creature && creature->CurrentTileEncounter() &&
        change.HealthChangeSource() == CreatureHealthChangeSource::EnvironmentEffect)
        _lastTileEncounterCausedTileEffect = true;
}

// The presenter makes the choice when the wait is over.
void AIPlayerController::HandleOnAnnounce(KingsDeclaration* declaration, TransactionPtr transaction) {
    if (declaration->KingsDecChooser() == Player())
        StartRoutine(Delay(KingsDeclarationChooseDelay, transaction));
}

// Combat and perils.

void AIPlayerController::OnCreatureStartCardBurning(Creature* creature, CardBurnContext context) {
    // Perils are left out because their roll has a fixed delay. OnPrepareToRollDiceEarly reads the
    // same clock to see how long the burning has lasted.
    if (creature == Player()->Creature() && context == CardBurnContext::Battle)
        _combatCardBurningStartTime = Time::TimeSinceSceneLoaded();
}

void AIPlayerController::OnPrepareToBurnCard(AIPlayer* player, TransactionPtr transaction) {
    if (IsOwn(player) && ShownEncounters.IsHeld())
        StartRoutine(DelayWithinRoll(DelayBurnCardPerCardInteractive, false, transaction));
}

void AIPlayerController::OnPrepareToRollDiceEarly(AIPlayer* player, TransactionPtr transaction) {
    if (!IsOwn(player) || !ShownEncounters.IsHeld()) return;
    const bool isCombat = BaseGame::Instance()->Combat()->InCombat();
    const float battleTime = Time::TimeSinceSceneLoaded() - _combatCardBurningStartTime;
    const float seconds = isCombat ? MinDelayCombatRollDice - battleTime : DelayPerilRollDice;
    // In combat the time already spent burning cards is taken off the 2 seconds: after 1.5 seconds
    // 0.5 remain. After 3 seconds nothing remains, and the roll is held only if a human opponent
    // has yet to roll. A peril always waits its full 2 seconds.
    if (seconds > 0 || IsOpponentStillToRoll()) StartRoutine(DelayWithinRoll(seconds, true, transaction));
}

// The step is dropped when its combat or peril is over by then.
Routine AIPlayerController::DelayWithinRoll(float seconds, bool waitsForOpponent,
                                            TransactionPtr transaction) {
    HeldTransaction step(transaction);
    const Creature& creature = *Player()->Creature();
    // Kept to recognise the roll by its address. Once the creature has another roll or none, the
    // step belongs to something that is over.
    const DiceRollConfig* roll = creature.CurrentDiceRollConfig();
    // Also true once no screen holds ShownEncounters, so closing the screen ends the wait for an
    // opponent.
    const auto isOver = [&] { return creature.CurrentDiceRollConfig() != roll || !ShownEncounters.IsHeld(); };
    co_await GameplayTime::WaitForSecondsExt(seconds);
    while (waitsForOpponent && !isOver() && IsOpponentStillToRoll()) co_await Vantle::NextFrame();
    if (isOver()) step.Release();
    step.Complete();
}

bool AIPlayerController::IsOpponentStillToRoll() const {
    const DiceController* dice = DiceController::Find();
    // GetOpponent is asked only when the creature is known to be in combat; a peril has no
    // opponent to wait for.
    if (!dice || !Player()->Creature()->IsInCombat()) return false;
    const Creature* opponent =
        BaseGame::Instance()->Combat()->GetOpponent(Player()->Creature())->RealCreature();
    const auto* player = dynamic_cast<const QuorvelEngine::Player*>(opponent->TurnTaker());
    // Only a human is waited for. Two computer players in one combat would otherwise each wait for
    // the other to roll first.
    return player && player->IsHumanPlayer() && !dice->CreatureHasRolled(opponent);
}

}  // namespace Veskaran::QuorvelVantle
