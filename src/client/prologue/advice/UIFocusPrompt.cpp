#include "client/prologue/advice/UIFocusPrompt.h"

#include "client/prologue/advice/UIPrologueElement.h"
#include "common/logging/Log.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

SAVED_MEMBERS(UIFocusPrompt, Label, Background, Arrow, ContinueAnchor, BottomLabelLocation,
              BottomCenterLabelLocation, TopLabelLocation, ExploreIconLabelLocation, MaxTextWidth, ArrowReach,
              Margin, _focusArrowAudioEvent)

namespace {

// As narrow as its number of lines allows, so that no word stands alone on the last.
void WrapEvenly(UIText& text, float maxWidth) {
    constexpr float Step = 10;
    text.SetMaxWidth(maxWidth);
    const int lineCount = text.LineCount();
    if (lineCount == 1) return;
    float width = maxWidth;
    do text.SetMaxWidth(width -= Step);
    while (text.LineCount() == lineCount && width > maxWidth / 2);
    text.SetMaxWidth(width + Step);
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
    Label->SetText(text);
    WrapEvenly(*Label, MaxTextWidth);
    Background->SceneObject().SetActive(true);
    Background->Transform().SetPosition(MarkerOf(labelLocation).Position());
    if (element && !element->PointToWidget()) {
        Log::Error("_prologueElement.PointToWidget was null for {0}!", element->SceneObject().Name());
        element = nullptr;
    }
    _prologueElement = element;
    Arrow->SceneObject().SetActive(element);
    if (element) _focusArrowAudioEvent.PlayOneShot();
    UILayout::ArrangeAll();
}

void UIFocusPrompt::SetContinueLocation(UIFocusPromptLocation continueLocation,
                                        UIFocusPromptLocation labelLocation) {
    _continuesBelowNote = continueLocation == UIFocusPromptLocation::Default;
    ContinueAnchor->SetPosition(MarkerOf(labelLocation).Position());
}

void UIFocusPrompt::Hide() {
    Background->SceneObject().SetActive(false);
    Arrow->SceneObject().SetActive(false);
    _prologueElement = nullptr;
}

// It follows an element that still slides into its place.
void UIFocusPrompt::OnLateUpdate() {
    if (!Background->IsActiveAndEnabled()) return;
    const UIWidget* target = _prologueElement ? _prologueElement->PointToWidget() : nullptr;
    if (target) PlaceBeside(*_prologueElement, *target);
    Arrow->SceneObject().SetActive(target && target->IsVisible());
    if (_continuesBelowNote)
        ContinueAnchor->SetPosition(Background->Transform().Position() +
                                    Vector3{0, -Background->Height() / 2, 0});
}

// On the side that faces the middle of the screen.
void UIFocusPrompt::PlaceBeside(const UIPrologueElement& element, const UIWidget& target) {
    const std::array<Vector3, 4> corners = target.WorldCorners();
    const Vector3 centre = (corners[0] + corners[2]) / 2, half = (corners[2] - corners[0]) / 2;
    Vector2 away{centre.x > 0 ? -1.f : 1.f, centre.y > 0 ? -1.f : 1.f};
    if (const std::optional<UIPivot> pivot = element.OverridePivot)
        away = {float(1 - int(*pivot) % 3), float(int(*pivot) / 3 - 1)};

    const Vector2 tip{centre.x + away.x * std::abs(half.x), centre.y + away.y * std::abs(half.y)};
    const Vector2 size = Background->Size(),
                  room = (UIRoot::VisibleSize() - size) / 2 - Vector2::One * Margin;
    const auto place = [&](float Vector2::*axis) {
        const float wanted =
            tip.*axis + away.*axis * (ArrowReach + size.*axis / 2 -
                                      (axis == &Vector2::x && away.y != 0 ? 2 * ArrowReach : 0));
        return std::max(std::min(wanted, room.*axis), -(room.*axis));
    };
    Background->Transform().SetPosition({place(&Vector2::x), place(&Vector2::y), 0});
    Arrow->Transform().SetPosition({tip.x + away.x * ArrowReach / 3, tip.y + away.y * ArrowReach / 3, 0});
    Arrow->Transform().SetLocalRotation(
        Quaternion::Euler({0, 0, std::atan2(-away.y, -away.x) * 180 / std::numbers::pi_v<float>}));
}

}  // namespace Veskaran::QuorvelVantle
