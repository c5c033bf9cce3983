#include "client/dice/DiceGrid.h"

#include <algorithm>

#include "assets/DiceAssets.h"
#include "client/dice/DiceController.h"
#include "client/dice/EncounterCues.h"
#include "client/dice/EncounterParts.h"
#include "client/dice/PhysicalDie.h"
#include "client/session/economy/InventoryAssetToolTip.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "common/core/Time.h"
#include "engine/combat/DiceEnums.h"
#include "stage/ui/events/PickCollider.h"
#include "stage/window/Screen.h"
#include "vantle/math/Scalars.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Quaternion;
using Vantle::Tween;
using Vantle::Vector3;

SAVED_MEMBERS(DiceGrid, RowCount, ColumnCount, LayerCount, PositionDuration, EaseType, Size, UpRotation,
              StealSpinDegreesPerSec)
SAVED_MEMBERS(GridSet, Hit, Block, Unresolved, ExplodePool, PerilsGrid, ResolveEffectFloor)

PhysicalDie* DiceGrid::Peek(int index) const {
    return index >= 0 && index < Count() ? _all[size_t(index)].Target() : nullptr;
}

PhysicalDie* DiceGrid::Remove(int index) {
    if (index < 0 || index >= Count()) return nullptr;
    PhysicalDie* die = Peek(index);
    _all.erase(_all.begin() + index);
    if (IsEmpty() && OnEmptiedAction) std::exchange(OnEmptiedAction, nullptr)();
    return die;
}

DieList DiceGrid::Pop(int count) {
    DieList dice;
    while (!IsEmpty() && std::ssize(dice) < count) dice.push_back(Pop());
    return dice;
}

Vector3 DiceGrid::DiePosition(int index) const {
    const int columns = std::max(ColumnCount, 1), rows = std::max(RowCount, 1);
    const int layer = index / (rows * columns), cell = index % (rows * columns);
    return Size.Scaled({(float(cell % columns) + .5f) / float(columns) - .5f,
                        Vantle::Clamp01(float(layer) / float(std::max(LayerCount, 1))),
                        .5f - (float(cell / columns) + .5f) / float(rows)});
}

Quaternion DiceGrid::DieRotation(const PhysicalDie& die) const {
    return UpRotation * die.Rotation(die.Value());
}

void DiceGrid::PositionDie(PhysicalDie& die) {
    TweenDie(die, DiePosition(Count()));
    _stealMode |= die.ResolutionData.Resolution == QuorvelEngine::DiceResolution::Stolen;
}

void DiceGrid::TweenDie(PhysicalDie& die, const Vector3& localPosition) {
    Add(die);
    Tween::To(die.Transform(), EncounterSeconds(PositionDuration))
        .LocalPosition(localPosition)
        .LocalRotation(DieRotation(die))
        .Scale(1)
        .Ease(EaseType);
}

void DiceGrid::SnapDie(PhysicalDie& die) {
    const Vector3 position = DiePosition(Count());
    Add(die);
    die.Transform().SetLocalRotation(DieRotation(die));
    die.Transform().SetLocalPosition(position);
    die.Transform().SetLocalScale(Vector3::One);
}

void DiceGrid::Add(PhysicalDie& die) {
    Tween::StopAll(die.Transform());
    die.SetFrozen(true);
    die.Transform().SetParentKeepingPose(&Transform());
    _all.push_back(&die);
    _cellsUsed = std::max(_cellsUsed, Count());
    SetUpTooltip(die);
}

void DiceGrid::OnUpdate() {
    if (!_stealMode) return;
    const Quaternion step =
        Quaternion::AngleAxis(StealSpinDegreesPerSec * Time::DeltaTime(), Vector3::Forward);
    Transform().SetLocalRotation((Transform().LocalRotation() * step).Normalized());
}

void DiceGrid::ClearAndReset() {
    for (PhysicalDie* die : Pop(Count()))
        if (die) die->RemoveInstant();
    if (std::exchange(_stealMode, false)) Transform().SetLocalRotation(_initialRotation);
    _origins.clear();
    _areAllLocked = true;
    ClearTooltip();
    IsPrevented = false;
    _cellsUsed = 0;
}

