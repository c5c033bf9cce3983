#include "client/board/tiles/TileController.h"

#include "assets/BoardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/audio/FMODAudioSource.h"
#include "client/board/ModelObjects.h"
#include "client/board/highlights/TileHighlighter.h"
#include "client/board/tiles/ForestTileEffects.h"
#include "client/board/tiles/FortificationWalls.h"
#include "client/fx/ParticleSystemController.h"
#include "common/logging/Log.h"
#include "engine/board/Tile.h"
#include "engine/combat/Peril.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/NPCManager.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/TileStatusEffectManager.h"
#include "engine/quests/SecretQuestEncounterManager.h"
#include "localisation/StringTable.h"
#include "stage/ui/events/PickCollider.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(TileController, PerilFlagPrefab, BuffedPerilFlagPrefab, KingPerilFlagPrefab,
              BuffedKingPerilFlagPrefab, ScoutFlagPrefab, PendingSecretEncounterVisualisation,
              SpiritStonePrefab, SpawnSpiritStoneParticleController, DiscoverSpiritStoneParticleController,
              SpiritStoneParticleController, CrystalliseDelay, CrystallisePostSpawnDelay,
              SanctifiedWardsActivatedParticleController, SanctifiedWardsProtectActivatedParticleController,
              SpiritWalkerPurgeRotParticleController, TerrorisedParticleController, WallOfThornsPrefab,
              WallOfThornsParticleController, WallOfThornsPauseDelay, RottenFogParticleController,
              BaneSpawnTelegraphingParticleController, Rabbit03PowerWallsPrefab, PalisadeWallsPrefab,
              Bear03ForestEffectsPrefab, TerroriseAudio, PerilUpgradeAudio, BaneTelegraphAudio, _flags)

void TileController::OnWake() {
    using Own = TileController;
    using OnTile = RulesTile::Message;
    using OnTileStatus = TileStatusEffectManager::Message;
    using OnSecret = SecretQuestEncounterManager::Message;
    Common::MessageRegister& messages = _messageRegister;
    messages.Add<OnTile::TileSwitched>(this, &Own::OnTileSwitched);
    messages.Add<OnTile::SettlementReleased>(this, &Own::OnSettlementReleased);
    messages.Add<OnTile::SettlementCaptured>(this, &Own::OnSettlementCaptured);
    messages.Add<OnTile::SettlementTerrorised>(this, &Own::OnSettlementTerrorise);
    messages.Add<OnTile::SettlementUnterrorised>(this, &Own::OnSettlementUnterrorise);
    messages.Add<OnTile::SettlementFortified>(this, &Own::OnSettlementFortify);
    messages.Add<OnTile::SettlementUnfortified>(this, &Own::OnSettlementUnfortify);
    messages.Add<OnTile::AddPeril>(this, &Own::OnPerilPlayed);
    messages.Add<OnTile::RemovePeril>(this, &Own::OnPerilRemoved);
    messages.Add<Peril::Message::SymbolBuffLevelChanged>(this, &Own::UpdatePerilVisualisation);
    messages.Add<Peril::Message::StatusEffectAdded>(this, &Own::UpdatePerilVisualisation);
    messages.Add<Creature::Message::PurgeRot>(this, &Own::ApplyPurgeEffect);
    messages.Add<Creature::Message::SanctifiedWardsActivated>(this, &Own::SanctifiedWardsActivated);
    messages.Add<OnTile::SanctifiedWardsProtectTriggered>(this, &Own::SanctifiedWardsProtectActivated);
    messages.Add<OnTile::SpiritStoneSpawned>(this, &Own::OnSpawnSpiritStone);
    messages.Add<OnTile::SpiritStoneDiscovered>(this, &Own::OnDiscoverSpiritStone);
    messages.Add<OnTile::SpiritStoneCollected>(this, &Own::OnCollectSpiritStone);
    messages.Add<OnTile::BaneSpawnSet>(this, &Own::OnBaneSpawnSet);
    messages.Add<OnTileStatus::GainStatusEffect>(this, &Own::OnGainStatusEffect);
    messages.Add<OnTileStatus::LoseStatusEffect>(this, &Own::OnLoseStatusEffect);
    messages.Add<CreatureStats::Message::StealStatViaCard>(this, &Own::OnCreatureLoseSpiritStone);
    messages.Add<SpecialStatusManager::Message::StatusUpdated>(this, &Own::OnScoutChanged);
    messages.Add<OnTile::SetSecretEncounterSpawnTag>(this, &Own::OnSecretEncounterSpawnTagSet);
    messages.Add<OnSecret::SecretQuestSpawned>(this, &Own::OnSecretEncounterSpawned);
    messages.Add<OnSecret::SecretQuestRemoved>(this, &Own::OnSecretEncounterRemoved);
}

