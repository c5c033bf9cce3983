#include "persistence/SavesAside.h"

#include "common/logging/Log.h"
#include "common/saving/JsonText.h"
#include "common/text/TextHash.h"
#include "common/util/Paths.h"
#include "persistence/SavedMatch.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::VantleCommon {

namespace {

// A shared folder may hold ids that are longer than a file's name may be.
std::string NameOfMatch(const std::string& id) {
    constexpr size_t MostBytes = 100;
    return id.size() <= MostBytes ? Common::MakeValidFileName(id) : std::to_string(Common::TextHash(id));
}

}  // namespace

bool KeepAside(SaveGameCategory category, const CategoryTexts& texts) {
    if (!texts.contains(SavedMatch::EngineKey)) return true;
    auto name = texts.find(SavedMatch::GameIdKey);
    if (name == texts.end()) name = texts.find(SavedMatch::SaveGameTimestampKey);
    const std::string match = name == texts.end() ? "" : "-" + NameOfMatch(name->second);
    const std::filesystem::path file = Vantle::DataFolder() / "aside" / (NameOf(category) + match + ".json");
    try {
        CategoryTexts content = texts;
        Vantle::ReplaceFile(file, Common::ToJson(content, Common::JsonLayout::Indented));
    } catch (const std::filesystem::filesystem_error& error) {
        Log::Error(LogTag::SaveGame, "{0}", error.what());
        return false;
    }
    Log::Warn(LogTag::SaveGame, "A saved match was put aside: {0}", file.string());
    return true;
}

}  // namespace Veskaran::VantleCommon
