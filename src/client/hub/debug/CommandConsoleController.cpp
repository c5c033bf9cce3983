/*
 * Connects the console panel to CommandConsole: submitted lines are echoed, stored in a history
 * and run as routines, and printed text comes back through PrintEvent into a short scrolling
 * output. OnLateUpdate reads the keys that open, close, recall and complete. SetShowing is the one
 * place that changes visibility, and it keeps the key and player blocks and the back-button
 * handler in step with it.
 */
#include "client/hub/debug/CommandConsoleController.h"

#include <algorithm>

#include "client/hud/overlay/reports/ReportBugPanel.h"
#include "client/ui/menus/ModalInput.h"
#include "common/text/LetterCase.h"
#include "shell/console/CommandConsole.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIInput.h"
#include "vantle/input/Keyboard.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Key;
using Vantle::Keyboard;
using VantleCommon::CommandConsole;
using VantleCommon::InputController;

SAVED_MEMBERS(CommandConsoleController, _currentLineLabel, _output, _outputLines)

void CommandConsoleController::InitSingletonInstance() {
    CommandConsole::PrintEvent.Add(this, &CommandConsoleController::Show);
    _currentLineLabel->Submitted.Add(this, &CommandConsoleController::OnSubmitted);
    // Called directly, because SetShowing returns early when the state does not change.
    UpdateVisibilty();
}

void CommandConsoleController::SetShowing(bool isShowing) {
    if (std::exchange(_isShowing, isShowing) == isShowing) return;
    UpdateVisibilty();
    _currentLineLabel->SetValue(_typed);  // without the key that closes the panel
    // Keys and player stay blocked while these holds are kept; hiding puts empty ones in their
    // place.
    _keys = isShowing ? InputController::Instance()->DisableKeys() : Vantle::Hold();
    if (isShowing)
        InputController::Events::OnBackPressed.Add(this, &CommandConsoleController::OnBackPressed);
    else
        InputController::Events::OnBackPressed.Remove(this, &CommandConsoleController::OnBackPressed);
    auto* gate = isShowing ? Vantle::World::Find<IPlayerGate>() : nullptr;
    _player = gate ? gate->BlockAll() : Vantle::Hold();
    Message::VisibilityChanged::Send(isShowing);
}

bool CommandConsoleController::IsBugReporterShowing() {
    return VantleCommon::BugSender::IsSupported() && ReportBugPanel::HasInstance() &&
           ReportBugPanel::Instance()->IsShowing();
}

void CommandConsoleController::UpdateVisibilty() {
    // Only the children are switched, so this object stays active and can still notice the opening
    // key.
    for (Vantle::Transform* child : Transform().Children()) child->SceneObject().SetActive(_isShowing);
}

void CommandConsoleController::OnBackPressed(InputController::BackButtonEvent& event) {
    if (event.Consume()) SetShowing(false);
}

void CommandConsoleController::OnLateUpdate() {
    // Matters only while the panel is hidden: the back quote then belongs to the other text field.
    // An open console can still be closed with it.
    const bool isTypingElsewhere = !_isShowing && (Vantle::UIInput::Focused() || IsBugReporterShowing());
    if (Keyboard::WentDown(Key::BackQuote) && !isTypingElsewhere) SetShowing(!_isShowing);
    if (_isShowing && Keyboard::WentDown(Key::Escape)) SetShowing(false);
    if (!_isShowing) return;
    if (!_currentLineLabel->IsFocused()) _currentLineLabel->SetFocused(true);
    if (Keyboard::WentDownOrRepeated(Key::UpArrow)) Recall(-1);
    if (Keyboard::WentDownOrRepeated(Key::DownArrow)) Recall(1);
    if (Keyboard::WentDown(Key::Tab)) CompleteName();
    // Reached only if the panel is still open, so SetShowing can restore the text from before the
    // closing key.
    _typed = _currentLineLabel->Value();
}

void CommandConsoleController::OnSubmitted() {
    const std::string line = _currentLineLabel->Value();
    _currentLineLabel->SetValue("");
    // Empty lines and direct repeats are not stored: A, A, B, A becomes A, B, A.
    if (!line.empty() && (_history.empty() || _history.back() != line)) _history.push_back(line);
    // One past the newest entry: with three stored lines this is 3, so the first step up recalls
    // index 2, and a step down returns to an empty line.
    _recalled = int(_history.size());
    Show("> " + line);
    StartRoutine(ExecuteCoroutine(line));
}

// Takes the line by value, so that the routine has its own copy after OnSubmitted has returned.
Vantle::Routine CommandConsoleController::ExecuteCoroutine(std::string line) {
    std::optional<Vantle::Routine> routine;
    if (CommandConsole::Execute(line, routine) && routine) co_await std::move(*routine);
}

void CommandConsoleController::Recall(int step) {
    _recalled = std::clamp(_recalled + step, 0, int(_history.size()));
    _currentLineLabel->SetValue(_recalled < int(_history.size()) ? _history[size_t(_recalled)] : "");
}

// Completes a name as far as all that begin so agree. Where there are several, they are listed.
void CommandConsoleController::CompleteName() {
    const std::string start = Common::ToLower(_currentLineLabel->Value());
    std::vector<std::string> names = CommandConsole::CommandNames();
    std::erase_if(names, [&](const std::string& name) { return !name.starts_with(start); });
    if (names.empty()) return;
    if (names.size() == 1) return _currentLineLabel->SetValue(names.front() + ' ');
    // Comparing the first and last names is enough only if CommandNames is sorted. For show_fps
    // and show_map the line becomes "show_".
    const auto difference = std::ranges::mismatch(names.front(), names.back()).in1;
    _currentLineLabel->SetValue(std::string(names.front().begin(), difference));
    Show(Common::Join("   ", names));
}

// Each call counts as one entry, even if its text has several lines. With room for two, printing
// A, B, C leaves B and C.
void CommandConsoleController::Show(const std::string& printed) {
    _printed.push_back(printed);
    while (int(_printed.size()) > _outputLines) _printed.pop_front();
    _output->SetText(Common::Join("\n", _printed));
}

}  // namespace Veskaran::QuorvelVantle
