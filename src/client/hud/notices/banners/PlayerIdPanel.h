#pragma once

#include <optional>

#include "client/audio/FMODAudioEvent.h"
#include "client/fx/TweenConfig.h"
#include "client/ui/UILabel.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "net/rooms/NetworkPlayerPtr.h"
#include "stage/Forward.h"
#include "stage/tween/Tween.h"

namespace Veskaran::VantleCommon {
class User;
class UserProfile;
}

namespace Veskaran::QuorvelVantle {

// A badge with a user's name and picture, which slides down into view.
class PlayerIdDisplay : public Vantle::SceneBehaviour {
public:
    static constexpr float TweenTime = 0.3f, OffscreenY = 100;

    Vantle::WeakReference<Vantle::SceneObject> Container;
    Vantle::WeakReference<Vantle::UITexture> ProfilePicTexture;
    Vantle::WeakReference<UILabel> ProfileNameLabel;

    // Without a name there is nobody to show.
    void UpdateProfile(const std::optional<std::string>& name, VantleCommon::UserProfile* profile = nullptr);
    // Only for a player who is logged in.
    void Show();
    void Hide(bool tween = true);
    void Slide(float yTarget, bool hide = false);
    bool Showing() const { return _showing; }

private:
    void OnRefresh(VantleCommon::UserProfile* profile);

    Vantle::WeakReference<VantleCommon::UserProfile> _currentProfile;
    bool _hasProfile = false, _showing = false;

    SAVED_RECORD(PlayerIdDisplay)
};

// The badges of the local user and of who speaks in voice chat; the later one takes the top place.
class PlayerIdPanel : public Vantle::SceneBehaviour {
public:
    static constexpr float StackOffset = 35;

    Vantle::WeakReference<PlayerIdDisplay> LocalPlayer, VoiceChatPlayer;
    bool IsShowing = false;  // the local badge is wanted, whenever somebody is signed in

    void ShowLocal();
    void HideLocal();

protected:
    void OnWake() override;
    void OnEnable() override;

private:
    void OnCurrentUserChanged(VantleCommon::User*) { UpdateLocalProfile(); }
    void UpdateLocalProfile();
    // Null when all are silent.
    void OnChatPlayerChanged(VantleCommon::NetworkPlayerPtr speaker);
    void OnPauseMenuOpen(bool isOpen) { isOpen ? ShowLocal() : HideLocal(); }
    static void PutOnTop(PlayerIdDisplay& badge, PlayerIdDisplay& other);
    static void Withdraw(PlayerIdDisplay& badge, PlayerIdDisplay& other);

    Common::MessageRegister _messageRegister;

    SAVED_RECORD(PlayerIdPanel)
};

// Slides in to say that a player has lost the connection, and offers to leave.
class DisconnectPanel : public Common::SceneBehaviourSingleton<DisconnectPanel> {
public:
    Vantle::WeakReference<Vantle::SceneObject> Panel;
    Vantle::WeakReference<UILabel> DisconnectLabel;
    TweenConfig SlideConfig{0.24f, Vantle::EaseType::CubicOut};
    FMODAudioEvent ShowHideAudio;

    // Once it is there, a further call only changes the text.
    void Show(const std::string& playerName, Vantle::Tween::Callback onComplete = nullptr);

    SAVED_RECORD(DisconnectPanel)
};

}  // namespace Veskaran::QuorvelVantle
