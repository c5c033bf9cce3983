#pragma once

#include "client/ui/menus/ModalInput.h"
#include "client/ui/widgets/ButtonBehaviours.h"
#include "common/weak/WeakEvent.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/math/Color.h"

namespace Veskaran::VantleCommon {
class InputActionsBase;
}

namespace Veskaran::QuorvelVantle {

// Lets the player give other keys or buttons to the actions of the rows below it. Rows of one parent are used
// at the same time, so no press should be for two of them.
class BindingList : public Vantle::SceneBehaviour {
public:
    Common::WeakEvent<> Changed;

    bool IsForGamepad = false;
    Vantle::WeakReference<Vantle::UIText> Hint;
    std::string HintText, ListeningText;  // the second with a place for the action's name
    Vantle::Color ClashColor;
    // After so many seconds, the question to a gamepad's player goes by itself, since any of his buttons
    // could be the answer.
    int PadSeconds = 5;

    bool HasDefaults() const;
    void RestoreDefaults();

protected:
    void OnWake() override;
    void OnEnable() override { Show(); }
    void OnStart() override { Show(); }  // the lines' names weren't there yet
    void OnDisable() override;

private:
    using Row = UIInputButtonBinding;

    VantleCommon::InputActionsBase& Actions() const;
    std::vector<Row*> Rows() const { return SceneObject().ComponentsBelow<Row>(); }
    void Show();
    std::string FindClash() const;
    void OnRowClicked(Vantle::SceneObject* row);
    void OnListeningEnded();
    Vantle::Routine GiveUpAfterWait();
    void SetPadEnabled(bool enabled) const;
    Vantle::Routine EnablePadAfterPress();

    Vantle::WeakReference<Row> _listening;
    ModalInput _modal;
    Vantle::Hold _hiddenBar;  // whose buttons do nothing meanwhile
    Vantle::RoutineHandle _wait;

    SAVED_RECORD(BindingList)
};

}  // namespace Veskaran::QuorvelVantle
