#include "client/prologue/advice/UIFocusPrompt.h"

#include <algorithm>

#include "client/match/PlayerInput.h"
#include "client/ui/UIPrologueElement.h"
#include "common/logging/Log.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

SAVED_MEMBERS(UIFocusPrompt, Label, Background, Arrow, Frame, OtherFrame, ContinueAnchor, BottomLabelLocation,
              BottomCenterLabelLocation, TopLabelLocation, ExploreIconLabelLocation, MaxTextWidth, ArrowReach,
              Margin, _focusArrowAudioEvent)

namespace {

Vector2 Nearest(const Rect& rect, Vector2 to) {
    return {std::clamp(to.x, rect.x, rect.Max().x), std::clamp(to.y, rect.y, rect.Max().y)};
}

void PutAround(UIWidget& frame, const Rect& target) {
    constexpr float Margin = 10;
    frame.Transform().SetPosition(target.Center().AddZ(0));
    frame.SetSize(target.Size() + Vector2::One * Margin);
}

}  // namespace

const Transform& UIFocusPrompt::MarkerOf(UIFocusPromptLocation location) const {
    switch (location) {
        case UIFocusPromptLocation::Top: return *TopLabelLocation;
        case UIFocusPromptLocation::TopRight: return *ExploreIconLabelLocation;
        case UIFocusPromptLocation::BottomCenter: return *BottomCenterLabelLocation;
        default: return *BottomLabelLocation;
    }
}

void UIFocusPrompt::Show(std::string_view text, UIPrologueElement* element,
                         UIFocusPromptLocation labelLocation) {
    Background->SceneObject().SetActive(true);
    _location = labelLocation;
    if (element && !element->PointToWidget()) {
        Log::Error("_prologueElement.PointToWidget was null for {0}!", element->SceneObject().Name());
        element = nullptr;
    }
    _prologueElement = element;
    _otherElement = nullptr;
    HidePointers();
    if (element) _focusArrowAudioEvent.PlayOneShot();
    Reword(text);
}

void UIFocusPrompt::Reword(std::string_view text) {
    Label->SetText(text);
    NotePlace::WrapEvenly(*Label, MaxTextWidth);
    _place = {};
    _isRewrapped = false;
    UILayout::ArrangeAll();
}

void UIFocusPrompt::Compare(UIPrologueElement* otherElement) { _otherElement = otherElement; }

void UIFocusPrompt::SetContinueLocation(UIFocusPromptLocation continueLocation,
                                        UIFocusPromptLocation labelLocation) {
    _continuesBelowNote = continueLocation == UIFocusPromptLocation::Default;
    ContinueAnchor->SetPosition(MarkerOf(labelLocation).Position());
}

void UIFocusPrompt::Hide() {
    Background->SceneObject().SetActive(false);
    HidePointers();
    _prologueElement = _otherElement = nullptr;
}

void UIFocusPrompt::HidePointers() const {
    for (const UIWidget* pointer : {&*Arrow, &*Frame, &*OtherFrame}) pointer->SceneObject().SetActive(false);
}

