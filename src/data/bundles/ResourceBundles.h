#pragma once

#include "data/bundles/ResourceBundleRequest.h"

namespace Veskaran::QuorvelEngine {

// Every bundle that this build and platform offer, by name. They lie in the folders "ResourceBundles" beside
// the program and in the data folder. Main thread only.
class ResourceBundles {
public:
    // In any letter case. Null when there is none.
    static ResourceBundle* LookupResourceBundle(std::string_view name);
    static std::vector<ResourceBundle*> AllResourceBundles();
    // Adds one, or puts it in the place of another with its name. One that isn't on offer is passed over.
    static void Register(std::unique_ptr<ResourceBundle> bundle);

    // Loading at once. A missing bundle has nothing to load. Others stay open until somebody unloads them.

    // The object of this class at a path without extension, or null.
    template <class T>
    static std::shared_ptr<T> Load(ResourceBundle* bundle, std::string_view path) {
        const auto objects = LoadObjects<T>(bundle, {BundleScope::File, std::string(path)});
        return objects.empty() ? nullptr : objects.front();
    }
    // All in a folder, in the order in which the bundle has them.
    template <class T>
    static std::vector<std::shared_ptr<T>> LoadAll(ResourceBundle* bundle, std::string_view folder,
                                                   bool includeSubFolders) {
        return LoadObjects<T>(bundle, QueryOfFolder(folder, includeSubFolders));
    }

    // Loading over several frames.

    template <class T>
    static std::shared_ptr<ResourceRequest<T>> LoadAllAsync(ResourceBundle& bundle) {
        return std::make_shared<ResourceRequest<T>>(bundle, BundleQuery());
    }
    template <class T>
    static std::shared_ptr<ResourceRequest<T>> LoadAsync(ResourceBundle& bundle, std::string_view path) {
        return std::make_shared<ResourceRequest<T>>(bundle,
                                                    BundleQuery{BundleScope::File, std::string(path)});
    }
    template <class T>
    static std::shared_ptr<ResourceRequest<T>> LoadAllAsync(ResourceBundle& bundle, std::string_view folder,
                                                            bool includeSubFolders) {
        return std::make_shared<ResourceRequest<T>>(bundle, QueryOfFolder(folder, includeSubFolders));
    }

private:
    static BundleQuery QueryOfFolder(std::string_view folder, bool includeSubFolders) {
        return {includeSubFolders ? BundleScope::FolderAndBelow : BundleScope::Folder, std::string(folder)};
    }
    template <class T>
    static std::vector<std::shared_ptr<T>> LoadObjects(ResourceBundle* bundle, const BundleQuery& query) {
        std::vector<std::shared_ptr<T>> objects;
        if (bundle)
            for (const auto& [path, object] : bundle->Load(query, ResourceKindOf<T>))
                objects.push_back(std::static_pointer_cast<T>(object));
        return objects;
    }
};

// A bundle that everybody knows by name: MapsBundle.Load<Texture>("Snow/Plains").
class KnownBundle {
public:
    constexpr explicit KnownBundle(std::string_view name) : _name(name) {}

    ResourceBundle* LookupResourceBundle() const { return ResourceBundles::LookupResourceBundle(_name); }
    template <class T>
    std::shared_ptr<T> Load(std::string_view path) const {
        return ResourceBundles::Load<T>(LookupResourceBundle(), path);
    }
    // A file as it is, by its whole path.
    std::optional<std::string> ReadFile(std::string_view assetPath) const;
    // Closes it and lets go of everything that was loaded from it.
    void Unload() const {
        if (ResourceBundle* bundle = LookupResourceBundle()) bundle->UnloadAssetBundle(true);
    }

private:
    std::string_view _name;
};

inline constexpr KnownBundle GameDatabaseBundle("GameDatabase");
inline constexpr KnownBundle MapsBundle("Maps");
inline constexpr KnownBundle UITextures("UITextures");

}  // namespace Veskaran::QuorvelEngine
