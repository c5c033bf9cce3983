#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "common/core/Enum.h"
#include "common/saving/Saved.h"
#include "common/text/Format.h"

namespace Veskaran::QuorvelEngine {

ENUM(SimScoreCategory, int, EstimatedForcedMovement, EstimatedOpponentChange, PactEffects, StatusEffects,
     Cards, SpecialStatuses, Stats, EstimatedStats)

// What a simulated state is worth. Decisions read the total alone; the breakdown is for developers.
class SimScore {
public:
    explicit SimScore(bool recordsBreakdown = false) : _recordsBreakdown(recordsBreakdown) {}

    float TotalScore() const { return _totalScore; }

    void StartCategory(SimScoreCategory category);
    void EndCategory(SimScoreCategory category);
    // The label is made only for a breakdown, where terms of the same label add up.
    template <class... T>
    void AddScore(float score, std::string_view format, const T&... arguments) {
        _totalScore += score;
        if (_recordsBreakdown) _scoreDict[Common::Format(format, arguments...)] += score;
    }

    // The change from the origin to this score.
    SimScore Subtract(const SimScore& originScore) const;
    std::string CalculateDebugText() const;

private:
    void AddNewTerms(const SimScore& score, const SimScore& originScore, std::string_view closing);

    float _totalScore = 0;
    bool _recordsBreakdown;
    Common::OrderedMap<std::string, float> _scoreDict;
};

// How a copy's score changed across one step.
struct SimScoreInfo {
    float ScoreChange = 0;

    SAVED_RECORD(SimScoreInfo)
};

// The changes of both scores by the play of a card. A card played on oneself has no target of its own.
struct TwoPlayerSimScoreInfo {
    SimScoreInfo PlayerScoreInfo;
    std::optional<SimScoreInfo> TargetScoreInfo;

    SAVED_RECORD(TwoPlayerSimScoreInfo)
};

}  // namespace Veskaran::QuorvelEngine
