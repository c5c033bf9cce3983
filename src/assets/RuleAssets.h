#pragma once

#include "assets/Forward.h"
#include "assets/RecordAsset.h"
#include "engine/core/GameConfig.h"
#include "engine/core/PrologueConfig.h"
#include "engine/king/KingsDeclarationInfo.h"
#include "engine/quests/QuestInfo.h"

namespace Veskaran::QuorvelEngine {

class KingsDeclarationAsset : public RecordAsset<KingsDeclarationInfo> {
public:
    std::string WeatherParticles;  // over the board while its night part strikes
    std::string Sprite;

    std::string LocalizedAction() const { return GetLocalizedText(Data.ActionTextId); }
    std::string AssetDisplayName() const override { return NameWithId(LocalizedAction()); }

private:
    std::string RecordPath() const override { return "_KINGSDECLARATIONDATA"; }
    SAVED_CLASS(KingsDeclarationAsset)
};

class QuestInfoAsset : public RecordAsset<QuestInfo> {
public:
    std::string Sprite;  // of its story; unless given, "quests/" and its name

    void OnContentRead() override;

private:
    std::string RecordPath() const override { return "_QUESTINFODATA"; }
    SAVED_CLASS(QuestInfoAsset)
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

// An act of the prologue.
class PrologueAsset : public RecordAsset<PrologueConfig> {
public:
    std::string PrologueTilesPrefab;
    // The act's speaker, and what is said when cards or resources are to be refilled.
    std::string DefaultAdvisorSprite;
    std::string DefaultAdvisorSpriteAtlas;
    std::string RefillCardAdvice;
    std::string RefillResourcesAdvice;
    // A die and, where there is a second, the key to a chest.
    std::vector<GameDatabaseAssetId> RewardOnCompleteInventoryAssetIds;

    std::string LocalizedName() const { return GetLocalizedText(_name); }
    std::string LocalizedDescription() const { return GetLocalizedText(_description); }
    // Null where the act has none.
    const InventoryAsset* RewardOnCompleteDieAsset() const { return GetReward(0); }
    const InventoryAsset* RewardOnCompleteChestKeyAsset() const { return GetReward(1); }

    // The first act is always open, the others once the player has completed the one before.
    bool IsUnlocked() const;
    bool IsCompleted() const;

    void OnDatabaseRead() override;

private:
    const InventoryAsset* GetReward(size_t index) const;

    std::string _name;
    std::string _description;
    std::vector<std::shared_ptr<const Card>> _cards;  // of the decks

    SAVED_CLASS(PrologueAsset)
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
