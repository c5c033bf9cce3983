// Whether every exploration finds the right number of outcomes.

#include <algorithm>
#include <set>

#include "assets/BoardAssets.h"
#include "assets/check/ContentChecks.h"

namespace Veskaran::QuorvelEngine {
namespace {

// Returns the first match, or null if the table has none. The pointer leads into the table, so it
// holds only as long as the table's requirements stay unchanged.
const ExploreTableRequirement* FindRequirement(const ExploreTable& table, ExploreTableRequirementType type) {
    for (const ExploreTableRequirement& requirement : table.Requirements)
        if (requirement.Type == type) return &requirement;
    return nullptr;
}

// A missing requirement fits everything: a table that names a tile but no phase applies by day and
// by night. Requirements of other types aren't considered, so a table with one still counts as
// applying.
bool IsFor(const ExploreTable& table, TileType tileType, PhaseType phase) {
    const auto* tile = FindRequirement(table, ExploreTableRequirementType::TileType);
    const auto* time = FindRequirement(table, ExploreTableRequirementType::Phase);
    return (!tile || tile->TileType == tileType) && (!time || time->Phase == phase);
}

// Negative changes count as such, so an adjustment with -2 and +2 adds up to 0.
int SumOf(const ExploreTable& table) {
    int sum = 0;
    for (const ExploreOutcomeChance& chance : table.ExploreOutcomeChanceMap) sum += chance.ChanceMod;
    return sum;
}

// An outcome may stand in several rows, whose numbers are added.
int CountOf(const ExploreTable& table, ExploreOutcomeType outcome) {
    int count = 0;
    for (const ExploreOutcomeChance& chance : table.ExploreOutcomeChanceMap)
        if (chance.Outcome == outcome) count += chance.ChanceMod;
    return count;
}

// Checks the tables one by one, then together for each tile type and phase, where adjustments are
// measured against their base table.
class ExploreCheck {
public:
    explicit ExploreCheck(const ContentChecks& checks)
        : _checks(checks), _tables(checks.Database.GetAssets<ExploreTableAsset>()) {}

    void Check() const {
        // Collects the tile types that some table names. The set keeps each once, so that
        // CheckTile runs once per type and phase.
        std::set<TileType> explored;
        for (const ExploreTableAsset* asset : _tables) {
            CheckTable(asset);
            if (const auto* tile = FindRequirement(asset->Data, ExploreTableRequirementType::TileType))
                explored.insert(tile->TileType);
        }
        for (const TileType tileType : explored)
            for (const PhaseType phase : {PhaseType::Day, PhaseType::Night}) CheckTile(tileType, phase);
    }

private:
    void CheckTable(const ExploreTableAsset* asset) const {
        // A base table must fill the whole count of outcomes, while an adjustment only shifts them
        // and must leave the total as it is.
        const int expected = asset->Data.Adjustment ? 0 : ExploreTable::ExploreOutcomeCount;
        if (SumOf(asset->Data) != expected)
            _checks.Report(asset, "its outcomes add up to {0}, not {1}", SumOf(asset->Data), expected);
        const auto* time = FindRequirement(asset->Data, ExploreTableRequirementType::Phase);
        // IsFor compares phases for equality and CheckTile asks for Day and Night, so a table for
        // Both would match neither. A table for both phases leaves the requirement out.
        if (time && time->Phase == PhaseType::Both) _checks.Report(asset, "the phase is never Both");
        // The name of the enumerator serves as the id of the outcome's asset.
        for (const ExploreOutcomeChance& chance : asset->Data.ExploreOutcomeChanceMap)
            if (!_checks.Database.GetAsset<ExploreOutcomeAsset>(GameDatabaseAssetId(NameOf(chance.Outcome))))
                _checks.Report(asset, "there is no outcome {0}", chance.Outcome);
    }

    void CheckTile(TileType tileType, PhaseType phase) const {
        const auto isBase = [=](const ExploreTableAsset* asset) {
            return !asset->Data.Adjustment && IsFor(asset->Data, tileType, phase);
        };
        // The first base table that fits is the one that adjustments are measured against.
        const auto base = std::find_if(_tables.begin(), _tables.end(), isBase);
        // There is a front table here, because the tile types come from the tables themselves.
        if (base == _tables.end())
            return _checks.Report(_tables.front(), "{0} has no base table for {1}", tileType, phase);
        // With 2 of an outcome in the base table, a change of -2 passes and one of -3 is reported,
        // as 3 is more than 2.
        for (const ExploreTableAsset* asset : _tables)
            if (asset->Data.Adjustment && IsFor(asset->Data, tileType, phase))
                for (const ExploreOutcomeChance& chance : asset->Data.ExploreOutcomeChanceMap)
                    if (-chance.ChanceMod > CountOf((*base)->Data, chance.Outcome))
                        _checks.Report(asset, "it takes more of {0} than {1} has", chance.Outcome,
                                       (*base)->AssetIdString());
    }

    const ContentChecks& _checks;
    std::vector<ExploreTableAsset*> _tables;
};

}  // namespace

void ContentChecks::CheckExploration() const { ExploreCheck(*this).Check(); }

}  // namespace Veskaran::QuorvelEngine
