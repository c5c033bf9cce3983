#include <algorithm>

#include "assets/CardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/hud/feed/FeedLines.h"
#include "client/hud/shelf/HudQueries.h"
#include "common/logging/Log.h"
#include "common/text/LetterCase.h"
#include "common/util/ListExtensions.h"
#include "engine/board/Tile.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
#include "engine/cards/ConsumableEffect.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/CombatResult.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/NPC.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/effects/kinds/Bounty.h"
#include "engine/effects/kinds/RotStatuses.h"
#include "engine/effects/kinds/Stealth.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclarationInfo.h"
#include "engine/king/KingsDeclarationManager.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// The key of the line that tells how a fight has ended, or "" if no line does.
std::string_view KeyOfOutcome(const CombatResult& result) {
    using enum CombatantResult;
    switch (result.GetResult(CombatRole::Attacker)) {
        case Win: return "STATUSFEED_HASDEFEATED";
        case Lose:
        case PushedBack: return "STATUSFEED_WASDEFEATEDBY";
        case Defeat: return "STATUSFEED_WASSLAINBY";
        case Victory:
            return result.GetResult(CombatRole::Defender) == Routed ? "STATUSFEED_HASROUTED"
                                                                    : "STATUSFEED_HASSLAIN";
        case Undecided: return "STATUSFEED_COMBATDRAW";
        case BothDead: return "STATUSFEED_COMBATMUTUALDEATH";
        default: return "";
    }
}

// The card that kept the defender in place although he was struck harder than the attacker, or null.
const Card* AnchorOf(const CombatResult& result) {
    const bool isHeld =
        result.GetResult(CombatRole::Attacker) == CombatantResult::Lose &&
        result.GetDamageTaken(CombatRole::Defender) > result.GetDamageTaken(CombatRole::Attacker);
    if (isHeld)
        for (const StatusEffect* effect : result.Defender()->StatusEffectManager()->StatusEffects())
            if (effect->SimpleEffectType() == SimplePersistentEffectType::NeverRetreat) return effect->Card();
    return nullptr;
}

// A hero dies of the disconnection when his player leaves the match. That has a line of its own, so his death
// and his bounty get none.
bool HasLeftMatch(const Creature& hero) {
    return hero.CreatureStats()->HealthChangeSource() == CreatureHealthChangeSource::Disconnect;
}

// Played cards have a line, and so has what followers do, but for one: it brings Gold whenever its hero gains
// Prestige.
bool HasLine(const Card* cause) {
    const CardAsset* card = GetCardAsset(cause);
    return card &&
           (cause->Type() != CardType::Follower || !card->StatusFeedRecurringEffectStringTableId().empty());
}

// How much is healed depends on the wounds, so the line about a card or a ring can't say it. A card with an
// open outcome is followed by the sum of what it has changed.
bool IsUntoldHealth(const CreatureStatsChange& health) {
    using enum CreatureHealthChangeSource;
    const bool heals = health.Change() > 0;
    switch (health.HealthChangeSource()) {
        case KingsDec:
        case BodyChange: return true;
        case Reset: return !heals;  // whoever has died wakes in good health
        case Card: return heals && !(health.Card() && ConsumableEffect::IsOpen(*health.Card()));
        case LoadoutItem:
        case Pact: return heals;
        default: return false;
    }
}

// Gold and Magic are there to be spent, so a card's price in them needs no line. A price in Prestige or
// Health does, and so does the Rot that comes with a card, unless the line would tell who has laid a peril.
bool IsUntoldPrice(const CreatureStatsChange& price) {
    if (!price.Card()) return true;  // a tile's toll
    const bool isInCoin = price.Type() == CreatureStatsType::Gold || price.Type() == CreatureStatsType::Magic;
    return !isInCoin && price.Card()->PerilStat() == CreatureStatsType::None;
}

