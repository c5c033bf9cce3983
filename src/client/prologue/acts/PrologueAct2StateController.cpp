/*
 * Runs act 2 of the prologue by matching game messages to scripts. ListListeners describes what
 * each listener waits for, what it plays and which listener it brings in afterwards;
 * RegisterFirstListeners then switches on the first batch. The turns of the King, his guards and
 * the AI player go through OnStartAINPCTurn and OnEndAINPCTurn instead, where the current state
 * and the kind of turn taker pick the script. Some listeners have to be registered late, because
 * they share a message and a filter with an earlier one.
 */
#include "client/prologue/acts/PrologueAct2StateController.h"

#include "client/hud/cards/highlight/CardAffectingPlayerState.h"
#include "client/hud/encounters/perils/PerilsManager.h"
#include "client/hud/encounters/perils/PerilsMenuVisualizeState.h"
#include "client/hud/quests/QuestController.h"
#include "client/hud/quests/UIQuestRumoursPanel.h"
#include "client/match/PlayerInput.h"
#include "client/prologue/acts/Moments.h"
#include "engine/cards/Card.h"
#include "engine/combat/Combat.h"
#include "engine/combat/PerilEnums.h"
#include "engine/core/players/LocalPlayer.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/king/King.h"
#include "engine/king/KingsGuard.h"
#include "engine/presenter/PerilDriver.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using namespace Moments;

SAVED_MEMBERS(PrologueAct2StateControllerSaveData, ShownDepletedActionPointsSequence)

void PrologueAct2StateController::ListListeners() {
    using Comms = PerilsMenuVisualizeState::Message;

    // The turns.
    Once<Combat::Message::End>(On::OnFirstKingsGuardCombatEnd,
                               {PrologueAct2FirstKingsGuardCombatEndSequenceKey});
    Once<Player::Message::StartTurn>(On::OnLocalPlayerStartFirstTurn,
                                     {PrologueAct2FirstLocalPlayerTurnSequenceKey, Awaited}, OfLocalPlayer);
    // The second turn starts with the same message and filter as the first. Its listener is
    // therefore named here and brought in by the end of the first turn; registered from the start,
    // it would answer to the first turn too.
    Once<Player::Message::EndTurn>(
        On::OnEndFirstLocalPlayerTurn,
        {PrologueAct2EndFirstTurnSequenceKey, Detached, {On::OnSecondLocalPlayerTurn}}, OfLocalPlayer);
    Once<Player::Message::StartTurn>(On::OnSecondLocalPlayerTurn,
                                     {PrologueAct2SecondLocalPlayerTurnSequenceKey, Awaited}, OfLocalPlayer);
    // Has no filter of its own. It relies on OnLeaveState to register it late, since an earlier
    // action would set it off.
    Once<LocalPlayer::Message::TakeAction>(On::OnStage2FirstLocalPlayerTurn,
                                           {PrologueAct2Stage2FirstLocalPlayerTurnSequenceKey});
    Always<LocalPlayer::Message::PrepareToTakeAction>(
        On::OnLocalPlayerDepletedActionPoints,
        [this](TransactionPtr) { OnLocalPlayerDepletedActionPoints(); });

    // The board and the quests.
    ListMoveListener(On::OnPrepareToMove);
    Once<Tile::Message::SettlementCaptured>(On::OnCaptureSecondSettlement,
                                            {PrologueAct2CaptureSecondSettlementSequenceKey, Awaited},
                                            [](Tile* tile, const auto&...) {
                                                // The owner is tested before the count is read. A
                                                // count of 1 fails and 2 passes, so the first
                                                // settlement plays nothing.
                                                return OfLocalHero(tile->SettlementOwner()) &&
                                                       tile->SettlementOwner()->OwnedSettlementCount() > 1;
                                            });
    Once<UIQuestRumoursPanel::Message::RumourCardsShown>(On::OnLocalPlayerFirstRumour,
                                                         {PrologueAct2FirstLocalPlayerRumourSequenceKey});
    Once<QuestController::Message::QuestSpawned>(
        On::QuestSpawned, {PrologueAct2LocalPlayerQuestSpawnedSequenceKey}, OfLocalPlayer);
    Once<QuestManager::Message::CompleteQuest>(
        On::OnCompleteFirstQuest,
        {PrologueAct2CompleteFirstQuestSequenceKey, Detached, {On::OnCompleteSecondQuest}}, OfLocalQuest);
    // Brought in by the listener above, so the quest that counts as the first cannot count as the
    // second as well.
    Once<QuestManager::Message::CompleteQuest>(On::OnCompleteSecondQuest,
                                               {PrologueAct2CompleteSecondQuestSequenceKey}, OfLocalQuest);

    // The peril.
    Once<LocalPlayer::Message::PrepareToTakeAction>(
        On::OnCheckAdjacentToQuestPeril, {PrologueAct2AdjacentToPerilSequenceKey}, [](const auto&) {
            // Both tests must hold for the same neighbouring tile: a peril elsewhere, or a quest
            // tile without one, does not count.
            return IsLocalHeroNextTo(
                [](Tile* tile) { return tile == LocalHero::QuestTile() && tile->HasPeril(); });
        });
    Once<PerilsManager::Message::InteractivePerilChallengeStart>(
        On::OnLocalPlayerEncounterPeril,
        {PrologueAct2LocalPlayerEncounterPerilSequenceKey, Detached, {On::OnCardAffectingPlayerFinished}},
        InLocalPeril);
    Once<Comms::ReadyToVisualize>(On::OnPerilReadyToVisualize, {PrologueAct2InitialPerilSequenceKey, Awaited},
                                  InLocalPeril);
    Always<Comms::LoadoutVisualizationComplete>(On::LoadoutItemTips, [this](const LoadoutItem* item,
                                                                            TransactionPtr transaction) {
        if (InLocalPeril())
            PlayTip(Common::Format(PrologueAct2LoadoutCommsSequenceKey, item->AssetIdString), transaction);
    });
    Always<Comms::CardVisualizationComplete>(On::CardTips, [this](Card* card, TransactionPtr transaction) {
        if (InLocalPeril())
            PlayTip(Common::Format(PrologueAct2CardCommsSequenceKey, card->AssetIdString()), transaction);
    });
    Once<PerilDriver::Message::StartPerilState>(
        On::PrepareToRollDiceSequence, {PrologueAct2StartBurndownTimerSequenceKey},
        [](PerilChallengeState state, const auto&) {
            return state == PerilChallengeState::CardBurning && InLocalPeril();
        });
    // No filter here: the listener for the encounter with a local peril brings it in, and that
    // ties it to the peril.
    Once<CardAffectingPlayerState::Message::StateFinished>(
        On::OnCardAffectingPlayerFinished, {PrologueAct2LocalPlayerFailPerilSequenceKey, Awaited});
}

