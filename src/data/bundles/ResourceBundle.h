#pragma once

#include <future>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "data/bundles/BundleFile.h"

namespace Veskaran::QuorvelEngine {

// How objects of one class are made from the files of a bundle. It may run on any thread.
struct ResourceKind {
    bool (*IsFileOf)(std::string_view assetPath);
    // Null for a file that is damaged.
    std::shared_ptr<void> (*Read)(const std::string& assetPath, std::string&& content);
};

// A class whose objects lie in bundles:
//     static bool IsFileOf(std::string_view assetPath);
//     static std::shared_ptr<T> Read(const std::string& assetPath, std::string content);
template <class T>
inline constexpr ResourceKind ResourceKindOf{
    &T::IsFileOf, [](const std::string& assetPath, std::string&& content) -> std::shared_ptr<void> {
        return T::Read(assetPath, std::move(content));
    }};

// Files that belong together, such as the game database or one creature's looks, packed into one file that is
// opened on demand. Everybody who uses the bundle shares its open file, the objects read from it and the
// count of users that keep it open. Main thread only.
class ResourceBundle {
public:
    // Objects with the paths of their files.
    using Objects = std::vector<std::pair<std::string, std::shared_ptr<void>>>;
    using FilePtr = std::shared_ptr<const BundleFile>;

    ResourceBundle(std::string name, BuildAvailability availability, std::filesystem::path file);

    const std::string& Name() const { return _name; }
    const BuildAvailability& Availability() const { return _availability; }
    // The name of the bundle's file: "gamedatabase.vantle3d".
    std::string AssetBundleName() const { return AssetBundleName(_name); }
    static std::string AssetBundleName(std::string_view name);

    // Changes over to a downloaded version of the bundle, if the cache has it. The hash has 32 hexadecimal
    // digits. The count of users begins anew. If the download is open already, its file may be given along.
    void InitCached(const std::string& hash, FilePtr openFile = nullptr);
    bool IsCached() const { return _isCached; }
    // The file of a downloaded version; empty if the hash can't be that of a version.
    std::filesystem::path CacheFile(const std::string& hash) const;

    bool IsOpen() const { return _file != nullptr; }
    // Opens it at once. Null when it can't be opened.
    const BundleFile* LoadAssetBundle();
    // Opens it on another thread, once for all who ask in the meantime.
    std::shared_future<FilePtr> LoadAssetBundleAsync();

    // The objects of one kind among the files asked for; of a single path only the first. They are read once
    // and then shared.
    Objects Load(const BundleQuery& query, const ResourceKind& kind);
    // Reads the objects from an open file, even if some of them have been read before.
    static Objects Read(const BundleFile& file, const BundleQuery& query, const ResourceKind& kind);
    // Shares newly read objects. In the list, those that had been read before take their places.
    void Share(Objects& objects, const ResourceKind& kind);

    int RefCount() const { return _refCount; }
    int AddRef() { return ++_refCount; }
    // Returns whether that was the last user and the bundle has been closed. It isn't closed while it is
    // being opened.
    bool RemoveRefAndUnload(bool unloadAllLoadedObjects);
    // Closes the bundle. Its objects stay shared unless they are unloaded too. An object that is in use stays
    // alive in any case.
    void UnloadAssetBundle(bool unloadAllLoadedObjects);

private:
    const std::filesystem::path& SourceFile() const { return _isCached ? _cacheFile : _streamingFile; }

    std::string _name;
    BuildAvailability _availability;
    std::filesystem::path _streamingFile;
    std::filesystem::path _cacheFile;
    bool _isCached = false;
    int _refCount = 0;
    FilePtr _file;
    std::shared_future<FilePtr> _opening;
    std::map<std::pair<const ResourceKind*, std::string>, std::shared_ptr<void>> _loadedObjects;
};

}  // namespace Veskaran::QuorvelEngine
