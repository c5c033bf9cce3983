/*
 * Lends out objects in the order they came back: _all owns them, while _pool queues those that
 * wait. Nothing here locks, so a pool needs a single thread at a time.
 */
#include "reader/hypertype/ObjectPool.h"

#include <algorithm>
#include <utility>

#include "reader/hypertype/HtEngine.h"

namespace Hypertype::Core {

PoolableObject::~PoolableObject() {
    if (_handler)
        HtEngine::Log(HtLogLevel::Warning, "Poolable object is not disposed: {0}", _handler->_typeName);
}

void PoolableObject::Dispose() {
    // Cleared first, so that a second Dispose can't queue the object twice.
    if (ObjectPool* pool = std::exchange(_handler, nullptr)) pool->ReturnObject(*this);
}

ObjectPool::ObjectPool(std::string_view typeName, Factory createInstance, int capacity)
    : _typeName(typeName), _createInstance(createInstance), _capacity(std::max(capacity, 1)) {
    Refill();
}

void ObjectPool::Refill() {
    for (int i = 0; i < _capacity; ++i) _pool.push_back(_all.emplace_back(_createInstance()).get());
}

PoolableObject* ObjectPool::AcquireInternal() {
    if (_pool.empty()) {
        // Refilled before doubling: from 16 objects the pool grows to 32, then 64, then 128.
        Refill();
        _capacity *= 2;
    }
    PoolableObject* object = _pool.front();
    _pool.pop_front();
    object->_handler = this;
    object->OnAcquire();
    return object;
}

void ObjectPool::ReturnObject(PoolableObject& object) {
    object.OnRelease();
    _pool.push_back(&object);
}

}  // namespace Hypertype::Core
