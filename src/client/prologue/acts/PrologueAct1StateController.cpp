#include "client/prologue/acts/PrologueAct1StateController.h"

#include "client/hud/encounters/fights/CombatManager.h"
#include "client/hud/encounters/fights/CombatMenuVisualizeState.h"
#include "client/hud/notices/turn/DayNightDial.h"
#include "client/hud/quests/QuestController.h"
#include "client/hud/quests/UIQuestDialoguePanel.h"
#include "client/hud/quests/UIQuestRumoursPanel.h"
#include "client/match/PlayerInput.h"
#include "client/prologue/SequenceManager.h"
#include "client/prologue/acts/Moments.h"
#include "engine/cards/Card.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/LocalPlayer.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/king/KingsGuard.h"
#include "engine/presenter/CombatDriver.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using namespace Moments;

namespace {

// The guard needs Gold, which the hero's power steals.
void FillPurse(const KingsGuard& guard) {
    constexpr int MostWounds = 3;
    CreatureStats& stats = *guard.CreatureStats();
    if (stats.Gold() < MostWounds) stats.SetStat(CreatureStatsType::Gold, MostWounds);
}

}  // namespace

SAVED_MEMBERS(PrologueAct1StateControllerSaveData, VisitedTileTypes, DisplayedGeneralCombatCommsTutorial,
              DisplayedAdjacentMountains, DisplayedDepletedActionPoints, FirstKingsGuardInstanceId,
              DisplayedCommsAssetIdList)

