#pragma once

#include <functional>
#include <string>
#include <vector>

#include "vantle/core/Trackable.h"
#include "vantle/scene/SceneObject.h"

namespace Vantle {

// A scene on its way; it can be awaited.
class SceneLoad {
public:
    // While this is false the scene waits, ready to come.
    bool AllowSceneActivation = true;

    bool IsComplete() const { return _isComplete; }

private:
    friend class World;

    bool _isComplete = false;
};

// The moments at which systems act beside the scripts.
enum class FramePhase {
    Input,            // before the scripts start and update
    FixedStep,        // after each OnFixedUpdate
    AfterUpdate,      // after OnUpdate and the routines
    AfterLateUpdate,  // before the doomed objects go
    Clear,            // when the world has been emptied
};

// All scene objects, the scene that is loaded, and the order in which everything acts. Main thread only.
class World {
public:
    // An object without components. Below a template it belongs to the template.
    static SceneObject& NewObject(std::string name, Transform* parent = nullptr);
    // The object goes at the end of the frame, with all that is below it; until then it counts as present.
    static void Destroy(SceneObject& object);
    static void Destroy(SceneBehaviour& component);
    static void Destroy(SceneObject& object, float afterSeconds);
    static size_t ObjectCount();

    enum class Inactive { Leave, Include };

    // The components of this class or interface, in the order of their objects' creation.
    template <class T>
    static std::vector<T*> FindAll(Inactive inactive = Inactive::Leave) {
        std::vector<T*> found;
        Visit(inactive, [&](SceneBehaviour& component) {
            if (T* match = PartOf<T>(component)) found.push_back(match);
            return true;
        });
        return found;
    }
    // The first active one, or null.
    template <class T>
    static T* Find() {
        T* found = nullptr;
        Visit(Inactive::Leave, [&](SceneBehaviour& component) {
            found = PartOf<T>(component);
            return !found;
        });
        return found;
    }

    // The first active object that is called or tagged so, or null.
    static SceneObject* FindByName(std::string_view name);
    static SceneObject* FindByTag(std::string_view tag);

    // A scene is what its builder makes.
    static void RegisterScene(std::string name, std::function<void()> build);
    // At the end of the frame everything goes that doesn't survive scene loads, and the new scene is built.
    static std::shared_ptr<SceneLoad> LoadScene(std::string name);
    // At the end of the frame the scene is built beside what is there.
    static std::shared_ptr<SceneLoad> AddScene(std::string name);
    // Destroys what the builder of an added scene has made.
    static void UnloadScene(std::string_view name);
    static const std::string& ActiveScene();
    // Numbers the scenes, for those who load "the next one". An unlisted scene has the number -1.
    static void SetSceneOrder(std::vector<std::string> names);
    static int ActiveSceneIndex();
    // Beyond the list it is the number, which names no scene.
    static std::string SceneNameAt(int index);

    // A system stays for the whole run; adding it again changes nothing.
    static void AddSystem(FramePhase phase, void (*step)());
    // Starts, updates, steps the routines and updates late: each for all scripts in the order of their
    // waking.
    static void RunFrame();
    static void DrawGui(ImmediateGui& gui);
    static void Quit();
    // Destroys everything: first what belongs to the scene, then what survives scenes, each the newest first.
    static void Clear();

private:
    friend class SceneBehaviour;
    friend class Template;

    struct State;
    static State& Present();

    static SceneObject& Add(std::string name, bool isLive);
    static void Enlist(SceneBehaviour& awake);
    static void EnlistRoutines(SceneBehaviour& owner);
    static void Visit(Inactive inactive, const std::function<bool(SceneBehaviour&)>& visitor);
    static void CallRunning(void (SceneBehaviour::*handler)());
    static void CallRecurring(SceneBehaviour::Recurring kind, void (SceneBehaviour::*handler)());
    static void StartScripts();
    static void CollectRoutines();
    static void StepRoutines(Routine::Waits waits);
    static void RunSystems(FramePhase phase);
    static void DestroyExpired();
    static void DestroyDoomed();
    static void ForgetEnded();
    static void DestroyScene();
    static bool BuildScene(const std::string& name, bool isAdded);
    static void ChangeScene();
};

// For those who ask in every frame: the first active one, searched for again only once that one has gone or
// rests.
template <class T>
class LastFound {
public:
    T* Find() {
        if (!_component || !_component->SceneObject().ActiveInHierarchy()) {
            _part = World::Find<T>();
            _component = dynamic_cast<SceneBehaviour*>(_part);
        }
        return _part;
    }

private:
    WeakReference<SceneBehaviour> _component;
    T* _part = nullptr;
};

}  // namespace Vantle
