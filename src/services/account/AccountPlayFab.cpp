#include "services/account/AccountPlayFab.h"

#include <unistd.h>

#include "common/core/Platform.h"
#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "common/logging/LogService.h"
#include "common/text/Utf.h"
#include "localisation/StringTable.h"
#include "persistence/SaveGame.h"
#include "persistence/SaveGameDevicePrefs.h"
#include "persistence/SaveTroubles.h"
#include "services/backend/Secrets.h"
#include "services/playfab/EconomyModels.h"
#include "services/users/UserManager.h"
#include "services/users/UserStatsStores.h"
#include "shell/app/AppVersion.h"
#include "vantle/scene/SceneObject.h"

namespace Veskaran::VantleCommon {

namespace {

// Begins the keys of the accounts that the device has, one for each back-end.
constexpr std::string_view AccountOfDeviceKey = "DeviceAccount";

}  // namespace

Account::AccountOutcome AccountPlayFab::PlayFabErrorToOutcome(const PlayFabError& error) {
    using enum PlayFabErrorCode;
    switch (error.Error) {
        case AccountNotFound: return AccountOutcome::AccountNotFound;
        case AccountBanned: return AccountOutcome::PlayFabBanned;
        case InvalidEmailAddress: return AccountOutcome::InvalidEmailAddress;
        case EmailAddressNotAvailable: return AccountOutcome::EmailAddressNotAvailable;
        case InvalidPassword: return AccountOutcome::InvalidPassword;
        case AccountAlreadyLinked: return AccountOutcome::AccountAlreadyLinked;
        case UnknownError: return AccountOutcome::PlayFabUnknownError;
        case ServiceUnavailable: return AccountOutcome::PlayFabUnavailable;
        case InvalidEmailOrPassword: return AccountOutcome::InvalidEmailOrPassword;
        case TooManyAttempts: return AccountOutcome::TooManyAttempts;
        default: break;
    }
    if (error.ErrorDetails.contains("Email")) return AccountOutcome::InvalidEmailAddress;
    return error.ErrorDetails.contains("Password") ? AccountOutcome::InvalidPassword
                                                   : AccountOutcome::Failure;
}

void AccountPlayFab::OnWake() {
    _client = &SceneObject().AddComponent<PlayFabClient>();
    _client->TitleId = AppVersion::PlayFab::ActiveTitle().Id;
    _client->OnSessionEnd = [this] { RenewSession(); };
}

void AccountPlayFab::OnUpdate() {
    if (_isLoggedIn && _nextTitleDataUpdate && Time::UnscaledTime() >= *_nextTitleDataUpdate)
        UpdateTitleData();
}

// Signing in and out.

std::string AccountPlayFab::DeviceIdOf(const std::string& secret) const {
    return secret.empty() ? "" : Common::Format("{0}_{1}", Common::Platform::PlatformType(), secret);
}

void AccountPlayFab::Describe(PlayFab::TitleRequest& request) const {
    request.TitleId = _client->TitleId;
    request.InfoRequestParameters = {
        .GetUserAccountInfo = true,
        .GetPlayerProfile = true,
        .ProfileConstraints = {true, true, true, true},
        .GetUserData = true,
        .GetUserReadOnlyData = true,
        .UserReadOnlyDataKeys = {DeveloperEmailKey, ForceLoggingKey, StoreOffersKey},
        .GetTitleData = true};
}

void AccountPlayFab::Login(bool createAccount, Action onComplete, FailureAction onFailed) {
    OnLoginStart();
    LoginWithDeviceId(createAccount, onComplete, onFailed);
}

void AccountPlayFab::LoginWithDeviceId(bool createAccount, Action onComplete, FailureAction onFailed) {
    SendDeviceLogin(PlayFab::LoginWithCustomIDRequest{{}, UniqueDeviceId(), createAccount}, onComplete,
                    onFailed);
}

void AccountPlayFab::LoginWithCustomId(const std::string& id, bool createAccount, Action onComplete,
                                       FailureAction onFailed) {
    SendLogin(PlayFab::LoginWithCustomIDRequest{{}, id, createAccount}, onComplete, onFailed);
}

void AccountPlayFab::LoginWithPlayerId(uint64_t id, bool createAccount, Action onComplete,
                                       FailureAction onFailed) {
    LoginWithCustomId(Common::Format("{0}_{1:X}", Common::Platform::PlatformType(), id), createAccount,
                      onComplete, onFailed);
}

void AccountPlayFab::LoginWithEmail(const std::string& email, const std::string& pw, Action onComplete,
                                    FailureAction onFailed) {
    OnLoginStart();
    SendLogin(PlayFab::LoginWithEmailAddressRequest{{}, email, pw, UniqueDeviceId()}, onComplete, onFailed);
}

void AccountPlayFab::Logout() {
    _logins.Clear();
    _client->ForgetAllCredentials();
    OnLogout();
}

std::string AccountPlayFab::DeviceAccountKey() const {
    return std::string(AccountOfDeviceKey) + HashOfSecret(_client->Address()).substr(0, 16);
}

std::set<std::string> AccountPlayFab::DeviceAccounts() const {
    std::set<std::string> accounts;
    for (const auto& [key, id] : SaveGameDevicePrefs().TextsOf(SaveGameCategory::Account))
        if (key.starts_with(AccountOfDeviceKey)) accounts.insert(id);
    return accounts;
}

void AccountPlayFab::KeepDeviceAccount(const std::string& id) const {
    Secrets().OnOpened(id);
    SaveGame::DevicePrefs()->SetString(SaveGameCategory::Account, DeviceAccountKey(), id);
    NoteLooseness();
}

void AccountPlayFab::OnDeviceLinked() const {
    Secrets().OnLinked(Id);
    KeepDeviceAccount(Id);
}

void AccountPlayFab::NoteLooseness() const {
    SaveGameRuntime& device = *SaveGame::DevicePrefs();
    if (device.GetString(SaveGameCategory::Account, DeviceAccountKey()) == Id)
        device.SetBool(SaveGameCategory::Account, LooseAccountKey(), !_isRecoverable);
}

bool AccountPlayFab::HasDeviceAccount() const {
    const SaveGameRuntime& device = *SaveGame::DevicePrefs();
    return device.KeyExists(SaveGameCategory::Account, DeviceAccountKey()) &&
           !device.KeyExists(SaveGameCategory::Account, LostAccountKey());
}

bool AccountPlayFab::HasLooseAccount() const {
    return HasDeviceAccount() &&
           SaveGame::DevicePrefs()->GetBool(SaveGameCategory::Account, LooseAccountKey());
}

// A new account may also be one whose first answer got lost.
void AccountPlayFab::ReplaceLostAccount(const std::string& account, bool isInPlaceOfOther) const {
    constexpr auto Category = SaveGameCategory::Account;
    SaveGameRuntime& device = *SaveGame::DevicePrefs();
    const auto id = ParseBackendId(account);
    const std::string formerId = device.GetString(Category, DeviceAccountKey());
    const auto former = ParseBackendId(formerId);
    const bool isLost = isInPlaceOfOther || device.KeyExists(Category, LostAccountKey());
    if (isLost && id && former && id != former) {
        UserStatsPlayFab::Inherit(NetworkPlayerId(*former), NetworkPlayerId(*id));
        device.SetString(Category, DeviceAccountKey() + "Former", formerId);
    }
    device.ClearKey(Category, LostAccountKey());
}

void AccountPlayFab::RenewSession() { SendRenewal(PlayFab::LoginWithCustomIDRequest{{}, UniqueDeviceId()}); }

void AccountPlayFab::OnSessionRenewed(const PlayFab::LoginResult& result) {
    if (result.PlayFabId != Id) return Logout();
    SessionTicket = result.SessionTicket;
    _client->ContinueSession(SessionTicket);
}

void AccountPlayFab::OnRenewalFailed(const PlayFabError& error) {
    Log::Warn("The session has ended: {0}", error.ToString());
    if (NoteLoss(error)) Logout();
}

bool AccountPlayFab::NoteLoss(const PlayFabError& error) const {
    const bool isSignedOut = error.Error == PlayFabErrorCode::NotAllowed;
    const bool isGone = error.Error == PlayFabErrorCode::AccountNotFound;
    if (isSignedOut) {
        Secrets().OnSignedOut();
        SaveTroubles::End(SaveTrouble::SignedOut);  // whoever tries again reads it again
        SaveTroubles::Report(SaveTrouble::SignedOut);
    }
    if (isGone) Secrets().OnAccountGone();
    // A device that never had an account has lost none.
    if (isGone && SaveGame::DevicePrefs()->KeyExists(SaveGameCategory::Account, DeviceAccountKey())) {
        SaveGameRuntime& device = *SaveGame::DevicePrefs();
        device.SetBool(SaveGameCategory::Account, LostAccountKey(), true);
        // With an address the account may still be there, though the server has lost track of the device.
        const bool isLoose = device.GetBool(SaveGameCategory::Account, LooseAccountKey(), true);
        SaveTroubles::Report(isLoose ? SaveTrouble::AccountGone : SaveTrouble::DeviceForgotten);
        SaveTroubles::End(SaveTrouble::AccountDamaged);  // which says less
    }
    return isSignedOut || isGone;
}

void AccountPlayFab::OnPlayFabLogin(const PlayFab::LoginResult& result, const Action& onComplete,
                                    const FailureAction& onFailed) {
    const std::optional<uint64_t> id = ParseBackendId(result.PlayFabId);
    if (!id) return OnPlayFabLoginFailed({PlayFabErrorCode::UnknownError, "a malformed id"}, onFailed);
    if (result.IsDeviceSignedOut) Secrets().OnSignedOut();
    Id = result.PlayFabId;
    IdNumber = *id;
    SessionTicket = result.SessionTicket;
    _client->SetSessionTicket(SessionTicket);
    _isBanned = false;
    for (const SaveTrouble over :
         {SaveTrouble::AccountGone, SaveTrouble::DeviceForgotten, SaveTrouble::SignedOut})
        SaveTroubles::End(over);
    if (result.InfoResultPayload) TakePayload(*result.InfoResultPayload);
    _isRecoverable = !EmailAddress.empty() || !UserName.empty();
    NoteLooseness();
    if (result.NewlyCreated) OnNewAccount();
    RegisterForPush();
    OnLogin();
    if (onComplete) onComplete();
}

void AccountPlayFab::OnLogin() {
    if (DisplayName.empty())
        SetPlayfabDisplayName(StringTable::Text("UI_PLAYER") + std::to_string(1000 + IdNumber % 9000));
    AccountCommon::OnLogin();
}

void AccountPlayFab::TakePayload(const PlayFab::GetPlayerCombinedInfoResultPayload& payload) {
    _titleData = payload.TitleData;
    if (payload.UserReadOnlyData) _userReadOnlyData = *payload.UserReadOnlyData;
    if (payload.UserData) _userPlayerData = *payload.UserData;
    DeveloperEmailAddress = GetUserReadonlyData<std::string>(DeveloperEmailKey);
    if (payload.AccountInfo) TakeAccountInfo(*payload.AccountInfo);
    if (const auto& profile = payload.PlayerProfile) {
        DisplayName = profile->DisplayName;
        if (profile->TotalValueToDateInUSD)
            TotalValueToDateUSD = float(*profile->TotalValueToDateInUSD) * 0.01f;
    }
    UpdateTitleData();
}

void AccountPlayFab::TakeAccountInfo(const PlayFab::UserAccountInfo& info) {
    using enum Common::PlatformType;
    DateCreated = info.Created;
    UserName = info.Username;
    if (info.TitleInfo) AvatarUrl = info.TitleInfo->AvatarUrl;
    if (info.PrivateInfo) EmailAddress = info.PrivateInfo->Email;
    const Common::PlatformType platform = Common::Platform::PlatformType();
    if (platform == Steam && info.SteamInfo) PlatformAccountId = info.SteamInfo->SteamId;
    if (platform == iOS && info.GameCenterInfo) PlatformAccountId = info.GameCenterInfo->GameCenterId;
    if (platform == Android && info.GoogleInfo) PlatformAccountId = info.GoogleInfo->GoogleId;
}

void AccountPlayFab::OnPlayFabLoginFailed(const PlayFabError& error, const FailureAction& onFailed) {
    const AccountOutcome outcome = PlayFabErrorToOutcome(error);
    if (outcome == AccountOutcome::PlayFabBanned) _isBanned = true;
    NoteLoss(error);
    OnLoginFailed(outcome, NameOf(error.Error));
    if (onFailed) onFailed(outcome);
}

// Changes of the account.

void AccountPlayFab::OnChangeFailed(const PlayFabError& error, const FailureAction& onFailed) {
    Log::Error("{0}", error.ToString());
    if (onFailed) onFailed(PlayFabErrorToOutcome(error));
}

void AccountPlayFab::LinkWithDeviceId(bool force, Action onComplete, FailureAction onFailed) {
    DeviceSecrets secrets = Secrets();
    secrets.MakeReadyFor(Id);
    LinkWithCustomId(
        DeviceIdOf(secrets.Present()), force && secrets.AreKept(),
        [=, this] {
            OnDeviceLinked();
            if (onComplete) onComplete();
        },
        onFailed);
}

void AccountPlayFab::LinkWithCustomId(const std::string& id, bool force, Action onComplete,
                                      FailureAction onFailed) {
    SendChange(PlayFab::LinkCustomIDRequest{id, force}, onComplete, onFailed);
}

void AccountPlayFab::LinkWithEmail(const std::string& email, const std::string& pw, Action onComplete,
                                   FailureAction onFailed) {
    SendChange(PlayFab::AddUsernamePasswordRequest{email, pw, Id, UniqueDeviceId()}, onComplete, onFailed);
}

void AccountPlayFab::CreateWithEmail(const std::string& email, const std::string& pw, Action onComplete,
                                     FailureAction onFailed) {
    PlayFab::RegisterPlayFabUserRequest request{{}, email, pw};
    Describe(request);
    SendChange(request, onComplete, onFailed);
}

void AccountPlayFab::ResetPassword(const std::string& email, Action onComplete, FailureAction onFailed) {
    SendChange(PlayFab::SendAccountRecoveryEmailRequest{{_client->TitleId}, email}, onComplete, onFailed);
}

void AccountPlayFab::SetPlayfabDisplayName(const std::string& name) {
    std::u16string letters = Common::ToUtf16(name).substr(0, MaxDisplayNameLength);
    const bool endsInHalfALetter = !letters.empty() && (letters.back() & 0xFC00) == 0xD800;
    if (endsInHalfALetter) letters.pop_back();
    if (letters.size() < MinDisplayNameLength) letters.resize(MinDisplayNameLength, u'_');
    if (Common::ToUtf8(letters) == DisplayName) return;
    DisplayName = Common::ToUtf8(letters);
    PlayFabClient::Call(this, PlayFab::UpdateUserTitleDisplayNameRequest{DisplayName},
                        [this](const auto& result) { DisplayName = result.DisplayName; });
}

void AccountPlayFab::RegisterForPush() {
    if (_pushToken.empty() || Id.empty() || _isPushRegistered) return;
    const PlayFab::AndroidDevicePushNotificationRegistrationRequest request{
        _pushToken, Common::Platform::IsDebug(), "Push notifications registered successfully"};
    PlayFabClient::Call(
        this, request, [this](const auto&) { _isPushRegistered = true; },
        [](const PlayFabError& error) { Log::Error("PlayFab: API error: {0}", error.ToString()); });
}

// Data.

std::string AccountPlayFab::FindData(DataKind kind, const std::string& key) const {
    if (kind == DataKind::Title) return _titleData.contains(key) ? _titleData.at(key) : "";
    const PlayFab::UserDataRecords& records = kind == DataKind::Player ? _userPlayerData : _userReadOnlyData;
    return records.contains(key) ? records.at(key).Value : "";
}

void AccountPlayFab::UpdateTitleData() {
    _nextTitleDataUpdate = Time::UnscaledTime() + TitleDataMinutesBetweenUpdate * 60;
    RefreshTitleData();
}

void AccountPlayFab::RefreshTitleData(const Keys& keys) {
    PlayFabClient::Call(this, PlayFab::GetTitleDataRequest{keys}, [this](const auto& result) {
        for (const auto& [key, value] : result.Data) _titleData[key] = value;
    });
}

void AccountPlayFab::RefreshUserPlayerData(const Keys& keys) {
    PlayFabClient::Call(this, PlayFab::GetUserDataRequest{keys}, [this](const auto& result) {
        for (const auto& [key, record] : result.Data) _userPlayerData[key] = record;
    });
}

void AccountPlayFab::SetUserPlayerData(const std::string& key, Common::MemberValue value) {
    PlayFabClient::Call(this, PlayFab::UpdateUserDataRequest{{{key, Common::ToJson(value)}}, "Public"},
                        [this, key](const auto&) { RefreshUserPlayerData({key}); });
}

void AccountPlayFab::SetAccountStats(const std::map<std::string, int>& stats) {
    PlayFab::UpdatePlayerStatisticsRequest request;
    for (const auto& [name, value] : stats) request.Statistics.push_back({name, value});
    PlayFabClient::Call(this, request);
}

void AccountPlayFab::GetContentDownloadUrl(const std::string& path, TextAction onResult,
                                           TextAction onFailed) {
    PlayFabClient::Call(
        this, PlayFab::GetContentDownloadUrlRequest{path, "GET"},
        [onResult](const auto& result) {
            if (onResult) onResult(result.URL);
        },
        [onFailed](const PlayFabError& error) {
            if (onFailed) onFailed(error.ToString());
        });
}

void AccountPlayFab::ExecuteCloudScript(const std::string& functionName, TextAction onResult,
                                        TextAction onFailed) {
    PlayFabClient::Call(
        this, PlayFab::ExecuteCloudScriptRequest{functionName, "{}", GetCloudScriptRevisionId()},
        [onResult](const auto& result) { onResult(result.FunctionResult); },
        [onFailed](const PlayFabError& error) { onFailed(error.ToString()); });
}

void AccountPlayFab::SetupForceLogging() {
    constexpr int64_t MemoryForLogging = int64_t(1536) << 20;
    std::optional<bool> enable = TryGetUserReadonlyData<bool>(ForceLoggingKey);
    if (!enable && Common::Platform::IsMobilePlatform())
        enable = int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) >= MemoryForLogging;
    Log::Flush();
    if (enable) Common::LogService::SetEnableLogging(*enable);
}

// The platforms.

void AccountXbox::OnLogin() {
    if (DisplayName.empty()) SetPlayfabDisplayName(UserDefault().GetUnsanitizedName());
    AccountPlayFab::OnLogin();
}

void AccountPS4::LoginUser(const User& user, bool createAccount, Action onComplete, FailureAction onFailed) {
    OnLoginStart();
    LoginWithPlayerId(uint64_t(user.NetworkPlayerId()), createAccount, onComplete, onFailed);
}

void AccountPS4::OnLogin() {
    if (const User* user = UserManager::Current().CurrentUser()) SetPlayfabDisplayName(user->Name());
    AccountPlayFab::OnLogin();
}

}  // namespace Veskaran::VantleCommon
