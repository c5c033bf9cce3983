#include "client/dice/EncounterCues.h"

#include "client/board/camera/CameraManager.h"
#include "client/input/InputController.h"

namespace Veskaran::QuorvelVantle {

bool IsEncounterSeen() {
    return CameraManager::HasInstance() && CameraManager::Instance()->EncounterRenderingEnabled();
}

float EncounterSeconds(float authored) {
    constexpr float UnseenShare = 0.1f;
    return IsEncounterSeen() || !CameraManager::HasInstance() ? authored : authored * UnseenShare;
}

void PlayIfSeen(const FMODAudioEvent& sound) {
    if (IsEncounterSeen()) sound.PlayOneShot();
}

void Rumble(float left, float right) {
    VantleCommon::InputController::Instance()->Vibrate(left, right, 0.2f);
}

}  // namespace Veskaran::QuorvelVantle
