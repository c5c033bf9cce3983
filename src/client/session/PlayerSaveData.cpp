#include "client/session/PlayerSaveData.h"

#include "assets/CardAssets.h"
#include "assets/CreatureAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "assets/GameDatabaseManager.h"
#include "assets/RuleAssets.h"
#include "assets/economy/InventoryAssets.h"
#include "client/session/MetaGame.h"
#include "client/session/economy/HubEconomy.h"
#include "common/core/Platform.h"
#include "common/text/TextHash.h"
#include "engine/cards/CardType.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/records/Achievements.h"
#include "engine/records/PlayerGameplayRecord.h"
#include "persistence/SaveGame.h"
#include "persistence/SavedMatch.h"
#include "shell/app/App.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;

constexpr auto PlayerStats = VantleCommon::SaveGameCategory::PlayerStats;
constexpr std::string_view PrologueActCompleteFormatKey = "PROLOGUE_{0}_COMPLETE";
constexpr std::string_view QuitOutOfPrologueKey = "PROLOGUE_QUIT";
constexpr std::string_view PostPrologueActSequenceKey = "LAST_PROLOGUE_UNLOCK_SEQUENCE";
constexpr std::string_view HasDismissedRateGameKey = "HAS_DISMISSED_RATE";
constexpr std::string_view LastSnoozedRateGameKey = "LAST_SNOOZED_RATE";
constexpr std::string_view LastNotEnjoyingGameKey = "LAST_NOT_ENJOYING_GAME";
constexpr std::string_view WinCountKey = "WinCount";

constexpr std::time_t SecondsPerDay = 24 * 60 * 60;

VantleCommon::SaveGameRuntime& Stored() { return *VantleCommon::SaveGame::Instance(); }

const PrologueAsset* AssetOfAct(PrologueAct act) {
    GameDatabaseManager::GenerateSingletonInstance();
    return GetPrologueAsset(act);
}

// Devices that end matches apart rarely use the same of these places, whose number doesn't grow.
std::string EndedMatchKey(const std::string& gameId) {
    constexpr uint32_t Places = 64;
    return "ENDED_MATCH" + std::to_string(uint32_t(Common::TextHash(gameId)) % Places);
}

void SaveCardUnlocks(const PlayerGameplayRecord& record) {
    for (const GameDatabaseAssetId id : record.CardAssetIdsUnlocked)
        if (const CardAsset* card = GameDatabase::Lookup<CardAsset>(id)) card->IncrementAddToHandCount();
}

void UnlockKingTreasures() {
    for (const CardAsset* card : GameDatabaseManager::Instance()->GetDerivedAssets<CardAsset>())
        if (card->CardData()->Type() == CardType::KingTreasure) card->IncrementAddToHandCount();
}

void ReportWinAchievements(Player* player, const HeroAsset& hero) {
    using AchievementSet = PlayerGameplayRecord::Message::AchievementSet;
    if (hero.WinAchievementAssetId != GameDatabaseAssetId::Invalid)
        AchievementSet::Send(player, hero.WinAchievementAssetId);
    Stored().IncrementInt(PlayerStats, WinCountKey, 1);
    if (Stored().GetInt(PlayerStats, WinCountKey) >= Achievement::ManyMatches)
        AchievementSet::Send(player, GameDatabaseAssetId(Achievement::ManyMatchesWon));
}

// The second counts how many of the first kind have ever been raised.
void RaiseWithUnique(std::string statistic, const VantleCommon::UserStatInt& unique) {
    const VantleCommon::UserStatInt own(std::move(statistic));
    if (own.Value() == 0) unique.Increment();
    own.Increment();
}

}  // namespace

SAVED_MEMBERS(PlayerSaveData, StartsInPrologue)

// The prologue.

bool PlayerSaveData::CheckPrologueActCompleted(PrologueAct act) const {
    const PrologueAsset* asset = AssetOfAct(act);
    return asset && Stored().GetBool(PlayerStats,
                                     Common::Format(PrologueActCompleteFormatKey, asset->AssetIdString()));
}

