/*
 * Settles the choices of card effects in advance and stores them in records: positions, cards,
 * players, or a seed for later draws. There are separate paths for effects on a creature, on a
 * tile and on the creature that equips a card. Records follow the order of the card's effects, and
 * a peril may append more behind them; OwnEffectsOf relies on that order to match records with
 * effects by index. ChangeByCard and HealthForPeril instead estimate what a card would do, and
 * draw nothing.
 */
#include <algorithm>
#include <utility>

#include "common/core/Random.h"
#include "common/util/ListExtensions.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/ConsumableCardEffects.h"
#include "engine/cards/DeckManager.h"
#include "engine/cards/EquippableCardEffects.h"
#include "engine/cards/TileCardEffects.h"
#include "engine/combat/Peril.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/BasePlayer.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Bane.h"
#include "engine/creatures/BaseHero.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/StepPrice.h"
#include "engine/creatures/stats/BaseCreatureStats.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/StatusEffectManager.h"

// Every peer makes the same choices here, from the same generator. The order of the draws is part of the
// rules.
namespace Veskaran::QuorvelEngine {

namespace {

bool HasEffect(const std::vector<PrecalculatedEffect>& records, std::initializer_list<CardEffectType> types) {
    return std::ranges::any_of(records, [&](const PrecalculatedEffect& record) {
        return Common::Contains(types, record.CardEffect.Type);
    });
}

PrecalculatedEffect RecordOf(const CardEffect& cardEffect) {
    PrecalculatedEffect record;
    // A copy, because the record may change the kind while the definition is shared by all copies
    // of the card.
    record.CardEffect = cardEffect;
    return record;
}

// The played card is left out, so that its own effect can't choose it. The hand is a copy, so the
// erase doesn't touch the player's cards; a creature without a hero has none.
std::vector<Card*> OtherCardsInHand(const BaseCreature* creature, const Card* playedCard) {
    const BaseHero* hero = creature->BaseHero();
    std::vector<Card*> hand = hero ? hero->BasePlayer()->Cards() : std::vector<Card*>();
    std::erase(hand, playedCard);
    return hand;
}

PlayerId ChoosePoorestPlayer(Random& random) {
    const auto goldOf = [](const Player* player) {
        return player->BaseCreature()->BaseCreatureStats()->Gold();
    };
    // Ties are settled by the generator: with 3, 1 and 1 Gold, one of the last two is drawn.
    const Player* poorest = random.Pick(Common::AllWithLeast(BaseGame::Instance()->Players(), goldOf));
    return poorest ? poorest->Info().Id : PlayerId::Invalid;
}

// A bane is left alone during its own turn, an encounter on its tile or a movement that has
// reserved the tile. One that hasn't spawned or has no tile can't be called either.
bool CanBeCalledAway(const Bane* bane) {
    const Tile* tile = bane->GetTile();
    return bane->TurnState() == TurnState::OffTurn && bane->IsIdle() && bane->Spawned() && tile &&
           !tile->ActiveTileEncounter() && !tile->ReservedForActiveMovement();
}

std::vector<GameDatabaseAssetId> ChooseGrantedCards(const CardEffect& effect, Random& random) {
    const auto* pool = BaseGame::Instance()->DeckManager()->RandomGrantedCardCategoryDictionary().Find(
        effect.GrantedCardCategory);
    std::vector<GameDatabaseAssetId> chosen;
    if (!pool || pool->empty()) return chosen;
    // Drawn with replacement, so the same card may be granted twice. A category without cards
    // returns earlier and uses no draw.
    for (int i = 0; i < effect.GrantedCardCount; ++i) chosen.push_back(random.Pick(*pool));
    return chosen;
}

}  // namespace

// Puts the card's authored effects back into the records and keeps the choices made for them.
// Record i belongs to effect i, so the order must not change.
std::vector<PrecalculatedEffect> OwnEffectsOf(const Card* card, std::vector<PrecalculatedEffect> choices) {
    const std::vector<CardEffect>& effects = card->Effects();
    // Records added behind the card's own effects are cut off: two effects and three records leave
    // two.
    choices.resize(effects.size());
    for (size_t i = 0; i < effects.size(); ++i) {
        // A record with a failed requirement stays as it is, so its effect isn't brought back.
        if (choices[i].FailedRequirementType != CardEffectRequirementType::None) continue;
        // Fetches the recorded kind while the authored effect takes its place. Of that record's
        // kind, just the turn from ForcedRetreat into Rout is kept, since it was a result of the
        // choice.
        const CardEffectType chosen = std::exchange(choices[i].CardEffect, effects[i]).Type;
        if (effects[i].Type == CardEffectType::ForcedRetreat && chosen == CardEffectType::Rout)
            choices[i].CardEffect.Type = chosen;
    }
    return choices;
}

// On a creature.

std::vector<PrecalculatedEffect> ConsumableCardEffects::PrecalculateCardEffects(const Card* card,
                                                                                bool isPeril,
                                                                                Random& random) const {
    std::vector<PrecalculatedEffect> records;
    for (const CardEffect& effect : card->Effects()) {
        // Judged against the creature as it is before any of these effects is applied. An unmet
        // requirement still gets a record, which keeps the indices in step, but it uses no draw.
        if (MeetsRequirement(*_creature, effect))
            records.push_back(CreatePrecalculatedEffect(effect, card, isPeril, random));
        else
            records.emplace_back().FailedRequirementType = effect.RequirementDelegateType;
    }
    return records;
}

bool MeetsRequirement(const BaseCreature& target, const CardEffect& effect) {
    switch (effect.RequirementDelegateType) {
        case CardEffectRequirementType::StatThreshold:
            return effect.StatThresholdRequirement && effect.StatThresholdRequirement->IsMet(target);
        case CardEffectRequirementType::NotSanctified: {
            const Tile* tile = target.GetTile();
            // A creature without a tile can't stand on sanctified ground, so it meets the
            // requirement.
            return !tile || !tile->GetSanctifiedWards();
        }
        default: return true;
    }
}

// Unlike Card::GetInstantStatChange, this skips effects that the target doesn't qualify for: -2
// and an unmet -3 give -2.
int ChangeByCard(const BaseCreature& target, const Card& card, CreatureStatsType stat) {
    int change = 0;
    for (const CardEffect& effect : card.Effects())
        if (effect.InstantStatsType == stat && MeetsRequirement(target, effect))
            change += effect.InstantStatsChangeAmount;
    return change;
}

PrecalculatedEffect ConsumableCardEffects::CreatePrecalculatedEffect(const CardEffect& cardEffect,
                                                                     const Card* card, bool isPeril,
                                                                     Random& random) const {
    PrecalculatedEffect record = RecordOf(cardEffect);
    const int cardsToLose = cardEffect.CardsToLose;
    // Kinds that need no choice fall through to the default and keep a plain copy of the effect.
    // Adding a draw to one of them moves the results of the draws that follow.
    switch (cardEffect.Type) {
        // The seed is recorded in place of a choice, so that later draws can be repeated from the
        // record.
        case CardEffectType::PactEffect: record.RandomSeed = random.NextInt(); break;
        case CardEffectType::ForcedRetreat:
            record.MapPositions = ChooseRetreatPositions(isPeril, random);
            // With nowhere to retreat, the effect becomes a Rout. The change is made in the
            // record, where OwnEffectsOf recognises it.
            if (record.MapPositions->empty()) record.CardEffect.Type = CardEffectType::Rout;
            break;
        case CardEffectType::ForcedTeleport:
            record.MapPositions = {ChooseTeleportPosition(cardEffect, random)};
            break;
        case CardEffectType::LoseCards:
        case CardEffectType::StealCards:
            // Cards chosen from the hand are reserved, so that they aren't used while the effect
            // is on its way. A creature for which IsSim holds leaves that flag alone.
            record.CardInstanceIds =
                GetRandomCardIds(random, OtherCardsInHand(_creature, card), cardsToLose, !_creature->IsSim());
            break;
        case CardEffectType::LoseEquippedFollowers:
            // Equipped cards are chosen without being reserved.
            record.CardInstanceIds =
                GetRandomCardIds(random, _creature->EquippedFollowers(), cardsToLose, false);
            break;
        case CardEffectType::LoseEquippedItems:
        case CardEffectType::StealEquippedItems:
            record.CardInstanceIds = GetRandomCardIds(random, _creature->EquippedItems(), cardsToLose, false);
            break;
        case CardEffectType::StealEquippedFollowers:
            record.CardInstanceIds = ChooseFollowersToSteal(cardsToLose, random);
            break;
        case CardEffectType::GrantTemporaryCards:
            record.AssetIds = ChooseGrantedCards(cardEffect, random);
            break;
        case CardEffectType::MerryThieves: record.PlayerIds = {ChoosePoorestPlayer(random)}; break;
        default: break;
    }
    return record;
}

// A failed peril pushes the creature back the way it came, unless it came from the palace.
std::vector<Pos> ConsumableCardEffects::ChooseRetreatPositions(bool isPeril, Random& random) const {
    const TileManager* tileManager = BaseGame::Instance()->TileManager();
    // Outside a peril there is no way back to prefer, and InvalidPos is passed in its place.
    const Tile* lastTile = isPeril ? tileManager->GetTile(_creature->LastPos()) : nullptr;
    const bool wayBack = lastTile && lastTile->Category() != TileCategory::Palace;
    std::vector<Pos> positions =
        _creature->GetBestMatchRetreatPositions(tileManager->GetAdjacentPositions(_creature->MapPos()),
                                                wayBack ? _creature->LastPos() : Pos::InvalidPos);
    // The whole list is recorded in its shuffled order, not just one position.
    random.Shuffle(positions);
    return positions;
}

// Without a free tile of the kind the creature stays where it is.
Pos ConsumableCardEffects::ChooseTeleportPosition(const CardEffect& effect, Random& random) const {
    const TileManager* tileManager = BaseGame::Instance()->TileManager();
    const Pos origin = _creature->MapPos();
    const Tile* tile =
        effect.ForcedTeleportTargetType == ForcedTeleportTargetType::Furthest
            ? tileManager->GetFurthestTileOfType(effect.ForcedTeleportTileType, origin, random, true)
            : tileManager->GetClosestTileOfType(effect.ForcedTeleportTileType, origin, random, true);
    return tile ? tile->MapPos() : origin;
}

// A fickle follower goes first.
std::vector<InstanceId> ConsumableCardEffects::ChooseFollowersToSteal(int count, Random& random) const {
    std::vector<InstanceId> chosen;
    std::vector<Card*> candidates = _creature->EquippedFollowers();
    StatusEffect* fickle = nullptr;
    // The call also hands out the effect that makes a follower fickle. If that effect has no card,
    // the choice is left to the draw below.
    if (_creature->StatusEffectManager()->DoesGrantSimplePersistentEffect(SimplePersistentEffectType::Fickle,
                                                                          fickle) &&
        fickle->Card()) {
        chosen.push_back(fickle->Card()->InstanceId());
        // Taken out of the candidates, so that the same follower can't be drawn a second time.
        std::erase(candidates, fickle->Card());
    }
    // The fickle follower counts towards the number: of two to steal, one is left to draw.
    const std::vector<InstanceId> others =
        GetRandomCardIds(random, std::move(candidates), count - int(chosen.size()), false);
    chosen.insert(chosen.end(), others.begin(), others.end());
    return chosen;
}

std::vector<InstanceId> ConsumableCardEffects::GetRandomCardIds(Random& random,
                                                                std::vector<Card*> targetCards, int count,
                                                                bool reserveForNetworkEvent) {
    std::vector<InstanceId> chosen;
    // Ends early when the cards run out: asking for three of two cards gives two ids.
    for (int i = 0; i < count && !targetCards.empty(); ++i) {
        Card* card = random.Pick(targetCards);
        // Removed after the draw, so no card is chosen twice.
        std::erase(targetCards, card);
        if (reserveForNetworkEvent) card->SetReservedForNetworkEvent(true);
        chosen.push_back(card->InstanceId());
    }
    return chosen;
}

std::vector<PrecalculatedEffect> ConsumableCardEffects::PrecalculatePerilEffects(const Peril* peril,
                                                                                 Random& random) const {
    using enum CardEffectType;
    // The card's own records come first, and those of the status effects go behind them, so the
    // indices of the card's effects stay valid.
    std::vector<PrecalculatedEffect> records = PrecalculateCardEffects(peril->Card(), true, random);
    // Added effects have no requirement and go straight to their record, but they make their draws
    // like the card's own.
    const auto addEffect = [&](CardEffectType type) {
        CardEffect effect;
        effect.Type = type;
        records.push_back(CreatePrecalculatedEffect(effect, peril->Card(), true, random));
    };
    // A record whose requirement failed has the kind None. A retreat that the creature didn't
    // qualify for therefore doesn't count as present, and another one is added.
    const StatusEffectManager* effects = peril->StatusEffectManager();
    // The creature can't stay on a peril that does.
    if (effects->DoesGrantSimplePersistentEffect(SimplePersistentEffectType::PersistentPeril) &&
        !HasEffect(records, {ForcedRetreat, ForcedTeleport}))
        addEffect(ForcedRetreat);
    // The check keeps a card that already has this effect from getting a second record of it.
    if (effects->DoesGrantSimplePersistentEffect(SimplePersistentEffectType::FailedPerilDamage) &&
        !HasEffect(records, {DamagePerFailedPerilSymbol}))
        addEffect(DamagePerFailedPerilSymbol);
    return records;
}

// Estimates the Health that failing the peril may cost. The hero's own peril is judged by its real
// card; for another's, the worst peril card in the list is assumed, so the estimate doesn't give
// away which card lies there.
int HealthForPeril(const Creature& hero, const Peril& peril) {
    const auto damageOf = [&](const Card* card) {
        return -ChangeByCard(hero, *card, CreatureStatsType::Health);
    };
    // Starting at 0 keeps healing cards from lowering the worst case: changes of -1, -3 and +2
    // give 3. For his own card the value may be negative if it heals.
    int damage = 0;
    if (peril.Owner() == hero.Hero()->Player())
        damage = damageOf(peril.Card());
    else
        for (const Card* card : BaseGame::Instance()->DeckManager()->CardList())
            if (!card->PerilSymbols().empty()) damage = std::max(damage, damageOf(card));
    // Assumes that all symbols are missed, so a peril with four of them adds 4.
    const bool takesMoreForMisses = peril.StatusEffectManager()->DoesGrantSimplePersistentEffect(
        SimplePersistentEffectType::FailedPerilDamage);
    return damage + (takesMoreForMisses ? int(peril.PerilSymbols().size()) : 0);
}

// On a tile.

std::vector<PrecalculatedEffect> TileCardEffects::PrecalculateTileEffectResult(const Card* card,
                                                                               Random& random) const {
    std::vector<PrecalculatedEffect> records;
    // Requirements aren't checked on this path, so each effect gets a full record.
    for (const CardEffect& effect : card->Effects())
        records.push_back(CreatePrecalculatedEffect(effect, random));
    return records;
}

PrecalculatedEffect TileCardEffects::CreatePrecalculatedEffect(const CardEffect& cardEffect,
                                                               Random& random) const {
    PrecalculatedEffect record = RecordOf(cardEffect);
    // The bane is recorded by the position where it stands now, or InvalidPos if none can be
    // called.
    if (cardEffect.Type == CardEffectType::CubsBlood) record.MapPositions = {GetClosestIdleBane(random)};
    return record;
}

Pos TileCardEffects::GetClosestIdleBane(Random& random) const {
    std::vector<Bane*> idle = BaseGame::Instance()->Banes();
    // Filtered before the distances are compared, so a near but busy bane doesn't hide a free one
    // further away.
    std::erase_if(idle, [](const Bane* bane) { return !CanBeCalledAway(bane); });
    // Equal distances are settled by the generator: at 2, 2 and 5 tiles, one of the first two is
    // drawn.
    const Bane* closest = random.Pick(Common::AllWithLeast(
        idle, [this](const Bane* bane) { return Pos::HexDistance(bane->MapPos(), _tile->MapPos()); }));
    return closest ? closest->MapPos() : Pos::InvalidPos;
}

// On the creature that equips the card.

std::vector<PrecalculatedEffect> EquippableCardEffects::PrecalculateCardEffects(const Card* card,
                                                                                Random& random) const {
    std::vector<PrecalculatedEffect> records;
    // As on tiles, requirements aren't checked here.
    for (const CardEffect& effect : card->Effects())
        records.push_back(CreatePrecalculatedEffect(effect, random));
    return records;
}

PrecalculatedEffect EquippableCardEffects::CreatePrecalculatedEffect(const CardEffect& cardEffect,
                                                                     Random& random) const {
    PrecalculatedEffect record = RecordOf(cardEffect);
    // Other kinds take nothing from the generator when equipped, so such a card leaves the
    // following draws as they were.
    if (cardEffect.Type == CardEffectType::Alchemist) record.RandomSeed = random.NextInt();
    return record;
}

}  // namespace Veskaran::QuorvelEngine
