#pragma once

#include <map>
#include <memory>
#include <string>

#include "common/core/SceneBehaviourSingleton.h"
#include "common/util/Paths.h"
#include "data/bundles/ResourceBundle.h"

namespace Veskaran::VantleCommon {

// Loads assets by their path from the folder "AssetBundles" beside the program, where each directory of
// assets is one bundle. A bundle or asset is read once, however many ask for it.
class AssetBundleLoader : public Common::SceneBehaviourSingleton<AssetBundleLoader> {
public:
    // One load. It can be awaited, and its caller may let go of it at any time.
    struct AsyncOperation {
        std::shared_ptr<void> Asset;  // null when the load has failed
        int32_t BundleId = 0;
        bool IsDone = false;
        bool IsCancelled = false;

        void Cancel() { IsCancelled = true; }
        bool IsComplete() const { return IsDone; }
        template <class T>
        std::shared_ptr<T> As() const {
            return std::static_pointer_cast<T>(Asset);
        }
    };
    using Operation = std::shared_ptr<AsyncOperation>;

    // The path has no extension. Whoever adds a reference calls Unload for it.
    template <class T>
    Operation LoadAsync(std::string assetPath, bool addRef) {
        const auto operation = std::make_shared<AsyncOperation>();
        StartRoutine(Load(std::move(assetPath), &QuorvelEngine::ResourceKindOf<T>, operation, addRef));
        return operation;
    }
    template <class T>
    Operation LoadAsync(std::string_view path, std::string_view assetName, bool addRef) {
        return LoadAsync<T>(Common::VantlePath::Combine(path, assetName), addRef);
    }

    bool BundleExistsOnDisk(std::string_view assetDir) const;
    bool IsBundleLoaded(int32_t bundleId) const;
    // Gives one reference back, after the bundle's load if that is under way. Assets stay with their users.
    void Unload(int32_t bundleId);

    static int32_t GenerateBundleId(std::string_view assetDir);
    std::string GenerateBundlePath(std::string_view assetDir) const;

    // The folder in which "AssetBundles" lies; empty for the program's folder.
    std::string StreamingAssetsPath;

private:
    struct AssetBundleInfo {
        std::shared_future<QuorvelEngine::ResourceBundle::FilePtr> Opening;
        QuorvelEngine::ResourceBundle::FilePtr Bundle{};  // null while it is being opened
        int RefCount = 0;
        int Waiting = 0;  // loads that wait for it to open
        std::map<std::string, std::shared_future<QuorvelEngine::ResourceBundle::Objects>> LoadedAssets{};
    };
    using Info = std::shared_ptr<AssetBundleInfo>;

    Vantle::Routine Load(std::string assetPath, const QuorvelEngine::ResourceKind* kind, Operation operation,
                         bool addRef);
    Vantle::Routine OpenBundle(Info info, Operation operation);
    static Vantle::Routine ReadAsset(Info info, std::string name, const QuorvelEngine::ResourceKind* kind,
                                     Operation operation);
    void UnloadImmediate(int32_t bundleId);
    Vantle::Routine UnloadDelayed(int32_t bundleId);

    std::map<int32_t, Info> _bundles;
};

}  // namespace Veskaran::VantleCommon
