#include "client/prologue/acts/PrologueAct3StateController.h"

#include "client/hud/cards/draw/CardDrawGameState.h"
#include "client/hud/notices/icons/CoinFlipIconTweenController.h"
#include "client/hud/notices/turn/DayNightDial.h"
#include "client/hud/quests/QuestController.h"
#include "client/hud/quests/UIQuestRumoursPanel.h"
#include "client/match/PlayerInput.h"
#include "client/match/states/KingsDeclarationGameState.h"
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

void PrologueAct3StateController::ListListeners() {
    using ShowDeclarations = KingsDeclarationGameState::Message::ShowDeclarationCardsComplete;
    const Game& game = *Game::Instance();

    // The turns and the board.
    Once<Player::Message::StartTurn>(On::OnLocalPlayerStartFirstTurn,
                                     {"02_FirstLocalPlayerTurnSequence", Awaited, {On::OnAICompleteQuest}},
                                     OfLocalPlayer);
    Once<DayNightDial::Message::CompleteDayNightDialFlip>(
        On::OnFirstDusk, {"FirstDuskSequence", Awaited},
        [&](const auto&) { return game.TurnManager()->NextPhase() == PhaseType::Night; });
    Once<CardDrawGameState::Message::SlideInComplete>(On::OnCardDrawReady,
                                                      {"09_StartFirstCardDrawSequence", Awaited});
    Once<ExploreManager::Message::Begin>(On::OnExploreBegin, {"05_FirstExploreZoomSequence"}, OfLocalHero);
    Once<ExploreIconTweenController::Message::PrepareToStartExplore>(
        On::OnPrepareToStartExplore, {"06_FirstExploreSequence", Awaited}, OfLocalHero);
    Always<PlayerInput::Message::ProloguePrepareToMove>(
        On::OnPrepareToMove, [this](Tile* tile, MoveTransaction move) {
            if (IsPalace(*tile)) PlayBeforeMove("AttemptEnterPalaceSequence", move, false);
        });

    // The quests.
    Once<UIQuestRumoursPanel::Message::RumourCardsShown>(On::OnLocalPlayerFirstRumour,
                                                         {"03_FirstLocalPlayerRumourSequence"});
    Once<QuestController::Message::QuestSpawned>(On::QuestSpawned, {"04_LocalPlayerQuestSpawnedSequence"},
                                                 OfLocalPlayer);
    Once<QuestManager::Message::CompleteQuest>(
        On::OnCompleteFirstQuest, {"10_CompleteFirstQuestSequence", Detached, {On::SecondQuestSpawned}},
        OfLocalQuest);
    Once<QuestController::Message::QuestSpawned>(On::SecondQuestSpawned,
                                                 {"11_LocalPlayerSecondQuestSpawnedSequence"}, OfLocalPlayer);
    Once<QuestManager::Message::CompleteQuest>(
        On::OnAICompleteQuest, {"07_AICompleteQuestSequence", Detached, {On::OnAIKingsDecShowCardsComplete}},
        [](Quest* quest) { return quest->Player()->IsAIPlayer(); });

    // Prestige and what it is for.
    Always<LocalPlayer::Message::PrepareToTakeAction>(
        On::OnLocalPlayerPrepareToTakeAction, [this](TransactionPtr) { OnLocalPlayerPrepareToTakeAction(); });
    Always<Game::Message::NewPrestigeLeader>(On::OnNewPrestigeLeader, [this](Player* leader) {
        if (OfLocalPlayer(leader)) Play("GainPrestigeLeadSequence");
    });
    Once<ShowDeclarations>(On::OnAIKingsDecShowCardsComplete,
                           {"11_AIKingsDecSequence", Awaited, {On::OnPlayerKingsDecShowCardsComplete}});
    Once<ShowDeclarations>(On::OnPlayerKingsDecShowCardsComplete,
                           {"12_PlayerKingsDecSequence", Awaited, {On::OnPlayerKingsDecSelected}},
                           [&](const auto&) { return OfLocalPlayer(game.PrestigeLeader()); });
    Once<KingsDeclaration::Message::Declare>(On::OnPlayerKingsDecSelected,
                                             {"12_PlayerKingsDecSelectedSequence"});
}

void PrologueAct3StateController::RegisterFirstListeners() { RegisterUpTo(On::OnPrepareToMove); }

void PrologueAct3StateController::OnLocalPlayerPrepareToTakeAction() {
    const Player* leader = Game::Instance()->PrestigeLeader();
    if (!leader || OfLocalPlayer(leader) ||
        LocalHero::Player().SelfTurnCount() < _prestigeRaceHelperTurnCount)
        return;
    _prestigeRaceHelperTurnCount += 2;
    Play("PrestigeHelperSequence");
}

void PrologueAct3StateController::OnStartAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) {
    if (!dynamic_cast<King*>(turnTaker)) return;
    if (IsAt(State::FirstKingTurn))
        Play("01_FirstKingTurnSequence", transaction);
    else if (OfLocalPlayer(Game::Instance()->PrestigeLeader()))
        Play("12_PrepPlayerKingsDecSequence", transaction);
}

void PrologueAct3StateController::OnEndAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) {
    if (turnTaker->IsAIPlayer() && IsAt(State::AIEndTurn)) {
        _prestigeRaceHelperTurnCount = LocalHero::Player().SelfTurnCount() + 4;
        Play("08_AIEndTurnSequence", transaction);
    } else if (dynamic_cast<King*>(turnTaker) && IsAt(State::Complete)) {
        Game::Instance()->TurnManager()->SetEnabled(false);
        transaction->Accept();  // for good
        PlayClosing("13_CompleteSequence");
    } else if (const auto* guard = dynamic_cast<KingsGuard*>(turnTaker)) {
        const Tile* tile = guard->GetTile();
        if (tile && tile->IsSettlementTerrorised() && !std::exchange(_haveShownTerroriseSequence, true))
            Play("SettlementTerrorisedSequence", transaction);
    }
}

void PrologueAct3StateController::ListSaveGameData(Common::MemberList& members) {
    static const Common::MemberNames names("PrestigeRaceHelperTurnCount, HaveShownTerroriseSequence");
    PrologueStateController::ListSaveGameData(members);
    members.Add(names, {_prestigeRaceHelperTurnCount, _haveShownTerroriseSequence});
}

}  // namespace Veskaran::QuorvelVantle
