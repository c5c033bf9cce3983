/*
 * Plays several devices against one server within the test: a device is a data folder under Home,
 * and copying that folder stands for copying a machine. Start shuts down the running device,
 * switches folders, logs in, waits for the answers and returns the account's ID or nothing. The
 * tests lose answers through AnswersUntilLoss or edit the server's devices table directly, then
 * check which account the next Start opens.
 */
#include "persistence/SaveTroubles.h"
#include "services/account/AccountPlayFab.h"
#include "services/backend/Database.h"
#include "tests/services/backend/StandInServer.h"
#include "tests/services/economy/EconomyWorld.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::VantleCommon {
namespace {

namespace fs = std::filesystem;

// Several devices at one server, some of which began with a copy of another's data folder.
class KeptAccountsTest : public EconomyWorld {
protected:
    // Registers the mail account at the server itself, so SignInByMail leads to another account
    // than the one a device has created.
    KeptAccountsTest() {
        const PlayFab::RegisterPlayFabUserRequest request{{}, Email, Password};
        _server->Accounts.Handle(request.Operation, "", Common::ToJson(request));
    }
    ~KeptAccountsTest() override {
        Quit();
        // SaveTroubles is reached through static calls, so a trouble left over here could turn up
        // in the next test's TakeNext.
        for (const SaveTrouble trouble : GetValues<SaveTrouble>()) SaveTroubles::End(trouble);
    }

    // Gives the account that it is signed in to by itself, or nothing.
    std::string Start(const std::string& device, bool createAccount = false) {
        // Has to precede SetDataFolder: Quit saves the preferences, and they belong in the folder
        // of the device that is leaving.
        Quit();
        Vantle::SetDataFolder(Home / device);
        _account = &Make<AccountLinux>();
        PlayFabClient::Instance()->SetLink(std::make_unique<StandInLink>(_server));
        _account->Login(createAccount);
        Settle();
        return _account->IsLoggedIn() ? _account->Id : "";
    }
    std::string SignInByMail() {
        _account->LoginWithEmail(Email, Password, [this] { _account->LinkWithDeviceId(true); });
        Settle();
        return _account->IsLoggedIn() ? _account->Id : "";
    }
    void CopyFolder(const char* from, const char* to) {
        // Quitting first writes the running device's preferences, so the copy includes them.
        // Removing the target keeps out leftovers of an earlier copy.
        Quit();
        fs::remove_all(Home / to);
        fs::copy(Home / from, Home / to, fs::copy_options::recursive);
    }
    void ChangeServer(const char* statement) { Database(Home / "server/backend.db").Run(statement); }

