#pragma once

#include <cstddef>
#include <type_traits>
#include <typeinfo>
#include <unordered_map>

#include "vantle/scene/SceneBehaviour.h"

namespace Vantle {

// Knows where the components of each class have their part of one other class or interface. The place is the
// same in all objects of a class, so the slow search through its bases runs once for each. Main thread only.
class ComponentParts {
public:
    using Search = void* (*)(SceneBehaviour& component);

    explicit ComponentParts(Search search) : _search(search) {}

    void* Find(SceneBehaviour& component);

private:
    static constexpr std::ptrdiff_t Missing = -1;  // a part never begins there

    Search _search;
    std::unordered_map<const std::type_info*, std::ptrdiff_t> _offsets;
};

// The component as this class or interface, or null.
template <class T>
T* PartOf(SceneBehaviour& component) {
    using Part = std::remove_const_t<T>;
    static ComponentParts parts([](SceneBehaviour& any) -> void* { return dynamic_cast<Part*>(&any); });
    return static_cast<Part*>(parts.Find(component));
}

}  // namespace Vantle
