#pragma once

#include <string>

#include "client/session/HubScreens.h"
#include "client/session/RoomPanels.h"
#include "client/ui/menus/Flight.h"
#include "client/ui/menus/PromptPanel.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "shell/states/StateMachine.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class HeroShelfController;
enum class HeroShelfOpenType : int;
class MessagePanel;
class UIShowHideTween;

// The top layer of the match: the menu button, the pause menu and the screens behind it, messages, prompts
// and the bars of scripted scenes. Boxes stop the time of a single-player match.
class OverlayUI : public Common::SceneBehaviourSingleton<OverlayUI>,
                  public OverlayScreen,
                  public IPromptHost {
public:
    Vantle::WeakReference<QuorvelVantle::MessagePanel> MessagePanel;
    Vantle::WeakReference<RoomEye> MultiplayerQueue;
    Vantle::WeakReference<RoomReadyQuestion> GameReadyPanel;
    Vantle::WeakReference<Vantle::UIButton> PauseButton;
    Vantle::WeakReference<UIShowHideTween> TopButtonShelfShowHideTween, LetterboxingShowHideTween;
    QuorvelVantle::Flight Flight;
    int PauseButtonPhoneOffset = 130;

    // The machine that holds the overlay's screens.
    VantleCommon::StateMachine* StateMachine() const;
    Vantle::Camera* Camera() const;
    bool IsPauseMenuActive() const;
    void OnTogglePauseMenu();
    // Also closes the screen to which the menu has led.
    void ClosePauseMenu() const;
    // Empty in a match that others take part in.
    [[nodiscard]] static Vantle::Hold PauseSinglePlayer();

    // Dismissing a box of an online match takes back a request that was made with SetPauseEnabled.
    void ShowMessage(const std::string& text, const std::string& okText, Action onOK) override;
    void ShowMessageWithIconEmbed(const std::string& text, const std::string& okText, Action onOK,
                                  bool hideOkButton) override;
    void HideMessage();
    void ShowPrompt(const std::string& text, const std::string& okText, const std::string& cancelText,
                    Action onOK, Action onCancel);
    void ShowPrompt(const std::string& text, Action onOK, Action onCancel, const std::string& okText,
                    const std::string& cancelText) override {
        ShowPrompt(text, okText, cancelText, std::move(onOK), std::move(onCancel));
    }
    Action BringPrompt() override;

    void MultiplayerShowEye(bool show) override;
    void MultiplayerShowGameReady() override;
    void MultiplayerHideGameReady() override;

    void ShowLetterboxing() const;
    void HideLetterboxing() const;
    void SetPauseButtonShown(bool shown, bool instant) const;

    void FlyIn(Vantle::Transform& trans) const { Flight.FlyIn(trans); }
    void FlyOut(Vantle::Transform& trans, const Vantle::Vector3& pos) const { Flight.FlyOut(trans, pos); }

protected:
    void InitSingletonInstance() override;
    void OnStart() override;

private:
    void BringMessage();
    void OnHidePrompt();
    void PatchPauseBottonOffset();
    void OnShelfOpen() { SetPauseButtonShown(false, false); }
    void OnShelfClose() { SetPauseButtonShown(true, false); }

    Vantle::Hold _messagePause, _promptPause, _readyPause;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(OverlayUI)
};

}  // namespace Veskaran::QuorvelVantle
