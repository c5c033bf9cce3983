#pragma once

#include <string>

#include "common/saving/Saved.h"
#include "engine/Forward.h"

namespace Vantle {
class FieldCheck;
}

namespace Veskaran::QuorvelVantle {

// A text's key, with others for a gamepad and for touch where these need other words.
struct PrologueTextDisplayInfo {
    std::string TextId, CustomControllerTextId, CustomTouchTextId;

    // With the names of the quest's tile, the prologue's tile and the card in place of their tags.
    std::string GetFormattedDisplayText(const QuorvelEngine::Card* card = nullptr) const;
    void CheckFields(Vantle::FieldCheck& check) const;

    SAVED_RECORD(PrologueTextDisplayInfo)
};

using SequenceElementText = PrologueTextDisplayInfo;

}  // namespace Veskaran::QuorvelVantle
