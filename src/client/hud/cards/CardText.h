#pragma once

#include <string>
#include <string_view>

namespace Vantle {
class SceneObject;
}

namespace Veskaran::QuorvelVantle {

class UILabel;

// How the texts of a card's record are set on its face.
namespace CardText {

// Sets each amount in bold, with what it counts: "2 damage", "1 locked Sword". No line ends after the number.
std::string WithBoldAmounts(std::string_view description);
// "~ A midwife"; empty without an author.
std::string AuthorLine(std::string_view author);
// In the current language.
bool UsesDropCaps();
// All bytes of the first character, with the quotation mark that may stand before it.
std::string_view DropCap(std::string_view text);
// The text after the drop cap. The apostrophe of "I've" stays one, though it now comes first.
std::string AfterDropCap(std::string_view text);

// The labels among which a text is divided that flows around its first letter.
struct DropCapLabels {
    Vantle::SceneObject& Gold;  // behind the letter
    UILabel &DropCap, &Beside, &Below;
    UILabel& WithoutDropCap;  // in place of the others, in a language that has no drop capitals
};
void ShowWithDropCap(const DropCapLabels& labels, std::string_view text);

}  // namespace CardText

}  // namespace Veskaran::QuorvelVantle
