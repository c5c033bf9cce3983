#include <gtest/gtest.h>

#include <map>
#include <regex>
#include <set>

#include "common/text/CsvReader.h"
#include "localisation/LanguageAsset.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::VantleCommon {
namespace {

using Places = std::multiset<std::string>;

// What the program fills into each text, by the texts' keys.
std::map<std::string, Places> ReadPlaces(StringTableLanguage language) {
    static const std::regex place("<[^>]+>|\\{\\d[^}]*\\}");
    std::map<std::string, Places> places;
    const std::string table = Vantle::ReadFile("content/texts/" + NameOf(language) + ".csv").value_or("");
    Common::CsvReader reader(table);
    for (Common::CsvRecord row; reader.Next(row);) {
        EXPECT_FALSE(row.IsDamaged) << row.Fields[0];
        const std::string& text = row.Fields.at(1);
        for (std::sregex_iterator at(text.begin(), text.end(), place), end; at != end; ++at)
            places[row.Fields[0]].insert(at->str());
        places[row.Fields[0]];
    }
    return places;
}

TEST(TranslationTest, EveryLanguageHasAllTextsWithTheSamePlaces) {
    const auto english = ReadPlaces(StringTableLanguage::English);
    EXPECT_GT(english.size(), 700u);
    for (const LanguageAsset& asset : LanguageAsset::All()) {
        const auto translated = ReadPlaces(asset.Language);
        for (const auto& [key, places] : english) {
            const auto found = translated.find(key);
            ASSERT_TRUE(found != translated.end()) << asset.LanguageName << " lacks " << key;
            EXPECT_EQ(found->second, places) << asset.LanguageName << ": " << key;
        }
        EXPECT_EQ(translated.size(), english.size()) << asset.LanguageName << " has keys of its own";
    }
}

}  // namespace
}  // namespace Veskaran::VantleCommon
