/*
 * Runs the installer scene against a folder that plays the download server, from signing in to the
 * change to the splash scene. Publish fills that folder and registers the bundles, and
 * StartInstaller then builds the scene anew and puts in an account and a connection that the test
 * controls. The account holds back its addresses until Answer is called, which lets a test look at
 * the installer between asking and downloading. Further tests cover the expansion file, for which
 * the installer scene is replaced, and the reading of permission answers.
 */
#include <unistd.h>

#include "client/hub/installer/ExpansionFileDownloaderAndroid.h"
#include "client/hub/installer/InstallerScreen.h"
#include "client/hub/installer/MobileInstaller.h"
#include "client/hub/installer/PermissionGranter.h"
#include "data/bundles/ResourceBundles.h"
#include "localisation/LanguageAsset.h"
#include "server/BackendServer.h"
#include "services/account/Account.h"
#include "stage/ui/UIText.h"
#include "tests/client/hub/RunningGame.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;
using namespace VantleCommon;

std::filesystem::path Server() { return Vantle::DataFolder() / "server"; }

// Signs in at the second try, and gives addresses once it is told to.
struct SlowAccount : Vantle::SceneBehaviour, AppAccount {
    // LoginCoroutine merely counts and ends, so the first try leaves the account signed out and
    // the second succeeds.
    bool IsLoggedIn() const override { return Logins >= 2; }
    Vantle::Routine LoginCoroutine() override {
        ++Logins;
        co_return;
    }
    void GetContentDownloadUrl(const std::string& path, TextAction onResult, TextAction) override {
        const std::string name = path.substr(path.rfind('/') + 1);
        // Notes the last letter of the bundle's name, so that "EDCB" reads as PackE, PackD, PackC,
        // PackB in the order of asking.
        Asked += name.back();
        // The address is worked out when it is asked for and handed over later, so a change of
        // AddressOf doesn't touch answers already waiting.
        Answers.push_back([=, url = AddressOf(name)] { onResult(url); });
    }
    void Answer() {
        // The list is emptied before the answers are given, because an answer may lead to new
        // questions. Those wait for the next call.
        for (const auto& answer : std::exchange(Answers, {})) answer();
    }

    std::function<std::string(const std::string&)> AddressOf = [](const std::string& name) {
        return "file://" + (Server() / ResourceBundle::AssetBundleName(name)).string();
    };
    int Logins = 0;
    std::string Asked;
    std::vector<std::function<void()>> Answers;
};

struct Connection : BundleDownloader {
    bool IsOnline() const override { return IsUp; }
    std::unique_ptr<BundleDownload> Start(const std::string& url, const std::filesystem::path& to) override {
        // While offline a download is still started, but without its address, so it can't fetch
        // the bundle.
        return BundleDownloader::Start(IsUp ? url : "", to);
    }
    bool IsUp = true;
};

class InstallerTest : public RunningGame {
protected:
    InstallerTest() { BePlatform(Common::PlatformType::Android); }

