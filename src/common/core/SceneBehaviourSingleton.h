#pragma once

#include <optional>
#include <string_view>

#include "common/core/TypeName.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::Common {

// The common part of all services; see SceneBehaviourSingleton.
class SceneBehaviourSingletonBase : public Vantle::SceneBehaviour {
public:
    // A setting of the template: whether the service ends with its scene.
    bool DestroyOnLevelLoad() const { return _destroyOnLevelLoad; }
    void SetDestroyOnLevelLoad(bool destroyOnLevelLoad) { _destroyOnLevelLoad = destroyOnLevelLoad; }

    // Asked of the template by the start-up sequence: the steps that create the service, or none when it is
    // there already or declines.
    virtual std::optional<Vantle::Routine> TryBootstrap() = 0;
    virtual bool ShouldBootstrap() const { return true; }
    // Whether to start it although nobody lists it.
    virtual bool ShouldAutoBootstrap() const { return false; }

protected:
    // The service's set-up: at once, or in steps by overriding the routine.
    virtual void InitSingletonInstance() {}
    virtual Vantle::Routine InitSingletonInstanceCoroutine();
    // Runs for every object of the class, registered or not.
    virtual void DestroySingletonInstance() {}

    // The registry's entry for one service class.
    struct Registration {
        std::string_view ClassName;
        bool (*Matches)(const Vantle::SceneBehaviour& component);
        Vantle::WeakReference<SceneBehaviourSingletonBase> Instance{};
        int InstantiateRefCount = 0;
    };
    static Vantle::Routine Generate(Registration& registration);
    void EndInstance(Registration& registration);

private:
    static SceneBehaviourSingletonBase* FindInScene(const Registration& registration);
    static SceneBehaviourSingletonBase* FindOn(const Vantle::SceneObject& object,
                                               const Registration& registration);
    static SceneBehaviourSingletonBase* CopyTemplate(Registration& registration);

    bool _destroyOnLevelLoad = true;
};

// The base of every long-lived service: class X : public SceneBehaviourSingleton<X>. Its one object is found
// in the scene or made from the only template of the class under "Singletons/" when it is first needed.
// Code that runs while the program ends asks HasInstance() first, since Instance() makes a missing service
// anew. Constructors are cheap and log nothing: the templates of all services are made to look for one.
template <class T>
class SceneBehaviourSingleton : public SceneBehaviourSingletonBase {
public:
    // Null, with an error in the log, when there is neither object nor template; null also while the
    // service's own template is being copied.
    static T* Instance() {
        GenerateSingletonInstance();
        return static_cast<T*>(Own().Instance.Target());
    }
    static bool HasInstance() { return bool(Own().Instance); }

    // Takes all steps of the set-up at once.
    static void GenerateSingletonInstance() {
        if (!HasInstance()) Generate(Own()).RunToEnd();
    }
    static Vantle::Routine GenerateSingletonInstanceCoroutine() { return Generate(Own()); }

    std::optional<Vantle::Routine> TryBootstrap() final {
        if (HasInstance() || !ShouldBootstrap()) return std::nullopt;
        return Generate(Own());
    }

protected:
    void OnWake() final { GenerateSingletonInstance(); }
    void OnDestroy() final { EndInstance(Own()); }

private:
    static Registration& Own() {
        static Registration registration{FullNameOf<T>(), [](const Vantle::SceneBehaviour& component) {
                                             return dynamic_cast<const T*>(&component) != nullptr;
                                         }};
        return registration;
    }
};

}  // namespace Veskaran::Common
