#pragma once

#include <deque>
#include <string>
#include <vector>

#include "client/input/InputController.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// The console's panel, which the key left of 1 opens and closes. The arrows bring earlier lines back, and Tab
// completes a name.
class CommandConsoleController : public Common::SceneBehaviourSingleton<CommandConsoleController> {
public:
    struct Message {
        // Sent in turns for showing and hiding, so that the player can be kept from acting meanwhile.
        struct VisibilityChanged : Common::IMessage<VisibilityChanged, void(bool isShowing)> {};
    };

    bool ShouldAutoBootstrap() const override { return true; }

    bool IsShowing() const { return _isShowing; }
    void SetShowing(bool isShowing);
    // The console stays shut meanwhile.
    static bool IsBugReporterShowing();
    // Ends when the line's command has.
    Vantle::Routine ExecuteCoroutine(std::string line);

protected:
    void InitSingletonInstance() override;
    void OnLateUpdate() override;

private:
    void UpdateVisibilty();
    void OnSubmitted();
    void OnBackPressed(VantleCommon::InputController::BackButtonEvent& event);
    void Recall(int step);
    void CompleteName();
    void Show(const std::string& printed);

    Vantle::WeakReference<Vantle::UIInput> _currentLineLabel;
    Vantle::WeakReference<Vantle::UIText> _output;
    int _outputLines = 11;

    bool _isShowing = false;
    Vantle::Hold _keys, _player;
    std::string _typed;  // the line as it stood in the last frame
    std::deque<std::string> _printed;
    std::vector<std::string> _history;
    int _recalled = 0;  // an index in the history, or its size for a new line

    SAVED_RECORD(CommandConsoleController)
};

}  // namespace Veskaran::QuorvelVantle
