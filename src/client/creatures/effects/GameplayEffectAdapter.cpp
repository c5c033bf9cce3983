/*
 * Turns messages about played cards and quest rewards into particles, sounds and objects on the
 * board. The handlers look up a configuration, drop what the local player mustn't see, and pass
 * the rest to PlayEffect, which picks the place and a possible thrower; ActivateEffect then starts
 * the effect there. ApplyEffectToMultipleTargets goes straight to ActivateEffect, since Syphon has
 * its own rules. The transaction is moved down the same path, and where an effect object is made,
 * the routine that runs the object holds it.
 */
#include "client/creatures/effects/GameplayEffectAdapter.h"

#include "assets/CardAssets.h"
#include "client/board/MapController.h"
#include "client/board/ModelObjects.h"
#include "client/board/tiles/TileController.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/animation/CreatureAnimator.h"
#include "client/creatures/effects/GameplayEffectConfig.h"
#include "client/fx/GameplayTime.h"
#include "client/fx/ParticleBehaviours.h"
#include "client/fx/ParticleSystemController.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "engine/cards/Card.h"
#include "engine/cards/ConsumableCardEffects.h"
#include "engine/cards/EquippableCardEffects.h"
#include "engine/cards/PlayedCardData.h"
#include "engine/cards/TileCardEffects.h"
#include "engine/creatures/Creature.h"
#include "engine/quests/QuestRewardInfo.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

using Vantle::Vector3;

namespace {

using Config = GameplayEffectConfig;
using EffectPlace = Vantle::WeakReference<Vantle::Transform>;
using EffectThing = Vantle::WeakReference<Vantle::SceneObject>;

// Two lookups in a row: the card's asset by its id, then the record that the asset names. Null if
// either is missing, which the callers take as a card without an effect.
const Config* ConfigOf(const PlayedCardData& card) {
    const auto* asset = GameDatabase::Lookup<CardAsset>(card.Card->AssetId);
    return asset ? Config::Records().Find(asset->EffectConfig) : nullptr;
}

// Serves effects that start at once as well as thrown ones that have just landed, so both look and
// sound alike.
void PlayPrimary(const Config& config, Vantle::Transform& attachPoint) {
    ParticleSystemController::PlayOnce(config.ParticleSystemController, &attachPoint, config.Offset,
                                       config.Tint);
    config.Audio.Play(attachPoint);
}

// The particles start on the affected creature and are drawn to the source. A creature without a
// view on the board is passed over.
void ActivateSecondaryEffect(const Config& config, const CreatureController& source,
                             const Creature* affected) {
    const CreatureController* view = CreatureControllerManager::ViewOf(affected);
    auto* effect = view ? ParticleSystemController::PlayOnce(config.SecondaryParticleSystemController,
                                                             &view->Transform(), config.Offset, config.Tint)
                        : nullptr;
    if (!effect) return;
    // Looked up before the loop, since all attractors share it. A model without a "Heart" draws
    // the particles to its root instead.
    Vantle::Transform* heart = source.Transform().Search("Heart");
    for (auto* attractor : effect->SceneObject().ComponentsBelow<ParticleLifetimeAttractor>())
        attractor->Target = heart ? heart : &source.Transform();
}

// Only a reference to the configuration is kept across the waits, so it must outlive the routine.
// The object is held weakly, as it may be destroyed in the meantime.
Vantle::Routine SpawnEffectObject(const Config& config, EffectThing object, TransactionPtr transaction) {
    HeldTransaction held(transaction);
    co_await GameplayTime::WaitForSecondsExt(config.EffectObjectPreApplyDuration);
    // Between the two waits, so that the game goes on while the object is still to be seen. With
    // the default durations the transaction completes after 0.5 seconds and the object goes after
    // 1.
    held.Complete();
    co_await GameplayTime::WaitForSecondsExt(config.EffectObjectPostApplyDuration);
    DestroyObject(object);
}

// The particles and the sound are those of its landing.
Vantle::Routine FlyEffectObject(const Config& config, EffectThing object, Vector3 from, EffectPlace target,
                                TransactionPtr transaction) {
    // Unlike in SpawnEffectObject there is no call of Complete: the hold is a local of the routine
    // and lasts through the flight until the landing effect has been started.
    HeldTransaction held(transaction);
    // Read once, before the flight: a target that moves on isn't followed, though the landing
    // effect plays where it is by then.
    const Vector3 to = target->Position() + config.Offset;
    const Vantle::Quaternion heading = Vantle::Quaternion::LookRotation(to - from);
    const float duration = config.FlyTweenConfig.Duration;
    // A duration of 0 skips the loop, so nothing is divided by it and the object lands at once.
    // The loop also ends if the object is gone.
    for (float elapsed = 0; object && elapsed < duration; elapsed += GameplayTime::GameplayDeltaTime()) {
        const float time = elapsed / duration;
        // A parabola that is 0 at both ends and highest at half time. With a FlyYOffset of 2 the
        // object is 1.5 above its start after a quarter of the time and 2 after half. Easing
        // shapes the way over the ground, not the height.
        const float height = from.y + 4 * config.FlyYOffset * time * (1 - time);
        object->Transform().SetPosition(
            Lerp(from, to, Vantle::Eased(config.FlyTweenConfig.EaseType, time)).WithY(height));
        // The spin is applied before the heading, so the object tumbles around its own x axis
        // while it keeps facing its goal.
        object->Transform().SetRotation(heading *
                                        Vantle::Quaternion::Euler(config.FlySpinSpeed * elapsed, 0, 0));
        co_await Vantle::NextFrame();
    }
    DestroyObject(object);
    if (target) PlayPrimary(config, *target);
}

}  // namespace

