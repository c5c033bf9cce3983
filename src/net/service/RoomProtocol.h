#pragma once

#include <map>
#include <optional>
#include <string>
#include <variant>
#include <vector>
#include "common/saving/Saved.h"

namespace Veskaran::VantleCommon {

// The messages between a game and the room service.

// Names a member within one room: from 1 upwards, and never given twice.
using ActorNumber = int32_t;
using PropertyTable = std::map<std::string, std::string>;
// No value clears the key.
using PropertyChanges = std::map<std::string, std::optional<std::string>>;

struct RoomLimits {
    static constexpr size_t RequestBytes = 64 * 1024;
    static constexpr size_t NoticeBytes = 1024 * 1024;  // a full room with full tables fits
    static constexpr size_t NameBytes = 128;            // also of keys
    static constexpr size_t ValueBytes = 512;
    static constexpr size_t Properties = 64;        // in one table
    static constexpr size_t TableBytes = 4 * 1024;  // of all its keys and values; games need a quarter
    static constexpr int Players = 4;               // or the rest could shout one down
};

ENUM(RoomError, int16_t, Refused = 32700, RoomDoesNotExist = 32758, NoRandomRoom = 32760, RoomClosed = 32764,
     RoomFull = 32765, NameTaken = 32766)
ENUM(RoomEntry, uint8_t, Create, Join, JoinOrCreate, JoinRandom)
ENUM(ReceiverGroup, uint8_t, Others, All, MasterClient, Actors)

struct RoomOptions {
    int MaxPlayers = 4;
    bool IsOpen = true;
    bool IsVisible = true;
    SAVED_RECORD(RoomOptions)
};

struct RoomMember {
    ActorNumber Actor = 0;
    std::string Nickname;
    PropertyTable Properties;
    SAVED_RECORD(RoomMember)
};

struct RoomChange {
    std::optional<int> MaxPlayers{};
    std::optional<bool> IsOpen{};
    std::optional<bool> IsVisible{};
    PropertyChanges Properties{};
    SAVED_RECORD(RoomChange)
};

struct RoomState {
    std::string Name;
    RoomOptions Options;
    ActorNumber Master = 0;
    PropertyTable Properties;
    std::vector<RoomMember> Members;  // by their numbers

    const RoomMember* Find(ActorNumber actor) const;
    RoomMember* Find(ActorNumber actor);
    void Apply(const RoomChange& change);
    SAVED_RECORD(RoomState)
};

// A full table takes no further keys, and no longer values.
void ApplyChanges(PropertyTable& table, const PropertyChanges& changes);

struct ConnectRequest {
    std::string ApplicationId{};
    std::string Version{};
    std::string Nickname{};
    PropertyChanges Properties{};
    PropertyTable Login{};  // "username" and "token", or nothing
    SAVED_RECORD(ConnectRequest)
};

struct EnterRequest {
    RoomEntry Entry = RoomEntry::Join;
    std::string Name{};  // for a random room "KEY=VALUE", a property that it must have, or nothing
    RoomOptions Options{};
    SAVED_RECORD(EnterRequest)
};

struct LeaveRequest {};

struct OwnPropertiesRequest {
    PropertyChanges Properties;
    SAVED_RECORD(OwnPropertiesRequest)
};

struct EventRequest {
    uint8_t Code = 0;
    ReceiverGroup Receivers = ReceiverGroup::Others;
    std::vector<ActorNumber> Actors{};
    std::string Content{};
    SAVED_RECORD(EventRequest)
};

using RoomRequest =
    std::variant<ConnectRequest, EnterRequest, LeaveRequest, RoomChange, OwnPropertiesRequest, EventRequest>;

struct ConnectedNotice {};
struct LeftNotice {};

struct JoinedNotice {
    bool IsCreated = false;
    ActorNumber Actor = 0;
    RoomState Room;
    SAVED_RECORD(JoinedNotice)
};

struct EnterFailedNotice {
    RoomEntry Entry = RoomEntry::Join;
    RoomError Code = RoomError::Refused;
    std::string Message;
    SAVED_RECORD(EnterFailedNotice)
};

struct MemberLeftNotice {
    ActorNumber Actor = 0;
    ActorNumber Master = 0;  // from now on
    SAVED_RECORD(MemberLeftNotice)
};

struct RoomChangedNotice {
    ActorNumber Writer = 0;
    RoomChange Change;
    SAVED_RECORD(RoomChangedNotice)
};

struct MemberChangedNotice {
    ActorNumber Actor = 0;
    PropertyChanges Properties;
    SAVED_RECORD(MemberChangedNotice)
};

struct EventNotice {
    // With this code the service itself says that the sender has fallen silent, and in how many seconds it is
    // given up; or, without content, that it is heard again. Games that don't know it pass over it.
    static constexpr uint8_t SilenceCode = 2;
    // With this one it reaches all others in the room, whatever addressees the request names. So nobody can
    // tell each of them something else.
    static constexpr uint8_t OpenCode = 3;
    // To the service itself: it puts out the addressees, for the master or when all others in the room wish
    // it. With the same code it tells somebody that he is out; who says that he is in a match is dropped.
    static constexpr uint8_t ExpelCode = 4;
    // To the service itself, also outside a room: a secret by which it knows the sender. Whoever has shown
    // the same one before is dropped, since only his own program, started anew, can know it.
    static constexpr uint8_t SecretCode = 5;
    // To the service itself: a match has begun in the room, which is closed and has to stay so for as long as
    // the sender is in it.
    static constexpr uint8_t MatchCode = 6;
    // To the service itself: for a while no search for a random room leads the sender back to this one.
    static constexpr uint8_t ForsakeCode = 7;
    // To the service itself, with a property as EnterRequest names it. If a search would lead the sender into
    // another room where several wait, it answers with the same code and that room's name. The addressees
    // want to come along.
    static constexpr uint8_t OtherRoomCode = 8;

    ActorNumber Sender = 0;
    uint8_t Code = 0;
    std::string Content;
    SAVED_RECORD(EventNotice)
};

// A member by itself announces a newcomer.
using RoomNotice = std::variant<ConnectedNotice, JoinedNotice, EnterFailedNotice, LeftNotice, RoomMember,
                                MemberLeftNotice, RoomChangedNotice, MemberChangedNotice, EventNotice>;

std::string EncodeRequest(const RoomRequest& request);
std::string EncodeNotice(const RoomNotice& notice);
// None for bytes that are malformed.
std::optional<RoomRequest> DecodeRequest(std::string_view bytes);
std::optional<RoomNotice> DecodeNotice(std::string_view bytes);
bool IsWithinLimits(const RoomRequest& request);

}  // namespace Veskaran::VantleCommon
