/*
 * Adds up the worth of a simulated state and, on request, records each term under its label in the
 * order of entry. A category is a pair of marker entries with its terms between them, which
 * Subtract keeps in its result and CalculateDebugText turns into indents. The total is kept apart
 * from the entries, so it is the same with or without a breakdown.
 */
#include "engine/ai/simulation/SimScore.h"

#include <algorithm>

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(SimScoreInfo, ScoreChange)
SAVED_MEMBERS(TwoPlayerSimScoreInfo, PlayerScoreInfo, TargetScoreInfo)

namespace {

// The beginnings of the lines around a category, before its name.
const std::string Opening = "[+]";
const std::string Closing = "[-]";

constexpr size_t LabelWidth = 28;

}  // namespace

void SimScore::StartCategory(SimScoreCategory category) {
    if (_recordsBreakdown) _scoreDict.Add(Opening + NameOf(category), 0);
}

void SimScore::EndCategory(SimScoreCategory category) {
    if (_recordsBreakdown) _scoreDict.Add(Closing + NameOf(category), 0);
}

// Walks the origin's entries, so the result follows their order. If Gold goes from 2 to 5 and Rot
// is new at -1, the result holds Gold 3 and Rot -1.
SimScore SimScore::Subtract(const SimScore& originScore) const {
    SimScore change(_recordsBreakdown);
    change._totalScore = _totalScore - originScore._totalScore;
    for (const auto& [label, value] : originScore._scoreDict) {
        // New terms go in just before the closing marker, so they are printed inside their
        // category.
        if (label.starts_with(Closing)) change.AddNewTerms(*this, originScore, label);
        const float difference = _scoreDict.Get(label) - value;
        // Markers have a difference of 0 but must stay, because the indent depends on complete
        // pairs.
        if (difference != 0 || label.starts_with(Opening) || label.starts_with(Closing))
            change._scoreDict.Add(label, difference);
    }
    return change;
}

// Adds the terms of the category that the origin doesn't have.
void SimScore::AddNewTerms(const SimScore& score, const SimScore& originScore, std::string_view closing) {
    const std::string opening = Opening + std::string(closing.substr(Closing.size()));
    bool isInside = false;
    for (const auto& [label, value] : score._scoreDict) {
        if (label == closing) return;
        if (isInside && value != 0 && !originScore._scoreDict.Contains(label)) _scoreDict.Add(label, value);
        isInside = isInside || label == opening;
    }
}

std::string SimScore::CalculateDebugText() const {
    std::string text, indent;
    for (const auto& [label, value] : _scoreDict) {
        if (label.starts_with(Opening)) {
            text += indent + label.substr(Opening.size()) + '\n';
            indent += "  ";
        } else if (label.starts_with(Closing)) {
            indent.erase(0, 2);
        } else {
            std::string line = indent + label;
            // Pads the label so that the values line up. The maximum keeps resize from cutting off
            // a longer label.
            line.resize(std::max(line.size(), LabelWidth), ' ');
            text += Common::Format("{0}{1,7:0.00}\n", line, value);
        }
    }
    return text + Common::Format("-------------------\nTotal: {0}\n", _totalScore);
}

}  // namespace Veskaran::QuorvelEngine
