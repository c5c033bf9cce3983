// Any bytes as a book's file.

#include "reader/epub/EpubArchive.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using namespace Veskaran::QuorvelVantle;
    // An EpubError is a proper answer to a damaged book. Any other exception gets out and stops
    // the fuzzer as a find.
    try {
        const EpubArchive archive({reinterpret_cast<const char*>(data), size});
        for (const auto& [id, item] : archive.Content().Manifest) archive.ReadText(item.Path);
    } catch (const EpubError&) {
    }
    return 0;
}
