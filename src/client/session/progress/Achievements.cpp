/*
 * Grants the item of an achievement that the local player earned and reports it where the platform
 * takes reports. PlayerAchievements listens during a match and passes the id to the Achievements
 * service, whose OnAchievement differs by platform; the overrides call the base version, which
 * unlocks the item.
 */
#include "client/session/progress/Achievements.h"

#include "assets/economy/AchievementAsset.h"
#include "client/session/MetaGame.h"
#include "client/session/economy/HubEconomy.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"
#include "engine/records/PlayerGameplayRecord.h"
#include "services/account/PlatformSocial.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

bool Achievements::SetAchievement(GameDatabaseAssetId assetId) {
    const auto* asset = GameDatabase::Lookup<AchievementAsset>(assetId);
    return asset && SetAchievement(*asset);
}

bool Achievements::OnAchievement(const AchievementAsset& asset) {
    // An achievement may have no item, which isn't a failure.
    if (const InventoryAsset* item = asset.InventoryItemAsset())
        MetaGame::Instance()->Rewards().UnlockItem(*item);
    return true;
}

bool AchievementsDefault::OnAchievement(const AchievementAsset& asset) {
    Achievements::OnAchievement(asset);
    return false;
}

bool AchievementsVantleSocial::OnAchievement(const AchievementAsset& asset) {
    VantleCommon::PlatformSocial& social = VantleCommon::PlatformSocial::Current();
    // Comes first, so that without a sign-in the item isn't unlocked either.
    if (!social.Player.IsAuthenticated) {
        Log::Warn("Player not authenticated yet, achievement not set: {0}", asset.AssetName());
        return false;
    }
    Achievements::OnAchievement(asset);
    // The item is already unlocked and stays so if the report fails. The true below means that the
    // report was handed over, not that it was accepted.
    social.ReportProgress(asset.AndroidAchievementId, 100, [name = asset.AssetName()](bool changed) {
        if (!changed) Log::Warn("Could not change achievement {0}", name);
    });
    return true;
}

void PlayerAchievements::RegisterGameEvents() {
    // Keeps a repeated call from registering the handler twice.
    _messageRegister.Clear();
    _messageRegister.Add<PlayerGameplayRecord::Message::AchievementSet>(
        this, &PlayerAchievements::OnAchievementSet);
}

void PlayerAchievements::OnAchievementSet(Player* player, GameDatabaseAssetId achievementAssetId) {
    const BaseGame& game = *BaseGame::Instance();
    // A prologue that blocks achievements still lets them through once it has reached its end.
    const bool isForFinishedPrologue = game.IsPrologue() && game.State() == QuorvelEngine::GameState::End;
    if (player == game.LocalPlayer() && (!game.AchievementsBlocked() || isForFinishedPrologue))
        MetaGame::Instance()->Service<Achievements>()->SetAchievement(achievementAssetId);
}

}  // namespace Veskaran::QuorvelVantle
