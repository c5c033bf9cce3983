#include "client/session/MatchOfFriends.h"

#include <algorithm>
#include <ctime>

#include "assets/GameplayModifierAssets.h"
#include "client/session/Lobby.h"
#include "client/session/options/GameplayModifierSetupMP.h"
#include "common/core/LocalTime.h"
#include "common/text/Format.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"
#include "localisation/StringTable.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoom.h"
#include "net/session/MatchmakingPlayers.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::GameDatabaseAssetId;
using VantleCommon::NetworkPlayerPtr;

SAVED_MEMBERS(MatchOfFriends, Room, Host, Friends, Playing, Gone, Turn, Time, Rules, HadComputers)

namespace {

// Everybody in a room of friends is a friend. In a match with strangers, only those who came along with the
// player are.
bool IsFriend(const NetworkPlayerPtr& player) {
    return !QuorvelEngine::BaseGame::HasInstance() ||
           !QuorvelEngine::BaseGame::Instance()->IsPublicMultiplayer() ||
           player->IsFriend(MultiplayerService::LocalNetworkPlayer().get());
}

// The friends in the room, without those whose line is silent. If nobody can be heard, the silent line is the
// player's own, and they all count.
std::vector<std::string> FriendsInRoom() {
    std::vector<std::string> names;
    for (const NetworkPlayerPtr& player : MultiplayerService::Room()->Players())
        if (!player->IsLocal() && IsFriend(player) &&
            (!player->IsConnectionTimedOut() || player->IsNobodyHeard))
            names.push_back(player->Name());
    return names;
}

// Without one entry for each friend in the room.
std::vector<std::string> Absent(std::vector<std::string> friends) {
    for (const std::string& name : FriendsInRoom())
        if (const auto found = std::ranges::find(friends, name); found != friends.end()) friends.erase(found);
    return friends;
}

}  // namespace

MatchOfFriends MatchOfFriends::InRoom() {
    const MultiplayerController& session = Lobby::Session();
    const bool isAmongStrangers = QuorvelEngine::BaseGame::Instance()->IsPublicMultiplayer();
    MatchOfFriends match;
    match.Friends =
        isAmongStrangers ? int(session.Players().Companions().size()) : session.NumHumanPlayers() - 1;
    const NetworkPlayerPtr host = MultiplayerService::Matchmaking()->MasterPlayer();
    if (host && IsFriend(host)) match.Host = host->Name();
    if (isAmongStrangers) return match;
    for (const auto& [rule, option] : GameplayModifierSetupMP::Instance().GetActiveGameplayModifiers())
        match.Rules[int(rule->AssetId())] = int(option->AssetId());
    match.HadComputers = MultiplayerService::Room() && MultiplayerService::Room()->NumAIPlayers() > 0;
    return match;
}

// Friends whose line is silent don't count, since they may not come back. If the player's own line is lost,
// the last list stays. After a match that was called off, nobody is still to come.
void MatchOfFriends::Note() {
    const QuorvelEngine::BaseGame& game = *QuorvelEngine::BaseGame::Instance();
    const bool isPlaying = game.State() == QuorvelEngine::GameState::Play;
    Turn = isPlaying ? std::optional(game.TurnIndex()) : std::nullopt;
    Time = std::time(nullptr);
    if (MultiplayerService::Room()) Playing = FriendsInRoom();
}

// A friend who leaves the match on purpose will wait in the next room. One who has only lost his line can
// still come back.
void MatchOfFriends::NoteLeaver(const NetworkPlayerPtr& player, VantleCommon::NetworkErrorCode error) {
    if (!IsFriend(player)) return;
    if (error == VantleCommon::NetworkErrorCode::PeerLeftRoom) --Friends;
    Gone.push_back(player->Name());
}

// Nobody tells the player when a match that he has left is over, so it counts for as long as one may last.
bool MatchOfFriends::MayGoOn() const {
    constexpr int64_t Hour = 60 * 60;
    return Turn && std::time(nullptr) - Time < 3 * Hour;
}

std::vector<std::string> MatchOfFriends::StillPlaying() const {
    return MayGoOn() ? Absent(Playing) : std::vector<std::string>();
}

std::vector<std::string> MatchOfFriends::GoneElsewhere() const {
    std::vector<std::string> friends = Gone;
    if (!MayGoOn()) friends.insert(friends.end(), Playing.begin(), Playing.end());
    return Absent(std::move(friends));
}

std::string MatchOfFriends::Outlook() const {
    using VantleCommon::StringTable;
    const char* key = *Turn % 2 ? "UI_CONTINUE_GAME_NIGHT" : "UI_CONTINUE_GAME_DAY";
    return StringTable::Text("WAIT_PARTY_SINCE", StringTable::Text(key, *Turn / 2 + 1),
                             Common::Format("{0:HH:mm}", Common::LocalTime(Time)));
}

void MatchOfFriends::RestoreRules() const {
    using Rule = QuorvelEngine::GameplayModifierAsset;
    for (const auto& [id, option] : Rules)
        if (const auto* rule = QuorvelEngine::GameDatabase::Lookup<Rule>(GameDatabaseAssetId(id)))
            GameplayModifierSetupMP::Instance().UpdateGameplayModifierOption(
                *rule, rule->FindOption(GameDatabaseAssetId(option)));
}

}  // namespace Veskaran::QuorvelVantle
