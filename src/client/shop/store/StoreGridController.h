#pragma once

#include "client/shop/store/StoreFacts.h"
#include "client/shop/store/StoreLayout.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class StoreGridItem;

// The entries of one category, as a field of cells that scrolls sideways.
class StoreGridController : public Vantle::SceneBehaviour {
public:
    // Whether a gamepad moves the selection.
    bool InputEnabled = true;

    void PopulateGrid(const StoreItems& storeItems, const StoreCategoryAsset& category);
    void ClearGrid();
    void ShowItems();
    void HideItems();
    // Back to its start.
    void RepositionGrid() const;
    // Marks the entry's cell and brings it into view, at once or gliding.
    void SetSelected(const StoreItemPtr& storeItem, bool snapToPosition);
    // The entry that now lies where the marked one was, or else the last.
    StoreItemPtr ItemAtLastPlace() const;

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    struct Arrow {
        Vantle::WeakReference<Vantle::UIButton> Button;
        bool IsShowing = false;

        void Show(bool show);
    };

    const Vantle::Prefab& TemplateFor(StoreCellSize size) const;
    // Whether a page that begins there would begin with half a cell.
    bool CutsCell(int column) const;
    void FillLastPage();
    // Wherever the player stops scrolling, the page begins with whole cells.
    void Settle();
    void ScrollLeft() { ScrollBy(_autoScrollAmount); }
    void ScrollRight() { ScrollBy(-_autoScrollAmount); }
    void ScrollBy(float amount) const;
    // The scroll that brings a cell wholly into view.
    float AmountItemOffPanel(const GridArea& cell) const;
    Vantle::Routine MoveToSelection(bool snap);
    void UpdateScrollArrows();
    void CheckControllerMovement();
    void SelectDirection(int columnStep, int rowStep) const;

    Vantle::Prefab _gridItem1x1, _gridItem2x2, _gridItem4x2, _gridItem2x4, _gridItem4x4;
    Vantle::WeakReference<Vantle::UIScrollView> _scrollView;
    Vantle::WeakReference<Vantle::UIButton> _leftScroll, _rightScroll;
    float _unitSize = 112;  // from one column or row to the next
    float _autoScrollAmount = 448;

    std::vector<Vantle::WeakReference<StoreGridItem>> _gridItems;
    std::vector<GridArea> _areas;  // of the cells
    int _current = -1;
    GridArea _lastPlace;   // of the mark
    int _firstColumn = 0;  // of the page
    Arrow _left, _right;
    double _lastMove = -1;  // when the stick last moved the selection

    SAVED_RECORD(StoreGridController)
};

}  // namespace Veskaran::QuorvelVantle
