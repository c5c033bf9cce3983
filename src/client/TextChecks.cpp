/*
 * Compares the text tables with everything that asks for a text, and the translations with the
 * English. ReadEnglish joins the English table with the records' own texts, and that map is the
 * measure for the keys in templates, the phrases of heroes, the preset names of tiles and the
 * other languages. CheckTexts runs these checks into one report. ListUntranslated uses the same
 * readers but drops their reports, and gives the missing texts as rows for a table.
 */
#include "client/TextChecks.h"

#include <cctype>
#include <set>

#include "assets/CreatureAssets.h"
#include "assets/RuleAssets.h"
#include "assets/check/ContentChecks.h"
#include "common/text/CsvReader.h"
#include "common/text/LetterCase.h"
#include "common/text/Text.h"
#include "localisation/LanguageAsset.h"
#include "net/ChatMessage.h"
#include "stage/templates/ContentFiles.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::LanguageAsset;
using VantleCommon::StringTableLanguage;

namespace {

std::string TableFileOf(StringTableLanguage language) { return "texts/" + NameOf(language) + ".csv"; }

TextsByKey ReadTextTable(StringTableLanguage language, ContentReport& report) {
    // Reports on a table point to its first line; the key in the message leads to the row.
    const ContentPlace place{"content/" + TableFileOf(language), 1};
    // A missing file is read as empty text. For languages other than English, CheckLanguage
    // reports the absence.
    const std::string table = Vantle::ReadContentFile(TableFileOf(language)).value_or("");
    Common::CsvReader reader(table);
    Common::CsvRecord row;
    if (reader.Next(row) && (row.Fields.size() < 2 || row.Fields[1] != NameOf(language)))
        report.Add(place, "its first row isn't ID,{0}", language);
    TextsByKey texts;
    while (reader.Next(row)) {
        const std::string key = row.Fields.empty() ? "" : row.Fields[0];
        // A comma outside quotes splits the text: KEY,Well, go has three fields. Such a row is
        // left out of the result, so its key later counts as missing too.
        if (row.IsDamaged || row.Fields.size() != 2)
            report.Add(place, "{0} isn't followed by one text; one with a comma stands in quotes", key);
        else if (!texts.emplace(key, row.Fields[1]).second)
            report.Add(place, "{0} is there twice", key);
    }
    return texts;
}

// The placeholders in a text, which the program fills: <name> and {0}.
std::multiset<std::string_view> PlacesOf(std::string_view text) {
    // A multiset, so that a placeholder used twice must be there twice in a translation, while
    // their order is free. The views point into the given text, which has to outlive them.
    std::multiset<std::string_view> places;
    // The text "{0} greets <name>" gives both places, but {x} is passed over, since a brace counts
    // only before a digit. The closing sign lies behind the opening one, so reading the character
    // at + 1 stays within the text.
    for (size_t at = 0; (at = text.find_first_of("<{", at)) != text.npos; ++at)
        if (const size_t end = text.find(text[at] == '<' ? '>' : '}', at);
            end != text.npos && (text[at] == '<' || std::isdigit(uint8_t(text[at + 1]))))
            places.insert(text.substr(at, end + 1 - at));
    return places;
}

// UI_OK looks like a key; OK has no underscore and doesn't, nor does an empty text.
bool LooksLikeKey(std::string_view text) {
    return text.find('_') != text.npos &&
           text.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_") == text.npos;
}

// The texts of the interface and of the records. A record's text that only names another has nothing to
// translate.
TextsByKey ReadEnglish(const GameDatabase& database, ContentReport& report) {
    // The table is read first and emplace doesn't overwrite, so its text wins over a record's
    // under the same key.
    TextsByKey english = ReadTextTable(StringTableLanguage::English, report);
    for (const auto& [key, text] : database.Texts().All())
        if (!LooksLikeKey(text)) english.emplace(key, text);
    return english;
}

void CheckKeysBelow(const ContentNode& node, const std::string& file, const TextsByKey& english,
                    ContentReport& report) {
    // Names runs parallel to Values in an object, which is why isShown asks for an object before
    // it reads a name.
    for (size_t index = 0; index < node.Values.size(); ++index) {
        const ContentNode& value = node.Values[index];
        const bool isShown =
            node.IsObject() && (node.Names[index] == "Text" || node.Names[index].ends_with("StringTableId"));
        // A key also passes if its first numbered form exists: for TIP_WOLF, TIP_WOLF_1 is enough.
        if (isShown && LooksLikeKey(value.Text) && !english.contains(value.Text) &&
            !english.contains(value.Text + "_1"))
            report.Add({"content/" + file, value.Line}, "there is no text {0}", value.Text);
        // Goes down through shown and other values alike, as a text may lie at any depth; a node
        // without values ends the descent.
        CheckKeysBelow(value, file, english, report);
    }
}

std::vector<std::string> KeysSpokenBy(const HeroAsset& hero) {
    std::vector<std::string> keys{"UI_GIVEGIFT_MESSAGE_" + hero.AssetIdString()};
    // Only the id is filled in, for building the keys of this hero's phrases.
    CreatureConfig speaker;
    speaker.AssetIdString = hero.AssetIdString();
    for (const Common::EnumInfo::Member& member : InfoOf<ChatMessage>().Members()) {
        const auto message = ChatMessage(member.Value);
        if (!ChatMessageCenter::IsPhrase(message)) continue;
        // A phrase that needs a target has two keys, one without and one with it, and both are
        // expected.
        keys.push_back(ChatMessageCenter::GetLongStringTableId(message, speaker, false));
        if (ChatMessageCenter::NeedsTarget(message))
            keys.push_back(ChatMessageCenter::GetLongStringTableId(message, speaker, true));
    }
    // The tables are searched by exact letters, so an id in small letters would otherwise not be
    // found.
    for (std::string& key : keys) key = Common::ToUpper(key);
    return keys;
}

void CheckLanguage(StringTableLanguage language, const TextsByKey& english, const TextsByKey& ofRecords,
                   ContentReport& report) {
    const ContentPlace place{"content/" + TableFileOf(language), 1};
    const bool hasTable = Vantle::ReadContentFile(TableFileOf(language)).has_value();
    // Reports either half without the other: a table that isn't listed, or a listed language
    // without its table. A language with neither is passed over.
    if (hasTable != (LanguageAsset::Find(language) != nullptr))
        report.Add(place, "{0} needs both this table and an entry in languages.json", language);
    if (!hasTable) return;
    for (const std::string& mistake : CheckTranslation(ReadTextTable(language, report), english, ofRecords))
        report.Add(place, "{0}", mistake);
}

}  // namespace

