/*
 * Checks paging, bookmarks and the limits on what a book may load. Paging tests build chapters
 * directly through BookOf, with known page counts; the limit tests pack the entries from BookWith
 * into a zip and hand it to TakeContents as an archive. Pages exist once Resize has given the book
 * a size.
 */
#include "client/books/ReaderBook.h"

#include <gtest/gtest.h>

#include "reader/epub/EpubArchive.h"
#include "reader/hypertype/HtEngine.h"
#include "stage/render/Image.h"
#include "tests/reader/Zip.h"

namespace Veskaran::QuorvelVantle {
namespace {

// With one word on each page.
ReaderBook BookOf(std::initializer_list<int> pageCounts) {
    Hypertype::HtEngine::RegisterDevice(nullptr);
    std::vector<ReaderChapter> chapters;
    for (int pages : pageCounts) {
        std::string text;
        while (pages-- > 0) text += "<p size=10>word</p>";
        chapters.emplace_back("", text);
    }
    ReaderBook book(std::move(chapters));
    // The page is as high as one paragraph of size 10, so three paragraphs make three pages and an
    // empty text makes none.
    book.Resize({100, 10});
    return book;
}

// Adds the container and package files that lead a reader to the given manifest and spine.
Entries BookWith(const std::string& manifest, const std::string& spine, Entries files) {
    files.push_back({"META-INF/container.xml",
                     R"(<container xmlns="urn:oasis:names:tc:opendocument:xmlns:container">
            <rootfiles><rootfile full-path="book.opf"/></rootfiles></container>)"});
    files.push_back({"book.opf", R"(<package xmlns="http://www.idpf.org/2007/opf"><manifest>)" + manifest +
                                     "</manifest><spine>" + spine + "</spine></package>"});
    return files;
}

TEST(ReaderBookTest, PagesRunAcrossChaptersAndPassEmptyOnes) {
    const ReaderBook book = BookOf({0, 2, 0, 3, 0});
    ReaderPage page = book.GetFirstPage();
    std::vector<ReaderPage> pages{page};
    while (book.TryGetNextPage(page)) pages.push_back(page);
    EXPECT_EQ(pages, (std::vector<ReaderPage>{{1, 0}, {1, 1}, {3, 0}, {3, 1}, {3, 2}}));
    // The failed call that ended the loop must have left the page unchanged.
    EXPECT_EQ(page, book.GetLastPage());

    // Numbers run through the whole book from 0, so five pages end at 4. Stepping back comes last
    // in the loop because it moves the page, and it fails at number 0.
    for (int number = 4; number >= 0; --number) {
        EXPECT_EQ(book.GetPageNumber(page), number);
        EXPECT_EQ(book.TryGetPageFromBookmark(book.GetBookmarkForPage(page)), page);
        EXPECT_EQ(book.TryGetPrevPage(page), number > 0);
    }
}

TEST(ReaderBookTest, PlacesThatNoLongerExistLeadToTheNearest) {
    const ReaderBook book = BookOf({2, 4});
    // The second chapter has pages 0 to 3, so going back from 9 leads to 3 and not to 8.
    ReaderPage page{1, 9};
    EXPECT_TRUE(book.TryGetPrevPage(page));
    EXPECT_EQ(page, (ReaderPage{1, 3}));
    EXPECT_EQ(book.TryGetPageFromBookmark({12, 99}), (ReaderPage{1, 3}));
    EXPECT_EQ(book.TryGetPageFromBookmark({-1, 0}), ReaderPage{});

    const ReaderBook empty = BookOf({});
    EXPECT_FALSE(empty.HasNextPage(empty.GetFirstPage()) || empty.HasPrevPage(empty.GetLastPage()));
    EXPECT_EQ(empty.GetBookmarkForPage({3, 3}), ReaderBookmark{});

    // A space is accepted and a part that is no number reads as 0, but a wrong number of parts
    // discards the whole bookmark.
    for (const auto& [stored, read] :
         {std::pair{"3, 17", "3,17"}, {"x,5", "0,5"}, {"3", "0,0"}, {"3,4,5", "0,0"}})
        EXPECT_EQ(ReaderBookmark::Parse(stored).ToString(), read);
}

TEST(ReaderBookTest, ASmallFileCannotFillTheMemory) {
    const auto repeated = [](int count, const std::string& text) {
        std::string all;
        for (int i = 0; i < count; ++i) all += Common::Format(text, i);
        return all;
    };
    const std::string picture = Vantle::Image(4096, 4096).EncodePng();
    // Nine chapters come from one stored file. Each holds a ninth of MaxText in spaces plus its
    // markup, so the ninth goes over the limit.
    Entries files =
        BookWith(R"(<item id="one" href="one.html"/>)" +
                     repeated(5, R"(<item id="p{0}" href="{0}.png" media-type="image/png"/>)"),
                 repeated(9, R"(<itemref idref="one"/>)"),
                 {{"one.html", "<p size=10>word</p>" + std::string(ReaderBook::MaxText / 9, ' ')}});
    for (int i = 0; i < 5; ++i) files.emplace_back(std::to_string(i) + ".png", picture);

    Hypertype::HtEngine::RegisterDevice(nullptr);
    ReaderBook book;
    book.TakeContents(EpubArchive(Zip(files)));
    book.Resize({100, 10});
    // Eight chapters fit, and the last of them has index 7.
    EXPECT_EQ(book.GetLastPage().Chapter, 7);
    EXPECT_TRUE(book.GetImage("3.png"));
    // Four of the large pictures are taken and the fifth is refused.
    EXPECT_FALSE(book.GetImage("4.png"));
}

TEST(ReaderBookTest, ASmallFileCannotHoldUpTheGame) {
    // By so many spellings of its name.
    const auto hasPictureAfter = [](int count, const std::string& other) {
        std::string manifest;
        // The slashes make different spellings of one name: tiny.png, /tiny.png, //tiny.png and so
        // on.
        for (int i = 0; i < count; ++i)
            manifest += Common::Format(R"(<item id="{0}" href="{1}{2}" media-type="image/png"/>)", i,
                                       std::string(size_t(i), '/'), other);
        // Comes last in the manifest, so it loads just if the entries before it haven't used up
        // the limit.
        manifest += R"(<item id="last" href="last.png" media-type="image/png"/>)";
        const std::string picture = Vantle::Image(1, 1).EncodePng();
        ReaderBook book;
        book.TakeContents(
            EpubArchive(Zip(BookWith(manifest, "", {{"tiny.png", picture}, {"last.png", picture}}))));
        return book.GetImage("last.png") != nullptr;
    };
    Hypertype::HtEngine::RegisterDevice(nullptr);
    EXPECT_TRUE(hasPictureAfter(500, "tiny.png"));
    EXPECT_FALSE(hasPictureAfter(2000, "tiny.png"));
    // No file of this name is in the archive, and such entries exhaust the limit sooner: 50 are
    // too many, where 500 spellings of an existing file still pass.
    EXPECT_TRUE(hasPictureAfter(5, "damaged.png"));
    EXPECT_FALSE(hasPictureAfter(50, "damaged.png"));
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
