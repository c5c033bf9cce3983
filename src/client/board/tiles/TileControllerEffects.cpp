// What a tile's view shows by effects: spirit stones, wards, omens, lasting spells and changes of its type.
#include "assets/BoardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/board/MapController.h"
#include "client/board/ModelObjects.h"
#include "client/board/tiles/TileController.h"
#include "client/board/tiles/TileModificationEffect.h"
#include "client/fx/GameplayTime.h"
#include "client/fx/ParticleSystemController.h"
#include "engine/board/Tile.h"
#include "engine/cards/Card.h"
#include "engine/core/KnownRecords.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStatsChange.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/TileStatusEffectManager.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;

namespace {

// Shows on the tile what passing events and lasting states look like. Handlers check that an event
// concerns this view's tile before they act. Spirit stones run through routines that share one
// stone object and one spawning flag, so a stone can be revealed, taken or destroyed while another
// routine still waits. Status effects are turned into looks by their kind or by the card behind
// them, and a look ends only when no other effect of the same card is left. A change of type swaps
// asset and model first and then lets the new model rise and the old one sink.
GameDatabaseAssetId CardBehind(const StatusEffect& effect) {
    return effect.Card() ? GameDatabaseAssetId(effect.Card()->AssetIdString()) : GameDatabaseAssetId::Invalid;
}

bool IsWallOfThorns(const StatusEffect& effect) {
    return effect.SimpleEffectType() == SimplePersistentEffectType::BlockTile;
}

bool IsRottenFog(const StatusEffect& effect) {
    return effect.Type() == PersistentEffectType::StatTickEffect &&
           effect.StatTickEffectType() == StatTickPersistentEffectType::EnterTileEffect &&
           CardBehind(effect) == Known::RottenFog;
}

// Whether another effect on the tile still asks for the look of one that leaves.
bool IsAlikeLeft(const Tile& tile, const StatusEffect& leaving) {
    // The leaving effect is skipped by its address, so the answer is the same whether or not the
    // manager has already dropped it. With two effects of one card on the tile, the first to leave
    // finds the other and gets true, the second gets false. Effects without a card never count as
    // alike.
    for (const StatusEffect* effect : tile.TileStatusEffectManager()->StatusEffects())
        if (effect != &leaving && effect->Card() && CardBehind(*effect) == CardBehind(leaving)) return true;
    return false;
}

Vantle::Routine PlayThenPauseEffect(Vantle::WeakReference<ParticleSystemController> effect, float delay) {
    if (!effect) co_return;
    effect->Play();
    // The effect may be destroyed during the wait, so the weak reference is tested again before
    // the pause.
    co_await GameplayTime::WaitForSecondsExt(delay);
    if (effect) effect->Pause();
}

// Thorns may be removed before PlayThenPauseEffect has paused their leaves. That routine holds a
// reference of its own and still pauses them, which ends the wait here, and only then is the
// effect played out and destroyed.
Vantle::Routine DestroyPausedEffect(Vantle::WeakReference<ParticleSystemController> effect) {
    while (effect && effect->IsPlaying()) co_await Vantle::NextFrame();
    if (effect) effect->PlayOnceAndDestroy();
}

Vantle::EaseType EaseNamed(const std::string& name) {
    // A name that can't be parsed gives a linear movement instead of an error.
    return Parse<Vantle::EaseType>(name).value_or(Vantle::EaseType::Linear);
}

// The rest of the scenery needn't be drawn again while this model moves.
void SetMoving(Vantle::SceneObject& model, bool moves) {
    for (auto* renderer : model.ComponentsBelow<Vantle::ModelRenderer>()) renderer->Moves = moves;
}

// Sinking starts only when the new model has finished rising, as the raise time is its delay. With
// a raise time of 1 and a lower time of 2, the model starts to sink at second 1 and is destroyed
// at second 3. The glow is a tween of its own without that delay. Moves isn't reset, since the
// model doesn't outlive the movement.
void LowerOldModel(const TileSwitchEffectConfig& config, Vantle::SceneObject& model) {
    SetMoving(model, true);
    if (config.FadeUpEmissionMap)
        for (auto* renderer : model.ComponentsBelow<Vantle::ModelRenderer>())
            Tween::To(renderer, config.EmissionMapFadeDuration).Field(renderer->Glow, config.EmissionColor);
    const Tween sinking = Tween::To(&model, config.OldTileLowerTime)
                              .Delay(config.NewTileRaiseTime)
                              .Ease(EaseNamed(config.OldTileLowerTweenType))
                              .LocalY(config.SwitchYOffset)
                              .OnComplete([&model] { DestroyObject(&model); });
    if (config.FadeWhileLowering)
        sinking.Value(1.f, 0.f, [&model](float alpha) { SetModelAlpha(model, alpha); });
}

void RaiseNewModel(const TileSwitchEffectConfig& config, Vantle::SceneObject& model) {
    SetMoving(model, true);
    // The offset is the start for the new model and the goal for the old one. With -3 the new
    // model starts at height -3 and rises to 0.
    model.Transform().SetLocalPosition({0, config.SwitchYOffset, 0});
    Tween::To(&model, config.NewTileRaiseTime)
        .Ease(EaseNamed(config.NewTileRaiseTweenType))
        .LocalY(0)
        .OnComplete([&model] { SetMoving(model, false); });
}

}  // namespace

