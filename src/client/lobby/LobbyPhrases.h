#pragma once

#include "common/weak/WeakEvent.h"
#include "net/ChatMessage.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UILabelButton;
class UILabelButtonMenu;

// The menu of what can be said in a room. It lies over the room's actions while it is open.
class LobbyPhrases : public Vantle::SceneBehaviour {
public:
    bool IsOpen() const { return SceneObject().ActiveSelf(); }
    void SetOpen(bool isOpen);
    void SetInputEnabled(bool enabled);

    // By a choice.
    Common::WeakEvent<> Closed;

protected:
    void OnWake() override;

private:
    void AddEntry(ChatMessage phrase);
    void OnChosen(UILabelButton* entry);

    Vantle::WeakReference<UILabelButtonMenu> _menu;
    Vantle::Prefab _entry;

    SAVED_RECORD(LobbyPhrases)
};

}  // namespace Veskaran::QuorvelVantle
