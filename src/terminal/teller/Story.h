#pragma once

#include <initializer_list>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Forward.h"
#include "terminal/teller/Page.h"

namespace Veskaran::QuorvelEngine {

// The telling as it grows, in paragraphs about one creature each. Its name stands in the margin, and so the
// first sentence needs no subject. What is about nobody has no creature.
class Story {
public:
    Story(std::ostream& out, Paper paper) : _page(out, paper) {}
    ~Story() { EndParagraph(); }
    Story(const Story&) = delete;
    Story& operator=(const Story&) = delete;

    // A part of the match begins.
    void Chapter(std::string_view title, std::string_view note);
    void BeginTurn() { _told.clear(); }
    void EndParagraph();
    // Ends the paragraph, with a blank line below.
    void Pause();

    // Tells a deed of the creature: "takes", "Duckpond". Deeds in a row become one sentence, and equal ones
    // name all their objects: "takes Duckpond and Fairly and goes home".
    void Does(const BaseCreature* who, std::string_view deed, std::string_view object = {});
    // Tells a sentence of its own.
    void Tells(const BaseCreature* who, std::string_view sentence);
    // Lines that stand apart, word for word.
    void Quotes(const BaseCreature* who, std::string_view text);

    bool IsAbout(const BaseCreature* who) const { return who == _who; }
    // Whether anything has been told of the creature since the last turn began.
    bool HasTold(const BaseCreature* who) const { return _told.contains(who); }

    // The name of a place, so that it needn't be said twice in a row: "takes Duckpond and waits there".
    static std::string MarkPlace(std::string_view name);
    // One of several wordings of the same thing, each in its turn.
    std::string_view Pick(std::initializer_list<std::string_view> wordings);

private:
    struct Deed {
        std::string Text;
        std::vector<std::string> Objects;

        std::string Phrase() const;
    };

    void TurnTo(const BaseCreature* who);
    void EndSentence();
    void AppendDeeds(const std::vector<std::string>& phrases);
    void Append(std::string_view sentence);
    std::string ResolvePlaces(std::string_view text);
    void PrintFlow();

    Page _page;
    // A match may be loaded anew in between, so creatures are only compared.
    const BaseCreature* _who = nullptr;
    std::set<const BaseCreature*> _told;
    std::string _label;  // for the margin, until it is printed
    std::string _pronoun;
    std::vector<Deed> _deeds;
    std::string _flow;  // finished sentences that aren't printed yet
    std::string _lastPlace;
    std::map<const char*, size_t> _lastWordings;
};

}  // namespace Veskaran::QuorvelEngine
