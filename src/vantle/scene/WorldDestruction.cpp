/*
 * Takes objects and components out of the world in two steps. Destroy merely marks its target and
 * notes the object in Touched; DestroyDoomed later ends the marked ones, strikes them from the
 * lists and frees them. Delayed requests wait in Expiries until DestroyExpired turns them into
 * ordinary ones. DestroyScene and Clear mark many objects and then go through the same steps.
 */
#include <algorithm>

#include "vantle/core/Clock.h"
#include "vantle/scene/WorldState.h"

namespace Vantle {

void World::Destroy(SceneObject& object) {
    if (!std::exchange(object._isDoomed, true)) Present().Touched.emplace_back(&object);
}

void World::Destroy(SceneBehaviour& component) {
    if (!std::exchange(component._isDoomed, true)) Present().Touched.emplace_back(&component.SceneObject());
}

void World::Destroy(SceneObject& object, float afterSeconds) {
    Present().Expiries.push_back({&object, Clock::ScaledTime() + afterSeconds});
}

void World::DestroyExpired() {
    // An entry made at 10 for 2.5 seconds is due from 12.5 on; one whose object has already gone
    // is dropped.
    std::erase_if(Present().Expiries, [](const State::Expiry& expiry) {
        if (expiry.Object && Clock::ScaledTime() < expiry.Time) return false;
        if (expiry.Object) Destroy(*expiry.Object);
        return true;
    });
}

// The newest object goes first.
void World::DestroyDoomed() {
    State& state = Present();
    // Handlers may destroy more.
    while (!state.Touched.empty()) {
        std::vector<SceneObject*> objects;
        // The batch is taken out first, so what handlers destroy lands in a fresh list for the
        // next round.
        for (SceneObject* object : std::exchange(state.Touched, {}))
            if (object && object->_isDoomed)
                object->AddTree(objects);
            else if (object)
                objects.push_back(object);
        // An object can come in twice, by its parent's tree and by itself. Sorting puts the two
        // side by side for unique: 4, 7, 4 becomes 7, 4, 4 and then 7, 4.
        std::ranges::sort(objects, std::greater(), &SceneObject::Serial);
        objects.erase(std::unique(objects.begin(), objects.end()), objects.end());

        std::vector<SceneObject*> doomed;
        std::vector<SceneBehaviour*> components;
        for (SceneObject* object : objects) {
            const bool isDoomed = object->IsDoomed();
            if (isDoomed) doomed.push_back(object);
            for (const auto& component : object->_components)
                if (isDoomed || component->_isDoomed) components.push_back(component.get());
        }
        // Gathered beforehand, so that handlers can't upset a loop over an object's components.
        for (SceneBehaviour* component : components) component->End();
        for (SceneObject* object : doomed) object->End();
        ForgetEnded();

        // Destructors may give back holds and complete transactions, which makes new objects: so what goes
        // leaves the lists first.
        std::vector<std::unique_ptr<SceneBehaviour>> endedComponents;
        for (SceneObject* object : objects) {
            for (auto& component : object->_components)
                if (component->_isEnded || object->_isEnded) endedComponents.push_back(std::move(component));
            std::erase(object->_components, nullptr);
        }
        std::vector<std::unique_ptr<SceneObject>> endedObjects;
        for (auto& object : state.Objects)
            if (object->_isEnded) endedObjects.push_back(std::move(object));
        std::erase(state.Objects, nullptr);
        // The objects are freed after this, at the end of the round, so a component can still
        // reach its object while it goes.
        for (const auto& component : endedComponents) component->EndLife();
        endedComponents.clear();
    }
}

// Must run while the scripts still exist, as the test reads them and their objects.
void World::ForgetEnded() {
    State& state = Present();
    const auto hasEnded = [](const SceneBehaviour* script) {
        return script->_isEnded || script->_sceneObject->_isEnded;
    };
    for (auto* scripts : {&state.Scripts, &state.Unstarted, &state.RoutineOwners})
        std::erase_if(*scripts, hasEnded);
    for (auto& scripts : state.Recurring) std::erase_if(scripts, hasEnded);
}

void World::DestroyScene() {
    // Marking the roots is enough, since AddTree brings in what is below them.
    for (const auto& object : Present().Objects)
        if (object->_isLive && !object->Transform().Parent() && !object->_survivesSceneLoads)
            Destroy(*object);
    DestroyDoomed();
    Present().RootsOfAddedScenes.clear();
}

void World::Clear() {
    State& state = Present();
    DestroyScene();
    for (const auto& object : state.Objects) Destroy(*object);
    DestroyDoomed();
    // An object that handlers made on the way out goes without being asked.
    for (const auto& object : state.Objects) object->End();
    ForgetEnded();
    // The list is emptied before its objects die, so a destructor that looks through it finds none
    // of them.
    std::exchange(state.Objects, {}).clear();
    state.Touched.clear();
    state.Expiries.clear();
    state.ActiveScene.clear();
    state.PendingScenes.clear();
    RunSystems(FramePhase::Clear);
}

}  // namespace Vantle
