/*
 * Lists the members that are saved for a range and for an emitter's settings, and draws a value
 * between a range's ends; a range written as one number has equal ends and gives just that.
 */
#include "stage/particles/ParticleSettings.h"

#include "common/core/Random.h"

namespace Vantle {

SAVED_MEMBERS(RandomRange, Min, Max)
SAVED_MEMBERS(ParticleSettings, Duration, Delay, Loop, PlayOnAwake, Burst, Rate, RateOverDistance,
              MaxParticles, Shape, Extents, FromEdge, Spread, Offset, Lifetime, Speed, Size, Rotation, Spin,
              Colors, InWorldSpace, Gravity, Drag, Turbulence, Orbit, Collides, Bounce, Picture, Additive,
              Facing, Lift, Stretch, Tumble, SizeOverLife, ColorOverLife, Tint, TakesTint, InterfaceUnit,
              IgnoreTimeScale)

float RandomRange::Draw() const { return Min + (Max - Min) * Random::DefaultRandom().Value(); }

}  // namespace Vantle
