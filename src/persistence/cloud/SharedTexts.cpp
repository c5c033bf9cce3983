#include "persistence/cloud/SharedTexts.h"

#include <algorithm>

#include "common/text/ParseNumber.h"
#include "persistence/SavedMatch.h"

namespace Veskaran::VantleCommon {
namespace {

std::optional<int> NumberOf(const CategoryTexts& texts, std::string_view key) {
    const auto found = texts.find(key);
    return found == texts.end() ? std::nullopt : Common::ParseNumber<int>(found->second);
}

}  // namespace

bool SharedTexts::CountsProgress(SaveGameCategory category) {
    return category == SaveGameCategory::PlayerStats || category == SaveGameCategory::UserStats ||
           category == SaveGameCategory::Tutorial;
}

CategoryTexts SharedTexts::MergeWith(const CategoryTexts& theirs) const {
    if (Category == SaveGameCategory::SavedGameState || Category == SaveGameCategory::SavedPrologueState)
        return Unsent.empty() ? theirs : ChooseMatch(theirs);
    CategoryTexts merged = theirs;
    for (const auto& [key, former] : Unsent) {
        const auto own = Own.find(key), their = theirs.find(key);
        // Then this device's is the later choice, whatever its number.
        const bool isOnlyOwnNew = their != theirs.end() && their->second == former;
        const std::optional<int> ownNumber = NumberOf(Own, key), theirNumber = NumberOf(theirs, key);
        if (own == Own.end())
            merged.erase(key);
        else if (const auto count = Counts.find(key); count != Counts.end())
            merged[key] = std::to_string(theirNumber.value_or(0) + count->second);
        else if (!CountsProgress(Category) || isOnlyOwnNew || !ownNumber || !theirNumber ||
                 *ownNumber > *theirNumber)
            merged[key] = own->second;
    }
    return merged;
}

// Whoever has ended his own match doesn't end theirs.
CategoryTexts SharedTexts::ChooseMatch(const CategoryTexts& theirs) const {
    const bool isOwnLater = TimeOfMatch(Own) >= TimeOfMatch(theirs);
    const CategoryTexts &kept = isOwnLater ? Own : theirs, &other = isOwnLater ? theirs : Own;
    const auto match = kept.find(SavedMatch::EngineKey);
    if (match == kept.end() || !std::ranges::count(other, *match)) KeepAside(Category, other);
    return kept;
}

}  // namespace Veskaran::VantleCommon
