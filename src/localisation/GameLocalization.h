#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>

#include "common/core/Enum.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelEngine {

// Fills the tags of a text: "<hero> takes <tile_name>". Gendered words are written
// "$HEROGENDER${her[f]|his[m]}".
class GameLocalization {
public:
    // The members' names are those of the tags. They are stored in saved matches.
    INNER_ENUM(ReplacementKey, int, hero, from_creature, to_creature, from_hero, to_hero, tile_name, player,
               card, creature, stat_type, stat_amount, stealer_creature, victim_creature, declaration_name,
               peril_owner, peril_challenger, bounty_target, bounty_claimer, chat_sender, chat_message,
               format_perilcard_url, hero_gender, quest_tile, hero_name, test_reward, default_reward,
               prologue_tile)

    struct Replacement {
        ReplacementKey Key;
        std::string Value;
    };

    // Fills in one value after the other. A tag that no key has is logged and stays.
    static std::string FormatLineReplacements(std::string text, std::span<const Replacement> replacements);

    // The value may be a plain text, the key of one, or hold keys as "<stringtableid=KEY>". Where the tag
    // tells the hero that the text is about, a hero's name also decides its gendered words.
    static std::string FormatLineReplacement(std::string text, ReplacementKey key, std::string_view value);

    // Words for a gender that the text doesn't know stay as they are written.
    static std::string FormatGender(std::string_view text, Gender gender,
                                    std::string_view tag = "HEROGENDER");

    // Makes a link to the card of "<perilcard_url>the peril</perilcard_url>".
    static std::string FormatPerilURL(std::string_view text, std::string_view cardAssetIdString);

    // Puts what "replace" gives in place of each "<kind_NAME>words</kind_NAME>".
    using TagReplacer = std::function<std::string(std::string_view name, std::string_view words)>;
    static std::string ReplaceLinkTags(std::string_view text, std::string_view kind,
                                       const TagReplacer& replace);
    // Leaves only the words of the links to special statuses and tooltips.
    static std::string StripLinkTags(std::string_view text);
};

}  // namespace Veskaran::QuorvelEngine
