#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UI3DItemPreview;
class UILabel;

// The hero of a player who has opened a barrel, and for a while what the hero has to say about it.
class GiftBarrelOpenedPortraitController : public Vantle::SceneBehaviour {
public:
    void Initialise(const QuorvelEngine::Player& opener);

private:
    Vantle::WeakReference<Vantle::UISprite> _openerPortrait, _backgroundSprite;
    Vantle::WeakReference<UILabel> _openerPlayerNameLabel, _messageLabel;
    float _messageLifetime = 4;
    FMODAudioEvent _portraitAppearAudio;

    SAVED_RECORD(GiftBarrelOpenedPortraitController)
};

// The barrel in the corner of the victory screen: it opens the player's own, and stacks up who has opened
// one.
class GiftBarrelOpenButtonController : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UIButton> OpenButton;

    void ShowButton();
    void HideButton();
    void SetButtonEnabled(bool isEnabled);
    void SetOwnedCount(int count);
    void OnBarrelOpened(const QuorvelEngine::Player& opener);

    Vantle::Transform& BarrelWidget() const;
    // How full the barrel is: one for each that has been opened.
    float BarrelIdle() const { return float(_portraits.size()); }

protected:
    void OnWake() override;

private:
    void OnBarrelClicked();
    void OnBarrelHover(Vantle::SceneObject*, bool isOver);

    Vantle::WeakReference<UI3DItemPreview> _barrelWidget;
    Vantle::WeakReference<UILabel> _amountOwnedLabel;
    Vantle::Prefab _openerPortrait, _barrelPrefab;
    FMODAudioEvent _barrelClickAudio, _barrelHoverAudio, _barrelPopAudio, _loopingAudio;

    Vantle::WeakReference<Vantle::Animator> _barrelAnim;
    std::vector<Vantle::WeakReference<Vantle::Transform>> _portraits;
    Vantle::WeakReference<FMODAudioSource> _loopingAudioSource;
    bool _isShown = false, _localPlayerOpenedBarrel = false;

    SAVED_RECORD(GiftBarrelOpenButtonController)
};

}  // namespace Veskaran::QuorvelVantle
