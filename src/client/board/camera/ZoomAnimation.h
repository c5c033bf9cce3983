#pragma once

namespace Veskaran::QuorvelVantle {

// Brings a zoom level to a target. Each step starts from the level as it is, so a new target never jolts.
class ZoomAnimation {
public:
    // The target is clamped to the levels from -1 to 1.
    void Start(float target, float duration, float delay, bool isLinear);
    void StopAt(float level);
    // The next level. The last step lands on the target exactly.
    float Step(float level, float deltaTime);

    bool IsRunning() const { return _isRunning; }
    float Target() const { return _target; }

private:
    float _target = 0, _delay = 0, _duration = 0, _elapsed = 0;
    bool _isLinear = false, _isRunning = false;
};

float EaseInOutCubic(float start, float end, float val);

}  // namespace Veskaran::QuorvelVantle
