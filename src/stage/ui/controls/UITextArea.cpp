/*
 * Fits a field's label to the width of a scroll view and scrolls when the caret has left the view.
 * Changes are only noted as they come and handled in OnLateUpdate.
 */
#include "stage/ui/controls/UITextArea.h"

#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIInput.h"
#include "stage/ui/controls/UIScrollView.h"

namespace Vantle {

SAVED_MEMBERS(UITextArea, ScrollView)

void UITextArea::OnWake() {
    _input = SceneObject().Component<UIInput>();
    _input->Changed.Add(this, &UITextArea::OnChanged);
}

void UITextArea::OnScroll(float notches) { ScrollView->Scroll(notches); }

void UITextArea::OnLateUpdate() {
    const Bounds view = ScrollView->ViewBounds();
    _input->Label->SetWidth(view.Size().x);
    Vantle::Transform& text = _input->Label->Transform();
    if (const Vector3 place = text.LocalPosition(); place.x != view.Min().x)
        text.SetLocalPosition({view.Min().x, place.y, place.z});
    // Both notes are used up every frame, focused or not. Without a change nothing scrolls, so the
    // wheel can take the caret out of sight.
    const bool hasMoved = std::exchange(_cursorPosition, _input->Caret()) != _input->Caret();
    if ((std::exchange(_isChanged, false) || hasMoved) && _input->IsFocused()) ShowCaret();
}

// By as much as it takes, since a paste moves the caret by many lines at once.
void UITextArea::ShowCaret() {
    const Vantle::Transform& space = ScrollView->Transform();
    const Bounds view = ScrollView->ViewBounds();
    const auto [foot, top] = _input->CaretEnds();
    const float below = view.Min().y - space.InverseTransformPoint(foot).y;
    const float above = space.InverseTransformPoint(top).y - view.Max().y;
    // A foot 20 below the view moves the content up by 20; a top above it moves it down.
    if (below > 0 || above > 0) ScrollView->MoveRelative({0, below > 0 ? below : -above});
}

}  // namespace Vantle
