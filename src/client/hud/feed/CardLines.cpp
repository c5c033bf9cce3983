#include "assets/CardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/creatures/HeroController.h"
#include "client/hud/feed/CardOutcome.h"
#include "client/hud/feed/FeedLines.h"
#include "client/hud/shelf/HudQueries.h"
#include "common/text/LetterCase.h"
#include "common/util/ListExtensions.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/CardType.h"
#include "engine/cards/ConsumableCardEffects.h"
#include "engine/cards/ConsumableEffect.h"
#include "engine/cards/DeckManager.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatResult.h"
#include "engine/core/BaseGame.h"
#include "engine/core/KnownRecords.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/BaseCreatureStatusEffectManager.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/pacts/HeroPactManager.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// What cards, pacts, powers and rings do, and what is stolen.
class CardLines : public FeedLines {
public:
    explicit CardLines(StatusFeed& feed);

private:
    void TellCardsTakenFromHand(const PlayedCardData& played);
    void TellLaterEffect(const PersistentEffect& effect, const Creature* affected, const Creature* source);
    void TellTheft(const Creature* thief, const CreatureStatsChange& loss, const Creature* victim,
                   std::string_view key, const LoadoutItem* item = nullptr);
    void TellCostByRing(const CreatureStatsChange& cost);
};

CardLines::CardLines(StatusFeed& feed) : FeedLines(feed) {
    // Cards that are worn.

    On<Creature::Message::EquipCard>([this](Creature* wearer, Card* equipped) {
        if (!wearer->IsHero()) return;
        // A fickle card changes its owner by itself, so its line doesn't say that the hero has chosen it.
        const std::string arrival = "STATUSFEED_FICKLECARDCAME_" + Common::ToUpper(equipped->AssetIdString());
        Tell(VantleCommon::StringTable::Instance()->HasText(arrival) ? arrival
             : equipped->Type() == CardType::Follower                ? "STATUSFEED_RECRUITCARD"
                                                                     : "STATUSFEED_EQUIPCARD",
             {Who(wearer), With(equipped)});
    });

    On<Creature::Message::PrepareToUnequipCard>([this](Creature* wearer, Card* worn) {
        if (wearer->IsHero())
            _feed.ShowChange(wearer, CreatureStatsType::ActionPoints,
                             -wearer->BaseCreatureStatusEffectManager()->ActionPointsLostWith(*worn),
                             FeedWords::Of(worn));
    });

    // Told once the card that takes it has done all that it does.
    On<Creature::Message::UnequipCard>([this](Creature* wearer, Card* lost,
                                              UnequippedCardDestination destination) {
        const bool isLost = destination == UnequippedCardDestination::Discarded ||
                            destination == UnequippedCardDestination::Stolen;
        if (isLost && wearer->IsHero())
            _feed.After(0, [=, this] {
                Tell(lost->Type() == CardType::Follower ? "STATUSFEED_LOSTFOLLOWER" : "STATUSFEED_LOSTITEM",
                     {Who(wearer), With(lost)});
            });
    });

    On<Creature::Message::ActivatedSquire>([this](Creature* saved, Card* squire) {
        Announce("STATUSFEED_SQUIREACTIVATED", {Who(saved), With(squire)});
    });

    On<Creature::Message::FickleCardLeft>([this](Creature*, Card* fickle) {
        Announce("STATUSFEED_FICKLECARDLEFT_" + Common::ToUpper(fickle->AssetIdString()), {With(fickle)});
    });

    // Cards that are played.

    On<Player::Message::PlayCardOnCreature>([this](ITurnTaker* from, Card* played, Creature* target) {
        const Creature* user = from->Creature();
        LineReplacements words = CardOutcome::WhoToWhom(*user, *target);
        words.push_back(With(played));
        _feed.ShowLine({user, target},
                       CardOutcome::LineOf(*played, ConsumableEffect::UseOf(*played, *target)), words);
    });

    On<Player::Message::PlayCardOnTile>([this](ITurnTaker* from, Card* played, Tile* tile) {
        if (const CardAsset* asset = GetCardAsset(played))
            Tell(asset->StatusFeedPlayedToTileStringTableId(),
                 {From(from->Creature()), At(tile), With(played)});
    });

    On<ConsumableCardEffects::Message::CardPlayed>([this](PlayedCardData* played) {
        const Creature* target = played->TargetCreature();
        for (const auto& [stat, change] : CardOutcome::ChangesBy(*played))
            _feed.ShowChange(target, stat, change);
        Tell(CardOutcome::LineOfNoChange(*played), target);
        TellCardsTakenFromHand(*played);
    });

    On<PersistentEffect::Message::RecurringEffectTriggered>(
        [this](PersistentEffect* effect, Creature* affected, Creature* source) {
            if (affected) TellLaterEffect(*effect, affected, source);
        });

    // One card can make several pacts between the same two heroes, which end one after another. Only the last
    // end is told.
    On<HeroPactManager::Message::LosePact>([this](Hero* initiator, Hero* target, PactEffect* ended) {
        for (const PactEffect* pact : target->BaseHeroPactManager()->PactEffects())
            if (pact->Card() == ended->Card()) return;
        Announce("STATUSFEED_PACTENDED",
                 {From(initiator->Creature()), To(target->Creature()), With(ended->Card())});
    });

    // Powers, rings and thefts.

    // A power that only makes cards cheaper works all the time, and one that steals is named with the theft.
    On<HeroController::Message::PowerUsed>([this](Hero* hero) {
        const LoadoutItem* power = hero->HeroPower();
        if (power && !Hud::HasEffect(*power, PersistentEffectType::CardCostEffect) &&
            !Hud::HasEffect(*power, PersistentEffectType::StatStealEffect))
            Tell("STATUSFEED_HEROPOWER", {From(hero->Creature()), With(power)});
    });

    On<CreatureStats::Message::ChangeStats>([this](const CreatureStatsChange& change) {
        if (change.LoadoutItem() && change.Change() < 0) TellCostByRing(change);
    });

    On<CreatureStats::Message::StealStatViaLoadoutItem>(
        [this](Creature* thief, const CreatureStatsChange& loss, Creature* victim, const LoadoutItem* item) {
            TellTheft(thief, loss, victim, "STATUSFEED_STOLESOMETHING", item);
        });

    On<CreatureStats::Message::StealStatViaCard>(
        [this](Creature* thief, const CreatureStatsChange& loss, Creature* victim) {
            TellTheft(thief, loss, victim, "STATUSFEED_STOLESOMETHING");
        });

    On<CreatureStats::Message::TransferStatViaCard>(
        [this](Creature* receiver, const CreatureStatsChange& loss, Creature* giver) {
            // The card gives to the poorest hero, who may be its victim.
            if (receiver == giver) return Tell("STATUSFEED_TRANSFERREDTOONESELF", giver);
            if (loss.Change() == 0) return Tell("STATUSFEED_TRANSFERREDNOTHING", giver);
            TellTheft(receiver, loss, giver, "STATUSFEED_TRANSFERREDSOMETHING");
        });

    On<Player::Message::StealCardFromPlayer>([this](Player* thief, Card*, Player* victim) {
        const LoadoutItem* power = thief->Hero()->HeroPower();
        if (power && power->AssetId == Known::PicksPockets)
            Tell("STATUSFEED_PICKPOCKET", {From(thief->Creature()), To(victim->Creature())});
    });
}

