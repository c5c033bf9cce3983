#include "client/creatures/animation/CreatureAnimationController.h"

#include "client/board/MapController.h"
#include "client/board/tiles/TileController.h"
#include "client/creatures/HeroController.h"
#include "client/creatures/animation/CreatureAnimator.h"
#include "client/match/SendAndWait.h"
#include "engine/board/Tile.h"
#include "engine/cards/ConsumableCardEffects.h"
#include "engine/cards/PlayedCardData.h"
#include "engine/combat/Peril.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/core/PrologueConfig.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/NPC.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/kinds/RotStatuses.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(CreatureAnimationController, DeathAlphaDelay, DeathAlphaDuration, RoutRetreatTilePercentage,
              BrewDelay, HunkerDelay, ArrowOffset, GhorTweenDelay, GhorTweenDuration, ScarcastingGlow,
              TreeGlow, Props)

void CreatureAnimationController::Init(CreatureController& view) {
    using Self = CreatureAnimationController;
    _view = &view;
    _messageRegister.Add<ConsumableCardEffects::Message::CardPlayed>(this, &Self::OnCardPlayed);
    _messageRegister.Add<Creature::Message::ApplyTileEffect>(this, &Self::HandleTileEffectCompletionCallback);
    _messageRegister.Add<PerilChallenge::Message::EndAnimation>(this, &Self::OnPerilChallengeEndAnimation);
    _messageRegister.Add<PerilChallenge::Message::End>(this, &Self::OnPerilChallengeEnd);
    _messageRegister.Add<SpecialStatusManager::Message::CorruptedActiveChanged>(this,
                                                                                &Self::OnCorruptedChanged);
    _messageRegister.Add<BaseGame::Message::NewPrestigeLeader>(this, &Self::OnNewPrestigeLeader);
    _messageRegister.Add<NPC::Message::Taunt>(this, &Self::OnNPCTaunt);
    _messageRegister.Add<Tile::Message::SpiritStoneCollected>(this, &Self::OnHeroCollectSpiritStone);
    _messageRegister.Add<Creature::Message::SwapTile>(this, &Self::OnCreaturesSwapTile);
    SubscribeToCombat();
    if (Hero()) InitHeroPowers();
}

void CreatureAnimationController::LetGo() {
    _messageRegister.Clear();
    Creature()->EndTakingDamage();
}

QuorvelEngine::Hero* CreatureAnimationController::Hero() const { return Creature()->Hero(); }
Vantle::Animator& CreatureAnimationController::Animator() const {
    return _view->CreatureAnimator().Animator();
}

void CreatureAnimationController::OnNotice(const Vantle::Notice& notice) {
    using Self = CreatureAnimationController;
    static constexpr std::pair<std::string_view, void (Self::*)()> Callbacks[] = {
        {"OnBattleChargeEndAnimation", &Self::OnBattleChargeEndAnimation},
        {"OnBattleDefenseEndAnimation", &Self::OnBattleDefenseEndAnimation},
        {"OnStrikeAnimation", &Self::OnStrikeAnimation},
        {"OnStrikeAnimationComplete", &Self::OnStrikeAnimationComplete},
        {"OnBattleHitAnimation", &Self::OnBattleHitAnimation},
        {"OnDeathAnimation", &Self::OnDeathAnimation},
        {"OnRotBurst", &Self::OnRotBurst},
        {"OnTauntStart", &Self::OnTauntStart},
        {"OnTauntComplete", &Self::OnTauntComplete},
        {"OnKingDawnFinished", &Self::OnKingDawnFinished},
        {"OnHeroPowerStart", &Self::OnHeroPowerStart},
        {"OnHeroPowerEnd", &Self::OnHeroPowerEnd},
        {"OnHeroPowerEarlyComplete", &Self::OnHeroPowerEarlyComplete},
        {"OnHeroPowerBrewEnd", &Self::OnHeroPowerBrewEnd},
        {"OnHunkerEnd", &Self::OnHunkerEnd},
        {"OnBowStrikeShootProjectile", &Self::OnBowStrikeShootProjectile},
        {"OnBowStrikeDamage", &Self::OnProjectileDamage},
        {"OnProjectileDamage", &Self::OnProjectileDamage},
    };
    for (const auto& [name, callback] : Callbacks)
        if (notice == name) return (this->*callback)();
}

// Waiting for the creature.

bool CreatureAnimationController::IsReady() const {
    const CreatureState state = Creature()->ShownState();
    return state != CreatureState::TakingDamage && state != CreatureState::Dying &&
           state != CreatureState::CollectingSpiritStone;
}

