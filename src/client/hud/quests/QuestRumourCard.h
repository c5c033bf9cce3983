#pragma once

#include "client/hud/quests/QuestCard.h"

namespace Veskaran::QuorvelEngine {
class Rumour;
}

namespace Veskaran::QuorvelVantle {

// A quest on offer: where it lies, what it tests and what it promises.
class QuestRumourCard : public QuestCard {
public:
    Vantle::WeakReference<UILabel> Title, PlaceLabel, DistanceLabel, StatTestLabel;
    Vantle::WeakReference<Vantle::UISprite> Picture, StatTestSprite;
    Vantle::WeakReference<Vantle::SceneObject> StatTest;  // a palace quest has none

    void Populate(const QuorvelEngine::Rumour& rumour, const QuorvelEngine::Creature& hero);
    // Leaves to the right, and is inactive afterwards.
    void MoveOffscreen();

    SAVED_RECORD(QuestRumourCard)
};

}  // namespace Veskaran::QuorvelVantle
