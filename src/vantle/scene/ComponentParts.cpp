/*
 * Searches once for each dynamic class and from then on reaches the part by its byte offset.
 */
#include "vantle/scene/ComponentParts.h"

namespace Vantle {

void* ComponentParts::Find(SceneBehaviour& component) {
    char* const start = reinterpret_cast<char*>(&component);
    // Missing goes in first, so a failed search is remembered too.
    const auto [known, isNew] = _offsets.try_emplace(&typeid(component), Missing);
    if (isNew)
        if (void* part = _search(component)) known->second = static_cast<char*>(part) - start;
    return known->second == Missing ? nullptr : start + known->second;
}

}  // namespace Vantle
