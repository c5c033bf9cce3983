/*
 * Describes the calls to the back-end as plain records. A request carries its call's name in
 * Operation and the type of its answer in Result, so code that sends one can work from the type
 * alone. A login may ask for player data through InfoRequestParameters and finds it in
 * InfoResultPayload. Requests built on TitleRequest go without a ticket. An optional member tells
 * a part that is absent from one that is empty.
 */
#pragma once

#include "services/playfab/PlayFabError.h"
#include "services/playfab/UtcTime.h"

// Requests and results of the back-end about accounts, their data and their statistics.
namespace Veskaran::VantleCommon::PlayFab {

// Doesn't hold its own name, which is the key in UserDataRecords.
struct UserDataRecord {
    std::string Value{};
    UtcTime LastUpdated{};
    std::string Permission{};

    SAVED_RECORD(UserDataRecord)
};

using UserDataRecords = std::map<std::string, UserDataRecord>;

// Goes along with GetPlayerProfile as ProfileConstraints. All start as false, so a caller has to
// name what it wants to see.
struct PlayerProfileViewConstraints {
    bool ShowAvatarUrl = false;
    bool ShowBannedUntil = false;
    bool ShowDisplayName = false;
    bool ShowTotalValueToDateInUsd = false;

    SAVED_RECORD(PlayerProfileViewConstraints)
};

// Each flag has its part in GetPlayerCombinedInfoResultPayload: GetUserAccountInfo goes with
// AccountInfo, GetPlayerProfile with PlayerProfile, and so on. As it starts out, it asks for
// nothing.
struct GetPlayerCombinedInfoRequestParams {
    bool GetUserAccountInfo = false;
    bool GetPlayerProfile = false;
    PlayerProfileViewConstraints ProfileConstraints{};
    bool GetUserData = false;
    bool GetUserReadOnlyData = false;
    // Belongs to GetUserReadOnlyData. The other data have no such list here.
    std::vector<std::string> UserReadOnlyDataKeys{};
    bool GetTitleData = false;

    SAVED_RECORD(GetPlayerCombinedInfoRequestParams)
};

struct UserTitleInfo {
    std::string AvatarUrl{};

    SAVED_RECORD(UserTitleInfo)
};

struct UserPrivateAccountInfo {
    std::string Email{};

    SAVED_RECORD(UserPrivateAccountInfo)
};

// The id that one of these services has for the player.
struct UserPlatformInfo {
    std::string SteamId{};
    std::string GameCenterId{};
    std::string GoogleId{};

    SAVED_RECORD(UserPlatformInfo)
};

struct UserAccountInfo {
    UtcTime Created{};
    std::string Username{};
    std::optional<UserTitleInfo> TitleInfo{};
    std::optional<UserPrivateAccountInfo> PrivateInfo{};
    // The three share one type, so read the id that fits the member: SteamId from SteamInfo,
    // GoogleId from GoogleInfo.
    std::optional<UserPlatformInfo> SteamInfo{};
    std::optional<UserPlatformInfo> GameCenterInfo{};
    std::optional<UserPlatformInfo> GoogleInfo{};

    SAVED_RECORD(UserAccountInfo)
};

struct PlayerProfileModel {
    std::string DisplayName{};
    // 1999 stands for 19.99 dollars. Unset means that the amount isn't known, which is not the
    // same as 0.
    std::optional<uint32_t> TotalValueToDateInUSD{};  // in cents

    SAVED_RECORD(PlayerProfileModel)
};

struct GetPlayerCombinedInfoResultPayload {
    std::optional<UserAccountInfo> AccountInfo{};
    std::optional<PlayerProfileModel> PlayerProfile{};
    // A plain map, so here, unlike in the two below, absent and empty look alike.
    std::map<std::string, std::string> TitleData{};
    std::optional<UserDataRecords> UserData{};
    std::optional<UserDataRecords> UserReadOnlyData{};

    SAVED_RECORD(GetPlayerCombinedInfoResultPayload)
};

struct LoginResult {
    std::string PlayFabId{};
    std::string SessionTicket{};
    bool NewlyCreated = false;
    std::optional<GetPlayerCombinedInfoResultPayload> InfoResultPayload{};
    bool IsDeviceSignedOut = false;  // a password has signed in, and the device's own id does so no more

    SAVED_RECORD(LoginResult)
};

// The common part of all requests without a ticket.
struct TitleRequest {
    std::string TitleId{};
    // Left unset, the request asks for no player data.
    std::optional<GetPlayerCombinedInfoRequestParams> InfoRequestParameters{};

