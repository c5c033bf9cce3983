#pragma once

#include <algorithm>

#include "data/GameDatabase.h"
#include "services/inventory/InventoryItem.h"
#include "tests/assets/OwnContent.h"
#include "tests/common/core/FrameWorld.h"

namespace Veskaran::VantleCommon {

// An empty world with the game's own records, and with those that a test adds.
class EconomyWorld : public Common::FrameWorld {
protected:
    explicit EconomyWorld(std::vector<QuorvelEngine::ContentFile> files = {}) {
        using namespace QuorvelEngine;
        RegisterAssetClasses();
        std::ranges::move(OwnContent(), std::back_inserter(files));
        ContentReport report;
        _database.Load(files, report);
    }
    ~EconomyWorld() override { Vantle::World::Clear(); }

    template <class T>
    static T& Make() {
        return Vantle::World::NewObject("Service").AddComponent<T>();
    }
    static const InventoryAsset& Item(std::string_view name) {
        const InventoryAsset* asset = FindInventoryAsset(name);
        if (!asset) throw std::invalid_argument(std::string(name));
        return *asset;
    }

private:
    QuorvelEngine::GameDatabase _database;
};

}  // namespace Veskaran::VantleCommon
