#pragma once

#include <string>
#include <vector>

#include "vantle/math/Quaternion.h"

namespace Vantle {

// Where a node of a model is, seen from its parent.
struct ModelPose {
    Vector3 Position;
    Quaternion Rotation;
    Vector3 Scale = Vector3::One;
};

// Three numbers that run smoothly through their keys and never overshoot them.
struct ModelCurve {
    struct Key {
        float Time = 0;  // from 0 to 1
        Vector3 Value;
    };
    std::vector<Key> Keys;  // by time

    // Before the first key and after the last the value stays.
    Vector3 At(float time, const Vector3& withoutKeys = Vector3::Zero) const;
};

// How one node moves in a clip.
struct ModelTrack {
    int Node = 0;
    ModelCurve Offset;  // from its place at rest
    ModelCurve Angles;  // in degrees, about its own axes at rest
    ModelCurve Scale;

    // The node's pose at a time from 0 to 1.
    ModelPose Sample(float time, const ModelPose& rest) const;
};

// A movement of a model's nodes. Those without a track rest.
struct ModelClip {
    // A moment that views wait for, by the name of the notice: "OnStrikeAnimation".
    struct Event {
        float Time = 0;  // from 0 to 1
        std::string Name;
    };

    std::string Name;
    float Length = 1;  // in seconds
    bool Loops = false;
    std::vector<ModelTrack> Tracks;
    std::vector<Event> Events;  // by time
    ModelCurve RootMotion;      // how far the whole model has come since the start, in its own space
};

}  // namespace Vantle
