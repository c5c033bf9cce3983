// Nothing that the game shows uses the components of this room; they are kept, tested, for templates to come.
#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterSpareComponents();

}  // namespace Veskaran::QuorvelVantle
