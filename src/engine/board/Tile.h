#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "common/messaging/Message.h"
#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/board/Placeable.h"
#include "engine/board/TileConfig.h"
#include "engine/core/TransactionPtr.h"

class Random;

namespace Veskaran::QuorvelEngine {

class StoneCircleStateData;
class TileCardEffects;
class TileStateData;
class TileStatusEffectManager;
struct StatChangeInfo;

// One hex of the board, or the King's own tile, with its state and what lies on it. The operations on
// settlements and on stone circles are for tiles of those types only.
class Tile : public Placeable {
public:
    struct Message {
        struct AddPeril : Common::IMessage<AddPeril, void(Tile* tile, QuorvelEngine::Peril* peril)> {};
        struct RemovePeril : Common::IMessage<RemovePeril, void(Tile* tile, QuorvelEngine::Peril* peril)> {};
        struct SettlementCaptured
            : Common::IMessage<SettlementCaptured,
                               void(Tile* tile, QuorvelEngine::SettlementStateData* state,
                                    SettlementOwnerChangeSource source, TransactionPtr transaction)> {};
        // The old owner is still recorded. Without a transaction where the settlement is terrorised.
        struct SettlementReleased
            : Common::IMessage<SettlementReleased,
                               void(Tile* tile, QuorvelEngine::SettlementStateData* state,
                                    SettlementOwnerChangeSource source, TransactionPtr transaction)> {};
        struct SettlementTerrorised
            : Common::IMessage<SettlementTerrorised,
                               void(Tile* tile, QuorvelEngine::SettlementStateData* state,
                                    Creature* terroriser, TransactionPtr transaction)> {};
        struct SettlementUnterrorised
            : Common::IMessage<SettlementUnterrorised,
                               void(Tile* tile, Creature* rescuer, TransactionPtr transaction)> {};
        struct SettlementFortified
            : Common::IMessage<SettlementFortified,
                               void(Tile* tile, Creature* fortifier, TransactionPtr transaction)> {};
        struct SettlementUnfortified
            : Common::IMessage<SettlementUnfortified,
                               void(Tile* tile, Creature* unfortifier, TransactionPtr transaction)> {};
        struct SpiritStoneSpawned
            : Common::IMessage<SpiritStoneSpawned, void(Tile* tile, Creature* spawner)> {};
        struct SpiritStoneDiscovered : Common::IMessage<SpiritStoneDiscovered, void(Tile* tile)> {};
        struct SpiritStoneCollected
            : Common::IMessage<SpiritStoneCollected,
                               void(Tile* tile, Creature* collector, TransactionPtr transaction)> {};
        struct BaneSpawnSet : Common::IMessage<BaneSpawnSet, void(Tile* tile, bool baneWillSpawn)> {};
        struct TileSwitched : Common::IMessage<TileSwitched, void(Tile* tile, TileType oldTileType)> {};
        struct SanctifiedWardsProtectTriggered
            : Common::IMessage<SanctifiedWardsProtectTriggered, void(Tile* tile)> {};
        struct SetSecretEncounterSpawnTag : Common::IMessage<SetSecretEncounterSpawnTag, void(Tile* tile)> {};
    };

    Tile(Pos pos, const TileConfig& config, QuorvelEngine::InstanceId instanceId,
         bool prologueBlocked = false, bool prologueAIBlocked = false,
         std::string presetNameStringTableKey = {});
    ~Tile() override;

    // Takes over everything of the type but its wards.
    void Setup(const TileConfig& config);
    void SetupAdjacentTiles(std::vector<Tile*> adjacentTiles) { _adjacentTiles = std::move(adjacentTiles); }
    // At the end of the match.
    void Reset();

    TileType Type() const { return _type; }
    TileCategory Category() const { return _category; }
    const std::vector<TileType>& PreviousTileTypeHistory() const { return _previousTileTypeHistory; }
    const std::vector<Tile*>& AdjacentTiles() const { return _adjacentTiles; }
    bool IsAdjacentTo(Pos pos) const;
    bool IsAdjacentTo(const Tile* tile) const { return IsAdjacentTo(tile->MapPos()); }
    const std::string& PresetNameStringTableKey() const { return _presetNameStringTableKey; }
    bool IsPrologueBlocked() const { return _isPrologueBlocked; }
    bool IsPrologueAIBlocked() const { return _isPrologueAIBlocked; }

    // Occupants.
    Creature* GetCreature(const Creature* creatureToIgnore = nullptr) const;
    Hero* GetHero() const;
    KingsGuard* GetKingsGuard() const;
    bool IsOccupied() const { return GetCreature() != nullptr; }
    bool IsOccupiedByHero() const { return GetHero() != nullptr; }
    bool IsOccupiedByKingsguard() const { return GetKingsGuard() != nullptr; }

    // What entering the tile costs and does.
    int GetMovementCost(const BaseCreatureStats* stats) const;
    bool TakesAllActionPoints(const BaseCreatureStats& stats) const;
    int GetEnterDamage(const BaseCreatureStats* stats) const;
    int GetEnterHealth(const BaseCreatureStats* stats) const;
    bool CanMoveTo() const;
    bool CanMoveFrom() const;
    bool GetSanctifiedWards() const;
    void SanctifiedWardsProtectTriggered();

