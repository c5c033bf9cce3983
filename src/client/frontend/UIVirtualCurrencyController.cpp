#include "client/frontend/UIVirtualCurrencyController.h"

#include <algorithm>

#include "client/audio/FMODAudioSource.h"
#include "client/frontend/FrontendManager.h"
#include "client/fx/ParticleBehaviours.h"
#include "client/fx/ParticleSystemController.h"
#include "client/hud/cards/counters/UICounter.h"
#include "client/session/MetaGame.h"
#include "services/account/Account.h"
#include "services/inventory/Inventory.h"
#include "shell/app/App.h"
#include "stage/ui/UISprite.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;

SAVED_MEMBERS(UIVirtualCurrencyController, CurrencyCode, _icon, _amount, _backing, _particlesTarget,
              _currencySpentParticlePrefab, _currencyAddedParticlePrefab, _currencyChangedAudio,
              _currencyAddedAudioParameter, _currencyAddedAudioMaxAmount)

void UIVirtualCurrencyController::OnStart() {
    if (!FrontendManager::HasInstance()) return SceneObject().SetActive(false);
    _controllers.push_back(this);
    for (Common::WeakEvent<>* event :
         {&Account::Current().EventLogin, &Account::Current().EventLogout,
          &Inventory::Events::VirtualCurrencyChanged, &Inventory::Events::LoadFailed})
        event->Add(this, &UIVirtualCurrencyController::OnVirtualCurrencyChanged);
    OnEnable();
}

// A change that nobody could see isn't played back.
void UIVirtualCurrencyController::OnEnable() {
    if (!std::ranges::count(_controllers, this)) return;
    if (const std::optional<int> balance = RefreshVisibility()) _amount->JumpValue(*balance);
}

void UIVirtualCurrencyController::OnDestroy() { std::erase(_controllers, this); }

void UIVirtualCurrencyController::OnNotice(const Notice& notice) {
    if (notice == "OnShow") _isSlidAway = false;
    if (notice == "OnHide") _isSlidAway = true;
}

std::optional<int> UIVirtualCurrencyController::RefreshVisibility() const {
    const Inventory* inventory = MetaGame::Instance()->Service<Inventory>();
    const bool isShown =
        inventory && inventory->IsVirtualCurrencySupported() && App::Instance()->IsGDPRCompliant();
    _icon->SceneObject().SetActive(isShown);
    _amount->SceneObject().SetActive(isShown);
    if (_backing) _backing->SetActive(isShown);
    return isShown ? std::optional(inventory->GetVirtualCurrency(CurrencyCode)) : std::nullopt;
}

void UIVirtualCurrencyController::OnVirtualCurrencyChanged() {
    const std::optional<int> balance = RefreshVisibility();
    if (!balance || !IsActiveAndEnabled()) return;
    if (*balance < _amount->Value() && IsOnScreen()) PlayCurrencySpentEffect();
    _amount->SetValue(*balance);
}

void UIVirtualCurrencyController::PlayCurrencyAddedEffect(std::string_view currencyCode,
                                                          const Vector3& position, int amountAdded) {
    for (UIVirtualCurrencyController* controller : _controllers)
        if (controller->CurrencyCode == currencyCode && controller->_currencyAddedParticlePrefab &&
            controller->IsOnScreen())
            return controller->PlayAddedEffect(position, amountAdded);
}

void UIVirtualCurrencyController::PlayAddedEffect(const Vector3& position, int amountAdded) {
    auto* effect = ParticleSystemController::Create(_currencyAddedParticlePrefab, &Transform());
    if (!effect) return;
    for (auto* attractor : effect->SceneObject().ComponentsBelow<ParticleLifetimeAttractor>())
        attractor->Target = &ParticlesTarget();
    effect->Transform().SetPosition(position);
    PlayWithSound(*effect, Clamp01(InverseLerp(0, float(_currencyAddedAudioMaxAmount), float(amountAdded))));
}

void UIVirtualCurrencyController::PlayCurrencySpentEffect() {
    constexpr float SpentSoundSize = 0.2f;
    if (auto* effect = ParticleSystemController::Create(_currencySpentParticlePrefab, &ParticlesTarget(), {}))
        PlayWithSound(*effect, SpentSoundSize);
}

void UIVirtualCurrencyController::PlayWithSound(ParticleSystemController& effect, float size) {
    const WeakReference<FMODAudioSource> sound =
        _currencyChangedAudio.Play(Transform(), _currencyAddedAudioParameter, size);
    effect.PlayOnceAndDestroy([sound](ParticleSystemController&) {
        if (sound) sound->Stop();
    });
}

Vantle::Transform& UIVirtualCurrencyController::ParticlesTarget() const {
    return _particlesTarget ? *_particlesTarget.Target() : _icon->Transform();
}

}  // namespace Veskaran::QuorvelVantle
