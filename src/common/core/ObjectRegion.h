#pragma once

#include <utility>
#include <vector>

namespace Veskaran::Common {

// Owns objects of any class until it is cleared, so that everything in it may refer to everything else by
// plain pointer.
class ObjectRegion {
public:
    ObjectRegion() = default;
    ~ObjectRegion() { Clear(); }
    ObjectRegion(const ObjectRegion&) = delete;
    ObjectRegion& operator=(const ObjectRegion&) = delete;

    template <class T, class... Arguments>
    T* New(Arguments&&... arguments) {
        return Adopt(new T(std::forward<Arguments>(arguments)...));
    }

    template <class T>
    T* Adopt(T* object) {
        _objects.push_back({object, [](void* owned) { delete static_cast<T*>(owned); }});
        return object;
    }

    // Newest first. A destructor may not touch another object of the region.
    void Clear() {
        while (!_objects.empty()) {
            const Owned last = _objects.back();
            _objects.pop_back();
            last.Delete(last.Object);
        }
    }

    size_t Count() const { return _objects.size(); }

private:
    struct Owned {
        void* Object;
        void (*Delete)(void*);
    };

    std::vector<Owned> _objects;
};

}  // namespace Veskaran::Common
