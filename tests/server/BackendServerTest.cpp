#include <arpa/inet.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <random>

#include "server/BackendServer.h"
#include "server/FairHttpServer.h"
#include "services/playfab/BackendLinks.h"
#include "services/web/WebRequest.h"
#include "tests/services/backend/BackendWorld.h"

static std::atomic<int> acceptsToFail = 0;

// In place of the system's.
extern "C" int accept(int door, sockaddr* address, socklen_t* length) {
    if (acceptsToFail == 0) return accept4(door, address, length, 0);
    --acceptsToFail;
    errno = ENOMEM;
    return -1;
}

static std::atomic<size_t> bytesRead = 0;

// In place of the system's.
extern "C" ssize_t read(int file, void* bytes, size_t size) {
    const ssize_t count = syscall(SYS_read, file, bytes, size);
    if (count > 0) bytesRead += size_t(count);
    return count;
}

namespace Veskaran::VantleCommon::PlayFab {

namespace {

// So many changes of keys, and then the words, as they travel.
std::string KeyChanges(SSL& tls, int count, std::string_view words = "") {
    BIO* const line = BIO_new(BIO_s_mem());
    SSL_set0_wbio(&tls, line);
    for (; count > 0; --count) {
        SSL_key_update(&tls, SSL_KEY_UPDATE_NOT_REQUESTED);
        SSL_do_handshake(&tls);
    }
    if (!words.empty()) SSL_write(&tls, words.data(), int(words.size()));
    char* bytes = nullptr;
    const auto size = size_t(BIO_get_mem_data(line, &bytes));
    return {bytes, size};
}

void SendAll(int socket, std::string_view bytes) {
    for (ssize_t count = 1; count > 0 && !bytes.empty();
         bytes.remove_prefix(size_t(std::max<ssize_t>(count, 0))))
        count = send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
}

// Answers a single visitor.
class LoneServer {
public:
    explicit LoneServer(std::function<void(int visitor)> answer) : _door(socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
        socklen_t length = sizeof address;
        bind(_door, reinterpret_cast<sockaddr*>(&address), length);
        getsockname(_door, reinterpret_cast<sockaddr*>(&address), &length);
        listen(_door, 1);
        Address = "127.0.0.1:" + std::to_string(ntohs(address.sin_port));
        _thread = std::jthread([this, answer = std::move(answer)] {
            const int visitor = accept(_door, nullptr, nullptr);
            answer(visitor);
            shutdown(visitor, SHUT_WR);
            char rest[1000];
            while (read(visitor, rest, sizeof rest) > 0) {
            }
            close(visitor);
        });
    }
    ~LoneServer() {
        _thread.join();
        close(_door);
    }

    std::string Address;

private:
    const int _door;
    std::jthread _thread;
};

class BackendServerTest : public BackendWorld {
protected:
    ~BackendServerTest() override { Kill(); }

    void StartProcess() {
        int channel[2];
        ASSERT_EQ(pipe(channel), 0);
        if ((_process = fork()) == 0) ServeUntilKilled(channel[1]);
        close(channel[1]);
        char url[100] = {};
        EXPECT_GT(read(channel[0], url, sizeof url - 1), 0);
        close(channel[0]);
        Link = MakeServerLink(url);
    }
    [[noreturn]] static void ServeUntilKilled(int channel) noexcept {
        const BackendServer server({.Port = 0}, {Folder()});
        if (write(channel, server.Url().data(), server.Url().size()) > 0) sleep(120);
        _exit(1);
    }
    void Kill() {
        if (_process > 0 && kill(_process, SIGKILL) == 0) waitpid(std::exchange(_process, 0), nullptr, 0);
    }

    static BackendServer::Options MakeCertificate() {
        const std::string certificate = Folder() / "cert.pem", key = Folder() / "key.pem";
        std::filesystem::create_directories(Folder());
        const std::string make =
            "openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:P-256 -nodes -subj /CN=test"
            " -addext subjectAltName=IP:127.0.0.1 -keyout '" +
            key + "' -out '" + certificate + "' 2>/dev/null";
        EXPECT_EQ(std::system(make.c_str()), 0);
        return {.Port = 0, .Certificate = certificate, .PrivateKey = key};
    }

