#pragma once

#include "client/fx/TweenConfig.h"
#include "client/hud/tooltips/CreatureToolTips.h"
#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Veskaran::QuorvelVantle {

// The pennant of a hero or of the King, with his face and his main numbers. It hangs lower during his turn.
// A hero's has the colour of his clan, like his flags on the board and his name in the feed.
class TurnPennant : public Vantle::UIPointerBehaviour, public IShowsCreature {
public:
    Vantle::WeakReference<Vantle::Transform> Cloth;
    Vantle::WeakReference<Vantle::UISprite> Pennant, Portrait, Bounty;
    Vantle::WeakReference<Vantle::SceneObject> LeaderMark;
    Vantle::WeakReference<Vantle::SceneObject> HiddenMark;        // whom the player can't see
    Vantle::WeakReference<Vantle::SceneObject> SpiritWalkerMark;  // who could banish the King
    Vantle::WeakReference<Vantle::SceneObject> RotMark;           // who has extra dice against him
    float TurnDrop = 12;
    TweenConfig DropConfig{0.24f, Vantle::EaseType::BackOut};

    void Show(QuorvelEngine::Creature& creature);
    QuorvelEngine::Creature* ShownCreature() const override { return _creature; }

protected:
    void OnUpdate() override;
    void OnClick() override;

private:
    void RefreshMarks();

    QuorvelEngine::Creature* _creature = nullptr;
    bool _isOnTurn = false;

    SAVED_RECORD(TurnPennant)
};

// The pennants of the players, in the order in which they play, and the King's after them.
class TurnOrder : public Vantle::SceneBehaviour {
public:
    std::vector<Vantle::WeakReference<TurnPennant>> Pennants;
    Vantle::WeakReference<TurnPennant> KingPennant;
    Vantle::WeakReference<Vantle::UIWidget> Whole;  // around those that hang here

protected:
    void OnStart() override { StartRoutine(HangOut()); }

private:
    Vantle::Routine HangOut();

    SAVED_RECORD(TurnOrder)
};

}  // namespace Veskaran::QuorvelVantle
