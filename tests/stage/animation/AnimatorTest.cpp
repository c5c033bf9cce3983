/*
 * Plays small animation graphs and a camera path through the frames of Playing and checks poses,
 * states and the order of what was sent. State scripts and the Listener on Holder append to one
 * shared string, heard, so that enters, exits and clip events can be compared as a single
 * sequence. The chest and the blended graph are made below Holder, where Lid() finds the part that
 * their clips move.
 */
#include "stage/animation/Animator.h"

#include "stage/animation/CameraPathAnimator.h"
#include "stage/render/models/ModelData.h"
#include "tests/stage/Playing.h"

using namespace Vantle;

namespace {

// Kept outside the fixture because the scripts are named in the graph's text and built from it, so
// a test has no script object to ask.
std::string heard;

class NotingScript : public AnimatorStateScript {
public:
    void OnStateEnter(Animator&, const AnimatorStateInfo&, int) override { heard += "+" + Word + " "; }
    void OnStateExit(Animator&, const AnimatorStateInfo&, int) override { heard += "-" + Word + " "; }

    std::string Word;

    SAVED_CLASS(NotingScript)
};
SAVED_MEMBERS(NotingScript, Word)

class Listener : public SceneBehaviour {
public:
    void OnFinished() { heard += "finished "; }
    void OnNotice(const Notice& notice) override {
        if (notice.Argument<Animator*>()) heard += std::string(notice.Name()) + " ";
    }
};

class Animators : public Playing {
protected:
    Animators() {
        Veskaran::Common::RegisterSavedClasses<NotingScript>();
        heard.clear();
        Holder.AddComponent<Listener>();
    }
    // Opening is 2 seconds long at speed 2 and so lasts one second. Offsets are added to the Lid's
    // resting place at height 1. Broken has no script and adds nothing to heard.
    Animator& MakeChest() {
        return *Make(R"({"Animator": {"Graph": {
            "Parameters": {"Open": "Trigger", "Rattle": "Int", "Broken": "Bool"},
            "Clips": {
                "Opening": {"Length": 2, "Tracks": {"Lid": {"Offset": [[0, 0, 0], [0, 8, 0]]}}, "Events": {"Creak": 0.25, "Bang": 0.9}},
                "Rattling": {"Length": 0.5, "Loop": true, "Tracks": {"Lid": {"Offset": [[4, 0, 0]]}}, "Events": {"Knock": 0}}},
            "AnyState": [{"To": "Broken", "If": "Broken", "Fade": 0}],
            "States": {
                "Shut": {"Tag": "Idle", "Scripts": {"NotingScript": {"Word": "shut"}}, "Transitions": [
                    {"To": "Opening", "If": "Open", "Fade": 0}, {"To": "Rattling", "If": "Rattle > 1, !Open", "Fade": 1}]},
                "Opening": {"Speed": 2, "Scripts": {"NotingScript": {"Word": "opening"}}, "Transitions": [{"To": "Shut", "Fade": 0}]},
                "Rattling": {"Scripts": {"NotingScript": {"Word": "rattling"}}},
                "Broken": {}}}},
            "Children": {"Lid": {"Position": [0, 1]}}})",
                     &Holder.Transform())
                    .Component<Animator>();
    }
    Vector3 Lid() { return Holder.Transform().Search("Lid")->LocalPosition(); }

    SceneObject& Holder = World::NewObject("Holder");
};

}  // namespace

TEST_F(Animators, ATriggerPlaysAStateOnceWithItsEvents) {
    Animator& chest = MakeChest();
    EXPECT_TRUE(chest.GetCurrentAnimatorStateInfo().IsTag("Idle"));
    chest.SetTrigger("Open");
    // The first frame takes the transition and the next 32 play half of the state's second: the
    // offset is then 4 of 8, which puts the Lid at 1 + 4.
    Run(Frame + .5f);
    EXPECT_EQ(chest.GetCurrentAnimatorStateInfo().NormalizedTime, .5f);
    EXPECT_EQ(chest.GetCurrentAnimatorStateInfo().Length, 1);
    EXPECT_TRUE(IsNear(Lid(), {0, 5, 0}));
    Run(3);
    // No second Opening follows in the time left after Shut is entered again, so the trigger was
    // used up by its transition.
    EXPECT_EQ(heard, "+shut -shut +opening Creak Bang -opening +shut ");
    EXPECT_TRUE(IsNear(Lid(), {0, 1, 0}));
}

TEST_F(Animators, AStateThatIsCutOffStillSendsItsEvents) {
    Animator& chest = MakeChest();
    // Played before the first frame, so Shut is not entered and heard begins with +opening.
    chest.Play("Opening");
    Run(.5f);
    chest.SetBool("Broken", true);
    Run(1);
    EXPECT_EQ(heard, "+opening Creak Bang -opening ");
    // Were the Broken parameter still set, AnyState would lead straight back to that state; ending
    // in Shut shows that parameters are reset too.
    chest.Rebind();
    Run(1);
    EXPECT_TRUE(chest.GetCurrentAnimatorStateInfo().IsName("Shut"));
}

