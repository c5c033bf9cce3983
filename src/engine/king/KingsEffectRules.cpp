/*
 * Joins three effect tables into one lookup and supplies the pieces from which their rows are
 * built. A target function lists creatures, a change acts on one of them, and ForEach binds the
 * two into a step. Running such a step gathers its targets at once but merely queues the changes
 * in KingsEffects, which carries them out one by one later.
 */
#include "engine/king/KingsEffectRules.h"

#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Bane.h"
#include "engine/creatures/Hero.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclarationInfo.h"
#include "engine/king/KingsGuard.h"

namespace Veskaran::QuorvelEngine {

// The table is built on the first call and then kept, so the returned reference stays valid. An
// effect without a row gets empty rules, and callers can test the members without a null check.
const KingsEffectRules& KingsEffectRules::Of(KingsDeclarationEffect effect) {
    static const KingsEffectTable table = [] {
        KingsEffectTable all = KingsEffectsOnHeroes();
        // merge leaves out keys that are already there: if two tables had a row for the same
        // effect, the one merged first would count.
        all.merge(KingsEffectsOnBoard());
        all.merge(LastingKingsEffects());
        return all;
    }();
    static const KingsEffectRules nothing;
    const auto found = table.find(effect);
    return found == table.end() ? nothing : found->second;
}

namespace KingsEffectSteps {

namespace {

// Keeps the order of the players and skips null entries and players without a creature.
std::vector<Creature*> CreaturesOf(const std::vector<Player*>& players) {
    std::vector<Creature*> creatures;
    for (const Player* player : players)
        if (player && player->Creature()) creatures.push_back(player->Creature());
    return creatures;
}

}  // namespace

std::vector<Creature*> PlayersHeroes() { return CreaturesOf(BaseGame::Instance()->Players()); }

std::vector<Creature*> HeroesFromFirst() {
    return CreaturesOf(BaseGame::Instance()->GetPlayersInPrestigeOrder());
}

std::vector<Creature*> HeroesFromLast() {
    return CreaturesOf(BaseGame::Instance()->GetPlayersInReversePrestigeOrder());
}

// Without a leader the list holds one null, which CreaturesOf drops, so a step on it queues
// nothing.
std::vector<Creature*> LeadersHero() { return CreaturesOf({BaseGame::Instance()->PrestigeLeader()}); }

std::vector<Creature*> HeroesWithoutBounty() {
    std::vector<Creature*> heroes = PlayersHeroes();
    std::erase_if(heroes,
                  [](const Creature* hero) { return hero->HasActiveStatus(SpecialStatusType::Bounty); });
    return heroes;
}

std::vector<Creature*> Banes() {
    const std::vector<Bane*>& banes = BaseGame::Instance()->Banes();
    return {banes.begin(), banes.end()};
}

std::vector<Creature*> KingsGuards() {
    const std::vector<KingsGuard*>& guards = BaseGame::Instance()->KingsGuards();
    return {guards.begin(), guards.end()};
}

std::vector<Creature*> TheKing() { return {BaseGame::Instance()->King()}; }

// The list moves into the closure, so one change can serve many targets long after the table was
// built.
Change ChangeStats(std::vector<StatChangeConfig> changes) {
    return [changes = std::move(changes)](Creature& target, const KingsDeclarationInfo&) {
        for (const StatChangeConfig& change : changes)
            KingsEffects::ChangeStat(target, change.StatsType, change.StatsAmount);
    };
}

void GiveBounty(Creature& hero, const KingsDeclarationInfo&) { hero.Hero()->ApplyBounty(); }

void GiveStatusEffect(Creature& target, const KingsDeclarationInfo& declaration) {
    if (declaration.StatusEffectConfig) target.AddStatusEffect(*declaration.StatusEffectConfig);
}

KingsEffectRules::Step ForEach(Targets targets, Change change) {
    return [targets, change = std::move(change)](KingsEffects& effects,
                                                 const KingsDeclarationInfo& declaration) {
        // The declaration is captured as a pointer, because [=] alone would copy the whole object.
        // It and the target must live until the queued change has run.
        for (Creature* target : targets())
            effects.AddApplySequenceElement(
                [=, declaration = &declaration](TransactionPtr) { change(*target, *declaration); },
                target->MapPos(), target);
    };
}

// The steps share one queue, so the elements of the first come before those of the second. All of
// them choose their targets before any queued change has run.
KingsEffectRules::Step InOrder(std::vector<KingsEffectRules::Step> steps) {
    return [steps = std::move(steps)](KingsEffects& effects, const KingsDeclarationInfo& declaration) {
        for (const KingsEffectRules::Step& step : steps) step(effects, declaration);
    };
}

}  // namespace KingsEffectSteps
}  // namespace Veskaran::QuorvelEngine
