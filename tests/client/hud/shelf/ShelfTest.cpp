#include "assets/BuffAssets.h"
#include "assets/CardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/board/camera/CameraManager.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/counters/UICounter.h"
#include "client/hud/cards/drops/UICardSlot.h"
#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/hud/cards/states/PassiveCardStates.h"
#include "client/hud/notices/turn/TurnOrder.h"
#include "client/hud/notices/turn/UITurnTakerPortrait.h"
#include "client/hud/notices/widgets/StatChangeEffects.h"
#include "client/hud/overlay/OverlayUI.h"
#include "client/hud/quests/UIKingsDecPrestigeLeaderPanel.h"
#include "client/hud/shelf/Buffs.h"
#include "client/hud/shelf/HeroShelfController.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/hud/shelf/MatchButtons.h"
#include "client/hud/shelf/ShelfCharacterPanel.h"
#include "client/hud/shelf/UIChat.h"
#include "client/hud/shelf/UIHeartDisplayPanel.h"
#include "client/hud/shelf/UILocalPlayerCreatureStats.h"
#include "client/hud/shelf/UINextTurnButton.h"
#include "client/hud/shelf/UIPactNotification.h"
#include "client/match/CostlyStrike.h"
#include "client/match/PauseManager.h"
#include "client/session/economy/VictoryServices.h"
#include "client/ui/UILabel.h"
#include "client/ui/UIShowHideTween.h"
#include "client/ui/menus/PromptPanel.h"
#include "client/ui/tooltips/ToolTip.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "common/core/Random.h"
#include "data/GameDatabase.h"
#include "engine/cards/Card.h"
#include "engine/cards/DeckManager.h"
#include "engine/cards/PlayedCardData.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/core/Game.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/pacts/HeroPactManager.h"
#include "engine/effects/pacts/PactEffect.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclarationManager.h"
#include "engine/quests/QuestManager.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "localisation/StringTable.h"
#include "net/PlayerChat.h"
#include "stage/input/Input.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/events/PickCollider.h"
#include "stage/window/FrameLoop.h"
#include "tests/client/match/PlayedMatch.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// A platform that has a page about each player.
class PlayerPages : public Vantle::SceneBehaviour, public VictoryServices {
public:
    std::vector<const Player*> Shown;

    std::string PlayerOverlayString() const override { return "Profile"; }
    void ShowPlayerOverlay(const Player& player) override { Shown.push_back(&player); }
};

class ShelfTest : public PlayedMatch {
protected:
    using enum HeroShelfOpenType;
    using Page = HeroShelfInfoPanel;

    ShelfTest()
        : PlayedMatch(R"("Cards": {"From": "cards/Cards"}, "Hero": {"From": "hud/shelf/OwnHero"},
        "Turn": {"From": "hud/shelf/TurnCorner"}, "Shelf": {"From": "hud/shelf/Shelf"}, "Chat": {"From": "hud/shelf/Chat"})") {
        Seconds(3);
        _messageRegister.Add<PlayerChat::Message::ChatMessageReceived>(this, &ShelfTest::OnChat);
    }

    static HeroShelfController& Shelf() { return *HeroShelfController::Instance(); }
    void OnChat(PlayerId, ChatMessage message, PlayerId) { _heard.push_back(message); }

    std::vector<ChatMessage> _heard;
    Common::MessageRegister _messageRegister;
};

TEST_F(ShelfTest, ClosesByItselfOnlyWhileNobodyHasTakenItOver) {
    Shelf().Open(Auto, Page::Inventory);
    Seconds(1);
    EXPECT_FALSE(Shelf().IsOpen());

    Shelf().Open(Auto, Page::Inventory);
    Shelf().OnShelfPressedOrDragged();
    Seconds(1);
    EXPECT_TRUE(Shelf().IsOpen());
    EXPECT_FALSE(Root().InFocus());
    Shelf().SetShelfEnabled(false);
    EXPECT_FALSE(Shelf().IsOpen());
    EXPECT_TRUE(Root().InFocus());
}

TEST_F(ShelfTest, DoesntStayOpenForACardThatIsRefused) {
    UICardController& card = *UILocalPlayerHandController::Find()->CardControllers().front();
    Shelf().OpenForDraggedCard();
    Shelf().CardWaitingToEquip = &card;
    CardWaitForMessageState::Request(card, [] {});
    Seconds(1);
    EXPECT_TRUE(Shelf().IsOpen());
    Match().LocalPlayer()->EquipCardFailed(card.Card());
    Seconds(1);
    EXPECT_FALSE(Shelf().IsOpen());
}

