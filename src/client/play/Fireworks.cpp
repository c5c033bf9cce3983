#include "client/play/Fireworks.h"

#include "client/fx/ParticleSystemController.h"
#include "common/core/Random.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(Fireworks, Rocket, Tints, Count, Interval, Spread)

Vantle::Routine Fireworks::Launch() {
    const auto within = [](float spread) { return Random::Range(-spread, spread); };
    for (int rocket = 0; rocket < Count && !Tints.empty(); ++rocket) {
        const Vantle::Vector3 place{within(Spread.x), within(Spread.y), within(Spread.z)};
        ParticleSystemController::PlayOnce(Rocket, &Transform(), place, Tints[size_t(rocket) % Tints.size()]);
        co_await Vantle::Seconds(Interval);
    }
}

}  // namespace Veskaran::QuorvelVantle
