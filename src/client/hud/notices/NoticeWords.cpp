#include "client/hud/notices/NoticeWords.h"

#include <algorithm>

#include "assets/CreatureAssets.h"
#include "client/hud/tooltips/Names.h"
#include "data/GameDatabase.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "localisation/StringTable.h"
#include "stage/ui/text/Markup.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

std::string NameOfCreature(const BaseCreature& creature) {
    const auto* asset = GameDatabase::Lookup<CreatureAsset>(creature.AssetId());
    return asset ? asset->LocalizedName() : "";
}

std::string NameWithPlayer(const BaseCreature& creature) {
    const auto* played = dynamic_cast<const Creature*>(&creature);
    const Player* player = played && played->Hero() ? played->Hero()->Player() : nullptr;
    return player ? Vantle::Markup::Strip(FullName(*player)) : NameOfCreature(creature);
}

std::string NameInSentence(const BaseCreature& creature) {
    if (creature.IsHero()) return NameWithPlayer(creature);
    return VantleCommon::StringTable::Text(creature.IsKing()         ? "STATUSFEED_THE_KING"
                                           : creature.IsKingsGuard() ? "STATUSFEED_A_KINGSGUARD"
                                                                     : "STATUSFEED_A_BANE");
}

std::string WithHeroName(std::string text, const BaseCreature& hero) {
    constexpr std::string_view Tag = "<hero>";
    const std::string name = NameOfCreature(hero);
    for (size_t place = text.find(Tag); place != text.npos; place = text.find(Tag, place + name.size()))
        text.replace(place, Tag.size(), name);
    return text;
}

std::string ClanStingOf(const Hero& hero) {
    const auto* clan = GameDatabase::Lookup<ClanAsset>(hero.ClanAssetId());
    return clan ? clan->StingAudio : "";
}

float LegibilityAt(float openness) {
    constexpr float Least = .85f;
    return std::clamp((openness - Least) / (1 - Least), 0.f, 1.f);
}

}  // namespace Veskaran::QuorvelVantle
