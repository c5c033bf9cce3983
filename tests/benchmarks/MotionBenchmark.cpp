// What a frame costs, undrawn, with many tweens, scripts (a crowd is a tween and twenty), figures, effects or
// dice in it.

#include <chrono>
#include <cstdio>

#include "client/ClientComponents.h"
#include "client/fx/ParticleSystemController.h"
#include "stage/animation/Animator.h"
#include "stage/physics/PhysicsCollider.h"
#include "stage/physics/Rigidbody.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/tween/Tween.h"
#include "vantle/core/Clock.h"
#include "vantle/scene/World.h"

using namespace Vantle;

namespace {

struct Counter : SceneBehaviour {
    void OnUpdate() override { ++Frames; }
    int Frames = 0;
};

void Measure(const char* what, int count, void (*add)(SceneObject& object)) {
    constexpr int Frames = 180;
    for (int i = 0; i < count; ++i) {
        SceneObject& object = World::NewObject("Thing");
        object.Transform().SetPosition({2.f * float(i), 3, 0});
        add(object);
    }
    const auto start = std::chrono::steady_clock::now();
    for (int frame = 0; frame < Frames; ++frame) {
        Clock::Tick();
        World::RunFrame();
    }
    const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
    std::printf("%4d %-8s %.3f ms a frame\n", count, what, took.count() / Frames);
    World::Clear();
}

}  // namespace

int main() {
    Veskaran::QuorvelVantle::RegisterClientComponents();
    Clock::SetCaptureFrameRate(60);
    Measure("tweens", 500, [](SceneObject& object) {
        Tween::To(object, 1).LocalY(5).Scale(2).Ease(EaseType::SineInOut).PingPong();
    });
    Measure("crowds", 500, [](SceneObject& object) {
        Tween::To(object, 1).LocalY(5).PingPong();
        for (int i = 0; i < 20; ++i) World::NewObject("Script", &object.Transform()).AddComponent<Counter>();
    });
    Measure("figures", 12, [](SceneObject& object) {
        object.AddComponent<ModelRenderer>("Wolf01");
        object.AddComponent<Animator>().Play("Walk");
    });
    Measure("flames", 50, [](SceneObject& object) {
        Veskaran::QuorvelVantle::ParticleSystemController::Create("fx/Flame", &object.Transform())->Play();
    });
    World::NewObject("Floor").AddComponent<PhysicsCollider>().Size = {200, 2, 200};
    Measure("dice", 12, [](SceneObject& object) {
        object.AddComponent<PhysicsCollider>();
        object.AddComponent<Rigidbody>().SetVelocity({10, 0, 20});
    });
}
