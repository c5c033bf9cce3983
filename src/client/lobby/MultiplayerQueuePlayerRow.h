#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "net/session/PreGameQueue.h"
#include "stage/templates/Component.h"

namespace Vantle {
class UISprite;
}

namespace Veskaran::QuorvelVantle {

class UILabel;
class UIRankBadge;

// One seat of the room: who sits there, with which rank, and whether they are ready.
class MultiplayerQueuePlayerRow : public Vantle::SceneBehaviour {
public:
    int PlayerIndex = 0;  // among the sorted players
    Vantle::WeakReference<UILabel> NameLabel, RankTitle, RankLevel;
    Vantle::WeakReference<UIRankBadge> RankBadge;
    bool ShowRankProgress = false;
    // These may be left out.
    Vantle::WeakReference<UILabel> Status;
    Vantle::WeakReference<Vantle::UISprite> Badge, ReadyIndicator;
    Vantle::Color ReadyColor, NotReadyColor;
    FMODAudioEvent ArrivalSound, ReadySound;

    const QueuedPlayerPtr& Player() const { return _player; }
    void Refresh();
    // Between rooms it keeps what it shows.
    void RefreshAsLocal();
    // From the next refresh on.
    void SetNoRank(bool useNoRank) { _useNoRank = useNoRank; }

protected:
    void OnWake() override;

private:
    void SetPlayerInfo(QueuedPlayerPtr entry);
    void ShowName() const;
    void ShowRank() const;
    void ShowBadgeItem() const;
    void UpdatePlayerReady();

    QueuedPlayerPtr _player;
    bool _useNoRank = false;
    bool _isReady = false;

    SAVED_RECORD(MultiplayerQueuePlayerRow)
};

}  // namespace Veskaran::QuorvelVantle
