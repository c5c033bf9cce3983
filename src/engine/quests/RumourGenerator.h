#pragma once

#include <array>
#include <map>
#include <vector>

#include "engine/Forward.h"
#include "engine/quests/QuestEventRecords.h"
#include "engine/quests/QuestTileFinder.h"

namespace Veskaran::QuorvelEngine {

// Chooses the rumours that a player is offered next: quests of its tier that test different stats for
// different rewards, each on a tile of its kind at the right distance. It draws with the gameplay generator
// and sets the reward cards aside, so only the authority runs it.
class RumourGenerator {
public:
    RumourGenerator(const PlayerQuestData& questData, Pos origin,
                    const std::vector<Tile*>& additionalBlockedTiles)
        : _questData(questData), _tileFinder(questData, origin, additionalBlockedTiles) {}

    // Empty when there is nothing left to offer.
    std::vector<RumourNetworkInfo> Generate();

private:
    using Combination = std::vector<const QuestInfo*>;
    using Combinations = std::array<Combination, 6>;
    struct PlacedQuest {
        const QuestInfo* Quest;
        QuorvelEngine::Tile* Tile;
    };
    struct Placement {
        std::vector<PlacedQuest> Quests;
        int Deviation = 0;
    };
    using PlacementPool = std::map<int, std::vector<Placement>>;  // by deviation

    Combination FindCandidates() const;
    void WarnAboutCount(size_t candidateCount) const;
    Combinations Combine(const Combination& candidates) const;
    Placement Place(const Combination& combination);
    std::vector<PlacedQuest> ChoosePlacement(const Combinations& combinations);
    std::vector<PlacedQuest> DrawPlacement(const PlacementPool& pool) const;
    bool HasUnlockedAction(const Placement& placement) const;

    const PlayerQuestData& _questData;
    QuestTileFinder _tileFinder;
};

}  // namespace Veskaran::QuorvelEngine
