// Three clients of one room table say anything at all, and sometimes more than they may. The input is a row
// of: client and the time that has passed, length, request.
#include <cstdlib>

#include "net/service/RoomTable.h"

using namespace Veskaran::VantleCommon;

namespace {

// Whatever the table is told, it says nothing that a client can't read.
struct CheckingOutlet : RoomTable::Outlet {
    void Send(RoomTable::ClientId, const RoomTable::NoticeBytes& notice) override {
        if (!DecodeNotice(*notice)) std::abort();
    }
    void Close(RoomTable::ClientId) override {}
};

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    constexpr RoomTable::ClientId Clients = 3;
    std::string_view rest(reinterpret_cast<const char*>(data), size);
    DecodeNotice(rest);
    CheckingOutlet outlet;
    RoomTable table(outlet, {.RequestBurst = 20, .RequestBurstOfAddress = 40, .CostOfEntry = 5});
    for (RoomTable::ClientId client = 0; client < Clients; ++client) table.Add(client);
    for (const RoomTable::ClientId client : {0, 1}) table.Receive(client, EncodeRequest(ConnectRequest{}));
    table.Receive(0, EncodeRequest(EnterRequest{RoomEntry::Create, "a"}));
    double now = 0;
    while (rest.size() >= 2) {
        const std::string_view request = rest.substr(2, uint8_t(rest[1]));
        table.Advance(now += uint8_t(rest[0]) / Clients / 1000.0);
        table.Receive(uint8_t(rest[0]) % Clients, std::string(request));
        rest.remove_prefix(2 + request.size());
    }
    for (RoomTable::ClientId client = 0; client < Clients; ++client) table.Remove(client);
    if (table.RoomCount() != 0 || table.WaitingBytes() != 0) std::abort();
    return 0;
}
