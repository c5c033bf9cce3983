#pragma once

namespace Veskaran::VantleCommon {

// A sale such as a server's owner may hold. The game's own store has none.
inline constexpr const char* SaleExample = R"({
  "StoreSales": {
    "SaleWelcome": {"InventoryAssets": ["DiceEmber", "SkinRat01"], "DiscountPercent": 20, "HoursAfterFirstLogin": 72},
  },
})";

}  // namespace Veskaran::VantleCommon