void PrologueAct2StateController::RegisterFirstListeners() {
    // OnPrepareToMove marks the end of this batch in PrologueAct2Message. The four members after
    // it are registered later, one by OnLeaveState and the others by the listeners that name them.
    RegisterUpTo(On::OnPrepareToMove);
    AdvanceToNextState();
}

void PrologueAct2StateController::OnLeaveState() {
    // IsAt still sees the state being left, so the listener is in place for
    // Stage2FirstLocalPlayerTurn.
    if (IsAt(State::Stage2EndTurnThane)) Register(On::OnStage2FirstLocalPlayerTurn);
}

void PrologueAct2StateController::OnLocalPlayerDepletedActionPoints() {
    if (!LocalHero::IsOutOfActionPoints()) return;
    if (IsAt(State::WaitForQuestComplete) && LocalHero::QuestTile()) {
        // Dropping the listener keeps this reminder to one showing. The first-turn reminder below
        // must leave it on, or this one could never play.
        Remove(On::OnLocalPlayerDepletedActionPoints);
        Play(PrologueAct2SecondTurnDepletedActionPointsSequenceKey);
    } else if (IsAt(State::EndFirstTurn) && !std::exchange(_saved.ShownDepletedActionPointsSequence, true)) {
        // The exchange comes after the state test, so the flag is set only when the script is
        // about to play. On the next call it returns true and nothing happens.
        Play(PrologueAct2DepletedActionPointsSequenceKey);
    }
}

std::string_view PrologueAct2StateController::RefusalOf(const Tile& tile) const {
    // The first match wins: a guard standing on a dungeon tile gets the dungeon script, not the
    // one for guards. A null creature matches neither cast.
    return IsPalace(tile)                                  ? PrologueAct2AttemptEnterPalaceSequenceKey
           : tile.Type() == TileType::Dungeon              ? PrologueAct2AttemptEnterDungeonSequenceKey
           : dynamic_cast<KingsGuard*>(tile.GetCreature()) ? PrologueAct2AttemptAttackKingsGuardSequenceKey
           : dynamic_cast<Hero*>(tile.GetCreature())       ? PrologueAct2AttemptAttackThaneSequenceKey
                                                           : "";
}

void PrologueAct2StateController::OnStartAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) {
    if (IsAt(State::Complete) && dynamic_cast<King*>(turnTaker)) {
        transaction->Accept();  // for good
        PlayClosing(PrologueAct2CompleteSequenceKey, PrologueAct2OutroSequenceKey);
    } else if (IsAt(State::Stage2StartTurnThane) && turnTaker->IsAIPlayer()) {
        Play(PrologueAct2Stage2StartTurnThaneSequenceKey, transaction);
    } else if (IsAt(State::SecondTurnStartTurnFirstKingsGuard) && dynamic_cast<KingsGuard*>(turnTaker)) {
        Play(PrologueAct2SecondTurnStartTurnKingsGuard1SequenceKey, transaction);
    }
}

void PrologueAct2StateController::OnEndAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) {
    // This step has no script, so the state is moved on directly. The else chain keeps the same
    // turn end from also matching the next state, where it could play the second guard's script.
    if (IsAt(State::SecondTurnEndTurnFirstKingsGuard))
        AdvanceToNextState();
    else if (IsAt(State::SecondTurnEndTurnSecondKingsGuard) && dynamic_cast<KingsGuard*>(turnTaker))
        Play(PrologueAct2SecondTurnEndTurnKingsGuard2SequenceKey, transaction);
    else if (IsAt(State::SecondTurnEndTurnThane) && turnTaker->IsAIPlayer())
        Play(PrologueAct2SecondTurnEndTurnThaneSequenceKey, transaction);
    else if (IsAt(State::Stage2EndTurnThane) && turnTaker->IsAIPlayer())
        Play(PrologueAct2Stage2EndTurnThaneSequenceKey, transaction);
}

}  // namespace Veskaran::QuorvelVantle
