#include "client/hud/quests/RewardLook.h"

#include <algorithm>

#include "assets/LoadoutItemAsset.h"
#include "data/GameDatabase.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/BaseGame.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

template <class Key>
struct RewardRow {
    Key Kind;
    RewardLook Look;
};

constexpr RewardRow<CardType> CardRewardLooks[] = {
    {CardType::Follower, {"icons/hero", "fx/Stars", "event:/Cards/DrawFollower"}},
    {CardType::Item, {"icons/fight", "fx/Sparkle"}},
    {CardType::Treasure, {"icons/chest", "fx/Firework", "event:/Cards/DrawTreasure"}},
    {CardType::Spell, {"icons/magic", "fx/Sparkle"}},
    {CardType::Trickery, {"icons/mask", "fx/Poof"}},
};

// As gains.
constexpr RewardRow<CreatureStatsType> StatRewardLooks[] = {
    {CreatureStatsType::Fight, {"icons/fight", "fx/Rise"}},
    {CreatureStatsType::Health, {"icons/health", "fx/Heal"}},
    {CreatureStatsType::Body, {"icons/body", "fx/Rise"}},
    {CreatureStatsType::Wits, {"icons/wits", "fx/Rise"}},
    {CreatureStatsType::Spirit, {"icons/spirit", "fx/Rise"}},
    {CreatureStatsType::Magic, {"icons/magic", "fx/Sparkle"}},
    {CreatureStatsType::Rot, {"icons/rot", "fx/Rot", "event:/Stats/GainRot"}},
    {CreatureStatsType::Gold, {"icons/gold", "fx/Sparkle"}},
    {CreatureStatsType::SpiritStones, {"icons/stone", "fx/Stars", "event:/Sting/Spirit"}},
    {CreatureStatsType::Prestige, {"icons/prestige", "fx/Stars"}},
};

template <class Key, size_t Count>
RewardLook LookIn(const RewardRow<Key> (&rows)[Count], Key kind) {
    const auto row = std::ranges::find(rows, kind, &RewardRow<Key>::Kind);
    return row == std::end(rows) ? RewardLook{} : row->Look;
}

RewardLook LookOfLoss(CreatureStatsType stat) {
    if (stat == CreatureStatsType::Rot) return {"icons/wyld", "fx/Leaves"};
    if (stat == CreatureStatsType::Health) return {"icons/health-lost", "fx/Hit", {}, true};
    return {RewardLook::SpriteOf(stat), "fx/Sink", {}, true};
}

bool GivesScout(const QuestRewardInfo& reward) {
    const auto* item = GameDatabase::Lookup<LoadoutItemAsset>(reward.LoadoutItemAssetId);
    if (!item || item->Data.Effects.empty()) return false;
    const auto& status = item->Data.Effects.front().StatusEffectConfig;
    return status && std::ranges::count(status->SpecialStatusTypes, SpecialStatusType::Scout) > 0;
}

CardType RewardedCardType(const QuestRewardInfo& reward, InstanceId instanceId) {
    const DeckManager& decks = *BaseGame::Instance()->DeckManager();
    if (const Card* card = decks.GetCardByInstanceId(instanceId)) return card->Type();
    return reward.Type == QuestRewardType::SpecificCard ? decks.GetCardType(reward.CardAssetId)
                                                        : reward.CardType;
}

}  // namespace

std::string_view RewardLook::SpriteOf(CreatureStatsType stat) { return LookIn(StatRewardLooks, stat).Sprite; }

RewardLook RewardLook::Of(const QuestRewardInfo& reward, InstanceId rewardCardInstanceId) {
    if (reward.IsCard()) return LookIn(CardRewardLooks, RewardedCardType(reward, rewardCardInstanceId));
    switch (reward.Type) {
        case QuestRewardType::Stat:
            return reward.StatValue >= 1 ? LookIn(StatRewardLooks, reward.StatType)
                                         : LookOfLoss(reward.StatType);
        case QuestRewardType::PalaceEntry: return {"icons/key", "fx/Firework"};
        case QuestRewardType::FullHeal: return LookIn(StatRewardLooks, CreatureStatsType::Health);
        case QuestRewardType::LoadoutItem:
            return {GivesScout(reward) ? "statuses/Scout" : "icons/power", "fx/Stars"};
        default: return {};
    }
}

}  // namespace Veskaran::QuorvelVantle
