/*
 * Checks that EpubArchive finds its way through a zipped book and refuses damaged or incomplete
 * ones with EpubError. The tests pack entries in memory with Zip and hand the bytes to the
 * constructor, which follows the container to the package file and reads title, manifest and
 * spine. GetPath then turns a manifest id into a path for ReadText. Book is shared by the tests,
 * some of which pick its entries by position, so the container must stay first and the package
 * second.
 */
#include "reader/epub/EpubArchive.h"

#include <gtest/gtest.h>

#include <chrono>

#include "tests/reader/Zip.h"

namespace Veskaran::QuorvelVantle {
namespace {

// Several entries are odd on purpose. The id "one" is given twice and the first wins, one item has
// no id, and "foreign" lacks the prefix o and so falls into another namespace. The href
// Text/One.xhtml differs in case from the entry's name. "wide" is big-endian UTF-16 and needs its
// length of 6 spelled out, because it contains zero bytes.
const Entries Book = {
    {"META-INF/container.xml", R"(<container xmlns="urn:oasis:names:tc:opendocument:xmlns:container">
        <rootfiles><rootfile full-path="OEBPS/content.opf"/></rootfiles></container>)"},
    {"OEBPS/content.opf",
     R"(<o:package xmlns:o="http://www.idpf.org/2007/opf" xmlns="http://purl.org/dc/elements/1.1/">
        <o:metadata><title>Tale</title></o:metadata>
        <o:manifest>
          <o:item id="one" href="Text/One.xhtml"/><o:item id="one" href="x.png" media-type="image/png"/>
          <o:item id="jpeg" href="a.jpg" media-type="IMAGE/JPEG"/><o:item id="gif" href="a.gif" media-type="image/gif"/>
          <o:item href="nameless.png" media-type="image/png"/><item id="foreign" href="b.png" media-type="image/png"/>
        </o:manifest>
        <o:spine><o:itemref idref="one"/><o:itemref idref="one"/></o:spine></o:package>)"},
    {"OEBPS/text/one.xhtml", "\xEF\xBB\xBFOnce"},
    {"wide", std::string("\xFE\xFF\0\xE4\0h", 6)},
    {"empty", ""},
};

TEST(EpubArchiveTest, ListsAndReadsABook) {
    const EpubArchive archive(Zip(Book));
    EXPECT_EQ(archive.Content().Title, "Tale");
    EXPECT_EQ(archive.Content().Spine, (std::vector<std::string>{"one", "one"}));
    // Media types are compared without regard to case, GIF is left out, and the second "one" does
    // not count as a picture.
    EXPECT_EQ(archive.Content().ImageList, std::vector<std::string>{"jpeg"});
    EXPECT_EQ(archive.ReadText(archive.GetPath("one")), "Once");
    EXPECT_EQ(archive.ReadText("/OEBPS\\text//one.xhtml"), "Once");
    EXPECT_EQ(archive.ReadText("wide"), "äh");
    // The manifest lists this picture but the archive has no such entry, so having a path does not
    // mean having data.
    EXPECT_EQ(archive.ReadText(archive.GetPath("jpeg")), std::nullopt);
    EXPECT_EQ(archive.RetrieveEntryData("empty"), std::nullopt);
}

TEST(EpubArchiveTest, RefusesWhatIsNoBook) {
    std::string damaged = Zip(Book);
    // "Sale" is still sound XML, so parsing alone would not notice; the checksum that zip keeps
    // for each entry no longer fits. This relies on "Tale" standing unpacked in the archive.
    damaged[damaged.find("Tale")] = 'S';
    for (const std::string& bytes :
         {std::string(), std::string("PK nonsense"), Zip({Book[1]}), Zip({Book[0]}),
          Zip({{Book[0].first, "<container/>"}, Book[1]}), damaged})
        EXPECT_THROW(EpubArchive{bytes}, EpubError);
}

// Its text is packed to some kilobytes.
TEST(EpubArchiveTest, AnElementWithVeryManyAttributesIsReadInNoTime) {
    // The namespace comes after 100,000 attributes, and each of the 100,000 items needs it.
    // Searching the attributes anew for each item would take some 10,000,000,000 steps. The items
    // have no id, so the manifest stays empty.
    std::string attributes, items;
    for (int i = 0; i < 100'000; ++i) {
        attributes += " a=''";
        items += "<item/>";
    }
    const std::string book =
        Zip({Book[0],
             {Book[1].first, "<package" + attributes + R"( xmlns="http://www.idpf.org/2007/opf"><manifest>)" +
                                 items + "</manifest></package>"}});
    const auto start = std::chrono::steady_clock::now();
    EXPECT_TRUE(EpubArchive(book).Content().Manifest.empty());
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
}

TEST(EpubArchiveTest, DamageToAnyByteIsRefusedOrHarmless) {
    const std::string sound = Zip(Book);
    for (size_t at = 0; at < sound.size(); ++at) {
        std::string damaged = sound;
        // Flips all eight bits of one byte at a time. The archive may throw EpubError or fail to
        // give the text, but it must never return a wrong title or text, and any other exception
        // fails the test.
        damaged[at] = char(~damaged[at]);
        try {
            const EpubArchive archive(damaged);
            EXPECT_EQ(archive.Content().Title, "Tale") << at;
            EXPECT_EQ(archive.ReadText(archive.GetPath("one")).value_or("Once"), "Once") << at;
        } catch (const EpubError&) {
        }
    }
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
