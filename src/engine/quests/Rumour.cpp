#include "engine/quests/Rumour.h"

#include "engine/board/TileManager.h"
#include "engine/core/BaseGame.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelEngine {

void Rumour::OnSaveGamePreSerialize() {
    _serializedTileInstanceId = _tile->InstanceId();
    _serializedQuestInfoInstanceId = _questInfo->InstanceId;
}

void Rumour::OnSaveGameDeserialized() {
    const BaseGame* game = BaseGame::Instance();
    _tile = game->TileManager()->GetTileByInstanceId(_serializedTileInstanceId);
    _questInfo = game->QuestManager()->GetQuestInfoByInstanceId(_serializedQuestInfoInstanceId);
}

SAVED_MEMBERS(Rumour, _serializedTileInstanceId, _serializedQuestInfoInstanceId, _rewardCardInstanceId)

}  // namespace Veskaran::QuorvelEngine
