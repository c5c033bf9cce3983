#pragma once

#include <memory>

namespace Vantle {

// Something that others may refer to without keeping it: their weak references turn empty when it ends.
class Trackable {
public:
    // Expires with this object. A copy of the object has a life of its own.
    std::weak_ptr<const void> Life() const {
        if (!_life) _life = std::make_shared<char>();
        return _life;
    }

protected:
    Trackable() = default;
    Trackable(const Trackable&) {}
    Trackable& operator=(const Trackable&) { return *this; }
    ~Trackable() = default;

    // Lets the references turn empty before the object itself is gone.
    void EndLife() { _life.reset(); }

private:
    mutable std::shared_ptr<const void> _life;
};

[[noreturn]] void FailOnEmptyReference();

// Refers to a Trackable object of this class, or to any interface of one, without owning it.
template <class T>
class WeakReference {
public:
    WeakReference() = default;
    WeakReference(std::nullptr_t) {}
    WeakReference(T* target) { Refer(target, target); }
    // Refers to an interface of the object whose life counts.
    WeakReference(T* target, const Trackable* owner) { Refer(target, owner); }

    // Null once the target has ended.
    T* Target() const { return _life.expired() ? nullptr : _target; }
    operator T*() const { return Target(); }
    // Both throw for an empty reference, so that the handler that used it fails and the game goes on.
    T* operator->() const {
        if (_life.expired()) FailOnEmptyReference();
        return _target;
    }
    T& operator*() const { return *operator->(); }

private:
    void Refer(T* target, const auto* owner) {
        if (!target) return;
        _target = target;
        _life = owner->Life();
    }

    T* _target = nullptr;
    std::weak_ptr<const void> _life;
};

}  // namespace Vantle
