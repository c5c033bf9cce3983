#include "client/creatures/KingController.h"

#include "assets/views/SoundAssets.h"
#include "client/board/MapController.h"
#include "client/board/PalaceScenery.h"
#include "client/board/camera/MapCameraController.h"
#include "client/board/highlights/TileHighlighter.h"
#include "client/creatures/ClearSight.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/HeroController.h"
#include "client/creatures/NPCController.h"
#include "client/creatures/animation/CreatureAnimationController.h"
#include "client/creatures/animation/CreatureAnimator.h"
#include "client/dice/DiceController.h"
#include "client/fx/GameplayTime.h"
#include "client/fx/ParticleSystemController.h"
#include "client/input/InputController.h"
#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"
#include "data/GameDatabase.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/combat/BaseDiceRollConfig.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/Peril.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/creatures/stats/CreatureStatsChange.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclaration.h"
#include "engine/king/KingsDeclarationManager.h"
#include "engine/presenter/CombatDriver.h"
#include "stage/render/Camera.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

using Vantle::Routine;

namespace {

// Whether the player is still reading what a rival's last card does to him. The King's own cards would cut
// that short. Online, nobody waits for what another is reading.
bool IsCardBeingRead() {
    const RootGameState* root =
        GameController::HasInstance() ? GameController::Instance()->PlayGameState() : nullptr;
    if (!root || !BaseGame::Instance()->IsSingleplayer()) return false;
    const GameState* shown = root->PushedState();
    return shown && !shown->Modes().IsInterruptible;
}

}  // namespace

SAVED_MEMBERS_OF(KingController, CreatureController, KingShowConfig, StartTurnWait, EndTurnWait,
                 DayPhaseStartWait, SummaryEndWait, BanishDelay, GameStartVO, DayStartVO, NightStartVO,
                 HealthLostVO, RotGainedVO, AfterRoarKilledHeroVO, AfterRoarHerosSurvivedVO, StrikeVO,
                 CombatStartVO, DeathVO, KingsDecRevealVO, KingsDecSelectVO, RotTextures,
                 RotTextureSwapDuration, RotSwapEffectPrefab)

KingController* KingController::Find() {
    return BaseGame::HasInstance() ? dynamic_cast<KingController*>(
                                         CreatureControllerManager::ViewOf(BaseGame::Instance()->King()))
                                   : nullptr;
}

void KingController::Init(RulesCreature* creature, const QuorvelEngine::CreatureAsset* asset,
                          const CreatureSkinAsset* skinAsset) {
    using Self = KingController;
    CreatureController::Init(creature, asset, skinAsset);
    Common::MessageRegister& messages = _messageRegister;
    messages.Add<CreatureStats::Message::ChangeRot>(this, &Self::HandleRotChanged);
    messages.Add<CreatureStats::Message::ChangeHealth>(this, &Self::HandleHealthChanged);
    messages.Add<NPC::Message::StartTurn>(this, &Self::OnStartTurn);
    messages.Add<King::Message::EndTurn>(this, &Self::OnEndTurn);
    messages.Add<Creature::Message::Banished>(this, &Self::OnBanished);
    messages.Add<Creature::Message::DeathBegin>(this, &Self::OnDeathBegin);
    messages.Add<Creature::Message::DeathEnd>(this, &Self::OnDeathEnd);
    messages.Add<Creature::Message::FickleCardLeft>(this, &Self::OnFickleCardLeft);
    messages.Add<PlayerInput::Message::SelectedTilePosChanged>(this, &Self::OnSelectedTilePosChanged);
    messages.Add<KingsDeclaration::Message::Begin>(this, &Self::OnKingsDecStart);
    messages.Add<KingsDeclaration::Message::Declare>(this, &Self::OnKingsDecDeclare);
    messages.Add<PerilChallenge::Message::End>(this, &Self::OnKingsPerilEnd);
    messages.Add<CombatDriver::Message::StartCombatState>(this, &Self::OnCombatStateStart);
    messages.Add<CombatOutcome::Message::Attack>(this, &Self::OnAttack);
    messages.Add<Hero::Message::EnterPalace>(this, &Self::OnEnterPalace);

    MapController& map = *MapController::Instance();
    Transform().SetRotation(map.SeatRotation());
    ShowRot();
    SetOverrideAlpha(0, 0);
    // The King has no tooltip until he has opened the match.
    const BaseGame& game = *BaseGame::Instance();
    SetToolTipEnabled(game.IsPrologue() || game.State() != QuorvelEngine::GameState::SetupComplete);
}

