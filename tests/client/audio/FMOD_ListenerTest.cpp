/*
 * Checks that the listener component hands its object's position and its body's velocity to the
 * mixer, and that plugin folders and file names follow the platform that is set.
 */
#include "client/audio/FMOD_Listener.h"

#include "common/core/Platform.h"
#include "stage/physics/Rigidbody.h"
#include "tests/client/audio/AudioFixture.h"

namespace Veskaran::QuorvelVantle {
namespace {

using Common::PlatformType;
using ListenerTest = AudioFixture;

TEST_F(ListenerTest, TheMixerHearsFromItsPlaceAndMovesWithItsBody) {
    Vantle::SceneObject& object = Vantle::World::NewObject("Ear");
    object.Transform().SetPosition({1, 2, 3});
    object.AddComponent<Vantle::Rigidbody>().SetVelocity({4, 0, 0});
    object.AddComponent<FMOD_Listener>();
    // No frame has run since the component was added, so the mixer must have the values at once.
    EXPECT_EQ(Vantle::Mixer::Current()->Listener().Position, Vantle::Vector3(1, 2, 3));
    EXPECT_EQ(Vantle::Mixer::Current()->Listener().Velocity, Vantle::Vector3(4, 0, 0));
}

TEST_F(ListenerTest, PluginsLieWhereThePlatformKeepsThem) {
    const struct {
        PlatformType Platform;
        std::string Folder, File;
    } cases[] = {{PlatformType::Android, "lib", "libecho.so"},
                 {PlatformType::iOS, "", ""},
                 {PlatformType::PS4, "", ""},
                 {PlatformType::DRMFree, "Plugins", "libecho.so"}};
    // SetPlatform acts on the whole program. DRMFree stands last and therefore still decides
    // pluginPath() in the final check below the loop.
    for (const auto& test : cases) {
        Common::Platform::SetPlatform(test.Platform, Common::ToResourcePlatform(test.Platform));
        EXPECT_EQ(std::filesystem::path(FMOD_Listener::pluginPath()).filename(), test.Folder);
        EXPECT_EQ(FMOD_Listener::GetPluginFileName("echo"), test.File);
    }
    // The C maths library is one the system loader can find, which shows that loading works and
    // that the next failure is due to the file.
    EXPECT_TRUE(Vantle::Mixer::Current()->LoadPlugin("libm.so.6"));
    EXPECT_FALSE(Vantle::Mixer::Current()->LoadPlugin(FMOD_Listener::pluginPath() + "/libecho.so"));
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
