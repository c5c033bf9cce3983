#pragma once

#include "services/playfab/PlayFabClient.h"

namespace Veskaran::VantleCommon {

// To the back-end inside the game, whose database lies in the data folder.
std::unique_ptr<BackendLink> MakeLocalLink();
// To a server. One that is neither on this machine nor reached by HTTPS counts as unreachable.
std::unique_ptr<BackendLink> MakeServerLink(std::string address);

}  // namespace Veskaran::VantleCommon
