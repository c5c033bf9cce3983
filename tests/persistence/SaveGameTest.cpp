/*
 * Checks that the save game store keeps its values across program starts, survives a killed writer
 * and hands back a match that was put aside. Several tests write through _store, call Restart and
 * read through the new store, so a passing read shows that the value went through the preferences
 * on disk and not just through memory. The tests of matches put aside work a level lower, with
 * KeepAside or SavedMatch, and look at the aside folder or at what TakeBack returns. The stores
 * share the static Vantle::Preferences, so a test that wants the state on disk has to call Forget
 * before it reads.
 */
#include "persistence/SaveGame.h"

#include <csignal>
#include <random>
#include <thread>

#include <sys/wait.h>
#include <unistd.h>

#include "persistence/SaveGameDevicePrefs.h"
#include "persistence/SaveGameThreadSafeWrapper.h"
#include "persistence/SavedMatch.h"
#include "persistence/SavesAside.h"
#include "tests/common/core/ServiceWorld.h"

namespace Veskaran::VantleCommon {
namespace {

using enum SaveGameCategory;

class SaveGameTest : public Common::ServiceWorld {
protected:
    // The program starts anew.
    void Restart() {
        // The order matters. The old store goes first, so it cannot touch the preferences after
        // they are saved, and Forget drops the copy in memory. Only then is the new store built,
        // so it has to load from disk. Without Forget the tests could pass with nothing written.
        _store.reset();
        Vantle::Preferences::Save();
        Vantle::Preferences::Forget();
        _store.emplace();
    }

