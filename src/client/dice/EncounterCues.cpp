#include "client/dice/EncounterCues.h"

#include "client/board/camera/CameraManager.h"
#include "client/fx/GameplayTime.h"
#include "client/input/InputController.h"
#include "engine/core/BaseGame.h"
#include "stage/input/Mouse.h"
#include "stage/input/Touches.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::BaseGame;

bool IsEncounterSeen() {
    return CameraManager::HasInstance() && CameraManager::Instance()->EncounterRenderingEnabled();
}

namespace {
float shareOfTime = 1;

bool IsUnseen() { return CameraManager::HasInstance() && !IsEncounterSeen(); }
}

float EncounterSeconds(float authored) {
    constexpr float UnseenShare = 0.04f;
    return authored * (IsUnseen() ? UnseenShare : shareOfTime);
}

Vantle::Hold HurryEncounter(const Vantle::Trackable& owner, float share) {
    shareOfTime = share;
    return Vantle::Hold(&owner, [] { shareOfTime = 1; });
}

bool IsEncounterPressed() {
    if (!IsEncounterSeen() || !BaseGame::HasInstance() || BaseGame::Instance()->IsPrologue()) return false;
    return Vantle::Mouse::WentDown() || !Vantle::Touches::All().empty() ||
           VantleCommon::InputController::Actions().Select().WasPressed();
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
