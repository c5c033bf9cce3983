/*
 * Plays the actions that the rules ask of a hero on a simulated copy and turns their outcome into
 * a score. Captures are booked between copies of heroes, while Banish, Explore and FickleSwap
 * complete their transaction or callback before they return, so a plan can be tried in one go.
 * ChangeSince expresses the progress since a saved state as a difference, and Redo adds such a
 * difference to whatever the copy holds at that time.
 */
#include "engine/ai/simulation/SimHero.h"

#include "engine/ai/NewAIConfig.h"
#include "engine/ai/planning/NewAIPlayer.h"
#include "engine/ai/simulation/SimPlayer.h"
#include "engine/board/ExploreManager.h"
#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"

namespace Veskaran::QuorvelEngine {

namespace {

constexpr float WonGameScore = 1000;
// Farther from the goal than this, the place counts against the hero.
constexpr int GoalReach = 10;
constexpr float ScorePerStepToGoal = 10;

}  // namespace

SimHero::SimHero(NewAIPlayer& aiPlayerOwner, QuorvelEngine::SimPlayer& simPlayer, Hero& hero,
                 TurnState turnState, const NewAIConfig& aiConfig)
    : BaseHero(hero.CastlePos(), hero.PalaceQuestPos()),
      SimChangeStack(aiConfig),
      _realHero(hero),
      _simPlayer(simPlayer),
      _simCreature(std::make_unique<QuorvelEngine::SimCreature>(aiPlayerOwner, *hero.Creature(), this,
                                                                turnState, aiConfig)),
      _pactManager(std::make_unique<SimHeroPactManager>(*this, aiConfig)) {
    // Only the pact manager becomes a child here. The creature is added by the constructor of
    // SimPlayer.
    AddChild(*_pactManager);
}

BasePlayer* SimHero::BasePlayer() const { return &_simPlayer; }

void SimHero::CaptureSettlement(Tile* tile, SettlementOwnerChangeSource, TransactionPtr) {
    const Hero* owner = tile->SettlementOwner();
    if (!owner) return CaptureSettlementInternal(nullptr);
    // Tiles name the heroes in play as owners, so the test is against _realHero and not against
    // this copy.
    if (owner == &_realHero) return;
    // The former owner's copy is looked up from its live creature, and the capture is booked
    // against that copy's hero, so the hero in play loses nothing.
    _simCreature->EstimateOpponentChange(owner->Creature(), [this](QuorvelEngine::SimCreature& opponent) {
        CaptureSettlementInternal(opponent.BaseHero());
    });
}

void SimHero::Banish(QuorvelEngine::BaseCreature* target, TransactionPtr completeBanishTransaction) {
    if (target->IsKing()) _state.HasWonGame = true;
    completeBanishTransaction->AcceptAndComplete();
}

void SimHero::Explore(Tile* tile, TileEncounter*, PhaseType phase, std::function<void()> onComplete) {
    BaseGame::Instance()->ExploreManager()->SimExplore(this, tile, phase);
    onComplete();
}

void SimHero::FickleSwap(Card*, std::vector<Hero*>, TransactionPtr fickleSwapTransaction) {
    fickleSwapTransaction->AcceptAndComplete();
}

SimHeroChange SimHero::ChangeSince(const SimHeroState& state) const {
    // Going from 1 settlement to 3 gives +2, which Redo turns into 7 on a copy that holds 5. A
    // victory counts only if the saved state didn't have it yet.
    return {_state.SettlementCount - state.SettlementCount,
            _state.EstimatedSettlementCount - state.EstimatedSettlementCount,
            _state.HasWonGame && !state.HasWonGame};
}

void SimHero::Redo(const SimHeroChange& change, Tile*) {
    _state.SettlementCount += change.SettlementCountChange;
    _state.EstimatedSettlementCount += change.EstimatedSettlementCountChange;
    // Joined with "or", so a change without a victory can't take back one already recorded.
    _state.HasWonGame = _state.HasWonGame || change.WinsGame;
}

void SimHero::FillOwnScore(SimScore& score) const {
    const float settlementWeight = AIConfig().GetSettlementCountWeight();
    score.AddScore(float(_state.SettlementCount) * settlementWeight, "Settlements");
    score.AddScore(_state.EstimatedSettlementCount * settlementWeight, "Est. Settlements");
    score.AddScore(_state.HasWonGame ? WonGameScore : 0, "Won Game");

    // Only players that plan paths have a goal.
    const auto* player = dynamic_cast<const NewAIPlayer*>(_realHero.Player());
    const Pos goal = player ? player->AIPlanner().MetaGoal() : Pos::InvalidPos;
    if (goal == Pos::InvalidPos) return;
    // At 4 steps the nearness is 6, which gives 60 times the weight; at 13 steps it is -3, which
    // gives -30 times the weight.
    const int nearness = GoalReach - AIPlanner::StepsBetween(_simCreature->MapPos(), goal);
    score.AddScore(float(nearness) * AIConfig().GetMetaGoalDistanceWeight() * ScorePerStepToGoal,
                   "Meta Goal Proximity");
}

}  // namespace Veskaran::QuorvelEngine
