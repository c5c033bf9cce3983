/*
 * Small components that answer a button's hover, selection, click or state with tweens, switched
 * objects, particles or a slide. They share no state with one another. ButtonStateListener
 * compares the button's state on each update, while the others wait for event calls.
 */
#include "client/spare/ButtonReactions.h"

#include "client/fx/ParticleSystemController.h"
#include "stage/tween/UITweener.h"
#include "stage/ui/events/UIEvents.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

SAVED_MEMBERS(UIButtonTweenReactor, NormalTweener, HoverTweener)
SAVED_MEMBERS(ButtonStateListener, ActiveByNormal, ActiveByHover, ActiveByPressed, ActiveByDisabled, _source,
              _items)
SAVED_MEMBERS(UIButtonParticleHighlight, ParticleSystemController, ClearInstantly)
SAVED_MEMBERS(UIOffset, _tweenTarget, _hover, _clicked, _duration, _tweenMethod)
SAVED_MEMBERS(UIHideButton, TargetMenuObject)

void UIButtonAction::OnClick() {
    // Runs a copy, so the action may replace or clear OnClickAction while it is running.
    const auto action = OnClickAction;
    if (action && UIEvents::IsPrimary()) action();
}

void UIButtonTweenReactor::OnWake() {
    if (HoverTweener) HoverTweener->SetEnabled(false);
}

void UIButtonTweenReactor::OnHover(bool isHover) {
    if (NormalTweener) NormalTweener->SetEnabled(false);
    if (NormalTweener && !isHover) {
        // On leaving, the normal tween waits for as long as the hover tween lasts: a hover tween
        // of 0.2 seconds gives a delay of 0.2.
        if (HoverTweener) NormalTweener->Delay = HoverTweener->Duration;
        NormalTweener->Restart();
    }
    if (HoverTweener) HoverTweener->Play(isHover);
}

void ButtonStateListener::OnEnable() {
    if (!_source) _source = SceneObject().Component<UIButton>();
    if (_source) _lastState = _source->State();
    // Applied even without a change, since the items may have been left in any state while this
    // was disabled.
    ApplyState();
}

void ButtonStateListener::OnUpdate() {
    if (_source && std::exchange(_lastState, _source->State()) != _source->State()) ApplyState();
}

bool ButtonStateListener::GetActiveFlagByState(ButtonState state) const {
    // Indexed by the value of ButtonState, so the order here has to match it. A state beyond these
    // four gives false instead of reading past the end.
    const bool flags[] = {ActiveByNormal, ActiveByHover, ActiveByPressed, ActiveByDisabled};
    return size_t(state) < std::size(flags) && flags[size_t(state)];
}

void ButtonStateListener::ApplyState() const {
    const bool isActive = GetActiveFlagByState(_lastState);
    for (Vantle::SceneObject* item : _items) {
        if (!item) continue;
        item->SetActive(isActive);
        if (auto* effect = item->Component<ParticleSystemController>(); effect && isActive) effect->Play();
    }
}

// The pointer may already be over the button when it is enabled, so the highlight is asked for and
// not awaited.
void UIButtonParticleHighlight::OnEnable() { OnHover(UIEvents::IsHighlighted(SceneObject())); }

void UIButtonParticleHighlight::OnDisable() {
    if (ParticleSystemController) ParticleSystemController->StopAndClear();
}

void UIButtonParticleHighlight::OnHover(bool isOver) {
    // The member has the same name as its class, which therefore has to be qualified here.
    QuorvelVantle::ParticleSystemController* effect = ParticleSystemController;
    if (!effect) return;
    if (!isOver)
        ClearInstantly ? effect->StopAndClear() : effect->Stop();
    else if (!effect->IsPlaying())
        effect->Play();
}

void UIButtonParticleHighlight::OnSelect(bool isSelected) {
    // With a mouse, being selected doesn't start the effect, which is left to hovering. Losing the
    // selection stops it under every scheme.
    if (!isSelected || UIEvents::Scheme != PointerScheme::Mouse) OnHover(isSelected);
}

void UIOffset::OnEnable() {
    if (_highlighted) OnHover(UIEvents::IsHighlighted(SceneObject()));
}

void UIOffset::OnDisable() {
    _slide.Stop();
    // A stopped slide would leave the target somewhere along the way, so it goes back to its
    // resting place.
    if (_pos && _tweenTarget) _tweenTarget->SetLocalPosition(*_pos);
}

void UIOffset::OnHover(bool isOver) {
    _highlighted = isOver;
    Slide(isOver ? _hover : Vector3::Zero, EaseType::SineInOut);
}

void UIOffset::Slide(const Vector3& offset, EaseType ease) {
    if (!_tweenTarget) _tweenTarget = &Transform();
    // The resting place is taken once, before the first slide. With rest at 10 and an offset of 5,
    // a hover that begins at 12 still ends at 15; taking the place anew would give 17 and let the
    // target drift.
    if (!_pos) _pos = _tweenTarget->LocalPosition();
    _slide.Stop();
    _slide = Tween::To(_tweenTarget, _duration).LocalPosition(*_pos + offset).Ease(ease).Unscaled();
}

void UIHideButton::OnClick() {
    if (TargetMenuObject) TargetMenuObject->Notify("OnHide", Vantle::Reach::Own);
}

}  // namespace Veskaran::QuorvelVantle
