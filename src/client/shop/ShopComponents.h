#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterShopComponents();

}  // namespace Veskaran::QuorvelVantle
