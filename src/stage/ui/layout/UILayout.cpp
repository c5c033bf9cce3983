/*
 * Keeps the list of enabled layouts and arranges them in rounds, until a round invalidates nothing
 * or the limit is reached.
 */
#include "stage/ui/layout/UILayout.h"

namespace Vantle {
namespace {

constexpr int MostRounds = 8;  // layouts that contradict each other never agree

std::vector<UILayout*> enabledLayouts;

}  // namespace

void UILayout::ArrangeAll() {
    // The flag is cleared before a round, so that an Invalidate during it brings another. The
    // inner loop goes by index because a layout enabled meanwhile may make the list grow.
    for (int round = 0; round < MostRounds && std::exchange(_isInvalid, false); ++round)
        for (size_t i = 0; i < enabledLayouts.size(); ++i) enabledLayouts[i]->Arrange();
}

void UILayout::OnEnable() {
    enabledLayouts.push_back(this);
    Invalidate();
}

void UILayout::OnDisable() {
    std::erase(enabledLayouts, this);
    Invalidate();
}

}  // namespace Vantle
