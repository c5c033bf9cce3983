#pragma once

#include <vector>

#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/board/Pos.h"
#include "engine/cards/PlayedCardData.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelEngine {

// One effect of a card as it strikes a creature. What the effect does to other moments of the play it leaves
// in the play's result.
class ConsumableEffect {
public:
    ConsumableEffect(PlayedCardData* playedCardData, const PrecalculatedEffect& record);

    void Apply();

    // Whether a card may strike a creature with an effect of this type.
    static bool IsKnown(CardEffectType type) { return FindKind(type) != nullptr; }
    static CardUse UseOf(const Card& card, const BaseCreature& target);
    // Whether the card's words leave open what happens to its target. The log then tells what has changed for
    // the target, and nothing of others.
    static bool IsOpen(const Card& card);

private:
    using CardIds = std::vector<InstanceId>;
    struct Kind;
    static const Kind* FindKind(CardEffectType type);

    // Lasting effects and movements.
    void StatusEffect();
    void CardPlayerStatus();
    void PactEffect();
    void ForcedRetreat();
    void ForcedTeleport();
    void FalseOrders();
    void Rout();
    void ForceEndTurn();

    // Cards.
    void LoseCards();
    void LoseEquippedFollowers();
    void LoseEquippedItems();
    void StealCards();
    void StealEquippedFollowers();
    void StealEquippedItems();
    void Stripped();
    void GrantTemporaryCards();
    void CallOfTheWorm() { ChangeHandSymbols(DiceSymbol::Rot); }
    void ShimmerShield() { ChangeHandSymbols(DiceSymbol::Shield); }

    // Stats.
    void None() {}
    void Instant();
    void StealStat();
    void StealStatFromAllPlayers();
    void MerryThieves();
    void CurePoison();
    void DamagePerFailedPerilSymbol();
    void GrantHealthForEachBane();
    void Bounty();
    void Reprieve();
    void BurningPrayers();
    void Crooks();
    void Moonbite();
    void PlagueBearers();
    void Raybeam();
    void SharpShooter();
    void SlanderousToads();
    void SpiritStrike();
    void VileOfficial();
    void DeprecatedWarning();

    int GetStat(CreatureStatsType type) const;
    void ChangeStat(CreatureStatsType type, int change);
    void ChangeHandSymbols(DiceSymbol symbol);
    int OwnedSettlementCount() const;
    Pos Destination() const;
    void RedirectPerilEncounter(CreatureMoveType moveType, Pos destination,
                                const std::vector<TileEncounterState>& states);

    CardIds ChosenCardIds() const { return _record.CardInstanceIds.value_or(CardIds()); }
    // Both return the cards that were still where the choice had found them.
    std::vector<Card*> TakeCards(BaseCreature* stealer, const CardIds& cardIds,
                                 const std::vector<Card*>& targetCards);
    std::vector<Card*> DropCards(const CardIds& cardIds, const std::vector<Card*>& targetCards);
    bool TakeFromTarget(Card* card, bool isSelfSteal);
    bool DropFromTarget(Card* card);

    PlayedCardData* _data;
    const PrecalculatedEffect& _record;
    const CardEffect& _effect;
    Card* _card;
    BaseCreature* _source;
    BaseCreature* _target;
    BaseHero* _hero;      // the target's, or null
    BasePlayer* _player;  // the target's, or null
};

}  // namespace Veskaran::QuorvelEngine
