#include "localisation/StringTable.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "common/messaging/MessageRegister.h"
#include "localisation/LanguageAsset.h"
#include "localisation/StringIndex.h"
#include "tests/localisation/AllocationCount.h"
#include "vantle/core/Device.h"

namespace Veskaran::VantleCommon {
namespace {

class StringTableTest : public testing::Test {
protected:
    StringTableTest() { _texts.SetLanguage(StringTableLanguage::English); }
    ~StringTableTest() override { _texts.SetLanguage(StringTableLanguage::English); }

    StringTable& _texts = *StringTable::Instance();
};

TEST_F(StringTableTest, EachKeyOfThePrologueHasItsText) {
    for (const StringIndex::Key& key : StringIndex::Keys()) {
        const std::string_view name = key.Name;
        EXPECT_TRUE(!name.starts_with("ACT") || !std::isdigit(name[3]) || _texts.HasText(name)) << name;
    }
}

TEST(StringIndexTest, HasEveryKeyOnceUnderItsId) {
    std::set<uint32_t> ids;
    for (const StringIndex::Key& key : StringIndex::Keys()) {
        EXPECT_EQ(key.Id, StringTable::CalculateIdHash(key.Name));
        ids.insert(key.Id);
    }
    EXPECT_EQ(ids.size(), 9838u);
    EXPECT_EQ(StringIndex::ACCOLADE_NONE_MALE, 2303720446u);
    EXPECT_EQ(StringIndex::HEROSET04_DLC_Name, 748639445u);
    EXPECT_EQ(StringIndex::ACH_100_001_DESCRIPTION,
              StringTable::CalculateIdHash("ach_100_{0:000}_{1}", 1, "description"));
    EXPECT_EQ(StringIndex::LOADING_SCREEN_TIP_64, StringTable::CalculateIdHash("LOADING_SCREEN_TIP_64"));
}

TEST_F(StringTableTest, FindsTextsByKeyAndId) {
    EXPECT_EQ(_texts.GetText("ui_back"), "Back");
    EXPECT_EQ(_texts.GetText(StringIndex::UI_BACK), "Back");
    EXPECT_EQ(StringIndex::Strings(StringIndex::UI_BACK), "Back");
    EXPECT_EQ(_texts.LookupId(StringIndex::UI_BACK), "UI_BACK");
    EXPECT_EQ(_texts.GetText(""), "");
    EXPECT_EQ(_texts.GetText(12345u), "");
    EXPECT_FALSE(_texts.TryGetText("no key"));
}

TEST_F(StringTableTest, ShowsMissingKeysAndLogsEachOnce) {
    testing::internal::CaptureStderr();
    for (int round = 0; round < 2; ++round) {
        EXPECT_EQ(_texts.GetText(std::string("UI_MISSING")), "UI_MISSING");
        EXPECT_EQ(StringIndex::Strings(StringIndex::ACH_100_001_TITLE), "ACH_100_001_TITLE");
    }
    const std::string log = testing::internal::GetCapturedStderr();
    EXPECT_EQ(std::count(log.begin(), log.end(), '\n'), 2) << log;
}

TEST_F(StringTableTest, LooksUpWithoutAllocating) {
    const std::string key = "VICTORY_SCREEN_PLAYER_VICTORY";
    const int before = AllocationCount();
    size_t length = _texts.GetText(key).size() + _texts.GetText(StringIndex::UI_BACK).size();
    length += StringIndex::Strings(StringIndex::VICTORY_SCREEN_PRESTIGE).size() + _texts.HasText("nothing");
    EXPECT_EQ(AllocationCount(), before);
    EXPECT_GT(length, 20u);
}

TEST_F(StringTableTest, ChangesTheLanguage) {
    struct Listener {
        std::string Heard;
        void OnLanguageChanged(StringTableLanguage) { Heard += StringTable::Instance()->GetText("UI_BACK"); }
    } listener;
    Common::MessageRegister messages;
    messages.Add<StringTable::Message::LanguageChanged>(&listener, &Listener::OnLanguageChanged);

    Vantle::Device::Current().Language = "de_AT.UTF-8";
    const std::string_view english = _texts.GetText("UI_BACK");
    _texts.SetLanguage(StringTableLanguage::Unknown);
    _texts.SetLanguage(StringTableLanguage::German);
    EXPECT_EQ(listener.Heard, "Zurück") << "once, with the new texts in place";
    EXPECT_EQ(english, "Back") << "texts stay where they are";
    EXPECT_EQ(_texts.GetCultureString(), "de-DE");
    EXPECT_EQ(_texts.CurrentLanguageAsset()->LanguageName, "Deutsch");
    EXPECT_EQ(_texts.FormatSentence("der König"), "Der König");

    Vantle::Device::Current().Language = "xx";
    EXPECT_EQ(StringTable::GetDefaultLanguage(), StringTableLanguage::English);
    EXPECT_EQ(StringTable::GetCultureString(StringTableLanguage::Unknown), "en-US");
}

TEST_F(StringTableTest, TakesInTextsWhileItRuns) {
    using enum StringTableLanguage;
    const char* contents = "English,\"a \"\"b\"\", c\"\nGerman,d\nKlingon,e\n";
    EXPECT_EQ(_texts.AddTempStringTableAsset("NEWS", contents, true), (std::vector{English, German}));
    EXPECT_TRUE(_texts.AddTempStringTableAsset("NEWS", "English,other", true).empty());
    EXPECT_EQ(_texts.GetText("NEWS"), "[c]a \"b\", c[/c]");
    _texts.AddStringTableAsset(std::make_unique<ContentStringTableAsset>(
        ContentStringTableAsset::Texts{{"CARD_X_NAME", "Spark"}, {"UI_BACK", "late"}}));
    _texts.SetLanguage(German);
    EXPECT_EQ(_texts.GetText("NEWS"), "[c]d[/c]");
    EXPECT_EQ(_texts.GetText("CARD_X_NAME"), "Spark") << "authored texts serve every language";
    EXPECT_EQ(_texts.GetText("UI_BACK"), "Zurück");
    _texts.SetLanguage(French);
    EXPECT_EQ(_texts.GetText("NEWS"), "[c]a \"b\", c[/c]");
}

TEST_F(StringTableTest, PicksVariants) {
    std::set<std::string_view> seen;
    for (int round = 0; round < 300; ++round)
        seen.insert(_texts.GetRandomTextVariant("UI_PICK_RUMOUR_WARNING_1"));
    EXPECT_EQ(seen.size(), 10u);
    EXPECT_EQ(_texts.GetIdVariants("TILENAME_FOREST").size(), 32u);
    EXPECT_EQ(_texts.GetIdVariants("UI_BACK"), std::vector<uint32_t>{StringIndex::UI_BACK});
    EXPECT_EQ(_texts.GetRandomTextVariant(uint32_t(StringIndex::UI_BACK)), "Back");
    EXPECT_TRUE(_texts.GetIdVariants("nothing").empty());
    EXPECT_FALSE(_texts.TryGetRandomTextVariant("UI_BACK"));
    EXPECT_EQ(_texts.GetRandomTextVariant("UI_BACK"), "Back");
}

TEST_F(StringTableTest, FormatsTexts) {
    EXPECT_EQ(StringTable::FormatText("{1}{{{0}}}", 1, "a"), "a{1}");
    for (const char* broken : {"{1}", "{", "}", "{x}", "{0"})
        EXPECT_EQ(StringTable::FormatText(broken, 1), broken);
    const std::pair<const char*, const char*> sentences[] = {
        {"", ""}, {"a hero", "A hero."}, {"éa!", "Éa!"}, {"Who?", "Who?"}, {"a.", "A."}};
    for (const auto& [sentence, finished] : sentences) EXPECT_EQ(_texts.FormatSentence(sentence), finished);
    EXPECT_EQ(StringTable::SanitizeText("“it’s”\r\n\"…\"\n"), "\"\"it's\"\"\\n\"\"...\"\"\\n");
}

}  // namespace
}  // namespace Veskaran::VantleCommon
