#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterWidgetComponents();

}  // namespace Veskaran::QuorvelVantle
