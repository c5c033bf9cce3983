/*
 * Tests the application shell: quitting, ids, levels and the rating dialog of App, build and title
 * data, developer settings, the bootstrap, the task scheduler, stall reports and asset bundles.
 * Many tests write to the shared string Story from handlers, tasks and singletons and compare the
 * whole of it, so that order and repetition count as well as content. The AppTest fixture empties
 * Story and registers App and Scheduler before each of its tests. The platform is static state
 * too, so the tests that switch it set DRMFree again before they end.
 */
#include "shell/app/App.h"

#include "common/messaging/MessageRegister.h"
#include "shell/app/AppHost.h"
#include "shell/app/AppVersion.h"
#include "shell/app/AssetBundleLoader.h"
#include "shell/app/Bootstrap.h"
#include "shell/tasks/Scheduler.h"
#include "shell/tasks/StallDetector.h"
#include "tests/common/core/FrameWorld.h"

namespace Veskaran::VantleCommon {
namespace {

using Common::Platform;

std::string Story;

class AppTest : public Common::FrameWorld {
public:
    // The suffix would reveal a handler that is called when IsQuitting has already turned true;
    // the test expects the bare reason.
    void OnQuit(App::ExitReason reason) { Story += NameOf(reason) + (App::IsQuitting() ? " late" : ""); }
    void OnStall(const std::string& description) { Story += description; }

protected:
    AppTest() {
        Story.clear();
        RegisterService<App>("App");
        RegisterService<Scheduler>("Scheduler");
    }
};

TEST_F(AppTest, AnnouncesItsEndOnce) {
    App::Events::AppQuit.Add(this, &AppTest::OnQuit);
    App::GenerateSingletonInstance();
    App::Quit(App::ExitReason::QuitInMainmenu);
    // The end of the world could announce the quit a second time, which would append another
    // reason to Story.
    Vantle::World::Quit();
    EXPECT_EQ(Story, "QuitInMainmenu");
}

TEST_F(AppTest, TheDeviceKeepsItsIdFromRunToRun) {
    const std::string device = App::Instance()->DeviceId(), session = App::Instance()->SessionId();
    // Clearing the world plays the part of a restart: the next Instance has a new session id, so a
    // device id that stays the same must be kept outside the instance.
    Vantle::World::Clear();
    EXPECT_EQ(App::Instance()->DeviceId(), device);
    EXPECT_NE(App::Instance()->SessionId(), session);
    EXPECT_NE(App::Instance()->CreateSystemStatsString().find("\n\nDevice Parameters:\nDevice Id: " + device),
              std::string::npos);
}

TEST(BuildIdentityTest, NamesWhatTheBuildLeftOut) {
    const BuildIdentity local;
    EXPECT_EQ(local.BuildVersion + NameOf(local.BuildCategory) + local.NetworkVersionId, "localQA");
    BuildInfo info;
    info.BuildId = " 7 ";
    info.BuildVersion = " 1.2\n";
    const BuildIdentity built(info);
    // White space round the version is stripped for the network id, " 1.2\n" becoming "1.2",
    // whereas the build id below keeps its blanks. The branch, which was not set, reads "local".
    EXPECT_EQ(built.NetworkVersionId, "Public-DRMFree-1.2");
    EXPECT_EQ(built.BuildId + built.BuildGitBranch, " 7 local");
}

TEST(AppVersionTest, MapsTheConsolesLanguages) {
    using namespace AppVersion::PS4;
    EXPECT_EQ(GetSystemLanguage(StringTableLanguage::Polish), SystemLanguage::Polish);
    // The two mappings aren't inverses. Traditional Chinese turns into the console's English, yet
    // that value maps back to Unknown, and it is Default that gives English.
    EXPECT_EQ(GetSystemLanguage(StringTableLanguage::TraditionalChinese), SystemLanguage::English);
    EXPECT_EQ(GetStringTableLanguage(SystemLanguage::Default), StringTableLanguage::English);
    EXPECT_EQ(GetStringTableLanguage(SystemLanguage::English), StringTableLanguage::Unknown);
    EXPECT_EQ(GetStringTableLanguage(SystemLanguage::Finnish), StringTableLanguage::Unknown);
}

TEST_F(AppTest, DeveloperSettingsKeepTheirKeyToThemselves) {
    EXPECT_EQ(DevSettings().Describe(),
              R"({"SteamApiKey":null,"AnalyticsSampleRateMultiplier":null,"AutomationEnabled":false,)"
              R"("Timescale":null,"SettingsOrigin":null})");
    Vantle::ReplaceFile(Vantle::DataFolder() / "dev_settings.json",
                        R"({"SteamApiKey": "sesame", "Timescale": 2})");
    const DevSettings settings = DevSettings::FromDiskIfExists();
    EXPECT_EQ(settings.SteamApiKey, "sesame");
    EXPECT_EQ(settings.Timescale, 2);
    // SteamApiKey is one of the fields Describe lists, so it has to hide the value that was just
    // loaded from the file.
    EXPECT_EQ(settings.Describe().find("sesame"), std::string::npos);
}

// Each pair of arguments makes a class of its own, and so a separate singleton. The letter is
// written before the throw, so a failing start leaves its mark in Story too.
template <char Letter, bool IsAutomatic>
struct Lettered : Common::SceneBehaviourSingleton<Lettered<Letter, IsAutomatic>> {
    bool ShouldAutoBootstrap() const override { return IsAutomatic; }
    void InitSingletonInstance() override {
        Story += Letter;
        if (Letter == '!') throw std::runtime_error("out of order");
    }
};

TEST_F(AppTest, TheBootstrapStartsItsListFirstAndGetsPastAFailure) {
    RegisterService<Lettered<'!', true>>("A");
    RegisterService<Lettered<'b', true>>("B");
    RegisterService<Lettered<'c', false>>("C");
    RegisterService<Lettered<'d', true>>("D");
    Vantle::SceneObject& object = Vantle::World::NewObject("Bootstrap");
    // The object stays inactive until the list is filled, because activating it runs the whole
    // bootstrap at once. The listed d comes first, then the automatic ones in the order of their
    // registration: "!" throws without stopping b, c isn't automatic, and d isn't started again.
    // That makes "d!b".
    object.SetActive(false);
    object.AddComponent<Bootstrap>().AddSingleton<Lettered<'d', true>>();
    object.SetActive(true);
    EXPECT_EQ(Story, "d!b");
    EXPECT_FALSE(Bootstrap::IsLoading());
    EXPECT_TRUE(Bootstrap::HasLoaded());
}

struct Gate : ITaskWaitable, ITaskYieldableResult {
    bool IsReady() override { return IsOpen; }
    bool IsOpen = false;
};

Vantle::Routine Spell(std::string letters) {
    for (const char letter : letters) {
        if (letter == '!') throw std::runtime_error("no letter");
        Story += letter;
        // Under the Scheduler this ends a step and not the frame, so one frame may spell several
        // letters.
        co_await Vantle::NextFrame();
    }
}

// The gate serves twice: first as the condition to wait for, then as the result handed to the
// callback given to RegisterTask.
Vantle::Routine Pass(std::shared_ptr<Gate> gate) {
    co_await Scheduler::WaitFor(gate);
    co_await Scheduler::Yield(gate);
}

TEST_F(AppTest, AFrameWithoutTimeStillHasFourSteps) {
    Scheduler& scheduler = *Scheduler::Instance();
    // With no time to spend, a frame gets its minimum of four steps, and a task keeps its turn
    // until it waits or ends. First frame: Pass up to its wait, then a, b, c. Second: Pass isn't
    // ready and costs nothing, which leaves d, the throw, x and y. Third: Pass yields and ends,
    // then z and w.
    scheduler.TargetFrameTicks = 0;
    const auto gate = std::make_shared<Gate>();
    scheduler.RegisterTask(Pass(gate), [&](const auto& result) { Story += result == gate ? "." : "?"; });
    scheduler.RegisterTask(Spell("abcd!e"));
    scheduler.RegisterTask(Spell("xyzw"));
    Frames();
    EXPECT_EQ(Story, "abc");
    Frames();
    EXPECT_EQ(Story, "abcdxy") << "the task that failed is dropped";
    gate->IsOpen = true;
    Frames();
    EXPECT_EQ(Story, "abcdxy.zw");

    scheduler.RegisterTask(Spell("never"));
    scheduler.DropTasks();
    Frames();
    EXPECT_EQ(Story, "abcdxy.zw");
}

TEST_F(AppTest, OnlyAMobileDeviceReportsAStallAndOnlyOnce) {
    Common::MessageRegister messages;
    messages.Add<StallDetector::Message::DetectedLoadStall>(this, &AppTest::OnStall);
    for (const auto type :
         {Common::PlatformType::DRMFree, Common::PlatformType::Android, Common::PlatformType::iOS}) {
        Platform::SetPlatform(type, ToResourcePlatform(type));
        // A limit of -1 is over after one frame on each platform, whether or not a stall is
        // reported. The detector is new in each round, so the "only once" must be remembered
        // outside it: Android reports, and iOS, coming after it, adds nothing.
        StallDetector detector(NameOf(type), -1);
        EXPECT_TRUE(detector.KeepWaiting());
        Frames();
        EXPECT_FALSE(detector.KeepWaiting());
    }
    Platform::SetPlatform(Common::PlatformType::DRMFree, Common::ResourcePlatform::DRMFree);
    EXPECT_EQ(Story, "Android");
}

// The least an asset type needs for the loader here: a test for which files are its own, which
// accepts any name, and a function that builds the asset from the file's text.
struct Poem {
    std::string Text;
    static bool IsFileOf(std::string_view) { return true; }
    static std::shared_ptr<Poem> Read(const std::string&, std::string text) {
        return std::make_shared<Poem>(Poem{text});
    }
};

TEST_F(AppTest, LoadsOfOneDirectoryShareItsBundle) {
    RegisterService<AssetBundleLoader>("AssetBundleLoader");
    AssetBundleLoader& loader = *AssetBundleLoader::Instance();
    loader.StreamingAssetsPath = Vantle::DataFolder();
    EXPECT_TRUE(
        loader.GenerateBundlePath("abc/").ends_with("/abc/AssetBundle_00017862_StandaloneLinux.vantle3d"));
    Vantle::ReplaceFile(Vantle::DataFolder() / "poems/ode.txt", "O King");
    QuorvelEngine::BundleFile::Pack(Vantle::DataFolder() / "poems", {"Poems", {}},
                                    loader.GenerateBundlePath("abc"));

    // Directory and asset may be given as one path or as two arguments. The four loads from abc
    // share one bundle, and cancelling the first must not take it from the others. The missing
    // asset and the missing bundle both end as done with no Asset, so callers have to check Asset
    // and not just IsDone.
    const auto cancelled = loader.LoadAsync<Poem>("abc/ode", true),
               ode = loader.LoadAsync<Poem>("abc", "ode", true);
    const auto again = loader.LoadAsync<Poem>("abc/ode", false),
               missing = loader.LoadAsync<Poem>("abc/psalm", false);
    const auto nowhere = loader.LoadAsync<Poem>("xyz/ode", true);
    cancelled->Cancel();
    Frames(2);
    ASSERT_TRUE(ode->Asset);
    EXPECT_EQ(ode->As<Poem>()->Text, "O King");
    EXPECT_EQ(again->Asset, ode->Asset);
    for (const auto& failed : {cancelled, missing, nowhere}) EXPECT_TRUE(failed->IsDone && !failed->Asset);
    loader.Unload(ode->BundleId);
    EXPECT_FALSE(loader.IsBundleLoaded(ode->BundleId));

    // No frame has passed when the unloading is asked for, so the load is still under way. The
    // bundle must nevertheless be gone two frames later, rather than be left behind by a load that
    // finishes last.
    loader.LoadAsync<Poem>("abc/ode", true);
    loader.Unload(ode->BundleId);
    Frames(2);
    EXPECT_FALSE(loader.IsBundleLoaded(ode->BundleId)) << "the unloading waits for the load";
}

TEST_F(AppTest, ScenesAreAddedAndUnloadedByTheirPlace) {
    for (const char* name : {"First", "Second"})
        Vantle::World::RegisterScene(name, [=] { Vantle::World::NewObject(name); });
    // This order gives the scenes their places, First 0 and Second 1. The next level after 0 is
    // thus Second; being additive, it leaves First loaded and still named as the level, and
    // unloading place 1 removes Second alone.
    Vantle::World::SetSceneOrder({"First", "Second"});
    App::LoadLevel(0);
    Frames(3);
    App::LoadNextLevelAsync(LoadSceneMode::Additive);
    Frames(3);
    EXPECT_EQ(App::LoadedLevelName(), "First");
    EXPECT_TRUE(Vantle::World::FindByName("Second"));
    App::UnloadLevelAsync(1);
    Frames(3);
    EXPECT_FALSE(Vantle::World::FindByName("Second"));
    EXPECT_TRUE(Vantle::World::FindByName("First"));
}

TEST_F(AppTest, EachFamilyOfPlatformsHasItsOwnTitle) {
    App::GenerateSingletonInstance();
    EXPECT_EQ(AppVersion::PlayFab::ActiveTitle().Name, "MobileRetailTitle");
    const auto title = GetTitle(Common::PlatformType::PS4, AppVersion::PlayFab::TitleType::QA);
    EXPECT_EQ(title.Name, "PS4QATitle");
    EXPECT_TRUE(title.Memberships.empty());
    EXPECT_EQ(AppVersion::PS4::GetSKU(AppVersion::PS4::SKURegion::SCEE)->NPAgeRating, 7);
    // GetSKU looks up any region asked for, whatever the platform, but there is no current SKU
    // when the program isn't running as a PS4 build.
    EXPECT_EQ(AppVersion::PS4::CurrentSKU(), nullptr);
}

// Stands in as the application's host while it exists, and withdraws in its destructor so that no
// pointer to a dead object remains. The dialog isn't shown: its buttons are kept for the test to
// press.
struct NotingHost : AppHost {
    NotingHost() { SetInstance(this); }
    ~NotingHost() override { SetInstance(nullptr); }
    void OpenURL(const std::string& url) override { Story += url; }
    void ShowDialog(const std::string&, const std::string&, std::vector<DialogButton> buttons) override {
        Buttons = std::move(buttons);
    }

    std::vector<DialogButton> Buttons;
};

TEST_F(AppTest, OnlyAMobileDeviceAsksForARatingWhichLeadsToItsStore) {
    NotingHost host;
    const auto ask = [] {
        App::Instance()->OpenRateWindow([] { Story += " rated"; }, [] { Story += " later"; }, nullptr);
    };
    ask();
    EXPECT_TRUE(host.Buttons.empty());

    Platform::SetPlatform(Common::PlatformType::Android, Common::ResourcePlatform::Android);
    ask();
    // The buttons are pressed in their order: the first adds the store's address and then "
    // rated", a later one " later". The third callback was null, and calling an empty
    // std::function would throw, hence the check.
    for (const AppHost::DialogButton& button : host.Buttons)
        if (button.Action) button.Action();
    Platform::SetPlatform(Common::PlatformType::DRMFree, Common::ResourcePlatform::DRMFree);
    EXPECT_EQ(Story, App::AndroidStoreURL() + " rated later");
}

}  // namespace
}  // namespace Veskaran::VantleCommon
