/*
 * Makes a board tile a drop target by way of the adapters on the same object. OnDragEnter chooses
 * an adapter that accepts the card and marks the tile; CanDrop, GetRelativePose and DropItem then
 * rely on that choice, which stands until the next entry. A change on the tile therefore counts
 * only after NeedsRefresh has made the card leave and enter again.
 */
#include "client/hud/cards/drops/TileDropContainer.h"

#include <algorithm>

#include "client/board/highlights/TileHighlightController.h"
#include "client/board/tiles/TileController.h"
#include "client/hud/cards/drops/DropAdapters.h"
#include "client/match/PlayerInput.h"
#include "engine/board/Tile.h"
#include "stage/render/Camera.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

namespace {

// An empty optional takes the mark away.
void MarkDropTile(std::optional<TileHighlight> highlight) {
    if (auto* marks = Vantle::World::Find<TileHighlightController>()) marks->DropHighlight = highlight;
}

}  // namespace

QuorvelEngine::Tile* TileDropContainer::GetTile() const {
    return SceneObject().Component<TileController>()->Tile();
}

std::vector<IDropAdapter*> TileDropContainer::Adapters() const {
    std::vector<IDropAdapter*> adapters;
    for (const auto& component : SceneObject().Components())
        if (auto* adapter = dynamic_cast<IDropAdapter*>(component.get())) adapters.push_back(adapter);
    return adapters;
}

void TileDropContainer::OnDragEnter(UICardController& item) {
    _currentValidAdapter = nullptr;
    // Cleared even when no card may be played, or NeedsRefresh would go on reporting a change that
    // this entry has already met.
    for (IDropAdapter* adapter : Adapters()) adapter->ClearNeedsRefresh();
    if (!PlayerInput::Instance()->MayPlayCards()) return;
    // The first adapter in component order wins, and those after it are not asked.
    for (IDropAdapter* adapter : Adapters())
        if (!_currentValidAdapter && adapter->CanDrop(item)) _currentValidAdapter = adapter;
    MarkDropTile(TileHighlight{
        GetTile()->MapPos(), TileHighlightType::Card,
        _currentValidAdapter ? TileHighlightState::ValidSelected : TileHighlightState::Invalid});
}

void TileDropContainer::OnDragExit(UICardController&) { MarkDropTile(std::nullopt); }

// The right to play may have ended since the card entered, so it is asked for again; the adapter's
// own answer is not renewed.
bool TileDropContainer::CanDrop(UICardController&) {
    return TakesCards && _currentValidAdapter && PlayerInput::Instance()->MayPlayCards();
}

void TileDropContainer::DropItem(UICardController& item) {
    if (_currentValidAdapter) _currentValidAdapter->DropItem(item);
}

bool TileDropContainer::NeedsRefresh() const {
    return std::ranges::any_of(Adapters(), &IDropAdapter::DropNeedsRefresh);
}

PoseTransform TileDropContainer::GetRelativePose(const Vantle::Vector3&) const {
    using Vantle::Vector3;
    PoseTransform pose =
        _currentValidAdapter ? _currentValidAdapter->GetRelativePose() : PoseTransform::Identity;
    if (const Vantle::Camera* camera = Vantle::Camera::Main()) {
        const Vantle::Transform& eye = camera->Transform();
        const Vector3 behindEye = eye.Position() + eye.Rotation() * Vector3{0, 0, -1};
        pose.Rotation =
            pose.Rotation * Vantle::Quaternion::LookRotation(behindEye, eye.Rotation() * Vector3::Up);
    }
    return pose;
}

}  // namespace Veskaran::QuorvelVantle
