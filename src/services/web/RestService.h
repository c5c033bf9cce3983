#pragma once

#include <functional>

#include "common/saving/JsonText.h"
#include "services/web/WebRequest.h"

namespace Veskaran::VantleCommon {

// Asks a web service and reads its answers into records. Only a request that fails calls onFailed; an answer
// that can't be read is logged.
class RestService {
public:
    using Action = std::function<void()>;
    // With the answer's text and its record.
    template <class T>
    using Callback = std::function<void(const std::string& text, const T& result)>;

    explicit RestService(std::string webAPIServerURL) : WebAPIServerURL(std::move(webAPIServerURL)) {}

    std::string WebAPIServerURL;

    template <class T>
    static void ApiCall(const WebRequest::Options& request, Callback<T> callback, Action onFailed = {}) {
        Send(
            request,
            [callback](const std::string& text) {
                T result;
                if (callback && Read(text, result)) callback(text, result);
            },
            std::move(onFailed));
    }
    template <class T>
    void ServerApiJsonCall(Common::MemberValue json, Callback<T> callback, Action onFailed) const {
        ApiCall<T>(WebRequest::PostJson(WebAPIServerURL, Common::ToJson(json)), callback, onFailed);
    }

protected:
    static void Send(const WebRequest::Options& request, std::function<void(const std::string&)> onText,
                     Action onFailed);
    static bool Read(const std::string& text, Common::MemberValue result);
};

}  // namespace Veskaran::VantleCommon
