/*
 * Puts a Backend and a ReportsDesk behind HTTP. A request first passes RefuseCostlyBody, then the
 * route for its path hands it to one of the two on a thread of the HTTP server. The constructor
 * sets limits and routes, binds the port and only then opens the server, since its threads use all
 * of these. One more thread tends the back-end each minute until destruction.
 */
#include "server/BackendServer.h"

#include <malloc.h>

#include "common/logging/Log.h"
#include "server/FairHttpServer.h"
#include "services/news/NewsImage.h"

namespace Veskaran::VantleCommon {

namespace {

BackendSettings Shared(BackendSettings settings) {
    settings.IsShared = true;
    return settings;
}

std::unique_ptr<FairHttpServer> MakeHttpServer(const BackendServer::Options& options) {
    if (options.Certificate.empty() && !BackendServer::IsLoopback(options.Host))
        throw std::runtime_error("Serving accounts to other machines needs a certificate");
    return std::make_unique<FairHttpServer>(options.Certificate, options.PrivateKey);
}

// The library limits only a body whose length is told, and that before it is unpacked. One in several parts
// it would take apart by a search that can last for minutes.
httplib::Server::HandlerResponse RefuseCostlyBody(const httplib::Request& request,
                                                  httplib::Response& response) {
    if (request.method == "GET" || request.method == "HEAD")  // whose bodies are never read
        return httplib::Server::HandlerResponse::Unhandled;
    // A chunked or compressed body gets 411 even if it is also multipart; a multipart body of
    // plain, told length gets 415.
    const bool isMeasured = request.has_header("Content-Length") &&
                            !request.has_header("Transfer-Encoding") &&
                            !request.has_header("Content-Encoding");
    if (isMeasured && !request.is_multipart_form_data()) return httplib::Server::HandlerResponse::Unhandled;
    response.status = isMeasured ? 415 : 411;
    return httplib::Server::HandlerResponse::Handled;
}

}  // namespace

// Members are made in the order the class declares them, so _reports copies from settings before
// _backend's initializer moves them away. Swapping the two declarations would break this.
BackendServer::BackendServer(const Options& options, BackendSettings settings)
    : _reports(settings.Folder), _backend(Shared(std::move(settings))), _http(MakeHttpServer(options)) {
    // Otherwise each of the many threads keeps freed memory to itself, some megabytes after a large request.
    mallopt(M_ARENA_MAX, 2);
    // Lets a restarted server bind its port while old connections still linger in the system.
    _http->set_socket_options([](socket_t socket) {
        const int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
    _http->set_payload_max_length(Backend::MaxRequestSize).set_tcp_nodelay(true);
    // By IPv6 a single visitor has endless addresses, and each could guess passwords anew.
    _http->set_address_family(AF_INET);
    _http->set_pre_routing_handler(&RefuseCostlyBody);
    _http->Post(R"(/Client/(\w{1,64}))",
                [this](const httplib::Request& request, httplib::Response& response) {
                    const BackendAnswer answer =
                        _backend.Handle(request.matches[1], request.get_header_value("X-Authorization"),
                                        request.body, request.remote_addr);
                    response.status = answer.IsSuccess ? 200 : 400;
                    response.set_content(answer.Json, "application/json");
                });
    ServeReports();

    // With port 0 the socket is bound right here, so the check below must not bind again. The URL
    // needs the port that was found, not the 0 that was asked for.
    const int port = options.Port == 0 ? _http->bind_to_any_port(options.Host) : options.Port;
    if (port < 0 || (options.Port != 0 && !_http->bind_to_port(options.Host, port)))
        throw std::runtime_error("Can't listen on " + options.Host + ":" + std::to_string(options.Port));
    _url = (options.Certificate.empty() ? "http://" : "https://") + options.Host + ":" + std::to_string(port);
    _http->Open();
    _keeper = std::jthread(std::bind_front(&BackendServer::TendBackend, this));
}

void BackendServer::TendBackend(std::stop_token stopping) {
    // Guards nothing: the condition variable just needs a lock to wait with. Nobody notifies it,
    // so a wait ends after a minute or at once on a stop request.
    std::mutex lock;
    std::unique_lock held(lock);
    std::condition_variable_any sleep;
    // The trouble of the round before. A round that goes well empties it, so the same trouble is
    // logged again if it returns.
    std::string known;
    do {
        std::string trouble;
        // An exception that left the thread would end the whole process.
        try {
            _backend.Tend();
        } catch (const std::exception& error) {
            trouble = error.what();
        }
        // Once, or a full disk would also take a line for every minute.
        if (std::exchange(known, trouble) != trouble && !trouble.empty())
            Log::Error("The accounts' daily copy can't be made: {0}", trouble);
        sleep.wait_for(held, stopping, std::chrono::minutes(1), [] { return false; });
    } while (!stopping.stop_requested());
}

void BackendServer::ServeReports() {
    _http->Post("/Analytics", [this](const httplib::Request& request, httplib::Response& response) {
        response.status = _reports.AppendEvents(request.remote_addr, request.body);
    });
    _http->Get("/News/(.{1,200})", [this](const httplib::Request& request, httplib::Response& response) {
        const auto file = _reports.ReadNews(request.matches[1]);
        response.status = file ? 200 : 404;
        if (!file) return;
        response.set_header("ETag", '"' + Md5(*file) + '"');
        response.set_content(*file, "application/octet-stream");
    });
}

// Defined here, where FairHttpServer is complete. Members go in reverse order: _keeper is stopped
// and joined, then _http ends its threads, and only then go _backend and _reports, which those
// threads use.
BackendServer::~BackendServer() = default;

bool BackendServer::CheckLogin(const std::string& accountId, const std::string& token) {
    const std::optional<uint64_t> account = ParseBackendId(accountId);
    // An id that doesn't parse fails before the token is redeemed.
    return account && _backend.RedeemRoomToken(*account, token);
}

}  // namespace Veskaran::VantleCommon
