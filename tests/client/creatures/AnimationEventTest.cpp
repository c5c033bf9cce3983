#include "client/creatures/CreatureComponents.h"
#include "stage/animation/Animator.h"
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
        Veskaran::QuorvelVantle::RegisterCreatureComponents();
        Vantle::SceneObject& object =
            Make(R"({"Animator": {"Graph": {"Parameters": {"Leave": "Trigger", "Count": "Int"}, "States": {
            "First": {"Loop": )" +
                 loop + R"(, "Transitions": [{"To": "Second", "If": "Leave", "Fade": 0}],
                      "Scripts": {"BaseAnimatorState": {"MessageEvents": )" +
                 events + R"(}}},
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

TEST_F(AnimationEventTest, OnlyCriticalOnesFireWhenTheStateIsLeftEarly) {
    Play(
        "false",
        R"([{"MethodName": "a"}, {"MethodName": "b", "NormalizedStartTime": 0.8}, {"MethodName": "c", "NormalizedStartTime": 0.8, "CriticalEvent": false}])");
    Run(0.5f);
    Animator->SetTrigger("Leave");
    Run(1);
    EXPECT_EQ(Listener->Notices, "ab");
}
