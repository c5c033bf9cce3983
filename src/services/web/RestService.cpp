#include "services/web/RestService.h"

#include "common/core/ContinuationManager.h"
#include "common/logging/Log.h"

namespace Veskaran::VantleCommon {

void RestService::Send(const WebRequest::Options& options, std::function<void(const std::string&)> onText,
                       Action onFailed) {
    const auto request = std::make_shared<WebRequest>(options);
    Common::ContinuationManager::When([request] { return request->IsDone(); },
                                      [=] {
                                          if (!request->Error().empty()) {
                                              if (onFailed) onFailed();
                                          } else if (request->Text().starts_with("<html>")) {
                                              Log::Error("RestService.ApiCall: Error, html returned: {0}",
                                                         request->Text());
                                          } else {
                                              onText(request->Text());
                                          }
                                      });
}

bool RestService::Read(const std::string& text, Common::MemberValue result) {
    Common::ObjectRegion none;
    std::string error;
    const bool isRead = Common::FromJson(text, result, none, error);
    return Log::CheckError(LogTag::None, isRead, "RestService.ApiCall: exception deserializing: {0}\n\n{1}",
                           text, error);
}

}  // namespace Veskaran::VantleCommon
