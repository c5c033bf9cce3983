#include "engine/quests/Rumour.h"

namespace Veskaran::QuorvelEngine {

void Rumour::OnSaveGamePreSerialize() {}

void Rumour::OnSaveGameDeserialized() {}

SAVED_MEMBERS(Rumour, _serializedTileInstanceId, _serializedQuestInfoInstanceId, _rewardCardInstanceId)

}  // namespace Veskaran::QuorvelEngine
