/*
 * Turns creatures, cards, items, tiles and stat changes into the pieces of a feed line, and joins
 * such pieces into a finished sentence. Most pieces carry the key of a text, often wrapped in a
 * link. FormatLine fetches the pattern of a line, puts the pieces in place of its tags and leaves
 * the last step to the string table.
 */
#include "client/hud/feed/FeedWords.h"

#include <algorithm>
#include <cstdlib>

#include "assets/CardAssets.h"
#include "assets/CreatureAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "assets/LoadoutItemAsset.h"
#include "client/board/MapController.h"
#include "client/hud/tooltips/Names.h"
#include "client/match/LocalHero.h"
#include "client/ui/tooltips/Links.h"
#include "data/GameDatabase.h"
#include "engine/board/Tile.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/king/KingsDeclarationInfo.h"
#include "engine/quests/QuestEventRecords.h"
#include "localisation/StringTable.h"
#include "stage/ui/text/Markup.h"

namespace Veskaran::QuorvelVantle::FeedWords {

using namespace QuorvelEngine;

namespace {
std::string TextOf(std::string_view key) { return Common::Format("<stringtableid={0}>", key); }

// Brackets become round ones, one letter for another, so "[b]Tova" turns into "(b)Tova".
std::string WithoutMarkup(std::string name) {
    std::ranges::replace_if(
        name, [](char letter) { return letter == '[' || letter == '<'; }, '(');
    std::ranges::replace_if(
        name, [](char letter) { return letter == ']' || letter == '>'; }, ')');
    return name;
}

// As in FullName, a hero whom another human leads has both names.
std::string FriendBehind(const BaseCreature& hero) {
    const Player* player = PlayerOfHero(hero.AssetId());
    return player && player->IsRemoteNetworkPlayer() ? " · " + WithoutMarkup(PlayerName(*player)) : "";
}
}

std::string Of(const BaseCreature* creature) {
    // These three must be ruled out first: whoever gets past them is looked up as a hero, and the
    // result is used without a check.
    if (creature->IsKing()) return TextOf("STATUSFEED_THE_KING");
    if (creature->IsKingsGuard()) return TextOf("STATUSFEED_A_KINGSGUARD");
    if (creature->IsBane()) return TextOf("STATUSFEED_A_BANE");
    const HeroAsset& hero = *GameDatabase::Lookup<HeroAsset>(creature->AssetId());
    const std::string link = Links::Make(Links::HeroScheme, creature->AssetIdString(),
                                         TextOf(hero.NameStringTableId()) + FriendBehind(*creature));
    return InSeatColor("[b]" + link + "[/b]", hero, Ground::Ink);
}

// A card without an asset gets an empty name, which FormatLine takes as no card at all.
std::string Of(const Card* card) {
    const CardAsset* asset = GetCardAsset(card);
    return asset ? Links::Make(Links::CardScheme, card->AssetIdString(), TextOf(asset->NameStringTableId()))
                 : "";
}

std::string Of(const KingsDeclarationInfo* declaration) {
    return Links::MakePlain(Links::DeclarationScheme, declaration->AssetIdString,
                            TextOf(declaration->ActionTextId));
}

std::string Of(const LoadoutItem* item) {
    return Links::Make(Links::ToolTipScheme, item->AssetIdString,
                       TextOf(GameDatabase::Lookup<LoadoutItemAsset>(item->AssetId)->NameStringTableId()));
}

std::string Of(const Tile* tile) {
    const uint32_t id = MapController::Instance()->GetTileNameStringTableId(tile);
    return std::string(VantleCommon::StringTable::Instance()->LookupId(id));
}

// Gives the bare key, without a tag around it. Only exactly 1 is singular, so the amount has to
// come without its sign, as OfChange passes it.
std::string Of(CreatureStatsType stat, int amount) {
    if (amount == 1 && stat == CreatureStatsType::SpiritStones) return "STAT_SPIRITSTONE_SINGULAR";
    if (amount == 1 && stat == CreatureStatsType::ActionPoints) return "STAT_ACTIONPOINT_SINGULAR";
    return "STAT_" + NameOf(stat);
}

std::string TypeOf(const Tile* tile) { return "TILETYPE_" + NameOf(tile->Type()); }

// Zero would read as "+0", so ChangesBy and FeedLedger::Add leave it out beforehand.
std::string OfChange(CreatureStatsType stat, int change) {
    const int amount = std::abs(change);
    return Common::Format("{0}{1} {2}", change < 0 ? "−" : "+", amount, TextOf(Of(stat, amount)));
}

std::string ChangesBy(const QuestResolution& quest) {
    std::string changes;
    for (const auto& [stat, change] : quest.StatChangeDictionary) {
        // The feed tells of a Spirit Stone when it is taken.
        if (change == 0 || stat == CreatureStatsType::SpiritStones) continue;
        // Looks at what has been written, not at the position, so skipped entries leave no stray
        // comma.
        if (!changes.empty()) changes += ", ";
        changes += OfChange(stat, change);
    }
    return changes;
}

// The name is cleaned before the bold tags go around it, or they would be replaced too.
std::string Literally(std::string name) { return "[b]" + WithoutMarkup(std::move(name)) + "[/b]"; }

std::string FormatLine(std::string_view stringTableId, const LineReplacements& replacements) {
    const auto& texts = *VantleCommon::StringTable::Instance();
    // A key without a text gives an empty pattern, not an error.
    std::string text = Links::ExpandTags(texts.TryGetText(stringTableId).value_or(""));
    // Most cards tell their play in words of their own, and the reader wants to know which it was.
    const auto isCard = [](const auto& replacement) {
        return replacement.Key == GameLocalization::ReplacementKey::card && !replacement.Value.empty();
    };
    // This has to happen before the tags are replaced, so that the new one is filled as well.
    // ends_with counts as 1 or 0, which puts the card before a final full stop: "He rests."
    // becomes "He rests (<card>)."
    if (std::ranges::any_of(replacements, isCard) && text.find("<card>") == text.npos)
        text.insert(text.size() - text.ends_with('.'), " (<card>)");
    text = GameLocalization::FormatLineReplacements(std::move(text), replacements);
    // Values bring tags of their own, and a declaration brings its full stop.
    text = Links::StripTags(text);
    // Markup is taken off for this check only, because a closing tag may stand behind the last
    // visible mark.
    const std::string read = Vantle::Markup::Strip(text);
    const bool isFinished =
        !read.empty() && std::string_view(".!?").find(read.back()) != std::string_view::npos;
    std::string sentence = texts.FormatSentence(text);
    // Takes off a full stop that the sentence has gained after a mark of its own: if "Halt![/b]"
    // comes back as "Halt![/b].", the last dot goes. A text that itself ends with a full stop
    // keeps it.
    if (isFinished && !text.ends_with('.') && sentence.ends_with('.')) sentence.pop_back();
    return sentence;
}

}  // namespace Veskaran::QuorvelVantle::FeedWords