QuorvelEngine::King* KingController::King() const { return static_cast<QuorvelEngine::King*>(Creature()); }

void KingController::Say(GameDatabaseAssetId line, bool stopPrevious, Hero* subject, TransactionPtr said) {
    PlayVOEvent(GameDatabase::Lookup<VOAsset>(line), stopPrevious, subject, 1, std::move(said));
}

TransactionPtr KingController::ThenSay(GameDatabaseAssetId line) {
    return SimpleTransaction::Create([this, line] {
        if (!Creature()->CreatureStats()->IsDead()) Say(line, true);
    });
}

void KingController::IntroKing(bool newGame, TransactionPtr introTransaction) {
    if (newGame) return Say(GameStartVO, false, nullptr, std::move(introTransaction));
    introTransaction->AcceptAndComplete();
}

// Showing the King or his palace.

bool KingController::Revealed() const {
    return _kingRevealReasonFlags != 0 || IsViewCentreInPalace() ||
           std::ranges::any_of(BaseGame::Instance()->Heroes(), &RulesCreature::StandsInPalace,
                               &Hero::Creature);
}

void KingController::OnUpdate() {
    if (Creature()) ShowKingOrPalace();
    CreatureController::OnUpdate();
}

void KingController::ShowKingOrPalace() {
    constexpr float FaintAlpha = 0.8f;
    const bool isRevealed = Revealed();
    const float alpha = !isRevealed ? 0 : HidesHero() ? FaintAlpha : 1;
    if (std::exchange(_revealAlpha, alpha) == alpha) return;
    SetOverrideAlpha(alpha, KingShowConfig.Duration);
    if (isRevealed)
        PalaceScenery::Instance()->HidePalace();
    else
        PalaceScenery::Instance()->ShowPalace();
}

// Whether the King's figure hides a hero. It may, while the King himself is the one to look at.
bool KingController::HidesHero() const {
    constexpr int Passing = int(KingRevealReason::Tooltip) | int(KingRevealReason::SelectedTilePosInPalace);
    constexpr float HalfWidth = 0.55f;  // in tiles
    const Vantle::Camera* camera = Vantle::Camera::Main();
    if (!camera || (_kingRevealReasonFlags & ~Passing) != 0 || Creature()->IsInCombat() ||
        Creature()->CreatureStats()->IsDead())
        return false;
    if (TileHighlighter::IsPointedAt(Pos::KingPos)) return false;
    if (ClearSight::IsFaint(*this)) return true;
    const float width = MapController::Instance()->GetTileSize().Width();
    const Vantle::Vector3 right = camera->Transform().Right(),
                          away = camera->Transform().Forward().ToGround();
    return std::ranges::any_of(BaseGame::Instance()->Heroes(), [&](const Hero* hero) {
        const CreatureController* view = CreatureControllerManager::Instance()->FindHeroController(hero);
        if (!view || view->LastActualAlpha() == 0 || !hero->Creature()->StandsInPalace()) return false;
        const Vantle::Vector3 offset = view->Transform().Position() - Transform().Position();
        return offset.Dot(away) > 0 && std::abs(offset.Dot(right)) < HalfWidth * width;
    });
}

void KingController::OnSelectedTilePosChanged(Pos pos) {
    const bool isInPalace =
        BaseGame::HasInstance() && BaseGame::Instance()->TileManager()->IsInPalace(pos, true);
    isInPalace ? RevealKing(KingRevealReason::SelectedTilePosInPalace)
               : HideKing(KingRevealReason::SelectedTilePosInPalace);
}

bool KingController::IsViewCentreInPalace() const {
    const Vantle::Camera* camera = Vantle::Camera::Main();
    if (!VantleCommon::InputController::Instance()->IsTouch() || !camera) return false;
    const MapController& map = *MapController::Instance();
    const Vantle::Vector3 centre = MapCameraController::RayToGroundPlanePoint(
        {camera->Transform().Position(), camera->Transform().Forward()});
    return std::ranges::any_of(
        BaseGame::Instance()->TileManager()->GetPalaceTiles(true), [&](const Tile* tile) {
            return Distance(map.GetWorldPos(tile), centre) < map.GetTileSize().Width() / 2;
        });
}

