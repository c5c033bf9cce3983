/*
 * Fills a language's table from three kinds of source: a CSV file in the bundle, a ready map of
 * texts, or rows parsed when the asset is made. LoadInto goes through TextTable::Add, directly or
 * by LoadCSV, and Add keeps the first text of a key, so sources loaded earlier win.
 */
#include "localisation/StringTableAssets.h"

#include "common/logging/Log.h"
#include "common/text/CsvReader.h"
#include "data/bundles/ResourceBundles.h"
#include "localisation/TextTable.h"

namespace Veskaran::VantleCommon {

void StringTableAsset::LoadInto(TextTable& table) const {
    const std::string file = _folder + "/" + NameOf(table.Language()) + ".csv";
    if (const auto text = QuorvelEngine::GameDatabaseBundle.ReadFile(file)) table.LoadCSV(*text);
}

void ContentStringTableAsset::LoadInto(TextTable& table) const {
    for (const auto& [key, text] : _texts) table.Add(key, text);
}

TempStringTableAsset::TempStringTableAsset(std::string id, std::string_view contents, bool useColorTags)
    : _id(std::move(id)), _wrapInColorTags(useColorTags) {
    Common::CsvReader reader(contents);
    for (Common::CsvRecord record; reader.Next(record);) {
        const std::string name = record.Fields.empty() ? "" : record.Fields[0];
        const auto language = Parse<StringTableLanguage>(name);
        // A second row for the same language fails to emplace, so the first text stays and the
        // language is listed once.
        if (!language || record.Fields.size() < 2)
            Log::Warn("Bad language key {0} found for temp string table asset {1}", name, _id);
        else if (_texts.emplace(*language, std::move(record.Fields[1])).second)
            _languages.push_back(*language);
    }
}

void TempStringTableAsset::LoadInto(TextTable& table) const {
    auto text = _texts.find(table.Language());
    // Without an English row either, the table gets no entry for the key.
    if (text == _texts.end()) text = _texts.find(StringTableLanguage::English);
    if (text == _texts.end()) return;
    table.Add(_id, _wrapInColorTags ? "[c]" + text->second + "[/c]" : text->second);
}

}  // namespace Veskaran::VantleCommon
