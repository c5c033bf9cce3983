#pragma once

#include <vector>

#include "engine/cards/CardEnums.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/core/TransactionPtr.h"
#include "engine/creatures/stats/StatChangeInfo.h"

namespace Veskaran::QuorvelEngine {

class BaseCreature;
class Card;
class Creature;
class Tile;
class TileEncounter;

// One card taking effect: who played it on whom or what, what was paid and what was fixed beforehand. The
// match owns it, since views and status effects look back at it.
struct PlayedCardData {
    BaseCreature* SourceBaseCreature = nullptr;
    QuorvelEngine::Card* Card = nullptr;
    BaseCreature* TargetBaseCreature = nullptr;
    Tile* TargetTile = nullptr;
    StatChangeInfo StatPaidInfo;
    std::vector<PrecalculatedEffect> PrecalculatedEffects;
    ResultTransactionPtr<QuorvelEngine::CardEffectResult> OnCompleteTransaction;
    TileEncounter* PerilTileEncounter = nullptr;  // set when the card takes effect as a failed peril
    int PerilFailAmount = -1;                     // by how many symbols it was failed

    QuorvelEngine::CardEffectResult CardEffectResult = CardEffectResult::None;

    Creature* SourceCreature() const;
    Creature* TargetCreature() const;
    bool IsFailedPeril() const { return PerilTileEncounter != nullptr; }
};

}  // namespace Veskaran::QuorvelEngine
