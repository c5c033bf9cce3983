/*
 * Asks a question with two or three answers or a line of text, and runs the action that belongs to
 * the answer. Show stores the actions and blocks the input behind the box; the handlers check that
 * their button is interactive and go through Answer, which hides the box before it runs the
 * action. OnUpdate keeps the buttons, focus and hints current each frame. With a gamepad it also
 * edits the line, splitting it at the marked character into a DialledLine and writing the result
 * back. Show resets the limits and the settled check, so LimitInput and CancelOnce must follow it.
 */
#include "client/ui/menus/PromptPanel.h"

#include <algorithm>

#include "client/input/UIControllerIcon.h"
#include "common/text/Utf.h"
#include "localisation/StringTable.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/text/Markup.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::InputController;

SAVED_MEMBERS(PromptPanel, TextLabel, OKButton, AlternateButton, CancelButton, SelectButtonIcon,
              AlternateButtonIcon, BackButtonIcon, PromptInputField, DialHint, BackPressed, OKPressed)

namespace {

// A line up to and with the character that is marked, and what follows that.
struct DialledLine {
    // The marked character is the last of Front. Front is empty only if the whole line is, which
    // the steps below preserve.
    std::u16string Front, Rest;

    void Erase() {
        if (!Front.empty()) Front.pop_back();
        // With the first character gone, the mark moves to the next: "a" and "bc" become "b" and
        // "c".
        if (Front.empty()) StepRight();
    }
    void StepRight() {
        if (Rest.empty()) return;
        Front += Rest.front();
        Rest.erase(0, 1);
    }
    void StepLeft() {
        // At least one character stays in Front, or nothing would be marked.
        if (Front.size() < 2) return;
        Rest.insert(0, 1, Front.back());
        Front.pop_back();
    }
    void Add(bool isNumber) {
        // A new letter is a capital at the start of the line or after a space, so that names need
        // fewer presses.
        const bool beginsWord = Front.empty() || Front.back() == u' ';
        Front += isNumber ? u'0' : beginsWord ? u'A' : u'a';
    }
    void Turn(bool isForwards, bool isNumber) {
        constexpr std::u16string_view Digits = u"0123456789";
        constexpr std::u16string_view Letters =
            u"abcdefghijklmnopqrstuvwxyzäöüß0123456789 -.'@_+!?,:;/()&%$#*=~\"<>[]{}^`|\\"
            u"ABCDEFGHIJKLMNOPQRSTUVWXYZÄÖÜ";
        const std::u16string_view ring = isNumber ? Digits : Letters;
        const size_t place = ring.find(Front.back());
        // Going back is a step of the ring's size less one, which avoids a negative index. For
        // digits that is 9: '0' gives (0 + 9) % 10, which is '9', and '9' forwards gives '0'.
        const size_t step = isForwards ? 1 : ring.size() - 1;
        // A character that isn't in the ring, such as '-' in a number, becomes the ring's first.
        Front.back() = place == ring.npos ? ring.front() : ring[(place + step) % ring.size()];
    }
    void Dial(Vantle::Vector2 way, bool isNumber) {
        // Sideways goes before up and down. On an empty line left does nothing, and the other
        // directions add the first character, since there is none to turn.
        if (way.x < 0)
            StepLeft();
        else if (Front.empty() || (way.x > 0 && Rest.empty()))
            Add(isNumber);
        else if (way.x > 0)
            StepRight();
        else
            Turn(way.y > 0, isNumber);
    }
};

}  // namespace

void PromptPanel::InitSingletonInstance() {
    // Submitting the field counts as OK, and leaving it as cancelling.
    for (auto* event : {&OKButton->Clicked, &SelectButtonIcon->OnClick, &PromptInputField->Submitted})
        event->Add(this, &PromptPanel::OnOKButtonClicked);
    for (auto* event : {&AlternateButton->Clicked, &AlternateButtonIcon->OnClick})
        event->Add(this, &PromptPanel::OnAlternateButtonClicked);
    for (auto* event : {&CancelButton->Clicked, &BackButtonIcon->OnClick, &PromptInputField->Left})
        event->Add(this, &PromptPanel::OnCancelButtonClicked);
    PromptInputField->Changed.Add(this, &PromptPanel::RefreshAnswers);
    InputController::Events::OnBackPressed.Add(this, &PromptPanel::OnBackPressed);
}

void PromptPanel::OnStart() {
    // A question shown before the first start must stay up.
    if (!_showing) SceneObject().SetActive(false);
}

