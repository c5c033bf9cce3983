#include "client/hud/feed/StatusFeed.h"

#include "assets/LoadoutItemAsset.h"
#include "client/hud/feed/FeedWords.h"
#include "client/hud/feed/StatusFeedLine.h"
#include "client/input/InputController.h"
#include "client/ui/UILabel.h"
#include "common/core/Random.h"
#include "data/GameDatabase.h"
#include "engine/board/Tile.h"
#include "engine/board/TileEncounter.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardType.h"
#include "engine/cards/ConsumableCardEffects.h"
#include "engine/cards/ConsumableEffect.h"
#include "engine/cards/DeckManager.h"
#include "engine/cards/PlayedCardData.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatResult.h"
#include "engine/core/BaseGame.h"
#include "engine/core/Game.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/SpecialStatus.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclaration.h"
#include "engine/king/KingsDeclarationInfo.h"
#include "engine/king/KingsGuard.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"
#include "localisation/StringTable.h"
#include "net/session/PlayerSetup.h"
#include "stage/ui/UIPanel.h"
#include "tests/client/hub/RunningGame.h"

namespace Veskaran::QuorvelVantle {
namespace {

using QuorvelEngine::BaseGame;
using Tag = QuorvelEngine::GameLocalization::ReplacementKey;
using VantleCommon::StringTable;
using VantleCommon::StringTableLanguage;

class StatusFeedTest : public RunningGame {
protected:
    StatusFeedTest() { StartProgram(); }
    ~StatusFeedTest() override { StringTable::Instance()->SetLanguage(StringTableLanguage::English); }

    static void StartMatch(bool plays) {
        Vantle::RegisterTemplateText(
            "scenes/Main", std::string(R"({"Children": {"Rules": {"UnattendedMatch": {"StartsTheRules": )") +
                               (plays ? "true" : "false") + R"(}}, "Map": {"From": "board/Map"},
            "Interface": {"From": "kit/Root", "Children": {"Feed": {"From": "hud/feed/StatusFeed"}}}}})");
        Hub().StartQuickMatch(7);
        ASSERT_TRUE(Reach(Scenes::Loading) && Reach(Scenes::Board));
        Seconds(1);
    }
    static void Equip(QuorvelEngine::Creature& creature, const char* cardId) {
        using namespace QuorvelEngine;
        Card* card = BaseGame::Instance()->DeckManager()->CreateTemporaryCard(
            GameDatabaseAssetId(cardId), BaseGame::Instance()->GenerateSyncInstanceId());
        creature.EquipCard(card, {}, creature.PrecalculateCardEffects(card, Random::DefaultRandom()), 0,
                           SimpleTransaction::Create());
    }
    static StatusFeed& Feed() { return *StatusFeed::Instance(); }
    static std::vector<std::string> Texts() {
        std::vector<std::string> texts;
        for (const auto& line : Feed().Lines()) texts.push_back(Vantle::Markup::Strip(line.Text));
        return texts;
    }
    static std::string Read(std::string_view key, const LineReplacements& replacements) {
        return Vantle::Markup::Strip(FeedWords::FormatLine(key, replacements));
    }
};

TEST_F(StatusFeedTest, ALineIsFinishedOnceAndTakesNoOrdersFromAName) {
    EXPECT_EQ(Read("CHAT_STATUSFEED_TEMPLATE", {{Tag::chat_sender, "he"}, {Tag::chat_message, "Ha!"}}),
              "He: Ha!");
    EXPECT_EQ(Read("STATUSFEED_NEWKINGSDECLARATION", {{Tag::declaration_name, "[u]Pay.[/u]"}}),
              "The King declares: Pay.");
    EXPECT_EQ(Read("STATUSFEED_DISCONNECT_LEFT", {{Tag::player, FeedWords::Literally("UI_BACK")}}),
              "UI_BACK has left. An abandoned hero falls, and a computer plays on from home.");
    EXPECT_EQ(
        Read("STATUSFEED_DISCONNECT_LEFT",
             {{Tag::player, FeedWords::Literally("[u]<stringtableid=UI_BACK>")}}),
        "(u)(stringtableid=UI_BACK) has left. An abandoned hero falls, and a computer plays on from home.");
}

TEST_F(StatusFeedTest, LinesComeOneAFrameAndNoneTellsOfAConcealedRival) {
    StartMatch(false);
    QuorvelEngine::Creature* own = BaseGame::Instance()->LocalPlayer()->Creature();
    QuorvelEngine::Creature* rival = BaseGame::Instance()->Players().back()->Creature();
    rival->GetSpecialStatus(QuorvelEngine::SpecialStatusType::Stealth)->SetIsActive(true);
    const size_t before = Texts().size();

    Feed().ShowLine({rival}, "STATUSFEED_STARTGAME");
    Feed().ShowLine({rival, own}, "STATUSFEED_DAWNINCOME");
    Feed().ShowLine({}, "STATUSFEED_DUSKINCOME");
    EXPECT_EQ(Feed().SaveGameData().Lines.size(), before + 2);
    for (const char* beginning : {"Dawn", "Dusk"}) {
        Frames();
        EXPECT_TRUE(Texts().back().starts_with(beginning));
    }
    EXPECT_EQ(Texts().size(), before + 2);
}