void PrologueAct1StateController::ListListeners() {
    using Comms = CombatMenuVisualizeState::Message;
    using QuestBook = UIQuestDialoguePanel::Message;
    using Turns = TurnManager::Message;
    const Game& game = *Game::Instance();
    const auto isDefaultAction = [](QuestActionType type, const auto&) {
        return type == QuestActionType::Default;
    };

    // The board.
    Always<PlayerInput::Message::MoveDisabledForPrologue>(
        On::MoveDisabledForPrologue, [this](Tile*) { Play(PrologueAct1MoveDisabledForPrologueSequenceKey); });
    Always<LocalPlayer::Message::PrepareToTakeAction>(
        On::OnPrepareToTakeAction,
        [this](TransactionPtr transaction) { OnPrepareToTakeAction(transaction); });
    ListMoveListener(On::OnPrepareToMove);
    Once<Tile::Message::SettlementCaptured>(
        On::FirstCaptureSettlement, {PrologueAct1FirstSettlementSequenceKey, Awaited},
        [](Tile* tile, const auto&...) { return OfLocalHero(tile->SettlementOwner()); });
    Once<Creature::Message::ApplyTileEffect>(
        On::FirstStoneCircle, {PrologueAct1FirstStoneCircleSequenceKey, Awaited},
        [](Creature* creature, Tile* tile, const auto&) {
            return creature == &LocalHero::Creature() && tile->Type() == TileType::StoneCircle;
        });

    // The turns.
    Once<Player::Message::StartTurn>(On::OnLocalPlayerStartFirstTurn,
                                     {PrologueAct1StartFirstTurnSequenceKey, Awaited}, OfLocalPlayer);
    Once<Turns::TurnTakerStartTurn>(
        On::StartSecondTurn, {PrologueAct1StartSecondTurnSequenceKey},
        [&](ITurnTaker* turnTaker) { return OfLocalPlayer(turnTaker->AsPlayer()) && game.TurnIndex() == 1; });
    Once<DayNightDial::Message::CompleteDayNightDialFlip>(
        On::CompleteDayNightDialFlip, {PrologueAct1Day2StartSequenceKey, Awaited}, [&](const auto&) {
            return game.TurnManager()->NextPhase() == PhaseType::Day && game.DayIndex() >= 0;
        });
    Once<LocalPlayer::Message::TakeAction>(On::StartThirdTurn, {PrologueAct1StartThirdTurnSequenceKey},
                                           [&] { return game.TurnIndex() > 1; });
    Once<Turns::PrepareToChangePhase>(On::StartFourthTurn, {PrologueAct1StartFourthTurnSequenceKey});
    Always<Turns::TurnTakerEndTurn>(On::SecondKingsGuardEndTurn, [&](ITurnTaker* turnTaker) {
        if (!dynamic_cast<KingsGuard*>(turnTaker)) return;
        Remove(On::SecondKingsGuardEndTurn);
        game.TurnManager()->SetEnabled(false);
        PlayClosing(PrologueAct1CompleteSequenceKey, PrologueAct1OutroSequenceKey);
    });

    // The quests.
    Once<QuestController::Message::QuestSpawned>(
        On::QuestSpawned, {PrologueAct1QuestSpawnedSequenceKey, Awaited}, OfLocalPlayer);
    Once<QuestBook::StartShowActionCards>(On::QuestDescription,
                                          {PrologueAct1QuestDescriptionSequenceKey, Awaited});
    Once<QuestBook::ActionCardShown>(On::QuestTestAction, {PrologueAct1QuestTestActionSequenceKey, Awaited},
                                     isDefaultAction);
    Once<QuestBook::TestOutcomesShown>(On::QuestTestOutcomes,
                                       {PrologueAct1QuestTestTokenSequenceKey, Awaited});
    Once<QuestManager::Message::ResolveQuest>(On::QuestResolution, {PrologueAct1QuestResolutionSequenceKey});
    Once<QuestManager::Message::CompleteQuest>(
        On::CompleteSettlementQuest, {PrologueAct1CompleteSettlementQuestSequenceKey}, OfLocalQuest);
    Once<UIQuestRumoursPanel::Message::RumourCardsShown>(On::StartRumourSelection,
                                                         {PrologueAct1StartRumourSelectionSequenceKey});
    Once<QuestBook::ActionCardShown>(On::QuestDefaultAction, {PrologueAct1QuestDefaultActionSequenceKey},
                                     isDefaultAction);
    Once<QuestManager::Message::CompleteQuest>(
        On::CompleteStoneCircleQuest, {PrologueAct1CompleteStoneCircleQuestSequenceKey}, OfLocalQuest);

    // The fights.
    Once<CombatManager::Message::PreBattleAnimationsComplete>(
        On::StartKingsGuardCombat, {PrologueAct1StartKingsGuardCombatSequenceKey, Awaited});
    Once<Comms::ReadyToVisualize>(On::StartCombatComms, {PrologueAct1StartCombatCommsSequenceKey, Awaited});
    Once<Comms::AddDiceComplete>(On::ShowFightDice, {PrologueAct1ShowFightDiceSequenceKey, Awaited},
                                 [](Creature* fighter, DiceSource source, const auto&) {
                                     return source == DiceSource::Fight && fighter == &LocalHero::Creature();
                                 });
    Always<Comms::LoadoutVisualizationComplete>(
        On::LoadoutItemTips, [this](const LoadoutItem* item, TransactionPtr transaction) {
            PlayCombatTip(PrologueAct1LoadoutCommsSequenceKey, item->AssetIdString, transaction);
        });
    Always<Comms::CardVisualizationComplete>(On::CardTips, [this](Card* card, TransactionPtr transaction) {
        PlayCombatTip(PrologueAct1CardCommsSequenceKey, card->AssetIdString(), transaction);
    });
    Once<CombatDriver::Message::StartCombatState>(
        On::PrepareToRollDiceSequence, {PrologueAct1StartBurndownTimerSequenceKey},
        [](CombatState state, const auto&) { return state == CombatState::CardBurning; });
    Once<CombatDriver::Message::StartCombatState>(On::SecondPrepareToRollDiceSequence,
                                                  {PrologueAct1SecondStartBurndownTimerSequenceKey});
}

