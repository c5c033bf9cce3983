#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace Veskaran::VantleCommon {

// One HTTP or HTTPS request, which begins when it is made and advances whenever IsDone is asked:
//     WebRequest request({.Url = url});
//     while (!request.IsDone()) co_await NextFrame();
// Other kinds of address fail. It stays on its thread, and its end cancels it.
class WebRequest {
public:
    using Fields = std::vector<std::pair<std::string, std::string>>;

    static constexpr size_t MaxTextSize = 32 << 20;

    struct Options {
        std::string Url;
        std::string Body{};  // makes it a POST
        Fields Headers{};
        int TimeoutSeconds = 0;               // 0 for none
        std::filesystem::path Destination{};  // takes the answer in place of Text
        size_t MaxSize = MaxTextSize;         // of Text; a longer answer fails
        bool IsHead = false;                  // asks for the headers alone
    };

    static Options PostJson(std::string url, std::string json);
    static Options PostForm(std::string url, const Fields& form);
    // "key=value&key=value"
    static std::string Encode(const Fields& fields);
    // Whether secrets may go there: by HTTPS, or to this machine.
    static bool IsPrivateRoute(const std::string& url);

    explicit WebRequest(const Options& options);
    ~WebRequest();

    bool IsDone();
    float Progress() const;  // of the answer, from 0 to 1
    // 0 when no server has answered.
    int ResponseCode() const;
    const std::string& Text() const;
    // Empty for a missing one.
    std::string ResponseHeader(const char* name) const;
    // Empty on success; codes from 400 on are errors. It never holds the address.
    const std::string& Error() const;

private:
    struct Transfer;
    std::unique_ptr<Transfer> _transfer;
};

}  // namespace Veskaran::VantleCommon
