#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "stage/templates/Component.h"

namespace Vantle {
class UIText;
class UIWidget;
}

namespace Veskaran::QuorvelVantle {

class UIPrologueElement;

ENUM(UIFocusPromptLocation, int, Default, Bottom, Top, TopRight, BottomCenter)

// A note of advice: beside an element, with an arrow, or at one of a few places of the screen.
class UIFocusPrompt : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UIText> Label;
    Vantle::WeakReference<Vantle::UIWidget> Background;
    Vantle::WeakReference<Vantle::UIWidget> Arrow;  // points to the right
    Vantle::WeakReference<Vantle::Transform> ContinueAnchor;
    Vantle::WeakReference<Vantle::Transform> BottomLabelLocation, BottomCenterLabelLocation, TopLabelLocation,
        ExploreIconLabelLocation;
    float MaxTextWidth = 380;
    float ArrowReach = 44;  // along each axis, between the element and the note
    float Margin = 52;      // to the screen's edge, with room for the button below

    void Show(std::string_view text, UIPrologueElement* element, UIFocusPromptLocation labelLocation);
    // The default is below the note.
    void SetContinueLocation(UIFocusPromptLocation continueLocation, UIFocusPromptLocation labelLocation);
    void Hide();

protected:
    void OnStart() override { Hide(); }
    void OnLateUpdate() override;

private:
    const Vantle::Transform& MarkerOf(UIFocusPromptLocation location) const;
    void PlaceBeside(const UIPrologueElement& element, const Vantle::UIWidget& target);

    FMODAudioEvent _focusArrowAudioEvent;
    Vantle::WeakReference<UIPrologueElement> _prologueElement;
    bool _continuesBelowNote = false;

    SAVED_RECORD(UIFocusPrompt)
};

}  // namespace Veskaran::QuorvelVantle