    SAVED_RECORD(TitleRequest)
};

struct LoginWithCustomIDRequest : TitleRequest {
    static constexpr const char* Operation = "LoginWithCustomID";
    using Result = LoginResult;

    std::string CustomId{};
    // Has to be switched on for a new account. NewlyCreated in the result tells whether one was
    // made.
    bool CreateAccount = false;

    // Both logins by device have an Id, so a template can fill in either without knowing the
    // member's name. It is a reference, and writing to it changes the request.
    std::string& Id() { return CustomId; }

    SAVED_RECORD(LoginWithCustomIDRequest)
};

struct LoginWithAndroidDeviceIDRequest : TitleRequest {
    static constexpr const char* Operation = "LoginWithAndroidDeviceID";
    using Result = LoginResult;

    std::string AndroidDeviceId{};
    std::string OS{};
    std::string AndroidDevice{};
    bool CreateAccount = false;

    std::string& Id() { return AndroidDeviceId; }

    SAVED_RECORD(LoginWithAndroidDeviceIDRequest)
};

// Has no CreateAccount: a new account with a password comes from RegisterPlayFabUserRequest.
struct LoginWithEmailAddressRequest : TitleRequest {
    static constexpr const char* Operation = "LoginWithEmailAddress";
    using Result = LoginResult;

    std::string Email{};
    std::string Password{};
    std::string CustomId{};  // the device's, which may have the account already

    SAVED_RECORD(LoginWithEmailAddressRequest)
};

// Its result is no LoginResult, so the session ticket has to come from a login afterwards.
struct RegisterPlayFabUserRequest : TitleRequest {
    static constexpr const char* Operation = "RegisterPlayFabUser";
    using Result = EmptyResult;

    std::string Email{};
    std::string Password{};
    // This record has no user name to send, which fits the false it starts with.
    bool RequireBothUsernameAndEmail = false;

    SAVED_RECORD(RegisterPlayFabUserRequest)
};

struct SendAccountRecoveryEmailRequest : TitleRequest {
    static constexpr const char* Operation = "SendAccountRecoveryEmail";
    using Result = EmptyResult;

    std::string Email{};

    SAVED_RECORD(SendAccountRecoveryEmailRequest)
};

// Unlike the registration it is no TitleRequest: it concerns the account that is signed in
// already.
struct AddUsernamePasswordRequest {
    static constexpr const char* Operation = "AddUsernamePassword";
    using Result = EmptyResult;

    std::string Email{};
    std::string Password{};
    std::string Username{};
    std::string CustomId{};  // the device's: while no other has the account, it may also change them

    SAVED_RECORD(AddUsernamePasswordRequest)
};

// The counterpart of LoginWithCustomIDRequest, which can present the id once it is linked.
struct LinkCustomIDRequest {
    static constexpr const char* Operation = "LinkCustomID";
    using Result = EmptyResult;

    std::string CustomId{};
    bool ForceLink = false;

    SAVED_RECORD(LinkCustomIDRequest)
};

// Describes the device with the same three members as LoginWithAndroidDeviceIDRequest.
struct LinkAndroidDeviceIDRequest {
    static constexpr const char* Operation = "LinkAndroidDeviceID";
    using Result = EmptyResult;

    std::string AndroidDeviceId{};
    std::string OS{};
    std::string AndroidDevice{};
    bool ForceLink = false;

    SAVED_RECORD(LinkAndroidDeviceIDRequest)
};

struct LinkGoogleAccountRequest {
    static constexpr const char* Operation = "LinkGoogleAccount";
    using Result = EmptyResult;

    // Google lets such a code be exchanged once, so another attempt needs a new one.
    std::string ServerAuthCode{};
    bool ForceLink = false;

    SAVED_RECORD(LinkGoogleAccountRequest)
};

struct AndroidDevicePushNotificationRegistrationRequest {
    static constexpr const char* Operation = "AndroidDevicePushNotificationRegistration";
    using Result = EmptyResult;

    std::string DeviceToken{};
    bool SendPushNotificationConfirmation = false;
    // Of use only with SendPushNotificationConfirmation.
    std::string ConfirmationMessage{};

    SAVED_RECORD(AndroidDevicePushNotificationRegistrationRequest)
};

// The name comes back in the answer, so a caller can take it from here rather than from its
// request.
struct UpdateUserTitleDisplayNameResult {
    std::string DisplayName{};

    SAVED_RECORD(UpdateUserTitleDisplayNameResult)
};

struct UpdateUserTitleDisplayNameRequest {
    static constexpr const char* Operation = "UpdateUserTitleDisplayName";
    using Result = UpdateUserTitleDisplayNameResult;

    std::string DisplayName{};

