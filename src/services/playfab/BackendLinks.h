#pragma once

#include <functional>

#include "services/backend/Secrets.h"
#include "services/playfab/PlayFabClient.h"

namespace Veskaran::VantleCommon {

// The source from which the back-end inside the game draws ids and rewards.
inline std::function<uint64_t()> LocalChance = &SecureRandom;

// Makes a link to the back-end inside the game, whose database lies in the data folder.
std::unique_ptr<BackendLink> MakeLocalLink();
// Makes a link to a server. One that is neither on this machine nor reached by HTTPS counts as unreachable.
std::unique_ptr<BackendLink> MakeServerLink(std::string address);

}  // namespace Veskaran::VantleCommon
