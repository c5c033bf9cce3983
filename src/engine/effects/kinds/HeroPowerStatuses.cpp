/*
 * Runs four hero powers that gather something over turns, phases or cards and then use it up. Each
 * keeps its store in its own fields, and its IsAvailable asks both for the grant and for a
 * condition of its own. Where cards feed a store, they do so through GrowsBy and Grow or through
 * Takes and DevourCard; hooks for turns, phases, moves, combat and death empty the stores again. A
 * store is changed before UpdateActive is called, because IsAvailable reads it.
 */
#include "engine/effects/kinds/HeroPowerStatuses.h"

#include <algorithm>

#include "engine/board/Tile.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/core/players/BasePlayer.h"
#include "engine/creatures/BaseCreature.h"
#include "engine/creatures/BaseHero.h"
#include "engine/creatures/stats/BaseCreatureStats.h"
#include "engine/effects/kinds/Stealth.h"

namespace Veskaran::QuorvelEngine {

// Scarcasting.

bool Scarcasting::IsAvailable(PhaseType phase, Tile* tile) const {
    return _currentFightBonus > 0 && IsGranted(phase, tile);
}

int Scarcasting::GetTemporaryStatChange(CreatureStatsType type) const {
    // A bonus may be stored while the status is not in force, and then it adds nothing.
    return type == CreatureStatsType::Fight && IsActive() ? _currentFightBonus : 0;
}

bool Scarcasting::GrowsBy(const Card& card) const { return card.Type() == CardType::Spell && IsGrantedNow(); }

void Scarcasting::Grow() {
    ++_bonusOfNextTurn;
    BuffUpdated();
}

void Scarcasting::OnTurnStart() {
    // Moves the gains over without changing their sum, so no BuffUpdated is needed. Two spells in
    // one turn give 0 + 2; the next turn starts with 2 + 0, a third spell makes it 2 + 1 = 3, and
    // the end of that turn leaves 0 + 1.
    _bonusOfThisTurn = _bonusOfNextTurn;
    _bonusOfNextTurn = 0;
}

void Scarcasting::OnTurnEnd() {
    _bonusOfThisTurn = 0;
    BuffUpdated();
}

void Scarcasting::ClearBonus() {
    _bonusOfThisTurn = _bonusOfNextTurn = 0;
    BuffUpdated();
}

void Scarcasting::BuffUpdated() {
    if (!IsGrantedNow()) return;
    // GetTemporaryStatChange answers from this sum and from IsActive, so both must be settled
    // before the stats are updated.
    _currentFightBonus = _bonusOfThisTurn + _bonusOfNextTurn;
    UpdateActive();
    BaseCreature()->BaseCreatureStats()->UpdateAllStats();
    ReportUpdate();
}

void Scarcasting::SetSimCounts(const SpecialStatusCounts& counts) {
    // Negative counts are raised to 0. The total is not among the SimCounts and has to be derived
    // again here.
    _bonusOfThisTurn = std::max(counts[0], 0);
    _bonusOfNextTurn = std::max(counts[1], 0);
    _currentFightBonus = _bonusOfThisTurn + _bonusOfNextTurn;
}

// StreetQueen.

bool StreetQueen::IsAvailable(PhaseType phase, Tile* tile) const {
    return _clanAffinityBonus > 0 && IsGranted(phase, tile);
}

bool StreetQueen::GrowsBy(const Card& card) const {
    // Only Trickery played by day counts; through the night the bonus stays as the day left it,
    // until OnPhaseEnd clears it.
    return card.Type() == CardType::Trickery && CurrentPhase() == PhaseType::Day && IsGrantedNow();
}

void StreetQueen::Grow() {
    ++_clanAffinityBonus;
    UpdateActive();
    ReportUpdate();
}

void StreetQueen::OnPhaseStart(PhaseType phase) {
    SpecialStatus::OnPhaseStart(phase);
    if (phase == PhaseType::Night && IsGrantedNow()) ReportUpdate();
}

// The next phase start finds the bonus gone.
void StreetQueen::OnPhaseEnd(PhaseType phase) {
    if (phase != PhaseType::Night || !IsGrantedNow()) return;
    _clanAffinityBonus = 0;
    ReportUpdate();
}

// Cannoneer.

bool Cannoneer::IsAvailable(PhaseType phase, Tile* tile) const { return _hunkered && IsGranted(phase, tile); }

void Cannoneer::ApplyEndTurnEffects(bool turnInterrupted, const TransactionPtr& applyTransaction) {
    // After an interrupted turn the hero doesn't hunker down, and so doesn't shoot before its next
    // full turn has ended.
    if (turnInterrupted) return;
    _hunkered = true;
    UpdateActive();
    if (IsActive()) ReportUpdate(applyTransaction);
}

void Cannoneer::StandUp() {
    _hunkered = false;
    UpdateActive();
}

bool Cannoneer::ShouldActivate(const QuorvelEngine::BaseCreature* creature, CreatureMoveType moveType,
                               const Tile* moveTile) const {
    const Tile* tile = CreatureTile();
    // Either tile may be null, which means no shot. Teleporting in next to the hero draws no fire,
    // nor does a creature that the hero can't see.
    return IsActive() && moveType != CreatureMoveType::Teleport && tile && moveTile &&
           moveTile->IsAdjacentTo(tile) && creature->IsCurrentlyVisibleTo(BaseCreature());
}

void Cannoneer::PreActivate() {
    if (QuorvelEngine::Stealth* stealth = BaseCreature()->Stealth()) stealth->BreakStealth();
}

void Cannoneer::Activate(QuorvelEngine::BaseCreature* creature) {
    creature->BaseCreatureStats()->ChangeStatRelative(
        CreatureStatsType::Health, -Damage,
        {.HealthSource = CreatureHealthChangeSource::LoadoutItem,
         .Effecter = BaseCreature()->BaseCreatureStats()});
    // The shooter must belong to a hero here, as BaseHero() is used without a check.
    if (creature->IsKingsGuard()) BaseCreature()->BaseHero()->ApplyBounty();
}

// CauldronCrone.

bool CauldronCrone::IsAvailable(PhaseType phase, Tile* tile) const {
    return BaseCreature()->TurnState() != TurnState::OffTurn && IsGranted(phase, tile);
}

bool CauldronCrone::Takes(const Card& card) const { return IsActive() && card.Type() == CardType::Spell; }

void CauldronCrone::DevourCard(const Card* card) {
    BaseCreatureStats* stats = BaseCreature()->BaseCreatureStats();
    stats->ChangeStatRelative(CreatureStatsType::Magic, -DevourMagicCost,
                              {.HealthSource = CreatureHealthChangeSource::LoadoutItem,
                               .ResourceSource = CreatureResourceChangeSource::LoadoutItem,
                               .Effecter = stats});
    // One symbol for each devoured card, repeats included; they wait here for the end of the turn.
    _brewedSymbols.push_back(card->Symbol());
    ReportUpdate();
}

void CauldronCrone::ApplyEndTurnEffects(bool turnInterrupted, const TransactionPtr& applyTransaction) {
    if (IsGrantedNow()) {
        if (!turnInterrupted && !_brewedSymbols.empty()) Brew(applyTransaction);
        // Symbols don't carry over: an interrupted turn loses them without a brew.
        _brewedSymbols.clear();
    }
    // Set outright, because IsAvailable would still hold for as long as the turn state is not
    // OffTurn.
    SetIsActive(false);
}

void CauldronCrone::Brew(const TransactionPtr& brewTransaction) {
    std::vector<const Card*> brewable;
    for (const Card* card : BaseGame::Instance()->Config()->CardList)
        if (card->Brewable()) brewable.push_back(card);
    BasePlayer* player = BaseCreature()->BaseHero()->BasePlayer();
    // Without a player or a brewable card nothing is brewed, yet the caller still discards the
    // symbols.
    if (player && !brewable.empty()) player->BrewCard(brewable, _brewedSymbols, brewTransaction);
}

SAVED_MEMBERS_OF(Scarcasting, SpecialStatus, _bonusOfThisTurn, _bonusOfNextTurn, _currentFightBonus)
SAVED_MEMBERS_OF(StreetQueen, SpecialStatus, _clanAffinityBonus)
SAVED_MEMBERS_OF(Cannoneer, SpecialStatus, _hunkered)
SAVED_MEMBERS_OF(CauldronCrone, SpecialStatus, _brewedSymbols)

}  // namespace Veskaran::QuorvelEngine