TEST_F(ShelfTest, ASlotIsTakenFromTheDropOnUnlessTheRulesRefuseTheItem) {
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::Gold, 9);
    Card* sword = Match().DeckManager()->CreateTemporaryCard(GameDatabaseAssetId("ITM01"),
                                                             Match().GenerateSyncInstanceId());
    Match().LocalPlayer()->OnAddCard(sword, CardSource::LoadoutItem, {});
    Seconds(3);
    Shelf().OpenForDraggedCard();
    UICardSlot& slot = *Shelf().FreeSlot(CardAction::Equip);
    slot.DropItem(*UILocalPlayerHandController::Find()->GetCardController(sword));
    UICardSlot* next = Shelf().FreeSlot(CardAction::Equip);
    EXPECT_TRUE(next && next != &slot);
    Match().LocalPlayer()->EquipCardFailed(sword);
    EXPECT_EQ(Shelf().FreeSlot(CardAction::Equip), &slot);
}

TEST_F(ShelfTest, DisabledItOpensOnlyToBeWatched) {
    Shelf().SetShelfEnabled(false);
    Shelf().Open(Manual, Page::Character);
    EXPECT_FALSE(Shelf().IsOpen());
    Shelf().Open(NonInteractive, Page::Character);
    Shelf().Close();
    EXPECT_TRUE(Shelf().IsOpen());
}

TEST_F(ShelfTest, ItOffersNoWayOutWhileItIsOnlyToBeWatched) {
    const Vantle::SceneObject& close = Shelf().CloseButton->SceneObject();
    Shelf().Open(Manual, Page::Character);
    EXPECT_TRUE(close.ActiveInHierarchy());
    Shelf().Open(NonInteractive, Page::Inventory);
    EXPECT_FALSE(close.ActiveInHierarchy());
}

TEST_F(ShelfTest, NothingThatWasOpenLiesOverTheWinner) {
    std::optional<bool> plays;
    CostlyStrike::Message::Confirm::Send({OwnHero().GetTile(), nullptr, "", ""},
                                         Transaction<bool>::Create([&](bool answer) { plays = answer; }));
    Shelf().Open(Manual, Page::Character);
    Seconds(1);
    ASSERT_TRUE(Shelf().IsOpen() && !plays);
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::Prestige, 5);
    Game::Instance()->CalculateWinner();
    ASSERT_TRUE(Match().Winner());
    Game::Instance()->End();
    Seconds(1);
    EXPECT_FALSE(Shelf().IsOpen());
    EXPECT_EQ(plays, false);
}

TEST_F(ShelfTest, ItMakesWayForAFightAndReturnsUnlessTheKingHasFallen) {
    const auto isSeen = [](bool isFightShown) {
        CameraManager::Instance()->SetEncounterRenderingEnabled(isFightShown);
        Frames(2);
        return Shelf().ShowHideTween->IsVisible;
    };
    EXPECT_FALSE(isSeen(true));
    EXPECT_TRUE(isSeen(false));
    EXPECT_FALSE(isSeen(true));
    Match().King()->CreatureStats()->SetStat(CreatureStatsType::Health, 0);
    EXPECT_FALSE(isSeen(false));
}

TEST_F(ShelfTest, AnInterruptedSlideStillReports) {
    int reports = 0;
    Shelf().Open(NonInteractive, Page::Inventory, HeroShelfOpenDistance::Full, [&] { ++reports; });
    Shelf().Close([&] { ++reports; });
    Shelf().Open(Manual, Page::Character);
    Seconds(1);
    EXPECT_EQ(reports, 2);
    EXPECT_TRUE(Shelf().ShelfCharacterPanel->SceneObject().ActiveInHierarchy());
}

TEST_F(ShelfTest, TakingNoDeclarationOffTheKingEndsAllTheSame) {
    bool wasAsked = false;
    Shelf().ShelfCharacterPanel->NonInteractiveRemoveKingsDeclaration(
        nullptr, [&](KingsDecCard*) { wasAsked = true; });
    EXPECT_TRUE(Shelf().IsOpen());
    Seconds(2);
    EXPECT_TRUE(wasAsked);
    EXPECT_FALSE(Shelf().IsOpen());
    EXPECT_TRUE(Shelf().ShelfEnabled());
}

