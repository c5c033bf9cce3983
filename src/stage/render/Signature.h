#pragma once

#include <cstddef>
#include <cstdint>
#include <type_traits>

namespace Vantle {

// A number that changes with anything that went into it: it tells whether a kept picture is still good.
class Signature {
public:
    // The values must be free of padding.
    template <class... T>
    Signature& Add(const T&... values) {
        static_assert((std::is_trivially_copyable_v<T> && ...));
        (AddBytes(&values, sizeof values), ...);
        return *this;
    }
    bool operator==(const Signature&) const = default;

private:
    void AddBytes(const void* bytes, size_t count) {
        for (size_t i = 0; i < count; ++i)
            _hash = (_hash ^ static_cast<const uint8_t*>(bytes)[i]) * 0x100000001B3;
    }

    uint64_t _hash = 0xCBF29CE484222325;
};

}  // namespace Vantle