TEST_F(StatusFeedTest, WhoIsHurtOrHealedOutsideAFightReadsByWhatAndHowMuch) {
    using enum QuorvelEngine::CreatureHealthChangeSource;
    StartMatch(false);
    QuorvelEngine::CreatureStats& own = *BaseGame::Instance()->LocalPlayer()->Creature()->CreatureStats();
    const QuorvelEngine::Hero& rival = *BaseGame::Instance()->Players().back()->Hero();
    const auto* power =
        QuorvelEngine::GameDatabase::Lookup<QuorvelEngine::LoadoutItemAsset>(rival.HeroPower()->AssetId);
    const std::string tile = StringTable::TextOrItself(FeedWords::Of(own.Creature()->GetTile()));

    const auto lineAfter = [&](QuorvelEngine::CreatureHealthChangeSource source, int change = -1) {
        own.ChangeStatRelative(QuorvelEngine::CreatureStatsType::Health, change,
                               {.HealthSource = source, .Effecter = rival.Creature()->CreatureStats()});
        Frames(2);
        return Texts().back();
    };
    EXPECT_TRUE(lineAfter(LoadoutItem).ends_with(" loses 1 Health (" + power->LocalizedName() + ")."));
    EXPECT_TRUE(lineAfter(EnvironmentEffect).ends_with(" loses 1 Health at " + tile + "."));
    EXPECT_TRUE(lineAfter(EnvironmentEffect, 1).ends_with(" heals 1 Health at " + tile + "."));
    EXPECT_TRUE(lineAfter(Poison).ends_with(" loses 1 Health to poison."));
    EXPECT_TRUE(lineAfter(Card, 9).ends_with(": +2 Health.")) << "no more than was missing";
}

TEST_F(StatusFeedTest, ThePoorestHeroIsntSaidToTakeGoldFromItself) {
    StartMatch(false);
    QuorvelEngine::CreatureStats& own = *BaseGame::Instance()->LocalPlayer()->Creature()->CreatureStats();
    own.StealStatViaCard(2, QuorvelEngine::CreatureStatsType::Gold, &own, nullptr,
                         QuorvelEngine::CreatureStealType::Transfer, nullptr);
    Frames(2);
    EXPECT_TRUE(Texts().back().starts_with("Nobody is poorer than ")) << Texts().back();
}

TEST_F(StatusFeedTest, TheKingsPerilsAreToldOfTogetherOnceHisTurnIsOver) {
    using namespace QuorvelEngine;
    StartMatch(true);
    BaseGame& game = *BaseGame::Instance();
    ASSERT_TRUE(RunUntil([&] { return game.State() == QuorvelEngine::GameState::Play; }, 60));
    for (const TileType type : {TileType::Forest, TileType::Mountains, TileType::Forest}) {
        const auto& tiles = game.TileManager()->TilesByType(type);
        const auto tile = std::ranges::find_if(tiles, [](const Tile* each) { return !each->HasPeril(); });
        ASSERT_NE(tile, tiles.end());
        const InstanceId cardId = game.GenerateSyncInstanceId(), perilId = game.GenerateSyncInstanceId();
        Card* card = game.DeckManager()->CreateTemporaryCard(GameDatabaseAssetId("TRK21"), cardId);
        (*tile)->AddPeril(card, game.King(), perilId, {});
    }
    TurnManager::Message::TurnTakerEndTurn::Send(game.King());
    Frames(20);
    // Others lay theirs meanwhile.
    EXPECT_EQ(std::ranges::count(Texts(), "3 perils have been laid (Forest, Mountains)."), 1);
}

TEST_F(StatusFeedTest, ALostItemIsNamedAlsoOneThatMakesWay) {
    StartMatch(false);
    QuorvelEngine::Creature& rival = *BaseGame::Instance()->Players().back()->Creature();
    const auto equip = [&](const char* id) {
        QuorvelEngine::Card* card = BaseGame::Instance()->DeckManager()->CreateTemporaryCard(
            QuorvelEngine::GameDatabaseAssetId(id), BaseGame::Instance()->GenerateSyncInstanceId());
        rival.EquipCard(card, {}, rival.PrecalculateCardEffects(card, Random::DefaultRandom()), 0,
                        QuorvelEngine::SimpleTransaction::Create());
        Frames(4);
    };
    equip("ITM01");
    equip("ITM02");
    EXPECT_TRUE(Texts().back().ends_with("loses Notched Sword.")) << Texts().back();
    rival.UnequipCard(rival.EquippedItems().front(), QuorvelEngine::UnequippedCardDestination::Discarded,
                      nullptr);
    Frames(4);
    EXPECT_TRUE(Texts().back().ends_with("loses Barn Door.")) << Texts().back();
}

TEST_F(StatusFeedTest, AnItemThatTakesAnActionPointAlongIsNamedWithIt) {
    using namespace QuorvelEngine;
    StartMatch(false);
    Creature& rival = *BaseGame::Instance()->Players().back()->Creature();
    for (const int left : {3, 0}) {
        Equip(rival, "ITM24");
        rival.CreatureStats()->SetStat(CreatureStatsType::ActionPoints, left);
        Equip(rival, "ITM02");
        Frames(4);
        EXPECT_EQ(rival.CreatureStats()->ActionPoints(), std::max(left - 1, 0));
    }
    EXPECT_EQ(std::ranges::count_if(Texts(),
                                    [](const std::string& line) {
                                        return line.ends_with("(Saint Orrin's Left Boot): −1 action point.");
                                    }),
              1)
        << testing::PrintToString(Texts());
}

