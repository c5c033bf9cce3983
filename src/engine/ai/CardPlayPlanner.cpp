/*
 * Turns a computer player's hand into play requests. The run for the hero itself draws its cards
 * one by one, whereas the other three runs collect weighted targets and usable cards and leave the
 * pairing to PlayCardsToTargets. There a target is drawn by weight, and the first card that suits
 * it is sent off. Weights come from relation scores with the sign turned, so hostility attracts
 * and friendship drops a target. The filters build on each other: price, placement, whether the
 * card helps or harms its target, and whether its effect would do anything there. Draws come from
 * the game's shared generator, so their order affects later ones.
 */
#include "engine/ai/CardPlayPlanner.h"

#include <algorithm>
#include <cmath>

#include "common/core/OrderedMap.h"
#include "engine/ai/OldAIPlayer.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardPlayValidators.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"
#include "engine/cards/ValidationDelegates.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/effects/kinds/HeroPowerStatuses.h"
#include "engine/effects/kinds/RotStatuses.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"

namespace Veskaran::QuorvelEngine {

namespace {

// With so many heroes in sight there is always somebody to play on.
constexpr float HeroesForCertainPlay = 3;

Random& GameplayRandom() { return BaseGame::Instance()->GameplayRandom(); }

// At least 1, because callers divide by the result and two creatures may share a tile.
float DistanceBetween(const Creature& a, const Creature& b) {
    return float(std::max(1, Pos::HexDistance(a.MapPos(), b.MapPos())));
}

// One kind of card accepts settlements with or without an owner, the other needs an owner. Who the
// owner is doesn't matter here, as the target weights deal with that.
bool IsForSettlement(const Card* card, bool isOwned) {
    const AICardEffectValidator validator = card->AIEffectValidator();
    return validator == AICardEffectValidator::HostileOrNeutralSettlement ||
           (validator == AICardEffectValidator::HostileSettlement && isOwned);
}

bool CanPlace(const Card* card, Pos pos, const ValidationContext& context) {
    static const PlaceCardValidator validator;
    return card && validator.IsValid(pos, context);
}

}  // namespace

const Creature& CardPlayPlanner::Creature() const { return *_player.Creature(); }

// Goes through the hand in random order and may send several plays in one run; the card returned
// is the last of them. A devoured card ends the run at once.
Card* CardPlayPlanner::RunForSelf() {
    std::vector<Card*> cards = _player.Cards();
    Card* played = nullptr;
    while (!cards.empty()) {
        const auto picked = cards.begin() + GameplayRandom().Next(0, int(cards.size()));
        Card* card = *picked;
        // Taken from a local copy, so each card is tried at most once and the loop ends even if
        // none can be played.
        cards.erase(picked);
        // A card that depends on the situation isn't added to a play that changes it.
        const bool dependsOnSituation = card->AIBeneficialValidator() != AIBeneficialValidator::None;
        // A card with a situation check passes only while nothing has been played, and its benefit
        // is judged later in IsBeneficialForTarget. Other cards must be beneficial by themselves,
        // and may still follow a play.
        if (card->GoesIntoSlot() || (dependsOnSituation ? played != nullptr : !card->Beneficial())) continue;
        const bool isForCauldron =
            card->Type() == CardType::Spell && Creature().HasActiveStatus(SpecialStatusType::CauldronCrone);
        if (isForCauldron) {
            // Spells of such a hero are only ever devoured in this run. If that is refused, the
            // spell isn't tried as an ordinary play.
            if (TryDevour(card)) return card;
        } else if (TryPlayOnSelf(card)) {
            played = card;
        }
    }
    return played;
}

bool CardPlayPlanner::TryDevour(const Card* card) const {
    // Symbols that are already brewed rule out another meal. A spell that could be paid for is
    // spared about half the time, while one that fails ValidateCard is devoured whenever the magic
    // for it is there.
    const bool hasBrewed = !Creature().BaseHero()->CauldronCrone()->BrewedSymbols().empty();
    if (hasBrewed || (ValidateCard(*card) && GameplayRandom().Value() <= 0.5f) ||
        !Creature().CreatureStats()->CanAfford(CreatureStatsType::Magic, CauldronCrone::DevourMagicCost))
        return false;
    NetworkGameEvents::PlayerDevourCardRequest::SendPeer(_player.Info().Id, card->InstanceId());
    return true;
}

bool CardPlayPlanner::TryPlayOnSelf(const Card* card) const {
    if (_player.HasDoNotUseCard(card->AssetId)) return false;
    const ValidationContext context = PlaceCardValidator::MakeContext(&Creature(), card);
    // Passing true means that the hero counts as his own friend, so only a card that benefits him
    // gets through.
    if (!ValidationDelegates::CanBePlayedOnHero(context) || !CanPlace(card, Creature().MapPos(), context) ||
        !ValidateCard(*card) || !ShouldPlayOnCreature(*card, Creature(), true))
        return false;
    NetworkGameEvents::PlayerPlayCardOnCreatureRequest::SendPeer(_player.Info().Id, card->InstanceId(),
                                                                 Creature().InstanceId());
    return true;
}

Card* CardPlayPlanner::RunForCreatures() {
    Targets targets;
    float heroCount = 0;
    for (const QuorvelEngine::Creature* other : BaseGame::Instance()->Creatures()) {
        const bool isInCastle = other->Hero() && other->Hero()->InCastle();
        // Creatures out of sight and heroes in the castle are no targets, nor do they raise the
        // chance of a play.
        if (other == &Creature() || isInCastle || !other->IsCurrentlyVisibleTo(&Creature())) continue;
        const float distance = DistanceBetween(*other, Creature());
        // Distance weakens a target by its square root only: a relation of -4 gives 4 at distance
        // 1 and 2 at distance 4. A positive relation gives a negative weight, which is sorted out
        // later.
        targets.push_back({other->MapPos(), -_player.GetRelationScore(*other) / std::sqrt(distance)});
        heroCount += OldAIPlayer::IsAboutToWin(*other) ? HeroesForCertainPlay : float(other->IsHero());
    }
    // One ordinary hero in sight lets about a third of the runs through, two let two thirds
    // through. Someone about to win counts as 3 and so opens the way alone.
    if (GameplayRandom().Value() * HeroesForCertainPlay > heroCount) return nullptr;
    return PlayCardsToTargets(FindCandidates(false), std::move(targets), false);
}

Card* CardPlayPlanner::RunForSettlements() {
    Targets targets;
    for (const Tile* settlement : BaseGame::Instance()->TileManager()->TilesByType(TileType::Settlement)) {
        const Hero* owner = settlement->SettlementOwner();
        if (owner == _player.Hero()) continue;
        // A settlement without an owner weighs 1. An owned one weighs as much as its owner is
        // disliked, so those of friends drop out.
        targets.push_back({settlement->MapPos(), owner ? -_player.GetRelationScore(*owner->Creature()) : 1});
    }
    GameplayRandom().Shuffle(targets);
    return PlayCardsToTargets(FindCandidates(true), std::move(targets), true);
}

Card* CardPlayPlanner::RunForIntercepts() {
    const std::vector<Card*> cards = FindCandidates(false);
    // Checked first, since planning every walker's route would be wasted without a card to lay.
    if (cards.empty()) return nullptr;
    Common::OrderedMap<Pos, float> weights;
    for (Player* player : BaseGame::Instance()->Players()) {
        OldAIPlayer* walker = ToOldAIPlayer(player);
        // Players that aren't computer players have no planner to ask, so their routes aren't
        // considered.
        if (!walker || !walker->Creature()->IsCurrentlyVisibleTo(&Creature())) continue;
        // The own route counts with -1, so tiles that the hero wants for himself lose weight even
        // if an enemy passes there. For others, distance counts in full here, not by its root.
        const float interest = walker == &_player ? -1
                                                  : -_player.GetRelationScore(*walker->Creature()) /
                                                        DistanceBetween(*walker->Creature(), Creature());
        // Path must run before GetBestScore, which reads the scores that this planning leaves
        // behind. It also changes the walker's planner, by noting his position as visited and
        // dropping a goal that he has reached.
        for (const Pos pos : walker->MovementPlanner().Path())
            weights[pos] += interest * walker->MovementPlanner().GetBestScore(pos);
    }
    Targets targets;
    // Weights of crossing routes have been added up by now. An enemy's interest of 2 in a tile
    // scored 3 gives 6, and an own score of 2 there brings it down to 4.
    for (const auto& [pos, weight] : weights)
        if (!BaseGame::Instance()->TileManager()->IsOccupied(pos)) targets.push_back({pos, weight});
    GameplayRandom().Shuffle(targets);
    return PlayCardsToTargets(cards, std::move(targets), false);
}

// Tries targets until one play is sent, and returns null when no pair fits. The targets are passed
// by value because they are used up on the way.
Card* CardPlayPlanner::PlayCardsToTargets(const std::vector<Card*>& cards, Targets targets,
                                          bool toSettlements) {
    // Weights must be positive for the draw below. Written this way round, the test removes a
    // weight that is not a number as well.
    std::erase_if(targets, [](const Target& target) { return !(target.Weight > 0); });
    float sum = 0;
    for (const Target& target : targets) sum += target.Weight;
    while (!targets.empty()) {
        float drawn = GameplayRandom().Value() * sum;
        // The draw is reduced by each weight until it is used up. With weights 3 and 1, a draw of
        // 2 falls to -1 at the first target, and a draw of 3.5 passes it and ends at the second.
        const auto chosen = std::ranges::find_if(
            targets, [&drawn](const Target& target) { return (drawn -= target.Weight) <= 0; });
        // Rounding may leave a trace of the draw after the last weight. The run then ends without
        // a play.
        if (chosen == targets.end()) return nullptr;
        const Target target = *chosen;
        targets.erase(chosen);
        // Keeps the sum in step with the targets that are left, so the next draw stays in
        // proportion.
        sum -= target.Weight;

        const Tile* tile = BaseGame::Instance()->TileManager()->GetTile(target.Position);
        // The cards come shuffled, so the first that fits is a random choice among those that do.
        for (Card* card : cards)
            if ((!toSettlements || IsForSettlement(card, tile->SettlementOwner())) &&
                TryPlay(card, target.Position))
                return card;
    }
    return nullptr;
}

std::vector<Card*> CardPlayPlanner::FindCandidates(bool toSettlements) const {
    std::vector<Card*> cards = _player.Cards();
    GameplayRandom().Shuffle(cards);
    // Asking with an owner keeps both kinds of settlement cards. Whether the tile really has one
    // is checked for each target in PlayCardsToTargets.
    std::erase_if(cards, [&](const Card* card) {
        return _player.HasDoNotUseCard(card->AssetId) || card->GoesIntoSlot() ||
               (toSettlements && !IsForSettlement(card, true)) || !card->CanAfford(Creature().BaseHero()) ||
               !ValidateCard(*card);
    });
    return cards;
}

// On the creature that stands there, or else on the tile.
bool CardPlayPlanner::TryPlay(const Card* card, Pos pos) const {
    const Tile* tile = BaseGame::Instance()->TileManager()->GetTile(pos);
    const QuorvelEngine::Creature* target = tile->GetCreature();
    const ValidationContext context = PlaceCardValidator::MakeContext(&Creature(), card);
    // Where a creature stands, it has to accept the card in addition to the tile.
    if ((target && !ValidationDelegates::CanBePlayedOnCreature(context, target)) ||
        !CanPlace(card, pos, context))
        return false;

    const PlayerId seat = _player.Info().Id;
    if (target) {
        // The relation must exceed the threshold, so a creature exactly at it is treated as
        // hostile and gets harmful cards.
        const bool isFriendly =
            _player.GetRelationScore(*target) > _player.AIConfig().BeneficialCardThreshold;
        if (!ShouldPlayOnCreature(*card, *target, isFriendly)) return false;
        NetworkGameEvents::PlayerPlayCardOnCreatureRequest::SendPeer(seat, card->InstanceId(),
                                                                     target->InstanceId());
    } else if (card->Action() == CardAction::Peril && !tile->HasPeril()) {
        // A peril card on a tile that already has a peril reaches the last branch and is refused,
        // since its action isn't Instant.
        NetworkGameEvents::PlayerPlayCardAsPerilRequest::SendPeer(seat, card->InstanceId(), pos);
    } else if (card->Action() == CardAction::Instant && ShouldPlayOnTile(*card, *tile)) {
        NetworkGameEvents::PlayerPlayCardOnTileRequest::SendPeer(seat, card->InstanceId(), pos);
    } else {
        return false;
    }
    return true;
}

// Whether the price buys anything, and can be paid without ruin in the ways that only some heroes have.
bool CardPlayPlanner::ValidateCard(const Card& card) const {
    const CreatureStats& stats = *Creature().CreatureStats();
    const CardCost& cost = card.Cost();
    // A card that consumes all of a stat does nothing when there is none of it, although its price
    // could be paid.
    if (cost.Type == CardCostType::ConsumeAll && stats.GetStat(cost.StatsType) == 0) return false;
    if (cost.StatsType == CreatureStatsType::Magic &&
        Creature().StatusEffectManager()->DoesGrantSimplePersistentEffect(
            SimplePersistentEffectType::BloodCasting))
        return stats.Magic() >= cost.Value || stats.Magic() + stats.Health() - 2 >= cost.Value;
    // In a stone circle, Rot may also cost a heart for each point that was there before.
    const int hearts = cost.StatsType == CreatureStatsType::Rot ? HealthForRot(Creature(), cost.Value) : 0;
    // Prices in other stats leave hearts at 0 and pass while the creature is alive. A Rot price of
    // 2 is accepted at 2 hearts with health 3, but refused at 3 hearts or with health 2.
    return hearts <= cost.Value && hearts < stats.Health();
}

bool CardPlayPlanner::ShouldPlayOnCreature(const Card& card, const QuorvelEngine::Creature& targetCreature,
                                           bool isFriendly) const {
    // Helpful cards go to friends and harmful ones to enemies, so both answers have to agree. This
    // comes first, and the effect is looked at only for a card that matches.
    return IsBeneficialForTarget(card, targetCreature) == isFriendly &&
           DoesEffectMakeSense(card, targetCreature);
}

bool CardPlayPlanner::DoesEffectMakeSense(const Card& card, const QuorvelEngine::Creature& target) const {
    const CreatureStats& stats = *target.CreatureStats();
    const BaseGame* game = BaseGame::Instance();
    const auto hasBounty = [&target] { return target.HasActiveStatus(SpecialStatusType::Bounty); };
    // Asks whether the target has what the card would take, heal or change. Cards with a validator
    // not listed here pass.
    switch (card.AIEffectValidator()) {
        case AICardEffectValidator::ItemsEquipped: return !target.EquippedItems().empty();
        case AICardEffectValidator::CardsInHand:
            return target.Hero() && target.Hero()->Player() && target.Hero()->Player()->HasCards();
        case AICardEffectValidator::HasMagic: return stats.Magic() > 0;
        case AICardEffectValidator::IsWounded: return stats.Health() < stats.Body();
        case AICardEffectValidator::HasRot: return stats.Rot() > 0;
        case AICardEffectValidator::OwnsSettlements:
            return std::ranges::any_of(game->TileManager()->OwnedSettlements(), [&target](const Tile* tile) {
                return tile->SettlementOwner() == target.Hero();
            });
        case AICardEffectValidator::HasGold: return stats.Gold() > 0;
        case AICardEffectValidator::HasFollowers: return !target.EquippedFollowers().empty();
        case AICardEffectValidator::HasPrestige: return stats.Prestige() > 0;
        case AICardEffectValidator::HasSpiritStones: return stats.SpiritStones() > 0;
        case AICardEffectValidator::IsPrestigeLeader:
            return game->PrestigeLeader() && game->PrestigeLeader()->Creature() == &target;
        case AICardEffectValidator::IsCorrupted: return target.HasActiveStatus(SpecialStatusType::Corrupted);
        case AICardEffectValidator::NotCorrupted:
            return !target.HasActiveStatus(SpecialStatusType::Corrupted);
        case AICardEffectValidator::LeastPrestige:
            // A tie for the lowest prestige is enough, and comparing the target with itself does
            // no harm.
            return std::ranges::all_of(game->Heroes(), [&stats](const Hero* hero) {
                return hero->Creature()->CreatureStats()->Prestige() >= stats.Prestige();
            });
        case AICardEffectValidator::HasBounty: return hasBounty();
        case AICardEffectValidator::NoBounty: return target.IsHero() && !hasBounty();
        case AICardEffectValidator::HighHealth:
            // The healthier the target, the likelier the play: with body 4, health 1 passes about
            // a quarter of the time, and full health nearly always.
            return GameplayRandom().Value() * float(stats.Body()) > float(stats.Body() - stats.Health());
        case AICardEffectValidator::NearbyThreat: return IsThreat(target);
        case AICardEffectValidator::NotPoorest:
            // Strictly less gold is required, so nobody qualifies when all heroes have the same
            // amount.
            return std::ranges::any_of(game->Heroes(), [&stats](const Hero* hero) {
                return hero->Creature()->CreatureStats()->Gold() < stats.Gold();
            });
        default: return true;
    }
}

bool CardPlayPlanner::IsThreat(const QuorvelEngine::Creature& creature) const {
    // Near enough to be reached with the action points the creature has now. A fight that isn't
    // expected to be won counts as a threat, even if it would be even.
    return creature.CreatureStats()->ActionPoints() >=
               Pos::HexDistance(creature.MapPos(), Creature().MapPos()) &&
           !_player.EstimateBattleInformation(creature).EstimateWinBattle();
}

bool CardPlayPlanner::IsBeneficialForTarget(const Card& card, const QuorvelEngine::Creature& targetCreature) {
    const BaseGame* game = BaseGame::Instance();
    const CreatureStats& stats = *targetCreature.CreatureStats();
    // Null for creatures that aren't heroes and for heroes without a computer player, which is why
    // each use below checks it first.
    const OldAIPlayer* player =
        targetCreature.Hero() ? ToOldAIPlayer(targetCreature.Hero()->Player()) : nullptr;
    // A player with no known strategy counts as wanting Rot once he has as much as the King.
    const auto isOnRotPath = [&] {
        // Without a King, such a target is never on the Rot path, so NotRotPath cards count as
        // beneficial for it.
        return player ? player->MetaStrategy() == VictoryType::Rot
                      : game->King() && stats.Rot() >= game->King()->CreatureStats()->Rot();
    };
    switch (card.AIBeneficialValidator()) {
        // The test looks at present health, so a wounded creature with 1 heart fails it whatever
        // its body.
        case AIBeneficialValidator::MoreThanOneBody: return stats.Health() > 1;
        case AIBeneficialValidator::RotPath: return isOnRotPath();
        case AIBeneficialValidator::NotRotPath: return !isOnRotPath();
        case AIBeneficialValidator::Corrupted:
            return targetCreature.HasActiveStatus(SpecialStatusType::Corrupted);
        case AIBeneficialValidator::PlagueBearers:
            // The card kills the own hero, which costs a player nothing where the turn is over.
            return isOnRotPath() && stats.Health() < 3 &&
                   (!player || !player->IsOnTurn() || stats.ActionPoints() == 0);
        default: return card.Beneficial();
    }
}

// Teleports bring the hero nearer to the goal, alive.
bool CardPlayPlanner::ShouldPlayOnTile(const Card& card, const Tile& tile) const {
    // Only teleports are judged by their destination; any other card passes.
    if (card.AIEffectValidator() != AICardEffectValidator::Teleport) return true;
    const Pos goal = _player.MovementPlanner().MetaGoal();
    // An equal distance isn't enough, and neither is damage that takes the last heart: 3 damage at
    // health 3 is refused.
    return Pos::HexDistance(tile.MapPos(), goal) < Pos::HexDistance(Creature().MapPos(), goal) &&
           _player.EstimateEnterDamage(tile) < Creature().CreatureStats()->Health();
}

}  // namespace Veskaran::QuorvelEngine
