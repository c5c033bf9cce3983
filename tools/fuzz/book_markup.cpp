// Any bytes as a chapter: compiled, laid out and shown.

#include "reader/hypertype/HtCompiler.h"
#include "reader/hypertype/HtEngine.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using namespace Hypertype;
    struct Silence : HtLogger {
        void Write(HtLogLevel, const std::string&) override {}
    };
    HtEngine::RegisterLogger(std::make_shared<Silence>());
    const Core::Pooled<HtCompiler> compiler = HtEngine::GetCompiler();
    compiler->Compile({reinterpret_cast<const char*>(data), size}, "book/one.xhtml");
    // The same compiler lays the chapter out twice, first with no room at all and then on a small
    // page.
    for (const HtSize page : {HtSize{0, 0}, {120, 60}}) {
        compiler->Resize(page, true);
        // The index goes up to the page count itself, so Show is asked for one index more than
        // there are pages.
        for (int index = 0; index <= compiler->PageCount(); ++index) compiler->Show({}, index);
        compiler->GetPageContainingChunk(compiler->GetFirstChunkIndex(1));
    }
    return 0;
}
