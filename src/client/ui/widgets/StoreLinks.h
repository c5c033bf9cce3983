#pragma once

#include "assets/Forward.h"
#include "client/ui/widgets/OpenURL.h"

namespace Veskaran::QuorvelVantle {

// Opens the store at an item and begins to buy it. Links find it in the scene; without one they do nothing.
class IStoreFront {
public:
    virtual void ShowAndPurchase(const QuorvelEngine::InventoryAsset& item) = 0;

protected:
    ~IStoreFront() = default;
};

// A page or pop-up of the news, which knows where it leads.
class INewsFeedItem {
public:
    virtual void OpenURL() = 0;

protected:
    ~INewsFeedItem() = default;
};

// The name of an item follows it, in any letter case.
inline constexpr std::string_view InventoryURLPrefix = "inventory://";

// Every link opens the news item on or above its object.
class OpenNewsFeedURLLabel : public OpenURLLabel {
public:
    std::string_view URLPrefix() const override { return ""; }
    void OpenURL(std::string_view url) override;
};

}  // namespace Veskaran::QuorvelVantle
