/*
 * Keeps the game's texts for each language and hands them out by key or hash. The sources of texts
 * stand in one list, and LoadTable brings a language's table up to date with it, so a language is
 * loaded only once it is used. The constructor picks the device's language, then adds the texts of
 * the game database, at once or when that is loaded. SetLanguage swaps the current table and tells
 * the listeners; lookups, variants, dates and fonts go by the current language.
 */
#include "localisation/StringTable.h"

#include <algorithm>
#include <charconv>

#include "assets/economy/UnlockableAsset.h"
#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "common/text/LetterCase.h"
#include "common/text/Text.h"
#include "data/GameDatabase.h"
#include "localisation/LanguageAsset.h"
#include "vantle/core/Device.h"

namespace Veskaran::VantleCommon {
namespace {

constexpr const char* TextsFolder = "texts";

// How the device names a language, and by which culture its dates are written.
constexpr struct {
    std::string_view DeviceName;
    std::string_view Culture;
} Languages[] = {{"en", "en-US"}, {"fr", "fr-FR"}, {"it", "it-IT"},    {"de", "de-DE"}, {"es", "es-ES"},
                 {"ru", "ru-RU"}, {"nl", "nl-NL"}, {"zh_CN", "zh-CN"}, {"ko", "ko-KR"}, {"ja", "ja-JP"},
                 {"pt", "pt-BR"}, {"pl", "pl-PL"}, {"zh_TW", "zh-TW"}};
// The array is indexed by the language's number, so its order must be that of the enum; this
// checks only the length.
static_assert(std::size(Languages) == size_t(StringTableLanguage::Count));

// Whether every "{" opens a place for one of the values.
bool IsWellFormed(std::string_view format, size_t argumentCount) {
    for (size_t at = 0; (at = format.find_first_of("{}", at)) != format.npos;) {
        if (format.substr(at + 1).starts_with(format[at])) {
            at += 2;
            continue;
        }
        // Starts at a refused value, since from_chars leaves it alone when no number follows. With
        // two arguments "{1:yyyy}" passes, while "{2}" and "{name}" fail; doubled braces were
        // skipped above.
        size_t index = argumentCount;
        std::from_chars(format.data() + at + 1, format.data() + format.size(), index);
        at = format.find('}', at + 1);
        if (index >= argumentCount || at == format.npos) return false;
        ++at;
    }
    return true;
}

}  // namespace

StringTable* StringTable::Instance() {
    static StringTable instance;
    return &instance;
}

StringTable::StringTable() {
    _stringTableAssets.push_back(std::make_unique<StringTableAsset>(TextsFolder));
    _table = &LoadTable(GetDefaultLanguage());
    using QuorvelEngine::GameDatabase;
    _messageRegister.Add<GameDatabase::Message::Loaded>(this, &StringTable::AddTextsOf);
    // The message covers a database that is loaded later, this line one that is already there.
    if (const GameDatabase* database = GameDatabase::Instance()) AddTextsOf(database);
    QuorvelEngine::AssetTexts::SetSource(
        [](std::string_view key) { return std::string(Instance()->GetText(key)); });
}

// Things that players may own can bring an override string table: a folder of its name beside the main files.
void StringTable::AddTextsOf(const QuorvelEngine::GameDatabase* database) {
    for (const auto* asset : database->GetDerivedAssets<QuorvelEngine::UnlockableGameDatabaseAsset>())
        _stringTableAssets.push_back(
            std::make_unique<StringTableAsset>(std::string(TextsFolder) + "/" + asset->AssetName()));
    // The folders above are only put in the list; this call loads them too, because LoadTable
    // takes everything not yet loaded.
    AddStringTableAsset(std::make_unique<ContentStringTableAsset>(database->Texts().All()));
}

StringTableLanguage StringTable::GetDefaultLanguage() {
    const std::string& device = Vantle::Device::Current().Language;
    // A device language such as "en_GB" matches by its beginning. Chinese needs its region as
    // well, so "zh" alone falls back to English.
    for (const LanguageAsset& asset : LanguageAsset::All())
        if (device.starts_with(Languages[size_t(asset.Language)].DeviceName)) return asset.Language;
    return StringTableLanguage::English;
}

const LanguageAsset* StringTable::LoadDefaultLanguageAsset() {
    return LanguageAsset::Find(GetDefaultLanguage());
}

const LanguageAsset* StringTable::CurrentLanguageAsset() const {
    return LanguageAsset::Find(CurrentLanguage());
}

void StringTable::SetLanguage(StringTableLanguage language) {
    if (language == StringTableLanguage::Unknown) language = GetDefaultLanguage();
    if (language == CurrentLanguage()) return;
    // The table is changed before the message goes out, so listeners already read the new texts.
    // Choosing the current language again sends nothing.
    _table = &LoadTable(language);
    Message::LanguageChanged::Send(language);
}

std::string_view StringTable::GetCultureString(StringTableLanguage language) {
    // A negative number becomes huge as size_t, so it too falls back to the first culture, en-US.
    const size_t index = size_t(language);
    return Languages[index < std::size(Languages) ? index : 0].Culture;
}

std::string StringTable::FormatFullDateTime(const std::tm& time) const {
    return FormatTime(time, &LanguageAsset::FullDateTimePattern);
}

std::string StringTable::FormatDateTime(const std::tm& time) const {
    return FormatTime(time, &LanguageAsset::DateTimePattern);
}

std::string StringTable::FormatTime(const std::tm& time, std::string LanguageAsset::*pattern) const {
    const LanguageAsset* language = CurrentLanguageAsset();
    // The casts also turn away negative fields. A language without an asset, or with too few
    // names, gets a plain numeric date.
    if (!language || size_t(time.tm_wday) >= language->DayNames.size() ||
        size_t(time.tm_mon) >= language->MonthNames.size())
        return Common::Format("{0:yyyy-MM-dd HH:mm:ss}", time);
    return Common::Format(language->*pattern, language->DayNames[size_t(time.tm_wday)],
                          language->MonthNames[size_t(time.tm_mon)], time);
}

TextTable& StringTable::LoadTable(StringTableLanguage language) {
    // The current table is a pointer into _tables, so that container must keep its entries in
    // place.
    LoadedTable& table = _tables.try_emplace(language, LoadedTable{TextTable(language)}).first->second;
    // AssetCount tells how many sources this table holds: with 1 of 4 loaded, those at 1, 2 and 3
    // follow in the list's order.
    while (table.AssetCount < _stringTableAssets.size())
        _stringTableAssets[table.AssetCount++]->LoadInto(table.Texts);
    return table.Texts;
}

void StringTable::AddStringTableAsset(std::unique_ptr<IStringTableAsset> asset) {
    _stringTableAssets.push_back(std::move(asset));
    LoadTable(CurrentLanguage());
}

std::vector<StringTableLanguage> StringTable::AddTempStringTableAsset(const std::string& id,
                                                                      std::string_view contents,
                                                                      bool useColorTags) {
    // Notes the position that AddStringTableAsset will fill below, so nothing else may join the
    // list in between. An id already given is refused with an empty result, and its contents are
    // ignored.
    if (!_tempStringTableAssetIds.emplace(id, _stringTableAssets.size()).second) return {};
    auto asset = std::make_unique<TempStringTableAsset>(id, contents, useColorTags);
    std::vector<StringTableLanguage> languages = asset->Languages();
    AddStringTableAsset(std::move(asset));
    return languages;
}

void StringTable::ReplaceTempStringTableAsset(const std::string& id, std::string_view contents,
                                              bool useColorTags) {
    const auto given = _tempStringTableAssetIds.find(id);
    if (given == _tempStringTableAssetIds.end())
        return void(AddTempStringTableAsset(id, contents, useColorTags));
    auto& asset = _stringTableAssets[given->second];
    asset = std::make_unique<TempStringTableAsset>(id, contents, useColorTags);
    for (auto& [language, table] : _tables) {
        // A table that hasn't reached this position gets the new asset later through LoadTable;
        // the others retire the old texts first.
        if (table.AssetCount <= given->second) continue;
        table.Texts.Retire(id);
        asset->LoadInto(table.Texts);
    }
}

std::string_view StringTable::GetText(std::string_view id) {
    if (const auto text = TryGetText(id)) return *text;
    if (id.empty()) return "";
    // The set keeps its own copy of each missing key, so that a key is logged once and the
    // returned view outlives the caller's string.
    auto missing = _missingKeys.find(id);
    if (missing == _missingKeys.end()) {
        missing = _missingKeys.emplace(id).first;
        Log::Warn("{0}: there is no text for {1}", CurrentLanguage(), id);
    }
    return *missing;
}

std::optional<std::string_view> StringTable::TryGetText(uint32_t idHash) const {
    const TextTable::Entry* entry = _table->Find(idHash);
    return entry ? std::optional<std::string_view>(entry->Text) : std::nullopt;
}

std::string StringTable::TextOrItself(std::string_view idOrText) {
    return std::string(Instance()->TryGetText(idOrText).value_or(idOrText));
}

std::string_view StringTable::LookupId(uint32_t id) const {
    const TextTable::Entry* entry = _table->Find(id);
    return entry ? entry->IdString : std::string_view();
}

std::string_view StringTable::GetRandomTextVariant(std::string_view variantId) {
    const auto variant = TryGetRandomTextVariant(variantId);
    return variant ? *variant : GetText(variantId);
}

std::string_view StringTable::GetRandomTextVariant(uint32_t variantIdHash) const {
    return TryGetRandomTextVariant(variantIdHash).value_or(GetText(variantIdHash));
}

std::optional<std::string_view> StringTable::TryGetRandomTextVariant(uint32_t variantIdHash) const {
    const TextTable::Entry* entry = _table->Find(variantIdHash);
    if (!entry || entry->Variants.empty()) return std::nullopt;
    // With three variants the index must be 0, 1 or 2, so this counts on Range leaving out its
    // upper bound.
    return entry->Variants[size_t(Random::Range(0, int(entry->Variants.size())))]->Text;
}

std::vector<uint32_t> StringTable::GetIdVariants(std::string_view variantId) const {
    const TextTable::Entry* entry = _table->Find(IdHash(variantId));
    if (!entry) return {};
    // A known key without variants stands for itself; an unknown one gives an empty list.
    if (entry->Variants.empty()) return {IdHash(variantId)};
    std::vector<uint32_t> ids;
    for (const TextTable::Entry* variant : entry->Variants) ids.push_back(IdHash(variant->IdString));
    return ids;
}

std::string StringTable::FormatText(std::string_view format,
                                    std::initializer_list<Common::FormatArgument> arguments) {
    if (IsWellFormed(format, arguments.size())) return Common::FormatText(format, arguments);
    Log::Warn("Invalid string table format: {0}", format);
    return std::string(format);
}

std::string StringTable::FormatSentence(std::string_view sentence) const {
    std::string formatted = Common::FirstLetterToUpper(sentence);
    // The check for an empty text comes first because back() needs a letter. In English "take a
    // card" becomes "Take a card."; other languages get no full stop.
    const bool isFinished =
        formatted.empty() || std::string_view(".!?").find(formatted.back()) != std::string_view::npos;
    if (CurrentLanguage() == StringTableLanguage::English && !isFinished) formatted += '.';
    return formatted;
}

std::string StringTable::SanitizeText(std::string text) {
    // The order counts. Curly quotes become plain ones before quotes are doubled, so they are
    // doubled too, and "\r\n" goes before its single letters, or one line end would give two.
    constexpr std::pair<std::string_view, std::string_view> Replacements[] = {
        {"“", "\""},  {"”", "\""},    {"\"", "\"\""},  {"‘", "'"},    {"’", "'"},
        {"…", "..."}, {"â€¦", "..."}, {"\r\n", "\\n"}, {"\n", "\\n"}, {"\r", "\\n"}};
    for (const auto& [from, to] : Replacements) text = Common::Replace(std::move(text), from, to);
    return text;
}

std::string_view StringTable::GetOverrideTrueTypeFont(std::string_view fontName) const {
    const LanguageAsset* asset = CurrentLanguageAsset();
    if (!asset) return "";
    const bool isBold = Common::ToLower(fontName).find("bold") != std::string::npos;
    return isBold ? asset->OverrideBoldFont : asset->OverrideRegularFont;
}

std::string_view StringTable::GetTrueTypeFont(std::string_view fontName) const {
    // An empty name skips the lookup, which would otherwise give it the regular font. Without an
    // override the caller's own view comes back, valid only as long as the caller's string.
    const std::string_view replacement = fontName.empty() ? fontName : GetOverrideTrueTypeFont(fontName);
    return replacement.empty() ? fontName : replacement;
}

}  // namespace Veskaran::VantleCommon
