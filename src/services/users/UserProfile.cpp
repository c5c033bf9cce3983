/*
 * Fetches a user's picture and tells the callers when the attempt has ended. Where there is a
 * picture to fetch, Refresh leads to LoadProfilePicUrl; callers that come while a download runs
 * are queued, and OnDownloaded answers them together before it raises EventRefresh.
 */
#include "services/users/UserProfile.h"

#include "common/core/ContinuationManager.h"
#include "common/logging/Log.h"
#include "services/account/Account.h"
#include "services/account/PlatformSocial.h"
#include "services/web/WebRequest.h"

namespace Veskaran::VantleCommon {

void UserProfile::LoadProfilePicUrl(const std::string& url, Action onComplete) {
    if (onComplete) _refreshCallbacks.push_back(std::move(onComplete));
    // The callback is queued before this test, so a caller that comes second is still answered,
    // but with the first caller's picture: its own url is ignored.
    if (std::exchange(_isDownloading, true)) return;
    if (url.empty()) {
        Log::Warn("No URL found.");
        return OnDownloaded("");
    }
    const auto request = std::make_shared<WebRequest>(WebRequest::Options{.Url = url, .TimeoutSeconds = 30});
    Common::ContinuationManager::When([request] { return request->IsDone(); },
                                      [this, life = Life(), request] {
                                          const bool isWhole = Log::CheckWarn(
                                              LogTag::None, request->Error().empty(),
                                              "Error downloading image: {0}", request->Error());
                                          // The wait may outlast the profile, so nothing of it is
                                          // touched once its life has expired.
                                          if (!life.expired()) OnDownloaded(isWhole ? request->Text() : "");
                                      });
}

void UserProfile::OnDownloaded(std::string picture) {
    _profilePic = std::move(picture);
    _isDownloading = false;
    // Flag and list are reset before the first callback runs, so a callback may start another
    // download without changing the list that this loop walks.
    for (const Action& callback : std::exchange(_refreshCallbacks, {})) callback();
    EventRefresh.Raise(this);
}

void UserProfileDefault::Refresh(Action onRefreshComplete) {
    if (onRefreshComplete) onRefreshComplete();
}

UserProfilePlayFab::UserProfilePlayFab(Account& account) : _account(&account) {}

void UserProfilePlayFab::Refresh(Action onRefreshComplete) {
    if (onRefreshComplete) onRefreshComplete();
    if (_account && !_account->AvatarUrl.empty()) LoadProfilePicUrl(_account->AvatarUrl, {});
}

UserProfileVantleSocial::UserProfileVantleSocial(std::string playerId) : PlayerId(std::move(playerId)) {
    Refresh({});
}

void UserProfileVantleSocial::Refresh(Action onRefreshComplete) {
    LoadProfilePicUrl(PlatformSocial::Current().Player.AvatarUrl, std::move(onRefreshComplete));
}

}  // namespace Veskaran::VantleCommon
