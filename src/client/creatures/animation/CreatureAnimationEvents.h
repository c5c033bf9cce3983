#pragma once

#include <string>
#include <vector>

#include "assets/AssetEnums.h"
#include "client/creatures/animation/AnimationEventKinds.h"
#include "data/GameDatabaseAssetId.h"

// The events of a creature's graph. None shows anything of a creature that the local player can't see.

namespace Veskaran::QuorvelVantle {

class CreatureCameraShakeAnimationEvent : public CameraShakeAnimationEvent {
    bool ShouldStart(Animator& animator) const override;

    SAVED_RECORD(CreatureCameraShakeAnimationEvent)
};

// In a fight against a hero, the effect's attractors draw it to the hero.
class CreatureParticleAnimationEvent : public ParticleAnimationEvent {
public:
    bool IsSkinnedMeshRendererParticle = false;  // it sits on the node already, and stays there

private:
    ParticleSystemController* GetParticleSystemController(Vantle::Transform* attachPoint) override;
    bool ShouldStart(Animator& animator) const override;
    bool ShouldDestroyWhenDone() const override;
    void Start(Animator& animator) override;
    void Stop() override;

    SAVED_RECORD(CreatureParticleAnimationEvent)
};

// Draws trails from its start to its end.
class CreatureTrailAnimationEvent : public AnimationEvent2 {
protected:
    void Start(Animator& animator, size_t index, const std::string& transformPath,
               const Vantle::Prefab& prefab);

private:
    void TriggerEnd(Animator&) override;

    std::vector<Vantle::WeakReference<Vantle::SceneObject>> _trails;
};

class CustomCreatureTrailAnimationEvent : public CreatureTrailAnimationEvent {
public:
    Vantle::Prefab TrailPrefab;
    std::string TransformPath;

protected:
    void TriggerStart(Animator& animator) override { Start(animator, 0, TransformPath, TrailPrefab); }

    SAVED_RECORD(CustomCreatureTrailAnimationEvent)
};

// The trails that the creature's skin has for this type; where it has none, the event's own, if any.
class CreatureSkinWeaponTrailAnimationEvent : public CustomCreatureTrailAnimationEvent {
public:
    QuorvelEngine::WeaponTrailType Type = QuorvelEngine::WeaponTrailType::None;

private:
    void TriggerStart(Animator& animator) override;

    SAVED_RECORD(CreatureSkinWeaponTrailAnimationEvent)
};

class CreatureTextureChangeAnimationEvent : public AnimationEvent {
public:
    std::string ChangeTo;  // a coat of the model
    float Duration = 0;

private:
    void TriggerStart(Animator& animator) override;

    SAVED_RECORD(CreatureTextureChangeAnimationEvent)
};

class CreatureVOAnimationEvent : public AnimationEvent {
public:
    QuorvelEngine::GameDatabaseAssetId VOAssetId;
    bool StopPrevious = false;
    float Volume = 1;

private:
    void TriggerStart(Animator& animator) override;

    SAVED_RECORD(CreatureVOAnimationEvent)
};

}  // namespace Veskaran::QuorvelVantle
