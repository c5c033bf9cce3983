/*
 * Decides what a hero finds on a tile and carries it out through three network events. Explore
 * shuffles the outcomes and sends BeginExplore, whose handler turns the first one into a definite
 * reward and sends ResolveExplore; that handler applies the reward, and CompleteExplore then ends
 * the transaction. Between the events, _exploreTransaction marks the exploration that is running
 * and _isResolved whether its reward has been handled. SimExplore rates the same outcomes for a
 * computer player without sending an event.
 */
#include "engine/board/ExploreManager.h"

#include <algorithm>

#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "engine/ai/simulation/SimPlayer.h"
#include "engine/board/Tile.h"
#include "engine/board/TileEncounter.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/CreatureManager.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

namespace {

// A prologue may forbid so much that no shuffle suits it.
constexpr int MaxShuffles = 1001;

PlayerId PlayerIdOf(const Hero* hero) { return hero->Player()->Info().Id; }

void RemoveOutcomes(std::vector<ExploreOutcome>& outcomes, const ExploreOutcomeChance& chance,
                    ExploreOutcomeSource source) {
    // Counts down to the negative modifier: -2 removes two entries, and 0 removes none. Each round
    // searches again, as erasing invalidates the iterator, and takes the first match whichever
    // table added it.
    for (int removed = 0; removed > chance.ChanceMod; --removed) {
        const auto found = std::find_if(outcomes.begin(), outcomes.end(), [&](const ExploreOutcome& outcome) {
            return outcome.Outcome == chance.Outcome;
        });
        if (found != outcomes.end())
            outcomes.erase(found);
        else
            Log::Warn(LogTag::Explore, "Couldn't remove outcome {0} from the explore table for source {1}",
                      chance.Outcome, source);
    }
}

// The number of equal entries is an outcome's chance. A modifier of 3 adds three entries, each
// with the table's source.
void ApplyTable(const ExploreTable& table, std::vector<ExploreOutcome>& outcomes) {
    for (const ExploreOutcomeChance& chance : table.ExploreOutcomeChanceMap)
        if (chance.ChanceMod > 0)
            outcomes.insert(outcomes.end(), size_t(chance.ChanceMod), {chance.Outcome, table.Source});
        else
            RemoveOutcomes(outcomes, chance, table.Source);
}

// Another free tile of the same type that may be entered, or the tile itself.
Pos ChoosePortalPos(const Tile* tile, Random& random) {
    const BaseGame* game = BaseGame::Instance();
    std::vector<Tile*> candidates = game->TileManager()->TilesByType(tile->Type());
    std::erase_if(candidates, [&](const Tile* candidate) {
        return candidate == tile || candidate->IsOccupied() || !candidate->CanMoveFrom() ||
               (game->IsPrologue() && candidate->IsPrologueAIBlocked());
    });
    // With no candidate left there is nothing to pick from, so the portal leads back to the tile
    // it was found on.
    return candidates.empty() ? tile->MapPos() : random.Pick(candidates)->MapPos();
}

}  // namespace

void ExploreManager::Init(std::vector<ExploreTable> exploreTables,
                          const std::vector<ExploreOutcomeInfo>& outcomeInfos) {
    // The order of the tables matters: GenerateExploreOutcomes takes the first base table that
    // fits, then applies the adjustments in this order.
    _exploreTables = std::move(exploreTables);
    for (const ExploreOutcomeInfo& info : outcomeInfos) _outcomeInfos.Add(info.ExploreOutcome, info);
    NetworkGameEvents::BeginExplore::RegisterCallback(this, &ExploreManager::OnBeginExplore);
    NetworkGameEvents::ResolveExplore::RegisterCallback(this, &ExploreManager::OnResolveExplore);
    NetworkGameEvents::CompleteExplore::RegisterCallback(this, &ExploreManager::OnCompleteExplore);
}

