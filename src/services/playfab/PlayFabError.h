#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "common/core/Enum.h"
#include "common/saving/JsonText.h"

namespace Veskaran::VantleCommon {

// Callers tell those below 9000 apart and only log the others.
ENUM(PlayFabErrorCode, int, AccountNotFound = 1001, AccountBanned = 1002, InvalidUsernameOrPassword = 1003,
     InvalidTitleId = 1004, InvalidEmailAddress = 1005, EmailAddressNotAvailable = 1006,
     InvalidUsername = 1007, InvalidPassword = 1008, UsernameNotAvailable = 1009, InvalidSteamTicket = 1010,
     AccountAlreadyLinked = 1011, UnknownError = 1039, ServiceUnavailable = 1123,
     InvalidEmailOrPassword = 1142, InvalidRequest = 9000, NotAuthenticated, TooManyAttempts, NotFound,
     NotAllowed, WrongPrice, InsufficientFunds, LimitExceeded)

// Why the back-end has refused a call, or wasn't reached.
struct PlayFabError {
    PlayFabErrorCode Error = PlayFabErrorCode::UnknownError;
    std::string ErrorMessage{};
    std::map<std::string, std::vector<std::string>> ErrorDetails{};  // by the request's field

    std::string ToString() const { return NameOf(Error) + ": " + ErrorMessage; }

    SAVED_RECORD(PlayFabError)
};

// The end of a call: the JSON of its result, or of a PlayFabError.
struct BackendAnswer {
    bool IsSuccess = false;
    std::string Json;

    static BackendAnswer Failure(const PlayFabError& error) { return {false, Common::ToJson(error)}; }
};

namespace PlayFab {

struct EmptyRecord {
    SAVED_RECORD(EmptyRecord)
};
using EmptyResult = EmptyRecord;

}  // namespace PlayFab

// None when the text is no T.
template <class T>
std::optional<T> ParseJson(std::string_view json) {
    T value{};
    Common::ObjectRegion none;
    std::string error;
    if (!Common::FromJson(json, value, none, error)) return std::nullopt;
    return value;
}

}  // namespace Veskaran::VantleCommon
