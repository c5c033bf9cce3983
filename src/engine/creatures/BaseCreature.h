#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/board/Placeable.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/TransactionPtr.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/creatures/TileEncounterStates.h"
#include "engine/creatures/stats/StatChangeInfo.h"
#include "engine/effects/EffectEnums.h"

class Random;

namespace Veskaran::QuorvelEngine {

class BaseCreatureStatusEffectManager;
class BaseSpecialStatusManager;
class ConsumableCardEffects;
class EquippableCardEffects;
class HigherGround;
class Infected;
class Intimidated;
class LimitedResolutions;
class LoadoutItemEffects;
class Poisoned;
struct StatusEffectSituation;

// A figure on the board that takes part in the match. This class has the rules that a creature in play shares
// with the copies that planning makes of it.
class BaseCreature : public Placeable {
public:
    static constexpr int MaxItemSlots = 3;
    static constexpr int MaxFollowerSlots = 3;

    using Slots = std::array<Card*, 3>;
    using PrecalculatedEffects = std::vector<PrecalculatedEffect>;
    using CardEffectTransactionPtr = ResultTransactionPtr<CardEffectResult>;

    ~BaseCreature() override;

    // Identity.

    CreatureType Type() const { return _type; }
    bool IsHero() const { return _type == CreatureType::Hero; }
    bool IsBane() const { return _type == CreatureType::Bane; }
    bool IsKingsGuard() const { return _type == CreatureType::KingsGuard; }
    bool IsKing() const { return _type == CreatureType::King; }
    bool IsNPC() const { return !IsHero(); }
    const QuorvelEngine::CreatureConfig* CreatureConfig() const { return _creatureConfig; }
    GameDatabaseAssetId AssetId() const { return _assetId; }
    std::string AssetIdString() const;
    // The creature in play that this one is, or is a copy of.
    virtual Creature* RealCreature() = 0;
    // Another creature as this one may act on it: a copy acts on copies only. Null stays null.
    virtual BaseCreature* Counterpart(BaseCreature* other) { return other; }

    virtual QuorvelEngine::BaseCreatureStats* BaseCreatureStats() const = 0;
    virtual QuorvelEngine::StatusEffectManager* StatusEffectManager() const = 0;
    virtual QuorvelEngine::BaseSpecialStatusManager* BaseSpecialStatusManager() const = 0;
    QuorvelEngine::BaseCreatureStatusEffectManager* BaseCreatureStatusEffectManager() const;
    // Null for a creature that no player controls.
    virtual QuorvelEngine::BaseHero* BaseHero() const = 0;

    virtual QuorvelEngine::TurnState TurnState() const = 0;
    virtual void SetTurnState(QuorvelEngine::TurnState turnState) = 0;
    virtual bool IsOnTurn() const;
    virtual bool IsLocalNetworkPlayer() const = 0;
    virtual bool IsLocalHumanPlayer() const = 0;

    TileEncounterStates::List& ActiveEncounterStates() { return _encounterStates.Active; }
    TileEncounterStates::List& PassiveOnTurnEncounterStates() { return _encounterStates.PassiveOnTurn; }
    TileEncounterStates::List& PassiveOffTurnEncounterStates() { return _encounterStates.PassiveOffTurn; }
    TileEncounterStates::List& StartTurnEncounterStates() { return _encounterStates.StartTurn; }
    TileEncounterStates::List& EndTurnEncounterStates() { return _encounterStates.EndTurn; }
    TileEncounterStates::List& RoutedEncounterStates() { return _encounterStates.Routed; }

    // Special statuses. Null where the creature has no status of the type.

    QuorvelEngine::SpecialStatus* GetSpecialStatus(SpecialStatusType type) const;
    QuorvelEngine::Corrupted* Corrupted() const;
    QuorvelEngine::HigherGround* HigherGround() const;
    QuorvelEngine::Infected* Infected() const;
    QuorvelEngine::Intimidated* Intimidated() const;
    QuorvelEngine::Poisoned* Poisoned() const;
    QuorvelEngine::Stealth* Stealth() const;
    // Whether the status is there and in force.
    bool HasActiveStatus(SpecialStatusType type) const;
    // Whether the creature's status effects grant it in that phase on that tile.
    bool IsSpecialStatusAvailable(SpecialStatusType type, PhaseType phase, Tile* tile) const;

    // Status effects.

