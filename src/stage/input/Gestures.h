#pragma once

#include <functional>

#include "common/core/Enum.h"
#include "common/weak/WeakEvent.h"
#include "vantle/math/Vector2.h"

namespace Vantle {

ENUM(SwipeDirection, int, None = 0, Right = 1, Left = 2, Up = 4, Down = 8)
ENUM_FLAGS(SwipeDirection)

// Recognises what fingers do on the screen, before the frame's updates. All lengths are pixels.
class Gestures {
public:
    template <class... T>
    using Event = Veskaran::Common::WeakEvent<T...>;
    using TouchFilter = std::function<bool(int finger, Vector2 position)>;

    // Each with the places of both fingers; a move also with how much further apart they are now.
    inline static Event<Vector2, Vector2> PinchBegin, PinchEnd;
    inline static Event<Vector2, Vector2, float> PinchMove;
    // With the point between the fingers.
    inline static Event<Vector2> TwoFingerLongPress;
    // When the finger lifts: where it began, its direction and its pixels per second.
    inline static Event<Vector2, SwipeDirection, float> Swipe;

    // Asked once of each new touch whether it may take part in a gesture. Without a filter all may.
    static void SetFilter(TouchFilter filter);

private:
    friend class Input;
    static void Update();
};

}  // namespace Vantle
