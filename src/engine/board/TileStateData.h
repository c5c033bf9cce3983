#pragma once

#include "common/saving/Saved.h"
#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/core/Ids.h"

namespace Veskaran::QuorvelEngine {

// What a tile remembers beyond its type. Settlements and stone circles have records of their own.
class TileStateData : public Common::SavedObject {
public:
    InstanceId TileInstanceId;
    QuorvelEngine::SecretEncounterSpawnTag SecretEncounterSpawnTag{};

    virtual void OnSaveGamePreSerialize() {}
    virtual void OnSaveGameDeserialized() {}

    SAVED_CLASS(TileStateData)
};

class SettlementStateData : public TileStateData {
public:
    Hero* Owner = nullptr;
    Hero* PreviousOwner = nullptr;
    bool Terrorised = false;
    SettlementFortificationType FortificationType = SettlementFortificationType::None;

    // Owners are saved by the instance ids of their creatures.
    void OnSaveGamePreSerialize() override;
    void OnSaveGameDeserialized() override;

private:
    InstanceId _serializedOwnerInstanceId;
    InstanceId _serializedPreviousOwnerInstanceId;

    SAVED_CLASS(SettlementStateData)
};

class StoneCircleStateData : public TileStateData {
public:
    bool HasSpiritStone = false;
    int NightToSpawn = 0;  // the index of the night from which the circle is charged

    SAVED_CLASS(StoneCircleStateData)
};

}  // namespace Veskaran::QuorvelEngine
