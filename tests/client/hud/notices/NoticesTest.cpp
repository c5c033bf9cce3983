#include "client/board/MapController.h"
#include "client/board/camera/CameraManager.h"
#include "client/board/camera/MapCameraController.h"
#include "client/hud/cards/ICardShelf.h"
#include "client/hud/cards/UIValidationErrorMessageController.h"
#include "client/hud/cards/highlight/CardAffectingPlayerState.h"
#include "client/hud/notices/NoticeWords.h"
#include "client/hud/notices/banners/FallNotice.h"
#include "client/hud/notices/banners/NotificationsController.h"
#include "client/hud/notices/comms/CommEntryController.h"
#include "client/hud/notices/icons/CoinFlipIconTweenController.h"
#include "client/hud/notices/icons/IconDisplayer.h"
#include "client/hud/notices/prestige/PrestigeLeader.h"
#include "client/hud/notices/prestige/PrestigeLeaderSlot.h"
#include "client/hud/notices/widgets/HudWidgets.h"
#include "client/hud/notices/widgets/UIStepRefusal.h"
#include "client/hud/shelf/UIPactNotification.h"
#include "client/hud/tooltips/StatLabel.h"
#include "client/input/InputController.h"
#include "client/match/GameController.h"
#include "client/match/GameState.h"
#include "client/match/PauseManager.h"
#include "client/spare/ButtonReactions.h"
#include "client/spare/SceneLayout.h"
#include "client/spare/SpareWidgets.h"
#include "client/ui/UIPanelManager.h"
#include "client/ui/UIPrologueElement.h"
#include "client/ui/UIShowHideTween.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/ConsumableCardEffects.h"
#include "engine/cards/ConsumableEffect.h"
#include "engine/cards/DeckManager.h"
#include "engine/combat/CombatResult.h"
#include "engine/core/GameConfig.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/LocalPlayer.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/BaseCreatureStatusEffectManager.h"
#include "engine/effects/pacts/HeroPactManager.h"
#include "engine/king/King.h"
#include "engine/king/KingsGuard.h"
#include "engine/presenter/CombatOutcome.h"
#include "engine/records/PlayerGameplayRecord.h"
#include "localisation/StringTable.h"
#include "net/PlayerChat.h"
#include "stage/input/Input.h"
#include "stage/physics/PhysicsCollider.h"
#include "stage/render/Camera.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UISprite.h"
#include "stage/window/FrameLoop.h"
#include "tests/client/match/PlayedMatch.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

class NoticesTest : public PlayedMatch {
protected:
    NoticesTest()
        : PlayedMatch(
              R"("Notices": {"From": "hud/notices/Notices"}, "Icons": {"From": "hud/notices/icons/Displayer"})") {
    }

    static void Pass(float seconds) { Frames(int(seconds * FramesPerSecond)); }
    static void BeginTurn(Player& player) {
        Player::Message::StartTurn::Send(&player, SimpleTransaction::Create());
        LocalPlayer::Message::TakeAction::Send();
    }
    static Hero& Rival() {
        return **std::ranges::find_if(Match().Heroes(),
                                      [](const Hero* hero) { return hero->Creature() != &OwnHero(); });
    }
    static auto Comms() { return Vantle::World::FindByName("Comms")->ComponentsBelow<CommEntryController>(); }
    static void LoseToRival(int gold) {
        CreatureStats& stats = *OwnHero().CreatureStats();
        stats.SetStat(CreatureStatsType::Gold, gold);
        stats.StealStatViaCard(gold, CreatureStatsType::Gold, Rival().Creature()->CreatureStats(), nullptr,
                               CreatureStealType::Steal);
    }
    static IconDisplayer& Icons() { return *Vantle::World::Find<IconDisplayer>(); }

    ExploreIconTweenController& Explore(const std::vector<ExploreOutcomeType>& finds) {
        std::vector<ExploreOutcome> outcomes;
        for (const ExploreOutcomeType find : finds) outcomes.push_back({find});
        auto& icon = dynamic_cast<ExploreIconTweenController&>(*Icons().DisplayIcon(IconType::Explore));
        icon.Init(OwnHero().Hero(), outcomes, SimpleTransaction::Create([this] { ++completions; }));
        return icon;
    }

    int completions = 0;
};

TEST_F(NoticesTest, ExploringLandsOnTheRealFindBeforeTheRulesGoOn) {
    using enum ExploreOutcomeType;
    for (const auto& finds : {std::vector{Portal},
                              {Portal, Bane},
                              {Portal, Bane, Nothing, Bane, Nothing, Bane, Nothing, Bane, Treasure}}) {
        completions = 0;
        const ExploreIconTweenController& icon = Explore(finds);
        EXPECT_EQ(icon.IconSprite->Sprite() == "icons/portal", finds.size() == 1);
        ASSERT_TRUE(RunUntil([&] { return completions > 0; }, 10));
        EXPECT_EQ(icon.IconSprite->Sprite(), "icons/portal");
        EXPECT_TRUE(RunUntil([] { return Icons().IsEmpty(); }, 10));
        EXPECT_EQ(completions, 1);
    }
}

TEST_F(NoticesTest, ClearedIconsCompleteWhatTheyHoldOnce) {
    Explore({ExploreOutcomeType::Portal, ExploreOutcomeType::Bane});
    Explore({ExploreOutcomeType::Portal, ExploreOutcomeType::Bane});
    Pass(0.3f);
    EXPECT_EQ(completions, 0);
    Icons().ClearAllIcons();
    EXPECT_EQ(completions, 2);
    Pass(5);
    EXPECT_EQ(completions, 2);
}

TEST_F(NoticesTest, AnIconThatWaitsForTheRulesMakesWayForOneThatTheRulesWaitFor) {
    Icons().DisplayIcon(IconType::Questing);
    Pass(5);
    EXPECT_FALSE(Icons().IsEmpty());
    Explore({ExploreOutcomeType::Portal, ExploreOutcomeType::Bane});
    EXPECT_TRUE(RunUntil([&] { return completions == 1; }, 10));
}

