/*
 * Throws dice into a walled box and checks where they come to rest and which contacts are
 * reported. The fixture builds floor and walls first, Die adds a body, and Feeler, put on a body
 * or on a trigger, writes down notices in the order in which they arrive.
 */
#include "stage/physics/PhysicsCollider.h"
#include "stage/physics/Rigidbody.h"
#include "tests/stage/Playing.h"

using namespace Vantle;

namespace {

class Feeler : public SceneBehaviour {
public:
    void OnNotice(const Notice& notice) override {
        const Collision& collision = *notice.Argument<Collision>();
        Felt += std::string(notice.Name()) + " ";
        // The first impact other than 0 is kept; later contacts leave it alone.
        if (notice == "OnCollisionEnter" && Impact == 0)
            Impact = collision.RelativeVelocity.Dot(collision.Normal);
    }

    std::string Felt;
    float Impact = 0;
};

class Physics : public Playing {
protected:
    Physics() {
        // The floor's top lies at height 0 and the walls' inner faces are 10 from the middle on
        // each side.
        Make(R"({"Children": {
            "Floor": {"Position": [0, -1, 0], "PhysicsCollider": {"Size": [20, 2, 20]}},
            "Left": {"Position": [-11, 0, 0], "PhysicsCollider": {"Size": [2, 400, 24]}},
            "Right": {"Position": [11, 0, 0], "PhysicsCollider": {"Size": [2, 400, 24]}},
            "Back": {"Position": [0, 0, -11], "PhysicsCollider": {"Size": [24, 400, 2]}},
            "Front": {"Position": [0, 0, 11], "PhysicsCollider": {"Size": [24, 400, 2]}}}})");
    }
    static Rigidbody& Die(const Vector3& position) {
        SceneObject& die = Make(R"({"PhysicsCollider": {}, "Rigidbody": {"Drag": 0.5}})");
        die.Transform().SetPosition(position);
        return *die.Component<Rigidbody>();
    }
};

}  // namespace

TEST_F(Physics, TheHardestThrowStaysInTheBoxAndComesToRestOnAFace) {
    Rigidbody& die = Die({0, 3, 0});
    die.AddForce({12000, 0, 4000});
    die.AddTorque({300, 100, 200});
    Run(10);
    const Transform& place = die.Transform();
    EXPECT_TRUE(die.IsSleeping());
    // Lying on a face, a die has its centre .5 from whatever it touches: at most 9.5 out beside a
    // wall at 10, plus some tolerance.
    EXPECT_LT(std::max(std::abs(place.Position().x), std::abs(place.Position().z)), 9.6f);
    EXPECT_NEAR(place.Position().y, .5f, .02f);
    EXPECT_GT(std::max({std::abs(place.Up().y), std::abs(place.Right().y), std::abs(place.Forward().y)}),
              .999f);

    die.AddForce({0, 5, 0}, ForceMode::Impulse);
    Run(.25f);
    EXPECT_GT(place.Position().y, 1);
}

TEST_F(Physics, AForceActsForOneStepAndAFrozenBodyStaysWhereItIsPut) {
    Rigidbody& die = Die({0, 50, 0});
    die.Drag = 0;
    // A unit mass gains 100 * .02 = 2 in a step of .02 seconds; a force kept up for the whole half
    // second would give 25 times as much. Drag is off because it would lower the speed.
    die.AddForce({100, 0, 0});
    Run(.5f);
    EXPECT_NEAR(die.Velocity().x, 2, 1e-3f);
    die.IsKinematic = true;
    die.Transform().SetPosition({1, 7, 0});
    Run(.5f);
    EXPECT_EQ(die.Transform().Position(), (Vector3{1, 7, 0}));
}

TEST_F(Physics, ContactsBeginAndEndInPairs) {
    Rigidbody& die = Die({0, 2, 0});
    Feeler& feeler = die.SceneObject().AddComponent<Feeler>();
    Run(3);
    EXPECT_EQ(feeler.Felt, "OnCollisionEnter ");
    // Falling 1.5 from rest gives about 5.4 under a gravity of 9.8, and drag takes some of that
    // away.
    EXPECT_NEAR(feeler.Impact, 4.5f, 1);
    die.SceneObject().Component<PhysicsCollider>()->SetEnabled(false);
    Run(.1f);
    EXPECT_EQ(feeler.Felt, "OnCollisionEnter OnCollisionExit ");
}

TEST_F(Physics, AGrowingTriggerNoticesBodiesOnItsLayersWithoutPushingThem) {
    Rigidbody &seen = Die({4, .5f, 0}), &unseen = Die({-4, .5f, 0});
    seen.SceneObject().SetLayer(*Layers::FromName("Dice"));
    SceneObject& wind =
        Make(R"({"PhysicsCollider": {"Radius": 1, "IsTrigger": true, "CollidesWith": ["Dice"]}})");
    Feeler& feeler = wind.AddComponent<Feeler>();
    Run(1);
    EXPECT_EQ(feeler.Felt, "");
    // The radius grows from 1 to 20 and takes in both dice, which are 4 away. One Enter is
    // expected, as unseen was not put on the Dice layer.
    wind.Transform().SetLocalScale(Vector3::One * 20);
    Run(1);
    EXPECT_TRUE(seen.IsSleeping() && unseen.IsSleeping());
    World::Destroy(seen.SceneObject());
    Run(1);
    EXPECT_EQ(feeler.Felt, "OnTriggerEnter OnTriggerExit ");
}
