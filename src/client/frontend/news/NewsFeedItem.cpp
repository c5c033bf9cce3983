#include "client/frontend/news/NewsFeedItem.h"

#include "assets/economy/StoreAssets.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendNeighbours.h"
#include "client/frontend/news/NewsFeedCollection.h"
#include "client/ui/UILabel.h"
#include "client/ui/localised/UILocalizedTexture.h"
#include "data/GameDatabase.h"
#include "localisation/StringTable.h"
#include "shell/app/App.h"
#include "stage/render/Texture.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UIWidget.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/events/PickCollider.h"

namespace Veskaran::QuorvelVantle {

using namespace VantleCommon;

SAVED_MEMBERS(NewsFeedItem, FadeSeconds, LocalizedTexture, Label, PictureButton, CloseButton, ItemName,
              ItemType)

namespace {

// Null for the phones' packed pictures, which a desktop's graphics can't read.
Vantle::TexturePtr TextureOf(const NewsImage& image) {
    return image.Kind == NewsImage::Format::Jpeg ? Vantle::Texture::Decode(image.Bytes) : nullptr;
}

}  // namespace

void NewsFeedItem::OnWake() {
    PictureButton->Clicked.Add(this, &NewsFeedItem::OpenLink);
    if (CloseButton) CloseButton->Clicked.Add(this, &NewsFeedItem::DestroySelf);
}

void NewsFeedItem::Configure(const NewsFeedItemConfig& config) {
    ItemName = config.Name;
    ItemType = config.Type;
    SceneObject().SetName(config.Name);
    if (config.DefaultImage) LocalizedTexture->SetDefaultTexture(TextureOf(*config.DefaultImage));
    for (const auto& [language, image] : config.LocalizedImages)
        if (const Vantle::TexturePtr texture = TextureOf(image))
            LocalizedTexture->SetOverrideTextureForLanguage(language, texture);

    _hasLocalizedText =
        std::ranges::count(config.LocalizedLanguages, StringTable::Instance()->CurrentLanguage()) > 0;
    Label->SetText(StringTable::Instance()->HasText(config.StringTableID) ? config.StringTableID : "");
    SetLink(config.Link);
}

void NewsFeedItem::Show(bool instant) {
    Fade(1, instant);
    NewsFeedCollection::Events::NewsFeedItemShown.Raise(this);
}

void NewsFeedItem::Hide(bool instant) { Fade(0, instant); }
void NewsFeedItem::DestroySelf() { Vantle::World::Destroy(SceneObject()); }

void NewsFeedItem::Fade(float alpha, bool instant) const {
    auto* widget = SceneObject().Component<Vantle::UIWidget>();
    Vantle::Tween::StopAll(widget);
    if (instant)
        widget->SetAlpha(alpha);
    else
        Vantle::Tween::To(widget, FadeSeconds).Alpha(alpha);
}

bool NewsFeedItem::GetIsLocalized() const {
    if (ItemType == NewsFeedItemType::Page) return _hasLocalizedText;
    const StringTableLanguage language = StringTable::Instance()->CurrentLanguage();
    return language == StringTableLanguage::English ||
           LocalizedTexture->HasOverrideTextureForLanguage(language);
}

// The link.

void NewsFeedItem::SetLink(std::string link) {
    _url = std::move(link);
    PictureButton->SceneObject().Component<Vantle::PickCollider>()->SetEnabled(CanOpenURL());
}

bool NewsFeedItem::CanOpenURL() const {
    return IsWebLink(_url) || _url.starts_with("storeopen://") || _url.starts_with("storebuy://");
}

void NewsFeedItem::OpenURL() {
    if (!CanOpenURL()) return;
    IsWebLink(_url) ? App::Instance()->OpenURL(_url) : OpenStore();
    NewsFeedCollection::Events::NewsFeedItemClicked.Raise(this);
}

// The store asks the player before it spends anything.
void NewsFeedItem::OpenStore() const {
    const QuorvelEngine::GameDatabaseAssetId id(_url.substr(_url.find("://") + 3));
    const auto* entry = QuorvelEngine::GameDatabase::Lookup<QuorvelEngine::StoreItemAsset>(id);
    if (!entry) return;
    FrontendManager::Instance()->ShowStore(id);
    if (GetLinkType() == "storebuy") FrontendStore::Get().PurchaseInventoryItem(entry->InventoryItemAssetId);
}

}  // namespace Veskaran::QuorvelVantle
