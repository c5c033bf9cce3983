/*
 * Shows one message at a time and keeps later ones in a queue. ShowMessage presents or queues,
 * Present fills the box through Show, and buttons, glyphs and keys end in Dismiss, which runs the
 * OK action and then presents the next message or raises OnMessageDone. _awaitsAnswer ends with
 * the answer, while _showing lasts until the host calls Show(false), so the box stays visible for
 * its flight out.
 */
#include "client/ui/menus/MessagePanel.h"

#include "client/input/UIControllerIconEmbedText.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::InputController;

SAVED_MEMBERS(MessagePanel, TextLabel, IconEmbedLabel, OKButton, DeclineButton, OKControllerIcon,
              OKControllerIconText, BackControllerIcon, UsualOKText, OKPressed)

void MessagePanel::OnWake() {
    OKButton->Clicked.Add(this, &MessagePanel::OnOKPressed);
    OKControllerIcon->OnClick.Add(this, &MessagePanel::OnOKPressed);
    OKControllerIconText->OnClick.Add(this, &MessagePanel::OnOKPressed);
    if (BackControllerIcon) BackControllerIcon->OnClick.Add(this, &MessagePanel::OnDeclinePressed);
    if (DeclineButton) DeclineButton->Clicked.Add(this, &MessagePanel::OnDeclinePressed);
    InputController::Events::OnBackPressed.Add(this, &MessagePanel::OnBackPressed);
    InputController::Events::OnReturnPressed.Add(this, &MessagePanel::OnReturnPressed);
    _messageRegister.Add<InputController::Message::ControlSchemesChanged>(this, &MessagePanel::RefreshLabels);
}

void MessagePanel::OnStart() {
    // A message may have been shown before the first start, and mustn't be hidden by it.
    if (!_showing) SceneObject().SetActive(false);
}

void MessagePanel::OnNotice(const Vantle::Notice& notice) {
    // A message shown during the flight out sets _showing again, and the box then stays active.
    if (notice != "OnFlyOutEnd" || _showing) return;
    ShowOkButtons(true);
    _embedsIcon = false;
    SceneObject().SetActive(false);
}

void MessagePanel::ShowMessage(Message message) {
    // The test is for the answer, not for _showing: a box that is answered but still in view takes
    // the new message at once.
    _awaitsAnswer ? _waiting.push_back(std::move(message)) : Present(std::move(message));
}

void MessagePanel::Present(Message message) {
    OnOKButtonPressed = std::move(message.OnOK);
    _embedsIcon = false;
    TextLabel->SetText(message.Text);
    Show(true, message.OKText);
    // Without both brackets there is no glyph to press, so HidesOKButton is ignored: "Ready?"
    // keeps its button even if the message asks to hide it.
    const bool hasTag = message.EmbedsIcon && message.Text.find('<') != std::string::npos &&
                        message.Text.find('>') != std::string::npos;
    if (hasTag) SetIconEmbedText(message.Text);
    ShowOkButtons(!hasTag || !message.HidesOKButton);
}

void MessagePanel::Show(bool show, std::string_view okText) {
    _showing = _awaitsAnswer = show;
    // Only the input is given back here. The object stays active until OnFlyOutEnd, or its flight
    // couldn't be seen.
    if (!show) return _input.Release();
    SceneObject().SetActive(true);
    RefreshLabels();
    OKButton->SetText(okText.empty() ? UsualOKText : okText);
    _input.Cover();
    _surprise.Begin();
    RefreshAnswers();
}

void MessagePanel::ShowOkButtons(bool show) {
    OKButton->SceneObject().SetActive(show);
    OKControllerIconText->SceneObject().SetActive(!show);
}

void MessagePanel::SetIconEmbedText(std::string_view text) {
    IconEmbedLabel->SetTextWithEmbeddedIcon(text);
    std::string plain(text);
    // TextLabel gets the sentence without the tag, ready for a change from gamepad to keyboard
    // while the message is up.
    if (const size_t tag = plain.find(IconEmbedLabel->StringTag); tag != plain.npos)
        plain.erase(tag, IconEmbedLabel->StringTag.size());
    TextLabel->SetText(plain);
    _embedsIcon = true;
    RefreshLabels();
}

void MessagePanel::RefreshLabels() const {
    const bool showsGlyph = _embedsIcon && InputController::Instance()->IsController();
    IconEmbedLabel->SceneObject().SetActive(showsGlyph);
    TextLabel->SceneObject().SetActive(!showsGlyph);
}

void MessagePanel::OnBackPressed(InputController::BackButtonEvent& event) {
    // The order matters: a press is consumed only while an answer is due, and otherwise left for
    // other listeners. One that comes before the buttons are interactive is consumed without
    // effect.
    if (_awaitsAnswer && event.Consume()) OnDeclinePressed();
}

void MessagePanel::OnReturnPressed(InputController::ReturnKeyEvent& event) {
    if (_awaitsAnswer && event.Consume()) OnOKPressed();
}

void MessagePanel::RefreshAnswers() {
    const bool isExpected = _surprise.IsOver();
    OKButton->SetInteractive(isExpected);
    if (DeclineButton) DeclineButton->SetInteractive(isExpected);
}

void MessagePanel::OnOKPressed() {
    // Glyphs and the return key come here too, past the button's own state, so it is checked
    // again.
    if (OKButton->IsInteractive()) Dismiss();
}

void MessagePanel::OnDeclinePressed() {
    if (OKButton->IsInteractive()) Decline();
}

void MessagePanel::Decline() {
    // Without a decline button going back is just another way to say OK, and the action still
    // runs.
    if (DeclineButton) OnOKButtonPressed = nullptr;
    Dismiss();
}

void MessagePanel::Dismiss() {
    // Clearing the flag first lets a message be answered once; a second call finds it false and
    // does nothing.
    if (!std::exchange(_awaitsAnswer, false)) return;
    OKPressed.PlayOneShot();
    _input.Release();
    // The action is taken out before it runs, so it may show a message with an action of its own.
    if (const auto action = std::exchange(OnOKButtonPressed, nullptr)) action();
    // The action's own message goes first. If A is up, B waits and A's action shows C, the order
    // is A, C, B, and OnMessageDone comes after B.
    if (_awaitsAnswer) return;
    if (_waiting.empty()) return OnMessageDone.Raise();
    Message next = std::move(_waiting.front());
    _waiting.pop_front();
    Present(std::move(next));
    _surprise.BeginUnasked();  // the press was for the one before
}

}  // namespace Veskaran::QuorvelVantle