// The prompt follows an element that still slides into its place, and makes way for a card that is dragged.
void UIFocusPrompt::OnLateUpdate() {
    if (!Background->IsActiveAndEnabled()) return;
    const UIWidget* widget = _prologueElement ? _prologueElement->PointToWidget() : nullptr;
    const bool isPointing = widget && widget->IsVisible();
    std::vector<Rect> keptClear = NotePlace::KeptClear();
    Rect target;
    if (widget) keptClear.push_back(target = UIPrologueElement::PlaceOf(*widget));
    const Vector2 wanted =
        widget ? PlaceBeside(*_prologueElement, target) : MarkerOf(_location).Position().XY();
    const auto choosePlace = [&] {
        const Vector2 reach = (UIRoot::VisibleSize() - Background->Size()) / 2 -
                              Vector2::One * (HasButton ? Margin : BareMargin);
        return _place.Next(wanted, NoteAt({}), keptClear, Rect::FromCorners(-reach, reach));
    };
    Vector2 place = choosePlace();
    if (_place.IsCovering() && !std::exchange(_isRewrapped, true)) {
        // A low note may fit between what has to be seen.
        constexpr float LowNoteStretch = 1.8f;
        NotePlace::WrapEvenly(*Label, LowNoteStretch * MaxTextWidth);
        UILayout::ArrangeAll();
        _place = {};
        place = choosePlace();
    }
    Background->Transform().SetPosition(place.AddZ(0));
    if (_continuesBelowNote)
        ContinueAnchor->SetPosition(Background->Transform().Position() +
                                    Vector3{0, -Background->Height() / 2, 0});
    isPointing ? PointAt(target, keptClear) : HidePointers();
}

// On the side that faces the middle of the screen.
Vector2 UIFocusPrompt::PlaceBeside(const UIPrologueElement& element, const Rect& target) const {
    const Vector2 centre = target.Center(), half = target.Size() / 2;
    Vector2 away{centre.x > 0 ? -1.f : 1.f, centre.y > 0 ? -1.f : 1.f};
    if (const std::optional<UIPivot> pivot = element.OverridePivot)
        away = {float(1 - int(*pivot) % 3), float(int(*pivot) / 3 - 1)};
    const Vector2 size = Background->Size(),
                  room = (UIRoot::VisibleSize() - size) / 2 - Vector2::One * Margin;
    const auto place = [&](float Vector2::*axis) {
        const float wanted =
            centre.*axis + away.*axis * (half.*axis + ArrowReach + size.*axis / 2 -
                                         (axis == &Vector2::x && away.y != 0 ? 2 * ArrowReach : 0));
        return std::max(std::min(wanted, room.*axis), -(room.*axis));
    };
    return {place(&Vector2::x), place(&Vector2::y)};
}

Rect UIFocusPrompt::NoteAt(Vector2 place) const {
    constexpr float ButtonReach = 24;  // below the note
    const Vector2 half = Background->Size() / 2;
    return Rect::FromCorners(place - half - Vector2{0, _continuesBelowNote && HasButton ? ButtonReach : 0},
                             place + half);
}

// From the note's side of the target.
void UIFocusPrompt::PointAt(const Rect& target, const std::vector<Rect>& keptClear) {
    const Rect note = NoteAt(Background->Transform().Position().XY());
    const Vector2 from = Nearest(note, target.Center()), tip = Nearest(target, from);
    const Vector2 way = (from - tip).Normalized();
    const Vector2 middle = tip + way * (ArrowReach / 2);
    // A card that is held over its target shows by itself where it goes.
    const bool isDragging = PlayerInput::Instance()->IsDraggingCard();
    const auto isCovered = [&](const Rect& place) {
        return place.Contains(middle) && (isDragging || !place.Contains(target.Center()));
    };
    const UIWidget* other = _otherElement ? _otherElement->PointToWidget() : nullptr;
    constexpr float LeastRoom = 0.75f;  // in arrows; with less, it would lie on the note's words
    const bool isFree =
        !other && Distance(from, tip) >= LeastRoom * ArrowReach && std::ranges::none_of(keptClear, isCovered);
    Arrow->SceneObject().SetActive(isFree);
    Frame->SceneObject().SetActive(!isFree && !isDragging);
    PutAround(*Frame, target);
    OtherFrame->SceneObject().SetActive(other);
    if (other) PutAround(*OtherFrame, UIPrologueElement::PlaceOf(*other));
    Arrow->Transform().SetPosition(middle.AddZ(0));
    Arrow->Transform().SetLocalRotation(
        Quaternion::Euler({0, 0, std::atan2(-way.y, -way.x) * 180 / std::numbers::pi_v<float>}));
}

}  // namespace Veskaran::QuorvelVantle
