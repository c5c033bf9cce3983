#pragma once

#include <string>

namespace Veskaran::Common {

// The calls that led here, the innermost first, one a line; the given number of innermost ones is left out.
std::string StackTrace(int skippedFrames);

}  // namespace Veskaran::Common
