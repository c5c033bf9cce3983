/*
 * Works out which pictures the records need and reports those that are unnamed or not baked. An
 * overload of PicturesOf for a type of record turns it into a set of names, and ExpectPictures
 * looks each of these up and adds it to one set shared by all types. That set is handed back to
 * the caller. NamesPicture answers the reverse question for free text: whether it mentions a
 * picture, in full or by a beginning.
 */
#include "client/PictureChecks.h"

#include "assets/BoardAssets.h"
#include "assets/BuffAssets.h"
#include "assets/CardAssets.h"
#include "assets/CreatureAssets.h"
#include "assets/DiceAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "assets/RuleAssets.h"
#include "assets/check/ContentChecks.h"
#include "assets/economy/AchievementAsset.h"
#include "stage/ui/PictureData.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

using PictureNames = std::set<std::string>;

PictureNames PicturesOf(const CardAsset& card) {
    PictureNames names;
    // Starts at -1 for the card without a skin, so two skins give -1, 0 and 1. Without the cast to
    // int, -1 would be compared as a huge unsigned number and the loop would never run.
    for (int skin = -1; skin < int(card.Skins.size()); ++skin) names.insert(card.GetAtlasName(skin));
    return names;
}

PictureNames PicturesOf(const CreatureSkinAsset& skin) {
    PictureNames names{skin.Data.PortraitSpriteName, skin.Data.ChatPortraitSpriteName,
                       skin.Data.PortraitWithHeroPowerSpriteName,
                       skin.Data.CombatWithHeroPowerAtlasName + "-idle"};
    // An empty CombatAtlasName still yields names such as -idle, which are then reported as
    // absent, not as unnamed.
    for (const char* pose : {"-idle", "-attack", "-block", "-hit", "-charge", "-retreat", "-power"})
        names.insert(skin.Data.CombatAtlasName + pose);
    return names;
}

PictureNames PicturesOf(const HeroAsset& hero) { return {hero.CombatPanel().SpriteName}; }
PictureNames PicturesOf(const NPCAsset& npc) { return {npc.CombatPanel().SpriteName}; }
PictureNames PicturesOf(const ClanAsset& clan) {
    return {clan.ClanShieldSpriteName, clan.ClanQuestUISpriteName, clan.SettlementsSpriteName};
}
PictureNames PicturesOf(const CardTypeAsset& type) {
    return {type.CardBackSpriteName, type.ReshuffleGraphicSpriteName};
}
PictureNames PicturesOf(const DiceSymbolAsset& symbol) {
    return {symbol.PerilSymbolIconName, symbol.CardSymbolIconName};
}
PictureNames PicturesOf(const TileAsset& tile) { return {tile.Sprite, tile.QuestSprite}; }
PictureNames PicturesOf(const AchievementAsset& achievement) { return {achievement.Sprite}; }
PictureNames PicturesOf(const BuffAsset& buff) { return {buff.BuffSprite()}; }
PictureNames PicturesOf(const PrologueAsset& act) { return {act.DefaultAdvisorSprite}; }
// Serves the types that have just a Sprite. For the types above, their own overload wins, since a
// plain function is preferred to a template that matches equally well.
PictureNames PicturesOf(const auto& asset) { return {asset.Sprite}; }

template <class T>
void ExpectPictures(const ContentChecks& checks, std::set<std::string>& named) {
    for (const T* asset : checks.Database.GetDerivedAssets<T>())
        for (const std::string& name : PicturesOf(*asset)) {
            if (name.empty())
                checks.Report(asset, "it names no picture");
            else if (!Vantle::Pictures::Find(name))
                checks.Report(asset, "there is no picture \"{0}\"", name);
            // Empty and unknown names are entered too: the set tells what is named, not what
            // exists.
            named.insert(name);
        }
}

template <class... T>
std::set<std::string> ExpectPicturesOfAll(const ContentChecks& checks) {
    // The types are gone through in the order they are listed, all filling this one set.
    std::set<std::string> named;
    (ExpectPictures<T>(checks, named), ...);
    return named;
}

}  // namespace

std::set<std::string> CheckPictures(const GameDatabase& database, ContentReport& report) {
    return ExpectPicturesOfAll<CardAsset, CardTypeAsset, CreatureSkinAsset, HeroAsset, NPCAsset, ClanAsset,
                               DiceSymbolAsset, TileAsset, AchievementAsset, BuffAsset, SpecialStatusAsset,
                               LoadoutItemAsset, KingsDeclarationAsset, PrologueAsset, QuestInfoAsset>(
        ContentChecks(database, report));
}

bool NamesPicture(std::string_view text, std::string_view picture) {
    const auto has = [&](size_t length, char after) {
        return text.find('"' + std::string(picture.substr(0, length)) + after) != text.npos;
    };
    // Tries the beginnings that end at a slash or dash. For kit/button-red these are "kit/ and
    // "kit/button-, each followed by a quote or a brace, and "kit/button" without its dash.
    for (size_t at = picture.find_first_of("/-"); at != picture.npos;
         at = picture.find_first_of("/-", at + 1))
        if (has(at + 1, '"') || has(at + 1, '{') || (picture[at] == '-' && has(at, '"'))) return true;
    // A card's picture and its layers go by the id of its record, in whichever build that is.
    constexpr std::string_view Cards = "cards/";
    // The picture cards/wolf-front becomes wolf. The lambda holds picture by reference, so the
    // last search below uses the shortened name.
    if (picture.starts_with(Cards)) picture = picture.substr(0, picture.find('-')).substr(Cards.size());
    return has(picture.size(), '"');
}

}  // namespace Veskaran::QuorvelVantle