// Each change is told once, with its amount: in the line about its cause, or else by the feed's ledger. Lines
// about what a hidden hero does are left out, and everybody sees his Prestige, so that goes into the ledger.
bool IsUntold(const CreatureStatsChange& change) {
    using enum CreatureResourceChangeSource;
    const Creature* hero = change.AffectedCreature();
    const bool isHidden = !hero->IsVisibleToLocalPlayer();
    if (change.ResourceChangeSource() == Spent) return IsUntoldPrice(change);
    switch (change.Type()) {
        case CreatureStatsType::Health: return IsUntoldHealth(change);
        case CreatureStatsType::Prestige:
        case CreatureStatsType::Gold:
        case CreatureStatsType::Magic:
        case CreatureStatsType::Rot: break;
        default: return false;
    }
    switch (change.ResourceChangeSource()) {
        case None:
        case KingsDec:
        case AttackingKing: return true;
        case LoadoutItem: return Common::Contains(hero->LoadoutItems(), change.LoadoutItem());
        case CardEffect: return !HasLine(change.Card()) || (isHidden && change.EffecterCreature() == hero);
        case Quest:
        case RescueSettlement:
        case KillingKingsGuard: return isHidden;
        default: return false;
    }
}

// What the ledger names beside a change, because no line has: a ring, an amulet, a power or a follower.
std::string CauseOf(const CreatureStatsChange& change) {
    if (change.LoadoutItem()) return FeedWords::Of(change.LoadoutItem());
    return HasLine(change.Card()) ? "" : FeedWords::Of(change.Card());
}

// The card by which the creature can do that, or null.
const Card* CardFor(SimplePersistentEffectType ability, const Creature& creature) {
    StatusEffect* cause = nullptr;
    creature.StatusEffectManager()->DoesGrantSimplePersistentEffect(ability, cause);
    return cause ? cause->Card() : nullptr;
}

// Fights, wounds, deaths and bounties, and what heroes become.
class FateLines : public FeedLines {
public:
    explicit FateLines(StatusFeed& feed);

private:
    void TellOfFighters(std::string_view key);
    void TellOutcome(const CombatResult& result);
    void TellDeath(const Creature& dying);
    void TellWhatKillBrought(const Creature& fallen);
    void TellPriceOfDeath(const Creature& dead);
    void TellOffence(const Creature* hero, KingsDeclarationEffect law);
    void TellHealth(const CreatureStatsChange& change);
    void TellRot(const Creature* victim, const Word& amount);

    const Card* _lastPlayed = nullptr;  // on a creature
    bool _isRoutTold = false;
};