TEST_F(ShelfTest, ADeclarationThatIsNotBroughtBackIsMadeAgain) {
    const auto passUntilDeclared = [] {
        if (Gate().MayAct()) Gate().CompleteTurn(false);
        return Match().KingsDecManager()->ChosenDeclaration() != nullptr;
    };
    ASSERT_TRUE(RunUntil(passUntilDeclared, 600) && ReachOwnAction());
    ShelfCharacterPanel& sheet = *Shelf().ShelfCharacterPanel;
    for (int night = 0; night < 2; ++night) {
        bool hasCard = false;
        sheet.NonInteractiveRemoveKingsDeclaration(nullptr, [&](KingsDecCard* card) { hasCard = card; });
        Seconds(2);
        EXPECT_TRUE(hasCard);
    }
}

TEST_F(ShelfTest, ADecreeComesAndGoesWithoutTheKingsPage) {
    const auto passUntilDeclared = [] {
        if (Gate().MayAct()) Gate().CompleteTurn(false);
        return Match().KingsDecManager()->ChosenDeclaration() != nullptr;
    };
    ASSERT_TRUE(RunUntil(passUntilDeclared, 600) && ReachOwnAction());
    Vantle::Transform* interface = Shelf().Transform().Parent();
    Vantle::Prefab("hud/notices/UpperEdge").Create<Vantle::SceneBehaviour>(interface);
    auto& panel = *Vantle::Prefab("hud/quests/Declarations").Create<UIKingsDecPrestigeLeaderPanel>(interface);
    const auto opensShelf = [&](Vantle::Routine step) {
        panel.StartRoutine(std::move(step));
        return RunUntil([] { return Shelf().IsOpen(); }, 2);
    };
    EXPECT_FALSE(opensShelf(panel.RecallDeclaration()));
    EXPECT_TRUE(panel.ChosenDeclarationCard());
    EXPECT_FALSE(opensShelf(panel.PutCardAway()));
    EXPECT_TRUE(panel.CardsContainer->Children().empty());
    Shelf().SetCreature(*Match().King()->Creature());
    Shelf().Open(Manual, Page::Character);
    Seconds(1);
    const auto& decrees = Shelf().ShelfCharacterPanel->KingsDeclarationAnchor->Children();
    ASSERT_EQ(decrees.size(), 1u);
    // The decree can be pointed at, so that its keyword is explained.
    EXPECT_TRUE(decrees.front()->SceneObject().Component<Vantle::PickCollider>()->IsActiveAndEnabled());
}

TEST_F(ShelfTest, ThePlaqueOfWhoeverPlaysShowsHisActionPointsAndHisBadge) {
    Player& rival = *Match().Players()[1];
    rival.PreGameConfig().SetChosenBadge({{"BadgeAcorn"}});
    auto& plaque = *Vantle::Prefab("hud/notices/UpperEdge")
                        .Instantiate(Shelf().Transform().Parent())
                        ->ComponentBelow<UITurnTakerPortrait>();
    plaque.HandleTurnStarted(&rival);
    Seconds(1);
    EXPECT_EQ(plaque.ActionPointsValueLabel->Text(),
              std::to_string(rival.Creature()->CreatureStats()->ActionPoints()));
    EXPECT_EQ(plaque.BadgeSprite->Sprite(), "badges/acorn");
}

TEST_F(ShelfTest, ThePennantOfAHiddenRivalSaysSo) {
    const auto& order = *Vantle::Prefab("hud/notices/UpperEdge")
                             .Instantiate(Shelf().Transform().Parent())
                             ->ComponentBelow<TurnOrder>();
    Seconds(.1f);
    const auto rivals = std::ranges::find_if(order.Pennants, [](const auto& pennant) {
        return !pennant->ShownCreature()->IsLocalNetworkPlayer();
    });
    const Vantle::SceneObject& mark = *(*rivals)->HiddenMark;
    EXPECT_FALSE(mark.ActiveSelf());
    PlayedCardData coat;
    coat.Card = Match().DeckManager()->CreateTemporaryCard(GameDatabaseAssetId("MAG10"),
                                                           Match().GenerateSyncInstanceId());
    (*rivals)->ShownCreature()->AddStatusEffect(*coat.Card->Effects().front().StatusEffectConfig, &coat);
    Seconds(.1f);
    EXPECT_TRUE(mark.ActiveSelf());
}

