#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/prologue/advice/NotePlace.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UIPrologueElement;

ENUM(UIFocusPromptLocation, int, Default, Bottom, Top, TopRight, BottomCenter)

// A note of advice: beside an element, with an arrow, or at one of a few places of the screen. Only where it
// would cover what it speaks of, a card, odds, a reward, dice or the hero, it moves to the next free place.
class UIFocusPrompt : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UIText> Label;
    Vantle::WeakReference<Vantle::UIWidget> Background;
    Vantle::WeakReference<Vantle::UIWidget> Arrow;       // points to the right
    Vantle::WeakReference<Vantle::UIWidget> Frame;       // in its place, where it would cover something else
    Vantle::WeakReference<Vantle::UIWidget> OtherFrame;  // around the second of two that are compared
    Vantle::WeakReference<Vantle::Transform> ContinueAnchor;
    Vantle::WeakReference<Vantle::Transform> BottomLabelLocation, BottomCenterLabelLocation, TopLabelLocation,
        ExploreIconLabelLocation;
    float MaxTextWidth = 380;
    float ArrowReach = 44;  // along each axis, between the element and the note
    float Margin = 52;      // to the screen's edge, with room for the button below
    float BareMargin = 10;  // without the button
    bool HasButton = true;  // for the next note

    void Show(std::string_view text, UIPrologueElement* element, UIFocusPromptLocation labelLocation);
    // The same note, for a player who has taken up another device.
    void Reword(std::string_view text);
    // Frames the element of the note, and this one too.
    void Compare(UIPrologueElement* otherElement);
    // The default is below the note.
    void SetContinueLocation(UIFocusPromptLocation continueLocation, UIFocusPromptLocation labelLocation);
    void Hide();

protected:
    void OnStart() override { Hide(); }
    void OnLateUpdate() override;

private:
    void HidePointers() const;
    const Vantle::Transform& MarkerOf(UIFocusPromptLocation location) const;
    // The note's usual place, which it leaves if it would cover something there.
    Vantle::Vector2 PlaceBeside(const UIPrologueElement& element, const Vantle::Rect& target) const;
    Vantle::Rect NoteAt(Vantle::Vector2 place) const;
    void PointAt(const Vantle::Rect& target, const std::vector<Vantle::Rect>& keptClear);

    FMODAudioEvent _focusArrowAudioEvent;
    Vantle::WeakReference<UIPrologueElement> _prologueElement, _otherElement;
    bool _continuesBelowNote = false;
    UIFocusPromptLocation _location = UIFocusPromptLocation::Default;  // without an element
    NotePlace _place;
    bool _isRewrapped = false;

    SAVED_RECORD(UIFocusPrompt)
};

}  // namespace Veskaran::QuorvelVantle
