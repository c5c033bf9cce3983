/*
 * Encodes growing pieces of one byte sequence, decodes them again and tries damaged texts.
 */
#include "common/text/Base64.h"

#include <gtest/gtest.h>

namespace Veskaran::Common {
namespace {

TEST(Base64Test, GoesThereAndBack) {
    const std::vector<uint8_t> bytes{0, 255, 'f', 'o', 251, 'b', 'a'};
    const std::string texts[] = {"",         "AA==",     "AP8=",     "AP9m",
                                 "AP9mbw==", "AP9mb/s=", "AP9mb/ti", "AP9mb/tiYQ=="};
    // texts[count] belongs to the first count bytes, so the lengths pass through each kind of
    // padding twice.
    for (size_t count = 0; count < std::size(texts); ++count) {
        const std::vector<uint8_t> some(bytes.begin(), bytes.begin() + std::ptrdiff_t(count));
        EXPECT_EQ(ToBase64(some), texts[count]);
        EXPECT_EQ(FromBase64(texts[count]), some);
    }
    // Wrong lengths, a foreign character, padding before the end and a line break are all refused.
    for (const char* damaged : {"A", "AA=", "A===", "AP*m", "AA==AP9m", "AP9m\n"})
        EXPECT_FALSE(FromBase64(damaged)) << damaged;
}

}  // namespace
}  // namespace Veskaran::Common
