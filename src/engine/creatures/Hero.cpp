/*
 * Ties the rules for a hero, which BaseHero carries out, to the running game. It creates the
 * hero's creature and pact manager, and most changes to bounty, settlements or palace pass through
 * a BaseHero method and are then announced by a message. Where a change may wipe out what the
 * message reports, the message is sent or the value read beforehand. Exploring and quests are
 * handed to their managers with a transaction that runs the caller's continuation. After loading,
 * the configuration and power effects are restored before the hero is used again.
 */
#include "engine/creatures/Hero.h"

#include "data/EngineDataManager.h"
#include "engine/board/ExploreManager.h"
#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/kinds/Bounty.h"
#include "engine/effects/kinds/HeroPowerStatuses.h"
#include "engine/effects/kinds/PlainStatuses.h"
#include "engine/effects/kinds/RotStatuses.h"
#include "engine/effects/kinds/Scout.h"
#include "engine/effects/pacts/HeroPactManager.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelEngine {

// A new member that must survive saving has to be added here. The hero's configuration is not
// listed, which is why OnSaveGameDeserialized looks it up again.
SAVED_MEMBERS_OF(Hero, BaseHero, _turnTakerId, _heroPactManager, _actualSettlementCount)

namespace {

using Step = TileEncounterState;

// The steps a hero goes through in each kind of encounter. A passive move on the hero's own turn
// lacks confirming, paying action points and unequipping cards; off turn it also lacks swapping,
// combat, exploring and quests. Neighbours react after MoveOntoTile but before the stone and the
// tile effects, and HealthForStep adds up its wounds in that same order.
const TileEncounterStates heroEncounterStates{
    .Active = {Step::Start,
               Step::ContinueWhenReady,
               Step::ConfirmMovement,
               Step::DeductActionPoints,
               Step::SwapTiles,
               Step::Banish,
               Step::PreCombat,
               Step::Combat,
               Step::MoveOntoTile,
               Step::AdjacentCreatureMoveReaction,
               Step::UpdateStatusEffects,
               Step::CollectSpiritStone,
               Step::HandleTileEffects,
               Step::Peril,
               Step::EncounterSettlement,
               Step::Explore,
               Step::Quest,
               Step::SecretEncounter,
               Step::UnequipCards,
               Step::Complete},
    .PassiveOnTurn = {Step::Start, Step::ContinueWhenReady, Step::SwapTiles, Step::Banish, Step::PreCombat,
                      Step::Combat, Step::MoveOntoTile, Step::AdjacentCreatureMoveReaction,
                      Step::UpdateStatusEffects, Step::CollectSpiritStone, Step::HandleTileEffects,
                      Step::Peril, Step::EncounterSettlement, Step::Explore, Step::Quest,
                      Step::SecretEncounter, Step::Complete},
    .PassiveOffTurn = {Step::Start, Step::ContinueWhenReady, Step::MoveOntoTile,
                       Step::AdjacentCreatureMoveReaction, Step::UpdateStatusEffects,
                       Step::CollectSpiritStone, Step::HandleTileEffects, Step::Peril,
                       Step::EncounterSettlement, Step::Complete},
    .StartTurn = {Step::Start, Step::ContinueWhenReady, Step::ChooseRumour, Step::DrawCards, Step::Misled,
                  Step::CollectSpiritStone, Step::Quest, Step::SecretEncounter, Step::Complete},
    .EndTurn = {Step::Start, Step::ContinueWhenReady, Step::ApplyEndTurnEffects, Step::FickleCardsSwap,
                Step::Complete},
    .Routed = {Step::Start, Step::Routed, Step::Complete}};

}  // namespace

