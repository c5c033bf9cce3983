/*
 * Finds the words for creatures, cards, counts and lists. A creature is asked first whether it is
 * a hero, then whether it is the King or a Bane, and for names and labels whatever remains counts
 * as a guard. A hero's name carries its colour codes with it into every sentence, so whoever
 * measures or prints the text has to allow for them.
 */
#include "terminal/teller/Names.h"

#include "common/text/Format.h"
#include "engine/cards/Card.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/HeroConfig.h"
#include "localisation/GameLocalization.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "localisation/StringTable.h"
#include "terminal/teller/Page.h"

namespace Veskaran::QuorvelEngine {
namespace {

constexpr Ink SeatInks[] = {Ink::Cyan, Ink::Yellow, Ink::Green, Ink::Magenta};

const Hero* HeroOf(const BaseCreature* creature) {
    // A null pointer gives null here, and so does a BaseCreature that isn't a Creature, so callers
    // may ask this before anything else.
    const auto* inPlay = dynamic_cast<const Creature*>(creature);
    return inPlay ? inPlay->Hero() : nullptr;
}

std::string HeroName(const Hero* hero) {
    const std::string name(GetLocalizedName(*hero->Creature()));
    // Turn taker ids count from 1: id 1 is seat 0 and cyan, id 4 is seat 3 and magenta. Any other
    // id leaves the name plain instead of reading outside the array.
    const int seat = int(hero->TurnTakerId()) - 1;
    return seat >= 0 && seat < int(std::size(SeatInks)) ? Coloured(name, SeatInks[seat]) : name;
}

}  // namespace

const Pronouns& PronounsOf(const BaseCreature* creature) {
    static constexpr Pronouns she{"she", "her", "her", "herself"};
    static constexpr Pronouns he{"he", "him", "his", "himself"};
    static constexpr Pronouns it{"it", "it", "its", "itself"};
    if (const Hero* hero = HeroOf(creature)) {
        if (hero->HeroConfig()->Gender == Gender::Female) return she;
        if (hero->HeroConfig()->Gender == Gender::Male) return he;
    }
    // A hero whose gender is neither of the two ends up here as well and becomes "it".
    return creature && creature->IsKing() ? he : it;
}

std::string LabelOf(const BaseCreature* creature) {
    if (!creature) return "";
    if (const Hero* hero = HeroOf(creature)) return HeroName(hero);
    if (creature->IsKing()) return Coloured("The King", Ink::Red);
    return creature->IsBane() ? "A Bane" : "A Guard";
}

std::string NameFor(const BaseCreature* creature) {
    if (!creature) return "nobody";
    if (const Hero* hero = HeroOf(creature)) return HeroName(hero);
    if (creature->IsKing()) return TextFor("STATUSFEED_THE_KING");
    return TextFor(creature->IsBane() ? "STATUSFEED_A_BANE" : "STATUSFEED_A_KINGSGUARD");
}

std::string NameFor(const Hero* hero) { return NameFor(hero ? hero->Creature() : nullptr); }

std::string NameAgain(const BaseCreature* creature) {
    // Unlike NameFor, this takes no null. Heroes and the King keep their names however often they
    // are spoken of.
    if (creature->IsBane()) return "the Bane";
    return creature->IsKingsGuard() ? "the Guard" : NameFor(creature);
}

std::string NameFor(const Card* card) { return card ? std::string(GetLocalizedName(*card)) : ""; }

std::string Count(int count, std::string_view thing) {
    return Common::Format("{0} {1}{2}", count, thing, count == 1 ? "" : "s");
}

std::string JoinWords(const std::vector<std::string>& words) {
    std::string text;
    for (size_t index = 0; index < words.size(); ++index) {
        // Of three words the second gets a comma and the third an "and". A single word stays as it
        // is, and an empty list gives an empty text.
        if (index > 0) text += index + 1 == words.size() ? " and " : ", ";
        text += words[index];
    }
    return text;
}

std::string TextFor(std::string_view key) {
    return QuorvelEngine::GameLocalization::StripLinkTags(
        VantleCommon::StringTable::Instance()->TryGetText(key).value_or(""));
}

}  // namespace Veskaran::QuorvelEngine
