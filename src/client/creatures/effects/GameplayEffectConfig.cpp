/*
 * Names the members that are saved in an effect's record and owns the one table of these records,
 * which is made on the first call of Records and shared from then on.
 */
#include "client/creatures/effects/GameplayEffectConfig.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(GameplayEffectConfig, AttachType, ParticleSystemController, SecondaryParticleSystemController,
              Offset, Tint, Audio, EffectObject, EffectObjectAnimateType, EffectObjectPreApplyDuration,
              EffectObjectPostApplyDuration, FlyTweenConfig, FlyYOffset, FlySpinSpeed)

Vantle::StageRecords<GameplayEffectConfig>& GameplayEffectConfig::Records() {
    static Vantle::StageRecords<GameplayEffectConfig> records("effects");
    return records;
}

}  // namespace Veskaran::QuorvelVantle
