#pragma once

#include <string>

#include "persistence/SavesAside.h"

namespace Veskaran::VantleCommon {

// What a category holds on this device, and what another device has stored of it since.
struct SharedTexts {
    SaveGameCategory Category;
    CategoryTexts Own;
    // Changed or removed here since both were equal, with what both held of progress then.
    CategoryTexts Unsent;
    // Counted here since then.
    std::map<std::string, int, std::less<>> Counts;

    // What both hold from now on. A saved match stays whole: the later of two, while the other is kept aside.
    CategoryTexts MergeWith(const CategoryTexts& theirs) const;

    // Victories, acts and the like: of two numbers that were reached apart, the greater one counts.
    static bool CountsProgress(SaveGameCategory category);

private:
    CategoryTexts ChooseMatch(const CategoryTexts& theirs) const;
};

}  // namespace Veskaran::VantleCommon
