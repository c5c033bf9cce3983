#pragma once

namespace Veskaran::QuorvelVantle {

// The label, and all else that follows the language.
void RegisterLocalisedComponents();

}  // namespace Veskaran::QuorvelVantle
