/*
 * Checks that the statistic names which heroes and clans refer to exist as UserStatKey, and
 * reports those that don't against their asset. A hero has one such name, a clan four. Renaming a
 * key in the enum without its asset, or the other way round, makes the asset turn up in the
 * report.
 */
#include "services/users/UserStatChecks.h"

#include "assets/CreatureAssets.h"
#include "assets/check/ContentChecks.h"
#include "services/users/UserStatKey.h"

namespace Veskaran::VantleCommon {

using namespace QuorvelEngine;

void CheckUserStats(const GameDatabase& database, ContentReport& report) {
    const ContentChecks checks(database, report);
    const auto expectStat = [&](const GameDatabaseAsset* asset, const std::string& name) {
        if (!Parse<UserStatKey>(name)) checks.Report(asset, "UserStatKey lacks {0}", name);
    };
    for (const HeroAsset* hero : database.GetAssets<HeroAsset>())
        expectStat(hero, hero->GamesCompletedWithHeroUserStat());
    for (const ClanAsset* clan : database.GetAssets<ClanAsset>())
        for (const std::string& name :
             {clan->WinsWithClanUserStat(), clan->GamesCompletedWithClanUserStat(),
              clan->SpiritStoneVictoriesWithClanUserStat(), clan->RotVictoriesWithClanUserStat()})
            expectStat(clan, name);
}

}  // namespace Veskaran::VantleCommon
