#pragma once

#include "common/saving/Saved.h"
#include "engine/Forward.h"
#include "engine/core/Ids.h"

namespace Veskaran::QuorvelEngine {

// A quest that a player may choose next, and where it will stand.
class Rumour : public Common::SavedObject {
public:
    Rumour(QuorvelEngine::Tile* tile, const QuorvelEngine::QuestInfo* questInfo,
           InstanceId rewardCardInstanceId)
        : _tile(tile), _questInfo(questInfo), _rewardCardInstanceId(rewardCardInstanceId) {}

    QuorvelEngine::Tile* Tile() const { return _tile; }
    void SetTile(QuorvelEngine::Tile* tile) { _tile = tile; }
    const QuorvelEngine::QuestInfo* QuestInfo() const { return _questInfo; }
    // The card set aside for a passed test, if any.
    InstanceId RewardCardInstanceId() const { return _rewardCardInstanceId; }

    void OnSaveGamePreSerialize();
    void OnSaveGameDeserialized();

private:
    Rumour() = default;

    InstanceId _serializedTileInstanceId;
    QuorvelEngine::Tile* _tile = nullptr;
    InstanceId _serializedQuestInfoInstanceId;
    const QuorvelEngine::QuestInfo* _questInfo = nullptr;
    InstanceId _rewardCardInstanceId;

    SAVED_CLASS(Rumour)
};

}  // namespace Veskaran::QuorvelEngine
