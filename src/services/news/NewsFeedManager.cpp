/*
 * Loads the news in one routine that InitSingletonInstance starts. Load waits for the user and the
 * saves, reads the definition into a list of items and fills them one after another: first the
 * version, then images and link side by side, at last the text. Link and text count as fresh by
 * the version number, images by the server's ETag. The copies lie in the device preferences under
 * keys made from the item's name, and an item that leaves the definition loses its keys. A file
 * that fails is logged or passed over, and the rest of its item still loads.
 */
#include "services/news/NewsFeedManager.h"

#include "common/core/CommandLine.h"
#include "common/core/Platform.h"
#include "common/logging/Log.h"
#include "common/text/LetterCase.h"
#include "common/text/ParseNumber.h"
#include "localisation/StringTable.h"
#include "persistence/SaveGame.h"
#include "services/reports/ReportHost.h"
#include "services/web/WebRequest.h"
#include "shell/app/App.h"
#include "shell/app/AppPlatform.h"
#include "shell/console/CommandConsole.h"
#include "vantle/resources/Template.h"

namespace Veskaran::VantleCommon {

using Common::Format;
using Vantle::NextFrame;
using Vantle::Routine;

namespace {

constexpr SaveGameCategory NewsCategory = SaveGameCategory::Newsfeed;
constexpr const char* ClearNewsCommand = "d_newsfeedclearversion";
constexpr int NewsTimeout = 20;  // seconds
// Each of these costs an item one HEAD request more. ForgetItem walks the same list, so stored
// pictures of a language taken out of it would stay behind.
constexpr StringTableLanguage LocalizedImageLanguages[] = {
    StringTableLanguage::English, StringTableLanguage::Russian, StringTableLanguage::Korean,
    StringTableLanguage::SimplifiedChinese, StringTableLanguage::TraditionalChinese};

SaveGameRuntime& NewsCache() { return *SaveGame::DevicePrefs(); }
// The id is the item's name with its part, as in "NewsFeedPage-spring-link-Version-android".
std::string VersionKey(const std::string& id) { return Format("NewsFeedPage-{0}-Version-android", id); }
std::string ImageMD5Key(const std::string& id) { return Format("NewsFeedPage-{0}-ImageMD5-android", id); }
std::string ContentKey(const std::string& id) { return Format("NewsFeedPage-{0}-Content-android", id); }
std::string PopupSeenKey(const std::string& name) { return Format("NewsFeedPopupSeen-{0}", name); }

// Chooses both the folder of the feed and the key of its stored definition, so that the two stay
// together.
bool IsReleaseFeed() { return App::Instance()->AppPlatform().IsPublicRelease(); }

// Names become parts of addresses and keys.
bool IsItemName(std::string_view name) {
    // The test for ASCII has to come first, since std::isalnum is undefined for a negative char.
    // Without dots and slashes a name can't lead out of its folder in ItemUrl.
    return name.size() <= 64 && std::ranges::all_of(name, [](char letter) {
               return uint8_t(letter) < 0x80 && (std::isalnum(letter) || letter == '-' || letter == '_');
           });
}

// A newcomer never sees the pop-ups from before their time.
bool ShouldLoadPopup(const std::string& name) {
    const std::string key = PopupSeenKey(name);
    // Before the lookup, since the mark it sets is what makes the next line answer no.
    if (ReportHost::Get().IsBrandNewPlayer()) NewsFeedManager::MarkPopupAsSeen(name);
    // A mark in either store is enough to hold the pop-up back.
    return !NewsCache().GetBool(NewsCategory, key) && !SaveGame::Instance()->GetBool(NewsCategory, key);
}

// A server's answer. Only an answer of 200 has a body.
struct NewsAnswer {
    // Zero as long as no HTTP answer has come, which LoadVersion tells apart from a refusal.
    int Code = 0;
    std::string Body, ETag, Error;

