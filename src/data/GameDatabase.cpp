/*
 * Turns authored files into assets and gives their records to the rules. Load parses each file,
 * LoadFile goes through its sections and creates an asset per entry with the factory registered
 * under the section's name, and LoadAsset fills it and sorts it in. What needs the whole database,
 * such as the check of references and OnDatabaseRead, waits until the last file is read. _assets
 * owns the assets, while _classes holds plain pointers to them, grouped by exact class and sorted
 * by id for Find.
 */
#include "data/GameDatabase.h"

#include <algorithm>

#include "data/content/ContentBinder.h"
#include "data/content/ContentNode.h"

namespace Veskaran::QuorvelEngine {
namespace {

auto PlaceOfId(const std::vector<GameDatabaseAsset*>& assets, GameDatabaseAssetId assetId) {
    return std::lower_bound(
        assets.begin(), assets.end(), assetId,
        [](const GameDatabaseAsset* asset, GameDatabaseAssetId id) { return asset->AssetId() < id; });
}

}  // namespace

// A path such as quests/rat.jsonc counts and templates/rat.jsonc doesn't. The test minds case.
bool ContentFile::IsFileOf(std::string_view assetPath) {
    return assetPath.ends_with(".jsonc") && !assetPath.starts_with("templates/") &&
           !assetPath.starts_with("stage/");
}

std::map<std::string, GameDatabase::Factory>& GameDatabase::Classes() {
    // Made at the first call, so that classes can be registered while static objects are still
    // being set up.
    static std::map<std::string, Factory> classes;
    return classes;
}

void GameDatabase::Load(const std::vector<ContentFile>& files, ContentReport& report) {
    // Set before anything is read, so that Lookup already works for assets in their
    // OnDatabaseRead.
    _instance = this;
    std::vector<ContentBinder::AssetReference> references;
    for (const ContentFile& file : files) {
        ContentNode root;
        ContentPlace place{file.Name, 0};
        std::string error;
        if (!ParseContent(file.Text, root, place.Line, error)) {
            report.Add(place, "{0}", error);
            continue;
        }
        ContentBinder binder(file.Name, report);
        LoadFile(root, binder);
        references.insert(references.end(), binder.References().begin(), binder.References().end());
    }
    // A file may refer to an asset in a later one, so this can't be checked during reading. The id
    // alone is looked up, whatever the class of the asset.
    for (const ContentBinder::AssetReference& reference : references)
        if (!_assetIdStrings.count(GameDatabaseAssetId(reference.Id)))
            report.Add(reference.Place, "there is no {0}", reference.Id);

    // Comes before the records are collected, so that what an asset completes here reaches the
    // rules.
    for (const auto& asset : _assets) asset->OnDatabaseRead();

    std::vector<const EngineData*> records;
    for (const AssetClass& assetClass : _classes)
        for (GameDatabaseAsset* asset : assetClass.List)
            for (const EngineData* record : asset->GetEngineData())
                if (record) records.push_back(record);
    EngineDataManager::Initialize(records, _assetIdStrings);
    Message::Loaded::Send(this, LogTag::Loading);
}

void GameDatabase::LoadFile(const ContentNode& root, ContentBinder& binder) {
    if (!root.IsObject()) return binder.Report(root, "an object of sections is missing");
    for (size_t index = 0; index < root.Values.size(); ++index) {
        const ContentNode& section = root.Values[index];
        const auto factory = Classes().find(root.Names[index]);
        if (factory == Classes().end() || !section.IsObject()) {
            binder.Report(section, "unknown section {0}", root.Names[index]);
            continue;
        }
        for (size_t entry = 0; entry < section.Values.size(); ++entry) {
            std::unique_ptr<GameDatabaseAsset> asset = factory->second();
            // LoadAsset needs the name, from which the text keys and the id are made by default.
            asset->SetAssetName(section.Names[entry]);
            LoadAsset(std::move(asset), section.Values[entry], binder);
        }
    }
}

void GameDatabase::LoadAsset(std::unique_ptr<GameDatabaseAsset> asset, const ContentNode& node,
                             ContentBinder& binder) {
    std::vector<GameDatabaseAsset::ContentPart> parts = asset->ContentParts();
    Common::MemberList members;
    for (const GameDatabaseAsset::ContentPart& part : parts) members.Add(part.Members);
    binder.ReadMembers(node, members);
    // Availability is itself one of the members, so it can be tested only after reading. An asset
    // that isn't available leaves neither texts nor an id string in the database.
    if (!asset->Availability.IsAvailable()) return;
    // Texts give way to their keys before OnContentRead, so the asset finds keys in its members
    // there.
    for (const GameDatabaseAsset::ContentPart& part : parts)
        _texts.TakeFrom(asset->StringTablePrefix() + part.Path, part.Members);
    asset->OnContentRead();
    asset->Init();
    _assetIdStrings.emplace(asset->AssetId(), asset->AssetIdString());

    const GameDatabaseAsset& added = *asset;
    const std::type_index type = typeid(added);
    auto assetClass = std::find_if(_classes.begin(), _classes.end(),
                                   [&](const AssetClass& known) { return known.Type == type; });
    // A new group gets this asset at once, since an empty list holds no duplicate. The derived
    // lookups count on a front element.
    if (assetClass == _classes.end()) assetClass = _classes.insert(_classes.end(), {type, {}});
    const auto place = PlaceOfId(assetClass->List, asset->AssetId());
    // The first asset of a class and id stays, and the later one is destroyed on return.
    if (place != assetClass->List.end() && (*place)->AssetId() == asset->AssetId())
        return binder.Report(node, "Duplicate assets found of type: {0}, id: {1}", added.GetSavedClass().Name,
                             asset->AssetIdString());
    binder.SetPlaceOf(asset.get(), node);
    assetClass->List.insert(place, asset.get());
    _assets.push_back(std::move(asset));
}

const GameDatabase::Assets& GameDatabase::AssetsOf(std::type_index type) const {
    static const Assets none;
    for (const AssetClass& assetClass : _classes)
        if (assetClass.Type == type) return assetClass.List;
    return none;
}

GameDatabaseAsset* GameDatabase::Find(std::type_index type, GameDatabaseAssetId assetId) const {
    const Assets& assets = AssetsOf(type);
    const auto place = PlaceOfId(assets, assetId);
    const bool isFound =
        assetId != GameDatabaseAssetId::Invalid && place != assets.end() && (*place)->AssetId() == assetId;
    return isFound ? *place : nullptr;
}

std::string GameDatabase::LookupAssetIdString(GameDatabaseAssetId assetId) const {
    if (assetId == GameDatabaseAssetId::Invalid) return "<INVALID>";
    const auto found = _assetIdStrings.find(assetId);
    return found == _assetIdStrings.end() ? "" : found->second;
}

}  // namespace Veskaran::QuorvelEngine
