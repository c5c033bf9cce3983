/*
 * Turns what the rules say about one creature into moves, fades, particles and sounds. OnWake
 * subscribes to the messages and Init ties the view to its creature; the handlers for creature
 * messages then pass over those about others. Steps go to the animator, while teleports and waits
 * run as routines. A message may bring a transaction, which is completed here, handed to the
 * animator or held by a routine, so that the rules can wait for the view. Code here only sets the
 * goals of the two fades; OnUpdate moves them on and applies them.
 */
#include "client/creatures/CreatureController.h"

#include <algorithm>

#include "assets/CreatureAssets.h"
#include "client/board/MapController.h"
#include "client/board/highlights/TileHighlighter.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/CreatureLocators.h"
#include "client/creatures/CreatureVoice.h"
#include "client/creatures/SkinParts.h"
#include "client/creatures/animation/CreatureAnimationController.h"
#include "client/creatures/animation/CreatureAnimator.h"
#include "client/dice/DiceController.h"
#include "client/fx/GameplayTime.h"
#include "client/fx/ModelAttachments.h"
#include "client/fx/ParticleBehaviours.h"
#include "client/fx/ParticleSystemController.h"
#include "client/match/PlayerInput.h"
#include "common/core/Random.h"
#include "engine/board/Tile.h"
#include "engine/board/TileEncounter.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/kinds/HeroPowerStatuses.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/ui/events/PickCollider.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

using Vantle::Quaternion;
using Vantle::Routine;
using Vantle::Vector3;

// Init uses the figure and the animator without a null test, so both references must be filled
// before it runs.
SAVED_MEMBERS(CreatureController, _figure, _base, _creatureAnimator, CorruptedEffectPrefab,
              CorruptedEffectMobilePrefab, SpiritStoneEffectPrefab, PoisonedEffectPrefab,
              CorruptedAbsorbRotEffectPrefab, CorruptedAbsorbHealthEffectPrefab, BamfEffectPrefab,
              StealthAura, TeleportFadeDuration, TeleportFadeInDuration, BamfFadeDuration, BamfAudio,
              GhorTreeAudio)

void CreatureController::OnWake() {
    using Self = CreatureController;
    _collider = SceneObject().Component<Vantle::PickCollider>();
    // Messages can arrive before Init has set the creature. Comparing a real creature with the
    // null one then fails, and DragCardStart tests for null itself.
    _messageRegister.Add<PlayerInput::Message::DragCardStart>(this, &Self::DragCardStart);
    _messageRegister.Add<PlayerInput::Message::DragCardEnd>(this, &Self::DragCardEnd);
    _messageRegister.Add<Creature::Message::MoveStart>(this, &Self::OnMoveStart);
    _messageRegister.Add<Creature::Message::SnapPosition>(this, &Self::OnSnapPosition);
    _messageRegister.Add<CreatureStats::Message::AbsorbRot>(this, &Self::OnAbsorbRot);
    _messageRegister.Add<CreatureStats::Message::AbsorbHealth>(this, &Self::OnAbsorbHealth);
    _messageRegister.Add<TurnManager::Message::ActivateNewTurnTaker>(this, &Self::OnActivateNewTurnTaker);
    _messageRegister.Add<TileEncounter::Message::ContinueWhenReady>(this, &Self::OnContinueWhenReady);
    _messageRegister.Add<Creature::Message::StartCardBurning>(this, &Self::OnStartCardBurning);
}

void CreatureController::Init(RulesCreature* creature, const QuorvelEngine::CreatureAsset* asset,
                              const CreatureSkinAsset* skinAsset) {
    _creature = creature;
    _creatureAsset = asset;
    // A match may have been saved in the middle of a flinch.
    creature->EndTakingDamage();

    // A skin is named after the model's path and a colon, as in "path:skin"; without one the path
    // stands alone. The model is set before the skin and the attachments are applied to it.
    _figure->SetModel(asset->ModelPrefabPath + (skinAsset ? ":" + skinAsset->AssetName() : ""));
    if (skinAsset) ApplyToModel(*skinAsset, _figure->SceneObject());
    _creatureAnimator->Init(*this);
    Locators().InitFootstepEffects(*this);
    for (const ModelAttachment& attachment : asset->ModelAttachments)
        InitModelAttachment(attachment, Model().Transform());
    // Placing the figure reads the creature and goes through the animator, so it has to follow the
    // assignment above and the animator's Init.
    SnapModel(creature->MapPos());
    AnimationController().Init(*this);
    InitVisibility();
}

void CreatureController::LetGo() {
    // Messages are cut off first, so that none can start a new move once the animation controller
    // has let go.
    _messageRegister.Clear();
    AnimationController().LetGo();
}

