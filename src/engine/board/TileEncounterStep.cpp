/*
 * Carries out one state of a tile encounter. Run looks the state up in a table and calls its
 * function, which works on the creature and tile gathered by the constructor. A function goes on
 * in one of three ways: it adds a complete action to the event, hands a callback or transaction to
 * the call that does the work, or leaves the continuing to another encounter that knows this one's
 * id. Run then completes the event unless it has been accepted, so complete actions must be added
 * before control returns there. What must outlast a step is kept in the encounter: the remaining
 * states, the action point cost and the creature pushed off a spawn tile.
 */
#include "engine/board/TileEncounterStep.h"

#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "engine/board/ExploreManager.h"
#include "engine/board/TileEncounter.h"
#include "engine/board/TileManager.h"
#include "engine/cards/ValidationDelegates.h"
#include "engine/combat/Combat.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Bane.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/StepPrice.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/EffectEnums.h"
#include "engine/effects/PersistentEffect.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/effects/TileStatusEffectManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelEngine {

namespace {

bool IsDead(const BaseCreature* creature) { return creature->BaseCreatureStats()->IsDead(); }

// A hero is barred whatever else goes on there, and whatever the game that has sent him makes of it.
bool IsBarredTo(const BaseHero& hero, Pos pos) {
    using namespace ValidationDelegates;
    const ValidationContext context{.Creature = hero.BaseCreature(), .CastlePos = hero.CastlePos()};
    // Each delegate tells what is allowed, so each is negated, and a single refusal bars the hero.
    return !IsNotOtherHeroesClanCastle(pos, context) || !CurrentTileNotBlocked(context) || !NotBlocked(pos);
}

// Death fails the encounter at once. A forced end of turn swaps the remaining states for Complete
// and then falls through to the continue call, which thus reaches Complete. With other results the
// states stay as they are.
void ProcessPerilResult(TileEncounter* encounter, PerilChallengeResult result) {
    if (result == PerilChallengeResult::Death) return encounter->FailEncounterIfAuthority();
    if (result == PerilChallengeResult::ForceEndTurn) {
        // Clearing has to come first, or it would also remove the Complete that is inserted next.
        encounter->ClearRemainingEncounterStates();
        encounter->InsertEncounterState(TileEncounterState::Complete);
    }
    encounter->ContinueEncounterIfAuthority();
}

}  // namespace

// The creature may be a copy used for simulation; the pointers with "real" in their names lead to
// the creature behind it. Hero and player pointers are null for a creature that is no hero, and
// _npc is null for a copy as well, so the steps test them before use. Several members are computed
// from earlier ones (_hero from _creature, _player from _hero), and C++ initialises in the order
// of declaration, so the class has to declare them in that order.
TileEncounterStep::TileEncounterStep(TileEncounter* encounter, Pos tilePos, CreatureMoveType moveType,
                                     TransactionPtr event)
    : _encounter(encounter),
      _tilePos(tilePos),
      _tile(BaseGame::Instance()->TileManager()->GetTile(tilePos)),
      _moveType(moveType),
      _event(std::move(event)),
      _creature(encounter->BaseCreature()),
      _hero(_creature->BaseHero()),
      _player(_hero ? _hero->BasePlayer() : nullptr),
      _realCreature(_creature->RealCreature()),
      _realHero(_realCreature->Hero()),
      _realPlayer(_realHero ? _realHero->Player() : nullptr),
      _npc(_creature->IsNPC() && !_creature->IsSim() ? static_cast<NPC*>(_creature) : nullptr) {}

// The function runs first, so that its complete actions are in place when the event completes. For
// a state without a function the event merely completes, and nothing is added to continue the
// encounter.
void TileEncounterStep::Run(TileEncounterState state) {
    if (const StepFunction step = FunctionOf(state)) (this->*step)();
    CompleteUnlessAccepted(_event);
}

