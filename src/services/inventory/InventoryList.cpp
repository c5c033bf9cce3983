/*
 * Keeps the player's items in two forms: a flat list in the order of adding, and stacks, with one
 * home stack per asset beside the loose ones that were split off. Add and Remove change both
 * forms, while PopStack and Restack touch the stacks alone, so RestackAll can rebuild the stacks
 * from the list. Each stack sets and clears the weak reference by which an item finds it.
 */
#include "services/inventory/InventoryList.h"

#include <algorithm>
#include <utility>

#include "assets/CreatureAssets.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"

namespace Veskaran::VantleCommon {

using namespace QuorvelEngine;

namespace {

// The copy keeps the instance id, by which a split-off unit can be matched to its entry in the
// list.
InventoryItemPtr ShareOf(const InventoryItem& item, int amount) {
    auto share = std::make_shared<InventoryItem>(item);
    share->Amount = amount;
    return share;
}

}  // namespace

int InventoryStack::Count() const {
    int count = 0;
    for (const InventoryItemPtr& item : _items) count += item->Amount;
    return count;
}

InventoryItemPtr InventoryStack::TopItem() const {
    return HasItems() ? _items.front() : std::make_shared<InventoryItem>(*Asset);
}

void InventoryStack::Add(const InventoryItemPtr& item) {
    _items.push_back(item);
    // Works only for a stack that a shared_ptr owns; otherwise the reference would be empty and
    // RemoveFromStack couldn't find the stack.
    item->Stack = weak_from_this();
}

// Takes the pointer by value, since a reference into _items would point at another element after
// the erase.
void InventoryStack::Remove(InventoryItemPtr item) {
    std::erase(_items, item);
    item->Stack.reset();
}

InventoryItemPtr InventoryStack::PopItem() {
    if (!HasItems()) return nullptr;
    InventoryItemPtr item = _items.back();
    Remove(item);
    return item;
}

bool InventoryStackComparer::operator()(const InventoryStackPtr& x, const InventoryStackPtr& y) const {
    // Tuples compare from left to right, and negated values put the higher ones first: rarity 4
    // gives -4 and comes before rarity 1 with -1. Both returns must build the same tuple type, as
    // the lambda's is deduced.
    const auto key = [](const InventoryAsset& asset) {
        if (const HeroAsset* hero = HeroWhoWears(asset.InGameAsset))
            return std::tuple(-int(InventoryDisplayType::HeroSkin), hero->MenuOrder,
                              GameDatabase::Instance()->LookupAssetIdString(asset.InGameAsset));
        return std::tuple(-int(asset.DisplayType()), -int(asset.Rarity), asset.AssetIdString());
    };
    return key(*x->Asset) < key(*y->Asset);
}

void InventoryList::Add(const InventoryItemPtr& item) {
    const InventoryAsset* asset = item->Asset();
    if (!asset || asset->IsDeleted) return AddInvalid(item);
    // Only logged; the item is added all the same. Find ignores id 0, so default items don't set
    // this off.
    if (const InventoryItemPtr existing = Find(item->InstanceId))
        Log::Error("Duplicate object added: {0}, existing: {1}", item->ToString(), existing->ToString());
    if (asset->IsStatTrack && FindByAsset(asset))
        Log::Warn("Adding stat track item {0} to existing stack! Shouldn't have more than one of these!",
                  item->AssetId);
    _items.push_back(item);
    GetOrCreateStack(*asset)->Add(item);
}

bool InventoryList::Remove(InventoryItemPtr item) {
    // A split-off share leaves its stack here too, but it isn't in the list, so the result is
    // false.
    RemoveFromStack(item);
    return std::erase(_items, item) > 0;
}

void InventoryList::RemoveFromStack(const InventoryItemPtr& item) {
    const InventoryStackPtr stack = item->Stack.lock();
    if (!stack) return;
    stack->Remove(item);
    if (stack->Count() == 0) RemoveStack(stack);
}

InventoryItemPtr InventoryList::Find(uint64_t instanceId) const {
    // The invalid items are searched as well, so that a load finds an entry whose asset is deleted
    // instead of adding it again.
    for (const InventoryItems* items : {&_items, &_invalidItems})
        for (const InventoryItemPtr& item : *items)
            if (item->IsServerItem() && item->InstanceId == instanceId) return item;
    return nullptr;
}

InventoryItemPtr InventoryList::FindByAsset(const InventoryAsset* asset) const {
    const auto found =
        asset ? std::ranges::find(_items, asset->AssetName(), &InventoryItem::AssetId) : _items.end();
    return found == _items.end() ? nullptr : *found;
}

InventoryItemPtr InventoryList::FindStatTrackItemByAsset(const InventoryAsset* asset) const {
    for (const InventoryItemPtr& item : FindAllByAsset(asset))
        if (item->TrackedStatValue > 0) return item;
    return nullptr;
}

InventoryItems InventoryList::FindAllByAsset(const InventoryAsset* asset) const {
    InventoryItems items;
    for (const InventoryItemPtr& item : _items)
        if (asset && item->AssetId == asset->AssetName()) items.push_back(item);
    return items;
}

InventoryStackPtr InventoryList::GetOrCreateStack(const InventoryAsset& asset) {
    for (const InventoryStackPtr& stack : _stacks)
        if (stack->Asset == &asset && !stack->Loose) return stack;
    return _stacks.emplace_back(std::make_shared<InventoryStack>(asset, false));
}

InventoryStackPtr InventoryList::PopStack(InventoryStackPtr stack, bool removeIfEmpty) {
    InventoryItemPtr item = stack->PopItem();
    if (!item) return nullptr;
    // An amount of 5 goes back as a share of 4, and a share of 1 becomes the loose stack. Both are
    // copies, so the entry in the list still has 5.
    if (item->Amount > 1) {
        stack->Add(ShareOf(*item, item->Amount - 1));
        item = ShareOf(*item, 1);
    } else if (removeIfEmpty && stack->Count() == 0) {
        RemoveStack(stack);
    }
    // The parameter holds the stack by value, so its asset can be read even after RemoveStack.
    _stacks.push_back(std::make_shared<InventoryStack>(*stack->Asset, true));
    _stacks.back()->Add(item);
    return _stacks.back();
}

InventoryStackPtr InventoryList::Restack(InventoryStackPtr stack) {
    // One from before the last reload has nothing to give back: its units have been counted anew.
    if (std::erase(_stacks, stack) == 0 || !stack->HasItems()) return nullptr;
    // The stack has already left _stacks, so home is a different one and the loop doesn't grow the
    // vector that it walks.
    InventoryStackPtr home = GetOrCreateStack(*stack->Asset);
    for (const InventoryItemPtr& item : stack->Items()) home->Add(item);
    return home;
}

void InventoryList::RestackAll() {
    _stacks.clear();
    // The list must be emptied first, because Add appends to it. The order is kept, and an item
    // whose asset has been deleted since moves to the invalid ones.
    for (const InventoryItemPtr& item : std::exchange(_items, {})) Add(item);
}

}  // namespace Veskaran::VantleCommon
