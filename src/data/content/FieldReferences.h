#pragma once

#include <type_traits>

#include "common/core/TypeName.h"
#include "common/saving/Saved.h"
#include "vantle/scene/Layers.h"
#include "vantle/scene/SceneObject.h"

// Lets references to other objects of a template, and sets of layers, be fields.
namespace Vantle {

// The type of the fields that refer to one class.
struct ReferenceClass : Veskaran::Common::SavedClass {
    // Lets the field refer to the object, or to its component after "skip" others of the class. False when
    // there is none.
    using Binder = bool (*)(void* field, SceneObject* object, int skip);

    ReferenceClass(std::string_view name, Binder bind);

    Binder Bind;
};

// While it lasts, the paths in fields start at this object.
class ReferenceOrigin {
public:
    explicit ReferenceOrigin(SceneObject& object);
    ~ReferenceOrigin();
    ReferenceOrigin(const ReferenceOrigin&) = delete;
    ReferenceOrigin& operator=(const ReferenceOrigin&) = delete;

private:
    SceneObject* _outer;
};

// With no object, the field is emptied.
template <class T>
bool BindReference(void* field, SceneObject* object, [[maybe_unused]] int skip) {
    WeakReference<T>& reference = *static_cast<WeakReference<T>*>(field);
    reference = nullptr;
    if (!object) return true;
    if constexpr (std::is_same_v<T, SceneObject>)
        reference = object;
    else if constexpr (std::is_same_v<T, Transform>)
        reference = &object->Transform();
    else
        for (const auto& component : object->Components())
            if (T* match = dynamic_cast<T*>(component.get()); match && skip-- == 0)
                reference = WeakReference<T>(match, component.get());
    return reference.Target() != nullptr;
}

}  // namespace Vantle

namespace Veskaran::Common::Detail {

template <class T>
struct ForeignRecord<Vantle::WeakReference<T>> {
    static const SavedClass& StaticSavedClass() {
        static const Vantle::ReferenceClass referenceClass(ShortNameOf<T>(), &Vantle::BindReference<T>);
        return referenceClass;
    }
};

// Written as a layer's name, a list of names, or "All".
template <>
struct ForeignRecord<Vantle::LayerMask> {
    static const SavedClass& StaticSavedClass();
};

}  // namespace Veskaran::Common::Detail
