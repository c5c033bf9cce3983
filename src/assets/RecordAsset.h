#pragma once

#include "data/GameDatabaseAsset.h"

namespace Veskaran::QuorvelEngine {

// An asset around one record that the rules know it by.
template <class Record, class Base = GameDatabaseAsset>
class RecordAsset : public Base {
public:
    Record Data;

    std::vector<EngineData*> GetEngineData() override {
        if constexpr (std::is_base_of_v<EngineData, Record>)
            return {&Data};
        else
            return {};
    }
    std::vector<GameDatabaseAsset::ContentPart> ContentParts() override {
        std::vector<GameDatabaseAsset::ContentPart> parts = Base::ContentParts();
        parts.push_back({RecordPath(), Common::MembersOf(Data)});
        return parts;
    }
    void OnContentRead() override {
        if constexpr (requires { Data.AssetIdString; }) Data.AssetIdString = this->AssetIdString();
    }

protected:
    // The name of the record in the keys of its texts.
    virtual std::string RecordPath() const { return ""; }
};

}  // namespace Veskaran::QuorvelEngine
