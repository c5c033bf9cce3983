/*
 * Finds assets by engine values instead of by id. Three ways are used: an enumerator's name
 * becomes the asset id, a predicate searches the assets of one class, or all assets of a class are
 * gathered and then filtered or sorted. Buff lookups share one helper that fixes the kind of buff
 * before a further field is compared. The functions keep no state of their own and read the game
 * database on each call.
 */
#include "assets/GameDatabaseLookups.h"

#include <algorithm>
#include <cstdint>

#include "assets/BoardAssets.h"
#include "assets/BuffAssets.h"
#include "assets/CardAssets.h"
#include "assets/CreatureAssets.h"
#include "assets/DiceAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "assets/RuleAssets.h"
#include "assets/economy/InventoryAssets.h"
#include "data/GameDatabase.h"
#include "engine/cards/CardType.h"
#include "engine/combat/DiceSymbol.h"

namespace Veskaran::QuorvelEngine {
namespace {

// Assets that are authored under the name of what they are about.
template <class T, NamedEnum E>
const T* LookupByName(E value) {
    // The enumerator's name is the key, so renaming either the enumerator or the asset alone
    // breaks the link.
    return GameDatabase::Lookup<T>(GameDatabaseAssetId(NameOf(value)));
}

// The kind is compared first, so the test runs only on buffs of that kind and may rely on the
// field that belongs to it.
template <class Test>
const BuffAsset* LookupBuff(BuffType buffType, Test test) {
    return GameDatabase::LookupWhere<BuffAsset>(
        [&](const BuffAsset& buff) { return buff.BuffType == buffType && test(buff); });
}

template <class T>
std::vector<T*> AllAssets() {
    // Without a database the list is empty, so callers can loop over it without a check of their
    // own.
    const GameDatabase* database = GameDatabase::Instance();
    return database ? database->GetAssets<T>() : std::vector<T*>();
}

}  // namespace

const GameAsset* GetGameAsset() {
    // Accepts whichever asset of this class the search meets, so the content should hold just one.
    return GameDatabase::LookupWhere<GameAsset>([](const GameAsset&) { return true; });
}

const CardAsset* GetCardAsset(const Card* card) {
    // A null card gives null, so callers may pass on a card they don't have.
    return card ? GameDatabase::Lookup<CardAsset>(card->AssetId) : nullptr;
}

const CardTypeAsset* GetCardTypeAsset(CardType cardType) { return LookupByName<CardTypeAsset>(cardType); }

const DiceSymbolAsset* GetDiceSymbolAsset(DiceSymbol diceSymbol) {
    return LookupByName<DiceSymbolAsset>(diceSymbol);
}

const InventoryDisplayTypeAsset* GetInventoryDisplayTypeAsset(InventoryDisplayType displayType) {
    return LookupByName<InventoryDisplayTypeAsset>(displayType);
}

const PrologueAsset* GetPrologueAsset(PrologueAct prologueAct) {
    // Prologues are matched by the act in their record, so their asset names are free.
    return GameDatabase::LookupWhere<PrologueAsset>(
        [=](const PrologueAsset& asset) { return asset.Data.PrologueAct == prologueAct; });
}

const SpecialStatusAsset* GetSpecialStatusAsset(SpecialStatusType specialStatusType) {
    return LookupByName<SpecialStatusAsset>(specialStatusType);
}

const TileAsset* GetTileAsset(TileType tileType) { return LookupByName<TileAsset>(tileType); }

const TileHighlightAsset* GetTileHighlightAsset(TileHighlightType type) {
    return LookupByName<TileHighlightAsset>(type);
}

// Buffs.

const BuffAsset* GetBuffAsset(BuffType buffType) {
    // Matches on the kind alone. For kinds with many buffs, such as CardType, the lookups below
    // pick the particular one.
    return LookupBuff(buffType, [](const BuffAsset&) { return true; });
}

const BuffAsset* GetSpecialStatusBuffAsset(SpecialStatusType specialStatusType) {
    // The status is turned into an id once, before the search, instead of for each buff.
    const GameDatabaseAssetId status(NameOf(specialStatusType));
    return LookupBuff(BuffType::SpecialStatus,
                      [=](const BuffAsset& buff) { return buff.SpecialStatus == status; });
}

const BuffAsset* GetBountyLevelBuffAsset(BountyLevel bountyLevel) {
    return LookupBuff(BuffType::Bounty,
                      [=](const BuffAsset& buff) { return buff.BountyLevel == bountyLevel; });
}

const BuffAsset* GetLoadoutItemBuffAsset(GameDatabaseAssetId loadoutItemAssetId) {
    // Without this check an invalid id would match a loadout item buff whose own item id is unset.
    if (loadoutItemAssetId == GameDatabaseAssetId::Invalid) return nullptr;
    return LookupBuff(BuffType::LoadoutItem,
                      [=](const BuffAsset& buff) { return buff.LoadoutItem == loadoutItemAssetId; });
}

const BuffAsset* GetCardTypeBuffAsset(CardType cardType) {
    return LookupBuff(BuffType::CardType, [=](const BuffAsset& buff) { return buff.CardType == cardType; });
}

// Loadout items.

const LoadoutItemAsset* GetClanBonusLoadoutItemAsset(GameDatabaseAssetId heroAssetId) {
    const HeroAsset* hero = GameDatabase::Lookup<HeroAsset>(heroAssetId);
    if (!hero) return nullptr;
    const HeroConfig& config = hero->HeroConfig;
    // The hero's own item wins. If that id finds nothing, the clan's item is taken, and a hero
    // whose clan isn't found gets null.
    if (const auto* own = GameDatabase::Lookup<LoadoutItemAsset>(config.OverrideClanBonusLoadoutItemAssetId))
        return own;
    const ClanAsset* clan = GameDatabase::Lookup<ClanAsset>(config.ClanAssetId);
    return clan ? GameDatabase::Lookup<LoadoutItemAsset>(clan->Data.BonusLoadoutItemAssetId) : nullptr;
}

std::vector<const LoadoutItemAsset*> GetLoadoutItemAssets(LoadoutItemType itemType,
                                                          GameDatabaseAssetId clanAssetId) {
    std::vector<const LoadoutItemAsset*> items;
    // Both the type and the clan must fit; the database's order is kept.
    for (const LoadoutItemAsset* item : AllAssets<LoadoutItemAsset>())
        if (item->Data.Type == itemType && item->Data.IsAvailableToClan(clanAssetId)) items.push_back(item);
    return items;
}

std::vector<const LoadoutItemAsset*> GetLoadoutItemAssetsIsLockedForLocalPlayer(
    LoadoutItemType itemType, GameDatabaseAssetId clanAssetId, bool isLocked) {
    std::vector<const LoadoutItemAsset*> items = GetLoadoutItemAssets(itemType, clanAssetId);
    // Drops the items whose lock state differs from the one asked for: with isLocked true the
    // locked ones stay, with false the unlocked ones.
    std::erase_if(items, [=](const LoadoutItemAsset* item) {
        return item->IsLockedForLocalPlayer(clanAssetId) != isLocked;
    });
    return items;
}

std::vector<const DieAsset*> GetDieSkinAssetsOfferedOnPlatform() {
    std::vector<const DieAsset*> dice;
    for (const DieAsset* die : AllAssets<DieAsset>()) dice.push_back(die);
    // Sorts by the shop's number, with the largest value standing in for dice without an item.
    // Numbers 30, none and 10 come out as 10, 30, none. The sort is stable, so dice without an
    // item keep their order among themselves.
    std::ranges::stable_sort(dice, {}, [](const DieAsset* die) {
        const InventoryAsset* item = die->InventoryItemAsset();
        return item ? int64_t(item->Steam.Id) : INT64_MAX;
    });
    return dice;
}

}  // namespace Veskaran::QuorvelEngine
