/*
 * Runs act 3, where quests, exploring and the race for prestige lead up to the King's declaration.
 * ListListeners ties game messages to scripts and lets one listener bring in the next, so that the
 * AI player's quest, its declaration and the local player's declaration are met in that order. The
 * turn handlers pick scripts by state and by who is on turn. The prestige reminder is shared work:
 * OnEndAINPCTurn sets the turn from which it may play, and OnLocalPlayerPrepareToTakeAction tests
 * that turn and moves it on.
 */
#include "client/prologue/acts/PrologueAct3StateController.h"

#include "client/hud/cards/draw/CardDrawGameState.h"
#include "client/hud/notices/icons/CoinFlipIconTweenController.h"
#include "client/hud/notices/turn/DayNightDial.h"
#include "client/hud/quests/QuestController.h"
#include "client/hud/quests/UIQuestRumoursPanel.h"
#include "client/hud/states/KingsDeclarationGameState.h"
#include "client/match/PlayerInput.h"
#include "client/prologue/acts/Moments.h"
#include "engine/board/ExploreManager.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/LocalPlayer.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclaration.h"
#include "engine/king/KingsGuard.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using namespace Moments;

SAVED_MEMBERS(PrologueAct3StateControllerSaveData, PrestigeRaceHelperTurnCount, HaveShownTerroriseSequence)

void PrologueAct3StateController::ListListeners() {
    using ShowDeclarations = KingsDeclarationGameState::Message::ShowDeclarationCardsComplete;
    const Game& game = *Game::Instance();

    // The turns and the board.
    Once<Player::Message::StartTurn>(
        On::OnLocalPlayerStartFirstTurn,
        {PrologueAct3FirstLocalPlayerTurnSequenceKey, Awaited, {On::OnAICompleteQuest}}, OfLocalPlayer);
    // Only a flip with Night as the coming phase counts, so one towards another phase plays
    // nothing.
    Once<DayNightDial::Message::CompleteDayNightDialFlip>(
        On::OnFirstDusk, {PrologueAct3FirstDuskSequenceKey, Awaited},
        [&](const auto&) { return game.TurnManager()->NextPhase() == PhaseType::Night; });
    Once<CardDrawGameState::Message::SlideInComplete>(On::OnCardDrawReady,
                                                      {PrologueAct3StartFirstCardDrawSequenceKey, Awaited});
    Once<ExploreManager::Message::Begin>(On::OnExploreBegin, {PrologueAct3FirstExploreZoomSequenceKey},
                                         OfLocalHero);
    Once<ExploreIconTweenController::Message::PrepareToStartExplore>(
        On::OnPrepareToStartExplore, {PrologueAct3FirstExploreSequenceKey, Awaited}, OfLocalHero);
    ListMoveListener(On::OnPrepareToMove);

    // The quests.
    Once<UIQuestRumoursPanel::Message::RumourCardsShown>(On::OnLocalPlayerFirstRumour,
                                                         {PrologueAct3FirstLocalPlayerRumourSequenceKey});
    Once<QuestController::Message::QuestSpawned>(
        On::QuestSpawned, {PrologueAct3LocalPlayerQuestSpawnedSequenceKey}, OfLocalPlayer);
    // Both quests are announced by the same message with the same filter, so the listener for the
    // second is brought in only once the first quest is complete.
    Once<QuestManager::Message::CompleteQuest>(
        On::OnCompleteFirstQuest,
        {PrologueAct3CompleteFirstQuestSequenceKey, Detached, {On::SecondQuestSpawned}}, OfLocalQuest);
    Once<QuestController::Message::QuestSpawned>(
        On::SecondQuestSpawned, {PrologueAct3LocalPlayerSecondQuestSpawnedSequenceKey}, OfLocalPlayer);
    Once<QuestManager::Message::CompleteQuest>(
        On::OnAICompleteQuest,
        {PrologueAct3AICompleteQuestSequenceKey, Detached, {On::OnAIKingsDecShowCardsComplete}},
        [](Quest* quest) { return quest->Player()->IsAIPlayer(); });

    // Prestige and what it is for.
    Always<LocalPlayer::Message::PrepareToTakeAction>(
        On::OnLocalPlayerPrepareToTakeAction, [this](TransactionPtr) { OnLocalPlayerPrepareToTakeAction(); });
    Always<Game::Message::NewPrestigeLeader>(On::OnNewPrestigeLeader, [this](Player* leader) {
        if (OfLocalPlayer(leader)) Play(PrologueAct3GainPrestigeLeadSequenceKey);
    });
    // The AI player's and the local player's cards send the same message. The chain tells them
    // apart: this listener takes the first showing, and only then is the next one registered.
    Once<ShowDeclarations>(
        On::OnAIKingsDecShowCardsComplete,
        {PrologueAct3AIKingsDecSequenceKey, Awaited, {On::OnPlayerKingsDecShowCardsComplete}});
    Once<ShowDeclarations>(On::OnPlayerKingsDecShowCardsComplete,
                           {PrologueAct3PlayerKingsDecSequenceKey, Awaited, {On::OnPlayerKingsDecSelected}},
                           [&](const auto&) { return OfLocalPlayer(game.PrestigeLeader()); });
    Once<KingsDeclaration::Message::Declare>(On::OnPlayerKingsDecSelected,
                                             {PrologueAct3KingsDecSelectedSequenceKey});
}

