/*
 * Turns a raw text into what a player reads by replacing tags, gendered words and link markup.
 * FormatLineReplacements checks the raw text for unknown tags, then runs it through
 * FormatLineReplacement once for each value, so every step works on the result of the one before.
 * Keys inside a value are looked up in the string table, and a hero's name among them can also
 * settle the gendered words of the whole text. Gendered words, peril links and link tags share
 * ReplaceMatches, which walks the text while a matcher built on Scanner decides what counts.
 */
#include "localisation/GameLocalization.h"

#include <cctype>
#include <optional>
#include <set>

#include "assets/CreatureAssets.h"
#include "common/logging/Log.h"
#include "common/text/Text.h"
#include "data/GameDatabase.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelEngine {
namespace {

using VantleCommon::StringTable;
using ReplacementKey = GameLocalization::ReplacementKey;

// Takes one piece after the other off the front of a text.
class Scanner {
public:
    explicit Scanner(std::string_view text) : _rest(text) {}

    std::string_view Rest() const { return _rest; }
    void SkipBlanks() { _rest = Common::TrimStart(_rest); }
    bool Take(std::string_view piece) {
        if (!_rest.starts_with(piece)) return false;
        _rest.remove_prefix(piece.size());
        return true;
    }
    // Takes the text before the first of these letters.
    std::string_view TakeUntil(std::string_view letters) {
        const std::string_view taken = _rest.substr(0, _rest.find_first_of(letters));
        _rest.remove_prefix(taken.size());
        return taken;
    }

private:
    std::string_view _rest;
};

// Puts what the matcher returns in place of what it takes. It is asked wherever the letter stands.
template <class Matcher>
std::string ReplaceMatches(std::string_view text, char first, const Matcher& match) {
    std::string result;
    for (size_t at = text.find(first); at != text.npos; at = text.find(first)) {
        result += text.substr(0, at);
        text.remove_prefix(at);
        Scanner scanner(text);
        // A matcher that returns a value must have taken at least the first letter, or the loop
        // would never move on. What it took before giving up doesn't count, and the replacement
        // itself isn't searched again.
        if (const std::optional<std::string> replacement = match(scanner)) {
            result += *replacement;
            text = scanner.Rest();
        } else {
            result += first;
            text.remove_prefix(1);
        }
    }
    return result.append(text);
}

// The key in "<stringtableid=KEY>"; blanks may stand around its parts.
std::optional<std::string_view> TakeStringTableId(Scanner& scanner) {
    scanner.Take("<");
    scanner.SkipBlanks();
    if (!scanner.Take("stringtableid")) return std::nullopt;
    scanner.SkipBlanks();
    if (!scanner.Take("=")) return std::nullopt;
    scanner.SkipBlanks();
    // A blank ends the key, so "< stringtableid = KEY >" gives KEY, while "KEY ONE" is refused
    // because ">" must follow the blanks.
    const std::string_view id = scanner.TakeUntil("<> ");
    scanner.SkipBlanks();
    return !id.empty() && scanner.Take(">") ? std::optional(id) : std::nullopt;
}

// "<name>" or "</name>"; blanks may stand before the name and after it.
bool TakeTag(Scanner& scanner, std::string_view opening, std::string_view name) {
    if (!scanner.Take(opening)) return false;
    scanner.SkipBlanks();
    if (!scanner.Take(name)) return false;
    scanner.SkipBlanks();
    return scanner.Take(">");
}

// A word or several, in any script.
bool IsWording(std::string_view text) {
    const auto belongs = [](unsigned char letter) {
        // Bytes from 0x80 up are parts of letters outside ASCII and pass as they are; the unsigned
        // parameter keeps isalnum from getting negative numbers.
        return letter >= 0x80 || std::isalnum(letter) || std::isspace(letter) || letter == '_' ||
               letter == '|';
    };
    return !text.empty() && std::all_of(text.begin(), text.end(), belongs);
}

// For these keys a hero's name in the value also picks the gendered words. With hero_gender the
// text needs no tag of that name, since the choice is made before the tag is looked for.
bool TellsGender(ReplacementKey key) {
    return key == ReplacementKey::hero || key == ReplacementKey::to_creature ||
           key == ReplacementKey::peril_challenger || key == ReplacementKey::bounty_target ||
           key == ReplacementKey::hero_gender;
}

const HeroAsset* FindHeroByName(std::string_view nameStringTableId) {
    if (const GameDatabase* database = GameDatabase::Instance())
        for (const HeroAsset* hero : database->GetAssets<HeroAsset>())
            if (hero->NameStringTableId() == nameStringTableId) return hero;
    return nullptr;
}

// Some places have an article, which is only large where a sentence begins: "at the Long Stair".
std::string ReplacePlace(std::string text, std::string_view tag, std::string_view name) {
    constexpr std::string_view Article = "The ";
    if (!name.starts_with(Article)) return Common::Replace(std::move(text), tag, name);
    for (size_t at = text.find(tag); at != text.npos; at = text.find(tag, at + name.size())) {
        // In "at <tile_name>" the last letter before the blanks is "t", so "The Long Stair"
        // becomes "the Long Stair"; after "Go. " it is "." and the large letter stays. A tag with
        // nothing but blanks before it gives npos and begins a sentence too.
        const size_t last = text.substr(0, at).find_last_not_of(' ');
        const bool beginsSentence =
            last == text.npos || std::string_view(".!?:'\"\n").find(text[last]) != std::string_view::npos;
        text.replace(at, tag.size(), name);
        if (!beginsSentence) text[at] = 't';
    }
    return text;
}

void ReportUnknownTags(std::string_view text) {
    static std::set<std::string, std::less<>> reported;
    for (size_t at = text.find('<'); at != text.npos; at = text.find('<', at + 1)) {
        const std::string_view name = Common::Trim(text.substr(at + 1, text.find('>', at) - at - 1));
        const bool isKnown = name.starts_with('/') || name == "perilcard_url" || Parse<ReplacementKey>(name);
        if (!isKnown && reported.emplace(name).second) Log::Warn("The tag <{0}> is unknown: {1}", name, text);
    }
}

}  // namespace

