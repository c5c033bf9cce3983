#include "services/web/SteamWebAPIModels.h"

#include "common/text/Format.h"
#include "services/web/KeyedMembers.h"

namespace Veskaran::VantleCommon::SteamWebAPIModels {

KEYED_MEMBERS(PcRequirements, "minimum", Minimum)
KEYED_MEMBERS(MacRequirements, "minimum", Minimum)
KEYED_MEMBERS(LinuxRequirements, "minimum", Minimum)
KEYED_MEMBERS(Sub,
              "packageid, percent_savings_text, percent_savings, option_text, option_description, "
              "can_get_free_license, is_free_license, price_in_cents_with_discount",
              Packageid, PercentSavingsText, PercentSavings, OptionText, OptionDescription, CanGetFreeLicense,
              IsFreeLicense, PriceInCentsWithDiscount)
KEYED_MEMBERS(
    PackageGroup,
    "name, title, description, selection_text, save_text, display_type, is_recurring_subscription, subs",
    Name, Title, Description, SelectionText, SaveText, DisplayType, IsRecurringSubscription, Subs)
KEYED_MEMBERS(Platforms, "windows, mac, linux", Windows, Mac, Linux)
KEYED_MEMBERS(Metacritic, "score, url", Score, Url)
KEYED_MEMBERS(Category, "id, description", Id, Description)
KEYED_MEMBERS(Genre, "id, description", Id, Description)
KEYED_MEMBERS(Screenshot, "id, path_thumbnail, path_full", Id, PathThumbnail, PathFull)
KEYED_MEMBERS(Webm, "480, max", Resolution480, Max)
KEYED_MEMBERS(Movie, "id, name, thumbnail, webm, highlight", Id, Name, Thumbnail, Webm, Highlight)
KEYED_MEMBERS(Recommendations, "total", Total)
KEYED_MEMBERS(ReleaseDate, "coming_soon, date", ComingSoon, Date)
KEYED_MEMBERS(SupportInfo, "url, email", Url, Email)
KEYED_MEMBERS(PriceOverview, "currency, initial, final, discount_percent", Currency, Initial, Final,
              DiscountPercent)
KEYED_MEMBERS(
    Data,
    "type, name, steam_appid, required_age, is_free, dlc, detailed_description, about_the_game, "
    "supported_languages, header_image, website, pc_requirements, mac_requirements, linux_requirements, "
    "developers, publishers, packages, package_groups, platforms, metacritic, categories, genres, "
    "screenshots, movies, recommendations, release_date, support_info, background, price_overview",
    Type, Name, SteamAppid, RequiredAge, IsFree, Dlc, DetailedDescription, AboutTheGame, SupportedLanguages,
    HeaderImage, Website, PcRequirements, MacRequirements, LinuxRequirements, Developers, Publishers,
    Packages, PackageGroups, Platforms, Metacritic, Categories, Genres, Screenshots, Movies, Recommendations,
    ReleaseDate, SupportInfo, Background, PriceOverview)
KEYED_MEMBERS(AppDetailsContainer, "success, data", Success, Data)
SAVED_MEMBERS(AssetPrices, USD, GBP, EUR, RUB, BRL, JPY, NOK, IDR, MYR, PHP, SGD, THB, VND, KRW, TRY, UAH,
              MXN, CAD, AUD, NZD, CNY, TWD, HKD, INR, AED, SAR, ZAR)
KEYED_MEMBERS(AssetClass, "name, value", Name, Value)
KEYED_MEMBERS(Asset, "prices, name, date, class, classid, tags, tag_ids", Prices, Name, Date, Class, Classid,
              Tags, TagIds)
SAVED_MEMBERS(AssetTags, Cosmetics, Tools, Weapons, Taunts, Bundles, Limited, New, Maps, Halloween)
KEYED_MEMBERS(AssetTagIds, "0, 1, 2, 3, 4, 5, 6, 7, 8", Tag0, Tag1, Tag2, Tag3, Tag4, Tag5, Tag6, Tag7, Tag8)
KEYED_MEMBERS(AssetPriceResult, "success, assets, tags, tag_ids", Success, Assets, Tags, TagIds)
KEYED_MEMBERS(AssetPriceResultContainer, "result, errorMessage", Result, ErrorMessage)
KEYED_MEMBERS(InventoryResultItem,
              "itemid, accountid, Timestamp, originalitemid, itemdefid, appid, position, quantity, transid, "
              "state, origin, price, state_changed_timestamp, acquired, accountid_grantor",
              ItemId, SteamId, AccountCreatedDate, OriginalItemId, ItemDefId, AppId, Position, Quantity,
              TransId, State, Origin, Price, StateChangedTimestamp, Acquired, AccountIdGrantor)
KEYED_MEMBERS(GetInventoryResult, "item_json", Items)
KEYED_MEMBERS(GetInventoryResultContainer, "response", Result)
KEYED_MEMBERS(PlayerSummary,
              "steamid, communityvisibilitystate, profilestate, personaname, lastlogoff, commentpermission, "
              "profileurl, avatar, avatarmedium, avatarfull, personastate, realname, primaryclanid, "
              "timecreated, loccountrycode, locstatecode, loccityid, gameextrainfo, gameid",
              SteamId, ProfileVisibility, ProfileState, Nickname, LastLoggedOffDate, CommentPermission,
              ProfileUrl, AvatarUrl, AvatarMediumUrl, AvatarFullUrl, UserStatus, RealName, PrimaryGroupId,
              AccountCreatedDate, CountryCode, StateCode, CityCode, PlayingGameName, PlayingGameId)
KEYED_MEMBERS(PlayerSummaryResult, "players", Players)
KEYED_MEMBERS(PlayerSummaryResultContainer, "response", Result)
KEYED_MEMBERS(UserInfo, "state, country, currency, status", State, Country, Currency, Status)
KEYED_MEMBERS(UserInfoResponse, "result, params", Result, UserInfo)
KEYED_MEMBERS(UserInfoContainer, "response, errorMessage", Response, ErrorMessage)
KEYED_MEMBERS(UserStat, "name, value", Name, Value)
KEYED_MEMBERS(UserStatAchievement, "name, achieved", Name, Achieved)
KEYED_MEMBERS(UserStatsForGameResult, "steamID, gameName, stats, achievements", SteamId, GameName, Stats,
              Achievements)
KEYED_MEMBERS(UserStatsForGameResultContainer, "playerstats", Result)
SAVED_MEMBERS(InventoryResponse, success, error, item_json)
SAVED_MEMBERS(InventoryResult, response)
SAVED_MEMBERS(VacResponse, success, session_verified)
SAVED_MEMBERS(VacResult, response)
SAVED_MEMBERS(ReportCheatingResponse, steamid, reportid, suspicionlevel)
SAVED_MEMBERS(ReportCheatingResult, response)
SAVED_MEMBERS(RequestBanResponse, steamid)
SAVED_MEMBERS(RequestBanResult, response)

int AssetPrices::GetPrice(std::string_view currency) const {
    const Common::MemberList members = Common::MembersOf(*this);
    const Common::MemberList::Member* price = members.Find(currency);
    return price ? *static_cast<const int*>(price->Address) : -1;
}

std::string InventoryResultItem::ToString() const {
    return Common::Format("{0} : type {1}, from {2}", ItemId, ItemDefId, Origin);
}

}  // namespace Veskaran::VantleCommon::SteamWebAPIModels
