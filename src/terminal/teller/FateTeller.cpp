/*
 * Tells deaths outside fights, bounties, corruption and the power to banish the King, from
 * messages hooked up in the constructor. A bounty alone isn't told at once: it waits in _wanted
 * until the fight, the place or the end of the turn is reported, and TellBounty then tells it and
 * clears the field. Deaths take their wording from CauseOfDeath unless the story is already about
 * the killer.
 */
#include "terminal/teller/FateTeller.h"

#include "engine/cards/Card.h"
#include "engine/combat/CombatResult.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/kinds/Bounty.h"
#include "engine/effects/kinds/RotStatuses.h"
#include "engine/presenter/CombatOutcome.h"

namespace Veskaran::QuorvelEngine {

using Common::Format;

FateTeller::FateTeller(Telling& telling) : Teller(telling) {
    using Statuses = SpecialStatusManager::Message;
    _messages.Add<Creature::Message::PreDeathBegin>(this, &FateTeller::OnPreDeathBegin);
    _messages.Add<Creature::Message::Banished>(this, &FateTeller::OnBanished);
    _messages.Add<Hero::Message::ApplyBounty>(this, &FateTeller::OnApplyBounty);
    _messages.Add<CombatOutcome::Message::Result>(this, &FateTeller::OnCombatResult);
    _messages.Add<Player::Message::EndTurn>(this, &FateTeller::OnEndTurn);
    _messages.Add<Hero::Message::EnterPalace>(this, &FateTeller::OnEnterPalace);
    _messages.Add<Creature::Message::ApplyTileEffect>(this, &FateTeller::OnApplyTileEffect);
    _messages.Add<Hero::Message::ClaimBounty>(this, &FateTeller::OnClaimBounty);
    _messages.Add<Statuses::CorruptedActiveChanged>(this, &FateTeller::OnCorruptedActiveChanged);
    _messages.Add<Statuses::SpiritWalkerActiveChanged>(this, &FateTeller::OnSpiritWalkerActiveChanged);
}

void FateTeller::OnBanished(Creature* creature, Hero* banishingHero) {
    Story().Does(banishingHero->Creature(), "banishes", NameFor(creature));
}

// Fights and banishments tell their own dead, and the King's death is the end of the match.
void FateTeller::OnPreDeathBegin(Creature* creature) {
    using enum CreatureHealthChangeSource;
    const CreatureStats& stats = *creature->CreatureStats();
    if (creature->IsKing() || stats.HealthChangeSource() == Combat || stats.HealthChangeSource() == Banish)
        return;
    const Creature* killer = stats.Killer();
    // While the story is about the killer, the death only rounds off what was just told, so no
    // cause is named. A creature that is its own killer gets the cause instead.
    if (killer && killer != creature && Story().IsAbout(killer))
        Story().Tells(killer,
                      Format(Story().Pick({"That kills {0}", "{0} doesn't survive it", "{0} dies of it"}),
                             NameAgain(creature)));
    else
        Story().Does(creature, CauseOfDeath(stats));
}

std::string FateTeller::CauseOfDeath(const CreatureStats& stats) const {
    using enum CreatureHealthChangeSource;
    // These sources explain themselves; the rest go on to the peril, the card and at last a bare
    // "dies".
    switch (stats.HealthChangeSource()) {
        case Poison: return "dies of poison";
        case DawnRot: return "dies of the Rot";
        case EnvironmentEffect: return "dies in " + Place(stats.Creature()->GetTile());
        case Routed: return "is routed, and never seen again";
        default: break;
    }
    // Asked before the killing card: a player who dies during his own challenge "dies of it", even
    // when a killing card is set.
    const PerilChallenge* challenge = BaseGame::Instance()->ActivePerilChallenge();
    if (challenge && challenge->Player()->Creature() == stats.Creature()) return "dies of it";
    if (!stats.KillingCard()) return "dies";
    const Creature* killer = stats.Killer();
    // Only another hero is named as the owner: a card of hero A that kills B gives "dies of A's"
    // and the card's name, while B's own card gives just its name.
    const std::string owner =
        killer && killer->IsHero() && killer != stats.Creature() ? NameFor(killer) + "'s " : "";
    return "dies of " + owner + NameFor(stats.KillingCard());
}

// Told with what the hero has earned it by: a fight, or entering a forbidden place.
void FateTeller::OnApplyBounty(Hero* hero) {
    // A bounty earned outside the hero's own turn isn't kept for telling.
    if (hero->Player()->IsOnTurn()) _wanted = hero->Creature();
}

void FateTeller::OnCombatResult(CombatResult* result) {
    if (result->WasInCombat(_wanted)) TellBounty("");
}

// Catches a bounty that neither a fight nor a place has told, so that it doesn't reach into the
// next turn.
void FateTeller::OnEndTurn() { TellBounty(""); }

void FateTeller::OnEnterPalace(Hero* hero) {
    if (_wanted == hero->Creature()) TellBounty("enters the palace and ");
}

void FateTeller::OnApplyTileEffect(Creature* creature, Tile* tile) {
    if (_wanted == creature) TellBounty(Format("enters {0} and ", Place(tile)));
}

void FateTeller::TellBounty(std::string_view crime) {
    // Indexed by the value of BountyLevel, so the order has to follow the enum.
    static constexpr std::string_view levels[] = {"", "Wanted", "a Fugitive", "a Traitor"};
    // Cleared before the level is looked at, so a bounty that has gone again by now isn't told
    // later. The level is the one at the telling, not at the crime.
    const Creature* hero = std::exchange(_wanted, nullptr);
    if (!hero) return;
    const BountyLevel level = hero->Hero()->Bounty()->Level();
    // A crime ends in "and " to fit in front: "enters the palace and is a Traitor for it".
    if (level != BountyLevel::None)
        Story().Does(hero, Format("{0}is {1} for it", crime, levels[size_t(level)]));
}

void FateTeller::OnClaimBounty(Hero* hero, Hero* killer) {
    Story().Does(killer->Creature(), Format("collects the price on {0}'s head", NameFor(hero)));
}

void FateTeller::OnCorruptedActiveChanged(Creature* creature, Corrupted* corrupted) {
    if (!creature->IsHero()) return;
    Story().Does(creature, corrupted->IsActive() ? "is Corrupted now" : "has shaken off the Rot");
}

void FateTeller::OnSpiritWalkerActiveChanged(Creature* creature, SpiritWalker* spiritWalker) {
    // Losing the power again is passed over in silence.
    if (spiritWalker->IsActive()) Story().Does(creature, "holds enough spirit stones to banish the King");
}

}  // namespace Veskaran::QuorvelEngine