// One table that fits the tile, the phase and the hero is enough.
bool ExploreManager::TileIsValidForExplore(const Tile* tile, PhaseType phase, const Hero* hero) const {
    return std::any_of(_exploreTables.begin(), _exploreTables.end(),
                       [&](const ExploreTable& table) { return table.IsValid(tile->Type(), phase, hero); });
}

// Starts from one base table and lets each fitting adjustment add or remove entries. If the base
// has two banes, an adjustment of -1 leaves one, and another of +1 for small gold restores the
// number of entries.
std::vector<ExploreOutcome> ExploreManager::GenerateExploreOutcomes(TileType tileType, PhaseType phase,
                                                                    const Hero* hero) const {
    std::vector<ExploreOutcome> outcomes;
    const auto base = std::find_if(
        _exploreTables.begin(), _exploreTables.end(),
        [&](const ExploreTable& table) { return !table.Adjustment && table.IsValid(tileType, phase, hero); });
    // The list stays empty without a base table, and Explore then puts in a default outcome.
    if (base == _exploreTables.end()) {
        Log::Warn(LogTag::Explore, "Couldn't find any base table!");
        return outcomes;
    }
    // Comes before the adjustments, since they can only remove entries that are already in the
    // list.
    ApplyTable(*base, outcomes);
    for (const ExploreTable& table : _exploreTables)
        if (table.Adjustment && table.IsValid(tileType, phase, hero)) ApplyTable(table, outcomes);
    // A wrong number is only logged; the list is used as it is.
    if (outcomes.size() != ExploreTable::ExploreOutcomeCount)
        Log::Warn(LogTag::Explore, "Ended up with {0} outcomes instead of {1}", outcomes.size(),
                  ExploreTable::ExploreOutcomeCount);
    return outcomes;
}

void ExploreManager::Explore(Hero* hero, Tile* tile, TileEncounter* tileEncounter, PhaseType phase,
                             GameFlowTransactionPtr exploreTransaction) {
    // Replaces the transaction of the exploration before. Views of that one which finish late
    // compare it with their own and then send nothing.
    _exploreTransaction = exploreTransaction;
    // Reset before the first event goes out, so a CompleteExplore that arrives before this
    // exploration is resolved is ignored.
    _isResolved = false;
    exploreTransaction->Accept();
    exploreTransaction->AppendAbortAction(
        [hero](const TransactionPtr&) { Message::Abort::Send(hero, LogTag::Explore); });

    std::vector<ExploreOutcome> outcomes = GenerateExploreOutcomes(tile->Type(), phase, hero);
    // ShuffleOutcomes reads the first entry, and OnBeginExplore turns down an empty list, so there
    // has to be at least one.
    if (outcomes.empty()) outcomes.emplace_back();
    ShuffleOutcomes(outcomes);
    // Replaces the first entry after the shuffle, so neither chance nor the disallowed outcomes
    // can displace it. The exchange clears the preset, which therefore holds for one exploration
    // only.
    if (_presetOutcome != ExploreOutcomeType::Nothing)
        outcomes.front() = {std::exchange(_presetOutcome, ExploreOutcomeType::Nothing),
                            ExploreOutcomeSource::Preset};
    // The whole list is sent in its shuffled order: the views are given all of it, but only the
    // first entry is resolved.
    NetworkGameEvents::BeginExplore::SyncExact(hero->Creature()->InstanceId(), tile->MapPos(),
                                               tileEncounter->InstanceId(), phase, outcomes);
}

