/*
 * Plays through what becomes of an account, its counters, achievements and keys when a player
 * signs in or out, changes device, server or shared folder, or loses data. A test usually starts
 * the program, swaps the link of PlayFabClient if it wants another server, signs in, counts
 * something and lets it settle before checking. Counters are read for whoever is signed in at that
 * moment, so one UserStatInt can give the device's number first and the account's later. What has
 * to survive a restart does so through files in the data folder, the shared folder or the server's
 * folder.
 */
#include <sys/resource.h>

#include <climits>

#include "assets/economy/AchievementAsset.h"
#include "client/session/progress/Achievements.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/records/PlayerGameplayRecord.h"
#include "persistence/SaveGame.h"
#include "persistence/SaveTroubles.h"
#include "services/account/AccountAndroid.h"
#include "services/backend/Database.h"
#include "services/playfab/BackendLinks.h"
#include "services/users/UserManager.h"
#include "services/users/UserStatFloat.h"
#include "services/users/UserStatInt.h"
#include "services/users/UserStatsStores.h"
#include "tests/client/hub/RunningGame.h"
#include "tests/services/backend/StandInServer.h"
#include "vantle/core/FolderSeat.h"

namespace Veskaran::QuorvelVantle {

namespace {

using namespace VantleCommon;
using Outcome = Account::AccountOutcome;

class AccountTest : public RunningGame {
protected:
    // Some tests hand in a game service that lives on their own stack. The pointer to it is taken
    // back here, before the base class is torn down and the next test starts.
    ~AccountTest() override { PlatformSocial::SetCurrent(nullptr); }

    static Account& Own() { return Account::Current(); }
    static void Settle() {
        // A change that is to be sent is on the device a few frames before.
        for (int request = 0; request < 3; ++request) {
            // Without these frames IsIdle could be true simply because nothing has been sent yet.
            // The rounds are repeated because one answer can lead to another request.
            Frames(5);
            ASSERT_TRUE(
                RunUntil([] { return !Own().IsLoginInProgress() && PlayFabClient::Instance()->IsIdle(); }));
        }
        Frames(3);
    }
    static void StartAndSignIn(bool createAccount) {
        StartProgram();
        Own().Login(createAccount);
        Settle();
    }
    // As on another device.
    static void ForgetKeys() {
        // The key to the account is kept among the preferences and in a file with a copy. All of
        // them have to go, since any one that is left can bring the account back.
        SaveGame::DevicePrefs()->ClearCategory(SaveGameCategory::Account);
        for (const char* file : {"account.json", "account.json.copy"})
            std::filesystem::remove(Vantle::DataFolder() / file);
        Settle();
    }
    static void EarnAchievement(const char* name) {
        Hub().Service<Achievements>()->SetAchievement(QuorvelEngine::GameDatabaseAssetId(name));
        Settle();
    }
    static bool IsClaimable(const char* name) {
        using namespace QuorvelEngine;
        return GameDatabase::Lookup<AchievementAsset>(GameDatabaseAssetId(name))->IsClaimable();
    }
    Account::FailureAction Noting() {
        return [this](Outcome outcome) { Failures.push_back(outcome); };
    }

