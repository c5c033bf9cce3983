#pragma once

// The library was built with these settings, on which the members of its classes depend.
#define CPPHTTPLIB_OPENSSL_SUPPORT
#define CPPHTTPLIB_ZLIB_SUPPORT
#define CPPHTTPLIB_BROTLI_SUPPORT
#include <httplib.h>

#include <deque>
#include <filesystem>
#include <map>
#include <memory>
#include <thread>
#include <vector>

namespace Veskaran::VantleCommon {

// The library's server, made fit for strangers. A thread turns to a visitor only while it needn't wait for
// him, so whoever dawdles holds up nobody, not even behind his own address. Next comes whose address has the
// fewest requests under way. Each connection serves one request.
class FairHttpServer : public httplib::Server {
public:
    static constexpr size_t Threads = 64, MostServedOfAddress = 8;
    static constexpr size_t MostHeadBytes = 64 << 10;  // of a request, before its payload
    // The memory that all visitors together may take, each with as much as his line itself costs.
    static constexpr size_t MostBytes = 16 << 20, BytesOfLine = 32 << 10;

    // The files are PEM. Without them it speaks in the clear. Throws std::runtime_error.
    // A certificate that is renewed in its place is used at once.
    FairHttpServer(const std::string& certificate, const std::string& privateKey);
    ~FairHttpServer() override;

    // Serves whoever comes to where it has been bound, on threads of its own, until it ends.
    void Open();

private:
    class Visitor;

    // Of one address.
    struct Group {
        size_t ServedCount = 0;
        std::deque<std::unique_ptr<Visitor>> Ready{};    // for the next step
        std::deque<std::unique_ptr<Visitor>> Awaited{};  // who has stirred last comes last

        size_t Bytes() const;
        bool IsGone() const { return ServedCount == 0 && Ready.empty() && Awaited.empty(); }
    };
    using Groups = std::map<std::string, Group>;

    void Receive();
    void CallWhoIsReady();
    void Admit(socket_t socket);
    void MakeRoom();
    Groups::iterator Next();
    void Work();
    void ReadCertificate();

    const std::string _certificate, _privateKey;
    std::filesystem::file_time_type _certificateWritten;
    std::shared_ptr<SSL_CTX> _tls;
    const int _bell;   // rings when somebody is to be awaited
    std::mutex _lock;  // of the next two
    std::condition_variable _hasChanged;
    Groups _groups;
    std::atomic<bool> _isEnding = false;
    std::vector<std::jthread> _threads;
};

}  // namespace Veskaran::VantleCommon
