#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterAccountComponents();

}  // namespace Veskaran::QuorvelVantle
