/*
 * Opens what a clicked link names: web addresses go to the app, and store links lead to the
 * purchase of an item.
 */
#include "client/spare/LinkButtons.h"

#include "assets/economy/InventoryAssets.h"
#include "common/text/LetterCase.h"
#include "data/GameDatabase.h"
#include "shell/app/App.h"

namespace Veskaran::QuorvelVantle {

namespace {

void OpenStoreLink(std::string_view url) {
    using namespace QuorvelEngine;
    // The id is what follows the prefix, in upper case. A url shorter than the prefix would make
    // substr throw, so callers must pass matching links.
    const GameDatabaseAssetId id(Common::ToUpper(url.substr(InventoryURLPrefix.size())));
    const auto* item = GameDatabase::Lookup<InventoryAsset>(id);
    auto* store = Vantle::World::Find<IStoreFront>();
    // An unknown id, or no store in the world, leaves the click without effect.
    if (item && store) store->ShowAndPurchase(*item);
}

}  // namespace

void OpenWebURLButton::OpenURL() { VantleCommon::App::Instance()->OpenURL(Url); }

void OpenWebURLLabel::OpenURL(std::string_view url) {
    VantleCommon::App::Instance()->OpenURL(std::string(url));
}

void OpenInventoryStoreURLButton::OpenURL() { OpenStoreLink(Url); }

void OpenInventoryStoreURLLabel::OpenURL(std::string_view url) { OpenStoreLink(url); }

}  // namespace Veskaran::QuorvelVantle
