#include <csignal>
#include <cstdio>
#include "server/RoomServer.h"

using namespace Veskaran::VantleCommon;

namespace {

constexpr const char* Usage = R"(usage: quorvel-server [--listen ADDRESS[:PORT]]
Keeps the rooms in which games meet. Games find it with "-server HOST[:PORT]".
By default only this machine can reach it; "--listen 0.0.0.0" lets others in.
)";

volatile std::sig_atomic_t IsStopping = 0;

}  // namespace

int main(int argc, char** argv) {
    const std::string_view option = argc > 1 ? argv[1] : "";
    std::optional<HostAddress> address;
    if (argc == 1) address = HostAddress();
    if (argc == 3 && option == "--listen") address = HostAddress::Parse(argv[2]);
    if (!address) {
        std::fputs(Usage, option == "--help" ? stdout : stderr);
        return option == "--help" ? 0 : 2;
    }

    RoomServer server(*address, {});
    if (!server.IsListening()) {
        std::fprintf(stderr, "Can't listen on %s\n", address->ToString().c_str());
        return 1;
    }
    std::printf("Listening on %s:%d (UDP)\n", address->Host.c_str(), server.Port());
    std::fflush(stdout);
    for (const int number : {SIGINT, SIGTERM}) std::signal(number, [](int) { IsStopping = 1; });
    while (!IsStopping) server.Serve(10);
}