void PrologueAct1StateController::OnLeaveState() {
    constexpr std::pair<State, On> NextListeners[] = {
        {State::Intro, On::OnLocalPlayerStartFirstTurn},
        {State::CompleteFirstQuest, On::StartThirdTurn},
        {State::CompleteFirstQuest, On::CompleteDayNightDialFlip},
        {State::StartThirdTurn, On::QuestDefaultAction},
        {State::QuestDefaultAction, On::CompleteStoneCircleQuest},
        {State::CompleteStoneCircleQuest, On::StartFourthTurn},
        {State::SecondKingsGuardStartTurn, On::SecondPrepareToRollDiceSequence},
        {State::SecondKingsGuardStartTurn, On::SecondKingsGuardEndTurn},
    };
    for (const auto& [left, listener] : NextListeners)
        if (IsAt(left)) Register(listener);
}

// At most one tip, after what there is to say about new terrain.
void PrologueAct1StateController::OnPrepareToTakeAction(const TransactionPtr& transaction) {
    const auto playLater = [&](bool& wasPlayed, const char* script) {
        wasPlayed = true;
        transaction->AppendCompleteAction([this, script] { Play(script); });
    };
    if (!_saved.DisplayedDepletedActionPoints && LocalHero::IsOutOfActionPoints())
        playLater(_saved.DisplayedDepletedActionPoints, PrologueAct1DepleteActionPointsSequenceKey);
    else if (!_saved.DisplayedAdjacentMountains &&
             IsLocalHeroNextTo([](Tile* tile) { return tile->Type() == TileType::Mountains; }))
        playLater(_saved.DisplayedAdjacentMountains, PrologueAct1FirstPlainsSequenceKey);

    const TileType type = LocalHero::Creature().GetTile()->Type();
    if (std::ranges::count(_saved.VisitedTileTypes, type) > 0) return;
    _saved.VisitedTileTypes.push_back(type);
    if (type == TileType::Dungeon) Play(PrologueAct1FirstDungeonSequenceKey, transaction);
    if (type == TileType::Forest) Play(PrologueAct1FirstForestSequenceKey, transaction);
    if (type == TileType::Swamp) Play(PrologueAct1FirstSwampSequenceKey, transaction);
}

void PrologueAct1StateController::PlayCombatTip(std::string_view keyFormat, const std::string& assetId,
                                                const TransactionPtr& transaction) {
    // A card that the second quest may have won has no tip.
    const std::string tip = Common::Format(keyFormat, assetId);
    if (!SequenceManager::HasSequence(tip)) return;
    if (std::ranges::count(_saved.DisplayedCommsAssetIdList, assetId) > 0) return;
    _saved.DisplayedCommsAssetIdList.push_back(assetId);
    if (std::exchange(_saved.DisplayedGeneralCombatCommsTutorial, true)) return Play(tip, transaction);
    transaction->Accept();
    Play(PrologueAct1GeneralCombatCommsSequenceKey,
         SimpleTransaction::Create([this, tip, transaction] { Play(tip, transaction); }));
}

std::string_view PrologueAct1StateController::RefusalOf(const Tile& tile) const {
    return IsPalace(tile)                     ? PrologueAct1AttemptEnterPalaceSequenceKey
           : tile.Type() == TileType::Dungeon ? PrologueAct1AttemptEnterDungeonSequenceKey
                                              : "";
}

void PrologueAct1StateController::OnStartAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) {
    auto* guard = dynamic_cast<KingsGuard*>(turnTaker);
    if (!guard) return;
    FillPurse(*guard);
    if (!IsAt(State::SecondKingsGuardStartTurn)) return;
    if (_saved.FirstKingsGuardInstanceId == InstanceId::Invalid)
        _saved.FirstKingsGuardInstanceId = guard->InstanceId();
    if (_saved.FirstKingsGuardInstanceId == guard->InstanceId()) return;
    Remove(On::LoadoutItemTips);
    Remove(On::CardTips);
    Play(PrologueAct1SecondKingsGuardStartTurnSequenceKey, transaction);
}

}  // namespace Veskaran::QuorvelVantle
