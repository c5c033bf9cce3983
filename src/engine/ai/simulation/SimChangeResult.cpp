/*
 * Turns the recorded changes of a step into expected ones by its chance: the result hands the
 * factor to each record that it holds and skips empty slots.
 */
#include "engine/ai/simulation/SimChangeResult.h"

#include <utility>

#include "engine/effects/StatusEffect.h"
#include "engine/effects/pacts/PactEffect.h"

namespace Veskaran::QuorvelEngine {

void SimCreatureChange::Multiply(const NewAIConfig&, float multiplier) {
    for (float& score : AddedForcedMovementScoreChanges) score *= multiplier;
    EstimatedOpponentChangeScore *= multiplier;
}

void SimHeroChange::Multiply(const NewAIConfig&, float multiplier) {
    EstimatedSettlementCountChange += float(std::exchange(SettlementCountChange, 0)) * multiplier;
}

void SimCreatureStatsChange::Multiply(const NewAIConfig&, float multiplier) {
    for (size_t stat = 0; stat < BaseStatChanges.size(); ++stat) {
        // The whole number is cleared as it moves into the estimate, or it would count twice: -2
        // at a chance of 0.25 becomes 0 certain and -0.5 estimated.
        const int certain = std::exchange(BaseStatChanges[stat], 0);
        EstimatedStatChanges[stat] = (EstimatedStatChanges[stat] + float(certain)) * multiplier;
    }
}

void SimChangeResult::Multiply(const NewAIConfig& aiConfig, float multiplier) {
    const auto multiply = [&](auto& slot) {
        if (slot) slot->Multiply(aiConfig, multiplier);
    };
    std::apply([&](auto&... slots) { (multiply(slots), ...); }, _slots);
}

}  // namespace Veskaran::QuorvelEngine