// The tooltip names the skin of the first die, unless there are some to explain.
void DiceGrid::SetUpTooltip(PhysicalDie& die) {
    auto* tooltip = SceneObject().Component<ToolTipController>();
    const bool isExplained = tooltip && !die.Origin.empty();
    if (isExplained) TellOrigin(die, *tooltip);
    if (!isExplained && (!tooltip || !EnableTooltip || !die.DieAsset())) return ClearTooltip();
    if (_origins.empty() && !std::exchange(_tooltipInfoSet, true)) {
        tooltip->SetEnabled(true);
        InventoryAssetToolTip::Describe(*tooltip, *die.DieAsset());
    }
    if (auto* collider = die.SceneObject().Component<Vantle::PickCollider>()) collider->SetEnabled(true);
}

void DiceGrid::TellOrigin(const PhysicalDie& die, ToolTipController& tooltip) {
    if (!_origins.ends_with(die.Origin)) _origins += (_origins.empty() ? "" : "\n") + die.Origin;
    tooltip.SetEnabled(true);
    _areAllLocked &= die.ResolutionData.ResolveType == QuorvelEngine::RollResolveType::Locked;
    tooltip.UpdateToolTip(ToolTipController::GenericTemplate,
                          _areAllLocked ? "UI_DICE_LOCKED" : "UI_DICE_HELPED", _origins);
}

void DiceGrid::ClearTooltip() {
    if (!_origins.empty()) return;
    if (auto* tooltip = SceneObject().Component<ToolTipController>()) tooltip->SetEnabled(false);
    _tooltipInfoSet = false;
}

void DicePerilsGrid::PositionDie(PhysicalDie& die) {
    if (auto* symbols = Vantle::World::Find<IPerilSymbols>())
        symbols->PlayEffect(die.ResolutionData.ResolutionIndex, PositionDuration);
    TweenDie(die, PlaceOnSymbol(die));
}

Vector3 DicePerilsGrid::PlaceOnSymbol(const PhysicalDie& die) const {
    const int index = die.ResolutionData.ResolutionIndex;
    const auto* symbols = Vantle::World::Find<IPerilSymbols>();
    if (!symbols) return DiePosition(index);
    const DiceController& dice = *DiceController::Instance();
    return Transform().InverseTransformPoint(dice.UIToDicePoint(symbols->DiePlace(index), dice.LeftGridSet));
}

// In a window of another size the symbols move, when its first frame is laid out.
void DicePerilsGrid::OnLateUpdate() {
    const Vantle::Vector2 screen(float(Vantle::Screen::Width()), float(Vantle::Screen::Height()));
    if (std::exchange(_screen, screen) != screen) {
        _hasToFollow = true;
    } else if (std::exchange(_hasToFollow, false)) {
        for (const auto& die : DieList(All())) {
            if (die) Tween::CompleteAll(die->Transform());
            if (die) die->Transform().SetLocalPosition(PlaceOnSymbol(*die));
        }
    }
}

DiceGrid& GridSet::operator[](GridType type) const {
    if (type == GridType::Hit) return *Hit;
    return type == GridType::Block ? *Block : *Unresolved;
}

std::vector<DiceGrid*> GridSet::Grids() const {
    std::vector<DiceGrid*> grids{Hit, Block, Unresolved, ExplodePool, PerilsGrid.Target()};
    std::erase(grids, nullptr);
    return grids;
}

void GridSet::EnableTooltips(bool enabled) const {
    for (DiceGrid* grid : Grids()) grid->EnableTooltip = enabled;
}

void GridSet::ClearTooltips() const {
    for (DiceGrid* grid : Grids()) grid->ClearTooltip();
}

void GridSet::ClearDice() const {
    for (DiceGrid* grid : Grids()) grid->ClearAndReset();
    if (ResolveEffectFloor) ResolveEffectFloor->SetActive(false);
}

}  // namespace Veskaran::QuorvelVantle