void PromptPanel::OnNotice(const Vantle::Notice& notice) {
    // A new question during the flight out keeps the object active.
    if (notice == "OnFlyOutEnd" && !_showing) SceneObject().SetActive(false);
}

void PromptPanel::Show(std::string_view text, std::string_view okText, std::string_view cancelText,
                       Action onOK, Action onCancel, Action onHide) {
    // The actions of a question that is being replaced are overwritten without being run.
    _showing = true;
    _onOK = std::move(onOK);
    _onAlternateAction = nullptr;
    _onCancel = std::move(onCancel);
    _onHide = std::move(onHide);
    _isSettled = nullptr;
    _input.Block();
    _surprise.Begin();

    SceneObject().SetActive(true);
    TextLabel->SetText(text);
    OKButton->SetText(okText.empty() ? "UI_OK" : okText);
    CancelButton->SetText(cancelText.empty() ? "UI_CANCEL" : cancelText);
    PromptInputField->SceneObject().SetActive(false);
    SelectButtonIcon->SetInputActionName("Select");
    LimitInput(0, 0);
    UpdateLayoutMode(LayoutMode::TwoOptions);
}

void PromptPanel::Show(std::string_view text, std::string_view okText, std::string_view alternateText,
                       std::string_view cancelText, Action onOK, Action onAlternateAction, Action onCancel,
                       Action onHide) {
    // The shorter Show comes first, because it clears the third action and sets the layout for two
    // answers.
    Show(text, okText, cancelText, std::move(onOK), std::move(onCancel), std::move(onHide));
    _onAlternateAction = std::move(onAlternateAction);
    UpdateLayoutMode(LayoutMode::ThreeOptions);
    AlternateButton->SetText(alternateText);
}

void PromptPanel::ShowWithInputField(std::string_view text, std::string_view initialValue,
                                     std::string_view okText, std::string_view cancelText,
                                     InputAction onInputOK, Action onCancel, Action onHide,
                                     Vantle::InputValidation keyboardType) {
    // The line is read when the answer runs, after the box has been hidden, and passed on as a
    // copy, so onInputOK may ask a new question in the same field.
    const auto onOK = [this, onInputOK] {
        if (onInputOK) onInputOK(std::string(PromptInputField->Value()));
    };
    Show(text, okText, cancelText, onOK, std::move(onCancel), std::move(onHide));
    _surprise.End();  // only the player asks for a line
    PromptInputField->SceneObject().SetActive(true);
    PromptInputField->Validation = keyboardType;
    PromptInputField->SetValue(initialValue);
    // While the field has the focus, the selection is no longer the one to return to, so the
    // earlier one is kept.
    if (!PromptInputField->IsFocused()) _selectedBefore = Vantle::UIEvents::Selected();
    PromptInputField->SetFocused(true);
}

// The page and its row of buttons size themselves.
void PromptPanel::UpdateLayoutMode(LayoutMode mode) const {
    AlternateButton->SceneObject().SetActive(mode == LayoutMode::ThreeOptions);
}

void PromptPanel::LimitInput(int least, int most) {
    _leastInput = least;
    PromptInputField->CharacterLimit = most;
    RefreshAnswers();
}

void PromptPanel::Reword(std::string_view text) const { TextLabel->SetText(text); }

bool PromptPanel::IsDialling() const {
    return _showing && PromptInputField->SceneObject().ActiveSelf() &&
           InputController::Instance()->IsController();
}

// A gamepad has no letters: its cross walks along the line, which grows at its end, and changes the marked
// one.
void PromptPanel::OnUpdate() {
    // This cancels without a sound, unlike Dismiss. Answer clears _showing, so the check doesn't
    // fire again for the same question.
    if (_showing && _isSettled && _isSettled()) Answer(_onCancel, {});
    RefreshAnswers();
    // The keys that would answer a message mustn't go into the line behind it.
    const bool isCovered = ModalInput::IsCovered();
    // The focus changes only when the cover does: it is taken away as a message comes and returned
    // once that has gone, if the question has a line. The exchange stands first, so _isCovered
    // stays current while no question shows.
    if (std::exchange(_isCovered, isCovered) != isCovered && _showing)
        PromptInputField->SetFocused(!isCovered && PromptInputField->SceneObject().ActiveSelf());
    ShowHints();
    // The selection returns late, since the press that has closed the box isn't meant for it.
    if (!_showing && !ModalInput::IsBlocking()) ReturnSelection();
    if (!IsDialling()) return;
    const std::string& value = PromptInputField->Value();
    // Offsets are in bytes of UTF-8. A caret at 0 moves behind the first character, so that one is
    // marked. In "Bär" with the caret at 3, Front is "Bä" and Rest is "r"; up makes it "Bör", and
    // left marks the "B".
    int end = std::max(PromptInputField->Caret(), Vantle::NextCharacter(value, 0));
    const Vantle::InputAction &cross = InputController::Actions().DPad(),
                              &eraser = InputController::Actions().SelectAlternate();
    if (cross.WasPressedOrRepeated() || eraser.WasPressedOrRepeated()) {
        DialledLine line{Common::ToUtf16(value.substr(0, end)), Common::ToUtf16(value.substr(end))};
        if (eraser.WasPressedOrRepeated())
            line.Erase();
        else
            line.Dial(cross.Vector(), PromptInputField->Validation == Vantle::InputValidation::Integer);
        PromptInputField->SetValue(Common::ToUtf8(line.Front + line.Rest));
        // The field has a character limit and may hold less than was dialled, so the mark's end is
        // kept within its value.
        end = std::min(int(Common::ToUtf8(line.Front).size()), int(value.size()));
    }
    PromptInputField->Select(Vantle::PreviousCharacter(value, end), end);
}

