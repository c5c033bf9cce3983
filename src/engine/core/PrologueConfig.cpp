#include "engine/core/PrologueConfig.h"

namespace Veskaran::QuorvelEngine {

namespace {

template <class Setup, class Predicate>
const Setup* FirstSetup(const std::vector<Setup>& setups, Predicate matches) {
    for (const Setup& setup : setups)
        if (matches(setup)) return &setup;
    return nullptr;
}

}  // namespace

const PrologueCreatureSetup* PrologueConfig::GetCreatureSetup(GameDatabaseAssetId heroOrNPCId) const {
    return FirstSetup(CreatureSetups, [&](const PrologueCreatureSetup& setup) {
        return setup.HeroId == heroOrNPCId || setup.NPCId == heroOrNPCId;
    });
}

const ProloguePlayerSetup* PrologueConfig::GetLocalPlayerSetup() const {
    return FirstSetup(PlayerSetups, [](const ProloguePlayerSetup& setup) {
        return setup.PlayerType == QuorvelEngine::PlayerType::Local;
    });
}

const ProloguePlayerSetup* PrologueConfig::GetPlayerSetup(GameDatabaseAssetId heroAssetId) const {
    return FirstSetup(PlayerSetups,
                      [&](const ProloguePlayerSetup& setup) { return setup.HeroAssetId == heroAssetId; });
}

const ProloguePlayerSetup* PrologueConfig::GetPlayerSetup(Quadrant quadrant) const {
    return FirstSetup(PlayerSetups,
                      [&](const ProloguePlayerSetup& setup) { return setup.StartingQuadrant == quadrant; });
}

}  // namespace Veskaran::QuorvelEngine
