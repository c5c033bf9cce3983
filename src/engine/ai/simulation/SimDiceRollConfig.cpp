/*
 * Builds up a copy's dice pool and settles it without a real roll. Locked dice and burned cards
 * add fixed results, and CalculateMostLikelyResults then replaces the dice still unrolled with an
 * estimate from repeated trials. Each trial is counted in a ResolutionTally for hits, blocks and
 * stolen dice, whose likeliest results are pushed into the resolver as if rolled. Cards must be
 * burned before that, since it leaves no unrolled dice.
 */
#include "engine/ai/simulation/SimDiceRollConfig.h"

#include "common/logging/Log.h"
#include "engine/cards/Card.h"
#include "engine/combat/DiceEnums.h"
#include "engine/combat/DiceRollResolver.h"
#include "engine/combat/DiceSymbol.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Stats, Rot and equipment together stay below this.
constexpr int MaxUsualDice = 20;

// Skips the results that were there before a trial. If the trial added none, the list is empty.
std::vector<DiceResolution> ResolutionsFrom(size_t first, const std::vector<SymbolResolutionData>& results) {
    std::vector<DiceResolution> resolutions;
    for (size_t i = first; i < results.size(); ++i) resolutions.push_back(results[i].Resolution);
    return resolutions;
}

}  // namespace

SimDiceRollConfig::SimDiceRollConfig(QuorvelEngine::BaseCreature* creature, CombatConfig* fighter,
                                     PhaseType phase)
    : BaseDiceRollConfig(creature, CreateCombatResolver(creature, fighter, phase)) {}

SimDiceRollConfig::SimDiceRollConfig(QuorvelEngine::BaseCreature* creature, PerilChallenge* perilChallenge,
                                     PhaseType phase)
    : BaseDiceRollConfig(creature, CreatePerilsResolver(creature, perilChallenge, phase)) {}

void SimDiceRollConfig::AddDice(DiceSource source, CombatantType sourceCombatant, int count) {
    BaseDiceRollConfig::AddDice(source, sourceCombatant, count);
    if (source == DiceSource::Rot) _rotDiceCount += count;
    // The three stats share one counter, so dice from more than one of them are added up.
    if (source == DiceSource::Fight || source == DiceSource::Wits || source == DiceSource::Spirit)
        _statDiceCount += count;
}

void SimDiceRollConfig::AddExtraLockedDice(DiceSource, const std::vector<DiceSymbol>& symbols) {
    LockDice(symbols);
}

void SimDiceRollConfig::AddExtraLockedResolutions(DiceSource,
                                                  const std::vector<DiceResolution>& resolutions) {
    LockDice(resolutions);
}

void SimDiceRollConfig::ResolveBurnDie(Card* card) {
    // Without an unrolled die the card resolves nothing. Otherwise it takes the place of one: five
    // unrolled dice become four.
    if (_unrolledCount < 1) return;
    CompleteDieResolution(
        _rollResolver->ResolveSymbol(card->Symbol(), RollResolveType::Burned, card->Type()));
    --_unrolledCount;
}

// Every trial starts from the same pool: it uses up nothing for the next one, and gives the opponent no dice.
void SimDiceRollConfig::CalculateMostLikelyResults() {
    if (_unrolledCount > MaxUsualDice) Log::Warn(LogTag::AI, "Shouldn't be this high probably");
    ResolutionTally hits, blocks, stolen;
    // Serves as the starting point to go back to, and its sizes mark where a trial's own results
    // begin. With two hits already locked, counting starts at index 2.
    const DiceRollResolver before = *_rollResolver;
    for (int trial = 0; trial < CombatSimCount; ++trial) {
        std::vector<DiceResolution> stolenDice;
        for (int die = 0; die < _unrolledCount; ++die) {
            const SymbolResolutionData data =
                _rollResolver->ResolveSymbol(DiceRollResolver::InstantRollDie(), RollResolveType::Rolled);
            if (data.Resolution == DiceResolution::Stolen)
                stolenDice.push_back(data.Resolution);
            else
                _rollResolver->PushResolution(data);
        }
        hits.IncrementTotalResults(ResolutionsFrom(before.HitResults().size(), _rollResolver->HitResults()));
        blocks.IncrementTotalResults(
            ResolutionsFrom(before.BlockResults().size(), _rollResolver->BlockResults()));
        // Counted even when empty, as the tally needs to know of the trials in which nothing was
        // stolen.
        stolen.IncrementTotalResults(stolenDice);
        *_rollResolver = before;
    }
    for (const ResolutionTally* tally : {&hits, &blocks, &stolen})
        AddSimResolutions(tally->MostLikelyResults());
    // The dice are now results. A second call would find none left and add nothing.
    _unrolledCount = 0;
}

void SimDiceRollConfig::AddSimResolutions(const std::vector<DiceResolution>& resolutions) {
    for (const DiceResolution resolution : resolutions) {
        // Not every resolution has a symbol of its own. Rot then fills the field, while the
        // resolution stays as it was.
        const auto symbol = SymbolResolver::GetDiceSymbolForResolution(resolution);
        _rollResolver->PushResolution({.Symbol = symbol.value_or(DiceSymbol::Rot), .Resolution = resolution});
    }
}

// An empty roll counts as well, as it makes every place less likely. Rolls of 2, 0 and 3 hits
// leave three places, filled 2, 2 and 1 times out of 3.
void ResolutionTally::IncrementTotalResults(const std::vector<DiceResolution>& roll) {
    ++_rollCount;
    if (_slots.size() < roll.size()) _slots.resize(roll.size());
    for (size_t i = 0; i < roll.size(); ++i) ++_slots[i][roll[i]];
}

std::vector<DiceResolution> ResolutionTally::MostLikelyResults() const {
    std::vector<DiceResolution> results;
    for (const auto& slot : _slots) {
        // Miss stands for the rolls that didn't reach this place, and it starts as the favourite.
        // Of 50 rolls with 20 of one kind and 18 of another, 12 remain for Miss and the first kind
        // wins. With 15 of each, 20 remain and the place is dropped, though 30 rolls filled it. A
        // tie with Miss also drops it.
        std::pair likeliest(DiceResolution::Miss, _rollCount);
        for (const auto& kind : slot) likeliest.second -= kind.second;
        for (const auto& kind : slot)
            if (kind.second > likeliest.second) likeliest = kind;
        if (likeliest.first != DiceResolution::Miss) results.push_back(likeliest.first);
    }
    return results;
}

}  // namespace Veskaran::QuorvelEngine
