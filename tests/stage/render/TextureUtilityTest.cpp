/*
 * Checks the memory size computed for textures, with four bytes a pixel by default, one for
 * Alpha8, and with mipmaps.
 */
#include "stage/render/TextureUtility.h"

#include <gtest/gtest.h>

using namespace Vantle;

TEST(TextureUtilityTest, MipmapsCountDownToOnePixelAlongTheLongerSide) {
    Texture strip(8, 2);
    EXPECT_EQ(TextureUtility::GetSize(strip), 16 * 4);
    strip.SetFilter(FilterMode::Mipmaps);
    // The levels are 8x2, 4x1, 2x1 and 1x1, as the shorter side stops at one.
    EXPECT_EQ(TextureUtility::GetSize(strip), (16 + 4 + 2 + 1) * 4);
    EXPECT_EQ(TextureUtility::GetSize(Texture(8, 2, TextureFormat::Alpha8)), 16);
}