void CheckTexts(const GameDatabase& database, ContentReport& report) {
    const TextsByKey english = ReadEnglish(database, report);
    for (const std::string& file : Vantle::ListContentFiles("templates/")) {
        // Takes what the parser reports and is then dropped, so that this check adds only missing
        // texts.
        ContentReport reportedElsewhere;
        const std::string text = Vantle::ReadContentFile(file).value_or("");
        CheckKeysBelow(Vantle::ParseContentFile(file, text, reportedElsewhere), file, english, report);
    }
    for (const HeroAsset* hero : database.GetAssets<HeroAsset>())
        for (const std::string& key : KeysSpokenBy(*hero))
            if (!english.contains(key))
                ContentChecks(database, report).Report(hero, "there is no text {0}", key);
    // A preset name is optional, so an empty key isn't looked up.
    for (const PrologueAsset* act : database.GetAssets<PrologueAsset>())
        for (const TileInfo& tile : act->Data.PresetTileInfoArray)
            if (!tile.PresetNameStringTableKey.empty() && !english.contains(tile.PresetNameStringTableKey))
                ContentChecks(database, report)
                    .Report(act, "there is no text {0}", tile.PresetNameStringTableKey);
    // Begins after English, which is the measure and isn't compared with itself.
    for (int language = int(StringTableLanguage::English) + 1; language < int(StringTableLanguage::Count);
         ++language)
        CheckLanguage(StringTableLanguage(language), english, database.Texts().All(), report);
}

std::vector<std::string> CheckTranslation(const TextsByKey& translation, const TextsByKey& english,
                                          const TextsByKey& ofRecords) {
    // A quest's text from the records may be missing from a translation; one that stands only in
    // the English table may not.
    const auto mayStayEnglish = [&](const std::string& key) {
        return key.starts_with("QUEST_") && ofRecords.contains(key);
    };
    std::vector<std::string> mistakes;
    // The test for the key comes first, so at() can't throw below. A key unknown to English gets
    // that one report, and its places aren't compared.
    for (const auto& [key, text] : translation)
        if (!english.contains(key))
            mistakes.push_back("English has no " + key);
        else if (PlacesOf(text) != PlacesOf(english.at(key)))
            mistakes.push_back(key + " has other places to fill in than in English");
    for (const auto& [key, text] : english)
        if (!translation.contains(key) && !mayStayEnglish(key)) mistakes.push_back("it lacks " + key);
    return mistakes;
}

std::vector<std::string> ListUntranslated(const GameDatabase& database, StringTableLanguage language) {
    ContentReport ignored;
    const TextsByKey english = ReadEnglish(database, ignored);
    const TextsByKey translation = ReadTextTable(language, ignored);
    std::vector<std::string> rows;
    // The heading is added only when nothing is translated yet, so that the rows can otherwise be
    // appended to the existing table.
    if (translation.empty()) rows.push_back("ID," + NameOf(language));
    // The text Say "hi" becomes KEY,"Say ""hi""". A line break is written as a backslash and n,
    // which keeps a row on one line. Quest texts that CheckTranslation excuses are listed here as
    // well.
    for (const auto& [key, text] : english)
        if (!translation.contains(key))
            rows.push_back(key + ",\"" + Common::Replace(Common::Replace(text, "\"", "\"\""), "\n", "\\n") +
                           '"');
    return rows;
}

}  // namespace Veskaran::QuorvelVantle
