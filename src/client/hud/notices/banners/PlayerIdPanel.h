#pragma once

#include <optional>

#include "client/audio/FMODAudioEvent.h"
#include "client/ui/TweenConfig.h"
#include "client/ui/UILabel.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "stage/render/Texture.h"
#include "stage/tween/Tween.h"

namespace Vantle {
class UITexture;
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
    void UpdateProfile(const std::optional<std::string>& name);
    void OnRefresh(Vantle::TexturePtr profilePic);
    // Only for a player who is logged in.
    void Show();
    void Hide();
    void Slide(float yTarget, bool hide = false);
    bool Showing() const { return _showing; }

private:
    bool _hasProfile = false, _showing = false;

    SAVED_RECORD(PlayerIdDisplay)
};

// The badges of the local user and of who speaks in voice chat; the later one takes the top place.
class PlayerIdPanel : public Vantle::SceneBehaviour {
public:
    static constexpr float StackOffset = 35;

    Vantle::WeakReference<PlayerIdDisplay> LocalPlayer, VoiceChatPlayer;

    void ShowLocal();
    void HideLocal() { Withdraw(*LocalPlayer, *VoiceChatPlayer); }
    // Nothing when all are silent.
    void OnChatPlayerChanged(const std::optional<std::string>& speaker);

protected:
    void OnWake() override;

private:
    void OnPauseMenuOpen(bool isOpen) { isOpen ? ShowLocal() : HideLocal(); }
    static void PutOnTop(PlayerIdDisplay& badge, PlayerIdDisplay& other);
    static void Withdraw(PlayerIdDisplay& badge, PlayerIdDisplay& other);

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
