#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;
class UICounter;

// The player's balance of one currency, with the effects of gaining and spending it.
class UIVirtualCurrencyController : public Vantle::SceneBehaviour {
public:
    std::string CurrencyCode;

    // The currency flies from a point of the interface to the first balance on the screen that shows it.
    static void PlayCurrencyAddedEffect(std::string_view currencyCode, const Vantle::Vector3& position,
                                        int amountAdded);
    void PlayCurrencySpentEffect();
    void OnVirtualCurrencyChanged();

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDestroy() override;
    void OnNotice(const Vantle::Notice& notice) override;

private:
    // Gives the balance, or nothing while the display is hidden.
    std::optional<int> RefreshVisibility() const;
    bool IsOnScreen() const { return IsActiveAndEnabled() && !_isSlidAway; }
    void PlayAddedEffect(const Vantle::Vector3& position, int amountAdded);
    void PlayWithSound(ParticleSystemController& effect, float size);
    Vantle::Transform& ParticlesTarget() const;

    Vantle::WeakReference<Vantle::UISprite> _icon;
    Vantle::WeakReference<UICounter> _amount;
    Vantle::WeakReference<Vantle::SceneObject> _backing;  // shown with the two, if there is one
    Vantle::WeakReference<Vantle::Transform> _particlesTarget;
    Vantle::Prefab _currencySpentParticlePrefab, _currencyAddedParticlePrefab;
    FMODAudioEvent _currencyChangedAudio;
    std::string _currencyAddedAudioParameter;
    int _currencyAddedAudioMaxAmount = 100;

    bool _isSlidAway = false;  // from "OnHide" to "OnShow"

    inline static std::vector<UIVirtualCurrencyController*> _controllers;  // in the order of their starts

    SAVED_RECORD(UIVirtualCurrencyController)
};

}  // namespace Veskaran::QuorvelVantle