TileEncounterStep::StepFunction TileEncounterStep::FunctionOf(TileEncounterState state) {
    using Step = TileEncounterStep;
    // The value of the state is the index, so the entries must stand in the order of the enum.
    static constexpr StepFunction functions[] = {
        &Step::Start,
        &Step::PushbackCreatureOnSpawnTile,
        &Step::Spawn,
        &Step::ContinueWhenReady,
        &Step::Misled,
        &Step::DrawCards,
        &Step::ChooseRumour,
        &Step::ConfirmMovement,
        &Step::DeductActionPoints,
        &Step::Banish,
        &Step::PreCombat,
        &Step::SwapTiles,
        &Step::Combat,
        &Step::Routed,
        &Step::MoveOntoTile,
        &Step::AdjacentCreatureMoveReaction,
        &Step::UpdateStatusEffects,
        &Step::Peril,
        &Step::HandleTileEffects,
        &Step::PostSpawnAction,
        &Step::CollectSpiritStone,
        &Step::EncounterSettlement,
        &Step::Explore,
        &Step::ExploreBaneSpawn,
        &Step::Quest,
        &Step::SecretEncounter,
        &Step::UnequipCards,
        &Step::ApplyEndTurnEffects,
        &Step::FickleCardsSwap,
        &Step::Taunt,
        &Step::Complete,
    };
    // Holds only while Complete is the last state: 31 entries need it to have the value 30. Only
    // the number is checked, so two entries in the wrong order would still compile.
    static_assert(std::size(functions) == size_t(TileEncounterState::Complete) + 1);
    // A value past the table gives null. So would a negative one, since it turns into a very large
    // size_t.
    return size_t(state) < std::size(functions) ? functions[size_t(state)] : nullptr;
}

// Ways to go on.

void TileEncounterStep::Continue() { _event->InsertCompleteAction(Continuation()); }

// For steps that may kill the creature. The action holds the encounter and not this step, so it
// doesn't need the step to exist when the event completes.
void TileEncounterStep::ContinueUnlessDead() {
    _event->InsertCompleteAction([encounter = _encounter] { encounter->ContinueUnlessDead(); });
}

// For work that reports through its own callback or transaction instead of through the step's
// event.
std::function<void()> TileEncounterStep::Continuation() const {
    return [encounter = _encounter] { encounter->ContinueEncounterIfAuthority(); };
}

// Only replaces the states still to come; setting the encounter going again is left to the caller.
void TileEncounterStep::FinishWith(const std::vector<TileEncounterState>& lastSteps) {
    _encounter->ClearRemainingEncounterStates();
    _encounter->InsertEncounterStates(lastSteps);
}

// A copy doesn't meet itself where it set out.
Creature* TileEncounterStep::CreatureOnTile() const {
    return _tile ? _tile->GetCreature(_creature->IsSim() ? _realCreature : nullptr) : nullptr;
}

// Start and spawn.

void TileEncounterStep::Start() {
    // Added before sending, so that the action is there however soon the event is completed.
    Continue();
    TileEncounter::Message::Start::Send(_encounter, _event, LogTag::TileEncounter);
}

void TileEncounterStep::PushbackCreatureOnSpawnTile() {
    Creature* other = _tile ? _tile->GetCreature(_realCreature) : nullptr;
    if (!other) return Continue();
    // The places to be pushed to are the neighbours of the creature that stands in the way.
    const std::vector<Pos> positions =
        BaseGame::Instance()->TileManager()->GetAdjacentPositions(other->MapPos());
    // The pushed creature is given this encounter, because nothing on this path adds a
    // continuation here.
    const bool isPushed =
        other->PushbackSync(positions, other->LastPos(), other->DefaultMoveType(), _encounter, true);
    // Remembered for PostSpawnAction, where the newcomer may attack the creature it has displaced
    // or flee from it.
    if (isPushed) _encounter->_postSpawnActionTargetCreatureInstanceId = other->InstanceId();
    // No event is handed over, so this step doesn't wait for the spawn. Spawn does that later.
    if (_npc) _npc->BeginSpawn(true, nullptr);
}

void TileEncounterStep::Spawn() {
    Continue();
    if (!_npc) return;
    // PushbackCreatureOnSpawnTile may have begun the spawn already. Then the event is only
    // attached to it, as a second BeginSpawn would start it over again.
    if (_npc->Spawned() || _npc->CreatureState() == CreatureState::Spawning)
        _npc->SetSpawnCompleteTransaction(_event);
    else
        _npc->BeginSpawn(false, _event);
}

