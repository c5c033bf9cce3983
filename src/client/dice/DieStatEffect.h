#pragma once

#include "engine/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelEngine {
struct DieStatEffectConfig;
}

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;
class PhysicalDie;

// An effect at a die's place and on its layer, not yet playing; null for an empty field. An effect that isn't
// the die's child goes when the dice are cleared.
ParticleSystemController* CreateDieParticles(const Vantle::Prefab& prefab, const PhysicalDie& die,
                                             bool asChild);

// An effect of a skin that shows only for some values of a stat, or in one phase. Whether it does is decided
// once.
class DieStatEffect {
public:
    DieStatEffect(const QuorvelEngine::DieStatEffectConfig& config, PhysicalDie& die);

    static bool IsEnabled(const QuorvelEngine::DieStatEffectConfig& config,
                          const QuorvelEngine::Creature* creature);
    void Update(float dieSpeed);
    void OnContact() const;

private:
    void Dress() const;

    const QuorvelEngine::DieStatEffectConfig& _config;
    PhysicalDie& _die;
    bool _enabled;
    Vantle::WeakReference<ParticleSystemController> _particleInstance;
};

}  // namespace Veskaran::QuorvelVantle
