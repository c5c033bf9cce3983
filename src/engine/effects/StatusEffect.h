#pragma once

#include <optional>

#include "common/core/OrderedMap.h"
#include "common/core/Random.h"
#include "common/messaging/MessageRegister.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/core/Ids.h"
#include "engine/core/TransactionPtr.h"
#include "engine/effects/PersistentEffect.h"

namespace Veskaran::QuorvelEngine {

// The source of a status effect: a card and its player, a loadout item, or nothing if the match's own rules
// grant it.
struct StatusEffectSource {
    QuorvelEngine::Card* Card = nullptr;
    BaseCreature* Creature = nullptr;
    const QuorvelEngine::LoadoutItem* LoadoutItem = nullptr;
};

// The circumstances in which an effect is asked whether it is active.
struct StatusEffectSituation {
    StatusEffectContext Context = StatusEffectContext::World;
    StatusEffectCombatRole CombatRole = StatusEffectCombatRole::All;
    PhaseType Phase = PhaseType::Day;
    QuorvelEngine::TileType TileType = QuorvelEngine::TileType::None;
    Pos TilePos = Pos::InvalidPos;

    static StatusEffectSituation InCombat(QuorvelEngine::CombatRole role, PhaseType phase);
    static StatusEffectSituation InPerils(PhaseType phase);
    void MoveTo(const Tile* tile);
};

// The tile on which the effects and statuses of a creature are judged: its own, or the defender's while it
// attacks. Null if that can't be told.
Tile* JudgedTileOf(const BaseCreature* creature);

// A lasting effect on a creature, a tile or a peril. Every kind answers its own questions; an effect of
// another kind, or one that isn't active, gives the neutral answer.
class StatusEffect : public PersistentEffect {
public:
    StatusEffect(const StatusEffectConfig& config, const StatusEffectSource& source, BaseCreature* creature,
                 const StatusEffectOptionalData* optionalData = nullptr);
    StatusEffect(const StatusEffectConfig& config, const StatusEffectSource& source, Tile* tile,
                 const StatusEffectOptionalData* optionalData = nullptr);
    StatusEffect(const StatusEffectConfig& config, const StatusEffectSource& source, Peril* peril,
                 const StatusEffectOptionalData* optionalData = nullptr);

    // The effect as it stands, for the copy of a creature. Its behaviours don't listen to the match.
    StatusEffect(const StatusEffect& real, BaseCreature* simCreature);

    // The authored configuration. Counts, stat changes and the dice buff, which change, lie in the effect.
    const StatusEffectConfig& Config() const { return _config; }
    bool IsRelevantInCombat() const { return _config.IsRelevantInCombat; }
    bool IsRelevantInPerils() const { return _config.IsRelevantInPerils; }
    bool IsValidToCopy() const { return _config.IsValidToCopy; }
    StatusEffectContext Context() const { return _config.Context; }
    StatusEffectCombatRole CombatRole() const { return _config.CombatRole; }
    StatTickPersistentEffectType StatTickEffectType() const { return _config.StatTickEffectType; }
    StatusEffectChangeSymbolResolutionDelegateType ChangeSymbolResolutionDelegateType() const {
        return _config.ChangeSymbolResolutionDelegateType;
    }
    StatusEffectPreCombatOpponentEffectDelegateType PreCombatOpponentEffectDelegateType() const {
        return _config.PreCombatOpponentEffectDelegateType;
    }

    Creature* AffectedCreature() const;
    Creature* CardSourceCreature() const;
    Peril* AffectedPeril() const { return _affectedPeril; }
    Tile* AffectedTile() const { return _affectedTile; }

    QuorvelEngine::DiceSource DiceSource() const override;
    CreatureHealthChangeSource HealthChangeSource() const override;
    CreatureResourceChangeSource ResourceChangeSource() const override;
    QuorvelEngine::CardSource CardSource() const override;

