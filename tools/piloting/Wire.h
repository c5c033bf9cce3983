#pragma once

#include <optional>
#include <string>

namespace Piloting {

// One end of a connection to another process, which carries lines.
class Wire {
public:
    explicit Wire(int descriptor) : _descriptor(descriptor) {}
    Wire(const Wire&) = delete;
    Wire& operator=(const Wire&) = delete;
    ~Wire();

    // To one who has gone it says nothing.
    void Send(const std::string& line) const;
    // Waits for it. Nothing when the other end has closed.
    std::optional<std::string> Receive();
    // Whether there is something to receive within that time, if only the end.
    bool HasNews(int milliseconds) const;

    // Any bytes as a word of a line, and back.
    static std::string ToWord(std::string_view bytes);
    static std::string FromWord(std::string_view word);

private:
    int _descriptor;
    std::string _received;
};

}  // namespace Piloting
