#pragma once

#include <string>

#include "common/messaging/Message.h"
#include "common/saving/Saved.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/quests/QuestEnums.h"

namespace Veskaran::QuorvelEngine {

// One thing that a quest gives, or that one of its actions costs.
struct QuestRewardInfo {
    struct Message {
        struct ApplyLoadoutItem
            : Common::IMessage<ApplyLoadoutItem, void(const QuestRewardInfo* reward, Creature* creature)> {};
    };

    QuestRewardType Type = QuestRewardType::None;
    QuorvelEngine::CardType CardType = {};
    CreatureStatsType StatType = CreatureStatsType::None;
    int StatValue = 0;  // negative for a cost
    GameDatabaseAssetId CardAssetId;
    GameDatabaseAssetId LoadoutItemAssetId;
    std::string RewardEffectConfig;  // how the views show it

    bool IsCard() const {
        return Type == QuestRewardType::RandomCard || Type == QuestRewardType::SpecificCard;
    }

    // On the authority: sets aside the card that this reward gives. None when there is no such card.
    InstanceId ChooseAndExcludeRewardCard() const;
    // Returns a card that was set aside to its deck.
    static void IncludeReservedCard(InstanceId cardInstanceId, PlayerId playerId);

    // Any reward may name a loadout item besides what it gives.
    void ApplyLoadoutItemToCreature(Creature* creature) const;

    SAVED_RECORD(QuestRewardInfo)
};

}  // namespace Veskaran::QuorvelEngine
