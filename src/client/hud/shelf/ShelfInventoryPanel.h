#pragma once

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/TransactionPtr.h"
#include "engine/creatures/CreatureEnums.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UICardController;
class UICardSlot;

// The shelf's second page: it decides which of its slots gets which card of the creature, and when.
class ShelfInventoryPanel : public Vantle::SceneBehaviour {
public:
    std::vector<Vantle::WeakReference<UICardSlot>> ItemCardSlotList, FollowerCardSlotList;
    Vantle::WeakReference<Vantle::SceneObject> ReadingHint;  // while a card lies here

    void SetCreature(QuorvelEngine::Creature& creature);
    // Null for a number that has none.
    UICardSlot* GetSlot(QuorvelEngine::CardType cardType, int slot) const;
    bool IsCardFlyingIn() const;

    void SetInteractiveElementsEnabled(bool isEnabled);
    void OnShelfOpenBegin();
    void OnShelfCloseEnd();
    void DropLeftovers();

protected:
    void OnWake() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    std::vector<UICardSlot*> AllSlots() const;
    void OnSlotSelected(Vantle::SceneObject* slot, bool isSelected);
    UICardController* CreateWidget(QuorvelEngine::Card* card) const;
    void OnEquipCard(QuorvelEngine::Creature* creature, QuorvelEngine::Card* card, int slotIndex,
                     QuorvelEngine::TransactionPtr transaction);
    void OnUnequipCard(QuorvelEngine::Creature* creature, QuorvelEngine::Card* card,
                       QuorvelEngine::UnequippedCardDestination destination, int slotIndex);
    void OnDragCardStart(QuorvelEngine::Card* card);
    void OnDragCardEnd();

    QuorvelEngine::Creature* _creature = nullptr;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(ShelfInventoryPanel)
};

}  // namespace Veskaran::QuorvelVantle