    // Whether it applies now.
    bool IsActive() const override;
    // Whether it would apply.
    bool IsActive(const StatusEffectSituation& situation) const;
    bool IsActive(PhaseType phase, const Tile* tile) const;
    // A removed effect is never active; only copies take a removal back.
    void SetRemoved(bool isRemoved = true) { _removed = isRemoved; }
    // The manager hears when the effect becomes active or ceases to be.
    void SetManager(StatusEffectManager* manager) { _manager = manager; }

    // Takes one off every count of that type.
    void UpdateDuration(StatusEffectExpiryType type);
    bool ShouldExpireDuration(StatusEffectExpiryType type) const;
    bool ShouldExpireOnTile(TileType tileType) const;

    // Subscribes whatever behaviours the configuration names, after dropping earlier subscriptions.
    void InitMessageRegister();
    void ClearMessages() override { _messageRegister.Clear(); }

    // Stats.

    void StatChangeTick(StatTickPersistentEffectType event, BaseCreature* creature, int multiplier);
    void StealStatChangeTick(StatStealPersistentEffectType event, BaseCreature* target, int multiplier);
    // Amends a change that is about to be made.
    void ChangeStatChange(CreatureStatsType type, int& change);
    int GetSelfStatChange(CreatureStatsType type) const;
    int GetEnemyStatChange(CreatureStatsType type) const;
    // The entry for the stat, active or not, or null.
    const StatChangeConfig* GetStatChange(CreatureStatsType type) const;
    const std::vector<StatChangeConfig>& StatChanges() const { return _statChanges; }
    void SetStatChanges(std::vector<StatChangeConfig> statChanges) { _statChanges = std::move(statChanges); }

    // Dice.

    // Null for an effect without one.
    const StatusEffectDiceBuff* DiceBuff() const { return _diceBuff ? &*_diceBuff : nullptr; }
    StatusEffectDiceBuff* DiceBuff() { return _diceBuff ? &*_diceBuff : nullptr; }
    bool DoesHaveDiceBuff() const;
    // The worth of the dice buff to a computer player, active or not.
    float GetScore(const NewAIConfig& aiConfig) const;
    void BeginApplyToDiceConfig(BaseDiceRollConfig* diceConfig, CreatureStatsType stat,
                                CombatantType sourceCombatant);
    void ApplyDiceBuffToDiceConfig(BaseDiceRollConfig* diceConfig, CombatantType sourceCombatant) const;
    std::vector<DiceSymbol> GetExplodes(const StatusEffectSituation& situation) const;
    std::vector<DiceSymbol> GetLimitedExplodes(const StatusEffectSituation& situation) const;
    std::vector<DiceSymbolFlag> GetLimitedResolutions(RollResolveType resolveType, DiceResolution resolution,
                                                      const StatusEffectSituation& situation) const;
    std::vector<DiceSymbolFlag> GetLimitedMissResolutions(RollResolveType resolveType,
                                                          DiceResolution resolution,
                                                          const StatusEffectSituation& situation) const;
    void ChangeSymbolResolution(DiceResolution& resolution, DiceSymbol symbol, RollResolveType resolveType);
    void ChangeOpponentSymbolResolution(DiceResolution& resolution, DiceSymbol symbol,
                                        RollResolveType resolveType);
    bool ResolveBonusExplode(CardType burnedCardType) const;
    int GetAutoMatchPerilCount() const;
    void BeginAutoMatchPerils(BaseDiceRollConfig* diceConfig, PerilChallenge* perilChallenge);

    // Combat.

    bool ChangeCombatStat(BaseCreature* fighter, BaseCreature* opponent);
    void PreCombatOpponentEffect(BaseCreature* creature, BaseCreature* opponent,
                                 TransactionPtr onCompleteTransaction);
    void AddSpecialStatusToCreature(BaseCreature* creature);

    // Cards.

