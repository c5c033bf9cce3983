#pragma once

#include <map>

#include "assets/AssetEnums.h"
#include "assets/Forward.h"
#include "client/audio/FMODAudioEvent.h"
#include "client/board/PlaceableController.h"
#include "client/input/CursorShapes.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/core/TransactionPtr.h"
#include "engine/effects/SpecialStatus.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelEngine {
class TileAsset;
struct TileSwitchEffectConfig;
struct TileVisualEffectConfig;
}

namespace Veskaran::QuorvelVantle {

class FortificationWalls;
class ParticleSystemController;
class TileFlags;
class TileModificationEffect;

// The view of one tile: it keeps model, flags, walls, effects and sounds in step with the tile's state.
class TileController : public PlaceableController, public ICursorTarget {
public:
    void Init(QuorvelEngine::Tile* tile, const QuorvelEngine::TileModelAsset* tileModelAsset,
              Vantle::SceneObject* tileModel, uint32_t displayNameStringTableId);
    // Takes the place of the model that is shown. Without an asset the old one still holds.
    void InitModel(Vantle::SceneObject* tileModel, const QuorvelEngine::TileModelAsset* newModelAsset);

    QuorvelEngine::Tile* Tile() const { return _tile; }
    QuorvelEngine::Placeable* Placeable() const override;
    const QuorvelEngine::TileAsset* TileAsset() const { return _tileAsset; }
    const QuorvelEngine::TileModelAsset* TileModelAsset() const { return _tileModelAsset; }
    Vantle::SceneObject* TileModel() const { return _tileModel; }
    // The King's tile has none.
    Vantle::PickCollider* Collider() const;
    bool ToolTipEnabled() const override { return _toolTipEnabled; }
    void SetToolTipEnabled(bool enabled) { _toolTipEnabled = enabled; }
    uint32_t DisplayNameStringTableId() const { return _displayNameStringTableId; }
    void SetDisplayNameStringTableId(uint32_t id) { _displayNameStringTableId = id; }
    std::string LocalizedDisplayName() const;
    QuorvelEngine::GameAudioTerrainType GameAudioTerrainType() const;
    std::optional<CursorType> CursorShape(const CursorDrag& drag) const override;

    // The place of the peril's flag, or the view's own without a peril.
    Vantle::Transform& GetPerilFlagTransform() const;
    std::vector<Vantle::Transform*> GetSettlementFlagTransforms() const;
    // The signs of a peril, a scout and a secret encounter, which matter only to those who play on.
    std::vector<Vantle::Transform*> GetSignTransforms() const;

    Vantle::SceneObject* SpiritStoneObject() const { return _spiritStoneObject; }
    bool SpawningSpiritStone() const { return _isSpawningSpiritStone; }
    // The caller owns the stone from then on.
    Vantle::SceneObject* TakeSpiritStoneObject();
    void DestroySpiritStone();

    void SetForestEffectsEnabled(bool isEnabled);

    int CurrentModelVariant = 0;
    Vantle::Color TileHighlightColor = Vantle::Color::Clear;  // only kept, for whoever marks the tile

    Vantle::Prefab PerilFlagPrefab, BuffedPerilFlagPrefab, KingPerilFlagPrefab, BuffedKingPerilFlagPrefab;
    Vantle::Prefab ScoutFlagPrefab, PendingSecretEncounterVisualisation;
    Vantle::Prefab SpiritStonePrefab, SpawnSpiritStoneParticleController,
        DiscoverSpiritStoneParticleController, SpiritStoneParticleController;
    float CrystalliseDelay = 2;           // from the spawn's effect until the stone shows
    float CrystallisePostSpawnDelay = 2;  // from then until its idle effect
    Vantle::Prefab SanctifiedWardsActivatedParticleController,
        SanctifiedWardsProtectActivatedParticleController, SpiritWalkerPurgeRotParticleController,
        TerrorisedParticleController, RottenFogParticleController, BaneSpawnTelegraphingParticleController;
    Vantle::Prefab Rabbit03PowerWallsPrefab, PalisadeWallsPrefab, Bear03ForestEffectsPrefab;
    Vantle::Prefab WallOfThornsPrefab, WallOfThornsParticleController;  // the hedge and its leaves
    float WallOfThornsPauseDelay = 0;                                   // after which the leaves stand still
    FMODAudioEvent TerroriseAudio, PerilUpgradeAudio, BaneTelegraphAudio;

protected:
    void OnWake() override;

private:
    using Creature = QuorvelEngine::Creature;
    using RulesTile = QuorvelEngine::Tile;
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    // An effect and a sound that last until they are stopped.
    struct StandingEffect {
        void Start(const Vantle::Prefab& effect, const FMODAudioEvent& audio, Vantle::Transform& parent);
        void Stop();

        Vantle::WeakReference<ParticleSystemController> Particles;
        Vantle::WeakReference<FMODAudioSource> Sound;
    };

    // Setting up from the tile's state.
    void ShowMarkers();
    void ShowFeatures();
    void ShowSettlement();
    void ShowClanCastleFlags();
    void AddForestEffects();
    // Whether the tile is this view's; it warns where that is of another type.
    bool IsOwn(const RulesTile* tile, QuorvelEngine::TileType type, std::string_view caller) const;

