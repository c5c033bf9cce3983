#pragma once

#include "client/ui/FreePlace.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

// The place of a note or a speech.
class NotePlace : public FreePlace {
public:
    // Cards, odds, rewards and dice, and while the board is what the player looks at, the local hero with
    // his tile, the one to which his way leads next, and that of his quest.
    static std::vector<Vantle::Rect> KeptClear();
    // As narrow as its number of lines allows, so that no word stands alone on the last.
    static void WrapEvenly(Vantle::UIText& text, float maxWidth);
};

}  // namespace Veskaran::QuorvelVantle
