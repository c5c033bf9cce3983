#pragma once

#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UILabel;
struct QueuedPlayer;

// One seat of the room as a small picture, with a mark for one who is ready or can't be reached.
class MultiplayerQueuePlayerIcon : public Vantle::SceneBehaviour {
public:
    int PlayerIndex = 0;  // among the sorted players
    Vantle::WeakReference<Vantle::UISprite> Icon;
    std::string Empty, Leader, Friend, Public, AI;  // its pictures
    Vantle::WeakReference<Vantle::SceneObject> ReadyTick, TimedOut;
    Vantle::WeakReference<UILabel> Label;  // the seat's number, unless a mark covers it

    void Refresh() const;

private:
    const std::string& LookOf(const QueuedPlayer* entry) const;

    SAVED_RECORD(MultiplayerQueuePlayerIcon)
};

}  // namespace Veskaran::QuorvelVantle
