#include "client/hud/cards/hand/UIFanElement.h"

#include "client/hud/cards/CardFace.h"
#include "client/hud/cards/PanelDepth.h"
#include "client/hud/cards/draw/CardDrawMenu.h"
#include "client/hud/cards/hand/UIFanLayout.h"

namespace Veskaran::QuorvelVantle {

UIFanLayout* UIFanElement::Layout() const { return _layout; }

void UIFanElement::SetState(QuorvelEngine::CardDisplayState state) {
    _state = state;
    IsFromDeck = state == QuorvelEngine::CardDisplayState::CardDrawFocused && CardDrawMenu::IsDrawing();
    if (_layout) _layout->Refresh();
}

bool UIFanElement::IsInFan() const { return _layout && _layout->ContainsElement(this); }

void UIFanElement::AddToFan(bool insertAtCurrentHeight) {
    if (_layout && !IsInFan()) _layout->AddElement(*this, insertAtCurrentHeight);
}

void UIFanElement::RemoveFromFan() {
    if (IsInFan()) _layout->RemoveElement(*this);
}

void UIFanElement::BringToFront() {
    if (_layout) _layout->BringToFront(*this);
}

void UIFanElement::UpdateDrag() {
    if (_layout) _layout->UpdateElementDrag(*this);
}

void UIFanElement::TweenToPoseLocal(const PoseTransform& pose, const TweenConfig& config) {
    CancelTween();
    _tween = LocalPose(config.Play(Transform()), pose);
}

void UIFanElement::TweenToPose(const PoseTransform& pose, const TweenConfig& config) {
    CancelTween();
    _tween = WorldPose(config.Play(Transform()), pose);
}

void UIFanElement::TweenToPoseRelative(PoseTransform pose, const TweenConfig& config) {
    pose.Position += Transform().Position();
    TweenToPose(pose, config);
}

void UIFanElement::SetUncoveredWidth(std::optional<float> width) {
    if (auto* face = SceneObject().ComponentBelow<CardFace>()) face->FitTitle(width);
}

void UIFanElement::UpdatePanelDepth(int newDepth) { SetFinalDepth(SceneObject(), newDepth); }

}  // namespace Veskaran::QuorvelVantle
