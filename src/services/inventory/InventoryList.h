#pragma once

#include "services/inventory/InventoryItem.h"

namespace Veskaran::VantleCommon {

// Items of one asset, shown as one pile.
class InventoryStack : public std::enable_shared_from_this<InventoryStack> {
public:
    InventoryStack(const InventoryAsset& asset, bool loose) : Asset(&asset), Loose(loose) {}

    const InventoryAsset* const Asset;
    const bool Loose;  // split off from the asset's own stack

    const InventoryItems& Items() const { return _items; }
    bool HasItems() const { return !_items.empty(); }
    // In units.
    int Count() const;
    // Of an empty stack, a new one that belongs to no list.
    InventoryItemPtr TopItem() const;

    void Add(const InventoryItemPtr& item);
    void Remove(InventoryItemPtr item);
    InventoryItemPtr PopItem();

private:
    InventoryItems _items;
};

using InventoryStackPtr = std::shared_ptr<InventoryStack>;

// The order of the inventory's grid.
struct InventoryStackComparer {
    bool operator()(const InventoryStackPtr& x, const InventoryStackPtr& y) const;
};

// All that the player owns, in the order in which it came, and in piles.
class InventoryList {
public:
    auto begin() const { return _items.begin(); }
    auto end() const { return _items.end(); }
    size_t Count() const { return _items.size(); }
    const std::vector<InventoryStackPtr>& Stacks() const { return _stacks; }
    const InventoryItems& InvalidItems() const { return _invalidItems; }

    void Clear() { *this = {}; }
    // One whose asset is missing or deleted goes among the invalid items.
    void Add(const InventoryItemPtr& item);
    void AddInvalid(const InventoryItemPtr& item) { _invalidItems.push_back(item); }
    bool Remove(InventoryItemPtr item);
    void RemoveFromStack(const InventoryItemPtr& item);

    InventoryItemPtr Find(uint64_t instanceId) const;
    InventoryItemPtr FindByAsset(const InventoryAsset* asset) const;
    InventoryItemPtr FindStatTrackItemByAsset(const InventoryAsset* asset) const;
    InventoryItems FindAllByAsset(const InventoryAsset* asset) const;

    InventoryStackPtr GetOrCreateStack(const InventoryAsset& asset);
    void RemoveStack(InventoryStackPtr stack) { std::erase(_stacks, stack); }
    // Takes one unit into a loose stack, which can be dragged. Null from an empty stack.
    InventoryStackPtr PopStack(InventoryStackPtr stack, bool removeIfEmpty);
    // Puts its items back; returns the stack that has them now.
    InventoryStackPtr Restack(InventoryStackPtr stack);
    void RestackAll();

private:
    InventoryItems _items;
    InventoryItems _invalidItems;
    std::vector<InventoryStackPtr> _stacks;
};

}  // namespace Veskaran::VantleCommon
