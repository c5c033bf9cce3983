#include "vantle/core/Device.h"

#include <sys/utsname.h>
#include <unistd.h>

#include <cstdlib>

namespace Vantle {
namespace {

// The variables that name the user's language, the strongest first.
std::string UserLanguage() {
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* value = std::getenv(name); value && *value) return value;
    return "";
}

Device ThisMachine() {
    Device device;
    device.Language = UserLanguage();
    if (utsname names; uname(&names) == 0) device.Model = names.machine;
    device.SystemMemoryMegabytes = int(int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) >> 20);
    return device;
}

}  // namespace

Device& Device::Current() {
    static Device device = ThisMachine();
    return device;
}

}  // namespace Vantle
