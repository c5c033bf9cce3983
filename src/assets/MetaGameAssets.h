#pragma once

#include <map>

#include "assets/AssetEnums.h"
#include "assets/economy/UnlockableAsset.h"
#include "data/content/ContentColor.h"

namespace Veskaran::QuorvelEngine {

// A rank to which players rise in ranked matches.
class RankAsset : public GameDatabaseAsset {
public:
    int Rank = 0;
    int ProgressForFinishGame = 1;
    int ProgressForWinGame = 1;
    int ProgressForLoseGame = -1;
    int ProgressForAbandonGame = -1;
    int ProgressForNextRank = 4;
    bool CanLoseRank = true;
    std::string BadgeSprite;
    std::string BadgeSpriteSmall;

    std::string LocalizedTitle() const { return GetLocalizedText(_title); }
    std::string AssetDisplayName() const override { return NameWithId(LocalizedTitle()); }

private:
    std::string _title;

    SAVED_CLASS(RankAsset)
};

// The ranks as a whole; there is one.
class RankConfigAsset : public GameDatabaseAsset {
public:
    static constexpr int DefaultRank = 1;
    static constexpr int RankTypes = 10;  // badges; higher ranks have them again in other frames

    struct Frame {
        std::string FramePrefab;
        std::string FrameSprite;
        std::string FrameMaskPath;  // of a texture in UITextures

        bool HasMask() const { return !FrameMaskPath.empty(); }

        SAVED_RECORD(Frame)
    };

    int MaxRank = 10;
    std::vector<Frame> Frames;
    Frame EmptyFrame;
    std::vector<Frame> SmallFrames;
    Frame SmallEmptyFrame;

    SAVED_CLASS(RankConfigAsset)
};

class BadgeAsset : public UnlockableGameDatabaseAsset {
public:
    std::string SpriteName;
    std::string BadgeTexture;
    std::string TooltipPrefab;

    SAVED_CLASS(BadgeAsset)
};

// A book for the reader.
class NovellaAsset : public UnlockableGameDatabaseAsset {
public:
    std::string EpubFilename;

    std::string StringTablePrefix() const override {
        return "NOVELLA_" + UnlockableGameDatabaseAsset::StringTablePrefix();
    }

    SAVED_CLASS(NovellaAsset)
};

// The texts that are shown when a push message names the asset.
class PushNotificationAsset : public GameDatabaseAsset {
public:
    std::string SubjectStringTableId;
    std::string MessageStringTableId;

    SAVED_CLASS(PushNotificationAsset)
};

// The look of a special event.
class BrawlBrandingAsset : public GameDatabaseAsset {
public:
    std::string Description;
    std::string LargeLogoPrefab;
    std::string LargeBannerSprite;
    std::string LargeBannerSpriteAtlas;
    std::string SmallLogoSprite;
    std::string SmallLogoSpriteAtlas;
    std::string SmallBannerSprite;
    std::string SmallBannerSpriteAtlas;
    Vantle::Color TimerColor = Vantle::Color::White;
    std::string HighlightParticles;

    SAVED_CLASS(BrawlBrandingAsset)
};

// The items that the hub gives away and offers around the matches, in one record. Desktops have Steam's.
class MetaGameConfig : public GameDatabaseAsset {
public:
    GameDatabaseAssetId DailyDropSteam;
    GameDatabaseAssetId DailyDropMobile;
    GameDatabaseAssetId EndGameDropSteam;
    GameDatabaseAssetId EndGameDropMobile;
    GameDatabaseAssetId EndGameStoreOfferIOS;  // and on every platform but Android
    GameDatabaseAssetId EndGameStoreOfferAndroid;
    GameDatabaseAssetId DefaultBrawlBranding;

    SAVED_CLASS(MetaGameConfig)
};

// The rules of the present event, as the back end sends them.
struct BrawlRulesData {
    int NextUpdate = 0;      // milliseconds until they should be fetched again; below 0 for never
    std::string BrandingId;  // empty for the usual look
    std::string TitleLoc;    // the title in several languages, as rows of a string table
    std::map<std::string, std::string> HouseRules;  // modifiers with the options that they are set to

    SAVED_RECORD(BrawlRulesData)
};

// A step of the graphics options. Numbers are those of the engine's own settings.
class ShadowOptions : public GameDatabaseAsset {
public:
    int AssetDisplayOrder = 0;
    int Quality = 1;     // hard shadows only
    int Resolution = 1;  // medium
    ShadowCascades Cascades = ShadowCascades::NoCascades;
    int DirectionalProjection = 1;  // stable
    float DrawDistance = 15;

    std::pair<int, std::string> AssetDisplaySortKey() const override { return {AssetDisplayOrder, ""}; }

    SAVED_CLASS(ShadowOptions)
};

}  // namespace Veskaran::QuorvelEngine
