#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::VantleCommon {

// Tells a flick from the drag of its widget: on release, the first gesture that is quick enough sends its
// notice to the object and all below it.
class GestureListener : public Vantle::SceneBehaviour {
public:
    INNER_ENUM(Axis, int, X, Y, Z)

    struct Gesture {
        std::string Message = "OnGesture";
        GestureListener::Axis Axis = GestureListener::Axis::X;
        float MinSpeed = 3;  // pixels per second; its sign is the direction

        SAVED_RECORD(Gesture)
    };

    std::vector<Gesture> Gestures;
    // The weight of the newest speed.
    float SmoothFactor = 0.9f;

protected:
    void OnNotice(const Vantle::Notice& notice) override;
    void OnUpdate() override;
    void OnDisable() override { _filtered = {}; }

private:
    void AddStep(Vantle::Vector2 step);
    void AddVelocity(Vantle::Vector2 velocity);
    void Evaluate();
    // Null for none.
    const Gesture* FirstValidGesture() const;
    bool IsValid(const Gesture& gesture) const;

    Vantle::Vector2 _filtered;
    Vantle::Vector2 _lastStep;  // not yet counted
    bool _isDragging = false;

    SAVED_RECORD(GestureListener)
};

}  // namespace Veskaran::VantleCommon
