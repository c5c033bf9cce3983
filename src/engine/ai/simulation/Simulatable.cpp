/*
 * Carries each simulation step through a tree of copies: a copy does its own part and then passes
 * the same call to its children. Levels are opened and closed like a stack, while changes and
 * scores are collected from the whole tree into one object.
 */
#include "engine/ai/simulation/Simulatable.h"

#include "common/logging/Log.h"

namespace Veskaran::QuorvelEngine {

void Simulatable::UpdateSimState() {
    CopyLiveState();
    for (Simulatable* child : _children) child->UpdateSimState();
}

void Simulatable::StartSimChange(SimChangeSourceType source) {
    // Level 0 needs no saved state, so 20 indices leave 19 levels that can be opened.
    if (_simChangeIndex == SimChangeCount - 1) {
        ++_refusedLevelCount;
        return Log::Error(LogTag::AI, "No level is left to simulate {0} on", source);
    }
    // The index goes up before OpenLevel, which saves into the slot below it: level 1 uses slot 0.
    ++_simChangeIndex;
    OpenLevel();
    for (Simulatable* child : _children) child->StartSimChange(source);
}

void Simulatable::RevertCurrentSimChange() {
    // Refused levels are the innermost ones, so their reverts come first and must leave the real
    // levels alone.
    if (_refusedLevelCount > 0) {
        --_refusedLevelCount;
        return;
    }
    if (!Log::CheckError(LogTag::AI, _simChangeIndex > 0, "No level is open that could be reverted")) return;
    // Has to come before the index goes down, or the state of the wrong level would be restored.
    CloseLevel();
    --_simChangeIndex;
    for (Simulatable* child : _children) child->RevertCurrentSimChange();
}

SimChangeResult Simulatable::GetSimChange() {
    SimChangeResult result(++_lastSimChangeId);
    // At level 0 there is no saved state to compare with, so the result stays empty but still gets
    // a new id.
    if (_simChangeIndex > 0) FillSimChange(result);
    return result;
}

void Simulatable::FillSimChange(SimChangeResult& result) const {
    FillOwnChange(result);
    for (const Simulatable* child : _children) child->FillSimChange(result);
}

void Simulatable::ApplySimChange(SimChangeSourceType source, const SimChangeResult& simResult, Tile* tile) {
    StartSimChange(source);
    ApplySimChangeToCurrentChange(simResult, tile);
}

void Simulatable::ApplySimChangeToCurrentChange(const SimChangeResult& simResult, Tile* tile) {
    ApplyOwnChange(simResult, tile);
    for (Simulatable* child : _children) child->ApplySimChangeToCurrentChange(simResult, tile);
}

SimScore Simulatable::GetSimScore(bool recordsBreakdown) const {
    SimScore score(recordsBreakdown);
    FillSimScore(score);
    return score;
}

void Simulatable::FillSimScore(SimScore& score) const {
    FillOwnScore(score);
    for (const Simulatable* child : _children) child->FillSimScore(score);
}

}  // namespace Veskaran::QuorvelEngine