TEST_F(StatusFeedTest, AtTheFirstDawnTheRotIsSaidToComeFromAnAmulet) {
    StartMatch(false);
    QuorvelEngine::Creature& rival = *BaseGame::Instance()->Players().back()->Creature();
    for (const bool wearsIt : {false, true}) {
        if (wearsIt)
            rival.EquipLoadoutItem(&QuorvelEngine::GameDatabase::Lookup<QuorvelEngine::LoadoutItemAsset>(
                                        QuorvelEngine::GameDatabaseAssetId("AMU16"))
                                        ->Data);
        rival.CreatureStats()->ChangeStatRelative(
            QuorvelEngine::CreatureStatsType::Health, -1,
            {.HealthSource = QuorvelEngine::CreatureHealthChangeSource::DawnRot});
        Frames(4);
        EXPECT_EQ(Texts().back().find("from the amulet Empty Locket") != std::string::npos, wearsIt)
            << Texts().back();
    }
}

TEST_F(StatusFeedTest, AnUnexpectedEndNamesTheCardBehindIt) {
    using namespace QuorvelEngine;
    StartMatch(false);
    Creature& own = *BaseGame::Instance()->LocalPlayer()->Creature();
    Creature& rival = *BaseGame::Instance()->Players().back()->Creature();
    Card* anchor = BaseGame::Instance()->DeckManager()->CreateTemporaryCard(
        GameDatabaseAssetId("ITM19"), BaseGame::Instance()->GenerateSyncInstanceId());
    rival.EquipCard(anchor, {}, rival.PrecalculateCardEffects(anchor, Random::DefaultRandom()), 0,
                    SimpleTransaction::Create());
    for (const int wounds : {0, 2}) {
        CombatResult result(&own, &rival, CombatantResult::Lose, CombatantResult::Lose);
        result.AddDamageToCreature(&rival, wounds);
        Combat::Message::End::Send(&result);
        Frames(4);
        const std::vector<std::string> texts = Texts();
        const std::string& outcome = texts[texts.size() - (wounds > 0 ? 2 : 1)];
        EXPECT_EQ(outcome.ends_with(" (Small Anchor)."), wounds > 0) << outcome;
        EXPECT_EQ(texts.back().ends_with(": −2 Health."), wounds > 0) << texts.back();
    }

    rival.CreatureStats()->SetKillingCard(anchor);
    bool isOver = false;
    rival.BeginDeath(
        true, [&] { isOver = true; }, CreatureHealthChangeSource::Card);
    ASSERT_TRUE(RunUntil([&] { return isOver; }, 20));
    Frames(5);
    EXPECT_TRUE(std::ranges::any_of(
        Texts(), [](const std::string& line) { return line.ends_with("wakes at home (Small Anchor)."); }));
}

// A card may say that its target "has to pay, or else gets hurt".
TEST_F(StatusFeedTest, ACardThatLeavesItsOutcomeOpenIsFollowedByIt) {
    using namespace QuorvelEngine;
    StartMatch(false);
    Creature& own = *BaseGame::Instance()->LocalPlayer()->Creature();
    Creature& rival = *BaseGame::Instance()->Players().back()->Creature();
    own.CreatureStats()->SetStat(CreatureStatsType::Gold, 3);
    Frames();
    PlayedCardData played;
    played.Card = BaseGame::Instance()->DeckManager()->CreateTemporaryCard(
        GameDatabaseAssetId("TRK08"), BaseGame::Instance()->GenerateSyncInstanceId());
    played.SourceBaseCreature = &rival;
    played.TargetBaseCreature = &own;
    for (const int price : {2, 0}) {
        played.Changes.clear();
        const CardAtWork atWork(played);
        for (const auto& [creature, change] : {std::pair(&own, -price), {&rival, price}})
            creature->CreatureStats()->ChangeStatRelative(
                CreatureStatsType::Gold, change,
                {.ResourceSource = CreatureResourceChangeSource::CardEffect, .Card = played.Card});
        ConsumableCardEffects::Message::CardPlayed::Send(&played, SimpleTransaction::Create(),
                                                         SimpleTransaction::Create());
        Frames(4);
        EXPECT_TRUE(Texts().back().ends_with(price > 0 ? ": −2 Gold." : " comes to no harm."))
            << Texts().back();
    }
}

TEST_F(StatusFeedTest, WhatAFailedPerilCostsIsTold) {
    using namespace QuorvelEngine;
    StartMatch(false);
    Creature& own = *BaseGame::Instance()->LocalPlayer()->Creature();
    TileEncounter step(InstanceId(1), &own, own.GetTile(), TileEncounterType::ActiveMove,
                       CreatureMoveType::Move, false);
    PlayedCardData played;
    played.Card = BaseGame::Instance()->DeckManager()->CreateTemporaryCard(
        GameDatabaseAssetId("PPN001"), BaseGame::Instance()->GenerateSyncInstanceId());
    played.TargetBaseCreature = &own;
    played.PerilTileEncounter = &step;
    played.PerilFailAmount = 2;
    PrecalculatedEffect damage;
    damage.CardEffect.Type = CardEffectType::DamagePerFailedPerilSymbol;
    {
        const CardAtWork atWork(played);
        ConsumableEffect(&played, damage).Apply();
    }
    ConsumableCardEffects::Message::CardPlayed::Send(&played, SimpleTransaction::Create(),
                                                     SimpleTransaction::Create());
    Frames(4);
    ASSERT_FALSE(Texts().empty());
    EXPECT_TRUE(Texts().back().ends_with(": −2 Health.")) << Texts().back();
}