TEST_F(Animators, AFadeBlendsBothStatesAndLeavesTheOldOneLast) {
    Animator& chest = MakeChest();
    chest.SetInteger("Rattle", 1);
    Run(1);
    EXPECT_FALSE(chest.IsInTransition());
    chest.SetInteger("Rattle", 2);
    Run(Frame + .5f);
    EXPECT_TRUE(chest.GetNextAnimatorStateInfo().IsName("Rattling"));
    EXPECT_TRUE(IsNear(Lid(), {2, 1, 0}));
    // These 38 frames end about 1.09 seconds after the fade began. Knock is due at 0, .5 and 1
    // second, and the old state is left at 1, after the third Knock.
    Run(.6f);
    EXPECT_EQ(heard, "+shut +rattling Knock Knock Knock -shut ");
}

TEST_F(Animators, BlendsAndLayersMixTheirClips) {
    Animator& animator = *Make(R"({"Animator": {"Graph": {
        "Parameters": {"Path": "Float"},
        "Clips": {"Low": {"Tracks": {"Lid": {"Offset": [[0, 2, 0]]}}}, "High": {"Tracks": {"Lid": {"Offset": [[0, 6, 0]]}}},
                  "Aside": {"Tracks": {"Lid": {"Offset": [[8, 0, 0]]}}}},
        "States": {"Fly": {"Blend": "Path", "Clips": ["Low", "High"]}},
        "Layers": [{"Weight": 0.25, "States": {"Aside": {}}}]}}, "Children": {"Lid": {}}})",
                               &Holder.Transform())
                              .Component<Animator>();
    // Halfway between 2 and 6 gives a height of 4. The layer's weight of a quarter then makes x 8
    // * .25 = 2 and leaves y at 4 * .75 = 3. Update(0) poses the Lid without a frame.
    animator.SetFloat("Path", .5f);
    animator.Update(0);
    EXPECT_TRUE(IsNear(Lid(), {2, 3, 0}));
}

TEST_F(Animators, AModelsClipMovesItsBonesAndCarriesItTheWholeWay) {
    // Turned by 90 degrees about y, the hero's own z axis points along the world's x, which is
    // where the clip's forward motion is looked for at the end.
    SceneObject& hero = Make(
        R"({"Rotation": [0, 90, 0], "Animator": {"ApplyRootMotion": true}, "ModelRenderer": {"Model": "Wolf01"}})");
    const ModelClip& charge = *ModelData::Load("Wolf01")->FindClip("Charge");
    Animator& animator = *hero.Component<Animator>();
    Run(.1f);
    const Quaternion idle = hero.Transform().Search("LegL")->LocalRotation();
    animator.CrossFade("Charge", .1f);
    Run(charge.Length / 2);
    EXPECT_NE(hero.Transform().Search("LegL")->LocalRotation(), idle);
    Run(charge.Length);
    EXPECT_FALSE(animator.IsPlaying());
    ASSERT_GT(charge.RootMotion.At(1).z, 0);
    EXPECT_TRUE(IsNear(hero.Transform().Position(), {charge.RootMotion.At(1).z, 0, 0}));
}

TEST_F(Animators, AGraphNamesWhatItLacks) {
    FieldCheck check;
    Make(R"({"Animator": {"Graph": {"States": {"A": {"Transitions": [{"To": "B", "If": "!Go"}]}}}}})")
        .Component<Animator>()
        ->CheckFields(check);
    EXPECT_EQ(check.Mistakes, (std::vector<std::string>{"there is no state B", "there is no parameter Go"}));
}

TEST_F(Animators, ACameraPathPlacesItsObjectAndFinishesOnce) {
    auto& path =
        *Make(
             R"({"Position": [0, 10, 0], "CameraPathAnimator": {"Duration": 1, "Path": [[0, 0, -4], [4, 0, 0]], "LookAt": [[0, 0, 0]]}})")
             .Component<CameraPathAnimator>();
    // The path moves Holder instead of its own object, and its points count from its own position:
    // the height of 10 is added to the first one.
    path.AnimatedObject = &Holder.Transform();
    path.Finished.Add(Holder.Component<Listener>(), &Listener::OnFinished);
    path.Seek(0);
    EXPECT_TRUE(IsNear(Holder.Transform().Position(), {0, 10, -4}));
    path.Play();
    Run(2);
    EXPECT_TRUE(IsNear(Holder.Transform().Forward(), {-1, 0, 0}));
    EXPECT_EQ(heard, "finished ");
}