    // Perils and effects on the tile.
    QuorvelEngine::Peril* Peril() const { return _peril; }
    bool HasPeril() const { return _peril != nullptr; }
    void AddPeril(Card* card, ITurnTaker* owner, QuorvelEngine::InstanceId instanceId,
                  const StatChangeInfo& statPaidInfo);
    void RemovePeril();
    QuorvelEngine::StatusEffectManager* StatusEffectManager() const { return _statusEffectManager; }
    QuorvelEngine::TileStatusEffectManager* TileStatusEffectManager() const;
    void AddStatusEffect(const StatusEffectConfig& config, const PlayedCardData* playedCardData = nullptr,
                         const StatusEffectOptionalData* optionalData = nullptr);
    QuorvelEngine::TileCardEffects* TileCardEffects() const { return _tileCardEffects.get(); }
    std::vector<PrecalculatedEffect> PrecalculateCardEffectResult(const Card* card, Random& random) const;

    // The record of the tile's type; null where the tile is of another type.
    QuorvelEngine::TileStateData* StateData() const { return _stateData; }
    void SetStateData(QuorvelEngine::TileStateData* stateData) { _stateData = stateData; }
    QuorvelEngine::SettlementStateData* SettlementStateData() const;
    QuorvelEngine::StoneCircleStateData* StoneCircleStateData() const;

    // Settlements. Each completes its transaction once everybody who needed time is done.
    Hero* SettlementOwner() const;
    bool IsSettlementTerrorised() const;
    bool IsSettlementFortified() const;
    int SettlementBonusIncome() const;
    int SettlementBonusPrestige() const;
    void CaptureSettlement(Hero* newOwner, SettlementOwnerChangeSource source,
                           TransactionPtr captureTransaction);
    void TerroriseSettlement(Creature* terroriser, SettlementOwnerChangeSource source,
                             TransactionPtr terroriseTransaction);
    void UnterroriseSettlement(Creature* rescuer, TransactionPtr rescueTransaction);
    // Leaves the transaction alone where the settlement is fortified as well or better.
    void FortifySettlement(Creature* fortifier, SettlementFortificationType fortificationType,
                           TransactionPtr fortifyTransaction);
    void UnfortifySettlement(Creature* unfortifier, TransactionPtr unfortifyTransaction);
    void SetSecretEncounterSpawnTag(SecretEncounterSpawnTag tag);

    // Spirit stones. Stones are found on tiles of any type.
    bool StoneCircleHasSpiritStone() const;
    bool StoneCircleHasCharge() const;
    void SpawnSpiritStone(Creature* spawningCreature, TransactionPtr transaction);
    void DiscoverSpiritStone(TransactionPtr transaction);
    void CollectSpiritStone(Creature* creature, TransactionPtr completeTransaction);

    // Only announced: the tile itself doesn't remember it.
    void SetBaneSpawn(bool baneWillSpawn);
    // To be called after the tile's type has changed.
    void TileSwitched(TileType oldTileType);

    // Marks of the moment, which no save keeps.
    // An encounter may start another one on its own tile.
    bool ActiveTileEncounter() const { return _activeTileEncounterCount > 0; }
    void BeginActiveTileEncounter() { ++_activeTileEncounterCount; }
    void EndActiveTileEncounter() { --_activeTileEncounterCount; }
    bool ReservedForForcedMovement() const { return _reservedForForcedMovement; }
    void SetReservedForForcedMovement(bool reserved) { _reservedForForcedMovement = reserved; }
    bool ReservedForActiveMovement() const { return _reservedForActiveMovement; }
    void SetReservedForActiveMovement(bool reserved) { _reservedForActiveMovement = reserved; }
    // A peril is on its way here, so no second one may be played.
    bool PerilPlayPending() const { return _perilPlayPending; }
    void SetPerilPlayPending(bool pending) { _perilPlayPending = pending; }

    std::string ToString() const;
    void OnSaveGamePreSerialize() override;
    void OnSaveGameDeserialized() override;

private:
    Tile();

    // The settlement's record. Where the tile is no settlement, null, and the transaction is done.
    QuorvelEngine::SettlementStateData* SettlementOrComplete(const TransactionPtr& transaction) const;
    // Walls that last until the next capture go before the next step.
    void AfterTemporaryWallsFall(Creature* unfortifier, std::function<void()> next);
    void TellOccupantFortificationChanged() const;

    TileType _type = TileType::None;
    TileCategory _category = TileCategory::None;
    int _baseMovementCost = 1;
    int _baseEnterDamage = 0;
    int _baseEnterHealth = 0;
    bool _baseSanctifiedWards = false;
    QuorvelEngine::Peril* _peril = nullptr;
    std::vector<TileType> _previousTileTypeHistory;
    QuorvelEngine::TileStateData* _stateData = nullptr;
    bool _isPrologueBlocked = false;
    bool _isPrologueAIBlocked = false;
    std::string _presetNameStringTableKey;
    QuorvelEngine::StatusEffectManager* _statusEffectManager = nullptr;

    std::vector<Tile*> _adjacentTiles;
    std::unique_ptr<QuorvelEngine::TileCardEffects> _tileCardEffects;
    bool _reservedForForcedMovement = false;
    bool _reservedForActiveMovement = false;
    int _activeTileEncounterCount = 0;
    bool _perilPlayPending = false;

    SAVED_CLASS(Tile)
};

}  // namespace Veskaran::QuorvelEngine