TEST_F(StatusFeedTest, WhatAChanceMeetingBringsIsTold) {
    using namespace QuorvelEngine;
    StartMatch(false);
    Player* own = BaseGame::Instance()->LocalPlayer();
    QuestInfo druids;
    druids.Type = QuestType::Encounter;
    Quest meeting(&druids, own, own->Creature()->GetTile());
    const size_t before = Texts().size();
    QuestManager::Message::CompleteQuest::Send(&meeting);
    Frames(2);
    EXPECT_EQ(Texts().size(), before) << "nothing came of it";
    QuestResolution resolution;
    resolution.StatChangeDictionary[CreatureStatsType::Magic] = 4;
    meeting.SetResolution(resolution);
    QuestManager::Message::CompleteQuest::Send(&meeting);
    Frames(2);
    ASSERT_FALSE(Texts().empty());
    EXPECT_TRUE(Texts().back().ends_with(": +4 Magic.")) << Texts().back();
}

TEST_F(StatusFeedTest, ACardThatLeavesAHandIsNamedOnlyToWhoeverHeldIt) {
    using namespace QuorvelEngine;
    StartMatch(false);
    const std::vector<Player*>& players = BaseGame::Instance()->Players();
    const Card* lost = BaseGame::Instance()->DeckManager()->PeekNextCardFromDeck(CardType::Item);
    PlayedCardData played;
    played.Card = BaseGame::Instance()->DeckManager()->PeekNextCardFromDeck(CardType::Trickery);
    played.SourceBaseCreature = players.back()->Creature();
    PrecalculatedEffect& loss = played.PrecalculatedEffects.emplace_back();
    loss.CardEffect.Type = CardEffectType::LoseCards;
    loss.CardInstanceIds = std::vector{lost->InstanceId()};
    for (const size_t seat : {0, 1}) {
        played.TargetBaseCreature = players[seat]->Creature();
        ConsumableCardEffects::Message::CardPlayed::Send(&played, SimpleTransaction::Create(),
                                                         SimpleTransaction::Create());
        Frames(4);
        EXPECT_EQ(std::ranges::count(Texts(), Read("STATUSFEED_LOSTCARD",
                                                   {{Tag::hero, FeedWords::Of(players[seat]->Creature())},
                                                    {Tag::card, FeedWords::Of(lost)}})),
                  seat == 0);
    }
}

TEST_F(StatusFeedTest, WhoeverIsPoisonedByAFollowerReadsWhose) {
    using namespace QuorvelEngine;
    StartMatch(false);
    Creature& rival = *BaseGame::Instance()->Players().back()->Creature();
    Equip(rival, "FOL13");
    rival.AddSpecialStatusesToAdjacentCreature(BaseGame::Instance()->LocalPlayer()->Creature());
    Frames(4);
    EXPECT_TRUE(Texts().back().find("'s Quack ") != std::string::npos) << Texts().back();
}

TEST_F(StatusFeedTest, ThePanelGrowsForALongNewestLine) {
    StartMatch(false);
    Feed().GoToExpandState(StatusFeedExpandState::Closed);
    Seconds(1);
    const float usual = Feed().Frame->Height();
    for (const bool isLong : {true, false}) {
        std::string words = "short";
        if (isLong)
            for (int i = 0; i < 30; ++i) words += " words";
        Feed().ShowLine({}, "CHAT_STATUSFEED_TEMPLATE",
                        {{Tag::chat_sender, "he"}, {Tag::chat_message, words}});
        Seconds(1);
        const float needed = Feed().Lines().back().Widget->Label().PrintedSize().y;
        EXPECT_TRUE(isLong ? Feed().PanelAnchor->Height() > needed : Feed().Frame->Height() == usual);
    }
}

TEST_F(StatusFeedTest, TheBountyOfAPlayerWhoHasLeftEndsWithoutAWord) {
    using enum QuorvelEngine::CreatureHealthChangeSource;
    StartMatch(false);
    QuorvelEngine::Hero& rival = *BaseGame::Instance()->Players().back()->Hero();
    for (const auto source : {Disconnect, Card}) {
        rival.ApplyBounty();
        Frames(2);
        const size_t before = Texts().size();
        rival.Creature()->CreatureStats()->SetHealthChangeSource(source);
        rival.ClearBounty();
        Frames(2);
        EXPECT_EQ(Texts().size(), before + (source == Card ? 1 : 0)) << int(source);
    }
}

