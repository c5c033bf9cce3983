/*
 * Plays whole matches to check that they are repeatable and that saving, loading and interruptions
 * don't derail them. Most tests run a WholeMatch to a given turn index and then compare snapshots,
 * counts or the captured error output. Game is a single shared instance, so a match has to be
 * destroyed, usually by closing a block, before the next one is built. Saves are also taken apart,
 * altered and put together again, to see which ones loading refuses and which it can mend.
 */
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "common/saving/Bson.h"
#include "common/saving/Checksum.h"
#include "data/EngineDataManager.h"
#include "data/bundles/BundleCompressor.h"
#include "engine/board/TileManager.h"
#include "engine/cards/DeckManager.h"
#include "engine/combat/Combat.h"
#include "engine/core/Game.h"
#include "engine/core/SaveSteps.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/CreatureManager.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/quests/QuestManager.h"
#include "tests/engine/core/WholeMatch.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::QuorvelEngine {
namespace {

// Everything that the rules go on from.
std::string Snapshot() {
    // The random generators are part of the result, so two matches that look alike but have drawn
    // a different number of random values still differ.
    Game* game = Game::Instance();
    Game::SaveGameState();  // brings the managers into the form in which they are stored
    return game->SyncRandom().SerializedData() + game->GameplayRandom().SerializedData() +
           Common::ToBson(*game->TurnManager()) + Common::ToBson(*game->PlayerManager()) +
           Common::ToBson(*game->DeckManager()) + Common::ToBson(*game->TileManager()) +
           Common::ToBson(*game->CreatureManager()) + Common::ToBson(*game->QuestManager());
}

// Saves the match when a seat's turn of a phase is about to start, as the client does.
class SaveAt {
public:
    // Registers without needing a Game. The tests create it before the match, so that it misses no
    // turn and outlives the match.
    SaveAt(int turnIndex, PlayerId playerId) : _turnIndex(turnIndex), _playerId(playerId) {
        _messages.Add<TurnManager::Message::ActivateNewTurnTaker>(this, &SaveAt::OnActivateNewTurnTaker);
    }
    std::string SavedGame;

private:
    void OnActivateNewTurnTaker(ITurnTaker* turnTaker, TransactionPtr) {
        // Takers that aren't players give null here and are passed over.
        const Player* player = turnTaker->AsPlayer();
        if (player && player->Info().Id == _playerId && Game::Instance()->TurnIndex() == _turnIndex)
            SavedGame = Game::SaveGameState();
    }