TEST_F(ShelfTest, OnlyAPersonsSheetLeadsToThePlatformsPage) {
    const auto press = [](Vantle::PadControl control) {
        for (const float value : {1.f, 0.f}) {
            Vantle::Input::Post(Vantle::InputEvents::PadChanged{0, control, value});
            for (int frame = 0; frame < 2; ++frame) Vantle::FrameLoop::Update();
        }
    };
    Vantle::Input::Post(Vantle::InputEvents::PadAttached{0, "Pad", Vantle::PadFamily::XboxOne});
    press(Vantle::PadControl::DPadLeft);  // takes up the gamepad
    const auto& pages = Shelf().SceneObject().AddComponent<PlayerPages>();
    Shelf().Open(Manual, Page::Character);
    for (Player* player : Match().Players()) {
        Shelf().SetCreature(*player->Creature());
        EXPECT_EQ(Shelf().ShelfCharacterPanel->OpenPlayerOverlayIndicator->ActiveSelf(),
                  player == Match().LocalPlayer());
        press(Vantle::PadControl::Back);
    }
    EXPECT_EQ(pages.Shown, std::vector<const Player*>{Match().LocalPlayer()});
    Vantle::Input::Reset();
}

TEST_F(ShelfTest, OnlyOnAPhoneThePortraitGrowsAndMakesWay) {
    const auto make = [] {
        return Vantle::Prefab("hud/shelf/OwnHero")
            .Create<Vantle::SceneBehaviour>(&Shelf().Transform())
            ->Transform()
            .FindChild("Bust");
    };
    BePlatform(Common::PlatformType::Android);
    const Vantle::Transform* onTablet = make();
    Seconds(.1f);
    const auto phone = BePhone();
    const Vantle::Transform* onPhone = make();
    Seconds(.1f);
    EXPECT_EQ(onTablet->Children().front()->LocalScale().x, 1);
    EXPECT_GT(onPhone->Children().front()->LocalScale().x, 1);

    Shelf().Open(Manual, Page::Character);
    Seconds(1);
    EXPECT_EQ(onTablet->LocalPosition().x, 0);
    EXPECT_FLOAT_EQ(onPhone->LocalPosition().x, -350);
    Shelf().Close();
    Seconds(1);
    EXPECT_FLOAT_EQ(onPhone->LocalPosition().x, 0);
}

TEST_F(ShelfTest, OnAPhoneTheTabsReturnFromTheirNudgeToTheirPlace) {
    const auto phone = BePhone();
    Vantle::RegisterTemplateText(
        "tests/Tabs", R"({"UIBounceHeroItem": {}, "MobileTransformAdapter": {"OffsetPhone": [0, -23]}})");
    const Vantle::Transform& tabs =
        Vantle::Prefab("tests/Tabs").Create<Vantle::SceneBehaviour>(&Shelf().Transform())->Transform();
    Seconds(.1f);
    Card* treasure = GameDatabase::Lookup<CardAsset>(GameDatabaseAssetId("ITM24"))->CardData();
    PlayerInput::Message::DragCardStart::Send(treasure);
    Seconds(.1f);
    EXPECT_LT(tabs.LocalPosition().x, 0);
    PlayerInput::Message::DragCardEnd::Send(treasure);
    Seconds(2);
    EXPECT_EQ(tabs.LocalPosition(), Vantle::Vector3(0, -23, 0));
}