TEST_F(NoticesTest, WordsOverACreatureKeepClearOfThePiecesThatWouldHideThem) {
    Vantle::RegisterTemplateText("tests/Pieces", R"({"UIPanel": {}, "Children": {
        "Layer": {"IconLayer": {}}, "Figures": {"From": "creatures/Creatures"},
        "Group": {"UIHidesIcons": {}, "Children": {"Frame": {"UIWidget": {"Size": [300, 120]}}}},
        "Piece": {"UISprite": {"Sprite": "kit/white", "Size": [300, 120]}, "UIHidesIcons": {}}}})");
    const UIPanelManager all(Vantle::Prefab("tests/Pieces").Instantiate());
    Pass(1);
    Hero::Message::HeroPowerActivated::Send(OwnHero().Hero());
    Pass(1);
    const auto* words = all.GetChild("Layer").SceneObject()->ComponentBelow<StatusItemTweenController>();
    ASSERT_TRUE(words);
    const auto place = [&] {
        return UIPrologueElement::PlaceOf(
            *words->IconSprite->Transform().Parent()->SceneObject().Component<Vantle::UISprite>());
    };
    const Vantle::Vector2 aboveHim = place().Center();
    all.GetChild("Group").SceneObject()->Transform().SetPosition(aboveHim.AddZ(0));
    Pass(1);
    EXPECT_LT(Distance(place().Center(), aboveHim), 8) << "a frame hides nothing";
    const auto& piece = *all.GetChild("Piece").Widget<Vantle::UISprite>();
    piece.Transform().SetPosition(place().Center().AddZ(0));
    ASSERT_TRUE(place().Overlaps(UIPrologueElement::PlaceOf(piece)));
    Pass(1);
    EXPECT_FALSE(place().Overlaps(UIPrologueElement::PlaceOf(piece)));
}

TEST_F(NoticesTest, WhatAGuardLosesFloatsOverHimUnlessItIsGold) {
    Vantle::RegisterTemplateText("tests/Figures", R"({"UIPanel": {}, "Children": {
        "Layer": {"IconLayer": {}}, "Figures": {"From": "creatures/Creatures"}}})");
    const UIPanelManager all(Vantle::Prefab("tests/Figures").Instantiate());
    Pass(1);
    for (const CreatureStatsType stat : {CreatureStatsType::Gold, CreatureStatsType::Fight}) {
        Match().KingsGuards().front()->CreatureStats()->SetStat(stat, 1);
        Pass(0.5f);
        EXPECT_EQ(all.GetChild("Layer").SceneObject()->ComponentBelow<StatusItemTweenController>() != nullptr,
                  stat == CreatureStatsType::Fight);
    }
}

TEST_F(NoticesTest, ATipThatIsDisturbedComesBackUntilItHasBeenRead) {
    Vantle::RegisterTemplateText("tests/Tip", R"({"UIPanel": {}, "Children": {"Tip": {"PassingHint": {
        "Note": "hud/notices/Hint", "Text": "UI_HINT_SPEEDUP_PAD", "ReadingSeconds": 11}}}})");
    OwnHero().CreatureStats()->ClearActionPoints();  // which ends the advice on his first step
    for (const auto& [calm, expected] : {std::pair(4.f, "++---"), std::pair(2.f, "+----")}) {
        const Vantle::SceneObject& layer = *Vantle::Prefab("tests/Tip").Instantiate();
        Pass(1);
        std::string seen;
        for (int round = 0; round < 5; ++round) {
            Pass(calm);
            const auto* note = layer.ComponentBelow<UIShowHideTween>();
            seen += note && note->IsVisible ? '+' : '-';
            const Vantle::Hold raisedCard = ICardShelf::RaisedCards.Take();
            Pass(1);
        }
        EXPECT_EQ(seen, expected) << "with " << calm << " seconds of calm";
    }
}

TEST_F(NoticesTest, TheWoundsThatAFightHasToldAreCountedBeforeTheBoardSeesTheBlow) {
    Vantle::RegisterTemplateText("tests/Health", R"({"From": "kit/Text", "StatLabel": {"Stat": "Health"}})");
    auto* health = Vantle::Prefab("tests/Health").Create<StatLabel>();
    health->Follow(&OwnHero());
    const auto shown = [&] { return std::stoi(health->SceneObject().Component<UILabel>()->Text()); };
    CreatureStats& stats = *OwnHero().CreatureStats();
    const int before = stats.Health();
    CombatResult fight(&OwnHero(), Match().King());
    fight.AddDamageToCreature(&OwnHero(), 2);
    for (const bool isWatched : {false, true}) {
        CameraManager::Instance()->SetEncounterRenderingEnabled(isWatched);
        CombatOutcome::Message::Result::Send(&fight);
        EXPECT_EQ(shown(), isWatched ? before - 2 : before);
    }
    stats.SetStat(CreatureStatsType::Magic, stats.Magic() + 1);
    EXPECT_EQ(shown(), before - 2) << "something else has changed meanwhile";
    stats.SetStat(CreatureStatsType::Health, before - 1);
    EXPECT_EQ(shown(), before - 1);
    CameraManager::Instance()->SetEncounterRenderingEnabled(false);
}

TEST_F(NoticesTest, BannersStartThreeSecondsApart) {
    NotificationsController& banners = *NotificationsController::Instance();
    int shown = 0;
    for (int i = 0; i < 2; ++i) banners.QueueNotification({[&] { ++shown; }, banners.AppearanceTime});
    ASSERT_TRUE(RunUntil([&] { return shown == 1; }, 30));
    Pass(2.8f);
    EXPECT_EQ(shown, 1);
    Pass(0.4f);
    EXPECT_EQ(shown, 2);
}

TEST_F(NoticesTest, ABannerThatIsCoveredTooSoonBeginsAnew) {
    int shown = 0;
    NotificationsController::Instance()->QueueNotification({[&] { ++shown; }, 2});
    ASSERT_TRUE(RunUntil([&] { return shown == 1; }, 30));
    Vantle::Hold page = PauseManager::Instance()->Blur();
    Pass(4);
    EXPECT_EQ(shown, 1);
    page.Release();
    Pass(2.5f);  // long enough to be read
    page = PauseManager::Instance()->Blur();
    Pass(1);
    page.Release();
    Pass(4);
    EXPECT_EQ(shown, 2);

    NotificationsController::Instance()->QueueNotification({[&] { ++shown; }, 2});
    for (const int times : {3, 4, 5, 5}) {  // the first three together are long enough
        Pass(.5f);
        EXPECT_EQ(shown, times);
        page = PauseManager::Instance()->Blur();
        Pass(1);
        page.Release();
    }
}