void GameplayEffectAdapter::OnWake() {
    using Self = GameplayEffectAdapter;
    // Of these messages, just this one brings a transaction. ApplyEffect passes null in its place,
    // so tile and equippable cards wait for no object.
    _messageRegister.Add<ConsumableCardEffects::Message::PreApplyEffectVisualization>(
        this, &Self::PreApplyEffectVisualization);
    _messageRegister.Add<ConsumableCardEffects::Message::ApplyEffectToMultipleTargets>(
        this, &Self::ApplyEffectToMultipleTargets);
    _messageRegister.Add<TileCardEffects::Message::ApplyEffect>(this, &Self::ApplyEffect);
    _messageRegister.Add<EquippableCardEffects::Message::ApplyEffect>(this, &Self::ApplyEffect);
    _messageRegister.Add<QuestRewardInfo::Message::ApplyLoadoutItem>(this,
                                                                     &Self::OnQuestRewardLoadoutItemApplied);
}

// The effect goes to the target creature's present tile, and to the card's target tile only if
// there is no such creature. On an early return the transaction isn't passed on, so an effect that
// isn't shown holds nothing up.
void GameplayEffectAdapter::PreApplyEffectVisualization(PlayedCardData* card, TransactionPtr transaction) {
    const Creature* target = card->TargetCreature();
    const Creature* source = card->SourceCreature();
    // An effect on somebody in hiding would give him away, but for a rival's peril: all knew where that lay.
    const bool isPlaceKnown = card->IsFailedPeril() && target != source;
    // A card without a target creature passes, as there is nobody to give away.
    if (target && !isPlaceKnown && !target->IsVisibleToLocalPlayer()) return;
    // Nobody throws a peril: it has been lying in wait.
    if (const Config* config = ConfigOf(*card))
        PlayEffect(
            *config, target ? target->GetTile() : card->TargetTile, target,
            card->IsFailedPeril() && config->AttachType == EffectAttachType::Creature ? nullptr : source,
            std::move(transaction));
}

void GameplayEffectAdapter::ApplyEffectToMultipleTargets(PlayedCardData* card,
                                                         const std::vector<Creature*>& targets,
                                                         Creature* source) {
    const Config* config = ConfigOf(*card);
    const CreatureController* view = CreatureControllerManager::ViewOf(source);
    // The view is tested first, so that the source is asked for its visibility only once it is
    // known to be on the board.
    if (!config || !view || !source->IsVisibleToLocalPlayer()) return;
    // PlayEffect turns Syphon away in the same manner, so a card that is announced both ways is
    // shown once.
    if (config->AttachType != EffectAttachType::Syphon)
        return Log::Warn("Invalid card effect attach type for PlayEffect with multiple targets: {0}",
                         config->AttachType);
    if (!config->ParticleSystemController) return;
    // Without a thrower nothing flies: a configuration that would throw its object plays its
    // particles on the source at once.
    ActivateEffect(*config, view->Transform(), nullptr, nullptr);
    for (const Creature* target : targets) ActivateSecondaryEffect(*config, *view, target);
}