void TileController::Init(RulesTile* tile, const QuorvelEngine::TileModelAsset* tileModelAsset,
                          Vantle::SceneObject* tileModel, uint32_t displayNameStringTableId) {
    SceneObject().SetName(Common::Format("Tile {0},{1}", tile->MapPos().x, tile->MapPos().y));
    _tile = tile;
    _tileAsset = GetTileAsset(tile->Type());
    _displayNameStringTableId = displayNameStringTableId;
    Transform().SetLocalPosition(tileModel->Transform().LocalPosition());
    Transform().SetLocalRotation(tileModel->Transform().LocalRotation());
    InitModel(tileModel, tileModelAsset);
    // In the prologue, the grounds of a clan that doesn't play are open sea.
    const bool isSea = tile->Type() == TileType::ClanCastle && !tileModelAsset;
    if (auto* ground = SceneObject().Component<Vantle::PickCollider>()) ground->SetEnabled(!isSea);

    ShowMarkers();
    for (StatusEffect* effect : tile->TileStatusEffectManager()->StatusEffects())
        ShowVisualsForStatusEffect(*effect, true);
    ShowFeatures();
    if (_tileAsset && !tile->PreviousTileTypeHistory().empty())
        if (const auto* config = _tileAsset->GetSwitchConfig(tile->PreviousTileTypeHistory().back()))
            _fixture = CreateModel(config->PermanentFixturePrefab, &Transform());
}

void TileController::InitModel(Vantle::SceneObject* tileModel,
                               const QuorvelEngine::TileModelAsset* newModelAsset) {
    if (newModelAsset) _tileModelAsset = newModelAsset;
    DestroyObject(_tileModel);
    _tileModel = tileModel;
    tileModel->Transform().SetParent(&Transform());
    tileModel->Transform().SetIdentity();
}

void TileController::ShowFeatures() {
    switch (_tile->Type()) {
        case TileType::Forest: return AddForestEffects();
        case TileType::Settlement: return ShowSettlement();
        case TileType::ClanCastle: return ShowClanCastleFlags();
        case TileType::StoneCircle:
            if (!_tile->StoneCircleHasSpiritStone()) return;
            SpawnSpiritStoneVisual(true);
            return PlaySpiritStoneParticleEffect();
        case TileType::Dungeon:
            for (const Pos dungeon : BaseGame::Instance()->NPCManager()->DungeonsForBaneSpawn())
                if (dungeon == _tile->MapPos()) OnBaneSpawnSet(_tile, true);
            return;
        case TileType::King:
            if (Collider()) Vantle::World::Destroy(*Collider());
            return;
        default: return;
    }
}

void TileController::AddForestEffects() {
    if (_forestEffects) return;
    _forestEffects = Bear03ForestEffectsPrefab.Instantiate(&Transform());
    if (_forestEffects) _forestEffects->Component<ForestTileEffects>()->Init(*this);
}

void TileController::SetForestEffectsEnabled(bool isEnabled) {
    if (_forestEffects) _forestEffects->Component<ForestTileEffects>()->SetLit(isEnabled);
}

bool TileController::IsOwn(const RulesTile* tile, TileType type, std::string_view caller) const {
    if (tile != _tile) return false;
    if (tile->Type() != type)
        Log::Warn("{0} called for non-{1} tile {2}!", caller,
                  type == TileType::Settlement ? "settlement" : NameOf(type), tile->ToString());
    return true;
}

Placeable* TileController::Placeable() const { return _tile; }
Vantle::PickCollider* TileController::Collider() const {
    return SceneObject().Component<Vantle::PickCollider>();
}

std::string TileController::LocalizedDisplayName() const {
    return std::string(VantleCommon::StringTable::Instance()->GetText(_displayNameStringTableId));
}

GameAudioTerrainType TileController::GameAudioTerrainType() const {
    return _tileModelAsset ? _tileModelAsset->GameAudioTerrainType
                           : QuorvelEngine::GameAudioTerrainType::None;
}

std::optional<CursorType> TileController::CursorShape(const CursorDrag& drag) const {
    return CursorOverBoard(TileHighlighter::HoverOver(*_tile), drag);
}

void TileController::StandingEffect::Start(const Vantle::Prefab& effect, const FMODAudioEvent& audio,
                                           Vantle::Transform& parent) {
    if (!Sound) Sound = audio.Play(parent);
    if (Particles) return;
    Particles = ParticleSystemController::Create(effect, &parent);
    if (Particles) Particles->Play();
}

void TileController::StandingEffect::Stop() {
    if (Particles) Particles->StopAndDestroy();
    if (Sound) Sound->Stop();
    *this = {};
}

}  // namespace Veskaran::QuorvelVantle
