#include <gtest/gtest.h>

#include <map>
#include <regex>
#include <set>

#include "assets/ContentForms.h"
#include "common/text/CsvReader.h"
#include "data/GameDatabase.h"
#include "data/bundles/ResourceBundles.h"
#include "localisation/LanguageAsset.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::VantleCommon {
namespace {

using Places = std::multiset<std::string>;

// What the program fills into a text.
Places PlacesOf(const std::string& text) {
    static const std::regex place("<[^>]+>|\\{\\d[^}]*\\}");
    return {std::sregex_token_iterator(text.begin(), text.end(), place), {}};
}

// By the texts' keys.
std::map<std::string, Places> ReadPlaces(StringTableLanguage language) {
    std::map<std::string, Places> places;
    const std::string table = Vantle::ReadFile("content/texts/" + NameOf(language) + ".csv").value_or("");
    Common::CsvReader reader(table);
    for (Common::CsvRecord row; reader.Next(row);) {
        EXPECT_FALSE(row.IsDamaged) << row.Fields[0];
        places[row.Fields[0]] = PlacesOf(row.Fields.at(1));
    }
    return places;
}

// The English of cards, heroes and the like stands in their records.
std::map<std::string, std::string> ReadTextsOfRecords() {
    using namespace QuorvelEngine;
    RegisterAssetClasses();
    ResourceBundle bundle("GameDatabase", {}, "content");
    std::vector<ContentFile> files;
    for (const auto& file : ResourceBundles::LoadAll<ContentFile>(&bundle, "", true)) files.push_back(*file);
    GameDatabase database;
    ContentReport report;
    database.Load(files, report);
    return database.Texts().All();
}

TEST(TranslationTest, EveryLanguageHasAllTextsWithTheSamePlaces) {
    const auto ofRecords = ReadTextsOfRecords();
    const auto english = ReadPlaces(StringTableLanguage::English);
    EXPECT_GT(english.size(), 700u);
    for (const LanguageAsset& asset : LanguageAsset::All()) {
        const auto translated = ReadPlaces(asset.Language);
        for (const auto& [key, places] : english) {
            const auto found = translated.find(key);
            ASSERT_TRUE(found != translated.end()) << asset.LanguageName << " lacks " << key;
            EXPECT_EQ(found->second, places) << asset.LanguageName << ": " << key;
        }
        for (const auto& [key, places] : translated) {
            if (english.contains(key)) continue;
            const auto found = ofRecords.find(key);
            ASSERT_TRUE(found != ofRecords.end()) << asset.LanguageName << " alone has " << key;
            EXPECT_EQ(places, PlacesOf(found->second)) << asset.LanguageName << ": " << key;
        }
    }
}

}  // namespace
}  // namespace Veskaran::VantleCommon
