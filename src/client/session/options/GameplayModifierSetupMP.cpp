#include "client/session/options/GameplayModifierSetupMP.h"

#include <algorithm>

#include "assets/GameDatabaseManager.h"
#include "assets/GameplayModifierAssets.h"
#include "assets/MetaGameAssets.h"
#include "client/session/Lobby.h"
#include "common/logging/Log.h"
#include "engine/core/GameplayModifiers.h"
#include "localisation/StringTable.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoom.h"
#include "net/session/MatchmakingChat.h"
#include "net/session/states/InRoomStates.h"
#include "net/session/states/SetupStates.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::GameDatabase;
using QuorvelEngine::GameDatabaseAssetId;
using QuorvelEngine::GameMode;

namespace {

constexpr float LeastBrawlRefreshSeconds = 60;

// The room's property with the id of the modifier's option. Every peer has the same database, so a modifier's
// place in it is enough of a name.
const VantleCommon::NetworkProperty& PropertyOf(const GameplayModifierSetup::Modifier& modifier) {
    const auto all =
        QuorvelEngine::GameDatabaseManager::Instance()->GetAssets<GameplayModifierSetup::Modifier>();
    return VantleCommon::NetworkRoomProperties::GameplayModifiers.at(
        size_t(std::ranges::find(all, &modifier) - all.begin()));
}

// A player who is ready has agreed to the old rules, so a new rule makes him unready. The host is told why.
void SetRoomRule(const GameplayModifierSetup::Modifier& modifier, int option) {
    VantleCommon::NetworkRoom& room = *MultiplayerService::Room();
    const auto isReady = [](const VantleCommon::NetworkPlayerPtr& player) {
        return !player->IsLocal() && player->IsReady();
    };
    if (room.GetProperty<int>(PropertyOf(modifier)) != option && std::ranges::any_of(room.Players(), isReady))
        Lobby::Session().Chat().AddLocalMessage("",
                                                VantleCommon::StringTable::Text("MP_MSG_OWN_RULE_CHANGED"));
    room.SetProperty(PropertyOf(modifier), option);
}

// In a ranked room, and from the choice of heroes on.
bool AreRulesSettled() {
    const MultiplayerController& session = Lobby::Session();
    return Lobby::IsIn<InRankedRoomState>() || Lobby::IsIn<BeginMatchState>() ||
           session.IsInPlayerSelectionState() || session.IsInGameState();
}

}  // namespace

GameplayModifierSetupMP& GameplayModifierSetupMP::Instance() {
    return *MetaGame::Instance()->Service<GameplayModifierSetupMP>();
}

void GameplayModifierSetupMP::OnWake() {
    Lobby::Events::JoinedRoom.Add(this, &GameplayModifierSetupMP::OnJoinedRoom);
    Lobby::Events::RoomPropertiesChanged.Add(this, &GameplayModifierSetupMP::OnRoomPropertiesChanged);
    _messageRegister.Add<MetaGame::Message::BrawlHouseRules>(this,
                                                             &GameplayModifierSetupMP::SetBrawlHouseRules);
}

void GameplayModifierSetupMP::UpdateGameplayModifierOption(const Modifier& modifier, Option* option) {
    GameplayModifierSetup::UpdateGameplayModifierOption(modifier, option);
    if (option && MayChoose()) SetRoomRule(modifier, int(option->AssetId()));
}

bool GameplayModifierSetupMP::MayChoose() {
    return MultiplayerService::Room() && MultiplayerService::IsMasterClient();
}

void GameplayModifierSetupMP::SetupForMultiplayer(ModifierType modifierType, GameLobbyType lobbyType) {
    Clear(modifierType);
    for (const Modifier* modifier : ModifiersOfType(modifierType)) {
        const bool isForced =
            lobbyType == GameLobbyType::PublicEvent && _brawlHouseRuleOverrides.contains(modifier);
        UpdateGameplayModifierOption(*modifier,
                                     isForced ? _brawlHouseRuleOverrides.at(modifier)
                                              : modifier->DefaultOptionAsset(GameMode::PublicMultiplayer));
    }
}

void GameplayModifierSetupMP::ResetHouseRules(GameLobbyType lobbyType) {
    SetupForMultiplayer(ModifierType::HouseRule, lobbyType);
}

void GameplayModifierSetupMP::ResetAllRules(GameLobbyType lobbyType) {
    SetupForMultiplayer(ModifierType::GameplayOption, lobbyType);
    ResetHouseRules(lobbyType);
}

void GameplayModifierSetupMP::GameplayModifiersBeginMatch(bool isPublic, GameLobbyType lobbyType) {
    // A brawl keeps those of its room: by another player's clock the next one may have begun.
    const bool isOfRoom =
        lobbyType == GameLobbyType::PublicEvent || (!isPublic && IsCustomMultiplayer(lobbyType));
    if (!isOfRoom) ResetHouseRules(lobbyType);
    if (isPublic) RestoreClocks();
    GameplayModifiersBeginMatchInternal();
}

