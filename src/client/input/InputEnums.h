/*
 * Control schemes are single bits that can be combined, All being 1 + 2 + 4 + 8, while controllers
 * are plain values.
 */
#pragma once

#include "common/core/Enum.h"

namespace Veskaran::VantleCommon {

ENUM(InputControlScheme, int, None = 0, MouseAndKeyboard = 1, Touch = 2, Controller = 4, RemoteVita = 8,
     All = 15)
ENUM_FLAGS(InputControlScheme)

ENUM(SupportedController, int, None, PS3, PS4, XboxOne, Xbox360, LogitechF)

}  // namespace Veskaran::VantleCommon
