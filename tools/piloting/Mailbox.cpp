/*
 * Stands in for the game's connection to the rooms, and passes its traffic through the conductor.
 * Requests wait in Outgoing until Post, and answers wait in Heard until Collect moves them to
 * Incoming, where the game polls them. A silence holds back both directions while its clock runs
 * in PassTime.
 */
#include "piloting/Mailbox.h"

#include "common/text/Format.h"
#include "piloting/Wire.h"

namespace Piloting {

using namespace Veskaran::VantleCommon;
using Veskaran::Common::Format;

namespace {

// In seconds. The server and the game notice a silence, and then give each other up.
constexpr float NoticeableSilence = 4.5f, LongestSilence = 30;

}  // namespace

struct Mailbox::Line {
    int Link = 0;
    std::vector<std::string> Outgoing{};
    // The first Poll thus reports a connection, without any answer from the rooms.
    std::deque<RoomLink::Event> Heard{}, Incoming{{RoomLink::Event::Kind::Connected, 0, {}}};
    bool IsGivenUp = false;
};

class Mailbox::GameEnd : public RoomLink {
public:
    GameEnd(const Mailbox& mailbox, Line& line) : _mailbox(mailbox), _line(line) {}
    // Only marks the line, which Post still needs for sending "leave" before it removes it.
    ~GameEnd() override { _line.IsGivenUp = true; }

    bool Send(std::string_view request) override {
        _line.Outgoing.emplace_back(request);
        return true;
    }
    std::optional<Event> Poll() override {
        if (_line.Incoming.empty()) return std::nullopt;
        Event event = std::move(_line.Incoming.front());
        _line.Incoming.pop_front();
        return event;
    }
    std::optional<int> SecondsOfSilenceLeft() const override { return _mailbox.SecondsOfSilenceLeft(); }

private:
    const Mailbox& _mailbox;
    Line& _line;
};

Mailbox::Mailbox(int firstLink) : _nextLink(firstLink) {
    RoomLink::Interpose(
        [this] { return std::make_unique<GameEnd>(*this, _lines.emplace_back(Line{_nextLink++})); });
}

// The interposed function holds this mailbox's address, so it mustn't outlive it.
Mailbox::~Mailbox() { RoomLink::Interpose(nullptr); }

void Mailbox::Post(const Wire& conductor) {
    // Goes ahead of any "leave", because the conductor judges by it why a link has ended.
    if (const auto left = SecondsOfSilenceLeft()) conductor.Send(Format("silent {0}", *left));
    for (Line& line : _lines) {
        // During a silence the requests stay queued, and go out in the first Post after it unless
        // the line was given up.
        if (!IsSilent())
            for (const std::string& request : std::exchange(line.Outgoing, {}))
                conductor.Send(Format("say {0} {1}", line.Link, Wire::ToWord(request)));
        if (line.IsGivenUp) conductor.Send(Format("leave {0}", line.Link));
    }
    const bool hasGivenUp = _lines.remove_if([](const Line& line) { return line.IsGivenUp; }) > 0;
    // Once the last line is given up the silence ends too, so a new connection isn't held back by
    // it.
    if (hasGivenUp && _lines.empty()) Silence(0);
}

void Mailbox::Hear(int link, RoomLink::Event event) {
    // Link numbers are unique, so at most one line takes the event. One for a line that is already
    // gone is dropped.
    for (Line& line : _lines)
        if (line.Link == link) line.Heard.push_back(std::move(event));
}

void Mailbox::Collect() {
    for (Line& line : _lines)
        if (!IsSilent())
            for (RoomLink::Event& event : std::exchange(line.Heard, {}))
                line.Incoming.push_back(std::move(event));
}

// The others have read of a silence before the server gives anybody up.
void Mailbox::Cut() {
    constexpr float LastSeconds = 1.5f;
    // The clock starts at 28.5 seconds, already past the noticeable 4.5. The lines time out about
    // 1.5 seconds later, and the silence ends at about 31.5.
    _silence = LongestSilence - LastSeconds;
    _silenceEnd = LongestSilence + LastSeconds;
}

void Mailbox::Silence(float seconds) {
    _silence = 0;
    _silenceEnd = seconds;
}

void Mailbox::PassTime(float seconds) {
    if (!IsSilent()) return;
    _silence += seconds;
    if (_silence > LongestSilence)
        for (Line& line : _lines) line.Incoming.push_back({RoomLink::Event::Kind::TimedOut, 0, {}});
    if (_silence > _silenceEnd) Silence(0);
}

std::optional<int> Mailbox::SecondsOfSilenceLeft() const {
    // Whole seconds, rounded down: after 12.5 seconds of silence 17 are left. Up to 4.5 seconds
    // there is no value, and nobody is told.
    return _silence > NoticeableSilence ? std::optional(int(LongestSilence - _silence)) : std::nullopt;
}

}  // namespace Piloting
