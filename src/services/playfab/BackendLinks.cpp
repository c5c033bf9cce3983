#include "services/playfab/BackendLinks.h"

#include "common/logging/Log.h"
#include "common/text/Text.h"
#include "persistence/SaveTroubles.h"
#include "services/backend/Backend.h"
#include "services/web/WebRequest.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::VantleCommon {

namespace {

class LocalLink : public BackendLink {
public:
    void Send(const std::string& operation, const std::string& ticket, const std::string& json) override {
        try {
            if (!_backend) {
                _backend.emplace(BackendSettings{.Folder = Vantle::DataFolder() / "backend",
                                                 .Random = [] { return LocalChance(); }});
                SaveTroubles::End(SaveTrouble::AccountClosed);
                if (!_backend->Restored().empty()) {
                    Log::Error("{0}", _backend->Restored());
                    SaveTroubles::Report(SaveTrouble::AccountDamaged);
                }
            }
            _answer = _backend->Handle(operation, ticket, json);
        } catch (const std::exception& error) {
            if (std::exchange(_trouble, error.what()) != error.what()) {
                Log::Error("The game's accounts can't be opened: {0}", _trouble);
                SaveTroubles::Report(SaveTrouble::AccountClosed);
            }
            _answer = BackendAnswer::Failure({PlayFabErrorCode::ServiceUnavailable, error.what()});
        }
    }
    std::optional<BackendAnswer> Receive() override { return std::move(_answer); }

private:
    std::optional<Backend> _backend;
    std::string _trouble;
    BackendAnswer _answer;
};

class ServerLink : public BackendLink {
public:
    explicit ServerLink(std::string_view address) : _address(Common::TrimEnd(address, "/")) {}

    std::string Address() const override { return _address; }

    void Send(const std::string& operation, const std::string& ticket, const std::string& json) override {
        if (!WebRequest::IsPrivateRoute(_address)) return;
        WebRequest::Options options = WebRequest::PostJson(_address + "/Client/" + operation, json);
        options.Headers.emplace_back("X-Authorization", ticket);
        options.TimeoutSeconds = 15;
        _request.emplace(options);
    }

    std::optional<BackendAnswer> Receive() override {
        if (!_request) return Unavailable("a server on another machine needs an https address");
        if (!_request->IsDone()) return std::nullopt;
        if (_request->Error().empty() || _request->ResponseCode() == RefusalCode)
            return BackendAnswer{_request->Error().empty(), _request->Text()};
        return Unavailable(_request->Error());
    }

private:
    static constexpr int RefusalCode = 400;

    static BackendAnswer Unavailable(const std::string& why) {
        return BackendAnswer::Failure({PlayFabErrorCode::ServiceUnavailable, why});
    }

    std::string _address;
    std::optional<WebRequest> _request;
};

}  // namespace

std::unique_ptr<BackendLink> MakeLocalLink() { return std::make_unique<LocalLink>(); }
std::unique_ptr<BackendLink> MakeServerLink(std::string address) {
    return std::make_unique<ServerLink>(address);
}

}  // namespace Veskaran::VantleCommon
