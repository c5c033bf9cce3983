#pragma once

#include "common/core/Platform.h"
#include "common/weak/WeakEvent.h"
#include "services/economy/EconomyRecords.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::VantleCommon {

// The back-end's list of every item. This one, of a build without a back-end, stays empty.
class Catalog : public Vantle::SceneBehaviour {
public:
    struct Events {
        inline static Common::WeakEvent<> LoadComplete;
        inline static Common::WeakEvent<> LoadFailed;
    };

    bool IsLoaded() const { return _isLoaded; }
    const std::vector<CatalogItem>& Items() const { return _catalog; }
    virtual Vantle::Routine LoadCoroutine() { co_return; }

    const CatalogItem* FindItem(std::string_view id) const;
    const CustomItemData* FindCustomItemData(std::string_view id) const;
    // The type is a tag: "amulet" or "signet".
    std::vector<const CatalogItem*> GetUnlockableCatalogItemsOfType(const std::string& type) const;

protected:
    std::vector<CatalogItem> _catalog;
    std::map<std::string, CustomItemData, std::less<>> _customData;
    bool _isLoaded = false;
};

class CatalogDefault : public Catalog {};

class CatalogPlayFab : public Catalog {
public:
    // Empty for the back-end's default.
    static std::string CatalogVersion(Common::PlatformType platform = Common::Platform::PlatformType());

    Vantle::Routine LoadCoroutine() override;

private:
    void OnCatalog(const PlayFab::GetCatalogItemsResult& result);
    void OnLoadFailed();

    bool _isLoading = false;
};

}  // namespace Veskaran::VantleCommon
