/*
 * Keeps count of open boxes through holds and switches off what lies behind them. ModalInput takes
 * the holds for one box, and ModalBoxes turns the menu host's input off and on as its count
 * reports a change. A message's Cover adds a second hold, by which other boxes know to wait.
 */
#include "client/ui/menus/ModalInput.h"

#include "client/ui/menus/ModalBoxes.h"
#include "common/core/Time.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

// If the last box goes in frame 100, the answer is still yes in 100 and no from 101 on.
bool ModalBoxes::AreBlocking() const { return _open.IsHeld() || _lastChangedFrame == Time::FrameCount(); }
bool ModalBoxes::AreCovered() const { return _covers.IsHeld() || _lastCoveredFrame == Time::FrameCount(); }

// The menus don't count who has switched their input off.
void ModalBoxes::OnChanged(bool isAnyOpen) {
    _lastChangedFrame = Time::FrameCount();
    // The host is looked up on opening and remembered weakly, so closing switches on the same one,
    // or none if it has gone meanwhile.
    if (isAnyOpen) _disabledHost = dynamic_cast<Vantle::SceneBehaviour*>(Vantle::World::Find<IMenuHost>());
    if (auto* host = dynamic_cast<IMenuHost*>(_disabledHost.Target())) host->SetInputEnabled(!isAnyOpen);
}

bool ModalInput::IsBlocking() { return ModalBoxes::HasInstance() && ModalBoxes::Instance()->AreBlocking(); }
bool ModalInput::IsCovered() { return ModalBoxes::HasInstance() && ModalBoxes::Instance()->AreCovered(); }

void ModalInput::Block() {
    if (_box) return;
    _box = ModalBoxes::Instance()->Open();
    // Without a gate in the scene _player stays empty, and only the menus are blocked.
    if (auto* gate = Vantle::World::Find<IPlayerGate>()) _player = gate->BlockAll();
}

void ModalInput::Cover() {
    Block();
    if (!_cover) _cover = ModalBoxes::Instance()->Cover();
}

void ModalInput::Release() {
    _box.Release();
    _cover.Release();
    _player.Release();
}

}  // namespace Veskaran::QuorvelVantle
