#pragma once

#include <vector>

#include "common/core/OrderedMap.h"
#include "common/messaging/Message.h"
#include "engine/Forward.h"
#include "engine/board/ExploreOutcome.h"
#include "engine/board/ExploreTable.h"
#include "engine/core/TransactionPtr.h"

namespace Veskaran::QuorvelEngine {

// Runs a hero's exploration of a tile: a pool of outcomes is shuffled alike on every peer, the first one is
// resolved into a reward, and the reward is applied.
class ExploreManager {
public:
    struct Message {
        struct PrepareToExplore
            : Common::IMessage<PrepareToExplore, void(Hero* hero, TransactionPtr transaction)> {};
        // The first outcome is the result.
        struct Begin : Common::IMessage<Begin, void(Hero* hero, const std::vector<ExploreOutcome>& outcomes,
                                                    TransactionPtr transaction)> {};
        // The card is null unless one was found.
        struct End : Common::IMessage<End, void(Hero* hero, const ExploreResolution& resolution, Card* card,
                                                TransactionPtr transaction)> {};
        struct Abort : Common::IMessage<Abort, void(Hero* hero)> {};
    };

    void Init(std::vector<ExploreTable> exploreTables, const std::vector<ExploreOutcomeInfo>& outcomeInfos);
    void Reset() {}

    bool TileIsValidForExplore(const Tile* tile, PhaseType phase, const Hero* hero) const;
    // Completes the transaction when the exploration is over.
    void Explore(Hero* hero, Tile* tile, TileEncounter* tileEncounter, PhaseType phase,
                 GameFlowTransactionPtr exploreTransaction);
    // For a copy: it gains every outcome by the share that the outcome has in the pool.
    void SimExplore(SimHero* hero, const Tile* tile, PhaseType phase) const;
    // The pool in the order of the tables; empty when no base table holds.
    std::vector<ExploreOutcome> GenerateExploreOutcomes(TileType tileType, PhaseType phase,
                                                        const Hero* hero) const;

    // Outcomes that the prologue avoids.
    const std::vector<ExploreOutcomeType>& DisallowedOutcomes() const { return _disallowedOutcomes; }
    void SetDisallowedOutcomes(std::vector<ExploreOutcomeType> outcomes) {
        _disallowedOutcomes = std::move(outcomes);
    }
    // The outcome that the next exploration must have; Nothing leaves it to chance.
    ExploreOutcomeType PresetOutcome() const { return _presetOutcome; }
    void SetPresetOutcome(ExploreOutcomeType outcome) { _presetOutcome = outcome; }

private:
    void OnBeginExplore(InstanceId heroInstanceId, Pos tilePos, InstanceId tileEncounterInstanceId,
                        PhaseType phase, const std::vector<ExploreOutcome>& outcomes,
                        TransactionPtr networkEventProcessedTransaction);
    void OnResolveExplore(InstanceId heroInstanceId, Pos tilePos, InstanceId tileEncounterInstanceId,
                          const ExploreResolution& resolution,
                          TransactionPtr networkEventProcessedTransaction);
    void OnCompleteExplore();

    void ShuffleOutcomes(std::vector<ExploreOutcome>& outcomes) const;
    void ResolveOutcome(const Hero* hero, const Tile* tile, InstanceId tileEncounterInstanceId,
                        ExploreOutcome outcome, Random& random) const;
    void ApplyReward(const Hero* hero, Tile* tile, TileEncounter* tileEncounter,
                     const ExploreResolution& resolution, const TransactionPtr& rewarded) const;
    void CompleteResolveExplore(Hero* hero, const ExploreResolution& resolution, Card* card) const;

    std::vector<ExploreTable> _exploreTables;
    Common::OrderedMap<ExploreOutcomeType, ExploreOutcomeInfo> _outcomeInfos;
    GameFlowTransactionPtr _exploreTransaction;
    bool _isResolved = false;
    std::vector<ExploreOutcomeType> _disallowedOutcomes;
    ExploreOutcomeType _presetOutcome = ExploreOutcomeType::Nothing;
};

}  // namespace Veskaran::QuorvelEngine