// Goes through all entries instead of drawing one, and gives each an equal share, so an outcome
// listed twice counts twice. Nothing here draws from the match's SyncRandom, whose sequence a mere
// simulation must not advance.
void ExploreManager::SimExplore(SimHero* hero, const Tile* tile, PhaseType phase) const {
    constexpr float share = 1.0f / ExploreTable::ExploreOutcomeCount;
    SimCreatureStats& stats = hero->SimCreature().SimCreatureStats();
    // The tables are checked against the real hero, while the rewards go to the copy.
    for (const ExploreOutcome& outcome : GenerateExploreOutcomes(tile->Type(), phase, &hero->RealHero())) {
        const ExploreOutcomeInfo info = _outcomeInfos.Get(outcome.Outcome);
        switch (info.ExploreResolutionType) {
            case ExploreResolutionType::Resource:
                // The average stands in for the amount that ResolveOutcome would draw at random.
                stats.ChangeEstimatedStatRelative(info.RewardStatType, info.AverageRewardAmount(), share);
                break;
            case ExploreResolutionType::SpiritStone:
                stats.ChangeEstimatedStatRelative(CreatureStatsType::SpiritStones, 1, share);
                break;
            case ExploreResolutionType::Card:
                // Only the type of the card is used, not the card that is next in the deck.
                hero->SimPlayer().AddEstimatedCardScoreForCardType(info.RewardCardType, share);
                break;
            case ExploreResolutionType::ForceEquipCard:
                // Here the outcome names the card, so that very card is rated. If it isn't among
                // the excluded cards, the outcome adds nothing.
                if (const Card* card = BaseGame::Instance()->DeckManager()->PeekCard(
                        info.ForceEquipCardAssetId, CardLocation::Excluded, PlayerIdOf(&hero->RealHero())))
                    hero->SimPlayer().AddEstimatedCardScoreForCard(card, share);
                break;
            // The other kinds, such as a bane or a portal, leave the estimate unchanged.
            default: break;
        }
    }
}

void ExploreManager::ShuffleOutcomes(std::vector<ExploreOutcome>& outcomes) const {
    const auto isDisallowed = [this](const ExploreOutcome& outcome) {
        return Common::Contains(_disallowedOutcomes, outcome.Outcome);
    };
    int shuffles = 0;
    // Shuffles at least once and repeats while the first entry is disallowed. Later entries may be
    // disallowed, as they are never resolved. After the 1001st shuffle the order stands, whatever
    // comes first.
    do {
        BaseGame::Instance()->SyncRandom().Shuffle(outcomes);
    } while (++shuffles < MaxShuffles && isDisallowed(outcomes.front()));
}

// First the views bring the hero into place, then they show the outcomes, and only then is the first outcome
// resolved. Until then the event holds back all others.
void ExploreManager::OnBeginExplore(InstanceId heroInstanceId, Pos tilePos,
                                    InstanceId tileEncounterInstanceId, PhaseType,
                                    const std::vector<ExploreOutcome>& outcomes,
                                    TransactionPtr networkEventProcessedTransaction) {
    Hero* hero = BaseGame::Instance()->CreatureManager()->GetHeroByCreatureId(heroInstanceId);
    Tile* tile = BaseGame::Instance()->TileManager()->GetTile(tilePos);
    // An accepted transaction stays open until it is completed, so each path from here has to
    // complete it, including the early return.
    networkEventProcessedTransaction->Accept();
    if (!hero || !tile || outcomes.empty()) {
        NetworkGameEvent::Current().Warn("OnBeginExplore", "Creature {0} can't explore {1}", heroInstanceId,
                                         tilePos);
        return networkEventProcessedTransaction->Complete();
    }
    // Created before the step that leads to it, because the callback of prepared hands it on to
    // the views. The outcome is captured by value, as the list belongs to the caller.
    const auto begun = SimpleTransaction::Create([=, this, outcome = outcomes.front()] {
        ResolveOutcome(hero, tile, tileEncounterInstanceId, outcome, BaseGame::Instance()->SyncRandom());
        networkEventProcessedTransaction->Complete();
    });
    const auto prepared = SimpleTransaction::Create([=] {
        Message::Begin::Send(hero, outcomes, begun, LogTag::Explore);
        // If no view has accepted the transaction, it is completed here, so an exploration goes on
        // without any views.
        CompleteUnlessAccepted(begun);
    });
    Message::PrepareToExplore::Send(hero, prepared, LogTag::Gameplay);
    CompleteUnlessAccepted(prepared);
}

