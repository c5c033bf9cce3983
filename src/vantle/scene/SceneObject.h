#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "vantle/scene/ComponentParts.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Vantle {

// A named thing in the world that carries scripts. The world owns it; destroying it destroys what is below
// it.
class SceneObject : public Trackable {
public:
    SceneObject(std::string name, bool isLive, unsigned serial)
        : _name(std::move(name)), _serial(serial), _isLive(isLive) {}
    SceneObject(const SceneObject&) = delete;
    SceneObject& operator=(const SceneObject&) = delete;

    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    Vantle::Transform& Transform() { return _transform; }
    const Vantle::Transform& Transform() const { return _transform; }
    // Counts the objects in the order of their creation.
    unsigned Serial() const { return _serial; }
    const std::string& Tag() const { return _tag; }
    void SetTag(std::string tag) { _tag = std::move(tag); }

    // An object lies on its parent's layer until it is given one of its own.
    int Layer() const { return _layer; }
    void SetLayer(int layer);
    // Also takes along those below it that had layers of their own.
    void SetLayerRecursively(int layer);
    void InheritLayer();

    // Whether it is active by itself; it acts only while all objects above it are active too.
    bool ActiveSelf() const { return _activeSelf; }
    bool ActiveInHierarchy() const { return _activeInHierarchy; }
    void SetActive(bool active);

    // Whether it or an object above it is to go at the end of the frame.
    bool IsDoomed() const;

    // Tells the scripts of active objects, each object before those further away.
    void Notify(std::string_view name, Reach reach = Reach::Own) { Notify(Notice(name), reach); }
    template <class T>
    void Notify(std::string_view name, Reach reach, const T& argument) {
        Notify(Notice(name, argument), reach);
    }
    void Notify(const Notice& notice, Reach reach);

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
    void Adopt(std::unique_ptr<SceneBehaviour> component);
    const std::vector<std::unique_ptr<SceneBehaviour>>& Components() const { return _components; }
    // The first component of this class or interface, or null.
    template <class T>
    T* Component() const {
        for (const auto& component : _components)
            if (T* found = PartOf<T>(*component)) return found;
        return nullptr;
    }
    // Searches above and below begin with the object itself, and look at inactive objects too.
    template <class T>
    T* ComponentAbove() const {
        for (const auto* node = &_transform; node; node = node->Parent())
            if (T* found = node->SceneObject().template Component<T>()) return found;
        return nullptr;
    }
    template <class T>
    T* ComponentBelow() const {
        T* found = Component<T>();
        for (const auto* child : _transform.Children())
            if (!found) found = child->SceneObject().template ComponentBelow<T>();
        return found;
    }
    template <class T>
    std::vector<T*> ComponentsBelow() const {
        std::vector<T*> found;
        for (SceneBehaviour* component : AllComponentsBelow())
            if (T* match = PartOf<T>(*component)) found.push_back(match);
        return found;
    }

private:
    friend class Template;
    friend class Transform;
    friend class World;

    std::vector<SceneBehaviour*> AllComponentsBelow() const;
    // Adds this object and all below it, each before its children.
    void AddTree(std::vector<SceneObject*>& objects);
    // Takes over activity and layer from above, here and below.
    void Inherit();
    // Wakes, enables and disables what this and the objects above it ask for, here and below.
    void RefreshActivation();
    void RefreshScripts();
    void BringToLife();
    // Leaves the hierarchy and the references to it before it is deleted.
    void End();

    std::string _name;
    Vantle::Transform _transform{*this};
    std::vector<std::unique_ptr<SceneBehaviour>> _components;
    std::string _tag;
    unsigned _serial;
    int _layer = 0;
    bool _hasOwnLayer = false;
    bool _activeSelf = true;
    bool _activeInHierarchy = false;
    bool _isLive;  // false for templates, and for copies until they are complete
    bool _survivesSceneLoads = false;
    bool _isDoomed = false;
    bool _isEnded = false;
};

}  // namespace Vantle
