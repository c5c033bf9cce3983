#pragma once

#include <functional>
#include <string_view>

#include "client/audio/FMODAudioEvent.h"
#include "client/input/InputController.h"
#include "client/ui/menus/ModalInput.h"
#include "client/ui/menus/Surprise.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "stage/ui/controls/UIInput.h"

namespace Veskaran::QuorvelVantle {

class UIControllerIcon;

// The modal question box, with two answers, three, or a line to type in. Its host brings it into view and
// hands it the action that takes it away, which runs before the answer's own. Empty labels stand for the
// usual ones; a new question replaces the one that is showing.
class PromptPanel : public Common::SceneBehaviourSingleton<PromptPanel> {
public:
    using Action = std::function<void()>;
    using InputAction = std::function<void(const std::string&)>;
    INNER_ENUM(LayoutMode, int, TwoOptions, ThreeOptions)

    Vantle::WeakReference<Vantle::UIText> TextLabel;
    Vantle::WeakReference<Vantle::UIButton> OKButton, AlternateButton, CancelButton;
    Vantle::WeakReference<UIControllerIcon> SelectButtonIcon, AlternateButtonIcon, BackButtonIcon;
    Vantle::WeakReference<Vantle::UIInput> PromptInputField;
    Vantle::WeakReference<Vantle::SceneObject> DialHint;
    FMODAudioEvent BackPressed, OKPressed;

    void Show(std::string_view text, std::string_view okText, std::string_view cancelText, Action onOK,
              Action onCancel, Action onHide);
    void Show(std::string_view text, std::string_view okText, std::string_view alternateText,
              std::string_view cancelText, Action onOK, Action onAlternateAction, Action onCancel,
              Action onHide);
    void ShowWithInputField(std::string_view text, std::string_view initialValue, std::string_view okText,
                            std::string_view cancelText, InputAction onInputOK, Action onCancel,
                            Action onHide,
                            Vantle::InputValidation keyboardType = Vantle::InputValidation::None);
    // For the line that is being asked for: OK waits until it has so many characters, and it takes no more.
    void LimitInput(int least, int most);
    // For a question whose text goes with the time.
    void Reword(std::string_view text) const;
    // Cancels the present question as soon as there is nothing left to decide.
    void CancelOnce(std::function<bool()> isSettled) { _isSettled = std::move(isSettled); }
    // Closes the box without an answer.
    void Hide();
    // Cancels.
    void Dismiss() { Answer(_onCancel, BackPressed); }
    bool IsShowing() const { return _showing; }

protected:
    void InitSingletonInstance() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnNotice(const Vantle::Notice& notice) override;

private:
    void UpdateLayoutMode(LayoutMode mode) const;
    void OnOKButtonClicked();
    void RefreshAnswers();
    bool IsDialling() const;
    void ShowHints() const;
    void OnAlternateButtonClicked();
    void OnCancelButtonClicked();
    void OnBackPressed(VantleCommon::InputController::BackButtonEvent& event);
    void ReturnSelection();
    void Answer(Action action, const FMODAudioEvent& sound);

    Action _onOK, _onAlternateAction, _onCancel, _onHide;
    std::function<bool()> _isSettled;
    ModalInput _input;
    Surprise _surprise;
    bool _showing = false, _isCovered = false;
    int _leastInput = 0;
    Vantle::WeakReference<Vantle::SceneObject> _selectedBefore;  // a gamepad's mark, which the line takes

    SAVED_RECORD(PromptPanel)
};

// The screens to which the box belongs; it finds them in the scene.
class IPromptHost {
public:
    // Brings the box into view, and gives the action that takes it away.
    virtual PromptPanel::Action BringPrompt() = 0;

protected:
    ~IPromptHost() = default;
};

}  // namespace Veskaran::QuorvelVantle