// A transaction that nobody accepts is completed by its sender.
void CreatureAnimationController::ResolveWhenReady(const TransactionPtr& transaction) {
    if (transaction && !transaction->Accepted() && !IsReady()) StartRoutine(CompleteWhenReady(transaction));
}

Vantle::Routine CreatureAnimationController::CompleteWhenReady(TransactionPtr transaction) {
    HeldTransaction held(transaction);
    while (!IsReady()) co_await Vantle::NextFrame();
}

void CreatureAnimationController::OnCardPlayed(PlayedCardData* card, TransactionPtr playerReady,
                                               TransactionPtr targetReady) {
    if (card->SourceCreature() == Creature())
        ResolveWhenReady(playerReady);
    else if (card->TargetCreature() == Creature())
        ResolveWhenReady(targetReady);
}

// The prologue's first act has its own plans for the stone circle.
void CreatureAnimationController::HandleTileEffectCompletionCallback(RulesCreature* creature, Tile* tile,
                                                                     TransactionPtr transaction) {
    const BaseGame& game = *BaseGame::Instance();
    const bool isFirstAct = game.IsPrologue() && game.PrologueConfig()->PrologueAct == PrologueAct::Act1;
    if (creature == Creature() && !(isFirstAct && tile->Type() == TileType::StoneCircle))
        ResolveWhenReady(transaction);
}

void CreatureAnimationController::OnPerilChallengeEndAnimation(PerilChallenge* challenge,
                                                               TransactionPtr transaction) {
    if (challenge->Player() && challenge->Player()->Creature() == Creature()) ResolveWhenReady(transaction);
}

// Taunts.

void CreatureAnimationController::Play(std::string_view trigger, HeldTransaction& slot,
                                       const TransactionPtr& transaction) {
    // The dead play nothing that would end the wait.
    if (Animator().GetBool(DyingParameter)) {
        if (transaction) transaction->AcceptAndComplete();
        return;
    }
    Animator().SetTrigger(trigger);
    if (transaction) slot.Hold(transaction);
}

void CreatureAnimationController::Taunt(TransactionPtr onCompleteTransaction) {
    Play(TauntParameter, _waits[Wait::Taunt], onCompleteTransaction);
}
void CreatureAnimationController::KingDawn(TransactionPtr onCompleteTransaction) {
    Play(DawnParameter, _waits[Wait::KingDawn], onCompleteTransaction);
}
void CreatureAnimationController::KingDusk() { Animator().SetTrigger(DuskParameter); }

void CreatureAnimationController::OnTauntComplete() {
    _isPlayingSpecialAnimation = false;
    _waits[Wait::Taunt].Complete();
}

void CreatureAnimationController::OnCorruptedChanged(RulesCreature* creature, Corrupted* status) {
    if (creature == Creature() && status->IsActive()) Taunt();
}

void CreatureAnimationController::OnNewPrestigeLeader(Player* leader) {
    if (leader && leader->Creature() == Creature()) Taunt();
}

void CreatureAnimationController::OnPerilChallengeEnd(PerilChallenge* challenge) {
    const PerilChallengeResult result = challenge->Result();
    if (result == PerilChallengeResult::Death) return;
    const ITurnTaker* winner = challenge->Player();
    if (result != PerilChallengeResult::Win)
        winner = challenge->Peril() ? challenge->Peril()->Owner() : nullptr;
    if (winner && winner->Creature() == Creature()) Taunt();
}

void CreatureAnimationController::OnNPCTaunt(NPC* npc, Pos targetPos, TransactionPtr transaction) {
    if (npc != Creature()) return;
    _view->FacePos(targetPos);
    Taunt(transaction);
}

void CreatureAnimationController::OnHeroCollectSpiritStone(Tile* tile, RulesCreature* creature,
                                                           TransactionPtr transaction) {
    if (creature == Creature()) StartRoutine(CollectSpiritStone(tile, transaction));
}

Vantle::Routine CreatureAnimationController::CollectSpiritStone(Tile* tile, TransactionPtr transaction) {
    HeldTransaction held(transaction);
    TileController* circle = MapController::Instance()->GetTileController(tile);
    while (circle->SpawningSpiritStone()) co_await Vantle::NextFrame();

    const TransactionPtr taunted = SimpleTransaction::Create();
    Taunt(taunted);
    while (!taunted->Completed()) co_await Vantle::NextFrame();

    co_await SendAndWait<HeroController::Message::SpiritStoneCollectCompleted>(Hero(), tile);
}

}  // namespace Veskaran::QuorvelVantle
