#include "client/hud/notices/banners/PlayerIdPanel.h"

#include "client/hud/notices/NoticeWords.h"
#include "client/hud/overlay/PauseMenuState.h"
#include "shell/app/App.h"
#include "shell/app/AppAccount.h"
#include "stage/ui/UITexture.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Tween;

using VantleCommon::App;

SAVED_MEMBERS(PlayerIdDisplay, Container, ProfilePicTexture, ProfileNameLabel)
SAVED_MEMBERS(PlayerIdPanel, LocalPlayer, VoiceChatPlayer)
SAVED_MEMBERS(DisconnectPanel, Panel, DisconnectLabel, SlideConfig, ShowHideAudio)

void PlayerIdDisplay::UpdateProfile(const std::optional<std::string>& name) {
    _hasProfile = name.has_value();
    if (name)
        ProfileNameLabel->SetPlayerText(*name);
    else
        Hide();
}

void PlayerIdDisplay::OnRefresh(Vantle::TexturePtr profilePic) {
    ProfilePicTexture->SetMainTexture(std::move(profilePic));
}

void PlayerIdDisplay::Show() {
    if (!_hasProfile || !App::Instance()->Account().IsLoggedIn()) return;
    _showing = true;
    Container->SetActive(true);
    Slide(0);
}

void PlayerIdDisplay::Hide() {
    _showing = false;
    Slide(OffscreenY, true);
}

void PlayerIdDisplay::Slide(float yTarget, bool hide) {
    Tween::StopAll(Container);
    const Tween slide =
        Tween::To(Container, TweenTime).LocalY(yTarget).Ease(Vantle::EaseType::SineOut).Unscaled();
    if (hide) slide.OwnedBy(this).OnComplete([this] { Container->SetActive(false); });
}

void PlayerIdPanel::OnWake() {
    PauseMenuState::Events::PauseMenuOpen.Add(this, &PlayerIdPanel::OnPauseMenuOpen);
}

void PlayerIdPanel::ShowLocal() {
    LocalPlayer->UpdateProfile(App::Instance()->UserManager().CurrentUserName());
    PutOnTop(*LocalPlayer, *VoiceChatPlayer);
}

void PlayerIdPanel::OnChatPlayerChanged(const std::optional<std::string>& speaker) {
    VoiceChatPlayer->UpdateProfile(speaker);
    speaker ? PutOnTop(*VoiceChatPlayer, *LocalPlayer) : Withdraw(*VoiceChatPlayer, *LocalPlayer);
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
    DisconnectLabel->SetPlayerText(playerName + " " + TextOfKey("UI_PLAYER_DISCONNECTED"));
    if (Panel->ActiveSelf()) return;
    Panel->SetActive(true);
    ShowHideAudio.PlayOneShot();
    SlideConfig.Play(Panel).LocalY(0).OnComplete(std::move(onComplete));
}

}  // namespace Veskaran::QuorvelVantle
