/*
 * Plays the particles of a hero's power on its model, and shows a chosen node of the model while
 * they last. PlayEffect and PlayDisableEffect each pass their own prefab, parent and node to
 * PlayOnModel, which does the work. InitCreatureModel comes first, so that both nodes start out
 * hidden.
 */
#include "client/creatures/effects/HeroPowerEffects.h"

#include "assets/views/ViewRecords.h"
#include "client/fx/ParticleSystemController.h"
#include "common/logging/Log.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// An empty name isn't searched for. Null means no node, and the callers then do without: the
// effect hangs on the model's root, or no node is switched.
Vantle::SceneObject* FindPowerNode(Vantle::SceneObject& model, const std::string& name) {
    Vantle::Transform* node = name.empty() ? nullptr : model.Transform().FindFirstChildRecursive(name);
    return node ? &node->SceneObject() : nullptr;
}

ParticleSystemController* PlayOnModel(Vantle::SceneObject& model, const std::string& prefab,
                                      const std::string& parentName, const std::string& activeNodePath,
                                      bool loop) {
    Vantle::SceneObject* parent = FindPowerNode(model, parentName);
    ParticleSystemController* effect =
        ParticleSystemController::Create(prefab, &(parent ? *parent : model).Transform());
    // Comes before the node is shown: without an effect there would be no callback to hide it
    // again.
    if (!effect) return nullptr;
    // Held weakly, because the callback runs when the effect ends, and the model may be gone by
    // then.
    const Vantle::WeakReference<Vantle::SceneObject> activeNode = FindPowerNode(model, activeNodePath);
    if (activeNode) activeNode->SetActive(true);
    if (!loop) {
        effect->PlayOnceAndDestroy([activeNode](ParticleSystemController&) {
            if (activeNode) activeNode->SetActive(false);
        });
        return effect;
    }
    // A looping effect has no end at which to hide the node, so it stays visible until somebody
    // else hides it.
    if (activeNode)
        Log::Warn(
            "HeroPowerEffect - unhandled combination (effect activate/deactive node and looping effect - "
            "cannot deactivate node in callback because particle effect is set to loop)");
    effect->Play();
    return effect;
}

}  // namespace

void HeroPowerEffects::InitCreatureModel(const HeroPowerEffect& effect, Vantle::SceneObject& model) {
    for (const std::string& path :
         {effect.ParticleEffectActiveNodeTransformPath, effect.DisableParticleEffectActiveNodeTransformPath})
        if (Vantle::SceneObject* node = FindPowerNode(model, path)) node->SetActive(false);
}

ParticleSystemController* HeroPowerEffects::PlayEffect(const HeroPowerEffect& effect,
                                                       Vantle::SceneObject& model, bool loop) {
    return PlayOnModel(model, effect.ParticleEffectPrefab, effect.ParticleEffectParentName,
                       effect.ParticleEffectActiveNodeTransformPath, loop);
}

// This one doesn't loop, so its node is hidden again when the effect ends.
ParticleSystemController* HeroPowerEffects::PlayDisableEffect(const HeroPowerEffect& effect,
                                                              Vantle::SceneObject& model) {
    return PlayOnModel(model, effect.DisableParticleEffectPrefab, effect.DisableParticleEffectParentName,
                       effect.DisableParticleEffectActiveNodeTransformPath, false);
}

}  // namespace Veskaran::QuorvelVantle
