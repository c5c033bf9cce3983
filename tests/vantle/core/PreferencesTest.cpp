/*
 * Checks how preferences and the KeptTexts beneath such files survive restarts, damage, full or
 * absent disks and other programs writing the same file. Each test works in its own data folder,
 * and Restart stands for a new start of the program by saving and then forgetting what is in
 * memory. Most tests change the files or the limits of the process behind the back of Preferences
 * and then look at the values, the reported state and the files. Others use the file helpers
 * ReplaceFile, DescribeHindrance and RemoveLeftovers directly.
 */
#include "vantle/core/Preferences.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

#include <csignal>

#include "vantle/core/DataFolder.h"
#include "vantle/core/KeptTexts.h"

namespace Vantle {
namespace {

class PreferencesTest : public testing::Test {
protected:
    // Preferences are static and outlast a test, so they are forgotten once the folder is set and
    // emptied. Otherwise values from the previous test would show up in this one.
    PreferencesTest() {
        SetDataFolder(std::filesystem::path(testing::TempDir()) / "preferences test");
        std::filesystem::remove_all(DataFolder());
        Preferences::Forget();
    }
    ~PreferencesTest() override { std::filesystem::remove_all(DataFolder()); }

    // After this the next access has to read from the disk. Forget comes second, as it would drop
    // changes not yet saved.
    static void Restart() {
        Preferences::Save();
        Preferences::Forget();
    }
};

std::filesystem::path File() { return DataFolder() / "preferences.json"; }
std::filesystem::path Copy() { return DataFolder() / "preferences.json.copy"; }

TEST_F(PreferencesTest, OutlastTheProgram) {
    // Holds a letter of two bytes, quotation marks and braces, which must come back unchanged from
    // the JSON file.
    Preferences::SetString("name", "Zo\xC3\xAB \"the {great}\"");
    Preferences::SetString("empty", "");
    Preferences::SetString("gone", "x");
    Preferences::Remove("gone");
    Restart();
    EXPECT_EQ(Preferences::GetString("name"), "Zo\xC3\xAB \"the {great}\"");
    // An empty value is still a value, unlike the removed "gone", for which the fallback is
    // returned.
    EXPECT_TRUE(Preferences::Has("empty"));
    EXPECT_EQ(Preferences::GetString("gone", "nothing"), "nothing");
    Preferences::Remove("name");
    EXPECT_EQ(Preferences::KeysFrom(""), std::vector<std::string>{"empty"});
    Restart();
    EXPECT_FALSE(Preferences::Has("name"));
}

// The preferences hold secrets that open the player's accounts.
TEST_F(PreferencesTest, AreNobodyElsesToRead) {
    Preferences::SetString("key", "secret");
    Preferences::Save();
    // 0600 lets the owner read and write and gives group and others nothing. The copy holds the
    // same values, so it must be as strict.
    for (const auto& file : {File(), Copy()})
        EXPECT_EQ(std::filesystem::status(file).permissions(), std::filesystem::perms(0600));
}

TEST_F(PreferencesTest, OneDamagedFileCostsNothing) {
    using Damage = std::function<void(const std::filesystem::path& file, const std::string& content)>;
    // Cut in half, emptied, one letter changed, removed, replaced by a folder, replaced by a pipe,
    // and stretched to 2^40 bytes. Each is done to one of the two files while the other stays
    // whole.
    const Damage damages[] = {
        [](const auto& file, const auto& content) {
            ReplaceFile(file, content.substr(0, content.size() / 2));
        },
        [](const auto& file, const auto&) { ReplaceFile(file, ""); },
        [](const auto& file, std::string content) {
            // The file is still well-formed JSON after this, so parsing alone can't reveal the
            // damage.
            content[content.find("secret")] = 'S';
            ReplaceFile(file, content);
        },
        [](const auto& file, const auto&) { std::filesystem::remove(file); },
        [](const auto& file, const auto&) {
            std::filesystem::remove(file);
            // Something inside the folder keeps it from being removed as simply as an empty one.
            std::filesystem::create_directories(file / "folder");
        },
        [](const auto& file, const auto&) {
            std::filesystem::remove(file);
            // Opening a pipe for reading normally blocks until somebody writes, so a reader that
            // doesn't look first would hang here.
            mkfifo(file.c_str(), 0600);
        },
        [](const auto& file, const auto&) { std::filesystem::resize_file(file, uintmax_t(1) << 40); }};
    for (const Damage& damage : damages)
        for (const auto& file : {File(), Copy()}) {
            Preferences::SetString("key", "secret");
            // A new value in each round makes the files differ from those of the last one.
            Preferences::SetString("round", std::to_string(std::rand()));
            Restart();
            testing::internal::CaptureStderr();
            // The content is read before the damage is done and handed to it, as some kinds build
            // on it.
            damage(file, *ReadFile(file));
            EXPECT_EQ(Preferences::GetString("key"), "secret");
            EXPECT_FALSE(Preferences::IsLost());
            // A change, so that the save in Restart has something to write and brings both files
            // back to the same content.
            Preferences::SetString("mended", std::to_string(std::rand()));
            Restart();
            EXPECT_EQ(ReadFile(File()), ReadFile(Copy()));
            // Without its first letter the word matches both "secret" and the altered "Secret",
            // neither of which may appear in the log.
            EXPECT_EQ(testing::internal::GetCapturedStderr().find("ecret"), std::string::npos);
        }
}

TEST_F(PreferencesTest, WhenBothFilesAreDamagedTheyArePutAside) {
    // Breaks off within a value, in both files, so there is no whole one to fall back on.
    for (const auto& file : {File(), Copy()}) ReplaceFile(file, "{\"name\": \"half a");
    EXPECT_EQ(Preferences::GetString("name", "nobody"), "nobody");
    EXPECT_TRUE(Preferences::IsLost());
    Preferences::SetString("name", "new");
    Restart();
    EXPECT_EQ(Preferences::GetString("name"), "new");
    EXPECT_FALSE(Preferences::IsLost());
    // The new files were written under the old names, while the damaged content is kept beside
    // them for both.
    for (const auto& file : {File(), Copy()})
        EXPECT_EQ(ReadFile(file.string() + ".damaged"), "{\"name\": \"half a");
}

TEST_F(PreferencesTest, FilesThatCannotBeReadForAWhileStayAsTheyAre) {
    Preferences::SetString("wins", "7");
    Restart();
    rlimit before{};
    getrlimit(RLIMIT_NOFILE, &before);
    // With no file descriptors to be had, opening fails although the files are whole. The hard
    // limit stays as it was, so the soft one can be raised again.
    const rlimit none{0, before.rlim_max};
    setrlimit(RLIMIT_NOFILE, &none);
    EXPECT_FALSE(Preferences::Has("wins"));
    setrlimit(RLIMIT_NOFILE, &before);
    // Unread differs from lost: the files may be readable later, so nothing may be given up or put
    // aside.
    EXPECT_TRUE(Preferences::IsUnread());
    EXPECT_FALSE(Preferences::IsLost());
    // Set while the stored values are unknown, this must not replace them: after the restart it is
    // still 7.
    Preferences::SetString("wins", "0");
    Restart();
    EXPECT_EQ(Preferences::GetString("wins"), "7");
}

TEST_F(PreferencesTest, WhoeverCannotUseTheirFolderLearnsWhichItIsAndWhy) {
    const std::filesystem::path folder = DataFolder(), link = folder / "link";
    EXPECT_EQ(DescribeHindrance(File()), "") << "it can be made";
    // Also creates the folder, which must exist before the link can be put into it.
    ReplaceFile(File(), "{}");
    // The link's target doesn't exist yet, as with a disk that isn't mounted. Once the folder is
    // made below, the same paths are usable.
    std::filesystem::create_symlink(folder / "disk", link);
    EXPECT_TRUE(IsBehindAbsentTarget(link / "below"));
    const std::string absent = link.string() + " is a link to " + (folder / "disk").string();
    EXPECT_TRUE(DescribeHindrance(link / "below/file").starts_with(absent));
    std::filesystem::create_directories(folder / "disk");
    EXPECT_FALSE(IsBehindAbsentTarget(link / "below"));
    EXPECT_EQ(DescribeHindrance(link / "below/file"), "");
    EXPECT_EQ(DescribeHindrance(File()), "");
    EXPECT_TRUE(DescribeHindrance(File() / "below").starts_with(File().string() + " is no folder"));

    if (geteuid() != 0) return;  // only root can be somebody else
    // Lets other users enter the folder, so that the file's owner is the hindrance and not the
    // folder.
    std::filesystem::permissions(folder, std::filesystem::perms(0755));
    // Changes the effective user only, so the process may return to root. The answer is stored and
    // checked after that, because the clean-up needs root's rights again.
    ASSERT_EQ(seteuid(65534), 0);
    const std::string hindrance = DescribeHindrance(File());
    ASSERT_EQ(seteuid(0), 0);
    EXPECT_TRUE(hindrance.starts_with(File().string() + " belongs to the user root")) << hindrance;
}

TEST_F(PreferencesTest, WhereOnlyDamagedFilesAreLeftTheirReadablePartCounts) {
    Preferences::SetString("name", "old");
    Preferences::SetString("word", "secret");
    Restart();
    std::string content = *ReadFile(File());
    // One changed letter in both files leaves them well-formed but no longer as they were saved.
    // The name can still be read, so the preferences count as impaired and not as lost.
    content[content.find("secret")] = 'S';
    for (const auto& file : {File(), Copy()}) ReplaceFile(file, content);
    EXPECT_EQ(Preferences::GetString("name"), "old");
    EXPECT_TRUE(Preferences::IsImpaired() && !Preferences::IsLost());
    // Without both files it depends on what else is there: with an account.json the preferences
    // must have existed and are impaired, without one this is simply a first start.
    for (const bool hasAccount : {false, true}) {
        Preferences::Forget();
        for (const auto& file : {File(), Copy()}) std::filesystem::remove(file);
        if (hasAccount) ReplaceFile(DataFolder() / "account.json", "{}");
        EXPECT_EQ(Preferences::IsImpaired(), hasAccount);
    }
}

// As the first release and whoever edits the file by hand leave it.
TEST_F(PreferencesTest, AFileThatOthersHaveWrittenCounts) {
    Preferences::SetString("name", "old");
    Restart();
    // Holds nothing but the name, unlike a file that Preferences writes, and still wins over the
    // untouched copy with "old".
    ReplaceFile(File(), R"({"name": "new"})");
    EXPECT_EQ(Preferences::GetString("name"), "new");
}

TEST_F(PreferencesTest, OfSeveralProgramsEachWritesOnlyItsOwnChanges) {
    Preferences::SetString("volume", "1");
    Preferences::SetString("match", "old");
    Preferences::Save();
    // A second object on the same file plays the part of another program.
    KeptTexts other(File());
    other.Set("match", "new");
    other.Remove("volume");
    other.Save();

    Preferences::SetString("language", "German");
    // Saves the new language and takes over what the other has written meanwhile: its own older
    // "match" and "volume" must not come back.
    Preferences::Save();
    EXPECT_EQ(Preferences::GetString("match"), "new");
    EXPECT_FALSE(Preferences::Has("volume"));
    // Writes in the background, and Finish waits for it. Afterwards the other knows the language
    // too, though it was never set there.
    other.SaveMeanwhile();
    other.Finish();
    ASSERT_TRUE(other.Find("language"));
    EXPECT_EQ(*other.Find("language"), "German");
}

TEST_F(PreferencesTest, WhatSeveralProgramsCountAddsUp) {
    Preferences::SetString("wins", "3");
    Preferences::Save();
    KeptTexts other(File());
    // Add stores a difference, not a total, so counts from several programs can be joined. From 3,
    // the other adds 2 and 2 and Preferences adds 1. Preferences shows 3 + 1 = 4 before it saves,
    // and the last save comes to 8.
    other.Add("wins", 2);
    other.SaveMeanwhile();
    other.Add("wins", 2);  // while the first are written
    Preferences::Add("wins", 1);
    EXPECT_EQ(Preferences::GetString("wins"), "4");
    Preferences::Save();
    other.Save();
    EXPECT_EQ(*other.Find("wins"), "8");

    // Setting a value ends the counting so far: the 8 in the file is replaced by 0, and the 1
    // added afterwards gives 1.
    Preferences::SetString("wins", "0");
    Preferences::Add("wins", 1);
    Restart();
    EXPECT_EQ(Preferences::GetString("wins"), "1");
}

TEST_F(PreferencesTest, AFailedSaveIsMadeUpFor) {
    // An ordinary file now has the name of the data folder, so no file can be made below it.
    ReplaceFile(DataFolder(), "in the way");
    Preferences::SetString("name", "new");
    Preferences::Save();
    EXPECT_EQ(Preferences::Failure(), std::errc::not_a_directory);
    std::filesystem::remove(DataFolder());
    // Nothing is set again before this save, so the change from the failed one must have been
    // kept.
    Preferences::Save();
    EXPECT_FALSE(Preferences::Failure());
    Restart();
    EXPECT_EQ(Preferences::GetString("name"), "new");
}

TEST_F(PreferencesTest, WhatChangesWhileTheDiskIsAwayGoesThereOnceItIsBack) {
    const std::filesystem::path disk = "/dev/shm/preferences test " + std::to_string(getpid());
    // Points the data folder at another place by a link. Removing DataFolder() takes away the old
    // link only and leaves what it led to.
    const auto mount = [](const std::filesystem::path& place) {
        std::filesystem::create_directories(place);
        std::filesystem::remove(DataFolder());
        std::filesystem::create_symlink(place, DataFolder());
    };
    mount(disk);
    // The loss of a disk is noticed by the device, so with both folders on one device there would
    // be nothing to test.
    if (DiskOf(disk) == DiskOf(testing::TempDir())) GTEST_SKIP() << "there is only one disk";
    Preferences::Add("wins", 5);
    Preferences::Save();
    const std::filesystem::path empty = DataFolder().string() + " unmounted";
    // An empty folder on the other disk, like a mount point whose disk is gone. Saving there must
    // fail and leave it empty, or the count would start anew in the wrong place.
    mount(empty);
    Preferences::Add("wins", 1);
    Preferences::Save();
    EXPECT_EQ(Preferences::Failure(), std::errc::no_such_device);
    EXPECT_TRUE(std::filesystem::is_empty(empty));
    mount(disk);
    Restart();
    // 5 was saved on the disk and 1 counted while it was away, and both must be there.
    EXPECT_EQ(Preferences::GetString("wins"), "6");
    for (const auto& folder : {disk, empty}) std::filesystem::remove_all(folder);
}

TEST_F(PreferencesTest, WhatIsCountedCountsOnceThoughTheCopyCannotBeWritten) {
    // Short enough for a file that is written, but not for its copy.
    const size_t longest = NAME_MAX - std::string(".copy" + std::to_string(getpid())).size() - 3;
    // With a process number of four digits, ".copy" and the number take 9, so the name has 255 - 9
    // - 3 = 243 letters where NAME_MAX is 255.
    KeptTexts texts(DataFolder() / std::string(longest, 'x'));
    texts.Add("wins", 1);
    // The file itself is written, so the count is saved although the copy fails. Saving again must
    // not add it once more: it stays 1 and doesn't become 2 or 3.
    for (int attempt = 0; attempt < 3; ++attempt) {
        texts.Save();
        EXPECT_EQ(texts.Failure(), std::errc::filename_too_long);
        EXPECT_TRUE(texts.IsSaved());
        EXPECT_EQ(*texts.Find("wins"), "1");
    }
}

TEST_F(PreferencesTest, WhatChangesWhileTheyAreWrittenIsWrittenToo) {
    for (int number = 0; number < 100; ++number) {
        Preferences::SetString("number", std::to_string(number));
        // Often called while an earlier write may still be running. The values set meanwhile must
        // not be lost, so the last one, 99, is in the file after the restart.
        Preferences::SaveMeanwhile();
    }
    Restart();
    EXPECT_EQ(Preferences::GetString("number"), "99");
}

TEST_F(PreferencesTest, AFileThatDoesNotFitOnTheDiskOrIsTooLongToBeReadStaysAsItWas) {
    ReplaceFile(File(), "old");
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit small{1000, before.rlim_max};
    // Going beyond the limit raises SIGXFSZ, which would end the test program. Ignored, it makes
    // the write fail with an error instead.
    signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &small);
    EXPECT_THROW(ReplaceFile(File(), std::string(2000, 'x')), std::filesystem::filesystem_error);
    setrlimit(RLIMIT_FSIZE, &before);
    // 257 MiB, refused for its length, as the limit on file sizes has been restored by now.
    EXPECT_THROW(ReplaceFile(File(), std::string(size_t(257) << 20, 'x')), std::filesystem::filesystem_error);
    EXPECT_EQ(ReadFile(File()), "old");
    // The old file is the single entry left, so the failed attempts have left no half-written
    // files behind.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(DataFolder()), {}), 1);
}

TEST_F(PreferencesTest, AFileBehindALinkStaysThere) {
    ReplaceFile(DataFolder() / "elsewhere/own.json", "{}");
    // The target is relative and so counts from the folder of the link, not from the working
    // directory.
    std::filesystem::create_symlink("elsewhere/own.json", File());
    Preferences::SetString("name", "new");
    Restart();
    EXPECT_TRUE(std::filesystem::is_symlink(File()));
    EXPECT_EQ(Preferences::GetString("name"), "new");
}

TEST_F(PreferencesTest, ALinkToWhatIsNoFileIsReplacedItself) {
    std::filesystem::create_directories(DataFolder() / "elsewhere/own");
    std::filesystem::create_symlink("elsewhere/own", File());
    // The link leads to a folder, which can't be replaced by a file. So the link itself gives way,
    // and the folder stays.
    ReplaceFile(File(), "new");
    EXPECT_EQ(ReadFile(File()), "new");
    EXPECT_TRUE(std::filesystem::is_directory(DataFolder() / "elsewhere/own"));
}

TEST_F(PreferencesTest, ALinkInASentFolderLeadsNothingIntoThePlayersOwnFiles) {
    ReplaceFile(DataFolder() / "elsewhere/letter", "Dear King");
    ReplaceFile(File(), "{}");
    // Unlike the main file, which may be a link to follow, the copy must not be written through
    // one: the letter would be overwritten.
    std::filesystem::create_symlink("elsewhere/letter", Copy());
    Preferences::SetString("name", "new");
    Restart();
    EXPECT_EQ(ReadFile(DataFolder() / "elsewhere/letter"), "Dear King");
}

TEST_F(PreferencesTest, WhatAKilledProgramHasLeftIsRemoved) {
    // The first two names end in ".new", digits, a hyphen and digits, and are to be removed. The
    // other three only resemble them and must stay.
    for (const char* name : {"a.json.new17-1", "folder/b.new17-3", "c.news", "d.new", "d.new2"})
        ReplaceFile(DataFolder() / name, "x");
    const int beingWritten = open((DataFolder() / "e.new5-1").c_str(), O_CREAT | O_WRONLY, 0600);
    // The lock marks this file as still being written, so it stays despite its name. Closing the
    // descriptor gives up the lock, which is why that happens only after RemoveLeftovers.
    flock(beingWritten, LOCK_EX);
    RemoveLeftovers(DataFolder());
    close(beingWritten);
    std::vector<std::string> left;
    for (const auto& file : std::filesystem::directory_iterator(DataFolder()))
        left.push_back(file.path().filename());
    // A directory is listed in no particular order.
    std::ranges::sort(left);
    EXPECT_EQ(left, (std::vector<std::string>{"c.news", "d.new", "d.new2", "e.new5-1", "folder"}));
    // Leftovers in subfolders are removed as well, but the emptied folder itself stays.
    EXPECT_TRUE(std::filesystem::is_empty(DataFolder() / "folder"));
}

}  // namespace
}  // namespace Vantle