    // An optional, so that Restart can destroy and rebuild the store in the middle of a test.
    std::optional<SaveGameDevicePrefs> _store{std::in_place};
};

// A small record for Serialize and Deserialize. Number defaults to 0, so a lost field can be told
// from the 3 that a test stores.
struct Note {
    std::string Text;
    int Number = 0;
    SAVED_RECORD(Note)
};
SAVED_MEMBERS(Note, Text, Number)

TEST_F(SaveGameTest, KeepsValuesOfEveryKind) {
    // Quotes, braces, the semicolon and the two-byte ë could each upset a storage format or a text
    // formatter. The semicolon also parts the key names in a category's stored entry.
    _store->SetString(Options, "name", "Zoë; \"{0}\"");
    _store->SetInt(Options, "number", -5);
    _store->SetFloat(Options, "volume", 0.1f);
    // Text with a fixed number of decimals would turn this into 0.
    _store->SetFloat(Options, "tiny", 1e-30f);
    _store->SetInt(Options, "many", 2);
    _store->SetByteArray(Options, "bytes", std::vector<uint8_t>{0, 255, 7});
    _store->SetByteArray(Options, "no bytes", {});
    _store->SetGameDatabaseAssetId(Options, "dice", SaveGameRuntime::AssetId(12));
    _store->Serialize(Options, "note", Note{"a", 3});
    Restart();
    EXPECT_EQ(_store->GetString(Options, "name"), "Zoë; \"{0}\"");
    EXPECT_EQ(_store->GetInt(Options, "number"), -5);
    EXPECT_EQ(_store->GetFloat(Options, "volume"), 0.1f);
    EXPECT_EQ(_store->GetFloat(Options, "tiny"), 1e-30f);
    // The value was stored as the integer 2, so true is not tied to 1.
    EXPECT_TRUE(_store->GetBool(Options, "many"));
    EXPECT_EQ(_store->GetByteArray(Options, "bytes"), (std::vector<uint8_t>{0, 255, 7}));
    // The default {1} differs from the stored value, which tells a stored empty array from a
    // missing key.
    EXPECT_EQ(_store->GetByteArray(Options, "no bytes", {1}), std::vector<uint8_t>());
    EXPECT_EQ(_store->GetGameDatabaseAssetId(Options, "dice"), 12);
    EXPECT_EQ(_store->Deserialize<Note>(Options, "note").Number, 3);
}

TEST_F(SaveGameTest, GivesTheDefaultWhereNothingFits) {
    _store->SetString(Options, "word", "word");
    // The two keys stand for two ways to fail: a text that cannot be read as the wanted type, and
    // no entry at all. Both must give the caller's default.
    for (const char* key : {"word", "missing"}) {
        EXPECT_EQ(_store->GetInt(Options, key, 4), 4);
        EXPECT_EQ(_store->GetFloat(Options, key, 0.5f), 0.5f);
        EXPECT_TRUE(_store->GetBool(Options, key, true));
        EXPECT_EQ(_store->Deserialize<Note>(Options, key, {"b", 1}).Text, "b");
    }
    _store->SetString(Options, "damaged", "no bytes");
    EXPECT_EQ(_store->GetByteArray(Options, "damaged", {1}), std::vector<uint8_t>{1});
    EXPECT_EQ(_store->GetByteArray(Options, "missing", {1}), std::vector<uint8_t>{1});
    EXPECT_EQ(_store->GetString(PlayerStats, "word", "none"), "none") << "categories are apart";
    // A missing key counts from 0, so 0 + 5 - 2 gives 3.
    _store->IncrementInt(Options, "count", 5);
    _store->IncrementInt(Options, "count", -2);
    EXPECT_EQ(_store->GetInt(Options, "count"), 3);
}

TEST_F(SaveGameTest, ClearsKeysAndCategories) {
    // Tutorial is never cleared below and shows that clearing one category leaves the others
    // alone.
    for (const char* key : {"a", "b"})
        for (const SaveGameCategory category : {Options, Tutorial, Analytics})
            _store->SetInt(category, key, 1);
    _store->ClearKey(Options, "a");
    EXPECT_FALSE(_store->KeyExists(Options, "a"));
    Restart();
    EXPECT_TRUE(_store->KeyExists(Options, "b"));
    _store->ClearCategory(Options);
    _store->ClearCategory(Analytics);
    Restart();
    EXPECT_FALSE(_store->KeyExists(Options, "b"));
    EXPECT_FALSE(_store->KeyExists(Analytics, "b"));
    // Clearing a category must not leave it without its version, since the next start would give
    // up whatever is stored there afterwards.
    EXPECT_EQ(_store->GetInt(Analytics, "Version"), 31);
    EXPECT_TRUE(_store->KeyExists(Tutorial, "b"));
}

TEST_F(SaveGameTest, GivesUpWhatIsOfAnotherVersionButKeepsAMatchAside) {
    EXPECT_EQ(_store->GetInt(SavedGameState, "Version"), 78);
    // Options has not been written to yet, and building the store alone must leave no entry for
    // it.
    EXPECT_FALSE(Vantle::Preferences::Has("Quorvel.Options"));
    // Two kinds of outdated data are set up here: SavedGameState gets version 77 where 78 is
    // current, and Analytics loses its version altogether. The next start drops the contents of
    // both, but only the first is reported as a mismatch and has its match copied to the aside
    // folder.
    _store->SetInt(SavedGameState, "Version", 77);
    _store->SetString(SavedGameState, "SAVE_GAME_PROGRESS_ENGINE", "old");
    _store->SetString(Analytics, "state", "old");
    _store->ClearKey(Analytics, "Version");
    Restart();
    EXPECT_FALSE(_store->KeyExists(SavedGameState, "SAVE_GAME_PROGRESS_ENGINE"));
    const auto aside = Vantle::ReadFile(Vantle::DataFolder() / "aside/SavedGameState.json");
    EXPECT_NE(aside.value_or("").find("\"old\""), std::string::npos);
    EXPECT_FALSE(_store->KeyExists(Analytics, "state"));
    EXPECT_TRUE(_store->HasVersionMismatch(SavedGameState));
    EXPECT_FALSE(_store->HasVersionMismatch(Analytics)) << "data without any version is nobody's loss";
    // The mismatch is a key of the category itself, which is why it outlives a restart until
    // ClearVersionMismatch removes it. The old match's key is gone from the list.
    EXPECT_EQ(Vantle::Preferences::GetString("Quorvel.SavedGameState"), "Version;SAVEGAME_VERSION_MISMATCH");
    _store->ClearVersionMismatch(SavedGameState);
    Restart();
    EXPECT_FALSE(_store->HasVersionMismatch(SavedGameState));
}

TEST_F(SaveGameTest, KeepsAMatchAsideWhateverItsIdAndOfThousandsTheLatest) {
    CategoryTexts match{{std::string(SavedMatch::EngineKey), "state"}};
    // A reference into the map, so each assignment to id below changes the match that is passed to
    // KeepAside.
    std::string& id = match[std::string(SavedMatch::GameIdKey)];
    for (int number = 0; number < 50; ++number) {
        id = std::to_string(number);
        EXPECT_TRUE(KeepAside(SavedGameState, match));
    }
    // Far longer than common file systems allow for a file name, so the id cannot be used as the
    // name unchanged. The match must be kept all the same.
    id = std::string(5000, 'x');
    EXPECT_TRUE(KeepAside(SavedGameState, match));
    const auto aside = Vantle::DataFolder() / "aside";
    EXPECT_TRUE(std::filesystem::exists(aside / "SavedGameState-49.json"));
    // 51 different matches were put aside, yet fewer than 50 files may remain. Number 49, one of
    // the latest, has to be among them.
    EXPECT_LT(std::distance(std::filesystem::directory_iterator(aside), {}), 50);
}

// A shared folder may come back in an older state.
TEST_F(SaveGameTest, KeepsAsideTheLatestStateOfAMatch) {
    // The state of time 200 arrives last but is older than 300, so it must not replace it.
    // KeepAside still reports success, because a state at least as new is kept.
    for (const char* time : {"100", "300", "200"})
        EXPECT_TRUE(KeepAside(SavedGameState, {{std::string(SavedMatch::EngineKey), "state"},
                                               {std::string(SavedMatch::GameIdKey), "match"},
                                               {std::string(SavedMatch::SaveGameTimestampKey), time}}));
    const auto kept = Vantle::ReadFile(Vantle::DataFolder() / "aside/SavedGameState-match.json");
    EXPECT_NE(kept.value_or("").find("300"), std::string::npos);
}

TEST_F(SaveGameTest, AMatchThatHadToGiveWayComesBackOnceThereIsRoom) {
    const SavedMatch place = SavedMatch::OfMatch();
    SavedMatch::Envelope envelope;
    // Each save gets a higher timestamp than the one before, also when the id is the same. The
    // engine text carries the id, so the result of takeBack tells which match came back.
    const auto save = [&](const std::string& id) {
        envelope.GameId = id;
        ++envelope.Timestamp;
        place.Store(envelope, SavedMatch::ToText("rules of " + id), SavedMatch::ToText("views"));
    };
    const auto takeBack = [&](int build) {
        // The place is emptied first, so whatever is valid afterwards was brought by TakeBack. The
        // callback rules out the match "over", and an empty text means that nothing suitable was
        // left.
        place.Clear();
        place.TakeBack(build, [](const std::string& id) { return id == "over"; });
        return place.IsValid() ? place.ReadEngineHalf() : "";
    };
    save("first");
    place.PutAside();
    save("over");
    place.PutAside();
    save("unread");
    // Records that build 7 could not read this match, so it is passed over for build 7 and offered
    // again to build 9.
    place.PutAsideUnread(7);
    save("given up");
    place.PutAside();
    // The same match lies aside and in the place when GiveUp is called, and neither copy may come
    // back later.
    save("given up");
    place.GiveUp(7);
    // The place now holds a match of build 9. Giving it up as build 7 must not lose it, so it
    // comes back once build 9 asks.
    envelope.Build = 9;
    save("a later game's");
    place.GiveUp(7);
    // For build 7 only "first" is left: "over" is ruled out, "unread" has failed with this build,
    // "given up" is gone and the last one belongs to build 9.
    EXPECT_EQ(takeBack(7), "rules of first");
    EXPECT_EQ(takeBack(7), "") << "it comes once";
    EXPECT_EQ(takeBack(9), "rules of a later game's");
    EXPECT_EQ(takeBack(9), "rules of unread") << "a later build may read it";
}

TEST_F(SaveGameTest, LetsThreadsTakeTurns) {
    SaveGameThreadSafeWrapper wrapper(*_store);
    EXPECT_TRUE(wrapper.IsThreadSafe());
    // An increment is a read followed by a write. If the threads' steps could mix, some would be
    // lost and the sum would fall below 1000 * 1 + 1000 * 2 = 3000.
    const auto count = [&](int step) {
        for (int round = 0; round < 1000; ++round) wrapper.IncrementInt(Options, "count", step);
    };
    std::thread other(count, 1);
    count(2);
    other.join();
    EXPECT_EQ(_store->GetInt(Options, "count"), 3000);
}

// Stores two equal texts again and again until it is killed.
[[noreturn]] void WriteForever() {
    // Never returns, so the forked child cannot run on into the rest of the test. Save comes after
    // both texts are set, so a complete file holds the same letter in both, and a mixed pair shows
    // a file written in part.
    SaveGameDevicePrefs store;
    for (int round = 0;; ++round) {
        const std::string text(100'000, char('a' + round % 26));
        store.SetString(Options, "first", text);
        store.SetString(Options, "second", text);
        Vantle::Preferences::Save();
    }
}

TEST_F(SaveGameTest, KeepsTheOldOrTheNewWhenTheWriterIsKilled) {
    std::minstd_rand random(7);
    for (int round = 0; round < 30; ++round) {
        const pid_t writer = fork();
        if (writer == 0) WriteForever();
        // However slow the machine is, something is written.
        while (!std::filesystem::exists(Vantle::DataFolder() / "preferences.json")) std::this_thread::yield();
        // Waits up to 20 ms, so that the kills fall at different points of a write. The fixed seed
        // repeats the same waits in each run.
        std::this_thread::sleep_for(std::chrono::microseconds(random() % 20'000));
        kill(writer, SIGKILL);
        // The child must be gone before the file is read. Forget then drops what this process
        // remembers, so the new store sees what the killed writer left.
        waitpid(writer, nullptr, 0);
        Vantle::Preferences::Forget();
        const SaveGameDevicePrefs store;
        ASSERT_EQ(store.GetString(Options, "first"), store.GetString(Options, "second"));
        ASSERT_FALSE(std::filesystem::exists(Vantle::DataFolder() / "preferences.json.damaged"));
    }
    // Two missing texts are equal as well, so without this check the loop would pass with nothing
    // stored.
    EXPECT_EQ(SaveGameDevicePrefs().GetString(Options, "first").size(), 100'000u)
        << "nothing was ever written";
}

}  // namespace
}  // namespace Veskaran::VantleCommon
