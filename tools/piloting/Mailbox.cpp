#include "piloting/Mailbox.h"

#include <algorithm>

namespace Piloting {

using namespace Veskaran::VantleCommon;

namespace {

constexpr float LongestSilence = 30;  // in seconds; then the game gives the server up

}  // namespace

class Mailbox::Line {
public:
    using Event = RoomLink::Event;

    std::vector<std::string> Outgoing;
    std::deque<Event> Incoming;
    bool IsGivenUp = false;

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
            if (IsEcho(*event))
                _awaitsEcho = false;
            else if (!TellsSilence(*event))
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

    bool IsEcho(const Event& event) const {
        const std::optional<RoomNotice> notice = _awaitsEcho ? DecodeNotice(event.Bytes) : std::nullopt;
        const auto* failure = notice ? std::get_if<EnterFailedNotice>(&*notice) : nullptr;
        return failure && failure->Entry == RoomEntry::JoinOrCreate && failure->Code == RoomError::Refused;
    }

    // How long a pilot is busy differs from run to run.
    static bool TellsSilence(const Event& event) {
        const std::optional<RoomNotice> notice = DecodeNotice(event.Bytes);
        const auto* news = notice ? std::get_if<EventNotice>(&*notice) : nullptr;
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
    std::optional<int> SecondsOfSilenceLeft() const override {
        constexpr float NoticeableSeconds = 4.5f;
        const bool isNoticed = _mailbox._silence > NoticeableSeconds;
        return isNoticed ? std::optional(int(LongestSilence - _mailbox._silence)) : std::nullopt;
    }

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

void Mailbox::Cut() {
    for (Line& line : _lines) line.Incoming.push_back({RoomLink::Event::Kind::TimedOut, 0, {}});
}

void Mailbox::Silence(float seconds) {
    _silence = 0;
    _silenceEnd = seconds;
}

void Mailbox::PassTime(float seconds) {
    if (!IsSilent()) return;
    _silence += seconds;
    if (_silence > LongestSilence) Cut();
    if (_silence > _silenceEnd) Silence(0);
}

}  // namespace Piloting