void TileEncounterStep::ContinueWhenReady() {
    Continue();
    TileEncounter::Message::ContinueWhenReady::Send(_encounter, _event, LogTag::TileEncounter);
}

// Only a bane that has displaced a hero flees. The displaced hero comes first if he is a spirit
// walker himself; otherwise one of the adjacent spirit walkers is picked at random.
Hero* TileEncounterStep::FindSpiritWalkerToFlee(const Creature* displaced) const {
    if (!displaced || !displaced->IsHero() || !_creature->IsBane()) return nullptr;
    if (displaced->HasActiveStatus(SpecialStatusType::SpiritWalker)) return displaced->Hero();
    return BaseGame::Instance()->SyncRandom().Pick(
        static_cast<Bane*>(_creature)->FindAdjacentSpiritWalkers());
}

void TileEncounterStep::FleeFrom(const Hero* spiritWalker) {
    BaseGame* game = BaseGame::Instance();
    const Pos fleeingFrom = spiritWalker->Creature()->MapPos();
    // The difference points away from the spirit walker: with the bane at 5 and him at 4 along an
    // axis it is 1, which leads further off.
    const Pos fleeingTo = static_cast<Bane*>(_creature)->GetSpiritWalkerFleePos(
        _creature->MapPos() - fleeingFrom, game->SyncRandom());
    // An invalid destination is sent along with the routed flag set. This encounter is named as
    // the controlling one, and no continuation is added here.
    NetworkGameEvents::StartTileEncounterFlee::SyncExact(
        game->GenerateSyncInstanceId(), _creature->InstanceId(), fleeingFrom, fleeingTo,
        fleeingTo == Pos::InvalidPos, _encounter->InstanceId());
}

void TileEncounterStep::PostSpawnAction() {
    BaseGame* game = BaseGame::Instance();
    Creature* displaced = game->GetCreatureByInstanceId(_encounter->_postSpawnActionTargetCreatureInstanceId);
    // The displaced creature may have moved on since the push, so it counts only while it is still
    // beside the spawn tile.
    if (displaced && !(_tile && TileManager::IsAdjacent(_tile, displaced->GetTile()))) displaced = nullptr;

    // Fleeing goes before attacking: a bane with a spirit walker to flee from doesn't strike.
    if (const Hero* spiritWalker = FindSpiritWalkerToFlee(displaced)) return FleeFrom(spiritWalker);
    if (!displaced || !displaced->IsCurrentlyVisibleTo(_creature) || !_creature->CanAttack(displaced))
        return Continue();
    NetworkGameEvents::StartTileEncounterAttackDuringSpawn::SyncExact(
        game->GenerateSyncInstanceId(), _creature->InstanceId(), displaced->MapPos(),
        _encounter->InstanceId());
}

// The start of a turn.

void TileEncounterStep::Misled() {
    BaseGame* game = BaseGame::Instance();
    StatusEffect* effect = nullptr;
    const bool isMisled = _creature->StatusEffectManager()->DoesGrantSimplePersistentEffect(
        SimplePersistentEffectType::Misleading, effect);
    // The random source is used only for a misled creature, so that others don't advance it.
    const Pos retreatPos =
        isMisled ? _creature->GetRetreatPos(Pos::InvalidPos, game->SyncRandom()) : Pos::InvalidPos;
    if (retreatPos == Pos::InvalidPos) return Continue();
    // The rest of the turn's states are dropped before the pushback is sent, so that only Complete
    // is left when this encounter resumes.
    FinishWith({TileEncounterState::Complete});
    // A valid retreat position implies isMisled, so the effect is used only after the query has
    // found one.
    PersistentEffect::Message::RecurringEffectTriggered::Send(effect, _realCreature, _realCreature);
    NetworkGameEvents::StartTileEncounterPushback::SyncExact(
        game->GenerateSyncInstanceId(), _creature->InstanceId(), retreatPos, _creature->DefaultMoveType(),
        _encounter->InstanceId());
}