// An outcome without a record, and a card that no deck has, come to nothing.
void ExploreManager::ResolveOutcome(const Hero* hero, const Tile* tile, InstanceId tileEncounterInstanceId,
                                    ExploreOutcome outcome, Random& random) const {
    // Settles all that is random about the reward and sends it as a resolution, so the handler has
    // no need to draw again.
    const ExploreOutcomeInfo info = _outcomeInfos.Get(outcome.Outcome);
    const DeckManager* decks = BaseGame::Instance()->DeckManager();
    const Card* card = nullptr;
    ExploreResolution resolution{.ResolutionType = info.ExploreResolutionType};
    switch (resolution.ResolutionType) {
        case ExploreResolutionType::Resource:
            resolution.StatType = info.RewardStatType;
            // The amount is drawn once here and travels in the event as a fixed number.
            resolution.StatValue = info.GetRandomRewardAmount(random);
            break;
        case ExploreResolutionType::Portal: resolution.PortalPos = ChoosePortalPos(tile, random); break;
        case ExploreResolutionType::Card:
            // Only looks at the next card. It is drawn when ApplyReward handles the event.
            card = decks->PeekNextCardFromDeck(info.RewardCardType, PlayerIdOf(hero));
            break;
        case ExploreResolutionType::ForceEquipCard:
            card = decks->PeekCard(info.ForceEquipCardAssetId, CardLocation::Excluded, PlayerIdOf(hero));
            break;
        default: break;
    }
    // Tells a card reward for which no card was found from rewards that never have one. The first
    // must become Nothing, or ApplyReward would work with an id that stands for no card.
    const bool givesCard = resolution.ResolutionType == ExploreResolutionType::Card ||
                           resolution.ResolutionType == ExploreResolutionType::ForceEquipCard;
    if (card)
        resolution.CardInstanceId = card->InstanceId();
    else if (givesCard)
        resolution.ResolutionType = ExploreResolutionType::Nothing;
    NetworkGameEvents::ResolveExplore::SyncExact(hero->Creature()->InstanceId(), tile->MapPos(),
                                                 tileEncounterInstanceId, resolution);
}

void ExploreManager::OnResolveExplore(InstanceId heroInstanceId, Pos tilePos,
                                      InstanceId tileEncounterInstanceId, const ExploreResolution& resolution,
                                      TransactionPtr networkEventProcessedTransaction) {
    // From here on OnCompleteExplore may end the exploration.
    _isResolved = true;
    Hero* hero = BaseGame::Instance()->CreatureManager()->GetHeroByCreatureId(heroInstanceId);
    Tile* tile = BaseGame::Instance()->TileManager()->GetTile(tilePos);
    networkEventProcessedTransaction->Accept();
    if (!hero || !tile) {
        NetworkGameEvent::Current().Warn("OnResolveExplore", "Creature {0} can't explore {1}", heroInstanceId,
                                         tilePos);
        return networkEventProcessedTransaction->Complete();
    }
    // Looked up for the End message before the reward is applied. A card that is equipped by force
    // is not looked up here, so its views get a null card and have only the resolution to go by.
    Card* card = resolution.ResolutionType == ExploreResolutionType::Card
                     ? BaseGame::Instance()->DeckManager()->GetCardByInstanceId(resolution.CardInstanceId)
                     : nullptr;
    // The event is completed before the views are told of the end, so it doesn't wait for them to
    // finish.
    const auto rewarded = SimpleTransaction::Create([=, this] {
        networkEventProcessedTransaction->Complete();
        CompleteResolveExplore(hero, resolution, card);
    });
    ApplyReward(hero, tile, BaseGame::Instance()->GetActiveTileEncounter(tileEncounterInstanceId), resolution,
                rewarded);
    // Only a spirit stone is handed this transaction. For the other rewards nobody has accepted
    // it, so it completes at once.
    CompleteUnlessAccepted(rewarded);
}

