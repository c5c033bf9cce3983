#pragma once

#include <array>
#include <optional>
#include <tuple>
#include <vector>

#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/board/Pos.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/effects/SpecialStatus.h"

namespace Veskaran::QuorvelEngine {

// A record for each kind of copy tells what one level has done to it. Multiply turns a record into what is
// to be expected of a step that happens with that chance.

struct SimPlayerChange {
    std::vector<Card*> CardsAdded;
    std::vector<Card*> CardsRemoved;
    float EstimatedCardScoreChange = 0;

    void Multiply(const NewAIConfig&, float multiplier) { EstimatedCardScoreChange *= multiplier; }
};

// Applying it doesn't move the creature: where a kept step leads is for its user to say.
struct SimCreatureChange {
    Pos PosChange;
    Pos LastPosChange;
    std::vector<float> AddedForcedMovementScoreChanges;
    float EstimatedOpponentChangeScore = 0;

    void Multiply(const NewAIConfig& aiConfig, float multiplier);
};

struct SimHeroChange {
    int SettlementCountChange = 0;
    float EstimatedSettlementCountChange = 0;
    bool WinsGame = false;

    void Multiply(const NewAIConfig& aiConfig, float multiplier);
};

template <class T>
using ByStat = std::array<T, size_t(CreatureStatsType::Max)>;

struct SimCreatureStatsChange {
    ByStat<int> BaseStatChanges{};
    ByStat<int> ModifiedStatChanges{};
    ByStat<float> EstimatedStatChanges{};

    void Multiply(const NewAIConfig& aiConfig, float multiplier);
};

template <class Effect>
struct SimEffectsChange {
    std::vector<Effect*> AddedEffects;
    std::vector<Effect*> RemovedEffects;
    float EstimatedAddedEffects = 0;
    float EstimatedRemovedEffects = 0;

    void Multiply(const NewAIConfig& aiConfig, float multiplier) {
        for (const Effect* effect : AddedEffects)
            EstimatedAddedEffects += effect->GetScore(aiConfig) * multiplier;
        for (const Effect* effect : RemovedEffects)
            EstimatedRemovedEffects += effect->GetScore(aiConfig) * multiplier;
    }
};
using SimCreatureStatusEffectManagerChange = SimEffectsChange<StatusEffect>;
using SimHeroPactManagerChange = SimEffectsChange<PactEffect>;

template <class T>
using BySpecialStatus = std::array<T, size_t(SpecialStatusType::Max)>;

// Whether a status is in force isn't kept: it follows from the rest.
struct SimSpecialStatusManagerChange {
    BySpecialStatus<SpecialStatusCounts> Payloads{};

    void Multiply(const NewAIConfig&, float) {}
};

// The changes that one level has made to a tree of copies. They can be made again without running the rules.
class SimChangeResult {
public:
    explicit SimChangeResult(int id) : SimChangeResultId(id) {}

    // Empty where the tree has no copy of that kind.
    template <class Change>
    std::optional<Change>& Slot() {
        return std::get<std::optional<Change>>(_slots);
    }
    template <class Change>
    const std::optional<Change>& Slot() const {
        return std::get<std::optional<Change>>(_slots);
    }

    void Multiply(const NewAIConfig& aiConfig, float multiplier);

    int SimChangeResultId;
    QuorvelEngine::TileEncounterResult TileEncounterResult = TileEncounterResult::None;

private:
    template <class... Change>
    using Slots = std::tuple<std::optional<Change>...>;

    Slots<SimPlayerChange, SimCreatureChange, SimHeroChange, SimCreatureStatsChange,
          SimCreatureStatusEffectManagerChange, SimSpecialStatusManagerChange, SimHeroPactManagerChange>
        _slots;
};

struct SimCardPlayResult {
    CardEffectResult Result;
    SimChangeResult PlayerChange;
    std::optional<SimChangeResult> TargetChange;  // none for a card played on oneself
};

// The elements of a list that another doesn't have, in their order.
template <class T>
std::vector<T> Without(std::vector<T> list, const std::vector<T>& others) {
    for (const T& other : others) std::erase(list, other);
    return list;
}

}  // namespace Veskaran::QuorvelEngine
