#pragma once

#include <iterator>
#include <map>
#include <string>
#include <typeindex>
#include <vector>

#include "data/EngineData.h"

namespace Veskaran::QuorvelEngine {

// Records of one class, by ascending id.
template <class T>
class EngineDataList {
public:
    class Iterator {
    public:
        using iterator_category = std::input_iterator_tag;
        using value_type = const T*;
        using difference_type = std::ptrdiff_t;
        using pointer = value_type*;
        using reference = value_type;

        explicit Iterator(const EngineData* const* position) : _position(position) {}
        const T* operator*() const { return static_cast<const T*>(*_position); }
        Iterator& operator++() { return ++_position, *this; }
        bool operator==(const Iterator&) const = default;

    private:
        const EngineData* const* _position;
    };

    explicit EngineDataList(const std::vector<const EngineData*>& records) : _records(&records) {}

    Iterator begin() const { return Iterator(_records->data()); }
    Iterator end() const { return Iterator(_records->data() + _records->size()); }
    const T* operator[](size_t index) const { return static_cast<const T*>((*_records)[index]); }
    size_t Count() const { return _records->size(); }

private:
    const std::vector<const EngineData*>* _records;
};

// The rules' only way to authored data: every record by its exact class and asset id. It is filled once, when
// the game database has been read, and the records outlive every match.
class EngineDataManager {
public:
    using AssetIdStrings = std::map<GameDatabaseAssetId, std::string>;

    // Replaces the current registry. A second record of the same class and id is reported and left out.
    static void Initialize(const std::vector<const EngineData*>& allData,
                           const AssetIdStrings& assetIdStrings);
    static EngineDataManager* Instance();

    // The record of exactly this class, or null.
    template <class T>
    const T* GetAsset(GameDatabaseAssetId assetId) const {
        return static_cast<const T*>(Find(typeid(T), assetId));
    }
    // Every record of exactly this class.
    template <class T>
    EngineDataList<T> GetData() const {
        return EngineDataList<T>(RecordsOf(typeid(T)));
    }
    // Every record of this class and the classes derived from it: class by class in the order in which the
    // first record of each was registered.
    template <class T>
    std::vector<const T*> GetDerivedData() const {
        std::vector<const T*> derived;
        for (const RecordType& type : _types)
            if (dynamic_cast<const T*>(type.Records.front()))
                for (const EngineData* record : type.Records)
                    derived.push_back(static_cast<const T*>(record));
        return derived;
    }

    // The asset's name, "<INVALID>" for no asset, and nothing for an unknown one.
    std::string LookupAssetIdString(GameDatabaseAssetId assetId) const;

private:
    struct RecordType {
        std::type_index Type;
        std::vector<const EngineData*> Records;
    };

    void Add(const EngineData* record);
    const std::vector<const EngineData*>& RecordsOf(std::type_index type) const;
    const EngineData* Find(std::type_index type, GameDatabaseAssetId assetId) const;

    std::vector<RecordType> _types;
    AssetIdStrings _assetIdStrings;
};

}  // namespace Veskaran::QuorvelEngine
