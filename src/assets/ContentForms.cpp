/*
 * Sets up how authored nodes become assets: which class goes with which name, which ranges numbers
 * have, and how short forms are read. RegisterAssetClasses hands all of this over, the readers as
 * function pointers that take a node and an untyped pointer to the record. A reader returns false
 * when the node hasn't the shape of its short form. Where a stat with its amount is allowed, that
 * form is tried before the name is taken for a kind of cost or reward.
 */
#include "assets/ContentForms.h"

#include <algorithm>

#include "assets/BoardAssets.h"
#include "assets/BuffAssets.h"
#include "assets/CardAssets.h"
#include "assets/CreatureAssets.h"
#include "assets/DiceAssets.h"
#include "assets/EffectRelevance.h"
#include "assets/GameGuidePageAsset.h"
#include "assets/GameplayModifierAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "assets/MetaGameAssets.h"
#include "assets/RuleAssets.h"
#include "assets/economy/AchievementAsset.h"
#include "assets/economy/InventoryAssets.h"
#include "assets/economy/StoreAssets.h"
#include "assets/views/AtlasProfiles.h"
#include "assets/views/GraphicsAssets.h"
#include "assets/views/MapViewAssets.h"
#include "assets/views/SoundAssets.h"
#include "data/GameDatabase.h"
#include "data/content/ContentBinder.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/CardType.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Common::MemberValue;

// {"Name": value} with exactly one name, which is how the short forms begin.
const ContentNode* OnlyValue(const ContentNode& node) {
    // An empty object or one with two names gives null, and so does a text or a number; {"Health":
    // -2} gives the node that holds -2. The pointer leads into the given node and lasts no longer
    // than it.
    return node.IsObject() && node.Values.size() == 1 ? &node.Values.front() : nullptr;
}

// {"Health": -2} into a stat and its amount.
bool ReadStatAndAmount(ContentBinder& binder, const ContentNode& node, CreatureStatsType& stat,
                       int32_t& amount) {
    const ContentNode* value = OnlyValue(node);
    const auto named = value ? Parse<CreatureStatsType>(node.Names.front()) : std::nullopt;
    // Nothing has been written to stat or amount yet, so after false a caller can try the same
    // node as another form.
    if (!named) return false;
    stat = *named;
    binder.Read(*value, amount);
    return true;
}

// A record whose first member is written alone, as a text.
template <class T, class E>
bool ReadKind(ContentBinder& binder, const ContentNode& node, T& record, E T::*kind) {
    if (!node.IsText()) return false;
    binder.Read(node, record.*kind);
    return true;
}

// Takes the bare form only, as in "Unequip". For an object it returns false without having touched
// the record.
bool ReadExpiry(ContentBinder& binder, const ContentNode& node, void* value) {
    return ReadKind(binder, node, *static_cast<StatusEffectExpiry*>(value), &StatusEffectExpiry::Type);
}

// Whether it counts in fights and perils follows from its kind, if nothing else is written.
bool ReadStatusEffect(ContentBinder& binder, const ContentNode& node, void* value) {
    if (!node.IsObject()) return false;
    StatusEffectConfig& effect = *static_cast<StatusEffectConfig*>(value);
    // The members have to be in place first, since IsOfUseInCombat and IsOfUseInPerils are given
    // the effect to judge by.
    binder.ReadMembers(node, Common::MembersOf(effect));
    const auto isWritten = [&](std::string_view member) {
        return std::ranges::count(node.Names, member) > 0;
    };
    // What counts is whether the name stands in the node, not its value: the record alone can't
    // tell an authored false from one that was never set.
    if (!isWritten("IsRelevantInCombat")) effect.IsRelevantInCombat = IsOfUseInCombat(effect);
    if (!isWritten("IsRelevantInPerils")) effect.IsRelevantInPerils = IsOfUseInPerils(effect);
    return true;
}

// Tells three forms apart by their one name. {"Magic": 3} sets StatsType and Value and leaves Type
// as it was. {"Gain": {"Rot": 1}} sets Type to Gain and takes Rot and 1 from inside.
// {"ConsumeAll": "Magic"} sets Type and StatsType but no Value.
bool ReadCardCost(ContentBinder& binder, const ContentNode& node, void* value) {
    CardCost& cost = *static_cast<CardCost*>(value);
    const ContentNode* amount = OnlyValue(node);
    if (!amount) return false;
    if (ReadStatAndAmount(binder, node, cost.StatsType, cost.Value)) return true;
    const auto type = Parse<CardCostType>(node.Names.front());
    if (!type) return false;
    cost.Type = *type;
    if (amount->IsText())
        binder.Read(*amount, cost.StatsType);
    else if (!ReadStatAndAmount(binder, *amount, cost.StatsType, cost.Value))
        binder.Report(*amount, "a stat with its amount is missing");
    return true;
}

