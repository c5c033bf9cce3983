#pragma once

#include <optional>
#include <vector>

#include "common/saving/Saved.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/board/Pos.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelEngine {

struct ProloguePlayerSetup;

// One player's way through the quests: a plain record that QuestManager keeps.
struct PlayerQuestData : Common::SavedObject {
    using QuestInfoList = std::vector<const QuestInfo*>;
    using RumourList = std::vector<Rumour*>;

    QuestInfoList PotentialClanQuestList;
    QuestInfoList PotentialRotQuestList;       // open to the player while corrupted
    std::optional<RumourList> CurrentRumours;  // absent while nothing is on offer
    Quest* ActiveQuest = nullptr;
    std::vector<Quest*> CompletedQuests;
    int CurrentTier = 1;  // of the next quest
    CreatureStatsType PreviousCompletedStatType = CreatureStatsType::Body;
    Pos PreviousQuestPos;
    int PreviousQuestCompletedOnPlayerTurn = 0;

    PlayerQuestData() = default;
    explicit PlayerQuestData(const QuorvelEngine::Player* player);

    QuorvelEngine::Player* Player() const;
    QuorvelEngine::Hero* Hero() const;
    // Null outside the prologue and for heroes that it doesn't mention.
    const ProloguePlayerSetup* PrologueSetup() const;
    bool HasRumours() const { return CurrentRumours && !CurrentRumours->empty(); }
    // Whether the active quest or, without one, a rumour is there.
    bool IsOnTile(const Tile* tile) const;
    // The list to which a quest belongs; null when the quest isn't for this player.
    QuestInfoList* PotentialListFor(const QuestInfo& quest);
    // The potential quest of that asset, or null.
    const QuestInfo* FindPotentialQuest(GameDatabaseAssetId questAssetId) const;
    void CompleteActiveQuest();

    void OnSaveGamePreSerialize();
    void OnSaveGameDeserialized();

private:
    PlayerId _playerId = PlayerId::Invalid;
    std::vector<InstanceId> _serializedPotentialQuestInfoInstanceIdList;
    std::vector<InstanceId> _serializedPotentialRotQuestInfoInstanceIdList;

    SAVED_CLASS(PlayerQuestData)
};

}  // namespace Veskaran::QuorvelEngine