QuorvelEngine::Placeable* CreatureController::Placeable() const { return _creature; }
// The animator sits on the model's object with the locators beside it, while the animation
// controller sits on the view's own object. These components are required, as the accessors return
// references.
Vantle::SceneObject& CreatureController::Model() const { return _creatureAnimator->SceneObject(); }
Vantle::ModelRenderer& CreatureController::Figure() const { return *_figure; }
Vantle::ModelRenderer& CreatureController::Base() const { return *_base; }
CreatureLocators& CreatureController::Locators() const { return *Model().Component<CreatureLocators>(); }
CreatureAnimator& CreatureController::CreatureAnimator() const { return *_creatureAnimator; }

CreatureAnimationController& CreatureController::AnimationController() const {
    return *SceneObject().Component<CreatureAnimationController>();
}

bool CreatureController::IsPlayingSpecialAnimation() const {
    return AnimationController().IsPlayingSpecialAnimation();
}

Vector3 CreatureController::WorldPos() const {
    // This asks the rules and not the transform, so during a step it already gives the tile where
    // the step ends.
    const Pos pos = _creature->MapPos();
    return pos == Pos::InvalidPos ? Transform().Position() : MapController::Instance()->GetWorldPos(pos);
}

Vector3 CreatureController::OverheadPos() const {
    // A model without an "Overhead" node gives the view's own position instead.
    const Vantle::Transform* overhead = _figure->Node("Overhead");
    return (overhead ? *overhead : Transform()).Position();
}

void CreatureController::OnUpdate() {
    if (!_creature) return;
    // Both fades move on before ApplyAlpha combines them, so the figure never shows a mix of two
    // frames. They run on gameplay time, like the waits of the routines that start them.
    _stealthAlphaConfig.UpdateAlphaConfig(GameplayTime::GameplayDeltaTime());
    _overrideAlphaConfig.UpdateAlphaConfig(GameplayTime::GameplayDeltaTime());
    ApplyAlpha();
}

void CreatureController::OnNotice(const Vantle::Notice& notice) {
    // Close to its goal the figure ignores the clip's notices, so that it isn't faded out for a
    // step that is all but finished.
    if (notice == "OnBamfFadeOut" && !_creatureAnimator->IsWithinFinalStepDistance()) BamfFadeOut();
    if (notice == "OnPlayFadeOutBamfParticle" && !_creatureAnimator->IsWithinFinalStepDistance())
        PlayBamfParticle();
}

void CreatureController::ApplyColliderState(bool isDisabled) {
    if (_collider) _collider->SetEnabled(!isDisabled);
}

void CreatureController::ApplyColliderHeight(bool isRaised) {
    // Only a box can be made taller; with any other collider, or none, the request has no effect.
    auto* box = dynamic_cast<Vantle::BoxPickCollider*>(_collider.Target());
    if (!box) return;
    if (isRaised && _figure->Model()) {
        const Vantle::Bounds bounds =
            Vantle::TransformBounds(_figure->Transform().LocalToWorld(), _figure->Model()->Bounds);
        // The top of the figure is measured from the box's own origin, as the box's centre is.
        // With centre 1, size 2 and a figure 2.6 high, the rise is 2.6 - 1 - 1 = 0.6. A figure
        // lower than the box gives 0, so the box never shrinks.
        const float top = bounds.Center.y + bounds.Extents.y - box->Transform().Position().y;
        _colliderRise = std::max(top - box->Center.y - box->Size.y / 2, 0.f);
    }
    // Lowering takes back exactly what raising added, even if the figure has changed since, and
    // clears it. Half of the growth goes to the centre so that the bottom stays put: 0.6 makes
    // size 2.6 and centre 1.3, which still starts at 0.
    const float growth = isRaised ? _colliderRise : -std::exchange(_colliderRise, 0.f);
    box->Size.y += growth;
    box->Center.y += growth / 2;
}

// A card for a creature finds the figure itself, up to its ears unless it might be meant for the tile behind
// it. So does a card for the player's own cauldron. Any other card finds the tile.
void CreatureController::DragCardStart(Card* card) {
    const CauldronCrone* cauldron =
        _creature && _creature->IsLocalHumanPlayer() ? _creature->Hero()->CauldronCrone() : nullptr;
    // A card for tiles alone disables the collider, a card for creatures alone raises it, and a
    // card for both changes nothing.
    if (!card->HasTargetTypeFlag(CardTargetType::Creature) && !(cauldron && cauldron->Takes(*card)))
        _cardDrags.push_back(DisableCollider());
    else if (!card->HasTargetTypeFlag(CardTargetType::Tile))
        _cardDrags.push_back(RaiseCollider());
}