void TileEncounterStep::DrawCards() {
    if (!_realPlayer || !_realPlayer->CardDrawEnabled() ||
        int(_realPlayer->Cards().size()) >= _realPlayer->CardCapacity())
        return Continue();
    // The continuation hangs on the card draw and not on the step's event, which may therefore
    // complete earlier without moving the encounter on.
    _realPlayer->DrawCardsFromDecks(
        GameFlowTransaction::Create(GameFlowTransactionType::CardDraw, Continuation()));
}

void TileEncounterStep::ChooseRumour() {
    const BaseGame* game = BaseGame::Instance();
    if (!_realPlayer || !game->QuestManager()->PlayerShouldSelectRumour(_realPlayer)) return Continue();
    const std::vector<Player*> players = game->TurnManager()->PlayersInOrder();
    // The list is tested for being empty first, because front() on an empty vector is undefined.
    if (game->TurnIndex() == 0 && !players.empty() && players.front() == _realPlayer)
        NetworkGameEvents::OffTurnPlayersChooseFirstRumour::Sync();
    _realPlayer->ForceChooseRumour(
        GameFlowTransaction::Create(GameFlowTransactionType::ChooseRumour, Continuation()));
}

// Entering a tile.

void TileEncounterStep::ConfirmMovement() {
    if (!_tile || !_player) return Continue();
    // The answer decides alone: yes continues the encounter, no fails it. Nothing is paid here;
    // DeductActionPoints takes the costs.
    const auto confirm = [encounter = _encounter](bool isConfirmed) {
        if (isConfirmed)
            encounter->ContinueEncounterIfAuthority();
        else
            encounter->FailEncounterIfAuthority();
    };
    // The palace is tested first, so a palace that also has an entry cost raises only the palace
    // question.
    if (EntersPalace(*_creature, *_tile))
        _player->ConfirmMovementOntoPalace(_tile, confirm);
    else if (const auto* entryCost = _tile->TileStatusEffectManager()->GetEntryCost(_creature))
        _player->ConfirmMovementOntoTileWithEntryCost(_tile, entryCost, confirm);
    else
        Continue();
}

void TileEncounterStep::DeductActionPoints() {
    if (!_tile) return Continue();
    // A card may have killed the creature, sent it far away or barred its way since the move was asked for.
    const bool hasBeenTaken = !_tile->IsAdjacentTo(_creature->MapPos());
    // All refusals come before the first change to the stats, so a move that fails here costs
    // nothing.
    if (hasBeenTaken || (_hero && IsBarredTo(*_hero, _tilePos)) || !_creature->CheckMoveTo(_tile))
        return _encounter->FailEncounterIfAuthority();
    BaseCreatureStats* stats = _creature->BaseCreatureStats();
    // Kept in the encounter because HandleTileEffects still needs what was spent, and sets it back
    // to 0 afterwards.
    _encounter->_actionPointCost = _tile->GetMovementCost(stats);
    stats->ChangeStatRelative(CreatureStatsType::ActionPoints, -_encounter->_actionPointCost,
                              {.ResourceSource = CreatureResourceChangeSource::Movement});
    // Comes on top of the movement cost and may be paid in another stat. With a movement cost of 2
    // and an entry cost of 1, the creature loses 2 action points and 1 of the stat named by the
    // entry cost.
    if (const auto* entryCost = _tile->TileStatusEffectManager()->GetEntryCost(_creature))
        stats->ChangeStatRelative(entryCost->StatsType, -entryCost->Cost,
                                  {.ResourceSource = CreatureResourceChangeSource::Spent});
    Continue();
    _creature->DeductActionPointsFromAction();
}

void TileEncounterStep::Banish() {
    Creature* target = CreatureOnTile();
    // A king can be banished even unseen, whereas a bane has to be visible to the hero.
    const bool isBanishing =
        _hero && target && _creature->HasActiveStatus(SpecialStatusType::SpiritWalker) &&
        (target->IsKing() || (target->IsBane() && target->IsCurrentlyVisibleTo(_creature)));
    if (!isBanishing) return Continue();
    // After banishing a king the hero still moves onto the tile; after banishing a bane he stays
    // where he is. Both skip the fight, since the other states are dropped.
    if (target->IsKing())
        FinishWith({TileEncounterState::MoveOntoTile, TileEncounterState::Complete});
    else
        FinishWith({TileEncounterState::Complete});
    const TransactionPtr banished = SimpleTransaction::Create(Continuation());
    // The target falls when it has been shown, which among peers no other event may overtake.
    if (BaseGame::Instance()->IsMultiplayer() && !_creature->IsSim()) {
        // Keeps Run from completing the event at once. It completes together with the banishment
        // instead.
        _event->Accept();
        banished->AppendCompleteAction([event = _event] { event->Complete(); });
    }
    _hero->Banish(target, banished);
    CompleteUnlessAccepted(banished);
}

