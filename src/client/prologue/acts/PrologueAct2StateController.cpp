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
#include "engine/core/players/LocalPlayer.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/king/King.h"
#include "engine/king/KingsGuard.h"
#include "engine/presenter/PerilDriver.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using namespace Moments;

void PrologueAct2StateController::ListListeners() {
    using Comms = PerilsMenuVisualizeState::Message;

    // The turns.
    Once<Combat::Message::End>(On::OnFirstKingsGuardCombatEnd, {"01_FirstKingsGuardCombatEndSequence"});
    Once<Player::Message::StartTurn>(On::OnLocalPlayerStartFirstTurn,
                                     {"01_FirstLocalPlayerTurnSequence", Awaited}, OfLocalPlayer);
    Once<Player::Message::EndTurn>(
        On::OnEndFirstLocalPlayerTurn,
        {"03_EndFirstLocalPlayerTurnSequence", Detached, {On::OnSecondLocalPlayerTurn}}, OfLocalPlayer);
    Once<Player::Message::StartTurn>(On::OnSecondLocalPlayerTurn, {"07_SecondLocalPlayerTurn", Awaited},
                                     OfLocalPlayer);
    Once<LocalPlayer::Message::TakeAction>(On::OnStage2FirstLocalPlayerTurn,
                                           {"12_Stage2FirstLocalPlayerTurn"});
    Always<LocalPlayer::Message::PrepareToTakeAction>(
        On::OnLocalPlayerDepletedActionPoints,
        [this](TransactionPtr) { OnLocalPlayerDepletedActionPoints(); });

    // The board and the quests.
    Always<PlayerInput::Message::ProloguePrepareToMove>(
        On::OnPrepareToMove, [this](Tile* tile, MoveTransaction move) { OnPrepareToMove(*tile, move); });
    Once<Tile::Message::SettlementCaptured>(On::OnCaptureSecondSettlement,
                                            {"14_CaptureSecondSettlement", Awaited},
                                            [](Tile* tile, const auto&...) {
                                                return OfLocalHero(tile->SettlementOwner()) &&
                                                       tile->SettlementOwner()->OwnedSettlementCount() > 1;
                                            });
    Once<UIQuestRumoursPanel::Message::RumourCardsShown>(On::OnLocalPlayerFirstRumour,
                                                         {"01_FirstLocalPlayerRumourSequence"});
    Once<QuestController::Message::QuestSpawned>(On::QuestSpawned, {"01_LocalPlayerQuestSpawnedSequence"},
                                                 OfLocalPlayer);
    Once<QuestManager::Message::CompleteQuest>(
        On::OnCompleteFirstQuest, {"08_CompleteFirstQuestSequence", Detached, {On::OnCompleteSecondQuest}},
        OfLocalQuest);
    Once<QuestManager::Message::CompleteQuest>(On::OnCompleteSecondQuest, {"15_CompleteSecondQuestSequence"},
                                               OfLocalQuest);

    // The peril.
    Once<LocalPlayer::Message::PrepareToTakeAction>(
        On::OnCheckAdjacentToQuestPeril, {"AdjacentToPerilSequence"}, [](const auto&) {
            return IsLocalHeroNextTo(
                [](Tile* tile) { return tile == LocalHero::QuestTile() && tile->HasPeril(); });
        });
    Once<PerilsManager::Message::InteractivePerilChallengeStart>(
        On::OnLocalPlayerEncounterPeril,
        {"13_LocalPlayerEncounterPeril", Detached, {On::OnCardAffectingPlayerFinished}}, InLocalPeril);
    Once<Comms::ReadyToVisualize>(On::OnPerilReadyToVisualize, {"Peril_00_InitialSequence", Awaited},
                                  InLocalPeril);
    Always<Comms::LoadoutVisualizationComplete>(
        On::LoadoutItemTips, [this](const LoadoutItem* item, TransactionPtr transaction) {
            if (InLocalPeril()) PlayTip("LoadoutComms" + item->AssetIdString + "Sequence", transaction);
        });
    Always<Comms::CardVisualizationComplete>(On::CardTips, [this](Card* card, TransactionPtr transaction) {
        if (InLocalPeril()) PlayTip("CardComms" + card->AssetIdString() + "Sequence", transaction);
    });
    Once<PerilDriver::Message::StartPerilState>(
        On::PrepareToRollDiceSequence, {"Peril_05_StartBurndownTimerSequence"},
        [](PerilChallengeState state, const auto&) {
            return state == PerilChallengeState::CardBurning && InLocalPeril();
        });
    Once<CardAffectingPlayerState::Message::StateFinished>(On::OnCardAffectingPlayerFinished,
                                                           {"13_LocalPlayerFailPeril", Awaited});
}

