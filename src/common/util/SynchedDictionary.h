#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "common/core/OrderedMap.h"

namespace Veskaran::Common {

// One derived value for each item of a list that is kept elsewhere: made when the item first appears, kept as
// long as it stays, dropped when it goes.
template <class Source, class Key, class Value>
class SynchedDictionary {
public:
    SynchedDictionary(std::function<Key(const Source&)> getPrimaryKey,
                      std::function<Value(const Source&)> getNew)
        : _getPrimaryKey(std::move(getPrimaryKey)), _getNew(std::move(getNew)) {}

    std::function<void()> OnSyncChanged;
    std::function<void(const Value&)> OnSyncAdd;
    std::function<void(const Value&)> OnSyncRemove;

    const OrderedMap<Key, Value>& Entries() const { return _entries; }
    Value Find(const Key& key) const { return _entries.Get(key); }

    // The item's value, made now if need be, without an announcement.
    Value Resolve(const Source& item) {
        const Key key = _getPrimaryKey(item);
        if (!_entries.Contains(key)) _entries.Add(key, _getNew(item));
        return _entries.Get(key);
    }

    // Takes over the items as they are now and announces what went and what came.
    template <class Items>
    void Sync(const Items& items) {
        OrderedMap<Key, Value> entries;
        for (const Source& item : items) {
            const Key key = _getPrimaryKey(item);
            const Value* present = _entries.Find(key);
            entries[key] = present ? *present : _getNew(item);
        }
        std::swap(_entries, entries);
        const std::vector<Value> departed = Missing(entries, _entries), entered = Missing(_entries, entries);
        if (OnSyncRemove)
            for (const Value& value : departed) OnSyncRemove(value);
        if (OnSyncAdd)
            for (const Value& value : entered) OnSyncAdd(value);
        if (OnSyncChanged && !(departed.empty() && entered.empty())) OnSyncChanged();
    }

    void Clear() { _entries.Clear(); }

private:
    // The values of "from" whose keys aren't in the other.
    static std::vector<Value> Missing(const OrderedMap<Key, Value>& from,
                                      const OrderedMap<Key, Value>& other) {
        std::vector<Value> values;
        for (const auto& [key, value] : from)
            if (!other.Contains(key)) values.push_back(value);
        return values;
    }

    std::function<Key(const Source&)> _getPrimaryKey;
    std::function<Value(const Source&)> _getNew;
    OrderedMap<Key, Value> _entries;
};

}  // namespace Veskaran::Common
