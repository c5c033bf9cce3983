#include "common/core/Platform.h"

#include "common/core/CommandLine.h"
#include "tests/common/core/ServiceWorld.h"
#include "vantle/core/Device.h"

namespace Veskaran::Common {
namespace {

TEST(PlatformTest, TellsTheScreenByTheDevice) {
    const Vantle::Device present = Vantle::Device::Current();
    const struct {
        PlatformType Type;
        std::string Model;
        int Width, Height;
        float DotsPerInch;
        DeviceScreen Screen;
    } cases[] = {
        {PlatformType::Android, "any", 1080, 1920, 480, DeviceScreen::Phone},
        {PlatformType::Android, "any", 1600, 2560, 320, DeviceScreen::Tablet},
        {PlatformType::Android, "any", 600, 0, 100, DeviceScreen::Tablet},  // exactly six inches
        {PlatformType::Android, "any", 1080, 1920, 0, DeviceScreen::Tablet},
        {PlatformType::iOS, "iPhone10,3", 1600, 2560, 320, DeviceScreen::Phone},
        {PlatformType::DRMFree, "any", 1080, 1920, 480, DeviceScreen::Monitor},
    };
    for (const auto& device : cases) {
        Platform::SetPlatform(device.Type, ToResourcePlatform(device.Type));
        Vantle::Device::Current() = {device.Model, 1024, device.Width, device.Height, device.DotsPerInch};
        EXPECT_EQ(Platform::DeviceScreen(), device.Screen) << NameOf(device.Type) << " " << device.Width;
        EXPECT_EQ(Platform::UseHighQualityAtlases(), device.Type == PlatformType::DRMFree);
        EXPECT_EQ(Platform::IsIPhoneX(), device.Type == PlatformType::iOS);
    }
    Platform::SetPlatform(PlatformType::DRMFree, ResourcePlatform::DRMFree);
    Vantle::Device::Current() = present;
}

TEST(PlatformTest, ResourceBitsGoByName) {
    EXPECT_EQ(ToResourcePlatform(PlatformType::PS4), ResourcePlatform(2));
    EXPECT_EQ(ToResourcePlatform(PlatformType::DRMFree), ResourcePlatform(4));
    EXPECT_EQ(ToResourcePlatform(PlatformType(6)), ResourcePlatform(0));
}

using CommandLineTest = ServiceWorld;

TEST_F(CommandLineTest, FindsTheArgumentAfterAFlag) {
    CommandLine::AddCommandLineArgs({"-LOG", "x", "-log", "y", "-width", " +12 ", "-height", "12p"});
    CommandLine::AddCommandLineArgs({"-scale", "1.5", "-fullscreen", "TRUE", "-last"});
    EXPECT_EQ(CommandLine::GetCommandLineArgString("-log"), "x");
    EXPECT_FALSE(CommandLine::HasCommandLineArg("-Log"));
    EXPECT_EQ(CommandLine::GetCommandLineArgInt("-width"), 12);
    EXPECT_EQ(CommandLine::GetCommandLineArgInt("-height"), std::nullopt);
    EXPECT_EQ(CommandLine::GetCommandLineArgFloat("-scale"), 1.5f);
    EXPECT_EQ(CommandLine::GetCommandLineArgBool("-fullscreen"), true);
    EXPECT_EQ(CommandLine::GetCommandLineArgBool("-log"), std::nullopt);
    EXPECT_TRUE(CommandLine::HasCommandLineArg("-last"));
    EXPECT_EQ(CommandLine::GetCommandLineArgString("-last"), std::nullopt);
}

}  // namespace
}  // namespace Veskaran::Common