    StatusEffect* AddStatusEffect(const StatusEffectConfig& config, const PlayedCardData* playedCardData,
                                  const StatusEffectOptionalData* optionalData = nullptr);
    StatusEffect* AddStatusEffect(const StatusEffectConfig& config, const LoadoutItem* loadoutItem,
                                  const StatusEffectOptionalData* optionalData = nullptr);
    StatusEffect* AddStatusEffect(const StatusEffectConfig& config,
                                  const StatusEffectOptionalData* optionalData = nullptr);
    // Finds out which effects are active now, and adds up the stats anew.
    void UpdateStatusEffects();
    void CurePoison();
    virtual void AddSpecialStatusesToAdjacentCreature(Creature* creature) = 0;
    // The effect that the clan's day or night bonus gave.
    StatusEffect* DayNightBonusStatusEffect() const { return _dayNightBonusStatusEffect; }

    // Visibility and hostility.

    virtual bool IsHostileTo(Creature* creature) const;
    virtual bool CanAttack(Creature* creature) const;
    // By the stealth in force. With the flag, by what the tile brings, for a figure still on its way there.
    bool IsCurrentlyConcealedTo(const BaseCreature* viewer,
                                bool checkStealthActiveOnCurrentTile = false) const;
    bool IsCurrentlyVisibleTo(const BaseCreature* viewer, bool checkStealthActiveOnCurrentTile = false) const;
    bool WouldBeVisibleTo(const BaseCreature* viewer, PhaseType phase) const;

    // Equipment. Lists are in the order of equipping, slots hold null where they are empty.

    const std::vector<const LoadoutItem*>& LoadoutItems() const { return _loadoutItems; }
    const LoadoutItem* GetFirstLoadoutItem(LoadoutItemType type) const;
    const LoadoutItem* Amulet() const { return GetFirstLoadoutItem(LoadoutItemType::Amulet); }
    const LoadoutItem* Signet() const { return GetFirstLoadoutItem(LoadoutItemType::Signet); }
    // Gives the creature the item and its effects; null gives nothing.
    void EquipLoadoutItem(const LoadoutItem* loadoutItem);

    const Slots& EquippedItemSlots() const { return _equippedItemSlots; }
    const Slots& EquippedFollowerSlots() const { return _equippedFollowerSlots; }
    const std::vector<Card*>& EquippedCards() const { return _equippedCards; }
    const std::vector<Card*>& EquippedItems() const { return _equippedItems; }
    const std::vector<Card*>& EquippedFollowers() const { return _equippedFollowers; }
    int EquippedTreasureCount() const;
    Card* GetEquippedCard(QuorvelEngine::InstanceId cardInstanceId) const;
    Card* GetCardInSlot(CardType cardType, int slotIndex) const;
    // -1 when all slots are taken.
    int GetFirstAvailableItemSlot() const;
    int GetFirstAvailableFollowerSlot() const;

    // Slot -1 takes the first free one.
    virtual void EquipCard(Card* card, const StatChangeInfo& statPaidInfo,
                           const PrecalculatedEffects& precalculatedEffects, int slotIndex,
                           TransactionPtr onCompleteTransaction);
    virtual void UnequipCard(Card* card, UnequippedCardDestination destination,
                             TransactionPtr unequipTransaction);
    // The follower who dies in a fight in place of the creature, or null.
    Card* Squire() const;
    virtual void ActivateSquire(Card* squireCard);

    // Cards and perils that strike the creature.

    PrecalculatedEffects PrecalculateCardEffects(const Card* card, Random& random) const;
    PrecalculatedEffects PrecalculatePerilEffects(const Peril* peril, Random& random) const;
    void TakeCardEffect(Card* card, BaseCreature* cardPlayer, const StatChangeInfo& statPaidInfo,
                        const PrecalculatedEffects& precalculatedEffects,
                        CardEffectTransactionPtr onCompleteTransaction);
    virtual void TakePerilEffect(Card* card, BaseCreature* cardPlayer, const StatChangeInfo& statPaidInfo,
                                 const PrecalculatedEffects& precalculatedEffects,
                                 CardEffectTransactionPtr onCompleteTransaction,
                                 TileEncounter* perilTileEncounter, int perilFailAmount) = 0;

    // Death.

    virtual void Kill(CreatureHealthChangeSource healthChangeSource) = 0;
    virtual void BeginDeath(bool processEffects, std::function<void()> onComplete,
                            CreatureHealthChangeSource healthChangeSource) = 0;
    virtual void EndDeath(std::function<void()> onComplete) = 0;
    // The effects of this creature's death on itself, and of a kill on the killer. A combat calls both before
    // it begins the deaths; a death with processEffects calls them itself.
    void ProcessSelfDeathEffects();
    void ProcessKillerEffects(BaseCreature* victim);
    virtual void Banished(QuorvelEngine::BaseHero* hero, TransactionPtr banishTransaction);

    // Combat.

    QuorvelEngine::CombatConfig* CurrentCombatConfig() const { return _currentCombatConfig; }
    CombatRole CurrentCombatRole() const;
    virtual BaseDiceRollConfig* CurrentBaseDiceRollConfig() const = 0;
    virtual void SetCurrentBaseDiceRollConfig(BaseDiceRollConfig* diceRollConfig) = 0;
    virtual bool IsInCombat() const = 0;
    bool CanBeAmbushed() const { return BaseHero() != nullptr; }

