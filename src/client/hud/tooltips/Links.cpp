#include "client/hud/tooltips/Links.h"

#include <optional>

#include "common/logging/Log.h"
#include "common/text/LetterCase.h"
#include "common/text/Text.h"
#include "engine/effects/EffectEnums.h"

namespace Veskaran::QuorvelVantle::Links {
namespace {

using QuorvelEngine::SpecialStatusType;

// Takes "<kind_NAME>", or what else the opening says, off the front of a text, and gives the name.
std::optional<std::string_view> TakeTag(std::string_view& text, std::string_view opening,
                                        std::string_view kind) {
    const size_t end = text.find('>');
    if (!text.starts_with(opening) || end == text.npos) return std::nullopt;
    const std::string_view inside = Common::Trim(text.substr(opening.size(), end - opening.size()));
    if (inside.size() <= kind.size() + 1 || !inside.starts_with(kind) || inside[kind.size()] != '_')
        return std::nullopt;
    text.remove_prefix(end + 1);
    return inside.substr(kind.size() + 1);
}

std::string LinkToStatus(std::string_view name, std::string_view words) {
    for (const SpecialStatusType type : GetValues<SpecialStatusType>())
        if (Common::ToLower(NameOf(type)) == Common::ToLower(name))
            return Make(SpecialStatusScheme, NameOf(type), words);
    Log::Warn("There is no special status {0}", name);
    return std::string(words);
}

}  // namespace

std::string Make(std::string_view scheme, std::string_view id, std::string_view words) {
    return Common::Format("[url=\"{0}{1}\"][u]{2}[/u][/url]", scheme, id, words);
}

std::string_view Unquote(std::string_view address) {
    while (address.starts_with('"')) address.remove_prefix(1);
    while (address.ends_with('"')) address.remove_suffix(1);
    return address;
}

std::string ReplaceTags(std::string_view text, std::string_view kind, const TagReplacer& replace) {
    std::string result;
    for (size_t at = text.find('<'); at != text.npos; at = text.find('<')) {
        result += text.substr(0, at);
        text.remove_prefix(at);
        std::string_view rest = text;
        const auto name = TakeTag(rest, "<", kind);
        const std::string_view words = rest.substr(0, rest.find('<'));
        rest.remove_prefix(words.size());
        if (name && !words.empty() && TakeTag(rest, "</", kind) == name) {
            result += replace(*name, words);
            text = rest;
        } else {
            result += '<';
            text.remove_prefix(1);
        }
    }
    return result.append(text);
}

std::string ExpandTags(std::string_view text) {
    const auto linkToToolTip = [](auto name, auto words) { return Make(ToolTipScheme, name, words); };
    return ReplaceTags(ReplaceTags(text, "specialstatus", LinkToStatus), "tooltip", linkToToolTip);
}

std::string StripTags(std::string_view text) {
    const auto onlyWords = [](auto, auto words) { return std::string(words); };
    return ReplaceTags(ReplaceTags(text, "specialstatus", onlyWords), "tooltip", onlyWords);
}

}  // namespace Veskaran::QuorvelVantle::Links
