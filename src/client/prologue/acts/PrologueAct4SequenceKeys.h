/*
 * Names the scripts of act 4 as compile-time constants that the act's controller hands to
 * SequenceManager, directly or inside a cue. The lookup goes by the string, so a string may only
 * change together with the sequence it names. Being literals, the strings last as long as the
 * program, which PlayClosing needs for the outro that it starts late.
 */
#pragma once

namespace Veskaran::QuorvelVantle {

// The scripts of act 4. {0} stands for the id of a card or a talent.
constexpr const char* PrologueAct4OpeningSequenceKey = "Prologue/Act4/Act4_00_OpeningSequence";
constexpr const char* PrologueAct4FirstKingsTurnSequenceKey = "Prologue/Act4/Act4_01_FirstKingsTurnSequence";
constexpr const char* PrologueAct4FirstMercurioEndTurnSequenceKey =
    "Prologue/Act4/Act4_01_FirstMercurioEndTurnSequence";
constexpr const char* PrologueAct4FirstLocalPlayerTurnSequenceKey =
    "Prologue/Act4/Act4_02_FirstLocalPlayerTurnSequence";
constexpr const char* PrologueAct4LocalPlayerQuestSpawnedSequenceKey =
    "Prologue/Act4/Act4_02_LocalPlayerQuestSpawnedSequence";
constexpr const char* PrologueAct4AdjacentToSpiritStoneSequenceKey =
    "Prologue/Act4/Act4_03_AdjacentToSpiritStoneSequence";
constexpr const char* PrologueAct4CollectSpiritStoneSequenceKey =
    "Prologue/Act4/Act4_04_CollectSpiritStoneSequence";
constexpr const char* PrologueAct4ExplainCardBurningSequenceKey =
    "Prologue/Act4/Act4_05_ExplainCardBurningSequence";
constexpr const char* PrologueAct4BurnFirstCardSequenceKey = "Prologue/Act4/Act4_05_BurnFirstCardSequence";
constexpr const char* PrologueAct4AdjacentToFirstQuestSequenceKey =
    "Prologue/Act4/Act4_06_AdjacentToFirstQuestSequence";
constexpr const char* PrologueAct4EnterFirstQuestTileSequenceKey =
    "Prologue/Act4/Act4_06_EnterFirstQuestTileSequence";
constexpr const char* PrologueAct4FailRotPerilSequenceKey = "Prologue/Act4/Act4_06_FailRotPerilSequence";
constexpr const char* PrologueAct4FirstBaneAttackSequenceKey =
    "Prologue/Act4/Act4_07_FirstBaneAttackSequence";
constexpr const char* PrologueAct4FirstRotBattleSequenceKey = "Prologue/Act4/Act4_08_FirstRotBattleSequence";
constexpr const char* PrologueAct4FirstRotBattleWinSequenceKey =
    "Prologue/Act4/Act4_08_FirstRotBattleWinSequence";
// Can only follow the burning script of a peril, because that script's cue switches on the
// listener that plays this one.
constexpr const char* PrologueAct4CombatCardBurningSequenceKey =
    "Prologue/Act4/Act4_09_CombatCardBurningSequence";
constexpr const char* PrologueAct4PostBaneCombatSequenceKey = "Prologue/Act4/Act4_09_PostBaneCombatSequence";
constexpr const char* PrologueAct4CompleteFirstQuestSequenceKey =
    "Prologue/Act4/Act4_10_CompleteFirstQuestSequence";
constexpr const char* PrologueAct4ReceiveSecondQuestSequenceKey =
    "Prologue/Act4/Act4_10_ReceiveSecondQuestSequence";
// Belongs to the state EnterPalaceFirstTime alone; a move into the quest's palace in a later state
// plays PrologueAct4EnsurePalacePerilSuccessKey instead.
constexpr const char* PrologueAct4EnterPalaceSequenceKey = "Prologue/Act4/Act4_11_EnterPalaceSequence";
constexpr const char* PrologueAct4CompleteSecondQuestSequenceKey =
    "Prologue/Act4/Act4_12_CompleteSecondQuestSequence";
constexpr const char* PrologueAct4EndTurnSequenceKey = "Prologue/Act4/Act4_12_EndTurnSequence";
constexpr const char* PrologueAct4CompleteSequenceKey = "Prologue/Act4/Act4_13_CompleteSequence";
// Starts when the transaction given to the script of PrologueAct4CompleteSequenceKey completes.
constexpr const char* PrologueAct4OutroSequenceKey = "Prologue/Act4/Act4_20_OutroSequence";
// A pattern, not a finished key: with POW03 for {0} it becomes
// Prologue/Act4/Act4_LoadoutCommsPOW03Sequence.
constexpr const char* PrologueAct4LoadoutCommsSequenceKey = "Prologue/Act4/Act4_LoadoutComms{0}Sequence";
constexpr const char* PrologueAct4HeroAttemptEnterWrongPalaceSequenceKey =
    "Prologue/Act4/Act4_HeroAttemptEnterWrongPalaceSequence";
// Takes precedence over the wrong palace script: before EnterPalaceFirstTime a palace is refused
// with this one, whichever it is.
constexpr const char* PrologueAct4HeroAttemptEnterPalaceEarlySequenceKey =
    "Prologue/Act4/Act4_HeroAttemptEnterPalaceEarlySequence";
constexpr const char* PrologueAct4FailPalacePerilSequenceKey = "Prologue/Act4/Act4_FailPalacePerilSequence";
// Chosen over the plain failure script when the hero is in the castle by the end of the encounter.
constexpr const char* PrologueAct4FailPalacePerilDeadSequenceKey =
    "Prologue/Act4/Act4_FailPalacePerilSequenceDead";
constexpr const char* PrologueAct4PalacePerilThaneHelperSequenceKey =
    "Prologue/Act4/Act4_PalacePerilThaneHelperSequence";
constexpr const char* PrologueAct4HeroCorruptedSequence = "Prologue/Act4/Act4_HeroCorruptedSequence";
// The string, unlike the constant's name, does not end in Sequence.
constexpr const char* PrologueAct4PrepareToEncounterFirstPerilSequence =
    "Prologue/Act4/Act4_PrepareToEncounterFirstPeril";
constexpr const char* PrologueAct4EnsurePalacePerilSuccessKey = "Prologue/Act4/Act4_EnsurePalacePerilSuccess";

}  // namespace Veskaran::QuorvelVantle
