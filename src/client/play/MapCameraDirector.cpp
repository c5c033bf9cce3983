#include "client/play/MapCameraDirector.h"

#include <algorithm>

#include "client/board/MapController.h"
#include "client/board/camera/FocusKeys.h"
#include "client/board/camera/MapCameraController.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/KingController.h"
#include "client/creatures/animation/CreatureAnimationController.h"
#include "client/fx/GameplayTime.h"
#include "client/hud/notices/icons/CoinFlipIconTweenController.h"
#include "client/hud/quests/ThroneMarker.h"
#include "client/match/GameController.h"
#include "client/match/LocalHero.h"
#include "client/match/PlayerInput.h"
#include "common/core/Time.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/CombatResult.h"
#include "engine/core/BaseGame.h"
#include "engine/core/KnownRecords.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/creatures/stats/BaseCreatureStats.h"
#include "engine/effects/StatusEffect.h"
#include "engine/king/King.h"
#include "engine/presenter/CombatOutcome.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

constexpr float KingRevealDelay = 1, KingSpeechDelay = 1;  // seconds of the intro, one after the other

MapCameraController& Directed() { return *MapCameraController::Instance(); }
bool IsKingsTurn(const ITurnTaker& turnTaker) { return turnTaker.Creature() == BaseGame::Instance()->King(); }

bool IsOwnTurn(const ITurnTaker& turnTaker) {
    return turnTaker.Creature() && turnTaker.Creature()->IsLocalNetworkPlayer();
}

void SetKingRevealed(KingRevealReason reason, bool isRevealed) {
    if (KingController* king = KingController::Find())
        isRevealed ? king->RevealKing(reason) : king->HideKing(reason);
}

// The one power whose owner is seen to vanish as a phase begins.
bool VanishesIn(const Hero& hero, PhaseType phase) {
    if (!hero.HeroPower() || hero.HeroPower()->AssetId != Known::Vanishes) return false;
    return std::ranges::any_of(hero.HeroPowerStatusEffectList(), [&](const StatusEffect* effect) {
        return effect->WouldGrantSpecialStatus(SpecialStatusType::Stealth, phase, hero.Creature()->GetTile());
    });
}

void FollowKing() {
    if (MapCameraController::HasInstance()) Directed().FollowCreature(BaseGame::Instance()->King());
}

void SwitchToIfSeen(Creature* creature) {
    if (Directed().CameraState() == CameraState::FollowingCreature && creature &&
        creature->IsVisibleToLocalPlayer())
        Directed().FollowCreature(creature);
}

}  // namespace

SAVED_MEMBERS(MapCameraDirector, IntroZoomInDelay, IntroZoomInDuration, IntroZoomOutDelay,
              IntroZoomOutDuration, KingZoomInDelay, KingZoomInDuration, KingZoomOutDelay,
              KingZoomOutDuration, ExploreZoomInDuration, ExploreZoomOutDuration, CombatZoomInDelay,
              CombatZoomInDuration, CombatZoomOutDelay, CombatZoomOutDuration, VictoryCombatStartRotation,
              VictoryCombatNoKingStrikeStartRotation, VictoryRotStartRotation,
              VictoryRotNoKingStrikeStartRotation)

void MapCameraDirector::OnWake() {
    using Self = MapCameraDirector;
    Vantle::WeakReference<ThroneMarker> marker;
    MapCameraController::Goal = [marker]() mutable -> std::optional<Vantle::Vector3> {
        if (!BaseGame::HasInstance()) return std::nullopt;
        if (!marker) marker = Vantle::World::Find<ThroneMarker>();
        const Tile* way = marker ? marker->Goal() : nullptr;
        const Tile* goal = way ? way : LocalHero::QuestTile();
        return goal ? std::optional(MapController::Instance()->GetWorldPos(goal)) : std::nullopt;
    };
    _messageRegister.Add<Creature::Message::MoveStart>(this, &Self::OnCreatureMove);
    _messageRegister.Add<Creature::Message::SnapPosition>(this, &Self::OnCreatureMove);
    _messageRegister.Add<ExploreIconTweenController::Message::StartExplore>(this, &Self::OnStartExplore);
    _messageRegister.Add<ExploreIconTweenController::Message::EndExplore>(this, &Self::OnEndExplore);
    _messageRegister.Add<FickleSwapIconTweenController::Message::StartFickleSwap>(this,
                                                                                  &Self::OnStartFickleSwap);
    _messageRegister.Add<FickleSwapIconTweenController::Message::EndFickleSwap>(this, &Self::OnEndFickleSwap);
    _messageRegister.Add<Combat::Message::Start>(this, &Self::OnCombatStart);
    _messageRegister.Add<CombatOutcome::Message::Result>(this, &Self::OnCombatResult);
    _messageRegister.Add<Combat::Message::End>(this, &Self::OnCombatEnd);
    _messageRegister.Add<Combat::Message::Abort>(this, &Self::OnCombatAbort);
    _messageRegister.Add<TurnManager::Message::TurnTakerStartTurn>(this, &Self::OnTurnTakerStartTurn);
    _messageRegister.Add<TurnManager::Message::TurnTakerEndTurn>(this, &Self::OnTurnTakerEndTurn);
    _messageRegister.Add<Creature::Message::DeathBegin>(this, &Self::OnDeathBegin);
    _messageRegister.Add<CreatureControllerManager::Message::DestroyCreature>(this, &Self::OnRemoveCreature);
    _messageRegister.Add<TurnManager::Message::PrepareToChangePhase>(this, &Self::StartPhaseIntroSequence);
    _messageRegister.Add<TurnManager::Message::PhaseStart>(this, &Self::OnPhaseStart);
}

