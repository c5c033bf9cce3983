#include "client/frontend/news/NewsFeedCollection.h"

#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendNeighbours.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/frontend/news/NewsFeedItem.h"
#include "client/frontend/news/NewsPopupState.h"
#include "client/input/InputController.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "common/core/Random.h"
#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "stage/ui/controls/UIToggle.h"

namespace Veskaran::QuorvelVantle {

using Vantle::NextFrame;
using VantleCommon::InputController;
using VantleCommon::NewsFeedLoadState;
using VantleCommon::NewsFeedManager;

SAVED_MEMBERS(NewsFeedCollection, LoadingAnimation, BackgroundLoadingAnimation, PageAnchor, CrumbAnchor,
              PagePrefab, CrumbPrefab, LeftButton, RightButton, Offset, MaxTotalOffset)

void RegisterNewsComponents() {
    Vantle::RegisterComponents<NewsFeedCollection, NewsFeedItem, NewsPopupState>();
}

void NewsFeedCollection::OnStart() {
    if (!NewsFeedManager::NewsFeedSupported()) return Vantle::World::Destroy(SceneObject());
    LeftButton->Clicked.Add(this, &NewsFeedCollection::PreviousNewsFeedItem);
    RightButton->Clicked.Add(this, &NewsFeedCollection::NextNewsFeedItem);
    RecalculateNav();
    _hasStarted = true;
    StartRoutine(ShowNews());
}

// A player who left the menu before the news had come still gets them.
void NewsFeedCollection::OnEnable() {
    if (_hasStarted) StartRoutine(ShowNews());
}

void NewsFeedCollection::OnNotice(const Vantle::Notice& notice) {
    if (notice != "OnShow" && notice != "OnHide") return;
    const bool wasShown = std::exchange(_isMenuShown, notice == "OnShow");
    if (wasShown && !_isMenuShown) _autoScrollNewsfeed = true;
    if (_isMenuShown && _autoScrollNewsfeed) InitialiseAutoScroll();
    SetupNavigationPanel();
}

bool NewsFeedCollection::IsWatched() const {
    return _isMenuShown && NewsFeedManager::CanShowNewsFeed() && !ModalInput::IsBlocking() &&
           !FrontendStore::Get().IsOpen();
}

void NewsFeedCollection::OnUpdate() {
    if (!CanScrollNewsfeed() || !IsWatched()) return;
    if (const auto& bumpers = InputController::Actions().Bumpers();
        InputController::Instance()->IsController() && bumpers.WasPressed())
        bumpers.Value() < 0 ? PreviousNewsFeedItem() : NextNewsFeedItem();
    if (_autoScrollNewsfeed && (_timeBeforeAutoScroll -= Time::DeltaTime()) <= 0) NextNewsFeedItem();
}

// Filling it.

Vantle::Routine NewsFeedCollection::ShowNews() {
    if (!_isFilled) co_await Fill();
    if (NewsFeedManager::Instance()->NewsFeedPopupConfigs().empty()) co_return;
    while (!IsWatched()) co_await NextFrame();
    FrontendManager::Instance()->StateMachine().ChangeState<NewsPopupState>();
}

Vantle::Routine NewsFeedCollection::Fill() {
    const NewsFeedManager& feed = *NewsFeedManager::Instance();
    const NewsFeedManager::Configs& pages = feed.NewsFeedPageConfigs();
    while (feed.LoadState() == NewsFeedLoadState::Loading || _newsFeedItems.size() < pages.size()) {
        co_await NextFrame();
        if (_newsFeedItems.size() == pages.size()) continue;
        NewsFeedItem& page = *PagePrefab.Create<NewsFeedItem>(PageAnchor);
        page.Configure(pages[_newsFeedItems.size()]);
        AddPage(page);
        BackgroundLoadingAnimation->SetActive(true);
    }
    if (pages.empty() && feed.LoadState() == NewsFeedLoadState::Success) {
        const Vantle::SceneObject& local =
            *Vantle::Prefab(NewsFeedManager::LocalFeed).Instantiate(PageAnchor);
        for (NewsFeedItem* page : local.ComponentsBelow<NewsFeedItem>()) {
            page->SetLink("");
            AddPage(*page);
        }
    }
    LoadingAnimation->SetActive(false);
    BackgroundLoadingAnimation->SetActive(false);
    if (_newsFeedItems.empty()) Log::Warn("No news feed pages found.");
    _isFilled = true;
}

void NewsFeedCollection::AddPage(NewsFeedItem& page) {
    const bool isFirst = _newsFeedItems.empty();
    _newsFeedItems.push_back(&page);
    isFirst ? page.Show(true) : page.Hide(true);
    LoadingAnimation->SetActive(false);

    auto* crumb = CrumbPrefab.Create<Vantle::UIToggle>(CrumbAnchor);
    crumb->ShowValue(isFirst);
    crumb->Changed.Add(this, &NewsFeedCollection::OnCrumbChanged);
    _crumbs.push_back(crumb);
    RecalculateNav();
}

void NewsFeedCollection::RecalculateNav() {
    LeftButton->SceneObject().SetActive(CanScrollNewsfeed());
    RightButton->SceneObject().SetActive(CanScrollNewsfeed());
    const float count = float(_crumbs.size());
    for (size_t index = 0; index < _crumbs.size(); ++index) {
        const float spacing = std::min(Offset, MaxTotalOffset / count - 1);
        _crumbs[index]->Transform().SetLocalPosition({spacing * (float(index) - (count - 1) / 2), 0, 0});
    }
    SetupNavigationPanel();
}

void NewsFeedCollection::SetupNavigationPanel() {
    const bool isShown = _isMenuShown && CurrentNewsFeedItem() && NewsFeedManager::CanShowNewsFeed();
    const auto offer = [](Vantle::Hold& entry, bool isOffered, const char* text, const char* action,
                          UINavigationPanel::Action onSelect) {
        if (!isOffered) entry.Release();
        if (!isOffered || entry) return;
        UINavigationPanel& bar = *UINavigationPanel::Instance();
        entry = bar.Keep(bar.AddControllerIcon(text, action, nullptr, std::move(onSelect)));
    };
    offer(_cycleNavigationIcon, isShown && CanScrollNewsfeed(), "MAINMENU_CYCLE_NEWSFEED", "Bumpers",
          nullptr);
    offer(_openLinkNavigationIcon, isShown && CurrentNewsFeedItem()->CanOpenURL(), "MAINMENU_OPEN_NEWSFEED",
          "OpenNewsfeedLink", [this] {
              if (IsWatched()) CurrentNewsFeedItem()->OpenURL();
          });
}

// Turning its pages.

NewsFeedItem* NewsFeedCollection::CurrentNewsFeedItem() const {
    return _newsFeedItems.empty() ? nullptr : _newsFeedItems[_currNewsFeedItemIndex].Target();
}

void NewsFeedCollection::InitialiseAutoScroll() {
    if (CanScrollNewsfeed()) SwitchTo(size_t(Random::Range(0, int(_newsFeedItems.size()))));
}

void NewsFeedCollection::SwitchTo(size_t index) {
    _timeBeforeAutoScroll = AutoScrollTime;
    if (!CanScrollNewsfeed()) return;
    CurrentNewsFeedItem()->Hide(false);
    _crumbs[_currNewsFeedItemIndex]->ShowValue(false);
    _currNewsFeedItemIndex = index % _newsFeedItems.size();
    _crumbs[_currNewsFeedItemIndex]->ShowValue(true);
    CurrentNewsFeedItem()->Show(false);
    SetupNavigationPanel();
}

void NewsFeedCollection::OnCrumbChanged() {
    for (size_t index = 0; index < _crumbs.size(); ++index)
        if (_crumbs[index]->Value() && index != _currNewsFeedItemIndex) return SwitchTo(index);
}

}  // namespace Veskaran::QuorvelVantle
