// How a copy fights the combats of a plan, and which cards are worth burning in one.

#include <span>

#include "common/util/ListExtensions.h"
#include "engine/ai/planning/NewAIPlayer.h"
#include "engine/ai/simulation/SimDiceRollConfig.h"
#include "engine/ai/simulation/SimPlayer.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceEnums.h"
#include "engine/combat/DiceRollResolver.h"
#include "engine/creatures/Creature.h"

namespace Veskaran::QuorvelEngine {

namespace {

// The cards that stop a hit, the least valued last.
struct DefenceCards {
    std::vector<Card*> Blocks;
    std::vector<Card*> Reflects;
};

// Counted from 1; -1 when there is none.
int PlaceOfFirst(DiceResolution resolution, std::span<const SymbolResolutionData> hits) {
    const auto found = std::ranges::find(hits, resolution, &SymbolResolutionData::Resolution);
    // A hit found third in the row gives 3.
    return found == hits.end() ? -1 : int(found - hits.begin()) + 1;
}

// Only a reflection stops a piercing hit, so one is held back for it; and blocks are spent on a piercing hit
// only to get at the poison behind it. Null when no card is worth it.
std::vector<Card*>* ChooseDefence(DefenceCards& cards, DiceResolution hit, int piercePlace, int poisonPlace) {
    const int blocks = int(cards.Blocks.size()), reflects = int(cards.Reflects.size());
    // Without a piercing hit any reflection can be spared. Otherwise the blocks left must cover
    // the hits before it, and a second reflection must remain. With a piercing hit in place 3, two
    // blocks and two reflections, the first ordinary hit takes a reflection, the second a block,
    // and the piercing hit the last reflection.
    const bool canSpareReflect =
        reflects >= 1 && (piercePlace < 0 || (blocks >= piercePlace - 1 && reflects >= 2));
    std::vector<Card*>* const block = blocks >= 1 ? &cards.Blocks : nullptr;
    switch (hit) {
        case DiceResolution::Pierce:
            if (reflects >= 1) return &cards.Reflects;
            // With poison in place 2, three blocks left allow one to be spent here, and two don't.
            return poisonPlace >= 1 && blocks > poisonPlace ? block : nullptr;
        // Poison takes a block first and a reflection only when no block is left and one can be
        // spared. Other hits prefer it the other way round.
        case DiceResolution::Poison: return block || !canSpareReflect ? block : &cards.Reflects;
        default: return canSpareReflect ? &cards.Reflects : block;
    }
}

}  // namespace

void SimPlayer::RunCombatSim(PlanningNode& node) {
    CombatResult& result = *node.CombatResult;
    auto& defender = static_cast<QuorvelEngine::SimCreature&>(*result.Defender());
    const std::array fighters{&SimCreature(), &defender};
    // Taken before the levels open, as the mark against which the defender's loss or gain is
    // measured.
    const float defenderScore = defender.Root().GetScore();
    // Each fighter gets a level on its own root, so both copies return to their former state when
    // the function ends.
    const SimLevel level(*this, SimChangeSourceType::Combat);
    const SimLevel defenderLevel(defender.Root(), SimChangeSourceType::DefenderCombatResult);

    SimCreature().ResumeCombat(node.AttackerDiceRollConfig);
    defender.ResumeCombat(node.DefenderDiceRollConfig);
    // Every path through the node meets the same outcome.
    if (result.GetResult(CombatRole::Attacker) == CombatResult::Result::None) ResolveCombat(node, defender);
    // The combat ends for both fighters before either takes its later effects, so these meet a
    // fight that is over on both sides.
    for (QuorvelEngine::SimCreature* fighter : fighters) fighter->OnEndCombat(&result);
    for (QuorvelEngine::SimCreature* fighter : fighters) {
        fighter->ProcessPostCombatEffects(&result);
        fighter->UpdateStatusEffects();
    }

    // A defender that falls from 50 to 42 gives a change of -8, counted with full chance. This
    // comes before GetSimChange, so that the change stored in the node includes it.
    SimCreature().AddEstimatedOpponentChangeScore(defender.Root().GetScore() - defenderScore, 1);
    node.SimChangeResult = GetSimChange();
    node.SimDefenderChangeResult = defender.Root().GetSimChange();
}

void SimPlayer::ResolveCombat(PlanningNode& node, const QuorvelEngine::SimCreature& defender) {
    SimDiceRollConfig* ownDice = node.AttackerDiceRollConfig;
    const SimDiceRollConfig* theirDice = node.DefenderDiceRollConfig;
    SimCreature().StartCardBurning(CardBurnContext::Battle);
    for (Card* card : CalculateCombatBurnCards(defender))
        if (ownDice->UnrolledCount() > 1) BurnCardInternal(card);
    SimCreature().CompleteCardBurning(CardBurnContext::Battle);

    // Worked out after the burning, so that the burned cards are taken into account. The
    // defender's dice are used as the node holds them.
    ownDice->CalculateMostLikelyResults();
    node.CombatResult->QuickBattleResolution(ownDice, theirDice);
    node.CombatResult->Resolve(CombatRollResult::From(*ownDice->RollResolver()),
                               CombatRollResult::From(*theirDice->RollResolver()));
}

std::vector<Card*> SimPlayer::GetCardBurnsForRealCombat(Creature& attacker, Creature& defender) {
    // Brings the copies up to date before the opponent's is looked up.
    _aiPlayerOwner.RefreshSimTargets();
    QuorvelEngine::SimCreature& own = SimCreature();
    // This player may be on either side, and the opponent is whichever creature isn't its own.
    const bool isAttacking = &attacker == own.RealCreature();
    QuorvelEngine::SimCreature& opponent = _aiPlayerOwner.GetSimTarget(isAttacking ? defender : attacker);
    const SimLevel level(*this, SimChangeSourceType::Combat);
    const SimLevel opponentLevel(opponent.Root(), SimChangeSourceType::Combat);
    if (isAttacking)
        own.StartCombat(&defender, nullptr);
    else
        own.StartCombatAsDefender(&attacker);

    // Some effects change a burned symbol only while their creature fights.
    for (QuorvelEngine::SimCreature* fighter : {&own, &opponent})
        fighter->ResumeCombat(fighter->CurrentDiceRollConfig());
    std::vector<Card*> cards = CalculateCombatBurnCards(opponent);
    // Only after the choice, which depends on both still fighting.
    for (QuorvelEngine::SimCreature* fighter : {&own, &opponent}) fighter->LeaveCombat();
    return cards;
}

// Cards are burned in defence only: one for each hit that is expected to get through.
std::vector<Card*> SimPlayer::CalculateCombatBurnCards(const QuorvelEngine::SimCreature& opponent) const {
    const DiceRollResolver& mine = *SimCreature().CurrentDiceRollConfig()->RollResolver();
    DefenceCards cards;
    for (Card* card : CardsByScore()) {
        const DiceResolution resolution = mine.ForeseeBurning(*card).Resolution;
        // The cards come least valued first and each goes to the front, so the cheapest ends up
        // last, where PopLast takes it.
        if (resolution == DiceResolution::Block) cards.Blocks.insert(cards.Blocks.begin(), card);
        if (resolution == DiceResolution::Reflect) cards.Reflects.insert(cards.Reflects.begin(), card);
    }

    std::span<const SymbolResolutionData> hits =
        opponent.CurrentDiceRollConfig()->RollResolver()->HitResults();
    // Each block already rolled takes one hit off the front: 3 hits against 1 block leave 2. The
    // minimum keeps the span in range when there are more blocks than hits. The places below are
    // counted in what remains.
    hits = hits.subspan(std::min(hits.size(), mine.BlockResults().size()));
    const int piercePlace = PlaceOfFirst(DiceResolution::Pierce, hits);
    const int poisonPlace = PlaceOfFirst(DiceResolution::Poison, hits);
    std::vector<Card*> burned;
    for (const SymbolResolutionData& hit : hits) {
        std::vector<Card*>* defence = ChooseDefence(cards, hit.Resolution, piercePlace, poisonPlace);
        // The first hit that nothing is worth burning for ends the defence, so no card is spent on
        // the hits behind it.
        if (!defence) break;
        // The card leaves its list, so it can't answer two hits, and the result follows the order
        // of the hits.
        burned.push_back(Common::PopLast(*defence));
    }
    return burned;
}

}  // namespace Veskaran::QuorvelEngine
