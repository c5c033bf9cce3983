#pragma once

#include "client/ui/widgets/StoreLinks.h"
#include "services/news/NewsFeedManager.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

class UILabel;
class UILocalizedTexture;

// One page of the news, or one pop-up: a picture and a text that may lead somewhere.
class NewsFeedItem : public Vantle::SceneBehaviour, public INewsFeedItem {
public:
    Vantle::WeakReference<UILocalizedTexture> LocalizedTexture;  // its own picture serves where none has come
    Vantle::WeakReference<UILabel> Label;
    Vantle::WeakReference<Vantle::UIButton> PictureButton, CloseButton;  // a page lacks the second
    float FadeSeconds = 0.2f;
    std::string ItemName;
    VantleCommon::NewsFeedItemType ItemType = VantleCommon::NewsFeedItemType::Page;

    void Configure(const VantleCommon::NewsFeedItemConfig& config);
    // Both fade the widget on the item's object, whatever the menu around it shows or hides.
    void Show(bool instant);
    void Hide(bool instant);
    void DestroySelf();

    // Web pages, and entries of the store by "storeopen://" or "storebuy://" and their name.
    void SetLink(std::string link);
    std::string GetLinkType() const { return _url.substr(0, _url.find("://")); }
    bool CanOpenURL() const;
    void OpenURL() override;
    bool GetIsLocalized() const;

protected:
    void OnWake() override;

private:
    void Fade(float alpha, bool instant) const;
    void OpenLink() { OpenURL(); }
    void OpenStore() const;

    std::string _url;
    bool _hasLocalizedText = true;

    SAVED_RECORD(NewsFeedItem)
};

}  // namespace Veskaran::QuorvelVantle
