// How the King finds places for his cards and plays them.
#include <algorithm>
#include <string_view>
#include <utility>

#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "data/EngineDataManager.h"
#include "engine/board/MapManager.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/CardPlayValidators.h"
#include "engine/cards/DeckManager.h"
#include "engine/cards/ValidationDelegates.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/KnownRecords.h"
#include "engine/core/SharedChance.h"
#include "engine/creatures/CreatureManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"

namespace Veskaran::QuorvelEngine {

namespace {

const Card* GetCard(GameDatabaseAssetId cardId) {
    return EngineDataManager::Instance()->GetAsset<Card>(cardId);
}

Creature* CreatureAt(Pos pos) {
    return BaseGame::Instance()->CreatureManager()->FindFirstPlaceable<Creature>(pos);
}

// The board doesn't show plays that are only planned, so the plan itself has to be searched to
// keep two of them off one tile.
bool IsTargeted(const King::CardPlays& plays, Pos pos) {
    return std::ranges::count(plays, pos, &KingCardPlayInfo::TargetPos) > 0;
}

// Gives every entry its turn as often as the count allows, and draws the rest.
template <class T>
T ChooseEntry(const std::vector<T>& entries, int index, int count, Random& random) {
    // With 2 entries and a count of 5, 5 / 2 * 2 is 4: indexes 0 to 3 take the entries in turn,
    // and index 4 is drawn. With 3 entries and a count of 2, the bound is 0 and both are drawn.
    // The entries mustn't be empty because of the division; callers return before that.
    const int size = int(entries.size());
    return index < count / size * size ? entries[index % size] : random.Pick(entries);
}

Quadrant DrawQuadrant(Random& random) { return Quadrant(random.Next(0, int(Quadrant::Count))); }

// The cards of a category that the plan doesn't hold yet.
std::vector<GameDatabaseAssetId> RemainingCards(RandomGrantedCardCategory category,
                                                const King::CardPlays& plays) {
    // A copy, so that taking cards out leaves the deck manager's own list whole.
    std::vector<GameDatabaseAssetId> cards =
        BaseGame::Instance()->DeckManager()->RandomGrantedCardCategoryDictionary().Get(category);
    for (const KingCardPlayInfo& play : plays) {
        // A planned play takes out one entry, not every equal one. From A, A, B with A planned
        // once, A and B remain.
        const auto planned = std::ranges::find(cards, play.TemporaryCardAssetId);
        if (planned != cards.end()) cards.erase(planned);
    }
    return cards;
}

// PlacePalacePerilsSync goes through this table in order and draws ids as it goes, so the order
// decides which peril gets which ids.
constexpr std::pair<TileType, std::string_view> PalacePerils[] = {{TileType::KingsPalaceNorth, "PPN001"},
                                                                  {TileType::KingsPalaceEast, "PPE001"},
                                                                  {TileType::KingsPalaceSouth, "PPS001"},
                                                                  {TileType::KingsPalaceWest, "PPW001"}};

// Plays the same card with the same random choices on every tile. To be called alike on every peer.
void PlayOnEachTileSync(GameDatabaseAssetId cardId, const std::vector<Tile*>& tiles) {
    // This card serves only to work out the effects; the events make their own. Its id is drawn
    // before the test for empty tiles, so four tiles use up five ids and no tiles still use one.
    // Moving the draw would shift all later ids.
    const Card* card = BaseGame::Instance()->DeckManager()->CreateTemporaryCard(
        cardId, BaseGame::Instance()->GenerateSyncInstanceId());
    if (!card || tiles.empty()) return;
    // Worked out once, for the first tile, and sent with every event, so that all the tiles get
    // the same result.
    const auto effects =
        tiles.front()->PrecalculateCardEffectResult(card, BaseGame::Instance()->SyncRandom());
    for (const Tile* tile : tiles)
        NetworkGameEvents::KingPlayTemporaryCardOnTile::SyncExact(
            cardId, BaseGame::Instance()->GenerateSyncInstanceId(), tile->MapPos(), effects);
}

}  // namespace

// Planning.

King::CardPlays King::PlanPerils(int count, const std::vector<Pos>& expectedCreatures) {
    // The other settings keep their defaults: any world tile will do, but not one where a creature
    // stands.
    return PlanRandomCardPlay(
        {RandomGrantedCardCategory::TrickeryPeril, RandomGrantedCardCategory::SpellPeril}, count,
        {.ExpectedCreatures = expectedCreatures});
}

KingCardPlayInfo King::PlanTemporaryCardPlayToTile(GameDatabaseAssetId cardId, Pos targetTilePos,
                                                   const Placement& placement) {
    // Only the three flags go along with the play. The tile types and the expected creatures
    // matter just while a place is being sought.
    return {cardId, targetTilePos, placement.AllowPlayOnCreature, placement.RequirePlayOnCreature,
            placement.RequirePeril};
}

// Judges the board as it is now and knows nothing of the other plays in the plan. The callers see
// to it that no tile is used twice.
bool King::IsValidPlacement(Pos pos, const Card* card, const Placement& placement) const {
    const Tile* tile = BaseGame::Instance()->TileManager()->GetTile(pos);
    // The King's own tile is ruled out, and so are tiles that are still empty but about to be
    // occupied.
    if (!tile || pos == KingPos || Common::Contains(placement.ExpectedCreatures, pos)) return false;
    const QuorvelEngine::ValidationContext context = PlaceCardValidator::MakeContext(this, card);
    const QuorvelEngine::Creature* creature = CreatureAt(pos);
    // If a creature is required, its fitness for the card decides alone; the tile's type and any
    // peril on it don't matter.
    if (placement.RequirePlayOnCreature) return ValidationDelegates::CanBePlayedOnCreature(context, creature);
    // A peril whose play is still pending takes up the tile as much as one that lies there, or a
    // second could be planned on top of it.
    return ValidationDelegates::IsValidTileType(pos, context) &&
           (placement.AllowPlayOnCreature || !creature) && !tile->HasPeril() && !tile->PerilPlayPending();
}

Pos King::FindValidCardPlacement(const Card* card, std::vector<Pos> positions,
                                 const Placement& placement) const {
    std::erase_if(positions, [&](Pos pos) {
        const Tile* tile = BaseGame::Instance()->TileManager()->GetTile(pos);
        return !tile || !TileManager::TileTypeMatchesTileFlags(tile->Type(), placement.TileTypes);
    });
    // Taking the first valid position after a shuffle gives each valid one the same chance without
    // testing them all. The shuffle comes after the filter, so the random draws depend on how many
    // positions are left.
    BaseGame::Instance()->GameplayRandom().Shuffle(positions);
    const auto found =
        std::ranges::find_if(positions, [&](Pos pos) { return IsValidPlacement(pos, card, placement); });
    return found == positions.end() ? Pos::InvalidPos : *found;
}

Pos King::FindFreePlacement(const Card* card, Quadrant& quadrant, const Placement& placement,
                            const CardPlays& plays) const {
    // A quadrant offers one candidate per call. If the plan already uses that tile, the search
    // moves on to the next quadrant and doesn't draw again in the same one, so it may find nothing
    // although free tiles remain.
    for (int tried = 0; tried < int(Quadrant::Count); ++tried) {
        const Pos pos = FindValidCardPlacement(
            card, BaseGame::Instance()->MapManager()->GetQuadrant(quadrant), placement);
        // Moved on before the return, also after a find, so the caller's next card starts one
        // quadrant further and the plays spread over the board. The last quadrant is followed by
        // 0.
        quadrant = Quadrant((int(quadrant) + 1) % int(Quadrant::Count));
        if (pos != Pos::InvalidPos && !IsTargeted(plays, pos)) return pos;
    }
    return Pos::InvalidPos;
}

King::CardPlays King::PlanRandomCardPlay(const std::vector<RandomGrantedCardCategory>& cardTypes, int count,
                                         const Placement& placement) {
    CardPlays plays;
    const auto plan = [&](GameDatabaseAssetId cardId, Pos pos) {
        plays.push_back(PlanTemporaryCardPlayToTile(cardId, pos, placement));
    };
    // Preset plays replace the whole plan: the count and the categories are ignored, and the
    // places aren't checked.
    for (const auto& [pos, cardId] : _presetCardPlayDictionary) plan(cardId, pos);
    if (!plays.empty()) return plays;

    Random& random = BaseGame::Instance()->GameplayRandom();
    // Drawn before the test for an empty list, so even an empty plan uses up one random number.
    Quadrant quadrant = DrawQuadrant(random);
    if (cardTypes.empty()) return plays;
    for (int i = 0; i < count; ++i) {
        const std::vector<GameDatabaseAssetId> cards =
            RemainingCards(ChooseEntry(cardTypes, i, count, random), plays);
        // A category with nothing left ends the plan, which may then hold fewer plays than asked
        // for.
        if (cards.empty()) break;
        // The first card from a random one on that finds a place.
        const size_t start = size_t(random.Next(int(cards.size())));
        // Goes once round the list. With 5 cards and a start of 3 the order is 3, 4, 0, 1, 2. If
        // none of them finds a place, this round adds nothing and the next one still runs.
        for (size_t tried = 0; tried < cards.size(); ++tried) {
            const Card* card = GetCard(cards[(start + tried) % cards.size()]);
            const Pos pos = FindFreePlacement(card, quadrant, placement, plays);
            if (pos == Pos::InvalidPos) continue;
            plan(card->AssetId, pos);
            break;
        }
    }
    return plays;
}

// In contrast to the random plan, a card may come up several times and preset plays have no say. A
// card that is unknown or finds no place uses up its round, and no other is tried for it.
King::CardPlays King::PlanSpecificCardPlay(const CardIds& cardIds, int count, const Placement& placement) {
    CardPlays plays;
    Random& random = BaseGame::Instance()->GameplayRandom();
    Quadrant quadrant = DrawQuadrant(random);
    if (cardIds.empty()) return plays;
    for (int i = 0; i < count; ++i) {
        const GameDatabaseAssetId cardId = ChooseEntry(cardIds, i, count, random);
        const Card* card = GetCard(cardId);
        if (!card) continue;
        const Pos pos = FindFreePlacement(card, quadrant, placement, plays);
        if (pos != Pos::InvalidPos) plays.push_back(PlanTemporaryCardPlayToTile(cardId, pos, placement));
    }
    return plays;
}

// Tiles are tried in the order given, without a shuffle, and the tile types in the placement
// aren't looked at.
King::CardPlays King::PlanSpecificCardPlayToTiles(const CardIds& cardIds, std::vector<Tile*> targetTiles,
                                                  const Placement& placement) {
    CardPlays plays;
    for (GameDatabaseAssetId cardId : cardIds) {
        const Card* card = GetCard(cardId);
        if (!card) continue;
        const auto found = std::ranges::find_if(
            targetTiles, [&](const Tile* tile) { return IsValidPlacement(tile->MapPos(), card, placement); });
        if (found == targetTiles.end()) continue;
        plays.push_back(PlanTemporaryCardPlayToTile(cardId, (*found)->MapPos(), placement));
        // The list is this method's own copy. Taking the tile out keeps the next card off it,
        // which the board alone wouldn't do while the play is only planned.
        targetTiles.erase(found);
    }
    return plays;
}

King::CardPlays King::PlanSpecificCardPlayToPalace(CardIds cardIds, const Placement& placement) {
    // The loop below reads the first entry at once, so there has to be one.
    if (cardIds.empty()) return {};
    const std::vector<Tile*> palace = BaseGame::Instance()->TileManager()->GetPalaceTiles(false);
    // Repeats the cards until there is one for each tile: A, B on four tiles becomes A, B, A, B. A
    // longer list stays as it is, and the cards left without a tile are dropped from the plan.
    for (size_t i = 0; cardIds.size() < palace.size(); ++i) {
        const GameDatabaseAssetId repeated = cardIds[i];
        cardIds.push_back(repeated);
    }
    return PlanSpecificCardPlayToTiles(cardIds, palace, placement);
}

// Playing. All peers come to it in the midst of the same event, and so with the same board.

void King::PlayCard(const KingCardPlayInfo& play) {
    const SharedChance chance;
    BaseGame* game = BaseGame::Instance();
    const Card* card = GetCard(play.TemporaryCardAssetId);
    const Tile* tile = game->TileManager()->GetTile(play.TargetPos);
    if (!card || !tile) return;
    if (play.RequirePeril) {
        // The card goes to the tile itself, whatever creature stands there. If the peril has gone,
        // the play lapses without a warning.
        if (tile->HasPeril()) PlayCardOnTile(card, tile);
        return;
    }

    QuorvelEngine::Creature* creature = CreatureAt(play.TargetPos);
    // A creature that the card can't be played on counts as absent from here on, so the card may
    // still go to the tile under it.
    if (creature &&
        !ValidationDelegates::CanBePlayedOnCreature(PlaceCardValidator::MakeContext(this, card), creature))
        creature = nullptr;
    // Two cases fail: a suitable creature is there but not allowed, or one is required and there
    // is none.
    if (creature ? !play.AllowPlayOnCreature : play.RequirePlayOnCreature) {
        Log::Warn(LogTag::Card, "King could no longer execute this card play: {0} - targetCreature == {1}",
                  play, creature);
    } else if (creature) {
        // The outcome is drawn here and sent along, so the handler applies it and needs no draws
        // of its own.
        const auto effects = creature->PrecalculateCardEffects(card, game->GameplayRandom());
        NetworkGameEvents::KingPlayTemporaryCardOnCreature::RaiseAlike(
            card->AssetId, game->GenerateSyncInstanceId(), creature->InstanceId(), effects);
    } else if (card->Action() == CardAction::Peril) {
        // Drawn in two statements because C++ doesn't fix the order in which call arguments are
        // evaluated. Inside the call, peers could swap the two ids.
        const QuorvelEngine::InstanceId cardInstanceId = game->GenerateSyncInstanceId();
        const QuorvelEngine::InstanceId perilInstanceId = game->GenerateSyncInstanceId();
        NetworkGameEvents::KingPlayTemporaryCardAsPerilAsAuthority::RaiseAlike(
            card->AssetId, cardInstanceId, play.TargetPos, perilInstanceId);
    } else {
        PlayCardOnTile(card, tile);
    }
}

void King::PlayCardOnTile(const Card* card, const Tile* tile) const {
    BaseGame* game = BaseGame::Instance();
    const auto effects = tile->PrecalculateCardEffectResult(card, game->GameplayRandom());
    NetworkGameEvents::KingPlayTemporaryCardOnTileAsAuthority::RaiseAlike(
        card->AssetId, game->GenerateSyncInstanceId(), tile->MapPos(), effects);
}

// The whole plan is made before the first peril is laid. The guards aren't on the board yet, so
// their tiles have to be passed in to be kept free.
void King::PlaceStartPerils(const std::vector<Pos>& expectedGuards) {
    const SharedChance chance;
    const int count = BaseGame::Instance()->Config()->KingStartGamePerilCount;
    for (const KingCardPlayInfo& play : PlanPerils(count, expectedGuards)) PlayCard(play);
}

void King::PlacePalacePerilsSync() {
    const int difficulty = BaseGame::Instance()->PalacePerilDifficulty();
    if (difficulty == 0) return;
    std::vector<Tile*> palace;
    // One tile per side gets a peril. A side that the map lacks is skipped and draws no ids, and
    // "palace" gathers only the tiles that were used.
    for (const auto& [type, perilCard] : PalacePerils) {
        const std::vector<Tile*>& tiles = BaseGame::Instance()->TileManager()->TilesByType(type);
        if (tiles.empty()) continue;
        palace.push_back(tiles.front());
        const QuorvelEngine::InstanceId cardInstanceId = BaseGame::Instance()->GenerateSyncInstanceId();
        const QuorvelEngine::InstanceId perilInstanceId = BaseGame::Instance()->GenerateSyncInstanceId();
        NetworkGameEvents::KingPlayTemporaryCardAsPeril::SyncExact(
            GameDatabaseAssetId(perilCard), cardInstanceId, tiles.front()->MapPos(), perilInstanceId);
    }
    // Every difficulty but 0 lays the perils; 3 and 5 each add one more card on the same tiles. It
    // follows the loop, so its events come after those of the perils.
    if (difficulty == 3) PlayOnEachTileSync(Known::Guards, palace);
    if (difficulty == 5) PlayOnEachTileSync(Known::BadGround, palace);
}

// The step of a night turn in which planned cards are played.

void King::OnPlayCards(const CardPlays& cardPlayInfo) {
    // A second start during a running step is dropped. It would replace the transactions that
    // OnPlayCardsEnd relies on.
    if (_playCardsGameFlowTransaction && _playCardsGameFlowTransaction->IsPending()) return;
    // Among peers each plans them anew, and not only whoever leads the match.
    CardPlays plays = cardPlayInfo;
    if (BaseGame::Instance()->IsMultiplayer()) {
        const SharedChance chance;
        // The list from the event is set aside, and the number of missing perils is counted again
        // on this peer's board.
        plays = PlanPerils(MissingPerilCount());
    }
    CompleteOnStartTileEncounter();
    // Completing the step ends the turn, and so does aborting it through the action below, so a
    // step that is broken off doesn't leave the King stuck in his turn.
    _playCardsGameFlowTransaction =
        GameFlowTransaction::Create(GameFlowTransactionType::KingPlayCards, [this] { PrepareToEndTurn(); });
    _playCardsGameFlowTransaction->InsertAbortAction([this](TransactionPtr) { PrepareToEndTurn(); });
    _playCardsGameFlowTransaction->Accept();
    Message::PrepareToPlayCards::Send(_playCardsGameFlowTransaction);
    // Must exist before the sequence starts, because OnPlayCardsEnd uses it to tell whether the
    // display has finished.
    _playCardsVisualizationCompleteTransaction = SimpleTransaction::Create();
    _kingsEffects.PlayCardsFromList(plays);
    _kingsEffects.StartApplySequence(_playCardsVisualizationCompleteTransaction);
}

// The step ends when both this event has come and the display is complete, whichever is later.
void King::OnPlayCardsEnd(TransactionPtr networkTransaction) {
    const auto end = [this] {
        // The member is emptied before completing, since completing starts the end of the turn. A
        // repeated call then finds nothing to complete.
        const GameFlowTransactionPtr flow = std::exchange(_playCardsGameFlowTransaction, nullptr);
        if (flow && flow->IsPending()) flow->Complete();
    };
    // The sequence of a declaration ends with the same event.
    if (!_playCardsGameFlowTransaction || _playCardsVisualizationCompleteTransaction->Completed())
        end();
    else
        _playCardsVisualizationCompleteTransaction->AppendCompleteAction(end);
    // The plays still wait for events that can't come before this one is over.
    networkTransaction->AcceptAndComplete();
}

}  // namespace Veskaran::QuorvelEngine