    int _turnIndex;
    PlayerId _playerId;
    Common::MessageRegister _messages;
};

// Stops at the first step after which the index matches. It gives false when the match stands
// still before that.
bool RunToTurnIndex(WholeMatch& match, int turnIndex) {
    return match.RunUntil([&] { return match->TurnIndex() == turnIndex; });
}

TEST(WholeMatchTest, TheSameSeedGivesTheSameMatch) {
    // EXPECT rather than ASSERT, because a fatal assertion can't be used in a function that
    // returns a value. The match ends with the lambda, so each call starts without a Game.
    const auto play = [](int seed) {
        WholeMatch match(seed, GameMode::SingleplayerMatch, AILevel::Normal);
        match.Play();
        EXPECT_TRUE(RunToTurnIndex(match, 4));
        return Snapshot();
    };
    const std::string first = play(7);
    EXPECT_EQ(first, play(7));
    // Guards the comparison above: if the seed had no influence, equal snapshots would prove
    // nothing.
    EXPECT_NE(first, play(8));
}

TEST(WholeMatchTest, ASavedMatchGoesOnAsIfItHadNeverStopped) {
    // One seat is the human's at this device, the other a computer player's, so the save falls
    // before both kinds of turn.
    for (const PlayerId playerId : {PlayerId::Player1, PlayerId::Player3}) {
        std::string uninterrupted, savedGame;
        {
            // The save is taken on the way at index 3, while this match runs on to 6. The loaded
            // match covers the same stretch again and must end in the same snapshot.
            SaveAt save(3, playerId);
            WholeMatch match(5, GameMode::SingleplayerMatch, AILevel::Normal);
            match.Play();
            ASSERT_TRUE(RunToTurnIndex(match, 6));
            uninterrupted = Snapshot();
            savedGame = save.SavedGame;
        }
        WholeMatch match(savedGame);
        ASSERT_TRUE(Game::HasInstance());
        EXPECT_EQ(match->TurnIndex(), 3);
        EXPECT_EQ(match->Players().size(), 4u);
        match.Play();
        ASSERT_TRUE(RunToTurnIndex(match, 6));
        EXPECT_EQ(Snapshot(), uninterrupted);
    }
}

// A change that costs players their saved match fails here.
TEST(WholeMatchTest, ASaveOfTheFirstReleasePlaysOnToItsVictory) {
    const auto stored = Vantle::ReadFile("tests/engine/core/saves/FirstRelease.save");
    ASSERT_TRUE(stored);
    // If the file can't be expanded, an empty save is loaded and refused, and the next assertion
    // reports it.
    WholeMatch match(BundleCompressor::Expand(*stored).value_or(""));
    ASSERT_TRUE(Game::HasInstance());
    // These results belong to this one save. A change to the rules, to the computer players or to
    // the order of random draws can move them even when loading still works.
    EXPECT_EQ(match->TurnIndex(), 7);
    match.Play();
    ASSERT_TRUE(match.RunUntil([&] { return match->State() == GameState::End; }));
    EXPECT_EQ(match->TurnIndex(), 24);
    EXPECT_EQ(match->GameVictoryType(), VictoryType::DefeatKing);
    EXPECT_EQ(match->Winner(), match->GetPlayer(PlayerId::Player2));
}

TEST(WholeMatchTest, AnOlderSaveTakesTheStepsThatItLacks) {
    // Static, so that the lambdas can reach it without a capture. It keeps its value between
    // repeated runs, hence the clear.
    static std::string taken;
    taken.clear();
    const SaveStep steps[] = {{"a", [](Game&) { taken += 'a'; }}, {"b", [](Game&) { taken += 'b'; }}};
    WholeMatch match;
    // One step counts as taken already, so only the second runs and the count rises to 2.
    int count = 1;
    EXPECT_TRUE(TakeSaveSteps(*Game::Instance(), count, steps));
    EXPECT_EQ(taken + std::to_string(count), "b2");
    // The count is now 2 but only one step is on offer, so the save must be turned down.
    EXPECT_FALSE(TakeSaveSteps(*Game::Instance(), count, std::span(steps).first(1))) << "a later version's";
}

struct FailingHandler {
    void OnRequestSave() { throw std::runtime_error("planted"); }
};

TEST(WholeMatchTest, AFailingHandlerIsNamedAndTheMatchGoesOn) {
    WholeMatch match;
    match.Play();
    FailingHandler handler;
    NetworkGameEvents::RequestSave::RegisterCallback(&handler, &FailingHandler::OnRequestSave);
    // Capturing begins before the event is sent, so that the report of the exception lands in the
    // log wherever in the run it is written.
    testing::internal::CaptureStderr();
    NetworkGameEvents::RequestSave::Sync();
    EXPECT_TRUE(RunToTurnIndex(match, 2));
    const std::string log = testing::internal::GetCapturedStderr();
    EXPECT_NE(log.find("RequestSave"), log.npos) << log;
    EXPECT_NE(log.find("planted"), log.npos) << log;
}

// Cuts combats short, as the departure of a fighter does, now at one event and now at another.
class Interruptions {
public:
    Interruptions() {
        _messages.Add<NetworkGameEventManager::Message::FinishedEvent>(this, &Interruptions::OnFinishedEvent);
        _messages.Add<Game::Message::RequestSave>(this, &Interruptions::OnRequestSave);
    }

private:
    void OnFinishedEvent(const NetworkGameEvent*) {
        // The counter moves only for events that finish during a combat, because the first
        // condition shields the second. The interruption comes at 41, 82, 123 and so on.
        if (Game::Instance()->Combat()->InCombat() && ++_combatEvents % 41 == 0)
            NetworkGameEvents::RequestSave::SyncRecover();
    }
    void OnRequestSave(TransactionPtr transaction) {
        Game* game = Game::Instance();
        // The running flow is dropped before the hero loses his health, so the combat is already
        // cut off when he falls.
        game->AbortCurrentGameFlow(transaction);
        // 41 leaves a remainder of 1 when divided by 4. If no further combat event is counted in
        // between, the interruptions at 41, 82, 123 and 164 strike heroes 1, 2, 3 and 0.
        CreatureStats* stats = game->Heroes()[size_t(_combatEvents % 4)]->Creature()->CreatureStats();
        stats->SetStat(CreatureStatsType::Health, 0,
                       {.HealthSource = CreatureHealthChangeSource::Disconnect});
    }

