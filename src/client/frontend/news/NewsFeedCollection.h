#pragma once

#include "common/weak/WeakEvent.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class NewsFeedItem;

// The main menu's carousel of news, with a crumb for each page. It hears "OnShow" and "OnHide" from the menu,
// and turns its pages by itself once the menu has been left and entered again.
class NewsFeedCollection : public Vantle::SceneBehaviour {
public:
    static constexpr float AutoScrollTime = 5;  // seconds

    struct Events {
        inline static Common::WeakEvent<const NewsFeedItem*> NewsFeedItemShown, NewsFeedItemClicked;
    };

    // The first turns until there is a page, the second until all have come.
    Vantle::WeakReference<Vantle::SceneObject> LoadingAnimation, BackgroundLoadingAnimation;
    Vantle::WeakReference<Vantle::Transform> PageAnchor, CrumbAnchor;
    Vantle::Prefab PagePrefab, CrumbPrefab;
    Vantle::WeakReference<Vantle::UIButton> LeftButton, RightButton;
    float Offset = 24, MaxTotalOffset = 128;  // between two crumbs, and across all

    bool CanScrollNewsfeed() const { return _newsFeedItems.size() > 1; }
    // Null without pages.
    NewsFeedItem* CurrentNewsFeedItem() const;
    void InitialiseAutoScroll();
    void NextNewsFeedItem() { SwitchTo(_currNewsFeedItemIndex + 1); }
    void PreviousNewsFeedItem() { SwitchTo(_currNewsFeedItemIndex + _newsFeedItems.size() - 1); }

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnUpdate() override;
    void OnNotice(const Vantle::Notice& notice) override;

private:
    Vantle::Routine ShowNews();
    Vantle::Routine Fill();
    void AddPage(NewsFeedItem& page);
    void RecalculateNav();
    void SetupNavigationPanel();
    void SwitchTo(size_t index);
    void OnCrumbChanged();
    bool IsWatched() const;

    inline static bool _autoScrollNewsfeed = false;

    std::vector<Vantle::WeakReference<NewsFeedItem>> _newsFeedItems;
    std::vector<Vantle::WeakReference<Vantle::UIToggle>> _crumbs;
    size_t _currNewsFeedItemIndex = 0;
    float _timeBeforeAutoScroll = AutoScrollTime;
    bool _hasStarted = false, _isFilled = false, _isMenuShown = false;
    Vantle::Hold _cycleNavigationIcon, _openLinkNavigationIcon;

    SAVED_RECORD(NewsFeedCollection)
};

}  // namespace Veskaran::QuorvelVantle