    std::vector<Outcome> Failures;
};

TEST_F(AccountTest, AnAccountKeepsItsNameAndCountersApartFromThoseOfTheDevice) {
    // With false no account is created, and there is none yet, so the player stays signed out and
    // the 40 wins below belong to the device.
    StartAndSignIn(false);
    EXPECT_FALSE(Own().IsLoggedIn());
    UserStatInt(UserStatKey::TotalWin).SetValue(40);
    Own().Login(true);
    Settle();
    const std::string name = Own().DisplayName;
    EXPECT_TRUE(name.starts_with("Player"));
    UserStatInt(UserStatKey::TotalWin).Increment(2);
    Settle();

    StartProgram();
    // The account has 2 wins, and this one is counted before the game knows that. It has to be
    // added to them, which gives 3, and the device's 40 must stay out of it.
    Own().Login(false,
                [] { UserStatInt(UserStatKey::TotalWin).Increment(); });  // before the totals have come
    Settle();
    EXPECT_EQ(App::Instance()->CurrentUser()->Name(), name);
    EXPECT_EQ(UserStatInt(UserStatKey::TotalWin).Value(), 3);
    Own().Logout();
    EXPECT_EQ(UserStatInt(UserStatKey::TotalWin).Value(), 40);
}

TEST_F(AccountTest, ProgressTowardsRewardsComesAlongWhenThePlayerSignsInAndOut) {
    // Made before the program starts and used across restarts. It holds on to a counter's name,
    // while Value() gives the number of the moment.
    const UserStatInt matches("GamesCompleted");
    StartAndSignIn(false);
    matches.SetValue(3);
    Own().Login(true);
    Settle();
    // Unlike the wins in the test above, this counter moves with the player: 3 go into the
    // account, one more makes 4, and the 4 stay on the device after the logout.
    EXPECT_EQ(matches.Value(), 3);
    matches.Increment();
    Settle();
    Own().Logout();
    EXPECT_EQ(matches.Value(), 4);

    SaveGame::Instance()->ClearCategory(SaveGameCategory::UserStats);
    Own().Login(false);
    Settle();
    EXPECT_EQ(matches.Value(), 4);  // the account has it too, and so the back-end pays for it

    // Without its key the device gets a new account. The 4 matches belong to the earlier one and
    // must not be taken for progress made without an account.
    ForgetKeys();
    StartAndSignIn(true);
    EXPECT_EQ(matches.Value(), 0) << "somebody else's";
}

TEST_F(AccountTest, WhatAnotherGameHasCountedMeanwhileStays) {
    const UserStatInt matches("GamesCompleted");
    StartAndSignIn(true);
    matches.Increment();
    Settle();
    // Changes the account's number behind the game's back: the game knows of 1 match, the account
    // has 4. The next match must go out as one more, giving 5, and not as a total of 2.
    Own().SetAccountStats({{"GamesCompleted", 4}});
    Settle();
    matches.Increment();
    Settle();
    EXPECT_EQ(matches.Value(), 5);
}

// A match's save is cleared in the frame that counts it, and the game may be killed after it.
TEST_F(AccountTest, WhatIsCountedIsAtOnceAmongWhatTheDeviceStores) {
    StartAndSignIn(true);
    UserStatInt(UserStatKey::GamesCompleted).Increment();
    // No frame runs between the increment and this reading, so the count must be stored within
    // Increment itself. The record is named after the account's number.
    const std::string record = "Account" + NetworkPlayerId(Own().IdNumber).ToString();
    const auto stored =
        SaveGame::DevicePrefs()->Deserialize<AccountStats>(SaveGameCategory::UserStats, record);
    EXPECT_EQ(stored.Values.at("GamesCompleted"), 1);
}

TEST_F(AccountTest, ACounterStaysAtTheLargestNumber) {
    const UserStatInt matches("GamesCompleted");
    StartAndSignIn(false);
    // The first increment reaches INT_MAX and the other two must leave it there instead of
    // overflowing. Signing in takes the full counter into an account, where one more match must
    // not overflow it either.
    matches.SetValue(INT_MAX - 1);
    for (int match = 0; match < 3; ++match) matches.Increment();
    EXPECT_EQ(matches.Value(), INT_MAX);
    Own().Login(true);
    Settle();
    matches.Increment();
    Settle();
    EXPECT_EQ(matches.Value(), INT_MAX);
}

TEST_F(AccountTest, WhatTwoDevicesWinTowardsARankAddsUp) {
    const UserStatInt rank("Rank"), progress("RankProgress");
    // Both numbers are set before a frame runs, so they are seen as one move and not as two.
    const auto stand = [&](int newRank, int newProgress) {
        rank.SetValue(newRank);
        progress.SetValue(newProgress);
        Settle();
    };
    StartAndSignIn(true);
    stand(4, 3);
    // Rank and progress count as one position, in which 5/1 comes after 4/4. The device went from
    // 4/3 to 5/2, which is three steps, and the account meanwhile stands at 5/1, so together they
    // reach 5/4.
    Own().SetAccountStats({{"Rank", 5}, {"RankProgress", 1}});  // two steps further
    Settle();
    stand(5, 2);  // three
    EXPECT_EQ(rank.Value(), 5);
    EXPECT_EQ(progress.Value(), 4);
    // The account goes one step on, from 5/4 to 6/1, while the device goes back two, from 5/4 to
    // 5/2. Two steps back from 6/1 is 5/3.
    Own().SetAccountStats({{"Rank", 6}, {"RankProgress", 1}});  // one
    Settle();
    stand(5, 2);  // two back
    EXPECT_EQ(rank.Value(), 5);
    EXPECT_EQ(progress.Value(), 3);
}

TEST_F(AccountTest, GamesOnOneFolderThatPlayWhileTheServerIsAwayAllCount) {
    const UserStatInt matches("GamesCompleted"), streak("TotalWinStreak");
    // Each seat keeps the data folder taken as a running game would, so the next start finds
    // itself beside the earlier ones and begins at 0.
    std::vector<Vantle::FolderSeat> others;
    for (int game = 0; game < 3; ++game) {
        StartAndSignIn(true);
        EXPECT_EQ(matches.Value(), 0) << "what a running game has counted is its own";
        PlayFabClient::Instance()->SetLink(MakeServerLink("http://example.org"));
        matches.Increment();
        streak.Increment();
        Settle();
        // For the next it still runs.
        Vantle::Preferences::Forget();
        others.emplace_back(Vantle::DataFolder());
    }
    // Gives the seats back, as if the other games had ended. A later start may now take over what
    // they left, one match from each of three games. The second start shows that nothing is added
    // twice.
    others.clear();
    for (int start = 0; start < 2; ++start) {
        StartAndSignIn(true);
        EXPECT_EQ(matches.Value(), 3);
        EXPECT_EQ(streak.Value(), 3);
    }
}

// Does to the game's own back-end what befalls servers.
void ChangeAccounts(const char* statement) {
    Database(Vantle::DataFolder() / "backend/backend.db").Run(statement);
}

TEST_F(AccountTest, ALostSessionIsRenewedAndALostAccountsProgressGoesIntoTheNextOne) {
    const UserStatInt matches("GamesCompleted");
    StartAndSignIn(true);
    const std::string id = Own().Id;
    matches.Increment(2);
    Settle();
    // Only the sessions are gone. The server still knows the device, so the game can sign in again
    // by itself and end up in the same account.
    ChangeAccounts("DELETE FROM tickets");
    // The server now has 1 where the device knows of 2. With the match below the result must be 3,
    // not the 2 that adding to the server's number would give.
    ChangeAccounts("UPDATE statistics SET value = 1");  // as in an older copy
    matches.Increment();
    Settle();
    EXPECT_TRUE(Own().IsLoggedIn());
    StartAndSignIn(false);
    EXPECT_EQ(Own().Id, id);
    EXPECT_EQ(matches.Value(), 3);

    ChangeAccounts("DELETE FROM tickets");
    // Now the device is unknown too, so the session can't be renewed. The player is signed out and
    // is told of it through SaveTroubles.
    ChangeAccounts("DELETE FROM devices");
    matches.Increment();
    Settle();
    EXPECT_FALSE(Own().IsLoggedIn());
    EXPECT_TRUE(SaveTroubles::HasNext());
    matches.Increment();
    Own().Login(true);
    Settle();
    EXPECT_FALSE(SaveTroubles::HasNext());
    EXPECT_NE(Own().Id, id);
    // The 3 from the lost account, the match during which the loss came to light, and one played
    // while signed out.
    EXPECT_EQ(matches.Value(), 5);
    StartAndSignIn(false);
    EXPECT_EQ(matches.Value(), 5);
}

TEST_F(AccountTest, DevicesThatShareAFolderShareWhatTheirAccountsEarn) {
    const UserStatInt matches("GamesCompleted");
    Arguments::Set({"-cloud_folder", Home / "shared"});
    std::set<std::string> accounts;
    // The second argument is what the device must show on signing in, before it adds a match of
    // its own. Each device has its own account, so the numbers can meet only in the shared folder.
    const auto playOn = [&](const char* device, int before) {
        GoTo(device);
        StartAndSignIn(true);
        accounts.insert(Own().Id);
        EXPECT_EQ(matches.Value(), before) << device;
        matches.Increment();
        Settle();
    };
    playOn("laptop", 0);
    playOn("desktop", 1);
    playOn("laptop", 2);
    // The laptop plays its next match without the folder and goes from 3 to 4 by itself. When the
    // folder is back, the desktop still sees 3, plays one, and the laptop then arrives at 5 from
    // both.
    std::filesystem::rename(Home / "shared", Home / "away");
    playOn("laptop", 3);
    std::filesystem::rename(Home / "away", Home / "shared");
    playOn("desktop", 3);
    playOn("laptop", 5);
    EarnAchievement("ACH_100_031");
    playOn("desktop", 6);
    EXPECT_TRUE(IsClaimable("ACH_100_031"));
    EXPECT_EQ(accounts.size(), 2u);
}

// Neither has an account, nor sees what the other has just done.
TEST_F(AccountTest, HeroesThatTwoDevicesPlayAtOnceAllCountTowardsRewards) {
    Arguments::Set({"-cloud_folder", Home / "shared"});
    const auto start = [&](const char* device) {
        GoTo(device);
        StartAndSignIn(false);
    };
    const UserStatInt heroes("UniqueHeroGamesCompleted");
    const auto play = [&](const char* device, const char* hero) {
        start(device);
        heroes.Increment();  // first, as at a match's end
        UserStatInt(std::string("GamesCompletedWithHero") + hero).Increment();
    };
    play("laptop", "Bear01");
    // The desktop starts while the folder is there, so it knows of the first hero. Then each
    // device adds another hero on its own and stands at 2. Together that makes 3, neither the
    // larger number nor the sum of 4.
    start("desktop");
    std::filesystem::rename(Home / "shared", Home / "away");
    play("laptop", "Wolf01");
    play("desktop", "Rat01");
    // The running game has to end before the folder is back, or it could still write to it.
    Vantle::World::Clear();
    std::filesystem::rename(Home / "away", Home / "shared");
    // The laptop comes twice, because on its first turn it can't know yet what the desktop will
    // add. Settle wouldn't do here, as it waits for the back-end's requests and not for the
    // folder.
    for (const char* device : {"laptop", "desktop", "laptop"}) {
        start(device);
        Seconds(6);
    }
    EXPECT_EQ(heroes.Value(), 3);
}

// Elsewhere.
std::unique_ptr<BackendLink> OtherServer(const std::filesystem::path& folder = Vantle::DataFolder() /
                                                                               "elsewhere") {
    // A new server is made on every call, but its accounts lie in the folder. Calls with the same
    // folder therefore find the same accounts after a restart.
    return std::make_unique<StandInLink>(std::make_shared<StandInServer>(folder));
}

// A stick is plugged in again after both have played in its place.
TEST_F(AccountTest, WhatWasEarnedOfflineCountsOnceThoughAnOlderSharedFolderComesBack) {
    const UserStatInt matches("GamesCompleted");
    const std::filesystem::path shared = Home / "shared";
    Arguments::Set({"-cloud_folder", shared});
    const auto start = [&](const char* device, bool signsIn) {
        GoTo(device);
        StartProgram();
        PlayFabClient::Instance()->SetLink(OtherServer(Home / "elsewhere"));
        // Makes each start begin signed out, whatever the start itself has done, so that signsIn
        // alone decides.
        Own().Logout();
        if (signsIn)
            Own().LoginWithEmail("ann@example.org", "open sesame", [] { Own().LinkWithDeviceId(true); });
        Settle();
    };
    start("laptop", false);
    Own().CreateWithEmail("ann@example.org", "open sesame");
    Settle();
    start("laptop", true);
    Vantle::World::Clear();
    // The folder that is put aside knows of no match. Both devices then play one each without the
    // account, in whatever takes the folder's place.
    std::filesystem::rename(shared, Home / "away");
    for (const char* device : {"desktop", "laptop"}) {
        start(device, false);
        matches.Increment();
        Settle();
    }
    Vantle::World::Clear();
    std::filesystem::remove_all(shared);
    std::filesystem::rename(Home / "away", shared);
    // Each device may know of the other's match as well as its own, and the older folder knows of
    // neither. The account must still end at 2, however often they sign in.
    for (const char* device : {"laptop", "desktop", "laptop"}) {
        start(device, true);
        Seconds(6);
        EXPECT_EQ(matches.Value(), 2) << device;
    }
}

TEST_F(AccountTest, WhatWasEarnedOfflineAndBroughtToASharedFolderCountsOnce) {
    const UserStatInt matches("GamesCompleted");
    StartAndSignIn(false);
    matches.Increment(3);
    Settle();
    // The second folder knows nothing of what went into the first. The same 3 matches must not be
    // taken for new ones there, which would make 6.
    for (const char* folder : {"shared", "next"}) {
        Arguments::Set({"-cloud_folder", Home / folder});
        StartAndSignIn(true);
        EXPECT_EQ(matches.Value(), 3) << folder;
    }
    // Without any shared folder, 2 more matches are played before signing in. Only these are new
    // to the account, so it goes from 3 to 5.
    Arguments::Set({});
    StartProgram();
    matches.Increment(2);
    Settle();
    Own().Login(false);
    Settle();
    EXPECT_EQ(matches.Value(), 5);
}

TEST_F(AccountTest, WhoeverGoesToAnotherServerKeepsHisProgress) {
    const UserStatInt matches("GamesCompleted");
    const auto signInElsewhere = [] {
        StartProgram();
        PlayFabClient::Instance()->SetLink(OtherServer());
        Own().Login(true);
        Settle();
    };
    signInElsewhere();
    matches.Increment(2);
    EarnAchievement("ACH_100_031");
    StartAndSignIn(true);
    EXPECT_EQ(matches.Value(), 2);
    EXPECT_TRUE(IsClaimable("ACH_100_031"));
    matches.Increment();
    Settle();
    // The other server still has 2 matches and the game now comes with 3. Only the one that is new
    // there may be added, which gives 3 and not 5.
    signInElsewhere();
    EXPECT_EQ(matches.Value(), 3);
}

// Does what it is asked, and never says so.
struct DeafLink : BackendLink {
    void Send(const std::string& operation, const std::string& ticket, const std::string& json) override {
        // The request does reach a real local back-end and takes effect there. Its answers are
        // never fetched, and the game hears of a failure instead.
        Own->Send(operation, ticket, json);
    }
    std::optional<BackendAnswer> Receive() override {
        return BackendAnswer::Failure({PlayFabErrorCode::ServiceUnavailable, "too late"});
    }
    std::unique_ptr<BackendLink> Own = MakeLocalLink();
};

TEST_F(AccountTest, ALostAccountsProgressAlsoGoesIntoOneWithAnAddressOrWhoseFirstAnswerGotLost) {
    const UserStatInt matches("GamesCompleted");
    StartAndSignIn(true);
    matches.Increment(2);
    EarnAchievement("ACH_100_031");
    const auto loseAccount = [] {
        // Tickets and accounts stay, but the server no longer knows which account the device
        // belongs to. A login that may not create one then finds nothing.
        ChangeAccounts("DELETE FROM devices");
        StartAndSignIn(false);
        EXPECT_FALSE(Own().IsLoggedIn());
    };
    loseAccount();
    // The account is created though the game is told otherwise. The next start finds it without
    // creating one, and the 2 matches must be in it exactly once.
    PlayFabClient::Instance()->SetLink(std::make_unique<DeafLink>());
    Own().Login(true);
    Settle();
    StartAndSignIn(false);
    EXPECT_EQ(matches.Value(), 2);
    EXPECT_TRUE(IsClaimable("ACH_100_031"));

    loseAccount();
    // Each step needs the one before: the address must exist before it can be used to sign in, and
    // only a signed-in account can be linked to the device.
    Own().CreateWithEmail("ann@example.org", "open sesame", [] {
        Own().LoginWithEmail("ann@example.org", "open sesame", [] { Own().LinkWithDeviceId(true); });
    });
    Settle();
    EXPECT_TRUE(Own().IsRecoverable());
    EXPECT_EQ(matches.Value(), 2);
}

TEST_F(AccountTest, WhatAServerHasLostCountsOnceThoughSeveralDevicesKnowIt) {
    const UserStatInt matches("GamesCompleted"), streak("TotalWinStreak"), rank("Rank");
    // Only the device that is new to the server creates the account with the address. Afterwards
    // every device signs in by mail and links itself, so both use the same account.
    const auto signIn = [&](const char* device, bool isNew) {
        GoTo(device);
        StartProgram();
        PlayFabClient::Instance()->SetLink(OtherServer(Home / "elsewhere"));
        Own().Login(false);
        Settle();
        if (isNew) Own().CreateWithEmail("ann@example.org", "open sesame");
        Settle();
        Own().LoginWithEmail("ann@example.org", "open sesame", [] { Own().LinkWithDeviceId(true); });
        Settle();
    };
    signIn("laptop", true);
    matches.Increment(2);
    streak.Increment(2);
    rank.SetValue(4);
    Settle();
    // In the first round nothing is lost and both devices simply see the numbers. In the second
    // the server is empty: the laptop brings the 2 matches back, and the desktop, which knows the
    // same 2, must not make 4 of them.
    for (const bool isLost : {false, true}) {
        if (isLost)
            for (const std::string table : {"accounts", "devices", "tickets", "statistics"})
                Database(Home / "elsewhere/backend.db").Run(("DELETE FROM " + table).c_str());
        for (const char* device : {"laptop", "desktop"}) {
            signIn(device, isLost && device == std::string("laptop"));
            EXPECT_EQ(matches.Value(), 2) << device;
            EXPECT_EQ(streak.Value(), 2) << device;
            EXPECT_EQ(rank.Value(), 4) << device;
        }
    }
}

TEST_F(AccountTest, ADeviceThatWasSignedOutGetsNoNewAccountInPlaceOfItsOwn) {
    StartAndSignIn(true);
    const std::string id = Own().Id;
    Own().LinkWithEmail("ann@example.org", "open sesame");
    UserStatInt(UserStatKey::GamesCompleted).Increment(2);
    Settle();
    // The device's row stays but points to no account, which differs from a device that is
    // unknown. Even a login that may create an account must then leave it and report the sign-out,
    // since the player can still get back by mail.
    ChangeAccounts("UPDATE devices SET account = 0");
    StartAndSignIn(true);
    EXPECT_FALSE(Own().IsLoggedIn());
    EXPECT_EQ(SaveTroubles::TakeNext(), SaveTrouble::SignedOut);
    Own().LoginWithEmail("ann@example.org", "open sesame");
    Settle();
    EXPECT_EQ(Own().Id, id);
    EXPECT_EQ(UserStatInt(UserStatKey::GamesCompleted).Value(), 2);
}

// As after a start by another user. What he bought in it would be gone with the next start.
TEST_F(AccountTest, WhoseDataCantBeReadForAWhileGetsNoNewAccountMeanwhile) {
    StartAndSignIn(true);
    Vantle::World::Clear();
    // What is held in memory is dropped, so the next access has to read the file. The key files go
    // as well, which leaves the preferences as the only place with the key.
    Vantle::Preferences::Forget();
    for (const char* file : {"account.json", "account.json.copy"})
        std::filesystem::remove(Vantle::DataFolder() / file);
    rlimit before{};
    getrlimit(RLIMIT_NOFILE, &before);
    // With a soft limit of 0 no further file can be opened. The hard limit stays as it was, so the
    // soft one can be raised again afterwards.
    const rlimit none{0, before.rlim_max};
    setrlimit(RLIMIT_NOFILE, &none);
    // This reading fails on purpose while the limit holds. The game has to remember it, because by
    // the time of the login files can be opened again.
    EXPECT_FALSE(Vantle::Preferences::Has("any"));
    setrlimit(RLIMIT_NOFILE, &before);
    Vantle::World::LoadScene(Scenes::Splash);
    Frames();
    ASSERT_TRUE(Reach(Scenes::Frontend));
    Own().Login(true);
    Settle();
    EXPECT_FALSE(Own().IsLoggedIn());
    EXPECT_EQ(SaveTroubles::TakeNext(), SaveTrouble::DataUnread);
}

TEST_F(AccountTest, APlayerReadsThatHisItemsWereDamagedOrCantBeOpened) {
    StartAndSignIn(true);
    StartProgram();
    // The damage is done after the start and before the login. The player still gets in, but is
    // told about it.
    Vantle::ReplaceFile(Vantle::DataFolder() / "backend/backend.db", "damaged");
    Own().Login(false);
    Settle();
    EXPECT_TRUE(Own().IsLoggedIn());
    EXPECT_EQ(SaveTroubles::TakeNext(), SaveTrouble::AccountDamaged);
    StartProgram();
    // A database marked with a higher version is not opened at all: no login, and a different
    // message from the one for damage.
    ChangeAccounts("PRAGMA user_version = 99");  // of a later version
    Own().Login(false);
    Settle();
    EXPECT_FALSE(Own().IsLoggedIn());
    EXPECT_EQ(SaveTroubles::TakeNext(), SaveTrouble::AccountClosed);
}

TEST_F(AccountTest, ADamagedKeyGivesWayToTheOneAmongThePreferences) {
    StartAndSignIn(true);
    const std::string id = Own().Id;
    const std::filesystem::path file = Vantle::DataFolder() / "account.json";
    std::string content = *Vantle::ReadFile(file);
    // Changes the last character of the last quoted text by its lowest bit, a 4 into a 5 for
    // instance. The file still looks whole, so the damage can't be noticed from its form alone.
    content[content.rfind('"') - 1] ^= 1;
    Vantle::ReplaceFile(file, content);
    // Without the copy the key can come only from the preferences.
    std::filesystem::remove(file.string() + ".copy");
    StartAndSignIn(false);
    EXPECT_EQ(Own().Id, id);
    EXPECT_TRUE(Own().IsLoggedIn());

    Vantle::ReplaceFile(file, "damaged");
    StartAndSignIn(false);
    EXPECT_EQ(Own().Id, id);
    EXPECT_EQ(Vantle::ReadFile(file), Vantle::ReadFile(file.string() + ".copy")) << "whole again";
}

TEST_F(AccountTest, WhatWasEarnedOfflineGoesIntoTheFirstAccountOnce) {
    struct Listener : Vantle::Trackable {
        void OnCounted(int count) { Matches.push_back(count); }
        std::vector<int> Matches;
    } listener;
    UserStatsPlayFab::EventOfflineMatchesCounted.Add(&listener, &Listener::OnCounted);
    const UserStatInt matches("GamesCompleted");
    const auto moveToNewDevice = [] {
        ForgetKeys();
        // Forgetting the keys leaves the counters on the device, and a new device has none.
        SaveGame::Instance()->ClearCategory(SaveGameCategory::UserStats);
        Settle();
        StartAndSignIn(false);
    };
    StartAndSignIn(true);
    matches.Increment(5);
    Own().LinkWithEmail("ann@example.org", "open sesame");
    Settle();

    moveToNewDevice();
    matches.Increment(2);
    Own().LoginWithEmail("ann@example.org", "open sesame", [] { Own().LinkWithDeviceId(true); });
    Settle();
    // The account's 5 and the 2 played offline. The listener hears of the 2, and later of the
    // single match played after the logout, so its list is 2, 1 and never a total.
    EXPECT_EQ(matches.Value(), 7);
    Own().Logout();
    matches.Increment();
    Settle();
    StartAndSignIn(false);
    EXPECT_EQ(matches.Value(), 8);
    EXPECT_EQ(listener.Matches, (std::vector{2, 1}));

    moveToNewDevice();
    EXPECT_EQ(matches.Value(), 0);
    // Nothing was played on this device beforehand, so the account's 8 come back unchanged.
    Own().LoginWithEmail("ann@example.org", "open sesame");
    Settle();
    EXPECT_EQ(matches.Value(), 8);
}

TEST_F(AccountTest, AnotherInstallationSignsInByMailAndAWrongPasswordChangesNothing) {
    StartAndSignIn(true);
    const std::string id = Own().Id;
    Own().LinkWithEmail("ann@example.org", "open sesame", {}, Noting());
    Own().SetUserPlayerData("Motto", Own().IdNumber);
    Settle();
    ForgetKeys();

    StartAndSignIn(true);
    // A weak reference turns false when its user is gone. The failed attempt must leave the same
    // user in place, not sign him out and in again.
    const Vantle::WeakReference<User> user = App::Instance()->CurrentUser();
    Own().LoginWithEmail("ann@example.org", "open barley", {}, Noting());
    Settle();
    EXPECT_EQ(Failures, std::vector{Outcome::InvalidEmailOrPassword});
    EXPECT_TRUE(user && Own().IsLoggedIn());
    EXPECT_NE(Own().Id, id);
    // Linking the device lets the next start reach the older account without a password.
    Own().LoginWithEmail("ann@example.org", "open sesame", [] { Own().LinkWithDeviceId(true); });
    Settle();
    StartAndSignIn(false);
    EXPECT_EQ(Own().Id, id);
    EXPECT_TRUE(Own().IsRecoverable());
    EXPECT_EQ(Own().GetUserPlayerData<uint64_t>("Motto"), Own().IdNumber);
}

TEST_F(AccountTest, NeitherALogoutNorAnUnreachableServerEndsInALogin) {
    StartProgram();
    Own().Login(true);
    // The logout comes before the login's answer, which must not sign the player in when it
    // arrives.
    Own().Logout();
    Settle();
    EXPECT_FALSE(Own().IsLoggedIn());
    PlayFabClient::Instance()->SetLink(MakeServerLink("http://example.org"));
    Own().Login(true, {}, Noting());
    // A failure is never reported from within Login itself, but only in a later frame, so callers
    // can finish their own work first.
    EXPECT_TRUE(Failures.empty());
    Settle();
    EXPECT_EQ(Failures, std::vector{Outcome::PlayFabUnavailable});
    EXPECT_EQ(App::Instance()->CurrentUser()->UserId(), UserId::Invalid);
}

TEST_F(AccountTest, TheLocalPlayersFeatsAndAchievementsOutlastTheProgram) {
    using namespace QuorvelEngine;
    StartAndSignIn(true);
    Hub().StartQuickMatch(7);
    ASSERT_TRUE(Reach(Scenes::Loading) && Reach(Scenes::Board));
    // Every player in the match earns something, and the opponents' achievement is a different
    // one. Only the local player's may reach the account.
    for (Player* player : BaseGame::Instance()->Players())
        PlayerGameplayRecord::Message::AchievementSet::Send(
            player, GameDatabaseAssetId(player == BaseGame::Instance()->LocalPlayer() ? "ACH_100_031"
                                                                                      : "ACH_100_032"));
    BaseGame::Message::EndPrologue::Send(PrologueAct::Act3);
    Settle();
    EXPECT_TRUE(IsClaimable("ACH_100_031"));

    StartAndSignIn(false);
    EXPECT_TRUE(IsClaimable("ACH_100_031"));
    EXPECT_FALSE(IsClaimable("ACH_100_032"));
    EXPECT_TRUE(SaveGame::Instance()->GetBool(SaveGameCategory::PlayerStats, "GAMEPROGRESS_PROLOGUE_ACT3"));
}

TEST_F(AccountTest, AnAchievementWithoutAServerIsClaimableOnceThereIsOne) {
    StartAndSignIn(false);
    EarnAchievement("ACH_100_031");
    StartAndSignIn(true);
    EXPECT_TRUE(IsClaimable("ACH_100_031"));
    // This time the player has an account but its server can't be reached, so the achievement has
    // to wait on the device for the next sign-in.
    PlayFabClient::Instance()->SetLink(MakeServerLink("http://example.org"));
    EarnAchievement("ACH_100_032");
    StartAndSignIn(true);
    EXPECT_TRUE(IsClaimable("ACH_100_032"));

    ForgetKeys();
    StartAndSignIn(true);
    EXPECT_FALSE(IsClaimable("ACH_100_031")) << "somebody else's";
}

TEST_F(AccountTest, WithoutAnAccountEachActCountsOnceTowardsTheProgress) {
    using namespace QuorvelEngine;
    StartAndSignIn(false);
    Hub().StartQuickMatch(7);
    ASSERT_TRUE(Reach(Scenes::Loading) && Reach(Scenes::Board));
    for (const PrologueAct act : {PrologueAct::Act1, PrologueAct::Act3, PrologueAct::Act3})
        BaseGame::Message::EndPrologue::Send(act);
    // Act 1 and act 3 count once each, so this is 2 of 36 in percent, about 5.56. Counting the
    // repeated act would give about 8.33.
    EXPECT_FLOAT_EQ(UserStatFloat(UserStatKey::GameProgress).Value(), 200.f / 36);
}

TEST_F(AccountTest, APhoneWaitsForItsGameServiceAndThenSignsInWithoutIt) {
    struct Silent : PlatformSocial {
        void Authenticate(std::function<void(bool, const std::string&)> onDone) override {
            // As long as the player isn't known to the service, nobody is called back, and the
            // login can't tell whether an answer will still come.
            if (Player.IsAuthenticated) onDone(true, "");
        }
    } social;
    PlatformSocial::SetCurrent(&social);
    BePlatform(Common::PlatformType::Android);
    StartProgram();
    Own().Login(false);
    // After 19 seconds the login is still waiting. It gives up on the service while Settle runs
    // and goes on without it.
    Seconds(19);
    EXPECT_TRUE(Own().IsLoginInProgress());
    Settle();
    EXPECT_TRUE(Own().IsLoggedIn() && !Account::IsSocialSignin());

    social.Player = {"1", "{}", "", true};
    Account::IsSocialSignin.Set(true);
    Own().Login(false);
    Settle();
    // The name "{}" is too short for the back-end and is filled up to three characters. The user's
    // name shows it without the filling and with other signs in place of the braces.
    EXPECT_EQ(Own().DisplayName, "{}_");
    EXPECT_EQ(App::Instance()->CurrentUser()->Name(), "\u2774\u2775");

    // A bear counts twice, and isn't cut in half.
    const std::string letters(24, 'n');
    // 24 letters and 2 for the bear make 26, one more than fits. Cutting at 25 would leave half of
    // the bear, so it goes as a whole and 24 letters remain.
    social.Player.UserName = letters + "\U0001F43B";
    Own().Login(false);
    Settle();
    EXPECT_EQ(Own().DisplayName, letters);
}

// A game service that has the player signed in, and keeps what it is told.
struct ObligingService : PlatformSocial {
    ObligingService() {
        Player = {"1", "Ann", "", true};
        // Whoever creates the service makes it the current one. The fixture's destructor takes it
        // back.
        SetCurrent(this);
    }
    void Authenticate(std::function<void(bool, const std::string&)> onDone) override { onDone(true, ""); }
    void ReportProgress(const std::string&, double percent, std::function<void(bool)> onDone) override {
        Reports.push_back(percent);
        onDone(true);
    }
    void FetchAllEvents(std::function<void(const std::optional<EventCounts>&)> onDone) override {
        onDone(Events);
    }
    // Takes an amount to add and not a new total, so whoever reports a total has to work out the
    // difference first.
    void IncrementEvent(const std::string& id, int amount) override { Events[id] += amount; }

