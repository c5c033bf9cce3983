#pragma once

#include "assets/economy/UnlockableAsset.h"

namespace Veskaran::QuorvelEngine {

ENUM(PS4TrophyGrade, int, Gold, Silver, Bronze, Platinum)

// A feat. Its inventory item shows that it was earned, and that item's reward bundle that it was claimed.
class AchievementAsset : public UnlockableGameDatabaseAsset {
public:
    int Index = 0;
    bool Hidden = false;
    std::string Sprite;
    std::string SpriteAtlas;
    std::string MaskTexture;
    QuorvelEngine::PS4TrophyGrade PS4TrophyGrade = QuorvelEngine::PS4TrophyGrade::Bronze;
    std::string XboxOneEventName;
    int XboxOneGamerScore = 0;
    int iOSGameCenterPoints = 20;
    std::string AndroidAchievementId;
    int AndroidPointValue = 0;

    // An achievement's title is its name, which its item shares.
    std::string LocalizedTitle() const { return LocalizedName(); }
    std::string LocalizedDescription() const { return GetLocalizedText(_description); }
    bool IsClaimable() const;

    std::string AssetDisplayName() const override { return NameWithId(LocalizedTitle()); }
    std::pair<int, std::string> AssetDisplaySortKey() const override { return {0, AssetIdString()}; }

private:
    std::string _description;

    SAVED_CLASS(AchievementAsset)
};

// The platform's achievements, by their index.
std::vector<const AchievementAsset*> GetAchievementAssets(Common::ResourcePlatform platform);

}  // namespace Veskaran::QuorvelEngine
