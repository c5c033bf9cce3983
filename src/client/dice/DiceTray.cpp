/*
 * Fits a side's row of dice into a frame of the interface, anew in each late update. FollowFrame
 * first sets the tray's place, scale and length in die edges; from the length come the cells that
 * fit and the scale of the grids, which Place then moves there. ShareWords runs last, as it reads
 * where the dice now lie, and tells the captions which of them speaks for its neighbours.
 */
#include "client/dice/DiceTray.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "client/dice/DiceController.h"
#include "client/dice/DiceRoller.h"
#include "client/dice/DieCaption.h"
#include "client/dice/PhysicalDie.h"
#include "common/core/Time.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UIWidget.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Vector3;

namespace {

// The waiting grid's object must carry a RemoteDiceRoller with its CoveredGrid set, since neither
// is checked.
DiceGrid& CoveredGridOf(const GridSet& grids) {
    return *grids.Unresolved->SceneObject().Component<RemoteDiceRoller>()->CoveredGrid;
}

}  // namespace

SAVED_MEMBERS(DiceTray, Side, FrameTag, Pitch, FrameFill, PoolScale, PoolDistance, Agility)

void DiceTray::OnLateUpdate() {
    const DiceController* dice = DiceController::Find();
    if (!dice || !dice->GetSideCreature(Side)) return;
    FollowFrame();

    const GridSet& grids = dice->SideGridSet(Side);
    int hits = grids.Hit->CellsUsed(), resolved = hits + grids.Block->CellsUsed();
    DiceGrid& covered = CoveredGridOf(grids);
    // A length of 7.5 at a pitch of 1.25 holds 6 cells. With 5 resolved and 3 to come, tooMany is
    // 2.
    const int toCome = covered.Count() + grids.Unresolved->Count();
    // Emptied cells make room only where it is short.
    const int tooMany = std::max(resolved + toCome - int(_length / Pitch), 0);
    // Emptied hit cells give way first, and emptied block cells cover what is still lacking.
    const int lostHits = std::min(tooMany, grids.Hit->CellsEmptied());
    const int lostBlocks = std::min(tooMany - lostHits, grids.Block->CellsEmptied());
    hits -= lostHits;
    resolved -= lostHits + lostBlocks;
    // Shrinks just when the rest is still too long: 8 cells in that length give 7.5 / (1.25 * 8) =
    // .75. The max avoids a division by zero in an empty row.
    const float scale = std::min(1.f, _length / (Pitch * float(std::max(resolved + toCome, 1))));
    const float inwards = Side == QuorvelEngine::Side::Left ? 1 : -1;
    // The middle of a cell, measured from the tray's centre. On the left, cell 0 lies at .625 -
    // 3.75 = -3.125; the right side mirrors it.
    const auto cell = [&](int index, float size) {
        return Vector3::Right * (inwards * ((float(index) + .5f) * Pitch * size - _length / 2));
    };
    // A negative index pushes the grid out past the row's start by as many cells as were given up.
    // The blocks follow the same way behind the hits that are left.
    Place(*grids.Hit, cell(-lostHits, scale), scale);
    Place(*grids.Block, cell(hits - lostBlocks, scale), scale);
    Place(covered, cell(resolved, scale), scale);
    Place(*grids.Unresolved, cell(resolved + covered.Count(), scale), scale);
    Place(*grids.ExplodePool, cell(0, PoolScale).WithZ(PoolDistance), PoolScale);
    _isSettled = true;
    ShareWords(grids, scale);
}

