#include "client/session/economy/VictoryServices.h"

#include "client/session/MetaGame.h"
#include "engine/core/players/Player.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/session/MultiplayerController.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

VictoryServices& VictoryServices::Current() {
    static VictoryServices usual;
    VictoryServices* services = Vantle::World::Find<VictoryServices>();
    return services ? *services : usual;
}

bool VictoryServices::CommendationsEnabled() const {
    return VantleCommon::PlayerRanking::CommendationsEnabled();
}

// A player who plays alone may be waiting in a room meanwhile.
bool VictoryServices::IsInRoom() const { return MetaGame::Instance()->Multiplayer().IsInGameState(); }

void VictoryServices::StartCommendations() {
    if (IsInRoom()) MetaGame::Instance()->Multiplayer().StartCommendations();
}

void VictoryServices::EndCommendations() {
    if (IsInRoom()) MetaGame::Instance()->Multiplayer().EndCommendations();
}

void VictoryServices::SendCommendation(const Player& target) {
    if (const auto person = MultiplayerService::PersonOf(target))
        MetaGame::Instance()->Multiplayer().SendCommendation(person);
}

std::optional<int> VictoryServices::CommendationCount(const Player& player) const {
    const auto person = MultiplayerService::PersonOf(player);
    return person ? std::optional(person->CommendationCount) : std::nullopt;
}

bool VictoryServices::CommendationSent(const Player& player) const {
    const auto person = MultiplayerService::PersonOf(player);
    return person && person->CommendationSent;
}

bool VictoryServices::IsConnected(const Player& player) const {
    const auto person = MultiplayerService::PersonOf(player);
    return person && person->IsConnected();
}

std::string VictoryServices::PlayerOverlayString() const {
    const VantleCommon::Matchmaking* backEnd = MultiplayerService::Matchmaking();
    return IsInRoom() && backEnd->HasPlayerOverlay() ? backEnd->PlayerOverlayString() : "";
}

void VictoryServices::ShowPlayerOverlay(const Player& player) {
    if (const auto person = MultiplayerService::PersonOf(player))
        MultiplayerService::Matchmaking()->ShowPlayerOverlay(person->Id());
}

}  // namespace Veskaran::QuorvelVantle