void PrologueAct2StateController::RegisterFirstListeners() {
    RegisterUpTo(On::OnPrepareToMove);
    AdvanceToNextState();
}

void PrologueAct2StateController::OnLeaveState() {
    if (IsAt(State::Stage2EndTurnThane)) Register(On::OnStage2FirstLocalPlayerTurn);
}

void PrologueAct2StateController::OnLocalPlayerDepletedActionPoints() {
    if (!LocalHero::IsOutOfActionPoints()) return;
    if (IsAt(State::WaitForQuestComplete) && LocalHero::QuestTile()) {
        Remove(On::OnLocalPlayerDepletedActionPoints);
        Play("08_SecondTurnDepletedActionPointsSequence");
    } else if (IsAt(State::EndFirstTurn) &&
               !std::exchange(_shownFirstTurnDepletedActionPointsSequence, true)) {
        Play("02_DepletedActionPointsSequence");
    }
}

void PrologueAct2StateController::OnPrepareToMove(const Tile& tile, const MoveTransaction& move) const {
    const char* refusal = IsPalace(tile)                                  ? "AttemptEnterPalaceSequence"
                          : tile.Type() == TileType::Dungeon              ? "AttemptEnterDungeonSequence"
                          : dynamic_cast<KingsGuard*>(tile.GetCreature()) ? "AttemptAttackKingsGuardSequence"
                          : dynamic_cast<Hero*>(tile.GetCreature())       ? "AttemptAttackThaneSequence"
                                                                          : nullptr;
    if (refusal) PlayBeforeMove(refusal, move, false);
}

void PrologueAct2StateController::OnStartAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) {
    if (IsAt(State::Complete) && dynamic_cast<King*>(turnTaker)) {
        transaction->Accept();  // for good
        PlayClosing("16_CompleteSequence");
    } else if (IsAt(State::Stage2StartTurnThane) && turnTaker->IsAIPlayer()) {
        Play("10_Stage2StartTurnThane", transaction);
    } else if (IsAt(State::SecondTurnStartTurnFirstKingsGuard) && dynamic_cast<KingsGuard*>(turnTaker)) {
        Play("04_SecondTurnStartTurnKingsGuard1", transaction);
    }
}

void PrologueAct2StateController::OnEndAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) {
    if (IsAt(State::SecondTurnEndTurnFirstKingsGuard))
        AdvanceToNextState();
    else if (IsAt(State::SecondTurnEndTurnSecondKingsGuard) && dynamic_cast<KingsGuard*>(turnTaker))
        Play("05_SecondTurnEndTurnKingsGuard2", transaction);
    else if (IsAt(State::SecondTurnEndTurnThane) && turnTaker->IsAIPlayer())
        Play("06_SecondTurnEndTurnThane", transaction);
    else if (IsAt(State::Stage2EndTurnThane) && turnTaker->IsAIPlayer())
        Play("11_Stage2EndTurnThane", transaction);
}

void PrologueAct2StateController::ListSaveGameData(Common::MemberList& members) {
    static const Common::MemberNames names("ShownFirstTurnDepletedActionPointsSequence");
    PrologueStateController::ListSaveGameData(members);
    members.Add(names, {_shownFirstTurnDepletedActionPointsSequence});
}

}  // namespace Veskaran::QuorvelVantle