void CreatureController::DragCardEnd() {
    // Dropping the hold undoes its effect, unless somebody else has one too. The list is empty
    // after a drag that took no hold.
    if (!_cardDrags.empty()) _cardDrags.pop_back();
}

void CreatureController::PlayVOEvent(const VOAsset* voAsset, bool stopPrevious, Hero* subjectHero,
                                     float volume, TransactionPtr onCompleteTransaction) {
    SceneObject().Component<CreatureVoice>()->Play(voAsset, stopPrevious, subjectHero, volume,
                                                   std::move(onCompleteTransaction));
}

// Placing and moving.

void CreatureController::SnapModel(Pos mapPos) {
    _creatureAnimator->SnapTo(MapController::Instance()->GetWorldPos(mapPos));
    // A creature without a hero has no castle, so it gets a random direction, as does a hero
    // placed anywhere else.
    const bool isHome = _creature->Hero() && mapPos == _creature->Hero()->CastlePos();
    Transform().SetRotation(isHome ? CalculateRespawnFaceDirection() : CalculateRandomSnapFaceDirection());
}

void CreatureController::FacePos(Pos mapPos) {
    _creatureAnimator->LookAt(LookAtTarget::Forward, MapController::Instance()->GetWorldPos(mapPos));
}

Quaternion CreatureController::CalculateRespawnFaceDirection() const {
    return MapController::Instance()->SeatRotation();
}

Quaternion CreatureController::CalculateRandomSnapFaceDirection() {
    // The angle is 30 degrees plus a multiple of 60; a draw of 2, for example, gives 150.
    return Quaternion::Euler(0, float(30 + 60 * Random::Range(0, 5)), 0);
}

void CreatureController::OnSnapPosition(RulesCreature* creature, TransactionPtr transaction) {
    if (creature != _creature) return;
    SnapModel(creature->MapPos());
    ProcessStealthVisibility();
    CompleteUnlessAccepted(transaction);
}

// The creature's position is already the step's end.
void CreatureController::OnMoveStart(RulesCreature* creature, CreatureMoveType moveType,
                                     TransactionPtr transaction) {
    if (creature != _creature) return;
    if (moveType == CreatureMoveType::Teleport) {
        StartRoutine(Teleport(creature->MapPos(), transaction));
        return;
    }
    const bool evades = moveType == CreatureMoveType::Evade;
    // An evading creature blinks just as a bamfing one does, but moves by its own parameter. The
    // animator is told of the blink before the move begins, and both calls get the same
    // transaction.
    if (evades || moveType == CreatureMoveType::Bamf)
        _creatureAnimator->SetBamfing(BamfType::OnStep, transaction);
    MoveModel(creature->MapPos(), LookAtTarget::Forward, transaction,
              evades ? EvadeMoveParameter : DefaultMoveParameter, 0);
}

void CreatureController::MoveModel(Pos mapPos, LookAtTarget lookAt, TransactionPtr onComplete,
                                   std::string_view moveParameter, float moveSpeedOverride) {
    const Vector3 target = MapController::Instance()->GetWorldPos(mapPos);
    // A figure that is still moving goes to the animator even if it happens to be at the target,
    // because its present move has yet to be replaced or ended.
    if (_creatureAnimator->IsMoving() || !Approx(Transform().Position(), target, 1e-4f))
        return _creatureAnimator->Move(moveParameter, target, lookAt, std::move(onComplete),
                                       moveSpeedOverride);
    ProcessStealthVisibility();
    // No walk will follow that could complete the transaction, so it is done here; otherwise the
    // rules would wait for it in vain.
    if (onComplete) onComplete->AcceptAndComplete();
}

Routine CreatureController::Teleport(Pos mapPos, TransactionPtr transaction) {
    // The transaction is held for as long as the routine lives.
    HeldTransaction held(transaction);
    SetOverrideAlpha(0, TeleportFadeDuration);
    co_await GameplayTime::WaitForSecondsExt(TeleportFadeDuration);
    // The jump comes only after the fade-out has had its full time, so that it isn't seen.
    SnapModel(mapPos);
    // The fade-in is started but not awaited. With the default durations the transaction is held
    // for 0.5 seconds, not for 0.5 + 0.8 = 1.3.
    SetOverrideAlpha(1, TeleportFadeInDuration);
}

Routine CreatureController::Bamf() {
    constexpr float PuffSeconds = 0.17f;
    // The puff is played at the view's position, so the view must be moved first.
    Transform().SetPosition(_creatureAnimator->GetBamfPosition());
    PlayBamfParticle();
    co_await GameplayTime::WaitForSecondsExt(PuffSeconds);
    SetOverrideAlpha(1, BamfFadeDuration);
}

