#pragma once

#include <filesystem>
#include <functional>
#include <map>

#include "reader/hypertype/HtCompiler.h"
#include "stage/render/Texture.h"
#include "vantle/math/Rect.h"

namespace Veskaran::QuorvelVantle {

class EpubArchive;
class EpubFileReader;

// A place in the text, which stays the same however the pages break.
struct ReaderBookmark {
    int Chapter = 0, Chunk = 0;

    static const ReaderBookmark BlankBookmark;

    // From "3,17". What doesn't read is 0.
    static ReaderBookmark Parse(std::string_view text);
    std::string ToString() const;
    bool operator==(const ReaderBookmark&) const = default;
};

struct ReaderPage {
    int Chapter = 0, Page = 0;
    bool operator==(const ReaderPage&) const = default;
};

// One document of a book, which begins on a page of its own.
class ReaderChapter {
public:
    ReaderChapter(std::string path, std::string contents);

    void Compile() { HtmlCompiler->Compile(Contents, Path); }
    void Resize(Vantle::Vector2 size);
    void Show(const Vantle::Rect& rect, int page);
    void Draw() { HtmlCompiler->Draw(); }
    void Hide() { HtmlCompiler->Hide(); }
    int PageCount() const { return HtmlCompiler->PageCount(); }
    // A chapter doesn't know its own number, and gives 0 for it.
    ReaderBookmark GetBookmark(int page) const { return {0, HtmlCompiler->GetFirstChunkIndex(page)}; }
    int GetPage(ReaderBookmark bookmark) const {
        return HtmlCompiler->GetPageContainingChunk(bookmark.Chunk);
    }

    Hypertype::Core::Pooled<Hypertype::HtCompiler> HtmlCompiler;
    std::string Path, Contents;
};

// A book's chapters and pictures, paged through as one, and its stored bookmark.
class ReaderBook {
public:
    static std::filesystem::path GetBookPath(const std::string& filename);
    // The book's translation into the player's language, where there is one.
    static std::filesystem::path GetTranslatedBookPath(const std::string& filename);

    // The limits of a book, since a file of a few kilobytes can name one text or large picture again and
    // again.
    static constexpr size_t MaxText = 4 << 20, MaxChapters = 1000, MaxPixels = 64 << 20;

    ReaderBook() = default;
    explicit ReaderBook(std::vector<ReaderChapter> chapters) : _chapters(std::move(chapters)) { Compile(); }

    // The book must outlast the file reader's load.
    void LoadAsync(EpubFileReader& file, const std::string& filename, std::function<void()> onComplete);
    void TakeContents(const EpubArchive& archive);
    bool IsLoading() const { return _isLoading; }
    bool HasFailed() const { return _hasFailed; }

    void Resize(Vantle::Vector2 size);
    void Show(const Vantle::Rect& rect, ReaderPage page);
    void Draw();
    void Hide();
    Vantle::TexturePtr GetImage(std::string_view path) const;

    // Chapters without pages are passed over.
    int GetChapterPageCount(int chapter) const;
    int GetPageNumber(ReaderPage page) const;  // from 0, through the whole book
    ReaderPage GetFirstPage() const;
    ReaderPage GetLastPage() const;
    bool TryGetNextPage(ReaderPage& page) const;
    bool TryGetPrevPage(ReaderPage& page) const;
    bool HasNextPage(ReaderPage page) const { return TryGetNextPage(page); }
    bool HasPrevPage(ReaderPage page) const { return TryGetPrevPage(page); }

    ReaderBookmark GetBookmarkForPage(ReaderPage page) const;
    // The nearest page, where the book has no such place.
    ReaderPage TryGetPageFromBookmark(ReaderBookmark bookmark) const;
    void SaveBookmark(ReaderBookmark bookmark) const;
    ReaderBookmark LoadBookmark() const;

private:
    int ChapterCount() const { return int(_chapters.size()); }
    const ReaderChapter* GetChapter(int chapter) const;
    void Compile();

    bool _isLoading = false, _hasFailed = false;
    std::string _bookSaveKey;
    std::vector<ReaderChapter> _chapters;
    std::map<std::string, Vantle::TexturePtr, std::less<>> _images;
};

}  // namespace Veskaran::QuorvelVantle
