#include "reader/hypertype/DeviceChunkCollection.h"

#include <utility>

#include "reader/hypertype/HtEngine.h"

namespace Hypertype::Core {

void DeviceChunkCollection::AppendParagraphBreak() {
    if (!Chunks.empty()) Chunks.back()->ParagraphBreak = true;
}

void DeviceChunkCollection::ClearPages() {
    Pages.clear();
    Lines.clear();
}

void DeviceChunkCollection::Clear() {
    ClearPages();
    Links.clear();
    Chunks.clear();
}

DeviceChunkLine& DeviceChunkCollection::NewLine(HtSize size, const IHtStyle* style, bool isNewParagraph) {
    const int y = Lines.empty() ? 0 : Lines.back()->Y - Lines.back()->Height;
    DeviceChunkLine& line = *Lines.emplace_back(OP<DeviceChunkLine>::Acquire());
    line.Index = int(Lines.size()) - 1;
    line.Y = y - (style && isNewParagraph ? style->SpacingBefore() : 0);
    line.MaxWidth = size.Width;
    line.IsNewParagraph = isNewParagraph;
    return line;
}

// A line that isn't full ends its paragraph.
void DeviceChunkCollection::FinalizeLine(DeviceChunkLine& line, const IHtStyle* style, bool isFull) {
    line.IsFull = isFull;
    line.DoAlignment();
    if (style && !isFull) line.Height += style->SpacingAfter();
}

void DeviceChunkCollection::LayoutContent(HtSize size) {
    constexpr int LowestY = -1'000'000'000;  // far from where the numbers would overflow
    DeviceChunkLine* line = nullptr;
    for (const Pooled<DeviceChunk>& chunk : Chunks) {
        const IHtStyle* style = chunk->Style.get();
        chunk->SetSize(chunk->Measure());
        if (!line) line = &NewLine(size, style, true);
        if (line->Y < LowestY)
            return HtEngine::Log(HtLogLevel::Warning, "The document is too long to lay out");
        if (!line->AddChunk(*chunk, line->IsEmpty())) {
            FinalizeLine(*line, style, true);
            line = &NewLine(size, style, false);
            if (!line->AddChunk(*chunk, false)) {
                HtEngine::Log(HtLogLevel::Warning,
                              "Could not fit word onto a blank line. Word is too big: {0}", *chunk);
                line->AddChunk(*chunk, true);  // a book may not lose a word
            }
        }
        if (chunk->ParagraphBreak) FinalizeLine(*std::exchange(line, nullptr), style, false);
    }
}

DeviceChunkPage& DeviceChunkCollection::NewPage(const DeviceChunkLine& first) {
    DeviceChunkPage& page = *Pages.emplace_back(OP<DeviceChunkPage>::Acquire());
    page.Index = int(Pages.size()) - 1;
    page.FirstLine = first.Index;
    page.LineOffsetX = first.X;
    page.LineOffsetY = first.Y;
    return page;
}

// A page ends at its foot. If a book's pictures have no height, it ends earlier, since each of its chunks has
// to be drawn.
void DeviceChunkCollection::PaginateContent(HtSize size) {
    constexpr size_t MostChunks = 10'000;
    DeviceChunkPage* page = nullptr;
    size_t count = 0;
    for (const Pooled<DeviceChunkLine>& line : Lines) {
        count += line->Chunks.size();
        if (!page || page->LineOffsetY - line->Y + line->Height > size.Height || count > MostChunks) {
            page = &NewPage(*line);
            count = line->Chunks.size();
        }
        page->LastLine = line->Index;
    }
}

}  // namespace Hypertype::Core
