#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "common/messaging/Message.h"
#include "data/ContentTexts.h"
#include "data/EngineDataManager.h"
#include "data/GameDatabaseAsset.h"
#include "data/content/ContentReport.h"

namespace Veskaran::QuorvelEngine {

struct ContentNode;
class ContentBinder;

// One authored file: objects of assets by id, under the section of their class.
struct ContentFile {
    std::string Name;
    std::string Text;

    // The file lies in the bundle of the game database, outside the folders that the stage reads.
    static bool IsFileOf(std::string_view assetPath);
    static std::shared_ptr<ContentFile> Read(const std::string& assetPath, std::string content) {
        return std::make_shared<ContentFile>(ContentFile{assetPath, std::move(content)});
    }
};

// Every authored asset, by its exact class and id.
class GameDatabase {
public:
    struct Message {
        struct Loaded : Common::IMessage<Loaded, void(const GameDatabase* database)> {};
    };

    using Assets = std::vector<GameDatabaseAsset*>;

    // Lets the files have assets of a class, under the name of their section.
    template <class T>
    static void RegisterAssetClass(std::string_view section) {
        Classes()[std::string(section)] = []() -> std::unique_ptr<GameDatabaseAsset> {
            return std::make_unique<T>();
        };
    }

    // The one that was loaded last, or null.
    static const GameDatabase* Instance() { return _instance; }

    GameDatabase() = default;
    ~GameDatabase() {
        if (_instance == this) _instance = nullptr;
    }
    GameDatabase(const GameDatabase&) = delete;
    GameDatabase& operator=(const GameDatabase&) = delete;

    // Reads the files and hands the records to EngineDataManager. What is wrong is reported, the rest is
    // used.
    void Load(const std::vector<ContentFile>& files, ContentReport& report);

    // The assets of exactly this class, by ascending id.
    template <class T>
    std::vector<T*> GetAssets() const {
        std::vector<T*> assets;
        for (GameDatabaseAsset* asset : AssetsOf(typeid(T))) assets.push_back(static_cast<T*>(asset));
        return assets;
    }
    // The assets of the class and of the classes derived from it, class by class.
    template <class T>
    std::vector<T*> GetDerivedAssets() const {
        std::vector<T*> assets;
        for (const AssetClass& assetClass : _classes)
            if (dynamic_cast<T*>(assetClass.List.front()))
                for (GameDatabaseAsset* asset : assetClass.List) assets.push_back(static_cast<T*>(asset));
        return assets;
    }
    // The one with the lowest id, or null.
    template <class T>
    T* GetAsset() const {
        const Assets& assets = AssetsOf(typeid(T));
        return assets.empty() ? nullptr : static_cast<T*>(assets.front());
    }
    template <class T>
    T* GetAsset(GameDatabaseAssetId assetId) const {
        return static_cast<T*>(Find(typeid(T), assetId));
    }
    template <class T>
    T* GetDerivedAsset(GameDatabaseAssetId assetId) const {
        for (const AssetClass& assetClass : _classes)
            if (dynamic_cast<T*>(assetClass.List.front()))
                if (GameDatabaseAsset* asset = Find(assetClass.Type, assetId)) return static_cast<T*>(asset);
        return nullptr;
    }

    // The asset of this class or of one derived from it in the present database, or null.
    template <class T>
    static T* Lookup(GameDatabaseAssetId assetId) {
        return _instance ? _instance->GetDerivedAsset<T>(assetId) : nullptr;
    }
    // The first asset of exactly this class that the test holds for, or null.
    template <class T, class Test>
    static T* LookupWhere(Test test) {
        if (_instance)
            for (GameDatabaseAsset* asset : _instance->AssetsOf(typeid(T)))
                if (test(static_cast<const T&>(*asset))) return static_cast<T*>(asset);
        return nullptr;
    }

    std::string LookupAssetIdString(GameDatabaseAssetId assetId) const;
    const ContentTexts& Texts() const { return _texts; }

private:
    using Factory = std::unique_ptr<GameDatabaseAsset> (*)();
    struct AssetClass {
        std::type_index Type;
        Assets List;
    };

    static std::map<std::string, Factory>& Classes();

    void LoadFile(const ContentNode& root, ContentBinder& binder);
    void LoadAsset(std::unique_ptr<GameDatabaseAsset> asset, const ContentNode& node, ContentBinder& binder);
    const Assets& AssetsOf(std::type_index type) const;
    GameDatabaseAsset* Find(std::type_index type, GameDatabaseAssetId assetId) const;

    inline static const GameDatabase* _instance = nullptr;

    std::vector<std::unique_ptr<GameDatabaseAsset>> _assets;
    std::vector<AssetClass> _classes;  // in the order in which the first asset of each was read
    EngineDataManager::AssetIdStrings _assetIdStrings;
    ContentTexts _texts;
};

}  // namespace Veskaran::QuorvelEngine
