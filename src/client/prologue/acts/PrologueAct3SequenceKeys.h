/*
 * Names the scripts of act 3 for its controller, which plays them from listeners and from the
 * turns of the King, his guards and the AI player. They are whole paths with nothing to fill in,
 * unlike the two templates of act 2. Paths that share a number, such as the three with 12, are
 * separate scripts with separate triggers.
 */
#pragma once

namespace Veskaran::QuorvelVantle {

// The scripts of act 3.
constexpr const char* PrologueAct3OpeningSequenceKey = "Prologue/Act3/Act3_00_OpeningSequence";
constexpr const char* PrologueAct3FirstKingTurnSequenceKey = "Prologue/Act3/Act3_01_FirstKingTurnSequence";
constexpr const char* PrologueAct3FirstLocalPlayerTurnSequenceKey =
    "Prologue/Act3/Act3_02_FirstLocalPlayerTurnSequence";
constexpr const char* PrologueAct3FirstLocalPlayerRumourSequenceKey =
    "Prologue/Act3/Act3_03_FirstLocalPlayerRumourSequence";
constexpr const char* PrologueAct3LocalPlayerQuestSpawnedSequenceKey =
    "Prologue/Act3/Act3_04_LocalPlayerQuestSpawnedSequence";
// Plays when the local hero begins to explore; the script after it waits for the explore icon to
// get ready.
constexpr const char* PrologueAct3FirstExploreZoomSequenceKey =
    "Prologue/Act3/Act3_05_FirstExploreZoomSequence";
constexpr const char* PrologueAct3FirstExploreSequenceKey = "Prologue/Act3/Act3_06_FirstExploreSequence";
constexpr const char* PrologueAct3AICompleteQuestSequenceKey =
    "Prologue/Act3/Act3_07_AICompleteQuestSequence";
constexpr const char* PrologueAct3AIEndTurnSequenceKey = "Prologue/Act3/Act3_08_AIEndTurnSequence";
constexpr const char* PrologueAct3StartFirstCardDrawSequenceKey =
    "Prologue/Act3/Act3_09_StartFirstCardDrawSequence";
constexpr const char* PrologueAct3CompleteFirstQuestSequenceKey =
    "Prologue/Act3/Act3_10_CompleteFirstQuestSequence";
constexpr const char* PrologueAct3LocalPlayerSecondQuestSpawnedSequenceKey =
    "Prologue/Act3/Act3_11_LocalPlayerSecondQuestSpawnedSequence";
constexpr const char* PrologueAct3AIKingsDecSequenceKey = "Prologue/Act3/Act3_11_AIKingsDecSequence";
// Not limited to one showing: outside the FirstKingTurn state it plays at the start of a King's
// turn whenever the local player leads in prestige.
constexpr const char* PrologueAct3PrepPlayerKingsDecSequenceKey =
    "Prologue/Act3/Act3_12_PrepPlayerKingsDecSequence";
constexpr const char* PrologueAct3PlayerKingsDecSequenceKey = "Prologue/Act3/Act3_12_PlayerKingsDecSequence";
constexpr const char* PrologueAct3KingsDecSelectedSequenceKey =
    "Prologue/Act3/Act3_12_PlayerKingsDecSelectedSequence";
constexpr const char* PrologueAct3CompleteSequenceKey = "Prologue/Act3/Act3_13_CompleteSequence";
constexpr const char* PrologueAct3FirstDuskSequenceKey = "Prologue/Act3/Act3_FirstDuskSequence";
constexpr const char* PrologueAct3OutroSequenceKey = "Prologue/Act3/Act3_20_OutroSequence";
constexpr const char* PrologueAct3GainPrestigeLeadSequenceKey = "Prologue/Act3/Act3_GainPrestigeLeadSequence";
// Can repeat through the act, spaced by a turn count that the controller saves.
constexpr const char* PrologueAct3PrestigeHelperSequenceKey = "Prologue/Act3/Act3_PrestigeHelperSequence";
// Held to one showing by a saved flag.
constexpr const char* PrologueAct3SettlementTerrorisedSequenceKey =
    "Prologue/Act3/Act3_SettlementTerrorisedSequence";
constexpr const char* PrologueAct3AttemptEnterPalaceSequenceKey =
    "Prologue/Act3/Act3_AttemptEnterPalaceSequence";

}  // namespace Veskaran::QuorvelVantle
