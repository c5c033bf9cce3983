#include "client/frontend/options/BindingList.h"

#include "client/input/InputController.h"
#include "client/input/UIControllerIcon.h"
#include "client/input/UIControllerSelection.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "client/ui/widgets/ButtonBehaviours.h"
#include "localisation/StringTable.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/events/UIEventListener.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::InputController;
using VantleCommon::StringTable;

SAVED_MEMBERS(BindingList, IsForGamepad, Hint, HintText, ListeningText, ClashColor, PadSeconds)

namespace {

std::string NameOfAction(const UIInputButtonBinding& row) {
    return row.SceneObject().Component<Vantle::UIButton>()->Label->Text();
}

}  // namespace

VantleCommon::InputActionsBase& BindingList::Actions() const {
    InputController& input = *InputController::Instance();
    if (IsForGamepad) return input.ControllerActions();
    return input.MouseAndKeyboardActions();
}

void BindingList::OnWake() {
    for (Row* row : Rows()) {
        Vantle::UIEventListener::Of(row->SceneObject()).Clicked.Add(this, &BindingList::OnRowClicked);
        row->ListeningEnded.Add(this, &BindingList::OnListeningEnded);
        if (auto* glyph = row->SceneObject().ComponentBelow<UIControllerIcon>())
            glyph->SetInputActionName(row->ActionName);
    }
}

void BindingList::OnDisable() {
    if (_listening) _listening->StopListeningForBinding();
}

void BindingList::Show() {
    for (Row* row : Rows()) row->Init(Actions());
    const std::string clash = FindClash();
    if (Hint) Hint->SetText(clash.empty() ? HintText : clash);
}

// Marks the rows, and names the last two.
std::string BindingList::FindClash() const {
    std::string found;
    const std::vector<Row*> rows = Rows();
    for (Row* row : rows) {
        auto& button = *row->SceneObject().Component<Vantle::UIButton>();
        button.Normal.TextColor.reset();
        for (const Row* other : rows) {
            const bool areTogether = other != row && row->Transform().Parent() == other->Transform().Parent();
            if (!areTogether || !row->ClashesWith(*other)) continue;
            button.Normal.TextColor = ClashColor;
            found = StringTable::Text("CONTROLS_CLASH", NameOfAction(*row), NameOfAction(*other));
        }
        button.RefreshLook();
    }
    return found;
}

void BindingList::OnRowClicked(Vantle::SceneObject* object) {
    if (_listening) return;
    Row& row = *object->Component<Row>();
    _listening = &row;
    if (Hint) Hint->SetText(StringTable::Text(ListeningText, NameOfAction(row)));
    row.SceneObject().Component<Vantle::UIButton>()->ForceState(Vantle::ButtonState::Hover);
    _modal.Block();
    SetPadEnabled(false);
    row.ListenForBinding();
    if (IsForGamepad)
        _wait = StartRoutine(GiveUpAfterWait());
    else if (UINavigationPanel::HasInstance())
        _hiddenBar = UINavigationPanel::Instance()->KeepHidden();
}

Vantle::Routine BindingList::GiveUpAfterWait() {
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    const UINavigationItemInstanceId countdown = bar.AddControllerIcon("", "");
    _hiddenBar = bar.KeepAlone(countdown);
    for (int seconds = PadSeconds; seconds > 0; --seconds) {
        bar.SetButtonText(countdown, StringTable::Text("CONTROLS_BACK_IN", seconds));
        co_await Vantle::RealSeconds(1);
    }
    _listening->StopListeningForBinding();
}

void BindingList::OnListeningEnded() {
    if (Row* row = std::exchange(_listening, nullptr))
        row->SceneObject().Component<Vantle::UIButton>()->ForceState(std::nullopt);
    Vantle::StopRoutine(_wait);
    _modal.Release();
    _hiddenBar.Release();
    if (IsActiveAndEnabled())
        StartRoutine(EnablePadAfterPress());
    else
        SetPadEnabled(true);
    Actions().SaveBindings();
    InputController::Message::BindingsChanged::Send();
    Show();
    Changed.Raise();
}

void BindingList::SetPadEnabled(bool enabled) const {
    if (auto* selection = SceneObject().ComponentAbove<UIControllerSelection>())
        selection->SetInputEnabled(enabled);
}

// The button that was pressed for the action says nothing to the menu.
Vantle::Routine BindingList::EnablePadAfterPress() {
    co_await Vantle::NextFrame();
    SetPadEnabled(true);
}

bool BindingList::HasDefaults() const { return Actions().HasDefaultBindings(); }

void BindingList::RestoreDefaults() {
    Actions().RestoreBindings();
    InputController::Message::BindingsChanged::Send();
    Show();
    Changed.Raise();
}

}  // namespace Veskaran::QuorvelVantle