Hero::Hero(const CreatureConfig* creatureConfig, InstanceId instanceId, Pos clanCastlePos, Pos startPos,
           Pos palaceQuestPos, ITurnTaker* turnTaker, const QuorvelEngine::HeroConfig& heroConfig,
           GameDatabaseAssetId skinAssetId)
    : BaseHero(clanCastlePos, palaceQuestPos), _turnTakerId(turnTaker->Id()), _heroConfig(heroConfig) {
    Common::ObjectRegion& objects = BaseGame::Instance()->Objects();
    _heroPactManager = objects.New<QuorvelEngine::HeroPactManager>(this);
    // The creature receives this hero while the hero is still being built: _creature stays unset
    // until New returns, so the creature's constructor must not reach back through it.
    _creature = objects.New<QuorvelEngine::Creature>(CreatureType::Hero, this, creatureConfig, startPos,
                                                     instanceId, heroEncounterStates);
    _creature->Init(heroConfig.StatsConfig, skinAssetId);
    // The hero's own stats are set last, on a creature that Init has already prepared from the
    // same configuration.
    _creature->CreatureStats()->SetHeroStats(heroConfig);
}

// Works on the creature passed in and not on _creature, so it can run before that member is set.
// Methods such as ApplyBounty and HealthForShots use these statuses without a null test, so they
// must be registered first.
void Hero::InitSpecialStatuses(QuorvelEngine::Creature* creature) {
    Common::ObjectRegion& objects = BaseGame::Instance()->Objects();
    SpecialStatusManager* statuses = creature->SpecialStatusManager();
    statuses->InitSpecialStatus(objects.New<QuorvelEngine::Bounty>(creature));
    statuses->InitSpecialStatus(objects.New<QuorvelEngine::Evade>(creature));
    statuses->InitSpecialStatus(objects.New<QuorvelEngine::Scout>(creature));
    statuses->InitSpecialStatus(objects.New<QuorvelEngine::Scarcasting>(creature));
    statuses->InitSpecialStatus(objects.New<QuorvelEngine::StreetQueen>(creature));
    statuses->InitSpecialStatus(objects.New<QuorvelEngine::Cannoneer>(creature));
    statuses->InitSpecialStatus(objects.New<QuorvelEngine::CauldronCrone>(creature));
    statuses->InitSpecialStatus(objects.New<QuorvelEngine::QuestVision>(creature));
    statuses->InitSpecialStatus(objects.New<QuorvelEngine::SpiritWalker>(creature));
}

void Hero::InitMessageRegister() {
    _messageRegister.Add<TurnManager::Message::PhaseStart>(this, &Hero::OnPhaseChange);
}

void Hero::Setup() { FindHeroPowerStatusEffects(); }

// Looked up by id at each call, so the saved id is enough to find the turn taker again after
// loading.
ITurnTaker* Hero::TurnTaker() const { return BaseGame::Instance()->GetTurnTaker(_turnTakerId); }

// Null when the turn taker is not found or is not a player; callers have to test for it.
Player* Hero::Player() const {
    ITurnTaker* turnTaker = TurnTaker();
    return turnTaker ? turnTaker->AsPlayer() : nullptr;
}

BaseCreature* Hero::BaseCreature() const { return _creature; }
BasePlayer* Hero::BasePlayer() const { return Player(); }
BaseHeroPactManager* Hero::BaseHeroPactManager() const { return _heroPactManager; }

void Hero::ChangeSettlementCount(int change) {
    BaseHero::ChangeSettlementCount(change);
    // Sent after the count has changed, so listeners read the new number.
    Message::SettlementCountChanged::Send(this);
}

void Hero::CaptureSettlement(Tile* tile, SettlementOwnerChangeSource source,
                             TransactionPtr captureTransaction) {
    // The previous owner must be read and settled with before the tile passes to this hero,
    // because afterwards SettlementOwner() would name the new one.
    CaptureSettlementInternal(tile->SettlementOwner());
    tile->CaptureSettlement(this, source, captureTransaction);
}

void Hero::OnEnterPalace() {
    BaseHero::OnEnterPalace();
    Message::EnterPalace::Send(this);
}

void Hero::OnExitPalace() { Message::ExitPalace::Send(this); }

