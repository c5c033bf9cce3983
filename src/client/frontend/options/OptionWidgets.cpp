#include "client/frontend/options/OptionWidgets.h"

#include <cmath>

#include "client/input/UIControllerSelection.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/ui/menus/ModalInput.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "common/text/Format.h"
#include "localisation/StringTable.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/events/UIEvents.h"
#include "vantle/core/Clock.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using VantleCommon::InputController;

namespace {

// A tap moves a slider a little; held, it gets faster.
constexpr float TapStep = .02f, SecondsOfTap = .3f, SecondsToFullSpeed = 1.5f;

}  // namespace

SAVED_MEMBERS(OptionRow, Highlight, HoverAudio)
SAVED_MEMBERS_OF(OptionSlider, UISlider, Number, Least, Greatest, LowerButton, UpperButton, ButtonStep,
                 PadSpeed)

void OptionsScreen::StateEnter() {
    MenuScreen::StateEnter();
    auto& selection = *SceneObject().Component<UIControllerSelection>();
    selection.ResetSelection();
    selection.SetEnabled(true);
    SceneObject().Notify("OnShow", Reach::Below);
}

void OptionsScreen::StateExit() {
    _defaultsItem.Release();
    SceneObject().Component<UIControllerSelection>()->SetEnabled(false);
    MenuScreen::StateExit();
}

void OptionsScreen::SetInputEnabled(bool enabled) {
    MenuScreen::SetInputEnabled(enabled);
    SceneObject().Component<UIControllerSelection>()->SetInputEnabled(enabled);
}

void OptionsScreen::OfferDefaults(bool isChanged) {
    UINavigationPanel::Instance()->Offer(_defaultsItem, isChanged, "UI_REVERT_TO_DEFAULTS",
                                         "RevertHouseRules", [this] { RevertToDefaultValues(); });
}

void OptionsScreen::AddOkItem() {
    UINavigationPanel::Instance()->AddMainItem("UI_OK", "Select", [this] { OnConfirmSelect(); });
}

void OptionRow::OnWake() {
    _item = SceneObject().ComponentBelow<UIControllerSelectionItem>();
    Highlight->SetActive(false);
}

void OptionRow::OnUpdate() {
    const bool isPad = InputController::Instance()->IsController();
    const Vantle::SceneObject* hovered = UIEvents::Hovered();
    const bool isFocused =
        isPad ? _item && _item->IsCurrent() : hovered && hovered->ComponentAbove<OptionRow>() == this;
    if (std::exchange(_isFocused, isFocused) == isFocused) return;
    Highlight->SetActive(isFocused);
    if (isFocused && isPad) HoverAudio.PlayOneShot();
}

float OptionSlider::Amount() const { return Lerp(Least, Greatest, Value()); }

void OptionSlider::ShowAmount(float amount) { ShowValue(InverseLerp(Least, Greatest, amount)); }

void OptionSlider::OnWake() {
    UISlider::OnWake();
    _messageRegister.Add<VantleCommon::StringTable::Message::LanguageChanged>(
        this, &OptionSlider::OnLanguageChanged);
    if (LowerButton) LowerButton->Clicked.Add(this, &OptionSlider::OnLower);
    if (UpperButton) UpperButton->Clicked.Add(this, &OptionSlider::OnUpper);
}

void OptionSlider::StepBy(float step) {
    SetValue(Clamp01(Value() + step));
    DragFinished.Raise();
}

float OptionSlider::PadInput() const {
    const auto* item = SceneObject().Component<UIControllerSelectionItem>();
    if (!item || !item->IsCurrent() || !InputController::Instance()->IsController() ||
        ModalInput::IsBlocking())
        return 0;
    const Vector2 stick = InputController::Actions().LeftStick().Vector();
    if (stick.x != 0 && std::abs(stick.x) >= std::abs(stick.y)) return stick.x;
    return InputController::Actions().DPadHorizontal().Value();
}

void OptionSlider::OnUpdate() {
    const float input = PadInput();
    const bool wasSteered = std::exchange(_isSteered, input != 0);
    if (input != 0) {
        _steeredSeconds = wasSteered ? _steeredSeconds + Clock::UnscaledDeltaTime() : 0;
        const float pace = Clamp01((_steeredSeconds - SecondsOfTap) / SecondsToFullSpeed);
        const float step =
            wasSteered ? std::abs(input) * pace * PadSpeed * Clock::UnscaledDeltaTime() : TapStep;
        SetValue(Clamp01(Value() + std::copysign(step, input)));
    } else if (wasSteered) {
        DragFinished.Raise();
    }
    if (std::exchange(_shownValue, Value()) != Value())
        Number->SetText(VantleCommon::StringTable::Text("UI_PERCENT", Common::Format("{0:0}", Amount())));
}

}  // namespace Veskaran::QuorvelVantle
