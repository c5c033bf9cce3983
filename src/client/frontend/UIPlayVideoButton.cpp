#include "client/frontend/UIPlayVideoButton.h"

#include "assets/views/SoundAssets.h"
#include "client/fx/ParticleSystemController.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/session/PlayerSaveData.h"
#include "data/GameDatabase.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/events/PickCollider.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(UIPlayVideoButton, video, actRequiredUnlock, autoPlayOnUnlock, lockSprite,
              lockBreakParticleSystem, lockShakeAudio, lockBreakAudio, unlockShakeDuration,
              unlockShakeMagnitude)

const QuorvelEngine::VideoAsset* UIPlayVideoButton::Video() const {
    return QuorvelEngine::GameDatabase::Lookup<QuorvelEngine::VideoAsset>(video);
}

void UIPlayVideoButton::Setup(bool showUnlockAnim) {
    const bool hasLock = actRequiredUnlock != QuorvelEngine::PrologueAct::None;
    const bool isLocked =
        hasLock && !PlayerSaveData::Instance()->CheckPrologueActCompleted(actRequiredUnlock);
    const bool isUnlocking = hasLock && !isLocked && showUnlockAnim;
    Vantle::Tween::CompleteAll(lockSprite);
    lockSprite->SetEnabled(isLocked || isUnlocking);
    SetTakesInput(!isLocked);
    if (!isUnlocking) return;

    lockShakeAudio.PlayOneShot();
    Vantle::Tween::To(lockSprite, unlockShakeDuration)
        .ShakeRotation(Vantle::Vector3::One * unlockShakeMagnitude)
        .OwnedBy(this)
        .OnComplete([this] { BreakLock(); });
}

void UIPlayVideoButton::SetTakesInput(bool takesInput) {
    if (auto* collider = SceneObject().Component<Vantle::PickCollider>()) collider->SetEnabled(takesInput);
    if (auto* item = SceneObject().Component<UIControllerSelectionItem>()) item->SetEnabled(takesInput);
}

void UIPlayVideoButton::BreakLock() {
    lockSprite->SetEnabled(false);
    if (lockBreakParticleSystem) lockBreakParticleSystem->Play(true);
    lockBreakAudio.PlayOneShot();
}

}  // namespace Veskaran::QuorvelVantle
