#include "client/ui/menus/MessagePanel.h"

#include "client/input/UIControllerIconEmbedText.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::InputController;

SAVED_MEMBERS(MessagePanel, TextLabel, IconEmbedLabel, OKButton, DeclineButton, OKControllerIcon,
              OKControllerIconText, BackControllerIcon, OKPressed)

void MessagePanel::OnWake() {
    OKButton->Clicked.Add(this, &MessagePanel::Dismiss);
    OKControllerIcon->OnClick.Add(this, &MessagePanel::Dismiss);
    OKControllerIconText->OnClick.Add(this, &MessagePanel::Dismiss);
    if (BackControllerIcon) BackControllerIcon->OnClick.Add(this, &MessagePanel::Decline);
    if (DeclineButton) DeclineButton->Clicked.Add(this, &MessagePanel::Decline);
    InputController::Events::OnBackPressed.Add(this, &MessagePanel::OnBackPressed);
    InputController::Events::OnReturnPressed.Add(this, &MessagePanel::OnReturnPressed);
    _messageRegister.Add<InputController::Message::ControlSchemesChanged>(
        this, &MessagePanel::OnControlSchemesChanged);
}

void MessagePanel::OnStart() {
    if (!_showing) SceneObject().SetActive(false);
}

void MessagePanel::OnNotice(const Vantle::Notice& notice) {
    if (notice != "OnFlyOutEnd" || _showing) return;
    ShowOkButtons(true);
    _embedsIcon = false;
    SceneObject().SetActive(false);
}

void MessagePanel::ShowMessage(std::string_view text, std::string_view okText, std::function<void()> onOK) {
    OnOKButtonPressed = std::move(onOK);
    _embedsIcon = false;
    ShowOkButtons(true);
    TextLabel->SetText(text);
    Show(true, okText);
}

void MessagePanel::Show(bool show, std::string_view okText) {
    _showing = _awaitsAnswer = show;
    if (!show) return _input.Release();
    SceneObject().SetActive(true);
    RefreshLabels();
    OKButton->SetText(okText.empty() ? "UI_OK" : okText);
    _input.Block();
}

void MessagePanel::ShowOkButtons(bool show) {
    OKButton->SceneObject().SetActive(show);
    OKControllerIconText->SceneObject().SetActive(!show);
}

void MessagePanel::EmbedIcon(std::string_view text, bool hideOkButton) {
    if (text.find('<') == text.npos || text.find('>') == text.npos) return;
    SetIconEmbedText(text);
    ShowOkButtons(!hideOkButton);
}

void MessagePanel::SetIconEmbedText(std::string_view text) {
    IconEmbedLabel->SetTextWithEmbeddedIcon(text);
    std::string plain(text);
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
    if (_awaitsAnswer && event.Consume()) Decline();
}

void MessagePanel::OnReturnPressed(InputController::ReturnKeyEvent& event) {
    if (_awaitsAnswer && event.Consume()) Dismiss();
}

void MessagePanel::Decline() {
    if (DeclineButton) OnOKButtonPressed = nullptr;
    Dismiss();
}

void MessagePanel::Dismiss() {
    if (!std::exchange(_awaitsAnswer, false)) return;
    OKPressed.PlayOneShot();
    _input.Release();
    if (const auto action = std::exchange(OnOKButtonPressed, nullptr)) action();
    if (!_awaitsAnswer) OnMessageDone.Raise();
}

}  // namespace Veskaran::QuorvelVantle
