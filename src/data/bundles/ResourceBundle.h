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
    // Under which it lies in a folder: "gamedatabase.vantle3d".
    std::string AssetBundleName() const { return AssetBundleName(_name); }
    static std::string AssetBundleName(std::string_view name);

    // From now on the bundle is the download of that version, 32 hexadecimal digits, if the cache has it.
    // Nobody counts as its user any more. A download that is open already may be given along.
    void InitCached(const std::string& hash, FilePtr openFile = nullptr);
    bool IsCached() const { return _isCached; }
    // Where a download belongs. Empty for what can't be a version.
    std::filesystem::path CacheFile(const std::string& hash) const;

    bool IsOpen() const { return _file != nullptr; }
    // Opens it at once. Null when it can't be opened.
    const BundleFile* LoadAssetBundle();
    // Opens it on another thread, once for all who ask in the meantime.
    std::shared_future<FilePtr> LoadAssetBundleAsync();

    // The objects of one kind among the files asked for; of a single path only the first. They are read once
    // and then shared.
    Objects Load(const BundleQuery& query, const ResourceKind& kind);
    // What Load does with an open file, whoever has read some of its objects before.
    static Objects Read(const BundleFile& file, const BundleQuery& query, const ResourceKind& kind);
    // Shares newly read objects. Those that had been read before take their places.
    void Share(Objects& objects, const ResourceKind& kind);

    int RefCount() const { return _refCount; }
    int AddRef() { return ++_refCount; }
    // Whether that was the last user and the bundle has been closed. It stays open while it is being opened.
    bool RemoveRefAndUnload(bool unloadAllLoadedObjects);
    // Closes it. Its objects stay shared until they are unloaded too; whoever uses one keeps it anyway.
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