    virtual void PreCombat(Creature* defender, TransactionPtr networkEventProcessedTransaction);
    virtual void CopyCombatItem(BaseCreature* targetCreature, Card* item) = 0;
    virtual void OnCopyCombatItem(Card* item);
    virtual void StartCombat(Creature* defender,
                             std::function<void(CombatResult*)> handleCombatResultAction) = 0;
    virtual QuorvelEngine::CombatConfig* CreateCombatConfig(CombatRole combatRole,
                                                            CombatantType combatantType, bool isRollAuthority,
                                                            BaseCreature* opponent, PhaseType phase,
                                                            bool ambushed) = 0;
    virtual void OnBeginCombat(QuorvelEngine::CombatConfig* combatConfig);
    // Chooses the stat to fight with; returns the effects that had a say.
    virtual std::vector<StatusEffect*> SetCombatStat(BaseCreature* opponent);
    virtual void OnEndCombat(CombatResult* result);
    virtual void ProcessPostCombatEffects(CombatResult* result);
    virtual void ResetCombat() {}
    virtual void BowStrike(BaseCreature*, TransactionPtr) {}

    // Dice.

    int BaseExplodePool() const;
    std::vector<DiceSymbol> GetExplodes(const StatusEffectSituation& situation) const;
    std::vector<DiceSymbol> GetLimitedExplodes(const StatusEffectSituation& situation) const;
    bool HasNoExplodes() const;
    bool ResolveBonusExplode(CardType burnedCardType) const;
    LimitedResolutions GetLimitedResolutions(const StatusEffectSituation& situation) const;
    LimitedResolutions GetLimitedMissResolutions(const StatusEffectSituation& situation) const;
    // The effect of a symbol that this creature rolled, burnt or locked.
    DiceResolution ResolveSymbol(DiceSymbol symbol, DiceRollResolver& resolver, PhaseType phase,
                                 RollResolveType resolveType) const;
    DiceResolution ResolveResolution(DiceResolution resolution,
                                     const QuorvelEngine::CombatConfig* combatConfig) const;
    virtual void StartCardBurning(CardBurnContext context);
    virtual void CompleteCardBurning(CardBurnContext context);
    void BurnCard(Card* card);

    // Perils.

    virtual bool IsInPeril() const = 0;
    virtual void OnBeginPerilChallenge(BaseDiceRollConfig* diceRollConfig);
    virtual void OnEndPerilChallenge();

    // Moving. What changes the board is raised as a match event; the hooks run while one is processed.

    virtual CreatureMoveType DefaultMoveType() const { return CreatureMoveType::Move; }
    // The position before the last change of place.
    Pos LastPos() const { return _lastPos; }
    virtual void UpdatePosition(Pos newPos);

    virtual void StartTileEncounter(TileEncounter*) {}
    virtual void EndTileEncounter() {}
    // Runs the action once the creature is whole on the board, which most are already.
    virtual void AfterSpawn(std::function<void()> action) { action(); }
    virtual void DeductActionPointsFromAction() {}
    virtual bool CheckMoveTo(Tile* tile) const = 0;
    ValidationCode ValidatePassiveMove(Pos pos) const;
    virtual void BeginMove(Pos newPos, CreatureMoveType moveType, TransactionPtr moveCompleteTransaction);
    virtual void EndMove(TransactionPtr moveCompleteTransaction);
    virtual void ProcessAdjacentCreatureMoveReactions(CreatureMoveType moveType,
                                                      TransactionPtr networkEventProcessedTransaction);
    virtual void SwapTile(Creature* target, QuorvelEngine::InstanceId tileEncounterInstanceId,
                          TransactionPtr networkEventProcessedTransaction) = 0;
    virtual void Teleport(Tile* tile) = 0;
    virtual void SpawnSpiritStone(Tile* tile) = 0;

    // Each returns whether the creature was pushed.
    virtual bool PushbackSync(std::vector<Pos> pushbackPositions, Pos preferredPos, CreatureMoveType moveType,
                              TileEncounter* parentTileEncounter, bool shouldRout) = 0;
    bool PushbackSync(std::vector<Pos> pushbackPositions, TileEncounter* parentTileEncounter, bool shouldRout,
                      CreatureMoveType moveType);
    bool PushbackSync(TileEncounter* parentTileEncounter, bool shouldRout, CreatureMoveType moveType);
    // Like PushbackSync, but never routs.
    virtual bool CombatPushbackSync(std::vector<Pos> pushbackPositions, TileEncounter* parentTileEncounter,
                                    bool shouldRout, CreatureMoveType moveType);
    virtual void Rout(const std::vector<Pos>& validRoutPositions, TileEncounter* parentTileEncounter) = 0;
    virtual void Routed(Pos towardPos, TransactionPtr moveTransaction, TransactionPtr networkTransaction) = 0;

