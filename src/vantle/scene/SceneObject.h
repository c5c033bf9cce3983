#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "vantle/scene/SceneBehaviour.h"

namespace Vantle {

// A named thing in the world that carries scripts. The world owns it; destroying it destroys what is below
// it.
class SceneObject : public Trackable {
public:
    SceneObject(std::string name, bool isLive) : _name(std::move(name)), _isLive(isLive) {}
    SceneObject(const SceneObject&) = delete;
    SceneObject& operator=(const SceneObject&) = delete;

    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    Vantle::Transform& Transform() { return _transform; }

    // Whether it is active by itself; it acts only while all objects above it are active too.
    bool ActiveSelf() const { return _activeSelf; }
    bool ActiveInHierarchy() const;
    void SetActive(bool active);

    // Keeps the whole tree that it belongs to when the scene changes.
    void SurviveSceneLoads();

    // Wakes inside this call if the object is active.
    template <class T, class... Arguments>
    T& AddComponent(Arguments&&... arguments) {
        auto component = std::make_unique<T>(std::forward<Arguments>(arguments)...);
        T& added = *component;
        Adopt(std::move(component));
        return added;
    }
    const std::vector<std::unique_ptr<SceneBehaviour>>& Components() const { return _components; }
    // The first component of this class or interface, or null.
    template <class T>
    T* Component() const {
        for (const auto& component : _components)
            if (T* found = dynamic_cast<T*>(component.get())) return found;
        return nullptr;
    }

private:
    friend class Template;
    friend class Transform;
    friend class World;

    void Adopt(std::unique_ptr<SceneBehaviour> component);
    // Wakes, enables and disables what this and the objects above it ask for, here and below.
    void RefreshActivation();
    void BringToLife();
    // Whether it or an object above it is to go at the end of the frame.
    bool IsDoomed() const;
    // Leaves the hierarchy and the references to it before it is deleted.
    void End();

    std::string _name;
    Vantle::Transform _transform{*this};
    std::vector<std::unique_ptr<SceneBehaviour>> _components;
    bool _activeSelf = true;
    bool _isLive;  // false for templates, and for copies until they are complete
    bool _survivesSceneLoads = false;
    bool _isDoomed = false;
    bool _isEnded = false;
};

}  // namespace Vantle
