/*
 * Sends whole messages over a Unix stream socket that never blocks. Send and Receive only touch
 * queues in memory; Exchange waits with poll and moves the bytes through Write and Read. As a
 * stream has no message borders, each message goes behind its length, in the machine's own byte
 * order, which both ends share.
 */
#include "net/LocalSocket.h"

#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <cstdint>
#include <cstring>
#include <system_error>
#include <vector>

namespace Veskaran::QuorvelEngine {

namespace {

// Far more than the longest message of a match.
constexpr uint32_t MaxMessageLength = 1 << 24;

bool IsOnlyDelayed() { return errno == EAGAIN || errno == EWOULDBLOCK || errno == EINTR; }

}  // namespace

std::pair<LocalSocket, LocalSocket> LocalSocket::CreatePair() {
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0, ends) != 0)
        throw std::system_error(errno, std::generic_category(), "socketpair");
    return {LocalSocket(ends[0]), LocalSocket(ends[1])};
}

LocalSocket::LocalSocket(LocalSocket&& other) noexcept
    : _descriptor(std::exchange(other._descriptor, -1)),
      _outgoing(std::move(other._outgoing)),
      _incoming(std::move(other._incoming)),
      _messages(std::move(other._messages)) {}

// The old descriptor and buffers pass to the other socket instead of being closed here.
LocalSocket& LocalSocket::operator=(LocalSocket&& other) noexcept {
    std::swap(_descriptor, other._descriptor);
    std::swap(_outgoing, other._outgoing);
    std::swap(_incoming, other._incoming);
    std::swap(_messages, other._messages);
    return *this;
}

void LocalSocket::Close() {
    // The descriptor is set to -1 before closing, so a second call does nothing. Messages already
    // received can still be taken.
    if (IsOpen()) close(std::exchange(_descriptor, -1));
}

void LocalSocket::Send(std::string_view message) {
    const auto length = uint32_t(message.size());
    // "abc" is queued as seven bytes: four for the length 3, then the text.
    _outgoing.append(reinterpret_cast<const char*>(&length), sizeof length).append(message);
}

bool LocalSocket::Receive(std::string& message) {
    if (_messages.empty()) return false;
    message = std::move(_messages.front());
    _messages.pop_front();
    return true;
}

bool LocalSocket::Exchange(std::span<LocalSocket* const> sockets, int milliseconds) {
    std::vector<pollfd> polls;
    // POLLOUT is asked for only with something to send; a socket is writable most of the time, and
    // poll would return at once instead of waiting.
    for (const LocalSocket* socket : sockets)
        polls.push_back(
            {socket->_descriptor, short(socket->_outgoing.empty() ? POLLIN : POLLIN | POLLOUT), 0});
    // With -1 this waits without limit, but a signal can still end it early with false, so callers
    // check their condition again.
    if (poll(polls.data(), polls.size(), milliseconds) <= 0) return false;
    for (size_t i = 0; i < polls.size(); ++i) {
        // Writing comes first, because Read may close the socket.
        if (polls[i].revents & POLLOUT) sockets[i]->Write();
        if (polls[i].revents & (POLLIN | POLLHUP | POLLERR)) sockets[i]->Read();
    }
    return true;
}

bool LocalSocket::Exchange(int milliseconds) {
    LocalSocket* const self = this;
    return Exchange({&self, 1}, milliseconds);
}

void LocalSocket::Write() {
    // MSG_NOSIGNAL turns a vanished peer into an error instead of a SIGPIPE, which would by
    // default end the process. A partial send leaves the rest queued for the next Exchange.
    const ssize_t count = send(_descriptor, _outgoing.data(), _outgoing.size(), MSG_NOSIGNAL);
    if (count > 0)
        _outgoing.erase(0, size_t(count));
    else if (!IsOnlyDelayed())
        _outgoing.clear();  // the other end is gone; what it sent before can still be read
}

void LocalSocket::Read() {
    char buffer[65536];
    if (!IsOpen()) return;
    // Zero means that the other end has closed. If more than one buffer is waiting, the next poll
    // reports the socket again.
    const ssize_t count = recv(_descriptor, buffer, sizeof buffer, 0);
    if (count > 0) {
        _incoming.append(buffer, size_t(count));
        TakeMessages();
    } else if (count == 0 || !IsOnlyDelayed()) {
        Close();
    }
}

void LocalSocket::TakeMessages() {
    size_t start = 0;
    uint32_t length;
    while (_incoming.size() - start >= sizeof length) {
        std::memcpy(&length, _incoming.data() + start, sizeof length);
        // After a length that can't be right, the next border in the stream can't be found, so the
        // connection ends.
        if (length > MaxMessageLength) return Close();
        // With ten bytes that hold "abc" and three bytes more, the first seven become a message
        // and the last three wait for the next Read.
        if (_incoming.size() - start - sizeof length < length) break;
        _messages.push_back(_incoming.substr(start + sizeof length, length));
        start += sizeof length + length;
    }
    _incoming.erase(0, start);
}

}  // namespace Veskaran::QuorvelEngine
