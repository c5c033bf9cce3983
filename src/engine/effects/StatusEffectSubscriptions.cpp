// The behaviours that keep an effect's values up to date by what happens in the match. After loading they
// only subscribe: the values saved with the effect stand until the next trigger.

#include <algorithm>

#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/board/TileStateData.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatResult.h"
#include "engine/combat/DiceEnums.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/combat/Peril.h"
#include "engine/core/BaseGame.h"
#include "engine/core/ITurnTaker.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/BehaviourTable.h"
#include "engine/effects/CreatureStatusEffectManager.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/StatusEffectDelegates.h"
#include "engine/effects/kinds/Bounty.h"
#include "engine/effects/kinds/HeroPowerStatuses.h"

namespace Veskaran::QuorvelEngine::StatusEffectDelegates {
namespace {

// The limit itself counts as wounded: a hero with 2 health is shown, one with 3 is not.
constexpr int WoundedHealth = 2;

// One effect's ear. It lives as long as the match; its subscriptions end with the effect's own.
class EffectSubscription {
protected:
    explicit EffectSubscription(StatusEffect& effect) : _effect(effect) {}

    // False for a null creature and also when the effect has no creature, so handlers can pass on
    // what a message gave them.
    bool IsOwn(const BaseCreature* creature) const {
        return creature && creature == _effect.AffectedBaseCreature();
    }
    BaseHero* OwnHero() const {
        return _effect.AffectedBaseCreature() ? _effect.AffectedBaseCreature()->BaseHero() : nullptr;
    }
    // The null test matters: without it a settlement with no owner would match an effect that has
    // no hero, since both sides would be null.
    bool IsOwnHero(const BaseHero* hero) const { return hero && hero == OwnHero(); }
    void Announce() const {
        CreatureStatusEffectManager::Message::ChangeStatusEffect::Send(_effect.AffectedCreature(), &_effect);
    }
    // Hands over a list with a single entry, so a behaviour that switches stats does not keep the
    // earlier one beside the new one.
    void SetOnlyStatChange(CreatureStatsType type, int amount) const {
        _effect.SetStatChanges({{type, amount}});
    }

    StatusEffect& _effect;
};

// Constructors ask this after subscribing. Where it is true they skip their first calculation,
// which would otherwise overwrite the loaded values.
bool IsLoading() { return BaseGame::Instance()->LoadState() == GameLoadState::Loading; }

// Buffs by what the creature has equipped.
struct EquipmentRule {
    // Decides whether a card that comes or goes matters to the rule. It does not do the counting.
    bool (*Counts)(const Card& card);
    // Works from everything the creature has equipped now, not from the card that changed.
    void (*Recalculate)(StatusEffect& effect, const BaseCreature& creature);
    bool IsAnnounced;
};

// One class serves several effects, with the differences kept in the rule. Equipping and
// unequipping share a handler because the value is worked out afresh each time, so no running
// count can drift.
class EquipmentSubscription : EffectSubscription {
public:
    EquipmentSubscription(StatusEffect& effect, Common::MessageRegister& messages, const EquipmentRule& rule)
        : EffectSubscription(effect), _rule(rule) {
        messages.Add<Creature::Message::EquipCard>(this, &EquipmentSubscription::OnChange);
        messages.Add<Creature::Message::UnequipCard>(this, &EquipmentSubscription::OnChange);
        if (!IsLoading()) Recalculate();
    }

private:
    void OnChange(const Creature* creature, const Card* card) {
        if (IsOwn(creature) && _rule.Counts(*card)) Recalculate();
    }
    // An effect without a creature is left as it is, since the rules take the creature by
    // reference.
    void Recalculate() {
        if (!_effect.AffectedBaseCreature()) return;
        _rule.Recalculate(_effect, *_effect.AffectedBaseCreature());
        if (_rule.IsAnnounced) Announce();
    }

