#include "client/creatures/HeroLightController.h"

#include "client/creatures/CreatureController.h"
#include "client/creatures/CreatureLocators.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/effects/SpecialStatusManager.h"
#include "stage/render/Light.h"
#include "stage/render/models/ModelRenderer.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

bool IsNightNow() { return BaseGame::Instance()->TurnManager()->CurrentPhase() == PhaseType::Night; }

}  // namespace

SAVED_MEMBERS(HeroLightLook, Color, Intensity, Range, Height)
SAVED_MEMBERS(HeroLightConfig, DayLight, NightLight, CorruptedLight, PhaseLerpTime, CorruptedLerpTime)
SAVED_MEMBERS(HeroLightController, Config)

void HeroLightController::Init(const CreatureController& view) {
    using Self = HeroLightController;
    _hero = view.Creature();
    _rootNode = view.Figure().Node(view.Locators().RootNode);
    _look = LookFor(IsNightNow());
    SetIntensity(view.LastActualAlpha());
    _messageRegister.Add<TurnManager::Message::DayPhaseStart>(this, &Self::OnDayPhaseStart);
    _messageRegister.Add<TurnManager::Message::NightPhaseStart>(this, &Self::OnNightPhaseStart);
    _messageRegister.Add<SpecialStatusManager::Message::CorruptedActiveChanged>(this,
                                                                                &Self::OnCorruptedChanged);
}

void HeroLightController::SetIntensity(float intensity) {
    _intensity = Vantle::Clamp01(intensity);
    Show();
}

void HeroLightController::OnCorruptedChanged(Creature* creature) {
    if (creature == _hero) LerpLight(IsNightNow(), Config.CorruptedLerpTime);
}

const HeroLightLook& HeroLightController::LookFor(bool isNight) const {
    if (_hero->HasActiveStatus(SpecialStatusType::Corrupted)) return Config.CorruptedLight;
    return isNight ? Config.NightLight : Config.DayLight;
}

void HeroLightController::LerpLight(bool isNight, float seconds) {
    const HeroLightLook& look = LookFor(isNight);
    Vantle::Tween::StopAll(this);
    Vantle::Tween::To(this, seconds)
        .Field(_look.Color, look.Color)
        .Field(_look.Intensity, look.Intensity)
        .Field(_look.Range, look.Range)
        .Field(_look.Height, look.Height)
        .OnUpdate([this] { Show(); });
}

// The light lunges and reels with the figure, at its own height.
void HeroLightController::OnLateUpdate() {
    if (_rootNode && _look.Intensity > 0)
        Transform().SetPosition(_rootNode->Position().WithY(Transform().Position().y));
}

void HeroLightController::Show() {
    auto& light = *SceneObject().Component<Vantle::Light>();
    light.Color = _look.Color;
    light.Intensity = _look.Intensity * _intensity;
    light.Range = _look.Range;
    light.SetEnabled(light.Intensity > 0);
    Transform().SetLocalPosition(Transform().LocalPosition().WithY(_look.Height));
}

}  // namespace Veskaran::QuorvelVantle
