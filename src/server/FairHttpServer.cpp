#include "server/FairHttpServer.h"

#include <openssl/err.h>
#include <poll.h>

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

// Waits in short steps, and breaks off when the server says so.
class FairHttpServer::Connection : public httplib::Stream {
public:
    Connection(const FairHttpServer& server, socket_t socket)
        : _server(server), _socket(socket), _tls(nullptr, &SSL_free) {
        fcntl(socket, F_SETFL, fcntl(socket, F_GETFL) | O_NONBLOCK);
        const std::shared_ptr<SSL_CTX> context = server._tls;
        if (!context) return;
        _tls.reset(SSL_new(context.get()));
        SSL_set_fd(_tls.get(), socket);
        Transfer(POLLIN, [this] { return SSL_accept(_tls.get()); });
    }
    ~Connection() override {
        if (_tls && _isOpen) SSL_shutdown(_tls.get());
        shutdown(_socket, SHUT_RDWR);
        close(_socket);
    }

    // The library takes a wish for parts of a file apart by a search that costs fifty times an answer, and
    // most of a thread's stack. Here everybody gets whole files, so it never learns of it.
    void HideRanges() {
        constexpr std::string_view End = "\r\n\r\n", Range = "\nrange:";
        std::string head;
        size_t end = head.npos;
        while (end == head.npos && FillBuffer()) {
            const size_t known = head.size() - std::min(head.size(), End.size());
            head.append(_buffer.begin(), _buffer.end());
            end = head.find(End, known);
        }
        const auto isSame = [](char letter, char wanted) { return std::tolower(uint8_t(letter)) == wanted; };
        const auto last = head.begin() + ptrdiff_t(std::min(end, head.size()));
        for (auto at = head.begin(); (at = std::search(at, last, Range.begin(), Range.end(), isSame)) != last;
             ++at)
            at[1] = '-';
        _buffer.assign(head.begin(), head.end());
        _next = 0;
    }

    bool is_readable() const override { return _isOpen; }
    bool is_writable() const override { return _isOpen; }
    ssize_t read(char* bytes, size_t size) override {
        if (_next == _buffer.size() && !FillBuffer()) return 0;
        size = std::min(size, _buffer.size() - _next);
        std::copy_n(_buffer.data() + _next, size, bytes);
        _next += size;
        return ssize_t(size);
    }
    ssize_t write(const char* bytes, size_t size) override {
        const int part = int(std::min<size_t>(size, 1 << 16));
        return Transfer(POLLOUT, [&]() -> int {
            return _tls ? SSL_write(_tls.get(), bytes, part)
                        : int(send(_socket, bytes, size_t(part), MSG_NOSIGNAL));
        });
    }
    void get_remote_ip_and_port(std::string& ip, int& port) const override {
        std::tie(ip, port) = EndOf(_socket, &getpeername);
    }
    void get_local_ip_and_port(std::string& ip, int& port) const override {
        std::tie(ip, port) = EndOf(_socket, &getsockname);
    }
    socket_t socket() const override { return _socket; }

private:
    // The library would keep a line, or headers, of any length.
    bool FillBuffer() {
        if (_received > _server.payload_max_length_ + MostHeadBytes) _isOpen = false;
        _buffer.resize(4096);
        const int count = Transfer(POLLIN, [this]() -> int {
            return _tls ? SSL_read(_tls.get(), _buffer.data(), int(_buffer.size()))
                        : int(recv(_socket, _buffer.data(), _buffer.size(), 0));
        });
        _buffer.resize(size_t(std::max(count, 0)));
        _received += _buffer.size();
        _next = 0;
        return count > 0;
    }

    // Repeats the step until it needn't wait for the other side. Gives how many bytes went, or -1.
    int Transfer(short direction, auto step) {
        while (_isOpen) {
            ERR_clear_error();
            const int result = step();
            if (result > 0) {
                _transferred += size_t(result);
                return result;
            }
            if (_tls) {
                const int error = SSL_get_error(_tls.get(), result);
                direction = error == SSL_ERROR_WANT_READ    ? POLLIN
                            : error == SSL_ERROR_WANT_WRITE ? POLLOUT
                                                            : 0;
            } else if (result == 0 || (errno != EAGAIN && errno != EINTR)) {
                direction = 0;
            }
            pollfd wait{_socket, direction, 0};
            if (direction != 0) poll(&wait, 1, 100);
            _isOpen = direction != 0 && _server.MayGoOn(_start, _transferred);
        }
        return -1;
    }

    const FairHttpServer& _server;
    const socket_t _socket;
    std::unique_ptr<SSL, void (*)(SSL*)> _tls;
    const Clock::time_point _start = Clock::now();
    size_t _transferred = 0;  // both ways
    size_t _received = 0;
    bool _isOpen = true;
    std::vector<char> _buffer;
    size_t _next = 0;
};

FairHttpServer::FairHttpServer(const std::string& certificate, const std::string& privateKey)
    : _certificate(certificate), _privateKey(privateKey) {
    if (certificate.empty()) return;
    ReadCertificate();
    if (!_tls.load()) throw std::runtime_error("The certificate or its key can't be used");
}