TEST_F(ShelfTest, APawIsHollowOnlyOnceItIsSpent) {
    using Display = UIActionPointsDisplay;
    const auto shown = [](std::string Display::*sprite) {
        const Display& display = *Vantle::World::Find<Display>();
        return std::ranges::count_if(display.Paws, [&](const auto& paw) {
            return paw->SceneObject().ActiveSelf() && paw->Sprite() == display.*sprite;
        });
    };
    // In others' turns the paws are those of the next own one.
    const auto endTurn = [&](int next) {
        Gate().CompleteTurn(false);
        EXPECT_TRUE(RunUntil([] { return !Match().LocalPlayer()->IsOnTurn(); }, 20));
        Frames(2);
        EXPECT_EQ(shown(&Display::LeftSprite), next);
        EXPECT_TRUE(ReachOwnAction());
        EXPECT_EQ(shown(&Display::LeftSprite), next);
        EXPECT_EQ(shown(&Display::SpentSprite), 0);
    };
    // By day each brings an action point: one from the next turn on, the other as it starts.
    for (const int slot : {0, 1}) {
        Card* item = Match().DeckManager()->CreateTemporaryCard(
            GameDatabaseAssetId(slot == 0 ? "ITM24" : "ITM03"), Match().GenerateSyncInstanceId());
        Match().LocalPlayer()->OnAddCard(item, CardSource::LoadoutItem, {});
        Match().LocalPlayer()->EquipCard(
            item, OwnHero().PrecalculateCardEffects(item, Random::DefaultRandom()), slot);
    }
    Seconds(1);
    EXPECT_EQ(shown(&Display::LeftSprite), 3);
    EXPECT_EQ(shown(&Display::SpentSprite), 0);
    endTurn(3);
    endTurn(5);
    OwnHero().CreatureStats()->ChangeStatRelative(CreatureStatsType::ActionPoints, -1);
    Seconds(.1f);
    EXPECT_EQ(shown(&Display::SpentSprite), 1);
}

TEST_F(ShelfTest, AHideThatOutlastsTheTurnIsForgotten) {
    auto& button = *Vantle::World::Find<UINextTurnButton>();
    EXPECT_TRUE(button.IsShown());
    button.HideEndTurnButton("test", nullptr, nullptr);
    EXPECT_FALSE(button.IsShown());
    Gate().CompleteTurn(false);
    Seconds(1);
    ASSERT_TRUE(ReachOwnAction());
    EXPECT_TRUE(button.IsShown());
}

TEST_F(ShelfTest, TheEndOfTheTurnIsLitExactlyWhileItWorks) {
    const Vantle::UIButton& button =
        *Vantle::World::Find<UINextTurnButton>()->SceneObject().Component<Vantle::UIButton>();
    const auto press = [] {
        for (const bool isDown : {true, false}) {
            Vantle::Input::Post(Vantle::InputEvents::KeyChanged{Vantle::Key::Return, isDown});
            Vantle::FrameLoop::Update();
        }
    };
    EXPECT_TRUE(button.IsInteractive());
    OwnHero().StartTakingDamage();
    Vantle::FrameLoop::Update();
    EXPECT_FALSE(button.IsInteractive());
    press();
    EXPECT_TRUE(Match().LocalPlayer()->IsOnTurn());
    OwnHero().EndTakingDamage();
    Vantle::FrameLoop::Update();
    EXPECT_TRUE(button.IsInteractive());
    press();
    EXPECT_TRUE(Gate().ReadyToTakeAction) << "a double click doesn't give the turn away";
    Seconds(1);
    press();
    EXPECT_FALSE(Gate().ReadyToTakeAction);
}

TEST_F(ShelfTest, NewRumoursInterruptTheHurryOnlyForAGlance) {
    Vantle::Prefab("hud/shelf/ViewButtons").Create<Vantle::SceneBehaviour>(&Shelf().Transform());
    const auto isHurried = [](float after) {
        Seconds(after);
        return Controller().OffTurnGameplayTimeScaleSpedUp();
    };
    const auto offerRumours = [] {
        QuestManager::Message::NewRumoursGenerated::Send(Match().LocalPlayerId());
        return !Controller().OffTurnGameplayTimeScaleSpedUp();
    };
    Controller().ToggleOffTurnGameplayTimeScaleSpeedup();
    EXPECT_TRUE(offerRumours());
    EXPECT_FALSE(isHurried(1));
    EXPECT_TRUE(isHurried(2));

    Controller().ToggleOffTurnGameplayTimeScaleSpeedup();
    EXPECT_TRUE(offerRumours());
    EXPECT_FALSE(isHurried(4)) << "nobody has asked for it";
}