void PromptPanel::ReturnSelection() {
    // Taking the reference out makes this a single attempt. If something else is selected by then,
    // or no gamepad is in use, the old selection is dropped.
    Vantle::SceneObject* selected = std::exchange(_selectedBefore, nullptr);
    if (selected && selected->ActiveInHierarchy() && !Vantle::UIEvents::Selected() &&
        InputController::Instance()->IsController())
        Vantle::UIEvents::SetSelected(selected);
}

// Tells how to type with the gamepad, and why OK is grey.
void PromptPanel::ShowHints() const {
    const bool isNumber = PromptInputField->Validation == Vantle::InputValidation::Integer;
    const bool isTooShort =
        PromptInputField->SceneObject().ActiveSelf() && !isNumber && !OKButton->IsInteractive();
    std::string hints;
    if (isTooShort) hints = VantleCommon::StringTable::Text("UI_INPUT_LEAST", _leastInput);
    // The two hints can stand together, and the line break comes only between them.
    if (IsDialling())
        hints += (hints.empty() ? "" : "\n") +
                 VantleCommon::StringTable::Text(isNumber ? "UI_DIAL" : "UI_DIAL_LETTERS");
    DialHint->SetActive(!hints.empty());
    if (!hints.empty()) DialHint->Component<Vantle::UIText>()->SetText(hints);
}

void PromptPanel::RefreshAnswers() {
    const bool isExpected = _surprise.IsOver() && !ModalInput::IsCovered();
    // Length counts UTF-16 units, not bytes: "Bär" has 4 bytes but counts as 3, so a least of 4
    // keeps OK grey. Questions without a line have a least of 0 and pass.
    const bool isLongEnough = int(Common::ToUtf16(PromptInputField->Value()).size()) >= _leastInput;
    OKButton->SetInteractive(isExpected && isLongEnough);
    AlternateButton->SetInteractive(isExpected);
    CancelButton->SetInteractive(isExpected);
}

void PromptPanel::OnOKButtonClicked() {
    // The glyph and the field's Submitted come here as well, so the button's state has to be
    // checked for them.
    if (OKButton->IsInteractive()) Answer(_onOK, OKPressed);
}

void PromptPanel::OnAlternateButtonClicked() {
    if (AlternateButton->IsInteractive()) Answer(_onAlternateAction, OKPressed);
}

void PromptPanel::OnCancelButtonClicked() {
    if (CancelButton->IsInteractive()) Dismiss();
}

void PromptPanel::OnBackPressed(InputController::BackButtonEvent& event) {
    // While a message covers the box, the press is left for that. Otherwise it is consumed even if
    // Cancel isn't interactive yet, so it can't reach what lies behind.
    if (_showing && !ModalInput::IsCovered() && event.Consume()) OnCancelButtonClicked();
}

// The action is a copy, since Hide empties the member it came from. Hide goes first because the
// action may show a new question, whose actions and input hold it would otherwise clear.
void PromptPanel::Answer(Action action, const FMODAudioEvent& sound) {
    if (!_showing) return;
    sound.PlayOneShot();
    Hide();
    if (action) action();
}

void PromptPanel::Hide() {
    _showing = false;
    _input.Release();
    PromptInputField->SetFocused(false);
    _onOK = _onAlternateAction = _onCancel = nullptr;
    // Taken out before it runs, so a second Hide doesn't take the box away again.
    if (const Action onHide = std::exchange(_onHide, nullptr)) onHide();
}

}  // namespace Veskaran::QuorvelVantle
