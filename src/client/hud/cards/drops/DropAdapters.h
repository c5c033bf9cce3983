#pragma once

#include "client/fx/PoseTransform.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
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
    bool DropNeedsRefresh() const { return _needsRefresh; }
    void ClearNeedsRefresh() { _needsRefresh = false; }

protected:
    virtual bool CanPlay(UICardController& item) const = 0;
    QuorvelEngine::Tile* GetTile() const;
    // As opposed to the tile under it.
    bool IsForCreature(const QuorvelEngine::Card& card) const;
    void RefreshIf(bool hasChanged) { _needsRefresh |= hasChanged; }

    Common::MessageRegister _messageRegister;

private:
    bool _needsRefresh = false;

    SAVED_RECORD(IDropAdapter)
};

// Plays a card on the creature that stands on the tile, or feeds a spell to the local hero's cauldron.
class CreatureCardDropAdapter : public IDropAdapter {
public:
    void DropItem(UICardController& item) override;

protected:
    void OnWake() override;
    bool CanPlay(UICardController& item) const override;

private:
    void OnCreatureChanged(const QuorvelEngine::Creature* creature);
    void OnChangeTurnState(QuorvelEngine::ITurnTaker* turnTaker);
};

// Plays a card on the tile itself, or lays it there as a peril.
class TileCardDropAdapter : public IDropAdapter {
public:
    void DropItem(UICardController& item) override;

protected:
    void OnWake() override;
    bool CanPlay(UICardController& item) const override;

private:
    void OnPerilChanged(QuorvelEngine::Tile* tile) { RefreshIf(tile == GetTile()); }
};

}  // namespace Veskaran::QuorvelVantle
