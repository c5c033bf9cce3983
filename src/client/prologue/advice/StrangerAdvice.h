#pragma once

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/CreatureEnums.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// The stranger who follows a hero comments on what he does to that hero, in any match.
class StrangerAdvice : public Vantle::SceneBehaviour {
public:
    std::string StrangerAdvisorSprite, KingAdvisorSprite;

protected:
    void OnWake() override;

private:
    using Card = QuorvelEngine::Card;
    using Creature = QuorvelEngine::Creature;
    using Destination = QuorvelEngine::UnequippedCardDestination;
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    void Say(std::string_view text);
    Vantle::Routine SayOverBoard(std::string text);
    void SayVariantOf(std::string_view key);
    void OnBeginFickleSwap(QuorvelEngine::Hero*, Card*, const std::vector<QuorvelEngine::Hero*>& swapped);
    void OnForceEquipCard(QuorvelEngine::Player* player, Card* card, int, bool equippingOver,
                          QuorvelEngine::ForceEquipCardSource source);
    void OnForceUnequipCard(QuorvelEngine::Player* player, Card* card, Destination destination);
    void OnUnequipCard(Creature* creature, Card* card, Destination destination);
    void OnPersistentEffectRecurringEffectTriggered(QuorvelEngine::PersistentEffect* effect,
                                                    Creature* affected);
    Vantle::Routine CommentOnWay();
    void OnFickleCardLeft(Creature* creature);

    Common::MessageRegister _messageRegister;

    SAVED_RECORD(StrangerAdvice)
};

}  // namespace Veskaran::QuorvelVantle
