#pragma once

#include "client/input/UIControllerIcon.h"

namespace Veskaran::QuorvelVantle {

// A glyph in the middle of a sentence: the text before the tag goes to Label, the rest to LabelRight.
class UIControllerIconEmbedText : public UIControllerIcon {
public:
    std::string LocalisedStringId;
    Vantle::WeakReference<Vantle::UIText> LabelRight;
    // Moves the object sideways, so that the whole sentence has its middle where the glyph stood at first.
    bool CenterOnScreen = false;
    std::string StringTag = "<controller_icon>";

    void SetTextWithEmbeddedIcon(std::string_view text);

protected:
    void OnStart() override;
    void SetShown(bool isShown) override;

private:
    float _shift = 0;

    SAVED_RECORD(UIControllerIconEmbedText)
};

}  // namespace Veskaran::QuorvelVantle
