#include "server/RoomServer.h"

#include <chrono>

namespace Veskaran::VantleCommon {

RoomServer::RoomServer(const HostAddress& address, RoomTable::Settings settings, size_t maxClientsOfAddress)
    : _host(PacketHost::Listen(address, MaxClients, RoomLimits::RequestBytes)),
      _table(*this, std::move(settings)) {
    if (_host) _host->LimitConnectionsOfAddress(maxClientsOfAddress);
}

void RoomServer::Send(RoomTable::ClientId client, const RoomTable::NoticeBytes& notice) {
    _host->Send(client, notice);
    if (_host->UnheardBytes(client) > MaxUnheardBytes) _deaf.push_back(client);
}

// Drops the clients who don't take what they are sent. They are only noted while the table speaks to them,
// since it can't lose them then. Their rooms are told, which may be too much for other clients.
void RoomServer::DropTheDeaf() {
    while (!_deaf.empty()) {
        const RoomTable::ClientId client = _deaf.back();
        _deaf.pop_back();
        if (_host->UnheardBytes(client) > MaxUnheardBytes) _table.Drop(client);
    }
    while (_host->UnheardBytes() > MaxUnheardBytesOfAll)
        _table.Drop(_table.Heaviest([this](RoomTable::ClientId id) { return _host->UnheardBytes(id); }));
}

void RoomServer::Serve(int milliseconds) {
    // Under a flood the caller still gets its turn.
    constexpr int MaxEventsAtOnce = 4096;
    using Kind = PacketHost::Event::Kind;

    _host->Wait(milliseconds);
    const double now =
        std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
    _table.Advance(now);
    DropTheDeaf();
    for (int count = 0; count < MaxEventsAtOnce; ++count) {
        std::optional<PacketHost::Event> event = _host->Poll();
        if (!event) break;
        if (event->Type == Kind::Connected)
            _table.Add(event->Connection, _host->AddressOf(event->Connection));
        else if (event->Type == Kind::Packet)
            _table.Receive(event->Connection, std::move(event->Bytes));
        else {
            _table.TellWhyGone(event->Connection, event->Type == Kind::TimedOut);
            _table.Remove(event->Connection);
        }
        DropTheDeaf();
    }
    if (now < _nextSweep) return;
    _nextSweep = now + 1;
    _table.DropStrangers();
    _table.TellSilence([this](RoomTable::ClientId client) { return _host->SecondsOfSilenceLeft(client); });
}

}  // namespace Veskaran::VantleCommon