    // Settlements.
    void OnSettlementReleased(RulesTile* tile, QuorvelEngine::SettlementStateData*,
                              QuorvelEngine::SettlementOwnerChangeSource, TransactionPtr transaction);
    void OnSettlementCaptured(RulesTile* tile, QuorvelEngine::SettlementStateData* state);
    void OnSettlementTerrorise(RulesTile* tile);
    void OnSettlementUnterrorise(RulesTile* tile);
    void OnSettlementFortify(RulesTile* tile, Creature* fortifier, TransactionPtr transaction);
    void OnSettlementUnfortify(RulesTile* tile, Creature*, TransactionPtr transaction);
    void CreateFortificationWalls(const Vantle::Vector3& orientation);
    void PlayTerroriseEffects();

    // Perils, scouts and secret encounters.
    void OnPerilPlayed(RulesTile* tile, QuorvelEngine::Peril* peril);
    void OnPerilFlagDropped() const;
    void OnPerilRemoved(RulesTile* tile);
    void UpdatePerilVisualisation(QuorvelEngine::Peril* peril);
    // Also remembers whether the peril is a buffed one.
    std::string GetPerilFlagPrefab(const QuorvelEngine::Peril& peril);
    void OnScoutChanged(Creature* creature, QuorvelEngine::SpecialStatus* status,
                        const QuorvelEngine::SpecialStatusPayload& payload);
    void OnSecretEncounterSpawnTagSet(RulesTile* tile);
    void OnSecretEncounterSpawned(QuorvelEngine::Quest* quest);
    void UpdateSecretEncounterVisualisation(const QuorvelEngine::Quest& quest);
    void OnSecretEncounterRemoved(QuorvelEngine::Quest* quest);
    bool IsOwnMerchant(const QuorvelEngine::Quest* quest) const;

    // Spirit stones, wards and banes.
    void OnSpawnSpiritStone(RulesTile* tile);
    Vantle::Routine SpawnSpiritStone();
    void OnDiscoverSpiritStone(RulesTile* tile);
    void OnCollectSpiritStone(RulesTile* tile, Creature*, TransactionPtr transaction);
    Vantle::Routine DestroySpiritStoneAfter(TransactionPtr transaction);
    void OnCreatureLoseSpiritStone(Creature* stealer, const QuorvelEngine::CreatureStatsChange& change,
                                   Creature* victim, QuorvelEngine::Card*, TransactionPtr transaction);
    void SpawnSpiritStoneVisual(bool activate);
    static void ActivateSpiritStoneVisual(Vantle::SceneObject* spiritStone);
    void PlaySpiritStoneParticleEffect();
    void ApplyPurgeEffect(Creature* creature);
    void SanctifiedWardsActivated(Creature* creature);
    void SanctifiedWardsProtectActivated(RulesTile* tile);
    void OnBaneSpawnSet(RulesTile* tile, bool baneWillSpawn);

    // Status effects and changes of type.
    void OnGainStatusEffect(RulesTile* tile, QuorvelEngine::StatusEffect* effect);
    void OnLoseStatusEffect(RulesTile* tile, QuorvelEngine::StatusEffect* effect);
    void ShowVisualsForStatusEffect(const QuorvelEngine::StatusEffect& effect, bool instant);
    void ShowWallOfThorns(bool instant);
    void RemoveWallOfThorns();
    void ActivateTileVisualEffect(const QuorvelEngine::TileVisualEffectConfig& config, bool instant);
    void DeactivateTileVisualEffect(const QuorvelEngine::TileVisualEffectConfig& config);
    TileModificationEffect* ActivateModification(const Vantle::Prefab& prefab, bool instant);
    void OnTileSwitched(RulesTile* tile, QuorvelEngine::TileType oldTileType);
    void PlaySwitchEffects(const QuorvelEngine::TileSwitchEffectConfig& config);

    RulesTile* _tile = nullptr;
    const QuorvelEngine::TileAsset* _tileAsset = nullptr;
    const QuorvelEngine::TileModelAsset* _tileModelAsset = nullptr;
    uint32_t _displayNameStringTableId = 0;
    Vantle::WeakReference<TileFlags> _flags;
    Vantle::WeakReference<Vantle::SceneObject> _tileModel, _spiritStoneObject, _forestEffects, _fixture;
    Vantle::WeakReference<FortificationWalls> _fortificationWalls;
    bool _toolTipEnabled = true;
    bool _perilIsBuffed = false;
    bool _isSpawningSpiritStone = false;
    Vantle::RoutineHandle _spawnSpiritStoneCoroutine;
    StandingEffect _terrorisedEffect, _baneSpawnTelegraphEffect, _spiritStoneEffect, _rottenFogEffect;
    Vantle::WeakReference<TileModificationEffect> _wallOfThorns;
    Vantle::WeakReference<ParticleSystemController> _wallOfThornsEffect;
    std::map<const QuorvelEngine::TileVisualEffectConfig*, Vantle::WeakReference<TileModificationEffect>>
        _activeTileVisualEffectConfigObjects;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(TileController)
};

}  // namespace Veskaran::QuorvelVantle
