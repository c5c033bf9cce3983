/*
 * Lists the members of the account records for the SAVED macros, one entry for each record of the
 * header that has members of its own. A record nested in another has its own entry too. The
 * requests that build on TitleRequest use SAVED_MEMBERS_OF and name that base, whose two members
 * are listed once. The two requests that derive from EmptyRecord have no entry.
 */
#include "services/playfab/AccountModels.h"

namespace Veskaran::VantleCommon::PlayFab {

// A member added to a record in the header has to be added to its list here as well. Static
// constants such as Operation and ClaimKey stay out. Mind the spelling when copying a line, for it
// differs between records: LobbyID in GameServerResult but LobbyId in MatchmakeRequest, and
// TotalValueToDateInUSD in the profile but ShowTotalValueToDateInUsd in its constraints.
SAVED_MEMBERS(UserDataRecord, Value, LastUpdated, Permission)
SAVED_MEMBERS(PlayerProfileViewConstraints, ShowAvatarUrl, ShowBannedUntil, ShowDisplayName,
              ShowTotalValueToDateInUsd)
SAVED_MEMBERS(GetPlayerCombinedInfoRequestParams, GetUserAccountInfo, GetPlayerProfile, ProfileConstraints,
              GetUserData, GetUserReadOnlyData, UserReadOnlyDataKeys, GetTitleData)
SAVED_MEMBERS(UserTitleInfo, AvatarUrl)
SAVED_MEMBERS(UserPrivateAccountInfo, Email)
SAVED_MEMBERS(UserPlatformInfo, SteamId, GameCenterId, GoogleId)
SAVED_MEMBERS(UserAccountInfo, Created, Username, TitleInfo, PrivateInfo, SteamInfo, GameCenterInfo,
              GoogleInfo)
SAVED_MEMBERS(PlayerProfileModel, DisplayName, TotalValueToDateInUSD)
SAVED_MEMBERS(GetPlayerCombinedInfoResultPayload, AccountInfo, PlayerProfile, TitleData, UserData,
              UserReadOnlyData)
SAVED_MEMBERS(LoginResult, PlayFabId, SessionTicket, NewlyCreated, InfoResultPayload, IsDeviceSignedOut)
SAVED_MEMBERS(TitleRequest, TitleId, InfoRequestParameters)
SAVED_MEMBERS_OF(LoginWithCustomIDRequest, TitleRequest, CustomId, CreateAccount)
SAVED_MEMBERS_OF(LoginWithAndroidDeviceIDRequest, TitleRequest, AndroidDeviceId, OS, AndroidDevice,
                 CreateAccount)
SAVED_MEMBERS_OF(LoginWithEmailAddressRequest, TitleRequest, Email, Password, CustomId)
SAVED_MEMBERS_OF(RegisterPlayFabUserRequest, TitleRequest, Email, Password, RequireBothUsernameAndEmail)
SAVED_MEMBERS_OF(SendAccountRecoveryEmailRequest, TitleRequest, Email)
SAVED_MEMBERS(AddUsernamePasswordRequest, Email, Password, Username, CustomId)
SAVED_MEMBERS(LinkCustomIDRequest, CustomId, ForceLink)
SAVED_MEMBERS(LinkAndroidDeviceIDRequest, AndroidDeviceId, OS, AndroidDevice, ForceLink)
SAVED_MEMBERS(LinkGoogleAccountRequest, ServerAuthCode, ForceLink)
SAVED_MEMBERS(AndroidDevicePushNotificationRegistrationRequest, DeviceToken, SendPushNotificationConfirmation,
              ConfirmationMessage)
SAVED_MEMBERS(UpdateUserTitleDisplayNameResult, DisplayName)
SAVED_MEMBERS(UpdateUserTitleDisplayNameRequest, DisplayName)
SAVED_MEMBERS(GetTitleDataResult, Data)
SAVED_MEMBERS(GetTitleDataRequest, Keys)
SAVED_MEMBERS(GetUserDataResult, Data)
SAVED_MEMBERS(GetUserDataRequest, Keys)
SAVED_MEMBERS(UpdateUserDataRequest, Data, Permission)
SAVED_MEMBERS(StatisticValue, StatisticName, Value)
SAVED_MEMBERS(GetPlayerStatisticsResult, Statistics)
SAVED_MEMBERS(StatisticUpdate, StatisticName, Value, Before)
SAVED_MEMBERS(UpdatePlayerStatisticsRequest, Statistics, Claim)
SAVED_MEMBERS(GetContentDownloadUrlResult, URL)
SAVED_MEMBERS(GetContentDownloadUrlRequest, Key, HttpMethod)
SAVED_MEMBERS(GetRoomTokenResult, Token)
SAVED_MEMBERS(GameServerResult, ServerHostname, ServerPort, LobbyID, Ticket)
SAVED_MEMBERS(StartGameRequest, BuildVersion, GameMode, Region)
SAVED_MEMBERS(MatchmakeRequest, BuildVersion, GameMode, Region, LobbyId)

}  // namespace Veskaran::VantleCommon::PlayFab