    std::vector<double> Reports;
    EventCounts Events;
};

TEST_F(AccountTest, APhoneShowsThePushMessagesThatItKnowsWhereverThePlayerIs) {
    struct Book : Vantle::SceneBehaviour, HubScreen {
        void ShowPrompt(const std::string&, Action, Action, const std::string&, const std::string&) override {
        }
        void ShowMessage(const std::string& text, const std::string&, Action) override {
            Shown.push_back(text);
        }
        void MultiplayerShowEye(bool) override {}
        void MultiplayerShowGameReady() override {}
        void MultiplayerHideGameReady() override {}
        std::vector<std::string> Shown;
    };
    ObligingService service;
    BePlatform(Common::PlatformType::Android);
    StartAndSignIn(true);
    // An empty scene with none of the game's own screens in it, so the message must find its way
    // to whatever HubScreen is there.
    Vantle::RegisterTemplateText("scenes/Book", "{}");
    Vantle::World::LoadScene("Book");
    Frames();
    const Book& book = Vantle::World::NewObject("Book").AddComponent<Book>();
    // The text shown comes from the game's own texts for the key, not from the title and body sent
    // along. A key that the game doesn't know shows nothing.
    service.MessageReceived.Raise({{{"locKey", "DailyGift"}}, "Title", "Body"});
    service.MessageReceived.Raise({{{"locKey", "Unheard"}}, "", ""});
    EXPECT_EQ(book.Shown,
              std::vector<std::string>{"The daily gift is here\n\nIt waits for you in the main menu."});
}

TEST_F(AccountTest, APhoneCountsAchievementsOnlyWhileItsGameServiceKnowsThePlayer) {
    using namespace QuorvelEngine;
    ObligingService social;
    BePlatform(Common::PlatformType::Android);
    StartAndSignIn(true);
    const auto& feat = *GameDatabase::Lookup<AchievementAsset>(GameDatabaseAssetId("ACH_100_031"));
    // The same achievement is tried twice. The refusal in the first round must leave no trace, or
    // the second would not count, and the service gets a single report of 100 percent.
    for (const bool isKnown : {false, true}) {
        social.Player.IsAuthenticated = isKnown;
        EXPECT_EQ(Hub().Service<Achievements>()->SetAchievement(feat), isKnown);
        Settle();
        EXPECT_EQ(feat.IsClaimable(), isKnown);
    }
    EXPECT_EQ(social.Reports, std::vector{100.0});
}

TEST_F(AccountTest, TheGameServicesCountersOnlyRise) {
    ObligingService social;
    StartProgram();
    social.Events = {{"wins", 3}};
    UserStatsGooglePlay stats(NetworkPlayerId(1));
    stats.EventIds = {{"wins", UserStatKey::TotalWin}};
    stats.Load();
    // The service already has 3, so 3 is no rise and is refused. Losses have no event and are
    // refused too. For 5 an increment of 2 is sent, and 3 + 2 makes 5.
    EXPECT_FALSE(stats.SetInt(UserStatKey::TotalWin, 3));
    EXPECT_FALSE(stats.SetInt(UserStatKey::TotalLose, 1));
    EXPECT_TRUE(stats.SetInt(UserStatKey::TotalWin, 5));
    EXPECT_EQ(social.Events.at("wins"), 5);
}

TEST_F(AccountTest, ConsolesNameTheAccountAfterTheirUser) {
    StartAndSignIn(false);
    const std::string name = App::Instance()->CurrentUser()->Name();
    const auto signIn = [](Account& account) {
        account.Login(true);
        // Settle watches only the current account, so this waits for the very account that was
        // just added.
        EXPECT_TRUE(RunUntil([&] { return !account.IsLoginInProgress(); }));
        return account.DisplayName;
    };
    Vantle::SceneObject& app = App::Instance()->SceneObject();
    EXPECT_EQ(signIn(app.AddComponent<AccountNone>()), "");
    EXPECT_TRUE(signIn(app.AddComponent<AccountPS4>()).starts_with(name));
    EXPECT_TRUE(signIn(app.AddComponent<AccountXbox>()).starts_with(name));
}

}  // namespace

}  // namespace Veskaran::QuorvelVantle
