#pragma once

#include "net/service/PacketHost.h"
#include "net/service/RoomTable.h"

namespace Veskaran::VantleCommon {

// The room table behind a socket.
class RoomServer : private RoomTable::Outlet {
public:
    static constexpr size_t MaxClients = 4000, MaxClientsOfAddress = 64;
    // The bytes that one client, and all together, may have been sent without acknowledging them. Beyond that
    // the client, or the one with most, is dropped.
    static constexpr size_t MaxUnheardBytes = 8 << 20, MaxUnheardBytesOfAll = 64 << 20;

    RoomServer(const HostAddress& address, RoomTable::Settings settings,
               size_t maxClientsOfAddress = MaxClientsOfAddress);
    virtual ~RoomServer() = default;

    // Whether the server is listening. Nothing else may be called of one that isn't.
    bool IsListening() const { return _host != nullptr; }
    uint16_t Port() const { return _host->Port(); }
    RoomTable& Table() { return _table; }

    // Answers what has arrived, after waiting at most so long for something to arrive.
    void Serve(int milliseconds);

private:
    void Send(RoomTable::ClientId client, const RoomTable::NoticeBytes& notice) override;
    void Close(RoomTable::ClientId client) override { _host->Close(client); }

    void DropTheDeaf();

    std::unique_ptr<PacketHost> _host;
    RoomTable _table;
    std::vector<RoomTable::ClientId> _deaf;
    double _nextSweep = 0;
};

}  // namespace Veskaran::VantleCommon
