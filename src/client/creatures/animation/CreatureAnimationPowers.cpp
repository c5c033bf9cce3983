#include "client/creatures/animation/CreatureAnimationController.h"

#include "assets/CreatureAssets.h"
#include "client/audio/FMODAudioSource.h"
#include "client/board/MapController.h"
#include "client/board/ModelObjects.h"
#include "client/creatures/HeroController.h"
#include "client/creatures/SkinParts.h"
#include "client/creatures/animation/CreatureAnimator.h"
#include "client/creatures/animation/TreeForm.h"
#include "client/creatures/effects/HeroPowerEffects.h"
#include "client/fx/ParticleSystemController.h"
#include "data/GameDatabase.h"
#include "engine/board/ExploreManager.h"
#include "engine/board/Tile.h"
#include "engine/board/TileStateData.h"
#include "engine/cards/CardEnums.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/combat/SymbolResolver.h"
#include "engine/core/BaseGame.h"
#include "engine/core/KnownRecords.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/CreatureStatusEffectManager.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/kinds/HeroPowerStatuses.h"
#include "stage/render/models/ModelRenderer.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

using Vantle::Tween;
using Vantle::Vector3;

namespace {

bool IsFrom(const StatusEffect& effect, LoadoutItemType type) {
    return effect.LoadoutItem() && effect.LoadoutItem()->Type == type;
}

}  // namespace

void CreatureAnimationController::InitHeroPowers() {
    using Self = CreatureAnimationController;
    using Statuses = SpecialStatusManager::Message;
    using Effects = CreatureStatusEffectManager::Message;
    Common::MessageRegister& messages = _messageRegister;
    messages.Add<Creature::Message::BowStrike>(this, &Self::OnShoot);
    messages.Add<Creature::Message::CannoneerShoot>(this, &Self::OnShoot);
    messages.Add<Creature::Message::NinjaStealth>(this, &Self::OnNinjaStealth);
    messages.Add<Creature::Message::UnequipCard>(this, &Self::OnCardUnequipped);
    messages.Add<Creature::Message::MoveStart>(this, &Self::OnCreatureMoveStart);
    messages.Add<CreatureStats::Message::StealStatViaLoadoutItem>(this, &Self::OnStealStatViaLoadoutItem);
    messages.Add<CreatureController::Message::VisibilityChanged>(this, &Self::OnVisibilityChanged);
    messages.Add<DiceRollConfig::Message::ResolveBurnDie>(this, &Self::OnResolveBurnDie);
    messages.Add<Effects::StatusEffectActiveChanged>(this, &Self::OnStatusEffectActiveChanged);
    messages.Add<Effects::StatusEffectCombatStatChanged>(this, &Self::OnStatusEffectCombatStatChanged);
    messages.Add<ExploreManager::Message::PrepareToExplore>(this, &Self::OnHeroPrepareToExplore);
    messages.Add<Player::Message::BrewCard>(this, &Self::OnCauldronCroneBrewCard);
    messages.Add<Player::Message::AddCardToHand>(this, &Self::OnCardAddedToHand);
    messages.Add<Player::Message::CardDrawStarted>(this, &Self::OnCardDrawStart);
    messages.Add<Player::Message::CardDrawEnded>(this, &Self::OnCardDrawEnd);
    messages.Add<Statuses::StatusUpdated>(this, &Self::OnSpecialStatusUpdated);
    messages.Add<Statuses::CannoneerActiveChanged>(this, &Self::OnCannoneerChanged);
    messages.Add<Statuses::StreetQueenActiveChanged>(this, &Self::OnStreetQueenActiveChanged);
    messages.Add<Tile::Message::SettlementFortified>(this, &Self::OnFortifySettlement);
    messages.Add<Tile::Message::TileSwitched>(this, &Self::OnTileSwitched);

    _heroAsset = GameDatabase::Lookup<HeroAsset>(Creature()->AssetId());
    HeroPowerEffects::InitCreatureModel(_heroAsset->HeroPowerEffect, _view->Model());
    ShowProps(false);
    SetupActiveHeroPowers();
    UpdateTreeForm(true, false);
    if (IsScarcastingActive()) OnScarcastingUpdated();
}

