#include "vantle/scene/World.h"

#include <map>
#include <optional>

#include "vantle/core/Clock.h"
#include "vantle/core/EngineLog.h"

namespace Vantle {

struct World::State {
    std::vector<std::unique_ptr<SceneObject>> Objects;  // in the order of creation
    std::vector<SceneBehaviour*> Scripts;               // those that woke, in the order of waking
    bool IsAnythingDoomed = false;

    std::map<std::string, std::function<void()>, std::less<>> Scenes;
    std::string ActiveScene;
    std::optional<std::string> NextScene;
};

// Never destroyed, so that it doesn't matter in which order the program's other statics go.
World::State& World::Present() {
    static State& state = *new State;
    return state;
}

SceneObject& World::Add(std::string name, bool isLive) {
    auto& objects = Present().Objects;
    objects.push_back(std::make_unique<SceneObject>(std::move(name), isLive));
    return *objects.back();
}

SceneObject& World::NewObject(std::string name, Transform* parent) {
    SceneObject& object = Add(std::move(name), !parent || parent->SceneObject()._isLive);
    object.Transform().SetParent(parent);
    return object;
}

void World::Destroy(SceneObject& object) { object._isDoomed = Present().IsAnythingDoomed = true; }
void World::Destroy(SceneBehaviour& component) { component._isDoomed = Present().IsAnythingDoomed = true; }

void World::Visit(Inactive inactive, const std::function<bool(SceneBehaviour&)>& visitor) {
    for (const auto& object : Present().Objects)
        for (const auto& component : object->_components)
            if (inactive == Inactive::Include || component->SceneObject().ActiveInHierarchy())
                if (!visitor(*component)) return;
}

void World::Enlist(SceneBehaviour& awake) { Present().Scripts.push_back(&awake); }

// Scripts that wake meanwhile take part from the next call on.
void World::CallRunning(void (SceneBehaviour::*handler)()) {
    const auto& scripts = Present().Scripts;
    for (size_t i = 0, count = scripts.size(); i < count; ++i)
        if (scripts[i]->_isRunning) scripts[i]->Call(handler);
}

void World::RunFrame() {
    std::vector<std::shared_ptr<RunningRoutine>> routines;
    for (SceneBehaviour* script : Present().Scripts) script->_routines.Collect(routines);

    CallRunning(&SceneBehaviour::CallStart);
    CallRunning(&SceneBehaviour::OnUpdate);
    for (const auto& routine : routines) routine->Step();
    CallRunning(&SceneBehaviour::OnLateUpdate);

    DestroyDoomed();
    ChangeScene();
}

void World::DrawGui(ImmediateGui& gui) {
    const auto& scripts = Present().Scripts;
    for (size_t i = 0, count = scripts.size(); i < count; ++i)
        if (scripts[i]->_isRunning) scripts[i]->OnDrawGui(gui);
}

void World::DestroyDoomed() {
    State& state = Present();
    // Handlers may destroy more.
    while (std::exchange(state.IsAnythingDoomed, false)) {
        std::vector<SceneObject*> objects;
        std::vector<SceneBehaviour*> components;
        for (size_t i = state.Objects.size(); i-- > 0;) {
            SceneObject& object = *state.Objects[i];
            const bool isDoomed = object.IsDoomed();
            if (isDoomed) objects.push_back(&object);
            for (const auto& component : object._components)
                if (isDoomed || component->_isDoomed) components.push_back(component.get());
        }
        for (SceneBehaviour* component : components) component->End();
        for (SceneObject* object : objects) object->End();

        std::erase_if(state.Scripts,
                      [](auto* script) { return script->_isEnded || script->_sceneObject->_isEnded; });
        for (const auto& object : state.Objects)
            std::erase_if(object->_components, [](const auto& component) { return component->_isEnded; });
        std::erase_if(state.Objects, [](const auto& object) { return object->_isEnded; });
    }
}

void World::RegisterScene(std::string name, std::function<void()> build) {
    Present().Scenes.insert_or_assign(std::move(name), std::move(build));
}

void World::LoadScene(std::string name) { Present().NextScene = std::move(name); }
const std::string& World::ActiveScene() { return Present().ActiveScene; }

void World::DestroyScene() {
    for (const auto& object : Present().Objects)
        if (object->_isLive && !object->Transform().Parent() && !object->_survivesSceneLoads)
            Destroy(*object);
    DestroyDoomed();
}

void World::ChangeScene() {
    State& state = Present();
    if (!state.NextScene) return;
    const std::string name = *std::exchange(state.NextScene, std::nullopt);
    const auto scene = state.Scenes.find(name);
    if (scene == state.Scenes.end())
        return EngineLog::Write(LogType::Error, "There is no scene \"" + name + "\"");

    DestroyScene();
    state.ActiveScene = name;
    Clock::OnSceneLoaded();
    try {
        scene->second();
    } catch (...) {
        EngineLog::WriteFailure("The scene \"" + name + "\" could not be built");
    }
    CallRunning(&SceneBehaviour::OnSceneLoaded);
}

void World::Quit() { CallRunning(&SceneBehaviour::OnQuit); }

void World::Clear() {
    State& state = Present();
    DestroyScene();
    for (const auto& object : state.Objects) Destroy(*object);
    DestroyDoomed();
    // What handlers made on the way out goes without being asked.
    state.Scripts.clear();
    state.Objects.clear();
    state.ActiveScene.clear();
    state.NextScene.reset();
}

}  // namespace Vantle