TEST_F(StatusFeedTest, OnlyPrestigeThatWasThereIsLostByDying) {
    StartMatch(false);
    const auto count = [] {
        return std::ranges::count_if(Texts(),
                                     [](const std::string& line) { return line.starts_with("Dying costs"); });
    };
    for (const int prestige : {0, 1, 2}) {
        QuorvelEngine::Creature& rival = *BaseGame::Instance()->Players()[size_t(prestige) + 1]->Creature();
        rival.CreatureStats()->SetStat(QuorvelEngine::CreatureStatsType::Prestige, prestige);
        const auto before = count();
        bool isOver = false;
        rival.BeginDeath(
            true, [&] { isOver = true; }, QuorvelEngine::CreatureHealthChangeSource::Poison);
        ASSERT_TRUE(RunUntil([&] { return isOver; }, 20));
        Frames(5);
        EXPECT_EQ(count() - before, prestige > 0 ? 1 : 0) << prestige;
    }
}

TEST_F(StatusFeedTest, AChangeThatNoOtherLineNamesIsToldUnlessItIsHidden) {
    using namespace QuorvelEngine;
    using enum CreatureResourceChangeSource;
    using Stat = CreatureStatsType;
    StartMatch(false);
    Creature& rival = *BaseGame::Instance()->Players().back()->Creature();
    CreatureStats &stats = *rival.CreatureStats(),
                  &own = *BaseGame::Instance()->LocalPlayer()->Creature()->CreatureStats();
    const auto card = [](const char* id) {
        return BaseGame::Instance()->DeckManager()->CreateTemporaryCard(
            GameDatabaseAssetId(id), BaseGame::Instance()->GenerateSyncInstanceId());
    };
    Card *spell = card("MAG01"), *clerk = card("FOL15");
    const struct {
        CreatureStatsType Type;
        StatChangeCause Cause;
        bool IsTold, IsToldOfHidden;
    } cases[] = {
        {Stat::Prestige, {.ResourceSource = KingsDec}, true, true},
        {Stat::Gold, {.ResourceSource = KingsDec}, true, false},
        {Stat::Rot, {.ResourceSource = KingsDec}, true, false},
        {Stat::Prestige, {.ResourceSource = Spent, .Effecter = &stats, .Card = spell}, true, true},
        {Stat::Magic, {.ResourceSource = Spent, .Effecter = &stats, .Card = spell}, false, false},
        {Stat::Gold, {.ResourceSource = Spent}, true, false},  // a tile's toll
        {Stat::Prestige, {.ResourceSource = CardEffect, .Effecter = &stats, .Card = spell}, false, true},
        {Stat::Prestige, {.ResourceSource = CardEffect, .Effecter = &own, .Card = spell}, false, false},
        {Stat::Gold, {.ResourceSource = CardEffect, .Effecter = &stats, .Card = clerk}, true, false},
        {Stat::Magic, {.ResourceSource = DuskReset}, false, false}};
    for (const auto& [stat, cause, isTold, isToldOfHidden] : cases)
        for (const bool isHidden : {false, true}) {
            SCOPED_TRACE(NameOf(stat) + " " + NameOf(cause.ResourceSource) + (isHidden ? ", hidden" : ""));
            rival.GetSpecialStatus(SpecialStatusType::Stealth)->SetIsActive(isHidden);
            Frames(2);
            const size_t before = Texts().size();
            stats.ChangeStatRelative(stat, 1, cause);
            Frames(2);
            EXPECT_EQ(Texts().size() - before, (isHidden ? isToldOfHidden : isTold) ? 1 : 0);
        }
}

TEST_F(StatusFeedTest, WhatACardCostsItsOwnPlayerBesidesGoldAndMagicFollowsIt) {
    using namespace QuorvelEngine;
    StartMatch(false);
    Player& rival = *BaseGame::Instance()->Players().back();
    Equip(*rival.Creature(), "ITM35");  // Spells are paid in Health
    rival.Creature()->CreatureStats()->SetStat(CreatureStatsType::Magic, 0);
    rival.Creature()->CreatureStats()->SetStat(CreatureStatsType::Prestige, 1);
    Frames(2);
    const auto lineAfter = [&](const char* cardId) {
        Card* card = BaseGame::Instance()->DeckManager()->CreateTemporaryCard(
            GameDatabaseAssetId(cardId), BaseGame::Instance()->GenerateSyncInstanceId());
        card->Cost().Apply(&rival, card);
        Feed().ShowLine({}, "STATUSFEED_STARTGAME");  // in place of the card's own
        Frames(4);
        return Texts().back();
    };
    const std::string ofCard = Read("STATUSFEED_STARTGAME", {});
    EXPECT_TRUE(lineAfter("MAG13").ends_with(": +1 Rot.")) << Texts().back();
    EXPECT_TRUE(lineAfter("TRK44").ends_with(": −1 Prestige.")) << Texts().back();
    EXPECT_TRUE(lineAfter("MAG01").ends_with(": −1 Health.")) << Texts().back();
    EXPECT_EQ(lineAfter("MAG08"), ofCard) << "whoever lays a peril stays unknown";
    EXPECT_EQ(lineAfter("TRK08"), ofCard) << "a price in Gold";
}

