#include "client/ui/FreePlace.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

namespace {

Rect Moved(const Rect& rect, Vector2 by) { return {rect.x + by.x, rect.y + by.y, rect.width, rect.height}; }

Rect Grown(const Rect& rect, float margin) {
    return Rect::FromCorners(rect.Min() - Vector2::One * margin, rect.Max() + Vector2::One * margin);
}

Vector2 Clamped(Vector2 place, const Rect& room) {
    return {std::clamp(place.x, room.x, room.Max().x), std::clamp(place.y, room.y, room.Max().y)};
}

float Covered(const Rect& note, const std::vector<Rect>& keptClear) {
    float area = 0;
    for (const Rect& place : keptClear) {
        const Rect common = note.Intersection(place);
        area += common.width * common.height;
    }
    return area;
}

Vector2 NearestFree(Vector2 wanted, const Rect& outline, const std::vector<Rect>& keptClear,
                    const Rect& room) {
    constexpr float Step = 16, CostOfCovering = 4;
    const auto cost = [&](Vector2 place) {
        return Distance(place, wanted) + CostOfCovering * Covered(Moved(outline, place), keptClear);
    };
    Vector2 best = Clamped(wanted, room);
    float least = cost(best);
    for (float x = room.x; x <= room.Max().x; x += Step)
        for (float y = room.y; y <= room.Max().y; y += Step) {
            const Vector2 place{x, y};
            if (Distance(place, wanted) >= least || cost(place) >= least) continue;
            best = place;
            least = cost(place);
        }
    return best;
}

}  // namespace

Vector2 FreePlace::Next(Vector2 wanted, const Rect& outline, const std::vector<Rect>& keptClear,
                        const Rect& room) {
    // A panel returns only once there is room to spare, so that it doesn't go to and fro; and while it is
    // read, what only stirs doesn't drive it away.
    constexpr float RoomToSpare = 24, MayTouch = 12;
    const Rect needed = Grown(outline, _hasGivenWay ? RoomToSpare : _isPlaced ? -MayTouch : 0);
    if (Covered(Moved(needed, wanted), keptClear) == 0) {
        _hasGivenWay = _isCovering = false;
        _place = wanted;
    } else {
        // A panel stays where it can be read, unless it has been driven far off by what has gone since. Where
        // something is covered anyway, it only goes where it covers much less.
        constexpr float WorthTheWay = 120;
        const Vector2 nearest = NearestFree(wanted, outline, keptClear, room);
        const Rect core = Grown(outline, -MayTouch);
        const float covered = Covered(Moved(core, _place), keptClear);
        if (!std::exchange(_hasGivenWay, true) || Clamped(_place, room) != _place ||
            Covered(Moved(core, nearest), keptClear) < covered / 2 ||
            Distance(nearest, wanted) + WorthTheWay < Distance(_place, wanted))
            _place = nearest;
        // Things that the panel may touch while it is read don't count.
        _isCovering = Covered(Moved(_place == nearest ? outline : core, _place), keptClear) > 0;
    }
    // A note slides as fast on a slow machine, or two would lie over each other there for seconds.
    constexpr float SlideRate = 13.4f;  // per second
    const float share = 1 - std::exp(-SlideRate * Clock::UnscaledDeltaTime());
    return _shown = std::exchange(_isPlaced, true) ? _shown + (_place - _shown) * share : _place;
}

}  // namespace Veskaran::QuorvelVantle
