#pragma once

#include "assets/RecordAsset.h"
#include "engine/board/ExploreTable.h"
#include "engine/board/TileConfig.h"
#include "engine/core/GameConfig.h"
#include "engine/effects/SpecialStatus.h"
#include "engine/quests/KingsDeclarationInfo.h"
#include "engine/quests/QuestInfo.h"

namespace Veskaran::QuorvelEngine {

class KingsDeclarationAsset : public RecordAsset<KingsDeclarationInfo> {
    std::string RecordPath() const override { return "_KINGSDECLARATIONDATA"; }
    SAVED_CLASS(KingsDeclarationAsset)
};

class QuestInfoAsset : public RecordAsset<QuestInfo> {
public:
    void OnContentRead() override;

private:
    std::string RecordPath() const override { return "_QUESTINFODATA"; }
    SAVED_CLASS(QuestInfoAsset)
};

// A special status of creatures; it is authored under the name of its type.
class SpecialStatusAsset : public RecordAsset<SpecialStatusConfig> {
public:
    const std::string& NameStringTableId() const { return _name; }
    std::string StringTablePrefix() const override {
        return "SPECIALSTATUS" + RecordAsset::StringTablePrefix();
    }
    void OnContentRead() override;

private:
    std::string _name;
    SAVED_CLASS(SpecialStatusAsset)
};

// A kind of tile; it is authored under the name of its type, by which its texts are found too.
class TileAsset : public RecordAsset<TileConfig> {
public:
    void OnContentRead() override;

    SAVED_CLASS(TileAsset)
};

// What may be found on a tile. Its name is that by which status effects unlock it.
class ExploreTableAsset : public RecordAsset<ExploreTable> {
public:
    void OnContentRead() override { Data.Id = AssetName(); }

    SAVED_CLASS(ExploreTableAsset)
};

// How an exploration ends; it is authored under the name of its outcome.
class ExploreOutcomeAsset : public RecordAsset<ExploreOutcomeInfo> {
public:
    void OnContentRead() override;

    SAVED_CLASS(ExploreOutcomeAsset)
};

// A title that players earn at the end of a match; it is authored under the name of its type. The wording
// depends on the hero, and one of several is drawn.
class AccoladeAsset : public GameDatabaseAsset {
public:
    std::vector<std::string> Female;
    std::vector<std::string> Male;

    std::string StringTablePrefix() const override {
        return "ACCOLADE_" + GameDatabaseAsset::StringTablePrefix();
    }

    SAVED_CLASS(AccoladeAsset)
};

// How the board looks as a whole.
class MapAsset : public GameDatabaseAsset {
public:
    const std::string& NameStringTableId() const { return _name; }

private:
    std::string _name;
    SAVED_CLASS(MapAsset)
};

// The fixed configuration of every match; there is one.
class GameAsset : public GameDatabaseAsset {
public:
    GameConfig Config;  // without what other assets give to it

    // The creatures that no player leads.
    GameDatabaseAssetId Bane;
    GameDatabaseAssetId KingsGuard;
    GameDatabaseAssetId King;

    GameDatabaseAssetId FuryModeTimers;

    // The board row by row, the first row last: the quadrant of each hex by a letter, "." for none.
    std::vector<std::string> Quadrants;
    // In the same order, where each hex lies around the middle, in radians.
    std::vector<std::vector<float>> Angles;

    std::vector<ContentPart> ContentParts() override;

    SAVED_CLASS(GameAsset)
};

}  // namespace Veskaran::QuorvelEngine
