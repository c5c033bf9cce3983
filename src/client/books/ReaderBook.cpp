#include "client/books/ReaderBook.h"

#include "client/books/EpubFileReader.h"
#include "common/logging/Log.h"
#include "common/text/ParseNumber.h"
#include "common/util/Paths.h"
#include "localisation/StringTable.h"
#include "persistence/SaveGame.h"
#include "reader/epub/EpubArchive.h"
#include "reader/hypertype/HtEngine.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::SaveGame;
using VantleCommon::SaveGameCategory;

namespace {

Hypertype::HtSize CreateHtSize(Vantle::Vector2 size) { return {int(size.x), int(size.y)}; }

// The result's Y is the top edge.
Hypertype::HtRect CreateHtRect(const Vantle::Rect& rect) {
    return {int(std::floor(rect.x)), int(std::floor(rect.Max().y)), int(rect.width), int(rect.height)};
}

}  // namespace

const ReaderBookmark ReaderBookmark::BlankBookmark;

ReaderBookmark ReaderBookmark::Parse(std::string_view text) {
    const std::vector<std::string_view> parts = Common::Split(text, ',');
    if (parts.size() != 2) return BlankBookmark;
    return {Common::ParseNumber<int>(parts[0]).value_or(0), Common::ParseNumber<int>(parts[1]).value_or(0)};
}

std::string ReaderBookmark::ToString() const { return Common::Format("{0},{1}", Chapter, Chunk); }

ReaderChapter::ReaderChapter(std::string path, std::string contents)
    : HtmlCompiler(Hypertype::HtEngine::GetCompiler()),
      Path(std::move(path)),
      Contents(std::move(contents)) {}

void ReaderChapter::Resize(Vantle::Vector2 size) { HtmlCompiler->Resize(CreateHtSize(size), true); }

void ReaderChapter::Show(const Vantle::Rect& rect, int page) { HtmlCompiler->Show(CreateHtRect(rect), page); }

// Loading.

std::filesystem::path ReaderBook::GetBookPath(const std::string& filename) {
    if (filename.empty()) return {};
    return Vantle::ProgramFolder() / "Novellas" / (Common::MakeValidFileName(filename) + ".epub");
}

std::filesystem::path ReaderBook::GetTranslatedBookPath(const std::string& filename) {
    const std::filesystem::path translation = GetBookPath(
        Common::Format("{0}.{1}", filename, VantleCommon::StringTable::Instance()->CurrentLanguage()));
    return std::filesystem::exists(translation) ? translation : GetBookPath(filename);
}

void ReaderBook::LoadAsync(EpubFileReader& file, const std::string& filename,
                           std::function<void()> onComplete) {
    if (filename.empty()) return;
    _bookSaveKey = "Novella-" + filename;
    const std::filesystem::path path = GetTranslatedBookPath(filename);
    _isLoading = file.LoadAsync(path, [this, onComplete](const EpubArchive* archive) {
        if (archive) TakeContents(*archive);
        _isLoading = false;
        _hasFailed = !archive;
        if (archive && onComplete) onComplete();
    });
}

void ReaderBook::TakeContents(const EpubArchive& archive) {
    size_t textLeft = MaxText, chaptersLeft = MaxChapters, pixelsLeft = MaxPixels;
    for (const std::string& id : archive.Content().Spine) {
        const std::string path = archive.GetPath(id);
        if (path.empty()) continue;
        std::optional<std::string> text = archive.ReadText(path);
        const size_t size = text ? text->size() : MaxText / 64;  // a damaged text is read to its end, too
        if (size > textLeft || chaptersLeft-- == 0) {
            Log::Warn("The book is too long, and ends before {0}", path);
            break;
        }
        textLeft -= size;
        if (text)
            _chapters.emplace_back(path, std::move(*text));
        else
            Log::Warn("The book has no chapter {0}", path);
    }
    for (const std::string& id : archive.Content().ImageList) {
        const std::string path = archive.GetPath(id);
        if (_images.contains(path)) continue;
        const Vantle::TexturePtr image = EpubFileReader::ReadImage(archive, path);
        // The smallest has to be looked for among all files, and a damaged one may be as large as any.
        const size_t pixels =
            image ? std::max(size_t(image->Width()) * size_t(image->Height()), MaxPixels / 1000)
                  : MaxPixels / 16;
        if (pixels > pixelsLeft) {
            Log::Warn("The book's pictures are too large, and end before {0}", path);
            break;
        }
        pixelsLeft -= pixels;
        _images[path] = image;
    }
    Compile();
}

