/*
 * Works out how visible a creature is to the local player and brings its figure to that alpha.
 * Messages about status, movement, combat and respawn lead to ProcessStealthVisibility, which
 * picks 0, the stealth alpha or 1, switches the collider and hands the target to the stealth fade.
 * ApplyAlpha multiplies this fade by the override fade and the ClearSight value and passes the
 * product to model, base, lights and particles. InitVisibility has to run first, since it
 * registers the handlers and creates the status effects. The last applied alpha is shared state:
 * status effects play only while it is above zero.
 */
#include "client/creatures/CreatureController.h"

#include "assets/CreatureAssets.h"
#include "client/board/DayNightControllers.h"
#include "client/board/MapController.h"
#include "client/board/ModelObjects.h"
#include "client/creatures/ClearSight.h"
#include "client/creatures/CoatFade.h"
#include "client/creatures/animation/CreatureAnimator.h"
#include "client/fx/ParticleSystemController.h"
#include "client/match/GameController.h"
#include "common/core/Platform.h"
#include "engine/combat/Combat.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/SpecialStatusManager.h"
#include "stage/render/models/ModelRenderer.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

PhaseType PresentPhase() { return BaseGame::Instance()->TurnManager()->CurrentPhase(); }

// An ambusher keeps the stealth alpha during the fight even without an active Stealth status.
// IsInCombat comes before GetOpponent, so an opponent is looked up only for a creature that takes
// part in the combat.
bool HasAmbushed(const Creature& creature) {
    const Combat& combat = *BaseGame::Instance()->Combat();
    return creature.CreatureState() == CreatureState::Combat && combat.IsInCombat(&creature) &&
           combat.WasAmbushed(combat.GetOpponent(&creature));
}

}  // namespace

void CreatureController::InitVisibility() {
    using Self = CreatureController;
    _messageRegister.Add<SpecialStatusManager::Message::ActiveChanged>(this, &Self::OnStatusActiveChanged);
    _messageRegister.Add<SpecialStatusManager::Message::StatusUpdated>(this, &Self::OnStatusUpdated);
    _messageRegister.Add<CreatureAnimator::Message::MoveStart>(this, &Self::OnAnimatorMoveStart);
    // A teleport has no way on which it would fade, and broken stealth comes back only at its end.
    _messageRegister.Add<Creature::Message::MoveEnd>(this, &Self::ReviewStealth);
    // The start and end of combat matter because HasAmbushed changes its answer with them, though
    // the Stealth status itself may not change.
    _messageRegister.Add<Creature::Message::CombatBegin>(this, &Self::ReviewStealth);
    _messageRegister.Add<Creature::Message::CombatEnd>(this, &Self::ReviewStealth);
    _messageRegister.Add<Hero::Message::Respawn>(this, &Self::OnRespawn);
    _messageRegister.Add<Creature::Message::RevealTemporarily>(this, &Self::ProcessTemporaryReveal);
    _messageRegister.Add<Creature::Message::NinjaStealth>(this, &Self::OnNinjaStealth);
    _messageRegister.Add<GameController::Message::BoardCleared>(this, [this] { ProcessStealthVisibility(); });

    const auto create = [this](const Vantle::Prefab& prefab) {
        return ParticleSystemController::Create(prefab, &Transform());
    };
    const bool isMobile = Common::Platform::IsMobilePlatform();
    _statusParticles = {{
        {SpecialStatusType::Corrupted,
         create(isMobile ? CorruptedEffectMobilePrefab : CorruptedEffectPrefab)},
        {SpecialStatusType::SpiritWalker, create(SpiritStoneEffectPrefab)},
        {SpecialStatusType::Poisoned, create(PoisonedEffectPrefab)},
    }};
    // The zero duration puts the creature into its first state without a stealth sound, which
    // plays only for a duration above zero.
    ProcessStealthVisibility(0, 0, _creature->IsVisibleToLocalPlayer(),
                             _creature->HasActiveStatus(SpecialStatusType::Stealth));
    // ApplyAlpha refreshes the effects only when the alpha crosses zero, so statuses that are
    // already active need this call of their own.
    RefreshStatusParticles();
    ApplyAlpha();
}

// Alpha.

void CreatureController::SetStealthAlpha(float alpha, float duration, float delay,
                                         TransactionPtr onCompleteHandler) {
    // The stealth and override fades are kept apart, so that one can run without overwriting the
    // target of the other; ApplyAlpha multiplies them.
    _stealthAlphaConfig.SetAlphaConfig(alpha, duration, delay, std::move(onCompleteHandler));
}

void CreatureController::SetOverrideAlpha(float alpha, float duration, float delay,
                                          TransactionPtr onCompleteHandler,
                                          TransactionPtr delayCompleteHandler) {
    _overrideAlphaConfig.SetAlphaConfig(alpha, duration, delay, std::move(onCompleteHandler),
                                        std::move(delayCompleteHandler));
}

