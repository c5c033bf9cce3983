#include "data/bundles/ResourceBundles.h"

#include <algorithm>

#include "common/core/CommandLine.h"
#include "common/text/LetterCase.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::QuorvelEngine {
namespace {

namespace fs = std::filesystem;

using Registry = std::vector<std::unique_ptr<ResourceBundle>>;

void Add(Registry& registry, std::unique_ptr<ResourceBundle> bundle) {
    if (!bundle->Availability().IsAvailable()) return;
    const auto known = std::ranges::find_if(
        registry, [&](const auto& other) { return Common::EqualsIgnoreCase(other->Name(), bundle->Name()); });
    if (known == registry.end())
        registry.push_back(std::move(bundle));
    else
        *known = std::move(bundle);
}

void AddFolder(Registry& registry, const fs::path& folder) {
    std::error_code error;
    std::vector<fs::path> files;
    for (fs::directory_iterator file(folder, error), end; !error && file != end; file.increment(error))
        files.push_back(file->path());
    std::sort(files.begin(), files.end());
    for (const fs::path& file : files)
        if (const auto description = BundleFile::Describe(file))
            Add(registry,
                std::make_unique<ResourceBundle>(description->Name, description->Availability, file));
}

// Authors see their changes without packing them: the folder that "-content" names, or "content" where the
// program is started from a source tree, takes the place of the game database's bundle.
Registry FindBundles() {
    Registry registry;
    AddFolder(registry, Vantle::ProgramFolder() / "ResourceBundles");
    AddFolder(registry, Vantle::DataFolder() / "ResourceBundles");
    const std::optional<std::string> named = Common::CommandLine::GetCommandLineArgString("-content");
    std::error_code error;
    // Others call a folder so, too.
    if (named || fs::exists("content/game.jsonc", error))
        Add(registry,
            std::make_unique<ResourceBundle>("GameDatabase", BuildAvailability(), named.value_or("content")));
    return registry;
}

Registry& Bundles() {
    static Registry registry = FindBundles();
    return registry;
}

}  // namespace

ResourceBundle* ResourceBundles::LookupResourceBundle(std::string_view name) {
    for (const auto& bundle : Bundles())
        if (Common::EqualsIgnoreCase(bundle->Name(), name)) return bundle.get();
    return nullptr;
}

std::vector<ResourceBundle*> ResourceBundles::AllResourceBundles() {
    std::vector<ResourceBundle*> all;
    for (const auto& bundle : Bundles()) all.push_back(bundle.get());
    return all;
}

void ResourceBundles::Register(std::unique_ptr<ResourceBundle> bundle) { Add(Bundles(), std::move(bundle)); }

std::optional<std::string> KnownBundle::ReadFile(std::string_view assetPath) const {
    ResourceBundle* bundle = LookupResourceBundle();
    const BundleFile* file = bundle ? bundle->LoadAssetBundle() : nullptr;
    return file ? file->Read(assetPath) : std::nullopt;
}

}  // namespace Veskaran::QuorvelEngine
