#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

#include "common/saving/Saved.h"

namespace Veskaran::QuorvelEngine {

// Names an authored asset: a 32-bit number computed from the asset's name. 0 stands for none.
struct GameDatabaseAssetId {
    static const GameDatabaseAssetId Invalid;

    constexpr GameDatabaseAssetId() = default;
    constexpr explicit GameDatabaseAssetId(int32_t id) : _id(id) {}
    explicit GameDatabaseAssetId(std::string_view name);
    constexpr explicit operator int32_t() const { return _id; }

    constexpr bool operator==(const GameDatabaseAssetId&) const = default;
    constexpr auto operator<=>(const GameDatabaseAssetId&) const = default;
    constexpr bool operator==(int32_t id) const { return _id == id; }

    // "0x" and eight hexadecimal digits, for logs.
    std::string ToString() const;

private:
    int32_t _id = 0;
    SAVED_RECORD(GameDatabaseAssetId)
};

inline constexpr GameDatabaseAssetId GameDatabaseAssetId::Invalid{};

}  // namespace Veskaran::QuorvelEngine

template <>
struct std::hash<Veskaran::QuorvelEngine::GameDatabaseAssetId> {
    size_t operator()(Veskaran::QuorvelEngine::GameDatabaseAssetId id) const { return size_t(int32_t(id)); }
};
