#pragma once

#include "common/core/Platform.h"
#include "services/web/RestService.h"
#include "services/web/SteamWebAPIModels.h"

namespace Veskaran::VantleCommon {

// The requests that the game's own web service understands. Members without a value aren't sent.
struct RequestGetUserInfo {
    std::optional<std::string> SteamId;
    std::string Operation = "getuserinfo";
    SAVED_RECORD(RequestGetUserInfo)
};

struct RequestGetAssetPrices {
    std::optional<std::string> AppId, Currency{};
    std::string Operation = "getassetprices";
    SAVED_RECORD(RequestGetAssetPrices)
};

struct RequestAnalytics {
    std::string Operation = "analytics";
    std::optional<std::string> MajorVersion, BuildGitBranch, UserId, DeviceName, DeviceId, Platform;

    SAVED_RECORD(RequestAnalytics)
};

struct RequestBrawlHouseRules {
    std::string Operation = "brawlhouserules";
    Common::PlatformType Platform = Common::PlatformType::DRMFree;
    bool PublicRelease = false;

    SAVED_RECORD(RequestBrawlHouseRules)
};

// The game's own web service, at the setting "WebAPIURL".
class RestServiceQuorvel : public RestService {
public:
    RestServiceQuorvel();

    void GetUserInfo(const RequestGetUserInfo& request,
                     Callback<SteamWebAPIModels::UserInfoContainer> callback, Action onFailed = {}) const;
    void GetAssetPrices(const RequestGetAssetPrices& request,
                        Callback<SteamWebAPIModels::AssetPriceResultContainer> callback,
                        Action onFailed = {}) const;
};

// The shop's services, by the settings "SteamWebAPIURL", "SteamStoreURL" and "Steam.AppId". The publisher's
// key isn't kept, and only goes by HTTPS or to this machine.
class RestServiceSteam : public RestService {
public:
    using Text = const std::string&;

    RestServiceSteam();

    std::string AppID;
    std::string StoreURL;

    // At most ten.
    void AddItem(Text key, Text steamId, Text itemdefId, int quantity,
                 Callback<SteamWebAPIModels::InventoryResult> callback) const;
    void GetInventory(Text key, Text steamId,
                      Callback<SteamWebAPIModels::GetInventoryResultContainer> callback) const;
    void GetItemDefinition(Text key, Text steamId, Text itemdef,
                           Callback<SteamWebAPIModels::InventoryResult> callback) const;
    void GetPlayerSummary(Text key, Text steamId,
                          Callback<SteamWebAPIModels::PlayerSummaryResultContainer> callback) const;
    void GetUserStats(Text key, Text steamId,
                      Callback<SteamWebAPIModels::UserStatsForGameResultContainer> callback) const;
    void ReportPlayerCheating(Text key, Text steamId,
                              Callback<SteamWebAPIModels::ReportCheatingResult> callback) const;
    void GetCheatingReports(Text key, Text steamId, bool showReports, bool showBans,
                            Callback<SteamWebAPIModels::VacResult> callback) const;
    void GetAllCheatingReports(Text key, bool showReports, bool showBans,
                               Callback<SteamWebAPIModels::VacResult> callback) const;
    void RequestPlayerGameBan(Text key, Text steamId, Text reportId, int durationSeconds, Text desc,
                              Callback<SteamWebAPIModels::RequestBanResult> callback) const;
    // The container is empty when the answer has nothing of that product, or can't be read.
    void GetAppDetails(Text appId, Text filters, Text countryCode,
                       Callback<SteamWebAPIModels::AppDetailsContainer> callback, Action onFailed = {}) const;
    // Begins to send a record as JSON.
    std::unique_ptr<WebRequest> Post(Text api, Common::MemberValue model) const;

private:
    // Empty where the key would travel in the clear, so that the request fails.
    std::string ApiUrl(Text api) const;
    WebRequest::Options Query(Text api, const WebRequest::Fields& query) const {
        return {ApiUrl(api) + "?" + WebRequest::Encode(query)};
    }
    WebRequest::Options Form(Text api, const WebRequest::Fields& form) const {
        return WebRequest::PostForm(ApiUrl(api), form);
    }
};

}  // namespace Veskaran::VantleCommon
