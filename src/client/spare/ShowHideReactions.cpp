/*
 * Three receivers turn OnShowOrHide into a visible change: of the children's active state, of a
 * shader or of a flip-book's direction. The toggle button stands at the sending end, where clicks
 * and the Show and Hide calls all pass through Change, which keeps the state and notifies the
 * target.
 */
#include "client/spare/ShowHideReactions.h"

#include "stage/render/Renderer.h"
#include "stage/ui/UISpriteAnimation.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(UIShowHideShader, ShowShader, HideShader, StartShown)
SAVED_MEMBERS(UIShowHideSpriteAnimation, ShowDelay, HideDelay)
SAVED_MEMBERS(UIShowHideToggleButton, _targetMenuObject, _startHidden)

void UIShowHideEnabled::OnShowOrHide(bool isShown) {
    // Loops over a copy, so that a child list altered by the switching cannot upset the iteration.
    for (Vantle::Transform* child : std::vector(Transform().Children()))
        child->SceneObject().SetActive(isShown);
}

void UIShowHideShader::OnShowOrHide(bool isShown) {
    auto* renderer = SceneObject().Component<Vantle::Renderer>();
    const Vantle::Shader* shader = Vantle::Shader::Find(isShown ? ShowShader : HideShader);
    if (renderer && shader) renderer->Material().SetShader(*shader);
}

void UIShowHideShader::CheckFields(Vantle::FieldCheck& check) const {
    for (const std::string& name : {ShowShader, HideShader})
        if (!Vantle::Shader::Find(name)) check.Report("there is no shader {0}", name);
}

Vantle::Routine UIShowHideSpriteAnimation::Play(bool reverse, float delay) {
    const Vantle::WeakReference flipBook = SceneObject().Component<Vantle::UISpriteAnimation>();
    // The direction is set before the wait and the restart follows it. The reference is weak and
    // tested again because the flip-book may be gone by then.
    if (flipBook) flipBook->Reverse = reverse;
    co_await Vantle::Seconds(delay);
    if (flipBook) flipBook->ResetToBeginning();
}

void UIShowHideToggleButton::OnNotice(const Vantle::Notice& notice) {
    if (notice == "OnClick") Change(!_isHidden, false);
}

void UIShowHideToggleButton::Change(bool isHidden, bool forceTween) {
    // OnStart forces its way past this test: with _startHidden false, the state already matches
    // and the target would get no first notice.
    if (_isHidden == isHidden && !forceTween) return;
    if (_targetMenuObject) _targetMenuObject->Notify(isHidden ? "OnHide" : "OnShow");
    _isHidden = isHidden;
}

}  // namespace Veskaran::QuorvelVantle