// Rot.

void KingController::ShowRot() {
    const int stage = King()->RotTier() / 2;
    const int earlier = std::exchange(_rotStage, stage);
    if (stage == earlier) return;
    UpdateIdleAnim();
    UpdateRotTexture(earlier >= 0 ? RotTextureSwapDuration : 0);
    if (earlier >= 0 && Revealed()) ParticleSystemController::PlayOnce(RotSwapEffectPrefab, &Transform());
}

void KingController::UpdateIdleAnim() { CreatureAnimator().Animator().SetFloat("Idle", float(_rotStage)); }

void KingController::UpdateRotTexture(float duration) {
    if (!RotTextures.empty())
        SwapTexture(RotTextures[std::min(size_t(_rotStage), RotTextures.size() - 1)], duration);
}

void KingController::HandleRotChanged(const CreatureStatsChange& change) {
    if (change.AffectedCreature() != Creature()) return;
    ShowRot();
    AnimationController().KingDusk();
    const bool isNight = BaseGame::Instance()->TurnManager()->CurrentPhase() == PhaseType::Night;
    Say(RotGainedVO, false, nullptr, isNight ? ThenSay(NightStartVO) : nullptr);
}

void KingController::HandleHealthChanged(const CreatureStatsChange& change) {
    if (change.AffectedCreature() != Creature() || Creature()->CreatureStats()->IsDead()) return;
    if (change.HealthChangeSource() != CreatureHealthChangeSource::DawnRot) return;
    Say(HealthLostVO, false, nullptr, ThenSay(DayStartVO));
    _dawnAnimCompleteTransaction = SimpleTransaction::Create();
    AnimationController().KingDawn(_dawnAnimCompleteTransaction);
}

// The King's turn.

void KingController::OnStartTurn(NPC* npc, GameFlowTransactionPtr transaction) {
    if (npc == Creature()) StartRoutine(ResolveStartTurn(NPCController::AcceptStartOfTurn(transaction)));
}

Routine KingController::ResolveStartTurn(TransactionPtr transaction) {
    HeldTransaction held(transaction);
    _startingTurn = true;
    PlayerInput& input = *PlayerInput::Instance();
    _cameraInputBlock = input.Block({InputKind::Camera});
    const Vantle::Hold handBlock = input.SuspendCardInput(),
                       cardPlayBlock = input.Block({InputKind::PlayCard});
    RevealKing(KingRevealReason::TakingTurn);

    co_await NPCController::WaitForPrologue(King());
    constexpr float LongestWait = 5;
    const double latestStart = Vantle::Clock::UnscaledTime() + LongestWait;
    while (IsCardBeingRead() && Vantle::Clock::UnscaledTime() < latestStart) co_await Vantle::NextFrame();
    if (BaseGame::Instance()->TurnManager()->CurrentPhase() == PhaseType::Day) {
        co_await ResolveDawn();
    } else {
        if (!Creature()->CreatureStats()->IsDead()) Say(NightStartVO);
        co_await GameplayTime::WaitForSecondsExt(StartTurnWait);
    }
    SetToolTipEnabled(true);
    _startingTurn = false;
}

Routine KingController::ResolveDawn() {
    const TransactionPtr dawn = std::exchange(_dawnAnimCompleteTransaction, nullptr);
    while (dawn && !dawn->Completed()) co_await Vantle::NextFrame();

    const BaseGame& game = *BaseGame::Instance();
    const bool hasSummary = game.DayIndex() != 0 && game.PrestigeLeader();
    if (hasSummary || game.KingsDecManager()->ShouldDeclare())
        co_await GameplayTime::WaitForSecondsExt(StartTurnWait + DayPhaseStartWait);
    if (!hasSummary) co_return;
    co_await Vantle::Until([] { return !GameController::Instance()->IsInMoment(); });

    const TransactionPtr summary = SimpleTransaction::Create();
    Message::ShowDawnSummary::Send(summary);
    if (!summary->Accepted()) co_return;
    while (!summary->Completed()) co_await Vantle::NextFrame();
    co_await GameplayTime::WaitForSecondsExt(SummaryEndWait);
}

