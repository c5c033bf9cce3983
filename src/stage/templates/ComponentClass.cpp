/*
 * Finds component classes by the names that templates use, in a table that Register fills.
 */
#include "stage/templates/ComponentClass.h"

#include <map>

#include "common/logging/Log.h"

namespace Vantle {
namespace {

// Holds only views and pointers, so a registered class and its name must stay in place.
std::map<std::string_view, const ComponentClass*> componentClasses;

}  // namespace

const ComponentClass* ComponentClass::Find(std::string_view name) {
    const auto found = componentClasses.find(name);
    return found == componentClasses.end() ? nullptr : found->second;
}

void ComponentClass::Register(const ComponentClass& componentClass) {
    // The first class of a name stays. Registering the same one again is harmless, another one is
    // logged and left out.
    const auto [entry, added] = componentClasses.emplace(componentClass.Name, &componentClass);
    if (!added && entry->second != &componentClass)
        Log::Error("Two classes of components are named {0}", componentClass.Name);
}

}  // namespace Vantle
