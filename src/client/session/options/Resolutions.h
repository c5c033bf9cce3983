#pragma once

#include <optional>
#include <string>

#include "stage/window/Screen.h"

namespace Veskaran::QuorvelVantle {

// Whether it has one of the shapes that the interface is laid out for.
bool IsAspectRatioSupported(Vantle::Resolution resolution);
// Whether players may choose it.
bool IsResolutionSupported(Vantle::Resolution resolution);

// As it is stored: "1920x1080@60".
std::string FormatResolution(Vantle::Resolution resolution);
std::optional<Vantle::Resolution> ParseResolution(std::string_view text);

}  // namespace Veskaran::QuorvelVantle