// A stranger may lead the room, and its rules with it.
void GameplayModifierSetupMP::RestoreClocks() {
    for (const auto& [modifier, option] : GetActiveGameplayModifiers()) {
        const auto* timers = dynamic_cast<const QuorvelEngine::GameplayModifierTimersEngineData*>(
            option->GameplayModifierOptionData());
        if (timers && !timers->TurnTimer.Enabled)
            GameplayModifierSetup::UpdateGameplayModifierOption(
                *modifier, modifier->DefaultOptionAsset(GameMode::PublicMultiplayer));
    }
}

bool GameplayModifierSetupMP::IsCustomMultiplayer(GameLobbyType lobbyType) const {
    return lobbyType == GameLobbyType::Private && IsHouseRuleAnyChanged();
}

bool GameplayModifierSetupMP::IsHouseRuleAnyChanged() const {
    return std::ranges::any_of(GetActiveGameplayModifiers(), [](const Selection& selection) {
        const auto& [modifier, option] = selection;
        return modifier->Data.DoesPreventProgression() &&
               option->AssetId() != modifier->GetDefaultOption(GameMode::PrivateMultiplayer);
    });
}

void GameplayModifierSetupMP::OnJoinedRoom() {
    ResetAllRules(Lobby::Session().RoomLobbyType());
    ReadRoomProperties();
}

void GameplayModifierSetupMP::OnRoomPropertiesChanged() {
    if (!AreRulesSettled()) ReadRoomProperties();
}

// Where the room names no option, it is the usual one and not the last that this device has read: the others
// may have joined at another time.
void GameplayModifierSetupMP::ReadRoomProperties() {
    const VantleCommon::NetworkRoom* room = MultiplayerService::Room();
    if (!room || MayChoose()) return;
    for (const auto& [modifier, present] : GetActiveGameplayModifiers()) {
        Option* option =
            modifier->FindOption(GameDatabaseAssetId(room->GetProperty<int>(PropertyOf(*modifier))));
        if (!option) option = modifier->DefaultOptionAsset(GameMode::PublicMultiplayer);
        if (!option || option == present) continue;
        UpdateGameplayModifierOption(*modifier, option);
        Events::HostChangedRule.Raise(modifier, present);
    }
}

// The brawl.

void GameplayModifierSetupMP::SetBrawlHouseRules(const QuorvelEngine::BrawlRulesData* result) {
    if (!result) {
        Log::Warn("Null result, no houserule config available?");
        return _brawlHouseRuleOverrides.clear();
    }
    _brawlBrandingAsset =
        GameDatabase::Lookup<QuorvelEngine::BrawlBrandingAsset>(GameDatabaseAssetId(result->BrandingId));
    if (!_brawlBrandingAsset) _brawlBrandingAsset = MetaGame::Instance()->DefaultBrawlBranding();
    SetBrawlTitle(result->TitleLoc);
    const bool isRefreshed = result->NextUpdate >= 0;
    _secondsUntilBrawlUpdate =
        isRefreshed ? std::max(LeastBrawlRefreshSeconds, float(result->NextUpdate) / 1000) : -1;
    _brawlInfoUpdatedTime = std::time(nullptr);
    if (!SetBrawlOverrides(result->HouseRules)) return;
    StopRoutine(_brawlRefresh);
    if (isRefreshed)
        _brawlRefresh =
            AfterRealSeconds(_secondsUntilBrawlUpdate, [] { MetaGame::Instance()->GetBrawlHouseRules(); });
}

void GameplayModifierSetupMP::SetBrawlTitle(const std::string& titleLoc) {
    if (titleLoc.empty() || titleLoc == _brawlTitleLoc) return;
    _brawlTitleLoc = titleLoc;
    VantleCommon::StringTable::Instance()->ReplaceTempStringTableAsset(std::string(BrawlTitleStringTableId),
                                                                       titleLoc, false);
    Events::BrawlTitleUpdated.Raise();
}

bool GameplayModifierSetupMP::SetBrawlOverrides(const std::map<std::string, std::string>& houseRules) {
    const Overrides former = std::exchange(_brawlHouseRuleOverrides, {});
    for (const auto& [ruleName, optionName] : houseRules) {
        const Modifier* modifier = GameDatabase::Lookup<Modifier>(GameDatabaseAssetId(ruleName));
        const GameDatabaseAssetId optionId(optionName);
        if (!Log::CheckError(LogTag::None, modifier, "Null gameplayModifier returned for id: {0}",
                             ruleName) ||
            !Log::CheckError(LogTag::None, GameDatabase::Lookup<Option>(optionId),
                             "Null option returned for id: {0}", optionName))
            return false;
        if (Option* option = modifier->FindOption(optionId)) _brawlHouseRuleOverrides[modifier] = option;
    }
    if (_brawlHouseRuleOverrides != former) Events::BrawlHouseRulesUpdated.Raise();
    return true;
}

std::time_t GameplayModifierSetupMP::NextBrawlUpdate() const {
    return _secondsUntilBrawlUpdate > 0 ? _brawlInfoUpdatedTime + std::time_t(_secondsUntilBrawlUpdate) : 0;
}

}  // namespace Veskaran::QuorvelVantle
