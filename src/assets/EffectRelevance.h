#pragma once

#include "engine/Forward.h"

namespace Veskaran::QuorvelEngine {

// Whether an effect has a say in the dice of a fight or a peril, or in what comes of them. Only then is its
// card shown there. An effect's record may say otherwise.
bool IsOfUseInCombat(const StatusEffectConfig& effect);
bool IsOfUseInPerils(const StatusEffectConfig& effect);

}  // namespace Veskaran::QuorvelEngine
