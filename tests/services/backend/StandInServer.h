#pragma once

#include "services/backend/Backend.h"
#include "services/playfab/PlayFabClient.h"

namespace Veskaran::VantleCommon {

// What becomes of a request: it is answered, never heard, or done without an answer, always or once.
ENUM(Line, int, Fine, Away, Mute, MuteOnce)

// A server on whose line things get lost, and whose clock can be set.
struct StandInServer {
    Line Is = Line::Fine;
    int64_t HoursAhead = 0;
    int AnswersUntilLoss = -1;  // then a single one gets lost
    Backend Accounts;

    explicit StandInServer(const std::filesystem::path& folder)
        : Accounts({.Folder = folder, .Clock = [this] { return UtcTime::Now() + HoursAhead * 3600; }}) {}
};

// A device's way to it.
class StandInLink : public BackendLink {
public:
    explicit StandInLink(std::shared_ptr<StandInServer> server) : _server(std::move(server)) {}
    std::string Address() const override { return "https://example.org"; }
    void Send(const std::string& operation, const std::string& ticket, const std::string& json) override {
        _answer = BackendAnswer::Failure({PlayFabErrorCode::ServiceUnavailable, "no answer"});
        if (_server->Is == Line::Away) return;
        const BackendAnswer answer = _server->Accounts.Handle(operation, ticket, json);
        const bool isLost = _server->AnswersUntilLoss >= 0 && _server->AnswersUntilLoss-- == 0;
        if (_server->Is == Line::Fine && !isLost) _answer = answer;
        if (_server->Is == Line::MuteOnce) _server->Is = Line::Fine;
    }
    std::optional<BackendAnswer> Receive() override { return _answer; }

private:
    std::shared_ptr<StandInServer> _server;
    BackendAnswer _answer;
};

}  // namespace Veskaran::VantleCommon
