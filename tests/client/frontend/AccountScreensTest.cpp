/*
 * Plays the account screens in a running game and checks which account the device ends up in, what
 * the player is told and whose saved match is offered. SetUp brings each test to the main menu;
 * from there a test opens a form, fills it through Submit and lets frames pass until the outcome
 * shows in Account::Current(), a screen or a label. How the server behaves is decided by the link
 * handed to PlayFabClient, so a link has to be set before the action whose answers it shapes.
 * Several tests call StartProgram again to see what a later start finds.
 */
#include "client/frontend/account/AccountScreens.h"

#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/frontend/account/AccountAcceptCreateState.h"
#include "client/ui/UILabel.h"
#include "client/ui/menus/PromptPanel.h"
#include "localisation/StringTable.h"
#include "persistence/SavedMatch.h"
#include "services/backend/Database.h"
#include "services/inventory/Inventory.h"
#include "services/playfab/BackendLinks.h"
#include "stage/templates/ContentFiles.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/controls/UIInput.h"
#include "tests/client/hub/RunningGame.h"
#include "tests/services/backend/StandInServer.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::QuorvelVantle {
namespace {

using VantleCommon::Account;

// Send drops the request, and Receive reports TooManyAttempts on every call, so no operation can
// succeed over this link, signing in included.
struct CrowdedServer : VantleCommon::BackendLink {
    std::string Address() const override { return "https://example.org"; }
    void Send(const std::string&, const std::string&, const std::string&) override {}
    std::optional<VantleCommon::BackendAnswer> Receive() override {
        return VantleCommon::BackendAnswer::Failure({VantleCommon::PlayFabErrorCode::TooManyAttempts});
    }
};

// A server whose first answer to a player who signs in gets lost.
struct ForgetfulServer : VantleCommon::BackendLink {
    // The requests really reach this link. The server side therefore acts on a sign-in even when
    // the client never hears of it.
    std::unique_ptr<BackendLink> Own = VantleCommon::MakeLocalLink();
    // IsSignIn describes the latest request only. HasLostOne goes from false to true once and
    // never back.
    bool IsSignIn = false, HasLostOne = false;

    void Send(const std::string& operation, const std::string& ticket, const std::string& json) override {
        IsSignIn = operation.starts_with("Login");
        Own->Send(operation, ticket, json);
    }
    std::optional<VantleCommon::BackendAnswer> Receive() override {
        // std::exchange returns the old value while it sets the flag. The first call after a
        // sign-in sees false and falls through to the failure; the next sees true and gets the
        // real answer. For other operations the left side already decides, so they don't use up
        // the one loss.
        if (!IsSignIn || std::exchange(HasLostOne, true)) return Own->Receive();
        return VantleCommon::BackendAnswer::Failure({VantleCommon::PlayFabErrorCode::ServiceUnavailable});
    }
};

class AccountScreensTest : public RunningGame {
protected:
    // The scene has to be registered before SetUp runs, because StartProgram needs it there.
    AccountScreensTest() {
        Vantle::RegisterTemplateText("scenes/Frontend",
                                     Vantle::ReadContentFile("templates/scenes/Frontend.jsonc").value());
    }
    // A fatal failure here makes GoogleTest skip the test's body, so each test may rely on the
    // main menu being open.
    void SetUp() override {
        StartProgram();
        ASSERT_TRUE(Shows("MainMenuState"));
    }

