#pragma once

#include "services/backend/Backend.h"

namespace Veskaran::VantleCommon {

// The game didn't exist before, so a time from then is that of a clock that had yet to be set.
inline constexpr UtcTime OldestTime{1'500'000'000};

// An operation's tools. It refuses by throwing a PlayFabError, which undoes all that it has done.
struct BackendCall {
    enum TicketKind { Session, Recovery = 2 };

    Database& Data;
    const BackendSettings& Settings;
    const OperatorSettings& Operator;
    BackendLimits& Limits;
    PasswordWork& Passwords;
    RoomTokens& Rooms;
    std::string Sender;  // the address that it came from
    UtcTime Now;
    int64_t Player = 0;            // the ticket's account
    std::optional<Mail> Outbox{};  // goes once the call has succeeded
    std::vector<std::pair<AttemptLimit*, std::string>> Counted{};

    // Positive, so that it is the same number in the database and in its text.
    int64_t NewId() const { return int64_t(Settings.Random() % INT64_MAX) + 1; }
    static std::string IdText(int64_t id);
    static constexpr int LifetimeOf(TicketKind kind) { return kind == Session ? 7 * 24 * 3600 : 3600; }
    // Whether it comes from a clock that has been set since.
    bool IsObsolete(UtcTime time) const { return time < OldestTime && OldestTime <= Now; }
    std::string IssueTicket(TicketKind kind);
    // 0 for one that is unknown or has run out.
    int64_t HolderOf(TicketKind kind, const std::string& ticket);
    // Clears the player's tickets that have run out, or would only long after their lifetime: then the clock
    // was wrong.
    void ClearDeadTickets(TicketKind kind);
    void RequireNotBanned() const;
    // A client that has had no answer finds its claim among the statistics if the call was done. An account
    // keeps the latest few.
    void KeepClaim(const std::string& claim);
    bool Allows(AttemptLimit& limit, const std::string& who) {
        Counted.emplace_back(&limit, who);
        return limit.Allows(who, Now);
    }
};

inline void Require(bool holds, PlayFabErrorCode code, const char* otherwise) {
    if (!holds) throw PlayFabError{code, otherwise};
}

// JSON in and JSON out, by name.
struct BackendOperation {
    // Gives the answer.
    using Task = std::function<std::string(BackendCall& call)>;

    // Reading takes its time, and needs nothing for which others wait.
    std::function<Task(const std::string& json)> Read;
    bool NeedsTicket = true;

    template <class Request, class Result>
    static BackendOperation Of(Result (*function)(BackendCall&, const Request&)) {
        return {[function](const std::string& json) -> Task {
                    return [function, request = RequestIn<Request>(json)](BackendCall& call) {
                        const Result result = function(call, request);
                        return Common::ToJson(result);
                    };
                },
                !std::is_base_of_v<PlayFab::TitleRequest, Request>};
    }
    template <class Request>
    static Request RequestIn(const std::string& json) {
        // The reader's words would quote the request, with its secrets.
        std::optional<Request> request = ParseJson<Request>(json);
        Require(request.has_value(), PlayFabErrorCode::InvalidRequest, "a malformed request");
        return std::move(*request);
    }
};
using BackendOperations = std::map<std::string, BackendOperation>;

// Each operation stands under the name that its request has.
template <class... Request, class... Result>
BackendOperations OperationsOf(Result (*... functions)(BackendCall&, const Request&)) {
    return {{Request::Operation, BackendOperation::Of(functions)}...};
}

BackendOperations AccountOperations();
BackendOperations EconomyOperations();

}  // namespace Veskaran::VantleCommon