std::string GameLocalization::FormatLineReplacements(std::string text,
                                                     std::span<const Replacement> replacements) {
    ReportUnknownTags(text);
    // The order counts: tags that a value brings in are filled only by the replacements after it.
    for (const Replacement& replacement : replacements)
        text = FormatLineReplacement(std::move(text), replacement.Key, replacement.Value);
    return text;
}

std::string GameLocalization::FormatLineReplacement(std::string text, ReplacementKey key,
                                                    std::string_view value) {
    if (key == ReplacementKey::format_perilcard_url) return FormatPerilURL(text, value);
    const std::string expanded =
        ReplaceMatches(value, '<', [&](Scanner& scanner) -> std::optional<std::string> {
            const auto id = TakeStringTableId(scanner);
            if (!id) return std::nullopt;
            const HeroAsset* hero = TellsGender(key) ? FindHeroByName(*id) : nullptr;
            // The first hero who is female or male settles it: FormatGender takes the choice out
            // of the text, so a later hero finds none left.
            if (hero) text = FormatGender(text, hero->HeroConfig.Gender);
            return std::string(StringTable::Instance()->GetText(*id));
        });
    // The whole value is tried as a key once its inner keys are filled in, and is used as it
    // stands when it is none. The view may point into expanded, which must outlive the replacement
    // below.
    const std::string_view replacement = StringTable::Instance()->TryGetText(expanded).value_or(expanded);
    const std::string tag = "<" + NameOf(key) + ">";
    return key == ReplacementKey::quest_tile || key == ReplacementKey::tile_name
               ? ReplacePlace(std::move(text), tag, replacement)
               : Common::Replace(std::move(text), tag, replacement);
}

std::string GameLocalization::FormatGender(std::string_view text, Gender gender, std::string_view tag) {
    if (gender != Gender::Female && gender != Gender::Male) return std::string(text);
    return ReplaceMatches(text, '$', [&](Scanner& scanner) -> std::optional<std::string> {
        // With Female, "$HEROGENDER${her[f]|his[m]}" is taken up to the last brace and gives
        // "her". A missing part or an empty word leaves it all as written.
        if (!scanner.Take("$") || !scanner.Take(tag) || !scanner.Take("${")) return std::nullopt;
        const std::string_view female = scanner.TakeUntil("[");
        if (!scanner.Take("[f]|")) return std::nullopt;
        const std::string_view male = scanner.TakeUntil("[");
        if (!scanner.Take("[m]}") || !IsWording(female) || !IsWording(male)) return std::nullopt;
        return std::string(gender == Gender::Female ? female : male);
    });
}

std::string GameLocalization::FormatPerilURL(std::string_view text, std::string_view cardAssetIdString) {
    return ReplaceMatches(text, '<', [&](Scanner& scanner) -> std::optional<std::string> {
        if (!TakeTag(scanner, "<", "perilcard_url")) return std::nullopt;
        // The label ends at the first "<", so one that still holds a tag such as <hero> gives no
        // link; that tag must be filled in earlier.
        const std::string_view label = scanner.TakeUntil("<");
        if (label.empty() || !TakeTag(scanner, "</", "perilcard_url")) return std::nullopt;
        return Common::Format("[url=\"card://{0}\"][u]{1}[/u][/url]", cardAssetIdString, label);
    });
}

std::string GameLocalization::ReplaceLinkTags(std::string_view text, std::string_view kind,
                                              const TagReplacer& replace) {
    return ReplaceMatches(text, '<', [&](Scanner& scanner) -> std::optional<std::string> {
        scanner.Take("<");
        scanner.SkipBlanks();
        if (!scanner.Take(kind) || !scanner.Take("_")) return std::nullopt;
        const std::string_view name = Common::Trim(scanner.TakeUntil("<>"));
        if (name.empty() || !scanner.Take(">")) return std::nullopt;
        const std::string_view words = scanner.TakeUntil("<");
        // The closing tag must repeat the kind and the name. Words with another tag inside are
        // refused, though the inner tag is then tried by itself.
        if (words.empty() || !TakeTag(scanner, "</", Common::Format("{0}_{1}", kind, name)))
            return std::nullopt;
        return replace(name, words);
    });
}

std::string GameLocalization::StripLinkTags(std::string_view text) {
    const auto onlyWords = [](std::string_view, std::string_view words) { return std::string(words); };
    // Statuses go first, so one inside a tooltip's words is gone when the tooltip is matched; in
    // the other order its "<" would make the tooltip stay. The inner result is a temporary that
    // lives until the outer call is done.
    return ReplaceLinkTags(ReplaceLinkTags(text, "specialstatus", onlyWords), "tooltip", onlyWords);
}

}  // namespace Veskaran::QuorvelEngine
