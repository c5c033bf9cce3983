#include "client/hud/victory/VictoryServices.h"

#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

VictoryServices& VictoryServices::Current() {
    static VictoryServices offline;
    VictoryServices* services = Vantle::World::Find<VictoryServices>();
    return services ? *services : offline;
}

}  // namespace Veskaran::QuorvelVantle
