#pragma once

#include <ostream>

#include "terminal/balance/Tally.h"

namespace Veskaran::QuorvelEngine {

class GameDatabase;

// The table in which a designer sees how the content plays. "!" marks what is out of balance.
class BalanceReport {
public:
    BalanceReport(const GameDatabase& database, const Tally& tally, std::ostream& out)
        : _database(database), _tally(tally), _out(out) {}

    void Write() const;

private:
    void WriteVictories() const;
    void WriteRounds() const;
    void WriteHeroes() const;
    void WriteSeats() const;
    void WriteStrategies() const;
    void WriteCreatures() const;
    void WriteCards() const;
    void WriteDeclarations() const;
    // Every name of one subject with its count, in one paragraph.
    void WriteList(std::string_view title, TallySubject subject) const;

    int Matches() const { return _tally.Total(TallySubject::Victory); }
    std::string TextOf(const std::string& key) const;

    const GameDatabase& _database;
    const Tally& _tally;
    std::ostream& _out;
};

}  // namespace Veskaran::QuorvelEngine
