/*
 * Turns single deeds into sentences, and sentences into paragraphs that go to the page when the
 * creature changes or the paragraph ends. Does only queues a deed; EndSentence joins the queue,
 * Append adds the result to _flow, and PrintFlow writes that out with the name. Marked places stay
 * in the text until ResolvePlaces, which must see them in the order of telling to know a
 * repetition. So Tells and Quotes end the waiting sentence before they resolve their own.
 */
#include "terminal/teller/Story.h"

#include <algorithm>
#include <utility>

#include "terminal/teller/Names.h"

namespace Veskaran::QuorvelEngine {
namespace {

constexpr size_t MostDeedsInSentence = 3;
constexpr char PlaceStart = '\x01';
constexpr char PlaceEnd = '\x02';

// Whether it can't be part of a list, as it holds a list, a sentence or somebody's words.
bool StandsAlone(std::string_view phrase) {
    return phrase.find_first_of(",\"") != phrase.npos || phrase.find("and ") != phrase.npos ||
           phrase.find(". ") != phrase.npos;
}

bool BeginsSentence(std::string_view textBefore) {
    const std::string_view end =
        textBefore.substr(textBefore.size() - std::min(textBefore.size(), size_t(2)));
    return end == ". " || end == "! " || end == "? " || end.ends_with('"');
}

// Takes away the word that leads to a place.
bool TakePreposition(std::string& textBefore) {
    for (const std::string_view preposition : {" at ", " in ", " to "}) {
        if (!textBefore.ends_with(preposition)) continue;
        // The blank before the preposition goes too: "waits at " becomes "waits", to which "
        // there" brings its own.
        textBefore.erase(textBefore.size() - preposition.size());
        return true;
    }
    return false;
}

}  // namespace

void Story::Chapter(std::string_view title, std::string_view note) {
    Pause();
    _page.Rule(title, note);
}

void Story::EndParagraph() {
    EndSentence();
    PrintFlow();
    _who = nullptr;
    _label.clear();
    _lastPlace.clear();
}

void Story::Pause() {
    EndParagraph();
    _page.Gap();
}

void Story::Does(const BaseCreature* who, std::string_view deed, std::string_view object) {
    TurnTo(who);
    const bool isRepeated = !_deeds.empty() && !object.empty() && _deeds.back().Text == deed;
    if (!isRepeated) _deeds.push_back({std::string(deed), {}});
    if (!object.empty()) _deeds.back().Objects.emplace_back(object);
}

void Story::Tells(const BaseCreature* who, std::string_view sentence) {
    TurnTo(who);
    EndSentence();
    Append(Capitalised(ResolvePlaces(sentence)));
}

void Story::Quotes(const BaseCreature* who, std::string_view text) {
    TurnTo(who);
    EndSentence();
    // Printed before and after, the quotation joins no other sentence. It takes the name in the
    // margin if nothing before it has.
    PrintFlow();
    _flow = ResolvePlaces(text);
    PrintFlow();
}

std::string Story::MarkPlace(std::string_view name) { return PlaceStart + std::string(name) + PlaceEnd; }

std::string_view Story::Pick(std::initializer_list<std::string_view> wordings) {
    // Turns are counted by the address of the first wording, not by its text. Three wordings come
    // as 0, 1, 2, 0; the list must not be empty.
    const size_t index = _lastWordings[wordings.begin()->data()]++;
    return wordings.begin()[index % wordings.size()];
}

void Story::TurnTo(const BaseCreature* who) {
    // Noted even when the creature stays the same, since BeginTurn clears _told without ending the
    // paragraph.
    _told.insert(who);
    if (who == _who) return;
    EndParagraph();
    _who = who;
    _label = LabelOf(who);
    _pronoun = Capitalised(PronounsOf(who).Subject);
}

std::string Story::Deed::Phrase() const { return Objects.empty() ? Text : Text + " " + JoinWords(Objects); }

void Story::EndSentence() {
    std::vector<std::string> phrases;
    for (const Deed& deed : std::exchange(_deeds, {})) {
        // A phrase that stands alone sends off those before it and then itself, which keeps the
        // order. Otherwise a fourth phrase begins a new sentence: five deeds make three and two.
        const bool standsAlone = StandsAlone(deed.Phrase());
        if (standsAlone || phrases.size() == MostDeedsInSentence) AppendDeeds(std::exchange(phrases, {}));
        phrases.push_back(deed.Phrase());
        if (standsAlone) AppendDeeds(std::exchange(phrases, {}));
    }
    AppendDeeds(phrases);
}

// The margin has the name before the first sentence.
void Story::AppendDeeds(const std::vector<std::string>& phrases) {
    if (phrases.empty()) return;
    // The name serves as subject only while it is unprinted and no sentence waits; later ones
    // begin with the pronoun.
    const bool followsName = !_label.empty() && _flow.empty();
    const std::string deeds = ResolvePlaces(JoinWords(phrases));
    Append(followsName ? deeds : _pronoun + " " + deeds);
}

void Story::Append(std::string_view sentence) {
    if (!_flow.empty()) _flow += ' ';
    _flow += sentence;
    // The sentence must not be empty, as its last character decides on the full stop.
    if (std::string_view(".!?'\"").find(sentence.back()) == std::string_view::npos) _flow += '.';
}

// Writes the names of the marked places, but not that of one twice in a row.
std::string Story::ResolvePlaces(std::string_view text) {
    std::string result;
    for (size_t start = text.find(PlaceStart); start != text.npos; start = text.find(PlaceStart)) {
        result += text.substr(0, start);
        const size_t end = text.find(PlaceEnd, start);
        std::string place(text.substr(start + 1, end - start - 1));
        text.remove_prefix(end + 1);
        // A second "at Duckpond" in a paragraph becomes "there", and one without a preposition
        // "the place"; another place in between brings the name back.
        if (place == std::exchange(_lastPlace, place))
            place = TakePreposition(result) ? " there" : "the place";
        result += BeginsSentence(result) ? Capitalised(place) : place;
    }
    return result.append(text);
}

void Story::PrintFlow() {
    if (!_flow.empty()) _page.Write(std::exchange(_label, ""), std::exchange(_flow, ""));
}

}  // namespace Veskaran::QuorvelEngine
