#pragma once

#include <optional>
#include <string>

#include "common/saving/Saved.h"

namespace Veskaran::VantleCommon {

// A developer's settings, from "dev_settings.json" in the data folder.
struct DevSettings {
    std::optional<std::string> SteamApiKey;
    std::optional<float> AnalyticsSampleRateMultiplier;
    bool AutomationEnabled = false;
    std::optional<float> Timescale;
    std::optional<std::string> SettingsOrigin;

    // Throws std::runtime_error for a file that is there and can't be read.
    static DevSettings FromDiskIfExists();
    // One line of JSON, with stars in place of the key.
    std::string Describe() const;

    SAVED_RECORD(DevSettings)
};

}  // namespace Veskaran::VantleCommon
