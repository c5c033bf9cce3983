/*
 * Carries newline-ended lines over a socket that it owns and closes. Receive collects bytes in a
 * buffer until a line is whole, and what follows that line stays there for the next call.
 */
#include "piloting/Wire.h"

#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>
#include <cerrno>

#include "common/text/Base64.h"

namespace Piloting {

Wire::~Wire() { close(_descriptor); }

void Wire::Send(const std::string& line) const {
    const std::string bytes = line + '\n';
    // Without MSG_NOSIGNAL, writing to a closed connection would raise SIGPIPE, which by default
    // ends the process.
    send(_descriptor, bytes.data(), bytes.size(), MSG_NOSIGNAL);
}

std::optional<std::string> Wire::Receive() {
    size_t end = 0;
    while ((end = _received.find('\n')) == _received.npos) {
        char bytes[4096];
        const ssize_t count = read(_descriptor, bytes, sizeof bytes);
        if (count < 0 && errno == EINTR) continue;
        if (count <= 0) return std::nullopt;
        _received.append(bytes, size_t(count));
    }
    std::string line = _received.substr(0, end);
    _received.erase(0, end + 1);
    return line;
}

bool Wire::HasNews(int milliseconds) const {
    pollfd descriptor{_descriptor, POLLIN, 0};
    // The buffer is asked first, since a line that was already read no longer shows up in poll.
    return _received.find('\n') != _received.npos || poll(&descriptor, 1, milliseconds) != 0;
}

std::string Wire::ToWord(std::string_view bytes) {
    return Veskaran::Common::ToBase64({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
}

std::string Wire::FromWord(std::string_view word) {
    const std::vector<uint8_t> bytes = Veskaran::Common::FromBase64(word).value();
    return {bytes.begin(), bytes.end()};
}

}  // namespace Piloting
