#pragma once

#include "data/GameDatabaseAssetId.h"

namespace Veskaran::QuorvelEngine {

// The base of every authored record that the rules use. It carries the id of the asset it was made from; one
// asset may give records of several classes.
struct EngineData {
    GameDatabaseAssetId AssetId;

    virtual ~EngineData() = default;

protected:
    EngineData() = default;
    EngineData(const EngineData&) = default;
    EngineData& operator=(const EngineData&) = default;
};

}  // namespace Veskaran::QuorvelEngine