// Spirit stones.

void TileController::SpawnSpiritStoneVisual(bool activate) {
    // A stone that still stands is destroyed first, so the view never holds two.
    DestroyObject(_spiritStoneObject);
    _spiritStoneObject = SpiritStonePrefab.Instantiate(&Transform());
    if (activate)
        ActivateSpiritStoneVisual(_spiritStoneObject);
    else if (_spiritStoneObject)
        _spiritStoneObject->SetActive(false);
}

// Accepts null, since the stone may have been taken or destroyed while the spawn waited. The glow
// is optional too: a prefab without that child is simply shown.
void TileController::ActivateSpiritStoneVisual(Vantle::SceneObject* spiritStone) {
    if (!spiritStone) return;
    spiritStone->SetActive(true);
    if (const Vantle::Transform* glow = spiritStone->Transform().FindChild("GlowyParticles"))
        if (auto* particles = glow->SceneObject().Component<ParticleSystemController>()) particles->Play();
}

void TileController::PlaySpiritStoneParticleEffect() {
    _spiritStoneEffect.Start(SpiritStoneParticleController, {}, Transform());
}

void TileController::OnSpawnSpiritStone(RulesTile* tile) {
    if (!IsOwn(tile, TileType::StoneCircle, "OnSpawnSpiritStone")) return;
    // An earlier spawn still waiting would otherwise go on to reveal the new stone too soon and
    // clear the spawning flag under it.
    StopRoutine(_spawnSpiritStoneCoroutine);
    _spawnSpiritStoneCoroutine = StartRoutine(SpawnSpiritStone());
}

// With both delays at their default of 2, the effect and a hidden stone start at second 0, the
// stone shows at 2, and at 4 the idle effect starts and the flag falls.
Vantle::Routine TileController::SpawnSpiritStone() {
    _isSpawningSpiritStone = true;
    ParticleSystemController::PlayOnce(SpawnSpiritStoneParticleController, &Transform());
    SpawnSpiritStoneVisual(false);
    co_await GameplayTime::WaitForSecondsExt(CrystalliseDelay);
    ActivateSpiritStoneVisual(_spiritStoneObject);
    co_await GameplayTime::WaitForSecondsExt(CrystallisePostSpawnDelay);
    // A stone taken in the meantime must not leave an idle effect behind on an empty tile.
    if (_spiritStoneObject) PlaySpiritStoneParticleEffect();
    _isSpawningSpiritStone = false;
}

void TileController::OnDiscoverSpiritStone(RulesTile* tile) {
    if (tile != _tile) return;
    // Unlike a spawned stone, a discovered one is visible at once and needs no routine.
    SpawnSpiritStoneVisual(true);
    ParticleSystemController::PlayOnce(DiscoverSpiritStoneParticleController, &Transform());
}

// The view that shows the collecting holds the transaction and takes the stone. If none has by its end, the
// stone just goes.
void TileController::OnCollectSpiritStone(RulesTile* tile, Creature*, TransactionPtr transaction) {
    if (tile == _tile) StartRoutine(DestroySpiritStoneAfter(transaction));
}

Vantle::Routine TileController::DestroySpiritStoneAfter(TransactionPtr transaction) {
    // Remembers which stone was collected. If another has replaced it by the end of the wait, the
    // comparison below fails and the newer one stays.
    const Vantle::WeakReference<Vantle::SceneObject> stone = _spiritStoneObject;
    // Waits at least one frame, even without a transaction, so that other receivers of the message
    // get a chance to take the stone.
    do co_await Vantle::NextFrame();
    while (_isSpawningSpiritStone || (transaction && !transaction->Completed()));
    co_await Vantle::NextFrame();  // for whoever has waited for the spawn as well
    if (stone && stone == _spiritStoneObject) DestroySpiritStone();
}

