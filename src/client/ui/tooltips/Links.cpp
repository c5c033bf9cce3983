#include "client/ui/tooltips/Links.h"

#include "common/logging/Log.h"
#include "engine/effects/EffectEnums.h"
#include "localisation/GameLocalization.h"

namespace Veskaran::QuorvelVantle::Links {
namespace {

using QuorvelEngine::GameLocalization;
using QuorvelEngine::SpecialStatusType;

std::string LinkToStatus(std::string_view name, std::string_view words) {
    if (const auto type = ParseIgnoringCase<SpecialStatusType>(name))
        return Make(SpecialStatusScheme, NameOf(*type), words);
    Log::Warn("There is no special status {0}", name);
    return std::string(words);
}

}  // namespace

std::string MakePlain(std::string_view scheme, std::string_view id, std::string_view words) {
    return Common::Format("[url=\"{0}{1}\"]{2}[/url]", scheme, id, words);
}

std::string Make(std::string_view scheme, std::string_view id, std::string_view words) {
    return MakePlain(scheme, id, Common::Format("[u]{0}[/u]", words));
}

std::string_view Unquote(std::string_view address) {
    while (address.starts_with('"')) address.remove_prefix(1);
    while (address.ends_with('"')) address.remove_suffix(1);
    return address;
}

std::string ExpandTags(std::string_view text) {
    const auto linkToToolTip = [](auto name, auto words) { return Make(ToolTipScheme, name, words); };
    const std::string withStatuses = GameLocalization::ReplaceLinkTags(text, "specialstatus", LinkToStatus);
    return GameLocalization::ReplaceLinkTags(withStatuses, "tooltip", linkToToolTip);
}

std::string StripTags(std::string_view text) { return GameLocalization::StripLinkTags(text); }

}  // namespace Veskaran::QuorvelVantle::Links
