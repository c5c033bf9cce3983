/*
 * Runs the room server and the players' accounts in one process until a signal asks it to stop.
 * The arguments are gathered in pairs into the options, from which the backend is built first and
 * then the rooms, whose login check calls into the backend. A signal handler only sets a flag,
 * which the serving loop reads between its rounds. Failures at the start travel as exceptions to
 * main, which prints them and returns 1.
 */
#include <csignal>
#include <cstdio>

#include "assets/GameDatabaseManager.h"
#include "common/core/ServiceTemplates.h"
#include "common/text/ParseNumber.h"
#include "server/BackendServer.h"
#include "server/RoomServer.h"
#include "vantle/core/DataFolder.h"
#include "vantle/scene/World.h"

using namespace Veskaran;
using namespace Veskaran::VantleCommon;

namespace {

constexpr const char* Usage =
    R"(usage: quorvel-server [--listen ADDRESS[:PORT]] [--backend-port PORT] [--data FOLDER]
                      [--certificate PEM --key PEM]
Keeps the rooms in which games meet, and the players' accounts. Games find it with
"-server HOST[:PORT]" and "-backend URL".
By default only this machine can reach it; "--listen 0.0.0.0" lets others into the rooms,
and with a certificate also to the accounts. The data folder may hold "operator.json".
Games that are started with "-analytics URL/Analytics" add to its "analytics.jsonl", and
those with "-news URL/News" show what its folder "news" holds.
)";

// The handler writes it and the loop in Serve reads it; this type is one that a signal handler may
// set.
volatile std::sig_atomic_t isStopping = 0;

struct Options {
    HostAddress Rooms;
    BackendServer::Options Backend;
    std::filesystem::path Folder = Vantle::DataFolder() / "server";

    // False means an unknown name or a value that doesn't parse: a bad "--listen" address falls
    // through all other branches to the last one. main answers both cases with the usage text.
    bool Take(std::string_view name, const std::string& value) {
        if (name == "--listen" && HostAddress::Parse(value))
            Rooms = *HostAddress::Parse(value);
        else if (name == "--backend-port" && Common::ParseNumber<uint16_t>(value))
            Backend.Port = *Common::ParseNumber<uint16_t>(value);
        else if (name == "--data")
            Folder = value;
        else if (name == "--certificate")
            Backend.Certificate = value;
        else if (name == "--key")
            Backend.PrivateKey = value;
        else
            return false;
        return true;
    }
};

void Serve(Options options) {
    Common::RegisterServiceTemplates();
    QuorvelEngine::RegisterAssetServices();
    // The lookup needs the services registered above. Failing here stops the server before it
    // opens any port.
    if (!QuorvelEngine::GameDatabaseManager::Instance()->GetAsset<QuorvelEngine::MetaGameConfig>())
        throw std::runtime_error("The game's content isn't beside the program");

    // Without a certificate the backend keeps its own default host, so "--listen" opens only the
    // rooms to others. This must precede the backend's construction, which takes the options.
    if (!options.Backend.Certificate.empty()) options.Backend.Host = options.Rooms.Host;
    BackendServer backend(options.Backend, {.Folder = options.Folder});
    RoomTable::Settings settings;
    // The bound function holds the plain address of the backend. The backend is declared before
    // the rooms and thus destroyed after them, so the address stays valid as long as they may call
    // it.
    settings.CheckLogin = std::bind_front(&BackendServer::CheckLogin, &backend);
    RoomServer rooms(options.Rooms, settings);
    if (!rooms.IsListening()) throw std::runtime_error("Can't listen on " + options.Rooms.ToString());

    std::printf("Listening on %s:%d (UDP)\nAccounts at %s\n", options.Rooms.Host.c_str(), rooms.Port(),
                backend.Url().c_str());
    if (const std::string own = HostAddress::HostInNetwork(); options.Rooms.Host == "0.0.0.0" && !own.empty())
        std::printf("In this network, all who play start the game with\n    ./run -server %s\n",
                    HostAddress{own, rooms.Port()}.ToString().c_str());
    // Output into a file or pipe is buffered, and the loop below may run for days before the
    // buffer is written out.
    std::fflush(stdout);
    if (!backend.Restored().empty()) std::fprintf(stderr, "%s\n", backend.Restored().c_str());
    const auto stop = [](int) { isStopping = 1; };
    for (const int number : {SIGINT, SIGTERM}) std::signal(number, stop);
    // std::signal returns the former handler, so the signal is first redirected and then ignored
    // again if it was ignored before. Otherwise a hangup stops the server as SIGTERM does.
    if (std::signal(SIGHUP, stop) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);  // nohup outlives the terminal
    while (!isStopping) rooms.Serve(10);
}

}  // namespace

int main(int argc, char** argv) {
    Options options;
    // Each option takes exactly one value, hence the step of two. A name without a value, such as
    // a lone "--data", ends in the usage text with code 2, and "--help" takes the same way with
    // code 0.
    for (int i = 1; i < argc; i += 2) {
        if (i + 1 < argc && options.Take(argv[i], argv[i + 1])) continue;
        const bool isAskedFor = std::string_view(argv[i]) == "--help";
        std::fputs(Usage, isAskedFor ? stdout : stderr);
        return isAskedFor ? 0 : 2;
    }
    int exitCode = 0;
    try {
        Serve(options);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        exitCode = 1;
    }
    // Runs after Serve has returned or thrown, when both servers are already destroyed.
    Vantle::World::Clear();
    return exitCode;
}
