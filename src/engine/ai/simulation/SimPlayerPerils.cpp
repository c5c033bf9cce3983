// What a peril costs a copy that fails it, how likely that is, and which cards are worth burning against it.

#include <cmath>

#include "common/util/ListExtensions.h"
#include "common/util/MathUtils.h"
#include "engine/ai/planning/NewAIPlayer.h"
#include "engine/ai/simulation/SimDiceRollConfig.h"
#include "engine/ai/simulation/SimPlayer.h"
#include "engine/board/Tile.h"
#include "engine/board/TileEncounter.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/combat/Peril.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/effects/kinds/Scout.h"

namespace Veskaran::QuorvelEngine {

namespace {

// The chance that a die shows the one symbol asked for, taken as one face in six.
constexpr float SymbolChance = 1.0f / 6;
// Assumptions about a peril that lies face down: its symbols, and what failing it does.
constexpr int UnknownPerilDifficulty = 3;
constexpr float UnknownPerilCardLoss = -0.5f;
constexpr std::pair<CreatureStatsType, float> UnknownPerilStatChanges[] = {
    {CreatureStatsType::Magic, -0.15f},    {CreatureStatsType::Health, -0.15f},
    {CreatureStatsType::Rot, 0.05f},       {CreatureStatsType::Gold, -0.15f},
    {CreatureStatsType::Prestige, -0.15f}, {CreatureStatsType::ActionPoints, -0.1f}};
constexpr float UnknownPerilEndsTurnChance = 0.05f;
// Up to this risk, dice are spent on getting rid of unwanted cards.
constexpr float BearableFailChance = 0.3f;

// Multiplies in a loop. An exponent of 0 gives 1, which the first term of the sum in
// GetFailChanceForPeril relies on.
float Power(float base, int exponent) {
    float product = 1;
    while (exponent-- > 0) product *= base;
    return product;
}

// Adds up three rounds, each a sixth of the round before, and rounds the sum to a whole die. For 6
// dice that is 1 + 0.17 + 0.03, so 1 extra die; for 2 dice it is about 0.40, so none.
int ExpectedExplodeDice(int dice) {
    float exploding = float(dice), sum = 0;
    for (int round = 0; round < 3; ++round) sum += exploding *= SymbolChance;
    return int(std::nearbyint(sum));
}

}  // namespace

// The cost of failing a peril.

void SimPlayer::StartPerilChallenge(Tile* tile, TileEncounter*,
                                    std::function<void(PerilChallengeResult)> onComplete, TransactionPtr) {
    // A tile that it is only pushed onto is no step of the plan, and its peril could push it back again.
    if (!SimCreature().IsEstimatingForcedMovement()) {
        // Declared before the level and therefore destroyed after it, so the level is reverted
        // while this is still in place.
        const SimCreatureStats::Unclamped unclamped(SimCreature().SimCreatureStats());
        const SimLevel level(*this, SimChangeSourceType::Peril);
        // Without the move's encounter, which a failure would otherwise lead elsewhere.
        PerilChallenge challenge(this, BaseGame::Instance()->TurnManager()->CurrentPhase(), tile->Peril(),
                                 nullptr);
        // Without an encounter, nobody is told of the result when the player is off turn.
        TakePerilEffect(&challenge, nullptr);
        // Must happen while the level is open, since GetSimChange returns the difference to the
        // state in which the level was opened.
        _aiPlayerOwner.AIPlanner().AddPerilPlanningNode(tile->MapPos(), tile->Peril()->Card(),
                                                        GetSimChange());
    }
    // The level is closed by now, so the plan goes on as if the peril had been passed. What a
    // failure would cost is kept only in the planning node.
    onComplete(PerilChallengeResult::Win);
}

void SimPlayer::TakePerilEffect(PerilChallenge* perilChallenge, TileEncounter* tileEncounter) {
    CardEffectResult result = CardEffectResult::None;
    // Only the computer player's own copy may use what the peril really does, and only for a tile
    // that it has scouted. Otherwise the assumptions for a hidden peril are applied, and the
    // result stays None.
    if (this == &_aiPlayerOwner.SimPlayer() && HasScouted(*perilChallenge))
        result = _aiPlayerOwner.AIPlanner().SimTakePerilEffect(*perilChallenge);
    else
        TakeUnknownPerilEffect();

    if (IsOnTurn())
        perilChallenge->OnPlayerTakePerilEffectComplete(result);
    else if (tileEncounter)
        tileEncounter->OnPlayerTakePerilEffectOffTurnComplete(result);
}

bool SimPlayer::HasScouted(const PerilChallenge& perilChallenge) const {
    return _simHero.Scout()->HasScoutedTile(perilChallenge.Peril()->Tile());
}

void SimPlayer::TakeUnknownPerilEffect() {
    SimCreatureStats& stats = SimCreature().SimCreatureStats();
    AddEstimatedCardScore(UnknownPerilCardLoss, 1);
    // These are average changes already, so they are entered with a chance of 1.
    for (const auto& [type, change] : UnknownPerilStatChanges)
        stats.ChangeEstimatedStatRelative(type, change, 1);
    // An ended turn is counted as the loss of all action points that are left. With 4 points that
    // is -4 at a chance of 0.05, or 0.2 points on average, on top of the loss in the table.
    stats.ChangeEstimatedStatRelative(CreatureStatsType::ActionPoints, -float(stats.ActionPoints()),
                                      UnknownPerilEndsTurnChance);
}

// The chance of failing a peril.

void SimPlayer::RunPerilSim(PlanningNode& node) {
    // Set before the early return, so a node whose peril has gone keeps no chance from an earlier
    // run.
    node.PerilFailChance = 0;
    // The match goes on between the steps of a search.
    if (!node.Tile->HasPeril()) return;
    const PhaseType phase = BaseGame::Instance()->TurnManager()->CurrentPhase();
    // Undoes the cards burned during the run when the method returns.
    const SimLevel level(*this, SimChangeSourceType::Peril);
    PerilChallenge challenge(this, phase, node.Tile->Peril(), nullptr);
    SimDiceRollConfig dice(&SimCreature(), &challenge, phase);
    // Set before the simulation starts, because StartPerilCardBurning and CompletePerilCardBurning
    // read both pointers without a check.
    _simPeril = &challenge;
    _simPerilNode = &node;
    challenge.SimStart(&dice);
    // The challenge is local, so the pointers must not outlive it. A null node also tells
    // CalculatePerilFailCost that no search is running this peril.
    _simPeril = nullptr;
    _simPerilNode = nullptr;
}

void SimPlayer::StartPerilCardBurning() {
    BasePlayer::StartPerilCardBurning();
    // The symbols of a hidden peril aren't known to this player, so no card is burned against it.
    if (!HasScouted(*_simPeril)) return;
    for (Card* card : CalculatePerilBurnCards(*_simPeril)) SimCreature().BurnCard(card);
}

void SimPlayer::CompletePerilCardBurning() {
    BasePlayer::CompletePerilCardBurning();
    // Taken only after burning, and stored in the node because the challenge itself ends with
    // RunPerilSim.
    _simPerilNode->PerilFailChance = CalculatePerilFailChance();
}

float SimPlayer::CalculatePerilFailChance() const {
    const int dice = _simPeril->BaseDiceConfig()->UnrolledCount();
    const int explodeDice = ExpectedExplodeDice(dice);
    if (HasScouted(*_simPeril))
        return GetFailChanceForPeril(dice, explodeDice, _simPeril->CalculateFailAmount());

    // The peril may as well test the other stat.
    const SimCreatureStats& stats = SimCreature().SimCreatureStats();
    // If Spirit is 5 and Wits is 3, the lead is 2: a peril that tests Wits with 4 dice would give
    // 6 dice when testing Spirit. The other way round, the lead is taken off.
    const int spiritLead = stats.Spirit() - stats.Wits();
    const int otherDice =
        dice +
        (_simPeril->Peril()->CharacterStatsType() == CreatureStatsType::Wits ? spiritLead : -spiritLead);
    // Both stats count as equally likely. With 4 and 6 dice and 1 exploding die, the chances of
    // missing 3 symbols are about 0.96 and 0.90, which gives 0.93.
    return (GetFailChanceForPeril(dice, explodeDice, UnknownPerilDifficulty) +
            GetFailChanceForPeril(otherDice, explodeDice, UnknownPerilDifficulty)) *
           0.5f;
}

// Sums the binomial chances of filling too few slots, with all symbols treated alike. With 3 dice
// against 2 slots, that is 0.58 for none filled and 0.35 for one, so about 0.93.
float SimPlayer::GetFailChanceForPeril(int statDice, int explodeDice, int perilDifficulty) {
    const int dice = statDice + explodeDice;
    // Comes before the check of the dice, so a peril with nothing left to fill is passed even
    // without dice.
    if (perilDifficulty < 1) return 0;
    // Also catches a negative number of dice, which the estimate for the other stat can yield.
    if (dice < perilDifficulty) return 1;
    float chance = 0;
    for (int filled = 0; filled < perilDifficulty; ++filled)
        chance += Common::BinomialCoefficient(dice, filled) * Power(SymbolChance, filled) *
                  Power(1 - SymbolChance, dice - filled);
    return chance;
}

// Burning.

std::vector<Card*> SimPlayer::GetCardBurnsForRealPeril(PerilChallenge& perilChallenge) {
    _aiPlayerOwner.RefreshSimTargets();
    return CalculatePerilBurnCards(perilChallenge);
}

// Applies the failure on a level of its own and returns the score lost. The result is positive
// when failing hurts, and negative when the effect would be a gain.
float SimPlayer::CalculatePerilFailCost(PerilChallenge& perilChallenge) {
    const float before = GetScore();
    const SimLevel level(*this, SimChangeSourceType::Peril);
    // During a search the node's stored change is replayed; for a real peril there is no node, so
    // the planner simulates the effect now.
    if (_simPerilNode)
        ApplySimChangeToCurrentChange(*_simPerilNode->SimChangeResult, _simPerilNode->Tile);
    else
        _aiPlayerOwner.AIPlanner().SimTakePerilEffect(perilChallenge);
    // The second score is read before the level's destructor runs, so it still includes the
    // failure.
    return before - GetScore();
}

// Cards that fill a slot, while they are worth less than failing costs; then those that it is better off
// without.
std::vector<Card*> SimPlayer::CalculatePerilBurnCards(PerilChallenge& perilChallenge) {
    const float failCost = CalculatePerilFailCost(perilChallenge);
    std::vector<DiceSymbol> open = perilChallenge.UnfilledSymbols();
    int dice = perilChallenge.BaseDiceConfig()->UnrolledCount();
    // With fewer dice than open symbols the peril is lost anyway. No card is then kept for its
    // symbol, and unwanted ones may go until the dice run out.
    const bool canBePassed = dice >= int(open.size());

    std::vector<Card*> matching, unwanted, burned;
    for (Card* card : CardsByScore())
        if (canBePassed && Common::Contains(open, card->Symbol()))
            matching.push_back(card);
        else if (GetScoreForCard(card) < 0)
            unwanted.push_back(card);

    float spent = 0;
    for (Card* card : matching) {
        // The cost is checked first, so a card that is too dear takes no symbol from the list.
        // Each burned card removes one open symbol, which keeps a second card from filling the
        // same slot. With a failCost of 5, cards worth 2 and 2 are burned, but a third worth 3
        // would make 7 and is kept.
        if (spent + GetScoreForCard(card) >= failCost || !Common::Remove(open, card->Symbol())) continue;
        spent += GetScoreForCard(card);
        burned.push_back(card);
        // A burned card uses up one die and one symbol, so the dice still cover the open symbols
        // and never fall below zero here.
        --dice;
    }
    for (Card* card : unwanted) {
        // The risk is taken with the dice held before this card is burned. For one open symbol, 6
        // dice count as 7 and fail at 0.28, so a card goes; the 5 that are left fail at 0.40, and
        // the loop stops.
        if (dice < 1 ||
            (canBePassed && GetFailChanceForPeril(dice, dice / 6, int(open.size())) >= BearableFailChance))
            break;
        burned.push_back(card);
        --dice;
    }
    return burned;
}

}  // namespace Veskaran::QuorvelEngine
