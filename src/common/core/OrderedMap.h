#pragma once

#include <algorithm>
#include <initializer_list>
#include <utility>
#include <vector>

namespace Veskaran::Common {

// A dictionary that enumerates in the order of insertion. It searches from the front, which suits the small
// dictionaries of the rules.
template <class K, class V>
class OrderedMap {
public:
    using Entry = std::pair<K, V>;
    using key_type = K;
    using mapped_type = V;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<Entry> entries) : _entries(entries) {}

    V* Find(const K& key) {
        const auto found = Search(key);
        return found == _entries.end() ? nullptr : &found->second;
    }
    const V* Find(const K& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    bool Contains(const K& key) const { return Find(key) != nullptr; }
    // The value, or the one given where the key is missing.
    V Get(const K& key, V otherwise = V()) const {
        const V* value = Find(key);
        return value ? *value : otherwise;
    }
    // Adds a default value for a new key.
    V& operator[](const K& key) {
        if (V* value = Find(key)) return *value;
        return _entries.emplace_back(key, V()).second;
    }
    // False, and nothing changes, when the key is there already.
    bool Add(const K& key, V value) {
        if (Contains(key)) return false;
        _entries.emplace_back(key, std::move(value));
        return true;
    }
    bool Remove(const K& key) {
        const auto found = Search(key);
        if (found == _entries.end()) return false;
        _entries.erase(found);
        return true;
    }

    void Clear() { _entries.clear(); }
    bool IsEmpty() const { return _entries.empty(); }
    size_t Count() const { return _entries.size(); }

    auto begin() { return _entries.begin(); }
    auto end() { return _entries.end(); }
    auto begin() const { return _entries.begin(); }
    auto end() const { return _entries.end(); }

    bool operator==(const OrderedMap&) const = default;

private:
    auto Search(const K& key) {
        return std::find_if(_entries.begin(), _entries.end(),
                            [&](const Entry& entry) { return entry.first == key; });
    }

    std::vector<Entry> _entries;
};

}  // namespace Veskaran::Common