    // Looked up at every call, so that no test holds on to a state machine across a second
    // StartProgram.
    static FrontendStateMachine& Menus() { return FrontendManager::Instance()->StateMachine(); }
    // Lets the game run until the screen is up and returns false if it doesn't come in time, so
    // callers can wrap it in ASSERT_TRUE.
    static bool Shows(ScreenName screen) {
        return RunUntil([screen] { return Menus().IsShowing(screen); });
    }
    // The returned form is the one that was submitted. Tests read its error labels later, after
    // the answer has had time to arrive.
    static AccountLoginScreenCommon& Create(const char* email, const char* password) {
        AccountSelectState::Open<AccountCreateScreen>();
        return Submit(email, password);
    }
    // Works on whichever form is open: creating, signing in or correcting. The cast is unchecked,
    // so the current state must derive from AccountLoginScreenCommon. No frame passes in here;
    // callers have to wait for the outcome themselves.
    static AccountLoginScreenCommon& Submit(const char* email, const char* password) {
        auto& form = static_cast<AccountLoginScreenCommon&>(*AccountSelectState::Showing()->CurrentState());
        form.Email->SetValue(email);
        form.Password->SetValue(password);
        form.SubmitButton->Clicked.Raise();
        form.SubmitButton->Clicked.Raise();  // a double click asks once
        return form;
    }
    // Looks through all labels of the front end for exactly this text. Hidden ones are passed
    // over, since a message in a closed panel tells the player nothing.
    static bool IsTold(std::string_view text) {
        const auto labels = FrontendManager::Instance()->SceneObject().ComponentsBelow<Vantle::UIText>();
        return std::ranges::any_of(labels, [&](const Vantle::UIText* label) {
            return label->IsActiveAndEnabled() && label->Text() == text;
        });
    }
    // A hidden label counts as no error, whatever text it still holds.
    static std::string ErrorOn(Vantle::UIText* label) {
        return label->SceneObject().ActiveSelf() ? std::string(label->Text()) : "";
    }
};

TEST_F(AccountScreensTest, AnAccountThatIsMadeWhileOfflineIsFoundAtTheNextStart) {
    Create("ann@example.org", "open sesame");
    ASSERT_TRUE(Shows("MainMenuState"));
    EXPECT_TRUE(Account::IsPlayOnlineAccount());
    Seconds(2);

    StartProgram();
    // Passing false asks for no new account, so the address can only come from the one that was
    // made before the restart.
    Account::Current().Login(false);
    EXPECT_TRUE(RunUntil([] { return Account::Current().EmailAddress == "ann@example.org"; }));
}

TEST_F(AccountScreensTest, AnAddressThatIsGivenWhileSignedOutGoesToTheAccountThatTheDeviceHas) {
    // Gives the device an account that has no address yet. Its Id is kept below to compare with.
    Account::Current().Login(true);
    ASSERT_TRUE(RunUntil([] { return Account::Current().IsLoggedIn(); }));
    const std::string id = Account::Current().Id;
    Account::Current().Logout();
    // Set only after the logout, so that the sign-in lost is the one the form causes, not the one
    // above.
    VantleCommon::PlayFabClient::Instance()->SetLink(std::make_unique<ForgetfulServer>());
    const AccountLoginScreenCommon& form = Create("ann@example.org", "open sesame");
    Seconds(1);
    EXPECT_EQ(ErrorOn(form.PasswordError), "That didn't work. Try again later.");
    // The same link now lets answers through. The second try must end in the account from the
    // beginning, not in a second one made by the try whose answer was lost.
    Create("ann@example.org", "open sesame");
    ASSERT_TRUE(Shows("MainMenuState"));
    EXPECT_EQ(Account::Current().Id, id);
    EXPECT_EQ(Account::Current().EmailAddress, "ann@example.org");
}

// The phone's server was away at the start. The game service signs the player in then, and tells no caller
// how that ends.
TEST_F(AccountScreensTest, APhoneThatIsSignedOutGivesItsOwnAccountTheAddress) {
    // Comes before StartProgram, so that the start itself already runs as on a phone.
    BePlatform(Common::PlatformType::Android);
    StartProgram();
    Account& account = Account::Current();
    account.Login(true);
    ASSERT_TRUE(RunUntil([&] { return account.IsLoggedIn(); }));
    const std::string id = account.Id;
    account.Logout();
    Account::IsSocialSignin.Set(true);
    Create("ann@example.org", "open sesame");
    ASSERT_TRUE(RunUntil([&] { return account.EmailAddress == "ann@example.org"; }));
    EXPECT_EQ(account.Id, id);
}

// An account without an address is lost once its device signs in to another.
TEST_F(AccountScreensTest, WhoeverWouldLoseTheDevicesAccountBySigningInToAnotherIsAskedFirst) {
    Account& account = Account::Current();
    // Two accounts are needed: one that owns the address, and one of the device without any, which
    // is at stake when the player signs in to the first.
    account.CreateWithEmail("ann@example.org", "open sesame");
    account.Login(true);
    ASSERT_TRUE(RunUntil([&] { return account.IsLoggedIn(); }));
    const std::string id = account.Id;
    account.Logout();
    const auto signIn = [](bool goesOn) {
        AccountSelectState::Open<AccountLoginScreen>();
        Submit("ann@example.org", "open sesame");
        // No frame has passed since the click, so the question must come up before any answer of
        // the server.
        EXPECT_TRUE(FrontendManager::Instance()->IsMessageShowing());
        Seconds(1);
        const PromptPanel& question = *PromptPanel::Instance();
        (goesOn ? question.OKButton : question.CancelButton)->Clicked.Raise();
        Seconds(1);
    };
    signIn(false);
    // With false no account is made. Finding the old Id proves that cancelling left the device's
    // account in reach.
    account.Login(false);
    ASSERT_TRUE(RunUntil([&] { return account.IsLoggedIn(); }));
    EXPECT_EQ(account.Id, id);
    signIn(true);
    ASSERT_TRUE(Shows("MainMenuState"));
    EXPECT_EQ(account.EmailAddress, "ann@example.org");
    EXPECT_FALSE(account.HasLooseAccount());
}

TEST_F(AccountScreensTest, WhoeverIsToldThatSigningInFailedIsInTheAccountThatTheNextStartFinds) {
    // The server is shared and outlives the links. Each start gets a new link to it, and the
    // accounts stay.
    const auto server = std::make_shared<VantleCommon::StandInServer>(Vantle::DataFolder() / "elsewhere");
    // The link is exchanged before Login, so that the sign-in goes to the shared server.
    const auto start = [&](bool createAccount) {
        StartProgram();
        ASSERT_TRUE(Shows("MainMenuState"));
        VantleCommon::PlayFabClient::Instance()->SetLink(std::make_unique<VantleCommon::StandInLink>(server));
        Account::Current().Login(createAccount);
        Seconds(1);
    };
    start(true);
    Account::Current().CreateWithEmail("ann@example.org", "open sesame");
    Seconds(1);
    // Each round breaks the connection at another point of the sign-in: with 0 the first answer is
    // already lost, with 5 five get through.
    for (int lost = 0; lost < 6; ++lost) {
        SCOPED_TRACE(lost);
        AccountSelectState::Open<AccountLoginScreen>();
        server->AnswersUntilLoss = lost;
        // The blanks around the address must be dropped, as the last check expects it without
        // them.
        Submit(" ann@example.org ", "open sesame");
        if (FrontendManager::Instance()->IsMessageShowing()) {
            Seconds(1);
            PromptPanel::Instance()->OKButton->Clicked.Raise();
        }
        Seconds(2);
        // Ends the loss before the restart, so that the sign-in of the next start is answered.
        server->AnswersUntilLoss = -1;
        const std::string id = Account::Current().Id;
        start(false);
        // Holds for every round, whether the sign-in went through or failed: the account shown
        // before the restart is the one found after it.
        EXPECT_EQ(Account::Current().Id, id);
    }
    EXPECT_EQ(Account::Current().EmailAddress, "ann@example.org");
}

TEST_F(AccountScreensTest, AMistypedAddressCanBeCorrected) {
    Create("anm@example.org", "open sesame");
    ASSERT_TRUE(Shows("MainMenuState"));
    const std::string id = Account::Current().Id;
    AccountSelectState::Open<AccountCorrectScreen>();
    // The password differs from the first one too, and the correction must still be accepted. The
    // unchanged Id shows that the account was kept and not replaced.
    Submit("ann@example.org", "open barley");
    ASSERT_TRUE(Shows("MainMenuState"));
    EXPECT_EQ(Account::Current().EmailAddress, "ann@example.org");
    EXPECT_EQ(Account::Current().Id, id);
}

TEST_F(AccountScreensTest, EachPlayerOfTheDeviceGoesOnWithHisOwnMatch) {
    const VantleCommon::SavedMatch place = VantleCommon::SavedMatch::OfMatch();
    const auto save = [&](const char* match) {
        place.Store({std::time(nullptr), {}, {}, {}, match}, VantleCommon::SavedMatch::ToText(match), "AAAA");
    };
    // Gives the text of the stored match, or an empty one if there is no valid save to go on with.
    const auto offered = [&] { return SaveData().IsValidSaveGame() ? place.ReadEngineHalf() : ""; };
    const auto signIn = [](const char* email) {
        AccountSelectState::Open<AccountLoginScreen>();
        Submit(email, "open sesame");
        ASSERT_TRUE(Shows("MainMenuState"));
        EXPECT_EQ(Account::Current().EmailAddress, email);
    };
    save("Ann's");
    Create("ann@example.org", "open sesame");
    ASSERT_TRUE(Shows("MainMenuState"));
    EXPECT_EQ(offered(), "Ann's") << "begun before she had an account";
    // Ann's match has to make way here without being lost, since she gets it back further down.
    Create("bo@example.org", "open sesame");
    ASSERT_TRUE(Shows("MainMenuState"));
    EXPECT_EQ(offered(), "");
    save("Bo's");
    // Makes the matches set aside a year older: age alone must not cost a player his match. The
    // iterator throws if the folder is missing, so something must have been put aside by now.
    for (const auto& file : std::filesystem::directory_iterator(Vantle::DataFolder() / "aside"))
        std::filesystem::last_write_time(file, file.last_write_time() - std::chrono::years(1));
    signIn("ann@example.org");
    EXPECT_EQ(offered(), "Ann's");

    signIn("bo@example.org");
    EXPECT_EQ(offered(), "Bo's");
    Seconds(1);

    StartProgram();
    ASSERT_TRUE(Shows("MainMenuState"));
    EXPECT_EQ(offered(), "Bo's") << "the server hasn't answered yet";
    Account::IsPlayOnlineAccount.Set(false);
    Account::Current().Logout();
    Seconds(1);
    EXPECT_EQ(offered(), "Bo's") << "he plays offline";
}

TEST_F(AccountScreensTest, TheMenuLearnsWhatAnotherDeviceHasEarned) {
    Account::Current().Login(true);
    const auto balance = [] {
        return MetaGame::Instance()->Service<VantleCommon::Inventory>()->GetVirtualCurrency("SC");
    };
    Seconds(2);
    const int before = balance();
    // Writes to the server's database behind the game's back, as play on another device would
    // change it. Every account gets the amount.
    VantleCommon::Database(Vantle::DataFolder() / "backend/backend.db")
        .Run("REPLACE INTO balances SELECT id, 'SC', 4321 FROM accounts");
    EXPECT_NE(before, 4321);
    // Nothing here prompts the menu to ask again; it has to do so by itself within the longer
    // limit given.
    EXPECT_TRUE(RunUntil([&] { return balance() == 4321; }, 130));
}

TEST_F(AccountScreensTest, EachRefusalStandsBelowItsField) {
    Create("ann@example.org", "open sesame");
    ASSERT_TRUE(Shows("MainMenuState"));
    const struct {
        const char *Email, *Password, *EmailError, *PasswordError;
    } cases[] = {{"bo@example.org", "short", "", "A password has at least 8 characters."},
                 {"bo", "open sesame", "That is no valid e-mail address.", ""},
                 {"ANN@example.org", "open barley", "This address has an account already.", ""}};
    for (const auto& tried : cases) {
        const AccountLoginScreenCommon& form = Create(tried.Email, tried.Password);
        // The form has to be the current state again before its labels are read.
        ASSERT_TRUE(
            RunUntil([] { return AccountSelectState::Showing()->IsInCurrentState<AccountCreateScreen>(); }));
        Seconds(1);
        EXPECT_EQ(ErrorOn(form.EmailError), tried.EmailError);
        EXPECT_EQ(ErrorOn(form.PasswordError), tried.PasswordError);
        EXPECT_TRUE(form.IsActiveAndEnabled());
    }
    // Three refused attempts must leave the player in the account he was in.
    EXPECT_EQ(Account::Current().EmailAddress, "ann@example.org");
}

TEST_F(AccountScreensTest, ConsentWithoutAServerEndsInTheMenuWithAMessage) {
    VantleCommon::PlayFabClient::Instance()->SetLink(VantleCommon::MakeServerLink("http://example.org"));
    Menus().ChangeState<AccountAcceptCreateState>()->OnPlayOnlineSelect();
    ASSERT_TRUE(Shows("MainMenuState"));
    EXPECT_TRUE(FrontendManager::Instance()->IsMessageShowing());
    EXPECT_FALSE(Account::Current().IsLoggedIn());
}

TEST_F(AccountScreensTest, WhoIsBarredIsToldSo) {
    Account::Current().Login(true);
    ASSERT_TRUE(RunUntil([] { return Account::Current().IsLoggedIn(); }));
    Account::Current().Logout();
    // The Id is read after Logout, so it must survive that. The file has to be written before the
    // new link below is made.
    Vantle::ReplaceFile(Vantle::DataFolder() / "backend/operator.json",
                        R"({"BannedAccounts": [")" + Account::Current().Id + R"("]})");
    VantleCommon::PlayFabClient::Instance()->SetLink(VantleCommon::MakeLocalLink());

    Menus().ChangeState<AccountAcceptCreateState>()->OnPlayOnlineSelect();
    ASSERT_TRUE(Shows("MainMenuState"));
    EXPECT_TRUE(IsTold("This account is barred from online play."));
}

TEST_F(AccountScreensTest, WhoComesFromACrowdedPlaceIsToldSo) {
    VantleCommon::PlayFabClient::Instance()->SetLink(std::make_unique<CrowdedServer>());
    Menus().ChangeState<AccountAcceptCreateState>()->OnPlayOnlineSelect();
    ASSERT_TRUE(Shows("MainMenuState"));
    // Compares with the string table's entry, so the test doesn't depend on the wording.
    EXPECT_TRUE(IsTold(VantleCommon::StringTable::Text("UI_ACCOUNT_ERROR_CROWDED")));
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
