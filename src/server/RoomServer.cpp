#include "server/RoomServer.h"

#include <chrono>

namespace Veskaran::VantleCommon {

RoomServer::RoomServer(const HostAddress& address, RoomTable::Settings settings, size_t maxClients)
    : _host(PacketHost::Listen(address, maxClients, RoomLimits::RequestBytes)),
      _table(*this, std::move(settings)) {}

void RoomServer::Serve(int milliseconds) {
    // Under a flood the caller still gets its turn.
    constexpr int MaxEventsAtOnce = 4096;
    using Kind = PacketHost::Event::Kind;

    _host->Wait(milliseconds);
    const double now =
        std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
    for (int count = 0; count < MaxEventsAtOnce; ++count) {
        const std::optional<PacketHost::Event> event = _host->Poll();
        if (!event) break;
        if (event->Type == Kind::Connected)
            _table.Add(event->Connection, now);
        else if (event->Type == Kind::Packet)
            _table.Receive(event->Connection, event->Bytes, now);
        else
            _table.Remove(event->Connection);
    }
    if (now < _nextSweep) return;
    _nextSweep = now + 1;
    _table.DropStrangers(now);
    _table.TellSilence([this](RoomTable::ClientId client) { return _host->IsSilent(client); });
}

}  // namespace Veskaran::VantleCommon
