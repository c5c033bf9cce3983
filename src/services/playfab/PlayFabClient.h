#pragma once

#include <deque>
#include <functional>
#include <memory>

#include "services/playfab/PlayFabError.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::VantleCommon {

// The way to one back-end, for one call at a time.
class BackendLink {
public:
    virtual ~BackendLink() = default;

    // Empty for the back-end inside the game.
    virtual std::string Address() const { return ""; }
    virtual void Send(const std::string& operation, const std::string& ticket, const std::string& json) = 0;
    // None while it is under way.
    virtual std::optional<BackendAnswer> Receive() = 0;
};

// Calls the back-end: the one at "-backend URL" or the setting "BackendURL", else the game's own.
//     PlayFabClient::Call(this, PlayFab::GetUserInventoryRequest{}, [this](const auto& result) { … });
// Calls are made in their order, and only repeated when the session has run out meanwhile. Each has one
// answer, on a later frame, unless its owner has ended by then. An error without a handler is logged.
class PlayFabClient : public Vantle::SceneBehaviour {
public:
    template <class Result>
    using ResultAction = std::type_identity_t<std::function<void(const Result& result)>>;
    using ErrorAction = std::function<void(const PlayFabError& error)>;

    // The one that the account has brought, or null. Without one every call fails.
    static PlayFabClient* Instance() { return _instance; }

    template <class Request>
    static void Call(const Vantle::Trackable* owner, const Request& request,
                     ResultAction<typename Request::Result> onResult = {}, ErrorAction onError = {}) {
        Enqueue(*owner, Request::Operation, Common::ToJson(request),
                Reader<typename Request::Result>(std::move(onResult)), std::move(onError));
    }
    // Runs one of the back-end's functions: CallScript<PlayFab::TransmogResult>(this, "Transmog", params, …).
    template <class Result>
    static void CallScript(const Vantle::Trackable* owner, const std::string& functionName,
                           Common::MemberValue parameter, ResultAction<Result> onResult,
                           ErrorAction onError = {}) {
        EnqueueScript(*owner, functionName, Common::ToJson(parameter), Reader<Result>(std::move(onResult)),
                      std::move(onError));
    }

    // For a caller that has a use for an answer which is missing or can't be read.
    static void CallScriptForText(const Vantle::Trackable* owner, const std::string& functionName,
                                  Common::MemberValue parameter, ResultAction<std::string> onResult,
                                  ErrorAction onError);

    std::string TitleId;

    // Empty for the back-end inside the game.
    std::string Address() { return Link().Address(); }
    void SetLink(std::unique_ptr<BackendLink> link) { _link = std::move(link); }
    void SetSessionTicket(std::string ticket) { _ticket = std::move(ticket); }
    void ForgetAllCredentials() { _ticket.clear(); }
    // Signs in to the same account once more, by a call that goes before those that wait.
    std::function<void()> OnSessionEnd;
    // After that: those that wait go on with the new session.
    void ContinueSession(const std::string& ticket);
    bool IsIdle() const { return _calls.empty(); }

protected:
    void OnWake() override { _instance = this; }
    void OnUpdate() override;
    void OnDestroy() override;

private:
    // False when the result can't be read.
    using ResultReader = std::function<bool(const std::string& json)>;

    struct PendingCall {
        std::weak_ptr<const void> Owner;
        std::string Operation, Ticket, Json;
        ResultReader OnResult;
        ErrorAction OnError;
        int Frame = 0;
        bool IsSent = false, IsRepeated = false;

        void Answer(const BackendAnswer& answer) const;
    };

    template <class Result>
    static ResultReader Reader(ResultAction<Result> onResult) {
        return [onResult = std::move(onResult)](const std::string& json) {
            const std::optional<Result> result = ParseJson<Result>(json);
            if (result && onResult) onResult(*result);
            return result.has_value();
        };
    }
    static void Enqueue(const Vantle::Trackable& owner, std::string operation, std::string json,
                        ResultReader onResult, ErrorAction onError);
    static void EnqueueScript(const Vantle::Trackable& owner, const std::string& functionName,
                              std::string parameter, ResultReader onResult, ErrorAction onError);
    BackendLink& Link();
    std::optional<BackendAnswer> Advance(PendingCall& call);
    bool MustRepeat(PendingCall& call, const BackendAnswer& answer);

    inline static Vantle::WeakReference<PlayFabClient> _instance;

    std::unique_ptr<BackendLink> _link;
    std::string _ticket;
    std::deque<PendingCall> _calls;
};

}  // namespace Veskaran::VantleCommon
