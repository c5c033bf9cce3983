#include "client/hud/quests/ChoiceConfirmation.h"

#include "client/hud/quests/UIQuestRumoursPanel.h"
#include "common/core/Platform.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/events/UIEvents.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(ChoiceConfirmation, _button)
SAVED_MEMBERS_OF(UIQuestRumoursPanelMobile, ChoiceConfirmation, CardSpacingAdjustmentTablet,
                 CardSpacingAdjustmentPhone)

void ChoiceConfirmation::OnStart() { _button->Clicked.Add(this, &ChoiceConfirmation::OnConfirm); }

void ChoiceConfirmation::Open() {
    _button->SceneObject().SetActive(Common::Platform::IsMobilePlatform());
    Drop();
}

void ChoiceConfirmation::Close() {
    Drop();
    _button->SceneObject().SetActive(false);
}

void ChoiceConfirmation::Offer(Vantle::SceneObject& card, std::function<void()> choose) {
    if (!_button->SceneObject().ActiveSelf()) return choose();
    Vantle::UIEvents::SetSelected(&card);
    _selectedCard = &card;
    _delayedAction = std::move(choose);
    _button->SetInteractive(true);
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
