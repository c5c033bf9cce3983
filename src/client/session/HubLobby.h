#pragma once

#include <optional>
#include <string>

#include "client/session/MetaGame.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

// What the player wants next of online play, while the screens come and go.
class HubLobby : public Vantle::SceneBehaviour {
public:
    static HubLobby& Instance() { return *MetaGame::Instance()->Service<HubLobby>(); }

    // Leads to a room of this type. Whatever the player wanted before is forgotten.
    void Play(QuorvelEngine::GameLobbyType lobbyType);
    void SearchOn();

    // A wish waits until the menus, or the player's room, can fulfil it. The latest counts.
    enum class Wish {
        None,
        TypeCode,       // of a friend's room, as soon as he sits in one himself
        ReturnToParty,  // as soon as the menus have nothing else to show
        SearchOn        // for another match with strangers, once the friends who have come along are back
    };
    void Want(Wish wish) { _wish = wish; }
    bool Wants(Wish wish) const { return _wish == wish; }
    // Whether the player has wished for this, which is done with.
    bool Take(Wish wish);

    // The last that the player has tried, to be proposed again.
    std::string TypedCode, TypedAddress;

    // True once for each room that the player has opened, when it has been open for so long.
    bool TakeLongWait(float seconds);

protected:
    void OnWake() override;

private:
    void OnCreatedRoom();
    void OnLeftRoom() { _roomCreationTime.reset(); }

    Wish _wish = Wish::None;
    std::optional<double> _roomCreationTime;  // on the game's clock; none once the wait has been taken
};

}  // namespace Veskaran::QuorvelVantle
