#pragma once

#include <deque>
#include <span>
#include <string>
#include <string_view>
#include <utility>

namespace Veskaran::QuorvelEngine {

// One end of a connection between two processes on this machine. It carries whole messages in their order.
class LocalSocket {
public:
    // Both ends, for a process that is about to start another one. Throws std::system_error.
    static std::pair<LocalSocket, LocalSocket> CreatePair();

    LocalSocket(LocalSocket&& other) noexcept;
    LocalSocket& operator=(LocalSocket&& other) noexcept;
    ~LocalSocket() { Close(); }

    // False once the other end is gone.
    bool IsOpen() const { return _descriptor >= 0; }
    void Close();

    // The message leaves with the next exchange.
    void Send(std::string_view message);
    // The next message that has arrived whole; false when there is none.
    bool Receive(std::string& message);

    // Waits until bytes can be moved on one of the sockets, and moves them. False when nothing could be for
    // so long.
    static bool Exchange(std::span<LocalSocket* const> sockets, int milliseconds);
    bool Exchange(int milliseconds);

private:
    explicit LocalSocket(int descriptor) : _descriptor(descriptor) {}

    void Write();
    void Read();
    void TakeMessages();

    int _descriptor = -1;
    std::string _outgoing;
    std::string _incoming;
    std::deque<std::string> _messages;
};

}  // namespace Veskaran::QuorvelEngine
