#pragma once

#include "client/hud/cards/drops/DropContainer.h"

namespace Veskaran::QuorvelVantle {

// The hand itself: a card that is dropped here is put back, at the place where it is held.
class PlayerHandDropContainer : public DropContainer {
public:
    bool CanDrop(UICardController&) override { return true; }
    void OnDragEnter(UICardController& item) override;
    void OnDragExit(UICardController& item) override;
    void DropItem(UICardController& item) override;
};

}  // namespace Veskaran::QuorvelVantle
