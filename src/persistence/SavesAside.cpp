#include "persistence/SavesAside.h"

#include <algorithm>
#include <chrono>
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

fs::path FolderAside() { return Vantle::DataFolder() / "aside"; }

std::vector<std::pair<fs::file_time_type, fs::path>> NewestFirst(SaveGameCategory category) {
    std::vector<std::pair<fs::file_time_type, fs::path>> files;
    std::error_code gone;
    for (const fs::directory_entry& file : fs::directory_iterator(FolderAside(), gone))
        if (file.path().filename().native().starts_with(NameOf(category)))
            files.emplace_back(file.last_write_time(gone), file.path());
    std::ranges::sort(files, std::greater());
    return files;
}

// In a shared folder a match may change all the time, and would fill the disk. The latest stays whatever the
// clock says.
void RemoveOldest(const fs::path& latest, SaveGameCategory category) {
    constexpr size_t MostKept = 30;
    auto kept = NewestFirst(category);
    std::erase_if(kept, [&](const auto& file) { return file.second == latest; });
    std::error_code gone;
    for (size_t old = MostKept; old < kept.size(); ++old) fs::remove(kept[old].second, gone);
}

fs::path FileOf(SaveGameCategory category, const CategoryTexts& texts) {
    auto name = texts.find(SavedMatch::GameIdKey);
    if (name == texts.end()) name = texts.find(SavedMatch::SaveGameTimestampKey);
    const std::string match = name == texts.end() ? "" : "-" + NameOfMatch(name->second);
    return FolderAside() / (NameOf(category) + match + ".json");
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
    const fs::path file = FileOf(category, texts);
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

CategoryTexts FindAside(SaveGameCategory category, const std::function<bool(const CategoryTexts&)>& isFit) {
    const auto monthAgo = fs::file_time_type::clock::now() - std::chrono::hours(30 * 24);
    for (const auto& [time, file] : NewestFirst(category)) {
        const CategoryTexts texts = ReadAside(file);
        if ((time > monthAgo || texts.contains(SavedMatch::PlayerKey)) && isFit(texts)) return texts;
    }
    return {};
}

void ForgetAside(SaveGameCategory category, const CategoryTexts& texts) {
    std::error_code isntThere;
    fs::remove(FileOf(category, texts), isntThere);
}

}  // namespace Veskaran::VantleCommon
