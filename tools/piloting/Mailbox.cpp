#include "piloting/Mailbox.h"

#include <algorithm>

#include "common/text/Format.h"

namespace Piloting {

using namespace Veskaran::VantleCommon;
using Veskaran::Common::Format;

namespace {

// In seconds. The server and the game notice a silence, and then give each other up.
constexpr float NoticeableSilence = 4.5f, LongestSilence = 30;

}  // namespace

class Mailbox::Line {
public:
    using Event = RoomLink::Event;

    std::vector<std::string> Outgoing;
    std::deque<Event> Incoming;
    bool IsGivenUp = false;
    // The game's place on the server. No room while it is outside.
    std::string Room;
    ActorNumber Actor = 0;

    explicit Line(std::unique_ptr<RoomLink> server) : _server(std::move(server)) {
        while (_arrived.empty()) Listen(WaitMilliseconds);
        Collect();
    }

    void Post() {
        if (Outgoing.empty()) return;
        for (const std::string& request : std::exchange(Outgoing, {})) _server->Send(request);
        _isIntroduced = true;
        CatchUp();
    }

    void Collect() {
        CatchUp();
        for (Event& event : std::exchange(_arrived, {})) Incoming.push_back(std::move(event));
    }

    void Listen(int milliseconds) {
        _server->Flush();
        if (milliseconds > 0) _server->Wait(milliseconds);
        while (std::optional<Event> event = _server->Poll()) {
            _isLost |= event->Type != Event::Kind::Packet && event->Type != Event::Kind::Connected;
            const std::optional<RoomNotice> notice = DecodeNotice(event->Bytes);
            if (notice) Follow(*notice);
            if (notice && IsEcho(*notice))
                _awaitsEcho = false;
            else if (!notice || !TellsSilence(*notice))
                _arrived.push_back(std::move(*event));
        }
    }

private:
    static constexpr int WaitMilliseconds = 5;

    // The server answers in the order in which it is asked, and refuses a room without a name.
    void CatchUp() {
        if (!_isIntroduced || _isLost) return;
        _awaitsEcho = _server->Send(EncodeRequest(EnterRequest{RoomEntry::JoinOrCreate}));
        while (_awaitsEcho && !_isLost) Listen(WaitMilliseconds);
    }

    void Follow(const RoomNotice& notice) {
        if (const auto* joined = std::get_if<JoinedNotice>(&notice)) {
            Room = joined->Room.Name;
            Actor = joined->Actor;
        }
        if (std::holds_alternative<LeftNotice>(notice)) Room.clear();
    }

    bool IsEcho(const RoomNotice& notice) const {
        const auto* failure = _awaitsEcho ? std::get_if<EnterFailedNotice>(&notice) : nullptr;
        return failure && failure->Entry == RoomEntry::JoinOrCreate && failure->Code == RoomError::Refused;
    }

    // How long a pilot is busy differs from run to run. Of the silences that a script asks for, the pilots
    // tell each other.
    static bool TellsSilence(const RoomNotice& notice) {
        const auto* news = std::get_if<EventNotice>(&notice);
        return news && news->Code == EventNotice::SilenceCode;
    }

    std::unique_ptr<RoomLink> _server;
    std::vector<Event> _arrived;
    bool _isIntroduced = false, _awaitsEcho = false, _isLost = false;
};

class Mailbox::GameEnd : public RoomLink {
public:
    GameEnd(const Mailbox& mailbox, Line& line) : _mailbox(mailbox), _line(line) {}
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

Mailbox::Mailbox() {
    RoomLink::Interpose([this](std::unique_ptr<RoomLink> server) {
        return std::make_unique<GameEnd>(*this, _lines.emplace_back(std::move(server)));
    });
}

Mailbox::~Mailbox() { RoomLink::Interpose(nullptr); }

bool Mailbox::HasMail() const {
    return std::ranges::any_of(_lines, [this](const Line& line) {
        return line.IsGivenUp || (!IsSilent() && !line.Outgoing.empty());
    });
}

void Mailbox::Post() {
    for (Line& line : _lines)
        if (!IsSilent()) line.Post();
    _lines.remove_if([](const Line& line) { return line.IsGivenUp; });
    if (_lines.empty()) Silence(0);
}

void Mailbox::Collect() {
    for (Line& line : _lines)
        if (!IsSilent()) line.Collect();
}

void Mailbox::KeepAlive() {
    for (Line& line : _lines) line.Listen(0);
}

// The others have read of a silence before the server gives anybody up.
void Mailbox::Cut() {
    constexpr float LastSeconds = 1.5f;
    _silence = LongestSilence - LastSeconds;
    _silenceEnd = LongestSilence + LastSeconds;
}

void Mailbox::LoseServer() {
    for (Line& line : _lines) line.Incoming.push_back({RoomLink::Event::Kind::TimedOut, 0, {}});
}

void Mailbox::Silence(float seconds) {
    _silence = 0;
    _silenceEnd = seconds;
}

void Mailbox::PassTime(float seconds) {
    if (!IsSilent()) return;
    _silence += seconds;
    if (_silence > LongestSilence) LoseServer();
    if (_silence > _silenceEnd) Silence(0);
}

std::optional<int> Mailbox::SecondsOfSilenceLeft() const {
    return _silence > NoticeableSilence ? std::optional(int(LongestSilence - _silence)) : std::nullopt;
}

std::vector<std::string> Mailbox::TakeNewsOfSilence() {
    std::vector<std::string> news;
    const std::optional<int> left = SecondsOfSilenceLeft();
    if (std::exchange(_isSilenceTold, left.has_value()) == left.has_value()) return news;
    for (const Line& line : _lines)
        if (!line.Room.empty())
            news.push_back(Format("{0} {1} {2}", line.Actor, left.value_or(0), line.Room));
    return news;
}

void Mailbox::HearOfSilence(int actor, int secondsLeft, const std::string& room) {
    const std::string bytes = EncodeNotice(EventNotice{ActorNumber(actor), EventNotice::SilenceCode,
                                                       secondsLeft > 0 ? std::to_string(secondsLeft) : ""});
    for (Line& line : _lines)
        if (!IsSilent() && line.Room == room && line.Actor != ActorNumber(actor))
            line.Incoming.push_back({RoomLink::Event::Kind::Packet, 0, bytes});
}

}  // namespace Piloting
