#include "persistence/SaveGameDevicePrefs.h"

#include <algorithm>

#include "common/logging/Log.h"
#include "common/text/Text.h"
#include "vantle/core/Preferences.h"

namespace Veskaran::VantleCommon {
namespace {

using Vantle::Preferences;

// Where a category's list of keys stands.
std::string GetDevicePrefsKey(SaveGameCategory category) { return "Quorvel." + NameOf(category); }

std::string GetDevicePrefsKey(SaveGameCategory category, std::string_view key) {
    return GetDevicePrefsKey(category).append(".").append(key);
}

}  // namespace

SaveGameDevicePrefs::SaveGameDevicePrefs() {
    for (const SaveGameCategory category : GetValues<SaveGameCategory>()) {
        _saveGameKeyLists[category] = LoadCategoryKeys(category);
        CheckVersion(category);
    }
}

std::vector<std::string> SaveGameDevicePrefs::LoadCategoryKeys(SaveGameCategory category) {
    const std::string list = Preferences::GetString(GetDevicePrefsKey(category));
    if (list.empty()) return {};
    const std::vector<std::string_view> keys = Common::Split(list, ';');
    return {keys.begin(), keys.end()};
}

void SaveGameDevicePrefs::UpdateCategoryKey(SaveGameCategory category, std::string_view key) {
    std::vector<std::string>& keys = _saveGameKeyLists[category];
    if (std::ranges::find(keys, key) != keys.end()) return;
    keys.emplace_back(key);
    Preferences::SetString(GetDevicePrefsKey(category), Common::Join(";", keys));
}

void SaveGameDevicePrefs::DumpData(SaveGameCategory category) const {
    for (const std::string& key : _saveGameKeyLists.at(category))
        Log::Trace("{0}.{1}: {2} bytes", category, key, Read(category, key).value_or("").size());
}

std::optional<std::string> SaveGameDevicePrefs::Read(SaveGameCategory category, std::string_view key) const {
    const std::string place = GetDevicePrefsKey(category, key);
    return Preferences::Has(place) ? std::optional(Preferences::GetString(place)) : std::nullopt;
}

void SaveGameDevicePrefs::Write(SaveGameCategory category, std::string_view key, std::string_view text) {
    UpdateCategoryKey(category, key);
    Preferences::SetString(GetDevicePrefsKey(category, key), text);
}

void SaveGameDevicePrefs::Remove(SaveGameCategory category, std::string_view key) {
    Preferences::Remove(GetDevicePrefsKey(category, key));
}

void SaveGameDevicePrefs::RemoveAll(SaveGameCategory category) {
    for (const std::string& key : _saveGameKeyLists[category]) Remove(category, key);
    _saveGameKeyLists[category].clear();
    Preferences::Remove(GetDevicePrefsKey(category));
}

}  // namespace Veskaran::VantleCommon
