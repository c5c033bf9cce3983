/*
 * Maps each category and key to one preference, such as "Quorvel.Options.Language", and does the
 * storing for the operations of SaveGameRuntime. Beside the values, "Quorvel.Options" itself holds
 * a list of the category's keys, joined by ";". Writing and adding enter the key in that list
 * first, but finding the keys again relies on the stored preferences and not on the list.
 */
#include "persistence/SaveGameDevicePrefs.h"

#include <algorithm>

#include "common/text/Text.h"
#include "vantle/core/Preferences.h"

namespace Veskaran::VantleCommon {

using Vantle::Preferences;

// The place must be set before the checks, since they already read and write below it. Virtual
// calls made here reach this class's versions, not those of a class derived from it.
SaveGameDevicePrefs::SaveGameDevicePrefs(std::string place) : _place(std::move(place)) {
    for (const SaveGameCategory category : GetValues<SaveGameCategory>()) CheckVersion(category);
}

// The place of a category's list of keys.
std::string SaveGameDevicePrefs::PlaceOf(SaveGameCategory category) const {
    return _place + "." + NameOf(category);
}

std::string SaveGameDevicePrefs::PlaceOf(SaveGameCategory category, std::string_view key) const {
    return PlaceOf(category).append(".").append(key);
}

// The list has the keys that the category has ever had, in the order of their first use. Another game may
// list its own at the same time, so nothing depends on it.
void SaveGameDevicePrefs::ListKey(SaveGameCategory category, std::string_view key) const {
    const std::string list = Preferences::GetString(PlaceOf(category));
    // The parts are views into the list, which must outlive them.
    const std::vector<std::string_view> keys = Common::Split(list, ';');
    if (std::ranges::find(keys, key) != keys.end()) return;
    // The first key stands alone and later ones follow a ";", so "A" becomes "A;B".
    Preferences::SetString(PlaceOf(category), (list.empty() ? "" : list + ";").append(key));
}

std::optional<std::string> SaveGameDevicePrefs::Read(SaveGameCategory category, std::string_view key) const {
    const std::string place = PlaceOf(category, key);
    // Asking first keeps a stored empty text apart from a missing value.
    return Preferences::Has(place) ? std::optional(Preferences::GetString(place)) : std::nullopt;
}

void SaveGameDevicePrefs::Write(SaveGameCategory category, std::string_view key, std::string_view text) {
    ListKey(category, key);
    Preferences::SetString(PlaceOf(category, key), text);
}

void SaveGameDevicePrefs::Add(SaveGameCategory category, std::string_view key, int amount) {
    ListKey(category, key);
    Preferences::Add(PlaceOf(category, key), amount);
}

void SaveGameDevicePrefs::Remove(SaveGameCategory category, std::string_view key) {
    Preferences::Remove(PlaceOf(category, key));
}

void SaveGameDevicePrefs::RemoveAll(SaveGameCategory category) {
    for (const std::string& key : Keys(category)) Remove(category, key);
    // Removing single keys leaves the list as it is, so it goes separately.
    Preferences::Remove(PlaceOf(category));
}

CategoryTexts SaveGameDevicePrefs::TextsOf(SaveGameCategory category) const {
    CategoryTexts texts;
    for (const std::string& key : Keys(category)) texts.emplace(key, Read(category, key).value_or(""));
    return texts;
}

std::vector<std::string> SaveGameDevicePrefs::Keys(SaveGameCategory category) const {
    // The dot at the end keeps out the list itself and categories with longer names:
    // "Quorvel.Analytics." doesn't begin "Quorvel.AnalyticsEventCounts.Version".
    const std::string beginning = PlaceOf(category, "");
    std::vector<std::string> keys = Preferences::KeysFrom(beginning);
    for (std::string& key : keys) key.erase(0, beginning.size());
    return keys;
}

}  // namespace Veskaran::VantleCommon
