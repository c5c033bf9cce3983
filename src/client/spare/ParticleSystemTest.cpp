/*
 * Creates the effect at wake-up, obeys a stop request in the update and draws three live readings,
 * all through one weak reference that is tested before each use.
 */
#include "client/spare/ParticleSystemTest.h"

#include "client/fx/ParticleSystemController.h"
#include "common/text/Format.h"
#include "vantle/ui/ImmediateGui.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(ParticleSystemTest, Controller, StopAndDestroy)

void ParticleSystemTest::OnWake() {
    _shown = ParticleSystemController::Create(Controller, &Transform());
    if (_shown) _shown->Play(true);
}

void ParticleSystemTest::OnUpdate() {
    // The exchange stands first so that the request is cleared even when there is no effect to
    // stop.
    if (std::exchange(StopAndDestroy, false) && _shown) _shown->StopAndDestroy();
}

void ParticleSystemTest::OnDrawGui(Vantle::ImmediateGui& gui) {
    if (!_shown) return;
    const std::string lines[] = {Common::Format("Particle Count: {0}", _shown->ParticleCount()),
                                 Common::Format("Is Alive: {0}", _shown->IsAlive()),
                                 Common::Format("Is Playing: {0}", _shown->IsPlaying())};
    // The rows start at y = 8, 32 and 56.
    for (float y = 8; const std::string& line : lines) {
        gui.Label({8, y, 300, 24}, line, Vantle::Color::White);
        y += 24;
    }
}

}  // namespace Veskaran::QuorvelVantle
