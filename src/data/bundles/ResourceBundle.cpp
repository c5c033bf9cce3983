#include "data/bundles/ResourceBundle.h"

#include <algorithm>
#include <cctype>

#include "common/text/LetterCase.h"
#include "vantle/core/DataFolder.h"
#include "vantle/core/Workers.h"

namespace Veskaran::QuorvelEngine {

ResourceBundle::ResourceBundle(std::string name, BuildAvailability availability, std::filesystem::path file)
    : _name(std::move(name)), _availability(availability), _streamingFile(std::move(file)) {}

std::string ResourceBundle::AssetBundleName(std::string_view name) {
    return Common::ToLower(name) + ".vantle3d";
}

// The file from which the bundle comes.

std::filesystem::path ResourceBundle::CacheFile(const std::string& hash) const {
    const bool isHash = hash.size() == 32 && std::all_of(hash.begin(), hash.end(), [](unsigned char digit) {
                            return std::isxdigit(digit) != 0;
                        });
    if (!isHash) return {};
    return Vantle::DataFolder() / "DownloadedBundles" / Common::ToLower(hash) / AssetBundleName();
}

void ResourceBundle::InitCached(const std::string& hash, FilePtr openFile) {
    _refCount = 0;
    _cacheFile = CacheFile(hash);
    std::error_code error;
    _isCached = !_cacheFile.empty() && std::filesystem::is_regular_file(_cacheFile, error);
    if (!_file) _file = std::move(openFile);
}

// Opening and closing.

const BundleFile* ResourceBundle::LoadAssetBundle() {
    if (_opening.valid()) _file = std::exchange(_opening, {}).get();
    if (!_file) _file = BundleFile::Open(SourceFile());
    return _file.get();
}

std::shared_future<ResourceBundle::FilePtr> ResourceBundle::LoadAssetBundleAsync() {
    if (_opening.valid()) return _opening;
    if (_file) {
        std::promise<FilePtr> open;
        open.set_value(_file);
        return open.get_future().share();
    }
    return _opening = Vantle::StartWork(&BundleFile::Open, SourceFile()).share();
}

bool ResourceBundle::RemoveRefAndUnload(bool unloadAllLoadedObjects) {
    if (--_refCount != 0 || _opening.valid()) return false;
    UnloadAssetBundle(unloadAllLoadedObjects);
    return true;
}

void ResourceBundle::UnloadAssetBundle(bool unloadAllLoadedObjects) {
    if (!_file) return;
    _refCount = 0;
    _file = nullptr;
    if (unloadAllLoadedObjects) _loadedObjects.clear();
}

// Objects of the bundle.

ResourceBundle::Objects ResourceBundle::Read(const BundleFile& file, const BundleQuery& query,
                                             const ResourceKind& kind) {
    Objects objects;
    for (const std::string& path : file.Find(query)) {
        if (!kind.IsFileOf(path)) continue;
        std::optional<std::string> content = file.Read(path);
        std::shared_ptr<void> object = content ? kind.Read(path, std::move(*content)) : nullptr;
        if (!object) continue;
        objects.emplace_back(path, std::move(object));
        if (query.Scope == BundleScope::File) break;
    }
    return objects;
}

void ResourceBundle::Share(Objects& objects, const ResourceKind& kind) {
    for (auto& [path, object] : objects)
        object = _loadedObjects.try_emplace({&kind, path}, object).first->second;
}

ResourceBundle::Objects ResourceBundle::Load(const BundleQuery& query, const ResourceKind& kind) {
    const BundleFile* file = LoadAssetBundle();
    if (!file) return {};
    if (query.Scope == BundleScope::File)
        for (const std::string& path : file->Find(query))
            if (const auto loaded = _loadedObjects.find({&kind, path}); loaded != _loadedObjects.end())
                return {{path, loaded->second}};
    Objects objects = Read(*file, query, kind);
    Share(objects, kind);
    return objects;
}

}  // namespace Veskaran::QuorvelEngine
