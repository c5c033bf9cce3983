#include "client/ui/tooltips/ToolTip.h"

#include "assets/BuffAssets.h"
#include "assets/CardAssets.h"
#include "client/board/camera/MapCameraController.h"
#include "client/hud/tooltips/CardPopupURLController.h"
#include "client/hud/tooltips/KingsDecCard.h"
#include "client/hud/tooltips/TileToolTip.h"
#include "client/hud/tooltips/ToolTipURLController.h"
#include "client/hud/tooltips/WorldToolTips.h"
#include "client/ui/UILabel.h"
#include "client/ui/UIPanelManager.h"
#include "data/GameDatabase.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/effects/kinds/Bounty.h"
#include "localisation/GameLocalization.h"
#include "localisation/StringTable.h"
#include "stage/input/Input.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UIWidget.h"
#include "stage/ui/events/UIEventListener.h"
#include "stage/ui/layout/UITable.h"
#include "stage/window/FrameLoop.h"
#include "tests/client/match/PlayedMatch.h"

namespace Veskaran::QuorvelVantle {
namespace {

TEST(LinksTest, OnlyTagsThatCloseAsTheyOpenBecomeLinks) {
    const std::pair<const char*, const char*> cases[] = {
        {"A <tooltip_Peril>trap</tooltip_Peril>.", R"(A [url="tooltip://Peril"][u]trap[/u][/url].)"},
        {"< specialstatus_stealth >x</ specialstatus_stealth>",
         R"([url="specialstatustooltip://Stealth"][u]x[/u][/url])"},
        {"<specialstatus_sleepy>x</specialstatus_sleepy>", "x"},
        {"<tooltip_a>x</tooltip_b> <hero> <", "<tooltip_a>x</tooltip_b> <hero> <"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(Links::ExpandTags(text), expected);
    EXPECT_EQ(Links::StripTags("<tooltip_a>x</tooltip_a> <specialstatus_b>y</specialstatus_b>"), "x y");
}

class ToolTipTest : public RunningGame {
protected:
    ToolTipTest() {
        StartProgram();
        Vantle::RegisterTemplateText("tests/ToolTips", R"({"From": "kit/Root", "Children": {
            "Gold": {"ToolTipController": {"ToolTip": "statgold"}},
            "Rot": {"ToolTipController": {"ToolTip": "statrot"}},
            "Sign": {"UIWidget": {"Size": [90, 30]}, "ToolTipController": {"ToolTip": "statgold", "Anchor": "."}},
            "Words": {"From": "hud/tooltips/Links"},
            "Card": {"From": "hud/tooltips/KingsDecCard"}}})");
        _root = Vantle::Prefab("tests/ToolTips").Instantiate();
    }
    template <class T = ToolTipController>
    T& The(std::string_view name) const {
        return *_root->Transform().FindChild(name)->SceneObject().Component<T>();
    }
    // Of all panels that exist after this frame.
    static std::string Headings() {
        Frames();
        std::string headings;
        for (const auto* panel : Vantle::World::FindAll<GenericToolTip>())
            headings += panel->HeadingLabel->Text();
        return headings;
    }

    Vantle::SceneObject* _root = nullptr;
};

TEST_F(ToolTipTest, OneIsShownAtATimeAndGoesWithItsOwner) {
    The("Gold").Show();
    The("Rot").Show();
    The("Gold").Hide();
    EXPECT_EQ(Headings(), "Rot");

    Vantle::World::Destroy(The("Rot").SceneObject());
    Frames();
    EXPECT_EQ(Headings(), "");
    The("Gold").Show();
    EXPECT_EQ(Headings(), "Gold");
}

TEST_F(ToolTipTest, ItOpensTowardsTheMiddleFromEveryCorner) {
    The("Gold").Show();
    ToolTip& panel = *ToolTipController::CurrentToolTip();
    const Vantle::Vector2 edge = Vantle::UIRoot::VisibleSize() / 2;
    for (const Vantle::Vector2 corner : {Vantle::Vector2(0, 0), {0, 1}, {1, 0}, {1, 1}}) {
        panel.OpenAt(corner);
        for (const Vantle::Vector3& point : panel.BackgroundSprite->WorldCorners())
            EXPECT_TRUE(std::abs(point.x) < edge.x && std::abs(point.y) < edge.y) << corner.x << corner.y;
    }
}

TEST_F(ToolTipTest, ItLeavesItsAnchorFreeInEveryCorner) {
    constexpr float Scale = 1.5f;  // a card is enlarged to be read, and its tooltips aren't
    auto& anchor = The<Vantle::UIWidget>("Sign");
    anchor.Transform().SetLocalScale(Vantle::Vector3::One * Scale);
    const Vantle::Vector2 reach = (Vantle::UIRoot::VisibleSize() - anchor.Size() * Scale) / 2;
    for (const bool atSide : {false, true})
        for (const Vantle::Vector2 corner : {Vantle::Vector2(-1, -1), {-1, 1}, {1, -1}, {1, 1}}) {
            anchor.Transform().SetLocalPosition(reach.Scaled(corner).AddZ(0));
            The("Sign").StandsAtSide = atSide;
            The("Sign").Show();
            const auto panel = ToolTipController::CurrentToolTip()->BackgroundSprite->WorldCorners();
            const auto sign = anchor.WorldCorners();
            EXPECT_NEAR(panel[2].x - panel[0].x,
                        ToolTipController::CurrentToolTip()->BackgroundSprite->Width(), .1f);
            // Clear of the sign along one axis, flush with its outer edge along the other.
            const auto isPlaced = [&](float Vantle::Vector3::*axis, bool isHigh, bool isClear) {
                const float low = panel[0].*axis, high = panel[2].*axis;
                if (isClear) return isHigh ? high <= sign[0].*axis : low >= sign[2].*axis;
                return std::abs(isHigh ? high - sign[2].*axis : low - sign[0].*axis) <= 1;
            };
            EXPECT_TRUE(isPlaced(&Vantle::Vector3::x, corner.x > 0, atSide))
                << corner.x << corner.y << atSide;
            EXPECT_TRUE(isPlaced(&Vantle::Vector3::y, corner.y > 0, !atSide))
                << corner.x << corner.y << atSide;
            The("Sign").Hide();
        }
}

TEST_F(ToolTipTest, AControllerAnswersOnlyKnownIdsOfItsOwnScheme) {
    auto& plain = The<ToolTipURLController>("Words");
    The<UILabel>("Words").SetText(Links::Make(Links::HeroScheme, "statgold", "he") +
                                  Links::Make(Links::ToolTipScheme, "StatRot", "it"));
    EXPECT_FALSE(plain.ExecuteUrl());
    plain.ExecuteUrl("tooltip://nonsense");
    EXPECT_EQ(ToolTipController::CurrentToolTip(), nullptr);

    plain.ShowDefaultURL();
    EXPECT_EQ(Headings(), "Rot");
}

TEST_F(ToolTipTest, OnATouchScreenAPopUpLiesOnABackdropThatClosesIt) {
    BePlatform(Common::PlatformType::Android);
    auto& popUp = The<CardPopupURLController>("Words");
    UIPanelManager(_root).SetLabelText("Words", Links::Make(Links::CardScheme, "ITM01", "it"));
    popUp.ShowDefaultURL();
    Frames();
    Vantle::SceneObject* backdrop = UIPanelManager(_root).GetChild("Backdrop").SceneObject();
    ASSERT_TRUE(popUp.Card() && backdrop);
    Vantle::UIEventListener::Of(*backdrop).Clicked.Raise(backdrop);
    Frames();
    EXPECT_FALSE(popUp.Card() || _root->Transform().FindChild("Backdrop"));
}

TEST_F(ToolTipTest, ACardThatPopsUpExplainsItsOwnWords) {
    auto& popUp = The<CardPopupURLController>("Words");
    const auto explained = [&popUp](std::string_view card) {
        UIPanelManager(&popUp.SceneObject())
            .Widget<UILabel>()
            ->SetText(Links::Make(Links::CardScheme, card, "it"));
        popUp.ShowDefaultURL();
        Frames();
        std::string terms;
        for (const auto* table : popUp.Card()->ComponentsBelow<Vantle::UITable>())
            if (const auto* heading = table->Transform().FindChild("Heading"))
                terms += heading->SceneObject().Component<UILabel>()->Text();
        popUp.Hide();
        return terms;
    };
    EXPECT_EQ(explained("ITM45"), "Exploding");
    EXPECT_EQ(explained("ITM28"), "");
}

TEST_F(ToolTipTest, EveryLinkOfACardLeadsSomewhere) {
    using namespace QuorvelEngine;
    const auto check = [](std::string_view name, std::string_view) {
        EXPECT_TRUE(GameDatabase::Lookup<ToolTipAsset>(GameDatabaseAssetId(name))) << name;
        return std::string();
    };
    for (const CardAsset* card : GameDatabase::Instance()->GetAssets<CardAsset>())
        GameLocalization::ReplaceLinkTags(VantleCommon::StringTable::Instance()->GetText(card->Description),
                                          "tooltip", check);
}

TEST_F(ToolTipTest, ASealedDeclarationHoldsItsTransactionUntilItHasMovedOrIsAborted) {
    auto& card = The<KingsDecCard>("Card");
    for (const bool aborts : {false, true}) {
        const auto transaction = QuorvelEngine::SimpleTransaction::Create();
        card.Appear();
        card.SetChosenPosition({100, 0, 0});
        card.SelectCard(transaction);
        Seconds(card.SelectMoveDelay);
        EXPECT_FALSE(transaction->Completed());
        aborts ? card.AbortAndDisappear() : Seconds(1);
        EXPECT_TRUE(transaction->Completed());
        EXPECT_FLOAT_EQ(card.Transform().LocalPosition().x, aborts ? 0 : 100);
    }
}

TEST_F(ToolTipTest, ASettlementsBonusTakesThePlaceOfItsUsualText) {
    const TileFacts facts{.Type = QuorvelEngine::TileType::Settlement,
                          .GrantsBonusIncome = true,
                          .IsFortified = true,
                          .SpawnTag = QuorvelEngine::SecretEncounterSpawnTag::ShadowRecruiter};
    EXPECT_EQ(facts.EffectText(),
              "Belongs to whoever entered last, and pays Gold and Prestige at each dawn.\n"
              "Fortified: costs 2 action points. Whoever is attacked here has 1 more Shield.\n\nFrom the "
              "next dawn or dusk, a recruiter waits here.");
    EXPECT_TRUE((TileFacts{.Type = QuorvelEngine::TileType::Settlement, .IsTerrorised = true})
                    .EffectText()
                    .ends_with("Walk in to free it and earn 1 Prestige."));
    EXPECT_EQ((TileFacts{.Type = QuorvelEngine::TileType::Plains, .IsClosed = true}).EffectText(),
              "A hedge keeps everybody out until the next dawn or dusk.");
    EXPECT_EQ((TileFacts{.Type = QuorvelEngine::TileType::Plains, .Fog = "Sour."}).EffectText(), "Sour.");
}

class WorldToolTipTest : public PlayedMatch {
protected:
    WorldToolTipTest() : PlayedMatch(R"("Creatures": {"From": "creatures/Creatures", "Layer": "Default"})") {}
    ~WorldToolTipTest() override { Vantle::Input::Reset(); }

    template <class Event>
    static void Post(const Event& event) {
        Vantle::Input::Post(event);
        Vantle::FrameLoop::Update();
    }
};

TEST_F(WorldToolTipTest, TheBadgeThatAGamepadHasPointedAtGoesWhenTheMouseIsTakenUp) {
    using namespace Vantle::InputEvents;
    const auto isOther = [](const QuorvelEngine::Player* player) { return player != Match().LocalPlayer(); };
    QuorvelEngine::Creature& rival = *(*std::ranges::find_if(Match().Players(), isOther))->Creature();
    rival.Hero()->Bounty()->SetLevel(QuorvelEngine::BountyLevel::Wanted);
    Post(PadAttached{0, "Pad", Vantle::PadFamily::XboxOne});
    for (const float value : {1.f, 0.f}) Post(PadChanged{0, Vantle::PadControl::LeftTrigger, value});
    MapCameraController::Instance()->SetCameraState(CameraState::None);
    Gate().SetSelectedTilePos(rival.MapPos());
    Frames(2);
    ASSERT_TRUE(Vantle::World::Find<HeroWorldTooltip>());

    for (const float place : {9.f, 99.f}) Post(MouseMoved{{place, place}});
    Seconds(.5f);
    EXPECT_FALSE(Vantle::World::Find<HeroWorldTooltip>());
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
