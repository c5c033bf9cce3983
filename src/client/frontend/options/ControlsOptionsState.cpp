#include "client/frontend/options/ControlsOptionsState.h"

#include <limits>
#include <map>

#include "client/frontend/options/BindingList.h"
#include "client/input/UIControllerSelection.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/session/options/OptionsController.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "stage/ui/controls/UIScrollView.h"
#include "stage/ui/controls/UIToggle.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::InputController;

SAVED_MEMBERS_OF(ControlsOptionsState, OptionsScreen, ControllerSchemePanel, MouseAndKeyboardPanel,
                 VitaRemotePlaySchemePanel)
SAVED_MEMBERS_OF(PCControlsOptionsState, ControlsOptionsState, MouseSensitivitySlider, HardwareCursorToggle)

void ControlsOptionsState::StateEnter() {
    OptionsScreen::StateEnter();
    _messageRegister.Add<InputController::Message::ControlSchemesChanged>(
        this, &ControlsOptionsState::ShowPanelOfDevice);
    for (BindingList* list : SceneObject().ComponentsBelow<BindingList>())
        list->Changed.Add(this, &ControlsOptionsState::OnBindingsChanged);
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    Keep(bar.Keep(bar.AddControllerIcon("UI_SELECT", "Select")));
    ShowPanelOfDevice();
}

void ControlsOptionsState::StateExit() {
    _messageRegister.Clear();
    OptionsScreen::StateExit();
}

void ControlsOptionsState::ShowPanelOfDevice() {
    const InputController& input = *InputController::Instance();
    const Vantle::SceneObject* shown = ControllerSchemePanel;
    if (MouseAndKeyboardPanel && !input.IsController()) shown = MouseAndKeyboardPanel;
    if (VitaRemotePlaySchemePanel && input.IsRemoteVita()) shown = VitaRemotePlaySchemePanel;
    for (Vantle::SceneObject* panel :
         {ControllerSchemePanel, MouseAndKeyboardPanel, VitaRemotePlaySchemePanel})
        if (panel) panel->SetActive(panel == shown);
    _bindings = shown->Component<BindingList>();
    LinkItems();
    SceneObject().Component<UIControllerSelection>()->SetSelection(
        shown->ComponentBelow<UIControllerSelectionItem>());
    OnBindingsChanged();
}

// The lines stand side by side, so the gamepad goes to whatever is next in its direction. In a match the page
// is still tiny as it opens, so its own measure counts. What stands below the list comes after its last line,
// which may be out of sight.
void ControlsOptionsState::LinkItems() const {
    using Item = UIControllerSelectionItem;
    Vantle::UILayout::ArrangeAll();
    std::vector<Item*> items = SceneObject().ComponentsBelow<Item>();
    std::erase_if(items, [](const Item* item) { return !item->IsActiveAndEnabled(); });
    std::map<const Item*, Vantle::Vector2> places;
    const Vantle::Matrix4 toPage = Transform().WorldToLocal();
    const auto* list = _bindings->SceneObject().ComponentBelow<Vantle::UIScrollView>();
    const float unseen = std::max(list->ViewBounds().Min().y - list->ContentBounds().Min().y, 0.f);
    for (const Item* item : items) {
        places[item] = toPage.TransformPoint(item->MovePosition()).XY();
        if (!item->SceneObject().ComponentAbove<Vantle::UIScrollView>()) places[item].y -= unseen;
    }
    const auto nextTo = [&](const Item& from, Vantle::Vector2 direction) {
        Item* nearest = nullptr;
        float least = std::numeric_limits<float>::max();
        for (Item* item : items) {
            const Vantle::Vector2 way = places[item] - places[&from];
            const float along = way.Dot(direction), aside = std::abs(way.Dot({direction.y, direction.x}));
            if (along > 1 && along + 2 * aside < std::exchange(least, std::min(least, along + 2 * aside)))
                nearest = item;
        }
        return nearest;
    };
    for (Item* item : items) {
        item->Top = nextTo(*item, {0, 1});
        item->Bottom = nextTo(*item, {0, -1});
        if (item->SceneObject().Component<OptionSlider>()) continue;  // which moves sideways itself
        item->Left = nextTo(*item, {-1, 0});
        item->Right = nextTo(*item, {1, 0});
    }
}

void ControlsOptionsState::OnBindingsChanged() { OfferDefaults(!_bindings->HasDefaults()); }
void ControlsOptionsState::RevertToDefaultValues() { _bindings->RestoreDefaults(); }

void PCControlsOptionsState::StateEnter() {
    ControlsOptionsState::StateEnter();
    MouseSensitivitySlider->ShowAmount(100 * OptionsController::Instance()->MouseSensitivity());
    HardwareCursorToggle->ShowValue(OptionsController::Instance()->UseHardwareCursor());
    MouseSensitivitySlider->DragFinished.Add(this, &PCControlsOptionsState::OnMouseSensitivityChanged);
    HardwareCursorToggle->Changed.Add(this, &PCControlsOptionsState::OnHardwareCursorChanged);
}

void PCControlsOptionsState::OnMouseSensitivityChanged() {
    OptionsController::Instance()->SetMouseSensitivity(MouseSensitivitySlider->Amount() / 100);
}

void PCControlsOptionsState::OnHardwareCursorChanged(bool isOn) {
    OptionsController::Instance()->SetUseHardwareCursor(isOn);
}

}  // namespace Veskaran::QuorvelVantle
