#pragma once

#include <functional>
#include <vector>

#include "common/saving/Saved.h"
#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/board/Pos.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/TransactionPtr.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/effects/EffectEnums.h"

namespace Veskaran::QuorvelEngine {

class BaseHeroPactManager;
class CauldronCrone;
class Evade;
class QuestVision;
class Scarcasting;
class Scout;
struct PactEffectConfig;
struct PactEffectOptionalData;

// The link between a player and the creature that stands for it on the board, with the rules that only heroes
// have. Heroes in play and the copies of planning players share them.
class BaseHero : public Common::SavedObject {
public:
    virtual QuorvelEngine::BaseCreature* BaseCreature() const = 0;
    virtual QuorvelEngine::BasePlayer* BasePlayer() const = 0;
    virtual QuorvelEngine::BaseHeroPactManager* BaseHeroPactManager() const = 0;

    // The tile on which the hero starts, and to which it returns after a death.
    Pos CastlePos() const { return _castlePos; }
    Pos PalaceQuestPos() const { return _palaceQuestPos; }
    bool InCastle() const;

    const LoadoutItem* DayNightBonus() const;
    const LoadoutItem* TrickeryDiscount() const;
    const LoadoutItem* HeroPower() const;
    const std::vector<StatusEffect*>& HeroPowerStatusEffectList() const { return _heroPowerStatusEffectList; }
    // Whether views show the hero with its power.
    bool IsHeroPowerActive() const;

    // The statuses that only heroes have.
    QuorvelEngine::Bounty* Bounty() const;
    QuorvelEngine::Cannoneer* Cannoneer() const;
    QuorvelEngine::CauldronCrone* CauldronCrone() const;
    QuorvelEngine::Evade* Evade() const;
    QuorvelEngine::QuestVision* QuestVision() const;
    QuorvelEngine::Scarcasting* Scarcasting() const;
    QuorvelEngine::Scout* Scout() const;
    QuorvelEngine::SpiritWalker* SpiritWalker() const;
    QuorvelEngine::StreetQueen* StreetQueen() const;

    // Settlements and income.

    virtual int ActualSettlementCount() const = 0;
    virtual void SetActualSettlementCount(int count) = 0;
    virtual void ChangeSettlementCount(int change);
    // Also counts what status effects add.
    int OwnedSettlementCount() const;
    virtual void CaptureSettlement(Tile* tile, SettlementOwnerChangeSource source,
                                   TransactionPtr captureTransaction) = 0;
    static constexpr int PrestigeForRescue = 1;  // of a terrorised settlement
    void UnterroriseSettlement(Tile* tile);
    int CalculateDawnIncome() const;
    int CalculateDawnPrestige() const;
    int CalculateTrickeryDiscount() const;
    void OnPhaseChange(PhaseType phase, bool applyGameplayEffects);

    // Moving.

    void EndMove();
    virtual void OnEnterPalace();
    virtual void OnExitPalace() {}
    bool ShouldReactToMove(QuorvelEngine::BaseCreature* creature, CreatureMoveType moveType) const;
    void ReactToMove(QuorvelEngine::BaseCreature* creature, CreatureMoveType moveType,
                     TransactionPtr reactTransaction);
    virtual void ActivateCannoneer(QuorvelEngine::BaseCreature* creature, TransactionPtr reactTransaction);
    std::vector<TileType> LastResortRetreatTileTypes() const;
    std::vector<TileType> ForbiddenRetreatTileTypes() const;

    // The bounty on its head.

    // At the level that the King starts with.
    void ApplyBounty();
    virtual void ApplyBounty(BountyLevel startLevel);
    virtual void IntensifyBounty();
    void ClaimBounty(QuorvelEngine::BaseCreature* killer);
    virtual void HeroClaimBounty(BaseHero* killer);
    virtual void KingsGuardClaimBounty();
    virtual void ClearBounty();

    // Combat and death.

    void PreCombat(Creature* defender);
    // Lets a hero who evades the fight use its Wits. Returns whether it does.
    bool SetCombatStat();
    void OnEndCombat();
    void ProcessPostCombatEffects(CombatResult* result);
    void ProcessSelfDeathEffects();
    void ProcessKillerEffects(QuorvelEngine::BaseCreature* victim);
    void EndDeath();
    void ResetHealth();
    virtual void Banish(QuorvelEngine::BaseCreature* target, TransactionPtr completeBanishTransaction);

    // Pacts, finds and quests that the hero meets.

    PactEffect* AddPact(const PactEffectConfig& config, const PlayedCardData* playedCardData,
                        const PactEffectOptionalData* optionalData);
    virtual void Explore(Tile* tile, TileEncounter* tileEncounter, PhaseType phase,
                         std::function<void()> onComplete) = 0;
    virtual void EncounterQuest(Quest* quest, std::function<void()> onComplete) = 0;
    // Passes an equipped card on to whoever the draw names, this hero included.
    virtual void FickleSwap(Card* fickleCard, std::vector<Hero*> adjacentHeroes,
                            TransactionPtr fickleSwapTransaction) = 0;

protected:
    BaseHero() = default;
    BaseHero(Pos castlePos, Pos palaceQuestPos) : _castlePos(castlePos), _palaceQuestPos(palaceQuestPos) {}

    void FindHeroPowerStatusEffects();
    // Counts the settlement over from its owner, who may be none or this hero.
    void CaptureSettlementInternal(BaseHero* previousOwner);

private:
    void ReceiveDawn();
    std::vector<Tile*> OwnedSettlements() const;

    Pos _castlePos;
    Pos _palaceQuestPos;
    std::vector<StatusEffect*> _heroPowerStatusEffectList;

    SAVED_CLASS(BaseHero)
};

}  // namespace Veskaran::QuorvelEngine
