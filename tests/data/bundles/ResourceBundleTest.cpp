#include <gtest/gtest.h>

#include <thread>

#include "data/bundles/BundleCompressor.h"
#include "data/bundles/ResourceBundles.h"
#include "tests/common/core/ThreadShortage.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Paths = std::vector<std::string>;

struct Note {
    std::string Text;

    static bool IsFileOf(std::string_view assetPath) { return assetPath.ends_with(".txt"); }
    static std::shared_ptr<Note> Read(const std::string&, const std::string& content) {
        return content == "damaged" ? nullptr : std::make_shared<Note>(content);
    }
};

class ResourceBundleTest : public testing::Test {
protected:
    ResourceBundleTest() {
        std::filesystem::remove_all(_folder);
        for (const auto& [path, text] :
             {std::pair("Hats/Top.txt", "a top hat"), std::pair("Hats/Top.png", "pixels"),
              std::pair("Hats/Old/Cap.txt", "a cap"), std::pair("Hatstand.txt", "a stand"),
              std::pair("Hats/Torn.txt", "damaged")})
            Vantle::ReplaceFile(_folder / "content" / path, text);
        BundleFile::Pack(_folder / "content", {"Wardrobe", {}}, _folder / "wardrobe.vantle3d");
        ResourceBundles::Register(
            std::make_unique<ResourceBundle>("Wardrobe", BuildAvailability(), _folder / "wardrobe.vantle3d"));
    }
    ~ResourceBundleTest() override { std::filesystem::remove_all(_folder); }

    static void WaitFor(ResourceBundleRequest& request) {
        while (!request.IsComplete()) std::this_thread::yield();
    }

    std::filesystem::path _folder = testing::TempDir() + "quorvel_bundles";
    ResourceBundle* _bundle() { return ResourceBundles::LookupResourceBundle("wardrobe"); }
};

