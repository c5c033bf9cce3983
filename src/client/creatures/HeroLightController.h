#pragma once

#include "client/board/DayNightControllers.h"
#include "engine/Forward.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

class CreatureController;

struct HeroLightLook {
    Vantle::Color Color = Vantle::Color::White;
    float Intensity = 0, Range = 1, Height = 1;

    SAVED_RECORD(HeroLightLook)
};

struct HeroLightConfig {
    HeroLightLook DayLight, NightLight, CorruptedLight;
    float PhaseLerpTime = 2, CorruptedLerpTime = 0.1f;

    SAVED_RECORD(HeroLightConfig)
};

// Drives the light beside it, which goes with a hero: one look by day, one by night, and one for the
// corrupted.
class HeroLightController : public Vantle::SceneBehaviour, public IIntensityController {
public:
    HeroLightConfig Config;

    void Init(const CreatureController& view);
    float Intensity() const override { return _intensity; }
    void SetIntensity(float intensity) override;

private:
    void OnLateUpdate() override;
    void OnDayPhaseStart() { LerpLight(false, Config.PhaseLerpTime); }
    void OnNightPhaseStart() { LerpLight(true, Config.PhaseLerpTime); }
    void OnCorruptedChanged(QuorvelEngine::Creature* creature);
    const HeroLightLook& LookFor(bool isNight) const;
    void LerpLight(bool isNight, float seconds);
    void Show();

    const QuorvelEngine::Creature* _hero = nullptr;
    Vantle::WeakReference<Vantle::Transform> _rootNode;
    HeroLightLook _look;
    float _intensity = 1;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(HeroLightController)
};

}  // namespace Veskaran::QuorvelVantle
