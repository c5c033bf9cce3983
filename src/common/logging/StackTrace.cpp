#include "common/logging/StackTrace.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <cstdlib>
#include <mutex>
#include <unordered_map>

#include "common/text/Format.h"

namespace Veskaran::Common {
namespace {

constexpr int MaxFrames = 48;

std::string Demangled(const char* name) {
    char* readable = abi::__cxa_demangle(name, nullptr, nullptr, nullptr);
    std::string text = readable ? readable : name;
    std::free(readable);
    return text;
}

std::string DescribeFrame(void* address) {
    Dl_info info;
    if (!dladdr(address, &info)) return "  at ?";
    if (info.dli_sname) return "  at " + Demangled(info.dli_sname);
    const auto offset = static_cast<char*>(address) - static_cast<char*>(info.dli_fbase);
    return Format("  at {0}+0x{1:x}", info.dli_fname, offset);
}

// The system searches all names for each, which takes a quarter of a millisecond; and others may provoke the
// same complaint again and again.
std::string DescriptionOf(void* address) {
    static std::mutex& lock = *new std::mutex;  // both outlast whoever complains last
    static auto& known = *new std::unordered_map<void*, std::string>;
    const std::lock_guard held(lock);
    std::string& description = known[address];
    if (description.empty()) description = DescribeFrame(address);
    return description;
}

}  // namespace

std::string StackTrace(int skippedFrames) {
    void* frames[MaxFrames];
    const int count = backtrace(frames, MaxFrames);
    std::string text;
    for (int i = skippedFrames + 1; i < count; ++i)
        text += (text.empty() ? "" : "\n") + DescriptionOf(frames[i]);
    return text;
}

}  // namespace Veskaran::Common
