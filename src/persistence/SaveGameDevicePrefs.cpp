#include "persistence/SaveGameDevicePrefs.h"

#include <algorithm>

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
        const std::string keys = Preferences::GetString(GetDevicePrefsKey(category));
        if (!keys.empty())
            for (const std::string_view key : Common::Split(keys, ';'))
                _saveGameKeyLists[category].emplace_back(key);
        CheckVersion(category);
    }
}

std::optional<std::string> SaveGameDevicePrefs::Read(SaveGameCategory category, std::string_view key) const {
    const std::string place = GetDevicePrefsKey(category, key);
    return Preferences::Has(place) ? std::optional(Preferences::GetString(place)) : std::nullopt;
}

void SaveGameDevicePrefs::Write(SaveGameCategory category, std::string_view key, std::string_view text) {
    std::vector<std::string>& keys = _saveGameKeyLists[category];
    if (std::find(keys.begin(), keys.end(), key) == keys.end()) {
        keys.emplace_back(key);
        Preferences::SetString(GetDevicePrefsKey(category), Common::Join(";", keys));
    }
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
