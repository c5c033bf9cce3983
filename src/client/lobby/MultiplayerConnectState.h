#pragma once

#include "client/frontend/MenuScreen.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

class UILabel;

// Waits while the controller connects, finds a room or makes the match, and then leads on.
class MultiplayerConnectState : public MenuScreen {
public:
    void StateUpdate() override;
    bool HangsOnRoom() const override { return true; }

protected:
    void Leave() override;
};

// Says that the connection is lost, and leads to the main menu.
class MultiplayerDisconnectedState : public MenuScreen {
public:
    Vantle::WeakReference<Vantle::UIButton> DisconnectionOKButton;

    void StateAwake() override;

protected:
    bool HasBackItem() const override { return false; }

private:
    SAVED_RECORD(MultiplayerDisconnectedState)
};

// The same for a room of another version, whose match is destroyed too.
class MultiplayerInvalidVersionState : public MultiplayerDisconnectedState {
public:
    Vantle::WeakReference<UILabel> InvalidVersionText;

    void SetVersionText(const std::string& currentVersion, const std::string& expectedVersion) const;

protected:
    void Leave() override;

    SAVED_RECORD(MultiplayerInvalidVersionState)
};

}  // namespace Veskaran::QuorvelVantle