    int _combatEvents = 0;
    Common::MessageRegister _messages;
};

TEST(WholeMatchTest, AMatchGoesOnAfterEveryInterruption) {
    WholeMatch match(3, GameMode::SingleplayerMatch, AILevel::Normal);
    match.Play();
    const Interruptions interruptions;
    EXPECT_TRUE(RunToTurnIndex(match, 8));
}

TEST(WholeMatchTest, ADamagedSaveIsRefusedAndTheRunningMatchStays) {
    std::string savedGame;
    {
        WholeMatch match;
        match.Play();
        savedGame = Game::SaveGameState();
    }
    // Three shortened saves come first: empty, half, and one byte short. The loop then adds copies
    // with a single byte changed. The mask 1 + at % 255 lies between 1 and 255 and is never zero,
    // so each copy truly differs from the original.
    std::vector<std::string> damaged{"", savedGame.substr(0, savedGame.size() / 2),
                                     savedGame.substr(0, savedGame.size() - 1)};
    // Every byte of the ends, and a spread of those between.
    for (size_t at = 0; at < savedGame.size(); at += at < 40 || at + 1000 > savedGame.size() ? 1 : 499)
        damaged.emplace_back(savedGame)[at] ^= char(1 + at % 255);

    WholeMatch running(savedGame);
    // The address shows that the instance wasn't replaced, the digest that its contents weren't
    // touched by a load that failed halfway.
    const Game* game = Game::Instance();
    const uint64_t digest = Game::StateDigest();
    testing::internal::CaptureStderr();
    for (const std::string& bytes : damaged)
        EXPECT_FALSE(Game::LoadGame(GameMode::SingleplayerMatch, game->Config(), nullptr, bytes));
    EXPECT_NE(testing::internal::GetCapturedStderr().find("damaged"), std::string::npos);
    EXPECT_EQ(Game::Instance(), game);
    EXPECT_EQ(Game::StateDigest(), digest);
}

// Saves travel, so the checksum may have been made right again.
TEST(WholeMatchTest, ASaveWithImpossibleContentsIsRefused) {
    using Json = nlohmann::ordered_json;
    std::string savedGame;
    {
        SaveAt save(2, PlayerId::Player2);
        WholeMatch match(1, GameMode::SingleplayerMatch, AILevel::Normal);
        match.Play();
        ASSERT_TRUE(RunToTurnIndex(match, 3));
        savedGame = save.SavedGame;
    }
    // The checksum is taken off to get at the document. The ordered type keeps the fields in their
    // stored sequence when it is written again.
    const Json sound = Json::from_bson(std::string(*Common::VerifyChecksum(savedGame)));
    const auto isRefused = [](const Json& match) {
        const std::vector<uint8_t> document = Json::to_bson(match);
        // The result is read while the loaded match is still alive. It is destroyed on return, so
        // the next attempt begins without a Game.
        const WholeMatch loaded(Common::WithChecksum({document.begin(), document.end()}));
        return !Game::HasInstance();
    };
    // The unchanged document must survive the round trip; otherwise a refusal below could come
    // from the re-encoding instead of the change.
    ASSERT_FALSE(isRefused(sound));
    const std::string hero = "/_creatureManager/_creatures/0", king = "/_creatureManager/_creatures/4";
    // Each entry breaks one rule by itself: a place off the board, an id used twice, an empty
    // list, a missing player, an index out of range.
    const std::pair<std::string, Json> changes[] = {
        {hero + "/_mapPos/x", -1000},
        {hero + "/_assetId/_id", 7},
        {hero + "/_instanceId/_id", sound.at(Json::json_pointer(king + "/_instanceId/_id"))},
        {hero + "/_creatureStats/_serializedCreatureId/_id", 0},
        {hero + "/_creatureStats/_modifiedStats", Json::array()},
        {hero + "/_encounterStates/StartTurn", Json::array()},
        {hero + "/_hero/_turnTakerId/_id", 2},
        {king + "/_rotPerTier", 0},
        {"/_playerManager/_players/0", nullptr},
        {"/_playerManager/_players/0/_turnState", int(TurnState::TakingTurn)},
        {"/_playerManager/_players/1/_pathPos", -1},
        {"/_playerManager/_players/1/_metaStrategy", int(VictoryType::None)},
        {"/_turnManager/_turnIndex", 99},
        {"/_turnManager/_nextPhase", int(PhaseType::Both)},
        {"/_turnManager/_turnList/0/_id", 123456}};
    testing::internal::CaptureStderr();
    for (const auto& [place, value] : changes) {
        // A fresh copy each time, so a refusal can be put down to this one change.
        Json changed = sound;
        // at throws when the path doesn't exist, so a renamed field shows up here instead of being
        // added unnoticed.
        changed.at(Json::json_pointer(place)) = value;
        EXPECT_TRUE(isRefused(changed)) << place;
    }
    EXPECT_NE(testing::internal::GetCapturedStderr().find("_creatureManager._creatures._mapPos"),
              std::string::npos);
}

// After an update. Only what is at work can't be done without.
TEST(WholeMatchTest, ASavedMatchGoesOnWithoutTheCardsAndQuestsThatHaveLeftTheContent) {
    using Json = nlohmann::ordered_json;
    Json saved;
    size_t cardsInHand = 0;
    {
        WholeMatch match;
        match.Play();
        match.RunToLocalTurn();
        cardsInHand = match->LocalPlayer()->Cards().size();
        saved = Json::from_bson(std::string(*Common::VerifyChecksum(Game::SaveGameState())));
    }
    // Copied out before anything is renamed. Index 0 is the first seat, whose hand was counted
    // above.
    const Json hand = saved["_playerManager"]["_players"][0]["_serializedCardInstanceIds"];
    const Json pile = saved["_deckManager"]["_spellDeck"]["_serializedCardInstanceIds"];
    const Json quests = saved["_questManager"]["_playerQuestData"][0];
    // Dictionaries are stored as lists of key and value. A key is either the id itself or a record
    // with the id under InstanceId. Only the asset that the entry refers to is swapped; the
    // instance id stays, so the hand, pile and quest lists still point to it.
    const auto rename = [&](const char* manager, const char* records, const Json& id) {
        for (Json& record : saved[manager][records]["SerializedKeyValueList"])
            if (record["Key"] == id || record["Key"].value("InstanceId", Json()) == id)
                record["Value"]["_id"] = 7;
    };
    const auto load = [&] {
        const std::vector<uint8_t> document = Json::to_bson(saved);
        return std::make_unique<WholeMatch>(Common::WithChecksum({document.begin(), document.end()}));
    };
    // One card in the hand, one in the spell pile and one quest that is merely on offer lose their
    // content. The match should do without all three.
    rename("_deckManager", "_serializedCardInfoDictionary", hand.at(0));
    rename("_deckManager", "_serializedCardInfoDictionary", pile.at(0));
    rename("_questManager", "_serializedQuestInfoDictionary",
           quests["_serializedPotentialQuestInfoInstanceIdList"].at(0));
    testing::internal::CaptureStderr();
    {
        // Held in a block, so that this match is gone before the next load.
        const auto match = load();
        ASSERT_TRUE(Game::HasInstance());
        EXPECT_EQ((*match)->LocalPlayer()->Cards().size(), cardsInHand - 1);
        match->Play();
        EXPECT_TRUE(RunToTurnIndex(*match, 3));
    }
    // The changes add up in saved, so this one joins the three above. It hits the active quest,
    // which is at work and can't simply be left out.
    rename("_questManager", "_serializedQuestInfoDictionary",
           quests["ActiveQuest"]["_serializedQuestInfoInstanceId"]);
    load();
    EXPECT_FALSE(Game::HasInstance());
    // The capture spans both loads, so it holds the notice about the dropped card as well as the
    // name of the field behind the active quest.
    const std::string told = testing::internal::GetCapturedStderr();
    EXPECT_NE(told.find("a card that is gone"), std::string::npos);
    EXPECT_NE(told.find("_serializedQuestInfoInstanceId"), std::string::npos);
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
