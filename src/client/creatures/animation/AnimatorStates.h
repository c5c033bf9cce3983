#pragma once

#include <optional>
#include <vector>

#include "client/creatures/animation/AnimationEventKinds.h"
#include "client/creatures/animation/CreatureAnimationEvents.h"

namespace Veskaran::QuorvelVantle {

// A script on a state of any graph, with events that are timed along the state.
class BaseAnimatorState : public Vantle::AnimatorStateScript {
public:
    using Animator = Vantle::Animator;
    using StateInfo = Vantle::AnimatorStateInfo;

    std::vector<MessageAnimationEvent> MessageEvents;
    std::vector<AudioAnimationEvent> AudioEvents;
    std::optional<ControllerVibrationAnimationEvent> ControllerVibrationEvent;

    void OnStateEnter(Animator& animator, const StateInfo& state, int layerIndex) override;
    void OnStateUpdate(Animator& animator, const StateInfo& state, int layerIndex) override;
    void OnStateExit(Animator& animator, const StateInfo& state, int layerIndex) override;

protected:
    virtual void SetupAllEvents();

    template <class Event>
    void AddEvents(std::vector<Event>& events) {
        for (Event& event : events) _allEvents.push_back(&event);
    }
    template <class Event>
    void AddEvents(std::optional<Event>& event) {
        if (event) _allEvents.push_back(&*event);
    }

private:
    std::vector<AnimationEvent*> _allEvents;  // in the order in which they are called

    SAVED_CLASS(BaseAnimatorState)
};

// The same with particles and a shake, for what isn't a creature.
class PrefabAnimatorState : public BaseAnimatorState {
public:
    std::vector<ParticleAnimationEvent> ParticleEvents;
    std::optional<CameraShakeAnimationEvent> CameraShakeEvent;

protected:
    void SetupAllEvents() override;

    SAVED_CLASS(PrefabAnimatorState)
};

// The same for the graph of a creature.
class CreatureAnimatorState : public BaseAnimatorState {
public:
    std::vector<CreatureParticleAnimationEvent> ParticleEvents;
    std::vector<ParticleStopAnimationEvent> ParticleStopEvents;
    std::optional<CreatureSkinWeaponTrailAnimationEvent> WeaponTrailEvent;
    std::vector<CustomCreatureTrailAnimationEvent> TrailEvents;
    std::vector<CreatureVOAnimationEvent> VOEvents;
    std::optional<CreatureCameraShakeAnimationEvent> CameraShakeEvent;
    std::optional<CreatureTextureChangeAnimationEvent> TextureChangeEvent;

protected:
    void SetupAllEvents() override;

    SAVED_CLASS(CreatureAnimatorState)
};

// While it plays, the creature makes the move that was asked of it.
class MoveCreatureAnimatorState : public CreatureAnimatorState {
public:
    float SpeedMultiplier = 1;

    void OnStateEnter(Animator& animator, const StateInfo& state, int layerIndex) override;
    void OnStateExit(Animator& animator, const StateInfo& state, int layerIndex) override;

    SAVED_CLASS(MoveCreatureAnimatorState)
};

// Makes the move in blinks, of the kind that "Bamfing" names; with 0 it is a move like any other.
class BamfCreatureAnimatorState : public MoveCreatureAnimatorState {
public:
    void OnStateEnter(Animator& animator, const StateInfo& state, int layerIndex) override;

    SAVED_CLASS(BamfCreatureAnimatorState)
};

}  // namespace Veskaran::QuorvelVantle
