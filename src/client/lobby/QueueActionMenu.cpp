#include "client/lobby/QueueActionMenu.h"

#include "client/ui/menus/UILabelButtonMenu.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "common/core/Platform.h"
#include "localisation/StringTable.h"
#include "stage/ui/UIText.h"
#include "stage/ui/layout/UIAnchor.h"

namespace Veskaran::QuorvelVantle {
using VantleCommon::StringTable;

namespace {

std::string LabelOf(QueueAction action, const QueueSituation& situation) {
    const std::string_view key = OfferOf(action, situation).Label;
    if (action != QueueAction::FindGame || situation.PenaltySeconds == 0) return std::string(key);
    return Common::Format("{0} ({1})", StringTable::Text(key), situation.PenaltySeconds);
}

}  // namespace

SAVED_MEMBERS_OF(QueueActionButton, UILabelButton, ObstacleLabel)
SAVED_MEMBERS(QueueActionMenu, _menu, _buttons)

void QueueActionButton::Show(std::string_view label, const QueueOffer& offer) {
    constexpr float Raise = 9;
    const bool isHindered = !offer.IsUsable && !offer.Obstacle.empty();
    if (std::exchange(_isRaised, isHindered) != isHindered) {
        auto& place = *Label->SceneObject().Component<Vantle::UIAnchor>();
        place.SetOffset(place.Offset() + Vantle::Vector2{0, isHindered ? Raise : -Raise});
    }
    ObstacleLabel->SceneObject().SetActive(isHindered);
    ObstacleLabel->SetText(offer.Obstacle);
    Label->SetText(label);
    SetInteractive(offer.IsUsable);
}

void QueueActionMenu::OnWake() {
    for (const auto& [action, button] : _buttons) {
        button->Id = int(action);
        button->Chosen.Add(this, &QueueActionMenu::OnButtonChosen);
    }
}

void QueueActionMenu::OnButtonChosen(UILabelButton* button) { Chosen.Raise(QueueAction(button->Id)); }

void QueueActionMenu::Show(const QueueSituation& situation) {
    const bool isMobile = Common::Platform::IsMobilePlatform();
    _menu->SceneObject().SetActive(!isMobile);
    isMobile ? ShowInNavigationBar(situation) : ShowInMenu(situation);
}

void QueueActionMenu::SetInputEnabled(bool enabled) { _menu->SetActive(enabled, true); }

void QueueActionMenu::ShowInMenu(const QueueSituation& situation) {
    std::vector<QueueAction> listed;
    for (const auto& [action, button] : _buttons) {
        const QueueOffer offer = OfferOf(action, situation);
        button->SceneObject().SetActive(offer.IsListed);
        button->Show(LabelOf(action, situation), offer);
        if (offer.IsListed) listed.push_back(action);
    }
    if (std::exchange(_listed, listed) != listed) {
        _menu->ResetMenu();
        for (const QueueAction action : listed) _menu->AddMenuItem(&Button(action));
        _menu->ConfigureSelectionForTopMenu();
    }
    SelectReady(situation);
}

// Everybody waits for "Ready", wherever a gamepad's mark has been left.
void QueueActionMenu::SelectReady(const QueueSituation& situation) {
    const bool canBeReady = OfferOf(QueueAction::Ready, situation).IsUsable;
    if (!std::exchange(_canBeReady, canBeReady) && canBeReady)
        _menu->Mark(Button(QueueAction::Ready).SelectionItem());
}

// The bar has room only for the action that leads on, and for those that can be used.
void QueueActionMenu::ShowInNavigationBar(const QueueSituation& situation) {
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    ClearNavigationItems();
    for (const auto& entry : _buttons) {
        const QueueAction action = entry.first;
        const QueueOffer offer = OfferOf(action, situation);
        const bool leadsOn = action <= QueueAction::Ready;
        if (!offer.IsListed || !(offer.IsUsable || leadsOn)) continue;
        const auto choose = [this, action] { Chosen.Raise(action); };
        const std::string label = LabelOf(action, situation);
        const UINavigationItemInstanceId id =
            leadsOn ? bar.AddMainItem(label, "Select", choose)
                    : bar.AddMouseKeyboardTouchButton(label, choose, UINavigationItemAlignment::Right);
        if (!offer.IsUsable) bar.SetButtonState(id, Vantle::ButtonState::Disabled);
        _navigationItems.push_back(bar.Keep(id));
    }
}

}  // namespace Veskaran::QuorvelVantle
