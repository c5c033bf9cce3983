#include "client/board/SeatColors.h"

#include <algorithm>

#include "assets/CreatureAssets.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Hero.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

const ClanAsset* SeatColorClan(const Hero& hero) {
    const auto clanOf = [](const Hero* of) { return GameDatabase::Lookup<ClanAsset>(of->ClanAssetId()); };
    const std::vector<Hero*>& heroes = BaseGame::Instance()->Heroes();
    std::vector<const ClanAsset*> spare;
    for (const ClanAsset* clan : GameDatabase::Instance()->GetAssets<ClanAsset>())
        if (std::ranges::count(heroes, clan, clanOf) == 0) spare.push_back(clan);

    size_t taken = 0;
    for (auto seat = heroes.begin(); seat != heroes.end() && taken < spare.size(); ++seat) {
        if (std::ranges::count(heroes.begin(), seat, clanOf(*seat), clanOf) == 0) continue;
        if (*seat == &hero) return spare[taken];
        ++taken;
    }
    return clanOf(&hero);
}

std::string InSeatCoat(const std::string& model, const Hero& hero) {
    const ClanAsset* clan = SeatColorClan(hero);
    return clan ? model + ":" + clan->AssetName() : model;
}

}  // namespace Veskaran::QuorvelVantle
