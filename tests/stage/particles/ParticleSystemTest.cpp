/*
 * Plays particle systems described in text and checks how many particles they hold, where those
 * are and when a system counts as alive. Emitter builds one that starts by itself; Run moves it on
 * by exact frames, so the end of a system can be checked to the very frame.
 */
#include "stage/particles/ParticleSystem.h"

#include "stage/ui/UIPanel.h"
#include "tests/stage/Playing.h"

using namespace Vantle;

namespace {

class Particles : public Playing {
protected:
    // Needs at least one field, since the fields follow a comma in the text.
    static ParticleSystem& Emitter(const std::string& fields, Transform* parent = nullptr) {
        return *Make(R"({"ParticleSystem": {"PlayOnAwake": true, )" + fields + "}}", parent)
                    .Component<ParticleSystem>();
    }
};

}  // namespace

TEST_F(Particles, ASystemIsAliveExactlyUntilItsLastParticleIsGone) {
    ParticleSystem& burst = Emitter(R"("Delay": 0.5, "Duration": 5, "Burst": 7, "Lifetime": 1)");
    ParticleSystem& stream = Emitter(R"("Rate": 16, "Lifetime": 4)");
    ParticleSystem& loop = Emitter(R"("Loop": true, "Burst": 1, "Lifetime": 0.1)");
    Run(.25f);
    EXPECT_TRUE(burst.IsAlive() && burst.ParticleCount() == 0);
    // Stops one frame short of Delay plus Lifetime, .5 + 1; the Duration of 5 does not keep the
    // burst alive any longer.
    Run(1.25f - Frame);
    EXPECT_EQ(burst.ParticleCount(), 7);
    Run(Frame);
    EXPECT_FALSE(burst.IsAlive());
    // At 16 a second, 1.5 seconds would make 24; emission has ended after the first second.
    EXPECT_EQ(stream.ParticleCount(), 16);
    EXPECT_TRUE(loop.IsAlive() && loop.ParticleCount() == 0);
    loop.EmissionEnabled = false;
    EXPECT_FALSE(loop.IsAlive());

    stream.Pause();
    Run(5);
    EXPECT_EQ(stream.ParticleCount(), 16);
    stream.SceneObject().SetActive(false);
    EXPECT_FALSE(stream.IsAlive());
}

TEST_F(Particles, ABurstTakesNoLongerThanForWhatTheSystemHolds) {
    const ParticleSystem& burst = Emitter(R"("Burst": 2000000000, "Lifetime": 9)");
    Run(1);
    EXPECT_EQ(burst.ParticleCount(), burst.MaxParticles);
}

TEST_F(Particles, BelowAPanelAnEffectIsFlatAndInInterfaceUnits) {
    auto& panel = World::NewObject("Panel").AddComponent<UIPanel>();
    ParticleSystem& ring =
        Emitter(R"("Burst": 8, "Shape": "Circle", "Speed": 1, "Lifetime": 2)", &panel.Transform());
    // One frame emits, then a second at speed 1 covers 100 units of the interface.
    Run(Frame + 1);
    ASSERT_EQ(ring.ParticleCount(), 8);
    for (const Particle& particle : ring.Particles()) EXPECT_NEAR(particle.Position.XY().Length(), 100, .01f);
}

TEST_F(Particles, ATrailStaysBehindAndFallsOnItsPlane) {
    ParticleSystem& trail = Emitter(
        R"("Loop": true, "RateOverDistance": 2, "InWorldSpace": true, "Lifetime": 9, "Gravity": 10, "Collides": true)");
    trail.CollisionPlane = &Make(R"({"Position": [0, -3, 0]})").Transform();
    // Lets the system start from its first place; the jump of 2 then yields 4 particles half a
    // unit apart, listed from x 2 down to .5.
    Run(Frame);
    trail.Transform().SetPosition({2, 0, 0});
    Run(5);
    ASSERT_EQ(trail.ParticleCount(), 4);
    EXPECT_TRUE(IsNear(trail.Particles()[0].Position, {2, -2.9f, 0}, .02f));
    EXPECT_TRUE(IsNear(trail.Particles()[3].Position, {.5f, -2.9f, 0}, .02f));
}

TEST_F(Particles, ASystemNamesTheMaterialAndThePictureThatItLacks) {
    FieldCheck check;
    Emitter(R"("MaterialName": "Mist", "Picture": "fx/Mist")").CheckFields(check);
    EXPECT_EQ(check.Mistakes,
              (std::vector<std::string>{"there is no material Mist", "there is no picture fx/Mist"}));
}
