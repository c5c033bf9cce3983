#include "client/hud/notices/turn/SilenceWait.h"

#include "client/hud/notices/turn/WaitingSign.h"
#include "engine/core/Game.h"
#include "engine/core/players/Player.h"
#include "localisation/StringTable.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoom.h"
#include "net/session/MultiplayerService.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(SilenceWait, _sign)

std::optional<int> SilenceWait::SecondsLeftOf(const QuorvelEngine::Player& player) {
    const VantleCommon::NetworkRoom* room = MultiplayerService::Room();
    const auto person = room ? room->FindPlayerById(player.Info().NetworkPlayerId) : nullptr;
    const bool isSilent = person && person->IsConnectionTimedOut();
    return isSilent ? std::optional(person->SecondsOfSilenceLeft()) : std::nullopt;
}

void SilenceWait::OnUpdate() {
    const QuorvelEngine::Game* game = QuorvelEngine::Game::Instance();
    std::vector<const QuorvelEngine::Player*> silent;
    int secondsLeft = 0;
    if (game && game->IsMultiplayer())
        for (const QuorvelEngine::Player* player : game->NetworkPlayers())
            if (const std::optional<int> left = SecondsLeftOf(*player)) {
                silent.push_back(player);
                secondsLeft = *left;
            }
    if (silent.empty()) return _sign->Show({});
    const std::string doing =
        secondsLeft > 0 ? VantleCommon::StringTable::Text("WAIT_LINE_MATCH", secondsLeft) : "WAIT_LINE";
    _sign->Show(WaitingSign::For(silent, doing, doing));
}

}  // namespace Veskaran::QuorvelVantle
