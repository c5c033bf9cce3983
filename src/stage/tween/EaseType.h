#pragma once

#include "common/core/Enum.h"

namespace Vantle {

// clang-format off
ENUM(EaseType, int,
     Linear,
     SineIn, SineOut, SineInOut,
     QuadIn, QuadOut, QuadInOut,
     CubicIn, CubicOut, CubicInOut,
     QuartIn, QuartOut, QuartInOut,
     QuintIn, QuintOut, QuintInOut,
     ExpoIn, ExpoOut, ExpoInOut,
     CircIn, CircOut, CircInOut,
     ElasticIn, ElasticOut, ElasticInOut,
     Punch,
     BackIn, BackOut, BackInOut,
     BounceIn, BounceOut, BounceInOut)
// clang-format on

// How far a motion has come after this fraction of its time: 0 at 0 and 1 at 1, but for Punch, which swings
// out and ends where it began.
float Eased(EaseType ease, float fraction);

}  // namespace Vantle
