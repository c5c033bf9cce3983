#pragma once

#include <vector>

#include "stage/ui/UIPivot.h"
#include "stage/ui/layout/UILayout.h"

namespace Vantle {

// Sets its active children below or beside each other, each as large as its widget is. Anchored children
// are left alone. A widget on this object is made to enclose them, which is how a note fits its text.
class UITable : public UILayout {
public:
    int Columns = 1;  // 0 for one row
    Vector2 Spacing;
    Vector2 Padding;
    Vector2 MinimumSize;
    UIPivot CellAlignment = UIPivot::Center;
    UIPivot Pivot = UIPivot::Center;  // of the whole; a widget's own holds instead

    // Puts the children at their places now, even if they have been moved.
    void Reposition();

protected:
    void Arrange() override;

private:
    std::vector<std::pair<unsigned, Vector2>> _placed;  // by the children's serials

    SAVED_RECORD(UITable)
};

}  // namespace Vantle