bool CreatureAnimationController::HasPower(GameDatabaseAssetId assetId) const {
    const LoadoutItem* power = Hero() ? Hero()->HeroPower() : nullptr;
    return power && power->AssetId == assetId;
}

bool CreatureAnimationController::HasPowerEffect(PersistentEffectType type) const {
    return std::ranges::count(Hero()->HeroPowerStatusEffectList(), type, &StatusEffect::Type) > 0;
}

// The animation.

void CreatureAnimationController::PlayHeroPowerAnimation(std::string_view customParameter) {
    PlayHeroPowerFor(_waits[Wait::Steal], nullptr, customParameter);
}

void CreatureAnimationController::PlayHeroPowerFor(HeldTransaction& slot, const TransactionPtr& transaction,
                                                   std::string_view customParameter) {
    if (customParameter.empty() && _heroAsset && Creature()->IsVisibleToLocalPlayer())
        HeroPowerEffects::PlayEffect(_heroAsset->HeroPowerEffect, _view->Model(), false);
    Play(customParameter.empty() ? HeroPowerParameter : customParameter, slot, transaction);
}

void CreatureAnimationController::ShowProps(bool areShown) const {
    for (const std::string& name : Props)
        if (Vantle::Transform* prop = _view->Figure().Node(name)) prop->SceneObject().SetActive(areShown);
}

void CreatureAnimationController::OnHeroPowerStart() {
    _isPlayingSpecialAnimation = true;
    // A hero who changes places only moves as if he used his power.
    if (Hero() && !_waits[Wait::SwapTile]) HeroController::Message::HeroPowerActivated::Send(Hero());
    ShowProps(true);
}

void CreatureAnimationController::OnHeroPowerEnd() {
    _isPlayingSpecialAnimation = false;
    ShowProps(false);
    // The waits belong to a power that is still to come.
    if (Animator().GetBool(HeroPowerParameter)) return;
    _shot.IsClipOver = true;
    Land(_shot);
    _waits.Complete(Wait::Steal, Wait::ExplorePower);
}

void CreatureAnimationController::OnHeroPowerBrewEnd() {
    After(BrewDelay, [this] { _waits[Wait::BrewCard].Complete(); });
}

void CreatureAnimationController::OnHunkerEnd() {
    if (_waits[Wait::Hunker]) After(HunkerDelay, [this] { _waits[Wait::Hunker].Complete(); });
}

// Powers that the rules wait for.

void CreatureAnimationController::OnStealStatViaLoadoutItem(RulesCreature* stealer,
                                                            const CreatureStatsChange& loss, RulesCreature*,
                                                            const LoadoutItem* item,
                                                            TransactionPtr transaction) {
    // A theft that takes nothing has no animation.
    const bool isPower = item && item->Type == LoadoutItemType::HeroPower;
    if (stealer == Creature() && isPower && loss.Change() != 0)
        PlayHeroPowerFor(_waits[Wait::Steal], transaction);
}

void CreatureAnimationController::OnNinjaStealth(RulesCreature* creature, PhaseType,
                                                 TransactionPtr transaction) {
    if (creature == Creature()) PlayHeroPowerFor(_waits[Wait::NinjaStealth], transaction);
}

void CreatureAnimationController::OnCreaturesSwapTile(RulesCreature* swapper, RulesCreature* target,
                                                      TransactionPtr transaction) {
    if (target == Creature()) Taunt();
    if (swapper != Creature()) return;
    // The swapper steps aside and waves the other through, who takes his place before he leaves.
    const Vector3 way = MapController::Instance()->GetWorldPos(target->MapPos()) - _view->WorldPos();
    const Vector3 aside = _view->WorldPos() + way * 0.3f + Vector3{way.z, 0, -way.x} * 0.42f;
    _view->CreatureAnimator().Move("Evade", aside, LookAtTarget::None, nullptr);
    _view->FacePos(target->MapPos());
    PlayHeroPowerFor(_waits[Wait::SwapTile], transaction);
}

void CreatureAnimationController::OnHeroPrepareToExplore(QuorvelEngine::Hero* hero,
                                                         TransactionPtr transaction) {
    if (hero == Hero() && HasPowerEffect(PersistentEffectType::ExploreTable))
        PlayHeroPowerFor(_waits[Wait::ExplorePower], transaction);
}