TEST_F(NoticesTest, ABannerWaitsUntilTheCardOnThePlayerIsGone) {
    int shown = 0;
    const auto queue = [&] { NotificationsController::Instance()->QueueNotification({[&] { ++shown; }, 1}); };
    queue();
    ASSERT_TRUE(RunUntil([&] { return shown == 1; }, 30));
    Pass(2.5f);
    auto* card = GameController::Instance()->PlayGameState()->Present<CardAffectingPlayerState>("Card");
    ASSERT_TRUE(card);
    Pass(0.2f);
    queue();
    Pass(3);
    EXPECT_EQ(shown, 1);
    card->FinishState();
    EXPECT_TRUE(RunUntil([&] { return shown == 2; }, 3));
}

TEST_F(NoticesTest, APactSaysWhatItDoesAndAllThatADeathEndsAreToldTogether) {
    const UIPactNotification& banner = *NotificationsController::Instance()->PactNotificationIcon;
    const auto isShown = [&] { return banner.SceneObject().ActiveInHierarchy(); };
    const auto goes = [&] { return RunUntil([&] { return !isShown(); }, 10) && !RunUntil(isShown, 5); };
    std::vector<std::string> partners;
    const auto bind = [&](const char* asset, Creature& rival) {
        PlayedCardData play;
        play.Card = Match().DeckManager()->CreateTemporaryCard(GameDatabaseAssetId(asset),
                                                               Match().GenerateSyncInstanceId());
        play.SourceBaseCreature = &rival;
        for (const CardEffect& effect : play.Card->Effects())
            OwnHero().Hero()->HeroPactManager()->AddPact(*effect.PactEffectConfig, &play, nullptr);
        partners.push_back(NameOfCreature(rival));
    };
    std::vector<Creature*> rivals;
    for (const Hero* hero : Match().Heroes())
        if (hero->Creature() != &OwnHero()) rivals.push_back(hero->Creature());
    Pass(10);

    bind("BRW03", *rivals[0]);
    ASSERT_TRUE(RunUntil(isShown, 10));
    for (const char* words : {"extra", "until one attacks the other"})
        EXPECT_NE(banner.Meaning->Text().find(words), std::string::npos) << banner.Meaning->Text();
    EXPECT_TRUE(goes());
    bind("TRK36", *rivals[1]);
    EXPECT_TRUE(RunUntil(isShown, 10) && goes());

    OwnHero().Hero()->HeroPactManager()->DeathBegin();
    ASSERT_TRUE(RunUntil(isShown, 10));
    for (const std::string& partner : partners)
        EXPECT_NE(banner.Meaning->Text().find(partner), std::string::npos) << banner.Meaning->Text();
    Pass(2);
    EXPECT_GT(banner.PartnerPortrait->Alpha(), 0) << "the strip is empty";
    EXPECT_TRUE(goes());
}

TEST_F(NoticesTest, NoBannerLiesOverTheKingsEnd) {
    const NotificationsController& banners = *NotificationsController::Instance();
    const auto isShown = [&] { return banners.Warning->SceneObject().ActiveInHierarchy(); };
    CreatureStats& stats = *OwnHero().CreatureStats();
    stats.SetStat(CreatureStatsType::SpiritStones, Match().Config()->SpiritStonesToBanishKing);
    ASSERT_TRUE(RunUntil(isShown, 30));
    Match().King()->CreatureStats()->SetStat(CreatureStatsType::Health, 0, {.TriggersDeath = false});
    EXPECT_TRUE(RunUntil([&] { return !isShown(); }, 1));
}

TEST_F(NoticesTest, AWarningNamesWhoeverCouldBanishTheKingWhileThatIsTrue) {
    const NotificationsController& banners = *NotificationsController::Instance();
    const auto isShown = [&] { return banners.Warning->SceneObject().ActiveInHierarchy(); };
    CreatureStats& stats = *Rival().Creature()->CreatureStats();
    const int enough = Match().Config()->SpiritStonesToBanishKing;

    stats.SetStat(CreatureStatsType::SpiritStones, enough);
    ASSERT_TRUE(RunUntil(isShown, 30));
    EXPECT_TRUE(banners.WarningLabel->Text().starts_with(NameOfCreature(*Rival().Creature())));
    Pass(5);
    EXPECT_TRUE(isShown());
    ASSERT_TRUE(RunUntil([&] { return !isShown(); }, 3));
    for (Player* player : Match().Players()) {
        BeginTurn(*player);
        EXPECT_EQ(RunUntil(isShown, 6), player == Match().LocalPlayer());
        RunUntil([&] { return !isShown(); }, 10);
    }

    stats.SetStat(CreatureStatsType::SpiritStones, 0);
    Vantle::Hold page = PauseManager::Instance()->Blur();
    stats.SetStat(CreatureStatsType::SpiritStones, enough);
    stats.SetStat(CreatureStatsType::SpiritStones, enough - 1);
    page.Release();
    EXPECT_FALSE(RunUntil(isShown, 10));
}

TEST_F(NoticesTest, AdviceOnARivalIsGivenAgainIfNobodyCouldReadIt) {
    const NotificationsController& banners = *NotificationsController::Instance();
    const auto isShown = [&] { return banners.Warning->SceneObject().ActiveInHierarchy(); };
    Rival().Creature()->CreatureStats()->SetStat(CreatureStatsType::SpiritStones,
                                                 Match().Config()->SpiritStonesToBanishKing);
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(RunUntil(isShown, 30));
        Pass(1);
        const Vantle::Hold page = PauseManager::Instance()->Blur();
        Pass(1);
    }
    for (const bool inFull : {true, false}) {
        BeginTurn(*Match().LocalPlayer());
        ASSERT_TRUE(RunUntil(isShown, 6));
        EXPECT_EQ(banners.AdviceLabel->SceneObject().ActiveSelf(), inFull);
        ASSERT_TRUE(RunUntil([&] { return !isShown(); }, 8));
    }
}

TEST_F(NoticesTest, NewsLeavesOutAWarningThatHasBecomeUntrueMeanwhile) {
    const NotificationsController& banners = *NotificationsController::Instance();
    Vantle::Hold page = PauseManager::Instance()->Blur();
    Rival().Creature()->CreatureStats()->SetStat(CreatureStatsType::Rot, 9);
    Pass(1);
    Match().King()->CreatureStats()->SetStat(CreatureStatsType::Rot, 20);
    page.Release();
    EXPECT_TRUE(RunUntil([&] { return banners.LeaderSlot->SceneObject().ActiveInHierarchy(); }, 30));
    Pass(1);
    EXPECT_FALSE(banners.Warning->SceneObject().ActiveInHierarchy());
    EXPECT_EQ(banners.LeaderSlot->Player(), Rival().Player());
}

