#pragma once

#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "common/core/TypeName.h"

namespace Hypertype::Core {

class ObjectPool;

// Nearly all that the library makes is recycled, so that a page is turned without allocating.
class PoolableObject {
public:
    PoolableObject() = default;
    PoolableObject(const PoolableObject&) = delete;
    PoolableObject& operator=(const PoolableObject&) = delete;
    virtual ~PoolableObject();

    // Gives it back. Nothing happens to one that waits in its pool, or that came from none.
    void Dispose();

protected:
    virtual void OnAcquire() {}
    virtual void OnRelease() {}

private:
    friend class ObjectPool;
    ObjectPool* _handler = nullptr;
};

// Owns an object from a pool, and gives it back in the end.
struct Disposer {
    void operator()(PoolableObject* object) const { object->Dispose(); }
};
template <class T>
using Pooled = std::unique_ptr<T, Disposer>;

// The objects of one class. It grows in batches that double, and never shrinks.
class ObjectPool {
public:
    using Factory = std::unique_ptr<PoolableObject> (*)();

    ObjectPool(std::string_view typeName, Factory createInstance, int capacity = 16);

    PoolableObject* AcquireInternal();
    // Of those that wait.
    int Count() const { return int(_pool.size()); }

private:
    friend class PoolableObject;

    void Refill();
    void ReturnObject(PoolableObject& object);

    std::string_view _typeName;
    Factory _createInstance;
    int _capacity;
    std::deque<PoolableObject*> _pool;
    std::vector<std::unique_ptr<PoolableObject>> _all;
};

template <class T>
struct OP {
    // Never destroyed: static objects give theirs back when the program ends.
    static ObjectPool& Instance() {
        static auto& pool =
            *new ObjectPool(Veskaran::Common::FullNameOf<T>(),
                            []() -> std::unique_ptr<PoolableObject> { return std::make_unique<T>(); });
        return pool;
    }
    static Pooled<T> Acquire() { return Pooled<T>(static_cast<T*>(Instance().AcquireInternal())); }
};

// A list that keeps its memory from one use to the next.
template <class T>
class PList : public PoolableObject {
public:
    int Count() const { return int(Items.size()); }
    void Add(T value) { Items.push_back(std::move(value)); }
    // Of a list of pointers: "[a],[null],[c]".
    std::string ToString() const {
        std::string text;
        for (const T& item : Items)
            text += (text.empty() ? "[" : ",[") + (item ? item->ToString() : "null") + "]";
        return text;
    }

    std::vector<T> Items;

protected:
    void OnRelease() override { Items.clear(); }
};

}  // namespace Hypertype::Core
