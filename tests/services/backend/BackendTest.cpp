/*
 * Runs the account backend on a temporary folder, sends it JSON requests as a client would, and
 * checks its answers, its SQLite file and its copies. A request goes from Do through Send to
 * Service->Handle, under whatever session Ticket holds at that moment, so a test changes players
 * by assigning Ticket. Time stands still unless a test moves Now. Start replaces the running
 * backend by a new one on the same folder, which is how tests check what outlasts a restart and
 * how a changed operator.json takes effect.
 */
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <list>
#include <set>

#include "assets/GameplayModifierAssets.h"
#include "assets/MetaGameAssets.h"
#include "assets/economy/AchievementAsset.h"
#include "assets/economy/InventoryAssets.h"
#include "common/text/LetterCase.h"
#include "services/backend/DatabaseCopies.h"
#include "services/users/UserStatKey.h"
#include "tests/services/backend/BackendWorld.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::VantleCommon::PlayFab {

namespace {

using enum PlayFabErrorCode;

// A test begins with a backend that isn't shared and with ann signed in, her account having just
// been created. Sessions run out, so tests that move the clock by weeks have to sign in again
// before they send more.
class BackendTest : public BackendWorld {
protected:
    static constexpr int Hour = 3600;

    BackendTest() {
        Start();
        Ticket = SignIn("ann").SessionTicket;
    }
    void Start(bool isShared = false) {
        // emplace destroys the old backend before it builds the new one, so the two don't have the
        // database open at once. If the constructor throws, Service is left empty. The clock is
        // read through the lambda, so a later change of Now takes effect without a restart.
        Service.emplace(BackendSettings{Folder(), isShared, [this] { return Now; }});
    }

    template <class Request>
    BackendAnswer Send(const Request& request) {
        return Service->Handle(Request::Operation, Ticket, Common::ToJson(request));
    }
    template <class Request>
    typename Request::Result Do(const Request& request) {
        // A refusal becomes an exception that carries the answer, so a preparatory step that fails
        // ends the test instead of falsifying what follows. Use Send where a refusal is expected.
        const BackendAnswer answer = Send(request);
        if (!answer.IsSuccess) throw std::runtime_error(answer.Json);
        return ParseJson<typename Request::Result>(answer.Json).value();
    }
    template <class Result>
    Result Run(const ExecuteCloudScriptRequest& request) {
        // The script's result is a JSON text inside the JSON answer, hence the second parse after
        // the one in Do.
        return ParseJson<Result>(Do(request).FunctionResult).value();
    }
    static std::optional<PlayFabErrorCode> Refusal(const BackendAnswer& answer) {
        // Nothing means success, so a test can compare with std::nullopt to demand that a request
        // is accepted.
        return answer.IsSuccess ? std::nullopt
                                : std::optional(ParseJson<PlayFabError>(answer.Json).value().Error);
    }

    LoginResult SignIn(const char* device) {
        // The last argument allows an account to be created for an unknown device. The request for
        // combined info is what fills InfoResultPayload, which the tests of store offers read.
        // Ticket stays as it is; callers assign it if they want to act as this player.
        return Do(LoginWithCustomIDRequest{{"", GetPlayerCombinedInfoRequestParams{}}, device, true});
    }
    std::string Bought(const char* item) { return Do(Buy(item, 10)).Items.at(0).ItemInstanceId; }
    int Count(const char* item) { return CountOf(Do(GetUserInventoryRequest{}), item); }
    int Balance() { return Do(GetUserInventoryRequest{}).VirtualCurrency.at("SC"); }
    static ExecuteCloudScriptRequest Unlock(const std::string& item) {
        return Script("UnlockItem", UnlockItemParams{item});
    }
    // Every row of every table.
    static std::string Dump() {
        Database database(Folder() / "backend.db", "");
        // The queries are passed as bare pointers, so their texts have to stay where they are
        // while the tables are read. A list keeps its elements in place as it grows, while a
        // vector could move them.
        std::list<std::string> queries;
        std::string dump;
        for (auto tables = database.Query("SELECT name FROM sqlite_schema WHERE type = 'table'");
             tables.Next();) {
            const std::string table = tables.Text(0);
            // The number of columns is asked of SQLite, so a column added to a table later is
            // dumped too.
            const int64_t columns = database.Number("SELECT COUNT(*) FROM pragma_table_info(?)", table);
            for (auto rows = database.Query(queries.emplace_back("SELECT * FROM " + table).c_str());
                 rows.Next();)
                for (int column = 0; column < columns; ++column) dump += rows.Text(column) + "|";
        }
        return dump;
    }

