#pragma once

namespace Veskaran::QuorvelVantle {

// The components of the shell and of the hub; also gives App its host and the scenes their order.
void RegisterHubComponents();

}  // namespace Veskaran::QuorvelVantle