FairHttpServer::~FairHttpServer() {
    {
        const std::lock_guard lock(_lock);
        _isEnding = true;
    }
    _hasChanged.notify_all();
    _threads.clear();
    for (const auto& [address, line] : _lines)
        for (const Visitor& visitor : line.Waiting) close(visitor.Socket);
    close(svr_sock_.exchange(INVALID_SOCKET));
}

void FairHttpServer::Open() {
    ::listen(svr_sock_, SOMAXCONN);  // the library lets only five connections wait
    _threads.emplace_back([this] { Receive(); });
    for (size_t i = 0; i < Threads; ++i) _threads.emplace_back([this] { Work(); });
}

// The library would close for good once the system is short of memory or files for a moment.
void FairHttpServer::Receive() {
    const socket_t door = svr_sock_;
    fcntl(door, F_SETFL, fcntl(door, F_GETFL) | O_NONBLOCK);
    while (!_isEnding) {
        pollfd wait{door, POLLIN, 0};
        if (poll(&wait, 1, 100) <= 0) continue;
        const socket_t visitor = accept(door, nullptr, nullptr);
        if (visitor != INVALID_SOCKET)
            QueueUp(visitor);
        else
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

// One lasts for some months, and then another takes its place. Until its key is there too, the former serves.
void FairHttpServer::ReadCertificate() {
    std::error_code isntThere;
    const auto written = std::filesystem::last_write_time(_certificate, isntThere);
    if (written == _certificateWritten) return;
    const std::shared_ptr<SSL_CTX> tls(SSL_CTX_new(TLS_server_method()), &SSL_CTX_free);
    SSL_CTX_set_min_proto_version(tls.get(), TLS1_2_VERSION);
    // What has been sent may be sent again from another place in memory.
    SSL_CTX_set_mode(tls.get(), SSL_MODE_ENABLE_PARTIAL_WRITE | SSL_MODE_ACCEPT_MOVING_WRITE_BUFFER);
    if (SSL_CTX_use_certificate_chain_file(tls.get(), _certificate.c_str()) != 1 ||
        SSL_CTX_use_PrivateKey_file(tls.get(), _privateKey.c_str(), SSL_FILETYPE_PEM) != 1)
        return;
    _tls = tls;
    _certificateWritten = written;
}

// When the hall is full, the longest line loses its last.
void FairHttpServer::QueueUp(socket_t socket) {
    if (!_certificate.empty()) ReadCertificate();
    const std::lock_guard lock(_lock);
    _lines[EndOf(socket, &getpeername).first].Waiting.push_back({++_visitorCount, socket});
    if (++_waitingCount > MostWaiting) {
        const auto longest = std::ranges::max_element(
            _lines, {}, [](const auto& entry) { return entry.second.Waiting.size(); });
        close(longest->second.Waiting.back().Socket);
        longest->second.Waiting.pop_back();
        --_waitingCount;
    }
    _hasChanged.notify_one();
}

// A slow line gets more time for more bytes, but little patience while all threads are taken.
bool FairHttpServer::MayGoOn(Clock::time_point since, size_t bytes) const {
    constexpr size_t SlowestBytesPerSecond = 16'000;
    const int patience = _servedCount == Threads ? 2 : 10;
    return !_isEnding &&
           Clock::now() - since < std::chrono::seconds(patience + bytes / SlowestBytesPerSecond);
}

FairHttpServer::Lines::iterator FairHttpServer::Next() {
    auto next = _lines.end();
    for (auto line = _lines.begin(); line != _lines.end(); ++line) {
        const auto& [served, waiting] = line->second;
        if (waiting.empty() || served >= MostServedOfAddress) continue;
        if (next == _lines.end() ||
            std::pair(served, waiting.front().Number) <
                std::pair(next->second.ServedCount, next->second.Waiting.front().Number))
            next = line;
    }
    return next;
}

void FairHttpServer::Work() {
    std::unique_lock lock(_lock);
    for (;;) {
        Lines::iterator line;
        _hasChanged.wait(lock, [&] { return _isEnding || (line = Next()) != _lines.end(); });
        if (_isEnding) return;
        const socket_t socket = line->second.Waiting.front().Socket;
        line->second.Waiting.pop_front();
        --_waitingCount;
        ++line->second.ServedCount;
        ++_servedCount;
        lock.unlock();
        Answer(socket);
        lock.lock();
        --_servedCount;
        if (--line->second.ServedCount == 0 && line->second.Waiting.empty()) _lines.erase(line);
        _hasChanged.notify_one();
    }
}

// Nothing is compressed: the library would take fifty times as long as for the answer itself.
void FairHttpServer::Answer(socket_t socket) {
    Connection connection(*this, socket);
    connection.HideRanges();
    bool isClosed = false;
    if (connection.is_readable())
        process_request(connection, true, isClosed,
                        [](httplib::Request& request) { request.headers.erase("Accept-Encoding"); });
}

}  // namespace Veskaran::VantleCommon
