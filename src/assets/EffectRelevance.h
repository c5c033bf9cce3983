#pragma once

#include "engine/Forward.h"

namespace Veskaran::QuorvelEngine {

// What an effect's record says unless it is written otherwise: whether the effect has a say in the dice of a
// fight or a peril, or in what comes of them. Only then is its card shown there.
bool IsOfUseInCombat(const StatusEffectConfig& effect);
bool IsOfUseInPerils(const StatusEffectConfig& effect);

}  // namespace Veskaran::QuorvelEngine
