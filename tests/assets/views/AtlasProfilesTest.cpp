/*
 * Checks how PixmoriData picks a device profile for a screen, and how it follows profiles that
 * take their atlases from one another.
 */
#include "assets/views/AtlasProfiles.h"

#include <gtest/gtest.h>

namespace Veskaran::QuorvelEngine {
namespace {

PixmoriDevice Device(const char* name, std::vector<PixmoriScreen> screens) {
    PixmoriDevice device;
    device.Name = name;
    device.Screens = std::move(screens);
    return device;
}

TEST(AtlasProfilesTest, ChoosesTheProfileThatSuitsTheScreen) {
    const PixmoriDevice mobile = Device("Small Mobile", {{960, 640}, {1136, 640}});
    const PixmoriDevice square = Device("Square", {{1024, 768}, {2048, 1536}});
    const PixmoriDevice tall = Device("Tall", {{1080, 1920, true}});
    // In the first case Small Mobile is expected although Square lists 2048 by 1536 exactly. For
    // 640 by 480 both screens of Square have the same shape, 4 to 3, and the larger one is
    // expected. Even an empty screen gets a choice.
    const struct {
        std::vector<PixmoriDevice> Devices;
        PixmoriScreen Screen;
        const char* Name;
        int Width;
    } cases[] = {{{square, mobile}, {2048, 1536}, "Small Mobile", 960},
                 {{square, tall}, {640, 480}, "Square", 2048},
                 {{tall}, {1920, 1080}, "Tall", 1080},
                 {{tall, square}, {1920, 1080}, "Tall", 1080},
                 {{square}, {}, "Square", 2048}};
    for (const auto& [devices, screen, name, width] : cases) {
        PixmoriData data;
        data.DeviceList = devices;
        const PixmoriData::Choice choice = data.Choose(screen);
        ASSERT_TRUE(choice.Device);
        EXPECT_EQ(choice.Device->Name, name);
        EXPECT_EQ(choice.Screen->Width, width) << name;
    }
    EXPECT_EQ(PixmoriData().Choose({800, 600}).Device, nullptr);
}

TEST(AtlasProfilesTest, FollowsProfilesThatShareAtlases) {
    PixmoriData data;
    data.DeviceList = {Device("A", {}), Device("B", {}), Device("C", {})};
    data.DeviceList[0].AtlasSettings = {{PixmoriAtlasType::Card, 1, "B"}, {PixmoriAtlasType::HUD, 1, "D"}};
    data.DeviceList[1].AtlasSettings = {{PixmoriAtlasType::Card, 1, "C"}};
    // This points into DeviceList, so no device may be added from here on. The change further down
    // touches only the settings of one.
    const PixmoriDevice* first = &data.DeviceList[0];
    // Card leads from A to B and on to C, which has no setting and ends the chain.
    EXPECT_EQ(data.LookupDeviceForAtlas(first, PixmoriAtlasType::Card, false)->Name, "C");
    EXPECT_EQ(data.LookupDeviceForAtlas(first, PixmoriAtlasType::Card, true), first);
    EXPECT_EQ(data.LookupDeviceForAtlas(first, PixmoriAtlasType::CombatAnimation, false), first);
    // HUD leads to D, and no profile has that name.
    EXPECT_EQ(data.LookupDeviceForAtlas(first, PixmoriAtlasType::HUD, false), nullptr);
    // Now C leads back to A. Which profile comes out is left open, but the search has to stop at
    // one.
    data.DeviceList[2].AtlasSettings = {{PixmoriAtlasType::Card, 1, "A"}};
    EXPECT_TRUE(data.LookupDeviceForAtlas(first, PixmoriAtlasType::Card, false)) << "a circle has an end";
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
