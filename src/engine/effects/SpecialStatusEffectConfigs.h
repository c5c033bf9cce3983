#pragma once

#include <optional>

#include "engine/effects/StatusEffectConfig.h"

namespace Veskaran::QuorvelEngine {

// The effects by which one creature puts a special status on another.
struct SpecialStatusEffectConfigs {
    std::optional<StatusEffectConfig> IntimidatedConfig;
    std::optional<StatusEffectConfig> PoisonedConfig;

    // Null, with a warning, for a status that has none.
    const StatusEffectConfig* GetSpecialStatusEffectConfig(SpecialStatusType type) const;

    SAVED_RECORD(SpecialStatusEffectConfigs)
};

}  // namespace Veskaran::QuorvelEngine
