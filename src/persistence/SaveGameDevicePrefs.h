#pragma once

#include <map>

#include "persistence/SaveGameRuntime.h"

namespace Veskaran::VantleCommon {

// Keeps the values on this device, among the preferences, which the application writes to disk at the end of
// each frame. Main thread only.
class SaveGameDevicePrefs final : public SaveGameRuntime {
public:
    SaveGameDevicePrefs();

    void DumpData(SaveGameCategory category) const override;

protected:
    std::optional<std::string> Read(SaveGameCategory category, std::string_view key) const override;
    void Write(SaveGameCategory category, std::string_view key, std::string_view text) override;
    void Remove(SaveGameCategory category, std::string_view key) override;
    void RemoveAll(SaveGameCategory category) override;

private:
    static std::vector<std::string> LoadCategoryKeys(SaveGameCategory category);
    void UpdateCategoryKey(SaveGameCategory category, std::string_view key);

    // The keys that each category has ever had, in the order of their first use: preferences can't be listed.
    std::map<SaveGameCategory, std::vector<std::string>> _saveGameKeyLists;
};

}  // namespace Veskaran::VantleCommon
