#pragma once

#include <map>
#include <string>

#include "persistence/SavesAside.h"

namespace Veskaran::VantleCommon {

// What this device has counted in a saved game that other devices count in as well: their sums would replace
// each other, so each adds what is its own. A write whose answer never came is known again by its signature.
// All of it stands among the preferences, where several programs may count at once.
class SharedCounts {
public:
    // The key of the latest writes' signatures in the saved game.
    static constexpr std::string_view SignaturesKey = "Signatures";

    explicit SharedCounts(std::string owner) : _owner(std::move(owner)) {}

    void Add(SaveGameCategory category, std::string_view key, int amount);
    // The value has been set: it is no longer a sum of what was counted.
    void Forget(SaveGameCategory category, std::string_view key);

    // What the saved game doesn't have yet, by key.
    std::map<std::string, int, std::less<>> Due(SaveGameCategory category) const;
    // To be called before texts with all that is due are written.
    void Sign(SaveGameCategory category, CategoryTexts& texts) const;
    // Takes note if the saved game, which holds these texts, has what was signed last.
    void Confirm(SaveGameCategory category, const CategoryTexts& texts) const;

private:
    std::string PlaceOf(std::string_view what, SaveGameCategory category, std::string_view key = "") const;

    std::string _owner;
};

}  // namespace Veskaran::VantleCommon
