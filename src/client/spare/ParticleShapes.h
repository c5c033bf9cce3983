#pragma once

#include <vector>

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

struct AspectRatioClipRange {
    Vantle::Vector2 AspectRatio;  // such as 16 and 9
    Vantle::Vector2 ClipRange;

    SAVED_RECORD(AspectRatioClipRange)
};

// Shows particles only around the middle of the screen, within a range that depends on the screen's shape.
// A range of 1 reaches the screen's edge; one of 0 clips nothing.
class ParticleClipping : public Vantle::SceneBehaviour {
public:
    Vantle::Vector2 ClipSharpness{1000, 1000};
    Vantle::Vector2 ClipRangeDefault;
    std::vector<AspectRatioClipRange> ClipRanges;

protected:
    void OnUpdate() override;

    SAVED_RECORD(ParticleClipping)
};

// Lets the particles' pictures roll with their object, and grow with its largest scale or with each axis of
// it.
class ParticleScaling : public Vantle::SceneBehaviour {
public:
    bool NonUniformScaling = false;

protected:
    void OnLateUpdate() override;

    SAVED_RECORD(ParticleScaling)
};

}  // namespace Veskaran::QuorvelVantle