    // Kept by reference, so a rule has to outlive the subscription. The constants below last for
    // the whole program.
    const EquipmentRule& _rule;
};

bool IsFollowerOrTreasure(const Card& card) {
    return card.Type() == CardType::Follower || card.Type() == CardType::Treasure;
}

// Two followers and one treasure give 3 Prestige. With neither, the entry stays in the list with
// an amount of 0.
void CountFollowersAndTreasures(StatusEffect& effect, const BaseCreature& creature) {
    const int count = int(creature.EquippedFollowers().size()) + creature.EquippedTreasureCount();
    effect.SetStatChanges({{CreatureStatsType::Prestige, count}});
}

// Locks a symbol once however many items carry it: three sword items and no shield give one Sword.
// The list is cleared first, or symbols of items no longer worn would stay and the others would
// pile up.
void LockSymbolsOfItems(StatusEffect& effect, const BaseCreature& creature) {
    std::vector<DiceSymbol>& locked = effect.DiceBuff()->ExtraLockedDice;
    locked.clear();
    for (const DiceSymbol symbol : {DiceSymbol::Sword, DiceSymbol::Shield}) {
        const std::vector<Card*>& items = creature.EquippedItems();
        if (std::any_of(items.begin(), items.end(),
                        [&](const Card* item) { return item->Symbol() == symbol; }))
            locked.push_back(symbol);
    }
}

// Sets the number of extra dice instead of adding to it, so going from three followers to two
// leaves 2. The effect must have a dice buff, which RegisterMessages has checked before it
// subscribes this rule.
void CountFollowers(StatusEffect& effect, const BaseCreature& creature) {
    effect.DiceBuff()->ExtraDiceCount = int(creature.EquippedFollowers().size());
}

constexpr EquipmentRule DiamondSignetRule{IsFollowerOrTreasure, CountFollowersAndTreasures, false};
constexpr EquipmentRule BlacksmithRule{[](const Card& card) { return card.IsEquippableItem(); },
                                       LockSymbolsOfItems, false};
constexpr EquipmentRule WarHornRule{[](const Card& card) { return card.Type() == CardType::Follower; },
                                    CountFollowers, true};

// Prestige for every settlement.
class LordsScepterSubscription : EffectSubscription {
public:
    LordsScepterSubscription(StatusEffect& effect, Common::MessageRegister& messages)
        : EffectSubscription(effect) {
        messages.Add<Hero::Message::SettlementCountChanged>(
            this, &LordsScepterSubscription::OnSettlementCountChanged);
        // The cast is unchecked, so the hero of such an effect has to be a Hero. A null hero
        // passes through the cast and is stopped by IsOwnHero.
        if (!IsLoading()) OnSettlementCountChanged(static_cast<Hero*>(OwnHero()));
    }

private:
    void OnSettlementCountChanged(Hero* hero) {
        if (!IsOwnHero(hero)) return;
        // The whole count replaces the old amount: after losing one of three settlements the
        // effect gives 2 Prestige.
        SetOnlyStatChange(CreatureStatsType::Prestige, hero->OwnedSettlementCount());
        Announce();
    }
};

// Wits by day, Spirit by night, and a Magic at every nightfall.
class MasqueradeMaskSubscription : EffectSubscription {
public:
    MasqueradeMaskSubscription(StatusEffect& effect, Common::MessageRegister& messages)
        : EffectSubscription(effect) {
        messages.Add<TurnManager::Message::PhaseChangeComplete>(
            this, &MasqueradeMaskSubscription::OnPhaseChangeComplete);
        // Passes false so that an effect gained at night starts with Spirit but without the Magic,
        // which belongs to the change of phase.
        if (!IsLoading()) Recalculate(false);
    }

private:
    // A phase change that applies no gameplay effects leaves the stat as it was and pays no Magic.
    void OnPhaseChangeComplete(bool applyGameplayEffects) {
        if (applyGameplayEffects) Recalculate(true);
    }
    void Recalculate(bool shouldAddMagic) {
        const bool isDay = BaseGame::Instance()->TurnManager()->CurrentPhase() == PhaseType::Day;
        // The Magic goes straight into the creature's stats and is not taken back by day. Wits and
        // Spirit are the effect's own change, and each replaces the other. Any phase but Day
        // counts as night.
        if (!isDay && shouldAddMagic && _effect.AffectedBaseCreature())
            _effect.AffectedBaseCreature()->BaseCreatureStats()->ChangeStatRelative(
                CreatureStatsType::Magic, 1,
                {.HealthSource = CreatureHealthChangeSource::Card,
                 .ResourceSource = CreatureResourceChangeSource::CardEffect});
        SetOnlyStatChange(isDay ? CreatureStatsType::Wits : CreatureStatsType::Spirit, 1);
        Announce();
    }
};

// Another stat each turn.
class AlchemistSubscription : EffectSubscription {
public:
    AlchemistSubscription(StatusEffect& effect, Common::MessageRegister& messages)
        : EffectSubscription(effect) {
        messages.Add<TurnManager::Message::TurnTakerStartTurn>(this, &AlchemistSubscription::OnStartTurn);
        // Skipped while loading, as it would draw another number and so replace the saved stat.
        if (!IsLoading()) Recalculate();
    }

private:
    void OnStartTurn(ITurnTaker* turnTaker) {
        const Creature* creature = _effect.AffectedCreature();
        // The message comes for any turn taker, so only the start of the turn of the affected
        // creature's own turn taker brings a new draw.
        if (creature && creature->TurnTaker() == turnTaker) Recalculate();
    }
    void Recalculate() {
        // Without a random source the effect keeps the stat changes it has, and nothing is
        // announced.
        if (!_effect.AlchemistRandom()) return;
        constexpr CreatureStatsType Stats[] = {CreatureStatsType::Body, CreatureStatsType::Fight,
                                               CreatureStatsType::Wits, CreatureStatsType::Spirit};
        // The remainder picks the place in the list: a draw of 6 gives 6 % 4 = 2, which is Wits.
        // The 4 has to match the length of Stats.
        SetOnlyStatChange(Stats[_effect.AlchemistRandom()->Next() % 4], 1);
        Announce();
    }
};

// Prestige and Gold for beating one of the King's guard.
class SerendibiteSignetSubscription : EffectSubscription {
public:
    // Calculates nothing at the start, because the reward is paid into the creature's stats after
    // a fight and the effect's own stat changes stay untouched.
    SerendibiteSignetSubscription(StatusEffect& effect, Common::MessageRegister& messages)
        : EffectSubscription(effect) {
        messages.Add<Combat::Message::End>(this, &SerendibiteSignetSubscription::OnCombatEnd);
    }

private:
    void OnCombatEnd(CombatResult* result) {
        BaseCreature* creature = _effect.AffectedBaseCreature();
        if (!creature || !result->WasInCombat(creature)) return;
        const BaseCreature* opponent = result->Opponent(creature);
        // The opponent must be a King's guard and must have been killed in this combat. A fight
        // that the guard survives pays nothing.
        if (!opponent || !opponent->IsKingsGuard() || !result->WasCreatureKilled(opponent)) return;
        BaseCreatureStats* stats = creature->BaseCreatureStats();
        // Two separate changes of 1, both credited to the loadout item and with the creature's own
        // stats as the effecter.
        for (const CreatureStatsType type : {CreatureStatsType::Prestige, CreatureStatsType::Gold})
            stats->ChangeStatRelative(type, 1,
                                      {.HealthSource = CreatureHealthChangeSource::LoadoutItem,
                                       .ResourceSource = CreatureResourceChangeSource::LoadoutItem,
                                       .Effecter = stats,
                                       .LoadoutItem = _effect.LoadoutItem()});
    }
};

// Locked dice for the price on the hero's head.
class ButcherSubscription : EffectSubscription {
public:
    // The dice are set at the start of a combat and not before, since they depend on the opponent
    // as well as on the bounty.
    ButcherSubscription(StatusEffect& effect, Common::MessageRegister& messages)
        : EffectSubscription(effect) {
        messages.Add<Combat::Message::Start>(this, &ButcherSubscription::OnCombatStart);
        messages.Add<SpecialStatusManager::Message::StatusUpdated>(this,
                                                                   &ButcherSubscription::OnStatusUpdated);
    }

private:
    void OnCombatStart() {
        const BaseHero* hero = OwnHero();
        // Without a hero the combat is not asked at all. The null opponent then ends the handler,
        // and the dice keep their earlier values.
        const BaseCreature* opponent =
            hero ? BaseGame::Instance()->Combat()->GetOpponent(_effect.AffectedBaseCreature()) : nullptr;
        if (!opponent) return;
        LockDiceForBounty(_effect, *hero, *opponent);
        Announce();
    }
    // Leaves the dice alone and only reports the hero power as active, unless the level is None. A
    // new level reaches the dice when the next combat starts. The cast relies on the type test
    // before it.
    void OnStatusUpdated(Creature* creature, SpecialStatus* status, const SpecialStatusPayload&) {
        if (IsOwn(creature) && status->Type() == SpecialStatusType::Bounty &&
            static_cast<Bounty*>(status)->Level() != BountyLevel::None)
            Hero::Message::HeroPowerActivated::Send(creature->Hero());
    }
};

// Gives as many dice as the special status StreetQueen has gathered.
class StreetQueenSubscription : EffectSubscription {
public:
    // Has no first calculation: the dice count the effect came with holds until the special status
    // is next updated.
    StreetQueenSubscription(StatusEffect& effect, Common::MessageRegister& messages)
        : EffectSubscription(effect) {
        messages.Add<SpecialStatusManager::Message::StatusUpdated>(this,
                                                                   &StreetQueenSubscription::OnStatusUpdated);
    }

private:
    void OnStatusUpdated(Creature* creature, SpecialStatus* status, const SpecialStatusPayload&) {
        // Replaces the count, so a bonus that goes from 2 to 3 gives 3 dice and not 5.
        if (IsOwn(creature) && status->Type() == SpecialStatusType::StreetQueen)
            _effect.DiceBuff()->ExtraDiceCount = static_cast<StreetQueen*>(status)->ClanAffinityBonus();
    }
};

// Keeps the settlements of the affected creature's hero scouted. Those already owned are added
// once at the start, and later captures and releases add or remove single positions.
class ScoutSettlementsSubscription : EffectSubscription {
public:
    ScoutSettlementsSubscription(StatusEffect& effect, Common::MessageRegister& messages)
        : EffectSubscription(effect) {
        messages.Add<Tile::Message::SettlementCaptured>(this, &ScoutSettlementsSubscription::OnCaptured);
        messages.Add<Tile::Message::SettlementReleased>(this, &ScoutSettlementsSubscription::OnReleased);
        if (IsLoading()) return;
        for (const Tile* tile : BaseGame::Instance()->TileManager()->OwnedSettlements())
            if (IsOwnHero(tile->SettlementOwner())) _effect.AddScoutedPosition(tile->MapPos());
    }

private:
    void OnCaptured(Tile* tile, SettlementStateData* state) {
        if (IsOwnHero(state->Owner)) _effect.AddScoutedPosition(tile->MapPos());
    }
    void OnReleased(Tile* tile, SettlementStateData* state) {
        // Relies on the state still naming the former owner when the release is sent. With the
        // owner already cleared, IsOwnHero would be false and the position would stay scouted.
        if (IsOwnHero(state->Owner)) _effect.RemoveScoutedPosition(tile->MapPos());
    }
};

// Keeps the tiles scouted that hold perils owned by the affected creature, adding and removing
// them as perils come and go.
class ScoutOwnPerilsSubscription : EffectSubscription {
public:
    ScoutOwnPerilsSubscription(StatusEffect& effect, Common::MessageRegister& messages)
        : EffectSubscription(effect) {
        messages.Add<Tile::Message::AddPeril>(this, &ScoutOwnPerilsSubscription::OnAddPeril);
        messages.Add<Tile::Message::RemovePeril>(this, &ScoutOwnPerilsSubscription::OnRemovePeril);
        if (IsLoading()) return;
        // Goes through the handler for new perils, so that the ones already on the board pass the
        // same test of ownership.
        for (Tile* tile : BaseGame::Instance()->TileManager()->AllPerilTiles())
            OnAddPeril(tile, tile->Peril());
    }

private:
    // A peril may have no owner, and then it belongs to nobody here.
    bool IsOwnPeril(const Peril* peril) const { return peril->Owner() && IsOwn(peril->Owner()->Creature()); }
    void OnAddPeril(Tile* tile, Peril* peril) {
        if (IsOwnPeril(peril)) _effect.AddScoutedPosition(tile->MapPos());
    }
    void OnRemovePeril(Tile* tile, Peril* peril) {
        if (IsOwnPeril(peril)) _effect.RemoveScoutedPosition(tile->MapPos());
    }
};

// Follows the other heroes while they are wounded. A position enters when a hero becomes wounded
// or the effect begins, moves along with the hero, and leaves when the hero recovers.
class ScoutWoundedHeroesSubscription : EffectSubscription {
public:
    ScoutWoundedHeroesSubscription(StatusEffect& effect, Common::MessageRegister& messages)
        : EffectSubscription(effect) {
        messages.Add<CreatureStats::Message::ChangeHealth>(this,
                                                           &ScoutWoundedHeroesSubscription::OnChangeHealth);
        messages.Add<Creature::Message::SnapPosition>(this, &ScoutWoundedHeroesSubscription::OnMoved);
        messages.Add<Creature::Message::MoveStart>(this, &ScoutWoundedHeroesSubscription::OnMoved);
        if (IsLoading()) return;
        for (const Hero* hero : BaseGame::Instance()->Heroes())
            if (IsWatched(hero->Creature()) && IsWounded(hero->Creature()))
                _effect.AddScoutedPosition(hero->Creature()->MapPos());
    }

private:
    bool IsWatched(const Creature* creature) const { return creature->IsHero() && !IsOwn(creature); }
    static bool IsWounded(const Creature* creature) {
        return creature->BaseCreatureStats()->Health() <= WoundedHealth;
    }