// The King's appearances.

void MapCameraDirector::PlayIntro(bool newGame, TransactionPtr introTransaction) {
    _intro.Hold(std::move(introTransaction));
    if (MapCameraController::IsDebug) return _intro.Complete();
    StartRoutine(PlayIntroCoroutine(newGame));
}

Vantle::Routine MapCameraDirector::PlayIntroCoroutine(bool newGame) {
    const Vantle::Hold input = PlayerInput::Instance()->Block({InputKind::Camera});
    _gameIntroSequenceActive = true;
    Directed().ZoomIn(IntroZoomInDuration, IntroZoomInDelay);
    co_await GameplayTime::WaitForSecondsExt(KingRevealDelay);
    SetKingRevealed(KingRevealReason::Intro, true);
    co_await GameplayTime::WaitForSecondsExt(KingSpeechDelay);

    if (const Vantle::WeakReference<KingController> king = KingController::Find()) {
        const TransactionPtr speech = SimpleTransaction::Create();
        king->IntroKing(newGame, speech);
        while (king && !speech->Completed()) co_await Vantle::NextFrame();
        if (king) king->AnimationController().Taunt();
    }
    SetKingRevealed(KingRevealReason::Intro, false);
    // A continued match has no first phase that would do it.
    if (!newGame) Directed().ZoomOut(IntroZoomOutDuration, IntroZoomOutDelay);
    _intro.Complete();
}

void MapCameraDirector::StartPhaseIntroSequence(PhaseType phase) {
    if (BaseGame::Instance()->IsPrologue()) return;
    _phaseIntroInput = PlayerInput::Instance()->Block({InputKind::Camera});
    _phaseIntroSequenceActive = true;
    if (const Hero* hero = LocalHero(); hero && VanishesIn(*hero, phase)) {
        Directed().FollowCreature(hero->Creature());
        const TransactionPtr vanishing = SimpleTransaction::Create(FollowKing);
        hero->Creature()->NinjaStealth(phase, vanishing);
        CompleteUnlessAccepted(vanishing);
    } else {
        FollowKing();
    }
    SetKingRevealed(KingRevealReason::BeginPhase, true);
    Directed().SetFollowsGameplay(true);
}

void MapCameraDirector::OnPhaseStart(PhaseType phase) {
    const BaseGame& game = *BaseGame::Instance();
    const bool isFirst = game.TurnManager()->PhaseCount() < 2;
    if (!isFirst || !game.IsPrologue()) FollowKing();
    if (isFirst) {
        if (std::exchange(_gameIntroSequenceActive, false))
            Directed().ZoomOut(IntroZoomOutDuration, IntroZoomOutDelay);
        return;
    }
    const King* king = game.King();
    if (!king || (game.IsPrologue() && std::ranges::count(king->ActivePhases(), phase) == 0)) return;
    if (phase == PhaseType::Day && king->BaseCreatureStats()->IsDead())
        Directed().ZoomIn(KingZoomInDuration, KingZoomInDelay);
    else
        Directed().ZoomInOut(KingZoomInDelay, KingZoomInDuration, KingZoomOutDelay, KingZoomOutDuration);
}

// Turns and moves.

void MapCameraDirector::OnTurnTakerStartTurn(ITurnTaker* turnTaker) {
    if (_phaseIntroSequenceActive && !IsKingsTurn(*turnTaker)) {
        SetKingRevealed(KingRevealReason::BeginPhase, false);
        _phaseIntroSequenceActive = false;
        _phaseIntroInput.Release();  // in case the King had no turn
    }
    // The next rival would draw the board away from under a card that is held over it.
    const bool goesToRival = Directed().FollowsGameplay() && !PlayerInput::Instance()->IsDraggingCard();
    if (goesToRival || IsOwnTurn(*turnTaker))
        Directed().FollowCreature(turnTaker->Creature());
    else if (Directed().IsFollowingCreature(turnTaker->Creature()))
        Directed().SetFollowsGameplay(true);
    // The last fight of the others may end as the player's turn begins, and he wants to see how.
    if (IsOwnTurn(*turnTaker)) Directed().StayUntil(_fightSeenAt);
}

