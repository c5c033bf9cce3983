#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "persistence/SaveGameCategory.h"

namespace Veskaran::VantleCommon {

using CategoryTexts = std::map<std::string, std::string, std::less<>>;

// When the match in them was saved, in seconds since 1970. Without a match -1, and 0 for a time that is yet
// to come, which is from a clock that was wrong.
int64_t TimeOfMatch(const CategoryTexts& texts);

// Before the store gives up a match that it can't use, its texts go to a file of their own in the folder
// "aside" of the data folder, one for each match, which keeps its latest state. False when that fails.
bool KeepAside(SaveGameCategory category, const CategoryTexts& texts);

// The last that is fit, or nothing. After a month, only one that waits for its player still counts.
CategoryTexts FindAside(SaveGameCategory category, const std::function<bool(const CategoryTexts&)>& isFit);
void ForgetAside(SaveGameCategory category, const CategoryTexts& texts);

}  // namespace Veskaran::VantleCommon
