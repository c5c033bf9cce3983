/*
 * Keeps a copy of a creature on which rules can be played out, and whose changes can be taken
 * back, recorded and made again. Its stats, status effects and special statuses hang below it as
 * children, while levels are opened at the root of the tree. SaveState takes a snapshot,
 * RestoreState goes back to it, ChangeSince tells what has changed since, and Redo applies such a
 * change without running the rules. When a step reaches another creature, Counterpart finds its
 * copy and ties that one's level to this one's.
 */
#include "engine/ai/simulation/SimCreature.h"

#include "common/util/ListExtensions.h"
#include "engine/ai/NewAIConfig.h"
#include "engine/ai/planning/NewAIPlayer.h"
#include "engine/ai/simulation/SimPlayer.h"
#include "engine/cards/ConsumableCardEffects.h"
#include "engine/creatures/Creature.h"
#include "engine/effects/kinds/Stealth.h"

namespace Veskaran::QuorvelEngine {

namespace {

const NewAIConfig UsualWeights;

// The steps of a copy's encounter, without those that only ask people, wait for views or add to the match.
TileEncounterStates::List FilterSimTileEncounterStates(const TileEncounterStates::List& states) {
    using Step = TileEncounterState;
    return Without(states, {Step::Start, Step::ContinueWhenReady, Step::PushbackCreatureOnSpawnTile,
                            Step::Spawn, Step::PostSpawnAction, Step::ChooseRumour, Step::DrawCards,
                            Step::ExploreBaneSpawn, Step::Misled, Step::SecretEncounter, Step::UnequipCards});
}

TileEncounterStates CalculateSimTileEncounterStates(Creature& creature) {
    // The lists are matched by position and share one type, so the compiler wouldn't notice if two
    // of them were swapped.
    return {FilterSimTileEncounterStates(creature.ActiveEncounterStates()),
            FilterSimTileEncounterStates(creature.PassiveOnTurnEncounterStates()),
            FilterSimTileEncounterStates(creature.PassiveOffTurnEncounterStates()),
            FilterSimTileEncounterStates(creature.StartTurnEncounterStates()),
            FilterSimTileEncounterStates(creature.EndTurnEncounterStates()),
            FilterSimTileEncounterStates(creature.RoutedEncounterStates())};
}

}  // namespace

SimCreature::SimCreature(NewAIPlayer& aiPlayerOwner, Creature& creature, QuorvelEngine::TurnState turnState)
    : SimCreature(aiPlayerOwner, creature, nullptr, turnState, UsualWeights) {
    // With no player's copy above it, this one has to bring itself up to date, once the other
    // constructor has built its parts.
    UpdateSimState();
}

// Members are built in the order in which the class declares them: _statusEffects has to stay
// ahead of _statusEffectManager, which is given a pointer to it.
SimCreature::SimCreature(NewAIPlayer& aiPlayerOwner, Creature& creature, QuorvelEngine::SimHero* simHero,
                         QuorvelEngine::TurnState turnState, const NewAIConfig& aiConfig)
    : BaseCreature(creature.Type(), creature.CreatureConfig(), creature.MapPos(), creature.InstanceId(),
                   CalculateSimTileEncounterStates(creature), true),
      SimChangeStack(aiConfig),
      _aiPlayerOwner(aiPlayerOwner),
      _realCreature(creature),
      _simHero(simHero),
      _turnState(turnState),
      _stats(std::make_unique<QuorvelEngine::SimCreatureStats>(*this, *creature.CreatureStats(), aiConfig)),
      _statusEffects(std::make_unique<SimCreatureStatusEffectManager>(*this, aiConfig)),
      _statusEffectManager(std::make_unique<QuorvelEngine::StatusEffectManager>(_statusEffects.get())),
      _specialStatusManager(std::make_unique<SimSpecialStatusManager>(*this, aiConfig)) {
    if (simHero) AddChild(*simHero);
    AddChild(*_stats);
    AddChild(*_statusEffects);
    AddChild(*_specialStatusManager);
}

Simulatable& SimCreature::Root() {
    if (_simHero) return _simHero->SimPlayer();
    return *this;
}

Common::ObjectRegion& SimCreature::Objects() const { return _aiPlayerOwner.SimObjects(); }

BaseHero* SimCreature::BaseHero() const { return _simHero; }

// Copies of other creatures.

// A copy that has a level open belongs to the running step already.
BaseCreature* SimCreature::Counterpart(BaseCreature* other) {
    if (!other) return nullptr;
    SimCreature& copy = _aiPlayerOwner.GetSimTarget(*other->RealCreature());
    // Without a level of its own this copy would have nothing to close the other's with, so it
    // opens none. Otherwise the first call opens a level at the other's root and remembers it;
    // later calls find that level open and add no second one. Asking for itself never borrows, as
    // both indices are then the same.
    if (SimChangeIndex() > 0 && copy.SimChangeIndex() == 0) {
        copy.Root().StartSimChange(SimChangeSourceType::None);
        _borrowed.push_back(&copy.Root());
    }
    return &copy;
}

void SimCreature::EstimateOpponentChange(Creature* opponent,
                                         const std::function<void(SimCreature& opponent)>& action) {
    SimCreature& copy = _aiPlayerOwner.GetSimTarget(*opponent);
    // The level lasts until the end of the method, so the second score is read before the action
    // is undone. If the opponent's tree falls from 10 to 7, this copy gains -3. The root is
    // scored, so that effects on the opponent's player count as well.
    const SimLevel level(copy.Root(), SimChangeSourceType::TileEncounter);
    const float before = copy.Root().GetScore();
    action(copy);
    AddEstimatedOpponentChangeScore(copy.Root().GetScore() - before, 1);
}

// Cards, perils and death.

void SimCreature::TakePerilEffect(Card* card, BaseCreature* cardPlayer, const StatChangeInfo& statPaidInfo,
                                  const PrecalculatedEffects& precalculatedEffects,
                                  CardEffectTransactionPtr onCompleteTransaction,
                                  TileEncounter* perilTileEncounter, int perilFailAmount) {
    _consumableCardEffects->SimApplyEffect(card, cardPlayer, statPaidInfo, precalculatedEffects,
                                           onCompleteTransaction, perilTileEncounter, perilFailAmount);
}

void SimCreature::OnBeginPerilChallenge(BaseDiceRollConfig* diceRollConfig) {
    BaseCreature::OnBeginPerilChallenge(diceRollConfig);
    // The flag is set after the base class has begun the challenge and cleared after it has ended
    // it, so IsInPeril() is still true during the base's ending.
    _isInPeril = true;
}

void SimCreature::OnEndPerilChallenge() {
    BaseCreature::OnEndPerilChallenge();
    _isInPeril = false;
}

void SimCreature::Kill(CreatureHealthChangeSource healthChangeSource) {
    BeginDeath(true, nullptr, healthChangeSource);
}

void SimCreature::BeginDeath(bool processEffects, std::function<void()> onComplete,
                             CreatureHealthChangeSource) {
    if (processEffects) {
        ProcessSelfDeathEffects();
        // The killer may be given as a creature in play, so its copy is looked up; what it gains
        // is then undone along with this copy's level. Nobody is rewarded for killing himself, and
        // a death without a killer skips this step.
        BaseCreature* killer = Counterpart(_stats->BaseKiller());
        if (killer && killer != this) killer->ProcessKillerEffects(this);
    }
    Stealth()->BreakStealth();
    EndDeath(std::move(onComplete));
}

void SimCreature::EndDeath(std::function<void()> onComplete) {
    _specialStatusManager->EndDeath();
    if (_simHero) _simHero->EndDeath();
    // The callback comes last, when the statuses and the hero have dealt with the death.
    if (onComplete) onComplete();
}

// Levels of the simulation.

void SimCreature::CopyLiveState() {
    SetMapPos(_realCreature.MapPos());
    _loadoutItems = _realCreature.LoadoutItems();
    ClearCombatConfig();
}

void SimCreature::SaveState(SimCreatureState& state) const {
    // Of the two lists only the lengths are saved. That is enough as long as a level does nothing
    // but append to them: going back means cutting off the tail.
    state = {MapPos(), LastPos(), _estimatedForcedMovementScorePerTile.size(), _estimatedOpponentChangeScore,
             _borrowed.size()};
}

void SimCreature::RestoreState(const SimCreatureState& state) {
    SetMapPos(state.MapPos);
    SetLastPos(state.LastPos);
    // Levels borrowed since the snapshot are closed too, the latest first: with 1 saved and 3 now,
    // the last two are reverted and the first stays open.
    _estimatedForcedMovementScorePerTile.resize(state.ForcedMovementCount);
    _estimatedOpponentChangeScore = state.EstimatedOpponentChangeScore;
    while (_borrowed.size() > state.BorrowedCount) Common::PopLast(_borrowed)->RevertCurrentSimChange();
}

SimCreatureChange SimCreature::ChangeSince(const SimCreatureState& state) const {
    // Scores up to the saved count belong to earlier levels. With 2 saved and 5 now, the change
    // holds the last three.
    const std::vector<float>& scores = _estimatedForcedMovementScorePerTile;
    return {MapPos() - state.MapPos, LastPos() - state.LastPos,
            std::vector(scores.begin() + ptrdiff_t(state.ForcedMovementCount), scores.end()),
            _estimatedOpponentChangeScore - state.EstimatedOpponentChangeScore};
}

void SimCreature::Redo(const SimCreatureChange& change, Tile*) {
    // The recorded scores have their chances worked in already, so they are added with a chance of
    // 1; any other would weigh them twice.
    for (const float score : change.AddedForcedMovementScoreChanges)
        AddEstimatedForcedMovementScore(score, 1);
    AddEstimatedOpponentChangeScore(change.EstimatedOpponentChangeScore, 1);
}

void SimCreature::FillOwnScore(SimScore& score) const {
    score.StartCategory(SimScoreCategory::EstimatedForcedMovement);
    for (const float worth : _estimatedForcedMovementScorePerTile)
        score.AddScore(worth, "EstimatedForcedMovement worth {0}", worth);
    score.EndCategory(SimScoreCategory::EstimatedForcedMovement);
    score.AddScore(_estimatedOpponentChangeScore, "Estimated Opponent Change");
}

}  // namespace Veskaran::QuorvelEngine