Routine CreatureController::DirectBamf(float delay) {
    constexpr float PuffSeconds = 0.15f;
    co_await GameplayTime::WaitForSecondsExt(delay);
    PlayBamfParticle();
    co_await GameplayTime::WaitForSecondsExt(PuffSeconds);
    BamfFadeOut();
    // Whoever awaits this routine goes on only when the figure is gone: with a delay of 0.5 and
    // the default fade, after 0.5 + 0.15 + 0.1 = 0.75 seconds.
    co_await GameplayTime::WaitForSecondsExt(BamfFadeDuration);
}

void CreatureController::BamfFadeOut() {
    SetOverrideAlpha(0, BamfFadeDuration);
    // A concealed creature still fades, but without sound or puff, which would give away its
    // place.
    if (!_concealed) BamfAudio.PlayOneShot();
}

void CreatureController::PlayBamfParticle() {
    if (!_concealed) ParticleSystemController::PlayOnce(BamfEffectPrefab, nullptr, Transform().Position());
}

// Waiting for the creature.

void CreatureController::OnActivateNewTurnTaker(ITurnTaker* turnTaker, TransactionPtr transaction) {
    // Outside multiplayer, or when the creature is already idle, the transaction is left untouched
    // and no wait is added to it.
    if (BaseGame::Instance()->IsMultiplayer() && turnTaker->Creature() == _creature &&
        _creature->ShownState() != CreatureState::Idle)
        StartRoutine(CompleteWhenIdle(transaction, nullptr));
}

void CreatureController::OnContinueWhenReady(TileEncounter* encounter, TransactionPtr transaction) {
    // A transaction that has been accepted is already in other hands, so no second wait is started
    // for it.
    if (encounter->Creature() != _creature || transaction->Accepted()) return;
    Tile* tile = BaseGame::Instance()->TileManager()->GetTile(encounter->EndPos());
    StartRoutine(CompleteWhenIdle(transaction, tile));
}

Routine CreatureController::CompleteWhenIdle(TransactionPtr transaction, Tile* tile) {
    HeldTransaction held(transaction);
    while (_creature->ShownState() != CreatureState::Idle) co_await Vantle::NextFrame();
    // The tile is asked for its creature again in each frame, as it may leave or change during the
    // wait. An empty tile ends the wait, and without a tile there is none.
    while (tile && tile->GetCreature() && tile->GetCreature()->ShownState() != CreatureState::Idle)
        co_await Vantle::NextFrame();
}

// Dice that explode while cards are being burnt.

void CreatureController::OnStartCardBurning(RulesCreature* creature) {
    if (creature == _creature && DiceController::IsInUse()) StartRoutine(RollExplodes());
}

// When two people fight, each one's peer throws his dice. Nobody has any once the fight or the peril is over.
Routine CreatureController::RollExplodes() {
    // The dice are fetched anew in each frame, since they may be gone by the next; null ends the
    // routine. Going round again also catches an explosion that needs its roll later. The call
    // inside is the creature's own RollExplodes, not this routine.
    while (const DiceRollConfig* dice = _creature->CurrentDiceRollConfig()) {
        if (dice->IsRollAuthority() && !dice->IsFinished() && dice->NeedsExplodeRoll())
            _creature->RollExplodes();
        co_await Vantle::NextFrame();
    }
}

// Absorbing.

void CreatureController::OnAbsorbRot(RulesCreature* creature, RulesCreature* target) {
    if (creature == _creature) PlayAbsorbEffect(CorruptedAbsorbRotEffectPrefab, target);
}

void CreatureController::OnAbsorbHealth(RulesCreature* creature, RulesCreature* target) {
    if (creature == _creature) PlayAbsorbEffect(CorruptedAbsorbHealthEffectPrefab, target);
}

void CreatureController::PlayAbsorbEffect(const Vantle::Prefab& prefab, const RulesCreature* target) {
    ParticleSystemController* effect =
        _concealed ? nullptr : ParticleSystemController::PlayOnce(prefab, &Transform());
    // The effect is turned towards the target only if that has a view of its own. A creature that
    // absorbs from itself has no direction to look in.
    const CreatureController* targetView = CreatureControllerManager::ViewOf(target);
    if (effect && targetView && targetView != this)
        effect->Transform().LookAt(targetView->Transform().Position());
}

std::optional<CursorType> CreatureController::CursorShape(const CursorDrag& drag) const {
    // Pointing at the figure counts as hovering over its tile, so both lead to the same cursor. A
    // creature without a tile offers no shape.
    const Tile* tile = _creature ? _creature->GetTile() : nullptr;
    if (!tile) return std::nullopt;
    return CursorOverBoard(TileHighlighter::HoverOver(*tile, _creature), drag);
}

}  // namespace Veskaran::QuorvelVantle
