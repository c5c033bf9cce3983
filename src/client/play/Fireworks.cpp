#include "client/play/Fireworks.h"

#include "client/board/camera/MapCameraController.h"
#include "client/fx/ParticleSystemController.h"
#include "common/core/Random.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(Fireworks, Rocket, Tints, Count, Interval, Spread)

Vantle::Routine Fireworks::Launch() {
    const auto within = [](float spread) { return Random::Range(-spread, spread); };
    for (int rocket = 0; rocket < Count && !Tints.empty(); ++rocket) {
        const Vantle::Vector3 offset{within(Spread.x), within(Spread.y),
                                     Random::Range(Spread.z / 3, Spread.z)};
        // Behind whoever the camera shows, so that nothing bursts in his face.
        const float yaw = MapCameraController::Instance()->Transform().Rotation().EulerAngles().y;
        const Vantle::Vector3 place = Vantle::Quaternion::Euler(0, yaw, 0) * offset;
        ParticleSystemController::PlayOnce(Rocket, &Transform(), place, Tints[size_t(rocket) % Tints.size()]);
        co_await Vantle::Seconds(Interval);
    }
}

}  // namespace Veskaran::QuorvelVantle