void MapCameraDirector::OnTurnTakerEndTurn(ITurnTaker* turnTaker) {
    if (IsKingsTurn(*turnTaker)) _phaseIntroInput.Release();
    if (IsKingsTurn(*turnTaker) || IsOwnTurn(*turnTaker)) Directed().SetFollowsGameplay(true);
}

void MapCameraDirector::OnCreatureMove(Creature* creature) {
    const Player* player = BaseGame::Instance()->LocalPlayer();
    if (!player || creature != player->Creature()) return;
    if (player->TurnState() != TurnState::OffTurn || !Directed().FollowsGameplay())
        Directed().FollowCreature(creature);
}

// Everybody sees the King's end, and at its own pace. Banished, he has the camera already. Whoever has struck
// him down may have fallen, too, and is at home by now.
void MapCameraDirector::OnDeathBegin(Creature* creature, CreatureHealthChangeSource source) {
    if (!creature->IsKing()) return;
    if (GameController::HasInstance()) GameController::Instance()->UpdateTimeScale();
    if (source == CreatureHealthChangeSource::Banish) return;
    if (BaseGame::Instance()->Combat()->KingInCombat()) return Directed().LookAt(creature->MapPos());
    FollowKing();
    Directed().ZoomIn(KingZoomInDuration, 0);
}

void MapCameraDirector::OnRemoveCreature(CreatureController* view) {
    if (!MapCameraController::HasInstance() || view->Creature() != Directed().TargetCreature()) return;
    Directed().LookAt(view->WorldPos());
    Directed().SetTargetCreature(CalculatePreviousCreature(view->Creature()));
}

void MapCameraDirector::OnStartExplore(Hero* hero) {
    if (!Directed().IsFollowingCreature(hero->Creature()) || !hero->Creature()->IsVisibleToLocalPlayer())
        return;
    _exploreZoomActive = true;
    Directed().ZoomIn(ExploreZoomInDuration, 0);
}

void MapCameraDirector::OnEndExplore() {
    if (std::exchange(_exploreZoomActive, false)) Directed().ZoomOut(ExploreZoomOutDuration, 0);
}

void MapCameraDirector::OnStartFickleSwap(Hero* hero) { SwitchToIfSeen(hero->Creature()); }
void MapCameraDirector::OnEndFickleSwap() {
    SwitchToIfSeen(BaseGame::Instance()->TurnManager()->CurrentCreature());
}

// Combat.

void MapCameraDirector::OnCombatStart() {
    const Combat& combat = *BaseGame::Instance()->Combat();
    if (combat.LocalPlayerInCombat() || combat.KingInCombat()) Directed().LookAt(combat.CombatPos());
    if (!combat.KingInCombat()) return;
    Directed().ZoomToLevel(Directed().EndGameZoomLevel, CombatZoomInDuration, CombatZoomInDelay);
    _zoomedInForKingCombat = true;
}

void MapCameraDirector::OnCombatResult(CombatResult* result) {
    if (!std::exchange(_zoomedInForKingCombat, false)) return;
    if (!result->WasCreatureKilled(BaseGame::Instance()->King()))
        Directed().ZoomOut(CombatZoomOutDuration, CombatZoomOutDelay);
    else if (result->GetResult(CombatRole::Attacker) != CombatResult::Result::BothDead)
        OrbitFallenKing(*result);
}

void MapCameraDirector::OrbitFallenKing(const CombatResult& result) const {
    const King* king = BaseGame::Instance()->King();
    const CreatureController* view = CreatureControllerManager::ViewOf(king);
    if (!view) return;
    const bool byRot = result.Attacker()->BaseCreatureStats()->Rot() > king->BaseCreatureStats()->Rot();
    const float angle =
        result.GetDamageTaken(CombatRole::Attacker) > 0
            ? (byRot ? VictoryRotStartRotation : VictoryCombatStartRotation)
            : (byRot ? VictoryRotNoKingStrikeStartRotation : VictoryCombatNoKingStrikeStartRotation);
    const Vantle::Vector3 side = Vantle::Quaternion::Euler(0, angle, 0) * view->Transform().Forward();
    Directed().RotateAround(side, side, 0, 0);
    Directed().LoopingRotateAroundPoint(view->Transform().Position(),
                                        Directed().EndGameLoopingRotateDuration);
}

void MapCameraDirector::OnCombatAbort() {
    if (std::exchange(_zoomedInForKingCombat, false))
        Directed().ZoomOut(CombatZoomOutDuration, CombatZoomOutDelay);
    OnCombatEnd(nullptr);
}

void MapCameraDirector::OnCombatEnd(CombatResult* result) {
    constexpr float ReadingSeconds = 1.3f;
    if (result && !BaseGame::Instance()->IsPrologue()) _fightSeenAt = Time::ScaledTime() + ReadingSeconds;
    const bool hasKingFallen = result && result->WasCreatureKilled(BaseGame::Instance()->King());
    if (Directed().FollowsGameplay() && !hasKingFallen)
        Directed().FollowCreature(BaseGame::Instance()->TurnManager()->CurrentCreature());
}

}  // namespace Veskaran::QuorvelVantle
