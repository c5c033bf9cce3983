#pragma once

#include "common/core/SceneBehaviourSingleton.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

// Counts the modal boxes that are up, and keeps the menus' current screen from listening behind them.
class ModalBoxes : public Common::SceneBehaviourSingleton<ModalBoxes> {
public:
    [[nodiscard]] Vantle::Hold Open() { return _open.Take(); }
    // Also in the frame in which the last one has gone.
    bool AreBlocking() const;

private:
    void OnChanged(bool isAnyOpen);

    Vantle::HoldCounter _open{[this](bool isAnyOpen) { OnChanged(isAnyOpen); }};
    int _lastChangedFrame = -1;
    Vantle::WeakReference<Vantle::SceneBehaviour> _disabledHost;
};

}  // namespace Veskaran::QuorvelVantle