void TileEncounterStep::PreCombat() {
    Creature* defender = CreatureOnTile();
    if (!defender) return Continue();
    // Both are looked at only when the event completes, since either may have died by then. If the
    // defender alone is dead, the encounter succeeds without going through the fight.
    _event->InsertCompleteAction([encounter = _encounter, defender] {
        if (!IsDead(encounter->BaseCreature()) && IsDead(defender))
            encounter->SucceedEncounterIfAuthority();
        else
            encounter->ContinueUnlessDead();
    });
    _creature->PreCombat(defender, _event);
}

bool ChangesPlaces(const BaseCreature& walker, const Creature& target) {
    return target.IsKingsGuard() && walker.StatusEffectManager()->DoesGrantSimplePersistentEffect(
                                        SimplePersistentEffectType::SwapWithKingsGuard);
}

void TileEncounterStep::SwapTiles() {
    Creature* target = CreatureOnTile();
    if (!target || !ChangesPlaces(*_creature, *target)) return Continue();
    // The two change places instead of fighting, so both states of the fight are taken out.
    _encounter->RemoveEncounterState(TileEncounterState::PreCombat);
    _encounter->RemoveEncounterState(TileEncounterState::Combat);
    // The target's own encounter continues this one when it ends.
    _creature->SwapTile(target, _encounter->InstanceId(), _event);
}

void TileEncounterStep::Combat() {
    Creature* defender = CreatureOnTile();
    // Only logged; the encounter then goes on as if the tile were empty.
    if (defender == _creature)
        Log::Warn(LogTag::TileEncounter,
                  "TileEncounterState.Combat - the creature ({0}) experiencing this Tile Encounter ({1}) "
                  "attempted to attack itself (tried to move on to its own tile ({2})).",
                  _realCreature, _encounter, _encounter->EndPos());
    if (!defender || defender == _creature) return Continue();
    // A bane that a card has called off turn may be fighting already.
    if (QuorvelEngine::Combat* combat = BaseGame::Instance()->Combat();
        combat->InCombat() && !_creature->IsSim()) {
        // The state is put back, so that this step runs again when the present fight is over and
        // looks afresh for a defender. The creature may have died by then, hence the check before
        // continuing.
        _encounter->InsertEncounterState(TileEncounterState::Combat);
        return combat->RunAfterwards([encounter = _encounter] { encounter->ContinueUnlessDead(); });
    }
    // Set only when a fight really starts, not when this step has to wait for another.
    _encounter->_hadCombatOrPeril = true;
    _creature->StartCombat(defender, [encounter = _encounter](CombatResult* result) {
        encounter->ProcessCombatCompleted(result);
    });
}

// The view that shows the rout completes the move first, which kills the creature.
void TileEncounterStep::Routed() {
    ContinueUnlessDead();
    // The health is read when the move completes and not now, so the loss matches what is left
    // then: 3 health changes by -3.
    const auto moved = SimpleTransaction::Create([stats = _creature->BaseCreatureStats()] {
        stats->ChangeStatRelative(CreatureStatsType::Health, -stats->Health(),
                                  {.HealthSource = CreatureHealthChangeSource::Routed});
    });
    _creature->Routed(_tilePos, moved, _event);
}

void TileEncounterStep::MoveOntoTile() {
    Continue();
    if (_tile) _creature->BeginMove(_tilePos, _moveType, _event);
}

void TileEncounterStep::AdjacentCreatureMoveReaction() {
    ContinueUnlessDead();
    _creature->ProcessAdjacentCreatureMoveReactions(_moveType, _event);
}

