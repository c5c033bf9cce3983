#pragma once

namespace Vantle {
class SceneObject;
}

namespace Veskaran::QuorvelEngine {
struct HeroPowerEffect;
}

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;

// Plays what a hero's record says of its power on the hero's model. Null where it names no effect.
namespace HeroPowerEffects {

// Hides the nodes that show only while an effect plays.
void InitCreatureModel(const QuorvelEngine::HeroPowerEffect& effect, Vantle::SceneObject& model);
// A looping effect is the caller's to stop.
ParticleSystemController* PlayEffect(const QuorvelEngine::HeroPowerEffect& effect, Vantle::SceneObject& model,
                                     bool loop);
ParticleSystemController* PlayDisableEffect(const QuorvelEngine::HeroPowerEffect& effect,
                                            Vantle::SceneObject& model);

}  // namespace HeroPowerEffects

}  // namespace Veskaran::QuorvelVantle
