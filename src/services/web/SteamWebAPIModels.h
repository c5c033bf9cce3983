/*
 * Plain records that hold the decoded answers of the shop and of its item, player and account
 * services. Where records nest, a container holds an optional result, which holds lists or further
 * parts, so a reader steps inward and tests each optional before using it. Numbers, flags and
 * texts start at zero, false or empty, except InventoryResponse::success, and a default looks the
 * same as a sent value that equals it. A record is declared before the one that holds it, because
 * an optional member needs its type complete.
 */
#pragma once

#include "common/saving/JsonConverters.h"

// The answers of the shop's web services, one record for each JSON object.
namespace Veskaran::VantleCommon::SteamWebAPIModels {

// The three systems have types of their own although the fields agree, so the compiler refuses to
// assign the requirements of one to another.
struct PcRequirements {
    std::string Minimum;

    SAVED_RECORD(PcRequirements)
};

struct MacRequirements {
    std::string Minimum;

    SAVED_RECORD(MacRequirements)
};

struct LinuxRequirements {
    std::string Minimum;

    SAVED_RECORD(LinuxRequirements)
};

struct Sub {
    // Text, like the entries of Data::Packages, so the two compare without a conversion.
    std::string Packageid;
    std::string PercentSavingsText;
    int PercentSavings = 0;
    std::string OptionText;
    std::string OptionDescription;
    std::string CanGetFreeLicense;
    bool IsFreeLicense = false;
    int PriceInCentsWithDiscount = 0;

    SAVED_RECORD(Sub)
};

struct PackageGroup {
    std::string Name;
    std::string Title;
    std::string Description;
    std::string SelectionText;
    std::string SaveText;
    int DisplayType = 0;
    // Text and not a bool: "false" is a non-empty string too, so a test has to look at the
    // content.
    std::string IsRecurringSubscription;
    std::vector<Sub> Subs;

    SAVED_RECORD(PackageGroup)
};

// All three false is also the state of a new record. Data keeps this part optional, so that an
// absent one stays distinct from one that names no system.
struct Platforms {
    bool Windows = false;
    bool Mac = false;
    bool Linux = false;

    SAVED_RECORD(Platforms)
};

struct Metacritic {
    int Score = 0;
    std::string Url;

    SAVED_RECORD(Metacritic)
};

struct Category {
    int Id = 0;
    std::string Description;

    SAVED_RECORD(Category)
};

struct Genre {
    std::string Id;
    std::string Description;

    SAVED_RECORD(Genre)
};

struct Screenshot {
    int Id = 0;
    std::string PathThumbnail;
    std::string PathFull;

    SAVED_RECORD(Screenshot)
};

struct Webm {
    std::string Resolution480;
    std::string Max;

    SAVED_RECORD(Webm)
};

struct Movie {
    int Id = 0;
    std::string Name;
    std::string Thumbnail;
    // The type is qualified because the member has its name. A plain Webm would mean first the
    // struct and then the member within one class, which C++ doesn't allow. Data does the same for
    // its optional parts.
    std::optional<SteamWebAPIModels::Webm> Webm;
    bool Highlight = false;

    SAVED_RECORD(Movie)
};

struct Recommendations {
    int Total = 0;

    SAVED_RECORD(Recommendations)
};

struct ReleaseDate {
    bool ComingSoon = false;
    // Text, so comparing two of them orders by character and not by time: "9 May" sorts after "10
    // May".
    std::string Date;

    SAVED_RECORD(ReleaseDate)
};

struct SupportInfo {
    std::string Url;
    std::string Email;

    SAVED_RECORD(SupportInfo)
};

struct PriceOverview {
    std::string Currency;
    int Initial = 0;
    int Final = 0;
    // Text, while both prices are numbers. Code that works out the cut itself must rule out an
    // Initial of 0 before dividing: from 2000 to 1500 it is (2000 - 1500) * 100 / 2000 = 25.
    std::string DiscountPercent;