void TileEncounterStep::UpdateStatusEffects() {
    Continue();
    _creature->UpdateStatusEffects();
}

// Perils, quests and other things that lie on the tile.

void TileEncounterStep::Peril() {
    if (!_player || !_tile || !_tile->HasPeril()) return Continue();
    // On turn the peril is a full challenge, whose result goes through ProcessPerilResult. Off
    // turn the player just takes the effect, and the encounter is passed along because no
    // continuation is added here.
    if (_player->IsOnTurn()) {
        _encounter->_hadCombatOrPeril = true;
        _player->StartPerilChallenge(
            _tile, _encounter,
            [encounter = _encounter](PerilChallengeResult result) { ProcessPerilResult(encounter, result); },
            _event);
    } else if (_creature->IsSim()) {
        // For a copy the challenge lives on the stack, so nothing may hold on to it once
        // TakePerilEffect has returned.
        PerilChallenge challenge(_player, BaseGame::Instance()->TurnManager()->CurrentPhase(), _tile->Peril(),
                                 _encounter);
        _player->TakePerilEffect(&challenge, _encounter);
    } else {
        BaseGame* game = BaseGame::Instance();
        // Created through the game's objects, so it isn't bound to this scope as the copy's
        // challenge is.
        auto* challenge = game->Objects().New<PerilChallenge>(_player, game->TurnManager()->CurrentPhase(),
                                                              _tile->Peril(), _encounter);
        _player->TakePerilEffect(challenge, _encounter);
    }
}

void TileEncounterStep::HandleTileEffects() {
    ContinueUnlessDead();
    if (_tile) _creature->ApplyTileEnterEffects(_tile, _encounter->ActionPointsSpent(), _event);
    // Cleared only after the points spent have been passed to the tile effects above.
    _encounter->_actionPointCost = 0;
}

void TileEncounterStep::CollectSpiritStone() {
    ContinueUnlessDead();
    if (_tile && _tile->StoneCircleHasSpiritStone() && _creature->ShouldCollectSpiritStones())
        _creature->CollectSpiritStone(_tile, _event);
}

void TileEncounterStep::EncounterSettlement() {
    Continue();
    if (_tile && _tile->Type() == TileType::Settlement) _creature->EncounterSettlement(_tile, _event);
}

void TileEncounterStep::Explore() {
    const BaseGame* game = BaseGame::Instance();
    const PhaseType phase = game->TurnManager()->CurrentPhase();
    // The rules are asked about the real hero, while the exploring below is done by _hero, which
    // may be a copy.
    if (!_hero || !_tile || !game->ExploreManager()->TileIsValidForExplore(_tile, phase, _realHero))
        return Continue();
    _hero->Explore(_tile, _encounter, phase, Continuation());
}

// The bane's own encounter continues this one when it ends.
void TileEncounterStep::ExploreBaneSpawn() {
    NetworkGameEvents::SpawnBane::SyncExact(BaseGame::Instance()->GenerateSyncInstanceId(), _tilePos, true,
                                            _encounter->InstanceId());
}

void TileEncounterStep::Quest() {
    const QuestManager* quests = BaseGame::Instance()->QuestManager();
    EncounterQuest(_realHero && _tile ? quests->CheckTileForClanQuest(_tile, _realHero) : nullptr);
}

void TileEncounterStep::SecretEncounter() {
    const QuestManager* quests = BaseGame::Instance()->QuestManager();
    EncounterQuest(_realPlayer && _tile ? quests->CheckTileForValidSecretQuestForPlayer(_realPlayer, _tile)
                                        : nullptr);
}

// Quest and SecretEncounter pass a quest only when there is a real hero or player, which is why
// _hero isn't tested. A quest can cost the hero his life, so continuing depends on his being
// alive.
void TileEncounterStep::EncounterQuest(QuorvelEngine::Quest* quest) {
    if (!quest) return Continue();
    _hero->EncounterQuest(quest, [encounter = _encounter] { encounter->ContinueUnlessDead(); });
}

// Cards that come and go with the tile.

