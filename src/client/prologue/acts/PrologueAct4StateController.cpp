#include "client/prologue/acts/PrologueAct4StateController.h"

#include "client/creatures/HeroController.h"
#include "client/hud/cards/highlight/CardAffectingPlayerState.h"
#include "client/hud/encounters/Burndown.h"
#include "client/hud/encounters/fights/CombatManager.h"
#include "client/hud/encounters/fights/CombatMenuVisualizeState.h"
#include "client/hud/quests/QuestController.h"
#include "client/hud/quests/UIQuestRumoursPanel.h"
#include "client/match/PlayerInput.h"
#include "client/prologue/acts/Moments.h"
#include "engine/board/ExploreManager.h"
#include "engine/board/TileEncounter.h"
#include "engine/cards/Card.h"
#include "engine/combat/Combat.h"
#include "engine/combat/Peril.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/creatures/Bane.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/king/King.h"
#include "engine/presenter/CombatOutcome.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using namespace Moments;

namespace {

bool IsComputerHero(const ITurnTaker& turnTaker, std::string_view hero) {
    return turnTaker.IsAIPlayer() && turnTaker.Creature()->AssetId() == GameDatabaseAssetId(hero);
}

bool IsOwnEncounter(const TileEncounter* encounter) {
    return encounter->Creature() == &LocalHero::Creature();
}

}  // namespace

void PrologueAct4StateController::ListListeners() {
    ListMapListeners();
    ListEncounterListeners();
}

void PrologueAct4StateController::ListMapListeners() {
    using Arrival = TileEncounter::Message::End;
    Once<Player::Message::StartTurn>(On::OnLocalPlayerStartFirstTurn,
                                     {"02_FirstLocalPlayerTurnSequence", Awaited}, OfLocalPlayer);
    Always<PlayerInput::Message::ProloguePrepareToMove>(
        On::OnPrepareToMove, [this](Tile* tile, MoveTransaction move) { OnPrepareToMove(*tile, move); });
    Once<Arrival>(On::OnCheckAdjacentToSpiritStone, {"03_AdjacentToSpiritStoneSequence"},
                  [](TileEncounter* encounter, const auto&) {
                      return IsOwnEncounter(encounter) &&
                             IsLocalHeroNextTo([](Tile* tile) { return tile->StoneCircleHasSpiritStone(); });
                  });
    Once<HeroController::Message::SpiritStoneCollectCompleted>(
        On::OnSpiritStoneCollectCompleted, {"04_CollectSpiritStoneSequence", Awaited}, OfLocalHero);

    Once<QuestController::Message::QuestSpawned>(On::QuestSpawned, {"02_LocalPlayerQuestSpawnedSequence"},
                                                 OfLocalPlayer);
    Once<Arrival>(On::OnCheckAdjacentToQuest, {"06_AdjacentToFirstQuestSequence"},
                  [](TileEncounter* encounter, const auto&) {
                      return IsOwnEncounter(encounter) &&
                             IsLocalHeroNextTo([](Tile* tile) { return tile == LocalHero::QuestTile(); });
                  });
    Once<TileEncounter::Message::Start>(On::OnCheckEnterFirstQuestTile,
                                        {"06_EnterFirstQuestTileSequence",
                                         Detached,
                                         {On::HeroPowerLoadoutItemTip, On::OnCardAffectingPlayerFinished,
                                          On::OnRotBattleStart, On::OnRotBattleComplete}},
                                        [](TileEncounter* encounter, const auto&) {
                                            return IsOwnEncounter(encounter) && LocalHero::QuestTile() &&
                                                   encounter->EndPos() == LocalHero::QuestTile()->MapPos();
                                        });
    Once<QuestManager::Message::CompleteQuest>(
        On::OnCompleteFirstQuest,
        {"10_CompleteFirstQuestSequence", Detached, {On::SecondQuestSpawned, On::OnCompleteSecondQuest}},
        OfLocalQuest);
    Once<QuestController::Message::QuestSpawned>(On::SecondQuestSpawned, {"10_ReceiveSecondQuestSequence"},
                                                 OfLocalPlayer);
    Once<QuestManager::Message::CompleteQuest>(
        On::OnCompleteSecondQuest,
        {"12_CompleteSecondQuestSequence", Detached, {On::OnEndFinalLocalPlayerTurn}}, OfLocalQuest);
    Once<Arrival>(On::OnEndFinalLocalPlayerTurn, {"12_EndTurnSequence", Awaited},
                  [](TileEncounter* encounter, const auto&) {
                      return encounter->EncounterType() == TileEncounterType::EndTurn;
                  });
}

