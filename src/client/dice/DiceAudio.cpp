/*
 * Plays a die's sounds in answer to notices: a collision sounds at once, while the start of a roll
 * starts a routine that waits until the die lies still. Both stay silent while the encounter isn't
 * seen. The Fall sound answers to no notice here and needs a call of PlayAudio.
 */
#include "client/dice/DiceAudio.h"

#include "client/dice/EncounterCues.h"
#include "stage/physics/Rigidbody.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(DiceAudio, _fallAudio, _hitAudio, _restAudio)

FMODAudioEvent& DiceAudio::EventOf(DiceAudioType audioType) {
    if (audioType == DiceAudioType::Fall) return _fallAudio;
    return audioType == DiceAudioType::Hit ? _hitAudio : _restAudio;
}

void DiceAudio::PlayAudio(DiceAudioType audioType) {
    constexpr float MaxVelocityForHitAudio = 10;
    const FMODAudioEvent& event = EventOf(audioType);
    const float speed = SceneObject().Component<Vantle::Rigidbody>()->Velocity().Length();
    // A parameter that was set wins over the speed, even for a hit. Without one, a hit at speed 5
    // sends 0.5, and from 10 upwards it is 1.
    if (!_parameterName.empty())
        event.PlayOneShot(1, _parameterName, _parameterValue);
    else if (audioType == DiceAudioType::Hit)
        event.PlayOneShot(1, "velocity", Vantle::Clamp01(speed / MaxVelocityForHitAudio));
    else
        event.Play(Transform());
}

void DiceAudio::SetAudio(DiceAudioType audioType, const FMODAudioEvent& audioEvent) {
    if (audioEvent.IsValid()) EventOf(audioType) = audioEvent;
}

void DiceAudio::SetAudioParameters(std::string parameter, float parameterValue) {
    _parameterName = std::move(parameter);
    _parameterValue = parameterValue;
}

void DiceAudio::OnNotice(const Vantle::Notice& notice) {
    if (notice == "OnCollisionEnter" && IsEncounterSeen()) PlayAudio(DiceAudioType::Hit);
    if (notice == "OnStartRoll") StartRoutine(WaitForRest());
}

Vantle::Routine DiceAudio::WaitForRest() {
    // A kinematic body isn't moved by forces and might not fall asleep, so it counts as resting.
    const auto* body = SceneObject().Component<Vantle::Rigidbody>();
    while (!body->IsSleeping() && !body->IsKinematic) co_await Vantle::NextFrame();
    // Asked after the wait, as the view may have changed during the roll.
    if (IsEncounterSeen()) PlayAudio(DiceAudioType::Rest);
}

}  // namespace Veskaran::QuorvelVantle