void CreatureAnimationController::OnCauldronCroneBrewCard(Player* player, const Card*,
                                                          TransactionPtr transaction) {
    if (player->Creature() == Creature())
        PlayHeroPowerFor(_waits[Wait::BrewCard], transaction, HeroPowerBrewParameter);
}

// Shots.

void CreatureAnimationController::OnShoot(RulesCreature* shooter, RulesCreature* target, TransactionPtr state,
                                          TransactionPtr damage) {
    if (shooter != Creature() || !target || Animator().GetBool(DyingParameter)) return;
    _shot.Begin(target, std::move(state), std::move(damage));
    _view->FacePos(target->MapPos());
    PlayHeroPowerAnimation();
}

void CreatureAnimationController::OnBowStrikeShootProjectile() {
    const CreatureAsset& asset = *_view->CreatureAsset();
    Vantle::SceneObject* projectile =
        _shot.Damage && _shot.Victim ? CreateModel(asset.ProjectileModel, Transform().Parent()) : nullptr;
    if (!projectile) return;
    projectile->Component<Vantle::ModelRenderer>()->Moves = true;
    const Vector3 forward = Transform().Forward();
    projectile->Transform().SetPosition(Transform().Position().WithY(ArrowOffset.y) +
                                        forward * ArrowOffset.z);
    projectile->Transform().SetRotation(Transform().Rotation());

    const float radius = GameDatabase::Lookup<CreatureAsset>(_shot.Victim->AssetId())->ProjectileHitRadius;
    const Vector3 target =
        MapController::Instance()->GetWorldPos(_shot.Victim->MapPos()).WithY(ArrowOffset.y) -
        forward * radius;
    Tween::To(projectile, asset.ProjectileDuration)
        .Position(target)
        .Ease(Vantle::EaseType::Linear)
        .OnComplete([projectile, hit = _heroAsset->ArrowHitParticlesPrefab] {
            const Vantle::Transform* tip = projectile->Transform().Search("x_ArrowTip");
            ParticleSystemController::PlayOnce(hit, nullptr,
                                               (tip ? *tip : projectile->Transform()).Position());
            DestroyObject(projectile);
        });
}

// Powers in place of a strike.

bool CreatureAnimationController::IsScarcastingActive() const {
    return Creature()->HasActiveStatus(SpecialStatusType::Scarcasting);
}

bool CreatureAnimationController::TakeStrikeOverride() {
    return std::exchange(_heroPowerAnimationOverridesStrike, false) || IsScarcastingActive() ||
           (HasPower(Known::Boasts) && Creature()->HasActiveStatus(SpecialStatusType::Bounty));
}

void CreatureAnimationController::OnResolveBurnDie(RulesCreature* creature, const SymbolResolutionData& die) {
    if (creature != Creature()) return;
    const bool pierces = HasPower(Known::Pierces) && die.Symbol == DiceSymbol::Sword &&
                         die.Resolution == DiceResolution::Pierce;
    const bool reflects = HasPower(Known::Reflects) && die.Symbol == DiceSymbol::Shield &&
                          die.Resolution == DiceResolution::Reflect;
    _heroPowerAnimationOverridesStrike |= pierces || reflects;
}

void CreatureAnimationController::OnSpecialOverkillOutcomeTriggered(SpecialOverkillOutcome outcome) {
    _heroPowerAnimationOverridesStrike |=
        outcome == SpecialOverkillOutcome::PreventOpponentDice && HasPower(Known::Slaughters);
}

void CreatureAnimationController::OnStatusEffectCombatStatChanged(RulesCreature* creature,
                                                                  const std::vector<StatusEffect*>& effects) {
    if (creature != Creature()) return;
    for (const StatusEffect* effect : effects) {
        if (!IsFrom(*effect, LoadoutItemType::HeroPower) ||
            effect->Type() != PersistentEffectType::ChangeCombatStat)
            continue;
        _heroPowerAnimationOverridesStrike |= _heroAsset->HeroPowerAnimationOverridesStrike;
        HeroController::Message::HeroPowerActivated::Send(Hero());
    }
}

// Powers that last.

bool CreatureAnimationController::IsHeroPowerActive() const {
    return Animator().GetBool(HeroPowerActiveParameter);
}

