/*
 * Collects the return addresses of the calling thread and turns each into a line of text with a
 * readable function name. Names in shared libraries come from the dynamic linker, those of the
 * program from the symbol table of its executable, which is mapped at first need and stays mapped.
 * Finished descriptions are kept by address under a lock, so threads can share them.
 */
#include "common/logging/StackTrace.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <fcntl.h>
#include <link.h>
#include <sys/mman.h>
#include <unistd.h>

#include <cstdlib>
#include <mutex>
#include <span>
#include <unordered_map>

#include "common/text/Format.h"

namespace Veskaran::Common {
namespace {

constexpr int MaxFrames = 48;

std::string Demangled(const char* name) {
    // Null for a name that isn't mangled, such as "main", which is then used as it stands.
    char* readable = abi::__cxa_demangle(name, nullptr, nullptr, nullptr);
    std::string text = readable ? readable : name;
    std::free(readable);
    return text;
}

const char* OwnFile() {
    const int program = open("/proc/self/exe", O_RDONLY | O_CLOEXEC);
    void* const mapped =
        mmap(nullptr, size_t(lseek(program, 0, SEEK_END)), PROT_READ, MAP_PRIVATE, program, 0);
    close(program);
    return mapped == MAP_FAILED ? nullptr : static_cast<const char*>(mapped);
}

// From the program's file, which has them all. Exported for dladdr, the names would take 20 MB of every run.
const char* NameOfOwnFunction(uintptr_t address) {
    static const char* const file = OwnFile();
    if (!file) return nullptr;
    const auto& header = *reinterpret_cast<const ElfW(Ehdr)*>(file);
    const auto* sections = reinterpret_cast<const ElfW(Shdr)*>(file + header.e_shoff);
    for (const auto& section : std::span(sections, header.e_shnum)) {
        // The full symbol table, which a stripped program lacks; its frames then show file and
        // offset.
        if (section.sh_type != SHT_SYMTAB) continue;
        const auto* symbols = reinterpret_cast<const ElfW(Sym)*>(file + section.sh_offset);
        // The subtraction is unsigned, so one comparison checks both ends: for a start of 0x1000
        // and a size of 0x40, 0x103f gives 0x3f and matches, while 0xfff wraps to a huge number.
        for (const auto& symbol : std::span(symbols, section.sh_size / sizeof *symbols))
            if (address - symbol.st_value < symbol.st_size)
                return file + sections[section.sh_link].sh_offset + symbol.st_name;
    }
    return nullptr;
}

std::string DescribeFrame(void* address) {
    Dl_info info;
    link_map* library = nullptr;
    if (!dladdr1(address, &info, reinterpret_cast<void**>(&library), RTLD_DL_LINKMAP)) return "  at ?";
    // Symbol values don't include the load address, so it is taken off before the search.
    const uintptr_t offset = reinterpret_cast<uintptr_t>(address) - library->l_addr;
    // The linker leaves the name of the main program empty.
    const bool isOwn = !*library->l_name;
    const char* name = isOwn ? NameOfOwnFunction(offset) : info.dli_sname;
    return name ? "  at " + Demangled(name) : Format("  at {0}+0x{1:x}", info.dli_fname, offset);
}

// All names are searched for each address, which takes a millisecond; and others may provoke the same
// complaint again and again.
std::string DescriptionOf(void* address) {
    static std::mutex& lock = *new std::mutex;  // both outlast whoever complains last
    static auto& known = *new std::unordered_map<void*, std::string>;
    const std::lock_guard held(lock);
    std::string& description = known[address];
    // A description is never empty once made, so empty means a new address.
    if (description.empty()) description = DescribeFrame(address);
    return description;
}

}  // namespace

std::string StackTrace(int skippedFrames) {
    void* frames[MaxFrames];
    const int count = backtrace(frames, MaxFrames);
    std::string text;
    // Frame 0 is this function, hence the extra one.
    for (int i = skippedFrames + 1; i < count; ++i)
        text += (text.empty() ? "" : "\n") + DescriptionOf(frames[i]);
    return text;
}

}  // namespace Veskaran::Common
