#include "services/web/RestServices.h"

#include "services/playfab/PlayFabError.h"
#include "services/web/KeyedMembers.h"
#include "services/web/SteamManager.h"
#include "shell/app/BuildInfo.h"

namespace Veskaran::VantleCommon {

namespace Models = SteamWebAPIModels;

namespace {

const char* AsDigit(bool value) { return value ? "1" : "0"; }

}  // namespace

KEYED_MEMBERS(RequestGetUserInfo, "steamid, operation", SteamId, Operation)
KEYED_MEMBERS(RequestGetAssetPrices, "appid, currency, operation", AppId, Currency, Operation)
KEYED_MEMBERS(RequestAnalytics,
              "operation, major_version, build_git_branch, user_id, device_name, device_id, platform",
              Operation, MajorVersion, BuildGitBranch, UserId, DeviceName, DeviceId, Platform)
KEYED_MEMBERS(RequestBrawlHouseRules, "operation, platform, public_release", Operation, Platform,
              PublicRelease)

RestServiceQuorvel::RestServiceQuorvel() : RestService(BuildSetting("WebAPIURL")) {}

void RestServiceQuorvel::GetUserInfo(const RequestGetUserInfo& request,
                                     Callback<Models::UserInfoContainer> callback, Action onFailed) const {
    ServerApiJsonCall(request, callback, onFailed);
}

void RestServiceQuorvel::GetAssetPrices(const RequestGetAssetPrices& request,
                                        Callback<Models::AssetPriceResultContainer> callback,
                                        Action onFailed) const {
    ServerApiJsonCall(request, callback, onFailed);
}

RestServiceSteam::RestServiceSteam()
    : RestService(BuildSetting("SteamWebAPIURL")),
      AppID(SteamManager::AppId()),
      StoreURL(BuildSetting("SteamStoreURL")) {}

std::string RestServiceSteam::ApiUrl(Text api) const {
    return WebRequest::IsPrivateRoute(WebAPIServerURL) ? WebAPIServerURL + "/" + api : "";
}

std::unique_ptr<WebRequest> RestServiceSteam::Post(Text api, Common::MemberValue model) const {
    return std::make_unique<WebRequest>(WebRequest::PostJson(ApiUrl(api), Common::ToJson(model)));
}

void RestServiceSteam::AddItem(Text key, Text steamId, Text itemdefId, int quantity,
                               Callback<Models::InventoryResult> callback) const {
    WebRequest::Fields form{{"appid", AppID}};
    for (int i = 0; i < std::min(quantity, 10); ++i)
        form.emplace_back("itemdefid[" + std::to_string(i) + "]", itemdefId);
    form.insert(form.end(), {{"steamid", steamId}, {"key", key}});
    ApiCall(Form("IInventoryService/AddItem/v1", form), callback);
}

void RestServiceSteam::GetInventory(Text key, Text steamId,
                                    Callback<Models::GetInventoryResultContainer> callback) const {
    ApiCall(
        Query("IInventoryService/GetInventory/v1", {{"appid", AppID}, {"steamid", steamId}, {"key", key}}),
        callback);
}

void RestServiceSteam::GetItemDefinition(Text key, Text steamId, Text itemdef,
                                         Callback<Models::InventoryResult> callback) const {
    ApiCall(Query("IInventoryService/GetItemDefs/v1", {{"appid", AppID},
                                                       {"modifiedsince", ""},
                                                       {"itemdefid", itemdef},
                                                       {"workshopids", ""},
                                                       {"steamid", steamId},
                                                       {"key", key}}),
            callback);
}

void RestServiceSteam::GetPlayerSummary(Text key, Text steamId,
                                        Callback<Models::PlayerSummaryResultContainer> callback) const {
    ApiCall(Query("ISteamUser/GetPlayerSummaries/v0002", {{"key", key}, {"steamids", steamId}}), callback);
}

void RestServiceSteam::GetUserStats(Text key, Text steamId,
                                    Callback<Models::UserStatsForGameResultContainer> callback) const {
    ApiCall(Query("ISteamUserStats/GetUserStatsForGame/v2",
                  {{"key", key}, {"steamid", steamId}, {"appid", AppID}}),
            callback);
}

void RestServiceSteam::ReportPlayerCheating(Text key, Text steamId,
                                            Callback<Models::ReportCheatingResult> callback) const {
    ApiCall(Form("ICheatReportingService/ReportPlayerCheating/v1",
                 {{"appid", AppID}, {"steamid", steamId}, {"key", key}}),
            callback);
}

void RestServiceSteam::GetCheatingReports(Text key, Text steamId, bool showReports, bool showBans,
                                          Callback<Models::VacResult> callback) const {
    ApiCall(Query("ICheatReportingService/GetCheatingReports/v1", {{"appid", AppID},
                                                                   {"steamid", steamId},
                                                                   {"key", key},
                                                                   {"includereports", AsDigit(showReports)},
                                                                   {"includebans", AsDigit(showBans)}}),
            callback);
}

void RestServiceSteam::GetAllCheatingReports(Text key, bool showReports, bool showBans,
                                             Callback<Models::VacResult> callback) const {
    ApiCall(Query("ICheatReportingService/GetCheatingReports/v1", {{"appid", AppID},
                                                                   {"key", key},
                                                                   {"includereports", AsDigit(showReports)},
                                                                   {"includebans", AsDigit(showBans)}}),
            callback);
}

void RestServiceSteam::RequestPlayerGameBan(Text key, Text steamId, Text reportId, int durationSeconds,
                                            Text desc, Callback<Models::RequestBanResult> callback) const {
    ApiCall(Form("ICheatReportingService/RequestPlayerGameBan/v1",
                 {{"appid", AppID},
                  {"steamid", steamId},
                  {"key", key},
                  {"reportid", reportId},
                  {"cheatdescription", desc},
                  {"duration", std::to_string(durationSeconds)}}),
            callback);
}

void RestServiceSteam::GetAppDetails(Text appId, Text filters, Text countryCode,
                                     Callback<Models::AppDetailsContainer> callback, Action onFailed) const {
    const auto onText = [=](const std::string& text) {
        if (!callback) return;
        auto products = ParseJson<std::map<std::string, Models::AppDetailsContainer>>(text);
        if (!products && onFailed) onFailed();
        callback(text, products ? (*products)[appId] : Models::AppDetailsContainer());
    };
    Send({StoreURL + "/api/appdetails?" +
          WebRequest::Encode({{"appids", appId}, {"filters", filters}, {"cc", countryCode}})},
         onText, onFailed);
}

}  // namespace Veskaran::VantleCommon
