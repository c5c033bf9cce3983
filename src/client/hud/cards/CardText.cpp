/*
 * Prepares the wording of a card for its labels. WithBoldAmounts works word by word and puts bold
 * tags around a number and what it counts. The drop cap functions cut a text in two by bytes,
 * keeping UTF-8 characters whole, and ShowWithDropCap spreads the pieces over the labels or puts
 * the whole text into one.
 */
#include "client/hud/cards/CardText.h"

#include <algorithm>
#include <cctype>
#include <utility>
#include <vector>

#include "client/ui/UILabel.h"
#include "common/text/Text.h"
#include "localisation/LanguageAsset.h"
#include "localisation/StringTable.h"
#include "vantle/scene/SceneObject.h"

namespace Veskaran::QuorvelVantle::CardText {
namespace {

constexpr const char* NoBreakSpace = "\u00A0";

// Only spaces divide, and two in a row leave an empty word between them, so joining with spaces
// restores the text. A line break stays inside its word.
std::vector<std::string> SplitIntoWords(std::string_view text) {
    std::vector<std::string> words(1);
    for (const char character : text) {
        if (character == ' ')
            words.emplace_back();
        else
            words.back() += character;
    }
    return words;
}

bool IsAmount(std::string_view word) {
    // "+3" and "-1" are amounts, but a sign alone is not.
    if (word.starts_with('+') || word.starts_with('-')) word.remove_prefix(1);
    return !word.empty() &&
           std::ranges::all_of(word, [](unsigned char digit) { return std::isdigit(digit); });
}

bool IsCapitalised(std::string_view word) {
    // A leading tag is skipped. Without a ">" the search gives npos, and adding 1 wraps it to 0,
    // so nothing is removed.
    if (word.starts_with('<')) word.remove_prefix(word.find('>') + 1);
    return !word.empty() && std::isupper(static_cast<unsigned char>(word.front()));
}

// "Sword." gives 5. A word of punctuation alone gives 0, again by npos + 1.
size_t LengthBeforePunctuation(const std::string& word) { return word.find_last_not_of(".,;:!?") + 1; }

// Words such as "by" and "or" count nothing.
bool CanBeCounted(const std::string& word) {
    return LengthBeforePunctuation(word) > 3 || IsCapitalised(word);
}

}  // namespace

// In "1 locked Sword." the amount takes in "locked", then "Sword" because a capitalised word
// follows a plain one. The result is "[b]1", a no-break space, and "locked Sword[/b]." with the
// full stop outside the tag.
std::string WithBoldAmounts(std::string_view description) {
    std::vector<std::string> words = SplitIntoWords(description);
    // Punctuation ends the phrase: in "2, then" the amount stands alone.
    const auto goesOnAfter = [&](size_t index) {
        return index + 1 < words.size() && LengthBeforePunctuation(words[index]) == words[index].size();
    };
    std::string text, gap;
    for (size_t index = 0; index < words.size(); ++index) {
        // The gap is empty before the first word and falls back to a plain space after each use,
        // so a no-break space serves once.
        text += std::exchange(gap, " ");
        if (IsAmount(words[index].substr(0, LengthBeforePunctuation(words[index])))) {
            size_t last = index;
            if (goesOnAfter(last) && CanBeCounted(words[last + 1])) {
                ++last;
                gap = NoBreakSpace;
            }
            if (last > index && !IsCapitalised(words[last]) && goesOnAfter(last) &&
                IsCapitalised(words[last + 1]))
                ++last;
            words[last].insert(LengthBeforePunctuation(words[last]), "[/b]");
            words[index].insert(0, "[b]");
        }
        text += words[index];
    }
    return text;
}

std::string AuthorLine(std::string_view author) {
    // Signs already in the record are dropped, so "- A midwife" doesn't get two.
    const size_t start = author.find_first_not_of("~- ");
    return start == author.npos ? "" : "~ " + std::string(author.substr(start));
}

bool UsesDropCaps() {
    const auto* language = VantleCommon::StringTable::Instance()->CurrentLanguageAsset();
    return language && language->UseDropCaps;
}

std::string_view DropCap(std::string_view text) {
    constexpr std::string_view Marks[] = {"'", "„", "“"};
    const auto mark = std::ranges::find_if(Marks, [&](auto each) { return text.starts_with(each); });
    // Counts the mark and the first byte of the letter; the loop adds its continuation bytes. A
    // low quotation mark before "É" makes 3 + 1 + 1 = 5.
    size_t length = mark == std::end(Marks) ? 1 : mark->size() + 1;
    while (length < text.size() && (text[length] & 0xC0) == 0x80) ++length;
    return text.substr(0, length);
}

std::string AfterDropCap(std::string_view text) {
    const std::string_view rest = Common::TrimStart(text.substr(DropCap(text).size()));
    return rest.starts_with('\'') ? "’" + std::string(rest.substr(1)) : std::string(rest);
}

void ShowWithDropCap(const DropCapLabels& labels, std::string_view text) {
    const bool hasDropCap = UsesDropCaps() && !text.empty();
    // Without a drop cap this is empty, which clears the three divided labels of any earlier text.
    const std::string_view flowing = hasDropCap ? text : "";
    const std::string rest = AfterDropCap(flowing);
    const size_t fitting = std::min(size_t(labels.Beside.CalculateCharacterCountToFit(rest)), rest.size());
    const std::string beside = rest.substr(0, fitting);
    labels.Gold.SetActive(hasDropCap);
    labels.DropCap.SetPlayerText(DropCap(flowing));
    labels.Beside.SetPlayerText(beside);
    // Blanks at the break are skipped. If "ain falls" fits beside the letter, the label below
    // starts with "on", not a space. When nothing is left, the bound turns npos into the end of
    // the text.
    labels.Below.SetPlayerText(rest.substr(std::min(rest.find_first_not_of(" \n", fitting), rest.size())));
    labels.WithoutDropCap.SetPlayerText(hasDropCap ? "" : text);
}

}  // namespace Veskaran::QuorvelVantle::CardText
