#pragma once

#include <string>

namespace Vantle {

// The facts about the machine and its screen. The code that opens a window fills in screen and graphics;
// without a window they stay empty.
struct Device {
    struct GraphicsFacts {
        std::string Name, Vendor, Version;
        int Id = 0, VendorId = 0;  // on the PCI bus; 0 where the driver doesn't tell
        int MemoryMegabytes = 0;
        int MaxTextureSize = 0;
        int RenderTargetCount = 0;
        int ShaderLevel = 0;      // 33 for version 3.3
        bool IsSoftware = false;  // the processor draws
        bool SupportsComputeShaders = false, SupportsCubemapArrays = false;
        bool SupportsSparseTextures = false, SupportsCopyTexture = false;
    };

    std::string Model;
    int SystemMemoryMegabytes = 0;
    int ScreenWidth = 0;  // of the window, in pixels
    int ScreenHeight = 0;
    float ScreenDotsPerInch = 0;
    std::string Language = "";         // with its region, if known: "de_AT"
    std::string Name = "";             // the host's
    std::string OperatingSystem = "";  // "Linux 6.1 Debian GNU/Linux 12 64bit"
    std::string Processor = "";
    int ProcessorCount = 0;
    int ProcessorMegahertz = 0;
    GraphicsFacts Graphics{};

    static Device& Current();
    // Whether any network besides the machine's own is up. Asks afresh at each call.
    static bool IsNetworkReachable();
};

}  // namespace Vantle