    // Corresponds to 2033-05-18 03:33:20 UTC; adding to it counts in seconds.
    UtcTime Now{2'000'000'000};
    std::optional<Backend> Service;
    std::string Ticket;
};

TEST_F(BackendTest, WhatIsRefusedChangesNothing) {
    Do(Claim("Wage"));
    const std::string strangersBox = Bought("Box"), strangersPick = Bought("Pick");
    Do(AddUsernamePasswordRequest{"ann@example.org", "long enough"});
    Ticket = SignIn("bob").SessionTicket;
    Do(Claim("Wage"));
    Do(Buy("Hat", 100));
    Do(Script("TriggerStoreOffer", TriggerStoreOfferParams{"SellsCape"}));
    const std::string box = Bought("Box"), safe = Bought("Safe");
    // Puts this balance at the largest 32-bit value for both players, so that the Hoard claim
    // below can't be added to it and has to end in LimitExceeded.
    Database(Folder() / "backend.db", "INSERT INTO balances SELECT id, 'HC', 2147483647 FROM accounts");
    const std::string before = Dump();

    for (const std::string& operation : Backend::Operations()) {
        SCOPED_TRACE(operation);
        // The ticket is valid here, so the refusal can only come from the JSON: nothing, a cut-off
        // object, and values that aren't objects.
        for (const char* json : {"", "{", "[]", "7"})
            EXPECT_EQ(Refusal(Service->Handle(operation, Ticket, json)), InvalidRequest);
        // An operation that newly does without a ticket fails here unless it is a login, a
        // registration or the recovery mail, the ones a player needs before he has a session.
        if (!Backend::NeedsTicket(operation)) {
            EXPECT_TRUE(operation.starts_with("Login") || operation.starts_with("Register") ||
                        operation == "SendAccountRecoveryEmail");
            continue;
        }
        // The hash is tried as well, because that is the form in which the database keeps secrets:
        // whoever reads a row must not be able to use it as a ticket.
        for (const std::string& ticket : {std::string(), HashOfSecret(Ticket)})
            EXPECT_EQ(Refusal(Service->Handle(operation, ticket, "{}")), NotAuthenticated);
    }
    // The requests are sent in this order while the array is built, and checked afterwards; as
    // they are refused, none should affect the next. Bob has 1000 - 100 - 10 - 10 = 880 left, too
    // little for the Cape. The Fair sells the Box for 8, so even the ordinary price of 10 is wrong
    // there. Two statistics in one request are refused together if one is.
    const std::pair<BackendAnswer, PlayFabErrorCode> cases[] = {
        {Send(Buy("Box", 9)), WrongPrice},
        {Send(Buy("Box", -10)), WrongPrice},
        {Send(Buy("Box", 10, "Fair")), WrongPrice},
        {Send(PurchaseItemRequest{"", "", "Box", "RM", 10}), WrongPrice},
        {Send(Buy("Safe", 8, "Fair")), NotFound},
        {Send(Buy("Gem", 0)), NotFound},
        {Send(Buy("Hat", 100)), NotAllowed},
        {Send(Buy("Cape", 1000)), InsufficientFunds},
        {Send(UnlockContainerInstanceRequest{strangersBox}), NotFound},
        {Send(UnlockContainerInstanceRequest{safe, strangersPick}), NotFound},
        {Send(UnlockContainerInstanceRequest{safe, box}), NotAllowed},
        {Send(UnlockContainerInstanceRequest{"' OR 1 --"}), NotFound},
        {Send(Script("Transmog", TransmogParams{"AnyGem", {box, strangersBox}})), NotFound},
        {Send(Script("Transmog", TransmogParams{"AnyGem", {box, box}})), NotFound},
        {Send(Script("Transmog", TransmogParams{"AnyGem", {box, safe}})), NotAllowed},
        {Send(Script("Transmog", TransmogParams{"Hat", {}})), NotAllowed},
        {Send(ExecuteCloudScriptRequest{"UpdateDrop", "{"}), InvalidRequest},
        {Send(Claim("Hat")), NotAllowed},
        {Send(Claim("Hoard")), LimitExceeded},
        {Send(Unlock("Hat")), NotAllowed},
        {Send(Unlock("RewardAchievement010")), NotAllowed},
        {Send(Unlock("RewardSignet02")), NotAllowed},
        {Send(UpdatePlayerStatisticsRequest{{{"Rank", 3}, {"Riches", 1}}}), NotFound},
        {Send(UpdateUserTitleDisplayNameRequest{"ab"}), InvalidRequest},
        {Send(UpdateUserDataRequest{{{"Key", std::string(Backend::MaxRequestSize, 'x')}}}), LimitExceeded},
        {Send(LinkCustomIDRequest{"ann"}), AccountAlreadyLinked},
        {Send(LoginWithCustomIDRequest{{}, "cid"}), AccountNotFound},
        {Send(LoginWithEmailAddressRequest{{}, "ann@example.org", "wrong guess"}), InvalidEmailOrPassword},
        {Send(RegisterPlayFabUserRequest{{}, "ANN@example.org", "another one"}), EmailAddressNotAvailable},
        {Send(RegisterPlayFabUserRequest{{}, "cid@example", "long enough"}), InvalidEmailAddress},
        {Send(RegisterPlayFabUserRequest{{}, "cid@example.org", "shorter"}), InvalidPassword},
        {Send(MatchmakeRequest{}), ServiceUnavailable}};
    for (const auto& row : cases) EXPECT_EQ(Refusal(row.first), row.second) << &row - cases << row.first.Json;
    // Compares the tables' full contents, so half a purchase would show, and so would a row
    // written for a wrong password.
    EXPECT_EQ(Dump(), before);
}

TEST_F(BackendTest, SecretsAreStoredAsHashesAndRunOut) {
    const LoginResult login = SignIn("a device's secret");
    Ticket = login.SessionTicket;
    Do(AddUsernamePasswordRequest{"ann@example.org", "open sesame"});
    const std::string token = Do(GetRoomTokenRequest{}).Token;
    // Looks for parts of the password and of the device's ID too, so that a secret stored within a
    // longer text would also be found.
    for (const std::string& secret : {Ticket, token, std::string("sesame"), std::string("device's")})
        EXPECT_EQ(Dump().find(secret), std::string::npos);
    EXPECT_EQ(std::filesystem::status(Folder() / "backend.db").permissions(), std::filesystem::perms(0600));
    EXPECT_EQ(Do(LoginWithEmailAddressRequest{{}, "Ann@example.org", "open sesame"}).PlayFabId,
              login.PlayFabId);

    const uint64_t account = ParseBackendId(login.PlayFabId).value();
    // The two kinds of token can't stand in for each other. A room token belongs to one account
    // and is used up by the first success, but the attempt under another account before it leaves
    // it valid.
    EXPECT_EQ(Refusal(Service->Handle("GetUserInventory", token, "{}")), NotAuthenticated);
    EXPECT_FALSE(Service->RedeemRoomToken(account, Ticket));
    EXPECT_FALSE(Service->RedeemRoomToken(account + 1, token));
    EXPECT_TRUE(Service->RedeemRoomToken(account, token));
    EXPECT_FALSE(Service->RedeemRoomToken(account, token));
    Now = Now + 8 * 24 * Hour;
    EXPECT_EQ(Refusal(Send(GetUserInventoryRequest{})), NotAuthenticated);
}

TEST_F(BackendTest, ARequestIsReadWhileOthersUseTheDatabase) {
    std::promise<void> isBusy, mayGoOn;
    // This clock may be asked only once: a second call would throw, as both promises are used up.
    // So neither the constructor nor the malformed request may ask for the time. The slow request
    // stops here in the middle of its work, until the test lets it go on.
    Service.emplace(BackendSettings{Folder(), false, [&] {
                                        isBusy.set_value();
                                        mayGoOn.get_future().wait();
                                        return Now;
                                    }});
    const auto slow = std::async(std::launch::async, [&] { return Send(GetUserInventoryRequest{}); });
    isBusy.get_future().wait();
    const auto malformed =
        std::async(std::launch::async, [&] { return Service->Handle("GetTitleData", Ticket, "["); });
    // EXPECT rather than ASSERT, because returning early would destroy the futures first, and
    // theirs wait for threads that mayGoOn hasn't released yet.
    EXPECT_EQ(malformed.wait_for(std::chrono::seconds(5)), std::future_status::ready);
    mayGoOn.set_value();
}

TEST_F(BackendTest, StrangersCantGuessAndTheOperatorCanBan) {
    const LoginWithEmailAddressRequest guess{{}, "bob@example.org", "a wild guess"};
    // No account has this address, yet the answer is the same as for a wrong password, so it
    // doesn't tell whether one exists.
    for (int i = 0; i < 10; ++i) EXPECT_EQ(Refusal(Send(guess)), InvalidEmailOrPassword);
    EXPECT_EQ(Refusal(Send(guess)), TooManyAttempts);

    Do(AddUsernamePasswordRequest{"ann@example.org", "long enough"});
    Ticket = SignIn("bob").SessionTicket;
    const auto probe = [this] {
        return Refusal(Send(AddUsernamePasswordRequest{"ann@example.org", "long enough"}));
    };
    // Goes on until the answer changes, but at most sixty times, so the exact limit can be altered
    // without touching the test.
    for (int probes = 0; probes < 60 && probe() == EmailAddressNotAvailable; ++probes) continue;
    EXPECT_EQ(probe(), TooManyAttempts) << "nobody learns which of many addresses have accounts";
    Ticket = SignIn("ann").SessionTicket;

    // The ID is written in lower case to check that the ban doesn't depend on the case the
    // operator types. The ticket was issued before the ban and has to stop working as well.
    Vantle::ReplaceFile(Folder() / "operator.json",
                        R"({"BannedAccounts": [")" + Common::ToLower(SignIn("ann").PlayFabId) + R"("]})");
    Start(true);
    EXPECT_EQ(Refusal(Send(GetUserInventoryRequest{})), AccountBanned);
    EXPECT_EQ(Refusal(Send(LoginWithCustomIDRequest{{}, "XboxOne_FFFFFFFFFFFFFFFF", true})), InvalidRequest);

    std::filesystem::remove(Folder() / "operator.json");
    // A folder in the file's place can't be read as settings, unlike a missing file, which just
    // means that there are none.
    std::filesystem::create_directory(Folder() / "operator.json");
    EXPECT_THROW(Start(true), std::runtime_error) << "rather than serve without the bans";
}

TEST_F(BackendTest, WhoHasHadNoAnswerToHisNewPasswordCanSendItAgain) {
    Start(true);
    const auto signUp = [this](const char* password) {
        return Refusal(Send(RegisterPlayFabUserRequest{{}, "bob@example.org", password}));
    };
    // The second, equal request stands for a client that has missed the first answer; it has to
    // succeed like the first.
    for (int time = 0; time < 2; ++time) EXPECT_EQ(signUp("open sesame"), std::nullopt);
    for (int guess = 0; guess < 10; ++guess) EXPECT_EQ(signUp("a wrong guess"), EmailAddressNotAvailable);
    // After ten wrong guesses even the right password gets the answer of a wrong one, so repeating
    // a registration can't be used to find out a password.
    EXPECT_EQ(signUp("open sesame"), EmailAddressNotAvailable) << "nobody can go on guessing";
    for (int probe = 0; probe < 30; ++probe) signUp("a wrong guess");
    EXPECT_EQ(signUp("a wrong guess"), TooManyAttempts) << "nor look up many addresses";

    for (int time = 0; time < 2; ++time) Do(AddUsernamePasswordRequest{"ann@example.org", "open sesame"});
    EXPECT_EQ(Refusal(Send(AddUsernamePasswordRequest{"ann@example.org", "another one"})),
              AccountAlreadyLinked);
    EXPECT_EQ(Refusal(Send(AddUsernamePasswordRequest{"bob@example.org", "open sesame"})),
              AccountAlreadyLinked);
}

TEST_F(BackendTest, WhatWasMistypedCanBeCorrectedUntilAnotherDeviceHasTheAccount) {
    Do(AddUsernamePasswordRequest{"anm@example.org", "open sesame"});
    const auto correct = [this](const char* email, const char* device) {
        // The last field names the device that asks. A correction is accepted only if that device
        // is linked to the account, as the two calls below show.
        return Refusal(Send(AddUsernamePasswordRequest{email, "open barley", "", device}));
    };
    EXPECT_EQ(correct("ann@example.org", "another's device"), AccountAlreadyLinked);
    EXPECT_EQ(correct("ann@example.org", "ann"), std::nullopt);
    EXPECT_FALSE(Send(LoginWithEmailAddressRequest{{}, "anm@example.org", "open sesame"}).IsSuccess);
    EXPECT_TRUE(Send(RegisterPlayFabUserRequest{{}, "anm@example.org", "open wheat"}).IsSuccess)
        << "it is somebody else's";
    EXPECT_TRUE(Send(LoginWithEmailAddressRequest{{}, "ann@example.org", "open barley"}).IsSuccess);
    // A second device ends the time for corrections: from here on somebody else may rely on the
    // address, and ann's own device is refused too.
    Do(LinkCustomIDRequest{"ann's laptop"});
    EXPECT_EQ(correct("bob@example.org", "ann"), AccountAlreadyLinked);
}

TEST_F(BackendTest, WhoeverStealsADeviceLaterCantReplaceItsOwnersAddress) {
    Do(AddUsernamePasswordRequest{"ann@example.org", "open sesame"});
    // The same request from the same device would have been accepted at first; after eight days it
    // isn't, although ann's device is still linked.
    Now = Now + 8 * 24 * Hour;
    Ticket = SignIn("ann").SessionTicket;
    EXPECT_EQ(Refusal(Send(AddUsernamePasswordRequest{"thief@example.org", "open barley", "", "ann"})),
              AccountAlreadyLinked);
}

TEST_F(BackendTest, WrongGuessesFromElsewhereDontLockTheOwnerOut) {
    Do(AddUsernamePasswordRequest{"ann@example.org", "open sesame"});
    const auto signIn = [this](const char* sender, const char* password, const char* device) {
        const LoginWithEmailAddressRequest request{{}, "ann@example.org", password, device};
        // Sent without a ticket and with a sender of its own, because wrong guesses are counted by
        // where they come from.
        return Refusal(Service->Handle(request.Operation, "", Common::ToJson(request), sender));
    };
    for (int i = 0; i < 10; ++i) EXPECT_EQ(signIn("1.1.1.1", "a wild guess", "bob"), InvalidEmailOrPassword);
    EXPECT_EQ(signIn("1.1.1.1", "open sesame", "bob"), TooManyAttempts);
    // cid isn't linked to the account, so it gets in thanks to its other sender. The devices below
    // get in from the blocked sender because they are linked.
    EXPECT_EQ(signIn("2.2.2.2", "open sesame", "cid"), std::nullopt);
    Do(LinkAndroidDeviceIDRequest{"ann's phone"});
    for (const char* own : {"ann", "ann's phone"})
        EXPECT_EQ(signIn("1.1.1.1", "open sesame", own), std::nullopt) << "shares the guesser's address";
}

TEST_F(BackendTest, WhoeverHasToWaitForOthersWithHisPasswordCanTryAgainAtOnce) {
    Do(AddUsernamePasswordRequest{"ann@example.org", "open sesame"});
    const LoginWithEmailAddressRequest request{{}, "ann@example.org", "open sesame"};
    std::vector<std::future<bool>> pupils;
    for (int pupil = 0; pupil < 8; ++pupil)
        pupils.push_back(std::async(std::launch::async, [&] {
            // Allows at least 20 seconds, 1000 attempts with pauses of 20 milliseconds. Being
            // turned away while others are served must not count as a wrong guess, or eight pupils
            // with the right password would lock each other out.
            for (int attempt = 0; attempt < 1000; ++attempt) {
                if (Send(request).IsSuccess) return true;
                std::this_thread::sleep_for(std::chrono::milliseconds(20));
            }
            return false;
        }));
    for (auto& pupil : pupils) EXPECT_TRUE(pupil.get());
}

TEST_F(BackendTest, StrangersCantFillTheDisk) {
    const auto createAccount = [this](const char* sender, int number) {
        // The number makes the device's ID, so calling this again with the same number signs in to
        // the existing account instead of creating one.
        const LoginWithCustomIDRequest request{{}, std::string(40, 'x') + std::to_string(number), true};
        return Service->Handle(request.Operation, "", Common::ToJson(request), sender);
    };
    const UtcTime start = Now;
    Vantle::ReplaceFile(Folder() / "operator.json", R"({"NewAccountsPerDay": 20})");
    Start(true);
    for (int i = 0; i < 20; ++i) EXPECT_EQ(Refusal(createAccount("1.1.1.1", i)), std::nullopt);
    // The limit of 20 holds for one sender: number 20 is his twenty-first account and is refused,
    // while another sender can still create one below.
    EXPECT_EQ(Refusal(createAccount("1.1.1.1", 20)), TooManyAttempts);
    EXPECT_EQ(Refusal(createAccount("1.1.1.1", 7)), std::nullopt) << "it exists";
    const BackendAnswer another = createAccount("2.2.2.2", 21);
    ASSERT_TRUE(another.IsSuccess);

    Ticket = ParseJson<LoginResult>(another.Json).value().SessionTicket;
    const std::string page =
        std::string(1, '\0') + std::string(9000, 'x');  // SQLite counts letters up to a 0
    // Four pages come to about 36,000 bytes and are accepted; four more would make about 72,000
    // and are refused. The 0 at the start makes sure that bytes are counted.
    EXPECT_TRUE(Send(UpdateUserDataRequest{{{"1", page}, {"2", page}, {"3", page}, {"4", page}}}).IsSuccess);
    EXPECT_EQ(Refusal(Send(UpdateUserDataRequest{{{"5", page}, {"6", page}, {"7", page}, {"8", page}}})),
              LimitExceeded);

    // A player who has come back on another day keeps his account, as does one who has given an e-mail or
    // played a match. A clock that has just been set takes none, nor does one that began with 1970.
    Do(AddUsernamePasswordRequest{"ann@example.org", "long enough"});
    Ticket = ParseJson<LoginResult>(createAccount("3.3.3.3", 30).Json).value().SessionTicket;
    Do(UpdatePlayerStatisticsRequest{{{"GamesCompleted", 1}}});
    Ticket = ParseJson<LoginResult>(createAccount("1.1.1.1", 5).Json).value().SessionTicket;
    Do(UpdatePlayerStatisticsRequest{{{"GamesCompleted", 0}}, "a claim is no match"});
    // Account 7 comes back 30 hours later, which is another day whatever the hour. The sign-in
    // under a clock of 1970 must not undo that, and account 22 begins under that clock.
    Now = start + 30 * Hour;
    createAccount("2.2.2.2", 7);
    Now = UtcTime{100};
    createAccount("2.2.2.2", 7);
    createAccount("2.2.2.2", 22);
    // Days since the start, hours for which the clock then runs on steadily, and accounts left.
    // There are 24: ann, 0 to 19, 21, 22 and 30. After 91 days and 13 steady hours four remain:
    // ann with her address, 30 with its match, 7 that came back and 22 that began in 1970. Right
    // after the jump to day 91 nothing is removed yet.
    for (const auto& [days, hoursOfTrial, left] : {std::tuple(89, 13, 24), {91, 0, 24}, {91, 13, 4}}) {
        Now = start + days * 24 * Hour;
        for (const UtcTime end = Now + hoursOfTrial * Hour; Now <= end; Now = Now + 600) Service->Tend();
        EXPECT_EQ(Database(Folder() / "backend.db").Number("SELECT count(*) FROM accounts"), left);
    }
}

TEST_F(BackendTest, ADatabaseOfTheFirstVersionIsTakenOver) {
    Service.reset();
    std::filesystem::remove_all(Folder());
    // Builds the old database from its SQL text, read relative to the working directory. The
    // backend is closed and its folder removed beforehand, so nothing of the present version is
    // left in it.
    Database(Folder() / "backend.db",
             Vantle::ReadFile("tests/services/backend/accounts-1.sql").value().c_str());
    Now = UtcTime::Now();
    // The second round makes sure that a database already taken over is opened again without being
    // converted twice or losing anything.
    for (int start = 0; start < 2; ++start) {
        Start(true);
        Service->Tend();
        Ticket = SignIn("a device of last year, long enough").SessionTicket;
        EXPECT_EQ(Do(GetPlayerStatisticsRequest{}).Statistics.at(0).Value, 7);
        EXPECT_EQ(Count("ChestWayside"), 3);
    }
}

TEST_F(BackendTest, ADamagedDatabaseIsReplacedByItsCopy) {
    const std::filesystem::path database = Folder() / "backend.db";
    const auto damage = [&](int kind) {
        // Has to be read before kind 0 removes the file, since file_size throws for a missing one.
        const auto size = std::filesystem::file_size(database);
        if (kind == 0) std::filesystem::remove(database);
        if (kind == 1) std::filesystem::resize_file(database, 0);
        if (kind == 2) std::filesystem::resize_file(database, size / 2);
        if (kind < 3) return;
        std::fstream file(database, std::ios::in | std::ios::out | std::ios::binary);
        // Kind 3 overwrites the beginning with its header; kind 4 leaves the first 4096 bytes
        // whole, so the damage shows only further in. Opening for reading and writing keeps the
        // other bytes, where writing alone would empty the file.
        file.seekp(kind == 3 ? 0 : 4096);
        file << std::string(size / 2, '?');
    };
    // Made on a day when the clock was wrong.
    Database(database).CopyTo(Folder() / "copies/backend.db.2099-01-01");
    // Comes after the copy dated 2099, which therefore lacks the wage: a balance of 1000 below
    // shows that a copy isn't chosen by the latest date in its name. The copy with the wage is
    // made by the backend itself.
    Do(Claim("Wage"));
    for (int kind = 0; kind < 5; ++kind) {
        SCOPED_TRACE(kind);
        Service.reset();
        damage(kind);
        Start();
        EXPECT_NE(Service->Restored(), "");
        Ticket = SignIn("ann").SessionTicket;
        EXPECT_EQ(Balance(), 1000);
        // Another start finds the restored database whole, so a restoration is reported once and
        // not at each start.
        Start();
        EXPECT_EQ(Service->Restored(), "");
    }
    // The damaged ones are kept, also on a stick, whose disk would refuse a name with a colon.
    int kept = 0;
    for (const auto& file : std::filesystem::directory_iterator(Folder())) {
        kept += file.path().string().find(".damaged-") != std::string::npos;
        EXPECT_EQ(file.path().string().find(':'), std::string::npos) << file.path();
    }
    EXPECT_GT(kept, 0);
    Service.reset();
    std::filesystem::remove_all(Folder() / "copies");
    damage(3);
    // Without copies a shared server refuses to start and leaves the damaged file in place, while
    // a backend that isn't shared begins with an empty database, so ann counts as new there.
    EXPECT_THROW(Start(true), std::runtime_error) << "the operator may have a copy elsewhere";
    EXPECT_TRUE(std::filesystem::exists(database));
    Start();
    EXPECT_NE(Service->Restored(), "");
    EXPECT_TRUE(SignIn("ann").NewlyCreated) << "a player goes on with a new account";
}

TEST_F(BackendTest, TheNewestCopyIsKnownWhateverTheClockSaysAndSaid) {
    const std::filesystem::path database = Folder() / "backend.db", copies = Folder() / "copies";
    // The copies hold one, two and three taps, worth 10 each, under dates that contradict the
    // order in which they were made. Going by the names would restore the first, with a balance of
    // 10; the balance of 30 belongs to the third.
    for (const char* day : {"2099-01-02", "2001-01-01", "2099-01-01"}) {
        Do(Claim("Tap"));
        DatabaseCopies(database).Make();
        std::filesystem::rename(copies / ("backend.db." + UtcTime::Now().ToString().substr(0, 10)),
                                copies / (std::string("backend.db.") + day));
    }
    Service.reset();
    Vantle::ReplaceFile(database, "damaged");
    Start();
    Ticket = SignIn("ann").SessionTicket;
    EXPECT_EQ(Balance(), 30);
}

TEST_F(BackendTest, AFolderThatSomebodyHasSentHoldsNobodyUp) {
    const std::filesystem::path database = Folder() / "backend.db";
    Service.reset();
    {
        // The scope closes this connection before the backend starts. The trigger would abort the
        // insertion of a ticket, so the sign-in below succeeds only if it doesn't run.
        const Database sent(database,
                            "CREATE TRIGGER endless AFTER INSERT ON tickets "
                            "BEGIN SELECT RAISE(ABORT, 'what was sent runs'); END");
    }
    Start();
    EXPECT_FALSE(SignIn("ann").NewlyCreated);
    Service.reset();
    std::filesystem::remove(database);
    // Opening a pipe to read normally waits until somebody writes to it, so a start that opened it
    // like a file would hang.
    ASSERT_EQ(mkfifo(database.c_str(), 0600), 0);
    Start();
    EXPECT_FALSE(SignIn("ann").NewlyCreated) << "its copy has taken the pipe's place";
}

TEST_F(BackendTest, AccountsWaitForADiskThatIsAway) {
    const std::filesystem::path disk = "/dev/shm/accounts test " + std::to_string(getpid()),
                                away = disk.string() + " away", empty = Folder().string() + " unmounted";
    // Imitates mounting by making the backend's folder a link to another one. remove_all on a link
    // removes the link itself and leaves what it leads to, so the disk's accounts survive a
    // change.
    const auto mount = [](const std::filesystem::path& place) {
        std::filesystem::create_directories(place);
        std::filesystem::remove_all(Folder());
        std::filesystem::create_symlink(place, Folder());
    };
    Service.reset();
    mount(disk);
    // An absent disk can be told from an empty folder only if the two lie on different disks, so
    // the test means nothing without a second one.
    if (Vantle::DiskOf(disk) == Vantle::DiskOf(testing::TempDir())) GTEST_SKIP() << "there is only one disk";
    Start();
    Ticket = SignIn("ann").SessionTicket;
    std::filesystem::rename(disk, away);
    mount(empty);
    // The link now leads to an empty folder on another disk. The request has to fail without
    // creating a database there, since accounts made there would be out of sight once the disk is
    // back.
    EXPECT_FALSE(Send(Claim("Wage")).IsSuccess);
    EXPECT_TRUE(std::filesystem::is_empty(empty));
    std::filesystem::rename(away, disk);
    mount(disk);
    // The backend wasn't restarted: it has to find the returned disk by itself, and the wage
    // refused before can now be claimed.
    Do(Claim("Wage"));
    EXPECT_EQ(Balance(), 1000);
    Service.reset();
    for (const auto& folder : {disk, empty}) std::filesystem::remove_all(folder);
}

TEST_F(BackendTest, APathThatIsTooLongForADatabaseIsNamedAsSuch) {
    // Each name has 250 letters and is allowed by itself on Linux, so it is the whole path that is
    // too long.
    const std::filesystem::path folder = Folder() / std::string(250, 'a') / std::string(250, 'b');
    try {
        Service.emplace(BackendSettings{folder});
        FAIL();
    } catch (const std::runtime_error& error) {
        EXPECT_NE(std::string(error.what()).find("longer than 504 bytes"), std::string::npos) << error.what();
    }
}

TEST_F(BackendTest, ACopyThatFailsIsTriedAgainOnlyAfterAnHour) {
    const std::filesystem::path database = Folder() / "backend.db";
    Service.reset();
    std::filesystem::remove_all(Folder() / "copies");
    // Read after the backend has closed the database, so that the file alone can later be put back
    // byte for byte.
    const std::string whole = Vantle::ReadFile(database).value();
    Start(true);
    const auto write = [&](size_t from, const std::string& bytes) {
        std::fstream file(database, std::ios::in | std::ios::out | std::ios::binary);
        file.seekp(std::streamoff(from));
        file << bytes;
    };
    const size_t middle = whole.size() / 2;
    write(middle, std::string(whole.size() - middle, '?'));
    EXPECT_THROW(Service->Tend(), std::runtime_error);
    write(middle, whole.substr(middle));
    // The file is whole again, and still this fails: within the hour the earlier failure stands
    // and no new copy is tried. Once the clock has moved by an hour, the same call succeeds.
    EXPECT_THROW(Service->Tend(), std::runtime_error);
    EXPECT_TRUE(std::filesystem::is_empty(Folder() / "copies"));
    Now = Now + Hour;
    Service->Tend();
    EXPECT_FALSE(std::filesystem::is_empty(Folder() / "copies"));
}

TEST_F(BackendTest, TheOperatorReadsWhyItsCopiesFolderCantBeUsed) {
    Service.reset();
    std::filesystem::remove_all(Folder() / "copies");
    // The link leads nowhere, so the folder can't be used. The message has to name the link's
    // target, which tells the operator what is absent.
    std::filesystem::create_symlink("/absent disk", Folder() / "copies");
    Start(true);
    std::string told;
    try {
        Service->Tend();
    } catch (const std::exception& error) {
        told = error.what();
    }
    EXPECT_NE(told.find("/absent disk"), std::string::npos) << told;
}

TEST_F(BackendTest, ACopyThatTheOperatorPutsBackIsntMixedWithWhatCameAfterIt) {
    const std::filesystem::path database = Folder() / "backend.db", log = database.string() + "-wal";
    Do(Claim("Wage"));
    Database(database).CopyTo(Folder() / "yesterday");
    Do(Claim("Wage"));
    // SQLite keeps recent changes in this log beside the database. It is copied while the backend
    // runs, because closing the database normally merges and removes it.
    std::filesystem::copy(log, Folder() / "log");
    Service.reset();
    std::filesystem::rename(Folder() / "yesterday", database);
    // The log holds the second wage, but the database put back has just the first. Applying one to
    // the other would mix two states, so the balance has to be 1000 and not 2000, and the database
    // must not count as damaged.
    std::filesystem::rename(Folder() / "log", log);  // as after a power cut
    Start();
    EXPECT_EQ(Service->Restored(), "");
    Ticket = SignIn("ann").SessionTicket;
    EXPECT_EQ(Balance(), 1000);
}

TEST_F(BackendTest, CopiesCostTheOperatorNeitherFilesNorTheRestOfAFullDisk) {
    // Names chosen to resemble those of the backend's own copies and temporary files, and more
    // files than a tidying by number would leave. A restart has to keep them.
    std::vector<std::filesystem::path> own{Folder() / "backend.db.newest", Folder() / "site.new2/index"};
    for (int number = 0; number < 9; ++number)
        own.push_back(Folder() / "copies" / std::to_string(number) / "letter");
    for (int number = 0; number < 9; ++number)
        own.push_back(Folder() / "copies" / ("letter" + std::to_string(number)));
    for (const auto& file : own) Vantle::ReplaceFile(file, "x");
    Service.reset();
    Start();
    for (const auto& file : own) EXPECT_TRUE(std::filesystem::exists(file)) << file;

    const std::filesystem::path copy = Folder() / "disk/copy";
    std::filesystem::create_directories(copy.parent_path());
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    // Files may now grow to 20,000 bytes, which stands in for a full disk. The hard limit stays as
    // it was, so the soft one can be raised again afterwards.
    const rlimit small{20'000, before.rlim_max};
    // By default this signal ends the process when a file passes the limit; ignored, it lets the
    // write fail with an error that CopyTo can report.
    signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &small);
    EXPECT_THROW(Database(Folder() / "backend.db").CopyTo(copy), std::runtime_error);
    // Has to follow at once, as the limit holds for the whole process and later tests write larger
    // files.
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_TRUE(std::filesystem::is_empty(copy.parent_path()));
}

TEST_F(BackendTest, ADatabaseThatIsRemovedWhileItIsInUseComesBack) {
    const std::filesystem::path database = Folder() / "backend.db";
    Do(Claim("Wage"));
    for (const char* file : {"backend.db", "backend.db-wal", "backend.db-shm", "copies"})
        std::filesystem::remove_all(Folder() / file);
    Do(Claim("Wage"));
    Service.reset();
    // Without copies, the 2000 below can come only from the database that the running backend
    // wrote again after its files were removed, and both wages have to be in it.
    std::filesystem::remove_all(Folder() / "copies");
    Start();
    Ticket = SignIn("ann").SessionTicket;
    EXPECT_EQ(Balance(), 2000);

    // Puts an equal database in the place of the one in use. The running backend still has the
    // former file open, and what it wrote there would be lost at the next start, so it has to
    // refuse.
    Database(database).CopyTo(database);
    EXPECT_EQ(Refusal(Send(Claim("Wage"))), UnknownError) << "It would be kept in a file that nobody finds";

    Start(true);
    Database(database).CopyTo(database);
    const BackendAnswer told = Send(Claim("Wage"));
    EXPECT_EQ(Refusal(told), UnknownError);
    EXPECT_EQ(told.Json.find(Folder().string()), told.Json.npos) << "strangers would read it";
}

TEST_F(BackendTest, TheOperatorReadsOfATroubleOnceADay) {
    const std::filesystem::path database = Folder() / "backend.db";
    Database(database).CopyTo(database);
    // Six requests, twelve hours apart, meet the same trouble. The message is expected at hours 0,
    // 24 and 48, and not at 12, 36 and 60.
    for (int hour = 0; hour < 72; hour += 12, Now = Now + 12 * Hour) {
        testing::internal::CaptureStderr();
        Send(Claim("Wage"));
        const bool isTold = testing::internal::GetCapturedStderr().find("was replaced") != std::string::npos;
        EXPECT_EQ(isTold, hour % 24 == 0) << hour;
    }
}

TEST_F(BackendTest, PhonesFetchContentWhereTheOperatorKeepsIt) {
    const GetContentDownloadUrlRequest request{"assetbundles/android/1f/Reader Books", "GET"};
    EXPECT_EQ(Refusal(Send(request)), ServiceUnavailable);
    // The address may end with a slash or not; the result has exactly one between address and
    // path, and the space in the name becomes %20.
    for (const char* address : {"https://files.example.org/game", "https://files.example.org/game/"}) {
        Vantle::ReplaceFile(Folder() / "operator.json",
                            std::string(R"({"ContentAddress": ")") + address + R"("})");
        Start();
        EXPECT_EQ(Do(request).URL, "https://files.example.org/game/assetbundles/android/1f/Reader%20Books");
    }
}

TEST_F(BackendTest, AMailedPasswordReplacesTheOldOneOnlyWhenItsOwnerUsesItInTime) {
    const auto signIn = [this](const char* email, const std::string& password) {
        return Send(LoginWithEmailAddressRequest{{}, email, password}).IsSuccess;
    };
    const SendAccountRecoveryEmailRequest recovery{{}, "Ann@example.org"};
    for (const char* email : {"ann@example.org", "bob@example.org"})
        Do(RegisterPlayFabUserRequest{{}, email, "open sesame"});
    EXPECT_EQ(Refusal(Send(recovery)), ServiceUnavailable);

    std::promise<Mail> sent;
    Vantle::ReplaceFile(Folder() / "operator.json", R"({"RecoveryMail": {"Server": "mail.example.org"}})");
    BackendSettings settings{Folder(), false, [this] { return Now; }};
    settings.SendMail = [&sent](const auto&, const Mail& mail, auto) {
        // The promise is moved out of sent before it is fulfilled, so the waiting test can put a
        // new one there at once without touching one still in use.
        std::promise<Mail>(std::move(sent)).set_value(mail);
        return "";
    };
    Service.emplace(settings);
    const auto mailedPassword = [&] {
        std::future<Mail> coming = (sent = {}).get_future();
        Do(recovery);
        const Mail mail = coming.get();
        EXPECT_EQ(mail.To, "ann@example.org");
        // The mail's text ends with the 20 letters of the password and one more character, which
        // is cut off.
        return mail.Body.substr(mail.Body.size() - 21, 20);
    };
    const SendAccountRecoveryEmailRequest ofNobody{{}, "cy@example.org"};
    EXPECT_EQ(Refusal(Send(ofNobody)), AccountNotFound);
    const std::string late = mailedPassword();
    // Exactly an hour is already too late.
    Now = Now + 3600;
    EXPECT_FALSE(signIn("ann@example.org", late));

    const std::string first = mailedPassword(), second = mailedPassword();
    // The third mail of the hour; the next is refused. Asking again doesn't invalidate the earlier
    // passwords, so the first one still works below.
    mailedPassword();
    EXPECT_EQ(Refusal(Send(recovery)), TooManyAttempts);
    EXPECT_EQ(Dump().find(first), std::string::npos);
    EXPECT_FALSE(signIn("bob@example.org", first));
    const LoginWithEmailAddressRequest thief{{}, "ann@example.org", "open sesame"};
    // The old password still opens the account although mails have been sent: a stranger who asks
    // for one can't lock the owner out. Only using a mailed password ends the old one and signs
    // out the devices linked so far.
    Ticket = Do(thief).SessionTicket;
    Do(LinkCustomIDRequest{"thief's device"});
    EXPECT_TRUE(Send(LoginWithCustomIDRequest{{}, "thief's device"}).IsSuccess);
    EXPECT_TRUE(signIn("ann@example.org", first));
    EXPECT_EQ(Refusal(Send(LoginWithCustomIDRequest{{}, "thief's device", true})), NotAllowed);
    Ticket = SignIn("thief's other device").SessionTicket;
    EXPECT_EQ(Refusal(Send(LinkCustomIDRequest{"thief's device", true})), NotAllowed)
        << "it may be the owner's, who would find himself in an account of the thief's";
    Now = Now + 7200;
    // Two hours later the first password has become the account's own and no longer runs out. The
    // second, from the same hour, was never used and is void.
    EXPECT_TRUE(signIn("ann@example.org", first + " ")) << "it was pasted";
    EXPECT_FALSE(signIn("ann@example.org", "open sesame"));
    EXPECT_FALSE(signIn("ann@example.org", second));

    for (int mails = 0; mails < 10; ++mails) EXPECT_EQ(Refusal(Send(ofNobody)), AccountNotFound);
    EXPECT_EQ(Refusal(Send(ofNobody)), TooManyAttempts) << "nobody learns who has an account, or floods him";

    Now = Now + 365 * 24 * Hour;
    // Three mails use up the quota under a clock that is a year ahead. Back in the present, that
    // password must not work, and those mails must not keep new ones from being sent.
    const std::string ofNextYear = mailedPassword();
    for (int mails = 0; mails < 2; ++mails) mailedPassword();
    Now = Now + -365 * 24 * Hour;
    EXPECT_FALSE(signIn("ann@example.org", ofNextYear));
    EXPECT_TRUE(signIn("ann@example.org", mailedPassword())) << "the clock was wrong";
}

TEST_F(BackendTest, WhoeverReplacesAnAddressCantKeepItsOwnerOut) {
    Vantle::ReplaceFile(Folder() / "operator.json", R"({"RecoveryMail": {"Server": "mail.example.org"}})");
    std::string mailed;
    BackendSettings settings{Folder(), true, [this] { return Now; }};
    settings.SendMail = [&mailed](const auto&, const Mail& mail, auto) {
        // The address goes in front of the password, so that signInByMail can cut it off by its
        // length; the mail has to have gone to the very address that was asked for.
        mailed = mail.To + mail.Body.substr(mail.Body.size() - 21, 20);
        return "";
    };
    Service.emplace(settings);
    // Gives the account, or nothing.
    const auto signInByMail = [&](const std::string& email) {
        if (!Send(SendAccountRecoveryEmailRequest{{}, email}).IsSuccess) return std::string();
        const LoginResult login = Do(LoginWithEmailAddressRequest{{}, email, mailed.substr(email.size())});
        // Each sign-in by mail also makes its session the current one. The calls within the checks
        // below therefore matter for the steps after them, and their order can't be changed
        // freely.
        Ticket = login.SessionTicket;
        return login.PlayFabId;
    };
    const std::string own(40, 'a'), thiefs(40, 't'), others(40, 'o');
    const auto replace = [&](const char* email, const std::string& device) {
        return Refusal(Send(AddUsernamePasswordRequest{email, "open barley", "", device}));
    };
    const LoginResult account = Do(LoginWithCustomIDRequest{{}, own, true});
    Ticket = account.SessionTicket;
    Do(AddUsernamePasswordRequest{"ann@example.org", "open sesame"});
    Now = Now + 365 * 24 * Hour;

    signInByMail("ann@example.org");  // by whoever has her mail box for an hour
    Do(LinkCustomIDRequest{thiefs});
    // A year has passed, so her device alone couldn't replace the address any more. The fresh
    // sign-in by mail opens the time for corrections again, and whoever has the mail box makes use
    // of it twice.
    EXPECT_EQ(replace("thief@example.org", thiefs), std::nullopt);
    EXPECT_EQ(signInByMail("thief@example.org"), account.PlayFabId);
    Do(LinkCustomIDRequest{thiefs + "2"});
    EXPECT_EQ(replace("thief@example.com", thiefs + "2"), std::nullopt);
    Ticket = Do(LoginWithCustomIDRequest{{}, others, true}).SessionTicket;
    // An address that was replaced stays reserved for its account for a while, so nobody else can
    // take it before the owner has had time to return.
    EXPECT_EQ(replace("ann@example.org", others), EmailAddressNotAvailable);
    EXPECT_EQ(signInByMail("ann@example.org"), account.PlayFabId);
    // Once the owner is back by her first address, the ones that replaced it no longer lead to the
    // account.
    for (const char* email : {"thief@example.org", "thief@example.com"}) EXPECT_EQ(signInByMail(email), "");

    Do(LinkCustomIDRequest{own + "2"});
    EXPECT_EQ(replace("ann@example.com", own + "2"), std::nullopt);
    // More than a month of regular tending ends the reservation, after which the replaced address
    // leads nowhere and the present one still works.
    for (const UtcTime end = Now + 40 * 24 * Hour; Now < end; Now = Now + 600) Service->Tend();
    EXPECT_EQ(signInByMail("ann@example.org"), "") << "it may be another's by now";
    EXPECT_EQ(signInByMail("ann@example.com"), account.PlayFabId);
}

TEST_F(BackendTest, ADeviceKeepsItsAccountWhileACopyOfItsFolderIsADeviceAnewEachDayOfAYear) {
    const std::string account = Do(LoginWithCustomIDRequest{{}, "desk", true}).PlayFabId;
    std::string former = "desk";
    for (int day = 0; day < 365; ++day) {
        Now = Now + 24 * Hour;
        const std::string present = "live" + std::to_string(day);
        // Creation isn't allowed here, so a forgotten device would end the test rather than get a
        // new account. A year adds 365 links, and the oldest, desk, must not be dropped to make
        // room.
        const LoginResult login = Do(LoginWithCustomIDRequest{{}, former});
        ASSERT_EQ(login.PlayFabId, account);
        Ticket = login.SessionTicket;
        Do(LinkCustomIDRequest{present});
        former = present;
    }
    EXPECT_EQ(Do(LoginWithCustomIDRequest{{}, "desk"}).PlayFabId, account);
}

TEST_F(BackendTest, AMailThatCantBeSentIsToldSoAndDoesntCount) {
    Do(RegisterPlayFabUserRequest{{}, "ann@example.org", "open sesame"});
    Vantle::ReplaceFile(Folder() / "operator.json", R"({"RecoveryMail": {"Server": "mail.example.org"}})");
    BackendSettings settings{Folder(), false, [this] { return Now; }};
    int failures = 5;
    settings.SendMail = [&](const auto&, const Mail&, auto) {
        // Counts on below zero, so the first five mails fail and the later ones succeed. Three may
        // then still be sent, which shows that failures don't use up the quota.
        return failures-- > 0 ? "no such server" : "";
    };
    Service.emplace(settings);
    const auto ask = [this] { return Refusal(Send(SendAccountRecoveryEmailRequest{{}, "ann@example.org"})); };
    for (int mail = 0; mail < 5; ++mail) EXPECT_EQ(ask(), ServiceUnavailable);
    for (int mail = 0; mail < 3; ++mail) EXPECT_EQ(ask(), std::nullopt);
    EXPECT_EQ(ask(), TooManyAttempts);
}

TEST_F(BackendTest, EachWeekHasAnotherBrawlOfRulesThatExist) {
    using namespace QuorvelEngine;
    std::set<std::string> titles;
    for (int week = 0; week < 4; ++week) {
        // The clock moves on by up to a week in each round, and tickets run out.
        Ticket = SignIn("ann").SessionTicket;
        const auto brawl = Run<BrawlRulesData>(Script("GetBrawlHouseRules", EmptyRecord{}));
        titles.insert(brawl.TitleLoc);
        EXPECT_TRUE(GameDatabase::Lookup<BrawlBrandingAsset>(GameDatabaseAssetId(brawl.BrandingId)));
        for (const auto& [rule, option] : brawl.HouseRules)
            EXPECT_TRUE(GameDatabase::Lookup<GameplayModifierAsset>(GameDatabaseAssetId(rule))
                            ->FindOption(GameDatabaseAssetId(option)))
                << option;
        // NextUpdate is in milliseconds, while the clock counts seconds. The jump leads to the
        // moment at which the next brawl is due.
        Now = Now + brawl.NextUpdate / 1000;
    }
    EXPECT_EQ(titles.size(), 4u);
}

TEST_F(BackendTest, ItemsAreBoughtOpenedAndTransmogrified) {
    Do(Claim("Wage"));
    const std::string box = Bought("Box");
    // Equal items share one instance: the second Box raises its uses to 2 instead of adding an
    // entry, so one ID passed twice below stands for two boxes.
    const ItemInstance second = Do(Buy("Box", 8, "Fair")).Items.at(0);
    EXPECT_EQ(std::tuple(second.ItemInstanceId, *second.RemainingUses, *second.UsesIncrementedBy),
              std::tuple(box, 2, 1));
    EXPECT_EQ(
        Run<TransmogResult>(Script("Transmog", TransmogParams{"AnyGem", {box, box}})).GrantedItems.size(),
        1u);
    EXPECT_EQ(Do(UnlockContainerInstanceRequest{Bought("Safe"), Bought("Pick")}).GrantedItems.at(0).ItemId,
              "Gem");
    Start();
    EXPECT_EQ(Do(GetUserInventoryRequest{}).Inventory.size(), 1u);
    EXPECT_EQ(Count("Gem"), 2);
    // 10 and 8 for the boxes, 7 for turning them into a Gem, and 20 for the Safe and the Pick. The
    // restart before makes sure that this was stored.
    EXPECT_EQ(Balance(), 1000 - 10 - 8 - 7 - 20);
}

TEST_F(BackendTest, NothingIsSoldOrMeltedThatGivesThePlayerNothing) {
    const auto melt = [&](const char* item, const char* product) {
        const auto inventory = Do(GetUserInventoryRequest{}).Inventory;
        const auto stack = std::ranges::find(inventory, item, &ItemInstance::ItemId);
        // The braces give five copies of the instance's ID, one for each use to be melted. The
        // item has to be in the inventory, as the search's result is used unchecked.
        return Send(Script("Transmog", TransmogParams{product, {5, stack->ItemInstanceId}}));
    };
    Do(Claim("Wage"));
    for (int scrap = 0; scrap < 5; ++scrap) Do(Buy("ScrapWolf02", 80));
    EXPECT_EQ(Refusal(Send(Buy("ScrapWolf02", 80))), NotAllowed) << "five are enough";
    EXPECT_TRUE(melt("ScrapWolf02", "SkinWolf02").IsSuccess);
    EXPECT_EQ(Refusal(Send(Buy("ScrapWolf02", 80))), NotAllowed) << "the outfit is complete";

    Do(Claim("Kiln"));
    // Two melts use up ten of the DiceEmber and yield both legendary dice. A third could give
    // nothing new and is refused, which leaves the last five untouched.
    for (int legend = 0; legend < 2; ++legend)
        EXPECT_TRUE(melt("DiceEmber", "GeneratorWaysideLegendary").IsSuccess);
    EXPECT_EQ(Count("DiceSpirit"), 1);
    EXPECT_EQ(Count("DiceCrown"), 1);
    EXPECT_EQ(Refusal(melt("DiceEmber", "GeneratorWaysideLegendary")), NotAllowed);
    EXPECT_EQ(Count("DiceEmber"), 5);
}

TEST_F(BackendTest, DiceThatThePlayerLacksAreDrawnFirst) {
    Do(Claim("Dicebag"));
    for (const char* dice : {"DiceOak", "DiceClay", "DiceSlate", "DiceMoss"})
        EXPECT_GE(Count(dice), 1) << dice;
}

TEST_F(BackendTest, AGiftBarrelsSharesGoToWhomTheirIdsAreTold) {
    const auto exchange = [](const std::string& instance, const char* product) {
        return Script("ExchangeItem", ExchangeItemParams{product, instance});
    };
    const auto take = [](const ItemInstance& share) {
        return Script("TakeShare", TakeShareParams{share.ItemInstanceId});
    };
    const std::string barrel = Run<DropStatusPlayFab>(Claim("Keg")).GrantedItems.at(0).ItemInstanceId;
    EXPECT_EQ(Refusal(Send(exchange(barrel, "DiceCrown"))), NotAllowed);
    // A barrel for two gives three shares: the first is the gifter's own and can't be taken by
    // others, the other two go to whoever is told their IDs.
    const auto shares = Run<TransmogResult>(exchange(barrel, "BarrelSharesForTwo")).GrantedItems;
    ASSERT_EQ(shares.size(), 3u);
    EXPECT_EQ(Count("GiftBarrel"), 0);

    Ticket = SignIn("bob").SessionTicket;
    EXPECT_EQ(Refusal(Send(take(shares[0]))), NotFound) << "the gifter's own";
    const ItemInstance taken = Run<ItemInstance>(take(shares[1]));
    Ticket = SignIn("ann").SessionTicket;
    EXPECT_EQ(Refusal(Send(take(shares[1]))), NotFound) << "she has given it away";
    Ticket = SignIn("bob").SessionTicket;
    EXPECT_EQ(Run<TransmogResult>(exchange(taken.ItemInstanceId, "BarrelGifts")).GrantedItems.size(), 1u);
    // Knowing a share's ID isn't enough to open it; it has to be taken first, which bob hasn't
    // done with this one.
    EXPECT_EQ(Refusal(Send(exchange(shares[2].ItemInstanceId, "BarrelGifts"))), NotFound) << "not taken";
}

TEST_F(BackendTest, SalesAndOffersEnd) {
    // Two wages make 2000, so after the Cape there is still money left, and the refusals can't be
    // for want of funds.
    Do(Claim("Wage"));
    Do(Claim("Wage"));
    EXPECT_EQ(Refusal(Send(Buy("Cape", 1000))), NotAllowed);
    // Asks for 99 hours, but the backend gives the offer its own length of one hour.
    const auto trigger = Script("TriggerStoreOffer", TriggerStoreOfferParams{"SellsCape", 99 * Hour});
    const UtcTime end = Now + Hour;
    EXPECT_EQ(Run<TriggerStoreOfferResult>(trigger).Offer.Expiry, end);
    EXPECT_EQ(SignIn("ann").InfoResultPayload->UserReadOnlyData->at("StoreOffers").Value,
              R"({"SellsCape":{"Expiry":"2033-05-18T04:33:20Z"}})");
    Do(Buy("Cape", 1000));
    EXPECT_NE(Do(ExecuteCloudScriptRequest{"GetSaleStores"}).FunctionResult.find("Fair"), std::string::npos);
    Now = Now + 2 * Hour;
    // Triggering it again two hours later doesn't renew it, or an offer would never end.
    EXPECT_FALSE(Run<TriggerStoreOfferResult>(trigger).NewOffer);
    EXPECT_EQ(Refusal(Send(Buy("Cape", 1000))), NotAllowed);
    EXPECT_EQ(Refusal(Send(Buy("Box", 8, "Fair"))), NotAllowed);
    EXPECT_EQ(Do(ExecuteCloudScriptRequest{"GetSaleStores"}).FunctionResult.find("Fair"), std::string::npos);
}

TEST_F(BackendTest, AnOfferThatWasOverBeforeTheClockWasSetBeginsAnew) {
    const auto begin = [&](UtcTime now) {
        Now = now;
        const auto known = SignIn("ann").InfoResultPayload->UserReadOnlyData;
        Ticket = SignIn("ann").SessionTicket;
        EXPECT_FALSE(known->contains("StoreOffers"));
        const auto offer =
            Run<TriggerStoreOfferResult>(Script("TriggerStoreOffer", TriggerStoreOfferParams{"SellsCape"}));
        EXPECT_TRUE(offer.NewOffer);
        EXPECT_EQ(offer.Offer.Expiry, now + Hour);
    };
    // The offer made in 2001 has long expired when the clock is set to 2033. Unlike the one that
    // ended two hours ago in the test above, it has to be forgotten and begin anew.
    begin({1'000'000'000});
    begin({2'000'000'000});
    Do(Claim("Wage"));
    Do(Claim("Wage"));
    Do(Buy("Cape", 1000));
}

TEST_F(BackendTest, DropsRefillAtTheEndOfTheirInterval) {
    using enum DropResult;
    const struct {
        int HoursLater;
        const char* Drop;
        bool Grant;
        DropResult Result;
        int Remaining, Milliseconds;
    } steps[] = {
        {0, "Wage", false, Available, 2, 0},        {0, "Wage", true, Granted, 1, INT32_MAX},
        {718, "Wage", true, Granted, 0, 7'200'000}, {1, "Wage", true, NoDropsRemaining, 0, 3'600'000},
        {1, "Wage", false, Available, 2, 0},        {0, "Gift", true, Granted, 0, 0},
        {999, "Gift", true, NotAvailable, 0, 0},    {0, "Wage", true, Granted, 1, INT32_MAX},
        {-9999, "Wage", false, Available, 2, 0}};  // the clock was wrong
    for (const auto& step : steps) {
        Now = Now + step.HoursLater * Hour;
        Ticket = SignIn("ann").SessionTicket;
        const auto status = Run<DropStatusPlayFab>(Claim(step.Drop, step.Grant));
        EXPECT_EQ(std::tuple(status.DropResult, status.PlayerData->DropsRemaining, status.TimeRemaining),
                  std::tuple(step.Result, step.Remaining, step.Milliseconds))
            << &step - steps;
    }
    EXPECT_EQ(Balance(), 3000);
}

TEST_F(BackendTest, EveryRewardCanBeEarnedAndClaimedOnce) {
    using namespace QuorvelEngine;
    UpdatePlayerStatisticsRequest veteran;
    // Sets the statistics high enough for whatever the rewards ask; None is left out because it is
    // no statistic.
    for (const UserStatKey key : GetValues<UserStatKey>())
        if (key != UserStatKey::None) veteran.Statistics.push_back({NameOf(key), 1000});
    Do(veteran);
    for (const AchievementAsset* achievement : GetAchievementAssets(Common::ResourcePlatform::DRMFree))
        Do(Unlock(achievement->InventoryItemAsset()->AssetIdString()));
    for (const InventoryAsset* item : GameDatabase::Instance()->GetAssets<InventoryAsset>()) {
        const auto* reward = GameDatabase::Lookup<InventoryAsset>(item->UnlockRewardBundle);
        if (!reward) continue;
        SCOPED_TRACE(reward->AssetIdString());
        EXPECT_EQ(Run<UnlockItemResult>(Unlock(reward->AssetIdString())).GrantedItems.at(0).ItemId,
                  reward->AssetIdString());
        // A second claim is answered rather than refused, since Run would throw on a refusal, but
        // it unlocks nothing.
        EXPECT_FALSE(Run<UnlockItemResult>(Unlock(reward->AssetIdString())).Unlocked);
    }
    EXPECT_EQ(Count("RewardAchievement050"), 1);
}

TEST_F(BackendTest, WhatSeveralDevicesCountAddsUp) {
    Do(UpdatePlayerStatisticsRequest{{{"TotalWin", 5}, {"TotalWinStreak", 5}}});
    // The third value is what the device had counted from: 4 from 2 adds 2, so 5 becomes 7. A
    // streak isn't summed up: falling to 0 ends it, where adding would have left 3.
    Do(UpdatePlayerStatisticsRequest{{{"TotalWin", 4, 2}, {"TotalWinStreak", 0, 2}}});
    std::map<std::string, int> values;
    for (const auto& [name, value] : Do(GetPlayerStatisticsRequest{}).Statistics) values[name] = value;
    EXPECT_EQ(values, (std::map<std::string, int>{{"TotalWin", 7}, {"TotalWinStreak", 0}}));

    // Devices ask for the names under which they have counted, when an answer got lost.
    const auto count = [this](const std::string& claim) {
        Do(UpdatePlayerStatisticsRequest{.Claim = claim});
        return std::ranges::count(Do(GetPlayerStatisticsRequest{}).Statistics, "Claim." + claim,
                                  &StatisticValue::StatisticName);
    };
    Now = Now + 365 * 24 * Hour;
    Ticket = SignIn("ann").SessionTicket;
    for (int claim = 0; claim < 60; ++claim) {
        Now = Now + 1;
        EXPECT_EQ(count(std::to_string(claim)), 1);
    }
    // The sixty claims now lie a year in the future. The new one is older than they are by the
    // clock and must still be kept, or its device would count again what it has already sent.
    Now = Now + -365 * 24 * Hour;
    Ticket = SignIn("ann").SessionTicket;
    EXPECT_EQ(count("after the clock was wrong"), 1);
}

TEST_F(BackendTest, TheQueuesEstimateIsTheMedianOfRecentWaits) {
    for (const auto& [device, seconds] :
         {std::pair("a", 500), {"b", 20}, {"c", 45}, {"liar", INT32_MAX}, {"his friend", INT32_MAX}}) {
        Ticket = SignIn(device).SessionTicket;
        Do(UpdatePlayerStatisticsRequest{
            {{"LastQueueNetworkVersionIdHash", -7}, {"LastQueueLength", seconds}}});
    }
    // Of 20, 45 and 500 seconds the middle one is 45. The two absurd waits have to be left out:
    // with them the median would be 500.
    EXPECT_EQ(Do(GetTitleDataRequest{}).Data["PublicQueueData--7"],
              R"({"NetworkVersionIdHash":-7,"WaitTime":45})");
    Now = Now + Hour;
    EXPECT_FALSE(Do(GetTitleDataRequest{}).Data.contains("PublicQueueData--7"));
}

}  // namespace

}  // namespace Veskaran::VantleCommon::PlayFab