    SAVED_RECORD(UpdateUserTitleDisplayNameRequest)
};

struct GetTitleDataResult {
    std::map<std::string, std::string> Data{};

    SAVED_RECORD(GetTitleDataResult)
};

struct GetTitleDataRequest {
    static constexpr const char* Operation = "GetTitleData";
    using Result = GetTitleDataResult;

    std::vector<std::string> Keys{};  // none for all

    SAVED_RECORD(GetTitleDataRequest)
};

// Brings each value with its time and permission, whereas GetTitleDataResult has bare strings.
struct GetUserDataResult {
    UserDataRecords Data{};

    SAVED_RECORD(GetUserDataResult)
};

struct GetUserDataRequest {
    static constexpr const char* Operation = "GetUserData";
    using Result = GetUserDataResult;

    std::vector<std::string> Keys{};  // none for all

    SAVED_RECORD(GetUserDataRequest)
};

// Sends bare strings, which come back as UserDataRecord. The one Permission goes with all the
// entries of the request.
struct UpdateUserDataRequest {
    static constexpr const char* Operation = "UpdateUserData";
    using Result = EmptyResult;

    std::map<std::string, std::string> Data{};
    std::string Permission{};

    SAVED_RECORD(UpdateUserDataRequest)
};

struct StatisticValue {
    std::string StatisticName{};
    int Value = 0;

    SAVED_RECORD(StatisticValue)
};

struct GetPlayerStatisticsResult {
    // Can also hold entries that begin with ClaimKey. They tell of received requests and are no
    // figures of the player.
    std::vector<StatisticValue> Statistics{};

    SAVED_RECORD(GetPlayerStatisticsResult)
};

struct GetPlayerStatisticsRequest : EmptyRecord {
    static constexpr const char* Operation = "GetPlayerStatistics";
    using Result = GetPlayerStatisticsResult;
};

// With the value before, the server adds the rise to what it has by now.
struct StatisticUpdate {
    std::string StatisticName{};
    int Value = 0;
    // With 10 before and a value of 15 the rise is 5, so a server that has 12 by now comes to 17.
    // A 0 here makes the whole value a rise, which differs from leaving it unset.
    std::optional<int> Before{};

    SAVED_RECORD(StatisticUpdate)
};

struct UpdatePlayerStatisticsRequest {
    static constexpr const char* Operation = "UpdatePlayerStatistics";
    using Result = EmptyResult;

    // Begins the names of those that tell of received claims.
    static constexpr const char* ClaimKey = "Claim.";

    // They share one Claim, so finding it answers for all of them together.
    std::vector<StatisticUpdate> Statistics{};
    // Names the request. Whoever has had no answer finds it among the statistics if it has been received.
    std::string Claim{};

    SAVED_RECORD(UpdatePlayerStatisticsRequest)
};

struct GetContentDownloadUrlResult {
    std::string URL{};

    SAVED_RECORD(GetContentDownloadUrlResult)
};

// The answer is only an address. The content itself takes a second request.
struct GetContentDownloadUrlRequest {
    static constexpr const char* Operation = "GetContentDownloadUrl";
    using Result = GetContentDownloadUrlResult;

    std::string Key{};
    std::string HttpMethod{};

    SAVED_RECORD(GetContentDownloadUrlRequest)
};

struct GetRoomTokenResult {
    std::string Token{};

    SAVED_RECORD(GetRoomTokenResult)
};

// A token that a room server can redeem once for the account's id.
struct GetRoomTokenRequest : EmptyRecord {
    static constexpr const char* Operation = "GetRoomToken";
    using Result = GetRoomTokenResult;
};

// The answer to both StartGame and Matchmake, so joining a server works the same after either.
struct GameServerResult {
    std::string ServerHostname{};
    int ServerPort = 0;
    std::string LobbyID{};
    // Not the SessionTicket of the login, which belongs to the account.
    std::string Ticket{};

    SAVED_RECORD(GameServerResult)
};

struct StartGameRequest {
    static constexpr const char* Operation = "StartGame";
    using Result = GameServerResult;

    std::string BuildVersion{};
    std::string GameMode{};
    std::string Region{};

    SAVED_RECORD(StartGameRequest)
};

struct MatchmakeRequest {
    static constexpr const char* Operation = "Matchmake";
    using Result = GameServerResult;

    std::string BuildVersion{};
    std::string GameMode{};
    std::string Region{};
    // StartGameRequest has no such member and otherwise asks with the same three.
    std::string LobbyId{};

    SAVED_RECORD(MatchmakeRequest)
};

}  // namespace Veskaran::VantleCommon::PlayFab
