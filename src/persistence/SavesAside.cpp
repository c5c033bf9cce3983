#include "persistence/SavesAside.h"

#include <algorithm>
#include <ctime>
#include <vector>

#include "common/logging/Log.h"
#include "common/saving/JsonText.h"
#include "common/text/ParseNumber.h"
#include "common/text/TextHash.h"
#include "common/util/Paths.h"
#include "persistence/SavedMatch.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::VantleCommon {

namespace {

namespace fs = std::filesystem;

// A shared folder may hold ids that are longer than a file's name may be.
std::string NameOfMatch(const std::string& id) {
    constexpr size_t MostBytes = 100;
    return id.size() <= MostBytes ? Common::MakeValidFileName(id) : std::to_string(Common::TextHash(id));
}

// In a shared folder a match may change all the time, and would fill the disk. The latest stays whatever the
// clock says.
void RemoveOldest(const fs::path& latest, SaveGameCategory category) {
    constexpr size_t MostKept = 30;
    std::vector<std::pair<fs::file_time_type, fs::path>> kept;
    std::error_code gone;
    for (const fs::directory_entry& file : fs::directory_iterator(latest.parent_path(), gone))
        if (file.path() != latest && file.path().filename().native().starts_with(NameOf(category)))
            kept.emplace_back(file.last_write_time(gone), file.path());
    std::ranges::sort(kept, std::greater());
    for (size_t old = MostKept; old < kept.size(); ++old) fs::remove(kept[old].second, gone);
}

CategoryTexts ReadAside(const fs::path& file) {
    CategoryTexts texts;
    Common::ObjectRegion none;
    std::string error;
    Common::FromJson(Vantle::ReadFile(file).value_or(""), texts, none, error);
    return texts;
}

}  // namespace

int64_t TimeOfMatch(const CategoryTexts& texts) {
    if (!texts.contains(SavedMatch::EngineKey)) return -1;
    const auto text = texts.find(SavedMatch::SaveGameTimestampKey);
    const auto time = uint32_t(text == texts.end() ? 0 : Common::ParseNumber<int>(text->second).value_or(0));
    return time < std::time(nullptr) + 24 * 3600 ? time : 0;
}

bool KeepAside(SaveGameCategory category, const CategoryTexts& texts) {
    if (!texts.contains(SavedMatch::EngineKey)) return true;
    auto name = texts.find(SavedMatch::GameIdKey);
    if (name == texts.end()) name = texts.find(SavedMatch::SaveGameTimestampKey);
    const std::string match = name == texts.end() ? "" : "-" + NameOfMatch(name->second);
    const fs::path file = Vantle::DataFolder() / "aside" / (NameOf(category) + match + ".json");
    // A shared folder may have come back in an older state.
    if (TimeOfMatch(ReadAside(file)) > TimeOfMatch(texts)) return true;
    try {
        CategoryTexts content = texts;
        Vantle::ReplaceFile(file, Common::ToJson(content, Common::JsonLayout::Indented));
        RemoveOldest(file, category);
    } catch (const fs::filesystem_error& error) {
        Log::Error(LogTag::SaveGame, "{0}", error.what());
        return false;
    }
    Log::Warn(LogTag::SaveGame, "A saved match was put aside: {0}", file.string());
    return true;
}

}  // namespace Veskaran::VantleCommon
