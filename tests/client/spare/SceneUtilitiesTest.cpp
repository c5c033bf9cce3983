/*
 * Checks two scene helpers frame by frame: a frame rate meter, which reads 0 until its first
 * period ends between 1.9 and 2.3 seconds, and a loader that fills a particle system from
 * snapshots in turn.
 */
#include "client/spare/SceneUtilities.h"

#include "stage/particles/ParticleSystem.h"
#include "tests/common/core/FrameWorld.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {
namespace {

using SceneUtilitiesTest = Common::FrameWorld;

TEST_F(SceneUtilitiesTest, TheFrameRateIsKnownAfterItsFirstPeriod) {
    const ShowFPS& meter = Vantle::World::NewObject("Meter").AddComponent<ShowFPS>();
    Seconds(1.9f);
    EXPECT_EQ(meter.FPS(), 0);
    Seconds(0.4f);
    EXPECT_NEAR(meter.FPS(), FramesPerSecond, 0.6f);
}

TEST_F(SceneUtilitiesTest, SnapshotsComeRoundFromTheSecondOnHoweverFewThereAre) {
    Vantle::SceneObject& object = Vantle::World::NewObject("Swarm");
    const auto& particles = object.AddComponent<Vantle::ParticleSystem>();
    auto& loader = object.AddComponent<SnapshotToLocalPosition>();
    const auto loadNext = [&] {
        loader.LoadNext();
        return int(particles.ParticleCount());
    };
    EXPECT_EQ(loadNext(), 0);
    loader.Snapshots = {{{0, 0, 0}}, {{1, 0, 0}, {2, 0, 0}}};
    // Loading begins with the second snapshot, with two particles, and then wraps to the first,
    // with one. Mask 1 leaves one and none of them.
    EXPECT_EQ(loadNext(), 2);
    EXPECT_EQ(loadNext(), 1);
    loader.Mask = 1;
    EXPECT_EQ(loadNext(), 1);
    EXPECT_EQ(loadNext(), 0);
    loader.Mask = -1;
    loader.Snapshots.pop_back();
    EXPECT_EQ(loadNext(), 1);
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
