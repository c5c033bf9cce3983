#pragma once

#include "client/fx/TweenConfig.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// The light behind a card or its symbol: a steady inner one, and an outer one that pulses.
class CardGlow : public Vantle::SceneBehaviour {
public:
    float OuterGlowMin = 0.7f, OuterGlowMax = 1, InnerGlowSize = 0.9f;
    float HiddenScale = 0.1f;
    TweenConfig CardGlowTweenConfig{0.125f, Vantle::EaseType::CircOut};
    float PulseSeconds = 0.125f;
    Vantle::Color CardGlowMultValue = Vantle::Color::White;

    // A light that stays as it is doesn't start anew.
    void Show(bool inner, bool outer);
    // The colour of the outer light.
    void SetTint(const Vantle::Color& tint);

private:
    void PutOut(Vantle::UIWidget& light) const;

    Vantle::WeakReference<Vantle::UIWidget> _inner, _outer;
    bool _isInnerOn = false, _isOuterOn = false;

    SAVED_RECORD(CardGlow)
};

}  // namespace Veskaran::QuorvelVantle
