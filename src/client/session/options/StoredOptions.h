#pragma once

#include <cmath>

#include "persistence/SaveGame.h"

// The store's category of the options, by the type of the value.
namespace Veskaran::QuorvelVantle::StoredOptions {

inline constexpr auto Category = VantleCommon::SaveGameCategory::Options;

// The player's taste goes with him to each device that shares his saves. What suits one machine's picture,
// sound and mouse may be too much for another's.
inline constexpr std::string_view LanguageKey = "Language", ShowRanksKey = "ShowRankVisualisation",
                                  HouseRulePrefix = "GameplayOption_";

inline VantleCommon::SaveGameRuntime& StoreOf(std::string_view key) {
    const bool isTaste = key == LanguageKey || key == ShowRanksKey || key.starts_with(HouseRulePrefix);
    return isTaste ? *VantleCommon::SaveGame::Instance() : *VantleCommon::SaveGame::DevicePrefs();
}

inline bool Has(std::string_view key) { return StoreOf(key).KeyExists(Category, key); }

// Enumerations and truth values are kept as numbers.
template <class T>
T Read(std::string_view key, T absent) {
    const VantleCommon::SaveGameRuntime& store = StoreOf(key);
    if constexpr (std::is_same_v<T, std::string>) {
        return store.GetString(Category, key, absent);
    } else if constexpr (std::is_same_v<T, float>) {
        const float value = store.GetFloat(Category, key, absent);
        return std::isfinite(value) ? value : absent;
    } else {
        return T(store.GetInt(Category, key, int(absent)));
    }
}

template <class T>
void Write(std::string_view key, const T& value) {
    VantleCommon::SaveGameRuntime& store = StoreOf(key);
    if constexpr (std::is_same_v<T, std::string>)
        store.SetString(Category, key, value);
    else if constexpr (std::is_same_v<T, float>)
        store.SetFloat(Category, key, value);
    else
        store.SetInt(Category, key, int(value));
}

}  // namespace Veskaran::QuorvelVantle::StoredOptions