void CreatureAnimationController::SetHeroPowerActive(bool isActive) {
    Animator().SetBool(HeroPowerActiveParameter, isActive);
    if (!isActive) OnHunkerEnd();
}

void CreatureAnimationController::SetDevourActive(bool devourActive) {
    Animator().SetBool(DevourActiveParameter, devourActive);
}

void CreatureAnimationController::SetupActiveHeroPowers() {
    if (Creature()->HasActiveStatus(SpecialStatusType::Cannoneer) || IsStreetQueenAtWork())
        SetHeroPowerActive(true);
}

bool CreatureAnimationController::IsStreetQueenAtWork() const {
    StatusEffect* bonus = Creature()->DayNightBonusStatusEffect();
    return Creature()->HasActiveStatus(SpecialStatusType::StreetQueen) && bonus && bonus->IsActive();
}

void CreatureAnimationController::OnStreetQueenActiveChanged(RulesCreature* creature) {
    if (creature == Creature()) SetHeroPowerActive(IsStreetQueenAtWork());
}

void CreatureAnimationController::OnStatusEffectActiveChanged(RulesCreature* creature, StatusEffect* effect) {
    if (creature != Creature()) return;
    if (IsFrom(*effect, LoadoutItemType::HeroPower) &&
        effect->Type() == PersistentEffectType::CharacterStats) {
        if (effect->IsActive()) Animator().SetTrigger(HeroPowerParameter);
        SetLoopedEffect(effect->IsActive());
    } else if (IsFrom(*effect, LoadoutItemType::DayNightBonus) && Hero()->StreetQueen() &&
               Hero()->StreetQueen()->SpecialStatus::IsAvailable()) {
        SetHeroPowerActive(IsStreetQueenAtWork());
    }
}

void CreatureAnimationController::SetLoopedEffect(bool isOn) {
    const HeroPowerEffect& effect = _heroAsset->HeroPowerEffect;
    const bool isVisible = Creature()->IsVisibleToLocalPlayer();
    if (isOn) {
        if (!_heroPowerEffect) _heroPowerEffect = HeroPowerEffects::PlayEffect(effect, _view->Model(), true);
        OnVisibilityChanged(_view, isVisible);
        return;
    }
    if (_heroPowerEffect) _heroPowerEffect->StopAndDestroy();
    _heroPowerEffect = nullptr;
    if (isVisible) HeroPowerEffects::PlayDisableEffect(effect, _view->Model());
}

void CreatureAnimationController::OnVisibilityChanged(CreatureController* view, bool visible) {
    if (view != _view || !_heroPowerEffect) return;
    if (visible)
        _heroPowerEffect->Play();
    else
        _heroPowerEffect->Stop();
}

void CreatureAnimationController::OnSpecialStatusUpdated(RulesCreature* creature, SpecialStatus* status,
                                                         const SpecialStatusPayload& payload) {
    if (creature != Creature()) return;
    const auto* transaction = std::get_if<TransactionPtr>(&payload);
    switch (status->Type()) {
        case SpecialStatusType::Scarcasting: return OnScarcastingUpdated();
        case SpecialStatusType::Cannoneer: return OnCannoneerUpdated(transaction ? *transaction : nullptr);
        case SpecialStatusType::CauldronCrone: return PlayHeroPowerAnimation();
        default: return;
    }
}

void CreatureAnimationController::OnCannoneerUpdated(const TransactionPtr& transaction) {
    if (IsHeroPowerActive() || Animator().GetBool(DyingParameter)) return;
    SetHeroPowerActive(true);
    _waits[Wait::Hunker].Hold(transaction);
    if (_view->CreatureAnimator().IsIn("PowerActive")) OnHunkerEnd();
}

void CreatureAnimationController::OnCannoneerChanged(RulesCreature* creature, Cannoneer* status) {
    if (creature == Creature() && !status->IsActive()) SetHeroPowerActive(false);
}

void CreatureAnimationController::TweenGlow(const Vantle::Color& glow, float strength, float seconds,
                                            float delay) {
    Vantle::ModelRenderer& figure = _view->Figure();
    Vantle::Color target = glow;
    target.a *= strength;
    Tween::StopAll(&figure);
    Tween::To(&figure, seconds).Field(figure.Glow, target).Delay(delay);
}

