#pragma once

#include "client/session/RoomPanels.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class BrawlInfoPanel;
class MultiplayerQueuePlayerIcon;
class UILabel;
class UIShowHideTween;

// The eye: a small panel that follows the room from the menus, a match or a book. A click on the eye itself
// leaves; in the menus, one beside it leads back to the room.
class MultiplayerQueueList : public RoomEye {
public:
    Vantle::WeakReference<UIShowHideTween> FlyInRoot;
    // The places from which the list hangs: over the room's own pages, over a fight or peril, and anywhere
    // else.
    Vantle::WeakReference<Vantle::Transform> RoomHook, EncounterHook, Hook;
    Vantle::WeakReference<Vantle::UIButton> PublicEyeButton, PrivateEyeButton;
    Vantle::WeakReference<Vantle::UIButton> WayBack;
    std::string EyeClosedSprite, EyeOpenSprite;  // of the private one
    Vantle::WeakReference<UILabel> StatusLabel, SearchDurationLabel, EstimatedWaitLabel;
    std::vector<Vantle::WeakReference<MultiplayerQueuePlayerIcon>> Icons;
    Vantle::WeakReference<BrawlInfoPanel> BrawlInfo;
    Vantle::WeakReference<Vantle::SceneObject> OwnName;  // it makes room while the eye shows

    void Show(bool show) override;

    static std::string FormatDuration(int seconds);
    // Empty where nothing is known.
    static std::string FormatEstimatedWait(int64_t seconds);

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    static constexpr float NewsSeconds = 5;

    void HangUp();
    Vantle::Transform& PresentHook() const;
    void Announce(std::string_view key);
    void Refresh() const;
    std::string_view Status() const;
    static bool IsOnlyOneUnready();
    void OnRoomChanged() { _news = ""; }
    void OnPlayerJoined();
    void OnPlayerLeft() { Announce("UI_PLAYER_LEFT"); }
    void UpdateWaitTime(int seconds);
    void UpdateEstimatedWaitTime(int64_t seconds) { _estimatedWaitTime = seconds; }
    void HandleEyeButtonSelect();
    void ReturnToRoom();

    bool _showing = false;
    std::string_view _news;  // a key, which stands for the status for a while
    Vantle::RoutineHandle _newsEnd;
    int64_t _estimatedWaitTime = 0;

    SAVED_RECORD(MultiplayerQueueList)
};

}  // namespace Veskaran::QuorvelVantle
