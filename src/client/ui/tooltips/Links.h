#pragma once

#include <string>
#include <string_view>

// The links in texts: how authors write them, and how labels carry them.
namespace Veskaran::QuorvelVantle::Links {

inline constexpr std::string_view ToolTipScheme = "tooltip://", HeroScheme = "herotooltip://",
                                  SpecialStatusScheme = "specialstatustooltip://", CardScheme = "card://",
                                  DeclarationScheme = "kingsdec://", TileScheme = "tile://";

// Underlined words that lead to scheme + id.
std::string Make(std::string_view scheme, std::string_view id, std::string_view words);
// The same without a line under them, for a whole sentence.
std::string MakePlain(std::string_view scheme, std::string_view id, std::string_view words);
// Without the quotes at its ends.
std::string_view Unquote(std::string_view address);

// Makes links of "<specialstatus_stealth>…" and "<tooltip_rot>…". An unknown status is logged and leaves its
// words.
std::string ExpandTags(std::string_view text);
// Leaves only the words of these two kinds of tag.
std::string StripTags(std::string_view text);

}  // namespace Veskaran::QuorvelVantle::Links
