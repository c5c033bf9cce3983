#pragma once

#include "reader/hypertype/DeviceChunkCollection.h"

namespace Hypertype {

// One document, from HtEngine::GetCompiler: compiled once, resized whenever the page or the fonts change,
// and shown page by page.
class HtCompiler : public Core::PoolableObject {
public:
    // For a host to keep; only compiling and UpdateHeight reset them.
    int CompiledWidth = 0, CompiledHeight = 0;

    void Compile(std::string_view source, std::string_view path);
    void Compile(std::span<const Core::Pooled<Core::HtmlChunk>> chunks, std::string_view path);
    void Resize(HtSize size, bool paginate);
    int PageCount() const { return int(_document->Pages.size()); }

    // Adds a page to what is shown, with its top left corner at that of the rectangle.
    void Show(const HtRect& rect, int pageIndex);
    void Hide() { _drawables->Items.clear(); }
    void Draw();

    // A chunk keeps its index whatever the layout, so it can mark a place. Both give 0 where they know none.
    int GetFirstChunkIndex(int pageIndex) const;
    int GetPageContainingChunk(int chunkIndex) const;

    // Null where there is none.
    const std::string* GetLink(int x, int y) const;
    void Offset(int dx, int dy);
    void UpdateHeight() { CompiledHeight = 0; }

    const Core::DeviceChunkCollection& Document() const { return *_document; }

protected:
    void OnAcquire() override;
    void OnRelease() override;

private:
    const Core::DeviceChunkPage* Page(int index) const;

    Core::Pooled<Core::DeviceChunkCollection> _document;
    Core::Pooled<Core::DrawableChunkCollection> _drawables;
};

}  // namespace Hypertype
