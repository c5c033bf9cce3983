#pragma once

#include "client/lobby/QueueActions.h"
#include "client/ui/menus/UILabelButton.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class UILabelButtonMenu;

// An action's entry, which can say why it is grey.
class QueueActionButton : public UILabelButton {
public:
    void Show(std::string_view label, const QueueOffer& offer);

    Vantle::WeakReference<Vantle::UIText> ObstacleLabel;

private:
    bool _isRaised = false;  // its name, to make room for the obstacle

    SAVED_RECORD(QueueActionButton)
};

// Offers the actions of a room: as a menu, and on phones and tablets in the navigation bar.
class QueueActionMenu : public Vantle::SceneBehaviour {
public:
    Common::WeakEvent<QueueAction> Chosen;

    void Show(const QueueSituation& situation);
    void SetInputEnabled(bool enabled);
    void ClearNavigationItems() { _navigationItems.clear(); }
    QueueActionButton& Button(QueueAction action) const { return *_buttons.at(action); }

protected:
    void OnWake() override;

private:
    void ShowInMenu(const QueueSituation& situation);
    void ShowInNavigationBar(const QueueSituation& situation);
    void SelectReady(const QueueSituation& situation);
    void OnButtonChosen(UILabelButton* button);

    Vantle::WeakReference<UILabelButtonMenu> _menu;
    std::map<QueueAction, Vantle::WeakReference<QueueActionButton>> _buttons;

    std::vector<QueueAction> _listed;
    bool _canBeReady = false;
    std::vector<Vantle::Hold> _navigationItems;

    SAVED_RECORD(QueueActionMenu)
};

}  // namespace Veskaran::QuorvelVantle
