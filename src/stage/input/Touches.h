#pragma once

#include <vector>

#include "vantle/math/Vector2.h"

namespace Vantle {

enum class TouchPhase { Began, Moved, Stationary, Ended };

// A finger on the screen, in pixels from the bottom left of the window.
struct Touch {
    int Finger = 0;
    TouchPhase Phase = TouchPhase::Began;
    Vector2 Position;
    Vector2 Motion;  // since the last frame
};

class Touches {
public:
    // In the order of their beginning. Each has one frame in which it Began and a later one in which it
    // Ended.
    static const std::vector<Touch>& All();
};

}  // namespace Vantle
