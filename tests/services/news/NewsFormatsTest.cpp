/*
 * Checks the parsing of news definitions and the reading of JPEG and PVR pictures, where a file
 * that loads is then cut short or damaged and has to be refused.
 */
#include <gtest/gtest.h>

#include "services/news/NewsFeedManager.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::VantleCommon {

namespace {

TEST(NewsFormatsTest, ADefinitionNamesPagesAndPopupsAndNoPaths) {
    std::string items;
    for (const NewsFeedItemConfig& item : NewsFeedManager::ParseDefinition(
             "a\r\n\r\n// b\nc Popup\nd popup\ne  Popup\n../f\ng?h Popup\n //i\nj-k_1 Page"))
        items += item.Name + ":" + NameOf(item.Type) + " ";
    EXPECT_EQ(items, "a:Page c:Popup d:Page e:Page j-k_1:Page ");
}

TEST(NewsFormatsTest, PicturesAreMeasuredBeforeTheyAreDecoded) {
    std::string file = Vantle::ReadFile("docs/news/release/pages/marsh/image.jpg").value();
    EXPECT_EQ(NewsImage::FromJpeg(file).value().Width, 512u);
    EXPECT_FALSE(NewsImage::FromJpeg(file.substr(0, 30)));
    // After the two marker bytes come two of length and one of precision, so this is the height's
    // high byte: at least 32512 rows are now claimed.
    file[file.find("\xFF\xC0") + 5] = 0x7F;
    EXPECT_FALSE(NewsImage::FromJpeg(file));
}

TEST(NewsFormatsTest, ASwappedPvrFileIsReversedAndItsOffsetsAreChecked) {
    std::string file = "\x03RVP" + std::string(48, 0) + "mabcd";
    // Big-endian fields: 2 at 24, 4 at 28, and a metadata size of 1 at 48, so "m" is skipped and
    // the pixels start at 53.
    file[27] = 2, file[31] = 4, file[51] = 1;
    EXPECT_EQ(NewsImage::FromPvr(file).value().Bytes, "dcba");
    EXPECT_FALSE(NewsImage::FromPvr(file.substr(0, 56)));
    // Added to the 52 header bytes in 32 bits, this size would wrap round to 51.
    file.replace(48, 4, 4, '\xFF');
    EXPECT_FALSE(NewsImage::FromPvr(file));
}

}  // namespace

}  // namespace Veskaran::VantleCommon
