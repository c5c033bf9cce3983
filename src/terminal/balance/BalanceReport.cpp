/*
 * Turns the counts of a tally into a text report, section after section, on the stream it was
 * given. Most shares and averages divide by the number of matches, which is the total of the
 * Victory subject; where a bound is set, a value outside it gets a "!". Counts are looked up by
 * text keys, so a key composed here must equal, letter for letter, the one under which a counter
 * such as MatchCounter added it.
 */
#include "terminal/balance/BalanceReport.h"

#include <algorithm>
#include <cmath>

#include "assets/CardAssets.h"
#include "assets/CreatureAssets.h"
#include "assets/RuleAssets.h"
#include "common/text/Format.h"
#include "data/GameDatabase.h"

namespace Veskaran::QuorvelEngine {

namespace {

using Common::Format;

// The bounds within which the game counts as balanced.
constexpr double LowestVictoryShare = 0.1;
constexpr double LowestRounds = 6, HighestRounds = 12;
constexpr double LowestFairShare = 0.5, HighestFairShare = 2;
// The share of matches in which the King may already be banished when the fourth round dawns.
constexpr int EarlyRound = 4;
constexpr double HighestEarlyShare = 0.02;

// WriteStrategies takes its four columns from here by position but divides by the sum over the
// whole array, so a fifth entry would count in the sum without having a column.
constexpr VictoryType Victories[] = {VictoryType::DefeatKing, VictoryType::BanishKing, VictoryType::Prestige,
                                     VictoryType::Rot};

// With nothing to divide by, as in a tally without matches, the tables show 0 instead of infinity
// or NaN.
double Ratio(double part, double whole) { return whole > 0 ? part / whole : 0; }

std::string_view MarkUnless(bool isBalanced) { return isBalanced ? "" : " !"; }

}  // namespace

void BalanceReport::Write() const {
    WriteVictories();
    WriteRounds();
    WriteHeroes();
    WriteSeats();
    WriteStrategies();
    WriteList("Heroes on the way to the King", TallySubject::WayToKing);
    WriteList("How often heroes lose Prestige", TallySubject::PrestigeLost);
    WriteList("Points by which somebody leads in Prestige, by round", TallySubject::PrestigeLead);
    WriteList("Rivals with somebody in reach who is close to victory", TallySubject::ChanceToStop);
    WriteCreatures();
    WriteList("Heroes die of", TallySubject::HeroDeath);
    WriteList("Quests completed by tier", TallySubject::QuestCompleted);
    WriteDeclarations();
    WriteCards();
    WriteList("Seeds of matches that stalled", TallySubject::Stalled);
    WriteList("Seeds of matches with errors", TallySubject::Errors);
}

void BalanceReport::WriteVictories() const {
    _out << Format("{0} matches\n\nVictory\n", Matches());
    for (VictoryType victory : Victories) {
        const double share = Ratio(_tally.Of(TallySubject::Victory, NameOf(victory)), Matches());
        _out << Format("  {0,-12}{1,5:0.0} %{2}\n", victory, 100 * share,
                       MarkUnless(share >= LowestVictoryShare));
    }
}

void BalanceReport::WriteRounds() const {
    double sum = 0, squares = 0;
    for (const auto& [rounds, matches] : _tally.Of(TallySubject::Rounds)) {
        sum += std::stod(rounds) * matches;
        // The squares, weighted like the sum, give the spread: two matches of 8 rounds and two of
        // 10 make a sum of 36 and squares of 328, so the mean is 9 and the spread is the root of
        // 82 - 81, which is 1.
        squares += std::stod(rounds) * std::stod(rounds) * matches;
    }
    const double mean = Ratio(sum, Matches());
    // When all matches last equally long, rounding can push the mean of the squares a hair below
    // the square of the mean; the max keeps the root from becoming NaN.
    _out << Format("\nRounds: {0:0.0} on average, give or take {1:0.0}{2}\n", mean,
                   std::sqrt(std::max(0.0, Ratio(squares, Matches()) - mean * mean)),
                   MarkUnless(mean >= LowestRounds && mean <= HighestRounds));
}

// A fair share of 1 is one victory for every match and seat.
void BalanceReport::WriteHeroes() const {
    constexpr std::string_view row = "  {0,-10}{1,-12}{2,7}{3,7}{4,7}{5,12}{6,12}{7,10}{8,6}{9}\n";
    _out << "\nHeroes\n"
         << Format(row, "", "", "played", "won", "share", "DefeatKing", "BanishKing", "Prestige", "Rot", "");
    // MatchCounter adds one HeroPlayed for every player of a match, so this is the average number
    // of players.
    const double seats = Ratio(_tally.Total(TallySubject::HeroPlayed), Matches());
    for (const HeroAsset* hero : _database.GetAssets<HeroAsset>()) {
        const std::string id = hero->AssetIdString();
        const int played = _tally.Of(TallySubject::HeroPlayed, id);
        const int won = _tally.Of(TallySubject::HeroWon, id);
        // With 4 seats, a hero that played 50 times and won 20 gets 20 * 4 / 50 = 1.6, where 12.5
        // victories would have been fair. A hero that never played gets 0 and thereby a mark.
        const double share = Ratio(won * seats, played);
        const auto wonBy = [&](VictoryType victory) {
            return _tally.Of(TallySubject::HeroVictory, id + " " + NameOf(victory));
        };
        _out << Format(row, id, TextOf(hero->NameStringTableId()), played, won, Format("{0:0.00}", share),
                       wonBy(VictoryType::DefeatKing), wonBy(VictoryType::BanishKing),
                       wonBy(VictoryType::Prestige), wonBy(VictoryType::Rot),
                       MarkUnless(share >= LowestFairShare && share <= HighestFairShare));
    }
}

// Nobody is picked on, and nobody has all but won before the others have begun.
void BalanceReport::WriteSeats() const {
    constexpr std::string_view row = "  {0,-10}{1,7}{2,16}{3,16}\n";
    _out << "\nSeats, in each match\n" << Format(row, "", "won", "harmful cards", "guards' attacks");
    for (const auto& [seat, won] : _tally.Of(TallySubject::SeatWon)) {
        const auto average = [&](TallySubject subject) {
            return Format("{0:0.00}", Ratio(_tally.Of(subject, seat), Matches()));
        };
        _out << Format(row, seat, average(TallySubject::SeatWon), average(TallySubject::SeatAimedAt),
                       average(TallySubject::SeatHunted));
    }
    // MatchCounter adds one for a round, however many players have enough, so 3 in 100 matches
    // give 3.0 % and a mark.
    const double early = Ratio(_tally.Of(TallySubject::EnoughStones, std::to_string(EarlyRound)), Matches());
    _out << Format("\nSomebody has the Spirit Stones to banish the King when round {0} dawns: {1:0.0} %{2}\n",
                   EarlyRound, 100 * early, MarkUnless(early <= HighestEarlyShare));
}

void BalanceReport::WriteStrategies() const {
    constexpr std::string_view row = "  {0,-8}{1,12}{2,12}{3,12}{4,12}\n";
    _out << "\nPlayers play for\n" << Format(row, "", Victories[0], Victories[1], Victories[2], Victories[3]);
    // The rounds are text keys, and as text "10" comes before "9"; so each is read as a number to
    // find the longest match.
    int lastRound = 0;
    for (const auto& [rounds, matches] : _tally.Of(TallySubject::Rounds))
        lastRound = std::max(lastRound, std::stoi(rounds));
    for (int round = 1; round <= lastRound; ++round) {
        const auto countOf = [&](VictoryType victory) {
            return _tally.Of(TallySubject::Strategy, Format("{0} {1}", round, victory));
        };
        int all = 0;
        for (VictoryType victory : Victories) all += countOf(victory);
        if (all == 0) continue;
        const auto share = [&](VictoryType victory) {
            return Format("{0:0} %", 100 * Ratio(countOf(victory), all));
        };
        _out << Format(row, Format("round {0}", round), share(Victories[0]), share(Victories[1]),
                       share(Victories[2]), share(Victories[3]));
    }
}

void BalanceReport::WriteCreatures() const {
    constexpr std::string_view row = "  {0,-12}{1,8}{2,8}{3,8}{4,12}{5,12}{6,8}{7,8}\n";
    _out << "\nIn each match\n"
         << Format(row, "", "turns", "steps", "fights", "idle turns", "AP unspent", "kills", "deaths");
    // Each type has its row, even if it never took a turn. The averages are for the whole type,
    // not for one creature: 30 steps of three banes in 10 matches show as 3.0.
    for (CreatureType type : GetValues<CreatureType>()) {
        const auto average = [&](TallySubject subject) {
            return Format("{0:0.0}", Ratio(_tally.Of(subject, NameOf(type)), Matches()));
        };
        _out << Format(row, type, average(TallySubject::Turn), average(TallySubject::Step),
                       average(TallySubject::Fight), average(TallySubject::IdleTurn),
                       average(TallySubject::UnspentActionPoint), average(TallySubject::Kill),
                       average(TallySubject::Death));
    }
}

void BalanceReport::WriteCards() const {
    constexpr std::string_view row = "  {0,-10}{1,-26}{2,8}{3,8}{4,8}{5,8}{6,8}{7,8}{8,8}{9,8}\n";
    const auto writeRow = [&](std::string_view id, std::string_view name, const auto& countOf) {
        const int held = countOf(TallySubject::CardInHand), played = countOf(TallySubject::CardPlayed),
                  burned = countOf(TallySubject::CardBurned), equipped = countOf(TallySubject::CardEquipped);
        // The share used is cut off at 100 %: CardCounter leaves out a card that returns to the
        // hand by being taken off, so one drawn once and put on twice has 2 uses for 1 in hand.
        _out << Format(row, id, name, held, played, equipped, burned,
                       Format("{0:0} %", 100 * std::min(1.0, Ratio(played + equipped + burned, held))),
                       countOf(TallySubject::CardOfTheBoard), countOf(TallySubject::PerilWon),
                       countOf(TallySubject::PerilLost));
    };
    _out << "\nCards, those of the King and the rules under \"others\"\n"
         << Format(row, "", "", "in hand", "played", "worn", "burned", "used", "others", "escaped", "caught");
    std::string neverPlayed;
    for (const CardAsset* card : _database.GetDerivedAssets<CardAsset>()) {
        const std::string id = card->AssetIdString();
        const std::string name = TextOf(card->NameStringTableId());
        const auto countOf = [&](TallySubject subject) { return _tally.Of(subject, id); };
        writeRow(id, name, countOf);
        // Burning doesn't count here: a card that players only burned is still listed, while one
        // that was used only under "others" isn't.
        if (countOf(TallySubject::CardPlayed) + countOf(TallySubject::CardEquipped) +
                countOf(TallySubject::CardOfTheBoard) ==
            0)
            neverPlayed += Format("  {0,-10}{1}\n", id, name);
    }
    writeRow("", "All", [&](TallySubject subject) { return _tally.Total(subject); });
    if (!neverPlayed.empty()) _out << "\nCards never played !\n" << neverPlayed;
}

// Goes through the database and not through the tally, so that a declaration never made shows up
// with 0.
void BalanceReport::WriteDeclarations() const {
    _out << "\nDeclarations\n";
    for (const KingsDeclarationAsset* declaration : _database.GetAssets<KingsDeclarationAsset>())
        _out << Format("  {0,-11}tier {1}{2,7}  {3}\n", declaration->AssetIdString(), declaration->Data.Tier,
                       _tally.Of(TallySubject::Declaration, declaration->AssetIdString()),
                       declaration->Data.Effect);
}

// A subject without counts leaves out its title as well. Otherwise each name is followed by its
// count: tier 1 twelve times and tier 2 five times read "1 12, 2 5".
void BalanceReport::WriteList(std::string_view title, TallySubject subject) const {
    const Tally::Counts& counts = _tally.Of(subject);
    if (counts.empty()) return;
    std::string list;
    for (const auto& [name, count] : counts)
        list += Format("{0}{1} {2}", list.empty() ? "" : ", ", name, count);
    _out << Format("\n{0}: {1}\n", title, list);
}

// An unknown key gives an empty text, so a missing name leaves its column blank and the report
// goes on.
std::string BalanceReport::TextOf(const std::string& key) const {
    const auto& texts = _database.Texts().All();
    const auto text = texts.find(key);
    return text == texts.end() ? std::string() : text->second;
}

}  // namespace Veskaran::QuorvelEngine
