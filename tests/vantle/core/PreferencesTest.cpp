#include "vantle/core/Preferences.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>

#include "vantle/core/DataFolder.h"

namespace Vantle {
namespace {

class PreferencesTest : public testing::Test {
protected:
    PreferencesTest() {
        SetDataFolder(std::filesystem::path(testing::TempDir()) / "preferences test");
        std::filesystem::remove_all(DataFolder());
        Preferences::Forget();
    }
    ~PreferencesTest() override { std::filesystem::remove_all(DataFolder()); }

    static void Restart() {
        Preferences::Save();
        Preferences::Forget();
    }
};

TEST_F(PreferencesTest, OutlastTheProgram) {
    Preferences::SetString("name", "Zo\xC3\xAB \"the {great}\"");
    Preferences::SetString("empty", "");
    Preferences::SetString("gone", "x");
    Preferences::Remove("gone");
    Restart();
    EXPECT_EQ(Preferences::GetString("name"), "Zo\xC3\xAB \"the {great}\"");
    EXPECT_TRUE(Preferences::Has("empty"));
    EXPECT_EQ(Preferences::GetString("gone", "nothing"), "nothing");
    Preferences::RemoveAll();
    Restart();
    EXPECT_FALSE(Preferences::Has("name"));
}

TEST_F(PreferencesTest, ADamagedFileIsPutAside) {
    const std::filesystem::path file = DataFolder() / "preferences.json";
    ReplaceFile(file, "{\"name\": \"half a");
    EXPECT_EQ(Preferences::GetString("name", "nobody"), "nobody");
    Preferences::SetString("name", "new");
    Restart();
    EXPECT_EQ(Preferences::GetString("name"), "new");
    EXPECT_TRUE(std::filesystem::exists(file.string() + ".damaged"));
}

TEST_F(PreferencesTest, AFailedSaveIsMadeUpFor) {
    const std::filesystem::path obstacle = DataFolder() / ("preferences.json.new" + std::to_string(getpid()));
    std::filesystem::create_directories(obstacle);
    Preferences::SetString("name", "new");
    Preferences::Save();
    std::filesystem::remove(obstacle);
    Restart();
    EXPECT_EQ(Preferences::GetString("name"), "new");
}

TEST_F(PreferencesTest, WhatChangesWhileTheyAreWrittenIsWrittenToo) {
    for (int number = 0; number < 100; ++number) {
        Preferences::SetString("number", std::to_string(number));
        Preferences::SaveMeanwhile();
    }
    Restart();
    EXPECT_EQ(Preferences::GetString("number"), "99");
}

TEST_F(PreferencesTest, AFileThatCannotBeReplacedStaysAsItWas) {
    const std::filesystem::path file = DataFolder() / "kept";
    ReplaceFile(file, "old");
    std::filesystem::create_directories(file.string() + ".new" + std::to_string(getpid()));
    EXPECT_THROW(ReplaceFile(file, "new"), std::filesystem::filesystem_error);
    std::string content;
    std::ifstream(file) >> content;
    EXPECT_EQ(content, "old");
}

}  // namespace
}  // namespace Vantle
