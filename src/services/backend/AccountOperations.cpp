#include "common/text/Format.h"
#include "common/text/LetterCase.h"
#include "common/text/Text.h"
#include "common/text/Utf.h"
#include "common/util/ListExtensions.h"
#include "common/util/WebAddress.h"
#include "services/backend/BackendCall.h"
#include "services/playfab/ScriptModels.h"
#include "services/users/UserStatKey.h"

namespace Veskaran::VantleCommon {

namespace Accounts {
namespace {

using namespace PlayFab;
using enum PlayFabErrorCode;
using Keys = std::vector<std::string>;

constexpr int QueueTimeSeconds = 3600;
constexpr size_t MinPasswordLength = 8, MaxPasswordLength = 200, MaxEmailLength = 254;
constexpr size_t MinSharedSecretLength = 32;  // longer than any platform's name with a player's public id
constexpr size_t MaxKeyLength = 100, MaxValueLength = 10'000;
constexpr int MaxKeys = 100;
constexpr int MaxDevices = 500;  // some systems get a new id with each start, and each is a device
constexpr int64_t MaxUserDataBytes = 64 << 10;
constexpr size_t RecoveryPasswordLength = 20;
constexpr int64_t CorrectionSeconds = 7 * 24 * 3600;

// Data.

template <class Map>
Map Only(const Keys& keys, Map all) {
    if (!keys.empty())
        std::erase_if(all, [&](const auto& entry) { return !Common::Contains(keys, entry.first); });
    return all;
}

GetTitleDataResult GetTitleData(BackendCall& call, const GetTitleDataRequest& request) {
    std::map<int64_t, std::vector<int64_t>> waitsByVersion;
    for (auto rows = call.Data.Query("SELECT version, seconds FROM queue_times WHERE time > ? AND time <= ? "
                                     "ORDER BY time DESC LIMIT 200",
                                     call.Now.Seconds - QueueTimeSeconds, call.Now.Seconds);
         rows.Next();)
        waitsByVersion[rows.Number(0)].push_back(rows.Number(1));
    std::map<std::string, std::string> data = call.Operator.TitleData;
    for (auto& [version, waits] : waitsByVersion) {
        std::ranges::sort(waits);
        const std::map<std::string, int64_t> estimate{{"NetworkVersionIdHash", version},
                                                      {"WaitTime", waits[waits.size() / 2]}};
        data[Common::Format("PublicQueueData-{0}", version)] = Common::ToJson(estimate);
    }
    return {Only(request.Keys, data)};
}

GetUserDataResult GetUserData(BackendCall& call, const GetUserDataRequest& request) {
    UserDataRecords records;
    for (auto rows = call.Data.Query(
             "SELECT key, value, updated, permission FROM user_data WHERE account = ?", call.Player);
         rows.Next();)
        records[rows.Text(0)] = {rows.Text(1), {rows.Number(2)}, rows.Text(3)};
    return {Only(request.Keys, records)};
}

EmptyResult UpdateUserData(BackendCall& call, const UpdateUserDataRequest& request) {
    // Checked before anything is written, since all other calls wait meanwhile.
    Require(std::ssize(request.Data) <= MaxKeys, LimitExceeded, "too many keys");
    for (const auto& [key, value] : request.Data) {
        Require(key.size() <= MaxKeyLength && value.size() <= MaxValueLength, LimitExceeded, "too much data");
        call.Data.Run("REPLACE INTO user_data VALUES (?, ?, ?, ?, ?)", call.Player, key, value,
                      request.Permission == "Public" ? "Public" : "Private", call.Now.Seconds);
    }
    Require(call.Data.Number("SELECT count(*) FROM user_data WHERE account = ?", call.Player) <= MaxKeys,
            LimitExceeded, "too many keys");
    Require(call.Data.Number("SELECT sum(length(CAST(value AS BLOB))) FROM user_data WHERE account = ?",
                             call.Player) <= MaxUserDataBytes,
            LimitExceeded, "too much data");
    return {};
}

UserDataRecords ReadOnlyData(BackendCall& call) {
    UserDataRecords records;
    if (const auto given = call.Operator.ReadOnlyData.find(call.IdText(call.Player));
        given != call.Operator.ReadOnlyData.end())
        for (const auto& [key, value] : given->second) records[key].Value = value;
    std::map<std::string, StoreOffer> offers;
    for (auto rows = call.Data.Query("SELECT entry, expiry FROM offers WHERE account = ?", call.Player);
         rows.Next();)
        if (const UtcTime end{rows.Number(1)}; !call.IsObsolete(end)) offers[rows.Text(0)] = {end};
    if (!offers.empty()) records["StoreOffers"].Value = Common::ToJson(offers);
    return records;
}

GetPlayerStatisticsResult GetPlayerStatistics(BackendCall& call, const GetPlayerStatisticsRequest&) {
    GetPlayerStatisticsResult result;
    for (auto rows = call.Data.Query("SELECT name, value FROM statistics WHERE account = ?", call.Player);
         rows.Next();)
        result.Statistics.push_back({rows.Text(0), int(rows.Number(1))});
    return result;
}

EmptyResult UpdatePlayerStatistics(BackendCall& call, const UpdatePlayerStatisticsRequest& request) {
    call.KeepClaim(request.Claim);
    std::optional<int> queueVersion, queueLength;
    for (const auto& [name, value, before] : request.Statistics) {
        if (name == "LastQueueNetworkVersionIdHash")
            queueVersion = value;
        else if (name == "LastQueueLength")
            queueLength = value;
        else
            Require(name == "LastQueueAgeMins" || Parse<UserStatKey>(name) > UserStatKey::None, NotFound,
                    "no such statistic");
        int64_t sum = value;
        if (before && value > *before)
            sum += call.Data.Number("SELECT value FROM statistics WHERE account = ? AND name = ?",
                                    call.Player, name) -
                   *before;
        call.Data.Run("REPLACE INTO statistics VALUES (?, ?, ?)", call.Player, name,
                      std::min<int64_t>(sum, INT32_MAX));
    }
    const bool isCredible = queueLength >= 0 && queueLength <= QueueTimeSeconds;
    if (queueVersion && isCredible)
        call.Data.Run("REPLACE INTO queue_times VALUES (?, ?, ?, ?)", call.Player, *queueVersion,
                      *queueLength, call.Now.Seconds);
    return {};
}

UpdateUserTitleDisplayNameResult UpdateDisplayName(BackendCall& call,
                                                   const UpdateUserTitleDisplayNameRequest& request) {
    const std::u16string letters = Common::ToUtf16(request.DisplayName);
    Require(letters.size() >= 3 && letters.size() <= 25 && std::ranges::min(letters) >= u' ', InvalidRequest,
            "a name has 3 to 25 characters");
    call.Data.Run("UPDATE accounts SET name = ? WHERE id = ?", request.DisplayName, call.Player);
    return {request.DisplayName};
}

// Signing in.

// The answer has every part that was asked for, even if it is empty. Otherwise the client would keep that of
// the account before.
LoginResult SignIn(BackendCall& call, const TitleRequest& request, bool isNew) {
    call.RequireNotBanned();
    // The time never goes back: a wrong clock mustn't undo that the account was used on a second day.
    call.Data.Run("UPDATE accounts SET seen = max(seen, ?) WHERE id = ?", call.Now.Seconds, call.Player);
    LoginResult result{call.IdText(call.Player), call.IssueTicket(BackendCall::Session), isNew};
    if (!request.InfoRequestParameters) return result;
    auto account =
        call.Data.Query("SELECT created, username, email, name FROM accounts WHERE id = ?", call.Player);
    account.Next();
    result.InfoResultPayload = {
        UserAccountInfo{{account.Number(0)},
                        account.Text(1),
                        UserTitleInfo{},
                        UserPrivateAccountInfo{account.Text(2)},
                        UserPlatformInfo{},
                        UserPlatformInfo{},
                        UserPlatformInfo{}},
        PlayerProfileModel{account.Text(3), 0}, GetTitleData(call, {}).Data, GetUserData(call, {}).Data,
        Only(request.InfoRequestParameters->UserReadOnlyDataKeys, ReadOnlyData(call))};
    return result;
}

void CountNewAccount(BackendCall& call) {
    Require(!call.Settings.IsShared || call.Allows(call.Limits.NewAccounts, call.Sender), TooManyAttempts,
            "too many new accounts from one place");
}

void CreateAccount(BackendCall& call) {
    call.Player = call.NewId();
    call.Data.Run("INSERT INTO accounts (id, created) VALUES (?, ?)", call.Player, call.Now.Seconds);
}

std::string DeviceHash(const BackendCall& call, const char* kind, const std::string& id) {
    Require(id.size() >= (call.Settings.IsShared ? MinSharedSecretLength : 1), InvalidRequest,
            "this id could be guessed");
    return HashOfSecret(kind + id);
}

int64_t AccountOfDevice(BackendCall& call, const std::string& hash) {
    return call.Data.Number("SELECT account FROM devices WHERE secret = ?", hash);
}

// A secret that was signed out is refused for good, in case somebody else has it. The device gets a new one.
void RequireNotSignedOut(BackendCall& call, const std::string& hash) {
    Require(!call.Data.Run("SELECT 1 FROM devices WHERE secret = ? AND account = 0", hash), NotAllowed,
            "the device has been signed out");
}

// Links the device to the account, which keeps those that were seen last. A device that was seen in the
// future has that time from a wrong clock, and goes first.
EmptyResult LinkDevice(BackendCall& call, const std::string& hash, bool force) {
    RequireNotSignedOut(call, hash);
    const int64_t owner = AccountOfDevice(call, hash);
    Require(force || owner == 0 || owner == call.Player, AccountAlreadyLinked,
            "the device has another account");
    call.Data.Run("REPLACE INTO devices VALUES (?, ?, ?)", hash, call.Player, call.Now.Seconds);
    call.Data.Run(
        "DELETE FROM devices WHERE secret IN (SELECT secret FROM devices WHERE account = ?1 "
        "ORDER BY secret = ?2 DESC, seen > ?3, seen DESC LIMIT -1 OFFSET ?4)",
        call.Player, hash, call.Now.Seconds, MaxDevices);
    return {};
}

template <class Request>
LoginResult SignInDevice(BackendCall& call, const Request& request, const char* kind, const std::string& id) {
    const std::string hash = DeviceHash(call, kind, id);
    call.Player = AccountOfDevice(call, hash);
    const bool isNew = call.Player == 0;
    if (isNew) {
        // A device that was signed out gets no new account, or its player would think that everything is
        // gone. He signs in by e-mail.
        RequireNotSignedOut(call, hash);
        Require(request.CreateAccount, AccountNotFound, "the device has no account");
        CountNewAccount(call);
        CreateAccount(call);
    }
    LinkDevice(call, hash, false);
    return SignIn(call, request, isNew);
}

LoginResult LoginWithCustomID(BackendCall& call, const LoginWithCustomIDRequest& request) {
    return SignInDevice(call, request, "custom:", request.CustomId);
}

LoginResult LoginWithAndroidDeviceID(BackendCall& call, const LoginWithAndroidDeviceIDRequest& request) {
    return SignInDevice(call, request, "android:", request.AndroidDeviceId);
}

EmptyResult LinkCustomID(BackendCall& call, const LinkCustomIDRequest& request) {
    return LinkDevice(call, DeviceHash(call, "custom:", request.CustomId), request.ForceLink);
}

EmptyResult LinkAndroidDeviceID(BackendCall& call, const LinkAndroidDeviceIDRequest& request) {
    return LinkDevice(call, DeviceHash(call, "android:", request.AndroidDeviceId), request.ForceLink);
}

// Checks the form of an address, and returns it in small letters, as it is stored.
std::string CheckedEmail(const std::string& email) {
    const size_t at = email.find('@'), dot = email.rfind('.');
    const bool hasParts = at != email.npos && at > 0 && at == email.rfind('@') && dot != email.npos &&
                          dot > at + 1 && dot + 1 < email.size();
    const bool hasBlanks = std::ranges::any_of(email, [](unsigned char letter) { return letter <= ' '; });
    Require(hasParts && !hasBlanks && email.size() <= MaxEmailLength, InvalidEmailAddress,
            "a malformed address");
    return Common::ToLower(email);
}

bool IsDeviceOf(BackendCall& call, int64_t account, const std::string& id) {
    const auto isKnownAs = [&](const char* kind) {
        return AccountOfDevice(call, HashOfSecret(kind + id)) == account;
    };
    return isKnownAs("custom:") || isKnownAs("android:");
}

bool IsSignedOut(BackendCall& call, const std::string& id) {
    return call.Data.Run("SELECT 1 FROM devices WHERE secret IN (?, ?) AND account = 0",
                         HashOfSecret("custom:" + id), HashOfSecret("android:" + id));
}

// The account that the address opens. If a mailed password was taken at an address, it opens the account for
// another month after it has been replaced, since a thief may have replaced it. Any other former address may
// have been mistyped, and be somebody else's.
int64_t AccountOfEmail(BackendCall& call, const std::string& email) {
    return call.Data.Number("SELECT id FROM accounts WHERE email = ?1 OR proven_email = ?1", email);
}

// The e-mail and password of an account can be replaced in the week after they were set, or after a mailed
// password was taken, and only if it has a single device. Later a thief could use the device to lock its
// owner out.
bool MayCorrectCredentials(BackendCall& call, const std::string& device) {
    return IsDeviceOf(call, call.Player, device) &&
           call.Data.Number("SELECT count(*) FROM devices WHERE account = ?", call.Player) == 1 &&
           call.Data.Run("SELECT 1 FROM accounts WHERE id = ? AND secured BETWEEN ? AND ?", call.Player,
                         call.Now.Seconds - CorrectionSeconds, call.Now.Seconds);
}

void SetCredentials(BackendCall& call, const std::string& givenEmail, const std::string& password,
                    const std::string& userName, const std::string& device) {
    const std::string email = CheckedEmail(givenEmail);
    const size_t length = Common::ToUtf16(password).size();
    Require(length >= MinPasswordLength && length <= MaxPasswordLength, InvalidPassword,
            "a password has 8 to 200 characters");
    Require(userName.size() <= MaxKeyLength, InvalidUsername, "the name is too long");
    Require(!call.Data.Run("SELECT 1 FROM accounts WHERE id = ? AND email IS NOT NULL", call.Player) ||
                MayCorrectCredentials(call, device),
            AccountAlreadyLinked, "the account has an address");
    const int64_t owner = AccountOfEmail(call, email);
    Require(owner == 0 || owner == call.Player, EmailAddressNotAvailable, "the address is taken");
    // A password that was mailed to the former address no longer opens the account.
    call.Data.Run("DELETE FROM tickets WHERE account = ? AND kind = ?", call.Player, BackendCall::Recovery);
    call.Data.Run(
        "UPDATE accounts SET secured = iif(email IS NULL, ?, secured), email = ?, password = ?, "
        "username = ? WHERE id = ?",
        call.Now.Seconds, email, call.Passwords.HashOf(password), userName, call.Player);
}

// Whether the account already has this e-mail and password. A client who got no answer asks again, and that
// is no mistake.
bool HasCredentials(BackendCall& call, const std::string& givenEmail, const std::string& password) {
    const std::string email = CheckedEmail(givenEmail);
    auto account = call.Data.Query("SELECT id, password FROM accounts WHERE email = ?", email);
    if (!account.Next()) return false;
    const bool mayAsk = call.Player == 0 || call.Player == account.Number(0);
    return mayAsk && call.Allows(call.Limits.PasswordAttempts, email + " " + call.Sender) &&
           call.Passwords.IsPasswordOf(account.Text(1), password);
}

// Attempts with a taken address count as well, or anybody could test many addresses.
EmptyResult RegisterUser(BackendCall& call, const RegisterPlayFabUserRequest& request) {
    CountNewAccount(call);
    if (HasCredentials(call, request.Email, request.Password)) return {};
    CreateAccount(call);
    SetCredentials(call, request.Email, request.Password, "", "");
    return {};
}

// Limited, since the answer tells whether an address has an account.
EmptyResult AddUsernamePassword(BackendCall& call, const AddUsernamePasswordRequest& request) {
    Require(call.Allows(call.Limits.NewEmails, call.IdText(call.Player)), TooManyAttempts,
            "try again tomorrow");
    if (HasCredentials(call, request.Email, request.Password)) return {};
    SetCredentials(call, request.Email, request.Password, request.Username, request.CustomId);
    return {};
}

// Anybody can have a password mailed to somebody else, so the old one stays valid until the mailed one is
// used.
EmptyResult SendAccountRecoveryEmail(BackendCall& call, const SendAccountRecoveryEmailRequest& request) {
    Require(call.Operator.RecoveryMail.has_value(), ServiceUnavailable, "this back-end sends no mail");
    const std::string email = CheckedEmail(request.Email);
    Require(call.Allows(call.Limits.RecoveryMails, call.Sender), TooManyAttempts,
            "too many mails for one place");
    call.Player = AccountOfEmail(call, email);
    Require(call.Player != 0, AccountNotFound, "the address has no account");
    call.ClearDeadTickets(BackendCall::Recovery);
    Require(call.Allows(call.Limits.MailsToOne, email), TooManyAttempts, "mails have been sent already");

    const std::string password = NewSecret().substr(0, RecoveryPasswordLength);
    call.Data.Run("INSERT INTO tickets VALUES (?, ?, ?, ?)", HashOfSecret(password), BackendCall::Recovery,
                  call.Player, call.Now.Seconds + BackendCall::LifetimeOf(BackendCall::Recovery));
    call.Outbox = Mail{
        call.Operator.RecoveryMail->FromAddress,
        email,
        "",
        "Quorvel",
        "Sign in within an hour with this password, and it becomes yours. Until then the old one holds.\n"
        "Melde dich binnen einer Stunde mit diesem Passwort an, dann ist es deines. Bis dahin gilt das "
        "alte.\n\n" +
            password + "\n",
        std::nullopt};
    return {};
}

// Replaces the password by a mailed one, if it is right. Somebody who knew the old one may have signed in on
// his own device, or given the account another e-mail. So all devices are signed out, and the e-mail is the
// one to which the password was sent.
bool TakeMailedPassword(BackendCall& call, const std::string& email, const std::string& password) {
    if (call.HolderOf(BackendCall::Recovery, password) != call.Player) return false;
    call.Data.Run(
        "UPDATE accounts SET password = ?1, secured = ?2, email = ?3, "
        "proven_email = coalesce(proven_email, ?3) WHERE id = ?4",
        call.Passwords.HashOf(password), call.Now.Seconds, email, call.Player);
    call.Data.Run("DELETE FROM tickets WHERE account = ?", call.Player);
    call.Data.Run("UPDATE devices SET account = 0 WHERE account = ?", call.Player);
    return true;
}

// Wrong guesses are counted for each sender. A device that already has the account is counted by itself, so
// that a stranger's guesses don't lock its player out. Signing in by a device's secret isn't limited, since
// that can't be guessed.
LoginResult LoginWithEmailAddress(BackendCall& call, const LoginWithEmailAddressRequest& request) {
    const std::string email = CheckedEmail(request.Email);
    call.Player = AccountOfEmail(call, email);
    const bool exists = call.Player != 0;
    const bool isKnown = exists && IsDeviceOf(call, call.Player, request.CustomId);
    Require(isKnown || call.Allows(call.Limits.FailedSignIns, call.Sender), TooManyAttempts,
            "try again in some minutes");
    Require(call.Allows(call.Limits.PasswordAttempts,
                        email + " " + (isKnown ? HashOfSecret(request.CustomId) : call.Sender)),
            TooManyAttempts, "try again in some minutes");
    auto account = call.Data.Query("SELECT password FROM accounts WHERE id = ?", call.Player);
    // An address without an account takes just as long, so that the time doesn't tell.
    static const std::string nobodys = HashOfPassword(NewSecret());
    const std::string stored = account.Next() ? account.Text(0) : nobodys;
    const std::string pasted(Common::Trim(request.Password));
    const bool isRight = call.Passwords.IsPasswordOf(stored, request.Password) ||
                         (pasted != request.Password && call.Passwords.IsPasswordOf(stored, pasted));
    Require(exists && (isRight || TakeMailedPassword(call, email, pasted)), InvalidEmailOrPassword,
            "wrong address or password");
    if (!isKnown) call.Limits.FailedSignIns.GiveBack(call.Sender);
    LoginResult result = SignIn(call, request, false);
    result.IsDeviceSignedOut = IsSignedOut(call, request.CustomId);
    return result;
}

// Rooms.

GetRoomTokenResult GetRoomToken(BackendCall& call, const GetRoomTokenRequest&) {
    return {call.Rooms.Issue(call.Player, call.Now)};
}

template <class Request>
GameServerResult FindGameServer(BackendCall& call, const Request&) {
    Require(call.Operator.GameServer.has_value(), ServiceUnavailable, "there is no game server");
    GameServerResult server = *call.Operator.GameServer;
    server.Ticket = GetRoomToken(call, {}).Token;
    return server;
}

GetContentDownloadUrlResult GetContentDownloadUrl(BackendCall& call,
                                                  const GetContentDownloadUrlRequest& request) {
    Require(!call.Operator.ContentAddress.empty(), ServiceUnavailable, "this back-end has no content");
    std::string address = call.Operator.ContentAddress;
    for (const std::string_view name : Common::Split(request.Key, '/')) {
        if (!address.ends_with('/')) address += '/';
        address += Common::EscapeHttpURL(name);
    }
    return {address};
}

template <class Request>
EmptyResult NotOffered(BackendCall&, const Request&) {
    throw PlayFabError{ServiceUnavailable, "this back-end doesn't offer that"};
}

}  // namespace
}  // namespace Accounts

BackendOperations AccountOperations() {
    using namespace Accounts;
    return OperationsOf(&LoginWithCustomID, &LoginWithAndroidDeviceID, &LoginWithEmailAddress, &RegisterUser,
                        &AddUsernamePassword, &LinkCustomID, &LinkAndroidDeviceID, &UpdateDisplayName,
                        &GetTitleData, &GetUserData, &UpdateUserData, &GetPlayerStatistics,
                        &UpdatePlayerStatistics, &GetRoomToken, &FindGameServer<StartGameRequest>,
                        &FindGameServer<MatchmakeRequest>, &SendAccountRecoveryEmail, &GetContentDownloadUrl,
                        &NotOffered<LinkGoogleAccountRequest>,
                        &NotOffered<AndroidDevicePushNotificationRegistrationRequest>);
}

}  // namespace Veskaran::VantleCommon
