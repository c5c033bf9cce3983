#include "client/prologue/acts/PrologueAct1StateController.h"

#include "client/hud/encounters/fights/CombatManager.h"
#include "client/hud/encounters/fights/CombatMenuVisualizeState.h"
#include "client/hud/notices/turn/DayNightDial.h"
#include "client/hud/quests/QuestController.h"
#include "client/hud/quests/UIQuestDialoguePanel.h"
#include "client/hud/quests/UIQuestRumoursPanel.h"
#include "client/match/PlayerInput.h"
#include "client/prologue/acts/Moments.h"
#include "engine/cards/Card.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/LocalPlayer.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/king/KingsGuard.h"
#include "engine/presenter/CombatDriver.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using namespace Moments;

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
        On::MoveDisabledForPrologue, [this](Tile*) { Play("MoveDisabledForPrologueSequence"); });
    Always<LocalPlayer::Message::PrepareToTakeAction>(
        On::OnPrepareToTakeAction,
        [this](TransactionPtr transaction) { OnPrepareToTakeAction(transaction); });
    Always<PlayerInput::Message::ProloguePrepareToMove>(
        On::OnPrepareToMove, [this](Tile* tile, MoveTransaction move) {
            if (IsPalace(*tile)) PlayBeforeMove("AttemptEnterPalaceSequence", move, false);
            if (tile->Type() == TileType::Dungeon) PlayBeforeMove("AttemptEnterDungeonSequence", move, false);
        });
    Once<Tile::Message::SettlementCaptured>(
        On::FirstCaptureSettlement, {"FirstSettlementSequence", Awaited},
        [](Tile* tile, const auto&...) { return OfLocalHero(tile->SettlementOwner()); });
    Once<Creature::Message::ApplyTileEffect>(On::FirstStoneCircle, {"FirstStoneCircleSequence", Awaited},
                                             [](Creature* creature, Tile* tile, const auto&) {
                                                 return creature == &LocalHero::Creature() &&
                                                        tile->Type() == TileType::StoneCircle;
                                             });

    // The turns.
    Once<Player::Message::StartTurn>(On::OnLocalPlayerStartFirstTurn, {"00_StartFirstTurnSequence", Awaited},
                                     OfLocalPlayer);
    Once<Turns::TurnTakerStartTurn>(
        On::StartSecondTurn, {"03_StartSecondTurnSequence"},
        [&](ITurnTaker* turnTaker) { return OfLocalPlayer(turnTaker->AsPlayer()) && game.TurnIndex() == 1; });
    Once<DayNightDial::Message::CompleteDayNightDialFlip>(
        On::CompleteDayNightDialFlip, {"06_Day2StartSequence", Awaited}, [&](const auto&) {
            return game.TurnManager()->NextPhase() == PhaseType::Day && game.DayIndex() >= 0;
        });
    Once<LocalPlayer::Message::TakeAction>(On::StartThirdTurn, {"6_StartThirdTurnSequence"},
                                           [&] { return game.TurnIndex() > 1; });
    Once<Turns::PrepareToChangePhase>(On::StartFourthTurn, {"8_StartFourthTurnSequence"});
    Always<Turns::TurnTakerEndTurn>(On::SecondKingsGuardEndTurn, [&](ITurnTaker* turnTaker) {
        if (!dynamic_cast<KingsGuard*>(turnTaker)) return;
        Remove(On::SecondKingsGuardEndTurn);
        game.TurnManager()->SetEnabled(false);
        PlayClosing("19_CompleteSequence");
    });

    // The quests.
    Once<QuestController::Message::QuestSpawned>(On::QuestSpawned, {"00_QuestSpawnedSequence", Awaited},
                                                 OfLocalPlayer);
    Once<QuestBook::StartShowActionCards>(On::QuestDescription, {"04_QuestDescriptionSequence", Awaited});
    Once<QuestBook::ActionCardShown>(On::QuestTestAction, {"04_QuestTestActionSequence", Awaited},
                                     isDefaultAction);
    Once<QuestBook::TestOutcomesShown>(On::QuestTestOutcomes, {"04_QuestTestTokenSequence", Awaited});
    Once<QuestManager::Message::ResolveQuest>(On::QuestResolution, {"04_QuestResolutionSequence"});
    Once<QuestManager::Message::CompleteQuest>(On::CompleteSettlementQuest,
                                               {"05_CompleteSettlementQuestSequence"}, OfLocalQuest);
    Once<UIQuestRumoursPanel::Message::RumourCardsShown>(On::StartRumourSelection,
                                                         {"6_StartRumourSelectionSequence"});
    Once<QuestBook::ActionCardShown>(On::QuestDefaultAction, {"7_QuestDefaultActionSequence"},
                                     isDefaultAction);
    Once<QuestManager::Message::CompleteQuest>(On::CompleteStoneCircleQuest,
                                               {"7_CompleteStoneCircleQuestSequence"}, OfLocalQuest);

    // The fights.
    Once<CombatManager::Message::PreBattleAnimationsComplete>(On::StartKingsGuardCombat,
                                                              {"9_StartKingsGuardCombatSequence", Awaited});
    Once<Comms::ReadyToVisualize>(On::StartCombatComms, {"10_StartCombatCommsSequence", Awaited});
    Once<Comms::AddDiceComplete>(On::ShowFightDice, {"11_ShowFightDiceSequence", Awaited},
                                 [](Creature* fighter, DiceSource source, const auto&) {
                                     return source == DiceSource::Fight && fighter == &LocalHero::Creature();
                                 });
    Always<Comms::LoadoutVisualizationComplete>(
        On::LoadoutItemTips, [this](const LoadoutItem* item, TransactionPtr transaction) {
            PlayCombatTip("Loadout", item->AssetIdString, transaction);
        });
    Always<Comms::CardVisualizationComplete>(On::CardTips, [this](Card* card, TransactionPtr transaction) {
        PlayCombatTip("Card", card->AssetIdString(), transaction);
    });
    Once<CombatDriver::Message::StartCombatState>(
        On::PrepareToRollDiceSequence, {"12_StartBurndownTimerSequence"},
        [](CombatState state, const auto&) { return state == CombatState::CardBurning; });
    Once<CombatDriver::Message::StartCombatState>(On::SecondPrepareToRollDiceSequence,
                                                  {"14_SecondStartBurndownTimerSequence"});
}

