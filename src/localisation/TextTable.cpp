/*
 * Holds the texts of one language in a map from key hash to entry. LoadCSV checks the header, then
 * passes each row through AddRow to Add, which stores the text and links numbered keys to the
 * entry of their group. Group and text entries share the map, so an entry can exist without a text
 * of its own.
 */
#include "localisation/TextTable.h"

#include "common/logging/Log.h"
#include "common/text/CsvReader.h"
#include "common/text/Text.h"
#include "localisation/IdHash.h"

namespace Veskaran::VantleCommon {
namespace {

constexpr std::string_view SoftHyphen = "\u00AD";

// The key without the number at its end.
std::string_view GetVariantId(std::string_view key) {
    // "RATE_MESSAGE_12" is trimmed to "RATE_MESSAGE_" and gives "RATE_MESSAGE". "LEVEL2" has no
    // underscore before its number and comes back whole.
    const std::string_view rest = Common::TrimEnd(key, "0123456789");
    return rest.size() < key.size() && rest.ends_with('_') ? rest.substr(0, rest.size() - 1) : key;
}

}  // namespace

void TextTable::LoadCSV(std::string_view text) {
    Common::CsvReader reader(text);
    Common::CsvRecord row;
    if (!reader.Next(row) || row.Fields.size() < 2 || row.Fields[1] != NameOf(_language)) return;
    for (int line = 2; reader.Next(row); ++line) {
        const char* fault = AddRow(row);
        if (!fault) continue;
        if (row.Fields.empty() || row.Fields[0].empty())
            Log::Warn("{0}: bad string table line: {1}: {2}", _language, line, fault);
        else
            Log::Warn("{0}: bad string table id: {1} line: {2}: {3}", _language, row.Fields[0], line, fault);
    }
}

const char* TextTable::AddRow(Common::CsvRecord& row) {
    if (row.IsDamaged) return "a quote has no partner";
    if (row.Fields[0].empty()) return "the key is missing";
    if (row.Fields.size() < 2) return "the text is missing";
    return Add(row.Fields[0], std::move(row.Fields[1])) ? nullptr : "the key is there already";
}

bool TextTable::Add(std::string_view key, std::string text) {
    Entry& entry = FindOrAdd(key);
    // The entry may have been made earlier as the group of a variant, so HasRow, not its presence,
    // tells whether the key is taken.
    if (entry.HasRow) return false;
    entry.HasRow = true;
    entry.Text = Common::Replace(Common::Replace(std::move(text), "\\n", "\n"), "\\-", SoftHyphen);
    const std::string_view group = GetVariantId(key);
    // The pointer holds although FindOrAdd may insert: an unordered_map doesn't move its elements
    // when it grows.
    if (group != key) FindOrAdd(group).Variants.push_back(&entry);
    return true;
}

void TextTable::Retire(std::string_view key) {
    // Extracting the node keeps the entry at its address, so views of its text and pointers to it
    // stay valid while a new entry takes the key.
    if (auto entry = _entries.extract(IdHash(key))) _retired.push_back(std::move(entry));
}

const TextTable::Entry* TextTable::Find(uint32_t id) const {
    if (id == 0) return nullptr;  // no key, though "_1" would be a variant of it
    const auto found = _entries.find(id);
    return found == _entries.end() ? nullptr : &found->second;
}

TextTable::Entry& TextTable::FindOrAdd(std::string_view key) {
    Entry& entry = _entries[IdHash(key)];
    if (entry.IdString.empty()) entry.IdString = key;
    return entry;
}

}  // namespace Veskaran::VantleCommon
