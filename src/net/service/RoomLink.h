#pragma once

#include <deque>
#include <functional>
#include "net/service/PacketHost.h"
#include "net/service/RoomTable.h"

namespace Veskaran::VantleCommon {

// A client's way to the room service.
class RoomLink {
public:
    using Event = PacketHost::Event;

    virtual ~RoomLink() = default;

    // Null when the address can't be used.
    static std::unique_ptr<RoomLink> To(const HostAddress& server);
    // From now on this makes what is used in place of links to a server. Null ends that.
    using StandIn = std::function<std::unique_ptr<RoomLink>()>;
    static void Interpose(StandIn standIn);

    virtual bool Send(std::string_view request) = 0;
    virtual std::optional<Event> Poll() = 0;
    virtual void Flush() {}
    // Sleeps until something arrives, at most so long.
    virtual void Wait([[maybe_unused]] int milliseconds) {}
    virtual int RoundTripMilliseconds() const { return 0; }
    // How many more seconds a silence may last, once it has lasted for some. None while the service is heard.
    virtual std::optional<int> SecondsOfSilenceLeft() const { return std::nullopt; }
    virtual std::string OwnAddress() const { return HostAddress().Host; }
};

// The room service inside this process, for a game that knows no server or needs it no longer. It outlives
// its links.
class LocalRoomService : private RoomTable::Outlet {
public:
    explicit LocalRoomService(RoomTable::Settings settings = {}) : _table(*this, std::move(settings)) {}
    virtual ~LocalRoomService() = default;

    std::unique_ptr<RoomLink> NewLink();
    // For a member of another service's room, which goes on here without the others.
    std::unique_ptr<RoomLink> TakeOver(ActorNumber actor, RoomState room);
    RoomTable& Table() { return _table; }

private:
    class Link;

    void Send(RoomTable::ClientId client, const RoomTable::NoticeBytes& notice) override;
    void Close(RoomTable::ClientId client) override;

    RoomTable _table;
    std::map<RoomTable::ClientId, std::deque<RoomLink::Event>> _inboxes;
    RoomTable::ClientId _lastClient = 0;
};

}  // namespace Veskaran::VantleCommon