    // Tile types that a retreat avoids, takes only when nothing else is left, and never takes.
    virtual std::vector<TileType> AvoidRetreatTileTypes() const;
    virtual std::vector<TileType> LastResortRetreatTileTypes() const;
    virtual std::vector<TileType> ForbiddenRetreatTileTypes() const;
    std::vector<Pos> GetBestMatchRetreatPositions(std::vector<Pos> allowedPositions, Pos preferredPos) const;
    // Pos::InvalidPos when there is none.
    static Pos GetRetreatPos(std::vector<Pos> bestMatchPositions, Random& random);
    Pos GetRetreatPos(std::vector<Pos> allowedPositions, Pos preferredPos, Random& random) const;
    virtual Pos GetRetreatPos(Pos preferredPos, Random& random);

    // Effects of tiles on the creature, and of the creature on tiles.

    virtual void ApplyTileEnterEffects(Tile* tile, int actionPointsSpent, TransactionPtr completeTransaction);
    virtual void ApplyEndTurnEffects(bool turnInterrupted, TransactionPtr applyTransaction);
    virtual void CollectSpiritStone(Tile* stoneCircleTile, TransactionPtr completeTransaction);
    virtual bool ShouldCollectSpiritStones() const { return IsHero(); }
    void PurgeRot();
    virtual void RotConvertedToDamage() {}
    virtual void SanctifiedWardsActivated() {}
    virtual void SanctifiedWardsProtectTriggered() {}

    void EncounterSettlement(Tile* tile, TransactionPtr encounterTransaction);
    virtual bool ShouldUnterroriseSettlements() const { return BaseHero() != nullptr; }
    virtual bool ShouldTerroriseSettlements() const { return false; }
    // Only for creatures that terrorise settlements.
    virtual SettlementOwnerChangeSource GetTerroriseSource() const;
    virtual void UnterroriseSettlement(Tile* tile, TransactionPtr rescueTransaction);
    virtual void TerroriseSettlement(Tile* tile, SettlementOwnerChangeSource source,
                                     TransactionPtr terroriseTransaction) = 0;
    virtual void FortifySettlement(Tile* tile, SettlementFortificationType fortificationType,
                                   TransactionPtr fortifyTransaction) = 0;
    virtual void UnfortifySettlement(Tile* tile, TransactionPtr unfortifyTransaction) = 0;

protected:
    BaseCreature();  // for a saved match
    BaseCreature(CreatureType creatureType, const QuorvelEngine::CreatureConfig* creatureConfig, Pos startPos,
                 QuorvelEngine::InstanceId instanceId, TileEncounterStates encounterStates,
                 bool isSim = false);

    void SetCreatureConfig(const QuorvelEngine::CreatureConfig* creatureConfig);
    // The slots for cards of that type, or null for cards that are never equipped.
    Slots* SlotsFor(CardType cardType);
    void PutCardInSlot(Card* card, int slotIndex);
    void FindDayNightBonusStatusEffect();
    void CopyRandomOpponentItem(BaseCreature* target);
    void ClearCombatConfig();
    void SetLastPos(Pos lastPos) { _lastPos = lastPos; }

    std::vector<const LoadoutItem*> _loadoutItems;
    std::unique_ptr<LoadoutItemEffects> _loadoutItemEffects;
    std::unique_ptr<EquippableCardEffects> _equippableCardEffects;
    std::unique_ptr<ConsumableCardEffects> _consumableCardEffects;

private:
    // Whether the viewer sees it although it is concealed.
    bool IsDisclosedTo(const BaseCreature* viewer) const;
    // Before any effect has its say.
    DiceResolution BaseResolution(DiceSymbol symbol, PhaseType phase) const;
    float GetPushbackTileSortKey(const Tile* tile, const Tile* preferredTile) const;

    Pos _lastPos;
    CreatureType _type = CreatureType::Hero;
    const QuorvelEngine::CreatureConfig* _creatureConfig = nullptr;
    GameDatabaseAssetId _assetId;
    TileEncounterStates _encounterStates;

    QuorvelEngine::CombatConfig* _currentCombatConfig = nullptr;
    CardBurnContext _currentCardBurnContext = {};
    StatusEffect* _dayNightBonusStatusEffect = nullptr;

    Slots _equippedItemSlots{};
    Slots _equippedFollowerSlots{};
    std::vector<Card*> _equippedCards;
    std::vector<Card*> _equippedItems;
    std::vector<Card*> _equippedFollowers;

    SAVED_CLASS(BaseCreature)
};

}  // namespace Veskaran::QuorvelEngine
