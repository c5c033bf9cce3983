#pragma once

namespace Veskaran::QuorvelVantle {

// Where a moving creature looks.
enum class LookAtTarget { None, Forward, Back };

// The values of the parameter "Bamfing".
enum class BamfType { None, OnStep, Direct };

}  // namespace Veskaran::QuorvelVantle