    // The last is one that the build doesn't know.
    static void Publish() {
        Vantle::ReplaceFile(Vantle::DataFolder() / "source/a.txt", "a");
        Vantle::ReplaceFile(Vantle::DataFolder() / "source/long.txt", std::string(100'000, 'b'));
        for (const std::string name : {"PackA", "PackB", "PackC", "PackD", "PackE", "Stranger"}) {
            // Every bundle has the same two files. Stranger is published with the others but not
            // registered, and none of the tests expects it to be asked for.
            BundleFile::Pack(Vantle::DataFolder() / "source", {name, {}},
                             Server() / ResourceBundle::AssetBundleName(name));
            if (name != "Stranger")
                ResourceBundles::Register(std::make_unique<ResourceBundle>(name, BuildAvailability(), ""));
        }
        // Comes last, as the manifest describes the files that lie in the folder by then.
        Vantle::ReplaceFile(Server() / "manifest.json", InstallerManifest::Describe(Server()).ToJsonText());
    }
    void StartInstaller() {
        Vantle::World::Clear();
        App::GenerateSingletonInstance();
        // The account that came with the app makes way for the slow one, which is new at each
        // start and counts its logins from 0.
        Vantle::World::Destroy(VantleCommon::Account::Current());
        Vantle::World::LoadScene(Scenes::Installer);
        Frames();
        _logo = Vantle::World::FindByName("Logo");
        _account = &App::Instance()->SceneObject().AddComponent<SlowAccount>();
        MobileInstaller& installer = *Vantle::World::Find<MobileInstaller>();
        // Set after the scene has run its first frames and before the second login, thus before
        // any bundle is asked for. The connection is shared by all starts of a test.
        installer.ManifestPath = Server() / "manifest.json";
        installer.Downloader = _connection;
    }

    Vantle::SceneObject* _logo = nullptr;
    SlowAccount* _account = nullptr;
    std::shared_ptr<Connection> _connection = std::make_shared<Connection>();
};

TEST_F(InstallerTest, FetchesFourAtATimeAndSurvivesAnOutage) {
    Publish();
    StartInstaller();
    Frames(5);
    EXPECT_EQ(_account->Logins, 1) << "a second passes between two tries";
    Seconds(1);
    // Four questions are open at once, taken from the end of the list. PackA has to wait.
    EXPECT_EQ(_account->Asked, "EDCB");
    EXPECT_FALSE(_logo->ActiveSelf());

    _connection->IsUp = false;
    // The addresses arrive during the outage. Nothing new may be asked for in the five seconds
    // after that, and the screen says that it is reconnecting.
    _account->Answer();
    Seconds(5);
    EXPECT_EQ(_account->Asked, "EDCB");
    EXPECT_EQ(Vantle::World::FindByName("Message")->Component<Vantle::UIText>()->Text(),
              InstallerScreen::Texts().InstallerReconnectingMessage);

    _connection->IsUp = true;
    // Answers in every round, since new questions come as places become free. The comma makes the
    // scene the condition.
    ASSERT_TRUE(RunUntil([&] { return _account->Answer(), Vantle::World::ActiveScene() == Scenes::Splash; }));
    // The four from before the outage are asked for once more, and then PackA: "EDCB", "EDCB",
    // "A".
    EXPECT_EQ(_account->Asked, "EDCBEDCBA");
    EXPECT_EQ(KnownBundle("PackA").ReadFile("a.txt"), "a");

    StartInstaller();
    ASSERT_TRUE(Reach(Scenes::Splash));
    EXPECT_EQ(_account->Logins, 0) << "all is in the cache";
}

TEST_F(InstallerTest, WhatComesOverHttpIsKeptCompressed) {
    Publish();
    // The only files that the game's server hands out are the pages of its news.
    for (const auto& entry : InstallerManifest::Describe(Server()).Entries)
        Vantle::ReplaceFile(Server() / "news/qa/pages/packs" / (entry.Name + ".txt"),
                            *Vantle::ReadFile(Server() / ResourceBundle::AssetBundleName(entry.Name)));
    // Port 0 lets the system pick a free one, which Url then contains.
    const BackendServer server({.Port = 0}, {Server()});
    StartInstaller();
    _account->AddressOf = [&](const std::string& name) {
        return server.Url() + "/News/qa/pages/packs/" + name + ".txt";
    };
    const auto isDone = [&] {
        if (Vantle::World::ActiveScene() == Scenes::Splash) return true;
        _account->Answer();
        // The server needs real time to reply, so each round waits a millisecond.
        usleep(1000);
        return false;
    };
    ASSERT_TRUE(RunUntil(isDone, 1000));

    const auto entry = InstallerManifest::Describe(Server()).Entries.at(0);
    const KnownBundle pack(entry.Name);
    EXPECT_EQ(pack.ReadFile("long.txt"), std::string(100'000, 'b'));
    // The 100,000 equal letters come back in full, though the file in the cache stays below 2000
    // bytes. It is thus unpacked on reading.
    EXPECT_LT(std::filesystem::file_size(pack.LookupResourceBundle()->CacheFile(entry.Hash)), 2000u);
}

TEST_F(InstallerTest, AFullCacheGivesUpTheVersionsOfOtherBuilds) {
    Publish();
    // A version of PackA under a hash that isn't in the manifest, as another build would leave
    // behind.
    const auto old = KnownBundle("PackA").LookupResourceBundle()->CacheFile(std::string(32, '0'));
    Vantle::ReplaceFile(old, "old");
    StartInstaller();
    Frames(5);
    ASSERT_TRUE(std::filesystem::exists(old)) << "there is room";

    // Grows the file without writing its content. At this size the next start has to make room.
    std::filesystem::resize_file(old, 500'000'000);
    StartInstaller();
    Frames(5);
    EXPECT_FALSE(std::filesystem::exists(old));
}

TEST_F(InstallerTest, WaitsForTheExpansionFile) {
    SplashSequence::HasInstaller = false;
    std::filesystem::path wanted;
    // Notes the path that is wanted but fetches nothing, so that the test decides when the file
    // appears.
    ExpansionFileDownloaderAndroid::Fetch = [&](const std::filesystem::path& file) { wanted = file; };
    Vantle::RegisterTemplateText(
        "scenes/Installer",
        R"({"From": "hub/InstallerScreen", "MobileInstallerGooglePlay": {"Screen": "."}})");
    Vantle::World::LoadScene(Scenes::Installer);
    Seconds(3);
    // Taken back before the next check, which may end the test, because the function refers to a
    // local variable.
    ExpansionFileDownloaderAndroid::Fetch = nullptr;
    ASSERT_EQ(Vantle::World::ActiveScene(), Scenes::Installer);
    // The appearance of the file is the signal: the installer goes on within a second.
    Vantle::ReplaceFile(wanted, "content");
    EXPECT_TRUE(RunUntil([] { return Vantle::World::ActiveScene() == Scenes::Splash; }, 1));
    EXPECT_FALSE(SplashSequence::HasInstaller) << "the file's bundles are still to be opened";
}

TEST(PermissionGranterTest, PassesOverWhatItCannotRead) {
    std::string heard;
    PermissionGranter::AskForPermissions(
        PermissionGranter::AndroidPermission::READ_EXTERNAL_STORAGE,
        [&](const std::string& name, bool granted) { heard += name + (granted ? "+" : "-"); });
    // The entry 2:maybe and the empty one add nothing. 5:TRUE is granted whatever its case and
    // comes as one answer under two joined names, and a bare 1 counts as refused.
    PermissionGranter::OnAnswer("x:true,2:maybe,,5:TRUE,1");
    EXPECT_EQ(heard,
              "READ_EXTERNAL_STORAGE+WRITE_EXTERNAL_STORAGE, ACCESS_COARSE_LOCATION+WRITE_EXTERNAL_STORAGE-");
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
