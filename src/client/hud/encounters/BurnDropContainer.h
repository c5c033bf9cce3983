#pragma once

#include "client/hud/cards/drops/DropContainer.h"

namespace Veskaran::QuorvelVantle {

// Burns the cards that are dropped on the countdown beside it, while that runs.
class BurnDropContainer : public DropContainer {
public:
    PoseTransform DropPose;

    PoseTransform GetRelativePose(const Vantle::Vector3&) const override { return DropPose; }
    bool CanDrop(UICardController&) override { return IsBurning(); }
    void OnDragEnter(UICardController& item) override;
    void OnDragExit(UICardController& item) override;
    void DropItem(UICardController& item) override;
    bool NeedsRefresh() const override { return IsBurning() != _burndownWasBurning; }
    bool IsBurnArea() const override { return true; }

private:
    bool IsBurning() const;

    bool _burndownWasBurning = false;

    SAVED_RECORD(BurnDropContainer)
};

}  // namespace Veskaran::QuorvelVantle
