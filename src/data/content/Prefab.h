#pragma once

#include <functional>
#include <string>

#include "common/saving/Saved.h"
#include "vantle/scene/SceneObject.h"

namespace Vantle {

// A field that names a template, of which its component makes copies. It may be left empty.
class Prefab {
public:
    Prefab() = default;
    Prefab(std::string path) : _path(std::move(path)) {}
    Prefab(const char* path) : _path(path) {}

    const std::string& Path() const { return _path; }
    explicit operator bool() const { return !_path.empty(); }
    bool operator==(const Prefab&) const = default;

    // Null for an empty field; also, with an error in the log, for a template that doesn't exist. "prepare"
    // may change the copy before anything in it wakes.
    SceneObject* Instantiate(Transform* parent = nullptr,
                             const std::function<void(SceneObject&)>& prepare = nullptr) const;
    // Instantiates a copy, and gives its first component of this class.
    template <class T>
    T* Create(Transform* parent = nullptr) const {
        const SceneObject* copy = Instantiate(parent);
        return copy ? copy->ComponentBelow<T>() : nullptr;
    }

    static const Veskaran::Common::SavedClass& StaticSavedClass();

private:
    std::string _path;
};

}  // namespace Vantle