TEST_F(ShelfTest, APactNamesThePartnerAndTheLentStatToBothSides) {
    Creature& partner = *Match().Players()[Match().Players()[0] == Match().LocalPlayer()]->Creature();
    const PlayedCardData play{
        .SourceBaseCreature = &OwnHero(),
        .Card = GameDatabase::Lookup<CardAsset>(GameDatabaseAssetId("TRK10"))->CardData(),
        .TargetBaseCreature = &partner,
        .StatPaidInfo = {},
        .PrecalculatedEffects = {},
        .OnCompleteTransaction = {}};
    const PactEffectOptionalData optionalData{CreatureStatsType::Wits};
    partner.Hero()->HeroPactManager()->AddPact(*play.Card->Effects().front().PactEffectConfig, &play,
                                               &optionalData);
    for (const auto& [member, other] : {std::pair{&OwnHero(), &partner}, {&partner, &OwnHero()}}) {
        const std::string text = BuffsOf(*member).back().Cards.at(0).second;
        EXPECT_NE(text.find(GetLocalizedName(*other)), std::string::npos) << text;
        EXPECT_NE(text.find(ToLocalizedString(CreatureStatsType::Wits)), std::string::npos) << text;
    }

    auto& banner =
        *Vantle::Prefab("hud/shelf/PactNotification").Create<UIPactNotification>(&Shelf().Transform());
    PactEffect* pact = Hud::PactsOf(partner).front();
    banner.AnimatePactEffectAppliedEvent(OwnHero().Hero(), partner.Hero(), pact);
    EXPECT_EQ(banner.PactLabel->Text(), GetLocalizedName(*play.Card));
    EXPECT_EQ(banner.StatChange->ActiveSelf(), !pact->StatChanges().empty());
    EXPECT_FALSE(banner.PartnerStatChange->ActiveSelf());
}

TEST_F(ShelfTest, TheReadyCheckTakesThePlaceOfAPromptAndOfItsPause) {
    OverlayUI& overlay = *OverlayUI::Instance();
    overlay.ShowPrompt("Sure?", "", "", nullptr, nullptr);
    overlay.MultiplayerShowGameReady();
    EXPECT_FALSE(PromptPanel::Instance()->IsShowing());
    EXPECT_EQ(PauseManager::Instance()->PauseRefCount(), 1);
    overlay.MultiplayerHideGameReady();
    EXPECT_FALSE(PauseManager::Instance()->Paused());
}

TEST_F(ShelfTest, TheHeartsOfAnOpenToolTipFollowTheHealth) {
    auto& portrait = *Vantle::World::FindByName("Hero")
                          ->Transform()
                          .FindChild("Bust/Portrait")
                          ->SceneObject()
                          .Component<ToolTipController>();
    portrait.UpdateToolTip(Vantle::Prefab("hud/tooltips/Hero"), "Hero", "");
    portrait.Show();
    const auto fullHearts = [] {
        Frames(2);
        return std::ranges::count_if(
            ToolTipController::CurrentToolTip()->SceneObject().ComponentsBelow<UIHeartElement>(),
            &UIHeartElement::IsFull);
    };
    const int health = OwnHero().CreatureStats()->Health();
    EXPECT_EQ(fullHearts(), health);
    OwnHero().CreatureStats()->ChangeStatRelative(CreatureStatsType::Health, -2);
    EXPECT_EQ(fullHearts(), health - 2);
}

TEST_F(ShelfTest, AGainUnderAPageIsCountedAndRisesOnceWhenThatIsGone) {
    auto& stats = *Vantle::World::Find<UILocalPlayerCreatureStats>();
    const Vantle::SceneObject& gold = stats.GetStatPanelTransform(CreatureStatsType::Gold)->SceneObject();
    auto* gain = gold.ComponentBelow<UISpotlightStatLabelTweener>();
    const auto counted = [&] {
        return std::stoi(gold.ComponentBelow<UICounter>()->SceneObject().Component<Vantle::UIText>()->Text());
    };
    const int before = counted();
    const auto add = [&](int gold) {
        OwnHero().CreatureStats()->ChangeStatRelative(CreatureStatsType::Gold, gold);
    };
    add(1);
    Frames(2);
    EXPECT_TRUE(gain->IsRunning());

    Vantle::Hold page = PauseManager::Instance()->Blur();
    Frames(2);
    EXPECT_FALSE(gain->IsRunning());
    add(2);
    Seconds(3);
    EXPECT_FALSE(gain->IsRunning());
    EXPECT_EQ(counted(), before);
    page.Release();
    Frames(2);
    EXPECT_TRUE(gain->IsRunning());
    EXPECT_EQ(gain->Label->Text(), "+3");
    Seconds(0.8f);
    EXPECT_EQ(counted(), before + 3);

    page = PauseManager::Instance()->Blur();
    Frames(2);
    page.Release();
    Frames(2);
    EXPECT_FALSE(gain->IsRunning());
}

