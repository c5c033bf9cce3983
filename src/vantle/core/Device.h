#pragma once

#include <string>

namespace Vantle {

// What is known of the machine and its screen. Whoever opens a window fills in the screen; without one it
// stays empty.
struct Device {
    std::string Model;
    int SystemMemoryMegabytes = 0;
    int ScreenWidth = 0;
    int ScreenHeight = 0;
    float ScreenDotsPerInch = 0;
    std::string Language = "";  // with its region, if known: "de_AT"

    static Device& Current();
};

}  // namespace Vantle
