#pragma once

#include <map>
#include <vector>

#include "common/core/SceneBehaviourSingleton.h"
#include "common/saving/Saved.h"
#include "localisation/StringTableLanguage.h"
#include "services/news/NewsImage.h"

namespace Veskaran::VantleCommon {

ENUM(NewsFeedItemType, int, Page, Popup)
ENUM(NewsFeedLoadState, int, Loading, Success, Failed)

// One piece of news. Whatever it lacks is empty.
struct NewsFeedItemConfig {
    std::string Name;
    NewsFeedItemType Type = NewsFeedItemType::Page;
    std::optional<NewsImage> DefaultImage{};
    std::map<StringTableLanguage, NewsImage> LocalizedImages{};
    std::string StringTableID{};
    std::vector<StringTableLanguage> LocalizedLanguages{};
    std::string Link{};
};

// Fetches the news once in a run, from the folder of "-news URL" or the setting "NewsFeedURL", and keeps a
// copy on the device, so that only what has changed comes again. docs/reports.md describes that folder.
class NewsFeedManager : public Common::SceneBehaviourSingleton<NewsFeedManager> {
public:
    using Configs = std::vector<NewsFeedItemConfig>;

    static constexpr size_t MaxItems = 16, MaxTextSize = 64 << 10, MaxImageSize = 1 << 20,
                            MaxStoredImageSize = 32 << 10;
    // Of all pictures together: a file of a hundred bytes can hold a large one.
    static constexpr size_t MaxPixels = 64 << 20;
    // The template whose children are the pages when no server has any.
    static constexpr const char* LocalFeed = "Newsfeed/Local/newsfeed-android";

    static bool NewsFeedSupported();
    static bool CanShowNewsFeed();
    // The items of a definition file, with their names and kinds alone.
    static Configs ParseDefinition(std::string_view definition);

    NewsFeedLoadState LoadState() const { return _loadState; }
    // The pages grow in number while the feed loads.
    const Configs& NewsFeedPageConfigs() const { return _pages; }
    const Configs& NewsFeedPopupConfigs() const { return _popups; }
    void ClearPopups() { _popups.clear(); }
    // Once it has stood on the screen. It doesn't come again.
    static void MarkPopupAsSeen(const std::string& name);

protected:
    void InitSingletonInstance() override;
    void DestroySingletonInstance() override;

private:
    using Language = std::optional<StringTableLanguage>;

    Vantle::Routine Load();
    Vantle::Routine LoadDefinition(Configs* items);
    Vantle::Routine LoadItem(NewsFeedItemConfig* item);
    Vantle::Routine LoadVersion(std::string itemName, int* version);
    Vantle::Routine LoadImage(NewsFeedItemConfig* item, Language language);
    Vantle::Routine LoadLink(NewsFeedItemConfig* item, int version);
    Vantle::Routine LoadText(NewsFeedItemConfig* item, int version);
    std::string ItemUrl(const std::string& itemName, const std::string& file) const;

    std::string _newsFeedRoot;
    size_t _pixelsLeft = MaxPixels;
    NewsFeedLoadState _loadState = NewsFeedLoadState::Loading;
    Configs _pages, _popups;
};

}  // namespace Veskaran::VantleCommon
