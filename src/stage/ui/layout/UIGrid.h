#pragma once

#include <vector>

#include "stage/ui/UIPivot.h"
#include "stage/ui/layout/UILayout.h"

namespace Vantle {

// The direction in which a line of cells runs.
ENUM(GridArrangement, int, Horizontal, Vertical)

// Puts its children at equal distances, in their order, whenever one comes or goes.
class UIGrid : public UILayout {
public:
    GridArrangement Arrangement = GridArrangement::Horizontal;
    int MaxPerLine = 0;  // 0 for one line
    Vector2 CellSize{100, 100};
    UIPivot Pivot = UIPivot::TopLeft;  // which of the cells' positions is this object's own
    bool HideInactive = true;          // whether inactive children take no cell

    void Reposition();

protected:
    virtual void ResetPosition(const std::vector<Vantle::Transform*>& children);
    void Arrange() override;

private:
    std::vector<Vantle::Transform*> Cells() const;

    std::vector<unsigned> _placed;  // the children's serials

    SAVED_RECORD(UIGrid)
};

}  // namespace Vantle
