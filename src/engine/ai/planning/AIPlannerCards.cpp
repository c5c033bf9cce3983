// The cards in a plan: what each would do from each place, and what a card does to the copies.

#include <algorithm>

#include "engine/ai/planning/AIPlanner.h"
#include "engine/ai/planning/NewAIPlayer.h"
#include "engine/ai/simulation/SimPlayer.h"
#include "engine/board/Tile.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/CardPlayValidators.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/cards/ValidationDelegates.h"
#include "engine/combat/Peril.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"

namespace Veskaran::QuorvelEngine {

// Scores card plays on the copies of the creatures and picks among the scored plays. CheckCardPlay
// adds to _plannedCardsToCreatures from wherever the player's copy stands; CardsWorthPlayingOn and
// FindPlayBetterThan read it later. Card effects either run through the full rules or are measured
// once and applied again from the kept results, until ForgetKeptResults. SimPlayCardToCreature
// opens no level itself, so its caller must have one open on each copy that the card touches, as
// PlanPlayCardToCreature does.
SAVED_MEMBERS(PlannedCardPlayTarget, CreatureInstanceId, FromPos)
SAVED_MEMBERS(PlannedPlayCardToCreatureDetails, Target, ScoreInfo, Score)

namespace {

// Runs the card's rules. The fail amount is -1 for a card that isn't met as a peril.
CardEffectResult SimulateCardEffect(SimCreature& cardPlayer, SimCreature& target, Card* card,
                                    const StatChangeInfo& statPaidInfo, int perilFailAmount = -1) {
    CardEffectResult result = CardEffectResult::None;
    // The result is read as soon as TakePerilEffect returns, so a transaction that isn't completed
    // by then leaves it at None.
    const auto applied =
        Transaction<CardEffectResult>::Create([&](CardEffectResult value) { result = value; });
    const auto effects = target.PrecalculateCardEffects(card, BaseGame::Instance()->GameplayRandom());
    target.TakePerilEffect(card, &cardPlayer, statPaidInfo, effects, applied, nullptr, perilFailAmount);
    return result;
}

// The card's effect on both sides, as if their present stats had no bounds. Neither side is changed.
SimCardPlayResult MeasureCardEffect(SimCreature& cardPlayer, SimCreature& target, Card* card,
                                    const StatChangeInfo& statPaidInfo) {
    // The change is kept for other targets, so bounds must not cut it: 5 Health lost by a copy
    // that has 3 is to be kept as 5, since the next target may have 9.
    const SimCreatureStats::Unclamped playerUnclamped(cardPlayer.SimCreatureStats());
    const SimCreatureStats::Unclamped targetUnclamped(target.SimCreatureStats());
    const SimLevel playerLevel(cardPlayer.Root(), SimChangeSourceType::CacheCardPlay);
    // On a play on oneself both references are the same copy. One level then takes the whole
    // change and TargetChange stays empty, or the change would be applied twice.
    std::optional<SimLevel> targetLevel;
    if (&target != &cardPlayer) targetLevel.emplace(target.Root(), SimChangeSourceType::CacheCardPlay);

    // The changes must be read while the levels are open. The locals are destroyed only after the
    // returned value is built.
    const CardEffectResult result = SimulateCardEffect(cardPlayer, target, card, statPaidInfo);
    return {result, cardPlayer.Root().GetSimChange(),
            targetLevel ? std::optional(target.Root().GetSimChange()) : std::nullopt};
}

}  // namespace

// Finding plays.

void AIPlanner::CheckCardPlay() {
    const SimPlayer& own = _aiPlayer->SimPlayer();
    for (Card* card : _aiPlayer->Cards()) {
        if (!Common::Contains(own.Cards(), card)) continue;
        for (Creature* creature : BaseGame::Instance()->Creatures()) {
            if (!CanPlay(card, creature)) continue;
            const PlannedCardPlayTarget target{creature->InstanceId(), own.SimCreature().MapPos()};
            auto& plays = _plannedCardsToCreatures[card->InstanceId()];
            // A play is known by its target and by where the player stands, not by where the
            // target stands. A target that moves isn't scored anew.
            if (std::ranges::find(plays, target, &PlannedPlayCardToCreatureDetails::Target) == plays.end())
                plays.push_back(PlanPlayCardToCreature(card, *creature));
        }
    }
}

bool AIPlanner::CanPlay(const Card* card, Creature* target) const {
    static const PlaceCardValidator validator;
    const ValidationContext context =
        PlaceCardValidator::MakeContext(&_aiPlayer->SimPlayer().SimCreature(), card);
    // The first check takes the real creature, the second the place of its copy, which may have
    // moved during the search.
    return ValidationDelegates::CanBePlayedOnCreature(context, target) &&
           validator.IsValid(_aiPlayer->GetSimTarget(*target).MapPos(), context);
}

PlannedPlayCardToCreatureDetails AIPlanner::PlanPlayCardToCreature(Card* card, Creature& target) {
    SimPlayer& own = _aiPlayer->SimPlayer();
    SimCreature& copy = _aiPlayer->GetSimTarget(target);
    // Both scores are read before the card is paid for, so its price counts against the play.
    const float before = own.GetScore(), targetBefore = copy.Root().GetScore();
    const SimLevel level(own, SimChangeSourceType::PreCardPlay);
    std::optional<SimLevel> targetLevel;
    if (&copy != &own.SimCreature()) targetLevel.emplace(copy.Root(), SimChangeSourceType::CardPlay);
    SimPlayCardToCreature(card, copy);

    PlannedPlayCardToCreatureDetails play;
    play.Target = {target.InstanceId(), own.SimCreature().MapPos()};
    play.Score = play.ScoreInfo.PlayerScoreInfo.ScoreChange = own.GetScore() - before;
    if (!targetLevel) return play;
    const float targetChange = copy.Root().GetScore() - targetBefore;
    play.ScoreInfo.TargetScoreInfo = SimScoreInfo{targetChange};
    // If the play costs the player 2 and an enemy loses 5, the score is -2 + 5 = 3. Had a friend
    // lost the 5, it would be -7.
    play.Score += _aiPlayer->IsHostileTo(target) ? -targetChange : targetChange;
    return play;
}

// Choosing among them.

// The cards with a worthwhile play from somewhere on the path. A walk for any other card would find nothing.
std::vector<Card*> AIPlanner::CardsWorthPlayingOn(const PlanningPath& path) const {
    const auto isWorthwhile = [&](const PlannedPlayCardToCreatureDetails& play) {
        return play.Score > 0 && std::ranges::any_of(path.Nodes, [&](const auto& node) {
                   return node->Pos == play.Target.FromPos;
               });
    };
    std::vector<Card*> cards;
    for (const auto& [cardId, plays] : _plannedCardsToCreatures)
        if (Card* card = _aiPlayer->FindCardByInstanceId(cardId);
            card && std::ranges::any_of(plays, isWorthwhile))
            cards.push_back(card);
    return cards;
}

// Since a play was scored, its target may have moved on or the card's price have been spent.
const PlannedPlayCardToCreatureDetails* AIPlanner::FindPlayBetterThan(float score, const Card* card) const {
    const SimPlayer& own = _aiPlayer->SimPlayer();
    if (!Common::Contains(own.Cards(), card)) return nullptr;
    const PlannedPlayCardToCreatureDetails* best = nullptr;
    // The card must have an entry here, as those from CardsWorthPlayingOn do. The returned pointer
    // leads into this list and doesn't outlast a change to it.
    for (const PlannedPlayCardToCreatureDetails& play : *_plannedCardsToCreatures.Find(card->InstanceId())) {
        // Only a strictly higher score replaces the best, so the earlier of two equal plays stays.
        // From a score of 2, possible plays worth 3, 3 and 5 give the first 3, then the 5.
        if (play.Target.FromPos != own.SimCreature().MapPos() || play.Score <= (best ? best->Score : score))
            continue;
        if (CanPlay(card, BaseGame::Instance()->GetCreatureByInstanceId(play.Target.CreatureInstanceId)))
            best = &play;
    }
    return best;
}

// Cards played on copies.

void AIPlanner::SimPlayCardToCreature(Card* card, SimCreature& target) {
    SimPlayer& own = _aiPlayer->SimPlayer();
    const CardCost::Payment payment = card->Cost().Apply(&own, card);
    own.OnPlayCard(card);
    SimOrUseCachedCardEffectResult(own.SimCreature(), target, card, payment.StatPaidInfo);
    // Once removed, the card fails the checks of the copy's hand in CheckCardPlay and
    // FindPlayBetterThan, so one line of play can't use it twice.
    own.RemoveCard(card);
}

// The first play of a card on oneself, and the first on somebody else, stand for all later ones.
CardEffectResult AIPlanner::SimOrUseCachedCardEffectResult(SimCreature& cardPlayer, SimCreature& target,
                                                           Card* card, const StatChangeInfo& statPaidInfo) {
    if (card->IsNotCacheable()) return SimulateCardEffect(cardPlayer, target, card, statPaidInfo);
    KeptCardResults& results =
        &cardPlayer == &target ? _cachedCardPlayToSelfResults : _cachedCardPlayToOthersResults;
    if (!results.Contains(card->AssetId))
        results.Add(card->AssetId, MeasureCardEffect(cardPlayer, target, card, statPaidInfo));

    const SimCardPlayResult& kept = *results.Find(card->AssetId);
    // Measuring leaves the copies as they were, so the first play must apply the kept change too,
    // just like later ones.
    cardPlayer.Root().ApplySimChangeToCurrentChange(kept.PlayerChange, cardPlayer.GetTile());
    if (kept.TargetChange) target.Root().ApplySimChangeToCurrentChange(*kept.TargetChange, target.GetTile());
    // Death depends on the Health of this target, not of the one measured, so it is checked
    // afresh.
    return target.SimCreatureStats().IsDead() ? CardEffectResult::TargetDied : kept.Result;
}

CardEffectResult AIPlanner::SimTakePerilEffect(const PerilChallenge& perilChallenge) {
    const Peril& peril = *perilChallenge.Peril();
    SimCreature& own = _aiPlayer->SimPlayer().SimCreature();
    // A peril without an owner counts as played by the player's copy on itself, and so uses the
    // results for plays on oneself.
    SimCreature& owner = peril.Owner() ? _aiPlayer->GetSimInitiator(*peril.Owner()) : own;
    std::optional<SimLevel> ownerLevel;
    if (&owner != &own) ownerLevel.emplace(owner.Root(), SimChangeSourceType::Peril);
    // The kept result takes no account of the stats paid or the fail amount; only a card that
    // can't be cached gets them.
    if (!peril.Card()->IsNotCacheable()) return SimOrUseCachedCardEffectResult(owner, own, peril.Card(), {});
    return SimulateCardEffect(owner, own, peril.Card(), peril.StatPaidInfo(),
                              perilChallenge.CalculateFailAmount());
}

void AIPlanner::SimCardPlayedOnUs(Card* card, const Player& cardPlayer) {
    SimCreature& source = _aiPlayer->GetSimInitiator(cardPlayer);
    // This level covers the card's player alone. What the card does to our own copy lands on the
    // level that the caller has open.
    const SimLevel level(source.Root(), SimChangeSourceType::CardPlay);
    const CardCost::Payment payment = card->Cost().Apply(source.BaseHero()->BasePlayer(), card);
    SimOrUseCachedCardEffectResult(source, _aiPlayer->SimPlayer().SimCreature(), card, payment.StatPaidInfo);
}

void AIPlanner::PlayCardToTile(const Card* card, const Tile* tile) {
    if (card->Action() == CardAction::Peril && !tile->HasPeril())
        _aiPlayer->SimPlayer().OnPlayCardAsPeril(card);
    if (card->Action() == CardAction::Instant) _aiPlayer->SimPlayer().OnPlayCard(card);
}

void AIPlanner::ForgetKeptResults() {
    // The scored plays in _plannedCardsToCreatures are left in place.
    _currentPlanningPaths.clear();
    _cachedCardPlayToSelfResults.Clear();
    _cachedCardPlayToOthersResults.Clear();
}

}  // namespace Veskaran::QuorvelEngine