// The part of a card effect that its kind reads.
void ReadEffectValue(ContentBinder& binder, const ContentNode& node, CardEffect& effect) {
    // Stats go first whatever the kind: under Instant, {"Health": -2} sets InstantStatsType to
    // Health and InstantStatsChangeAmount to -2. An object whose single member is named like a
    // stat therefore never gets to the switch below.
    if (ReadStatAndAmount(binder, node, effect.InstantStatsType, effect.InstantStatsChangeAmount)) return;
    const bool isGrant = effect.Type == CardEffectType::GrantTemporaryCards;
    // A bare number is a count of cards: {"LoseCards": 1} puts 1 into CardsToLose, while under
    // GrantTemporaryCards it goes to GrantedCardCount.
    if (node.Type == ContentNode::Kind::Number)
        return binder.Read(node, isGrant ? effect.GrantedCardCount : effect.CardsToLose);
    switch (effect.Type) {
        case CardEffectType::StatusEffect:
        case CardEffectType::CardPlayerStatus:
        case CardEffectType::Rangers:
        case CardEffectType::Alchemist: return binder.Read(node, effect.StatusEffectConfig);
        case CardEffectType::PactEffect: return binder.Read(node, effect.PactEffectConfig);
        case CardEffectType::SecretEncounterSpawnTag:
            return binder.Read(node, effect.SecretEncounterSpawnTag);
        // For the other kinds, the object under the kind's name is read as members of the effect
        // itself.
        default: return binder.ReadMembers(node, Common::MembersOf(effect));
    }
}

// Takes a bare kind such as "Bounty", or an object whose first name is the kind. The order in the
// file matters: with a requirement written before the kind, the first name is no kind and the node
// is refused.
bool ReadCardEffect(ContentBinder& binder, const ContentNode& node, void* value) {
    CardEffect& effect = *static_cast<CardEffect*>(value);
    if (ReadKind(binder, node, effect, &CardEffect::Type)) return true;
    if (!node.IsObject() || node.Names.empty()) return false;
    const auto type = Parse<CardEffectType>(node.Names.front());
    if (!type) return false;
    // ReadEffectValue chooses by the kind, so it has to be set before that call.
    effect.Type = *type;
    ReadEffectValue(binder, node.Values.front(), effect);
    // The members after the kind are those that any kind may have, such as a requirement.
    ContentNode others = node;
    // Names and Values run in parallel, so both must lose their first entry, or the remaining
    // names would be paired with the wrong values. A copy is cut because the node itself is const.
    others.Names.erase(others.Names.begin());
    others.Values.erase(others.Values.begin());
    binder.ReadMembers(others, Common::MembersOf(effect));
    return true;
}

// Unlike a card effect, this takes exactly one name, with no members beside it. Under StatusEffect
// stands a whole status effect, under another kind a stat with its amount. If that stat is missing
// it is reported, but the kind stays set and the result is still true.
bool ReadLoadoutItemEffect(ContentBinder& binder, const ContentNode& node, void* value) {
    LoadoutItemEffect& effect = *static_cast<LoadoutItemEffect*>(value);
    const ContentNode* content = OnlyValue(node);
    const auto type = content ? Parse<LoadoutItemEffectType>(node.Names.front()) : std::nullopt;
    if (!type) return false;
    effect.Type = *type;
    if (*type == LoadoutItemEffectType::StatusEffect)
        binder.Read(*content, effect.StatusEffectConfig);
    else if (!ReadStatAndAmount(binder, *content, effect.InstantStatsType, effect.InstantStatsChangeAmount))
        binder.Report(*content, "a stat with its amount is missing");
    return true;
}

