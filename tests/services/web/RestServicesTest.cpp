/*
 * Runs the web services against a small HTTP server on the loopback interface, so that the bytes
 * they send can be checked as well as what they make of the answer. A test starts a request and
 * then calls Answer, which serves it on a second thread while the test's own thread steps the
 * frames. Tests read what their callbacks stored as soon as Answer returns, so they rely on the
 * callback running no later than the frame that closes the connection.
 */
#include <netinet/in.h>
#include <unistd.h>

#include <future>

#include "common/core/ContinuationManager.h"
#include "services/web/RestServices.h"
#include "tests/common/core/FrameWorld.h"

namespace Veskaran::VantleCommon {

namespace {

class RestServicesTest : public Common::FrameWorld {
protected:
    RestServicesTest() {
        RegisterService<Common::ContinuationManager>("Continuations");
        // Port 0 lets the system pick a free one, which is known only after bind; getsockname then
        // reads it back for Url.
        sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
        socklen_t size = sizeof address;
        EXPECT_EQ(bind(_socket, reinterpret_cast<sockaddr*>(&address), size), 0);
        getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &size);
        listen(_socket, 1);
        Url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    }
    ~RestServicesTest() override { close(_socket); }

    // Answers one request, and tells what that was once the client has hung up.
    std::string Answer(
        const std::string& body, const std::function<void()>& step = [] { Frames(); }) {
        // accept and read block, so they need their own thread: the client gets on only while this
        // one keeps calling step. The captured references stay valid because get is reached before
        // Answer returns.
        auto request = std::async(std::launch::async, [&] {
            const int peer = accept(_socket, nullptr, nullptr);
            // In HTTP/1.0 the connection ends with the answer unless agreed otherwise. A client
            // that kept it open would leave the read loop below waiting for good.
            const std::string answer =
                "HTTP/1.0 200 OK\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
            std::string received;
            char bytes[4096];
            // The answer goes out once, after the first bytes, but reading continues until the
            // client closes, so a request body arriving in a later packet is still returned.
            // MSG_NOSIGNAL prevents a SIGPIPE if the client has already gone.
            for (ssize_t count; (count = read(peer, bytes, sizeof bytes)) > 0;
                 received.append(bytes, size_t(count)))
                if (received.empty()) send(peer, answer.data(), answer.size(), MSG_NOSIGNAL);
            close(peer);
            return received;
        });
        while (request.wait_for(std::chrono::milliseconds(1)) != std::future_status::ready) step();
        return request.get();
    }

    std::string Url;

private:
    int _socket = socket(AF_INET, SOCK_STREAM, 0);
};

TEST_F(RestServicesTest, RequestsAreEncodedAndAnswersBecomeRecords) {
    RestServiceSteam shop;
    shop.WebAPIServerURL = Url;
    std::string name;
    const auto takeName = [&](const std::string&, const auto& answer) {
        name = answer.Result->Players.at(0).Nickname;
    };
    shop.GetPlayerSummary("a&b", "7", takeName);
    EXPECT_TRUE(Answer(R"({"response": {"players": [{"personaname": "Ann", "lastlogoff": 0}]}})")
                    .starts_with("GET /ISteamUser/GetPlayerSummaries/v0002?key=a%26b&steamids=7 "));
    shop.GetPlayerSummary("", "", takeName);
    Answer("<html>");
    EXPECT_EQ(name, "Ann");

    RestServiceQuorvel own;
    own.WebAPIServerURL = Url;
    SteamWebAPIModels::AssetPrices prices;
    own.GetAssetPrices({"10"}, [&](const std::string&, const auto& answer) {
        prices = *answer.Result->Assets.at(0).Prices;
    });
    EXPECT_TRUE(Answer(R"({"result": {"assets": [{"prices": {"EUR": 99}}]}})")
                    .ends_with(R"({"appid":"10","operation":"getassetprices"})"));
    EXPECT_EQ(prices.GetPrice("EUR"), 99);
    // Currency codes are matched by case, and -1 stands for a price that isn't there.
    EXPECT_EQ(prices.GetPrice("eur"), -1);

    RequestAnalytics request;
    request.UserId = "7";
    own.ServerApiJsonCall<SteamWebAPIModels::UserInfoContainer>(request, {}, {});
    EXPECT_TRUE(Answer("{}").ends_with(R"({"operation":"analytics","user_id":"7"})"));
}

TEST_F(RestServicesTest, TheShopGetsAtMostTenItemsAndTellsOnlyOfTheProductAskedFor) {
    RestServiceSteam shop;
    shop.WebAPIServerURL = shop.StoreURL = Url;
    shop.AddItem("key", "7", "3", 15, {});
    const std::string form = Answer("{}");
    EXPECT_TRUE(form.starts_with("POST /IInventoryService/AddItem/v1 "));
    // The items are indexed from 0 and %5d is an escaped closing bracket, so the last index of 9
    // means ten items went out of the 15 asked for.
    EXPECT_TRUE(form.ends_with("9%5d=3&steamid=7&key=key")) << form;

    std::vector<bool> found;
    for (const char* product : {"10", "20"}) {
        shop.GetAppDetails(product, "", "", [&](auto&, auto& details) { found.push_back(details.Success); });
        Answer(R"({"20": {"success": true, "data": {"name": "Dice", "price_overview": {"final": 99}}}})");
    }
    // The same answer, which holds product 20 alone, is given both times: asking for 10 must not
    // pass off the other product's success as its own.
    EXPECT_EQ(found, (std::vector{false, true}));
}

TEST_F(RestServicesTest, ADownloadGoesToItsFile) {
    std::filesystem::create_directories(Vantle::DataFolder());
    const std::string content(300'000, 'x');
    WebRequest request({.Url = Url, .Destination = Vantle::DataFolder() / "bundle"});
    // This request is made without a service, so the steps poll it through IsDone instead of
    // running frames.
    Answer(content, [&] { request.IsDone(); });
    EXPECT_EQ(request.ResponseCode(), 200);
    EXPECT_EQ(Vantle::ReadFile(Vantle::DataFolder() / "bundle"), content);
}

}  // namespace

}  // namespace Veskaran::VantleCommon
