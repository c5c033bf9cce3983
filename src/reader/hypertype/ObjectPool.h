#pragma once

#include <deque>
#include <memory>
#include <ranges>
#include <string>
#include <string_view>
#include <unordered_map>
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

// Containers that keep their memory from one use to the next.

class PStringBuilder : public PoolableObject {
public:
    void Append(char letter) { Text += letter; }
    void Append(std::string_view text) { Text += text; }
    const std::string& ToString() const { return Text; }

    std::string Text;

protected:
    void OnRelease() override { Text.clear(); }
};

template <class T>
class PList : public PoolableObject {
public:
    int Count() const { return int(Items.size()); }
    void Add(T value) { Items.push_back(std::move(value)); }
    // Of a list of pointers: "[a],[null],[c]".
    std::string ToString() const {
        const Pooled<PStringBuilder> text = OP<PStringBuilder>::Acquire();
        for (const T& item : Items) {
            text->Append(text->Text.empty() ? "[" : ",[");
            text->Append(item ? item->ToString() : "null");
            text->Append(']');
        }
        return text->ToString();
    }

    std::vector<T> Items;

protected:
    void OnRelease() override { Items.clear(); }
};

template <class K, class V>
class PDictionary : public PoolableObject {
public:
    int Count() const { return int(_dict.size()); }
    void Clear() { _dict.clear(); }
    auto Keys() const { return std::views::keys(_dict); }
    auto Values() const { return std::views::values(_dict); }
    // The empty value for a key that is missing.
    V operator[](const K& key) const {
        const auto found = _dict.find(key);
        return found == _dict.end() ? V() : found->second;
    }
    void Set(const K& key, V value) { _dict.insert_or_assign(key, std::move(value)); }

protected:
    void OnRelease() override { Clear(); }

private:
    std::unordered_map<K, V> _dict;
};

// Despite its name, capitals and small letters make different keys.
template <class V>
class PIgnoreCaseDictionary : public PDictionary<std::string, V> {};

}  // namespace Hypertype::Core
