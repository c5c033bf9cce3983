#include "client/hud/notices/turn/SilenceWait.h"

#include <algorithm>

#include "client/hud/notices/turn/WaitingSign.h"
#include "client/hud/shelf/Foreground.h"
#include "client/session/ConnectionLoss.h"
#include "engine/core/Game.h"
#include "engine/core/players/Player.h"
#include "localisation/StringTable.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoom.h"
#include "net/session/MultiplayerService.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::Player, QuorvelEngine::PlayerId;
using VantleCommon::StringTable;

SAVED_MEMBERS(SilenceWait, _sign, _pageHook)

namespace {

VantleCommon::NetworkPlayerPtr PersonOf(const Player& player) {
    const VantleCommon::NetworkRoom* room = MultiplayerService::Room();
    return room ? room->FindPlayerById(player.Info().NetworkPlayerId) : nullptr;
}

}  // namespace

std::optional<int> SilenceWait::SecondsLeftOf(const Player& player) {
    const auto person = PersonOf(player);
    const bool isSilent = person && person->IsConnectionTimedOut() && !SecondsOfOwnSilenceLeft();
    return isSilent ? std::optional(person->SecondsOfSilenceLeft()) : std::nullopt;
}

void SilenceWait::HangUp() const {
    Vantle::Transform& hook = IsUp(Foreground::Page) ? *_pageHook : Transform();
    if (_sign->Transform().Parent() != &hook) _sign->Transform().SetParent(&hook);
}

void SilenceWait::OnUpdate() {
    HangUp();
    const QuorvelEngine::Game* game = QuorvelEngine::Game::Instance();
    std::vector<const Player*> silent;
    int secondsLeft = 0;
    const bool isOnline = game && game->IsMultiplayer();
    _played = isOnline ? _played + Vantle::Clock::UnscaledDeltaTime() : 0;
    const std::optional<int> ownSeconds = isOnline ? SecondsOfOwnSilenceLeft() : std::nullopt;
    if (isOnline)
        for (const Player* player : game->NetworkPlayers())
            if (const std::optional<int> left = player->IsLocalNetworkPlayer() ? ownSeconds
                                                : _played < LoadingSeconds     ? std::nullopt
                                                                               : SecondsLeftOf(*player)) {
                silent.push_back(player);
                secondsLeft = *left;
            }

    _newsLeft -= Vantle::Clock::UnscaledDeltaTime();
    if (const std::vector<const Player*> returned = TakeReturned(silent); !returned.empty()) {
        _newsLeft = NewsSeconds;
        return ShowSign(returned, "WAIT_LINE_BACK", "WAIT_LINE_BACK_SEVERAL");
    }
    if (silent.empty()) return _newsLeft > 0 ? void() : _sign->Show({});
    const char* doing = ownSeconds ? "WAIT_SERVER_MATCH" : "WAIT_LINE_MATCH";
    const std::string words = secondsLeft > 0 ? StringTable::Text(doing, secondsLeft) : "WAIT_LINE";
    ShowSign(silent, words, words);
}

// A player who has left the room instead is told of elsewhere.
std::vector<const Player*> SilenceWait::TakeReturned(const std::vector<const Player*>& silent) {
    std::vector<const Player*> returned;
    for (const PlayerId id : std::exchange(_silent, {})) {
        const QuorvelEngine::Game* game = QuorvelEngine::Game::Instance();
        const Player* player = game ? game->GetPlayer(id) : nullptr;
        if (player && PersonOf(*player) && std::ranges::count(silent, player) == 0)
            returned.push_back(player);
    }
    for (const Player* player : silent) _silent.push_back(player->Info().Id);
    return returned;
}

void SilenceWait::ShowSign(const std::vector<const Player*>& players, const std::string& doing,
                           const std::string& doingOfSeveral) const {
    if (players.front()->IsLocalNetworkPlayer())
        return _sign->Show(WaitingSign::Wait{.Face = "icons/hero", .Name = NameOfServer(), .Doing = doing});
    _sign->Show(WaitingSign::For(players, doing, doingOfSeveral));
}

}  // namespace Veskaran::QuorvelVantle
