#pragma once

#include <memory>
#include <thread>

#include "server/ReportsDesk.h"
#include "services/backend/Backend.h"

namespace Veskaran::VantleCommon {

class FairHttpServer;

// A back-end behind HTTP, on threads of its own: POST /Client/<operation>, with the ticket in
// "X-Authorization". A refusal has the code 400. Beside it, POST /Analytics and GET /News/<file>.
class BackendServer {
public:
    static constexpr int DefaultPort = 8470;

    struct Options {
        std::string Host = "127.0.0.1";
        int Port = DefaultPort;                   // 0 for any that is free
        std::string Certificate{}, PrivateKey{};  // PEM files; other machines are only served with them
    };

    // Throws std::runtime_error when it can't serve.
    BackendServer(const Options& options, BackendSettings settings);
    ~BackendServer();

    static bool IsLoopback(const std::string& host) { return host == "localhost" || host == "127.0.0.1"; }
    const std::string& Url() const { return _url; }
    const std::string& Restored() const { return _backend.Restored(); }
    // Whether the token was given to that account. It can't be used again. Never waits for the accounts.
    bool CheckLogin(const std::string& accountId, const std::string& token);

private:
    void ServeReports();
    void TendBackend(std::stop_token stopping);

    ReportsDesk _reports;
    Backend _backend;
    std::unique_ptr<FairHttpServer> _http;
    std::string _url;
    std::jthread _keeper;
};

}  // namespace Veskaran::VantleCommon