    // None when it failed. The server dies once so many looks for an answer have been taken.
    template <class Request>
    std::optional<typename Request::Result> Ask(const Request& request) {
        Link->Send(Request::Operation, Ticket, Common::ToJson(request));
        while (!(Last = Link->Receive())) {
            if (LooksUntilKill > 0 && --LooksUntilKill == 0) Kill();
            usleep(20);
        }
        return Last->IsSuccess ? ParseJson<typename Request::Result>(Last->Json) : std::nullopt;
    }
    PlayFabErrorCode LastError() const { return ParseJson<PlayFabError>(Last->Json).value().Error; }

    std::unique_ptr<BackendLink> Link;
    std::optional<BackendAnswer> Last;
    std::string Ticket;
    int LooksUntilKill = 0;

private:
    pid_t _process = 0;
};

TEST_F(BackendServerTest, OverHttpsTheGameSignsInOnlyAtAServerThatItTrusts) {
    const BackendServer::Options options = MakeCertificate();
    const BackendServer server(options, {Folder()});
    MakeCertificate();  // it is renewed
    ASSERT_TRUE(server.Url().starts_with("https://"));
    Link = MakeServerLink(server.Url());
    const LoginWithCustomIDRequest login{{}, NewSecret(), true};
    EXPECT_FALSE(Ask(login));
    EXPECT_EQ(LastError(), PlayFabErrorCode::ServiceUnavailable);

    setenv("SSL_CERT_FILE", options.Certificate.c_str(), 1);
    EXPECT_TRUE(Ask(login)) << Last->Json;
    unsetenv("SSL_CERT_FILE");
}

TEST_F(BackendServerTest, KilledAtAnyMomentItKeepsWhatItHasAnswered) {
    // A grant becomes a box and the box a gem, so that the three counts follow from the steps that were made.
    const auto stepsMade = [](const GetUserInventoryResult& owned) {
        return owned.VirtualCurrency.at("SC") / 10 + 2 * CountOf(owned, "Box") + 3 * CountOf(owned, "Gem");
    };
    std::mt19937 random(7);
    int answered = 0;
    for (int life = 0; life < 12; ++life) {
        std::filesystem::remove_all(Folder() / "copies");  // so that each life makes one
        StartProcess();
        if (life == 0) Ticket = Ask(LoginWithCustomIDRequest{{}, NewSecret(), true}).value().SessionTicket;
        const GetUserInventoryResult owned = Ask(GetUserInventoryRequest{}).value();
        ASSERT_TRUE(stepsMade(owned) == answered || stepsMade(owned) == answered + 1) << life;
        answered = stepsMade(owned);
        ASSERT_EQ(CountOf(owned, "Gem"), answered / 3);
        std::string box;
        for (const ItemInstance& item : owned.Inventory)
            if (item.ItemId == "Box") box = item.ItemInstanceId;

        LooksUntilKill = 1 + int(random() % 200);
        for (; Last->IsSuccess; answered += Last->IsSuccess) {
            if (answered % 3 == 0) Ask(Claim("Tap"));
            if (answered % 3 == 2) Ask(UnlockContainerInstanceRequest{box});
            if (const auto bought = answered % 3 == 1 ? Ask(Buy("Box", 10)) : std::nullopt)
                box = bought->Items.at(0).ItemInstanceId;
        }
        ASSERT_EQ(LastError(), PlayFabErrorCode::ServiceUnavailable);
        ASSERT_EQ(LooksUntilKill, 0);
    }
    { const BackendServer last({.Port = 0}, {Folder()}); }
    int files = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(Folder()))
        files += entry.is_regular_file();
    EXPECT_EQ(files, 2) << "the database and a copy";
}

TEST_F(BackendServerTest, SecretsDontLeaveTheMachineInTheClearAndGuessesAreLimited) {
    EXPECT_THROW(BackendServer({.Host = "0.0.0.0", .Port = 0}, {Folder()}), std::runtime_error);
    BackendServer::Options endlessAddresses = MakeCertificate();
    endlessAddresses.Host = "::1";
    EXPECT_THROW(BackendServer(endlessAddresses, {Folder()}), std::runtime_error);
    for (const char* url :
         {"http://example.org", "http://localhost@example.org", "http://127.0.0.1.example.org"})
        EXPECT_FALSE(WebRequest::IsPrivateRoute(url)) << url;
    WebRequest file({"file://" + (Folder() / "backend.db").string()});
    while (!file.IsDone()) {
    }
    EXPECT_NE(file.Error(), "");

    BackendServer server({.Port = 0}, {Folder()});
    Link = MakeServerLink(server.Url());
    const LoginWithCustomIDRequest device{{}, NewSecret(), true};
    const LoginResult login = Ask(device).value();
    int guesses = 0;
    do {
        const std::string email = std::to_string(++guesses) + "@example.org";
        EXPECT_FALSE(Ask(LoginWithEmailAddressRequest{{}, email, "a wild guess"}));
    } while (LastError() == PlayFabErrorCode::InvalidEmailOrPassword);
    EXPECT_EQ(guesses, 61);
    EXPECT_TRUE(Ask(device)) << "though it shares the guesser's address";
    Ticket = login.SessionTicket;
    EXPECT_FALSE(server.CheckLogin("1", Ask(GetRoomTokenRequest{}).value().Token));
    EXPECT_TRUE(server.CheckLogin(login.PlayFabId, Ask(GetRoomTokenRequest{}).value().Token));
}

// Not even those who share its address, as in a school or a mobile network.
TEST_F(BackendServerTest, ACrowdThatHardlySpeaksKeepsNobodyWaiting) {
    const BackendServer server({.Port = 0}, {Folder()});
    const int port = std::stoi(server.Url().substr(server.Url().rfind(':') + 1));
    sockaddr_in address{AF_INET, htons(uint16_t(port)), {htonl(INADDR_LOOPBACK)}, {}};
    Link = MakeServerLink(server.Url());
    for (const in_addr_t home : {INADDR_LOOPBACK + 1, INADDR_LOOPBACK}) {
        sockaddr_in own{AF_INET, 0, {htonl(home)}, {}};
        std::vector<int> crowd;
        for (int i = 0; i < 600; ++i) {
            crowd.push_back(socket(AF_INET, SOCK_STREAM, 0));
            bind(crowd.back(), reinterpret_cast<sockaddr*>(&own), sizeof own);
            ASSERT_EQ(connect(crowd.back(), reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
            send(crowd.back(), "POST", 4, MSG_NOSIGNAL);
        }
        const auto start = std::chrono::steady_clock::now();
        EXPECT_TRUE(Ask(LoginWithCustomIDRequest{{}, NewSecret(), true}));
        EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(2));
        for (const int visitor : crowd) close(visitor);
    }
}

TEST_F(BackendServerTest, ARequestWithoutEndIsBrokenOff) {
    const BackendServer server({.Port = 0}, {Folder()});
    const int port = std::stoi(server.Url().substr(server.Url().rfind(':') + 1));
    sockaddr_in address{AF_INET, htons(uint16_t(port)), {htonl(INADDR_LOOPBACK)}, {}};
    const int visitor = socket(AF_INET, SOCK_STREAM, 0);
    ASSERT_EQ(connect(visitor, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    const std::string line(1 << 20, 'x');
    int megabytes = 0;
    while (megabytes < 100 && send(visitor, line.data(), line.size(), MSG_NOSIGNAL) > 0) ++megabytes;
    EXPECT_LT(megabytes, 50) << "the system itself takes some";
    close(visitor);
}

TEST_F(BackendServerTest, WhoChangesHisKeysWithoutEndKeepsNoThread) {
    auto server = std::make_unique<BackendServer>(MakeCertificate(), BackendSettings{Folder()});
    const int port = std::stoi(server->Url().substr(server->Url().rfind(':') + 1));
    sockaddr_in address{AF_INET, htons(uint16_t(port)), {htonl(INADDR_LOOPBACK)}, {}};
    const int visitor = socket(AF_INET, SOCK_STREAM, 0);
    ASSERT_EQ(connect(visitor, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    const std::unique_ptr<SSL_CTX, void (*)(SSL_CTX*)> context(SSL_CTX_new(TLS_client_method()),
                                                               &SSL_CTX_free);
    const std::unique_ptr<SSL, void (*)(SSL*)> tls(SSL_new(context.get()), &SSL_free);
    SSL_set_fd(tls.get(), visitor);
    ASSERT_EQ(SSL_connect(tls.get()), 1);
    const std::string changes = KeyChanges(*tls, 50'000);
    bytesRead = 0;
    std::jthread speaker([&] { SendAll(visitor, changes); });
    while (bytesRead < 1000) std::this_thread::yield();
    server.reset();  // once each thread is free
    EXPECT_LT(bytesRead, changes.size() / 2);
    speaker.join();
    close(visitor);
}

TEST_F(BackendServerTest, AServerThatChangesItsKeysWithoutEndDoesntStopTheGame) {
    const BackendServer::Options options = MakeCertificate();
    std::atomic<bool> hasAnswered = false;
    const LoneServer server([&](int visitor) {
        const std::unique_ptr<SSL_CTX, void (*)(SSL_CTX*)> context(SSL_CTX_new(TLS_server_method()),
                                                                   &SSL_CTX_free);
        SSL_CTX_use_certificate_chain_file(context.get(), options.Certificate.c_str());
        SSL_CTX_use_PrivateKey_file(context.get(), options.PrivateKey.c_str(), SSL_FILETYPE_PEM);
        const std::unique_ptr<SSL, void (*)(SSL*)> tls(SSL_new(context.get()), &SSL_free);
        SSL_set_fd(tls.get(), visitor);
        char request[1000];
        if (SSL_accept(tls.get()) == 1 && SSL_read(tls.get(), request, sizeof request) > 0)
            SendAll(visitor, KeyChanges(*tls, 2000,
                                        "HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: 0\r\n\r\n"));
        hasAnswered = true;
    });
    setenv("SSL_CERT_FILE", options.Certificate.c_str(), 1);
    int frames = 0;
    {
        WebRequest request({"https://" + server.Address});
        while (!request.IsDone()) frames += hasAnswered;
        EXPECT_EQ(request.Error(), "");
    }
    unsetenv("SSL_CERT_FILE");
    EXPECT_GT(frames, 10);
}

// In memory they take ten times as many bytes.
TEST_F(BackendServerTest, AnAnswerWithHeadersWithoutEndIsBrokenOff) {
    const LoneServer server([](int visitor) {
        std::string headers =
            "HTTP/1.1 200 OK\r\nConnection: close\r\nTransfer-Encoding: chunked\r\n\r\n0\r\n";
        for (int i = 0; i < 100'000; ++i) headers += "a:b\r\n";
        SendAll(visitor, headers + "\r\n");
    });
    WebRequest request({"http://" + server.Address});
    while (!request.IsDone()) {
    }
    EXPECT_NE(request.Error(), "");
}

TEST_F(BackendServerTest, AMomentWithoutMemoryDoesntCloseTheServer) {
    const BackendServer server({.Port = 0}, {Folder()});
    Link = MakeServerLink(server.Url());
    acceptsToFail = 3;
    EXPECT_TRUE(Ask(LoginWithCustomIDRequest{{}, NewSecret(), true}));
    EXPECT_EQ(acceptsToFail, 0);
}

TEST_F(BackendServerTest, StrangersEventsLeaveTheDiskToTheAccounts) {
    std::filesystem::create_directories(Folder());
    for (const auto& [spaceLeft, code] : {std::pair(uintmax_t(0), 200), {UINTMAX_MAX, 507}})
        EXPECT_EQ(ReportsDesk(Folder(), spaceLeft).AppendEvents("", R"({"event":"A"})"), code);
}

// The library's search through several parts can be made to last for minutes, one through ranges takes the
// stack, and it compresses slowly.
TEST_F(BackendServerTest, ACheapRequestCostsTheServerLittle) {
    const BackendServer server({.Port = 0}, {Folder()});
    httplib::Client visitor(server.Url());
    const auto inParts = visitor.Post("/Client/GetTitleData",
                                      "--x\r\nContent-Disposition: form-data; name=\"\"\r\n\r\n\r\n--x--\r\n",
                                      "multipart/form-data; boundary=x");
    ASSERT_TRUE(inParts);
    EXPECT_EQ(inParts->status, 415);
    const auto compressed =
        visitor.Post("/Client/GetTitleData", {{"Accept-Encoding", "br"}}, "{}", "application/json");
    ASSERT_TRUE(compressed);
    EXPECT_FALSE(compressed->has_header("Content-Encoding"));
    std::string ranges = "bytes=0-0";
    while (ranges.size() < 8000) ranges += ",0-0";
    const auto inRanges = visitor.Post("/Client/GetTitleData", {{"rAnge", ranges}}, "{}", "application/json");
    ASSERT_TRUE(inRanges);
    EXPECT_EQ(inRanges->status, compressed->status) << "they are passed over";
}

}  // namespace

}  // namespace Veskaran::VantleCommon::PlayFab