TEST_F(NoticesTest, WhoStandsBesideTheKingIsWarnedOfFirstAndInFullInEachOwnTurn) {
    const NotificationsController& banners = *NotificationsController::Instance();
    const auto isShown = [&] { return banners.Warning->SceneObject().ActiveInHierarchy(); };
    std::vector<Creature*> rivals;
    for (const Hero* hero : Match().Heroes())
        if (hero->Creature() != &OwnHero()) rivals.push_back(hero->Creature());
    Creature &collector = *rivals[0], &intruder = *rivals[1];
    const auto warnsOf = [&](const Creature& rival, bool inFull) {
        BeginTurn(*Match().LocalPlayer());
        ASSERT_TRUE(RunUntil(isShown, 6));
        EXPECT_TRUE(banners.WarningLabel->Text().starts_with(NameOfCreature(rival)));
        EXPECT_EQ(banners.AdviceLabel->SceneObject().ActiveSelf(), inFull);
        ASSERT_TRUE(RunUntil([&] { return !isShown(); }, 8));
        EXPECT_FALSE(RunUntil(isShown, 3)) << "one warning is enough";
    };

    const Pos home = intruder.MapPos();
    collector.CreatureStats()->SetStat(CreatureStatsType::SpiritStones,
                                       Match().Config()->SpiritStonesToBanishKing);
    ASSERT_TRUE(RunUntil(isShown, 30));
    ASSERT_TRUE(RunUntil([&] { return !isShown(); }, 8));
    intruder.SnapPosition(Match().TileManager()->TilesByType(TileType::KingsPalaceSouth).front()->MapPos(),
                          false);
    warnsOf(intruder, true);
    warnsOf(intruder, true);
    BeginTurn(*Match().LocalPlayer());
    ASSERT_TRUE(RunUntil(isShown, 6));
    intruder.SnapPosition(home, false);
    EXPECT_TRUE(RunUntil([&] { return !isShown(); }, 1)) << "he has gone";
    warnsOf(collector, false);
}

TEST_F(NoticesTest, WhoeverWouldDieOfPoisonAtTheGateIsntSentToTheKing) {
    CreatureStats& stats = *OwnHero().CreatureStats();
    stats.SetStat(CreatureStatsType::SpiritStones, Match().Config()->SpiritStonesToBanishKing);
    OwnHero().AddStatusEffect(*Match().Config()->DefaultSpecialStatusEffectConfigs.PoisonedConfig);
    const auto isSent = [](int health) {
        OwnHero().CreatureStats()->SetStat(CreatureStatsType::Health, health);
        BeginTurn(*Match().LocalPlayer());
        Pass(1);
        return std::ranges::any_of(Vantle::World::FindAll<UILabel>(), [](const UILabel* label) {
            return label->Text().find(VantleCommon::StringTable::Text("UI_HINT_BANISH")) != std::string::npos;
        });
    };
    EXPECT_FALSE(isSent(stats.ActionPoints())) << "a gate takes all that are left";
    EXPECT_TRUE(isSent(stats.ActionPoints() + 1));
}

TEST_F(NoticesTest, ARivalWithMoreRotThanTheKingIsWarnedOfOnceUntilHeStandsInThePalace) {
    const NotificationsController& banners = *NotificationsController::Instance();
    const auto isShown = [&] { return banners.Warning->SceneObject().ActiveInHierarchy(); };
    Creature& rotten = *Rival().Creature();
    rotten.CreatureStats()->SetStat(CreatureStatsType::Rot, 9);
    ASSERT_TRUE(RunUntil(isShown, 30));
    EXPECT_TRUE(banners.WarningLabel->Text().ends_with("more Rot than the King!"));
    ASSERT_TRUE(RunUntil([&] { return !isShown(); }, 10));
    BeginTurn(*Match().LocalPlayer());
    EXPECT_FALSE(RunUntil(isShown, 6));

    rotten.SnapPosition(Match().TileManager()->TilesByType(TileType::KingsPalaceSouth).front()->MapPos(),
                        false);
    BeginTurn(*Match().LocalPlayer());
    ASSERT_TRUE(RunUntil(isShown, 6));
    EXPECT_TRUE(banners.WarningLabel->Text().ends_with("in the palace!"));
}

TEST_F(NoticesTest, AtMostFiveCommsCardsStayAndAllGoOnceTheyCouldBeRead) {
    Pass(10);
    for (int i = 0; i < 7; ++i) Hero::Message::ClearBounty::Send(OwnHero().Hero(), BountyLevel::Wanted);
    Pass(4.5f);
    EXPECT_EQ(Comms().size(), 5u);
    Pass(5);
    EXPECT_TRUE(Comms().empty());

    Hero::Message::ClearBounty::Send(OwnHero().Hero(), BountyLevel::Wanted);
    Pass(1);
    Vantle::Hold page = PauseManager::Instance()->Blur();
    Hero::Message::ClearBounty::Send(OwnHero().Hero(), BountyLevel::Wanted);
    Pass(8);
    page.Release();
    Pass(3);
    EXPECT_EQ(Comms().size(), 2u) << "nobody could read them";
    Pass(4);
    EXPECT_TRUE(Comms().empty());

    Hero::Message::ClearBounty::Send(OwnHero().Hero(), BountyLevel::Wanted);
    Pass(1);
    auto* card = GameController::Instance()->PlayGameState()->Present<CardAffectingPlayerState>("Card");
    ASSERT_TRUE(card);
    Pass(8);
    EXPECT_EQ(Comms().size(), 1u) << "a card on the player lay over it";
    card->FinishState();
    Pass(7);
    EXPECT_TRUE(Comms().empty());
}

TEST_F(NoticesTest, NewsInABurstWaitsUntilThatBeforeItHasBeenRead) {
    Pass(10);
    constexpr size_t Burst = 12;
    for (size_t i = 0; i < Burst; ++i) Hero::Message::ClearBounty::Send(&Rival(), BountyLevel::Wanted);
    std::map<const CommEntryController*, int> framesOpen;
    EXPECT_TRUE(RunUntil(
        [&] {
            for (const CommEntryController* card : Comms())
                framesOpen[card] += card->Panel->Transform().LocalScale().x > .99f;
            return Comms().empty();
        },
        30));
    EXPECT_EQ(framesOpen.size(), Burst);
    for (const auto& [card, frames] : framesOpen) EXPECT_GT(frames, 1.5f * FramesPerSecond);
}