FateLines::FateLines(StatusFeed& feed) : FeedLines(feed) {
    // Fights.

    On<Combat::Message::Start>([this]() {
        _isRoutTold = false;
        const Combat& combat = *BaseGame::Instance()->Combat();
        TellOfFighters(combat.WasAmbushed(combat.GetAttacker()) ? "STATUSFEED_ISATTACKINGUNSEEN"
                                                                : "STATUSFEED_ISATTACKING");
    });

    On<Combat::Message::End>([this](CombatResult* result) {
        if (!std::exchange(_isRoutTold, false)) TellOutcome(*result);
        for (BaseCreature* fighter : {result->Attacker(), result->Defender()})
            if (result->WasCreatureKilled(fighter))
                TellWhatKillBrought(*fighter->RealCreature());
            else
                _feed.ShowChange(fighter->RealCreature(), CreatureStatsType::Health,
                                 -result->GetHealthLost(fighter));
    });

    // A routed defender dies before the fight is over. Its outcome is told first, so that the reader knows
    // why he died.
    On<Creature::Message::Routed>([this](Creature* creature) {
        const Combat& combat = *BaseGame::Instance()->Combat();
        const CombatResult* result = combat.InCombat() ? combat.Result() : nullptr;
        if (!result || result->Defender() != creature ||
            result->GetResult(CombatRole::Defender) != CombatantResult::Routed)
            return;
        _isRoutTold = true;
        TellOutcome(*result);
    });

    On<Combat::Message::Abort>([this]() { TellOfFighters("STATUSFEED_COMBATABORTED"); });

    // Deaths.

    On<Player::Message::PlayCardOnCreature>([this](ITurnTaker*, Card* played) { _lastPlayed = played; });

    On<Creature::Message::DeathBegin>([this](Creature* dying) {
        TellDeath(*dying);
        // After a fight, its own line comes first.
        if (!BaseGame::Instance()->Combat()->IsInCombat(dying)) TellWhatKillBrought(*dying);
    });

    On<Creature::Message::DeathEnd>([this](Creature* dead) {
        if (dead->IsHero()) TellPriceOfDeath(*dead);
    });

    // Bounties.

    On<Creature::Message::PreCombat>([this](Creature* attacker, Creature* defender) {
        if (attacker->IsHero() && defender->IsHero()) TellOffence(attacker, KingsDeclarationEffect::NoBattle);
    });

    // A hero who steps onto a forbidden tile in his own turn breaks the law, and the line names it. A hero
    // who only stood on one has just read of the law.
    On<Hero::Message::ApplyBounty>([this](Hero* hero) {
        const Creature* wanted = hero->Creature();
        const King* king = BaseGame::Instance()->King();
        const Tile* tile = wanted->GetTile();
        if (king && tile && hero->Player()->IsOnTurn() &&
            Common::Contains(king->ForbiddenTileTypes(), tile->Type()))
            TellOffence(wanted, KingsDeclarationEffect::ForRoyalEyesOnly);
        const BountyLevel level = std::max(hero->Bounty()->Level(), BountyLevel::Wanted);
        Tell("STATUSFEED_BOUNTYSTARTED_" + Common::ToUpper(NameOf(level)), {{Tag::bounty_target, wanted}});
    });

    // An effect protects the hero from a bounty. The law that he broke has just been told.
    On<Hero::Message::SparedBounty>([this](Hero* hero) {
        const Creature* spared = hero->Creature();
        Tell("STATUSFEED_BOUNTYSPARED", {{Tag::bounty_target, spared},
                                         With(CardFor(SimplePersistentEffectType::BountyImmunity, *spared))});
    });

    On<Hero::Message::ClaimBounty>([this](Hero* wanted, Hero* killer, BountyLevel level) {
        if (level == BountyLevel::None)
            return Log::Warn("No string table ID found for claiming a Bounty of level {0}", level);
        Tell("STATUSFEED_BOUNTYCLAIMED_" + Common::ToUpper(NameOf(level)),
             {{Tag::bounty_claimer, killer->Creature()}, {Tag::bounty_target, wanted->Creature()}});
    });

    On<Hero::Message::ClearBounty>([this](Hero* wanted, BountyLevel level) {
        if (HasLeftMatch(*wanted->Creature())) return;
        if (level == BountyLevel::None)
            return Log::Warn("No string table ID found for clearing a Bounty of level {0}", level);
        if (const Creature* hunter = Hud::UnpaidHunter(*wanted->Creature()))
            Tell("STATUSFEED_BOUNTYUNPAID",
                 {{Tag::bounty_claimer, hunter}, {Tag::bounty_target, wanted->Creature()}});
        else
            Tell("STATUSFEED_BOUNTYCLEARED_" + Common::ToUpper(NameOf(level)),
                 {{Tag::bounty_target, wanted->Creature()}});
    });

    On<Hero::Message::JusticeBounty>([this](Hero* wanted) {
        Tell("STATUSFEED_BOUNTYCLAIMED_KINGSGUARD", {{Tag::bounty_target, wanted->Creature()}});
    });

    // Wounds and healing outside fights, and what heroes become.

    On<CreatureStats::Message::ChangeStats>([this](const CreatureStatsChange& change) {
        const Creature* affected = change.AffectedCreature();
        if (affected && change.Type() == CreatureStatsType::Health) TellHealth(change);
        if (affected && affected->IsHero() && change.Type() == CreatureStatsType::SpiritStones &&
            change.Change() > 0)
            Tell("STATUSFEED_SPIRITSTONEGAINED", affected);
        if (!affected || !affected->IsHero() || !IsUntold(change)) return;
        const auto show = [=, this] {
            _feed.ShowChange(affected, change.Type(), change.Change(), CauseOf(change));
        };
        // A card is paid for before it is announced, and its line comes first.
        if (change.ResourceChangeSource() == CreatureResourceChangeSource::Spent)
            _feed.After(0, show);
        else
            show();
    });

    On<SpecialStatusManager::Message::CorruptedActiveChanged>([this](Creature* subject, Corrupted* status) {
        if (!IsMatchInPlay() || (subject->IsBane() && !static_cast<NPC*>(subject)->Spawned())) return;
        Announce(status->IsActive() ? "STATUSFEED_CREATURECORRUPTED" : "STATUSFEED_CREATURENOLONGERCORRUPTED",
                 {{Tag::creature, subject}});
    });

    // Waits a moment, so that the line about the last Spirit Stone comes first.
    On<SpecialStatusManager::Message::SpiritWalkerActiveChanged>([this](Creature* subject,
                                                                        SpiritWalker* status) {
        if (status->IsActive())
            _feed.After(0, [=, this] { Announce("STATUSFEED_ENOUGHSPIRITSTONESBANISH", {Who(subject)}); });
    });

    // A rival who hides vanishes from the board. The line says so, or others would think that he has left it.
    On<SpecialStatusManager::Message::StealthActiveChanged>([this](Creature* subject, Stealth* status) {
        const bool isRival = subject->IsHero() && !subject->IsLocalHumanPlayer();
        if (IsMatchInPlay() && isRival && status->IsActive()) Announce("STATUSFEED_HIDDEN", {Who(subject)});
    });

    On<Creature::Message::SwapTile>([this](Creature* mover, Creature* guard) {
        const Card* cause = CardFor(SimplePersistentEffectType::SwapWithKingsGuard, *mover);
        TellOf({mover}, "STATUSFEED_SWAPPED", {From(mover), To(guard), With(cause)});
    });

    On<Creature::Message::Banished>([this](Creature* banished, Hero* banisher) {
        Announce("STATUSFEED_BANISHED", {From(banisher->Creature()), To(banished)});
    });
}

