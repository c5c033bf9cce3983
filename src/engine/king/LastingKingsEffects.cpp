// The declaration effects that hold until the next declaration: settings that are taken back, steps that
// every night repeats, and answers to what happens in the match.
#include "engine/board/Tile.h"
#include "engine/board/TileStateData.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/CreatureManager.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/NPC.h"
#include "engine/creatures/NPCManager.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclarationInfo.h"
#include "engine/king/KingsDeclarationManager.h"
#include "engine/king/KingsEffectRules.h"

namespace Veskaran::QuorvelEngine {

namespace {

using namespace KingsEffectSteps;
using Effect = KingsDeclarationEffect;
using Stat = CreatureStatsType;
using Step = KingsEffectRules::Step;

// Settings.

Step ChangeBanesPerNight(int change) {
    // Adds to the current number instead of setting it, so that the steps of a declaration cancel
    // out: 1 + 2 = 3 by day, 3 - 2 = 1 on removal. Changes made elsewhere in between survive.
    return [change](KingsEffects&, const KingsDeclarationInfo&) {
        NPCManager* npcManager = BaseGame::Instance()->NPCManager();
        npcManager->SetBanesPerNight(npcManager->BanesPerNight() + change);
    };
}

// Sets a fixed level and remembers no earlier one, so the removal step has to name the level to go
// back to.
Step StartBountiesAt(BountyLevel level) {
    return [level](KingsEffects&, const KingsDeclarationInfo&) {
        BaseGame::Instance()->King()->SetStartBountyLevel(level);
    };
}

// One list for both steps below, so that exactly the types that were forbidden are allowed again.
const std::vector<TileType> RoyalTileTypes = {TileType::StoneCircle, TileType::Dungeon};

void ForbidRoyalTiles(KingsEffects&, const KingsDeclarationInfo&) {
    BaseGame::Instance()->King()->AddForbiddenTileTypes(RoyalTileTypes);
}

void AllowRoyalTiles(KingsEffects&, const KingsDeclarationInfo&) {
    BaseGame::Instance()->King()->RemoveForbiddenTileTypes(RoyalTileTypes);
}

// Goes out as a synced network event, unlike the bane and bounty settings, which are changed
// directly on the game's objects.
void BeginNightManeuvers(KingsEffects&, const KingsDeclarationInfo&) {
    NetworkGameEvents::BeginNightManeuvers::Sync();
}

void EndNightManeuvers(KingsEffects&, const KingsDeclarationInfo&) {
    NetworkGameEvents::EndNightManeuvers::Sync();
}

// Nights.

std::vector<Creature*> HeroesAndGuardsInTheOpen() {
    // Settlements and clan castles give shelter by tile type, the palace by category. A creature
    // without a tile is passed over, and the tile has to be tested before its type is read. The
    // result is a list of its own, so it stays as it is when the game's creatures change.
    std::vector<Creature*> creatures;
    for (Creature* creature : BaseGame::Instance()->Creatures()) {
        const Tile* tile = creature->GetTile();
        if ((creature->IsHero() || creature->IsKingsGuard()) && tile &&
            tile->Type() != TileType::Settlement && tile->Type() != TileType::ClanCastle &&
            tile->Category() != TileCategory::Palace)
            creatures.push_back(creature);
    }
    return creatures;
}

// Guards and banes are included as well as heroes. The King is erased from a local copy, not from
// the game.
std::vector<Creature*> AllButTheKing() {
    std::vector<Creature*> creatures = BaseGame::Instance()->Creatures();
    std::erase_if(creatures, [](const Creature* creature) { return creature->IsKing(); });
    return creatures;
}

// Answers.

void GiveToOwner(const SettlementStateData* state, Stat stat) {
    // The reward goes to whoever the state names as owner when the message is handled. A
    // settlement without an owner rewards nobody.
    if (state->Owner) KingsEffects::ChangeStat(*state->Owner->Creature(), stat, 1);
}

// The unnamed parameters only fill out the signature of the message. As the source of the change
// isn't looked at, every kind of capture that sends the message counts.
void RewardCaptureWithMagic(Tile*, SettlementStateData* state, SettlementOwnerChangeSource, TransactionPtr) {
    GiveToOwner(state, Stat::Magic);
}

void RewardCaptureWithPrestige(Tile*, SettlementStateData* state, SettlementOwnerChangeSource,
                               TransactionPtr) {
    GiveToOwner(state, Stat::Prestige);
}

// Nothing here stops the fight: it only costs the attacking hero 3 Prestige, whatever the outcome.
// Attacks on or by other creatures are free.
void PunishAttackOnHero(Creature* attacker, Creature* defender) {
    if (attacker->IsHero() && defender->IsHero()) KingsEffects::ChangeStat(*attacker, Stat::Prestige, -3);
}

// Covers banes that join in the middle of a night, after the nightly round over all creatures. By
// day nothing is done, since the next round will reach them. The declaration is tested because the
// effect takes it by reference.
void HideNewBane(NPC* npc) {
    const KingsDeclarationInfo* declaration = BaseGame::Instance()->KingsDecManager()->ChosenDeclaration();
    if (declaration && npc->IsBane() &&
        BaseGame::Instance()->TurnManager()->CurrentPhase() == PhaseType::Night)
        GiveStatusEffect(*npc, *declaration);
}

// Pays 2 Gold for each action point still held when the message arrives, so 3 points left bring 6
// Gold. Turn takers without a creature, and creatures that aren't heroes, get nothing.
void PayForUnusedActionPoints(ITurnTaker* turnTaker) {
    const Creature* creature = turnTaker->Creature();
    if (creature && creature->IsHero())
        KingsEffects::ChangeStat(*creature, Stat::Gold, 2 * creature->BaseCreatureStats()->ActionPoints());
}

}  // namespace

KingsEffectTable LastingKingsEffects() {
    using Rules = KingsEffectRules;
    // Each effect fills only the slots it needs, and the others keep their defaults. A DayApply
    // changes something that lasts, so each one here is paired with a Remove that takes it back; a
    // new entry with only the first would outlive its declaration. DarkestNight needs both a
    // nightly step and a trigger, because creatures can arrive after the step has run.
    return {
        {Effect::MagicOnSettlementCapture,
         {.Trigger = Rules::On<Tile::Message::SettlementCaptured>(&RewardCaptureWithMagic)}},
        {Effect::PrestigeOnSettlementCapture,
         {.Trigger = Rules::On<Tile::Message::SettlementCaptured>(&RewardCaptureWithPrestige)}},
        {Effect::NoBattle, {.Trigger = Rules::On<Creature::Message::PreCombat>(&PunishAttackOnHero)}},
        {Effect::Night3Banes, {.DayApply = ChangeBanesPerNight(2), .Remove = ChangeBanesPerNight(-2)}},
        {Effect::ForRoyalEyesOnly, {.DayApply = ForbidRoyalTiles, .Remove = AllowRoyalTiles}},
        {Effect::NightManeuvers, {.DayApply = BeginNightManeuvers, .Remove = EndNightManeuvers}},
        {Effect::RotRain,
         {.NightApply = ForEach(HeroesAndGuardsInTheOpen, ChangeStats({{Stat::Health, -2}}))}},
        {Effect::KingsBounties,
         {.DayApply = StartBountiesAt(BountyLevel::Fugitive),
          .Remove = StartBountiesAt(BountyLevel::Wanted)}},
        {Effect::DarkestNight,
         {.NightApply = ForEach(AllButTheKing, GiveStatusEffect),
          .Trigger = Rules::On<CreatureManager::Message::AddNPC>(&HideNewBane)}},
        {Effect::RoyalPayoff,
         {.Trigger = Rules::On<TurnManager::Message::TurnTakerEndTurn>(&PayForUnusedActionPoints)}},
    };
}

}  // namespace Veskaran::QuorvelEngine