void PrologueAct4StateController::ListEncounterListeners() {
    using Comms = CombatMenuVisualizeState::Message;
    const Game& game = *Game::Instance();

    // Perils.
    Once<Burndown::Message::PrepareToBurn>(On::OnPerilBurndownPrepareToBurn,
                                           {"05_ExplainCardBurningSequence", Awaited}, InLocalPeril);
    Once<Burndown::Message::BurnStarted>(
        On::OnPerilBurndownBurnStarted,
        {"05_BurnFirstCardSequence", Awaited, {On::OnCombatBurndownBurnStarted}}, InLocalPeril);
    Once<CardAffectingPlayerState::Message::StateFinished>(On::OnCardAffectingPlayerFinished,
                                                           {"06_FailRotPerilSequence", Awaited});
    Always<PerilChallenge::Message::Resolve>(
        On::CheckFailedPalacePeril, [this](PerilChallenge* challenge, PerilChallengeResult result) {
            _localPlayerFailedPalacePeril |= result != PerilChallengeResult::Win &&
                                             challenge->HumanPlayerInPeril() &&
                                             challenge->Peril()->Card()->Type() == CardType::PalacePeril;
        });
    Always<TileEncounter::Message::End>(
        On::OnCheckAfterFailedPalacePeril, [this](TileEncounter*, TransactionPtr transaction) {
            if (!std::exchange(_localPlayerFailedPalacePeril, false)) return;
            _ensurePlayerPalacePerilSuccess = true;
            Play(LocalHero::Player().Hero()->InCastle() ? "FailPalacePerilSequenceDead"
                                                        : "FailPalacePerilSequence",
                 transaction);
        });

    // The bane.
    Once<CombatManager::Message::PreBattleAnimationsComplete>(
        On::OnStartBaneCombat, {"07_FirstBaneAttackSequence", Awaited, {On::OnCompleteBaneCombat}},
        [&](const auto&) {
            return std::ranges::count(game.Combat()->Combatants(), &LocalHero::Creature()) > 0 &&
                   dynamic_cast<Bane*>(game.Combat()->GetAttacker());
        });
    Once<Comms::LoadoutVisualizationComplete>(
        On::HeroPowerLoadoutItemTip, {"LoadoutCommsPOW03Sequence", Awaited},
        [](const LoadoutItem* item, const auto&) { return item->AssetIdString == "POW03"; });
    Once<Comms::RotBattleVisualizationStart>(On::OnRotBattleStart, {"08_FirstRotBattleSequence", Awaited});
    Once<Comms::RotBattleVisualizationComplete>(On::OnRotBattleComplete,
                                                {"08_FirstRotBattleWinSequence", Awaited});
    Once<Burndown::Message::BurnStarted>(
        On::OnCombatBurndownBurnStarted, {"09_CombatCardBurningSequence", Awaited}, [&](const auto&) {
            return game.Combat()->CombatState() != CombatState::None && LocalHero::Player().HasCards() &&
                   game.LocalPlayerInEncounter();
        });
    Once<CombatOutcome::Message::ApplyBattleResultComplete>(On::OnCompleteBaneCombat,
                                                            {"09_PostBaneCombatSequence", Awaited});
}

void PrologueAct4StateController::RegisterFirstListeners() { RegisterUpTo(On::OnPrepareToMove); }

void PrologueAct4StateController::OnPrepareToMove(const Tile& tile, const MoveTransaction& move) {
    // The first dungeon holds a stone for a hero who has none.
    ExploreManager& exploring = *Game::Instance()->ExploreManager();
    if (tile.Type() == TileType::Dungeon && exploring.PresetOutcome() == ExploreOutcomeType::Nothing &&
        LocalHero::Creature().CreatureStats()->GetStat(CreatureStatsType::SpiritStones) == 0)
        exploring.SetPresetOutcome(ExploreOutcomeType::SpiritStone);

    if (!IsPalace(tile)) {
        if (tile.HasPeril() && !std::exchange(_shownPerilSequence, true))
            PlayBeforeMove("PrepareToEncounterFirstPeril", move, true);
    } else if (CurrentState() < int(State::EnterPalaceFirstTime)) {
        PlayBeforeMove("HeroAttemptEnterPalaceEarlySequence", move, false);
    } else if (&tile != LocalHero::QuestTile()) {
        PlayBeforeMove("HeroAttemptEnterWrongPalaceSequence", move, false);
    } else {
        PlayBeforeMove(
            IsAt(State::EnterPalaceFirstTime) ? "11_EnterPalaceSequence" : "EnsurePalacePerilSuccess", move,
            true);
    }
}

void PrologueAct4StateController::OnStartAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) {
    const bool isKing = dynamic_cast<King*>(turnTaker);
    if (isKing && IsAt(State::FinalKingTurn)) {
        transaction->Accept();  // for good
        PlayClosing("13_CompleteSequence");
    } else if (isKing && IsAt(State::FirstKingsTurn)) {
        Play("01_FirstKingsTurnSequence", transaction);
    } else if (IsComputerHero(*turnTaker, "Rat01") && IsAt(State::HeroCorrupted)) {
        Play("HeroCorruptedSequence", transaction);
    } else if (IsComputerHero(*turnTaker, "Wolf01") &&
               std::exchange(_ensurePlayerPalacePerilSuccess, false)) {
        Play("PalacePerilThaneHelperSequence", transaction);
    }
}

void PrologueAct4StateController::OnEndAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) {
    if (IsComputerHero(*turnTaker, "Rat01") && IsAt(State::FirstMercurioEndTurn))
        Play("01_FirstMercurioEndTurnSequence", transaction);
}

void PrologueAct4StateController::ListSaveGameData(Common::MemberList& members) {
    static const Common::MemberNames names(
        "LocalPlayerFailedPalacePeril, EnsurePlayerPalacePerilSuccess, ShownPerilSequence");
    PrologueStateController::ListSaveGameData(members);
    members.Add(names, {_localPlayerFailedPalacePeril, _ensurePlayerPalacePerilSuccess, _shownPerilSequence});
}

}  // namespace Veskaran::QuorvelVantle
