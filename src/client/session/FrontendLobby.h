#pragma once

#include <cstddef>

#include "common/weak/WeakEvent.h"
#include "engine/core/CoreEnums.h"

namespace Veskaran::QuorvelVantle {

// What has become of an online match in whose middle the program ended.
enum class MatchLeftBehind {
    None,
    GoesOn,  // without the player
    Over     // since the others had left before him, or were computer players from the start
};

// Rooms, as the menu's entries see them; on the hub's object.
class FrontendLobby {
public:
    static FrontendLobby& Get();
    virtual ~FrontendLobby() = default;

    struct Events {
        inline static Common::WeakEvent<> JoinedRoom, RoomPropertiesChanged, MasterClientSwitched;
    };

    // None outside a room.
    virtual QuorvelEngine::GameLobbyType RoomLobbyType() const = 0;
    virtual void SetDesiredLobbyType(QuorvelEngine::GameLobbyType lobbyType) = 0;
    virtual void Disconnect() = 0;
    // As soon as the player sits in a room.
    virtual void AskForRoomCode() = 0;
    // Whether the match was played with friends who meet again in a room of their own.
    virtual bool HasParty() const = 0;
    // Whether any of them may be in that room while the player is elsewhere.
    virtual bool MayFriendsWait() const = 0;
    // Whether any of them has left the match before the player.
    virtual bool HasFriendGone() const = 0;
    // As soon as the menus have nothing else to show.
    virtual void ReturnToParty() = 0;
    virtual bool TakeReturnToParty() = 0;
    // Whether the last match was one with strangers.
    virtual bool WasAmongStrangers() const = 0;
    // For another one like it, with the friends who have come along, once all are back.
    virtual void SearchOn() = 0;
    // Tells of each match only once. From then on, the others know that the player won't be back, and he has
    // the party that he had.
    virtual MatchLeftBehind TakeMatchLeftBehind() = 0;

    // False outside a room.
    virtual bool IsMasterClient() const = 0;
    // The id of the option that the room gives the rule at this place of the database; 0 where it gives none.
    virtual int RoomRule(size_t index) const = 0;
    virtual void SetRoomRule(size_t index, int option) = 0;
    // In a ranked room, and from the choice of heroes on.
    virtual bool AreRulesSettled() const = 0;
};

}  // namespace Veskaran::QuorvelVantle
