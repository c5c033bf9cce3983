#pragma once

#include "persistence/SaveGameRuntime.h"
#include "persistence/SavesAside.h"

namespace Veskaran::VantleCommon {

// Keeps the values on this device, among the preferences, which the application writes to disk at the end of
// each frame. Main thread only.
class SaveGameDevicePrefs : public SaveGameRuntime {
public:
    // All keys begin with the place.
    explicit SaveGameDevicePrefs(std::string place = "Quorvel");

    CategoryTexts TextsOf(SaveGameCategory category) const;

protected:
    std::optional<std::string> Read(SaveGameCategory category, std::string_view key) const override;
    void Write(SaveGameCategory category, std::string_view key, std::string_view text) override;
    void Add(SaveGameCategory category, std::string_view key, int amount) override;
    void Remove(SaveGameCategory category, std::string_view key) override;
    void RemoveAll(SaveGameCategory category) override;
    std::vector<std::string> Keys(SaveGameCategory category) const override;
    virtual void ListKey(SaveGameCategory category, std::string_view key) const;

private:
    std::string PlaceOf(SaveGameCategory category) const;
    std::string PlaceOf(SaveGameCategory category, std::string_view key) const;

    std::string _place;
};

}  // namespace Veskaran::VantleCommon
