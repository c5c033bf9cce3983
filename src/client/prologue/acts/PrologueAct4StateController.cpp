/*
 * Runs act 4 as chains of scripts hung on game events. ListListeners fills the table of listeners,
 * and the cues in it name the listeners to switch on next, so that one event opens the way for
 * another. Wished moves pass through OnPrepareToMove and RefusalOf, and computer turns through
 * OnStartAINPCTurn and OnEndAINPCTurn, which pick a script by the state number. The flags in
 * _saved carry a failed palace peril from the challenge, over the end of the encounter, to a later
 * computer turn.
 */
#include "client/prologue/acts/PrologueAct4StateController.h"

#include "client/creatures/HeroController.h"
#include "client/hud/cards/highlight/CardAffectingPlayerState.h"
#include "client/hud/encounters/Burndown.h"
#include "client/hud/encounters/fights/CombatManager.h"
#include "client/hud/encounters/fights/CombatMenuVisualizeState.h"
#include "client/hud/quests/QuestController.h"
#include "client/match/PlayerInput.h"
#include "client/prologue/acts/Moments.h"
#include "engine/board/ExploreManager.h"
#include "engine/board/TileEncounter.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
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

SAVED_MEMBERS(PrologueAct4StateControllerSaveData, LocalPlayerFailedPalacePeril,
              EnsurePlayerPalacePerilSuccess, ShownPerilSequence)

namespace {

// Serves both as the filter for the loadout item and as the text for {0} in the script key, so the
// two cannot drift apart.
constexpr const char* HeroPowerWithTip = "POW03";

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
    // Awaited makes Follow hand the message's transaction to the script, so that the sender can
    // wait for its end. With Detached the script gets null and the game runs on beside it.
    Once<Player::Message::StartTurn>(On::OnLocalPlayerStartFirstTurn,
                                     {PrologueAct4FirstLocalPlayerTurnSequenceKey, Awaited}, OfLocalPlayer);
    ListMoveListener(On::OnPrepareToMove);
    Once<Arrival>(On::OnCheckAdjacentToSpiritStone, {PrologueAct4AdjacentToSpiritStoneSequenceKey},
                  [](TileEncounter* encounter, const auto&) {
                      return IsOwnEncounter(encounter) &&
                             IsLocalHeroNextTo([](Tile* tile) { return tile->StoneCircleHasSpiritStone(); });
                  });
    Once<HeroController::Message::SpiritStoneCollectCompleted>(
        On::OnSpiritStoneCollectCompleted, {PrologueAct4CollectSpiritStoneSequenceKey, Awaited}, OfLocalHero);

    // Shares its message with SecondQuestSpawned. That listener is off until the first quest is
    // complete, so the first spawn can reach only this one.
    Once<QuestController::Message::QuestSpawned>(
        On::QuestSpawned, {PrologueAct4LocalPlayerQuestSpawnedSequenceKey}, OfLocalPlayer);
    Once<Arrival>(On::OnCheckAdjacentToQuest, {PrologueAct4AdjacentToFirstQuestSequenceKey},
                  [](TileEncounter* encounter, const auto&) {
                      return IsOwnEncounter(encounter) &&
                             IsLocalHeroNextTo([](Tile* tile) { return tile == LocalHero::QuestTile(); });
                  });
    // The list in the cue holds the listeners to switch on now: the loadout tip, the failed Rot
    // peril and both ends of the Rot battle stay silent until the hero has entered the quest tile.
    Once<TileEncounter::Message::Start>(On::OnCheckEnterFirstQuestTile,
                                        {PrologueAct4EnterFirstQuestTileSequenceKey,
                                         Detached,
                                         {On::HeroPowerLoadoutItemTip, On::OnCardAffectingPlayerFinished,
                                          On::OnRotBattleStart, On::OnRotBattleComplete}},
                                        [](TileEncounter* encounter, const auto&) {
                                            // The quest tile is tested for null before its
                                            // position is read. While there is none the test fails
                                            // and the listener goes on waiting.
                                            return IsOwnEncounter(encounter) && LocalHero::QuestTile() &&
                                                   encounter->EndPos() == LocalHero::QuestTile()->MapPos();
                                        });
    Once<QuestManager::Message::CompleteQuest>(On::OnCompleteFirstQuest,
                                               {PrologueAct4CompleteFirstQuestSequenceKey,
                                                Detached,
                                                {On::SecondQuestSpawned, On::OnCompleteSecondQuest}},
                                               OfLocalQuest);
    Once<QuestController::Message::QuestSpawned>(On::SecondQuestSpawned,
                                                 {PrologueAct4ReceiveSecondQuestSequenceKey}, OfLocalPlayer);
    Once<QuestManager::Message::CompleteQuest>(
        On::OnCompleteSecondQuest,
        {PrologueAct4CompleteSecondQuestSequenceKey, Detached, {On::OnEndFinalLocalPlayerTurn}},
        OfLocalQuest);
    // Switched on by the cue of the second quest, so a turn that ends before that quest is
    // complete does not play the script.
    Once<Arrival>(On::OnEndFinalLocalPlayerTurn, {PrologueAct4EndTurnSequenceKey, Awaited},
                  [](TileEncounter* encounter, const auto&) {
                      return encounter->EncounterType() == TileEncounterType::EndTurn;
                  });
}