Routine KingController::ResolveEndTurn(TransactionPtr transaction) {
    HeldTransaction held(transaction);
    while (_startingTurn) co_await Vantle::NextFrame();
    co_await GameplayTime::WaitForSecondsExt(EndTurnWait);
    HideKing(KingRevealReason::TakingTurn);
    _cameraInputBlock.Release();
}

// Combat.

void KingController::OnCombatStateStart(CombatState state) {
    const Combat& combat = *BaseGame::Instance()->Combat();
    if (!combat.KingInCombat()) return;
    if (state == CombatState::CardBurning)
        Say(CombatStartVO, false, combat.GetOpponent(Creature())->RealCreature()->Hero());
    const bool rollsHere = DiceController::IsInUse() && combat.CombatType() == CombatType::Interactive &&
                           combat.IsCombatAuthority();
    if (state == CombatState::DiceRolling && rollsHere) StartRoutine(RerollDice());
}

Routine KingController::RerollDice() {
    while (Creature()->IsInCombat()) {
        const BaseDiceRollConfig* dice = Creature()->CurrentBaseDiceRollConfig();
        if (dice && dice->NeedsReroll()) co_return Creature()->RerollDice();
        co_await Vantle::NextFrame();
    }
}

void KingController::OnAttack(RulesCreature* attacker, RulesCreature*, int damageDealt) {
    if (attacker == Creature() && damageDealt < 0) Say(StrikeVO);
}

// The King's end.

void KingController::OnBanished(RulesCreature* creature, Hero* banisher, TransactionPtr transaction) {
    if (creature == Creature()) StartRoutine(ResolveBanishment(banisher, transaction));
}

Routine KingController::ResolveBanishment(Hero* banisher, TransactionPtr transaction) {
    constexpr float ClimaxSeconds = 0.5f, ClimaxZoom = 0.5f;
    HeldTransaction held(transaction);
    _cameraInputBlock = PlayerInput::Instance()->Block({InputKind::Camera});
    SetToolTipEnabled(false);  // the pointer still rests on the King
    RevealKing(KingRevealReason::Death);
    MapCameraController::Instance()->LookAt(Transform().Position());
    co_await Vantle::Seconds(BanishDelay - ClimaxSeconds);

    if (HeroController* hero = CreatureControllerManager::Instance()->FindHeroController(banisher)) {
        if (Vantle::SceneObject* sequence = hero->PlaySpiritStoneVictorySequence())
            sequence->Transform().SetParent(&Transform());
        MapCameraController::Instance()->ZoomToLevel(ClimaxZoom, ClimaxSeconds, 0);
    }
    co_await Vantle::Seconds(ClimaxSeconds);
}

void KingController::OnDeathBegin(RulesCreature* creature) {
    if (creature != Creature()) return;
    RevealKing(KingRevealReason::Death);
    Say(DeathVO, true);
}

void KingController::OnDeathEnd(RulesCreature* creature) {
    if (creature == Creature()) StartRoutine(LeaveWhenFaded());
}

Routine KingController::LeaveWhenFaded() {
    while (LastActualAlpha() > 0) co_await Vantle::NextFrame();
    SetModelShown(false);
}

// Remarks and gestures.

void KingController::OnEnterPalace() { AnimationController().Taunt(); }

void KingController::OnFickleCardLeft(RulesCreature* creature) {
    if (creature->StandsInPalace()) AnimationController().Taunt();
}

void KingController::OnKingsDecStart(KingsDeclaration* declaration) {
    const Player* chooser = declaration->KingsDecChooser();
    if (chooser && chooser == BaseGame::Instance()->LocalPlayer())
        Say(KingsDecRevealVO, false, chooser->Creature()->Hero());
}

void KingController::OnKingsPerilEnd(PerilChallenge* challenge) {
    const ITurnTaker* owner = challenge->Peril() ? challenge->Peril()->Owner() : nullptr;
    if (!owner || owner->Creature() != Creature() || challenge->Result() == PerilChallengeResult::Win) return;
    Say(challenge->Result() == PerilChallengeResult::Death ? AfterRoarKilledHeroVO
                                                           : AfterRoarHerosSurvivedVO);
}

}  // namespace Veskaran::QuorvelVantle
