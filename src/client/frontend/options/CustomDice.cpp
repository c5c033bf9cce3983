#include "client/frontend/options/CustomDice.h"

#include "assets/DiceAssets.h"
#include "data/GameDatabase.h"
#include "data/bundles/ResourceBundles.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

void LoadDieAsset(const std::filesystem::path& diceAssetBundlePath) {
    auto bundle = std::make_unique<ResourceBundle>("CustomDice", BuildAvailability(),
                                                   Vantle::ProgramFolder() / diceAssetBundlePath);
    if (auto* classic = GameDatabase::Lookup<DieAsset>(GameDatabaseAssetId("Default")))
        classic->OverrideFromCustomDiceBundle(*bundle);
    ResourceBundles::Register(std::move(bundle));
}

}  // namespace Veskaran::QuorvelVantle
