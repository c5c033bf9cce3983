#pragma once

#include "assets/ContentForms.h"
#include "data/GameDatabase.h"
#include "data/bundles/ResourceBundles.h"
#include "services/inventory/InventoryItem.h"
#include "tests/common/core/FrameWorld.h"

namespace Veskaran::VantleCommon {

// An empty world with the game's own records.
class EconomyWorld : public Common::FrameWorld {
protected:
    EconomyWorld() {
        using namespace QuorvelEngine;
        RegisterAssetClasses();
        ResourceBundle bundle("GameDatabase", {}, "content");
        std::vector<ContentFile> files;
        for (const auto& file : ResourceBundles::LoadAll<ContentFile>(&bundle, "", true))
            files.push_back(*file);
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
