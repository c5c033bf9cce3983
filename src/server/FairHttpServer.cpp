#include "server/FairHttpServer.h"

#include <openssl/err.h>
#include <poll.h>
#include <sys/eventfd.h>

#include <algorithm>

namespace Veskaran::VantleCommon {

namespace {

using Clock = std::chrono::steady_clock;

std::pair<std::string, int> EndOf(socket_t socket, int (*ask)(int, sockaddr*, socklen_t*)) {
    sockaddr_storage address{};
    socklen_t length = sizeof address;
    char host[NI_MAXHOST] = "", port[NI_MAXSERV] = "0";
    if (ask(socket, reinterpret_cast<sockaddr*>(&address), &length) == 0)
        getnameinfo(reinterpret_cast<sockaddr*>(&address), length, host, sizeof host, port, sizeof port,
                    NI_NUMERICHOST | NI_NUMERICSERV);
    return {host, std::atoi(port)};
}

}  // namespace

// Somebody's connection. The library reads the request once it is whole, and its answer is kept until the
// visitor has taken it.
class FairHttpServer::Visitor : public httplib::Stream {
public:
    Visitor(FairHttpServer& server, socket_t socket)
        : _server(server),
          _socket(socket),
          _remoteEnd(EndOf(socket, &getpeername)),
          _tls(server._tls ? SSL_new(server._tls.get()) : nullptr, &SSL_free) {
        fcntl(socket, F_SETFL, fcntl(socket, F_GETFL) | O_NONBLOCK);
        if (_tls) SSL_set_fd(_tls.get(), socket);
    }
    ~Visitor() override {
        // Otherwise the system would keep what the visitor hasn't taken, for minutes.
        const linger nothing{1, 0};
        if (_step < std::size(Steps)) setsockopt(_socket, SOL_SOCKET, SO_LINGER, &nothing, sizeof nothing);
        close(_socket);
    }

    const std::string& Address() const { return _remoteEnd.first; }
    Clock::time_point Start() const { return _start; }
    Clock::time_point LastStep() const { return _lastStep; }
    // With what the system still keeps for the visitor.
    size_t Bytes() const { return BytesOfLine + _transferred + _answer.size() - _sent; }
    bool IsReady = false;  // for a step that was awaited
    // The step that the visitor has to take next, as poll names it. Nothing once he can go.
    short AwaitedStep() const { return _awaited; }
    // A visitor has as long as the game itself waits for an answer. A slow line gets more time for more
    // bytes.
    bool IsLate() const {
        constexpr size_t Patience = 15, SlowestBytesPerSecond = 16'000;
        return Clock::now() - _start > std::chrono::seconds(Patience + _transferred / SlowestBytesPerSecond);
    }

    // Takes all steps that needn't wait for the visitor.
    void GoOn() {
        while (_step < std::size(Steps)) {
            const auto step = Steps[_step];
            if (!(this->*step)()) break;
            ++_step;
        }
        if (_step == std::size(Steps)) _awaited = 0;
        _lastStep = Clock::now();
    }

    bool is_readable() const override { return true; }
    bool is_writable() const override { return true; }
    ssize_t read(char* bytes, size_t size) override {
        const size_t count = _request.copy(bytes, size, _read);
        _read += count;
        return ssize_t(count);
    }
    ssize_t write(const char* bytes, size_t size) override {
        _answer.append(bytes, size);
        return ssize_t(size);
    }
    void get_remote_ip_and_port(std::string& ip, int& port) const override {
        std::tie(ip, port) = _remoteEnd;
    }
    void get_local_ip_and_port(std::string& ip, int& port) const override {
        std::tie(ip, port) = EndOf(_socket, &getsockname);
    }
    socket_t socket() const override { return _socket; }

private:
    // Each step tells whether it is done.
    bool Greet() {
        return !_tls || Transfer(POLLIN, [this] { return SSL_accept(_tls.get()); }) > 0;
    }
    bool Listen() {
        while (!IsWhole()) {
            char part[16 << 10];
            const size_t count = Transfer(POLLIN, [&]() -> int {
                return _tls ? SSL_read(_tls.get(), part, sizeof part)
                            : int(recv(_socket, part, sizeof part, 0));
            });
            // The library would keep a line, or headers, of any length.
            const bool isTooLong = _request.size() + count > MostHeadBytes + _server.payload_max_length_;
            if (isTooLong) _awaited = 0;
            if (isTooLong || count == 0) return false;
            _request.append(part, count);
        }
        return true;
    }
    // Nothing is compressed: the library would take fifty times as long as for the answer itself.
    bool WorkOutAnswer() {
        bool isClosed = false;
        _server.process_request(*this, true, isClosed,
                                [](httplib::Request& request) { request.headers.erase("Accept-Encoding"); });
        std::string().swap(_request);
        return true;
    }
    bool Answer() {
        while (_sent < _answer.size()) {
            const size_t count = Transfer(POLLOUT, [&]() -> int {
                const int size = int(std::min<size_t>(_answer.size() - _sent, 1 << 16));
                return _tls ? SSL_write(_tls.get(), _answer.data() + _sent, size)
                            : int(send(_socket, _answer.data() + _sent, size_t(size), MSG_NOSIGNAL));
            });
            if (count == 0) return false;
            _sent += count;
        }
        std::string().swap(_answer);  // which alone frees the memory
        _sent = 0;
        if (_tls) SSL_shutdown(_tls.get());
        shutdown(_socket, SHUT_WR);
        return true;
    }
    // Is done once the visitor has taken all, and closes too.
    bool Part() {
        char rest[16 << 10];
        const ssize_t count = recv(_socket, rest, sizeof rest, 0);
        _awaited = POLLIN;
        return count == 0 || (count < 0 && errno != EAGAIN && errno != EINTR);
    }
    static constexpr bool (Visitor::*Steps[])() = {&Visitor::Greet, &Visitor::Listen, &Visitor::WorkOutAnswer,
                                                   &Visitor::Answer, &Visitor::Part};