bool PlayerSaveData::CompletePrologueAct(PrologueAct act) {
    ClearPrologueSaveGame();
    const PrologueAsset* asset = AssetOfAct(act);
    if (!asset) return false;
    const bool wasComplete = CheckPrologueActCompleted(act);
    Stored().SetBool(PlayerStats, Common::Format(PrologueActCompleteFormatKey, asset->AssetIdString()), true);
    for (const GameDatabaseAssetId id : asset->RewardOnCompleteInventoryAssetIds)
        if (const InventoryAsset* reward = GameDatabase::Lookup<InventoryAsset>(id))
            MetaGame::Instance()->Rewards().UnlockItem(*reward);
    return !wasComplete;
}

bool PlayerSaveData::HasQuitOutOfPrologue() const {
    return Stored().GetBool(PlayerStats, QuitOutOfPrologueKey);
}

void PlayerSaveData::SetHasQuitOutOfPrologue(bool hasQuit) {
    Stored().SetBool(PlayerStats, QuitOutOfPrologueKey, hasQuit);
}

PrologueAct PlayerSaveData::GetLastViewedPostPrologueActSequence() const {
    const auto act =
        PrologueAct(Stored().GetInt(PlayerStats, PostPrologueActSequenceKey, int(PrologueAct::None)));
    return act >= PrologueAct::Act1 && act <= PrologueAct::Act4 ? act : PrologueAct::None;
}

void PlayerSaveData::SetLastViewedPostPrologueActSequence(PrologueAct viewedSequenceAct) {
    Stored().SetInt(PlayerStats, PostPrologueActSequenceKey, int(viewedSequenceAct));
}

bool PlayerSaveData::HasLeftOrFinishedPrologueFlow() const {
    return HasQuitOutOfPrologue() || GamesCompleted.Value() > 0 ||
           GetLastViewedPostPrologueActSequence() == PrologueAct::Act4;
}

bool PlayerSaveData::IsBrandNewPlayer() const {
    return !CheckPrologueActCompleted(PrologueAct::Act1) && GamesCompleted.Value() == 0 &&
           !HasQuitOutOfPrologue();
}

bool PlayerSaveData::CheckLoadDirectlyIntoPrologue() {
    if (!StartsInPrologue || VantleCommon::App::Instance()->IsAutomation || HasLeftOrFinishedPrologueFlow())
        return false;
    return SetupForPrologueLoad(PrologueAct(int(GetLastViewedPostPrologueActSequence()) + 1));
}

bool PlayerSaveData::SetupForPrologueLoad(PrologueAct activeAct) {
    if (activeAct == GetSavedPrologueAct()) {
        MetaGame::Instance()->ContinuePrologueGame();
        return true;
    }
    const bool isComplete = CheckPrologueActCompleted(activeAct);
    if (activeAct == PrologueAct::Act1 && !isComplete) {
        MetaGame::Instance()->StartPrologueGame(activeAct);
        return true;
    }
    FrontendScreen::ShowPrologueSelectOnLoad = true;
    if (isComplete) FrontendScreen::PrologueActCompleted = activeAct;
    return false;
}

// Asking the player to rate the game.

bool PlayerSaveData::AllowedToShowRateGameDialogue() const {
    const std::time_t now = std::time(nullptr);
    return Common::Platform::IsMobilePlatform() && !HasDismissedRateGameDialogue() &&
           GetLastSnoozedRateGameDialogue() < now - 3 * SecondsPerDay &&
           GetLastNotEnjoyingGame() < now - 30 * SecondsPerDay;
}

bool PlayerSaveData::HasDismissedRateGameDialogue() const {
    return Stored().GetBool(PlayerStats, HasDismissedRateGameKey);
}

void PlayerSaveData::SetHasDismissedRateGameDialogue(bool hasDismissed) {
    Stored().SetBool(PlayerStats, HasDismissedRateGameKey, hasDismissed);
}

std::time_t PlayerSaveData::GetLastSnoozedRateGameDialogue() const {
    return uint32_t(Stored().GetInt(PlayerStats, LastSnoozedRateGameKey));
}

