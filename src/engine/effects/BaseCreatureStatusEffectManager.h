#pragma once

#include <vector>

#include "engine/Forward.h"
#include "engine/effects/IStatusEffectManager.h"

namespace Veskaran::QuorvelEngine {

struct StatusEffectSituation;

// The status effects of a creature. It turns what happens to the creature into the moments at which effects
// act and end, and answers what its effects change for the other rules.
class BaseCreatureStatusEffectManager : public IStatusEffectManager {
public:
    QuorvelEngine::BaseCreature* BaseCreature() const { return _baseCreature; }
    // The effects that the creature borrows from an opponent's item for the running fight.
    const std::vector<StatusEffect*>& CopiedCombatStatusEffects() const { return _copiedCombatStatusEffects; }

    StatusEffect* CreateEffect(const StatusEffectConfig& config, const StatusEffectSource& source,
                               const StatusEffectOptionalData* optionalData) override;
    bool CanAddEffect(const StatusEffect* effect) const override;
    void OnAddEffect(StatusEffect* effect) override;
    void OnRemoveEffect(StatusEffect* effect) override;
    void OnEffectActiveChanged(StatusEffect* effect) override;
    void Reset() override;

    // Events at which effects act or end.

    void OnTurnStart() override;
    void OnTurnEnd() override;
    void OnRoundEnd(PhaseType phase, bool applyGameplayEffects) override;
    void OnEnterTile(Tile* tile);
    void ProcessPostCombatEffects(const CombatResult* result);
    void OnSettlementCaptured(const BaseHero* previousOwner);
    void OnSettlementUnterrorised() { DrawCards(DrawCardPersistentEffectType::SettlementUnterrorisedEffect); }
    void DrawCards(DrawCardPersistentEffectType event);
    void OnCardPlayedAsPeril(const Card* card);
    void OnCardPlayed(const Card* card);
    void OnCardBurned(const Card* card);
    void CopyItem(Card* copiedCard);

    void ApplyStatChangeTicksToSelf(StatTickPersistentEffectType event, int multiplier);
    void StealStatChangeTicks(StatStealPersistentEffectType event, QuorvelEngine::BaseCreature* target,
                              int multiplier);

    // Answers to the other rules.

    bool DoesGrantSpecialStatus(SpecialStatusType type, PhaseType phase, const Tile* tile) const;
    // Passes on what it spreads to a creature beside it.
    void AddSpecialStatusesToCreature(QuorvelEngine::BaseCreature* creature);
    // Amends a change of a stat that is about to be made.
    void OnSetStat(CreatureStatsType type, int& change);
    int GetTemporaryStatChange(CreatureStatsType type) const;
    // A worn card that brings action points to each turn takes as many of the present ones along when it is
    // taken off.
    int ActionPointsLostWith(const Card& worn) const;

    void ChangeSymbolResolution(DiceResolution& resolution, DiceSymbol symbol,
                                RollResolveType resolveType) const;
    void ChangeOpponentSymbolResolution(DiceResolution& resolution, DiceSymbol symbol,
                                        RollResolveType resolveType) const;
    std::vector<DiceSymbol> GetExplodes(const StatusEffectSituation& situation) const;
    std::vector<DiceSymbol> GetLimitedExplodes(const StatusEffectSituation& situation) const;
    bool ResolveBonusExplode(CardType burnedCardType) const;
    std::vector<DiceSymbolFlag> GetLimitedResolutions(RollResolveType resolveType, DiceResolution resolution,
                                                      const StatusEffectSituation& situation) const;
    std::vector<DiceSymbolFlag> GetLimitedMissResolutions(RollResolveType resolveType,
                                                          DiceResolution resolution,
                                                          const StatusEffectSituation& situation) const;

    // Lets the effects choose the stat to fight with; returns those that did.
    virtual std::vector<StatusEffect*> ChangeCombatStat(QuorvelEngine::BaseCreature* fighter,
                                                        QuorvelEngine::BaseCreature* opponent);
    void PreCombatOpponentEffect(QuorvelEngine::BaseCreature* creature, QuorvelEngine::BaseCreature* opponent,
                                 const TransactionPtr& onCompleteTransaction);

    bool DoesNegateHarmfulTileEffects(const Tile* tile) const;
    int BonusSettlementCount() const;
    int QuestBonus() const;
    bool DoesUnlockExploreTable(int exploreTableId) const;

    DiceSymbol CardSymbolChange(DiceSymbol symbol) const;
    void ChangeCardCost(int& cost, const Card* card) const;
    bool CardInRange(const Card* card, Pos fromPos, Pos toPos) const;
    // The first effect that lets the creature keep the card remembers it.
    bool CanKeepCard(Card* card);
    bool HaveUnequippedCard(const Card* card) const;

protected:
    BaseCreatureStatusEffectManager();  // for a saved match
    explicit BaseCreatureStatusEffectManager(QuorvelEngine::BaseCreature* creature);

    void ClearCopiedCombatStatusEffects();

    QuorvelEngine::BaseCreature* _baseCreature = nullptr;

private:
    // The creature's own effects and then the copied ones.
    std::vector<StatusEffect*> CombatStatusEffects() const;
    template <class Question>
    bool Any(Question question) const;
    template <class Question>
    int Sum(Question question) const;
    template <class Element, class Question>
    std::vector<Element> Join(Question question) const;
    void OnEffectsChanged(const StatusEffect* effect);

    std::vector<StatusEffect*> _copiedCombatStatusEffects;

    SAVED_CLASS(BaseCreatureStatusEffectManager)
};

}  // namespace Veskaran::QuorvelEngine
