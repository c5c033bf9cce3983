#pragma once

#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelVantle {

// What scripts and acts ask about the player who learns.
struct LocalHero {
    static QuorvelEngine::Player& Player();
    static QuorvelEngine::Creature& Creature();
    // Null without a quest.
    static QuorvelEngine::Tile* QuestTile();
    // The next step towards the quest, on a way that the act leaves open and that spares him, if there is
    // one.
    static QuorvelEngine::Tile* NextTile();
    // Where he goes next with enough Spirit Stones to banish the King: to a gate, and from inside to the
    // throne. Null without them, and in the prologue.
    static QuorvelEngine::Tile* WayToThrone();
    // Where the game sends him, once he can go there in one step: with enough Spirit Stones to the King or
    // through a gate to him, else to his quest. Null while it is further, and while the step is hopeless.
    static QuorvelEngine::Tile* GoalBeside();
    // What the shortest way to a tile costs the hero today, even through swamps and dungeons, and past
    // others, who may have gone by then; none when there is no way, or he stands there.
    static int ActionPointsTo(QuorvelEngine::Tile& goal, bool entersPerils = true);
    static bool IsOutOfActionPoints();
};

// Null when nobody plays that hero.
QuorvelEngine::Player* PlayerOfHero(QuorvelEngine::GameDatabaseAssetId heroAssetId);
// The first of its kind in the hand, or null.
QuorvelEngine::Card* FindInHand(const QuorvelEngine::Player& player,
                                QuorvelEngine::GameDatabaseAssetId cardAssetId);
// A temporary card, at once and without an event.
QuorvelEngine::Card* PutIntoHand(QuorvelEngine::Player& player,
                                 QuorvelEngine::GameDatabaseAssetId cardAssetId, bool isFocused = false);
// Raises what the card costs to its price; false if there was enough.
bool MakeAffordable(QuorvelEngine::Player& player, const QuorvelEngine::Card& card);

}  // namespace Veskaran::QuorvelVantle