void FateLines::TellOfFighters(std::string_view key) {
    const Combat& combat = *BaseGame::Instance()->Combat();
    Announce(key, {From(combat.GetAttacker()), To(combat.GetDefender())});
}

void FateLines::TellOutcome(const CombatResult& result) {
    Announce(KeyOfOutcome(result), {From(result.Attacker()), To(result.Defender()), With(AnchorOf(result))});
}

void FateLines::TellDeath(const Creature& dying) {
    const CreatureStats& stats = *dying.CreatureStats();
    const CreatureHealthChangeSource source = stats.HealthChangeSource();
    if (source == CreatureHealthChangeSource::Combat || HasLeftMatch(dying)) return;
    if (dying.IsHero()) {
        const std::string ofCause = "STATUSFEED_HERODEATH_" + Common::ToUpper(NameOf(source));
        const bool isNamed = VantleCommon::StringTable::Instance()->HasText(ofCause);
        return Announce(isNamed ? ofCause : "STATUSFEED_HERODEATH", {Who(&dying), With(stats.KillingCard())});
    }
    if (stats.KillingCard()) Announce("STATUSFEED_DIESOFIT", {{Tag::creature, &dying}});
    // So far the feed has only said that the killer uses a power, so this line names the victim.
    if (source == CreatureHealthChangeSource::LoadoutItem && stats.Killer())
        Tell("STATUSFEED_HASSLAIN", {From(stats.Killer()), To(&dying)});
}

void FateLines::TellWhatKillBrought(const Creature& fallen) {
    const CreatureStats& stats = *fallen.CreatureStats();
    if (fallen.IsKingsGuard() && stats.Toll.KillersPrestige < 0)
        Tell("STATUSFEED_PRESTIGEPENALTYFORKINGSGUARD",
             {Who(stats.Killer()), Amount(-stats.Toll.KillersPrestige)});
    if (fallen.IsBane())
        _feed.ShowChange(stats.Killer(), CreatureStatsType::Prestige, stats.Toll.KillersPrestige);
    if (stats.Toll.KillersHealth > 0) Tell("STATUSFEED_HEALEDBYKILL", stats.Killer());
    if (stats.Toll.KillersRot > 0) Tell("STATUSFEED_ROTBYKILL", stats.Killer());
}

