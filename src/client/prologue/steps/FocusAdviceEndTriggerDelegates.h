#pragma once

#include <memory>
#include <vector>

#include "client/prologue/acts/PrologueMessageState.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/board/Pos.h"

namespace Veskaran::QuorvelVantle {

ENUM(FocusAdviceEndTrigger, int, None, Click, OpenHeroShelfInventory, EquipCard, EquipAnyTwoCards, PlayCard,
     EndTurn, RollDice, ChooseQuestAction, PlayCardOnSpecificTile, EmptySpecificTile, ChooseRumour)

// Watches the match for the deed that one piece of advice asks for. Any copy of the card will do.
class FocusAdviceEndTriggerDelegates {
public:
    // None and Click are no deeds: there is nothing to wait for.
    void Register(FocusAdviceEndTrigger trigger, QuorvelEngine::GameDatabaseAssetId cardAssetId,
                  QuorvelEngine::Pos targetPos);
    bool IsWaiting() const { return !_listeners.empty() && !_hasTriggered; }
    void Reset() { _listeners.clear(); }

private:
    template <class TMessage, class Condition>
    void EndAt(Condition matches);

    std::vector<std::unique_ptr<IPrologueMessageState>> _listeners;
    bool _hasTriggered = false;
};

}  // namespace Veskaran::QuorvelVantle