TEST_F(StatusFeedTest, WhatAFightBringsStandsInOneLine) {
    using namespace QuorvelEngine;
    StartMatch(false);
    Creature& own = *BaseGame::Instance()->LocalPlayer()->Creature();
    own.EquipLoadoutItem(&GameDatabase::Lookup<LoadoutItemAsset>(GameDatabaseAssetId("SIG01"))->Data);
    own.CreatureStats()->SetStat(CreatureStatsType::Fight, 12);
    Game::Instance()->InitGameplayMessageRegisters();
    Game::Instance()->NetworkGameEventManager()->ResumeProcessing();
    const auto& neighbours = own.GetTile()->AdjacentTiles();
    const auto free = std::ranges::find_if(neighbours, [](const Tile* tile) { return !tile->IsOccupied(); });
    ASSERT_NE(free, neighbours.end());
    NetworkGameEvents::SpawnBaneAsAuthority::SendPeer(BaseGame::Instance()->GenerateInstanceId(),
                                                      (*free)->MapPos(), false, InstanceId::Invalid);
    ASSERT_TRUE(RunUntil([&] { return (*free)->GetCreature(&own) != nullptr; }, 10));
    Creature* bane = (*free)->GetCreature(&own);
    bane->CreatureStats()->SetStat(CreatureStatsType::Health, 1);
    bool isOver = false;
    own.StartCombat(bane, [&](CombatResult*) { isOver = true; });
    ASSERT_TRUE(RunUntil([&] { return isOver; }, 60));
    Frames(5);
    EXPECT_TRUE(std::ranges::any_of(Texts(), [](const std::string& line) {
        return line.find("+1 Prestige;") != line.npos && line.ends_with(" (Copper Ring): +1 Gold.");
    })) << Texts().back();
}

TEST_F(StatusFeedTest, TheDawnNamesTheTaxesAndTheKingsGiftItsReceiver) {
    using namespace QuorvelEngine;
    StartMatch(false);
    Player& rival = *BaseGame::Instance()->Players().back();
    rival.Creature()->CreatureStats()->ChangeStatRelative(
        CreatureStatsType::Gold, 3, {.ResourceSource = CreatureResourceChangeSource::DawnIncome});
    TurnManager::Message::DayPhaseStart::Send(true);
    Frames(5);
    EXPECT_TRUE(std::ranges::any_of(Texts(), [](const std::string& line) {
        return line.starts_with("Dawn.") && line.ends_with(": +3 Gold.");
    }));

    for (const CardSource source : {CardSource::Draw, CardSource::King}) {
        const size_t before = Texts().size();
        rival.OnAddCard(BaseGame::Instance()->DeckManager()->PeekNextCardFromDeck(CardType::Treasure), source,
                        CardDisplayState::Idle);
        Frames(2);
        EXPECT_EQ(Texts().size() - before, source == CardSource::King ? 1 : 0);
    }
}

TEST_F(StatusFeedTest, AQuestionOfTheKingThatNobodyAnswersIsToldOf) {
    using namespace QuorvelEngine;
    StartMatch(false);
    Game::Instance()->SetPlayerPrestigeRanking({BaseGame::Instance()->Players().back()->Info().Id});
    const KingsDeclarationInfo tax{}, feast{};
    KingsDeclaration question({&tax, &feast});
    question.Begin(SimpleTransaction::Create());
    question.Abort();
    Frames(5);
    EXPECT_TRUE(std::ranges::any_of(
        Texts(), [](const std::string& line) { return line.starts_with("The King gets no answer"); }));
}

TEST_F(StatusFeedTest, WhatADeathInAFightEarnsTheKillerIsToldWithWhatItCosts) {
    using namespace QuorvelEngine;
    StartMatch(false);
    Creature &own = *BaseGame::Instance()->LocalPlayer()->Creature(),
             &rival = *BaseGame::Instance()->Players().back()->Creature();
    CreatureStats& stats = *rival.CreatureStats();
    stats.SetStat(CreatureStatsType::Prestige, 1);
    stats.ChangeStatRelative(
        CreatureStatsType::Health, -stats.Health(),
        {.HealthSource = CreatureHealthChangeSource::Combat, .Effecter = own.CreatureStats()});
    bool isOver = false;
    rival.BeginDeath(
        true, [&] { isOver = true; }, CreatureHealthChangeSource::Combat);
    ASSERT_TRUE(RunUntil([&] { return isOver; }, 20));
    Frames(5);
    EXPECT_TRUE(std::ranges::any_of(Texts(), [](const std::string& line) {
        return line.starts_with("Dying costs") && line.find("and earns") != std::string::npos;
    }));
}

TEST_F(StatusFeedTest, WhoeverStepsOntoAHiddenRivalReadsWhyTheyFight) {
    using namespace QuorvelEngine;
    StartMatch(false);
    Creature &own = *BaseGame::Instance()->LocalPlayer()->Creature(),
             &rival = *BaseGame::Instance()->Players().back()->Creature();
    rival.GetSpecialStatus(SpecialStatusType::Stealth)->SetIsActive(true);
    own.StartCombat(&rival, [](CombatResult*) {});
    Frames(5);
    EXPECT_TRUE(std::ranges::any_of(Texts(), [](const std::string& line) {
        return line.find("stumbles upon") != std::string::npos && line.find("hidden") != std::string::npos;
    }));
}