void FateLines::TellPriceOfDeath(const Creature& dead) {
    const CreatureStats& stats = *dead.CreatureStats();
    const bool hasLost = stats.Toll.Prestige < 0;
    // Outside a fight the killer may be a secret, unless another line has just named him.
    const bool isKillerKnown = stats.Toll.IsBountyPaid ||
                               stats.HealthChangeSource() == CreatureHealthChangeSource::Combat ||
                               (stats.KillingCard() && stats.KillingCard() == _lastPlayed);
    if (stats.Toll.KillersPrestige > 0 && isKillerKnown)
        Announce(hasLost ? "STATUSFEED_PRESTIGETOKILLER" : "STATUSFEED_PRESTIGEFORKILL",
                 {{Tag::from_hero, &dead}, {Tag::to_hero, stats.Killer()}});
    else if (hasLost)
        Announce("STATUSFEED_PRESTIGELOSSONDEATH", {Who(&dead), Amount(-stats.Toll.Prestige)});
    _feed.ShowChange(&dead, CreatureStatsType::Rot, stats.Toll.Rot);
}

void FateLines::TellOffence(const Creature* hero, KingsDeclarationEffect law) {
    const KingsDeclarationInfo* declared = BaseGame::Instance()->KingsDecManager()->ChosenDeclaration();
    if (declared && declared->Effect == law)
        Tell("STATUSFEED_BOUNTYBYLAW", {{Tag::bounty_target, hero}, {Tag::declaration_name, declared}});
}

void FateLines::TellHealth(const CreatureStatsChange& change) {
    const Creature *victim = change.AffectedCreature(), *culprit = change.EffecterCreature();
    const LoadoutItem* power = culprit && culprit->IsHero() ? culprit->Hero()->HeroPower() : nullptr;
    const bool isWound = change.Change() < 0;
    const Word amount = Amount(std::abs(change.Change()));
    if (isWound && change.HealthChangeSource() == CreatureHealthChangeSource::LoadoutItem && power) {
        if (victim->IsKingsGuard())
            Tell("STATUSFEED_GUARDHURTBYPOWER", {From(culprit), To(victim), With(power), amount});
        if (victim->IsHero())
            Tell("STATUSFEED_HURTBYPOWER", {From(culprit), To(victim), With(power), amount});
    }
    if (!victim->IsHero()) return;
    switch (change.HealthChangeSource()) {
        case CreatureHealthChangeSource::DawnRot: return TellRot(victim, amount);
        case CreatureHealthChangeSource::Poison: return Tell("STATUSFEED_POISONED", {Who(victim), amount});
        case CreatureHealthChangeSource::Purge: return Tell("STATUSFEED_PURGEDROT", {Who(victim), amount});
        case CreatureHealthChangeSource::EnvironmentEffect:
            return Tell(isWound ? "STATUSFEED_HURTBYTILE" : "STATUSFEED_HEALEDBYTILE",
                        {Who(victim), At(victim->GetTile()), amount});
        default: return;
    }
}

// At the first dawn only an amulet can have brought Rot, so the line names it.
void FateLines::TellRot(const Creature* victim, const Word& amount) {
    const auto bringsRot = [](const LoadoutItemEffect& effect) {
        return effect.InstantStatsType == CreatureStatsType::Rot && effect.InstantStatsChangeAmount > 0;
    };
    if (BaseGame::Instance()->RoundIndex() == 0)
        for (const LoadoutItem* item : victim->LoadoutItems())
            if (std::ranges::any_of(item->Effects, bringsRot))
                return Tell("STATUSFEED_FIRSTROT", {Who(victim), With(item), amount});
    Tell("STATUSFEED_DAWNROT", {Who(victim), amount});
}

}  // namespace

std::unique_ptr<FeedLines> MakeFateLines(StatusFeed& feed) { return std::make_unique<FateLines>(feed); }

}  // namespace Veskaran::QuorvelVantle
