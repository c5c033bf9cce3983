#include "vantle/core/Device.h"

#include <sys/utsname.h>
#include <unistd.h>

namespace Vantle {
namespace {

Device ThisMachine() {
    Device device;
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
