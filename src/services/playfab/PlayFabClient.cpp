#include "services/playfab/PlayFabClient.h"

#include <algorithm>

#include "common/core/CommandLine.h"
#include "common/core/ContinuationManager.h"
#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "services/account/Account.h"
#include "services/playfab/BackendLinks.h"
#include "services/playfab/EconomyModels.h"
#include "shell/app/BuildInfo.h"

namespace Veskaran::VantleCommon {

namespace {

void TraceExecuteCloudScriptResult(const PlayFab::ExecuteCloudScriptResult& result) {
    if (result.Error)
        Log::Error("{0}\n{1}\n{2}", result.Error->Error, result.Error->Message, result.Error->StackTrace);
    for (const PlayFab::LogStatement& statement : result.Logs)
        if (statement.Level == "Error") Log::Error("{0}", statement.Message);
}

}  // namespace

void PlayFabClient::Enqueue(const Vantle::Trackable& owner, std::string operation, std::string json,
                            ResultReader onResult, ErrorAction onError) {
    PlayFabClient* client = Instance();
    PendingCall call{owner.Life(),      std::move(operation), client ? client->_ticket : "",
                     std::move(json),   std::move(onResult),  std::move(onError),
                     Time::FrameCount()};
    if (client) return client->_calls.push_back(std::move(call));
    Common::ContinuationManager::Invoke([call] {
        call.Answer(BackendAnswer::Failure({PlayFabErrorCode::ServiceUnavailable, "there is no back-end"}));
    });
}

void PlayFabClient::EnqueueScript(const Vantle::Trackable& owner, const std::string& functionName,
                                  std::string parameter, ResultReader onResult, ErrorAction onError) {
    const PlayFab::ExecuteCloudScriptRequest request{functionName, std::move(parameter),
                                                     Account::Current().GetCloudScriptRevisionId()};
    const auto unwrap = [onResult = std::move(onResult)](const std::string& json) {
        const auto result = ParseJson<PlayFab::ExecuteCloudScriptResult>(json);
        if (result) TraceExecuteCloudScriptResult(*result);
        return result && onResult(result->FunctionResult);
    };
    Enqueue(owner, request.Operation, Common::ToJson(request), unwrap, std::move(onError));
}

void PlayFabClient::CallScriptForText(const Vantle::Trackable* owner, const std::string& functionName,
                                      Common::MemberValue parameter, ResultAction<std::string> onResult,
                                      ErrorAction onError) {
    const auto handOn = [onResult = std::move(onResult)](const std::string& text) {
        onResult(text);
        return true;
    };
    EnqueueScript(*owner, functionName, Common::ToJson(parameter), handOn, std::move(onError));
}

BackendLink& PlayFabClient::Link() {
    if (!_link) {
        const std::string address =
            Common::CommandLine::GetCommandLineArgString("-backend").value_or(BuildSetting("BackendURL"));
        _link = address.empty() ? MakeLocalLink() : MakeServerLink(address);
    }
    return *_link;
}

std::optional<BackendAnswer> PlayFabClient::Advance(PendingCall& call) {
    if (!std::exchange(call.IsSent, true)) Link().Send(call.Operation, call.Ticket, call.Json);
    return Link().Receive();
}

void PlayFabClient::OnUpdate() {
    while (!_calls.empty() && _calls.front().Frame != Time::FrameCount()) {
        const std::optional<BackendAnswer> answer = Advance(_calls.front());
        if (!answer) return;
        if (MustRepeat(_calls.front(), *answer)) {
            const size_t waiting = _calls.size();
            OnSessionEnd();
            std::ranges::rotate(_calls, _calls.begin() + ptrdiff_t(waiting));
            return;
        }
        const PendingCall call = std::move(_calls.front());
        _calls.pop_front();
        call.Answer(*answer);
    }
}

// Sessions run out, and a server may have lost them.
bool PlayFabClient::MustRepeat(PendingCall& call, const BackendAnswer& answer) {
    if (answer.IsSuccess || !OnSessionEnd || call.Ticket.empty() || call.Ticket != _ticket) return false;
    const auto error = ParseJson<PlayFabError>(answer.Json);
    if (!error || error->Error != PlayFabErrorCode::NotAuthenticated || std::exchange(call.IsRepeated, true))
        return false;
    call.IsSent = false;
    return true;
}

void PlayFabClient::ContinueSession(const std::string& ticket) {
    for (PendingCall& call : _calls)
        if (call.Ticket == _ticket) call.Ticket = ticket;
    _ticket = ticket;
}

// A request of the last frames still reaches a back-end that answers at once.
void PlayFabClient::OnDestroy() {
    while (_link && !_calls.empty() && Advance(_calls.front())) _calls.pop_front();
}

void PlayFabClient::PendingCall::Answer(const BackendAnswer& answer) const {
    if (Owner.expired() || (answer.IsSuccess && OnResult(answer.Json))) return;
    const std::optional<PlayFabError> sent =
        answer.IsSuccess ? std::nullopt : ParseJson<PlayFabError>(answer.Json);
    // The answer may be a proxy's page. What was asked for may have been done, as where no answer comes.
    const PlayFabError error =
        sent.value_or(PlayFabError{PlayFabErrorCode::ServiceUnavailable, "an unreadable answer"});
    if (OnError)
        OnError(error);
    else
        Log::Error("{0}", error.ToString());
}

}  // namespace Veskaran::VantleCommon
