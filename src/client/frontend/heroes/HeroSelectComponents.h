#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterHeroSelectComponents();

}  // namespace Veskaran::QuorvelVantle
