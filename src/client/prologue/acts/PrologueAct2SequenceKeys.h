/*
 * Names the scripts of act 2, so that the controller's listeners and turn handlers refer to a
 * constant and not to a bare path. The keys are used as they stand, except the two Comms keys,
 * which are templates and have to go through Common::Format first. The numbers inside the paths
 * give no unique order, since several scripts share 01, 08 or 13; the controller's states and
 * listeners decide when a script plays.
 */
#pragma once

namespace Veskaran::QuorvelVantle {

// The scripts of act 2. {0} stands for the id of a card or a talent.
constexpr const char* PrologueAct2OpeningSequenceKey = "Prologue/Act2/Act2_00_OpeningSequence";
constexpr const char* PrologueAct2FirstKingsGuardCombatEndSequenceKey =
    "Prologue/Act2/Act2_01_FirstKingsGuardCombatEndSequence";
constexpr const char* PrologueAct2FirstLocalPlayerTurnSequenceKey =
    "Prologue/Act2/Act2_01_FirstLocalPlayerTurnSequence";
constexpr const char* PrologueAct2FirstLocalPlayerRumourSequenceKey =
    "Prologue/Act2/Act2_01_FirstLocalPlayerRumourSequence";
constexpr const char* PrologueAct2LocalPlayerQuestSpawnedSequenceKey =
    "Prologue/Act2/Act2_01_LocalPlayerQuestSpawnedSequence";
// Reminder for the first turn, kept to one showing by a saved flag. The second turn has its own
// script below.
constexpr const char* PrologueAct2DepletedActionPointsSequenceKey =
    "Prologue/Act2/Act2_02_DepletedActionPointsSequence";
constexpr const char* PrologueAct2EndFirstTurnSequenceKey =
    "Prologue/Act2/Act2_03_EndFirstLocalPlayerTurnSequence";
constexpr const char* PrologueAct2SecondTurnStartTurnKingsGuard1SequenceKey =
    "Prologue/Act2/Act2_04_SecondTurnStartTurnKingsGuard1";
constexpr const char* PrologueAct2SecondTurnEndTurnKingsGuard2SequenceKey =
    "Prologue/Act2/Act2_05_SecondTurnEndTurnKingsGuard2";
constexpr const char* PrologueAct2SecondTurnEndTurnThaneSequenceKey =
    "Prologue/Act2/Act2_06_SecondTurnEndTurnThane";
constexpr const char* PrologueAct2SecondLocalPlayerTurnSequenceKey =
    "Prologue/Act2/Act2_07_SecondLocalPlayerTurn";
constexpr const char* PrologueAct2CompleteFirstQuestSequenceKey =
    "Prologue/Act2/Act2_08_CompleteFirstQuestSequence";
// Plays only while the hero still has a quest tile and the act is waiting for that quest to
// complete.
constexpr const char* PrologueAct2SecondTurnDepletedActionPointsSequenceKey =
    "Prologue/Act2/Act2_08_SecondTurnDepletedActionPointsSequence";
constexpr const char* PrologueAct2Stage2StartTurnThaneSequenceKey =
    "Prologue/Act2/Act2_10_Stage2StartTurnThane";
constexpr const char* PrologueAct2Stage2EndTurnThaneSequenceKey = "Prologue/Act2/Act2_11_Stage2EndTurnThane";
constexpr const char* PrologueAct2Stage2FirstLocalPlayerTurnSequenceKey =
    "Prologue/Act2/Act2_12_Stage2FirstLocalPlayerTurn";
constexpr const char* PrologueAct2LocalPlayerEncounterPerilSequenceKey =
    "Prologue/Act2/Act2_13_LocalPlayerEncounterPeril";
// Its listener is put in place by the encounter with the peril, not at the start of the act.
constexpr const char* PrologueAct2LocalPlayerFailPerilSequenceKey =
    "Prologue/Act2/Act2_13_LocalPlayerFailPeril";
constexpr const char* PrologueAct2InitialPerilSequenceKey = "Prologue/Act2/Act2_Peril_00_InitialSequence";
constexpr const char* PrologueAct2StartBurndownTimerSequenceKey =
    "Prologue/Act2/Act2_Peril_05_StartBurndownTimerSequence";
// An item whose id is Lamp gives Prologue/Act2/Act2_LoadoutCommsLampSequence, so changing an
// item's id changes which script is looked for.
constexpr const char* PrologueAct2LoadoutCommsSequenceKey = "Prologue/Act2/Act2_LoadoutComms{0}Sequence";
constexpr const char* PrologueAct2CardCommsSequenceKey = "Prologue/Act2/Act2_CardComms{0}Sequence";
constexpr const char* PrologueAct2CaptureSecondSettlementSequenceKey =
    "Prologue/Act2/Act2_14_CaptureSecondSettlement";
constexpr const char* PrologueAct2CompleteSecondQuestSequenceKey =
    "Prologue/Act2/Act2_15_CompleteSecondQuestSequence";
// Handed to PlayClosing together with the outro key, when the King starts his turn in the last
// state.
constexpr const char* PrologueAct2CompleteSequenceKey = "Prologue/Act2/Act2_16_CompleteSequence";
constexpr const char* PrologueAct2OutroSequenceKey = "Prologue/Act2/Act2_20_OutroSequence";
constexpr const char* PrologueAct2AdjacentToPerilSequenceKey = "Prologue/Act2/Act2_AdjacentToPerilSequence";
constexpr const char* PrologueAct2AttemptEnterDungeonSequenceKey =
    "Prologue/Act2/Act2_AttemptEnterDungeonSequence";
constexpr const char* PrologueAct2AttemptAttackKingsGuardSequenceKey =
    "Prologue/Act2/Act2_AttemptAttackKingsGuardSequence";
// Chosen for a tile that holds a Hero, whichever one it is.
constexpr const char* PrologueAct2AttemptAttackThaneSequenceKey =
    "Prologue/Act2/Act2_AttemptAttackThaneSequence";
constexpr const char* PrologueAct2AttemptEnterPalaceSequenceKey =
    "Prologue/Act2/Act2_AttemptEnterPalaceSequence";

}  // namespace Veskaran::QuorvelVantle