TEST_F(NoticesTest, WhatNobodyHasReadBeginsAnewAfterTheChoicesOfTheTurn) {
    for (const bool isRead : {false, true}) {
        Pass(10);
        const TurnState acting = Match().LocalPlayer()->TurnState();
        Match().LocalPlayer()->SetTurnState(TurnState::OffTurn);
        Hero::Message::ClearBounty::Send(OwnHero().Hero(), BountyLevel::Wanted);
        Pass(isRead ? 3.5f : 2);
        Match().LocalPlayer()->SetTurnState(TurnState::StartingTurn);
        Vantle::Hold page = PauseManager::Instance()->Blur();
        Pass(20);
        page.Release();
        Match().LocalPlayer()->SetTurnState(acting);
        Pass(4);
        EXPECT_EQ(Comms().size(), isRead ? 0u : 1u);
        Pass(3);
        EXPECT_TRUE(Comms().empty());
    }
}

TEST_F(NoticesTest, NewsThatWasCoveredForAMomentMakesWayOnlyOnceItHasBeenRead) {
    Vantle::RegisterTemplateText("tests/Speech", R"({"UIPanel": {}, "Children": {
        "Piece": {"UISprite": {"Sprite": "kit/white", "Size": [4000, 4000]}, "UIHidesIcons": {}}}})");
    Pass(10);
    for (int i = 0; i < 2; ++i) Hero::Message::ClearBounty::Send(OwnHero().Hero(), BountyLevel::Wanted);
    Pass(1.3f);
    Vantle::Hold page = PauseManager::Instance()->Blur();
    Pass(.1f);
    page.Release();
    Vantle::Prefab("tests/Speech").Instantiate();
    Pass(1);
    EXPECT_EQ(Comms().size(), 2u);
    Pass(4);
    EXPECT_EQ(Comms().size(), 1u) << "the newest stays";
}

TEST_F(NoticesTest, WhoeverTalksOnDuringAFightDoesntDrownTheNews) {
    Pass(10);
    Vantle::Hold page = PauseManager::Instance()->Blur();
    Hero::Message::ClearBounty::Send(OwnHero().Hero(), BountyLevel::Wanted);
    for (int i = 0; i < 20; ++i)
        for (const PlayerId talker : {PlayerId::Player2, PlayerId::Player3})
            PlayerChat::Message::ChatMessageReceived::Send(talker, ChatMessage::Laugh, PlayerId::Invalid);
    page.Release();
    Pass(3);
    EXPECT_EQ(Comms().size(), 3u);
}

TEST_F(NoticesTest, WhatARivalTakesIsSaidAndStaysWhileTheRestIsHurriedPast) {
    Pass(10);
    Controller().ToggleOffTurnGameplayTimeScaleSpeedup();
    Match().LocalPlayer()->SetTurnState(TurnState::OffTurn);
    LoseToRival(2);
    for (int i = 0; i < 4; ++i) Hero::Message::ClearBounty::Send(&Rival(), BountyLevel::Wanted);
    Pass(7);
    const auto cards = Comms();
    ASSERT_EQ(cards.size(), 1u);
    EXPECT_NE(cards.front()->MessageLabel->Text().find("-2 Gold"), std::string::npos);
}

TEST_F(NoticesTest, NewsThatHasBeenReadMakesRoomForNewsThatHasNot) {
    Pass(10);
    Match().LocalPlayer()->SetTurnState(TurnState::OffTurn);
    for (int i = 0; i < 5; ++i) Hero::Message::ClearBounty::Send(OwnHero().Hero(), BountyLevel::Wanted);
    Pass(3.5f);
    for (int i = 0; i < 2; ++i) Hero::Message::ClearBounty::Send(&Rival(), BountyLevel::Wanted);
    Pass(1.3f);
    EXPECT_EQ(std::ranges::count_if(Comms(), [&](const auto* card) { return !card->IsAbout(&OwnHero()); }),
              2);
}

TEST_F(NoticesTest, AllThatRivalsTakeInAHurriedRoundIsReadInTheOwnTurn) {
    Pass(10);
    Controller().ToggleOffTurnGameplayTimeScaleSpeedup();
    const TurnState acting = Match().LocalPlayer()->TurnState();
    Match().LocalPlayer()->SetTurnState(TurnState::OffTurn);
    constexpr int Thefts = 7;
    for (int amount = 1; amount <= Thefts; ++amount) {
        LoseToRival(amount);
        Hero::Message::ClearBounty::Send(&Rival(), BountyLevel::Wanted);
    }
    Pass(20);

    Match().LocalPlayer()->SetTurnState(acting);
    std::set<std::string> read;
    EXPECT_TRUE(RunUntil(
        [&] {
            for (const CommEntryController* card : Comms())
                if (card->Panel->Transform().LocalScale().x > .99f) read.insert(card->MessageLabel->Text());
            return Comms().empty();
        },
        30));
    EXPECT_GE(read.size(), size_t(Thefts));
}

TEST_F(NoticesTest, WhatRivalsTookGoesWithTheOwnTurnHoweverShort) {
    Pass(10);
    Controller().ToggleOffTurnGameplayTimeScaleSpeedup();
    const TurnState acting = Match().LocalPlayer()->TurnState();
    Match().LocalPlayer()->SetTurnState(TurnState::OffTurn);
    LoseToRival(2);
    Pass(20);
    ASSERT_EQ(Comms().size(), 1u);
    Match().LocalPlayer()->SetTurnState(acting);
    Pass(3);
    ASSERT_EQ(Comms().size(), 1u);
    Match().LocalPlayer()->SetTurnState(TurnState::OffTurn);
    Pass(1);
    EXPECT_TRUE(Comms().empty());
}

TEST_F(NoticesTest, ALostSettlementIsNamedAndAClickOnAFaceLeadsThere) {
    Pass(10);
    Tile* settlement = Match().TileManager()->TilesByType(TileType::Settlement).front();
    for (Hero* owner : {OwnHero().Hero(), &Rival()})
        owner->CaptureSettlement(settlement, SettlementOwnerChangeSource::HeroClaim,
                                 SimpleTransaction::Create());
    Pass(2);
    const auto cards = Comms();
    const std::string name = MapController::Instance()->GetTileName(settlement);
    const auto card = std::ranges::find_if(cards, [&](const CommEntryController* shown) {
        return shown->MeaningLabel && shown->MeaningLabel->Text().find(name) != std::string::npos;
    });
    ASSERT_TRUE(!name.empty() && card != cards.end());
    VantleCommon::InputController::Click((*card)->Second.PortraitSprite->SceneObject());
    EXPECT_EQ(MapCameraController::Instance()->CameraState(), CameraState::LookAtPos);
}

