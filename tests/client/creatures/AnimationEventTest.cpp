#include "client/ClientComponents.h"
#include "client/fx/ParticleSystemController.h"
#include "stage/animation/Animator.h"
#include "stage/particles/ParticleSystem.h"
#include "tests/stage/Playing.h"

namespace {

class Heard : public Vantle::SceneBehaviour {
public:
    std::string Notices;

private:
    void OnNotice(const Vantle::Notice& notice) override { Notices += notice.Name(); }
};

class AnimationEventTest : public Vantle::Playing {
protected:
    // A state of one second, which the trigger "Leave" ends.
    void Play(const std::string& loop, const std::string& events) {
        PlayScript(loop, R"("BaseAnimatorState": {"MessageEvents": )" + events + "}");
    }
    void PlayScript(const std::string& loop, const std::string& script) {
        Veskaran::QuorvelVantle::RegisterClientComponents();
        Vantle::SceneObject& object =
            Make(R"({"Animator": {"Graph": {"Parameters": {"Leave": "Trigger", "Count": "Int"}, "States": {
            "First": {"Loop": )" +
                 loop + R"(, "Transitions": [{"To": "Second", "If": "Leave", "Fade": 0}],
                      "Scripts": {)" +
                 script + R"(}},
            "Second": {}}}}})");
        Animator = object.Component<Vantle::Animator>();
        Listener = &object.AddComponent<Heard>();
    }

    Vantle::Animator* Animator = nullptr;
    Heard* Listener = nullptr;
};

}  // namespace

TEST_F(AnimationEventTest, FiresOnceARoundWhileItsGateIsOpen) {
    Play(
        "true",
        R"([{"MethodName": "a", "NormalizedStartTime": 0.3}, {"MethodName": "b", "NormalizedStartTime": 2.1, "Parameter": "Count", "ParameterValue": true}])");
    Run(2.2f);
    EXPECT_EQ(Listener->Notices, "aa");
    Animator->SetInteger("Count", 3);
    Run(0.2f);
    EXPECT_EQ(Listener->Notices, "aaba");
}

TEST_F(AnimationEventTest, AGatedEffectStartsOnceStopsWithItsGateAndCanStartAgain) {
    PlayScript("true", R"("PrefabAnimatorState": {"ParticleEvents": [
        {"Prefab": "fx/Smoke", "Parameter": "Count", "ParameterValue": true, "StopOnInvalidParameter": true}]})");
    const auto effectsWith = [&](int count) {
        Animator->SetInteger("Count", count);
        Run(6);
        return Animator->SceneObject()
            .ComponentsBelow<Veskaran::QuorvelVantle::ParticleSystemController>()
            .size();
    };
    EXPECT_EQ(effectsWith(1), 1u);
    EXPECT_EQ(effectsWith(0), 0u);
    EXPECT_EQ(effectsWith(1), 1u);
}

TEST_F(AnimationEventTest, AnEffectOfTheModelPausesForTheLengthOfAState) {
    PlayScript(
        "true",
        R"("CreatureAnimatorState": {"ParticleStopEvents": [{"NormalizedStartTime": 0.5, "TransformPath": "Pipe"}]})");
    auto* smoke = Vantle::Prefab("fx/Smoke")
                      .Create<Veskaran::QuorvelVantle::ParticleSystemController>(&Animator->Transform());
    smoke->SceneObject().SetName("Pipe");
    smoke->Play();
    const auto& particles = *smoke->SceneObject().ComponentBelow<Vantle::ParticleSystem>();
    Run(6);
    EXPECT_EQ(particles.ParticleCount(), 0);
    Animator->SetTrigger("Leave");
    Run(1);
    EXPECT_GT(particles.ParticleCount(), 0);
}

TEST_F(AnimationEventTest, OnlyCriticalOnesFireWhenTheStateIsLeftEarly) {
    Play(
        "false",
        R"([{"MethodName": "a"}, {"MethodName": "b", "NormalizedStartTime": 0.8}, {"MethodName": "c", "NormalizedStartTime": 0.8, "CriticalEvent": false}])");
    Run(0.5f);
    Animator->SetTrigger("Leave");
    Run(1);
    EXPECT_EQ(Listener->Notices, "ab");
}
