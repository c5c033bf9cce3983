#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class InventoryItemSlot;
class InventoryState;

// Beside an InventoryState, walks its tabs, pages and slots with the gamepad. While transmogrifying, the way
// down from the grid leads over the button, if that is enabled, into the pool.
class InventoryStateGridController : public Vantle::SceneBehaviour {
public:
    enum class Direction { Left, Right, Up, Down };

    static constexpr float GridMoveDelay = 0.17f;

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    void ReadDirections();
    void TryHighlight(Direction direction);
    void MoveInGrid(int current, Direction direction);
    void MoveInPool(int current, Direction direction);
    void LeaveButton(int column, Direction direction);
    // False when the button is disabled.
    bool MoveToButton();
    void MoveToPool(int index);
    void MoveToFootOfColumn(int column);
    // Null for one that is past the page or empty.
    InventoryItemSlot* GridSlot(int index) const;
    bool IsTransmogrifying() const;

    InventoryState* _invState = nullptr;
    double _lastMove = -1;
};

}  // namespace Veskaran::QuorvelVantle
