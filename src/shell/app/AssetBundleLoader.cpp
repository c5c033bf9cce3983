#include "shell/app/AssetBundleLoader.h"

#include "common/core/Platform.h"
#include "common/text/Text.h"
#include "common/text/TextHash.h"
#include "vantle/core/DataFolder.h"
#include "vantle/core/Workers.h"

namespace Veskaran::VantleCommon {
namespace {

using namespace QuorvelEngine;

const char* PlatformSuffix() {
    switch (Common::Platform::PlatformType()) {
        case Common::PlatformType::Steam:
        case Common::PlatformType::DRMFree: return "_StandaloneLinux.vantle3d";
        case Common::PlatformType::iOS: return "_iPhone.vantle3d";
        case Common::PlatformType::Android: return "_Android.vantle3d";
        case Common::PlatformType::PS4: return "_PS4.vantle3d";
        default: return "_Default.vantle3d";
    }
}

}  // namespace

int32_t AssetBundleLoader::GenerateBundleId(std::string_view assetDir) {
    return Common::TextHash(Common::TrimEnd(assetDir, "/"));
}

std::string AssetBundleLoader::GenerateBundlePath(std::string_view assetDir) const {
    const std::string root =
        StreamingAssetsPath.empty() ? Vantle::ProgramFolder().string() : StreamingAssetsPath;
    const std::string file =
        Common::Format("AssetBundle_{0:X8}{1}", uint32_t(GenerateBundleId(assetDir)), PlatformSuffix());
    return Common::VantlePath::Combine(root, "AssetBundles", assetDir, file);
}

bool AssetBundleLoader::BundleExistsOnDisk(std::string_view assetDir) const {
    std::error_code error;
    return std::filesystem::is_regular_file(GenerateBundlePath(assetDir), error);
}

bool AssetBundleLoader::IsBundleLoaded(int32_t bundleId) const {
    const auto found = _bundles.find(bundleId);
    return found != _bundles.end() && found->second->Bundle;
}

Vantle::Routine AssetBundleLoader::Load(std::string assetPath, const ResourceKind* kind, Operation operation,
                                        bool addRef) {
    const std::filesystem::path path = assetPath;
    const std::string directory = path.parent_path(), name = path.filename();
    operation->BundleId = GenerateBundleId(directory);
    Info& entry = _bundles[operation->BundleId];
    if (!entry)
        entry = std::make_shared<AssetBundleInfo>(
            AssetBundleInfo{Vantle::StartWork(&BundleFile::Open, GenerateBundlePath(directory))});
    const Info info = entry;

    if (!info->Bundle) co_await OpenBundle(info, operation);
    if (info->Bundle && !operation->IsCancelled) {
        info->RefCount += addRef;
        co_await ReadAsset(info, name, kind, operation);
    }
    operation->IsDone = true;
}

// A bundle that can't be read, or that nobody waits for any more, is forgotten.
Vantle::Routine AssetBundleLoader::OpenBundle(Info info, Operation operation) {
    ++info->Waiting;
    do co_await Vantle::NextFrame();
    while (!operation->IsCancelled && !Vantle::IsDue(info->Opening));
    if (!operation->IsCancelled) info->Bundle = info->Opening.get();
    if (--info->Waiting == 0 && !info->Bundle) _bundles.erase(operation->BundleId);
}

Vantle::Routine AssetBundleLoader::ReadAsset(Info info, std::string name, const ResourceKind* kind,
                                             Operation operation) {
    if (!info->LoadedAssets.contains(name))
        info->LoadedAssets[name] = Vantle::StartWork([file = info->Bundle, name, kind] {
            return ResourceBundle::Read(*file, {BundleScope::File, name}, *kind);
        });
    const auto reading = info->LoadedAssets[name];
    co_await Vantle::Until([&] { return operation->IsCancelled || Vantle::IsDue(reading); });
    if (operation->IsCancelled) co_return;
    if (reading.get().empty())
        info->LoadedAssets.erase(name);
    else
        operation->Asset = reading.get().front().second;
}

void AssetBundleLoader::Unload(int32_t bundleId) {
    if (bundleId == 0 || !_bundles.contains(bundleId)) return;
    if (IsBundleLoaded(bundleId))
        UnloadImmediate(bundleId);
    else
        StartRoutine(UnloadDelayed(bundleId));
}

void AssetBundleLoader::UnloadImmediate(int32_t bundleId) {
    if (_bundles[bundleId]->RefCount-- == 1) _bundles.erase(bundleId);
}

Vantle::Routine AssetBundleLoader::UnloadDelayed(int32_t bundleId) {
    co_await Vantle::Until([&] { return !_bundles.contains(bundleId) || IsBundleLoaded(bundleId); });
    if (IsBundleLoaded(bundleId)) UnloadImmediate(bundleId);
}

}  // namespace Veskaran::VantleCommon
