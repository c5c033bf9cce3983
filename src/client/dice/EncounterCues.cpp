#include "client/dice/EncounterCues.h"

#include "client/board/camera/CameraManager.h"
#include "client/fx/GameplayTime.h"
#include "client/input/InputController.h"

namespace Veskaran::QuorvelVantle {

bool IsEncounterSeen() {
    return CameraManager::HasInstance() && CameraManager::Instance()->EncounterRenderingEnabled();
}

namespace {
bool IsUnseen() { return CameraManager::HasInstance() && !IsEncounterSeen(); }
}

float EncounterSeconds(float authored) {
    constexpr float UnseenShare = 0.04f;
    return IsUnseen() ? authored * UnseenShare : authored;
}

int DiceHaste() {
    constexpr int Unseen = 8, UnseenAndHurried = 12;
    if (!IsUnseen()) return 1;
    return GameplayTime::Scale() > 1 ? UnseenAndHurried : Unseen;
}

void PlayIfSeen(const FMODAudioEvent& sound) {
    if (IsEncounterSeen()) sound.PlayOneShot();
}

void Rumble(float left, float right) {
    VantleCommon::InputController::Instance()->Vibrate(left, right, 0.2f);
}

}  // namespace Veskaran::QuorvelVantle