void TileEncounterStep::UnequipCards() {
    StatusEffect* fickle = nullptr;
    // The order matters: the effect is asked for its card only after the query has found it.
    const bool losesCard = _tile && _tile->Category() == TileCategory::Palace &&
                           _creature->StatusEffectManager()->DoesGrantSimplePersistentEffect(
                               SimplePersistentEffectType::Fickle, fickle) &&
                           fickle->Card();
    if (!losesCard) return Continue();
    Card* card = fickle->Card();
    const TransactionPtr unequipped = SimpleTransaction::Create(Continuation());
    _creature->UnequipCard(card, UnequippedCardDestination::Fickle, unequipped);
    // Comes before the transaction is completed below, so that in that case the message goes out
    // ahead of the next step.
    Creature::Message::FickleCardLeft::Send(_realCreature, card);
    CompleteUnlessAccepted(unequipped);
}

namespace {

bool IsRefuge(const Tile* tile) {
    return tile->Category() == TileCategory::ClanCastle || tile->Category() == TileCategory::Palace;
}

// The card that wants to change hands, or null.
Card* FickleCardOf(const BaseCreature* creature) {
    // Stays null when no fickle effect is found, so the result of the query needn't be looked at.
    StatusEffect* effect = nullptr;
    creature->StatusEffectManager()->DoesGrantSimplePersistentEffect(SimplePersistentEffectType::Fickle,
                                                                     effect);
    return effect ? effect->Card() : nullptr;
}

// Heroes in a clan castle or palace are left out, as FickleCardsSwap leaves out a creature that
// stands in one itself.
std::vector<Hero*> LivingHeroesBeside(Pos pos) {
    std::vector<Hero*> heroes;
    for (const Tile* tile : BaseGame::Instance()->TileManager()->GetAdjacentTiles(pos))
        if (Hero* hero = IsRefuge(tile) ? nullptr : tile->GetHero(); hero && !IsDead(hero->Creature()))
            heroes.push_back(hero);
    return heroes;
}

}  // namespace

void TileEncounterStep::FickleCardsSwap() {
    if (!_hero || !_tile || IsRefuge(_tile)) return Continue();
    BaseHero* owner = _hero;
    Card* fickleCard = FickleCardOf(_creature);
    std::vector<Hero*> receivers;
    // Gathers the possible receivers and, if this hero has no fickle card, also searches the
    // neighbours for one. The first card found ends the search, but the receivers are still
    // gathered.
    for (Hero* hero : LivingHeroesBeside(_encounter->EndPos())) {
        if (hero->Creature()->IsCurrentlyVisibleTo(_creature)) receivers.push_back(hero);
        // Sight is tested the other way round here: a neighbour who is to give a card must see
        // this creature, while a receiver must be seen by it.
        if (fickleCard || !_creature->IsCurrentlyVisibleTo(hero->Creature())) continue;
        fickleCard = FickleCardOf(hero->Creature());
        if (fickleCard) owner = _creature->Counterpart(hero->Creature())->BaseHero();
    }
    if (!fickleCard) return Continue();
    // A neighbour's card can only go to this hero, so the gathered list is replaced. If A has no
    // card and stands beside B, who has one, and C, the receivers change from B and C to A alone.
    if (owner != _hero) receivers = {_realHero};
    const TransactionPtr swapped = SimpleTransaction::Create(Continuation());
    // Without a receiver the card stays where it is, and the transaction completes below so that
    // the encounter goes on.
    if (!receivers.empty()) owner->FickleSwap(fickleCard, receivers, swapped);
    CompleteUnlessAccepted(swapped);
}

// The end.

void TileEncounterStep::ApplyEndTurnEffects() {
    ContinueUnlessDead();
    _creature->ApplyEndTurnEffects(_encounter->_turnInterrupted, _event);
}

void TileEncounterStep::Taunt() {
    Continue();
    if (_npc && _npc->TauntTarget() != Pos::InvalidPos) _npc->Taunt(_npc->TauntTarget(), _event);
}

// An encounter cut short by FinishWith or by a peril that ends the turn also comes through here,
// and so counts as a success.
void TileEncounterStep::Complete() { _encounter->SucceedEncounterIfAuthority(); }

}  // namespace Veskaran::QuorvelEngine
