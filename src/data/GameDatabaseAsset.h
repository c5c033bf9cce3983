#pragma once

#include <string>
#include <vector>

#include "common/core/Platform.h"
#include "common/saving/Saved.h"
#include "data/ContentTexts.h"
#include "data/EngineData.h"

namespace Veskaran::QuorvelEngine {

// On which platforms an asset is offered.
struct BuildAvailability {
    Common::ResourcePlatform Platforms = Common::ResourcePlatform(63);

    bool IsAvailable() const { return HasAny(Platforms, Common::Platform::ResourcePlatform()); }

    SAVED_RECORD(BuildAvailability)
};

// An authored asset of the game database: what the program shows of a thing, around the records that the
// rules use.
class GameDatabaseAsset : public Common::SavedObject {
public:
    BuildAvailability Availability;

    // The id under which it is authored.
    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    GameDatabaseAssetId AssetId() const { return _assetId; }

    virtual std::string AssetIdString() const { return _name; }
    // What the keys of its texts begin with.
    virtual std::string StringTablePrefix() const;
    // The records that it gives to the rules, at most one of each class.
    virtual std::vector<EngineData*> GetEngineData() { return {}; }

    // What an author writes for it: its own members and those of its records.
    virtual void ListContentMembers(Common::MemberList& members) { ListSavedMembers(members); }
    // Called when its members have been read.
    virtual void OnContentRead([[maybe_unused]] ContentTexts& texts) {}

    // Computes its id and gives it to its records.
    void Init();

private:
    std::string _name;
    GameDatabaseAssetId _assetId;

    SAVED_CLASS(GameDatabaseAsset)
};

}  // namespace Veskaran::QuorvelEngine
