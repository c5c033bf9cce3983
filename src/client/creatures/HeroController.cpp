#include "client/creatures/HeroController.h"

#include "assets/CreatureAssets.h"
#include "client/board/MapController.h"
#include "client/board/ModelObjects.h"
#include "client/board/SeatColors.h"
#include "client/board/tiles/TileController.h"
#include "client/creatures/FigurePoise.h"
#include "client/creatures/HeroLightController.h"
#include "client/creatures/animation/CreatureAnimationController.h"
#include "client/fx/ParticleSystemController.h"
#include "data/GameDatabase.h"
#include "engine/cards/Card.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/effects/PersistentEffect.h"
#include "localisation/StringTable.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

using Vantle::Vector3;

SAVED_MEMBERS_OF(HeroController, CreatureController, StrangerEffectPrefab, SpiritStoneVictorySequencePrefab,
                 WinnerCrownPrefabPath, WinnerCrownDrop, CrownAudio)

void HeroController::Init(RulesCreature* creature, const QuorvelEngine::CreatureAsset* asset,
                          const CreatureSkinAsset* skinAsset) {
    using Self = HeroController;
    CreatureController::Init(creature, asset, skinAsset);
    _messageRegister.Add<Message::HeroPowerActivated>(this, &Self::OnHeroPowerActivated);
    _messageRegister.Add<Hero::Message::HeroPowerActivated>(this, &Self::OnHeroPowerActivated);
    _messageRegister.Add<Hero::Message::PrepareToFickleSwap>(this, &Self::OnPrepareToFickleSwap);
    _messageRegister.Add<Hero::Message::BeginFickleSwap>(this, &Self::OnBeginFickleSwap);
    _messageRegister.Add<Hero::Message::EndFickleSwap>(this, &Self::OnEndFickleSwap);
    _messageRegister.Add<PersistentEffect::Message::RecurringEffectTriggered>(
        this, &Self::OnRecurringEffectTriggered);
    _messageRegister.Add<Creature::Message::EquipCard>(this, &Self::OnEquipCard);

    if (auto* light = Vantle::Prefab(HeroAsset()->HeroLightConfig).Create<HeroLightController>(&Transform()))
        light->Init(*this);
    const std::string clan = GameDatabase::Lookup<ClanAsset>(Hero()->ClanAssetId())->AssetName();
    if (TileController* castle = MapController::Instance()->GetTileController(Hero()->CastlePos()))
        castle->SetDisplayNameStringTableId(
            VantleCommon::StringTable::CalculateIdHash("TILENAME_CLANCASTLE_{0}", clan));
}

// The colour depends on heroes who are made after this one, and so isn't known in Init.
void HeroController::OnStart() {
    if (!Creature()) return;
    Base().SetModel(InSeatCoat(Base().ModelName(), *Hero()));
}

QuorvelEngine::Hero* HeroController::Hero() const { return Creature()->Hero(); }
const QuorvelEngine::HeroAsset* HeroController::HeroAsset() const {
    return dynamic_cast<const QuorvelEngine::HeroAsset*>(CreatureAsset());
}

// The middle of the board is the world's origin.
Vantle::Quaternion HeroController::CalculateRespawnFaceDirection() const {
    return Vantle::Quaternion::LookRotation(-Transform().Position().ToGround());
}

void HeroController::SetToClanCastleRunOnPos() {
    constexpr float RunUp = 4;
    const Vector3 castle = MapController::Instance()->GetWorldPos(Hero()->CastlePos());
    Transform().SetPosition(castle + castle.Normalized() * RunUp);
}

void HeroController::OnHeroPowerActivated(QuorvelEngine::Hero* hero) {
    if (hero == Hero() && (!_powerUse || _powerUse->IsComplete())) _powerUse = StartRoutine(UsePower());
}

Vantle::Routine HeroController::UsePower() {
    Message::PowerUsed::Send(Hero());
    while (BaseGame::HasInstance() && Creature()->IsInCombat()) co_await Vantle::NextFrame();
    co_await Vantle::Seconds(1);
}

// Victory.

void HeroController::PlayWinnerCrownSequence(float duration, TransactionPtr onCompleteTransaction) {
    StartRoutine(Crown(duration, std::move(onCompleteTransaction)));
}

Vantle::Routine HeroController::Crown(float duration, TransactionPtr transaction) {
    HeldTransaction held(transaction);
    Model().Component<FigurePoise>()->FaceCamera();
    Vantle::Transform* overhead = Figure().Node("Overhead");
    if (Vantle::SceneObject* crown = CreateModel(WinnerCrownPrefabPath, overhead ? overhead : &Transform())) {
        // The crown's place is given in heights of the figure, so that 1 is on the head of each.
        const auto [x, y, z] = HeroAsset()->HeroConfig.WinnerCrownPosition;
        const float rest = (y - 1) * (OverheadPos().y - Transform().Position().y);
        crown->Transform().SetLocalPosition({x, rest + WinnerCrownDrop, z});
        Vantle::Tween::To(crown, duration).LocalY(rest).Ease(Vantle::EaseType::BackOut);
    }
    CrownAudio.PlayOneShot();
    co_await Vantle::Seconds(duration / 2);
    AnimationController().Taunt();
    co_await Vantle::Seconds(duration / 2);
}

Vantle::SceneObject* HeroController::PlaySpiritStoneVictorySequence() {
    return SpiritStoneVictorySequencePrefab.Instantiate(&Transform());
}

// The stranger.

void HeroController::PlayStrangerEffect() {
    if (Creature()->IsVisibleToLocalPlayer())
        ParticleSystemController::PlayOnce(StrangerEffectPrefab, &Transform());
}

void HeroController::OnPrepareToFickleSwap(QuorvelEngine::Hero* hero, TransactionPtr transaction) {
    if (hero != Hero() || Creature()->IsVisibleToLocalPlayer()) return;
    _isRevealedForSwap = true;
    RevealAsStealthed(transaction);
}

void HeroController::OnBeginFickleSwap(QuorvelEngine::Hero* hero) {
    if (hero == Hero()) PlayStrangerEffect();
}

void HeroController::OnEndFickleSwap(QuorvelEngine::Hero* hero) {
    if (hero == Hero() && std::exchange(_isRevealedForSwap, false)) FinishTemporaryReveal(0);
}

void HeroController::OnRecurringEffectTriggered(PersistentEffect* effect, RulesCreature* affected) {
    if (affected == Creature() && effect->Type() == PersistentEffectType::SimpleEffect &&
        effect->SimpleEffectType() == SimplePersistentEffectType::Misleading)
        PlayStrangerEffect();
}

void HeroController::OnEquipCard(RulesCreature* creature, Card* card) {
    constexpr std::string_view Stranger = "FOL07";
    if (creature == Creature() && card->AssetIdString() == Stranger) PlayStrangerEffect();
}

}  // namespace Veskaran::QuorvelVantle
