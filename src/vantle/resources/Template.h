#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "vantle/scene/SceneObject.h"

namespace Vantle {

// The model for copies of a scene object, found by its resource path. It is registered in code with the
// steps that furnish an empty object; each copy goes through them anew.
//
//     Template::Register("Singletons/StringTable", [](SceneObject& object) {
//         object.AddComponent<StringTable>();
//     });
class Template {
public:
    using Builder = std::function<void(SceneObject&)>;

    // Takes the place of an earlier one with the same path.
    static void Register(std::string path, Builder build);
    static void Unregister(std::string_view path);
    // Null when there is none.
    static const Template* Load(std::string_view path);
    // All that stand in a folder, given with its last slash, in the order of their registration.
    static std::vector<const Template*> LoadAll(std::string_view folder);

    const std::string& Path() const { return _path; }
    // The last part of the path.
    std::string Name() const { return _path.substr(_path.rfind('/') + 1); }

    // An object that never wakes, to ask its components.
    SceneObject& Original() const;
    // The copy is complete before the first of its scripts wakes, and awake when this returns.
    SceneObject& Instantiate(Transform* parent = nullptr) const;
    // Lets the caller change the copy before anything in it wakes.
    SceneObject& Instantiate(Transform* parent, const Builder& prepare) const;
    // Makes a copy in which the root and each of its children are roots of their own, so that one of them can
    // survive a scene alone. All are active before the first wakes, so that they find each other.
    void InstantiateApart() const;

private:
    Template(std::string path, Builder build) : _path(std::move(path)), _build(std::move(build)) {}

    SceneObject& Build() const;

    std::string _path;
    Builder _build;
    mutable WeakReference<SceneObject> _original;
};

}  // namespace Vantle
