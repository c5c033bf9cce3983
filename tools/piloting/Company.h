#pragma once

#include <map>
#include <optional>
#include <string>

#include "common/messaging/MessageRegister.h"
#include "piloting/Mailbox.h"
#include "piloting/StateLog.h"

namespace Veskaran::QuorvelEngine {
class NetworkGameEvent;
}

namespace Piloting {

class Wire;

// What one of several pilots knows of the others. It keeps step with them, and has the conductor compare what
// happens in a match that they share.
class Company {
public:
    Company(int number, Wire& conductor);

    // From 1.
    int Number() const { return _number; }
    // After each frame. False when the flight is over for all.
    bool KeepStep();

    void Tell(const std::string& name, const std::string& text) const;
    // Null while nobody has told it.
    const std::string* Told(const std::string& name) const;
    void AskToMeet();
    void CutLine() { _mailbox.Cut(); }
    void SilenceLine(float seconds) { _mailbox.Silence(seconds); }
    bool HasMet() const { return _hasMet; }
    // The next of those that are typed for all. False when there are no more.
    bool ReadStep(std::string& line);

private:
    void Report();
    void OnFinishedEvent(const Veskaran::QuorvelEngine::NetworkGameEvent* event);

    int _number;
    Wire& _conductor;
    Mailbox _mailbox;
    std::optional<StateLog> _stateLog;
    int _frames = 0;
    bool _hasMet = false;
    std::map<std::string, std::string> _told;
    std::map<std::string, int> _eventsOfMatch;
    std::vector<std::string> _reports;
    Veskaran::Common::MessageRegister _messages;
};

}  // namespace Piloting