void PrologueAct3StateController::OnLocalPlayerPrepareToTakeAction() {
    const Player* leader = Game::Instance()->PrestigeLeader();
    // Stays quiet when nobody leads, when the local player leads, and before the saved turn.
    if (!leader || OfLocalPlayer(leader) ||
        LocalHero::Player().SelfTurnCount() < _saved.PrestigeRaceHelperTurnCount)
        return;
    // With a saved count of 6, the reminder plays on an action in turn 6 and the count becomes 8,
    // so further actions in turns 6 and 7 stay quiet.
    _saved.PrestigeRaceHelperTurnCount += 2;
    Play(PrologueAct3PrestigeHelperSequenceKey);
}

std::string_view PrologueAct3StateController::RefusalOf(const Tile& tile) const {
    return IsPalace(tile) ? PrologueAct3AttemptEnterPalaceSequenceKey : std::string_view();
}

void PrologueAct3StateController::OnStartAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) {
    if (!dynamic_cast<King*>(turnTaker)) return;
    // In this state the first-turn script wins even if the local player already leads.
    if (IsAt(State::FirstKingTurn))
        Play(PrologueAct3FirstKingTurnSequenceKey, transaction);
    else if (OfLocalPlayer(Game::Instance()->PrestigeLeader()))
        Play(PrologueAct3PrepPlayerKingsDecSequenceKey, transaction);
}

void PrologueAct3StateController::OnEndAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) {
    if (turnTaker->IsAIPlayer() && IsAt(State::AIEndTurn)) {
        // If the player's turn count is 3 here, the reminder waits until it reaches 7.
        _saved.PrestigeRaceHelperTurnCount = LocalHero::Player().SelfTurnCount() + 4;
        Play(PrologueAct3AIEndTurnSequenceKey, transaction);
    } else if (dynamic_cast<King*>(turnTaker) && IsAt(State::Complete)) {
        // Act 2 closes at the start of a King's turn, act 3 at the end of one. The turn manager is
        // switched off before the transaction is accepted, so it is already off when the closing
        // scripts begin.
        Game::Instance()->TurnManager()->SetEnabled(false);
        transaction->Accept();  // for good
        PlayClosing(PrologueAct3CompleteSequenceKey, PrologueAct3OutroSequenceKey);
    } else if (const auto* guard = dynamic_cast<KingsGuard*>(turnTaker)) {
        const Tile* tile = guard->GetTile();
        // The tile can be null and is tested first. The flag comes last, so a guard on a
        // settlement that is not terrorised does not use up the single showing.
        if (tile && tile->IsSettlementTerrorised() && !std::exchange(_saved.HaveShownTerroriseSequence, true))
            Play(PrologueAct3SettlementTerrorisedSequenceKey, transaction);
    }
}

}  // namespace Veskaran::QuorvelVantle