    // The health read here already includes the change, so taking the change away gives the value
    // before it. At 2 after a change of -3 the hero had 5 and is added; at 3 after +2 the hero had
    // 1 and is removed. From 2 to 1 nothing happens, as the position is already scouted.
    void OnChangeHealth(const CreatureStatsChange& change) {
        const Creature* creature = change.AffectedCreature();
        if (!creature || !IsWatched(creature)) return;
        const bool wasWounded = creature->BaseCreatureStats()->Health() - change.Change() <= WoundedHealth;
        if (!wasWounded && IsWounded(creature)) _effect.AddScoutedPosition(creature->MapPos());
        if (wasWounded && !IsWounded(creature)) _effect.RemoveScoutedPosition(creature->MapPos());
    }
    void OnMoved(const Creature* creature) {
        if (!IsWatched(creature) || !IsWounded(creature)) return;
        // Both messages have to come when LastPos is the tile that was scouted and MapPos the new
        // one. Removing before adding keeps the tile scouted if the two are the same.
        _effect.RemoveScoutedPosition(creature->LastPos());
        _effect.AddScoutedPosition(creature->MapPos());
    }
};

using SubscribeFunction = void(StatusEffect& effect, Common::MessageRegister& messages);

// Gives the different constructors one signature, so that the tables below can hold them. The
// match's object store keeps the new subscription, so the pointer is not needed here.
template <class Subscription>
void Subscribe(StatusEffect& effect, Common::MessageRegister& messages) {
    BaseGame::Instance()->Objects().New<Subscription>(effect, messages);
}
// The rule is a template argument and not a parameter, because the functions in a table take just
// the effect and the messages.
template <const EquipmentRule& Rule>
void SubscribeToEquipment(StatusEffect& effect, Common::MessageRegister& messages) {
    BaseGame::Instance()->Objects().New<EquipmentSubscription>(effect, messages, Rule);
}

constexpr SubscribeFunction* CreatureStatsSubscriptions[] = {
    SubscribeToEquipment<DiamondSignetRule>, Subscribe<LordsScepterSubscription>,
    Subscribe<MasqueradeMaskSubscription>, Subscribe<AlchemistSubscription>,
    Subscribe<SerendibiteSignetSubscription>};
// These behaviours write through DiceBuff() without testing it, so this table may be used only for
// effects that have a dice buff.
constexpr SubscribeFunction* DiceBuffSubscriptions[] = {
    SubscribeToEquipment<BlacksmithRule>, SubscribeToEquipment<WarHornRule>, Subscribe<ButcherSubscription>,
    Subscribe<StreetQueenSubscription>};
constexpr SubscribeFunction* ScoutedTilesSubscriptions[] = {Subscribe<ScoutSettlementsSubscription>,
                                                            Subscribe<ScoutOwnPerilsSubscription>,
                                                            Subscribe<ScoutWoundedHeroesSubscription>};

template <size_t N, class Type>
void SubscribeByType(SubscribeFunction* const (&table)[N], Type type, StatusEffect& effect,
                     Common::MessageRegister& messages) {
    // A type without a behaviour in the table gives null, and the effect then simply keeps its
    // fixed values.
    if (SubscribeFunction* subscribe = FindBehaviour(table, type)) subscribe(effect, messages);
}

}  // namespace

// The level is used as a number of dice. With a level of 2, a King's guard brings two Pierce and
// no Sword, and another opponent two Sword and no Pierce. Both lists are assigned each time, so
// nothing stays from the last combat. The effect needs a dice buff and the hero a bounty.
void LockDiceForBounty(StatusEffect& effect, const BaseHero& hero, const BaseCreature& opponent) {
    StatusEffectDiceBuff& buff = *effect.DiceBuff();
    const size_t level = size_t(hero.Bounty()->Level());
    const bool isKingsGuard = opponent.IsKingsGuard();
    buff.ExtraLockedSpecialResolutions.assign(isKingsGuard ? level : 0, DiceResolution::Pierce);
    buff.ExtraLockedDice.assign(isKingsGuard ? 0 : level, DiceSymbol::Sword);
}

void RegisterMessages(StatusEffect& effect, Common::MessageRegister& messageRegister) {
    const StatusEffectConfig& config = effect.Config();
    if (effect.Type() == PersistentEffectType::CharacterStats)
        SubscribeByType(CreatureStatsSubscriptions, config.CreatureStatsDelegateType, effect,
                        messageRegister);
    // Asks for a dice buff instead of an effect type, and is no alternative to the test above: an
    // effect that meets both can get a subscription from each table.
    if (effect.DiceBuff())
        SubscribeByType(DiceBuffSubscriptions, effect.DiceBuff()->DiceBuffDelegateType, effect,
                        messageRegister);
    if (effect.Type() == PersistentEffectType::ScoutedTiles)
        SubscribeByType(ScoutedTilesSubscriptions, config.ScoutedTilesDelegateType, effect, messageRegister);
}

}  // namespace Veskaran::QuorvelEngine::StatusEffectDelegates
