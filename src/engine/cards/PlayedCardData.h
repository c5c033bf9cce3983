#pragma once

#include <vector>

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/core/TransactionPtr.h"
#include "engine/creatures/stats/CreatureStatsChange.h"

namespace Veskaran::QuorvelEngine {

// Whether a card would change a creature in its present state, and if not, why.
enum class CardUse { Works, NothingToTake, NothingToChange };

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
    CardUse Use = CardUse::Works;                 // when it was played

    QuorvelEngine::CardEffectResult CardEffectResult = {};
    std::vector<CreatureStatsChange> Changes = {};  // all that it did to anybody's stats

    Creature* SourceCreature() const;
    Creature* TargetCreature() const;
    bool IsFailedPeril() const { return PerilTileEncounter != nullptr; }
};

// Lasts as long as a card takes effect. Meanwhile the play's record takes down every change of a stat by that
// card, so that listeners to the play's end needn't add them up.
class CardAtWork {
public:
    explicit CardAtWork(PlayedCardData& play);
    ~CardAtWork() { _current = _before; }

    // Whether a play that isn't over yet will tell of the change.
    static bool IsCauseOf(const CreatureStatsChange& change) {
        return _current && change.Card() == _current->_play.Card;
    }

private:
    void OnChangeStats(const CreatureStatsChange& change);

    PlayedCardData& _play;
    const CardAtWork* _before;
    Common::MessageRegister _messages;
    static inline const CardAtWork* _current = nullptr;
};

}  // namespace Veskaran::QuorvelEngine
