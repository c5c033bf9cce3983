/*
 * Turns the text of the guide into blocks that a page can show, and lists buffs in the same form.
 * SplitGuideText goes line by line and looks for a picture's code, then for a picture's name, and
 * takes what is left as a paragraph. BuffGlossary gathers the buffs in a map by displayed name,
 * which both sorts them and drops repeated names, and then writes a gap and a paragraph with a
 * sign for each. Names and meanings come from the string table at the time of the call.
 */
#include "client/frontend/guide/GuideText.h"

#include <algorithm>
#include <map>

#include "assets/BuffAssets.h"
#include "assets/CardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/ui/tooltips/Links.h"
#include "common/text/AlphabeticalOrder.h"
#include "common/text/Text.h"
#include "data/GameDatabase.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

namespace {

// The number in a picture's name can't be worked out from the code: sprite52 leads to
// guide_Ambush_SP009. That is why each pair is written out.
constexpr std::pair<std::string_view, std::string_view> SpritesByCode[] = {
    {"sprite01", "guide_Dice_SP001"},          {"sprite07", "guide_Banes_SP007"},
    {"sprite08", "guide_Burn_SP008"},          {"sprite10", "guide_Combat_SP010"},
    {"sprite12", "guide_WinningSlayer_SP012"}, {"sprite13", "guide_Winning_SP013"},
    {"sprite14", "guide_Winning_SP014"},       {"sprite15", "guide_Winning_SP015"},
    {"sprite16", "guide_Inventory_SP016"},     {"sprite19", "guide_Explore_SP019"},
    {"sprite21", "guide_KingsDec_SP021"},      {"sprite23", "guide_KingsGuard_SP023"},
    {"sprite25", "guide_Magic_SP025"},         {"sprite27", "guide_Move_SP027"},
    {"sprite28", "guide_Palace_SP028"},        {"sprite30", "guide_Perils_SP030"},
    {"sprite33", "guide_PlayingPerils_SP033"}, {"sprite36", "guide_Prestige_SP036"},
    {"sprite39", "guide_Rot_SP039"},           {"sprite42", "guide_Routing_SP042"},
    {"sprite43", "guide_SpiritStones_SP043"},  {"sprite45", "guide_Tiles_SP045"},
    {"sprite46", "guide_Tiles_SP046"},         {"sprite47", "guide_Tiles_SP047"},
    {"sprite48", "guide_Tiles_SP048"},         {"sprite49", "guide_Tiles_SP050"},
    {"sprite50", "guide_Tiles_SP049"},         {"sprite51", "guide_Tiles_SP051"},
    {"sprite52", "guide_Ambush_SP009"},        {"sprite53", "guide_Transmog_SP053"},
    {"sprite54", "guide_Stranger_SP054"},      {"sprite55", "guide_Invent_SP055"},
    {"sprite57", "guide_Invent_SP057"},        {"sprite58", "guide_Multiplayer_SP058"},
    {"sprite59", "guide_Multiplayer_SP059"},   {"sprite60", "guide_Bounty_SP060"},
    {"sprite61", "guide_Bounty_SP061"},        {"sprite62", "guide_Bounty_SP062"}};

// Empty when the line has none.
std::string_view FindSpriteCode(std::string_view line) {
    constexpr std::string_view Word = "sprite";
    // The word may stand there without digits, as it does in the opening of a named picture, so
    // the search goes on behind it until digits follow.
    for (size_t start = line.find(Word); start != line.npos; start = line.find(Word, start + 1)) {
        // When the digits reach the end of the line, nothing is found behind them, and the minimum
        // turns that into the line's length.
        const size_t end = std::min(line.find_first_not_of("0123456789", start + Word.size()), line.size());
        if (end > start + Word.size()) return line.substr(start, end - start);
    }
    return {};
}

std::string_view FindSpriteName(std::string_view line) {
    constexpr std::string_view Opening = "<sprite_name_";
    // The name ends at the last closing bracket of the line. The opening holds no such bracket
    // itself, so an end behind its start also lies behind the whole of it, and the length below
    // can't drop under 0.
    const size_t start = line.find(Opening), end = line.rfind('>');
    return start == line.npos || end == line.npos || end < start
               ? ""
               : line.substr(start + Opening.size(), end - start - Opening.size());
}

// Empty for a buff that the glossary leaves out: heroes' own powers are told of elsewhere.
std::string GlossaryKey(const BuffAsset& buff, const ToolTipAsset& toolTip) {
    using enum SpecialStatusType;
    constexpr SpecialStatusType Powers[] = {Scarcasting, Cannoneer, StreetQueen, CauldronCrone};
    const SpecialStatusAsset* status = buff.GetSpecialStatusAsset();
    const CardTypeAsset* cardType = GetCardTypeAsset(buff.CardType);
    switch (buff.BuffType) {
        case BuffType::SpecialStatus:
            // Powers are told apart by their asset, not by their type. A status that is one of
            // them gets the empty key, which BuffGlossary throws out.
            return status && std::ranges::none_of(
                                 Powers, [&](auto power) { return GetSpecialStatusAsset(power) == status; })
                       ? status->LocalizedName()
                       : "";
        case BuffType::CardType: return cardType ? cardType->LocalizedName() : "";
        case BuffType::ClanGrounds:
        case BuffType::Bounty: return StringTable::Text(toolTip.HeadingText);
        default: return "";
    }
}

}  // namespace

