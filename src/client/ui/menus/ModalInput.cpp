#include "client/ui/menus/ModalInput.h"

#include "common/core/Time.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

namespace {

int lastBoxClosedFrame = -1;
Vantle::WeakReference<Vantle::SceneBehaviour> disabledHost;

// The menus don't count who has switched their input off.
void OnBoxesChanged(bool isAnyOpen) {
    lastBoxClosedFrame = Time::FrameCount();
    if (isAnyOpen) disabledHost = dynamic_cast<Vantle::SceneBehaviour*>(Vantle::World::Find<IMenuHost>());
    if (auto* host = dynamic_cast<IMenuHost*>(disabledHost.Target())) host->SetInputEnabled(!isAnyOpen);
}

Vantle::HoldCounter openBoxes(&OnBoxesChanged);

}  // namespace

bool ModalInput::IsBlocking() { return openBoxes.IsHeld() || lastBoxClosedFrame == Time::FrameCount(); }

void ModalInput::Block() {
    if (_box) return;
    _box = openBoxes.Take();
    if (auto* gate = Vantle::World::Find<IPlayerGate>()) _player = gate->BlockAll();
}

void ModalInput::Release() {
    _box.Release();
    _player.Release();
}

}  // namespace Veskaran::QuorvelVantle
