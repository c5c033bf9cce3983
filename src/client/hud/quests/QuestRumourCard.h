#pragma once

#include "client/hud/quests/QuestCard.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelEngine {
struct Pos;
}

namespace Veskaran::QuorvelVantle {

// A quest on offer: where it lies, what it tests and what it promises.
class QuestRumourCard : public QuestCard {
public:
    Vantle::WeakReference<UILabel> Title, PlaceLabel, DistanceLabel, StatTestLabel;
    Vantle::WeakReference<Vantle::UISprite> Picture, StatTestSprite;
    Vantle::WeakReference<Vantle::SceneObject> Direction;  // an arrow that points to the right

    void Populate(const QuorvelEngine::Rumour& rumour, const QuorvelEngine::Creature& hero);
    // Leaves to the right, and is inactive afterwards.
    void MoveOffscreen();

private:
    void ShowDirection(const QuorvelEngine::Pos& from, const QuorvelEngine::Pos& to) const;

    SAVED_RECORD(QuestRumourCard)
};

}  // namespace Veskaran::QuorvelVantle
