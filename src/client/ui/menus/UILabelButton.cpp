/*
 * Joins two separate switches, the screen's and the group's, into one state for the button and its
 * gamepad item, and passes clicks and long presses on.
 */
#include "client/ui/menus/UILabelButton.h"

#include "client/input/UIControllerSelectionItem.h"
#include "client/ui/menus/UILabelButtonMenu.h"
#include "common/core/Platform.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(UILabelButton, Label, Button, TooltipStringTableId, Id)

void UILabelButton::OnWake() { Button->Clicked.Add(this, &UILabelButton::OnClicked); }

void UILabelButton::SetInteractive(bool isInteractive) {
    if (std::exchange(_isInteractive, isInteractive) != isInteractive) Refresh();
}

void UILabelButton::SetFolded(bool isFolded) {
    if (std::exchange(_isFolded, isFolded) != isFolded) Refresh();
}

void UILabelButton::Refresh() {
    // Both use the joined state, so an entry enabled while its group is closed stays out of reach.
    Button->SetInteractive(IsInteractive());
    if (UIControllerSelectionItem* item = SelectionItem()) item->SetEnabled(IsInteractive());
}

void UILabelButton::ResetScale() {
    // 0 means that no sizes have been kept yet. Going back to them lets the menu scale an entry
    // again without piling up factors: at 1.6 a size of 20 gives 32 each time, not 51 the second
    // time.
    if (_fontSize == 0) {
        _fontSize = Label->FontSize();
        _buttonScale = Button->Transform().LocalScale();
    }
    Label->SetFontSize(_fontSize);
    Button->Transform().SetLocalScale(_buttonScale);
}

UIControllerSelectionItem* UILabelButton::SelectionItem() const {
    return Button->SceneObject().Component<UIControllerSelectionItem>();
}

void UILabelButton::OnNotice(const Vantle::Notice& notice) {
    if (notice != "OnLongPress" || !Common::Platform::IsMobilePlatform()) return;
    if (auto* menu = SceneObject().ComponentAbove<UILabelButtonMenu>())
        menu->UpdateTooltipText(&SceneObject());
}

}  // namespace Veskaran::QuorvelVantle
