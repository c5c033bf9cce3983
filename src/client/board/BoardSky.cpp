/*
 * Keeps the board's night darkness, clouds and declaration weather in step with the match. Phase
 * messages start a tween of one blend value, and each step of it is written to a global shader
 * parameter. Options messages rebuild the clouds, and declaration messages start and end a single
 * particle effect. The clouds come from the map asset that MapController holds, so without one
 * none are made.
 */
#include "client/board/BoardSky.h"

#include "assets/BoardAssets.h"
#include "assets/RuleAssets.h"
#include "client/board/MapController.h"
#include "client/board/ModelObjects.h"
#include "client/fx/ParticleSystemController.h"
#include "client/session/options/GraphicsSettings.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/king/KingsEffects.h"
#include "stage/render/shaders/Shader.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::KingsEffects;
using QuorvelEngine::TurnManager;

SAVED_MEMBERS(BoardSky, DayBlendDuration, NightBlendDuration)

void BoardSky::InitSingletonInstance() {
    _messageRegister.Add<ViewOptions::Message::Changed>(this, &BoardSky::OnViewOptionsChanged);
    _messageRegister.Add<TurnManager::Message::DayPhaseStart>(this, &BoardSky::DayBlend);
    _messageRegister.Add<TurnManager::Message::NightPhaseStart>(this, &BoardSky::NightBlend);
    _messageRegister.Add<KingsEffects::Message::BeginKingsDecNightPhaseSequence>(
        this, &BoardSky::OnBeginKingsDeclarationSequence);
    _messageRegister.Add<KingsEffects::Message::EndKingsDecNightPhaseSequence>(
        this, &BoardSky::OnEndKingsDeclarationSequence);
}

// The shader parameter is global and outlives this object, so it goes back to day here.
void BoardSky::DestroySingletonInstance() { ShowBlend(0); }

void BoardSky::OnStart() {
    // The period tells the hour. A new match is in its night phase until the first day has begun.
    const QuorvelEngine::BaseGame* game = QuorvelEngine::BaseGame::Instance();
    ShowBlend(game && game->TurnManager()->CircadianPeriod() >= QuorvelEngine::CircadianPeriod::Night1 ? 1
                                                                                                       : 0);
    SetupClouds(_cloudsEnabled);
}

void BoardSky::OnViewOptionsChanged(const QuorvelEngine::GraphicsOptions* preset) {
    // The same message carries other settings too, so the clouds are rebuilt only when their own
    // flag has changed.
    if (preset->EnableClouds != _cloudsEnabled) SetupClouds(preset->EnableClouds);
}

void BoardSky::SetupClouds(bool enabled) {
    // Emptying the list first lets this run again and again without one set of clouds piling on
    // another.
    for (Vantle::SceneObject* cloud : std::exchange(_clouds, {})) DestroyObject(cloud);
    _cloudsEnabled = enabled;
    const QuorvelEngine::MapAsset* map = MapController::Instance()->MapAsset();
    if (!enabled || !map) return;
    for (const std::string& path : map->CloudPrefabs)
        _clouds.emplace_back(Vantle::Prefab(path).Instantiate(&Transform()));
}

void BoardSky::BlendTo(float blend, float duration) {
    // Stops a running blend so that two tweens don't write the value in turn. The new one starts
    // from the value reached: a nightfall that breaks in at 0.4 goes from 0.4 to 1, over the full
    // duration.
    Vantle::Tween::StopAll(this);
    Vantle::Tween::To(this, duration).Value(_timeOfDayBlend, blend, [this](float now) { ShowBlend(now); });
}

void BoardSky::ShowBlend(float blend) {
    _timeOfDayBlend = blend;
    Vantle::Shader::Globals().SetFloat("_TimeOfDayBlend", blend);
}

void BoardSky::OnBeginKingsDeclarationSequence(const QuorvelEngine::KingsDeclarationInfo* kingsDecInfo) {
    using QuorvelEngine::KingsDeclarationAsset;
    const auto* asset =
        kingsDecInfo ? QuorvelEngine::GameDatabase::Lookup<KingsDeclarationAsset>(kingsDecInfo->AssetId)
                     : nullptr;
    // Leaves before the running weather is ended, so a declaration without particles doesn't
    // disturb it.
    if (!asset || asset->WeatherParticles.empty()) return;
    OnEndKingsDeclarationSequence();
    _kingsDecWeatherEffect =
        ParticleSystemController::Create(Vantle::Prefab(asset->WeatherParticles), &Transform());
    if (_kingsDecWeatherEffect) _kingsDecWeatherEffect->Play();
}

void BoardSky::OnEndKingsDeclarationSequence() {
    // The reference is cleared as it is read, so an end without a beginning, or a second end, does
    // nothing.
    if (ParticleSystemController* weather = std::exchange(_kingsDecWeatherEffect, nullptr))
        weather->StopAndDestroy();
}

}  // namespace Veskaran::QuorvelVantle