// Showing.

void ReaderBook::Compile() {
    for (ReaderChapter& chapter : _chapters) chapter.Compile();
}

void ReaderBook::Resize(Vantle::Vector2 size) {
    for (ReaderChapter& chapter : _chapters) chapter.Resize(size);
}

void ReaderBook::Show(const Vantle::Rect& rect, ReaderPage page) {
    if (GetChapter(page.Chapter)) _chapters[size_t(page.Chapter)].Show(rect, page.Page);
}

void ReaderBook::Draw() {
    for (ReaderChapter& chapter : _chapters) chapter.Draw();
}

void ReaderBook::Hide() {
    for (ReaderChapter& chapter : _chapters) chapter.Hide();
}

Vantle::TexturePtr ReaderBook::GetImage(std::string_view path) const {
    const auto found = _images.find(Common::Trim(Common::VantlePath::ChangeSlashes(path), "/"));
    return found == _images.end() ? nullptr : found->second;
}

// Paging.

const ReaderChapter* ReaderBook::GetChapter(int chapter) const {
    return chapter >= 0 && chapter < ChapterCount() ? &_chapters[size_t(chapter)] : nullptr;
}

int ReaderBook::GetChapterPageCount(int chapter) const {
    return GetChapter(chapter) ? GetChapter(chapter)->PageCount() : 0;
}

int ReaderBook::GetPageNumber(ReaderPage page) const {
    int number = page.Page;
    for (int chapter = 0; chapter < page.Chapter; ++chapter) number += GetChapterPageCount(chapter);
    return number;
}

ReaderPage ReaderBook::GetFirstPage() const {
    ReaderPage page{0, -1};
    return TryGetNextPage(page) ? page : ReaderPage{std::max(ChapterCount() - 1, 0), 0};
}

ReaderPage ReaderBook::GetLastPage() const {
    ReaderPage page{ChapterCount(), 0};
    return TryGetPrevPage(page) ? page : ReaderPage{};
}

bool ReaderBook::TryGetNextPage(ReaderPage& page) const {
    ReaderPage next{page.Chapter, page.Page + 1};
    while (next.Page >= GetChapterPageCount(next.Chapter)) {
        next = {next.Chapter + 1, 0};
        if (next.Chapter >= ChapterCount()) return false;
    }
    page = next;
    return true;
}

bool ReaderBook::TryGetPrevPage(ReaderPage& page) const {
    ReaderPage previous{page.Chapter, std::min(page.Page, GetChapterPageCount(page.Chapter)) - 1};
    while (previous.Page < 0) {
        if (--previous.Chapter < 0) return false;
        previous.Page = GetChapterPageCount(previous.Chapter) - 1;
    }
    page = previous;
    return true;
}

// The bookmark.

ReaderBookmark ReaderBook::GetBookmarkForPage(ReaderPage page) const {
    if (page.Chapter < 0) page = GetFirstPage();
    if (page.Chapter >= ChapterCount()) page = GetLastPage();
    const ReaderChapter* chapter = GetChapter(page.Chapter);
    return chapter ? ReaderBookmark{page.Chapter, chapter->GetBookmark(page.Page).Chunk}
                   : ReaderBookmark::BlankBookmark;
}

ReaderPage ReaderBook::TryGetPageFromBookmark(ReaderBookmark bookmark) const {
    if (_chapters.empty()) return {};
    const int chapter = std::clamp(bookmark.Chapter, 0, ChapterCount() - 1);
    return {chapter, GetChapter(chapter)->GetPage(bookmark)};
}

void ReaderBook::SaveBookmark(ReaderBookmark bookmark) const {
    SaveGame::Instance()->SetString(SaveGameCategory::Novella, _bookSaveKey, bookmark.ToString());
}

ReaderBookmark ReaderBook::LoadBookmark() const {
    return ReaderBookmark::Parse(SaveGame::Instance()->GetString(SaveGameCategory::Novella, _bookSaveKey));
}

}  // namespace Veskaran::QuorvelVantle
