/*
 * Blends the sun, ambient colour and fog between the looks of the day's periods. A message of a
 * new period sets _wantedPeriod and starts Blend unless it is already running. Blend calls Show
 * each frame and goes on until the wanted period is reached; _period stays the starting look until
 * a blend's last step. Show finds the two looks, and LerpTimeOfDay writes the mix to the light and
 * the main camera's components, then tells listeners.
 */
#include "client/fx/TimeOfDay.h"

#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "stage/render/Camera.h"
#include "stage/render/Light.h"
#include "stage/render/look/Atmosphere.h"
#include "stage/render/post/PostProcessing.h"
#include "stage/ui/drawing/Picture.h"
#include "vantle/core/Clock.h"
#include "vantle/math/Scalars.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::CircadianPeriod;

SAVED_MEMBERS(TimeOfDayFogConfig, StartDistance, Density, HeightScale, Height, Color)
SAVED_MEMBERS(TimeOfDayConfig, AmbientColor, Grade, Fog, DirectionalLight)
SAVED_MEMBERS(TimeOfDay, TimeOfDayConfigs, LerpTime)

const Vantle::TexturePtr& TimeOfDayConfig::ChromaticaLookupTexture() {
    // Made at the first request and kept, so later changes to Grade don't reach it.
    if (!_lookup) _lookup = Grade.MakeLookupTexture();
    return _lookup;
}

void TimeOfDay::CheckFields(Vantle::FieldCheck& check) const {
    // ConfigOf uses the period's number as an index, so a missing entry would leave the last
    // period without a look.
    if (TimeOfDayConfigs.size() != size_t(CircadianPeriod::Count))
        check.Report("there must be a look for each of the {0} periods", int(CircadianPeriod::Count));
}

void TimeOfDay::InitSingletonInstance() {
    _messageRegister.Add<QuorvelEngine::TurnManager::Message::CircadianPeriodChanged>(
        this, &TimeOfDay::OnCircadianPeriodChanged);
    // These lights only hold values to blend between; left on, they would shine beside the one
    // created below.
    for (const TimeOfDayConfig* config : TimeOfDayConfigs)
        if (config && config->DirectionalLight) config->DirectionalLight->SetEnabled(false);
    _directionalLight =
        &Vantle::World::NewObject("Directional Light", &Transform()).AddComponent<Vantle::Light>();
    _directionalLight->Type = Vantle::LightType::Directional;
}

void TimeOfDay::OnStart() {
    // Messages are registered earlier, in InitSingletonInstance, so a blend may already be
    // running, and resetting its periods would disturb it.
    if (_isBlending) return;
    if (const auto* game = QuorvelEngine::BaseGame::Instance())
        _period = _wantedPeriod = game->TurnManager()->CircadianPeriod();
    // Both ends are the same period here, so 0 gives its plain look and listeners hear of it once.
    Show(_period, 0);
}

Vantle::Light* TimeOfDay::DirectionalLight() const { return _directionalLight; }

TimeOfDayConfig* TimeOfDay::ConfigOf(CircadianPeriod period) const {
    return size_t(period) < TimeOfDayConfigs.size() ? TimeOfDayConfigs[size_t(period)].Target() : nullptr;
}

void TimeOfDay::OnCircadianPeriodChanged(CircadianPeriod circadianPeriod) {
    // Only the latest wish is kept: of two changes during one blend, the first is never shown.
    _wantedPeriod = circadianPeriod;
    Vantle::Picture::UnloadUnused();  // such as the cards that were shown since
    if (!_isBlending) StartRoutine(Blend());
}

Vantle::Routine TimeOfDay::Blend() {
    constexpr float Hurry = 6;  // when the next change already waits, as at dusk after the last turn
    _isBlending = true;
    do {
        const CircadianPeriod to = _wantedPeriod;
        float elapsed = 0;
        // A LerpTime of 0 skips this loop, and with it the division, and goes straight to the
        // final look.
        while (elapsed < LerpTime) {
            _currentLerpTime = elapsed / LerpTime;
            Show(to, _currentLerpTime);
            co_await Vantle::NextFrame();
            // Checked each frame, so a blend speeds up midway: with 1.2 s of it left, a new change
            // cuts that to 0.2 s.
            const float speed = to == _wantedPeriod ? 1 : Hurry;
            elapsed += speed * Vantle::Clock::DeltaTime();
        }
        // The loop ends without showing the full value, so the end look is set exactly here,
        // before it becomes the start of the next blend.
        Show(to, 1);
        _period = to;
    } while (_period != _wantedPeriod);
    _isBlending = false;
}

void TimeOfDay::Show(CircadianPeriod to, float t) {
    // If either look is missing, nothing is changed or sent, though Blend still runs its time and
    // moves _period on.
    if (ConfigOf(_period) && ConfigOf(to))
        LerpTimeOfDay(*_directionalLight, *ConfigOf(_period), *ConfigOf(to), t);
}

void TimeOfDay::LerpTimeOfDay(Vantle::Light& light, TimeOfDayConfig& from, TimeOfDayConfig& to, float t) {
    t = Vantle::Clamp01(t);
    // Without both lights the sun stays as it is, while the rest still blends.
    if (from.DirectionalLight && to.DirectionalLight)
        LerpLight(light, *from.DirectionalLight, *to.DirectionalLight, t);
    if (const Vantle::Camera* camera = Vantle::Camera::Main()) {
        if (auto* atmosphere = camera->SceneObject().Component<Vantle::Atmosphere>())
            atmosphere->AmbientSky = Lerp(from.AmbientColor, to.AmbientColor, t);
        if (auto* effects = camera->SceneObject().Component<Vantle::PostProcessing>())
            LerpFog(effects->Profile.GlobalFog, from.Fog, to.Fog, t);
    }
    // Sent even when there is no main camera, so that listeners can blend their own parts by the
    // same t.
    Message::OnTimeOfDayChanged::Send(&from, &to, t);
}

void TimeOfDay::LerpLight(Vantle::Light& light, const Vantle::Light& from, const Vantle::Light& to, float t) {
    light.Color = Lerp(from.Color, to.Color, t);
    light.Intensity = Vantle::Lerp(from.Intensity, to.Intensity, t);
    light.Transform().SetPosition(Lerp(from.Transform().Position(), to.Transform().Position(), t));
    light.Transform().SetRotation(Slerp(from.Transform().Rotation(), to.Transform().Rotation(), t));
    // Masks can't be mixed by degrees, so layers lit by either light count: 1 and 2 give 3.
    light.CullingMask = from.CullingMask | to.CullingMask;
}

void TimeOfDay::LerpFog(Vantle::GlobalFogModel& fog, const TimeOfDayFogConfig& from,
                        const TimeOfDayFogConfig& to, float t) {
    fog.Settings = {.StartDistance = Vantle::Lerp(from.StartDistance, to.StartDistance, t),
                    .GlobalDensity = Vantle::Lerp(from.Density, to.Density, t),
                    .HeightScale = Vantle::Lerp(from.HeightScale, to.HeightScale, t),
                    .Height = Vantle::Lerp(from.Height, to.Height, t),
                    .GlobalFogColor = Lerp(from.Color, to.Color, t)};
}

}  // namespace Veskaran::QuorvelVantle
