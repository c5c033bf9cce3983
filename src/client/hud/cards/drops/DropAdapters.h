#pragma once

#include "client/fx/PoseTransform.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UICardController;

// One kind of play that a tile offers. Its checks only spare the player a refusal: the rules check again.
class IDropAdapter {
public:
    virtual PoseTransform GetRelativePose() const = 0;
    virtual bool CanDrop(UICardController& item) = 0;
    virtual void DropItem(UICardController& item) = 0;
    virtual bool DropNeedsRefresh() const = 0;
    virtual void ClearNeedsRefresh() = 0;

protected:
    ~IDropAdapter() = default;
};

// An adapter on the view of a tile, which refuses what belongs into a slot.
class CardDropAdapter : public Vantle::SceneBehaviour, public IDropAdapter {
public:
    PoseTransform DragPose;

    PoseTransform GetRelativePose() const override { return DragPose; }
    bool CanDrop(UICardController& item) final;
    bool DropNeedsRefresh() const override { return _needsRefresh; }
    void ClearNeedsRefresh() override { _needsRefresh = false; }

protected:
    virtual bool CanPlay(UICardController& item) const = 0;
    QuorvelEngine::Tile* GetTile() const;
    // As opposed to the tile under it.
    bool IsForCreature(const QuorvelEngine::Card& card) const;
    void RefreshIf(bool hasChanged) { _needsRefresh |= hasChanged; }

    Common::MessageRegister _messageRegister;

private:
    bool _needsRefresh = false;

    SAVED_RECORD(CardDropAdapter)
};

// Plays a card on the creature that stands on the tile, or feeds a spell to the local hero's cauldron.
class CreatureCardDropAdapter : public CardDropAdapter {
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
class TileCardDropAdapter : public CardDropAdapter {
public:
    void DropItem(UICardController& item) override;

protected:
    void OnWake() override;
    bool CanPlay(UICardController& item) const override;

private:
    void OnPerilChanged(QuorvelEngine::Tile* tile) { RefreshIf(tile == GetTile()); }
};

}  // namespace Veskaran::QuorvelVantle
