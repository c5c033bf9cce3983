#include "reader/epub/EpubArchive.h"

#include <gtest/gtest.h>

namespace Veskaran::QuorvelVantle {
namespace {

using Entries = std::vector<std::pair<std::string, std::string>>;

uint32_t ZipChecksum(std::string_view bytes) {
    uint32_t sum = ~0u;
    for (const uint8_t byte : bytes) {
        sum ^= byte;
        for (int bit = 0; bit < 8; ++bit) sum = sum >> 1 ^ (sum & 1 ? 0xEDB88320 : 0);
    }
    return ~sum;
}

// Without compression.
std::string Zip(const Entries& entries) {
    const auto number = [](size_t value, size_t bytes) {
        return std::string(reinterpret_cast<char*>(&value), bytes);
    };
    std::string files, directory;
    for (const auto& [name, content] : entries) {
        const std::string facts = number(10, 2) + number(0, 8) + number(ZipChecksum(content), 4) +
                                  number(content.size(), 4) + number(content.size(), 4) +
                                  number(name.size(), 4);
        directory += "PK\1\2" + number(10, 2) + facts + std::string(10, 0) + number(files.size(), 4) + name;
        files += "PK\3\4" + facts + name + content;
    }
    return files + directory + "PK\5\6" + number(0, 4) + number(entries.size(), 2) +
           number(entries.size(), 2) + number(directory.size(), 4) + number(files.size(), 6);
}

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
    EXPECT_EQ(archive.Content().ImageList, std::vector<std::string>{"jpeg"});
    EXPECT_EQ(archive.ReadText(archive.GetPath("one")), "Once");
    EXPECT_EQ(archive.ReadText("/OEBPS\\text//one.xhtml"), "Once");
    EXPECT_EQ(archive.ReadText("wide"), "äh");
    EXPECT_EQ(archive.ReadText(archive.GetPath("jpeg")), std::nullopt);
    EXPECT_EQ(archive.RetrieveEntryData("empty"), std::nullopt);
}

TEST(EpubArchiveTest, RefusesWhatIsNoBook) {
    std::string damaged = Zip(Book);
    damaged[damaged.find("Tale")] = 'S';
    for (const std::string& bytes :
         {std::string(), std::string("PK nonsense"), Zip({Book[1]}), Zip({Book[0]}),
          Zip({{Book[0].first, "<container/>"}, Book[1]}), damaged})
        EXPECT_THROW(EpubArchive{bytes}, EpubError);
}

TEST(EpubArchiveTest, DamageToAnyByteIsRefusedOrHarmless) {
    const std::string sound = Zip(Book);
    for (size_t at = 0; at < sound.size(); ++at) {
        std::string damaged = sound;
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
