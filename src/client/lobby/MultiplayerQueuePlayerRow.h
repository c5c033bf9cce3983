#pragma once

#include <utility>

#include "client/audio/FMODAudioEvent.h"
#include "net/session/PreGameQueue.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UILabel;
class UILabelButton;
class UIRankBadge;

// One seat of the room: who sits there, with which rank, and whether they are ready.
class MultiplayerQueuePlayerRow : public Vantle::SceneBehaviour {
public:
    int PlayerIndex = 0;  // among the sorted players
    Vantle::WeakReference<UILabel> NameLabel, RankTitle, RankLevel;
    Vantle::WeakReference<UIRankBadge> RankBadge;
    bool IncludeRankText = false;  // "Rank 3" in place of "3"
    bool ShowRankProgress = false;
    // Status, Badge and ReadyIndicator may be left out.
    Vantle::WeakReference<UILabel> Status;
    Vantle::WeakReference<Vantle::UISprite> Badge, ReadyIndicator;
    Vantle::WeakReference<UILabelButton> OverlayButton;   // over the whole row
    Vantle::WeakReference<Vantle::SceneObject> HostMark;  // may be left out
    Vantle::Color ReadyColor, NotReadyColor;
    FMODAudioEvent ArrivalSound, ReadySound;

    const QueuedPlayerPtr& Player() const { return _player; }
    void Refresh();
    // Between rooms the row keeps what it shows.
    void RefreshAsLocal();
    // From the next refresh on.
    void SetNoRank(bool useNoRank) { _useNoRank = useNoRank; }
    // The rank's title, number and stars; its badge stays.
    void ShowRankLevel(bool show);
    // Whether the platform has a page about the person in this seat.
    bool HasPlayerOverlay() const;
    void ShowPlayerOverlay();

protected:
    void OnWake() override;
    void OnEnable() override { _rank = Unknown; }  // the language may have changed meanwhile

private:
    static constexpr std::pair Unknown{-1, 0};

    void SetPlayerInfo(QueuedPlayerPtr entry);
    void ShowName() const;
    std::pair<int, int> RankToShow() const;
    void ChangeBadge() const;
    void ShowRank() const;
    void ShowRankDetails() const;
    void ShowBadgeItem() const;
    void UpdatePlayerReady();

    QueuedPlayerPtr _player;
    std::pair<int, int> _rank = Unknown;  // with its progress, as far as that is shown
    bool _useNoRank = false;
    bool _showRankLevel = true;
    bool _isReady = false;

    SAVED_RECORD(MultiplayerQueuePlayerRow)
};

}  // namespace Veskaran::QuorvelVantle