    SAVED_RECORD(PriceOverview)
};

struct Data {
    std::string Type;
    std::string Name;
    int SteamAppid = 0;
    int RequiredAge = 0;
    bool IsFree = false;
    std::vector<int> Dlc;
    std::string DetailedDescription;
    std::string AboutTheGame;
    std::string SupportedLanguages;
    std::string HeaderImage;
    std::string Website;
    // The optional parts of this record need a test before use. Its lists don't, since a loop over
    // an empty vector simply runs zero times.
    std::optional<SteamWebAPIModels::PcRequirements> PcRequirements;
    std::optional<SteamWebAPIModels::MacRequirements> MacRequirements;
    std::optional<SteamWebAPIModels::LinuxRequirements> LinuxRequirements;
    std::vector<std::string> Developers;
    std::vector<std::string> Publishers;
    std::vector<std::string> Packages;
    std::vector<PackageGroup> PackageGroups;
    std::optional<SteamWebAPIModels::Platforms> Platforms;
    std::optional<SteamWebAPIModels::Metacritic> Metacritic;
    std::vector<Category> Categories;
    std::vector<Genre> Genres;
    std::vector<Screenshot> Screenshots;
    std::vector<Movie> Movies;
    std::optional<SteamWebAPIModels::Recommendations> Recommendations;
    std::optional<SteamWebAPIModels::ReleaseDate> ReleaseDate;
    std::optional<SteamWebAPIModels::SupportInfo> SupportInfo;
    std::string Background;
    std::optional<SteamWebAPIModels::PriceOverview> PriceOverview;

    SAVED_RECORD(Data)
};

// Nothing ties the flag to the part beside it, so test Success and Data both before reading
// through Data.
struct AppDetailsContainer {
    bool Success = false;
    std::optional<SteamWebAPIModels::Data> Data;

    SAVED_RECORD(AppDetailsContainer)
};

// One whole number for each of 27 currency codes. With GetPrice a caller meets three cases: -1 for
// an unknown code, 0 for a price that is zero or was never set, and otherwise the price. Rule out
// -1 before adding or showing the result, or it enters the sum as if it were a price.
struct AssetPrices {
    int USD = 0, GBP = 0, EUR = 0, RUB = 0, BRL = 0, JPY = 0, NOK = 0, IDR = 0, MYR = 0, PHP = 0, SGD = 0,
        THB = 0, VND = 0, KRW = 0, TRY = 0, UAH = 0, MXN = 0, CAD = 0, AUD = 0, NZD = 0, CNY = 0, TWD = 0,
        HKD = 0, INR = 0, AED = 0, SAR = 0, ZAR = 0;

    // -1 for a code that is none of these.
    int GetPrice(std::string_view currency) const;

    SAVED_RECORD(AssetPrices)
};

struct AssetClass {
    std::string Name;
    std::string Value;

    SAVED_RECORD(AssetClass)
};

struct Asset {
    // Empty means no prices at all, which differs from an AssetPrices whose fields are all 0.
    std::optional<AssetPrices> Prices;
    std::string Name;
    std::string Date;
    // A list of pairs and not a map: a name can occur twice, and a lookup has to walk the list.
    std::vector<AssetClass> Class;
    std::string Classid;
    std::vector<std::string> Tags;
    // 64 bits wide, as in AssetTagIds. An int ends at 2,147,483,647, so don't pass these ids
    // through one.
    std::vector<int64_t> TagIds;

    SAVED_RECORD(Asset)
};

struct AssetTags {
    std::string Cosmetics;
    std::string Tools;
    std::string Weapons;
    std::string Taunts;
    std::string Bundles;
    std::string Limited;
    std::string New;
    std::string Maps;
    std::string Halloween;

    SAVED_RECORD(AssetTags)
};

// AssetTags has nine fields as well, but nothing here links Tag0 to the first of them, so don't
// rely on a shared order.
struct AssetTagIds {
    int64_t Tag0 = 0;
    int64_t Tag1 = 0;
    int64_t Tag2 = 0;
    int64_t Tag3 = 0;
    int64_t Tag4 = 0;
    int64_t Tag5 = 0;
    int64_t Tag6 = 0;
    int64_t Tag7 = 0;
    int64_t Tag8 = 0;

    SAVED_RECORD(AssetTagIds)
};

struct AssetPriceResult {
    bool Success = false;
    std::vector<Asset> Assets;
    std::optional<AssetTags> Tags;
    std::optional<AssetTagIds> TagIds;

    SAVED_RECORD(AssetPriceResult)
};

struct AssetPriceResultContainer {
    std::optional<AssetPriceResult> Result;
    // Stands beside Result and not within it, so it can be read while Result is empty.
    std::string ErrorMessage;

    SAVED_RECORD(AssetPriceResultContainer)
};

struct InventoryResultItem {
    // Ids kept as text keep every digit. A number above 2^53 = 9,007,199,254,740,992 can change
    // when JSON numbers pass through a double.
    std::string ItemId;
    std::string SteamId;
    std::string AccountCreatedDate;
    std::string OriginalItemId;
    int ItemDefId = 0;
    int AppId = 0;
    int Position = 0;
    int Quantity = 0;
    std::string TransId;
    std::string State;
    std::string Origin;
    std::string Price;
    std::string StateChangedTimestamp;
    std::string Acquired;
    std::string AccountIdGrantor;

