// The King's declarations that strike players and their heroes. What they change stays changed.
#include <limits>

#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclarationInfo.h"
#include "engine/king/KingsEffectRules.h"

namespace Veskaran::QuorvelEngine {

namespace {

using namespace KingsEffectSteps;
using Effect = KingsDeclarationEffect;
using Stat = CreatureStatsType;

constexpr auto ChangeStat = &KingsEffects::ChangeStat;

int Get(const Creature& hero, Stat stat) { return hero.BaseCreatureStats()->GetStat(stat); }

// A hero who can't pay the price suffers the penalty instead.
Change Pay(Stat stat, int price, Stat penaltyStat, int penalty) {
    return [=](Creature& hero, const KingsDeclarationInfo&) {
        if (Get(hero, stat) < price)
            ChangeStat(hero, penaltyStat, -penalty);
        else
            ChangeStat(hero, stat, -price);
    };
}

std::vector<Creature*> AllHeroes() {
    std::vector<Creature*> creatures;
    for (const Hero* hero : BaseGame::Instance()->Heroes()) creatures.push_back(hero->Creature());
    return creatures;
}

std::vector<Creature*> HeroesFromLastWithRot() {
    std::vector<Creature*> heroes = HeroesFromLast();
    std::erase_if(heroes, [](const Creature* hero) { return Get(*hero, Stat::Rot) < 1; });
    return heroes;
}

std::vector<Creature*> InfectedHeroes() {
    std::vector<Creature*> heroes = PlayersHeroes();
    std::erase_if(heroes,
                  [](const Creature* hero) { return !hero->HasActiveStatus(SpecialStatusType::Infected); });
    return heroes;
}

// One step that concerns all players; the views look at the local one.
void AddStepForAllPlayers(KingsEffects& effects, KingsEffects::ApplyAction action) {
    const Player* localPlayer = BaseGame::Instance()->LocalPlayer();
    Creature* hero = localPlayer ? localPlayer->Creature() : nullptr;
    effects.AddApplySequenceElement(std::move(action), hero ? hero->MapPos() : King::KingPos, hero);
}

// Equipped cards.

using EquippedCards = const std::vector<Card*>& (BaseCreature::*)() const;

std::vector<Card*> CardsOfType(std::vector<Card*> cards, CardType type) {
    std::erase_if(cards, [type](const Card* card) { return card->Type() != type; });
    return cards;
}

PrecalculatedEffect GetRandomItemFromEachPlayer(const KingsDeclarationInfo&) {
    PrecalculatedEffect result;
    std::vector<InstanceId>& cardIds = result.CardInstanceIds.emplace();
    for (const Creature* hero : PlayersHeroes()) {
        std::vector<Card*> cards = CardsOfType(hero->EquippedItems(), CardType::Item);
        if (cards.empty()) cards = CardsOfType(hero->EquippedItems(), CardType::Treasure);
        if (const Card* card = BaseGame::Instance()->GameplayRandom().Pick(cards))
            cardIds.push_back(card->InstanceId());
    }
    return result;
}

PrecalculatedEffect GetRandomFollowerFromEachPlayer(const KingsDeclarationInfo&) {
    PrecalculatedEffect result;
    std::vector<InstanceId>& cardIds = result.CardInstanceIds.emplace();
    for (const Creature* hero : PlayersHeroes())
        if (const Card* card = BaseGame::Instance()->GameplayRandom().Pick(hero->EquippedFollowers()))
            cardIds.push_back(card->InstanceId());
    return result;
}

// Discards the first precalculated card that the hero has equipped; false when there is none.
bool DiscardPrecalculatedCard(Creature& hero, EquippedCards equippedCards) {
    const auto& cardIds =
        BaseGame::Instance()->King()->Effects()->CurrentPrecalculatedEffect().CardInstanceIds;
    if (!cardIds) return false;
    const std::vector<Card*>& equipped = (hero.*equippedCards)();
    for (InstanceId cardId : *cardIds)
        if (Card* card = Common::FindBy(equipped, cardId, &Card::InstanceId)) {
            hero.UnequipCard(card, UnequippedCardDestination::Discarded, nullptr);
            return true;
        }
    return false;
}

void LoseItem(Creature& hero, const KingsDeclarationInfo&) {
    if (!DiscardPrecalculatedCard(hero, &BaseCreature::EquippedItems)) ChangeStat(hero, Stat::Prestige, -2);
}

void LoseFollower(Creature& hero, const KingsDeclarationInfo&) {
    DiscardPrecalculatedCard(hero, &BaseCreature::EquippedFollowers);
}

void Lose1Follower(KingsEffects& effects, const KingsDeclarationInfo& declaration) {
    const auto& cardIds = effects.CurrentPrecalculatedEffect().CardInstanceIds;
    if (cardIds && !cardIds->empty()) ForEach(HeroesFromLast, LoseFollower)(effects, declaration);
}

// Hands.

void LoseAllCards(KingsEffects& effects, const KingsDeclarationInfo&) {
    AddStepForAllPlayers(effects, [](TransactionPtr) {
        for (Player* player : BaseGame::Instance()->Players()) {
            player->DiscardAllCards();
            if (player->HasCards())
                Log::Warn(LogTag::KingsDec, "Player {0} has {1} card left in hand after KingsDec",
                          player->Info().Name, player->Cards().size());
        }
    });
}

void PawsOfFate(KingsEffects& effects, const KingsDeclarationInfo&) {
    AddStepForAllPlayers(effects, [](TransactionPtr) { BaseGame::Instance()->King()->ShufflePlayerHands(); });
}

void BurnAfterReading(Creature& hero, const KingsDeclarationInfo&) {
    ChangeStat(hero, Stat::Prestige, -2);
    Player* player = hero.Hero()->Player();
    DeckManager* deckManager = BaseGame::Instance()->DeckManager();
    player->DiscardAllCards();
    for (CardType deck : {CardType::Trickery, CardType::Spell, CardType::Item})
        deckManager->RecycleDiscardPileSync(deck);
    deckManager->DealStartCards(player, DealCardsMethod::TrueRandom);
}

// The prestige leader and the weakest player.

// Picks one of the players with the least Prestige, but never the leader.
PrecalculatedEffect GetWeakestPlayer(const KingsDeclarationInfo&) {
    int lowestPrestige = std::numeric_limits<int>::max();
    std::vector<Player*> weakest;
    for (Player* player : BaseGame::Instance()->Players()) {
        const int prestige = Get(*player->Creature(), Stat::Prestige);
        if (prestige < lowestPrestige) {
            weakest.clear();
            lowestPrestige = prestige;
        }
        if (prestige == lowestPrestige && player != BaseGame::Instance()->PrestigeLeader())
            weakest.push_back(player);
    }
    PrecalculatedEffect result;
    std::vector<PlayerId>& playerIds = result.PlayerIds.emplace();
    if (const Player* player = BaseGame::Instance()->GameplayRandom().Pick(weakest))
        playerIds.push_back(player->Info().Id);
    return result;
}

void RewardWeakest(KingsEffects& effects, const KingsDeclarationInfo&) {
    const auto& playerIds = effects.CurrentPrecalculatedEffect().PlayerIds;
    if (!playerIds || playerIds->empty()) return;
    Player* player = BaseGame::Instance()->GetPlayer(playerIds->front());
    if (!player) return;
    effects.AddApplySequenceElement(
        [player](TransactionPtr) {
            player->DrawNextCardFromDeck(CardType::Treasure, CardSource::King,
                                         CardDisplayState::CardDrawFocused);
        },
        player->Creature()->MapPos(), player->Creature());
}

std::vector<Creature*> HeroesBehindLeader() {
    std::vector<Creature*> heroes = HeroesFromFirst();
    if (!heroes.empty()) heroes.erase(heroes.begin());
    return heroes;
}

void TreasuryVisit(Creature& leader, const KingsDeclarationInfo&) {
    ChangeStat(leader, Stat::Prestige, Get(leader, Stat::Gold) < 5 ? -1 : 1);
    ChangeStat(leader, Stat::Gold, -Get(leader, Stat::Gold));
}

void LifeSupport(Creature& leader, const KingsDeclarationInfo&) {
    ChangeStat(leader, Stat::Health, 1);
    ChangeStat(*BaseGame::Instance()->King(), Stat::Health, 1);
}

void RoyalChallenge(Creature& leader, const KingsDeclarationInfo& declaration) {
    leader.BaseCreatureStats()->ChangeStatRelative(
        Stat::Gold, 4, {.ResourceSource = CreatureResourceChangeSource::KingsDec});
    GiveBounty(leader, declaration);
}

// Other declarations.

void Healthcare(Creature& hero, const KingsDeclarationInfo& declaration) {
    if (Get(hero, Stat::Gold) < 4)
        GiveStatusEffect(hero, declaration);
    else
        ChangeStat(hero, Stat::Gold, -4);
}

void RoyalInquisition(Creature& hero, const KingsDeclarationInfo&) {
    if (hero.HasActiveStatus(SpecialStatusType::Corrupted))
        ChangeStat(hero, Stat::Health, -3);
    else if (hero.HasActiveStatus(SpecialStatusType::Infected))
        ChangeStat(hero, Stat::Health, -1);
}

void GreenEyedMonsters(Creature& hero, const KingsDeclarationInfo&) {
    const int gain = Get(hero, Stat::Gold) / 3;
    ChangeStat(hero, Stat::Gold, gain);
    ChangeStat(hero, Stat::Prestige, -gain);
}

}  // namespace

KingsEffectTable KingsEffectsOnHeroes() {
    return {
        {Effect::Tax2Gold, {.DayApply = ForEach(HeroesFromLast, Pay(Stat::Gold, 2, Stat::Prestige, 1))}},
        {Effect::TributeOfSpirit,
         {.DayApply = ForEach(HeroesFromLast, Pay(Stat::Magic, 2, Stat::Prestige, 1))}},
        {Effect::Tax1Item,
         {.DayApply = ForEach(HeroesFromLast, LoseItem), .Precalculate = GetRandomItemFromEachPlayer}},
        {Effect::RewardWeakest, {.DayApply = RewardWeakest, .Precalculate = GetWeakestPlayer}},
        {Effect::Healthcare, {.DayApply = ForEach(PlayersHeroes, Healthcare)}},
        {Effect::Gain1Rot, {.DayApply = ForEach(PlayersHeroes, ChangeStats({{Stat::Rot, 1}}))}},
        {Effect::Lose1Follower, {.DayApply = Lose1Follower, .Precalculate = GetRandomFollowerFromEachPlayer}},
        {Effect::KingsMercy,
         {.DayApply = InOrder({ForEach(LeadersHero, ChangeStats({{Stat::Prestige, -3}})),
                               ForEach(HeroesBehindLeader, ChangeStats({{Stat::Prestige, 1}}))})}},
        {Effect::LoseAllCards, {.DayApply = LoseAllCards}},
        {Effect::RotInspection,
         {.DayApply = ForEach(HeroesFromLastWithRot, ChangeStats({{Stat::Prestige, -1}}))}},
        {Effect::WarMarch, {.DayApply = ForEach(HeroesWithoutBounty, GiveBounty)}},
        {Effect::FogOfWar, {.DayApply = ForEach(PlayersHeroes, GiveStatusEffect)}},
        {Effect::RoyalInquisition, {.DayApply = ForEach(InfectedHeroes, RoyalInquisition)}},
        {Effect::SupremeCourt, {.DayApply = ForEach(HeroesFromLast, ChangeStats({{Stat::Prestige, -3}}))}},
        {Effect::TreasuryVisit, {.DayApply = ForEach(LeadersHero, TreasuryVisit)}},
        {Effect::LifeSupport, {.DayApply = ForEach(LeadersHero, LifeSupport)}},
        {Effect::TotalFamine, {.DayApply = ForEach(PlayersHeroes, Pay(Stat::Gold, 2, Stat::Health, 2))}},
        {Effect::RoyalChallenge, {.DayApply = ForEach(LeadersHero, RoyalChallenge)}},
        {Effect::PawsOfFate, {.DayApply = PawsOfFate}},
        {Effect::GreenEyedMonsters, {.DayApply = ForEach(AllHeroes, GreenEyedMonsters)}},
        {Effect::BurnAfterReading, {.DayApply = ForEach(LeadersHero, BurnAfterReading)}},
    };
}

}  // namespace Veskaran::QuorvelEngine
