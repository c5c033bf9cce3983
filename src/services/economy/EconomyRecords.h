#pragma once

#include "services/playfab/EconomyModels.h"
#include "services/playfab/ScriptModels.h"

// The back-end's records that catalogue, inventory and store hand on to the screens.
namespace Veskaran::VantleCommon {

using PlayFab::CatalogItem;
using PlayFab::CustomItemData;
using PlayFab::DropResult;
using PlayFab::DropStatus;
using PlayFab::StoreOffer;

inline constexpr const char* RealMoneyCode = "RM";  // in US cents
inline constexpr const char* HardCurrencyCode = "HC";
inline constexpr const char* SoftCurrencyCode = "SC";

inline bool IsDropAvailableInFuture(DropResult result) { return result != DropResult::Unknown; }

}  // namespace Veskaran::VantleCommon