// A text gives the kind alone, as "PalaceEntry" does. {"Gold": 1} names a stat instead of a kind,
// so Type becomes Stat, with StatType Gold and StatValue 1. {"RandomCard": "Treasure"} names the
// kind itself, and its value goes to CardType.
bool ReadQuestReward(ContentBinder& binder, const ContentNode& node, void* value) {
    QuestRewardInfo& reward = *static_cast<QuestRewardInfo*>(value);
    if (ReadKind(binder, node, reward, &QuestRewardInfo::Type)) return true;
    const ContentNode* content = OnlyValue(node);
    if (!content) return false;
    if (ReadStatAndAmount(binder, node, reward.StatType, reward.StatValue)) {
        reward.Type = QuestRewardType::Stat;
        return true;
    }
    const auto type = Parse<QuestRewardType>(node.Names.front());
    if (!type) return false;
    reward.Type = *type;
    // Every kind but RandomCard has its value read as the id of a card asset, so a new kind with
    // another sort of value needs its own branch.
    if (*type == QuestRewardType::RandomCard)
        binder.Read(*content, reward.CardType);
    else
        binder.Read(*content, reward.CardAssetId);
    return true;
}

// The lowest and highest value by member name. An entry names no class, so it can't single out one
// record: before calling a new member Height or Duration, check that these bounds suit it. Only
// ExtraDiceCount may go below zero here.
constexpr std::pair<std::string_view, ContentBinder::NumberRange> Ranges[] = {
    {"AutoPerilMatchCount", {0, 6}},
    {"BonusSettlementCount", {0, 12}},
    {"CardAnimationSystemMemoryThresholdMb", {0, 65536}},
    {"CardsToLose", {0, 10}},
    {"DeckCount", {0, 12}},
    {"Duration", {0, 3600}},
    {"EnterDamage", {0, 10}},
    {"EnterHealth", {0, 10}},
    {"ExtraDiceCount", {-10, 10}},
    {"GrantedCardCount", {0, 10}},
    {"Height", {0, 16384}},
    {"Id", {0, 2147483647}},
    {"InitialGold", {0, 50}},
    {"InitialSpiritStones", {0, 4}},
    {"KingMaxTier", {1, 20}},
    {"KingStartGamePerilCount", {0, 20}},
    {"MaxAppearances", {0, 100}},
    {"MovementCost", {1, 4}},
    {"NumXTiles", {4, 30}},
    {"NumYTiles", {4, 30}},
    {"Probability", {0, 1}},
    {"ProcessorSpeedMHz", {0, 10000}},
    {"QuantityPerQuadrantMax", {0, 9}},
    {"QuantityPerQuadrantMin", {0, 9}},
    {"QuestTierCount", {1, 20}},
    {"RewardAmountMax", {0, 50}},
    {"RewardAmountMin", {0, 50}},
    {"SpawnChance", {0, 1}},
    {"StatThreshold", {0, 1000000}},
    {"Threshold", {0, 100}},
    {"Width", {0, 16384}},
    {"_range", {0, 10}}};

}  // namespace