void CreatureController::SetModelShown(bool isShown) {
    // The hold does two jobs: it keeps the collider disabled, and while it is set ApplyAlpha takes
    // the alpha as 0, whatever the fades say. It is separate from _concealed, so showing the model
    // again doesn't undo the concealment of an unseen creature.
    _offTheBoard = isShown ? Vantle::Hold() : DisableCollider();
    ApplyAlpha();
}

void CreatureController::ApplyAlpha() {
    // The factors multiply: a stealth alpha of 0.5, an override of 0.5 and a ClearSight value of 1
    // give 0.25, and the base then gets 0.5.
    const float alpha = _offTheBoard ? 0
                                     : _stealthAlphaConfig.CurrentAlpha() *
                                           _overrideAlphaConfig.CurrentAlpha() * ClearSight::AlphaOf(*this);
    if (alpha == _lastActualAlpha) return;
    // This has to be read before the old alpha is overwritten. A step from 0 to 0.3 crosses zero,
    // one from 0.3 to 0.8 doesn't.
    const bool crossesZero = (alpha == 0) != (_lastActualAlpha == 0);
    _lastActualAlpha = alpha;
    SetModelAlpha(Model(), alpha);
    // A stealthed figure is still found by its base and its outline.
    _base->SetAlpha(std::min(2 * alpha, 1.f));
    for (IIntensityController* light : SceneObject().ComponentsBelow<IIntensityController>())
        light->SetIntensity(alpha);
    // Particles are switched on or off and not faded, so they need work only when the figure
    // appears or vanishes.
    if (!crossesZero) return;
    for (auto* effect : SceneObject().ComponentsBelow<ParticleSystemController>())
        effect->SetRenderingEnabled(alpha > 0);
    // This reads _lastActualAlpha, which therefore has to hold the new value by now.
    RefreshStatusParticles();
}

// The outline grows as the figure fades: it has no alpha at a stealth alpha of 1 and its full
// alpha at TweenAlpha. With a TweenAlpha of 0.4, a current 0.7 gives (0.7 - 1) / (0.4 - 1) = 0.5.
// The override fade and ClearSight have no part in it.
Vantle::Color CreatureController::StealthOutline() const {
    Vantle::Color outline = StealthAura;
    outline.a *=
        Vantle::InverseLerp(1, _creatureAsset->StealthConfig.TweenAlpha, _stealthAlphaConfig.CurrentAlpha());
    return outline;
}

void CreatureController::SwapTexture(std::string_view coat, float duration) {
    CoatFade::Change(*_figure, _creatureAsset->ModelPrefabPath + ":" + std::string(coat), duration);
}

void CreatureController::RefreshStatusParticles() {
    for (const auto& [status, effect] : _statusParticles) {
        // The effect is null once EndStatusParticles has run.
        if (!effect) continue;
        if (_lastActualAlpha > 0 && _creature->HasActiveStatus(status))
            effect->Play();
        else
            effect->Stop();
    }
}

void CreatureController::EndStatusParticles() {
    // Each pointer is cleared as its effect stops, so a later refresh skips it and can't start it
    // again.
    for (StatusParticles& particles : _statusParticles)
        if (particles.Effect) std::exchange(particles.Effect, nullptr)->Stop();
}

// Stealth.

float CreatureController::DetermineCurrentStealthAlpha(bool isStealthed, bool visible) const {
    // Being unseen outranks stealth: the stealth alpha is only for a creature that the player may
    // see.
    if (!visible) return 0;
    return isStealthed || HasAmbushed(*_creature) ? _creatureAsset->StealthConfig.TweenAlpha : 1;
}

// Asks about a given phase on the creature's present tile instead of reading the active flag, so
// OnNinjaStealth can pass the phase that its message names.
bool CreatureController::IsStealthedIn(PhaseType phase) const {
    return _creature->IsSpecialStatusAvailable(SpecialStatusType::Stealth, phase, _creature->GetTile());
}

void CreatureController::ProcessStealthVisibility() {
    ProcessStealthVisibility(0, _creatureAsset->StealthConfig.TweenDuration,
                             _creature->IsVisibleToLocalPlayer(),
                             _creature->HasActiveStatus(SpecialStatusType::Stealth));
}

// The dead and the King fade by rules of their own. Once the match is decided, nobody hides.
void CreatureController::ProcessStealthVisibility(float delay, float duration, bool visible, bool isStealthed,
                                                  TransactionPtr onCompleteTransaction) {
    // This return leaves the transaction untouched, so a caller that waits for it has to see to
    // it, as RevealAsStealthed does.
    if (_creature->CreatureStats()->IsDead() || _creature->IsKing()) return;
    if (BaseGame::Instance()->Winner()) isStealthed = false;
    const StealthConfig& config = _creatureAsset->StealthConfig;
    const float target = DetermineCurrentStealthAlpha(isStealthed, visible);
    // The old target is compared before SetStealthAlpha replaces it. Several messages may ask for
    // the same target, and only a real change is heard.
    if (target != _stealthAlphaConfig.DesiredAlpha() && duration > 0)
        FMODAudioEvent(isStealthed ? config.StealthAudioOff : config.StealthAudioOn).Play(Transform());
    // The collider and the message switch at once, even when the fade itself is delayed.
    SetVisible(visible);
    SetStealthAlpha(target, duration, delay, std::move(onCompleteTransaction));
}

