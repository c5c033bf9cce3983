#pragma once

#include "data/GameDatabase.h"

namespace Veskaran::QuorvelEngine {

// The groups of checks of the authored records.
class ContentChecks {
public:
    ContentChecks(const GameDatabase& database, ContentReport& report)
        : Database(database), _report(report) {}

    const GameDatabase& Database;

    template <class... T>
    void Report(const GameDatabaseAsset* asset, std::string_view message, const T&... arguments) const {
        _report.Add(_report.PlaceOf(asset), "{0}: {1}", asset->AssetIdString(),
                    Common::Format(message, arguments...));
    }

    // Each record by itself.
    void CheckRecords() const;
    // Whether something handles each effect where it is meant to work.
    void CheckEffects() const;

    // All records together, as a match needs them.
    void CheckCreatures() const;
    void CheckDecks() const;
    void CheckExploration() const;
    void CheckDeclarations() const;
    void CheckQuests() const;
    void CheckMatch() const;

    // The items and the store.
    void CheckEconomy() const;

private:
    ContentReport& _report;
};

}  // namespace Veskaran::QuorvelEngine
