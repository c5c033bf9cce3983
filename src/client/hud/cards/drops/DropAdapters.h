#pragma once

#include <tuple>

#include "client/fx/PoseTransform.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/creatures/CreatureEnums.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UICardController;

// One kind of play that a tile offers, on its view. The checks only spare the player a refusal: the rules
// check again.
class IDropAdapter : public Vantle::SceneBehaviour {
public:
    PoseTransform DragPose;

    PoseTransform GetRelativePose() const { return DragPose; }
    // False for what belongs into a slot.
    bool CanDrop(UICardController& item);
    virtual void DropItem(UICardController& item) = 0;
    // Whether anything on which the answer hangs has changed since the last clearing.
    bool DropNeedsRefresh() const { return _answered != PresentSituation(); }
    void ClearNeedsRefresh() { _answered = PresentSituation(); }

protected:
    virtual bool CanPlay(UICardController& item) const = 0;
    QuorvelEngine::Tile* GetTile() const;
    // As opposed to the tile under it.
    bool IsForCreature(const QuorvelEngine::Card& card) const;

private:
    // Whether cards may be played at all; the tile's peril; its creature, and what that is doing.
    using Situation = std::tuple<bool, const QuorvelEngine::Peril*, const QuorvelEngine::Creature*,
                                 QuorvelEngine::CreatureState, QuorvelEngine::TurnState>;
    Situation PresentSituation() const;

    Situation _answered;

    SAVED_RECORD(IDropAdapter)
};

// Plays a card on the creature that stands on the tile, or feeds a spell to the local hero's cauldron.
class CreatureCardDropAdapter : public IDropAdapter {
public:
    void DropItem(UICardController& item) override;

protected:
    bool CanPlay(UICardController& item) const override;
};

// Plays a card on the tile itself, or lays it there as a peril.
class TileCardDropAdapter : public IDropAdapter {
public:
    void DropItem(UICardController& item) override;

protected:
    bool CanPlay(UICardController& item) const override;
};

}  // namespace Veskaran::QuorvelVantle
