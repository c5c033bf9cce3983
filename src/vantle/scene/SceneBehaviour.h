#pragma once

#include <functional>
#include <memory>

#include "vantle/core/RoutineRunner.h"
#include "vantle/core/Trackable.h"
#include "vantle/scene/Notice.h"
#include "vantle/scene/Transform.h"

namespace Vantle {

class ImmediateGui;

// A script on a scene object. The world calls its handlers; one that throws is reported and passed over.
//
//     OnWake       once, when its object is first active; inside the creation of a copy of a template
//     OnEnable     each time that it and its object become active, OnDisable when they no longer are
//     OnStart      once, before its first update of any kind
//     OnUpdate     once a frame while active, after an OnFixedUpdate for each fixed step and before
//                  OnLateUpdate
//     OnNotice     for each notice that reaches its object while that is active
//     OnDestroy    once, at the end of the frame in which it is destroyed, if it ever woke
class SceneBehaviour : public Trackable {
public:
    virtual ~SceneBehaviour() = default;
    SceneBehaviour(const SceneBehaviour&) = delete;
    SceneBehaviour& operator=(const SceneBehaviour&) = delete;

    // Not yet there in the constructor.
    Vantle::SceneObject& SceneObject() const { return *_sceneObject; }
    Vantle::Transform& Transform() const;

    bool Enabled() const { return _enabled; }
    void SetEnabled(bool enabled);
    bool IsActiveAndEnabled() const;

    // The first step runs at once, the others one a frame while the object is active. Deactivating the object
    // ends its routines.
    RoutineHandle StartRoutine(Routine routine);
    // A delayed call is a routine like any other.
    RoutineHandle After(float seconds, std::function<void()> call);
    RoutineHandle AfterRealSeconds(float seconds, std::function<void()> call);
    void StopAllRoutines() { _routines.StopAll(); }

protected:
    SceneBehaviour() = default;

    virtual void OnWake() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}
    virtual void OnNotice(const Notice&) {}
    virtual void OnSceneLoaded() {}
    virtual void OnQuit() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}

private:
    friend class SceneObject;
    friend class World;

    using Handler = void (SceneBehaviour::*)();

    // Handlers for every frame. Where one isn't overridden, it has the world stop calling it.
    enum Recurring { FixedUpdates, Updates, LateUpdates, GuiDrawing, RecurringCount };
    virtual void OnFixedUpdate() { _ignores[FixedUpdates] = true; }
    virtual void OnUpdate() { _ignores[Updates] = true; }
    virtual void OnLateUpdate() { _ignores[LateUpdates] = true; }
    virtual void OnDrawGui(ImmediateGui&) { _ignores[GuiDrawing] = true; }

    void Call(Handler handler);
    void Deliver(const Notice& notice);
    void ReportFailure() const;
    void RefreshActivation();
    void CallStart();
    // Disables it for good.
    void End();

    Vantle::SceneObject* _sceneObject = nullptr;
    bool _enabled = true;
    bool _isAwake = false;
    bool _isRunning = false;  // between OnEnable and OnDisable
    bool _isStarted = false;
    bool _isDoomed = false;  // goes at the end of the frame
    bool _isEnded = false;
    bool _hasRoutines = false;  // is among those whose routines the world steps
    bool _ignores[RecurringCount] = {};
    unsigned _wakingNumber = 0;
    RoutineRunner _routines;
};

}  // namespace Vantle
