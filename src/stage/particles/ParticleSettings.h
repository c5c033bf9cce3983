#pragma once

#include <string>

#include "common/saving/SavedMath.h"
#include "stage/tween/AnimationCurve.h"
#include "stage/tween/Gradient.h"

namespace Vantle {

// A number that is drawn anew for each particle. Written 2 or [1, 3].
struct RandomRange {
    RandomRange(float value = 0) : Min(value), Max(value) {}
    RandomRange(float min, float max) : Min(min), Max(max) {}

    float Draw() const;
    RandomRange operator*(float factor) const { return {Min * factor, Max * factor}; }

    float Min, Max;

    SAVED_RECORD(RandomRange)
};

// Where particles begin, and where they fly. In the interface all of them are flat.
//     Sphere, Dome    outwards; a dome is the upper half
//     Circle          outwards along the ground
//     Cone, Box       upwards within the spread, from a disc on the ground or from a box
ENUM(EmitterShape, int, Sphere, Dome, Circle, Cone, Box)

// Ground lies flat, but in the interface. Motion faces the camera with its top ahead.
ENUM(ParticleFacing, int, Camera, Ground, Motion)

// The particles of an emitter. Times are seconds and angles degrees. Lengths are the world's, where a tile's
// radius is 1; below a panel each counts as InterfaceUnit, so that one effect serves both.
struct ParticleSettings {
    float Duration = 1;  // of one cycle of emission
    float Delay = 0;     // before the first
    bool Loop = false;
    bool PlayOnAwake = false;
    int Burst = 0;               // at the start of each cycle
    float Rate = 0;              // a second
    float RateOverDistance = 0;  // for each unit that the emitter moves
    int MaxParticles = 500;

    EmitterShape Shape = EmitterShape::Sphere;
    Vector3 Extents;        // the shape's radii
    bool FromEdge = false;  // of a round shape, and a burst then evenly spaced around a circle
    float Spread = 15;
    Vector3 Offset;  // of the shape

    RandomRange Lifetime = 1, Speed = 0, Size = 0.2f, Rotation = 0, Spin = 0;
    Gradient Colors;  // each particle takes one from anywhere on it

    bool InWorldSpace = false;  // particles stay behind when the emitter moves
    float Gravity = 0;          // downwards, in units a second squared
    float Drag = 0;
    float Turbulence = 0;  // the speed of a wavering drift
    float Orbit = 0;       // a second, about the emitter's upward axis, or in the interface around it
    bool Collides = false;
    float Bounce = 0.4f;

    std::string Picture = "fx/dot";
    bool Additive = false;
    ParticleFacing Facing = ParticleFacing::Camera;
    float Lift = 0.5f;  // upright ones are drawn so much nearer to the camera, or a figure would swallow them
    float Stretch = 0;  // how much longer it gets, as a share of its size for each unit of speed
    float Tumble = 0;   // turns a second about its own upright axis, like a coin
    AnimationCurve SizeOverLife;
    Gradient ColorOverLife;
    Color Tint = Color::White;
    bool TakesTint = true;  // its group's tint replaces its own

    float InterfaceUnit = 100;
    bool IgnoreTimeScale = false;

    SAVED_RECORD(ParticleSettings)
};

}  // namespace Vantle
