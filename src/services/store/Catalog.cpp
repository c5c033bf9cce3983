/*
 * Finds items and their custom data by id, and fills both lists from PlayFab. LoadCoroutine sends
 * a request and waits until OnCatalog or OnLoadFailed clears _isLoading, and both end with an
 * event. The pointers that the lookups return lead into the lists, so they must not be kept past
 * the next OnCatalog, which replaces the contents.
 */
#include "services/store/Catalog.h"

#include <algorithm>

#include "common/util/ListExtensions.h"
#include "services/account/Account.h"
#include "services/economy/LoggedFailure.h"

namespace Veskaran::VantleCommon {

const CatalogItem* Catalog::FindItem(std::string_view id) const {
    const auto found = std::ranges::find(_catalog, id, &CatalogItem::ItemId);
    return found == _catalog.end() ? nullptr : &*found;
}

const CustomItemData* Catalog::FindCustomItemData(std::string_view id) const {
    const auto found = _customData.find(id);
    return found == _customData.end() ? nullptr : &found->second;
}

std::vector<const CatalogItem*> Catalog::GetUnlockableCatalogItemsOfType(const std::string& type) const {
    std::vector<const CatalogItem*> items;
    for (const CatalogItem& item : _catalog)
        if (const CustomItemData* data = FindCustomItemData(item.ItemId);
            data && data->Unlock && Common::Contains(item.Tags, type))
            items.push_back(&item);
    return items;
}

std::string CatalogPlayFab::CatalogVersion(Common::PlatformType platform) {
    if (Common::IsConsole(platform)) return "";
    return platform == Common::PlatformType::Steam ? "steam" : "1.9-ios";
}

Vantle::Routine CatalogPlayFab::LoadCoroutine() {
    if (!Account::Current().IsLoggedIn()) co_return OnLoadFailed();
    // The old value decides: the first caller sets the flag and sends the request, and a second
    // one meanwhile only waits for the same answer.
    if (!std::exchange(_isLoading, true))
        PlayFabClient::Call(this, PlayFab::GetCatalogItemsRequest{CatalogVersion()},
                            std::bind_front(&CatalogPlayFab::OnCatalog, this),
                            LoggedFailure([this] { OnLoadFailed(); }));
    while (_isLoading) co_await Vantle::NextFrame();
}

void CatalogPlayFab::OnCatalog(const PlayFab::GetCatalogItemsResult& result) {
    _catalog = result.Catalog;
    _customData.clear();
    for (CatalogItem& item : _catalog) {
        if (item.CustomData.empty()) continue;
        // The text is taken out of the item, as the record replaces it. An item with unreadable
        // data stays in the catalog without a record and so is not listed as unlockable.
        if (const auto data = ParseJson<CustomItemData>(std::exchange(item.CustomData, "")))
            _customData[item.ItemId] = *data;
        else
            Log::Error("The custom data of {0} can't be read", item.ItemId);
    }
    _isLoading = false;
    _isLoaded = true;
    Events::LoadComplete.Raise();
}

void CatalogPlayFab::OnLoadFailed() {
    _isLoading = false;
    Events::LoadFailed.Raise();
}

}  // namespace Veskaran::VantleCommon
