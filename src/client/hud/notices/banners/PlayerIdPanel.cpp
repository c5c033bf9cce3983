#include "client/hud/notices/banners/PlayerIdPanel.h"

#include "client/hud/overlay/PauseMenuState.h"
#include "localisation/StringTable.h"
#include "net/matchmaking/VoiceChat.h"
#include "net/rooms/NetworkPlayer.h"
#include "services/account/Account.h"
#include "services/users/UserManager.h"
#include "stage/render/Texture.h"
#include "stage/ui/UITexture.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Tween;
using VantleCommon::StringTable;

using VantleCommon::Account, VantleCommon::UserManager, VantleCommon::UserProfile;

SAVED_MEMBERS(PlayerIdDisplay, Container, ProfilePicTexture, ProfileNameLabel)
SAVED_MEMBERS(PlayerIdPanel, LocalPlayer, VoiceChatPlayer, IsShowing)
SAVED_MEMBERS(DisconnectPanel, Panel, DisconnectLabel, SlideConfig, ShowHideAudio)

void PlayerIdDisplay::UpdateProfile(const std::optional<std::string>& name, UserProfile* profile) {
    if (_currentProfile) _currentProfile->EventRefresh.Remove(this, &PlayerIdDisplay::OnRefresh);
    _currentProfile = profile;
    _hasProfile = name.has_value();
    if (!name) return Hide();
    ProfileNameLabel->SetPlayerText(*name);
    OnRefresh(profile);
    if (profile) profile->EventRefresh.Add(this, &PlayerIdDisplay::OnRefresh);
}

void PlayerIdDisplay::OnRefresh(UserProfile* profile) {
    if (!profile || !profile->ProfilePic()) return ProfilePicTexture->SetPicture("icons/hero");
    const Vantle::TexturePtr picture = Vantle::Texture::Decode(*profile->ProfilePic());
    ProfilePicTexture->SetMainTexture(picture ? picture : Vantle::Texture::Black());
}

void PlayerIdDisplay::Show() {
    if (!_hasProfile || !Account::Current().IsLoggedIn()) return;
    _showing = true;
    Container->SetActive(true);
    Slide(0);
}

void PlayerIdDisplay::Hide(bool tween) {
    _showing = false;
    if (tween) return Slide(OffscreenY, true);
    Tween::StopAll(Container);
    Container->Transform().SetLocalPosition({0, OffscreenY, 0});
    Container->SetActive(false);
}

void PlayerIdDisplay::Slide(float yTarget, bool hide) {
    Tween::StopAll(Container);
    const Tween slide =
        Tween::To(Container, TweenTime).LocalY(yTarget).Ease(Vantle::EaseType::SineOut).Unscaled();
    if (hide) slide.OwnedBy(this).OnComplete([this] { Container->SetActive(false); });
}

void PlayerIdPanel::OnWake() {
    PauseMenuState::Events::PauseMenuOpen.Add(this, &PlayerIdPanel::OnPauseMenuOpen);
    UserManager::Current().EventCurrentUserChanged.Add(this, &PlayerIdPanel::OnCurrentUserChanged);
    _messageRegister.Add<VantleCommon::VoiceChat::Message::CurrentPlayerChanged>(
        this, &PlayerIdPanel::OnChatPlayerChanged);
}

void PlayerIdPanel::OnEnable() {
    LocalPlayer->Hide(false);
    UpdateLocalProfile();
}

void PlayerIdPanel::ShowLocal() {
    IsShowing = true;
    UpdateLocalProfile();
}

void PlayerIdPanel::HideLocal() {
    IsShowing = false;
    UpdateLocalProfile();
}

// Signing in and signing out both change the user.
void PlayerIdPanel::UpdateLocalProfile() {
    if (!IsActiveAndEnabled()) return;
    const VantleCommon::User* user = UserManager::Current().CurrentUser();
    if (!IsShowing || !user || !Account::Current().IsLoggedIn())
        return Withdraw(*LocalPlayer, *VoiceChatPlayer);
    LocalPlayer->UpdateProfile(user->Name(), &user->Profile());
    PutOnTop(*LocalPlayer, *VoiceChatPlayer);
}

void PlayerIdPanel::OnChatPlayerChanged(VantleCommon::NetworkPlayerPtr speaker) {
    if (!speaker) return Withdraw(*VoiceChatPlayer, *LocalPlayer);
    VoiceChatPlayer->UpdateProfile(speaker->Name(), speaker->Profile);
    PutOnTop(*VoiceChatPlayer, *LocalPlayer);
}

void PlayerIdPanel::PutOnTop(PlayerIdDisplay& badge, PlayerIdDisplay& other) {
    badge.Show();
    if (badge.Showing() && other.Showing()) other.Slide(-StackOffset);
}

void PlayerIdPanel::Withdraw(PlayerIdDisplay& badge, PlayerIdDisplay& other) {
    badge.Hide();
    if (other.Showing()) other.Slide(0);
}

void DisconnectPanel::Show(const std::string& playerName, Tween::Callback onComplete) {
    DisconnectLabel->SetPlayerText(playerName + " " + StringTable::Text("UI_PLAYER_DISCONNECTED"));
    if (Panel->ActiveSelf()) return;
    Panel->SetActive(true);
    ShowHideAudio.PlayOneShot();
    SlideConfig.Play(Panel).LocalY(0).OnComplete(std::move(onComplete));
}

}  // namespace Veskaran::QuorvelVantle
