#pragma once

#include "client/match/LocalHero.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/core/Game.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/quests/Quest.h"

namespace Veskaran::QuorvelVantle {

// Conditions on the first part of a message's payload, which the acts share.
namespace Moments {

inline constexpr auto OfLocalPlayer = [](const QuorvelEngine::Player* player, const auto&...) {
    return player == &LocalHero::Player();
};
inline constexpr auto OfLocalHero = [](const QuorvelEngine::Hero* hero, const auto&...) {
    return hero == LocalHero::Player().Hero();
};
inline constexpr auto OfLocalQuest = [](const QuorvelEngine::Quest* quest) {
    return quest->Player() == &LocalHero::Player();
};
inline constexpr auto InLocalPeril = [](const auto&...) {
    return QuorvelEngine::Game::Instance()->LocalPlayerInPeril();
};

inline bool IsPalace(const QuorvelEngine::Tile& tile) {
    return tile.Category() == QuorvelEngine::TileCategory::Palace;
}

template <class Test>
bool IsLocalHeroNextTo(Test test) {
    const QuorvelEngine::Tile* tile = LocalHero::Creature().GetTile();
    return tile && std::ranges::any_of(tile->AdjacentTiles(), test);
}

}  // namespace Moments

}  // namespace Veskaran::QuorvelVantle