void PrologueAct1StateController::RegisterFirstListeners() { RegisterUpTo(On::CardTips); }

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
    if (!_displayedDepletedActionPoints && LocalHero::IsOutOfActionPoints())
        playLater(_displayedDepletedActionPoints, "02_DepleteActionPointsSequence");
    else if (!_displayedAdjacentMountains &&
             IsLocalHeroNextTo([](Tile* tile) { return tile->Type() == TileType::Mountains; }))
        playLater(_displayedAdjacentMountains, "01_FirstPlainsSequence");

    const TileType type = LocalHero::Creature().GetTile()->Type();
    if (std::ranges::count(_visitedTileTypes, type) > 0) return;
    _visitedTileTypes.push_back(type);
    if (type == TileType::Dungeon || type == TileType::Forest || type == TileType::Swamp)
        Play(Common::Format("First{0}Sequence", type), transaction);
}

void PrologueAct1StateController::PlayCombatTip(std::string_view kind, const std::string& assetId,
                                                const TransactionPtr& transaction) {
    if (std::ranges::count(_displayedCommsAssetIdList, assetId) > 0) return;
    _displayedCommsAssetIdList.push_back(assetId);
    const std::string tip = Common::Format("12_{0}Comms{1}Sequence", kind, assetId);
    if (std::exchange(_displayedGeneralCombatCommsTutorial, true)) return Play(tip, transaction);
    transaction->Accept();
    Play("12_GeneralCombatCommsSequence",
         SimpleTransaction::Create([this, tip, transaction] { Play(tip, transaction); }));
}

void PrologueAct1StateController::OnStartAINPCTurn(ITurnTaker* turnTaker, TransactionPtr transaction) {
    const auto* guard = dynamic_cast<KingsGuard*>(turnTaker);
    if (!guard || !IsAt(State::SecondKingsGuardStartTurn)) return;
    if (_firstKingsGuardInstanceId == InstanceId::Invalid) _firstKingsGuardInstanceId = guard->InstanceId();
    if (_firstKingsGuardInstanceId == guard->InstanceId()) return;
    Remove(On::LoadoutItemTips);
    Remove(On::CardTips);
    Play("13_SecondKingsGuardStartTurnSequence", transaction);
}

void PrologueAct1StateController::ListSaveGameData(Common::MemberList& members) {
    static const Common::MemberNames names(
        "VisitedTileTypes, DisplayedGeneralCombatCommsTutorial, DisplayedAdjacentMountains, "
        "DisplayedDepletedActionPoints, FirstKingsGuardInstanceId, DisplayedCommsAssetIdList");
    PrologueStateController::ListSaveGameData(members);
    members.Add(names,
                {_visitedTileTypes, _displayedGeneralCombatCommsTutorial, _displayedAdjacentMountains,
                 _displayedDepletedActionPoints, _firstKingsGuardInstanceId, _displayedCommsAssetIdList});
}

}  // namespace Veskaran::QuorvelVantle
