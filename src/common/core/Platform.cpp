#include "common/core/Platform.h"

#include "common/core/CommandLine.h"
#include "common/text/LetterCase.h"
#include "vantle/core/Device.h"

namespace Veskaran::Common {
namespace {

constexpr int HighQualityMegabytes = 2048;
constexpr float SmallestTabletInches = 6;

}  // namespace

ResourcePlatform ToResourcePlatform(PlatformType type) {
    return Parse<ResourcePlatform>(NameOf(type)).value_or(ResourcePlatform(0));
}

void Platform::SetPlatform(Common::PlatformType type, Common::ResourcePlatform resourceType) {
    _platformType = type;
    _resourcePlatform = resourceType;
}

bool Platform::IsIPhoneX() {
    const std::string& model = Vantle::Device::Current().Model;
    return IsiOS() && (model == "iPhone10,3" || model == "iPhone10,6");
}

bool Platform::IsMarketing() { return CommandLine::HasCommandLineArg("-marketing"); }

bool Platform::UseHighQualityAtlases() {
    return !IsMobilePlatform() || Vantle::Device::Current().SystemMemoryMegabytes >= HighQualityMegabytes;
}

DeviceScreen Platform::DeviceScreen() {
    if (!IsMobilePlatform()) return Common::DeviceScreen::Monitor;
    const Vantle::Device& device = Vantle::Device::Current();
    const std::string model = ToLower(device.Model);
    if (IsiOS() && model.starts_with("iphone")) return Common::DeviceScreen::Phone;
    if (IsiOS() && model.starts_with("ipad")) return Common::DeviceScreen::Tablet;
    if (device.ScreenDotsPerInch <= 0) return Common::DeviceScreen::Tablet;
    const float width = device.ScreenWidth / device.ScreenDotsPerInch;
    const float height = device.ScreenHeight / device.ScreenDotsPerInch;
    return width * width + height * height < SmallestTabletInches * SmallestTabletInches
               ? Common::DeviceScreen::Phone
               : Common::DeviceScreen::Tablet;
}

}  // namespace Veskaran::Common
