#pragma once

#include "client/hud/cards/drops/DropContainer.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelVantle {

class IDropAdapter;

// A tile of the board as a target. Each kind of play on it is an adapter on the same object.
class TileDropContainer : public DropContainer {
public:
    bool TakesCards = true;  // scripts turn it off

    QuorvelEngine::Tile* GetTile() const;

    bool CanDrop(UICardController& item) override;
    bool DropRequiresConfirmation(UICardController&) const override { return true; }
    void OnDragEnter(UICardController& item) override;
    void OnDragExit(UICardController& item) override;
    void DropItem(UICardController& item) override;
    bool NeedsRefresh() const override;
    // The pose of the play that would be made, turned towards the camera.
    PoseTransform GetRelativePose(const Vantle::Vector3&) const override;

private:
    std::vector<IDropAdapter*> Adapters() const;

    IDropAdapter* _currentValidAdapter = nullptr;
};

}  // namespace Veskaran::QuorvelVantle
