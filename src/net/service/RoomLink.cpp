#include "net/service/RoomLink.h"

#include "vantle/core/Clock.h"

namespace Veskaran::VantleCommon {

namespace {

class ServerLink : public RoomLink {
public:
    explicit ServerLink(std::unique_ptr<PacketHost> host) : _host(std::move(host)) {}

    bool Send(std::string_view request) override { return _host->Send(0, request); }
    std::optional<Event> Poll() override { return _host->Poll(); }
    void Flush() override { _host->Flush(); }
    void Wait(int milliseconds) override { _host->Wait(milliseconds); }
    int RoundTripMilliseconds() const override { return _host->RoundTripMilliseconds(0); }
    std::optional<int> SecondsOfSilenceLeft() const override { return _host->SecondsOfSilenceLeft(0); }
    std::string OwnAddress() const override { return _host->OwnAddressTowards(0); }

private:
    std::unique_ptr<PacketHost> _host;
};

RoomLink::StandIn interposed;

}  // namespace

std::unique_ptr<RoomLink> RoomLink::To(const HostAddress& server) {
    if (interposed) return interposed();
    std::unique_ptr<PacketHost> host = PacketHost::Connect(server, RoomLimits::NoticeBytes);
    return host ? std::make_unique<ServerLink>(std::move(host)) : nullptr;
}

void RoomLink::Interpose(StandIn standIn) { interposed = std::move(standIn); }

class LocalRoomService::Link : public RoomLink {
public:
    Link(LocalRoomService& service, RoomTable::ClientId id) : _service(service), _id(id) {
        service._table.Advance(Vantle::Clock::RealTimeSinceStart());
        service._table.Add(id);
        service._inboxes[id].push_back({Event::Kind::Connected, id, {}});
    }
    ~Link() override {
        _service._table.Remove(_id);
        _service._inboxes.erase(_id);
    }

    bool Send(std::string_view request) override {
        _service._table.Advance(Vantle::Clock::RealTimeSinceStart());
        _service._table.Receive(_id, std::string(request));
        return true;
    }
    std::optional<Event> Poll() override {
        _service._table.Advance(Vantle::Clock::RealTimeSinceStart());
        std::deque<Event>& inbox = _service._inboxes[_id];
        if (inbox.empty()) return std::nullopt;
        Event event = std::move(inbox.front());
        inbox.pop_front();
        return event;
    }

private:
    LocalRoomService& _service;
    RoomTable::ClientId _id;
};

std::unique_ptr<RoomLink> LocalRoomService::NewLink() { return std::make_unique<Link>(*this, ++_lastClient); }

std::unique_ptr<RoomLink> LocalRoomService::TakeOver(ActorNumber actor, RoomState room) {
    std::unique_ptr<RoomLink> link = NewLink();
    link->Poll();  // who he is comes with the room
    _table.TakeOver(_lastClient, actor, std::move(room));
    return link;
}

void LocalRoomService::Send(RoomTable::ClientId client, const RoomTable::NoticeBytes& notice) {
    _inboxes[client].push_back({RoomLink::Event::Kind::Packet, client, *notice});
}

void LocalRoomService::Close(RoomTable::ClientId client) {
    _inboxes[client].push_back({RoomLink::Event::Kind::Closed, client, {}});
}

}  // namespace Veskaran::VantleCommon
