/*
 * Checks text helpers: hashes, letter case beyond ASCII, trimming, splitting, joining, replacing
 * and the cleaning of names. Source strings are UTF-8, so one letter can take several bytes.
 */
#include "common/text/Text.h"

#include <gtest/gtest.h>

#include "common/text/Braces.h"
#include "common/text/LetterCase.h"
#include "common/text/TextHash.h"

namespace Veskaran::Common {
namespace {

TEST(TextTest, HashesStayTheSame) {
    EXPECT_EQ(GetStableHashCode(""), 371857150);
    EXPECT_EQ(GetStableHashCode("a"), 372029373);
    EXPECT_EQ(GetStableHashCode("abc"), 1099313834);
    // The length is given so that the view reaches past the zero character. The hash stops there
    // and equals that of "abc".
    EXPECT_EQ(GetStableHashCode(std::string_view("abc\0d", 5)), 1099313834);
    EXPECT_EQ(TextHash("ab"), 97 * 31 + 98);
}

TEST(TextTest, ChangesTheCaseOfEveryAlphabetOfTheGame) {
    const std::pair<const char*, const char*> cases[] = {
        {"hello, world 1", "HELLO, WORLD 1"}, {"éàçñœÿ", "ÉÀÇÑŒŸ"}, {"łąźžő", "ŁĄŹŽŐ"},
        {"привет ёжик", "ПРИВЕТ ЁЖИК"},       {"αβγώ", "ΑΒΓΏ"},     {"漢字😀", "漢字😀"}};
    for (const auto& [small, capital] : cases) {
        EXPECT_EQ(ToUpper(small), capital);
        EXPECT_EQ(ToLower(capital), small);
        EXPECT_TRUE(EqualsIgnoreCase(small, capital));
    }
    // ß has no single capital in common use and stays. × and ÷ lie 32 apart among the letters of
    // Latin-1, so merely shifting that range would turn ÷ into ×.
    EXPECT_EQ(ToUpper("straße×÷"), "STRAßE×÷");
    EXPECT_EQ(FirstLetterToUpper("élan VITAL"), "Élan VITAL");
    EXPECT_EQ(FirstLetterToUpper(""), "");
}

TEST(TextTest, TrimsSplitsAndJoins) {
    EXPECT_EQ(Trim(" \t a b \n"), "a b");
    EXPECT_EQ(Trim("   "), "");
    // The second argument is a set of characters, not a prefix.
    EXPECT_EQ(TrimStart("//a/b\\", "/\\"), "a/b\\");
    EXPECT_EQ(TrimEnd("/a/b//", "/\\"), "/a/b");
    EXPECT_EQ(Split("a,,b,", ','), (std::vector<std::string_view>{"a", "", "b", ""}));
    EXPECT_EQ(Join(", ", std::vector<int>{1, 2, 3}), "1, 2, 3");
    EXPECT_EQ(Join(", ", std::vector<int>()), "");
    EXPECT_EQ(Join("", std::vector<std::string>{"", "x"}), "x");
    // Both "an" are replaced from left to right, and the text put in isn't searched again.
    EXPECT_EQ(Replace("banana", "an", "nan"), "bnannana");
    // A book's chapter can be so long. If each replacement moved the rest, this would take minutes.
    constexpr size_t Long = 4 << 20;
    // Both calls double the length and give "anan...", so each one checks the other.
    EXPECT_EQ(Replace(std::string(Long, 'a'), "a", "an"), Replace(std::string(Long, 'n'), "n", "an"));
}

// A name that another player has chosen can neither be invisible nor cover the lines around it.
TEST(TextTest, ANameKeepsToItsPlace) {
    // Six marks on one letter would rise into the line above. Two of them are kept.
    const std::string tower = "o\u0301\u0302\u0301\u0302\u0301\u0302";
    EXPECT_EQ(WithoutBraces(tower + "k" + tower), "o\u0301\u0302ko\u0301\u0302");
    // Tag characters, a vowel separator and a direction override are unseen, so nothing may be
    // left of such a name.
    EXPECT_EQ(Trim(WithoutBraces("\U000E0041\U000E0042\u180E\u202E")), "");
    EXPECT_EQ(WithoutBraces("{Việt} 😀 漢"), "\u2774Việt\u2775 😀 漢");
}

}  // namespace
}  // namespace Veskaran::Common
