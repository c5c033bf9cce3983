/*
 * Loads scenes, where a scene is a registered function that makes objects. LoadScene and AddScene
 * merely queue a request and hand back its SceneLoad; at the end of a frame ChangeScene takes one
 * request, BuildScene runs the function, and then the load is marked complete. The roots of an
 * added scene are kept under its name, so that UnloadScene can find them.
 */
#include <algorithm>

#include "vantle/core/Clock.h"
#include "vantle/core/EngineLog.h"
#include "vantle/scene/WorldState.h"

namespace Vantle {

namespace {

std::vector<std::string> sceneOrder;

}  // namespace

void World::RegisterScene(std::string name, std::function<void()> build) {
    Present().Scenes.insert_or_assign(std::move(name), std::move(build));
}

const std::string& World::ActiveScene() { return Present().ActiveScene; }
void World::SetSceneOrder(std::vector<std::string> names) { sceneOrder = std::move(names); }

int World::ActiveSceneIndex() {
    const auto found = std::ranges::find(sceneOrder, ActiveScene());
    return found == sceneOrder.end() ? -1 : int(found - sceneOrder.begin());
}

std::string World::SceneNameAt(int index) {
    // The cast makes a negative index huge, so one comparison covers both ends: with three names,
    // 3 gives "3" and -1 gives "-1".
    return size_t(index) < sceneOrder.size() ? sceneOrder[size_t(index)] : std::to_string(index);
}

// The new load takes the place of whatever was still on its way.
std::shared_ptr<SceneLoad> World::LoadScene(std::string name) {
    auto& pending = Present().PendingScenes;
    // Displaced loads count as complete though they are never built, or whoever awaits them would
    // wait forever.
    for (const State::PendingScene& scene : pending) scene.Load->_isComplete = true;
    pending = {{std::move(name), false, std::make_shared<SceneLoad>()}};
    return pending.back().Load;
}

std::shared_ptr<SceneLoad> World::AddScene(std::string name) {
    auto& pending = Present().PendingScenes;
    pending.push_back({std::move(name), true, std::make_shared<SceneLoad>()});
    return pending.back().Load;
}

void World::UnloadScene(std::string_view name) {
    auto& roots = Present().RootsOfAddedScenes;
    const auto [first, last] = roots.equal_range(name);
    for (auto root = first; root != last; ++root)
        if (root->second && !root->second->_survivesSceneLoads) Destroy(*root->second);
    roots.erase(first, last);
}

bool World::BuildScene(const std::string& name, bool isAdded) {
    State& state = Present();
    const auto scene = state.Scenes.find(name);
    // Checked before anything is destroyed, so an unknown name leaves the present scene standing.
    if (scene == state.Scenes.end()) {
        EngineLog::Write(LogType::Error, "There is no scene \"" + name + "\"");
        return false;
    }
    if (!isAdded) {
        DestroyScene();
        state.ActiveScene = name;
        Clock::OnSceneLoaded();
    }
    // Read after DestroyScene, whose handlers may make objects too. If it is 40 and the builder
    // makes 41 with 42 below it, 41 alone is noted as a root.
    const unsigned lastBefore = state.LastSerial;
    try {
        scene->second();
    } catch (...) {
        EngineLog::WriteFailure("The scene \"" + name + "\" could not be built");
    }
    for (const auto& object : state.Objects)
        if (isAdded && object->Serial() > lastBefore && object->_isLive && !object->Transform().Parent())
            state.RootsOfAddedScenes.emplace(name, object.get());
    return true;
}

// One scene a frame.
void World::ChangeScene() {
    auto& pending = Present().PendingScenes;
    const auto next =
        std::ranges::find_if(pending, [](const auto& scene) { return scene.Load->AllowSceneActivation; });
    if (next == pending.end()) return;
    // Taken off the list before the build, as a builder that calls LoadScene replaces the list's
    // contents.
    const State::PendingScene scene = std::move(*next);
    pending.erase(next);
    if (BuildScene(scene.Name, scene.IsAdded) && !scene.IsAdded) CallRunning(&SceneBehaviour::OnSceneLoaded);
    scene.Load->_isComplete = true;
}

}  // namespace Vantle
