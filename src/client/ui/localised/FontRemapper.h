#pragma once

#include "common/core/SceneBehaviourSingleton.h"
#include "stage/templates/Component.h"
#include "stage/ui/text/Font.h"

namespace Veskaran::QuorvelVantle {

struct FontRemapping {
    std::string FromFont;
    Vantle::FontStyle FromStyle = Vantle::FontStyle::Normal;
    std::string ToFont;

    SAVED_RECORD(FontRemapping)
};

// Gives labels of a certain font and style another font.
class FontRemapper : public Common::SceneBehaviourSingleton<FontRemapper> {
public:
    std::vector<FontRemapping> Remappings;

    // The first match's, else the font itself.
    std::string_view Remap(std::string_view fromFont, Vantle::FontStyle fromStyle) const;

    SAVED_RECORD(FontRemapper)
};

}  // namespace Veskaran::QuorvelVantle
