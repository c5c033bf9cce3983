#include "data/bundles/InstallerManifest.h"

#include <algorithm>

#include "common/logging/Log.h"
#include "common/saving/JsonText.h"
#include "common/text/Text.h"
#include "data/bundles/BundleFile.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::QuorvelEngine {
namespace {

// FNV-1a in 128 bits. It tells versions apart; it is no signature.
std::string ContentHash(std::string_view bytes) {
    using Wide = unsigned __int128;
    constexpr Wide Prime = Wide(1) << 88 | 0x13B;
    Wide hash = Wide(0x6C62272E07BB0142) << 64 | 0x62B821756295C58D;
    for (const unsigned char byte : bytes) hash = (hash ^ byte) * Prime;
    return Common::Format("{0:x16}{1:x16}", uint64_t(hash >> 64), uint64_t(hash));
}

}  // namespace

SAVED_MEMBERS(InstallerManifest::Entry, Name, Hash, Size)
SAVED_MEMBERS(InstallerManifest, Entries)

InstallerManifest InstallerManifest::Describe(const std::filesystem::path& folder) {
    InstallerManifest manifest;
    for (const auto& file : std::filesystem::directory_iterator(folder))
        if (const auto description = BundleFile::Describe(file)) {
            const std::string bytes = Vantle::ReadFile(file).value_or("");
            manifest.Entries.push_back({description->Name, ContentHash(bytes), int64_t(bytes.size())});
        }
    std::ranges::sort(manifest.Entries, {}, &Entry::Name);
    return manifest;
}

std::optional<InstallerManifest> InstallerManifest::Read(const std::filesystem::path& file) {
    const std::optional<std::string> text = Vantle::ReadFile(file);
    InstallerManifest manifest;
    Common::ObjectRegion none;
    std::string error = "can't be read";
    if (text && Common::FromJson("{\"Entries\":" + *text + "}", manifest, none, error)) return manifest;
    Log::Error("{0}: {1}", file.string(), error);
    return std::nullopt;
}

std::string InstallerManifest::ToJsonText() const {
    std::vector<std::string> lines;
    for (const Entry& entry : Entries) lines.push_back("  " + Common::ToJson(entry));
    return "[\n" + Common::Join(",\n", lines) + "\n]\n";
}

}  // namespace Veskaran::QuorvelEngine
