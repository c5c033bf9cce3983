#include "client/books/ReaderBook.h"

#include <gtest/gtest.h>

#include "reader/hypertype/HtEngine.h"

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
    book.Resize({100, 10});
    return book;
}

TEST(ReaderBookTest, PagesRunAcrossChaptersAndPassEmptyOnes) {
    const ReaderBook book = BookOf({0, 2, 0, 3, 0});
    ReaderPage page = book.GetFirstPage();
    std::vector<ReaderPage> pages{page};
    while (book.TryGetNextPage(page)) pages.push_back(page);
    EXPECT_EQ(pages, (std::vector<ReaderPage>{{1, 0}, {1, 1}, {3, 0}, {3, 1}, {3, 2}}));
    EXPECT_EQ(page, book.GetLastPage());

    for (int number = 4; number >= 0; --number) {
        EXPECT_EQ(book.GetPageNumber(page), number);
        EXPECT_EQ(book.TryGetPageFromBookmark(book.GetBookmarkForPage(page)), page);
        EXPECT_EQ(book.TryGetPrevPage(page), number > 0);
    }
}

TEST(ReaderBookTest, PlacesThatNoLongerExistLeadToTheNearest) {
    const ReaderBook book = BookOf({2, 4});
    ReaderPage page{1, 9};
    EXPECT_TRUE(book.TryGetPrevPage(page));
    EXPECT_EQ(page, (ReaderPage{1, 3}));
    EXPECT_EQ(book.TryGetPageFromBookmark({12, 99}), (ReaderPage{1, 3}));
    EXPECT_EQ(book.TryGetPageFromBookmark({-1, 0}), ReaderPage{});

    const ReaderBook empty = BookOf({});
    EXPECT_FALSE(empty.HasNextPage(empty.GetFirstPage()) || empty.HasPrevPage(empty.GetLastPage()));
    EXPECT_EQ(empty.GetBookmarkForPage({3, 3}), ReaderBookmark{});

    for (const auto& [stored, read] :
         {std::pair{"3, 17", "3,17"}, {"x,5", "0,5"}, {"3", "0,0"}, {"3,4,5", "0,0"}})
        EXPECT_EQ(ReaderBookmark::Parse(stored).ToString(), read);
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
