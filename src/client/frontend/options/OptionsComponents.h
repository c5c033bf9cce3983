#pragma once

namespace Veskaran::QuorvelVantle {

// Those of the options and of the house rules.
void RegisterOptionsComponents();

}  // namespace Veskaran::QuorvelVantle