void PrologueAct4StateController::ListEncounterListeners() {
    using Comms = CombatMenuVisualizeState::Message;
    const Game& game = *Game::Instance();

    // Perils.
    Once<Burndown::Message::PrepareToBurn>(
        On::OnPerilBurndownPrepareToBurn, {PrologueAct4ExplainCardBurningSequenceKey, Awaited}, InLocalPeril);
    // The combat listener for the same message is switched on only here, so burning is first
    // explained in a peril and then in combat.
    Once<Burndown::Message::BurnStarted>(
        On::OnPerilBurndownBurnStarted,
        {PrologueAct4BurnFirstCardSequenceKey, Awaited, {On::OnCombatBurndownBurnStarted}}, InLocalPeril);
    Once<CardAffectingPlayerState::Message::StateFinished>(On::OnCardAffectingPlayerFinished,
                                                           {PrologueAct4FailRotPerilSequenceKey, Awaited});
    Always<PerilChallenge::Message::Resolve>(
        On::CheckFailedPalacePeril, [this](PerilChallenge* challenge, PerilChallengeResult result) {
            // The |= keeps a failure until the encounter ends, even if another challenge is won
            // before that. Each result other than Win counts as a failure.
            _saved.LocalPlayerFailedPalacePeril |=
                result != PerilChallengeResult::Win && challenge->HumanPlayerInPeril() &&
                challenge->Peril()->Card()->Type() == CardType::PalacePeril;
        });
    Always<TileEncounter::Message::End>(
        On::OnCheckAfterFailedPalacePeril, [this](TileEncounter*, TransactionPtr transaction) {
            // Reading and clearing the flag in one step gives one script per failed encounter. The
            // second flag then waits for the turn of Wolf01 in OnStartAINPCTurn.
            if (!std::exchange(_saved.LocalPlayerFailedPalacePeril, false)) return;
            _saved.EnsurePlayerPalacePerilSuccess = true;
            Play(LocalHero::Player().Hero()->InCastle() ? PrologueAct4FailPalacePerilDeadSequenceKey
                                                        : PrologueAct4FailPalacePerilSequenceKey,
                 transaction);
        });

    // The bane.
    Once<CombatManager::Message::PreBattleAnimationsComplete>(
        On::OnStartBaneCombat, {PrologueAct4FirstBaneAttackSequenceKey, Awaited, {On::OnCompleteBaneCombat}},
        [&](const auto&) {
            return std::ranges::count(game.Combat()->Combatants(), &LocalHero::Creature()) > 0 &&
                   dynamic_cast<Bane*>(game.Combat()->GetAttacker());
        });
    Once<Comms::LoadoutVisualizationComplete>(
        On::HeroPowerLoadoutItemTip,
        {Common::Format(PrologueAct4LoadoutCommsSequenceKey, HeroPowerWithTip), Awaited},
        [](const LoadoutItem* item, const auto&) { return item->AssetIdString == HeroPowerWithTip; });
    Once<Comms::RotBattleVisualizationStart>(On::OnRotBattleStart,
                                             {PrologueAct4FirstRotBattleSequenceKey, Awaited});
    Once<Comms::RotBattleVisualizationComplete>(On::OnRotBattleComplete,
                                                {PrologueAct4FirstRotBattleWinSequenceKey, Awaited});
    Once<Burndown::Message::BurnStarted>(
        On::OnCombatBurndownBurnStarted, {PrologueAct4CombatCardBurningSequenceKey, Awaited},
        [&](const auto&) {
            // A burn that fails one of these tests, such as one outside combat or with no cards in
            // hand, leaves the listener on for a later burn.
            return game.Combat()->CombatState() != CombatState::None && LocalHero::Player().HasCards() &&
                   game.LocalPlayerInEncounter();
        });
    Once<CombatOutcome::Message::ApplyBattleResultComplete>(On::OnCompleteBaneCombat,
                                                            {PrologueAct4PostBaneCombatSequenceKey, Awaited});
}

