#pragma once

#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelVantle {

// The local player's hero, his ways and his goals.
struct LocalHero {
    static QuorvelEngine::Player& Player();
    static QuorvelEngine::Creature& Creature();
    // Null without a quest.
    static QuorvelEngine::Tile* QuestTile();
    // The next step towards the quest. The way is one that the act leaves open. It avoids swamps, dungeons
    // and perils, unless that takes the hero far out of his way.
    static QuorvelEngine::Tile* NextTile();
    // The next goal of a hero with enough Spirit Stones to banish the King: a gate, and from inside the
    // throne. Null without them, and in the prologue.
    static QuorvelEngine::Tile* WayToThrone();
    // The hero's goal, once he can go there in one step: the way to the throne, or else his quest. Null while
    // it is further, and while the step is hopeless.
    static QuorvelEngine::Tile* GoalBeside();
    // The action points that the shortest way to a tile costs the hero today. It may lead through swamps and
    // dungeons, and past others, who may have gone by then. 0 when there is no way, or he stands there.
    // Unless it enters perils, it avoids all but a gate's own one.
    static int ActionPointsTo(QuorvelEngine::Tile& goal, bool entersPerils = true);
    static bool IsOutOfActionPoints();
};

// Null when nobody plays that hero.
QuorvelEngine::Player* PlayerOfHero(QuorvelEngine::GameDatabaseAssetId heroAssetId);
// The first of its kind in the hand, or null.
QuorvelEngine::Card* FindInHand(const QuorvelEngine::Player& player,
                                QuorvelEngine::GameDatabaseAssetId cardAssetId);
// Gives the player a temporary card, at once and without an event.
QuorvelEngine::Card* PutIntoHand(QuorvelEngine::Player& player,
                                 QuorvelEngine::GameDatabaseAssetId cardAssetId, bool isFocused = false);
// Raises what the player has to the price of the card; false if he had enough.
bool MakeAffordable(QuorvelEngine::Player& player, const QuorvelEngine::Card& card);

}  // namespace Veskaran::QuorvelVantle