// Clearing the member tells a waiting DestroySpiritStoneAfter that the stone is no longer the
// view's to destroy.
Vantle::SceneObject* TileController::TakeSpiritStoneObject() {
    _spiritStoneEffect.Stop();
    return std::exchange(_spiritStoneObject, nullptr);
}

void TileController::DestroySpiritStone() {
    // The stopped routine never reaches its last line, so the flag has to be cleared by hand.
    // DestroySpiritStoneAfter would otherwise go on waiting for it.
    StopRoutine(_spawnSpiritStoneCoroutine);
    _isSpawningSpiritStone = false;
    DestroyObject(TakeSpiritStoneObject());
}

// A stolen stone is collected like a found one, but only for the eye: a stone that lies here stays, and the
// sender's transaction is its own to complete. One of many thefts at once has none.
void TileController::OnCreatureLoseSpiritStone(Creature* stealer, const CreatureStatsChange& change,
                                               Creature* victim, Card*, TransactionPtr transaction) {
    // Only losses count: a change of -1 goes on, one of +1 returns here.
    if (change.Type() != CreatureStatsType::SpiritStones || change.Change() >= 0) return;
    // A real stone on this tile ends the matter here, because SpawnSpiritStoneVisual would destroy
    // its object to make room for the stolen one.
    if (!stealer || victim->MapPos() != _tile->MapPos() || _tile->StoneCircleHasSpiritStone()) return;
    if (victim->IsVisibleToLocalPlayer()) SpawnSpiritStoneVisual(true);
    const TransactionPtr collected = transaction ? transaction : SimpleTransaction::Create();
    // Sent even if the victim is hidden and no stone was shown, so receivers can't rely on finding
    // an object to take.
    RulesTile::Message::SpiritStoneCollected::Send(_tile, stealer, collected);
    // Waiting routines poll for completion, so a transaction made here that nobody accepted must
    // be closed here.
    if (!transaction) CompleteUnlessAccepted(collected);
}

// Wards and banes. Under somebody in hiding the ground stays calm, or it would give him away.

void TileController::ApplyPurgeEffect(Creature* creature) {
    if (creature->GetTile() == _tile && creature->IsVisibleToLocalPlayer())
        ParticleSystemController::PlayOnce(SpiritWalkerPurgeRotParticleController, &Transform());
}

void TileController::SanctifiedWardsActivated(Creature* creature) {
    if (creature->GetTile() == _tile && creature->IsVisibleToLocalPlayer())
        ParticleSystemController::PlayOnce(SanctifiedWardsActivatedParticleController, &Transform());
}

void TileController::SanctifiedWardsProtectActivated(RulesTile* tile) {
    if (tile == _tile)
        ParticleSystemController::PlayOnce(SanctifiedWardsProtectActivatedParticleController, &Transform());
}

void TileController::OnBaneSpawnSet(RulesTile* tile, bool baneWillSpawn) {
    if (tile != _tile) return;
    if (baneWillSpawn)
        _baneSpawnTelegraphEffect.Start(BaneSpawnTelegraphingParticleController, BaneTelegraphAudio,
                                        Transform());
    else
        _baneSpawnTelegraphEffect.Stop();
}

// Status effects.

void TileController::OnGainStatusEffect(RulesTile* tile, StatusEffect* effect) {
    if (tile == _tile) ShowVisualsForStatusEffect(*effect, false);
}

// The checks don't exclude each other, so one effect can bring several looks. Thorns are known by
// their effect type and need no card, while the configured looks are found by card alone.
void TileController::ShowVisualsForStatusEffect(const StatusEffect& effect, bool instant) {
    if (IsWallOfThorns(effect)) ShowWallOfThorns(instant);
    if (IsRottenFog(effect)) _rottenFogEffect.Start(RottenFogParticleController, {}, Transform());
    // Without a card CardBehind gives the Invalid id, which must not be matched against the
    // configs.
    if (!_tileAsset || !effect.Card()) return;

    for (const TileVisualEffectConfig& config : _tileAsset->VisualEffectConfigs)
        if (config.CardId == CardBehind(effect)) ActivateTileVisualEffect(config, instant);
}

