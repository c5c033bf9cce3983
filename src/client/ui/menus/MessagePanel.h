#pragma once

#include <deque>
#include <functional>
#include <string>
#include <string_view>

#include "client/audio/FMODAudioEvent.h"
#include "client/input/InputController.h"
#include "client/ui/menus/ModalInput.h"
#include "client/ui/menus/Surprise.h"
#include "common/messaging/MessageRegister.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UIControllerIcon;
class UIControllerIconEmbedText;

// The modal message box. Its host fills in the text, shows it and brings it into view; on OnMessageDone the
// host calls Show(false) and flies it out.
class MessagePanel : public Vantle::SceneBehaviour {
public:
    // Raised once no other message follows.
    Common::WeakEvent<> OnMessageDone;
    // Runs at the next dismissal only.
    std::function<void()> OnOKButtonPressed;

    Vantle::WeakReference<Vantle::UIText> TextLabel;
    Vantle::WeakReference<UIControllerIconEmbedText> IconEmbedLabel;
    Vantle::WeakReference<Vantle::UIButton> OKButton;
    Vantle::WeakReference<Vantle::UIButton> DeclineButton;  // for an offer, which going back declines, too
    Vantle::WeakReference<UIControllerIcon> OKControllerIcon;
    Vantle::WeakReference<UIControllerIcon> OKControllerIconText;  // takes its place in a box without buttons
    Vantle::WeakReference<UIControllerIcon> BackControllerIcon;  // unseen: going back is the only answer, too
    std::string UsualOKText = "UI_OK";
    FMODAudioEvent OKPressed;

    struct Message {
        std::string Text, OKText;
        std::function<void()> OnOK;
        // The message's text may have a tag for the gamepad's glyph. Only then may it do without its button.
        bool EmbedsIcon = false, HidesOKButton = false;
    };
    // In one call. While another message is up, this one waits until that has been answered.
    void ShowMessage(Message message);
    // An empty text stands for the usual one.
    void Show(bool show, std::string_view okText = {});
    void ShowOkButtons(bool show);
    // Glyphs are only for a gamepad: without one the sentence is shown plain.
    void SetIconEmbedText(std::string_view text);
    void Dismiss();
    // Without the OK action, if the box has a button for that.
    void Decline();
    bool IsShowing() const { return _showing; }

protected:
    void OnWake() override;
    void OnStart() override;
    void OnUpdate() override { RefreshAnswers(); }
    void OnNotice(const Vantle::Notice& notice) override;

private:
    void OnBackPressed(VantleCommon::InputController::BackButtonEvent& event);
    void OnReturnPressed(VantleCommon::InputController::ReturnKeyEvent& event);
    void Present(Message message);
    void RefreshLabels() const;
    void RefreshAnswers();
    void OnOKPressed();
    void OnDeclinePressed();

    std::deque<Message> _waiting;
    ModalInput _input;
    Surprise _surprise;
    bool _showing = false;
    bool _awaitsAnswer = false;
    bool _embedsIcon = false;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(MessagePanel)
};

}  // namespace Veskaran::QuorvelVantle
