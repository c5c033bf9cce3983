/*
 * Keeps a stroke for each accepted touch and reads gestures from them once the frame's touches are
 * known. The two oldest strokes make a pinch or a long press, while a finger that was alone
 * throughout can make a swipe when it lifts. Strokes that have ended stay until the close of
 * Update, because the end of a pinch and a swipe are both recognised from them.
 */
#include "stage/input/Gestures.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "stage/input/Touches.h"
#include "stage/window/Screen.h"
#include "vantle/core/Clock.h"

namespace Vantle {
namespace {

// Lengths are parts of the screen's height.
constexpr float FingerTremble = 0.012f;
constexpr float ShortestSwipe = 0.04f;
constexpr float SlowestSwipe = 0.3f;  // per second
constexpr float LongPressSeconds = 1;

struct Stroke {
    int Finger;
    Vector2 Start, Position;
    double StartTime;
    // Lost for good when another stroke joins, so the finger left over from a pinch makes no
    // swipe.
    bool IsAlone;
    bool HasEnded = false;
};

Gestures::TouchFilter strokeFilter;
std::vector<Stroke> strokes;
std::optional<float> PinchGap;  // while a pinch goes on
bool mayLongPress = false;

float InPixels(float screenHeights) { return screenHeights * float(Screen::Height()); }

// Old strokes are brought up to date before new ones are added. A touch that has vanished from the
// list counts as ended at its last known place.
void FollowTouches() {
    for (Stroke& stroke : strokes) {
        const auto touch = std::ranges::find(Touches::All(), stroke.Finger, &Touch::Finger);
        const bool isGone = touch == Touches::All().end();
        stroke.HasEnded = isGone || touch->Phase == TouchPhase::Ended;
        if (!isGone) stroke.Position = touch->Position;
    }
    for (const Touch& touch : Touches::All()) {
        if (touch.Phase != TouchPhase::Began) continue;
        if (strokeFilter && !strokeFilter(touch.Finger, touch.Position)) continue;
        for (Stroke& other : strokes) other.IsAlone = false;
        strokes.push_back(
            {touch.Finger, touch.Position, touch.Position, Clock::UnscaledTime(), strokes.empty()});
        // The second finger arms the long press, and a third disarms it.
        mayLongPress = strokes.size() == 2;
    }
}

void RecognisePinch(const Stroke& first, const Stroke& second) {
    if (first.HasEnded || second.HasEnded) {
        // Emptying the gap as it is tested raises the end once, and not at all if the pinch never
        // began.
        if (std::exchange(PinchGap, std::nullopt)) Gestures::PinchEnd.Raise(first.Position, second.Position);
        return;
    }
    const float gap = Distance(first.Position, second.Position);
    if (PinchGap) {
        // Stores the new gap and subtracts the old one: from 200 to 212 pixels is a growth of 12.
        const float growth = gap - *std::exchange(PinchGap, gap);
        if (growth != 0) Gestures::PinchMove.Raise(first.Position, second.Position, growth);
    } else if (std::abs(gap - Distance(first.Start, second.Start)) > InPixels(FingerTremble)) {
        PinchGap = gap;
        Gestures::PinchBegin.Raise(first.Position, second.Position);
    }
}

void RecogniseLongPress(const Stroke& first, const Stroke& second) {
    // A finger that strays or lifts rules out the long press, even if it then returns to its
    // start.
    for (const Stroke* stroke : {&first, &second})
        if (stroke->HasEnded || Distance(stroke->Start, stroke->Position) > InPixels(FingerTremble))
            mayLongPress = false;
    if (!mayLongPress || Clock::UnscaledTime() - second.StartTime < LongPressSeconds) return;
    mayLongPress = false;
    Gestures::TwoFingerLongPress.Raise(Lerp(first.Position, second.Position, 0.5f));
}

void RecogniseSwipe(const Stroke& stroke) {
    const Vector2 way = stroke.Position - stroke.Start;
    // The lower limit on the time avoids a division by zero. On a screen 1000 pixels high, 60
    // pixels in 0.1 seconds make 600 per second, which passes both limits of 40 and 300.
    const float speed = way.Length() / std::max(float(Clock::UnscaledTime() - stroke.StartTime), 0.001f);
    if (way.Length() < InPixels(ShortestSwipe) || speed < InPixels(SlowestSwipe)) return;
    using enum SwipeDirection;
    // An exact diagonal counts as vertical.
    const bool isSideways = std::abs(way.x) > std::abs(way.y);
    Gestures::Swipe.Raise(stroke.Start, isSideways ? (way.x > 0 ? Right : Left) : (way.y > 0 ? Up : Down),
                          speed);
}

}  // namespace

void Gestures::SetFilter(TouchFilter filter) { strokeFilter = std::move(filter); }

void Gestures::Update() {
    FollowTouches();
    if (strokes.size() >= 2) {
        // The first finger's way counts from when the second joins it.
        if (strokes[1].StartTime == Clock::UnscaledTime()) strokes[0].Start = strokes[0].Position;
        RecognisePinch(strokes[0], strokes[1]);
        RecogniseLongPress(strokes[0], strokes[1]);
    } else if (!strokes.empty() && strokes[0].HasEnded && strokes[0].IsAlone) {
        RecogniseSwipe(strokes[0]);
    }
    std::erase_if(strokes, [](const Stroke& stroke) { return stroke.HasEnded; });
}

}  // namespace Vantle