void PlayerSaveData::UpdateLastSnoozedRateGameDialogue() {
    Stored().SetInt(PlayerStats, LastSnoozedRateGameKey, int(std::time(nullptr)));
}

std::time_t PlayerSaveData::GetLastNotEnjoyingGame() const {
    return uint32_t(Stored().GetInt(PlayerStats, LastNotEnjoyingGameKey));
}

void PlayerSaveData::UpdateLastNotEnjoyingGame() {
    Stored().SetInt(PlayerStats, LastNotEnjoyingGameKey, int(std::time(nullptr)));
}

// Preferences.

PreGameConfig::CardSkinIndices PlayerSaveData::GetPreferredCardSkinIndices() const {
    PreGameConfig::CardSkinIndices indices;
    for (const CardAsset* card : GameDatabaseManager::Instance()->GetDerivedAssets<CardAsset>())
        if (const int index = card->GetPreferredSkinIndexForLocalPlayer(); index >= 0)
            indices[card->AssetId()] = index;
    return indices;
}

GameDatabaseAssetId PlayerSaveData::GetPreferredDiceId() const {
    return Stored().GetGameDatabaseAssetId(PlayerStats, DicePreferredKey);
}

GameDatabaseAssetId PlayerSaveData::GetPreferredBadgeId() const {
    return Stored().GetGameDatabaseAssetId(PlayerStats, BadgePreferredKey);
}

// The end of a match.

bool PlayerSaveData::HasEnded(const std::string& gameId) const {
    return !gameId.empty() && Stored().GetString(PlayerStats, EndedMatchKey(gameId)) == gameId;
}

void PlayerSaveData::CloseMatch(const std::string& gameId) {
    VantleCommon::SavedMatch::OfMatch().ClearIfOf(gameId);
    Stored().SetString(PlayerStats, EndedMatchKey(gameId), gameId);
}

void PlayerSaveData::OnGameEnd() {
    const BaseGame* game = BaseGame::Instance();
    if (!game) return;
    if (game->IsSingleplayer()) CloseMatch(game->GameId());
    Player* player = game->LocalPlayer();
    if (!player || !player->Creature()) return;
    const PlayerGameplayRecord& record = *player->GameplayRecord();
    const auto* clan = GameDatabase::Lookup<ClanAsset>(record.ClanAssetId());
    const auto* hero = GameDatabase::Lookup<HeroAsset>(player->Creature()->AssetId());
    if (!clan || !hero) return;

    SaveCardUnlocks(record);
    CountCompletedGame(*clan, *hero);
    if (game->Winner() != player) return;
    CountClanVictory(*clan, record.GameWinType);
    UnlockKingTreasures();
    if (!game->AchievementsBlocked()) ReportWinAchievements(player, *hero);
    if (AllowedToShowRateGameDialogue()) FrontendScreen::ShowRateWindowOnLoad = true;
}

void PlayerSaveData::CountCompletedGame(const ClanAsset& clan, const HeroAsset& hero) const {
    GamesCompleted.Increment();
    UserStatInt(clan.GamesCompletedWithClanUserStat()).Increment();
    RaiseWithUnique(hero.GamesCompletedWithHeroUserStat(), UniqueHeroGamesCompleted);
}

void PlayerSaveData::CountClanVictory(const ClanAsset& clan, VictoryType victoryType) const {
    UserStatInt(clan.WinsWithClanUserStat()).Increment();
    switch (victoryType) {
        case VictoryType::DefeatKing: return WinsWithCombat.Increment();
        case VictoryType::Prestige: return WinsWithPrestige.Increment();
        case VictoryType::BanishKing:
            WinsWithSpiritStones.Increment();
            return RaiseWithUnique(clan.SpiritStoneVictoriesWithClanUserStat(),
                                   UniqueClanSpiritStoneVictories);
        case VictoryType::Rot:
            WinsWithRot.Increment();
            return RaiseWithUnique(clan.RotVictoriesWithClanUserStat(), UniqueClanRotVictories);
        default: return;
    }
}

}  // namespace Veskaran::QuorvelVantle
