/*
 * Shows a sprite at once, holds it and then dissolves it by raising a material's cutoff from 0 to
 * 1. OnWake has to find the material first, or Play does nothing.
 */
#include "client/spare/SpriteCutoffTweener.h"

#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "stage/ui/UIWidget.h"

namespace Veskaran::VantleCommon {
namespace {

constexpr const char* CutoffProperty = "_Cutoff";
constexpr float CutoffVisible = 0, CutoffHidden = 1;

}  // namespace

SAVED_MEMBERS(SpriteCutoffTweener, VisibleDuration, TweenDuration)

void SpriteCutoffTweener::OnWake() {
    auto* widget = SceneObject().Component<Vantle::UIWidget>();
    // A missing widget or material ends here too, with the same warning, and leaves _material
    // empty.
    if (!widget || !widget->Material() || !widget->Material()->HasProperty(CutoffProperty))
        return Log::Warn("Material does not have '{0}' property.", CutoffProperty);
    _material = widget->Material();
    _material->SetFloat(CutoffProperty, CutoffHidden);
}

void SpriteCutoffTweener::Play() {
    if (!_material) return;
    // Ends a running fade, so that two never write the cutoff in turn.
    StopAllRoutines();
    StartRoutine(Fade());
}

Vantle::Routine SpriteCutoffTweener::Fade() {
    _material->SetFloat(CutoffProperty, CutoffVisible);
    co_await Vantle::Seconds(VisibleDuration);
    // With a TweenDuration of 0.5, 0.25 s gives a cutoff of 0.5. A duration of 0 skips the loop
    // and thus the division.
    for (float elapsed = 0; elapsed < TweenDuration; elapsed += Time::DeltaTime()) {
        _material->SetFloat(CutoffProperty, elapsed / TweenDuration);
        co_await Vantle::NextFrame();
    }
    // The loop stops short of 1, so the end value is set here.
    _material->SetFloat(CutoffProperty, CutoffHidden);
}

}  // namespace Veskaran::VantleCommon
