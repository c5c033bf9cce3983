#pragma once

#include <functional>

#include "stage/templates/Component.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

class PhysicalDie;
class ToolTipController;
using DieList = std::vector<Vantle::WeakReference<PhysicalDie>>;

// A box of cells in which dice stand while they don't roll. Columns run towards +x, rows towards -z.
class DiceGrid : public Vantle::SceneBehaviour {
public:
    int RowCount = 3, ColumnCount = 3, LayerCount = 1;
    float PositionDuration = .3f;
    Vantle::EaseType EaseType = Vantle::EaseType::SineInOut;
    Vantle::Vector3 Size = Vantle::Vector3::One;
    Vantle::Quaternion UpRotation;
    float StealSpinDegreesPerSec = 180;

    std::function<void()> OnEmptiedAction;  // runs once
    bool IsPrevented = false;               // a hero's power has taken its dice
    bool EnableTooltip = false;

    const DieList& All() const { return _all; }
    int Count() const { return int(_all.size()); }
    bool IsEmpty() const { return _all.empty(); }
    // The most dice that it has held since it was reset.
    int CellsUsed() const { return _cellsUsed; }
    // Dice clash from the first on.
    int CellsEmptied() const { return _cellsUsed - Count(); }

    // Null where there is no such die. A die that is taken stays frozen and below the grid.
    PhysicalDie* Peek(int index) const;
    PhysicalDie* Pop() { return Remove(Count() - 1); }
    PhysicalDie* Remove(int index);
    DieList Pop(int count);

    // Into the next cell.
    virtual void PositionDie(PhysicalDie& die);
    void SnapDie(PhysicalDie& die);
    Vantle::Vector3 DiePosition(int index) const;
    void ClearAndReset();
    void ClearTooltip();

protected:
    void OnWake() override { _initialRotation = Transform().LocalRotation(); }
    void OnStart() override { ClearTooltip(); }
    void OnUpdate() override;

    void TweenDie(PhysicalDie& die, const Vantle::Vector3& localPosition);

private:
    Vantle::Quaternion DieRotation(const PhysicalDie& die) const;
    void Add(PhysicalDie& die);
    void SetUpTooltip(PhysicalDie& die);
    void TellOrigin(const PhysicalDie& die, ToolTipController& tooltip);

    DieList _all;
    int _cellsUsed = 0;
    bool _stealMode = false;
    Vantle::Quaternion _initialRotation;
    bool _tooltipInfoSet = false;
    std::string _origins;  // of its locked dice and of those that an item helps, one a line
    bool _areAllLocked = true;

    SAVED_RECORD(DiceGrid)
};

// The grid of a peril, in which each die goes to the symbol that it has matched.
class DicePerilsGrid : public DiceGrid {
public:
    void PositionDie(PhysicalDie& die) override;

protected:
    void OnLateUpdate() override;

private:
    Vantle::Vector3 PlaceOnSymbol(const PhysicalDie& die) const;

    Vantle::Vector2 _screen;
    bool _hasToFollow = false;
};

// The grids of one side.
struct GridSet {
    INNER_ENUM(GridType, int, None = -1, Hit, Block, Unresolved)

    Vantle::WeakReference<DiceGrid> Hit, Block, Unresolved, ExplodePool;
    Vantle::WeakReference<DicePerilsGrid> PerilsGrid;  // may be empty
    Vantle::WeakReference<Vantle::SceneObject> ResolveEffectFloor;

    DiceGrid& operator[](GridType type) const;
    void EnableTooltips(bool enabled) const;
    void ClearTooltips() const;
    void ClearDice() const;

private:
    std::vector<DiceGrid*> Grids() const;

    SAVED_RECORD(GridSet)
};

}  // namespace Veskaran::QuorvelVantle
