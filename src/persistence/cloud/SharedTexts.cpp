#include "persistence/cloud/SharedTexts.h"

#include <algorithm>
#include <ctime>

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

// Whoever has ended his own match doesn't end theirs. A time that is yet to come is from a clock that was
// wrong.
CategoryTexts SharedTexts::ChooseMatch(const CategoryTexts& theirs) const {
    const int64_t tomorrow = std::time(nullptr) + 24 * 3600;
    const auto timeOf = [tomorrow](const CategoryTexts& texts) -> int64_t {
        if (!texts.contains(SavedMatch::EngineKey)) return -1;
        const auto time = uint32_t(NumberOf(texts, SavedMatch::SaveGameTimestampKey).value_or(0));
        return time < tomorrow ? time : 0;
    };
    const bool isOwnLater = timeOf(Own) >= timeOf(theirs);
    const CategoryTexts &kept = isOwnLater ? Own : theirs, &other = isOwnLater ? theirs : Own;
    const auto match = kept.find(SavedMatch::EngineKey);
    if (match == kept.end() || !std::ranges::count(other, *match)) KeepAside(Category, other);
    return kept;
}

}  // namespace Veskaran::VantleCommon
