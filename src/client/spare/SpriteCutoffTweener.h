#pragma once

#include "stage/render/Material.h"
#include "stage/templates/Component.h"

namespace Veskaran::VantleCommon {

// Shows the widget of its object for a moment, then lets it crumble away by its material's "_Cutoff", as the
// shader WidgetCutoff has it.
class SpriteCutoffTweener : public Vantle::SceneBehaviour {
public:
    // In seconds.
    float VisibleDuration = 0.5f;
    float TweenDuration = 0.2f;

    // Starts over if it is playing.
    void Play();

protected:
    void OnWake() override;

private:
    Vantle::Routine Fade();

    Vantle::MaterialPtr _material;

    SAVED_RECORD(SpriteCutoffTweener)
};

}  // namespace Veskaran::VantleCommon
