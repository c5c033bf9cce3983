/*
 * Takes a document from markup to drawing. Compile turns the source into chunks, Resize lays them
 * out into lines and pages, Show builds the drawables of a page, and Draw draws those. The calls
 * have to come in that order, and Resize again after each Compile. The document and the drawables
 * exist only between OnAcquire and OnRelease.
 */
#include "reader/hypertype/HtCompiler.h"

#include <algorithm>

#include "reader/hypertype/HtmlChunk.h"
#include "reader/hypertype/Reader.h"

namespace Hypertype {

using namespace Core;

void HtCompiler::OnAcquire() {
    CompiledWidth = CompiledHeight = 0;
    _document = OP<DeviceChunkCollection>::Acquire();
    _drawables = OP<DrawableChunkCollection>::Acquire();
}

// The drawables go first, as they may point to chunks of the document.
void HtCompiler::OnRelease() {
    _drawables.reset();
    _document.reset();
}

void HtCompiler::Compile(std::string_view source, std::string_view path) {
    Reader reader;
    reader.SetSource(source);
    const Pooled<HtmlChunkCollection> chunks = OP<HtmlChunkCollection>::Acquire();
    chunks->Read(reader);
    Compile(chunks->Items, path);
}

void HtCompiler::Compile(std::span<const Pooled<HtmlChunk>> chunks, std::string_view path) {
    Hide();  // what is shown may point to the old chunks
    _document->Parse(chunks, path);
    CompiledWidth = CompiledHeight = 0;
}

// Show works by page, so a host that means to use it has to paginate. What is shown already is
// left as it was.
void HtCompiler::Resize(HtSize size, bool paginate) {
    _document->ClearPages();
    _document->LayoutContent(size);
    if (paginate) _document->PaginateContent(size);
}

const DeviceChunkPage* HtCompiler::Page(int index) const {
    return index >= 0 && index < PageCount() ? _document->Pages[size_t(index)].get() : nullptr;
}

void HtCompiler::Show(const HtRect& rect, int pageIndex) {
    const DeviceChunkPage* page = Page(pageIndex);
    if (!page) return;
    // Takes the offset of the page's first line away: for a rectangle at X 10, Y 20 and offsets 0
    // and -600, the origin is 10, 620.
    const HtRect origin = rect.Offset(-page->LineOffsetX, -page->LineOffsetY);
    for (int line = page->FirstLine; line <= page->LastLine; ++line)
        for (DeviceChunk* chunk : _document->Lines[size_t(line)]->Chunks)
            _drawables->Add(chunk->Build(origin));
}

void HtCompiler::Draw() {
    for (const DrawablePtr& drawable : _drawables->Items) drawable->Draw();
}

// Taken before a Resize and given to GetPageContainingChunk after it, the index finds the reader's
// place again.
int HtCompiler::GetFirstChunkIndex(int pageIndex) const {
    const DeviceChunkPage* page = Page(pageIndex);
    const DeviceChunkLine* line = page ? _document->Lines[size_t(page->FirstLine)].get() : nullptr;
    return line && !line->IsEmpty() ? line->Chunks.front()->Index : 0;
}

// A chunk that is on no line counts as being on the last page.
int HtCompiler::GetPageContainingChunk(int chunkIndex) const {
    for (const Pooled<DeviceChunkPage>& page : _document->Pages)
        for (int line = page->FirstLine; line <= page->LastLine; ++line)
            if (std::ranges::count(_document->Lines[size_t(line)]->Chunks, chunkIndex, &DeviceChunk::Index) >
                0)
                return page->Index;
    // Without pages this gives 0 rather than -1.
    return std::max(PageCount() - 1, 0);
}

// The first match in document order wins. The string belongs to the document's links, so it can't
// be kept beyond them.
const std::string* HtCompiler::GetLink(int x, int y) const {
    for (const auto& [chunk, target] : _document->Links)
        if (chunk->Contains(x, y)) return target.get();
    return nullptr;
}

// Moves only the chunks, not the lines or the offsets of the pages. Repeated calls add up.
void HtCompiler::Offset(int dx, int dy) {
    for (const Pooled<DeviceChunk>& chunk : _document->Chunks) chunk->Rect = chunk->Rect.Offset(dx, dy);
}

}  // namespace Hypertype