// Cards in a hand are secret, so only the player who loses them is told which they were.
void CardLines::TellCardsTakenFromHand(const PlayedCardData& played) {
    const BaseGame& game = *BaseGame::Instance();
    const Creature* victim = played.TargetCreature();
    if (!victim || victim != game.LocalPlayer()->Creature() || victim == played.SourceCreature()) return;
    for (const PrecalculatedEffect& effect : played.PrecalculatedEffects) {
        const CardEffectType type = effect.CardEffect.Type;
        if ((type != CardEffectType::LoseCards && type != CardEffectType::StealCards) ||
            effect.FailedRequirementType != CardEffectRequirementType::None || !effect.CardInstanceIds)
            continue;
        for (const InstanceId id : *effect.CardInstanceIds)
            if (const Card* lost = game.DeckManager()->GetCardByInstanceId(id))
                Tell("STATUSFEED_LOSTCARD", {Who(victim), With(lost)});
    }
}

void CardLines::TellLaterEffect(const PersistentEffect& effect, const Creature* affected,
                                const Creature* source) {
    // Only one ring has a recurring effect on other heroes, and this line is written for it.
    if (source && effect.LoadoutItem())
        return Tell("STATUSFEED_SHAKEN", {From(source), To(affected), With(effect.LoadoutItem())});
    const CardAsset* asset = GetCardAsset(effect.Card());
    if (!asset) return;
    // An effect that leads its victim astray names the victim as its source. The line names who played the
    // card.
    if (const auto* status = dynamic_cast<const StatusEffect*>(&effect);
        status && status->CardSourceCreature())
        source = status->CardSourceCreature();
    TellOf({affected}, asset->StatusFeedRecurringEffectStringTableId(),
           {From(source), To(affected), With(effect.Card())});
}

void CardLines::TellTheft(const Creature* thief, const CreatureStatsChange& loss, const Creature* victim,
                          std::string_view key, const LoadoutItem* item) {
    const int amount = -loss.Change();
    if (loss.Type() == CreatureStatsType::Gold && amount == 0 && !victim->IsHero()) return;
    Tell(amount == 0 ? "STATUSFEED_STOLENOTHING" : key, {{Tag::stealer_creature, thief},
                                                         {Tag::victim_creature, victim},
                                                         Amount(amount),
                                                         Kind(loss.Type(), amount),
                                                         With(item)});
}

// Some rings make their wearer's opponent pay after a fight.
void CardLines::TellCostByRing(const CreatureStatsChange& cost) {
    const CombatResult* result = BaseGame::Instance()->Combat()->Result();
    const Creature* loser = cost.AffectedCreature();
    const auto* wearer = result ? dynamic_cast<const Creature*>(result->Opponent(loser)) : nullptr;
    const int amount = -cost.Change();
    if (wearer && loser->IsHero() && Common::Contains(wearer->LoadoutItems(), cost.LoadoutItem()))
        Tell("STATUSFEED_RINGCOST",
             {From(wearer), To(loser), Amount(amount), Kind(cost.Type(), amount), With(cost.LoadoutItem())});
}

}  // namespace

std::unique_ptr<FeedLines> MakeCardLines(StatusFeed& feed) { return std::make_unique<CardLines>(feed); }

}  // namespace Veskaran::QuorvelVantle
