/*
 * Runs a to-and-fro scale tween together with a particle effect; the tween itself records whether
 * it plays.
 */
#include "client/shop/unlocks/Beckoning.h"

#include "client/fx/ParticleSystemController.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(Beckoning, _particles, _scale, _seconds)

void Beckoning::Play(bool play) {
    if (play == IsPlaying()) return;
    if (play) {
        _pulse = Vantle::Tween::To(this, _seconds).Scale(_scale).Ease(Vantle::EaseType::SineInOut).PingPong();
        _particles->Play();
        return;
    }
    _pulse.Stop();
    // The tween may be stopped at any size on its way.
    Transform().SetLocalScale(Vantle::Vector3::One);
    if (_particles) _particles->StopAndClear();
}

}  // namespace Veskaran::QuorvelVantle