    // Returns how many bytes went. After 0, the visitor is awaited, or can go.
    size_t Transfer(short direction, auto step) {
        ERR_clear_error();
        const int result = step();
        _awaited = direction;
        if (result > 0) {
            _transferred += size_t(result);
            return size_t(result);
        }
        if (_tls) {
            const int error = SSL_get_error(_tls.get(), result);
            _awaited = error == SSL_ERROR_WANT_READ ? POLLIN : error == SSL_ERROR_WANT_WRITE ? POLLOUT : 0;
        } else if (result == 0 || (errno != EAGAIN && errno != EINTR)) {
            _awaited = 0;
        }
        return 0;
    }

    // Whether the request is. One that doesn't tell the length of its payload is refused, so nobody waits for
    // the payload.
    bool IsWhole() {
        constexpr std::string_view End = "\r\n\r\n", Length = "\ncontent-length:";
        if (_headSize == 0) {
            const size_t end = _request.find(End, _searched);
            _searched = _request.size() - std::min(_request.size(), End.size());
            if (end == _request.npos) return false;
            _headSize = end + End.size();
            HideRanges();
            const size_t length = FindInHead(Length, 0);
            if (length < _headSize)
                _payloadSize = std::strtoull(_request.c_str() + length + Length.size(), nullptr, 10);
        }
        return _request.size() - _headSize >= _payloadSize;
    }

    // Renames the header that asks for parts of a file. The library takes it apart by a search that costs
    // fifty times an answer, and most of a thread's stack, and here everybody gets whole files.
    void HideRanges() {
        for (size_t at = 0; (at = FindInHead("\nrange:", at)) < _headSize; ++at) _request[at + 1] = '-';
    }

    // The place of these small letters in the head, in whatever case it has them, or else the head's size.
    size_t FindInHead(std::string_view letters, size_t from) const {
        const auto isSame = [](char letter, char wanted) { return std::tolower(uint8_t(letter)) == wanted; };
        const auto begin = _request.begin(), end = begin + ptrdiff_t(_headSize);
        return size_t(std::search(begin + ptrdiff_t(from), end, letters.begin(), letters.end(), isSame) -
                      begin);
    }

    FairHttpServer& _server;
    const socket_t _socket;
    const std::pair<std::string, int> _remoteEnd;
    const std::unique_ptr<SSL, void (*)(SSL*)> _tls;
    const Clock::time_point _start = Clock::now();
    Clock::time_point _lastStep = _start;
    short _awaited = POLLIN;
    size_t _step = 0;
    size_t _transferred = 0;  // both ways
    std::string _request, _answer;
    size_t _searched = 0, _headSize = 0, _payloadSize = 0, _read = 0, _sent = 0;
};

size_t FairHttpServer::Group::Bytes() const {
    size_t bytes = 0;
    for (const auto& visitor : Ready) bytes += visitor->Bytes();
    for (const auto& visitor : Awaited) bytes += visitor->Bytes();
    return bytes;
}

FairHttpServer::FairHttpServer(const std::string& certificate, const std::string& privateKey)
    : _certificate(certificate), _privateKey(privateKey), _bell(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)) {
    if (certificate.empty()) return;
    ReadCertificate();
    if (!_tls) throw std::runtime_error("The certificate or its key can't be used");
}

FairHttpServer::~FairHttpServer() {
    {
        const std::lock_guard lock(_lock);
        _isEnding = true;
    }
    _hasChanged.notify_all();
    _threads.clear();
    close(_bell);
    close(svr_sock_.exchange(INVALID_SOCKET));
}

void FairHttpServer::Open() {
    ::listen(svr_sock_, SOMAXCONN);  // the library lets only five connections wait
    _threads.emplace_back([this] { Receive(); });
    for (size_t i = 0; i < Threads; ++i) _threads.emplace_back([this] { Work(); });
}

