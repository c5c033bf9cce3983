#pragma once

#include "common/core/SceneBehaviourSingleton.h"
#include "common/core/Time.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

// Counts the modal boxes that are up, and keeps the menus' current screen from listening behind them.
class ModalBoxes : public Common::SceneBehaviourSingleton<ModalBoxes> {
public:
    [[nodiscard]] Vantle::Hold Open() { return _open.Take(); }
    // Held by a box that lies over all the others.
    [[nodiscard]] Vantle::Hold Cover() { return _covers.Take(); }
    // Both answers still hold in the frame in which the last box has gone.
    bool AreBlocking() const;
    bool AreCovered() const;

private:
    void OnChanged(bool isAnyOpen);

    Vantle::HoldCounter _open{[this](bool isAnyOpen) { OnChanged(isAnyOpen); }};
    Vantle::HoldCounter _covers{[this](bool) { _lastCoveredFrame = Time::FrameCount(); }};
    int _lastChangedFrame = -1, _lastCoveredFrame = -1;
    Vantle::WeakReference<Vantle::SceneBehaviour> _disabledHost;
};

}  // namespace Veskaran::QuorvelVantle
