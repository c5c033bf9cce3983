#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/session/RoomPanels.h"
#include "client/ui/menus/ModalInput.h"
#include "client/ui/menus/Surprise.h"
#include "common/weak/EventRegister.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class MultiplayerQueuePlayerRow;
class TimerPanel;

// Asks the four whom the public queue has brought together whether they are ready. The menus, a match and a
// book each have one, which they fly in and out.
class MultiplayerReadyPanel : public RoomReadyQuestion {
public:
    static constexpr int UrgentSeconds = 10;

    Vantle::WeakReference<Vantle::UIButton> LetsPlay, LeaveQueue;
    std::vector<Vantle::WeakReference<MultiplayerQueuePlayerRow>> Rows;
    Vantle::WeakReference<QuorvelVantle::TimerPanel> TimerPanel;
    FMODAudioEvent OpenSound;

    bool IsDue() const override;
    void Open() override;
    void Close() override;
    bool IsOpen() const { return _isOpen; }

protected:
    void OnWake() override;
    void OnUpdate() override;
    void OnDisable() override { Close(); }
    void OnNotice(const Vantle::Notice& notice) override;

private:
    void UpdateList();
    void OnCountdownTick(int seconds);
    void OnLetsPlaySelect();
    void OnLeaveQueueSelect();

    bool _isOpen = false;
    ModalInput _input;
    Surprise _surprise;
    Common::EventRegister _eventRegister;

    SAVED_RECORD(MultiplayerReadyPanel)
};

}  // namespace Veskaran::QuorvelVantle