// An empty view means that the step is allowed. Before EnterPalaceFirstTime, which is number 6, a
// palace is refused as too early: at 5 even the quest's own palace is. From 6 on only the palace
// on the quest tile passes, and while there is no quest tile none does.
std::string_view PrologueAct4StateController::RefusalOf(const Tile& tile) const {
    if (!IsPalace(tile)) return {};
    if (CurrentState() < int(State::EnterPalaceFirstTime))
        return PrologueAct4HeroAttemptEnterPalaceEarlySequenceKey;
    return &tile != LocalHero::QuestTile() ? PrologueAct4HeroAttemptEnterWrongPalaceSequenceKey
                                           : std::string_view();
}

void PrologueAct4StateController::OnPrepareToMove(const Tile& tile, const MoveTransaction& move) {
    // The first dungeon holds a stone for a hero who has none.
    ExploreManager& exploring = *Game::Instance()->ExploreManager();
    // Goes by the hero's stones, not by a count of dungeons: a hero still at zero gets the preset
    // at a later dungeon too. An outcome that is already preset is left as it is.
    if (tile.Type() == TileType::Dungeon && exploring.PresetOutcome() == ExploreOutcomeType::Nothing &&
        LocalHero::Creature().CreatureStats()->GetStat(CreatureStatsType::SpiritStones) == 0)
        exploring.SetPresetOutcome(ExploreOutcomeType::SpiritStone);

    if (!IsPalace(tile)) {
        // The order of the tests matters: the flag is set only at a tile with a peril, so quiet
        // tiles do not use up the script. Without a script the move is not accepted here and stays
        // with its sender.
        if (tile.HasPeril() && !std::exchange(_saved.ShownPerilSequence, true))
            PlayBeforeMove(PrologueAct4PrepareToEncounterFirstPerilSequence, move, true);
    } else if (const std::string_view refusal = RefusalOf(tile); !refusal.empty()) {
        PlayBeforeMove(refusal, move, false);
    } else {
        // RefusalOf has already turned away the states before EnterPalaceFirstTime, so the second
        // script is for the states after it.
        PlayBeforeMove(IsAt(State::EnterPalaceFirstTime) ? PrologueAct4EnterPalaceSequenceKey
                                                         : PrologueAct4EnsurePalacePerilSuccessKey,
                       move, true);
    }
}

// Plays at most one script for a turn. TakeStartOfTurn learns from the acceptance of the
// transaction whether the turn has to wait; where no branch fits, the transaction stays untouched.
void PrologueAct4StateController::OnStartAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) {
    const bool isKing = dynamic_cast<King*>(turnTaker);
    if (isKing && IsAt(State::FinalKingTurn)) {
        // PlayClosing is not given this transaction and nothing here completes it, so
        // TakeStartOfTurn holds the king's turn back while the closing script and the outro play.
        transaction->Accept();  // for good
        PlayClosing(PrologueAct4CompleteSequenceKey, PrologueAct4OutroSequenceKey);
    } else if (isKing && IsAt(State::FirstKingsTurn)) {
        Play(PrologueAct4FirstKingsTurnSequenceKey, transaction);
    } else if (IsComputerHero(*turnTaker, "Rat01") && IsAt(State::HeroCorrupted)) {
        Play(PrologueAct4HeroCorruptedSequence, transaction);
    } else if (IsComputerHero(*turnTaker, "Wolf01") &&
               std::exchange(_saved.EnsurePlayerPalacePerilSuccess, false)) {
        // The hero is tested before the flag is cleared, so the turns of others leave it set. Once
        // cleared, it takes another failed palace peril to bring this script back.
        Play(PrologueAct4PalacePerilThaneHelperSequenceKey, transaction);
    }
}

void PrologueAct4StateController::OnEndAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) {
    if (IsComputerHero(*turnTaker, "Rat01") && IsAt(State::FirstMercurioEndTurn))
        Play(PrologueAct4FirstMercurioEndTurnSequenceKey, transaction);
}

}  // namespace Veskaran::QuorvelVantle
