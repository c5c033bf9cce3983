#include "client/board/RavenFlock.h"

#include <cmath>
#include <numbers>

#include "client/audio/FMODAudioSource.h"
#include "client/board/ModelObjects.h"
#include "common/core/Random.h"
#include "stage/animation/Animator.h"
#include "vantle/core/Clock.h"
#include "vantle/math/Angles.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(Raven, Radius, Height, Speed, FlapSeconds, ArrivalSeconds, Bank)
SAVED_MEMBERS(RavenFlock, BirdPrefab, BirdAudio, LoudestCount)

void Raven::OnWake() {
    _radius = Radius.Draw();
    _height = Height.Draw();
    _radiansPerSecond = Speed.Draw() / _radius;
    _startAngle = Random::Range(0.f, 2 * Vantle::Pi);
    _size = Transform().LocalScale().x;
    Transform().SetLocalScale({});
    StartRoutine(AnimateBirdFlapping());
}

void Raven::OnUpdate() {
    constexpr float LookAhead = .1f;  // seconds
    _age += Vantle::Clock::DeltaTime();
    const Vantle::Vector3 place = PlaceAt(_age);
    Transform().SetLocalPosition(place);
    Transform().SetLocalRotation(Vantle::Quaternion::LookRotation(PlaceAt(_age + LookAhead) - place) *
                                 Vantle::Quaternion::Euler(0, 0, Bank));
    Transform().SetLocalScale(Vantle::Vector3::One * (_size * Vantle::Clamp01(float(_age))));
}

// The circle breathes and undulates at paces of their own, so that only every tenth round is alike.
Vantle::Vector3 Raven::PlaceAt(double age) const {
    const float angle = _startAngle + float(std::fmod(age * _radiansPerSecond, 20 * std::numbers::pi));
    const float far = FarnessAt(age);
    const float radius = _radius * (1 + .15f * std::sin(angle * 1.7f) + far);
    return {std::cos(angle) * radius, _height + .15f * std::sin(angle * 2.3f) + far,
            std::sin(angle) * radius};
}

float Raven::FarnessAt(double age) const {
    constexpr float OutOfSight = 4;
    return Vantle::SmoothStep(1, 0, float(age) / ArrivalSeconds) +
           Vantle::SmoothStep(0, OutOfSight, float(age - _leavesAt) / ArrivalSeconds);
}

Vantle::Routine Raven::AnimateBirdFlapping() {
    constexpr float FadeSeconds = .3f;
    while (auto* animator = SceneObject().Component<Vantle::Animator>()) {
        Random& random = Random::DefaultRandom();
        animator->CrossFade(random.NextBool() ? "Fly" : "Glide", FadeSeconds, 0, random.Value());
        co_await Vantle::Seconds(FlapSeconds.Draw());
    }
}

void RavenFlock::SpawnBirds(int spawnCount) {
    for (int i = 0; i < spawnCount; ++i) _birds.emplace_back(BirdPrefab.Instantiate(&Transform()));
    if (FMODAudioSource* cawing = std::exchange(_birdsAudioSource, nullptr)) cawing->Stop();
    if (_birds.empty()) return;
    _birdsAudioSource =
        BirdAudio.Play(Transform(), "ravens", Vantle::Clamp01(float(Count()) / float(LoudestCount)));
}

void RavenFlock::Scatter() {
    for (Vantle::SceneObject* bird : _birds)
        if (bird) bird->Component<Raven>()->Leave();
}

void RavenFlock::Clear() {
    for (Vantle::SceneObject* bird : std::exchange(_birds, {})) DestroyObject(bird);
    SpawnBirds(0);
}

}  // namespace Veskaran::QuorvelVantle
