#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "client/ui/menus/UIState.h"
#include "common/weak/WeakEvent.h"
#include "engine/core/CoreEnums.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelEngine {
class PrologueAsset;
class VideoAsset;
}

namespace Veskaran::QuorvelVantle {

class UIControllerSelection;
class UILongPressButton;
class UIPlayVideoButton;
class UIPrologueButton;
class UIShowHideTween;
class UIVideoPlayer;

// The screen on which an act of the prologue or one of its videos is chosen, and on which a finished act
// opens the next.
class PrologueSelectState : public UIState {
public:
    using PrologueAct = QuorvelEngine::PrologueAct;

    struct Events {
        inline static Common::WeakEvent<PrologueAct> PrologueActChosen;
        inline static Common::WeakEvent<> PrologueOptOut;
    };

    std::vector<Vantle::WeakReference<UIPrologueButton>> PrologueActButtons;
    std::vector<Vantle::WeakReference<UIPlayVideoButton>> VideoButtons;
    Vantle::WeakReference<UIShowHideTween> ActInfoShowHideTween;
    Vantle::WeakReference<Vantle::UIText> ActTitle, ActDescription, VideoSubtitleLabel;
    Vantle::WeakReference<UIVideoPlayer> VideoPlayer;
    Vantle::WeakReference<Vantle::SceneObject> VideoCover;  // takes the clicks while one plays
    Vantle::WeakReference<UILongPressButton>
        HiddenBackButton;  // the way out for who is locked into the prologue
    FMODAudioEvent BackPressed{"event:/UI/Back"};
    float HeroFadeInDelay = 1;       // from one hero to the next
    float UnlockAnimationDelay = 2;  // from the winning of a die to the next act's lock

    void StateAwake() override;
    void StateEnter() override;
    void StateUpdate() override;
    void StateExit() override;
    void StateBack() override;
    void SetInputEnabled(bool enabled) override;

protected:
    void OnNotice(const Vantle::Notice& notice) override;

private:
    UIPrologueButton* ButtonOf(PrologueAct act) const;
    void FadeInHeroes(PrologueAct last) const;
    void OpenForChoice();
    void SetUpNavigationPanel();
    void Leave();
    void TellStory();

    // The button is an act's or a video's.
    void OnHover(Vantle::SceneObject* button, bool hovered);
    void OnTouchSelect(Vantle::SceneObject* button, bool selected);
    void OnSelect(Vantle::SceneObject* button);
    void OnVideoClicked() { StopVideo(); }
    void OnTouchConfirm() { Confirm(_pointedAt); }
    void OnControlSchemesChanged();
    void PointAt(Vantle::SceneObject* button);
    void Confirm(Vantle::SceneObject* button);
    Vantle::Routine StartAct(PrologueAct act);

    void PlayVideo(const UIPlayVideoButton& button, bool isByUnlock);
    bool StopVideo();
    Vantle::Routine ShowSubtitle(const QuorvelEngine::VideoAsset& video);
    void HideSubtitles();

    Vantle::Routine UnlockSequence(PrologueAct completed);
    Vantle::Routine ShowUnlockedVideos(PrologueAct completed);
    Vantle::Routine OfferRewardDie(const QuorvelEngine::PrologueAsset& act);

    Vantle::WeakReference<UIControllerSelection> _controllerSelection;
    Vantle::WeakReference<Vantle::SceneObject> _pointedAt;
    UINavigationItemInstanceId _continueControllerIconId{}, _continueButtonId{};
    Vantle::RoutineHandle _subtitleDisplay;
    bool _buttonsEnabled = false;
    float _disableDelay = 0;  // until a touch that has ended is forgotten
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(PrologueSelectState)
};

}  // namespace Veskaran::QuorvelVantle