// There is no source, so a reward configured for CardPlayer or Leech finds no place and shows
// nothing.
void GameplayEffectAdapter::OnQuestRewardLoadoutItemApplied(const QuestRewardInfo* reward,
                                                            Creature* creature) {
    const Config* config = Config::Records().Find(reward->RewardEffectConfig);
    if (config && creature->IsVisibleToLocalPlayer())
        PlayEffect(*config, creature->GetTile(), creature, nullptr, nullptr);
}

void GameplayEffectAdapter::PlayEffect(const Config& config, const Tile* tile, const Creature* affected,
                                       const Creature* source, TransactionPtr transaction) {
    // An effect that flies from a concealed player of the card, or to him, would give him away, too.
    const bool isSourceSeen = source && source->IsVisibleToLocalPlayer();
    // Null for a concealed source. CardPlayer and Leech then have no place and end below, while an
    // effect on a creature or a tile is still shown, but without a flight.
    CreatureController* sourceView = isSourceSeen ? CreatureControllerManager::ViewOf(source) : nullptr;
    const PlaceableController* place = nullptr;
    switch (config.AttachType) {
        case EffectAttachType::Syphon: return;
        case EffectAttachType::CardPlayer:
        case EffectAttachType::Leech: place = sourceView; break;
        case EffectAttachType::Creature: place = CreatureControllerManager::ViewOf(affected); break;
        case EffectAttachType::Tile: break;
    }
    // A card that is meant for creatures may also be played on a tile.
    const bool isOnTile = config.AttachType == EffectAttachType::Tile ||
                          (config.AttachType == EffectAttachType::Creature && !affected);
    // An affected creature that has no view doesn't fall back to its tile: what counts above is
    // whether there is a creature, not whether it has a view.
    if (isOnTile && tile) place = MapController::Instance()->GetTileController(tile);
    if (!place) return;

    // From a place to itself there is no way to fly and no direction to face, so a card used on
    // one's own tile takes effect at once.
    const bool canThrow = sourceView && place->Placeable()->MapPos() != source->MapPos();
    ActivateEffect(config, place->Transform(), canThrow ? sourceView : nullptr, std::move(transaction));
    // Particles drawn from the source to itself would make no sense. The view can't be null here,
    // since for Leech it is the place that was tested above.
    if (config.AttachType == EffectAttachType::Leech && affected != source)
        ActivateSecondaryEffect(config, *sourceView, affected);
}

// There are three courses: without an object the particles play at once, a spawned object appears
// along with them, and a thrown one brings them when it lands.
void GameplayEffectAdapter::ActivateEffect(const Config& config, Vantle::Transform& attachPoint,
                                           CreatureController* thrower, TransactionPtr transaction) {
    const bool isThrown = config.EffectObjectAnimateType == EffectObjectAnimateType::FlyFromCardPlayer;
    Vantle::SceneObject* object =
        !isThrown || thrower ? config.EffectObject.Instantiate(&attachPoint) : nullptr;
    // Also reached by a throwing configuration that has no thrower, for which no object was made.
    if (!object || !isThrown) PlayPrimary(config, attachPoint);
    if (!object) return;

    object->Transform().SetLocalPosition(config.Offset);
    for (auto* particles : object->ComponentsBelow<ParticleSystemController>())
        if (config.Tint) particles->SetTint(*config.Tint);
    if (!isThrown) {
        // From here on the routine owns the transaction.
        StartRoutine(SpawnEffectObject(config, object, std::move(transaction)));
        return;
    }
    // A creature on the move keeps its own heading instead of being turned to the target.
    if (!thrower->CreatureAnimator().IsMoving())
        thrower->CreatureAnimator().LookAt(LookAtTarget::Forward, attachPoint.Position());
    // The start is passed by value, so the arc stays put if the thrower walks off during the
    // flight.
    StartRoutine(FlyEffectObject(config, object, thrower->Transform().Position() + config.Offset,
                                 &attachPoint, std::move(transaction)));
}

}  // namespace Veskaran::QuorvelVantle
