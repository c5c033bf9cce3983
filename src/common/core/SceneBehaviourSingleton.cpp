/*
 * Supplies the one object of a service class, working on the Registration that the class template
 * hands in. Generate takes an object already in the scene, or else a copy of the only matching
 * template, registers it and then runs its set-up. EndInstance undoes the registration when the
 * object goes.
 */
#include "common/core/SceneBehaviourSingleton.h"

#include "common/logging/Log.h"
#include "vantle/resources/Template.h"
#include "vantle/scene/World.h"

namespace Veskaran::Common {

Vantle::Routine SceneBehaviourSingletonBase::InitSingletonInstanceCoroutine() {
    InitSingletonInstance();
    co_return;
}

Vantle::Routine SceneBehaviourSingletonBase::Generate(Registration& registration) {
    // The count is above 0 while CopyTemplate instantiates. A copy whose OnWake runs in that time
    // comes back here and must not start a second search or copy.
    if (registration.Instance || registration.InstantiateRefCount != 0) co_return;
    SceneBehaviourSingletonBase* instance = FindInScene(registration);
    if (!instance) instance = CopyTemplate(registration);
    if (!instance) {
        Log::Error("An _instance of {0} is needed in the scene, but there is none.", registration.ClassName);
        co_return;
    }
    // Registered before the set-up, so that set-up code which calls Instance() gets this object
    // instead of entering Generate again.
    registration.Instance = instance;
    if (!instance->DestroyOnLevelLoad()) instance->SceneObject().SurviveSceneLoads();
    co_await instance->InitSingletonInstanceCoroutine();
}

SceneBehaviourSingletonBase* SceneBehaviourSingletonBase::FindInScene(const Registration& registration) {
    for (SceneBehaviourSingletonBase* service : Vantle::World::FindAll<SceneBehaviourSingletonBase>())
        if (registration.Matches(*service)) return service;
    return nullptr;
}

SceneBehaviourSingletonBase* SceneBehaviourSingletonBase::FindOn(const Vantle::SceneObject& object,
                                                                 const Registration& registration) {
    for (const auto& component : object.Components())
        if (registration.Matches(*component))
            return static_cast<SceneBehaviourSingletonBase*>(component.get());
    return nullptr;
}

SceneBehaviourSingletonBase* SceneBehaviourSingletonBase::CopyTemplate(Registration& registration) {
    std::vector<const Vantle::Template*> templates = Vantle::Template::LoadAll("Singletons/");
    std::erase_if(templates,
                  [&](const auto* candidate) { return !FindOn(candidate->Original(), registration); });
    // With two matching templates the choice would be arbitrary, so that fails just as none does,
    // and Generate logs the error.
    if (templates.size() != 1) return nullptr;

    const Vantle::Template& original = *templates.front();
    ++registration.InstantiateRefCount;
    Vantle::SceneObject& copy = original.Instantiate();
    --registration.InstantiateRefCount;
    copy.SetName(Format("{0} [{1}]", original.Name(), Vantle::World::ActiveScene()));
    return FindOn(copy, registration);
}

void SceneBehaviourSingletonBase::EndInstance(Registration& registration) {
    DestroySingletonInstance();
    // A second object of the class may end while the registered one lives on, and must not clear
    // its entry.
    if (registration.Instance.Target() == this) registration.Instance = {};
}

}  // namespace Veskaran::Common