    static constexpr const char *Email = "ann@example.org", *Password = "open sesame";
    std::shared_ptr<StandInServer> _server = std::make_shared<StandInServer>(Home / "server");
    Account* _account = nullptr;

private:
    static void Settle() {
        do Frames(4);
        while (!PlayFabClient::Instance()->IsIdle());
    }
    void Quit() {
        if (!_account) return;
        // The world ends before the preferences are saved, so what it changes while quitting is
        // kept. Forget then makes the next device read its own folder.
        Vantle::World::Quit();
        Vantle::World::Clear();
        Vantle::Preferences::Save();
        Vantle::Preferences::Forget();
        _account = nullptr;
    }
};

TEST_F(KeptAccountsTest, WhoeverCopiesTheFolderTakesHisAccountAlongAndAnotherOneThereLeavesTheFirstDevice) {
    const std::string guest = Start("old", true);
    ASSERT_NE(guest, "");
    // -1 loses nothing, 0 loses the first answer, 1 the second, and so on.
    for (int lost = -1; lost < 5; ++lost) {
        SCOPED_TRACE(lost);
        CopyFolder("old", "new");
        _server->AnswersUntilLoss = lost;
        Start("new");
        _server->AnswersUntilLoss = -1;
        EXPECT_EQ(Start("new"), guest);

        _server->AnswersUntilLoss = lost;
        const std::string account = SignInByMail();
        _server->AnswersUntilLoss = -1;
        // With 0 the mail login itself goes unanswered and the device stays with the guest
        // account; otherwise the login has arrived, and the next start must open what the player
        // saw.
        EXPECT_EQ(account == guest, lost == 0);
        EXPECT_EQ(Start("new"), account);
        EXPECT_EQ(Start("old"), guest);
    }
}

TEST_F(KeptAccountsTest, WhoeverGetsAFolderWithoutAnAccountMakesHisOwn) {
    EXPECT_EQ(Start("first"), "");
    CopyFolder("first", "second");
    const std::string account = Start("first", true);
    EXPECT_EQ(Start("second"), "");
    EXPECT_NE(Start("second", true), account);
    EXPECT_EQ(Start("first"), account);
}

TEST_F(KeptAccountsTest, AServerThatWasSetBackStillKnowsWhoCameWithACopiedFolder) {
    const std::string guest = Start("old", true);
    const auto setBack = [this] {
        // CREATE TABLE AS takes over no constraints, so copy can hold two rows for one device; OR
        // IGNORE passes over the second.
        ChangeServer("DELETE FROM devices");
        ChangeServer("INSERT OR IGNORE INTO devices SELECT * FROM copy");
    };
    ChangeServer("CREATE TABLE copy AS SELECT * FROM devices");
    CopyFolder("old", "new");
    EXPECT_EQ(Start("new"), guest);
    setBack();
    EXPECT_EQ(Start("new"), guest);

    // Adds the rows that have come since, so the next setBack brings back the new device's link
    // too.
    ChangeServer("INSERT INTO copy SELECT * FROM devices EXCEPT SELECT * FROM copy");
    ChangeServer("DELETE FROM devices");
    EXPECT_EQ(Start("new"), "");
    EXPECT_EQ(SaveTroubles::TakeNext(), SaveTrouble::AccountGone);
    setBack();
    EXPECT_EQ(Start("new"), guest) << "it was the wrong copy";
    EXPECT_FALSE(SaveTroubles::HasNext());

    const std::string withAddress = SignInByMail();
    ChangeServer("DELETE FROM devices");
    EXPECT_EQ(Start("new"), "");
    // An account with an address can still be opened by mail, hence another trouble than the
    // guest's AccountGone.
    EXPECT_EQ(SaveTroubles::TakeNext(), SaveTrouble::DeviceForgotten);
    EXPECT_EQ(SignInByMail(), withAddress);
}

TEST_F(KeptAccountsTest, WhoeverWantsToGoOnlineWithACopiedFolderGetsNoNewAccount) {
    const std::string guest = Start("old", true);
    for (int lost = -1; lost < 4; ++lost) {
        SCOPED_TRACE(lost);
        CopyFolder("old", "new");
        _server->AnswersUntilLoss = lost;
        Start("new", true);
        _server->AnswersUntilLoss = -1;
        EXPECT_EQ(Start("new", true), guest);
        CopyFolder("new", "third");
        EXPECT_EQ(Start("third", true), guest);
    }
    EXPECT_FALSE(SaveTroubles::HasNext());
}

TEST_F(KeptAccountsTest, AServerThatWasEmptyAtEachStartAndThenGetsItsDataBackStillKnowsItsPlayers) {
    const std::string account = Start("own", true);
    ChangeServer("CREATE TABLE copy AS SELECT * FROM devices");
    std::string later;
    for (int wipe = 0; wipe < 3; ++wipe) {
        ChangeServer("DELETE FROM devices");
        EXPECT_EQ(Start("own"), "");
        // Two rounds create accounts by device, the third signs in by mail, so later ends up as
        // the mail account.
        later = wipe < 2 ? Start("own", true) : SignInByMail();
        EXPECT_NE(later, "");
    }
    CopyFolder("own", "new");
    for (int restores = 0; restores < 2; ++restores) {
        ChangeServer("DELETE FROM devices");
        ChangeServer("INSERT INTO devices SELECT * FROM copy");
        EXPECT_EQ(Start("new"), account) << "he has changed machines meanwhile";
        EXPECT_EQ(Start("own"), account);
        EXPECT_TRUE(_account->DeviceAccounts().contains(later)) << "its progress counts for this one";
    }
}

TEST_F(KeptAccountsTest, WhoeverHasStolenAFolderStaysOutOnceThePasswordWasReset) {
    Start("own", true);
    const std::string account = SignInByMail();
    // If own is playing at the reset, it signs in by mail without a restart. Of the two copies,
    // stolen has been started before the reset and kept has not.
    for (const bool isPlaying : {false, true}) {
        SCOPED_TRACE(isPlaying);
        CopyFolder("own", "stolen");
        CopyFolder("own", "kept");
        EXPECT_EQ(Start("stolen"), account);
        EXPECT_EQ(Start("own"), account);
        ChangeServer("UPDATE devices SET account = 0");  // as a reset does
        if (!isPlaying) {
            EXPECT_EQ(Start("own"), "");
            EXPECT_EQ(SaveTroubles::TakeNext(), SaveTrouble::SignedOut);
        }
        EXPECT_EQ(SignInByMail(), account);
        EXPECT_EQ(Start("own"), account);
        for (const char* thief : {"stolen", "kept"}) EXPECT_EQ(Start(thief, true), "") << thief;
    }
}

TEST_F(KeptAccountsTest, NobodyGetsAnAccountThatTheNextStartCouldNotOpen) {
    // A file stands where the data folder would be, so nothing can be stored in it.
    Vantle::ReplaceFile(Home / "device", "no folder");
    EXPECT_EQ(Start("device", true), "");
    fs::remove(Home / "device");
    EXPECT_NE(Start("device", true), "");
}

}  // namespace
}  // namespace Veskaran::VantleCommon
