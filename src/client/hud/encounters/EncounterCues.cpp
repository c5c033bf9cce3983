#include "client/hud/encounters/EncounterCues.h"

#include "client/board/camera/CameraManager.h"
#include "client/input/InputController.h"

namespace Veskaran::QuorvelVantle {

bool IsEncounterSeen() {
    return CameraManager::HasInstance() && CameraManager::Instance()->EncounterRenderingEnabled();
}

void PlayIfSeen(const FMODAudioEvent& sound) {
    if (IsEncounterSeen()) sound.PlayOneShot();
}

void Rumble(float left, float right) {
    VantleCommon::InputController::Instance()->Vibrate(left, right, 0.2f);
}

}  // namespace Veskaran::QuorvelVantle