TEST_F(NoticesTest, AHunterWhoFellAsWellLearnsWhyNobodyPaysHim) {
    Pass(10);
    CreatureStats& wanted = *Rival().Creature()->CreatureStats();
    wanted.SetStat(CreatureStatsType::Health, 0,
                   {.Effecter = OwnHero().CreatureStats(), .TriggersDeath = false});
    EXPECT_TRUE(wanted.IsDead());
    EXPECT_EQ(wanted.Killer(), &OwnHero());
    Hero::Message::ClearBounty::Send(&Rival(), BountyLevel::Wanted);
    Pass(4);
    std::string told;
    for (const CommEntryController* shown : Comms()) told += shown->MessageLabel->Text() + "; ";
    EXPECT_NE(told.find("No bounty"), std::string::npos) << told;
}

TEST_F(NoticesTest, APlayedCardSaysWhatItDidToWhom) {
    Pass(10);
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::Gold, 5);
    for (const auto& [id, outcome] :
         {std::pair{"TRK12", "has stolen an item."}, {"TRK08", "loses 2 Gold."}}) {
        PlayedCardData played;
        played.Card = Match().DeckManager()->CreateTemporaryCard(GameDatabaseAssetId(id),
                                                                 Match().GenerateSyncInstanceId());
        played.SourceBaseCreature = Rival().Creature();
        played.TargetBaseCreature = &OwnHero();
        const CardAtWork atWork(played);
        OwnHero().CreatureStats()->ChangeStatRelative(
            CreatureStatsType::Gold, -2,
            {.ResourceSource = CreatureResourceChangeSource::CardEffect,
             .Effecter = Rival().Creature()->CreatureStats(),
             .Card = played.Card});
        ConsumableCardEffects::Message::CardPlayed::Send(&played, SimpleTransaction::Create(),
                                                         SimpleTransaction::Create());
        const auto cards = Comms();
        ASSERT_TRUE(!cards.empty() && cards.back()->MeaningLabel);
        EXPECT_TRUE(cards.back()->MeaningLabel->Text().ends_with(outcome))
            << cards.back()->MeaningLabel->Text();
    }
    Frames(1);
    EXPECT_EQ(std::ranges::count_if(Comms(),
                                    [](const CommEntryController* card) {
                                        return card->MessageLabel->Text().find("-2 Gold") !=
                                               std::string::npos;
                                    }),
              1)
        << "the second card tells its price itself";
}

TEST_F(NoticesTest, MagicThatDuskTakesIsTold) {
    Pass(10);
    CreatureStats& stats = *OwnHero().CreatureStats();
    for (const int beyond : {0, 2}) {
        stats.SetStat(CreatureStatsType::Magic, stats.Spirit() + beyond);
        OwnHero().Hero()->OnPhaseChange(PhaseType::Night, true);
        Pass(1);
        EXPECT_EQ(std::ranges::count_if(Comms(),
                                        [](const CommEntryController* card) {
                                            return card->MessageLabel->Text().find("Magic") !=
                                                   std::string::npos;
                                        }),
                  beyond ? 1 : 0);
    }
}

TEST_F(NoticesTest, WhatACardForAnotherCostsThePlayerIsStillTold) {
    Pass(10);
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::Gold, 5);
    PlayedCardData played;
    played.Card = Match().DeckManager()->CreateTemporaryCard(GameDatabaseAssetId("TRK42"),
                                                             Match().GenerateSyncInstanceId());
    played.SourceBaseCreature = played.TargetBaseCreature = Rival().Creature();
    const CardAtWork atWork(played);
    OwnHero().CreatureStats()->ChangeStatRelative(CreatureStatsType::Gold, -1,
                                                  {.ResourceSource = CreatureResourceChangeSource::CardEffect,
                                                   .Effecter = Rival().Creature()->CreatureStats(),
                                                   .Card = played.Card});
    ConsumableCardEffects::Message::CardPlayed::Send(&played, SimpleTransaction::Create(),
                                                     SimpleTransaction::Create());
    Pass(3);
    EXPECT_TRUE(std::ranges::any_of(Comms(), [](const CommEntryController* card) {
        return card->MessageLabel->Text().find("-1 Gold") != std::string::npos;
    }));
}

TEST_F(NoticesTest, ARivalsCardIsToldThatFindsNothingOrIsPlayedOnATile) {
    const auto card = [](const char* id) {
        return Match().DeckManager()->CreateTemporaryCard(GameDatabaseAssetId(id),
                                                          Match().GenerateSyncInstanceId());
    };
    const auto told = [] {
        const auto cards = Comms();
        return cards.empty() || !cards.back()->MeaningLabel ? "" : cards.back()->MeaningLabel->Text();
    };
    Pass(10);
    PlayedCardData played;
    played.Card = card("TRK12");
    played.SourceBaseCreature = Rival().Creature();
    played.TargetBaseCreature = &OwnHero();
    played.Use = ConsumableEffect::UseOf(*played.Card, OwnHero());
    ConsumableCardEffects::Message::CardPlayed::Send(&played, SimpleTransaction::Create(),
                                                     SimpleTransaction::Create());
    EXPECT_TRUE(told().ends_with("there is nothing to take.")) << told();

    Tile* settlement = Match().TileManager()->TilesByType(TileType::Settlement).front();
    Player::Message::PlayCardOnTile::Send(Rival().Player(), card("TRK44"), settlement, nullptr);
    EXPECT_TRUE(told().ends_with("for 4 Gold.")) << told();
}

TEST_F(NoticesTest, WhatKillsLongAfterItWasPlayedIsNamed) {
    Creature& victim = *Rival().Creature();
    PlayedCardData fever;
    fever.Card = Match().DeckManager()->CreateTemporaryCard(GameDatabaseAssetId("MAG03"),
                                                            Match().GenerateSyncInstanceId());
    fever.SourceBaseCreature = &OwnHero();
    Pass(10);
    victim.AddStatusEffect(*fever.Card->Effects().front().StatusEffectConfig, &fever);
    victim.CreatureStats()->SetStat(CreatureStatsType::Health, 1);
    victim.BaseCreatureStatusEffectManager()->OnTurnStart();
    Pass(1);
    const auto cards = Comms();
    EXPECT_TRUE(std::ranges::any_of(cards, [](const CommEntryController* card) {
        return card->MessageLabel && card->MessageLabel->Text() == "Slow Fever";
    }));
}