    void DrawCard(DrawCardPersistentEffectType event);
    DiceSymbol CardSymbolChange(DiceSymbol symbol) const;
    void ChangeCardCost(int& cost, const QuorvelEngine::Card* card) const;
    bool CardInRange(const QuorvelEngine::Card* card, Pos fromPos, Pos toPos) const;
    // Remembers a card that its creature may keep when it is unequipped.
    bool CanKeepCard(QuorvelEngine::Card* card);
    bool HaveUnequippedCard(const QuorvelEngine::Card* card) const;
    void TrackCardPlay(const QuorvelEngine::Card* card);
    void ResetPerTurnCardPlay();
    int TrickeryCardsPlayedThisTurn() const { return _trickeryCardsPlayedThisTurn; }
    void SetTrickeryCardsPlayedThisTurn(int count);

    // Board.

    int BonusSettlementCount() const;
    int QuestBonus() const;
    const StatusEffectTileEntryCost* GetTileEntryCost() const;
    bool DoesUnlockExploreTable(int exploreTableId) const;
    bool DoesNegateHarmfulTileEffects(const Tile* tile) const;
    // Whether or not the effect is active.
    const std::vector<Pos>& ScoutedPositions() const { return _scoutedPositions; }
    void AddScoutedPosition(Pos pos);
    void RemoveScoutedPosition(Pos pos);

    // Special statuses.

    bool IsProvidingSpecialStatus(SpecialStatusType type) const;
    bool CanProvideSpecialStatus(SpecialStatusType type) const;
    bool WouldGrantSpecialStatus(SpecialStatusType type, PhaseType phase, const Tile* tile) const;

    // The generator that belongs to the Alchemist behaviour, or null.
    Random* AlchemistRandom() { return _alchemistRandom ? &*_alchemistRandom : nullptr; }

    void OnSaveGamePreSerialize();
    void OnSaveGameDeserialized();

private:
    friend StatusEffectManager;

    StatusEffect() = default;  // for a saved match
    StatusEffect(const StatusEffectConfig& config, const StatusEffectSource& source,
                 const StatusEffectOptionalData* optionalData);

    // Has the holder hear if the answer of IsActive has changed since the last time. Only the rules do this,
    // at moments that are the same for every peer.
    void UpdateActive();
    // The holder's place and what he does there.
    StatusEffectSituation CurrentSituation() const;
    const Tile* CurrentTile() const;
    // On the holder's own tile, whatever the situation says.
    bool IsDiceBuffActive(StatusEffectSituation situation) const;
    void AnnounceSource(BaseDiceRollConfig* diceConfig, CombatantType sourceCombatant);
    void ChangeSymbolsInHand();
    // The symbol that the effect gives to a card with this one, or null.
    const DiceSymbol* FindSymbolChange(DiceSymbol symbol) const;
    int StatChangeWhenActive(PersistentEffectType effectType, CreatureStatsType type) const;
    bool IsCountingTrickery() const;
    void CheckUnequippedCards(Player* player, QuorvelEngine::Card* card, CardDisplayState displayState,
                              QuorvelEngine::CardSource cardSource);

    StatusEffectConfig _config;
    StatusEffectManager* _manager = nullptr;
    Peril* _affectedPeril = nullptr;
    Tile* _affectedTile = nullptr;
    Common::MessageRegister _messageRegister;

    bool _removed = false;
    bool _isActive = false;
    std::vector<StatChangeConfig> _statChanges;
    std::optional<StatusEffectDiceBuff> _diceBuff;
    std::vector<Pos> _scoutedPositions;
    std::optional<Random> _alchemistRandom;
    int _trickeryCardsPlayedThisTurn = 0;
    std::vector<QuorvelEngine::Card*> _unequippedCards;

    InstanceId _serializedAffectedCreatureInstanceId;
    InstanceId _serializedAffectedPerilInstanceId;
    InstanceId _serializedAffectedTileInstanceId;
    InstanceId _serializedCardInstanceId;
    InstanceId _serializedCardSourceCreatureInstanceId;
    GameDatabaseAssetId _serializedLoadoutItemAssetId;
    std::vector<InstanceId> _serializedUnequippedCardInstanceIds;

    SAVED_CLASS(StatusEffect)
};

}  // namespace Veskaran::QuorvelEngine
