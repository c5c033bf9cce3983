#pragma once

#include <string>
#include <vector>

#include "common/saving/Saved.h"
#include "data/AssetTexts.h"
#include "data/BuildAvailability.h"
#include "data/EngineData.h"

namespace Veskaran::QuorvelEngine {

// An authored asset of the game database: what the program shows of a thing, around the records that the
// rules use.
class GameDatabaseAsset : public Common::SavedObject {
public:
    // Members that an author writes together, and the path under which the keys of their texts have them.
    struct ContentPart {
        std::string Path;
        Common::MemberList Members;
    };

    BuildAvailability Availability;

    // The name under which it is authored.
    const std::string& AssetName() const { return _assetName; }
    void SetAssetName(std::string name) { _assetName = std::move(name); }
    GameDatabaseAssetId AssetId() const { return _assetId; }

    // The text from which the asset's id is made.
    virtual std::string AssetIdString() const { return _assetName; }
    // The beginning of the keys of the asset's texts.
    virtual std::string StringTablePrefix() const;
    // The asset's name in lists, and the key by which they are sorted: by number, then by text.
    virtual std::string AssetDisplayName() const { return _assetName; }
    virtual std::pair<int, std::string> AssetDisplaySortKey() const { return {0, AssetDisplayName()}; }

    // The records that it gives to the rules, at most one of each class.
    virtual std::vector<EngineData*> GetEngineData() { return {}; }

    // The asset's own members, and those of its records.
    virtual std::vector<ContentPart> ContentParts();
    // Called when its members have been read.
    virtual void OnContentRead() {}
    // Called when all assets are there, so that it can find others.
    virtual void OnDatabaseRead() {}

    // Computes its id and gives it to its records.
    void Init();

protected:
    // The asset's words for a key in the player's language.
    static std::string GetLocalizedText(std::string_view key) { return AssetTexts::Get(key); }
    // "Griselle [Rat01]"
    std::string NameWithId(std::string_view name) const {
        return std::string(name) + " [" + AssetIdString() + "]";
    }

private:
    std::string _assetName;
    GameDatabaseAssetId _assetId;

    SAVED_CLASS(GameDatabaseAsset)
};

}  // namespace Veskaran::QuorvelEngine
