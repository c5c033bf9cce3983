/*
 * Reads a developer's settings from a JSON file into a record and writes that record out as one
 * line that can be shown, with absent values as null; a missing file leaves the defaults, a bad
 * one throws.
 */
#include "shell/app/DevSettings.h"

#include <stdexcept>

#include "common/saving/JsonText.h"
#include "common/text/Text.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::VantleCommon {

SAVED_MEMBERS(DevSettings, SteamApiKey, AnalyticsSampleRateMultiplier, AutomationEnabled, Timescale,
              SettingsOrigin)

DevSettings DevSettings::FromDiskIfExists() {
    const std::filesystem::path file = Vantle::DataFolder() / "dev_settings.json";
    DevSettings settings;
    if (std::filesystem::exists(file)) {
        const std::optional<std::string> text = Vantle::ReadFile(file);
        Common::ObjectRegion none;
        std::string error = "can't be read";
        if (!text || !Common::FromJson(*text, settings, none, error))
            throw std::runtime_error(Common::Format("{0}: {1}", file.string(), error));
    }
    // Set after reading, so it replaces whatever the file holds for it, and names the path even
    // where no file exists.
    settings.SettingsOrigin = file.string();
    return settings;
}

std::string DevSettings::Describe() const {
    DevSettings shown = *this;
    // Only the copy is masked, and an absent key stays null.
    if (shown.SteamApiKey) shown.SteamApiKey = "********";
    // Each member by itself, since JSON text leaves the absent ones out.
    std::vector<std::string> pairs;
    for (const Common::MemberList::Member& member : Common::MembersOf(shown)) {
        Common::MemberList alone;
        alone.Add(*member.Name, {member.Address, *member.Type});
        const std::string object = Common::ToJson(alone);
        // The braces are cut off: {"AutomationEnabled":true} becomes "AutomationEnabled":true,
        // ready to be joined.
        pairs.push_back(object == "{}" ? '"' + *member.Name + "\":null"
                                       : object.substr(1, object.size() - 2));
    }
    return '{' + Common::Join(",", pairs) + '}';
}

}  // namespace Veskaran::VantleCommon
