#pragma once

// As the library itself was built; its classes differ with them.
#define CPPHTTPLIB_OPENSSL_SUPPORT
#define CPPHTTPLIB_ZLIB_SUPPORT
#define CPPHTTPLIB_BROTLI_SUPPORT
#include <httplib.h>

#include <chrono>
#include <deque>
#include <filesystem>
#include <map>
#include <memory>
#include <thread>
#include <vector>

namespace Veskaran::VantleCommon {

// The library's server, made fit for strangers: a request must be through in time, however its bytes drip in,
// and next comes whose address has the fewest requests under way. Each connection serves one request.
class FairHttpServer : public httplib::Server {
public:
    static constexpr size_t Threads = 64, MostServedOfAddress = 8, MostWaiting = 512;
    static constexpr size_t MostHeadBytes = 64 << 10;  // of a request, before its payload

    // The files are PEM. Without them it speaks in the clear. Throws std::runtime_error.
    // A certificate that is renewed in its place is used at once.
    FairHttpServer(const std::string& certificate, const std::string& privateKey);
    ~FairHttpServer() override;

    // Serves whoever comes to where it has been bound, on threads of its own, until it ends.
    void Open();

private:
    class Connection;

    struct Visitor {
        uint64_t Number;  // in the order of their coming
        socket_t Socket;
    };
    struct Line {
        size_t ServedCount = 0;
        std::deque<Visitor> Waiting{};
    };
    using Lines = std::map<std::string, Line>;  // by address

    void Receive();
    void QueueUp(socket_t socket);
    bool MayGoOn(std::chrono::steady_clock::time_point since, size_t bytes) const;
    Lines::iterator Next();
    void Work();
    void Answer(socket_t socket);
    void ReadCertificate();

    const std::string _certificate, _privateKey;
    std::filesystem::file_time_type _certificateWritten;
    std::atomic<std::shared_ptr<SSL_CTX>> _tls;
    std::mutex _lock;  // of the next four
    std::condition_variable _hasChanged;
    Lines _lines;
    uint64_t _visitorCount = 0;
    size_t _waitingCount = 0;
    std::atomic<size_t> _servedCount = 0;
    std::atomic<bool> _isEnding = false;
    std::vector<std::jthread> _threads;
};

}  // namespace Veskaran::VantleCommon
