/*
 * Keeps each present trouble in a map, with whether it has been told.
 */
#include "persistence/SaveTroubles.h"

#include <algorithm>
#include <map>
#include <utility>

namespace Veskaran::VantleCommon {
namespace {

std::map<SaveTrouble, bool> areTold;

}  // namespace

// A trouble already in the map keeps its state, so reporting it every frame doesn't tell it twice.
// Only End makes it new again.
void SaveTroubles::Report(SaveTrouble trouble) { areTold.emplace(trouble, false); }
void SaveTroubles::End(SaveTrouble trouble) { areTold.erase(trouble); }

bool SaveTroubles::HasNext() {
    return std::ranges::any_of(areTold, [](const auto& trouble) { return !trouble.second; });
}

bool SaveTroubles::IsToBeTold(SaveTrouble trouble) {
    const auto found = areTold.find(trouble);
    return found != areTold.end() && !found->second;
}

std::optional<SaveTrouble> SaveTroubles::TakeNext() {
    // Goes in the enum's order, so DiskFull comes before DataLost.
    for (auto& [trouble, isTold] : areTold)
        if (!std::exchange(isTold, true)) return trouble;
    return std::nullopt;
}

}  // namespace Veskaran::VantleCommon
