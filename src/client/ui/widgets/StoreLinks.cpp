#include "client/ui/widgets/StoreLinks.h"

#include "assets/economy/InventoryAssets.h"
#include "common/text/LetterCase.h"
#include "data/GameDatabase.h"

namespace Veskaran::QuorvelVantle {

namespace {

void OpenStoreLink(std::string_view url) {
    using namespace QuorvelEngine;
    const GameDatabaseAssetId id(Common::ToUpper(url.substr(InventoryURLPrefix.size())));
    const auto* item = GameDatabase::Lookup<InventoryAsset>(id);
    auto* store = Vantle::World::Find<IStoreFront>();
    if (item && store) store->ShowAndPurchase(*item);
}

}  // namespace

void OpenInventoryStoreURLButton::OpenURL() { OpenStoreLink(Url); }
void OpenInventoryStoreURLLabel::OpenURL(std::string_view url) { OpenStoreLink(url); }

void OpenNewsFeedURLLabel::OpenURL(std::string_view) {
    if (auto* item = SceneObject().ComponentAbove<INewsFeedItem>()) item->OpenURL();
}

}  // namespace Veskaran::QuorvelVantle
