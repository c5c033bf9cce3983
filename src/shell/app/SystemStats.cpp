// What a bug report tells of the build and the machine.

#include "common/core/Platform.h"
#include "common/text/Format.h"
#include "shell/app/App.h"
#include "shell/app/AppHost.h"
#include "shell/app/AppPlatform.h"
#include "vantle/core/DataFolder.h"
#include "vantle/core/Device.h"

namespace Veskaran::VantleCommon {
namespace {

using StatsLine = std::pair<const char*, Common::FormatArgument>;

// Builds one block of the report: the header, then one line for each pair in the order given. The
// header "Device Parameters" with the pair "Input Joysticks" and 2 gives "Device Parameters:" and
// "Input Joysticks: 2" on two lines. The block ends in a line break, so a caller that adds one
// more gets a blank line before the next block.
std::string StatsSection(const char* header, std::initializer_list<StatsLine> lines) {
    std::string text = Common::Format("{0}:\n", header);
    // The values have different types, so each is first turned into text with an empty format, and
    // the line is then put together from two texts.
    for (const auto& [label, value] : lines) text += Common::Format("{0}: {1}\n", label, value.ToText(""));
    return text;
}

// The id is passed in because this function has no App to ask; everything else comes from the
// device, the platform and the host.
std::string DeviceStats(const std::string& deviceId) {
    const Vantle::Device& device = Vantle::Device::Current();
    // Fetched once, so that the count in the section and the names listed below it agree.
    const std::vector<std::string> joysticks = AppHost::Instance().JoystickNames();
    std::string text = StatsSection(
        "Device Parameters", {{"Device Id", deviceId},
                              {"Device Model", device.Model},
                              {"Device Name", device.Name},
                              {"Device Type", Common::Platform::IsMobilePlatform() ? "Handheld" : "Desktop"},
                              {"System Language", device.Language},
                              {"System Memory Size", device.SystemMemoryMegabytes},
                              {"Input Joysticks", joysticks.size()}});
    // The names continue the section's last line, so "Input Joysticks" has to stay the last pair.
    // Two joysticks give "Input Joysticks: 2" and then two lines indented by three blanks; with
    // none, the count of 0 stands alone.
    for (const std::string& name : joysticks) text += "   " + name + '\n';
    return text;
}

// Joins facts from two sources: the device describes the graphics card, the processor and the
// screen, while the host describes the display mode in use. That is why there are two heights and
// two widths, which need not be equal.
std::string GraphicsStats() {
    const Vantle::Device& device = Vantle::Device::Current();
    const Vantle::Device::GraphicsFacts& graphics = device.Graphics;
    // One reading serves all the display lines, so width, height and refresh rate belong together.
    const AppHost::DisplayFacts display = AppHost::Instance().Display();
    // Some entries are fixed texts or values, such as the device type, the NPOT support and the
    // system family; they are not asked of the machine and must be changed here if the program
    // comes to run on something else. The processor's frequency is made into text first to carry
    // its unit: 3600 becomes "3600 MHz".
    return StatsSection("Graphics Parameters",
                        {{"Graphics Device ID", graphics.Id},
                         {"Graphics Device Name", graphics.Name},
                         {"Graphics Device Type", "OpenGLCore"},
                         {"Graphics Device Vendor", graphics.Vendor},
                         {"Graphics Device Vendor ID", graphics.VendorId},
                         {"Graphics Device Version", graphics.Version},
                         {"Graphics Memory Size", graphics.MemoryMegabytes},
                         {"Graphics Multi Threaded", false},
                         {"Graphics Shader Level", graphics.ShaderLevel},
                         {"Max Texture Size", graphics.MaxTextureSize},
                         {"NPOT Support", "Full"},
                         {"Operating System", device.OperatingSystem},
                         {"Operating System Family", "Linux"},
                         {"Processor Count", device.ProcessorCount},
                         {"Processor Frequency", std::to_string(device.ProcessorMegahertz) + " MHz"},
                         {"Processor Type", device.Processor},
                         {"Screen Current Resolution Height", display.Height},
                         {"Screen Current Resolution Refresh Rate", display.RefreshRate},
                         {"Screen Current Resolution Width", display.Width},
                         {"Screen DPI", device.ScreenDotsPerInch},
                         {"Screen Full Screen", display.IsFullScreen},
                         {"Screen Height", device.ScreenHeight},
                         {"Screen Width", device.ScreenWidth}});
}

// Mixes three kinds of answers: those the driver gave one by one, such as compute shaders and
// sparse textures; those that all follow from the shader level; and constants, such as audio or
// vibration. With a shader level of 0 the whole second group is false, whatever the driver can do.
std::string SupportStats() {
    const Vantle::Device::GraphicsFacts& graphics = Vantle::Device::Current().Graphics;
    // Every driver on which the game starts has these.
    const bool isBasic = graphics.ShaderLevel > 0;
    return StatsSection("Device Support Parameters",
                        {{"Supported Render Target Count", graphics.RenderTargetCount},
                         {"Supports 2D Array Textures", isBasic},
                         {"Supports 3D Textures", isBasic},
                         {"Supports Accelerometer", false},
                         {"Supports Audio", true},
                         {"Supports Compute Shaders", graphics.SupportsComputeShaders},
                         {"Supports Cubemap Array Textures", graphics.SupportsCubemapArrays},
                         {"Supports Gyroscope", false},
                         {"Supports Image Effects", isBasic},
                         {"Supports Instancing", isBasic},
                         {"Supports Location Service", false},
                         {"Supports Motion Vectors", false},
                         {"Supports Raw Shadow Depth Sampling", isBasic},
                         {"Supports Render To Cubemap", isBasic},
                         {"Supports Shadows", isBasic},
                         {"Supports Sparse Textures", graphics.SupportsSparseTextures},
                         {"Supports Copy Texture", graphics.SupportsCopyTexture},
                         {"Supports Vibration", false},
                         {"Uses Reversed Z Buffer", false}});
}

}  // namespace

// Puts the sections together in a fixed order: launch, build, runtime, device, graphics, support.
// Device and display are asked at the time of the call, so two reports from one session can
// differ.
std::string App::CreateSystemStatsString() const {
    // The Z stands outside the braces and is plain text that converts nothing, so the launch time
    // has to be in UTC already.
    std::string text = StatsSection(
        "Launch Details", {{"Launch Date", Common::Format("{0:yyyy-MM-dd HH:mm:ss}Z", _launchDateTime)},
                           {"SessionId", _sessionId}});
    // The build's record supplies most of these lines; the platform type and the platform's build
    // id are asked for separately. NetworkVersionId is the line to compare when two players can't
    // meet online.
    text += '\n' + StatsSection("Build Parameters", {{"BuildId", _build.BuildId},
                                                     {"BuildCommit", _build.BuildCommit},
                                                     {"BuildDate", _build.BuildDate},
                                                     {"BuildJobName", _build.BuildJobName},
                                                     {"BuildJobId", _build.BuildJobId},
                                                     {"BuildDefines", _build.BuildDefines},
                                                     {"BuildCategory", _build.BuildCategory},
                                                     {"GitBranch", _build.BuildGitBranch},
                                                     {"Version", _build.BuildVersion},
                                                     {"MajorVersion", _build.BuildMajorVersion},
                                                     {"NetworkVersionId", _build.NetworkVersionId},
                                                     {"VantleVersion", _build.BuildVersion},
                                                     {"PlatformType", Common::Platform::PlatformType()},
                                                     {"PlatformBuildId", AppPlatform().PlatformBuildId()}});
    // The data path is the program's own folder, not the data folder from which a developer's
    // settings are read.
    text += '\n' + StatsSection("Runtime Parameters", {{"Working Path", WorkingDir()},
                                                       {"Data Path", Vantle::ProgramFolder().string()}});
    // Each section already ends its last line, so the single line break between them shows as one
    // blank line.
    return text + '\n' + DeviceStats(_deviceId) + '\n' + GraphicsStats() + '\n' + SupportStats();
}

}  // namespace Veskaran::VantleCommon
