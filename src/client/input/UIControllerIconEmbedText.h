#pragma once

#include "client/input/UIControllerIcon.h"

namespace Veskaran::QuorvelVantle {

// Moves its object sideways so that the widgets on and below it are centred on its parent.
class UICenterElementBasedOnChildren : public Vantle::SceneBehaviour {
public:
    void Center();

protected:
    void OnStart() override { Center(); }
};

// A glyph in the middle of a sentence: the text before the tag goes to Label, the rest to LabelRight.
class UIControllerIconEmbedText : public UIControllerIcon {
public:
    std::string LocalisedStringId;
    Vantle::WeakReference<Vantle::UIText> LabelRight;
    // The whole sentence, on the object's parent.
    bool CenterOnScreen = false;
    std::string StringTag = "<controller_icon>";

    void SetTextWithEmbeddedIcon(std::string_view text);

protected:
    void OnStart() override;
    void SetShown(bool isShown) override;

private:
    Vantle::WeakReference<UICenterElementBasedOnChildren> _centerElements;

    SAVED_RECORD(UIControllerIconEmbedText)
};

}  // namespace Veskaran::QuorvelVantle
