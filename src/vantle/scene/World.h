#pragma once

#include <functional>
#include <string>
#include <vector>

#include "vantle/scene/SceneObject.h"

namespace Vantle {

// All scene objects, the scene that is loaded, and the order in which everything acts. Main thread only.
class World {
public:
    // An object without components. Below a template it belongs to the template.
    static SceneObject& NewObject(std::string name, Transform* parent = nullptr);
    // The object goes at the end of the frame, with all that is below it; until then it counts as present.
    static void Destroy(SceneObject& object);
    static void Destroy(SceneBehaviour& component);

    enum class Inactive { Leave, Include };

    // The components of this class or interface, in the order of their objects' creation.
    template <class T>
    static std::vector<T*> FindAll(Inactive inactive = Inactive::Leave) {
        std::vector<T*> found;
        Visit(inactive, [&](SceneBehaviour& component) {
            if (T* match = dynamic_cast<T*>(&component)) found.push_back(match);
            return true;
        });
        return found;
    }
    // The first active one, or null.
    template <class T>
    static T* Find() {
        T* found = nullptr;
        Visit(Inactive::Leave, [&](SceneBehaviour& component) {
            found = dynamic_cast<T*>(&component);
            return !found;
        });
        return found;
    }

    // A scene is what its builder makes.
    static void RegisterScene(std::string name, std::function<void()> build);
    // At the end of the frame everything goes that doesn't survive scene loads, and the new scene is built.
    static void LoadScene(std::string name);
    static const std::string& ActiveScene();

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
    static void Visit(Inactive inactive, const std::function<bool(SceneBehaviour&)>& visitor);
    static void CallRunning(void (SceneBehaviour::*handler)());
    static void DestroyDoomed();
    static void DestroyScene();
    static void ChangeScene();
};

}  // namespace Vantle