// Words as small as such dice, or as their cells are in a small window, couldn't be read. Covered dice have
// one word for all anyway.
void DiceTray::ShareWords(const GridSet& grids, float scale) {
    constexpr float LeastScaleOfOwnWords = .85f;
    // Scale .9 at .9 pixels per unit makes .81, too small for words of their own.
    const bool haveOwnWords = scale * std::min(Vantle::UIRoot::PixelsPerUnit(), 1.f) >= LeastScaleOfOwnWords;
    std::vector<const DiceGrid*> sharing{&CoveredGridOf(grids)};
    // Put in front, so that _words follows the row: hits, blocks, covered. The grouping compares
    // neighbours in this order.
    if (!haveOwnWords) sharing.insert(sharing.begin(), {grids.Hit.Target(), grids.Block.Target()});
    _words.clear();
    for (const DiceGrid* grid : sharing)
        for (const PhysicalDie* die : grid->All())
            if (auto* word = die ? die->SceneObject().ComponentBelow<DieCaption>() : nullptr)
                _words.push_back(word);

    // Measured at the caption's parent, because SpeakForAll moves the caption itself.
    const auto placeOf = [&](size_t index) { return _words[index]->Transform().Parent()->Position(); };
    const float unit = Transform().WorldScale().x, cell = Pitch * unit, room = _length * unit;
    const float inwards = Side == QuorvelEngine::Side::Left ? 1 : -1;
    struct Group {
        DieCaption* Speaker;
        Vector3 Middle;
        float Width, Start;
    };
    std::vector<Group> groups;
    float total = 0;
    for (size_t first = 0, next = 0; first < _words.size(); first = next) {
        // Neighbours with the same word share one caption. A die that is still on its way keeps its own.
        const auto joins = [&](size_t index) {
            return _words[index]->Word() == _words[first]->Word() &&
                   Distance(placeOf(index), placeOf(index - 1)) < 1.5f * cell * scale;
        };
        for (next = first + 1; next < _words.size() && joins(next);) ++next;
        const Vector3 from = placeOf(first), to = placeOf(next - 1);
        // As wide as its dice, or as the word where that needs more.
        const float width =
            std::max(std::abs(to.x - from.x) + cell * scale, cell * _words[first]->CellsOfWord());
        groups.push_back({_words[first], (from + to) / 2, width, 0});
        total += width;
        for (size_t other = first + 1; other < next; ++other) _words[other]->LeaveToNeighbour();
    }

    // Each group stands as near to its dice as its neighbours and the tray's ends allow.
    const float middle = inwards * Transform().Position().x, squeeze = std::min(room / total, 1.f);
    float end = middle - room / 2;
    for (Group& group : groups) {
        group.Width *= squeeze;
        group.Start = std::max(inwards * group.Middle.x - group.Width / 2, end);
        end = group.Start + group.Width;
    }
    end = middle + room / 2;
    // The first pass pushes overlapping groups inwards, this one pushes them back from the far
    // end. In a room from -5 to 5, two groups of width 4 around 3 and 4 first start at 1 and 5,
    // then end up at -3 and 1.
    for (Group& group : groups | std::views::reverse) {
        end = group.Start = std::min(group.Start, end - group.Width);
        group.Speaker->SpeakForAll(group.Middle.WithX(inwards * (group.Start + group.Width / 2)),
                                   group.Width / cell);
    }
}

void DiceTray::FollowFrame() {
    // Looked up again when the frame is gone or inactive. With none found, the tray keeps its last
    // place and length.
    if (!_frame || !_frame->IsActiveAndEnabled()) {
        const Vantle::SceneObject* tagged = Vantle::World::FindByTag(FrameTag);
        _frame = tagged ? tagged->Component<Vantle::UIWidget>() : nullptr;
    }
    if (!_frame) return;
    const DiceController& dice = *DiceController::Instance();
    const auto corners = _frame->WorldCorners();
    const Vector3 from = dice.UIToDicePoint(corners[0], dice.SideGridSet(Side));
    const Vector3 to = dice.UIToDicePoint(corners[2], dice.SideGridSet(Side));
    const float edge = std::abs(to.z - from.z) * FrameFill;
    // A frame without height would make the scale zero and the length a division by zero.
    if (edge < 1e-3f) return;
    Transform().SetPosition(((from + to) / 2).WithY(Transform().Position().y));
    Transform().SetLocalScale(Vector3::One * edge);
    _length = std::abs(to.x - from.x) / edge;
}

bool DiceTray::Covers(const Vector3& point) const {
    const Vector3 place = Transform().InverseTransformPoint(point).Abs();
    // In the tray's space a die's edge is 1, so the frame's half height is .5 / FrameFill, about
    // .58.
    return place.x < _length / 2 && place.z < .5f / FrameFill;
}

void DiceTray::Place(DiceGrid& grid, const Vector3& firstCell, float scale) const {
    Vantle::Transform& transform = grid.Transform();
    // Jumps on the first layout after enabling and eases later. The exponent makes the pace
    // independent of the frame rate: at 60 frames a second, 1 - exp(-14 / 60) is about .21 of the
    // way.
    const float step = _isSettled ? 1 - std::exp(-Agility * Time::DeltaTime()) : 1;
    // Shifts the grid so that its die 0, not its origin, comes to lie on firstCell.
    const Vector3 origin = firstCell - transform.LocalRotation() * grid.DiePosition(0) * scale;
    transform.SetLocalPosition(Lerp(transform.LocalPosition(), origin, step));
    transform.SetLocalScale(Lerp(transform.LocalScale(), Vector3::One * scale, step));
}

}  // namespace Veskaran::QuorvelVantle
