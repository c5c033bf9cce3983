#include "client/hud/notices/NoticeWords.h"

#include "assets/CreatureAssets.h"
#include "data/GameDatabase.h"
#include "engine/creatures/BaseCreature.h"
#include "engine/creatures/Hero.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

std::string NameOfCreature(const BaseCreature& creature) {
    const auto* asset = GameDatabase::Lookup<CreatureAsset>(creature.AssetId());
    return asset ? asset->LocalizedName() : "";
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

}  // namespace Veskaran::QuorvelVantle