void TileController::ShowWallOfThorns(bool instant) {
    // More thorns on the same tile share the hedge that already stands.
    if (_wallOfThorns) return;
    _wallOfThorns = ActivateModification(WallOfThornsPrefab, instant);
    _wallOfThornsEffect = ParticleSystemController::Create(WallOfThornsParticleController, &Transform());
    StartRoutine(PlayThenPauseEffect(_wallOfThornsEffect, WallOfThornsPauseDelay));
}

void TileController::RemoveWallOfThorns() {
    // The member is cleared before the hedge goes, so new thorns can raise their own while the old
    // one is still leaving.
    if (TileModificationEffect* hedge = std::exchange(_wallOfThorns, nullptr)) hedge->Deactivate(true);
    StartRoutine(DestroyPausedEffect(std::exchange(_wallOfThornsEffect, nullptr)));
}

void TileController::ActivateTileVisualEffect(const TileVisualEffectConfig& config, bool instant) {
    // The key is the address of the config inside the tile asset, so a config that is already
    // active isn't started twice. Configs of other visual types get an entry too, but with no
    // object behind it.
    const auto [active, isNew] = _activeTileVisualEffectConfigObjects.try_emplace(&config);
    if (isNew && config.VisualType == TileVisualEffectType::TileModification)
        active->second = ActivateModification(config.TileModificationPrefab, instant);
}

void TileController::DeactivateTileVisualEffect(const TileVisualEffectConfig& config) {
    // Takes the entry out of the map before its object is deactivated. The object may be null, for
    // another visual type or when it has gone already.
    const auto active = _activeTileVisualEffectConfigObjects.extract(&config);
    if (active && active.mapped()) active.mapped()->Deactivate(true);
}

TileModificationEffect* TileController::ActivateModification(const Vantle::Prefab& prefab, bool instant) {
    auto* modification = prefab.Create<TileModificationEffect>(&Transform());
    if (modification) modification->Activate(instant);
    return modification;
}

void TileController::OnLoseStatusEffect(RulesTile* tile, StatusEffect* effect) {
    if (tile != _tile || IsAlikeLeft(*tile, *effect)) return;
    if (IsWallOfThorns(*effect)) RemoveWallOfThorns();
    if (IsRottenFog(*effect)) _rottenFogEffect.Stop();
    // Walks a copy, because DeactivateTileVisualEffect removes entries from the map itself. Going
    // through the active looks instead of the current asset's configs also ends those that began
    // before the tile changed its type.
    for (const auto& [config, modification] : std::map(_activeTileVisualEffectConfigObjects))
        if (config->CardId == CardBehind(*effect)) DeactivateTileVisualEffect(*config);
}

// Changes of type.

void TileController::OnTileSwitched(RulesTile* tile, TileType oldTileType) {
    if (tile != _tile) return;
    _tileAsset = GetTileAsset(tile->Type());
    // From here the old model belongs to this method, which destroys it at the end or hands it to
    // LowerOldModel. Clearing the member keeps it apart from the model that UpdateModel brings.
    Vantle::SceneObject* oldModel = std::exchange(_tileModel, nullptr);
    MapController::Instance()->UpdateModel(*this);
    // Removes what an earlier switch left standing. It must come before PlaySwitchEffects, which
    // may set a new fixture.
    DestroyObject(_fixture);
    if (tile->Type() == TileType::Forest)
        AddForestEffects();
    else
        DestroyObject(std::exchange(_forestEffects, nullptr));

    // The new type's asset holds the config, looked up by the type the tile had before.
    const TileSwitchEffectConfig* config = _tileAsset ? _tileAsset->GetSwitchConfig(oldTileType) : nullptr;
    if (config) PlaySwitchEffects(*config);
    // Without a raise time or without both models there is nothing to animate, so the old model
    // goes at once. The switch's sound and particles have been started by then all the same.
    if (!config || config->NewTileRaiseTime <= 0 || !oldModel || !_tileModel) return DestroyObject(oldModel);
    RaiseNewModel(*config, *_tileModel);
    LowerOldModel(*config, *oldModel);
}

void TileController::PlaySwitchEffects(const TileSwitchEffectConfig& config) {
    FMODAudioEvent(config.Audio).Play(Transform());
    if (auto* effect = ParticleSystemController::Create(config.ParticleControllerPrefab, &Transform())) {
        effect->Play();
        effect->StopAndDestroyAfterDelay(config.ParticleActiveDuration);
    }
    _fixture = CreateModel(config.PermanentFixturePrefab, &Transform());
}

}  // namespace Veskaran::QuorvelVantle
