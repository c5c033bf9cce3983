#include "client/hud/encounters/Burndown.h"

#include <cmath>
#include <numbers>

#include "client/audio/FMODAudioSource.h"
#include "client/board/camera/CameraManager.h"
#include "client/dice/EncounterCues.h"
#include "client/fx/ParticleSystemController.h"
#include "client/match/SendAndWait.h"
#include "client/ui/UILabel.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "common/core/Random.h"
#include "common/core/Time.h"
#include "engine/core/BaseGame.h"
#include "localisation/StringTable.h"
#include "stage/particles/ParticleSystem.h"
#include "stage/ui/controls/UIProgressBar.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

SAVED_MEMBERS(Burndown, BurnSystem, FireParticles, FireEmblem, Flames, ToolTipController, BurnAudio,
              RingRadius, RingRate, _timeBar, _timeLabel)

void Burndown::OnWake() {
    _messageRegister.Add<CameraManager::Message::EncounterRenderingActiveChanged>(
        this, &Burndown::OnEncounterRenderingActiveChanged);
    SetEffectsShown(false);
}

void Burndown::StartBurndown(float burndownDuration, Action onBurndownStarted, Action onBurndownComplete) {
    Abort();
    StartRoutine(
        BurndownCoroutine(burndownDuration, std::move(onBurndownStarted), std::move(onBurndownComplete)));
}

void Burndown::Abort() {
    StopAllRoutines();
    SetEffectsShown(false);
    _isBurning = false;
}

Vantle::Routine Burndown::BurndownCoroutine(float duration, Action onStarted, Action onComplete) {
    _isBurning = true;
    co_await SendAndWait<Message::PrepareToBurn>();

    BurnTimerEnabled = false;
    const auto started = SimpleTransaction::Create([self = Vantle::WeakReference(this), duration, onStarted] {
        if (!self || !self->_isBurning) return;
        self->BurnTimerEnabled = duration > 0;
        if (onStarted) onStarted();
    });
    Message::BurnStarted::Send(started, LogTag::GameplayVisualization);
    CompleteUnlessAccepted(started);
    Light();

    // The ring is gone a little before the end, so that its last embers die with the fire.
    constexpr float Afterglow = 2;
    const float ringSeconds = duration > Afterglow ? duration - Afterglow : duration;
    for (float elapsed = 0; _isBurning && (elapsed < duration || !BurnTimerEnabled);) {
        EmitRing(ringSeconds > 0 ? 1 - elapsed / ringSeconds : 1);
        ShowTimeLeft(duration - elapsed, duration);
        co_await Vantle::NextFrame();
        if (BurnTimerEnabled) elapsed += Time::DeltaTime();
    }
    SetEffectsShown(false);
    _isBurning = false;
    if (onComplete) onComplete();
}

void Burndown::SetFed(bool isFed) {
    constexpr float LastCardSeconds = 1.2f;
    if (std::exchange(_isFed, isFed) == isFed) return;
    After(isFed ? 0 : LastCardSeconds, [this] {
        if (FireEmblem->ActiveSelf()) SetEffectsShown(true);
    });
}

void Burndown::Light() {
    SetEffectsShown(true);
    if (BaseGame::Instance() && BaseGame::Instance()->LocalPlayerInEncounter()) Rumble(0.5f, 0.8f);
}

void Burndown::SetEffectsShown(bool isShown) {
    if (FireEmblem) FireEmblem->SetActive(isShown);
    const bool hasFlames = isShown && _isFed;
    if (FMODAudioSource* sound = hasFlames ? nullptr : std::exchange(_audioSource, nullptr)) sound->Stop();
    if (hasFlames && !_audioSource) _audioSource = BurnAudio.Play(Transform(), IsEncounterSeen() ? 1 : 0);
    if (Flames) Flames->SetActive(hasFlames);
    if (BurnSystem) BurnSystem->SceneObject().SetActive(hasFlames);
    if (FireParticles) hasFlames ? FireParticles->Play() : FireParticles->Stop();
    if (ToolTipController) ToolTipController->SetEnabled(hasFlames);
}

void Burndown::ShowTimeLeft(float secondsLeft, float duration) {
    if (!_timeBar) return;
    _timeBar->SceneObject().SetActive(duration > 0);
    if (duration <= 0) return;
    _timeBar->ShowValue(secondsLeft / duration);
    const int seconds = int(std::ceil(secondsLeft));
    if (std::exchange(_shownSeconds, seconds) != seconds)
        _timeLabel->SetPlayerText(StringTable::Text("COMBAT_SECONDS_LEFT", seconds));
}

// Anticlockwise from the top.
void Burndown::EmitRing(float share) {
    if (!BurnSystem || share <= 0) return;
    const int count = int(std::ceil(Time::DeltaTime() * RingRate * share));
    const size_t before = BurnSystem->Particles().size();
    BurnSystem->Emit(count);
    for (Vantle::Particle& ember : BurnSystem->Particles().subspan(before)) {
        const float angle = Random::Range(0.f, share * 2 * std::numbers::pi_v<float>);
        ember.Position = Vantle::Vector3(-std::sin(angle), std::cos(angle), 0) * RingRadius;
    }
}

void Burndown::OnEncounterRenderingActiveChanged(bool isActive) {
    if (_audioSource) _audioSource->SetVolume(isActive ? 1 : 0);
}

}  // namespace Veskaran::QuorvelVantle
