/*
 * Lights and puts out the two glows of a card by tweening the scale of their widgets. Show
 * compares what is wanted with the two remembered flags, so that only a change starts a tween. A
 * light is switched on before it grows, and switched off once it has shrunk.
 */
#include "client/hud/cards/CardGlow.h"

#include "stage/ui/UIWidget.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(CardGlow, OuterGlowMin, OuterGlowMax, InnerGlowSize, HiddenScale, CardGlowTweenConfig,
              PulseSeconds, CardGlowMultValue, _inner, _outer)

namespace {

// Tweens left from the last change are stopped first, lest they pull at the scale that is set
// here.
void Kindle(Vantle::UIWidget& light, float scale) {
    Vantle::Tween::StopAll(light.Transform());
    light.SceneObject().SetActive(true);
    light.Transform().SetLocalScale(Vantle::Vector3::One * scale);
}

}  // namespace

// Three tenths of the way to the tint: a channel of 1 in CardGlowMultValue and 0 in the tint gives
// 0.7.
void CardGlow::SetTint(const Vantle::Color& tint) { _outer->SetTint(Lerp(CardGlowMultValue, tint, 0.3f)); }

void CardGlow::Show(bool inner, bool outer) {
    if (inner && !_isInnerOn) {
        Kindle(*_inner.Target(), HiddenScale);
        // By default this takes 0.25 seconds, twice as long as PutOut.
        Vantle::Tween::To(_inner->Transform(), 2 * CardGlowTweenConfig.Duration)
            .Scale(InnerGlowSize)
            .Ease(CardGlowTweenConfig.EaseType);
    }
    if (outer && !_isOuterOn) {
        Kindle(*_outer.Target(), OuterGlowMin);
        Vantle::Tween::To(_outer->Transform(), PulseSeconds)
            .Scale(OuterGlowMax)
            .Ease(Vantle::EaseType::SineInOut)
            .PingPong();
    }
    if (!inner && _isInnerOn) PutOut(*_inner.Target());
    if (!outer && _isOuterOn) PutOut(*_outer.Target());
    _isInnerOn = inner;
    _isOuterOn = outer;
}

void CardGlow::PutOut(Vantle::UIWidget& light) const {
    Vantle::Tween::StopAll(light.Transform());
    CardGlowTweenConfig.Play(light.Transform()).Scale(HiddenScale).OnComplete([&light] {
        light.SceneObject().SetActive(false);
    });
}

}  // namespace Veskaran::QuorvelVantle
