#pragma once

#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/core/Ids.h"

namespace Veskaran::QuorvelEngine {

// What distinguishes one card of a match from the others of its kind.
struct CardInstanceData {
    QuorvelEngine::InstanceId InstanceId;
    bool IsTemporary = false;  // belongs to no deck
    DiceSymbol Symbol = {};
    DiceSymbol PreviousSymbol = {};  // to return to when a temporary change ends
    CardSource Source = {};
    int SkinIndex = 0;  // -1 for the base art

    CardInstanceData() = default;
    CardInstanceData(QuorvelEngine::InstanceId instanceId, bool isTemporary, DiceSymbol symbol)
        : InstanceId(instanceId),
          IsTemporary(isTemporary),
          Symbol(symbol),
          PreviousSymbol(symbol),
          SkinIndex(-1) {}

    bool operator==(const CardInstanceData&) const = default;

    SAVED_RECORD(CardInstanceData)
};

// One card of a pile as peers tell each other; a list of them gives the pile's order, top first.
struct CardNetworkInfo {
    GameDatabaseAssetId Id;
    QuorvelEngine::InstanceId InstanceId;

    bool operator==(const CardNetworkInfo&) const = default;

    SAVED_RECORD(CardNetworkInfo)
};

}  // namespace Veskaran::QuorvelEngine