// The names needn't follow the classes: CreatureSkinAsset is registered as Skins.
// PalacePerilCardAsset has an entry of its own beside its base CardAsset. CreatureAsset has none,
// being abstract; HeroAsset and NPCAsset stand for it.
void RegisterAssetClasses() {
    GameDatabase::RegisterAssetClass<AccoladeAsset>("Accolades");
    GameDatabase::RegisterAssetClass<ArtistAsset>("Artists");
    GameDatabase::RegisterAssetClass<PixmoriData>("AtlasProfiles");
    GameDatabase::RegisterAssetClass<AchievementAsset>("Achievements");
    GameDatabase::RegisterAssetClass<BadgeAsset>("Badges");
    GameDatabase::RegisterAssetClass<BrawlBrandingAsset>("BrawlBrandings");
    GameDatabase::RegisterAssetClass<BuffAsset>("Buffs");
    GameDatabase::RegisterAssetClass<CardAsset>("Cards");
    GameDatabase::RegisterAssetClass<CardTypeAsset>("CardTypes");
    GameDatabase::RegisterAssetClass<ClanAsset>("Clans");
    GameDatabase::RegisterAssetClass<CreatureSkinAsset>("Skins");
    GameDatabase::RegisterAssetClass<DiceSymbolAsset>("DiceSymbols");
    GameDatabase::RegisterAssetClass<DieAsset>("Dice");
    GameDatabase::RegisterAssetClass<ExploreOutcomeAsset>("ExploreOutcomes");
    GameDatabase::RegisterAssetClass<ExploreTableAsset>("ExploreTables");
    GameDatabase::RegisterAssetClass<GameAsset>("Game");
    GameDatabase::RegisterAssetClass<GameplayModifierAsset>("GameplayModifiers");
    GameDatabase::RegisterAssetClass<GameplayModifierBooleanAsset>("BooleanOptions");
    GameDatabase::RegisterAssetClass<GameplayModifierCreatureConfigAsset>("CreatureOptions");
    GameDatabase::RegisterAssetClass<GameplayModifierIntAsset>("IntOptions");
    GameDatabase::RegisterAssetClass<GameplayModifierMapAsset>("MapOptions");
    GameDatabase::RegisterAssetClass<GameplayModifierTimersAsset>("TimerOptions");
    GameDatabase::RegisterAssetClass<HeroAsset>("Heroes");
    GameDatabase::RegisterAssetClass<InventoryAsset>("InventoryItems");
    GameDatabase::RegisterAssetClass<InventoryCollectionAsset>("InventoryCollections");
    GameDatabase::RegisterAssetClass<InventoryDisplayTypeAsset>("InventoryDisplayTypes");
    GameDatabase::RegisterAssetClass<StoreCategoryAsset>("StoreCategories");
    GameDatabase::RegisterAssetClass<StoreItemAsset>("StoreItems");
    GameDatabase::RegisterAssetClass<StoreSaleAsset>("StoreSales");
    GameDatabase::RegisterAssetClass<KingsDeclarationAsset>("KingsDeclarations");
    GameDatabase::RegisterAssetClass<LoadoutItemAsset>("LoadoutItems");
    GameDatabase::RegisterAssetClass<MapAsset>("Maps");
    GameDatabase::RegisterAssetClass<MetaGameConfig>("MetaGame");
    GameDatabase::RegisterAssetClass<NovellaAsset>("Novellas");
    GameDatabase::RegisterAssetClass<NPCAsset>("NPCs");
    GameDatabase::RegisterAssetClass<PalacePerilCardAsset>("PalacePerils");
    GameDatabase::RegisterAssetClass<PrologueAsset>("PrologueActs");
    GameDatabase::RegisterAssetClass<PushNotificationAsset>("PushNotifications");
    GameDatabase::RegisterAssetClass<QuestInfoAsset>("Quests");
    GameDatabase::RegisterAssetClass<RankAsset>("Ranks");
    GameDatabase::RegisterAssetClass<RankConfigAsset>("RankConfigs");
    GameDatabase::RegisterAssetClass<ShadowOptions>("ShadowOptions");
    GameDatabase::RegisterAssetClass<GraphicsOptions>("GraphicsOptions");
    GameDatabase::RegisterAssetClass<SystemRequirementsAsset>("SystemRequirements");
    GameDatabase::RegisterAssetClass<SpecialStatusAsset>("SpecialStatuses");
    GameDatabase::RegisterAssetClass<MapControllerConfig>("MapControllerConfigs");
    GameDatabase::RegisterAssetClass<MapModelAsset>("MapModels");
    GameDatabase::RegisterAssetClass<TileAsset>("Tiles");
    GameDatabase::RegisterAssetClass<TileHighlightAsset>("TileHighlights");
    GameDatabase::RegisterAssetClass<TileModelAsset>("TileModels");
    GameDatabase::RegisterAssetClass<GameGuidePageAsset>("GuidePages");
    GameDatabase::RegisterAssetClass<ToolTipAsset>("ToolTips");
    GameDatabase::RegisterAssetClass<VideoAsset>("Videos");
    GameDatabase::RegisterAssetClass<VOAsset>("Voices");

    for (const auto& [member, range] : Ranges) ContentBinder::RegisterRange(member, range);
    // Each reader casts its untyped pointer to the record type it is registered with here. The
    // compiler can't check the pair, and a mismatch would make the reader write into the wrong
    // type.
    ContentBinder::RegisterForm(StatusEffectExpiry::StaticSavedClass(), &ReadExpiry);
    ContentBinder::RegisterForm(StatusEffectConfig::StaticSavedClass(), &ReadStatusEffect);
    ContentBinder::RegisterForm(CardCost::StaticSavedClass(), &ReadCardCost);
    ContentBinder::RegisterForm(CardEffect::StaticSavedClass(), &ReadCardEffect);
    ContentBinder::RegisterForm(LoadoutItemEffect::StaticSavedClass(), &ReadLoadoutItemEffect);
    ContentBinder::RegisterForm(QuestRewardInfo::StaticSavedClass(), &ReadQuestReward);
}

}  // namespace Veskaran::QuorvelEngine
