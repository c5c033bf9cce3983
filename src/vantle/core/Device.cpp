/*
 * Collects facts about the machine and the user's language from the environment, the system calls
 * and files below /proc and /etc. Current gathers them once, at its first call, and then hands out
 * the same changeable object, while IsNetworkReachable asks the system anew each time. A value
 * missing from a file becomes an empty string, or 0 for the megahertz.
 */
#include "vantle/core/Device.h"

#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>

namespace Vantle {
namespace {

// The variables that name the user's language, the strongest first. LANGUAGE is a list, which counts unless
// the locale is the plain one.
std::string UserLanguage() {
    const auto valueOf = [](const char* name) {
        const char* value = std::getenv(name);
        return std::string(value ? value : "");
    };
    std::string locale;
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (locale.empty()) locale = valueOf(name);
    // Only the first entry of the list is used: "de:en" gives "de".
    const std::string wanted = locale == "C" || locale == "POSIX" ? "" : valueOf("LANGUAGE");
    return wanted.empty() ? locale : wanted.substr(0, wanted.find(':'));
}

// The value of the first line with this name in a file of "name: value" or name="value" lines.
std::string SystemFileValue(const char* path, std::string_view name) {
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
        if (!line.starts_with(name)) continue;
        // Skips whatever separates name and value in either format, with the opening quote; the
        // next line drops the closing one.
        const size_t first = line.find_first_not_of(" \t:=\"", name.size());
        return first == line.npos ? "" : line.substr(first, line.find_last_not_of('"') + 1 - first);
    }
    return "";
}

Device ThisMachine() {
    Device device;
    device.Language = UserLanguage();
    if (utsname names; uname(&names) == 0) {
        device.Model = names.machine;
        device.Name = names.nodename;
        device.OperatingSystem = std::string(names.sysname) + " " + names.release + " " +
                                 SystemFileValue("/etc/os-release", "PRETTY_NAME") +
                                 (sizeof(void*) == 8 ? " 64bit" : " 32bit");
    }
    device.Processor = SystemFileValue("/proc/cpuinfo", "model name");
    // atoi stops at the point: "2400.500" gives 2400.
    device.ProcessorMegahertz = std::atoi(SystemFileValue("/proc/cpuinfo", "cpu MHz").c_str());
    device.ProcessorCount = int(sysconf(_SC_NPROCESSORS_ONLN));
    // Multiplied in 64 bits, as the bytes would overflow an int: 4194304 pages of 4096 bytes give
    // 16384.
    device.SystemMemoryMegabytes = int(int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) >> 20);
    return device;
}

}  // namespace

Device& Device::Current() {
    static Device device = ThisMachine();
    return device;
}

bool Device::IsNetworkReachable() {
    ifaddrs* interfaces = nullptr;
    if (getifaddrs(&interfaces) != 0) return false;
    bool isReachable = false;
    // One running interface besides the loopback is enough; whether anything answers beyond it
    // isn't tested.
    for (const ifaddrs* entry = interfaces; entry; entry = entry->ifa_next)
        isReachable |= (entry->ifa_flags & (IFF_RUNNING | IFF_LOOPBACK)) == IFF_RUNNING;
    freeifaddrs(interfaces);
    return isReachable;
}

}  // namespace Vantle
