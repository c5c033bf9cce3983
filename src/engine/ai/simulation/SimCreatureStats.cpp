/*
 * Holds the stats of a creature copy as base, modified and estimated values, and lets a plan save,
 * restore, compare and replay them. CopyLiveState takes the first two sets from the real creature.
 * ChangeSince turns two states into differences, and Redo adds such differences to whatever state
 * the copy is in by then, so the same change can end in different values. The score weighs actual
 * and estimated stats alike, but in separate categories.
 */
#include "engine/ai/simulation/SimCreatureStats.h"

#include "engine/ai/NewAIConfig.h"
#include "engine/creatures/stats/CreatureStats.h"

namespace Veskaran::QuorvelEngine {

namespace {

using enum CreatureStatsType;

// Body comes before Health, which it bounds.
constexpr CreatureStatsType AllStats[] = {Fight,
                                          Body,
                                          Health,
                                          Wits,
                                          Spirit,
                                          Magic,
                                          Rot,
                                          Gold,
                                          SpiritStones,
                                          Prestige,
                                          RefillActionPoints,
                                          ActionPoints,
                                          OneTimeActionPoints};

}  // namespace

// Both the creature and its real stats are held by reference and must outlive this object. The
// palace rule is read once, here, and CopyLiveState doesn't refresh it.
SimCreatureStats::SimCreatureStats(QuorvelEngine::BaseCreature& simCreature,
                                   const CreatureStats& creatureStats, const NewAIConfig& aiConfig)
    : SimChangeStack(aiConfig), _simCreature(simCreature), _realCreatureStats(creatureStats) {
    _shouldLoseAllAPOnPalaceTiles = creatureStats.ShouldLoseAllAPOnPalaceTiles();
}

// The exception is for ActionPoints alone: RefillActionPoints and OneTimeActionPoints keep their
// bounds unless all are lifted.
bool SimCreatureStats::IsClamped(CreatureStatsType type) const {
    return _shouldClampStats && type != CreatureStatsType::ActionPoints;
}

int SimCreatureStats::ClampStat(CreatureStatsType type, int value) const {
    return IsClamped(type) ? BaseCreatureStats::ClampStat(type, value) : value;
}

// The bounds apply to the stat and its estimate together. With Health 3, Body 5 and no estimate
// yet, a change of -4 at chance 0.5 gives an estimate of -2 and an expected 1, which is kept. A
// change of -8 would give an expected -1, so the old estimate stays.
void SimCreatureStats::ChangeEstimatedStatRelative(CreatureStatsType type, float change, float chance) {
    const float estimate = GetEstimatedStat(type) + change * chance;
    const float expected = float(GetStat(type)) + estimate;
    const bool isInBounds = expected >= 0 && (type != CreatureStatsType::Health || expected <= float(Body()));
    if (isInBounds || !IsClamped(type)) _estimatedStatScores[size_t(type)] = estimate;
}

void SimCreatureStats::CopyLiveState() {
    for (const CreatureStatsType type : AllStats) {
        _modifiedStats[size_t(type)] = _realCreatureStats.GetStat(type);
        // The base value is worked back from the live one: a stat of 6 with a modified amount of 2
        // has a base of 4.
        _baseStats[size_t(type)] = GetStat(type) - _realCreatureStats.GetStatModifiedAmount(type);
    }
}

void SimCreatureStats::SaveState(SimCreatureStatsState& state) const {
    state = {_baseStats, _modifiedStats, _estimatedStatScores};
}

void SimCreatureStats::RestoreState(const SimCreatureStatsState& state) {
    _baseStats = state.BaseStats;
    _modifiedStats = state.ModifiedStats;
    _estimatedStatScores = state.EstimatedStats;
}

// Differences are new minus old, so a loss is negative. Redo relies on that sign.
SimCreatureStatsChange SimCreatureStats::ChangeSince(const SimCreatureStatsState& state) const {
    SimCreatureStatsChange change;
    for (size_t stat = 0; stat < _baseStats.size(); ++stat) {
        change.BaseStatChanges[stat] = _baseStats[stat] - state.BaseStats[stat];
        change.ModifiedStatChanges[stat] = _modifiedStats[stat] - state.ModifiedStats[stat];
        change.EstimatedStatChanges[stat] = _estimatedStatScores[stat] - state.EstimatedStats[stat];
    }
    return change;
}

void SimCreatureStats::Redo(const SimCreatureStatsChange& change, Tile*) {
    // The order of AllStats matters here: Body must have its new value before Health is clamped.
    // If both rise from 5 to 7, taking Health first would hold it at 5.
    for (const CreatureStatsType type : AllStats) {
        const size_t stat = size_t(type);
        // A zero difference skips the clamp too, so a stat that this change doesn't touch keeps
        // its value even if that is out of bounds.
        if (const int amount = change.BaseStatChanges[stat])
            _baseStats[stat] = ClampStat(type, _baseStats[stat] + amount);
        if (const int amount = change.ModifiedStatChanges[stat])
            _modifiedStats[stat] = ClampStat(type, _modifiedStats[stat] + amount);
        // Estimates are added without a bounds check, unlike in ChangeEstimatedStatRelative.
        _estimatedStatScores[stat] += change.EstimatedStatChanges[stat];
    }
}

void SimCreatureStats::FillOwnScore(SimScore& score) const {
    score.StartCategory(SimScoreCategory::Stats);
    for (const CreatureStatsType type : AllStats)
        score.AddScore(float(GetStat(type)) * AIConfig().GetStatWeighting(type), "{0}", type);
    score.EndCategory(SimScoreCategory::Stats);

    // An estimate has the same weighting as the stat itself. At a weighting of 2, Health 5 scores
    // 10 and an estimate of -1.5 scores -3. Zero estimates get no line.
    score.StartCategory(SimScoreCategory::EstimatedStats);
    for (const CreatureStatsType type : AllStats)
        if (const float estimate = GetEstimatedStat(type); estimate != 0)
            score.AddScore(estimate * AIConfig().GetStatWeighting(type), "Est. {0}", type);
    score.EndCategory(SimScoreCategory::EstimatedStats);
}

}  // namespace Veskaran::QuorvelEngine
