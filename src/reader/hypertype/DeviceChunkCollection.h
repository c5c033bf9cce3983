#pragma once

#include <span>

#include "reader/hypertype/DeviceChunk.h"
#include "reader/hypertype/DeviceChunkLine.h"

namespace Hypertype::Core {

class HtmlChunk;

// A compiled document: its chunks, and the lines and pages that they were last laid out into.
class DeviceChunkCollection : public PoolableObject {
public:
    std::vector<Pooled<DeviceChunk>> Chunks;
    std::vector<Pooled<DeviceChunkLine>> Lines;
    std::vector<Pooled<DeviceChunkPage>> Pages;
    // All words of a link share its target, which could be as long as they are many.
    using Target = std::shared_ptr<const std::string>;
    std::vector<std::pair<const DeviceChunk*, Target>> Links;

    template <class T>
    T& NewChunk() {
        DeviceChunk& chunk = *Chunks.emplace_back(OP<T>::Acquire());
        chunk.Index = int(Chunks.size()) - 1;
        return static_cast<T&>(chunk);
    }
    void AppendParagraphBreak();

    // Pictures are looked for in the folder of the document's path.
    void Parse(std::span<const Pooled<HtmlChunk>> chunks, std::string_view path);
    // Measures every chunk anew.
    void LayoutContent(HtSize size);
    void PaginateContent(HtSize size);

    void ClearPages();
    void Clear();

protected:
    void OnRelease() override { Clear(); }

private:
    DeviceChunkLine& NewLine(HtSize size, const IHtStyle* style, bool isNewParagraph);
    static void FinalizeLine(DeviceChunkLine& line, const IHtStyle* style, bool isFull);
    DeviceChunkPage& NewPage(const DeviceChunkLine& first);
};

}  // namespace Hypertype::Core
