#pragma once

#include <initializer_list>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "common/messaging/Message.h"
#include "common/messaging/MessageRegister.h"
#include "common/text/Format.h"
#include "localisation/IdHash.h"
#include "localisation/StringTableAssets.h"
#include "localisation/StringTableLanguage.h"
#include "localisation/TextTable.h"

namespace Veskaran::QuorvelEngine {
class GameDatabase;
}

namespace Veskaran::VantleCommon {

struct LanguageAsset;

// Every text that players read, by its key or the id of the key, in the current language. A look-up allocates
// nothing, and the text that it gives stays where it is until the program ends.
class StringTable {
public:
    struct Message {
        // The new language's texts are there already.
        struct LanguageChanged : Common::IMessage<LanguageChanged, void(StringTableLanguage language)> {};
    };

    // Made at the first use, in the device's language.
    static StringTable* Instance();

    // The id of a key, whose parts may be given: CalculateIdHash("TILETYPE_{0}", tile->Type()).
    template <class... T>
    static uint32_t CalculateIdHash(std::string_view format, const T&... arguments) {
        if constexpr (sizeof...(arguments) == 0)
            return IdHash(format);
        else
            return IdHash(Common::Format(format, arguments...));
    }

    // The device's language where the program speaks it, else English.
    static StringTableLanguage GetDefaultLanguage();
    // For what is shown before a language has been chosen. Null only without any language.
    static const LanguageAsset* LoadDefaultLanguageAsset();
    StringTableLanguage CurrentLanguage() const { return _table->Language(); }
    // Null for a language that isn't offered.
    const LanguageAsset* CurrentLanguageAsset() const;
    // With Unknown the device's.
    void SetLanguage(StringTableLanguage language);
    // By which dates are written, such as "en-US".
    std::string_view GetCultureString() const { return GetCultureString(CurrentLanguage()); }
    static std::string_view GetCultureString(StringTableLanguage language);

    // With the names of the day and the month: "Friday, March 6, 2026 2:05:00 PM".
    std::string FormatFullDateTime(const std::tm& time) const;
    // "March 6, 2026, 2:05 PM".
    std::string FormatDateTime(const std::tm& time) const;

    // If several sources have a key, the first one's text counts.
    void AddStringTableAsset(std::unique_ptr<IStringTableAsset> asset);
    // Gives a key its text in several languages, once for the whole run. Returns the languages; none when the
    // key was given before.
    std::vector<StringTableLanguage> AddTempStringTableAsset(const std::string& id, std::string_view contents,
                                                             bool useColorTags);
    // Gives a key its texts even if the key was given before.
    void ReplaceTempStringTableAsset(const std::string& id, std::string_view contents, bool useColorTags);

    // A missing key is logged once and returned; what may be plain text is asked for with TryGetText.
    std::string_view GetText(std::string_view id);
    // Empty for an id without a text.
    std::string_view GetText(uint32_t idHash) const { return TryGetText(idHash).value_or(""); }
    std::optional<std::string_view> TryGetText(std::string_view id) const { return TryGetText(IdHash(id)); }
    std::optional<std::string_view> TryGetText(uint32_t idHash) const;
    // GetText as a string of its own, with values in its places: StringTable::Text("MAINMENU_VERSION",
    // version).
    template <class... T>
    static std::string Text(std::string_view id, const T&... values) {
        const std::string_view text = Instance()->GetText(id);
        if constexpr (sizeof...(values) == 0)
            return std::string(text);
        else
            return FormatText(text, values...);
    }
    // For what may be a key or a finished text.
    static std::string TextOrItself(std::string_view idOrText);
    bool HasText(std::string_view id) const { return TryGetText(id).has_value(); }
    // The key that an id was made from.
    std::string_view LookupId(uint32_t id) const;

    // One of the texts whose keys go on with a number: of RATE_MESSAGE_1 and so on. A key without any gives
    // its own.
    std::string_view GetRandomTextVariant(std::string_view variantId);
    std::string_view GetRandomTextVariant(uint32_t variantIdHash) const;
    std::optional<std::string_view> TryGetRandomTextVariant(std::string_view variantId) const {
        return TryGetRandomTextVariant(IdHash(variantId));
    }
    std::optional<std::string_view> TryGetRandomTextVariant(uint32_t variantIdHash) const;
    // The ids of these texts, or the key's own; none for a missing key.
    std::vector<uint32_t> GetIdVariants(std::string_view variantId) const;

    // Puts values into a text. One whose places don't fit the values is logged and returned as it is.
    template <class... T>
    static std::string FormatText(std::string_view format, const T&... arguments) {
        return FormatText(format, std::initializer_list<Common::FormatArgument>{arguments...});
    }
    static std::string FormatText(std::string_view format,
                                  std::initializer_list<Common::FormatArgument> arguments);
    // Begins with a capital and, in English, ends with a full stop.
    std::string FormatSentence(std::string_view sentence) const;
    // Makes a text fit for a quoted field of a table.
    static std::string SanitizeText(std::string text);

    // The font that the current language has in place of this one, or empty.
    std::string_view GetOverrideTrueTypeFont(std::string_view fontName) const;
    // The font to draw with.
    std::string_view GetTrueTypeFont(std::string_view fontName) const;

private:
    // One language's texts and how many of the sources are in them.
    struct LoadedTable {
        TextTable Texts;
        size_t AssetCount = 0;
    };

    StringTable();
    TextTable& LoadTable(StringTableLanguage language);
    std::string FormatTime(const std::tm& time, std::string LanguageAsset::*pattern) const;
    void AddTextsOf(const QuorvelEngine::GameDatabase* database);

    Common::MessageRegister _messageRegister;
    std::vector<std::unique_ptr<IStringTableAsset>> _stringTableAssets;
    std::map<std::string, size_t> _tempStringTableAssetIds;  // with their places among the assets
    std::map<StringTableLanguage, LoadedTable> _tables;
    TextTable* _table = nullptr;  // of the current language
    std::set<std::string, std::less<>> _missingKeys;
};

}  // namespace Veskaran::VantleCommon
