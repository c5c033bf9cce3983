#include "client/ui/localised/FontRemapper.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(FontRemapping, FromFont, FromStyle, ToFont)
SAVED_MEMBERS(FontRemapper, Remappings)

std::string_view FontRemapper::Remap(std::string_view fromFont, Vantle::FontStyle fromStyle) const {
    if (fromFont.empty()) return fromFont;
    for (const FontRemapping& remapping : Remappings)
        if (remapping.FromFont == fromFont && remapping.FromStyle == fromStyle) return remapping.ToFont;
    return fromFont;
}

}  // namespace Veskaran::QuorvelVantle
