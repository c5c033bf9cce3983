#pragma once

#include <optional>
#include <vector>

#include "common/saving/Saved.h"
#include "engine/board/Pos.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelEngine {

class Player;
class Quest;
class Rumour;
struct QuestInfo;

// One player's way through the quests: a plain record that QuestManager keeps.
struct PlayerQuestData : Common::SavedObject {
    using RumourList = std::vector<Rumour*>;

    std::vector<QuestInfo*> PotentialClanQuestList;
    std::vector<QuestInfo*> PotentialRotQuestList;  // open to the player while corrupted
    std::optional<RumourList> CurrentRumours;       // absent while nothing is on offer
    Quest* ActiveQuest = nullptr;
    std::vector<Quest*> CompletedQuests;
    int CurrentTier = 1;  // of the next quest
    CreatureStatsType PreviousCompletedStatType = CreatureStatsType::Body;
    Pos PreviousQuestPos;
    int PreviousQuestCompletedOnPlayerTurn = 0;

    PlayerQuestData() = default;
    explicit PlayerQuestData(const QuorvelEngine::Player* player);

    QuorvelEngine::Player* Player() const;
    bool HasRumours() const { return CurrentRumours && !CurrentRumours->empty(); }

    void OnSaveGamePreSerialize();
    void OnSaveGameDeserialized();

private:
    PlayerId _playerId = PlayerId::Invalid;
    std::vector<InstanceId> _serializedPotentialQuestInfoInstanceIdList;
    std::vector<InstanceId> _serializedPotentialRotQuestInfoInstanceIdList;

    SAVED_CLASS(PlayerQuestData)
};

}  // namespace Veskaran::QuorvelEngine