TEST_F(NoticesTest, ADeathByPoisonAndThePriceOfSelfDefenceAreExplained) {
    const auto isRead = [](std::string_view words) {
        return std::ranges::any_of(Vantle::World::FindAll<UILabel>(), [words](const UILabel* label) {
            return label->Text().find(words) != std::string::npos;
        });
    };
    Pass(10);
    CreatureStats& stats = *Rival().Creature()->CreatureStats();
    stats.ChangeStatRelative(CreatureStatsType::Health, -stats.Health(),
                             {.HealthSource = CreatureHealthChangeSource::Poison});
    EXPECT_TRUE(RunUntil([&] { return isRead("Died of poison"); }, 5));

    const auto payForGuard = [] {
        OwnHero().CreatureStats()->SetStat(CreatureStatsType::Prestige, 2);
        CreatureStats& guard = *Match().KingsGuards().front()->CreatureStats();
        guard.ChangeStatRelative(
            CreatureStatsType::Health, -guard.Health(),
            {.HealthSource = CreatureHealthChangeSource::Card, .Effecter = OwnHero().CreatureStats()});
        Pass(1);
    };
    payForGuard();
    EXPECT_FALSE(isRead("old law protects"));
    Gate().CompleteTurn(false);
    ASSERT_TRUE(RunUntil([] { return !Match().LocalPlayer()->IsOnTurn(); }, 10));
    payForGuard();
    EXPECT_TRUE(isRead("old law protects"));
}

TEST_F(NoticesTest, AFallNamesWhatItGivesToACorruptedKiller) {
    const FallNotice& notice = *Vantle::World::Find<FallNotice>();
    King& king = *Match().King();
    for (const int rot : {0, 5}) {
        king.CreatureStats()->SetStat(CreatureStatsType::Rot, rot);
        king.CreatureStats()->SetStat(CreatureStatsType::Health, 3);
        OwnHero().CreatureStats()->SetBaseKiller(&king);
        OwnHero().CreatureStats()->SetHealthChangeSource(CreatureHealthChangeSource::Combat);
        bool isOver = false;
        OwnHero().BeginDeath(
            true, [&] { isOver = true; }, CreatureHealthChangeSource::None);
        ASSERT_TRUE(RunUntil([&] { return isOver; }, 20));
        EXPECT_EQ(notice.Cause->Text(), "The King brought you down.");
        EXPECT_EQ(notice.Loss->Text(), rot ? "The King is Corrupted, and heals 1 Health by your death." : "");
        EXPECT_EQ(king.CreatureStats()->Health(), rot ? 4 : 3);
    }
}

TEST_F(NoticesTest, AFallByACardOrAPerilNamesIt) {
    const FallNotice& notice = *Vantle::World::Find<FallNotice>();
    CreatureStats& stats = *OwnHero().CreatureStats();
    stats.SetBaseKiller(Match().King());
    stats.SetKillingCard(Match().DeckManager()->CreateTemporaryCard(GameDatabaseAssetId("ITM19"),
                                                                    Match().GenerateSyncInstanceId()));
    for (const auto& [source, cause] :
         {std::pair{CreatureHealthChangeSource::Card, "The King brought you down with Small Anchor."},
          {CreatureHealthChangeSource::Peril, "A peril brought you down: Small Anchor."}}) {
        stats.SetHealthChangeSource(source);
        bool isOver = false;
        OwnHero().BeginDeath(
            true, [&] { isOver = true; }, source);
        ASSERT_TRUE(RunUntil([&] { return isOver; }, 20));
        EXPECT_EQ(notice.Cause->Text(), cause);
    }
}

// A fight settles its price before its dead begin to fall.
TEST_F(NoticesTest, AFallInAFightTellsWhetherTheOtherFellTooAndWhatBothCost) {
    const FallNotice& notice = *Vantle::World::Find<FallNotice>();
    CreatureStats& stats = *OwnHero().CreatureStats();
    Creature& rival = *Match().Players().back()->Creature();
    const std::string name = NameInSentence(rival);
    stats.SetStat(CreatureStatsType::Prestige, 5);
    for (const bool isKillerDead : {false, true}) {
        stats.SetStat(CreatureStatsType::Health, 0,
                      {.HealthSource = CreatureHealthChangeSource::Combat,
                       .Effecter = rival.CreatureStats(),
                       .TriggersDeath = false});
        if (isKillerDead) {
            rival.CreatureStats()->SetStat(CreatureStatsType::Health, 0, {.TriggersDeath = false});
            rival.CreatureStats()->Toll.KillersPrestige = -1;
        }
        OwnHero().ProcessSelfDeathEffects();
        bool isOver = false;
        OwnHero().BeginDeath(
            false, [&] { isOver = true; }, CreatureHealthChangeSource::None);
        ASSERT_TRUE(RunUntil([&] { return isOver; }, 20));
        EXPECT_EQ(notice.Cause->Text(),
                  name + (isKillerDead ? " and you brought each other down." : " brought you down."));
        EXPECT_EQ(notice.Loss->Text(), isKillerDead ? "You lose 2 Prestige." : "You lose 1 Prestige.");
    }
}

TEST_F(NoticesTest, WhoeverFallsWithTheKingIsNotToldThatHeWakesAtHome) {
    const auto& notice = *Vantle::World::Find<FallNotice>()->SceneObject().Component<Vantle::UIPanel>();
    for (const bool isKingDead : {false, true}) {
        if (isKingDead)
            Match().King()->CreatureStats()->SetStat(CreatureStatsType::Health, 0, {.TriggersDeath = false});
        bool isOver = false, isTold = false;
        OwnHero().BeginDeath(
            false, [&] { isOver = true; }, CreatureHealthChangeSource::None);
        ASSERT_TRUE(RunUntil(
            [&] {
                isTold |= notice.Alpha() > 0;
                return isOver;
            },
            20));
        EXPECT_NE(isTold, isKingDead);
        Pass(5);
    }
}

TEST_F(NoticesTest, TheDawnSummaryHoldsTheRulesWhileItIsRead) {
    PrestigeLeader& summary = *Vantle::World::Find<PrestigeLeader>();
    summary.FirstMatchAppearanceTime = 0;
    summary.ShowDawnSummary(SimpleTransaction::Create([this] { ++completions; }));
    Pass(1.5f);
    EXPECT_EQ(completions, 0);
    EXPECT_EQ(summary.PanelBackgroundSprite->Alpha(), 1);
    Pass(4);
    EXPECT_EQ(completions, 1);
    EXPECT_EQ(summary.PanelBackgroundSprite->Alpha(), 0);
}