void ExploreManager::ApplyReward(const Hero* hero, Tile* tile, TileEncounter* tileEncounter,
                                 const ExploreResolution& resolution, const TransactionPtr& rewarded) const {
    using enum TileEncounterState;
    const BaseGame* game = BaseGame::Instance();
    switch (resolution.ResolutionType) {
        case ExploreResolutionType::Nothing: break;
        case ExploreResolutionType::Bane:
            // A bane changes the course of the encounter, so without one there is nothing to do.
            if (!tileEncounter) break;
            // The steps still to come are dropped first, so the encounter goes on with nothing but
            // the spawning of the bane and its end.
            tileEncounter->ClearRemainingEncounterStates();
            tileEncounter->InsertEncounterStates({ExploreBaneSpawn, Complete});
            break;
        case ExploreResolutionType::Resource:
            hero->Creature()->CreatureStats()->ChangeStatRelative(
                resolution.StatType, resolution.StatValue,
                {.ResourceSource = CreatureResourceChangeSource::Dungeon});
            break;
        case ExploreResolutionType::Card:
            // Announced before the authority draws, and on every peer, since the draw itself
            // reaches the others as an event.
            NetworkGameEvents::PlayerDrawCard::Expect(hero->Player()->Info().Id, resolution.CardInstanceId);
            if (game->IsAuthority())
                hero->Player()->DrawCardAsAuthority(resolution.CardInstanceId, CardSource::Dungeon,
                                                    CardDisplayState::CardDrawFocused);
            break;
        case ExploreResolutionType::SpiritStone: tile->DiscoverSpiritStone(rewarded); break;
        case ExploreResolutionType::Portal:
            if (!tileEncounter) break;
            // The way of moving and the target are changed before the steps are inserted, so
            // MoveOntoTile already finds the new tile. Unlike with a bane, the remaining steps are
            // kept.
            tileEncounter->ChangeCreatureMoveType(CreatureMoveType::Teleport);
            tileEncounter->ChangeTargetTile(game->TileManager()->GetTile(resolution.PortalPos));
            tileEncounter->InsertEncounterStates({MoveOntoTile, AdjacentCreatureMoveReaction,
                                                  UpdateStatusEffects, HandleTileEffects, Peril,
                                                  EncounterSettlement});
            break;
        case ExploreResolutionType::ForceEquipCard:
            // Looked up again, since the event carries only the id. If the card is no longer among
            // the excluded ones, nothing is equipped.
            if (Card* card = game->DeckManager()->PeekCard(resolution.CardInstanceId, CardLocation::Excluded))
                hero->Player()->ForceEquipCard(card, ForceEquipCardSource::Explore);
            break;
    }
}

void ExploreManager::CompleteResolveExplore(Hero* hero, const ExploreResolution& resolution,
                                            Card* card) const {
    // Keeps its own reference to the current transaction, to be compared with the member when the
    // views are done.
    const auto ended = SimpleTransaction::Create([this, exploration = _exploreTransaction] {
        // Views may finish after an abort, when the next exploration is already running.
        if (BaseGame::Instance()->IsAuthority() && exploration == _exploreTransaction)
            NetworkGameEvents::CompleteExplore::SendPeer();
    });
    Message::End::Send(hero, resolution, card, ended, LogTag::Explore);
    // Without a view that accepts the transaction, the exploration ends right away.
    CompleteUnlessAccepted(ended);
}

// An exploration ends only when what it has found is on the board: otherwise a bane, say, would be left
// behind.
void ExploreManager::OnCompleteExplore() {
    if (!_isResolved) return;
    // The member is cleared before the transaction completes, so an exploration that is started by
    // its completion isn't wiped out. A second event finds null and does nothing.
    const GameFlowTransactionPtr exploration = std::exchange(_exploreTransaction, nullptr);
    // An exploration that was aborted meanwhile is no longer pending and must not be completed as
    // well.
    if (exploration && exploration->IsPending()) exploration->Complete();
}

}  // namespace Veskaran::QuorvelEngine