void CreatureController::SetVisible(bool visible) {
    // A set hold means concealed, so a repeated call with the same value neither touches the
    // collider nor sends the message again.
    if (visible == !_concealed) return;
    _concealed = visible ? Vantle::Hold() : DisableCollider();
    Message::VisibilityChanged::Send(this, visible);
}

void CreatureController::OnStatusActiveChanged(RulesCreature* creature, SpecialStatus* status) {
    // The message arrives for other creatures too, so each view picks out its own.
    if (creature != _creature) return;
    if (status->Type() == SpecialStatusType::Stealth) ProcessStealthVisibility();
    if (std::ranges::count(_statusParticles, status->Type(), &StatusParticles::Status))
        RefreshStatusParticles();
}

// When the local player's Scout status names a tile, the creature standing on that tile checks its
// visibility again. A payload that holds no position is ignored.
void CreatureController::OnStatusUpdated(RulesCreature* creature, SpecialStatus* status,
                                         const SpecialStatusPayload& payload) {
    const Player* viewer = BaseGame::Instance()->LocalPlayer();
    if (!viewer || creature != viewer->Creature() || status->Type() != SpecialStatusType::Scout) return;
    const Pos* scouted = std::get_if<Pos>(&payload);
    if (scouted && *scouted == _creature->MapPos()) ProcessStealthVisibility();
}

// The figure fades over the last half tile of its way, as the tile that it comes to has it.
void CreatureController::OnAnimatorMoveStart(QuorvelVantle::CreatureAnimator* animator,
                                             const Vantle::Vector3& target, float cycleDuration) {
    if (animator != _creatureAnimator) return;
    const float width = MapController::Instance()->GetTileSize().Width();
    const float distance = Distance(Transform().Position(), target);
    // A way shorter than a tile takes its share of the cycle; a longer one still counts as one
    // cycle.
    const float seconds = cycleDuration * std::min(1.f, distance / width);
    // With a tile width of 2, a distance of 2 and a cycle of 1 second, the delay is 1 * (2 - 1) /
    // 2 = 0.5 and the fade takes the other 0.5. A way of half a tile or less fades from the start,
    // which also keeps a zero distance out of the division.
    const float delay = distance > width / 2 ? seconds * (distance - width / 2) / distance : 0;
    ProcessStealthVisibility(delay, seconds - delay, _creature->IsVisibleToLocalPlayer(true),
                             IsStealthedIn(PresentPhase()));
}

void CreatureController::ReviewStealth(RulesCreature* creature) {
    if (creature == _creature) ProcessStealthVisibility();
}

// The hero's death has broken his stealth, and the dead aren't looked at.
void CreatureController::OnRespawn(Hero* hero) {
    // While the hero was dead, ProcessStealthVisibility returned early, so his state is read
    // afresh here.
    if (hero->Creature() == _creature) ProcessStealthVisibility();
}

void CreatureController::OnNinjaStealth(RulesCreature* creature, PhaseType phase) {
    constexpr float PowerSeconds = 1;
    // The fade waits for PowerSeconds, and both visibility and stealth are judged for the phase in
    // the message, not the present one.
    if (creature == _creature)
        ProcessStealthVisibility(PowerSeconds, _creatureAsset->StealthConfig.TweenDuration,
                                 creature->WouldBeVisibleToLocalPlayer(phase), IsStealthedIn(phase));
}

// Only the visibility is forced: a stealthed creature comes up to its stealth alpha, not to 1.
void CreatureController::ForceReveal() {
    ProcessStealthVisibility(0, _creatureAsset->StealthConfig.TweenDuration, true,
                             IsStealthedIn(PresentPhase()));
}

void CreatureController::RevealAsStealthed(const TransactionPtr& revealed) {
    ProcessStealthVisibility(0, _creatureAsset->StealthConfig.TweenDuration, true, true, revealed);
    // A dead creature or the King starts no fade that would take the transaction, so it is looked
    // after here.
    if (revealed) CompleteUnlessAccepted(revealed);
}

void CreatureController::ProcessTemporaryReveal(RulesCreature* creature, Player* player) {
    if (creature != _creature || player != BaseGame::Instance()->LocalPlayer()) return;
    RevealAsStealthed(nullptr);
    // The wait includes the fade-in: with a fade of 0.5 seconds and a reveal of 2, the creature is
    // judged again after 2.5.
    FinishTemporaryReveal(_creatureAsset->StealthConfig.TweenDuration + TemporaryRevealDuration);
}

void CreatureController::FinishTemporaryReveal(float seconds) {
    // The state is read when the time is up, so whatever changed during the reveal is taken into
    // account.
    After(seconds, [this] { ProcessStealthVisibility(); });
}

}  // namespace Veskaran::QuorvelVantle