    std::string ToString() const;

    SAVED_RECORD(InventoryResultItem)
};

struct GetInventoryResult {
    // Not a vector like the other lists, so the items are reached through the converter and can't
    // be looped over directly here.
    Common::JsonStringDeserializeConverter Items;  // a list of InventoryResultItem

    SAVED_RECORD(GetInventoryResult)
};

struct GetInventoryResultContainer {
    std::optional<GetInventoryResult> Result;

    SAVED_RECORD(GetInventoryResultContainer)
};

struct PlayerSummary {
    std::string SteamId;
    int ProfileVisibility = 0;
    int ProfileState = 0;
    std::string Nickname;
    Common::UnixTimeJsonConverter LastLoggedOffDate;
    int CommentPermission = 0;
    std::string ProfileUrl;
    std::string AvatarUrl;
    std::string AvatarMediumUrl;
    std::string AvatarFullUrl;
    int UserStatus = 0;
    std::string RealName;
    std::string PrimaryGroupId;
    Common::UnixTimeJsonConverter AccountCreatedDate;
    std::string CountryCode;
    std::string StateCode;
    int CityCode = 0;
    std::string PlayingGameName;
    std::string PlayingGameId;

    SAVED_RECORD(PlayerSummary)
};

struct PlayerSummaryResult {
    std::vector<PlayerSummary> Players;

    SAVED_RECORD(PlayerSummaryResult)
};

struct PlayerSummaryResultContainer {
    std::optional<PlayerSummaryResult> Result;

    SAVED_RECORD(PlayerSummaryResultContainer)
};

struct UserInfo {
    std::string State;
    std::string Country;
    std::string Currency;
    std::string Status;

    SAVED_RECORD(UserInfo)
};

struct UserInfoResponse {
    std::string Result;
    std::optional<SteamWebAPIModels::UserInfo> UserInfo;

    // Compares exactly and by case, so "ok" and the empty default both count as failure. It
    // doesn't look at UserInfo, which needs its own test.
    bool Success() const { return Result == "OK"; }

    SAVED_RECORD(UserInfoResponse)
};

struct UserInfoContainer {
    std::optional<UserInfoResponse> Response;
    std::string ErrorMessage;

    SAVED_RECORD(UserInfoContainer)
};

struct UserStat {
    std::string Name;
    int Value = 0;

    SAVED_RECORD(UserStat)
};

struct UserStatAchievement {
    std::string Name;
    // An int and not a bool, so compare it with 0: in C++ a value of 2 isn't equal to true.
    int Achieved = 0;

    SAVED_RECORD(UserStatAchievement)
};

struct UserStatsForGameResult {
    std::string SteamId;
    std::string GameName;
    std::vector<UserStat> Stats;
    std::vector<UserStatAchievement> Achievements;

    SAVED_RECORD(UserStatsForGameResult)
};

struct UserStatsForGameResultContainer {
    std::optional<UserStatsForGameResult> Result;

    SAVED_RECORD(UserStatsForGameResultContainer)
};

struct InventoryResponse {
    // Starts true, unlike the other success flags here, so on its own it doesn't prove that an
    // answer filled the record. Look at error and item_json too.
    bool success = true;
    std::string error;
    std::string item_json;

    SAVED_RECORD(InventoryResponse)
};

struct InventoryResult {
    std::optional<InventoryResponse> response;

    SAVED_RECORD(InventoryResult)
};

// The flags are independent: success can be true while session_verified is false, so a caller that
// cares about the session has to read the second one.
struct VacResponse {
    bool success = false;
    bool session_verified = false;

    SAVED_RECORD(VacResponse)
};

struct VacResult {
    std::optional<VacResponse> response;

    SAVED_RECORD(VacResult)
};

struct ReportCheatingResponse {
    std::string steamid;
    std::string reportid;
    // 0 is also the value of a new record. Whether ReportCheatingResult::response is set tells an
    // answer of 0 from no answer.
    int suspicionlevel = 0;

    SAVED_RECORD(ReportCheatingResponse)
};

struct ReportCheatingResult {
    std::optional<ReportCheatingResponse> response;

    SAVED_RECORD(ReportCheatingResult)
};

// Has neither a flag nor an error text, so only an empty response or an empty steamid can show
// that nothing came back.
struct RequestBanResponse {
    std::string steamid;

    SAVED_RECORD(RequestBanResponse)
};

struct RequestBanResult {
    std::optional<RequestBanResponse> response;

    SAVED_RECORD(RequestBanResult)
};

}  // namespace Veskaran::VantleCommon::SteamWebAPIModels
