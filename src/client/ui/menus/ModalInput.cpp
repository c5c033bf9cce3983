#include "client/ui/menus/ModalInput.h"

#include "common/core/Time.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

namespace {

int lastBoxClosedFrame = -1;
Vantle::HoldCounter openBoxes([](bool) { lastBoxClosedFrame = Time::FrameCount(); });

Vantle::Hold DisableMenus() {
    auto* host = Vantle::World::Find<IMenuHost>();
    if (!host) return {};
    host->SetInputEnabled(false);
    return {dynamic_cast<Vantle::SceneBehaviour*>(host), [host] { host->SetInputEnabled(true); }};
}

}  // namespace

bool ModalInput::IsBlocking() { return openBoxes.IsHeld() || lastBoxClosedFrame == Time::FrameCount(); }

void ModalInput::Block() {
    if (_box) return;
    _box = openBoxes.Take();
    if (openBoxes.Count() == 1) _menus = DisableMenus();
}

void ModalInput::Release() {
    _box.Release();
    _menus.Release();
    _player.Release();
}

}  // namespace Veskaran::QuorvelVantle