TEST_F(ResourceBundleTest, CompressedFilesAreReadAsTheyWereUnlessTheyAreDamaged) {
    const auto path = _folder / "large.vantle3d";
    const std::map<std::string, std::string> files{
        {"a", ""}, {"b", "short"}, {"c", std::string(2'000'000, 'c')}};
    BundleFile::Write(files, {"Large", {}}, path);
    for (BundleCompressor compressor(path); compressor.Step();) continue;
    for (const auto& [name, content] : files) EXPECT_TRUE(BundleFile::Open(path)->Read(name) == content);

    const std::string whole = *Vantle::ReadFile(path);
    ASSERT_LT(whole.size(), 20'000u);
    const size_t highestByteOfSize = whole.find("VANTLEZ") + 14;
    for (const size_t place : {highestByteOfSize, whole.size() - 1}) {
        std::string damaged = whole;
        damaged[place] ^= 0x40;
        Vantle::ReplaceFile(path, damaged);
        EXPECT_FALSE(BundleFile::Open(path)->Read("c")) << place;
    }
}

TEST_F(ResourceBundleTest, FindsFilesByPathAndFolder) {
    using enum BundleScope;
    for (const char* source : {"content", "wardrobe.vantle3d"}) {
        const auto file = BundleFile::Open(_folder / source);
        ASSERT_TRUE(file) << source;
        EXPECT_EQ(file->Find({File, "hats/TOP"}), (Paths{"Hats/Top.png", "Hats/Top.txt"}));
        EXPECT_EQ(file->Find({File, "Hats"}), Paths());
        EXPECT_EQ(file->Find({Folder, ""}), (Paths{"Hatstand.txt"}));
        EXPECT_EQ(file->Find({Folder, "Hats/"}), (Paths{"Hats/Top.png", "Hats/Top.txt", "Hats/Torn.txt"}));
        EXPECT_EQ(file->Find({Folder, "hats"}), Paths()) << "folders mind the letter case";
        EXPECT_EQ(file->Find({FolderAndBelow, "Hats"}).size(), 4u) << "not the hatstand";
        EXPECT_EQ(file->Find({FolderAndBelow, ""}).size(), 5u);
        EXPECT_EQ(file->Read("Hats/Old/Cap.txt"), "a cap");
        EXPECT_EQ(file->Read("hats/old/cap.txt"), std::nullopt);
    }
}

TEST_F(ResourceBundleTest, AnOpenBundleOutlivesItsReplacement) {
    const std::filesystem::path path = _folder / "replaced";
    BundleFile::Write({{"a", "first"}, {"b", "second"}}, {"Old", {}}, path);
    const auto old = BundleFile::Open(path);
    BundleFile::Write({{"a", "a good deal longer"}, {"b", "other"}}, {"New", {}}, path);
    EXPECT_EQ(old->Read("b"), "second");
    EXPECT_EQ(BundleFile::Open(path)->Read("b"), "other");
}

TEST_F(ResourceBundleTest, RefusesWhatIsNoWholeBundle) {
    const std::string whole = *Vantle::ReadFile(_folder / "wardrobe.vantle3d");
    const std::filesystem::path damaged = _folder / "damaged";
    for (size_t length = 0; length < whole.size(); ++length) {
        Vantle::ReplaceFile(damaged, whole.substr(0, length));
        EXPECT_FALSE(BundleFile::Open(damaged)) << length;
    }
    EXPECT_FALSE(BundleFile::Open(_folder / "missing"));

    uint32_t noise = 1;
    for (int round = 0; round < 200; ++round) {
        std::string changed = whole;
        for (int change = 0; change < 4; ++change) {
            noise = noise * 1664525 + 1013904223;
            changed[(noise >> 8) % changed.size()] = char(noise);
        }
        Vantle::ReplaceFile(damaged, changed);
        if (const auto file = BundleFile::Open(damaged))
            for (const std::string& path : file->AssetPaths()) file->Read(path);
    }
}

TEST_F(ResourceBundleTest, LoadsAtOnceAndSharesWhatItLoaded) {
    const auto hat = ResourceBundles::Load<Note>(_bundle(), "hats/top");
    ASSERT_TRUE(hat);
    EXPECT_EQ(hat->Text, "a top hat");
    EXPECT_EQ(ResourceBundles::Load<Note>(_bundle(), "Hats/Top"), hat);
    EXPECT_FALSE(ResourceBundles::Load<Note>(_bundle(), "Hats/Torn"));
    EXPECT_EQ(ResourceBundles::LoadAll<Note>(_bundle(), "Hats", true).size(), 2u);
    EXPECT_FALSE(ResourceBundles::Load<Note>(ResourceBundles::LookupResourceBundle("Cellar"), "Wine"));

    EXPECT_EQ(_bundle()->AddRef(), 1);
    EXPECT_EQ(_bundle()->AddRef(), 2);
    EXPECT_FALSE(_bundle()->RemoveRefAndUnload(false));
    EXPECT_TRUE(_bundle()->RemoveRefAndUnload(false));
    EXPECT_FALSE(_bundle()->IsOpen());
    EXPECT_EQ(ResourceBundles::Load<Note>(_bundle(), "Hats/Top"), hat) << "objects outlast their bundle";
    _bundle()->UnloadAssetBundle(true);
    EXPECT_NE(ResourceBundles::Load<Note>(_bundle(), "Hats/Top"), hat);
    EXPECT_EQ(hat->Text, "a top hat");
}

TEST_F(ResourceBundleTest, RequestsHoldTheBundleWhenTheyFindSomething) {
    const auto hat = ResourceBundles::LoadAsync<Note>(*_bundle(), "Hats/Top");
    const auto same = ResourceBundles::LoadAsync<Note>(*_bundle(), "Hats/Top");
    const auto missing = ResourceBundles::LoadAsync<Note>(*_bundle(), "Hats/Bowler");
    EXPECT_EQ(_bundle()->RefCount(), 3);
    for (const auto& request : {hat, same, missing}) WaitFor(*request);
    EXPECT_EQ(hat->Asset()->Text, "a top hat");
    EXPECT_EQ(same->Asset(), hat->Asset());
    EXPECT_FALSE(missing->Asset());
    EXPECT_EQ(_bundle()->RefCount(), 2);

    const auto all = ResourceBundles::LoadAllAsync<Note>(*_bundle());
    all->Finish();
    EXPECT_EQ(all->Assets().size(), 3u);
}

TEST_F(ResourceBundleTest, RequestsNeedNoThread) {
    hasMoreThreads = false;
    const auto hat = ResourceBundles::LoadAsync<Note>(*_bundle(), "Hats/Top");
    hasMoreThreads = true;
    WaitFor(*hat);
    EXPECT_EQ(hat->Asset()->Text, "a top hat");
}

TEST_F(ResourceBundleTest, DownloadsTakeThePlaceOfWhatWasInstalled) {
    const std::string version = "0123456789abcdef0123456789ABCDEF";
    EXPECT_EQ(_bundle()->CacheFile("../../secrets"), "");
    _bundle()->InitCached(version);
    EXPECT_FALSE(_bundle()->IsCached());

    const std::filesystem::path dataFolder = Vantle::DataFolder();
    Vantle::SetDataFolder(_folder);
    BundleFile::Pack(_folder / "content" / "Hats" / "Old", {"Wardrobe", {}}, _bundle()->CacheFile(version));
    _bundle()->InitCached(version);
    EXPECT_TRUE(_bundle()->IsCached());
    EXPECT_TRUE(ResourceBundles::Load<Note>(_bundle(), "Cap"));
    Vantle::SetDataFolder(dataFolder);
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