TEST_F(ShelfTest, AGainGoesOnRisingAfterThePlayersMenuAndDoesNotBeginAgain) {
    const auto& gold = Vantle::World::Find<UILocalPlayerCreatureStats>()
                           ->GetStatPanelTransform(CreatureStatsType::Gold)
                           ->SceneObject();
    const auto* gain = gold.ComponentBelow<UISpotlightStatLabelTweener>();
    const auto rise = [&](bool isInterrupted) {
        OwnHero().CreatureStats()->ChangeStatRelative(CreatureStatsType::Gold, 3);
        Seconds(0.2f);
        if (isInterrupted) {
            OverlayUI::Instance()->OnTogglePauseMenu();
            Seconds(1);
            EXPECT_TRUE(gain->IsRunning());
            OverlayUI::Instance()->OnTogglePauseMenu();
        }
        int frames = 0;
        for (; gain->IsRunning() && frames < 600; ++frames) Frames();
        return frames;
    };
    const int whole = rise(false);
    EXPECT_NEAR(rise(true), whole, 3);
}

TEST_F(ShelfTest, ARisingBountyReplacesItsBuff) {
    const auto has = [](BountyLevel level) {
        return std::ranges::count(BuffsOf(OwnHero()), GetBountyLevelBuffAsset(level), &Buff::Asset);
    };
    OwnHero().Hero()->ApplyBounty();
    EXPECT_EQ(has(BountyLevel::Wanted), 1);
    OwnHero().Hero()->IntensifyBounty();
    EXPECT_EQ(has(BountyLevel::Wanted), 0);
    EXPECT_EQ(has(BountyLevel::Fugitive), 1);
}

TEST_F(ShelfTest, ChatPausesAfterEachPhrase) {
    UIChat& chat = *UIChat::Instance();
    const auto press = [&](ChatMessage message) {
        for (UIChatItem* item : chat.BaseMenu->ComponentsBelow<UIChatItem>())
            if (item->ChatMessage == message) chat.OnChatItemPressed(*item);
    };
    for (ChatMessage message :
         {ChatMessage::Threaten, ChatMessage::Exclaim, ChatMessage::Laugh, ChatMessage::Oops})
        press(message);
    Seconds(3.1f);
    press(ChatMessage::Sorry);
    EXPECT_EQ(_heard, (std::vector{ChatMessage::Laugh, ChatMessage::Sorry}));
}

TEST_F(ShelfTest, ChatDropsWhatAPeerMayNotSay) {
    using enum PlayerId;
    PlayerChat::OnPlayerChatMessage(Player2, Player3, ChatMessage::Laugh, Invalid);
    PlayerChat::OnPlayerChatMessage(Player2, Player2, ChatMessage(99), Invalid);
    PlayerChat::OnPlayerChatMessage(Player2, Player2, ChatMessage::GoFor, PlayerId(9));
    PlayerChat::OnPlayerChatMessage(Player2, Player2, ChatMessage::Truce, Player1);
    EXPECT_EQ(_heard, std::vector{ChatMessage::Truce});
}

TEST_F(ShelfTest, TheHeroesHaveWordsForEveryPhrase) {
    const auto& texts = *VantleCommon::StringTable::Instance();
    for (const Player* player : Match().Players()) {
        const CreatureConfig& hero = *player->Creature()->CreatureConfig();
        for (int value = 1; value <= int(ChatMessage::ExclaimBoast); ++value) {
            const auto message = ChatMessage(value);
            const std::string key = ChatMessageCenter::GetLongStringTableId(message, hero, &hero);
            EXPECT_TRUE(texts.HasText(ChatMessageCenter::GetShortStringTableId(message)));
            EXPECT_EQ(texts.HasText(key), message != ChatMessage::Exclaim) << key;
            EXPECT_EQ(key.find("REFLEXIVE") != std::string::npos, ChatMessageCenter::NeedsTarget(message));
        }
    }
}

}  // namespace

}  // namespace Veskaran::QuorvelVantle
