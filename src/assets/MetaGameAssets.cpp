#include "assets/MetaGameAssets.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(RankAsset, GameDatabaseAsset, _title, Rank, ProgressForFinishGame, ProgressForWinGame,
                 ProgressForLoseGame, ProgressForAbandonGame, ProgressForNextRank, CanLoseRank, BadgeSprite,
                 BadgeSpriteSmall)
SAVED_MEMBERS(RankConfigAsset::Frame, FramePrefab, FrameSprite, FrameMaskPath)
SAVED_MEMBERS_OF(RankConfigAsset, GameDatabaseAsset, MaxRank, Frames, EmptyFrame, SmallFrames,
                 SmallEmptyFrame)
SAVED_MEMBERS_OF(BadgeAsset, UnlockableGameDatabaseAsset, SpriteName, BadgeTexture, TooltipPrefab)
SAVED_MEMBERS_OF(NovellaAsset, UnlockableGameDatabaseAsset, EpubFilename)
SAVED_MEMBERS_OF(PushNotificationAsset, GameDatabaseAsset, SubjectStringTableId, MessageStringTableId)
SAVED_MEMBERS_OF(BrawlBrandingAsset, GameDatabaseAsset, Description, LargeLogoPrefab, LargeBannerSprite,
                 LargeBannerSpriteAtlas, SmallLogoSprite, SmallLogoSpriteAtlas, SmallBannerSprite,
                 SmallBannerSpriteAtlas, TimerColor, HighlightParticles)
SAVED_MEMBERS_OF(MetaGameConfig, GameDatabaseAsset, DailyDropSteam, DailyDropMobile, EndGameDropSteam,
                 EndGameDropMobile, EndGameStoreOfferIOS, EndGameStoreOfferAndroid, DefaultBrawlBranding)
SAVED_MEMBERS(BrawlRulesData, NextUpdate, BrandingId, TitleLoc, HouseRules)
SAVED_MEMBERS_OF(ShadowOptions, GameDatabaseAsset, AssetDisplayOrder, Quality, Resolution, Cascades,
                 DirectionalProjection, DrawDistance)

}  // namespace Veskaran::QuorvelEngine
