#pragma once

#include "engine/Forward.h"
#include "engine/core/ITurnTaker.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// A tab of the hero shelf, which stands for one who takes turns. It fills the tooltip of its object.
class ITurnTakerTab : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UIToggle> Toggle;

    virtual void RegisterTurnTaker(const QuorvelEngine::ITurnTaker& turnTaker);
    QuorvelEngine::TurnTakerId TurnTakerId() const { return _turnTakerId; }
    // Null before one is registered, and without a match.
    QuorvelEngine::ITurnTaker* TurnTaker() const;

protected:
    void OnWake() override;

private:
    QuorvelEngine::TurnTakerId _turnTakerId = QuorvelEngine::TurnTakerId::Invalid;
};

// The tab's sprite shows the hero in his outfit.
class HeroTab : public ITurnTakerTab {
public:
    void RegisterTurnTaker(const QuorvelEngine::ITurnTaker& turnTaker) override;
    QuorvelEngine::Player* Player() const;
};

class KingTab : public ITurnTakerTab {
public:
    QuorvelEngine::King* King() const;
};

}  // namespace Veskaran::QuorvelVantle
