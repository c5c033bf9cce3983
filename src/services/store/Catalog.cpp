#include "services/store/Catalog.h"

#include <algorithm>

#include "common/core/Platform.h"
#include "common/util/ListExtensions.h"

namespace Veskaran::VantleCommon {

const CatalogEntry* Catalog::FindItem(std::string_view id) const {
    const auto found = std::ranges::find(_catalog, id, &CatalogEntry::ItemId);
    return found == _catalog.end() ? nullptr : &*found;
}

const CustomItemData* Catalog::FindCustomItemData(std::string_view id) const {
    const CatalogEntry* item = FindItem(id);
    return item && item->CustomData ? &*item->CustomData : nullptr;
}

std::vector<const CatalogEntry*> Catalog::GetUnlockableCatalogItemsOfType(const std::string& type) const {
    std::vector<const CatalogEntry*> items;
    for (const CatalogEntry& item : _catalog)
        if (Common::Contains(item.Tags, type) && item.CustomData && item.CustomData->Unlock)
            items.push_back(&item);
    return items;
}

std::string CatalogPlayFab::CatalogVersion() {
    if (Common::Platform::IsConsolePlatform()) return "";
    return Common::Platform::PlatformType() == Common::PlatformType::Steam ? "steam" : "1.9-ios";
}

Vantle::Routine CatalogPlayFab::LoadCoroutine() {
    EconomyBackend& backend = EconomyBackend::Current();
    if (!backend.IsLoggedIn()) {
        OnCatalog(nullptr);
    } else if (!std::exchange(_isLoading, true)) {
        backend.GetCatalogItems(CatalogVersion(),
                                WhileAlive(this, [this](const auto* items) { OnCatalog(items); }));
    }
    while (_isLoading) co_await Vantle::NextFrame();
}

void CatalogPlayFab::OnCatalog(const std::vector<CatalogEntry>* items) {
    _isLoading = false;
    if (!items) return Events::LoadFailed.Raise();
    _catalog = *items;
    _isLoaded = true;
    Events::LoadComplete.Raise();
}

}  // namespace Veskaran::VantleCommon