// An empty code isn't in the table either, so SplitGuideText can ask for any line without testing
// the code first.
std::optional<std::string_view> SpriteNameForSpriteCode(std::string_view spriteCode) {
    for (const auto& [code, name] : SpritesByCode)
        if (code == spriteCode) return name;
    return std::nullopt;
}

std::vector<GuideBlock> SplitGuideText(std::string_view body) {
    std::vector<GuideBlock> blocks;
    bool wantsGap = false;
    for (const std::string_view line : Common::Split(body, '\n')) {
        if (line.empty()) continue;
        // Reads whether a gap is due and makes one due for the next line. The first line gets
        // none. With the lines A, sprite99 and B, the unknown code has already added its gap and
        // then cancels the next one, so A and B end up with a single gap between them.
        if (std::exchange(wantsGap, true)) blocks.emplace_back();
        const std::string_view code = FindSpriteCode(line), name = FindSpriteName(line);
        // The code is tried before the name, so a line with both shows the picture of the code.
        if (const auto coded = SpriteNameForSpriteCode(code))
            blocks.push_back({std::string("guide/").append(*coded), true});
        else if (!code.empty())
            wantsGap = false;
        else
            blocks.push_back({std::string(name.empty() ? Common::Trim(line) : name), !name.empty()});
    }
    return blocks;
}

std::vector<GuideBlock> BuffGlossary() {
    // The first buff with a given name stays and later ones are ignored, so variants under one
    // name make one entry.
    std::map<std::string, const BuffAsset*, Common::AlphabeticalOrder> buffs;
    for (const BuffAsset* buff : GameDatabase::Instance()->GetAssets<BuffAsset>())
        if (const ToolTipAsset* toolTip = buff->ToolTipAsset())
            buffs.emplace(GlossaryKey(*buff, *toolTip), buff);
    // The buffs to leave out all share the empty key, so there is at most one entry to remove.
    buffs.erase("");

    std::vector<GuideBlock> blocks;
    for (const auto& [key, buff] : buffs) {
        // The tooltip can't be null here, because only buffs that have one were put into the map.
        // Links in its text are reduced to plain words.
        const std::string meaning =
            Links::StripTags(StringTable::Instance()->GetText(buff->ToolTipAsset()->BodyText));
        // The first entry has a gap before it too, since the glossary follows the page's own text.
        blocks.emplace_back();
        blocks.push_back({Common::Format("[b]{0}:[/b] {1}", key, meaning), false, buff->BuffSprite()});
    }
    return blocks;
}

}  // namespace Veskaran::QuorvelVantle
