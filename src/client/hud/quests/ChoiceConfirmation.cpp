#include "client/hud/quests/ChoiceConfirmation.h"

#include "client/hud/quests/UIQuestRumoursPanel.h"
#include "client/hud/shelf/Foreground.h"
#include "client/input/InputController.h"
#include "client/match/PauseManager.h"
#include "common/core/Platform.h"
#include "stage/input/Mouse.h"
#include "stage/input/Touches.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/events/UIEvents.h"
#include "vantle/core/Clock.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::InputController;

SAVED_MEMBERS(ChoiceConfirmation, _button, _dim)
SAVED_MEMBERS_OF(UIQuestRumoursPanelMobile, ChoiceConfirmation, CardSpacingAdjustmentTablet,
                 CardSpacingAdjustmentPhone)

namespace {

// Beside the cards with the mouse or a finger, or by the gamepad's trigger.
bool IsBoardHeld(const Vantle::SceneObject* dim) {
    if (InputController::Instance()->IsController())
        return InputController::Actions().LeftTrigger().IsPressed();
    return (Vantle::Mouse::IsDown() || !Vantle::Touches::All().empty()) &&
           (!Vantle::UIEvents::IsOverUi() || Vantle::UIEvents::Selected() == dim);
}

}  // namespace

void ChoiceConfirmation::OnStart() { _button->Clicked.Add(this, &ChoiceConfirmation::OnConfirm); }

void ChoiceConfirmation::Open() {
    _button->SceneObject().SetActive(Common::Platform::IsMobilePlatform());
    Drop();
}

void ChoiceConfirmation::Close() {
    Drop();
    _look.Release();
    _button->SceneObject().SetActive(false);
}

void ChoiceConfirmation::Offer(Vantle::SceneObject& card, std::function<void()> choose) {
    if (!_button->SceneObject().ActiveSelf()) return choose();
    Vantle::UIEvents::SetSelected(&card);
    _selectedCard = &card;
    _delayedAction = std::move(choose);
    _button->SetInteractive(true);
}

bool ChoiceConfirmation::GiveWay(Vantle::UIPanel& panel, bool isChoosing) {
    constexpr float Seconds = .35f;
    const bool isLooking = isChoosing && IsBoardHeld(_dim);
    if (isLooking != bool(_look)) _look = isLooking ? PauseManager::Instance()->LiftBlur() : Vantle::Hold();
    const bool givesWay = isLooking || (isChoosing && IsUp(Foreground::Shelf));
    panel.SetAlpha(
        Vantle::MoveTowards(panel.Alpha(), givesWay ? 0.f : 1.f, Vantle::Clock::DeltaTime() / Seconds));
    return isLooking;
}

void ChoiceConfirmation::OnUpdate() {
    const Vantle::SceneObject* selected = Vantle::UIEvents::Selected();
    if (_delayedAction && selected != _selectedCard && selected != &_button->SceneObject()) Drop();
}

void ChoiceConfirmation::OnConfirm() {
    const std::function<void()> choose = _selectedCard ? _delayedAction : nullptr;
    Drop();
    if (choose) choose();
}

void ChoiceConfirmation::Drop() {
    _delayedAction = nullptr;
    _button->SetInteractive(false);
}

void UIQuestRumoursPanelMobile::OnWake() {
    using Common::Platform;
    if (Platform::IsMobilePlatform())
        SceneObject().Component<UIQuestRumoursPanel>()->CardSpacing +=
            Platform::IsDeviceScreenPhone() ? CardSpacingAdjustmentPhone : CardSpacingAdjustmentTablet;
}

}  // namespace Veskaran::QuorvelVantle