// Who has laid a snare is a secret, but not who casts a spell or takes a bounty.
TEST_F(StatusFeedTest, WhatAKillOutsideAFightEarnsIsToldOnceTheKillerIsNamed) {
    using namespace QuorvelEngine;
    StartMatch(false);
    Player& killer = *BaseGame::Instance()->LocalPlayer();
    Card* spell = BaseGame::Instance()->DeckManager()->CreateTemporaryCard(
        GameDatabaseAssetId("MAG01"), BaseGame::Instance()->GenerateSyncInstanceId());
    struct {
        int Prestige;
        bool IsWanted, IsPlayed;
        const char* Told;
    } const cases[] = {{1, true, false, " 1 Prestige, and earns "},
                       {0, false, true, "'s death earns "},
                       {1, false, false, " Prestige."}};
    for (size_t i = 0; i < std::size(cases); ++i) {
        const auto& [prestige, isWanted, isPlayed, told] = cases[i];
        Creature& rival = *BaseGame::Instance()->Players()[i + 1]->Creature();
        CreatureStats& stats = *rival.CreatureStats();
        stats.SetStat(CreatureStatsType::Prestige, prestige);
        if (isWanted) rival.Hero()->ApplyBounty();
        if (isPlayed)
            Player::Message::PlayCardOnCreature::Send(&killer, spell, &rival, SimpleTransaction::Create());
        stats.ChangeStatRelative(CreatureStatsType::Health, -stats.Health(),
                                 {.HealthSource = CreatureHealthChangeSource::Card,
                                  .Effecter = killer.Creature()->CreatureStats(),
                                  .Card = isPlayed ? spell : nullptr});
        bool isOver = false;
        rival.BeginDeath(
            true, [&] { isOver = true; }, CreatureHealthChangeSource::Card);
        ASSERT_TRUE(RunUntil([&] { return isOver; }, 20));
        Frames(8);
        EXPECT_NE(Texts().back().find(told), std::string::npos) << Texts().back();
    }
}

TEST_F(StatusFeedTest, WhatARingCostsTheLoserIsToldWithItsName) {
    using namespace QuorvelEngine;
    StartMatch(false);
    Creature &own = *BaseGame::Instance()->LocalPlayer()->Creature(),
             &rival = *BaseGame::Instance()->Players().back()->Creature();
    own.EquipLoadoutItem(&GameDatabase::Lookup<LoadoutItemAsset>(GameDatabaseAssetId("SIG14"))->Data);
    own.CreatureStats()->SetStat(CreatureStatsType::Fight, 12);
    rival.CreatureStats()->SetStat(CreatureStatsType::Health, 1);
    rival.CreatureStats()->SetStat(CreatureStatsType::Prestige, 3);
    Game::Instance()->InitGameplayMessageRegisters();
    Game::Instance()->NetworkGameEventManager()->ResumeProcessing();
    bool isOver = false;
    own.StartCombat(&rival, [&](CombatResult*) { isOver = true; });
    ASSERT_TRUE(RunUntil([&] { return isOver; }, 60));
    Frames(5);
    EXPECT_TRUE(std::ranges::any_of(Texts(), [](const std::string& line) {
        return line.ends_with(" 1 Prestige (Ring of the First Bite).");
    }));
}

TEST_F(StatusFeedTest, ANewBountyIsNamedByItsLevel) {
    StartMatch(false);
    QuorvelEngine::Hero& rival = *BaseGame::Instance()->Players().back()->Hero();
    for (const auto& [level, sum] : {std::pair{QuorvelEngine::BountyLevel::Wanted, "1 Prestige and 3 Gold"},
                                     {QuorvelEngine::BountyLevel::Traitor, "3 Prestige and 9 Gold"}}) {
        rival.ApplyBounty(level);
        Frames(2);
        const auto tells = [sum](const std::string& line) { return line.find(sum) != std::string::npos; };
        EXPECT_TRUE(std::ranges::any_of(Texts(), tells)) << sum;
    }
}

TEST_F(StatusFeedTest, WhoeverIsSparedABountyReadsWhy) {
    using namespace QuorvelEngine;
    StartMatch(false);
    Creature& rival = *BaseGame::Instance()->Players().back()->Creature();
    Equip(rival, "ITM08");
    rival.Hero()->ApplyBounty();
    Frames(5);
    EXPECT_TRUE(Texts().back().ends_with(" can't be Wanted (Second-hand Livery).")) << Texts().back();
}

TEST_F(StatusFeedTest, WhomAPowerKillsIsNamedWithTheKiller) {
    using namespace QuorvelEngine;
    StartMatch(true);
    ASSERT_TRUE(RunUntil([] { return !Game::Instance()->KingsGuards().empty(); }, 60));
    CreatureStats& guard = *Game::Instance()->KingsGuards().front()->CreatureStats();
    guard.ChangeStatRelative(CreatureStatsType::Health, -guard.Health(),
                             {.HealthSource = CreatureHealthChangeSource::LoadoutItem,
                              .Effecter = BaseGame::Instance()->LocalPlayer()->Creature()->CreatureStats()});
    for (const char* end : {" does so by itself, and it is a crime.", " slays a King's Guard."}) {
        const auto tells = [&](const std::string& line) { return line.ends_with(end); };
        EXPECT_TRUE(RunUntil([&] { return std::ranges::any_of(Texts(), tells); }, 20)) << end;
    }
}