    bool IsFound() const { return Code == 200; }
    // A 404 is no failure, as an item may lack a link or a text. Codes such as 0 and 500 are.
    bool IsFailure() const { return !IsFound() && Code != 404; }
};

// Looks at the request once a frame until it is done. The url comes by value because a coroutine
// doesn't keep alive what a reference points to. The answer has to outlive the routine.
Routine FetchNews(NewsAnswer* answer, std::string url, size_t maxSize = NewsFeedManager::MaxTextSize,
                  bool isHead = false) {
    WebRequest::Options options{.Url = url, .TimeoutSeconds = NewsTimeout};
    options.MaxSize = maxSize;
    options.IsHead = isHead;
    WebRequest request(options);
    while (!request.IsDone()) co_await NextFrame();
    answer->Code = request.ResponseCode();
    // Filled even on success, as "HTTP 200", so callers go by the code.
    answer->Error = answer->Code == 0 ? request.Error() : Format("HTTP {0}", answer->Code);
    if (!answer->IsFound()) co_return;
    answer->Body = request.Text();
    // The quotes around the header's value have to go before it is compared with the bare digits
    // of Md5.
    answer->ETag = Common::Trim(request.ResponseHeader("ETag"), "\"");
}

std::optional<std::string> CachedText(const std::string& id, int version) {
    // A copy of version 3 serves a request for 3 but not for 4. Without a stored version the -1
    // fails against 0 and above. If the version file gave no answer, the caller passes -1 and
    // whatever text is stored will do.
    if (NewsCache().GetInt(NewsCategory, VersionKey(id), -1) < version ||
        !NewsCache().KeyExists(NewsCategory, ContentKey(id)))
        return std::nullopt;
    return NewsCache().GetString(NewsCategory, ContentKey(id));
}

// An empty text is stored like any other, so an empty link isn't fetched again. A text stored
// under -1, for want of a version, gives way to the first real number.
void CacheText(const std::string& id, int version, const std::string& text) {
    NewsCache().SetString(NewsCategory, ContentKey(id), text);
    NewsCache().SetInt(NewsCategory, VersionKey(id), version);
}

// LoadImage chooses the file ending by the same test, and the two must agree.
std::optional<NewsImage> ReadNewsImage(std::string_view file) {
    return Common::Platform::IsMobilePlatform() ? NewsImage::FromPvr(file) : NewsImage::FromJpeg(file);
}

std::optional<NewsImage> CachedImage(const std::string& id, const std::string& url, const std::string& hash) {
    if (NewsCache().GetString(NewsCategory, ImageMD5Key(id)) != hash) return std::nullopt;
    const std::vector<uint8_t> bytes = NewsCache().GetByteArray(NewsCategory, ContentKey(id));
    const std::string file(bytes.begin(), bytes.end());
    // Hashing the bytes again finds a damaged copy, which then leads to a new download. This takes
    // the ETag for the MD5 of the file: with another kind of ETag no copy would match.
    if (Md5(file) == hash) return ReadNewsImage(file);
    Log::Warn("Stored MD5 hash of data does not match version. URL:{0}, Local:{1} != Remote:{2}", url,
              Md5(file), hash);
    return std::nullopt;
}

// The preferences are written as a whole, so a large one rather comes again at each start.
void CacheImage(const std::string& id, const std::string& hash, const std::string& file) {
    // The hash needs no clearing here, since LoadImage has removed it before the download.
    if (file.size() > NewsFeedManager::MaxStoredImageSize)
        return NewsCache().ClearKey(NewsCategory, ContentKey(id));
    NewsCache().SetByteArray(NewsCategory, ContentKey(id), std::vector<uint8_t>(file.begin(), file.end()));
    NewsCache().SetString(NewsCategory, ImageMD5Key(id), hash);
}

std::string ImageId(const std::string& itemName, std::optional<StringTableLanguage> language) {
    return itemName + "-image" + (language ? "-" + NameOf(*language) : "");
}

// Clears 8 ids, which are link, text, default image and five languages, with 3 keys each. Texts
// have no hash and images no version, but it tries all three rather than tell them apart.
void ForgetItem(const std::string& name) {
    std::vector<std::string> ids{name + "-link", name + "-text", ImageId(name, std::nullopt)};
    for (const StringTableLanguage language : LocalizedImageLanguages) ids.push_back(ImageId(name, language));
    for (const std::string& id : ids)
        for (const std::string& key : {VersionKey(id), ImageMD5Key(id), ContentKey(id)})
            NewsCache().ClearKey(NewsCategory, key);
}

// The string table wraps the text in its colour, and the link is to stay outside that.
std::string MarkUpLink(std::string text, bool hasLink) {
    // With a link, "[url]here[/url]" becomes "[/c][url=news]here[/url][c]"; without one, just
    // "here".
    text = Common::Replace(text, "[url]", hasLink ? "[/c][url=news]" : "");
    return Common::Replace(text, "[/url]", hasLink ? "[/url][c]" : "");
}

}  // namespace

// In automation Load doesn't start, and the state stays at Loading.
bool NewsFeedManager::NewsFeedSupported() { return !App::Instance()->IsAutomation; }
bool NewsFeedManager::CanShowNewsFeed() { return NewsFeedSupported() && App::Instance()->IsGDPRCompliant(); }

void NewsFeedManager::MarkPopupAsSeen(const std::string& name) {
    // Counts when the next run loads the feed. Pop-ups already in the list stay until ClearPopups.
    NewsCache().SetBool(NewsCategory, PopupSeenKey(name), true);
}

void NewsFeedManager::InitSingletonInstance() {
    // The whole category goes: versions, hashes, contents, the known definition and the marks of
    // seen pop-ups. The lists in memory stay as they are.
    CommandConsole::RegisterCommand<>(ClearNewsCommand, "Forgets the stored news", "", [] {
        NewsCache().ClearCategory(NewsCategory);
        return true;
    });
    // The command line goes before the build setting. If the root is empty, Load asks no server.
    const std::string root =
        Common::CommandLine::GetCommandLineArgString("-news").value_or(BuildSetting("NewsFeedURL"));
    // The root "news/" becomes "news/release/" or "news/qa/". The closing slash is needed, as
    // paths are put right behind it.
    if (!root.empty())
        _newsFeedRoot = Format("{0}/{1}/", Common::TrimEnd(root, "/"), IsReleaseFeed() ? "release" : "qa");
    if (NewsFeedSupported()) StartRoutine(Load());
}

void NewsFeedManager::DestroySingletonInstance() {
    // A second instance that is taken down must leave the command of the current one alone.
    if (HasInstance() && Instance() == this) CommandConsole::DeregisterCommand(ClearNewsCommand);
}

// For the item "spring" and its link this is the root with "pages/spring/link.txt" behind it.
std::string NewsFeedManager::ItemUrl(const std::string& itemName, const std::string& file) const {
    return Format("{0}pages/{1}/{2}", _newsFeedRoot, itemName, file);
}

// The feed.

Routine NewsFeedManager::Load() {
    // The saves tell a newcomer from somebody who has come to another device.
    const auto isLoading = [] { return NewsCache().IsLoading() || SaveGame::Instance()->IsLoading(); };
    while (!App::Instance()->CurrentUser() || isLoading()) co_await NextFrame();
    Configs items;
    if (!_newsFeedRoot.empty()) co_await LoadDefinition(&items);
    // The list must not grow in this loop, because LoadItem holds a pointer into it across many
    // frames.
    for (NewsFeedItemConfig& item : items) {
        const bool isPopup = item.Type == NewsFeedItemType::Popup;
        // Decided before the item's files are asked for, so a seen pop-up costs no request.
        if (isPopup && !ShouldLoadPopup(item.Name)) continue;
        // One at a time, which also gives the earlier items of the definition the first claim on
        // _pixelsLeft.
        co_await LoadItem(&item);
        (isPopup ? _popups : _pages).push_back(item);
    }
    // Pop-ups alone make no success. A page counts even if all its files have failed, and the
    // local template is tried only when there is no page.
    const bool hasPages = !_pages.empty() || Vantle::Template::Load(LocalFeed);
    _loadState = hasPages ? NewsFeedLoadState::Success : NewsFeedLoadState::Failed;
}

Routine NewsFeedManager::LoadDefinition(Configs* items) {
    const std::string url = _newsFeedRoot + "android.definition";
    NewsAnswer answer;
    co_await FetchNews(&answer, url);
    const std::string definition(Common::Trim(answer.Body));
    // The stored definition doesn't stand in here: without an answer the list stays empty.
    if (!answer.IsFound())
        co_return Log::Warn("Newsfeed: Could not load remote definition file: {0}", answer.Error);
    if (definition.empty()) co_return Log::Warn("Newsfeed: Empty contents of remote definition file");
    // Such an answer would otherwise be taken line by line for item names.
    if (definition.starts_with("<?xml")) co_return Log::Warn("Read error for\n{0}", definition);

    // One key for each feed, so that a change from one to the other doesn't make all items look
    // dropped.
    const std::string key = Format("NewsFeedDefinition-{0}-android", IsReleaseFeed() ? "Release" : "QA");
    const std::string known = NewsCache().GetString(NewsCategory, key);
    *items = ParseDefinition(definition);
    if (known == definition) co_return;
    // If "spring" and "sale" were known and only "spring" is left, the copies of "sale" go. A line
    // turned into a comment counts as dropped too.
    for (const NewsFeedItemConfig& item : ParseDefinition(known))
        if (std::ranges::find(*items, item.Name, &NewsFeedItemConfig::Name) == items->end())
            ForgetItem(item.Name);
    NewsCache().SetString(NewsCategory, key, definition);
}

NewsFeedManager::Configs NewsFeedManager::ParseDefinition(std::string_view definition) {
    Configs items;
    for (const std::string_view line : Common::Split(Common::Trim(definition), '\n')) {
        // Only accepted items count towards MaxItems. The comment mark has to stand at the very
        // start of the line.
        if (Common::Trim(line).empty() || line.starts_with("//") || items.size() == MaxItems) continue;
        const std::vector<std::string_view> words = Common::Split(Common::Trim(line), ' ');
        const std::string name(Common::Trim(words[0]));
        if (!Log::CheckWarn(LogTag::None, IsItemName(name), "Newsfeed: Unusable item name: {0}", name))
            continue;
        // "spring" alone is a page, "sale Popup" a pop-up.
        const std::string_view kind = words.size() > 1 ? words[1] : "Page";
        const std::optional<NewsFeedItemType> type = Parse<NewsFeedItemType>(kind);
        if (!type) Log::Warn("Newsfeed: Unexpected NewsFeedItemType: {0}, defaulting to Normal", kind);
        items.push_back({name, type.value_or(NewsFeedItemType::Page)});
    }
    return items;
}

// One item.

Routine NewsFeedManager::LoadItem(NewsFeedItemConfig* item) {
    // Comes first, because link and text need the number to judge their copies. Images do without
    // it.
    int version = 0;
    co_await LoadVersion(item->Name, &version);
    Vantle::RoutineRunner sideBySide;
    sideBySide.Start(LoadImage(item, std::nullopt));
    for (const StringTableLanguage language : LocalizedImageLanguages)
        sideBySide.Start(LoadImage(item, language));
    sideBySide.Start(LoadLink(item, version));
    // The routines move on only when stepped here, and they write into the item, so all must have
    // ended before this one goes on. They take turns and need no lock for _pixelsLeft.
    while (!sideBySide.IsIdle()) {
        co_await NextFrame();
        sideBySide.Step();
    }
    // After the link, since MarkUpLink asks whether there is one.
    co_await LoadText(item, version);
}

// A file with "5" gives 5. No answer at all gives -1, which lets any stored text pass. A 404 or an
// unreadable number gives 0, which any copy with a real version from 0 up satisfies.
Routine NewsFeedManager::LoadVersion(std::string itemName, int* version) {
    const std::string url = ItemUrl(itemName, "version.txt");
    NewsAnswer answer;
    co_await FetchNews(&answer, url);
    const std::optional<int> number = Common::ParseNumber<int>(answer.Body);
    *version = number.value_or(answer.Code == 0 ? -1 : 0);
    if (answer.Code == 0)
        Log::Warn("Newsfeed: Could not load remote version file for item {0}: {1}", itemName, answer.Error);
    else if (!number)
        Log::Warn("Newsfeed: Invalid contents of remote version file for item {0}", itemName);
}

Routine NewsFeedManager::LoadImage(NewsFeedItemConfig* item, Language language) {
    const std::string id = ImageId(item->Name, language);
    const std::string url =
        ItemUrl(item->Name, Format("image{0}.{1}", language ? "_" + Common::ToLower(NameOf(*language)) : "",
                                   Common::Platform::IsMobilePlatform() ? "pvr" : "jpg"));
    NewsAnswer head;
    // Asks for the headers alone, as the ETag is enough to tell whether the stored picture still
    // holds.
    co_await FetchNews(&head, url, 0, true);
    // Silent, because most items need not have a picture in each language.
    if (head.ETag.empty()) co_return;

    std::optional<NewsImage> image = CachedImage(id, url, head.ETag);
    if (!image) {
        // Goes before the download, so that a failed or oversized one leaves no old hash behind.
        NewsCache().ClearKey(NewsCategory, ImageMD5Key(id));
        NewsAnswer answer;
        co_await FetchNews(&answer, url, MaxImageSize);
        // After a failed request the body is empty, which both readers turn down.
        image = ReadNewsImage(answer.Body);
        if (!image)
            co_return Log::Warn("Newsfeed: Loading image for news feed item from url '{0}' failed: {1}", url,
                                answer.IsFound() ? "no picture of a usable size" : answer.Error);
        CacheImage(id, head.ETag, answer.Body);
    }
    const size_t pixels = size_t(image->Width) * image->Height;
    // Pictures of 2048 by 2048 have 4,194,304 pixels, so 16 of them use up MaxPixels. One that is
    // refused takes nothing, and a smaller one may still fit.
    if (pixels > _pixelsLeft) co_return Log::Warn("Newsfeed: There is no room left for {0}", url);
    _pixelsLeft -= pixels;
    if (language)
        item->LocalizedImages[*language] = *image;
    else
        item->DefaultImage = image;
}

Routine NewsFeedManager::LoadLink(NewsFeedItemConfig* item, int version) {
    const std::string id = item->Name + "-link", url = ItemUrl(item->Name, "link.txt");
    const std::optional<std::string> stored = CachedText(id, version);
    item->Link = stored.value_or("");
    // A stored empty link ends here too: it means that the item has none.
    if (stored) co_return;
    NewsAnswer answer;
    co_await FetchNews(&answer, url);
    if (answer.IsFailure())
        Log::Warn("Newsfeed: Loading Link for news feed item from url '{0}' failed: {1}", url, answer.Error);
    item->Link = Common::Trim(answer.Body);
    // After a 404 or a failure nothing is stored, and the next run asks again.
    if (answer.IsFound()) CacheText(id, version, item->Link);
}

Routine NewsFeedManager::LoadText(NewsFeedItemConfig* item, int version) {
    const std::string id = item->Name + "-text", url = ItemUrl(item->Name, "text.csv");
    std::optional<std::string> text = CachedText(id, version);
    if (!text) {
        NewsAnswer answer;
        co_await FetchNews(&answer, url);
        if (answer.IsFailure())
            Log::Warn("Newsfeed: Loading CSV for news feed item from url '{0}' failed: {1}", url,
                      answer.Error);
        // Leaves StringTableID empty, and the item stays in the feed without a text.
        if (!answer.IsFound()) co_return;
        // The marked-up text is what gets stored. A stored one must not pass through here again,
        // or each "[/url]" would gain a second "[c]".
        text = MarkUpLink(answer.Body, !item->Link.empty());
        CacheText(id, version, *text);
    }
    // "spring" becomes "NEWSFEED_SPRING".
    item->StringTableID = "NEWSFEED_" + Common::ToUpper(item->Name);
    item->LocalizedLanguages =
        StringTable::Instance()->AddTempStringTableAsset(item->StringTableID, Common::Trim(*text), true);
}

}  // namespace Veskaran::VantleCommon
