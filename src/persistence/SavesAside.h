#pragma once

#include <map>
#include <string>

#include "persistence/SaveGameCategory.h"

namespace Veskaran::VantleCommon {

using CategoryTexts = std::map<std::string, std::string, std::less<>>;

// Before the store gives up a match that it can't use, its texts go to a file of their own in the folder
// "aside" of the data folder, one for each match. False when that fails.
bool KeepAside(SaveGameCategory category, const CategoryTexts& texts);

}  // namespace Veskaran::VantleCommon