TEST_F(NoticesTest, WhyAStepIsRefusedIsSaidOnlyInTheTurnInWhichItWasTried) {
    Vantle::Prefab("hud/notices/OverTheBoard").Instantiate();
    const auto& refusal = *Vantle::World::Find<UIStepRefusal>();
    PlayerInput::Message::InvalidMove::Send(Match().TileManager()->GetTile(Pos::KingPos));
    Pass(.5f);
    EXPECT_TRUE(refusal.Caption->IsVisible());
    Match().LocalPlayer()->SetTurnState(TurnState::OffTurn);
    Frames(2);
    EXPECT_FALSE(refusal.Caption->IsVisible());
    Match().LocalPlayer()->SetTurnState(TurnState::TakingTurn);
}

TEST_F(NoticesTest, DawnTellsWhatHasChangedUntilAPress) {
    PrestigeLeader& summary = *Vantle::World::Find<PrestigeLeader>();
    const auto news = [&] {
        std::vector<std::string> texts;
        for (const DawnNews* part : summary.SceneObject().ComponentsBelow<DawnNews>())
            if (part->SceneObject().ActiveInHierarchy())
                texts.push_back(part->ChangeLabel ? part->ChangeLabel->Text() : "fallen");
        return texts;
    };
    Frames();
    OwnHero().CreatureStats()->ChangeStatRelative(CreatureStatsType::Prestige, 2, {});
    ++Match().LocalPlayer()->GameplayRecord()->NumberOfDeaths;
    Match().King()->CreatureStats()->ChangeStatRelative(CreatureStatsType::Health, -3, {});
    // Where nothing else takes the press.
    Vantle::Input::Post(Vantle::InputEvents::MouseMoved{{640, 300}});
    for (const auto& expected :
         {std::vector<std::string>{"-3", "fallen", "+2"}, std::vector<std::string>{}}) {
        completions = 0;
        summary.ShowDawnSummary(SimpleTransaction::Create([this] { ++completions; }));
        Pass(1.5f);
        EXPECT_EQ(news(), expected);
        EXPECT_EQ(summary.KingHealthReason->Text(),
                  expected.empty() ? VantleCommon::StringTable::Text("PRESTIGELEADER_KING_HEALTH")
                                   : VantleCommon::StringTable::Text("PRESTIGELEADER_KING_WOUNDS", 3));
        // The second half of a double click changes nothing.
        for (const bool isDown : {true, false, true, false}) {
            Vantle::Input::Post(Vantle::InputEvents::MouseButtonChanged{Vantle::MouseButton::Left, isDown});
            Vantle::FrameLoop::Update();
            Pass(.1f);
        }
        Pass(.5f);
        EXPECT_EQ(completions, 1) << expected.size();
        EXPECT_EQ(summary.SceneObject().Component<Vantle::UIPanel>()->Alpha(), 1);
    }
    Match().King()->CreatureStats()->SetStat(CreatureStatsType::Rot, 1);
    Match().King()->CreatureStats()->ChangeStatRelative(CreatureStatsType::Health, -1, {});
    summary.ShowDawnSummary(SimpleTransaction::Create());
    EXPECT_EQ(summary.KingHealthReason->Text(), VantleCommon::StringTable::Text("PRESTIGELEADER_KING_HEALTH"))
        << "what the Rot takes is no wound";
    Vantle::Input::Post(Vantle::InputEvents::MouseMoved{{0, 0}});
    Vantle::FrameLoop::Update();
}

TEST_F(NoticesTest, TheLayoutSwitchesOnOnlyWhatAsksForIt) {
    Vantle::RegisterTemplateText("tests/Layout",
                                 R"({"SceneLayoutManager": {"Objects": ["On", "Off"]}, "Children": {
        "On": {"Active": false, "SceneLayoutObject": {}},
        "Off": {"Active": false, "SceneLayoutObject": {"SetActiveOnSceneLoad": false}}}})");
    const auto& objects =
        Vantle::Prefab("tests/Layout").Instantiate()->Component<SceneLayoutManager>()->Objects;
    EXPECT_TRUE(objects[0]->SceneObject().ActiveSelf());
    EXPECT_FALSE(objects[1]->SceneObject().ActiveSelf());
}

TEST_F(NoticesTest, SmallHelpersCullHideAndPlace) {
    Vantle::RegisterTemplateText("tests/Helpers", R"({"Children": {
        "Culler": {"ScrollViewCuller": {}, "UIHideButton": {"TargetMenuObject": "../Menu"}},
        "Menu": {"UIShowHideTween": {"StartVisible": true}},
        "Model": {"Position": [0, 5, 0], "ScreenPositoner": {"Padding": [20, -10]}},
        "List": {"From": "kit/ScrollView", "Children": {"View/Content/Line": {"From": "kit/Text", "PhysicsCollider": {}}}}}})");
    const UIPanelManager all(Vantle::Prefab("tests/Helpers").Instantiate());
    const Vantle::Camera& camera = *Vantle::Camera::Main();
    const Vantle::Vector3 corner =
        camera.WorldToScreenPoint(all.GetChild("Model").SceneObject()->Transform().Position());
    EXPECT_NEAR(corner.x, 20, 0.5f);
    EXPECT_NEAR(corner.y, camera.ViewportToScreenPoint({0, 1, 0}).y - 10, 0.5f);

    Vantle::SceneObject& culler = *all.GetChild("Culler").SceneObject();
    const UIPanelManager line = all.GetChild("List/View/Content/Line");
    Vantle::Collision meeting;
    meeting.Other = line.Widget<Vantle::PhysicsCollider>();
    for (const bool isInside : {false, true}) {
        culler.Notify(isInside ? "OnTriggerEnter" : "OnTriggerExit", Vantle::Reach::Own, meeting);
        EXPECT_EQ(line.Widget<UILabel>()->Enabled(), isInside);
    }

    Frames();
    culler.Notify("OnClick", Vantle::Reach::Own);
    Pass(1);
    EXPECT_FALSE(all.GetChild("Menu").Widget<UIShowHideTween>()->IsVisible);
}

TEST_F(NoticesTest, TheSummaryShowsWhileTabIsHeld) {
    const PrestigeLeader& summary = *Vantle::World::Find<PrestigeLeader>();
    for (const bool isDown : {true, false}) {
        Vantle::Input::Post(Vantle::InputEvents::KeyChanged{Vantle::Key::Tab, isDown});
        for (int frame = 0; frame < 3; ++frame) Vantle::FrameLoop::Update();
        EXPECT_EQ(summary.PanelBackgroundSprite->Alpha(), isDown);
    }
}

}  // namespace Veskaran::QuorvelVantle
