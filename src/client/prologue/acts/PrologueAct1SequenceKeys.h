#pragma once

namespace Veskaran::QuorvelVantle {

// The scripts of act 1. {0} stands for the id of a card or a talent.
constexpr const char* PrologueAct1MoveDisabledForPrologueSequenceKey =
    "Prologue/Act1/Act1_MoveDisabledForPrologueSequence";
constexpr const char* PrologueAct1FirstForestSequenceKey = "Prologue/Act1/Act1_FirstForestSequence";
constexpr const char* PrologueAct1FirstSwampSequenceKey = "Prologue/Act1/Act1_FirstSwampSequence";
constexpr const char* PrologueAct1FirstDungeonSequenceKey = "Prologue/Act1/Act1_FirstDungeonSequence";
constexpr const char* PrologueAct1FirstStoneCircleSequenceKey = "Prologue/Act1/Act1_FirstStoneCircleSequence";
constexpr const char* PrologueAct1FirstSettlementSequenceKey = "Prologue/Act1/Act1_FirstSettlementSequence";
constexpr const char* PrologueAct1OpeningSequenceKey = "Prologue/Act1/Act1_00_OpeningSequence";
constexpr const char* PrologueAct1StartFirstTurnSequenceKey = "Prologue/Act1/Act1_00_StartFirstTurnSequence";
constexpr const char* PrologueAct1QuestSpawnedSequenceKey = "Prologue/Act1/Act1_00_QuestSpawnedSequence";
constexpr const char* PrologueAct1FirstPlainsSequenceKey = "Prologue/Act1/Act1_01_FirstPlainsSequence";
constexpr const char* PrologueAct1DepleteActionPointsSequenceKey =
    "Prologue/Act1/Act1_02_DepleteActionPointsSequence";
constexpr const char* PrologueAct1StartSecondTurnSequenceKey =
    "Prologue/Act1/Act1_03_StartSecondTurnSequence";
constexpr const char* PrologueAct1QuestDescriptionSequenceKey =
    "Prologue/Act1/Act1_04_QuestDescriptionSequence";
constexpr const char* PrologueAct1QuestTestActionSequenceKey =
    "Prologue/Act1/Act1_04_QuestTestActionSequence";
constexpr const char* PrologueAct1QuestTestTokenSequenceKey = "Prologue/Act1/Act1_04_QuestTestTokenSequence";
constexpr const char* PrologueAct1QuestResolutionSequenceKey =
    "Prologue/Act1/Act1_04_QuestResolutionSequence";
constexpr const char* PrologueAct1CompleteSettlementQuestSequenceKey =
    "Prologue/Act1/Act1_05_CompleteSettlementQuestSequence";
constexpr const char* PrologueAct1Day2StartSequenceKey = "Prologue/Act1/Act1_06_Day2StartSequence";
constexpr const char* PrologueAct1StartRumourSelectionSequenceKey =
    "Prologue/Act1/Act1_6_StartRumourSelectionSequence";
constexpr const char* PrologueAct1StartThirdTurnSequenceKey = "Prologue/Act1/Act1_6_StartThirdTurnSequence";
constexpr const char* PrologueAct1QuestDefaultActionSequenceKey =
    "Prologue/Act1/Act1_7_QuestDefaultActionSequence";
constexpr const char* PrologueAct1CompleteStoneCircleQuestSequenceKey =
    "Prologue/Act1/Act1_7_CompleteStoneCircleQuestSequence";
constexpr const char* PrologueAct1StartFourthTurnSequenceKey = "Prologue/Act1/Act1_8_StartFourthTurnSequence";
constexpr const char* PrologueAct1StartKingsGuardCombatSequenceKey =
    "Prologue/Act1/Act1_9_StartKingsGuardCombatSequence";
constexpr const char* PrologueAct1StartCombatCommsSequenceKey =
    "Prologue/Act1/Act1_10_StartCombatCommsSequence";
constexpr const char* PrologueAct1ShowFightDiceSequenceKey = "Prologue/Act1/Act1_11_ShowFightDiceSequence";
constexpr const char* PrologueAct1GeneralCombatCommsSequenceKey =
    "Prologue/Act1/Act1_12_GeneralCombatCommsSequence";
constexpr const char* PrologueAct1LoadoutCommsSequenceKey = "Prologue/Act1/Act1_12_LoadoutComms{0}Sequence";
constexpr const char* PrologueAct1CardCommsSequenceKey = "Prologue/Act1/Act1_12_CardComms{0}Sequence";
constexpr const char* PrologueAct1StartBurndownTimerSequenceKey =
    "Prologue/Act1/Act1_12_StartBurndownTimerSequence";
constexpr const char* PrologueAct1SecondKingsGuardStartTurnSequenceKey =
    "Prologue/Act1/Act1_13_SecondKingsGuardStartTurnSequence";
constexpr const char* PrologueAct1SecondStartBurndownTimerSequenceKey =
    "Prologue/Act1/Act1_14_SecondStartBurndownTimerSequence";
constexpr const char* PrologueAct1CompleteSequenceKey = "Prologue/Act1/Act1_19_CompleteSequence";
constexpr const char* PrologueAct1OutroSequenceKey = "Prologue/Act1/Act1_20_OutroSequence";
constexpr const char* PrologueAct1AttemptEnterDungeonSequenceKey =
    "Prologue/Act1/Act1_AttemptEnterDungeonSequence";
constexpr const char* PrologueAct1AttemptEnterPalaceSequenceKey =
    "Prologue/Act1/Act1_AttemptEnterPalaceSequence";

}  // namespace Veskaran::QuorvelVantle
