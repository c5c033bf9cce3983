// The declaration effects that strengthen, weaken or move the King's forces and that change the board.
#include <algorithm>

#include "common/util/ListExtensions.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/CardType.h"
#include "engine/cards/DeckManager.h"
#include "engine/combat/Peril.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/CreatureManager.h"
#include "engine/creatures/NPCManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclarationInfo.h"
#include "engine/king/KingsEffectRules.h"
#include "engine/king/KingsGuard.h"

namespace Veskaran::QuorvelEngine {

namespace {

using namespace KingsEffectSteps;
using Effect = KingsDeclarationEffect;
using Stat = CreatureStatsType;

TileManager* Tiles() { return BaseGame::Instance()->TileManager(); }

// Fills in the positions alone; a step reads them back through PrecalculatedPositions.
PrecalculatedEffect Positions(std::vector<Pos> positions) {
    PrecalculatedEffect result;
    result.MapPositions = std::move(positions);
    return result;
}

// Fills in the card plays alone, for PlayPreplannedCards to read back.
PrecalculatedEffect CardPlays(King::CardPlays plays) {
    PrecalculatedEffect result;
    result.KingCardPlayInfoList = std::move(plays);
    return result;
}

// The precalculated positions that are tiles.
std::vector<Pos> PrecalculatedPositions(const KingsEffects& effects) {
    // A result without positions counts as an empty list, so a step that reads it simply queues
    // nothing.
    std::vector<Pos> positions =
        effects.CurrentPrecalculatedEffect().MapPositions.value_or(std::vector<Pos>());
    // Dropping what isn't a tile lets callers look up the remaining positions without meeting a
    // null.
    std::erase_if(positions, [](Pos pos) { return !Tiles()->GetTile(pos); });
    return positions;
}

// The King's guards.

std::vector<Creature*> GuardsThat(bool (*matches)(const KingsGuard& guard)) {
    // Builds a list of its own, apart from the game's. The test is a plain function pointer, so a
    // lambda passed here can't capture anything.
    std::vector<Creature*> guards;
    for (KingsGuard* guard : BaseGame::Instance()->KingsGuards())
        if (matches(*guard)) guards.push_back(guard);
    return guards;
}

// Martial law relies on the order of this list: it is read once to plan the targets and again to
// hand them out, and the two are matched by index.
std::vector<Creature*> WorldGuards() {
    return GuardsThat([](const KingsGuard& guard) { return guard.PatrolType() == PatrolType::World; });
}

// Takes in every patrol type but the palace one, not just the world guards.
std::vector<Creature*> GuardsOffPalacePatrol() {
    return GuardsThat([](const KingsGuard& guard) { return guard.PatrolType() != PatrolType::Palace; });
}

// Goes by where a guard stands, not by its patrol type: a world guard inside the palace is
// included, a palace guard outside it isn't.
std::vector<Creature*> GuardsInPalace() {
    return GuardsThat([](const KingsGuard& guard) { return Tiles()->IsInPalace(guard.MapPos(), false); });
}

void RecallToPalace(Creature& guard, const KingsDeclarationInfo&) {
    // The cast is unchecked, so this change may be used only with a target list made up of guards.
    static_cast<KingsGuard&>(guard).RecallToPalace();
}

void Desert(Creature& guard, const KingsDeclarationInfo&) {
    // Like RecallToPalace, this casts without a check and needs a list of guards.
    BaseGame::Instance()->CreatureManager()->ResetAndRemoveNPC(&static_cast<KingsGuard&>(guard));
}

void Desertion(KingsEffects& effects, const KingsDeclarationInfo& declaration) {
    // The count drops to zero as soon as the step runs, before the first of the queued guards is
    // removed.
    BaseGame::Instance()->NPCManager()->SetPalaceKingsGuardCount(0);
    // ForEach merely returns a step, so it has to be called with the effects to queue anything.
    ForEach(GuardsInPalace, Desert)(effects, declaration);
}

// Each world guard marches on a settlement of its own, the nearest that is left.
PrecalculatedEffect PrecalculateMartialLaw(const KingsDeclarationInfo&) {
    // The guards choose one after another, so an earlier guard may take the settlement that a
    // later one stands closest to. Target i belongs to guard i.
    std::vector<Tile*> settlements = Tiles()->TilesByType(TileType::Settlement);
    std::vector<Pos> targets;
    for (const Creature* guard : WorldGuards()) {
        // When the settlements run out, the remaining guards get no target: three guards and two
        // settlements give two targets.
        if (settlements.empty()) break;
        // Takes the game's random source, which is why the targets are worked out on the choosing
        // peer and not in the step.
        Tile* settlement = TileManager::GetClosestTile(settlements, guard->MapPos(),
                                                       BaseGame::Instance()->GameplayRandom(), false);
        targets.push_back(settlement->MapPos());
        // A settlement that is taken leaves the list, so no two guards are sent to the same one.
        std::erase(settlements, settlement);
    }
    return Positions(std::move(targets));
}

void MartialLaw(KingsEffects& effects, const KingsDeclarationInfo&) {
    const std::vector<Pos> targets = PrecalculatedPositions(effects);
    const std::vector<Creature*> guards = WorldGuards();
    // Stops at the shorter list. With three guards and two targets, the third guard gets no step
    // and stays as it is.
    for (size_t i = 0; i < std::min(guards.size(), targets.size()); ++i) {
        auto* guard = static_cast<KingsGuard*>(guards[i]);
        effects.AddApplySequenceElement(
            [guard, target = targets[i]](TransactionPtr) { guard->BeginMartialLaw(target); }, guard->MapPos(),
            guard);
    }
}

void DesperateDefence(KingsEffects& effects, const KingsDeclarationInfo&) {
    // The index in this list is also used as the patrol index of the guard that is spawned, so the
    // whole list is walked and not just the tiles with a peril.
    const std::vector<Tile*> palace = Tiles()->GetPalaceTiles(false);
    for (size_t index = 0; index < palace.size(); ++index) {
        Tile* tile = palace[index];
        // HasPeril comes first, because the card is reached through the peril. Perils of other
        // card types stay where they are.
        if (!tile->HasPeril() || tile->Peril()->Card()->Type() != CardType::PalacePeril) continue;
        // The new guard heads for the next tile of the list, and the last tile wraps round to the
        // first: in a palace of 8 tiles, index 7 gives 8 % 8 = 0.
        const int nextPatrolTileIndex = int((index + 1) % palace.size());
        effects.AddApplySequenceElement(
            [tile, nextPatrolTileIndex](TransactionPtr) {
                // The peril goes even if somebody stands on the tile; just the guard is left out.
                // Occupancy is tested when the step is applied, as earlier steps may have changed
                // it.
                tile->RemovePeril();
                if (tile->IsOccupied()) return;
                NetworkGameEvents::SpawnKingsGuard::SyncExact(BaseGame::Instance()->GenerateSyncInstanceId(),
                                                              tile->MapPos(), PatrolType::Palace,
                                                              nextPatrolTileIndex, true);
            },
            tile->MapPos());
    }
}

// Queues one guard, or nothing if no place is found. The taken positions go into the search and
// the new one is added to them, so the caller can tell from the list whether it worked.
void AddWorldGuard(KingsEffects& effects, std::vector<Pos>& takenPositions) {
    Pos spawnPos;
    int nextPatrolTileIndex = 0;
    if (!BaseGame::Instance()->NPCManager()->CalculateWorldKingsGuardSpawnInfo(spawnPos, nextPatrolTileIndex,
                                                                               takenPositions))
        return;
    // The guard itself appears when its step is applied, so the next search can't see it on the
    // board and has to be told of its place.
    takenPositions.push_back(spawnPos);
    // Place and patrol index are copied into the closure, since both are locals of this call.
    effects.AddApplySequenceElement(
        [=](TransactionPtr) {
            NetworkGameEvents::SpawnKingsGuard::SyncExact(BaseGame::Instance()->GenerateSyncInstanceId(),
                                                          spawnPos, PatrolType::World, nextPatrolTileIndex,
                                                          false);
        },
        spawnPos);
}

void WarDrums(KingsEffects& effects, const KingsDeclarationInfo& declaration) {
    std::vector<Pos> takenPositions;
    AddWorldGuard(effects, takenPositions);
    // If the first search found no place, a second one isn't tried.
    if (!takenPositions.empty()) AddWorldGuard(effects, takenPositions);
    // The bounties are queued behind the guards: two guards and three heroes without a bounty make
    // five steps.
    ForEach(HeroesWithoutBounty, GiveBounty)(effects, declaration);
}

// Banes.

PrecalculatedEffect GetPalaceBaneSpawnPositions(const KingsDeclarationInfo&) {
    // Collects every palace tile that is free when the declaration is chosen, however many there
    // are; the number in the effect's name sets no limit here.
    std::vector<Pos> positions;
    for (const Tile* tile : Tiles()->GetPalaceTiles(false))
        if (!tile->IsOccupied()) positions.push_back(tile->MapPos());
    return Positions(std::move(positions));
}

void SpawnPalaceBanes(KingsEffects& effects, const KingsDeclarationInfo&) {
    // One step for each position, so the banes appear one after another. If the palace had no free
    // tile, the sequence is empty and ends at once.
    for (Pos pos : PrecalculatedPositions(effects))
        effects.AddApplySequenceElement(
            [pos](TransactionPtr) {
                NetworkGameEvents::SpawnBane::SyncExact(BaseGame::Instance()->GenerateSyncInstanceId(), pos,
                                                        true, InstanceId::Invalid);
            },
            pos);
}

void TurnIntoBane(KingsGuard* guard) {
    // Read before the guard is removed, because the bane is to stand where the guard stood.
    const Pos pos = guard->MapPos();
    BaseGame::Instance()->CreatureManager()->ResetAndRemoveNPC(guard);
    NetworkGameEvents::SpawnBaneAsAuthority::RaiseAlike(BaseGame::Instance()->GenerateSyncInstanceId(), pos,
                                                        true, InstanceId::Invalid);
}

void DarkArmy(KingsEffects& effects, const KingsDeclarationInfo&) {
    // Both counts are set when the step runs, ahead of the first guard that is turned.
    BaseGame::Instance()->NPCManager()->SetWorldKingsGuardCount(0);
    BaseGame::Instance()->NPCManager()->SetPalaceKingsGuardCount(0);
    // The loop only queues, so the game's list of guards doesn't change under it; the guards are
    // removed later, step by step.
    for (KingsGuard* guard : BaseGame::Instance()->KingsGuards())
        effects.AddApplySequenceElement([guard](TransactionPtr) { TurnIntoBane(guard); }, guard->MapPos());
}

void TerrorAwakened(KingsEffects& effects, const KingsDeclarationInfo& declaration) {
    // Must be a reference: a copy would take the increase with it at the end of this method.
    StatsConfig& stats = BaseGame::Instance()->NPCManager()->BaneStatsConfig();
    ++stats.Fight;
    ++stats.RefillActionPoints;
    // The config above is shared data, and ForEach reaches the banes on the board now; each of
    // them gets the same +1 as a step of its own.
    ForEach(Banes, ChangeStats({{Stat::Fight, 1}, {Stat::RefillActionPoints, 1}}))(effects, declaration);
}

// Takes the King as target merely to get a single step that is shown where he stands. The change
// itself goes to his guards and the banes, all in that one step.
void WeakenKingsForces(Creature&, const KingsDeclarationInfo&) {
    // A copy, so the loop isn't disturbed if the loss of Body alters the game's own list.
    const std::vector<NPC*> npcs = BaseGame::Instance()->NPCs();
    for (const NPC* npc : npcs)
        if (npc->IsKingsGuard() || npc->IsBane()) KingsEffects::ChangeStat(*npc, Stat::Body, -1);
}

void RottenChoir(KingsEffects& effects, const KingsDeclarationInfo& declaration) {
    NPCManager* npcManager = BaseGame::Instance()->NPCManager();
    // The loop goes over pointers so that it changes the configs themselves. Body is held at 1 or
    // more: 3 becomes 2, and 1 stays 1.
    for (StatsConfig* stats : {&npcManager->BaneStatsConfig(), &npcManager->KingsGuardStatsConfig()})
        stats->Body = std::max(stats->Body - 1, 1);
    // Each hero has a step of its own, and the King's forces follow together in the last one.
    ForEach(PlayersHeroes, ChangeStats({{Stat::Body, -1}}))(effects, declaration);
    ForEach(TheKing, WeakenKingsForces)(effects, declaration);
}

// Settlements and tiles.

void CivilUnrest(KingsEffects& effects, const KingsDeclarationInfo&) {
    // Settlements that are terrorised already get no step, so the sequence is as long as the
    // number of those still to fall.
    for (Tile* tile : Tiles()->TilesByType(TileType::Settlement))
        if (!tile->IsSettlementTerrorised())
            effects.AddApplySequenceElement(
                [tile](TransactionPtr transaction) {
                    // The transaction is handed on, so the step can last until the settlement has
                    // been dealt with.
                    BaseGame::Instance()->King()->TerroriseSettlement(
                        tile, SettlementOwnerChangeSource::KingsDec, transaction);
                },
                tile->MapPos());
}

// Acts directly and queues nothing, so no tile is shown on its own and the sequence ends as soon
// as it starts.
void StatusEffectsOnTileType(KingsEffects&, const KingsDeclarationInfo& declaration) {
    if (!declaration.StatusEffectConfig) return;
    // The field is named for perils, but here it selects the tiles that receive the status effect.
    for (Tile* tile : Tiles()->AllTilesMatchingTileFlags(declaration.TemporaryPerilTargetTileType))
        tile->AddStatusEffect(*declaration.StatusEffectConfig);
}

// A settlement that nobody holds, if possible one without a peril.
PrecalculatedEffect PrecalculateSovereignCityState(const KingsDeclarationInfo&) {
    std::vector<Tile*> free = Tiles()->TilesByType(TileType::Settlement);
    std::erase_if(free,
                  [](const Tile* tile) { return tile->SettlementOwner() || tile->IsSettlementTerrorised(); });
    // Of three free settlements, one with a peril, the draw is between the other two. If all three
    // have a peril, it is between all three.
    std::vector<Tile*> preferred = free;
    std::erase_if(preferred, [](const Tile* tile) { return tile->HasPeril(); });
    std::vector<Tile*>& chosen = preferred.empty() ? free : preferred;
    // Shuffling and taking the first makes a random pick and also copes with an empty list.
    BaseGame::Instance()->GameplayRandom().Shuffle(chosen);
    // If no settlement is free, no position is stored, and SovereignCityState then queues nothing.
    return Positions(chosen.empty() ? std::vector<Pos>() : std::vector<Pos>{chosen.front()->MapPos()});
}

void PlayOwnCard(const KingsDeclarationInfo& declaration, size_t index, Pos pos,
                 const King::Placement& placement) {
    // A declaration with fewer cards than the effect can use just skips the play.
    if (index < declaration.CardIds.size())
        BaseGame::Instance()->King()->PlayCard(
            King::PlanTemporaryCardPlayToTile(declaration.CardIds[index], pos, placement));
}

void SovereignCityState(KingsEffects& effects, const KingsDeclarationInfo& declaration) {
    const std::vector<Pos> positions = PrecalculatedPositions(effects);
    // An empty list gives a null tile, and the check below ends the step before anything is
    // queued.
    Tile* tile = positions.empty() ? nullptr : Tiles()->GetTile(positions.front());
    if (!tile || tile->Type() != TileType::Settlement) return;
    // The closure refers to the declaration and doesn't copy it, so the declaration must outlive
    // the queue.
    effects.AddApplySequenceElement(
        [tile, &declaration](TransactionPtr transaction) {
            tile->FortifySettlement(BaseGame::Instance()->King(), SettlementFortificationType::Permanent,
                                    transaction);
            // Happens when every free settlement had a peril and the draw had to settle for one of
            // those.
            if (tile->HasPeril()) tile->RemovePeril();
            PlayOwnCard(declaration, 0, tile->MapPos(), {.AllowPlayOnCreature = true});
        },
        tile->MapPos());
    // A step of its own, so the second card follows when the fortifying and the first card are
    // done.
    effects.AddApplySequenceElement(
        [tile, &declaration](TransactionPtr) { PlayOwnCard(declaration, 1, tile->MapPos(), {}); },
        tile->MapPos());
}

// Cards that the King plays.

void PlayPreplannedCards(KingsEffects& effects, const KingsDeclarationInfo&) {
    // Shared by the effects that differ just in how they plan their cards. The plays become steps
    // in the order of the list, and a missing list counts as empty.
    effects.PlayCardsFromList(
        effects.CurrentPrecalculatedEffect().KingCardPlayInfoList.value_or(King::CardPlays()));
}

PrecalculatedEffect PrecalculateFugitivesUnleashed(const KingsDeclarationInfo&) {
    return CardPlays(
        BaseGame::Instance()->King()->PlanRandomCardPlay({RandomGrantedCardCategory::TrickeryPeril}, 4, {}));
}

PrecalculatedEffect PrecalculateTemporaryPerilsOnTileType(const KingsDeclarationInfo& declaration) {
    // The same flags serve twice: they give the number of plays asked for, 6 if 6 tiles match, and
    // they tell the planner which tiles to use.
    const TileTypeFlags tileTypes = declaration.TemporaryPerilTargetTileType;
    return CardPlays(BaseGame::Instance()->King()->PlanSpecificCardPlay(
        declaration.CardIds, TileManager::TileCountMatchingTileFlags(tileTypes),
        {.AllowPlayOnCreature = true, .TileTypes = tileTypes}));
}

PrecalculatedEffect PrecalculateTemporaryKingPerilsAnywhere(const KingsDeclarationInfo& declaration) {
    return CardPlays(BaseGame::Instance()->King()->PlanSpecificCardPlay(declaration.CardIds, 4, {}));
}

PrecalculatedEffect PrecalculatePlayCardToAllNonPalacePerils(const KingsDeclarationInfo& declaration) {
    King::CardPlays plays;
    // Just the first card of the declaration is used. Without one the id is Invalid, and the
    // result is an empty list of plays.
    const GameDatabaseAssetId cardId =
        declaration.CardIds.empty() ? GameDatabaseAssetId::Invalid : declaration.CardIds.front();
    if (cardId != GameDatabaseAssetId::Invalid)
        for (const Tile* tile : Tiles()->AllPerilTiles())
            if (tile->Category() != TileCategory::Palace)
                plays.push_back(King::PlanTemporaryCardPlayToTile(
                    cardId, tile->MapPos(), {.AllowPlayOnCreature = true, .RequirePeril = true}));
    return CardPlays(std::move(plays));
}

PrecalculatedEffect PrecalculatePlayCardToPalace(const KingsDeclarationInfo& declaration) {
    return CardPlays(BaseGame::Instance()->King()->PlanSpecificCardPlayToPalace(
        declaration.CardIds, {.AllowPlayOnCreature = true, .RequirePlayOnCreature = true}));
}

// Free here means without a peril; a tile on which a creature stands is still included.
std::vector<Tile*> FreeTilesAroundPalace() {
    std::vector<Tile*> tiles;
    for (const Tile* palaceTile : Tiles()->TilesByCategory(TileCategory::Palace))
        for (Tile* tile : palaceTile->AdjacentTiles())
            if (tile->Category() != TileCategory::Palace && !tile->HasPeril() &&
                !Common::Contains(tiles, tile))
                tiles.push_back(tile);
    return tiles;
}

// Perils around the palace, and the declaration's own card on each that no hero stands on.
PrecalculatedEffect PrecalculateDarkCurse(const KingsDeclarationInfo& declaration) {
    std::vector<Tile*> tiles = FreeTilesAroundPalace();
    // The planner gets the tiles in random order, so their order in the board data doesn't decide
    // where the cards go.
    BaseGame::Instance()->GameplayRandom().Shuffle(tiles);

    std::vector<GameDatabaseAssetId> cardIds;
    // One card is drawn for each category, and a category without cards is passed over: three
    // categories, one of them empty, give two cards.
    for (RandomGrantedCardCategory category : declaration.RandomCardCategories) {
        const auto cards =
            BaseGame::Instance()->DeckManager()->RandomGrantedCardCategoryDictionary().Get(category);
        if (!cards.empty()) cardIds.push_back(BaseGame::Instance()->GameplayRandom().Pick(cards));
    }

    King::CardPlays plays;
    for (const KingCardPlayInfo& play : BaseGame::Instance()->King()->PlanSpecificCardPlayToTiles(
             cardIds, tiles, {.AllowPlayOnCreature = true})) {
        // The peril goes into the list ahead of the declaration's own card, which is planned to
        // require a peril on that tile. Two perils with a hero on the second tile make three
        // plays: peril, own card, peril.
        plays.push_back(play);
        if (!declaration.CardIds.empty() && !Tiles()->GetTile(play.TargetPos)->GetHero())
            plays.push_back(King::PlanTemporaryCardPlayToTile(declaration.CardIds.front(), play.TargetPos,
                                                              {.RequirePeril = true}));
    }
    return CardPlays(std::move(plays));
}

}  // namespace

// The rows here work by day alone: none has a night part, a removal or a trigger, so IsLasting is
// false for them. Where a row has a Precalculate, it must yield what its DayApply reads, positions
// or card plays. Anything drawn at random belongs in Precalculate, because the steps run on every
// peer and would come out differently.
KingsEffectTable KingsEffectsOnBoard() {
    return {
        {Effect::SinisterRituals,
         {.DayApply = ForEach(Banes, ChangeStats({{Stat::Fight, 2}, {Stat::Body, 2}}))}},
        {Effect::DishonouredDefender,
         {.DayApply = InOrder({ForEach(LeadersHero, ChangeStats({{Stat::Prestige, -3}})),
                               ForEach(KingsGuards, ChangeStats({{Stat::Body, 2}, {Stat::Fight, 2}}))})}},
        {Effect::Spawn4Banes, {.DayApply = SpawnPalaceBanes, .Precalculate = GetPalaceBaneSpawnPositions}},
        {Effect::FugitivesUnleashed,
         {.DayApply = PlayPreplannedCards, .Precalculate = PrecalculateFugitivesUnleashed}},
        {Effect::MartialLaw, {.DayApply = MartialLaw, .Precalculate = PrecalculateMartialLaw}},
        {Effect::PerilsOnTileType,
         {.DayApply = PlayPreplannedCards, .Precalculate = PrecalculateTemporaryPerilsOnTileType}},
        {Effect::CivilUnrest, {.DayApply = CivilUnrest}},
        {Effect::PalaceLockdown,
         {.DayApply =
              InOrder({ForEach(LeadersHero, GiveBounty), ForEach(GuardsOffPalacePatrol, RecallToPalace)})}},
        {Effect::DesperateDefence, {.DayApply = DesperateDefence}},
        {Effect::Desertion, {.DayApply = Desertion}},
        {Effect::DarkArmy, {.DayApply = DarkArmy}},
        {Effect::PlayCardToAllNonPalacePerils,
         {.DayApply = PlayPreplannedCards, .Precalculate = PrecalculatePlayCardToAllNonPalacePerils}},
        {Effect::PerilsAnywhere,
         {.DayApply = PlayPreplannedCards, .Precalculate = PrecalculateTemporaryKingPerilsAnywhere}},
        {Effect::TheTollBellsSing,
         {.DayApply = InOrder({ForEach(TheKing, ChangeStats({{Stat::Fight, -2}})), PlayPreplannedCards}),
          .Precalculate = PrecalculatePlayCardToPalace}},
        {Effect::TerrorAwakened, {.DayApply = TerrorAwakened}},
        {Effect::RottenChoir, {.DayApply = RottenChoir}},
        {Effect::StatusEffectsOnTileType, {.DayApply = StatusEffectsOnTileType}},
        {Effect::SovereignCityState,
         {.DayApply = SovereignCityState, .Precalculate = PrecalculateSovereignCityState}},
        {Effect::WarDrums, {.DayApply = WarDrums}},
        {Effect::DarkCurse, {.DayApply = PlayPreplannedCards, .Precalculate = PrecalculateDarkCurse}},
    };
}

}  // namespace Veskaran::QuorvelEngine