void CreatureAnimationController::OnScarcastingUpdated() {
    const int bonus = std::min(Hero()->Scarcasting()->CurrentFightBonus(), 4);
    TweenGlow(ScarcastingGlow, bonus > 0 ? 0.2f * float(bonus + 1) : 0, 1);
}

// Powers that only show.

void CreatureAnimationController::OnCardUnequipped(RulesCreature* creature, Card*,
                                                   UnequippedCardDestination destination) {
    if (creature != Creature() || destination != UnequippedCardDestination::Kept ||
        !HasPowerEffect(PersistentEffectType::KeepUnequippedCards))
        return;
    _tinkerAnimationQueued = true;
    // The local player looks at the shelf until it closes.
    if (!creature->IsLocalNetworkPlayer()) TriggerTinkerAnimation();
}

void CreatureAnimationController::TriggerTinkerAnimation() {
    if (std::exchange(_tinkerAnimationQueued, false)) PlayHeroPowerAnimation();
}

void CreatureAnimationController::OnCardAddedToHand(Player* player, Card*, CardDisplayState,
                                                    CardSource source) {
    if (player->Creature() == Creature() && source == CardSource::LoadoutItem && HasPower(Known::DrawsSpells))
        PlayHeroPowerAnimation();
}

void CreatureAnimationController::OnFortifySettlement(Tile* tile, RulesCreature* fortifier) {
    if (fortifier != Creature() || fortifier->GetTile() != tile || !HasPower(Known::Fortifies)) return;
    if (tile->SettlementStateData()->FortificationType == SettlementFortificationType::Permanent)
        PlayHeroPowerAnimation();
}

void CreatureAnimationController::OnCardDrawStart(Player* player) {
    if (player->Creature() == Creature() && HasPower(Known::Peeks)) PlayHeroPowerAnimation();
}

void CreatureAnimationController::OnCardDrawEnd(Player* player) {
    if (player->Creature() == Creature() && HasPower(Known::Peeks))
        Animator().SetTrigger(EndHeroPowerParameter);
}

void CreatureAnimationController::OnCreatureMoveStart(RulesCreature* mover, CreatureMoveType moveType) {
    const bool teleports = moveType == CreatureMoveType::Teleport;
    if (mover == Creature())
        UpdateTreeForm(teleports && _isTree, !teleports);
    else if (Hero() && Hero()->Cannoneer()->ShouldActivate(mover, moveType, mover->GetTile()))
        _view->FacePos(mover->MapPos());
}

// The tree.

void CreatureAnimationController::OnTileSwitched(Tile* tile) {
    if (tile == Creature()->GetTile()) UpdateTreeForm(false, false);
}

void CreatureAnimationController::UpdateTreeForm(bool instant, bool delay) {
    if (!HasPower(Known::TakesRoot) || Hero()->HeroPowerStatusEffectList().empty()) return;
    const PhaseType phase = BaseGame::Instance()->TurnManager()->CurrentPhase();
    const bool isActive = Hero()->HeroPowerStatusEffectList().front()->IsActive(phase, Creature()->GetTile());
    if (isActive != _isTree) OnGhorHeroPowerChanged(isActive, instant, delay);
}

void CreatureAnimationController::OnGhorHeroPowerChanged(bool isActive, bool instant, bool delay) {
    _isTree = isActive;
    SetHeroPowerActive(isActive);
    FMODAudioSource::SetGlobalParameter("Tree", isActive);
    if (!instant && Creature()->IsVisibleToLocalPlayer(true)) _view->GhorTreeAudio.Play(Transform());
    for (Vantle::Animator* boltOn : BoltOnAnimators(_view->Figure().SceneObject()))
        boltOn->SetBool(HeroPowerActiveParameter, isActive);
    if (isActive && !instant) Hero::Message::HeroPowerActivated::Send(Hero());
    const float seconds = instant ? 0 : GhorTweenDuration, wait = delay ? GhorTweenDelay : 0;
    TweenGlow(TreeGlow, isActive, seconds, wait);
    SceneObject().Component<TreeForm>()->Grow(_view->Figure(), isActive, seconds, wait);
    SetLoopedEffect(isActive);
}

}  // namespace Veskaran::QuorvelVantle