// Lets visitors in. The library's own loop would end for good once the system is short of memory or files for
// a moment.
void FairHttpServer::Receive() {
    const socket_t door = svr_sock_;
    fcntl(door, F_SETFL, fcntl(door, F_GETFL) | O_NONBLOCK);
    while (!_isEnding) {
        std::vector<pollfd> watched{{door, POLLIN, 0}, {_bell, POLLIN, 0}};
        std::vector<Visitor*> visitors;
        {
            const std::lock_guard lock(_lock);
            for (const auto& [address, group] : _groups)
                for (const auto& visitor : group.Awaited) {
                    visitors.push_back(visitor.get());
                    watched.push_back({visitor->socket(), visitor->AwaitedStep(), 0});
                }
        }
        poll(watched.data(), watched.size(), 100);
        eventfd_t count = 0;
        eventfd_read(_bell, &count);
        for (size_t i = 0; i < visitors.size(); ++i) visitors[i]->IsReady = watched[i + 2].revents != 0;
        CallWhoIsReady();
        if (watched[0].revents == 0) continue;
        const socket_t visitor = accept(door, nullptr, nullptr);
        if (visitor != INVALID_SOCKET)
            Admit(visitor);
        else
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

void FairHttpServer::CallWhoIsReady() {
    const std::lock_guard lock(_lock);
    for (auto& [address, group] : _groups) {
        for (auto& visitor : group.Awaited) {
            if (visitor->IsLate()) {
                visitor.reset();
            } else if (visitor->IsReady) {
                visitor->IsReady = false;
                group.Ready.push_back(std::move(visitor));
                _hasChanged.notify_one();
            }
        }
        std::erase(group.Awaited, nullptr);
    }
    std::erase_if(_groups, [](const auto& entry) { return entry.second.IsGone(); });
}

// A certificate lasts for some months, and then another takes its place. Until its key is there too, the
// former one serves.
void FairHttpServer::ReadCertificate() {
    std::error_code isntThere;
    const auto written = std::filesystem::last_write_time(_certificate, isntThere);
    if (written == _certificateWritten) return;
    const std::shared_ptr<SSL_CTX> tls(SSL_CTX_new(TLS_server_method()), &SSL_CTX_free);
    SSL_CTX_set_min_proto_version(tls.get(), TLS1_2_VERSION);
    // A write that is tried again may come from another place in memory.
    SSL_CTX_set_mode(tls.get(), SSL_MODE_ENABLE_PARTIAL_WRITE | SSL_MODE_ACCEPT_MOVING_WRITE_BUFFER);
    // A read ends with each record. Otherwise a visitor who changes his keys without end would keep the
    // thread.
    SSL_CTX_clear_mode(tls.get(), SSL_MODE_AUTO_RETRY);
    if (SSL_CTX_use_certificate_chain_file(tls.get(), _certificate.c_str()) != 1 ||
        SSL_CTX_use_PrivateKey_file(tls.get(), _privateKey.c_str(), SSL_FILETYPE_PEM) != 1)
        return;
    _tls = tls;
    _certificateWritten = written;
}

void FairHttpServer::Admit(socket_t socket) {
    if (!_certificate.empty()) ReadCertificate();
    auto visitor = std::make_unique<Visitor>(*this, socket);
    const std::lock_guard lock(_lock);
    _groups[visitor->Address()].Awaited.push_back(std::move(visitor));
    MakeRoom();
}

// When all visitors take more than MostBytes, the address that takes most of it loses the visitor who hasn't
// stirred for longest. Its honest visitors are soon through.
void FairHttpServer::MakeRoom() {
    size_t bytes = 0;
    for (const auto& [address, group] : _groups) bytes += group.Bytes();
    while (bytes > MostBytes) {
        const auto bytesOf = [](const auto& entry) { return entry.second.Bytes(); };
        const auto largest = std::ranges::max_element(_groups, {}, bytesOf);
        bytes -= bytesOf(*largest);
        auto& [served, ready, awaited] = largest->second;
        const bool isReadyNext =
            awaited.empty() || (!ready.empty() && ready.front()->LastStep() < awaited.front()->LastStep());
        (isReadyNext ? ready : awaited).pop_front();
        bytes += bytesOf(*largest);
    }
}

FairHttpServer::Groups::iterator FairHttpServer::Next() {
    auto next = _groups.end();
    const auto rank = [](const Group& group) {
        return std::pair(group.ServedCount, group.Ready.front()->Start());
    };
    for (auto group = _groups.begin(); group != _groups.end(); ++group) {
        if (group->second.Ready.empty() || group->second.ServedCount >= MostServedOfAddress) continue;
        if (next == _groups.end() || rank(group->second) < rank(next->second)) next = group;
    }
    return next;
}

void FairHttpServer::Work() {
    std::unique_lock lock(_lock);
    for (;;) {
        Groups::iterator group;
        _hasChanged.wait(lock, [&] { return _isEnding || (group = Next()) != _groups.end(); });
        if (_isEnding) return;
        std::unique_ptr<Visitor> visitor = std::move(group->second.Ready.front());
        group->second.Ready.pop_front();
        ++group->second.ServedCount;
        lock.unlock();
        visitor->GoOn();
        if (visitor->AwaitedStep() == 0) visitor.reset();
        lock.lock();
        --group->second.ServedCount;
        if (visitor) {
            group->second.Awaited.push_back(std::move(visitor));
            eventfd_write(_bell, 1);
        }
        _hasChanged.notify_one();
    }
}

}  // namespace Veskaran::VantleCommon
