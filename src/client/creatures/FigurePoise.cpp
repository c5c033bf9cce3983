#include "client/creatures/FigurePoise.h"

#include "client/board/MapController.h"
#include "client/creatures/animation/CreatureAnimator.h"
#include "client/fx/GameplayTime.h"
#include "engine/creatures/Creature.h"
#include "stage/render/Camera.h"
#include "stage/tween/SmoothDamp.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

float YawOf(const Vantle::Quaternion& rotation) {
    const Vantle::Vector3 forward = rotation * Vantle::Vector3::Forward;
    return std::atan2(forward.x, forward.z) * 180 / std::numbers::pi_v<float>;
}

}  // namespace

SAVED_MEMBERS(FigurePoise, TurnSeconds, RestTurnSeconds, RestDelay, RestSpread)

void FigurePoise::OnLateUpdate() {
    const auto& animator = *SceneObject().Component<CreatureAnimator>();
    const float seconds = GameplayTime::GameplayDeltaTime();
    const float viewYaw = YawOf(animator.RootMotionTransform().Rotation());
    const bool isActing = animator.IsMoving() || animator.Creature()->IsInCombat();
    const bool hasTurned = std::exchange(_viewYaw, viewYaw) != viewYaw && _yaw;
    // A figure that has turned to something goes on looking at it for as long as it gestures.
    if (isActing || hasTurned)
        _restingFor = 0;
    else if (animator.IsIn("Idle") || animator.IsIn("PowerActive"))
        _restingFor += seconds;

    const Vantle::Camera* camera = _facesCamera ? Vantle::Camera::Main() : nullptr;
    const bool rests = camera || _restingFor >= RestDelay;
    const float playerYaw = camera ? YawOf(camera->Transform().Rotation()) + 180
                                   : YawOf(MapController::Instance()->SeatRotation());
    const float target =
        rests ? playerYaw + std::clamp(Vantle::DeltaAngle(playerYaw, viewYaw), -RestSpread, RestSpread)
              : viewYaw;
    if (!_yaw)
        _yaw = target;
    else if (seconds > 0)
        _yaw = Vantle::SmoothDampAngle(*_yaw, target, _velocity, rests ? RestTurnSeconds : TurnSeconds,
                                       Vantle::NoSpeedLimit, seconds);
    Transform().SetRotation(Vantle::Quaternion::Euler(0, *_yaw, 0));
}

}  // namespace Veskaran::QuorvelVantle