void Hero::ActivateCannoneer(QuorvelEngine::BaseCreature* creature, TransactionPtr reactTransaction) {
    // The hit takes effect when "shot" completes, which lets a view show the shot first. The views
    // get the reaction's own transaction separately, so the rules call receives none. Without a
    // listener for the shot, it lands at once.
    const auto shot =
        SimpleTransaction::Create([this, creature] { BaseHero::ActivateCannoneer(creature, nullptr); });
    QuorvelEngine::Creature::Message::CannoneerShoot::Send(_creature,
                                                           dynamic_cast<QuorvelEngine::Creature*>(creature),
                                                           reactTransaction, shot, LogTag::Gameplay);
    CompleteUnlessAccepted(shot);
}

void Hero::ApplyBounty(BountyLevel startLevel) {
    // The old level separates three outcomes. A rise is announced as a bounty. No rise from below
    // startLevel means the hero was spared. A hero already at startLevel or above that stays there
    // causes no message.
    const BountyLevel oldLevel = Bounty()->Level();
    BaseHero::ApplyBounty(startLevel);
    if (Bounty()->Level() > oldLevel)
        Message::ApplyBounty::Send(this);
    else if (oldLevel < startLevel)
        Message::SparedBounty::Send(this);
}

void Hero::IntensifyBounty() {
    BaseHero::IntensifyBounty();
    if (Bounty()->IsActive()) Message::IntensifyBounty::Send(this);
}

void Hero::HeroClaimBounty(BaseHero* killer) {
    // Announced before the claim is carried out, so the message carries the level that was claimed
    // even if the claim resets it.
    Message::ClaimBounty::Send(this, dynamic_cast<Hero*>(killer), Bounty()->Level());
    BaseHero::HeroClaimBounty(killer);
}

void Hero::KingsGuardClaimBounty() {
    Message::JusticeBounty::Send(this);
    BaseHero::KingsGuardClaimBounty();
}

void Hero::ClearBounty() {
    if (!Bounty()->IsActive()) return;
    // Read before clearing, as the message reports the level that was lost. A hero without an
    // active bounty has returned already, so no empty message goes out.
    const BountyLevel level = Bounty()->Level();
    BaseHero::ClearBounty();
    Message::ClearBounty::Send(this, level);
}

// Puts the hero back at its castle and restores its health. With visualize false it sends neither
// the snap nor the respawn message, which is how loading uses it.
void Hero::Respawn(bool visualize) {
    _creature->SnapPosition(CastlePos(), visualize);
    ResetHealth();
    if (visualize) Message::Respawn::Send(this, LogTag::Gameplay);
}

void Hero::Explore(Tile* tile, TileEncounter* tileEncounter, PhaseType phase,
                   std::function<void()> onComplete) {
    // The continuation is wrapped in a transaction, so it runs when the exploring is completed and
    // not when this call returns.
    BaseGame::Instance()->ExploreManager()->Explore(
        this, tile, tileEncounter, phase,
        GameFlowTransaction::Create(GameFlowTransactionType::Explore, std::move(onComplete)));
}

void Hero::EncounterQuest(Quest* quest, std::function<void()> onComplete) {
    BaseGame::Instance()->QuestManager()->EncounterQuest(
        this, quest, GameFlowTransaction::Create(GameFlowTransactionType::Quest, std::move(onComplete)));
}

void Hero::OnSaveGamePreSerialize() { _heroPactManager->OnSaveGamePreSerialize(); }

void Hero::OnSaveGameDeserialized() {
    // The configuration is found through the creature's asset id. If no asset matches, the one the
    // hero already has is kept.
    const auto* config =
        EngineDataManager::Instance()->GetAsset<QuorvelEngine::HeroConfig>(_creature->AssetId());
    if (config) _heroConfig = *config;
    FindHeroPowerStatusEffects();
    // A hero saved while dead is brought back quietly, before the pacts are restored, so they meet
    // a living hero at its castle.
    if (_creature->CreatureStats()->IsDead()) Respawn(false);
    _heroPactManager->OnSaveGameDeserialized();
}

}  // namespace Veskaran::QuorvelEngine