TEST_F(StatusFeedTest, AContinuedMatchHasItsOldLinesInThePresentLanguage) {
    StartMatch(true);
    ASSERT_TRUE(
        RunUntil([] { return BaseGame::Instance()->RoundIndex() >= 2 && !SaveData().IsSaving(); }, 600));
    const std::string english = Texts().front();
    StartProgram();
    StringTable::Instance()->SetLanguage(StringTableLanguage::German);
    ASSERT_TRUE(Hub().LoadSaveGame());
    Hub().ContinueSingleplayerGame();
    Hub().PlayerSetup().LaunchGame();
    ASSERT_TRUE(Reach(Scenes::Board));
    Frames(2);

    ASSERT_GT(Texts().size(), 20u);
    EXPECT_NE(Texts().front(), english);
    for (const std::string& text : Texts()) EXPECT_EQ(text.find_first_of("<[$_"), text.npos) << text;
}

TEST_F(StatusFeedTest, AnActOfThePrologueKeepsItsLinesToo) {
    StartMatch(false);
    Hub().StartPrologueGame(QuorvelEngine::PrologueAct::Act2);
    ASSERT_TRUE(Reach(Scenes::Loading) && Reach(Scenes::Board));
    Feed().ShowLine({}, "STATUSFEED_DAWNINCOME");
    EXPECT_EQ(Feed().SaveGameData().Lines.back().StringTableId, "STATUSFEED_DAWNINCOME");
}

TEST_F(StatusFeedTest, ASavedLineWithTooFewValuesIsStillShown) {
    StartMatch(false);
    StatusFeedSavedLine damaged("STATUSFEED_HERODEATH", {{Tag::hero, "Tom"}, {Tag::creature, ""}});
    damaged.ReplacementValues.pop_back();
    Feed().ShowSavedLines({{damaged}});
    EXPECT_EQ(Texts().back(), "Tom has died, and wakes at home.");
}

TEST_F(StatusFeedTest, TheToggleCyclesAndTheStatesGiveBackWhatThePlayerChose) {
    using enum StatusFeedExpandState;
    StartMatch(false);
    for (const StatusFeedExpandState next : {Opened, HalfwayClosed, Closed, HalfwayOpened}) {
        Feed().ToggleExpandButtonPressed();  // before the last move has ended
        EXPECT_EQ(Feed().ExpandState(), next);
        EXPECT_EQ(Feed().SceneObject().Component<Vantle::UIPanel>()->Depth(), next == Closed   ? 0
                                                                              : next == Opened ? 60
                                                                                               : 10);
    }
    Feed().ToggleExpandButtonPressed();
    Feed().AutoDisable();
    Feed().SetToggleEnabled(false);
    Feed().ToggleExpandButtonPressed();
    EXPECT_EQ(Feed().ExpandState(), Closed);
    Feed().SetToggleEnabled(true);
    Feed().ResetToPreviousExpandState();
    EXPECT_EQ(Feed().ExpandState(), Opened);

    Feed().ToggleExpandButtonPressed();
    Feed().AutoClose(HalfwayClosed);
    Feed().ResetToPreviousExpandState();
    EXPECT_EQ(Feed().ExpandState(), HalfwayClosed);
}

TEST_F(StatusFeedTest, TheClickThatClosesTheOpenLogAlsoPressesTheButtonItIsOn) {
    StartMatch(false);
    Feed().ToggleExpandButtonPressed();
    VantleCommon::InputController::Message::Press::Send(Vantle::Prefab("kit/Button").Instantiate(), false);
    EXPECT_NE(Feed().ExpandState(), StatusFeedExpandState::Opened);
}

TEST_F(StatusFeedTest, TheLowerEdgeCutsNoRow) {
    StartMatch(false);
    for (int i = 0; i < 8; ++i) Feed().ShowLine({}, "STATUSFEED_DAWNINCOME");
    const auto& window = *Feed().PanelAnchor->SceneObject().Component<Vantle::UIPanel>();
    for (const auto state : {StatusFeedExpandState::HalfwayClosed, StatusFeedExpandState::Closed}) {
        Feed().AutoClose(state);
        Seconds(3);
        const float edge = window.Transform().Position().y + window.ClipCenter.y - window.ClipSize.y / 2;
        EXPECT_GT(window.ClipSize.y, Feed().PanelAnchor->Height() / 2);
        for (const auto& line : Feed().Lines()) {
            if (!line.Widget) continue;
            const UILabel& label = line.Widget->Label();
            const float share = (line.Widget->Transform().Position().y - edge) / label.PrintedSize().y;
            const float rowsSeen = std::clamp(share, 0.f, 1.f) * float(label.LineCount());
            EXPECT_NEAR(rowsSeen, std::round(rowsSeen), .01);
        }
    }
}

TEST_F(StatusFeedTest, ScrollingEndsAtTheOldestLineWhichANewOneDoesNotMove) {
    StartMatch(false);
    for (int i = 0; i < 20; ++i) Feed().ShowLine({}, "STATUSFEED_DAWNINCOME");
    Seconds(4);
    EXPECT_FALSE(Feed().Lines().front().Widget);

    const float lowerEdge = Feed().PanelAnchor->WorldCorners()[0].y;
    Feed().Scroll(-1000);
    Seconds(2);
    Feed().ShowLine({}, "STATUSFEED_DUSKINCOME");
    Seconds(2);
    const StatusFeedLine& oldest = *Feed().Lines().front().Widget;
    EXPECT_NEAR(oldest.Transform().Position().y - oldest.LineHeight(), lowerEdge + 8, .5);

    Feed().Scroll(1000);
    Seconds(2);
    EXPECT_TRUE(Feed().Lines().back().Widget->Label().IsVisible());
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
