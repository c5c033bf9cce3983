/*
 * Checks Format, which puts values into numbered places with an optional width and layout, and the
 * layouts for numbers and times. A text with a broken placeholder comes back unchanged instead of
 * failing.
 */
#include "common/text/Format.h"

#include <gtest/gtest.h>

#include "common/logging/LogTag.h"

namespace Veskaran::Common {
namespace {

struct Named {
    std::string ToString() const { return "named"; }
};

TEST(FormatTest, PutsValuesIntoTheirPlaces) {
    EXPECT_EQ(Format("{1} and {0}, {{0}}", "a", 2), "2 and a, {0}");
    // A negative width aligns to the left. Width counts characters, not bytes: é has two bytes in
    // UTF-8 but still gets two spaces to fill three places.
    EXPECT_EQ(Format("[{0,5}|{0,-5}|{1,3}]", 42, "é"), "[   42|42   |  é]");
    EXPECT_EQ(
        Format("{0} {1} {2} {3}", true, LogErrorType::Disconnect, Named(), static_cast<Named*>(nullptr)),
        "True Disconnect named ");
    // The two long numbers don't fit their purpose: -2147483648 has no positive int, and the last
    // index overflows any integer type.
    for (const char* broken :
         {"{", "{0", "{x}", "{7}", "{0,}", "{0,-2147483648}", "}", "{-1}", "{99999999999999999999}"})
        EXPECT_EQ(Format(broken, 1), broken) << "a placeholder without a value stays";
}

TEST(FormatTest, LaysOutNumbers) {
    // Halves are rounded away from zero, so 2.5 becomes 3 and 0.25 becomes 0.3. A value that
    // rounds to zero loses its minus sign.
    const struct {
        const char* Layout;
        double Value;
        const char* Text;
    } cases[] = {{"{0}", 0.1, "0.1"},
                 {"{0}", 100000, "100000"},
                 {"{0}", 1e20, "1E+20"},
                 {"{0}", -0.0, "0"},
                 {"{0:0.##}", 1.5, "1.5"},
                 {"{0:0.##}", 2, "2"},
                 {"{0:0.##}", 0.005, "0.01"},
                 {"{0:0.00}", 99.995, "100.00"},
                 {"{0:0.00}", -0.001, "0.00"},
                 {"{0:0}", 2.5, "3"},
                 {"{0:00}", 7, "07"},
                 {"{0:F1}", 0.25, "0.3"},
                 {"{0:F}", -1234.5, "-1234.50"},
                 {"{0:N0}", 1234567, "1,234,567"},
                 {"{0:#,##0.00}", 1234.5, "1,234.50"},
                 {"{0:#,##0.00}", 0.5, "0.50"},
                 {"{0:#,###}", 123, "123"},
                 {"{0:#,###}", 0, ""}};
    for (const auto& [layout, value, text] : cases) EXPECT_EQ(Format(layout, value), text) << layout;
    // A float keeps its own shortest digits. Printed as a double it would show
    // 0.15000000596046448.
    EXPECT_EQ(Format("{0} {0:0.0}", 0.15f), "0.15 0.2");
    EXPECT_EQ(Format("{0:D2} {0:00} {1:X2} {1:x} {2:X8} {2}", 5, 171, -1), "05 05 AB ab FFFFFFFF -1");
    // INT64_MIN has no positive counterpart, so its digits can't be had by simply changing the
    // sign.
    EXPECT_EQ(Format("{0:N0} {0}", INT64_MIN), "-9,223,372,036,854,775,808 -9223372036854775808");
}

TEST(FormatTest, LaysOutTimes) {
    std::tm time{};
    // std::tm counts years from 1900 and months from 0, so this is 9 January 2026. The hour 14 is
    // 02 PM in the hh form.
    time.tm_year = 126, time.tm_mon = 0, time.tm_mday = 9, time.tm_hour = 14, time.tm_min = 5;
    EXPECT_EQ(Format("{0:H:mm:ss}", time), "14:05:00");
    EXPECT_EQ(Format("{0:yyyy-MM-dd_hh-mm-ss-tt}", time), "2026-01-09_02-05-00-PM");
}

}  // namespace
}  // namespace Veskaran::Common
