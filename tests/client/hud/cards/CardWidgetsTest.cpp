/*
 * Checks how cards are written, animated, fanned out and counted. The tests of text and frames
 * call static functions with plain values and need no program. The others start one, put
 * components on bare objects or load a prefab, and let simulated time pass before they read
 * positions and labels.
 */
#include <gtest/gtest.h>

#include "assets/CardAssets.h"
#include "client/hud/cards/CardFace.h"
#include "client/hud/cards/CardPicture.h"
#include "client/hud/cards/CardText.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/UIDismissToMapButton.h"
#include "client/hud/cards/counters/UICounter.h"
#include "client/hud/cards/hand/UIFanElement.h"
#include "client/hud/cards/hand/UIFanLayout.h"
#include "client/ui/UILabel.h"
#include "common/core/Platform.h"
#include "stage/ui/UIPanel.h"
#include "stage/window/Screen.h"
#include "tests/client/hub/RunningGame.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
namespace {

TEST(CardText, AmountsAreBoldWithWhatTheyCount) {
    // The number is tied to the next word by a no-break space, and the bold part ends before the
    // full stop. Where nothing countable follows, as in "2 by night", the number alone is bold.
    // Tags stay whole inside the bold part.
    const std::pair<const char*, const char*> cases[] = {
        {"1 damage.", "[b]1\u00A0damage[/b]."},
        {"1 locked Sword in fights.", "[b]1\u00A0locked Sword[/b] in fights."},
        {"2 by night, or 3.", "[b]2[/b] by night, or [b]3[/b]."},
        {"Gain 2 <tooltip_rot>Rot</tooltip_rot>. Then rest.",
         "Gain [b]2\u00A0<tooltip_rot>Rot</tooltip_rot>[/b]. Then rest."},
        {"", ""}};
    for (const auto& [text, bold] : cases) EXPECT_EQ(CardText::WithBoldAmounts(text), bold);
}

TEST(CardText, DropCapIsAWholeCharacterAndAuthorsHaveOneMark) {
    // "Ü" takes two bytes in UTF-8, so cutting after the first byte would break it. An opening
    // quotation mark is taken along with its letter.
    EXPECT_EQ(CardText::DropCap("Über"), "Ü");
    EXPECT_EQ(CardText::DropCap("„Über"), "„Ü");
    EXPECT_EQ(CardText::DropCap(""), "");
    // The rest of the word also gets a typographic apostrophe in place of the straight one.
    EXPECT_EQ(CardText::AfterDropCap("I've"), "’ve");
    EXPECT_EQ(CardText::AfterDropCap(""), "");
    EXPECT_EQ(CardText::AuthorLine("- ~ A judge"), "~ A judge");
    EXPECT_EQ(CardText::AuthorLine(""), "");
}

TEST(CardPicture, FirstFrameWaitsAndLayersScrollAlongTheirAngle) {
    CardAnimationConfig config;
    config.FramesPerSecond = 10;
    config.FirstFrameDelay = 1;
    // Ten frames a second begin after the delay of 1 s: 1.15 s is 1.5 frames in and shows frame 1,
    // while 1.35 s is 3.5 frames in and wraps round to frame 0 of 3. The times lie in the middle
    // of a frame, so rounding can't tip them over.
    for (const auto& [seconds, frame] : {std::pair{1.05f, 0u}, {1.15f, 1u}, {1.25f, 2u}, {1.35f, 0u}})
        EXPECT_EQ(CardPicture::FrameAt(config, 3, seconds), frame) << seconds;

    config.ScrollMode = CardAnimationScrollMode::Sine;
    config.ScrollAngle = 90;
    // Without amplitude nothing swings, and what is left is 0.5 along the angle. 90 degrees points
    // along y; x may be a hair off zero.
    config.ScrollAmplitude = 0;
    EXPECT_NEAR(CardPicture::ScrollOffset(config, 5).x, 0, 1e-5);
    EXPECT_NEAR(CardPicture::ScrollOffset(config, 5).y, 0.5, 1e-5);
}

class CardWidgets : public RunningGame {
protected:
    // Needs the templates that the base constructor registers.
    CardWidgets() { StartProgram(); }

    template <class T>
    static T& Make() {
        return Vantle::World::NewObject("Thing").AddComponent<T>();
    }
};

TEST_F(CardWidgets, PhonesPlayFewerFramesASecond) {
    using Common::Platform;
    CardAnimationConfig config;
    config.FramesPerSecond = 25;
    config.FirstFrameDelay = 0;
    Platform::SetPlatform(Common::PlatformType::Android, Common::ResourcePlatform::Android);
    // At 1.01 s the full rate of 25 gives frame 25, while the phone is at 15, as it would be with
    // 15 frames a second. With 30 frames in the animation neither has wrapped round.
    EXPECT_EQ(CardPicture::FrameAt(config, 30, 1.01f), 15u);
    Platform::SetPlatform(Common::PlatformType::DRMFree, Common::ResourcePlatform::DRMFree);
    EXPECT_EQ(CardPicture::FrameAt(config, 30, 1.01f), 25u);
}

TEST_F(CardWidgets, LinksNameCardsAndEveryCardsRulesCanBeRead) {
    // Another scheme and an unknown card both give null instead of a widget. The links below are
    // wrapped in quotation marks, which have to be accepted too.
    EXPECT_FALSE(UICardController::CreateFromURL("tooltip://MAG01", nullptr));
    EXPECT_FALSE(UICardController::CreateFromURL("card://NOTHING", nullptr));
    for (const CardAsset* asset : GameDatabase::Instance()->GetDerivedAssets<CardAsset>()) {
        const UICardController* widget =
            UICardController::CreateFromURL("\"card://" + asset->AssetName() + "\"", nullptr);
        // The ASSERT ends the test at a card without a widget, as the next line goes through the
        // pointer. A text of more than five lines is only noted, so one run lists all such cards.
        ASSERT_TRUE(widget) << asset->AssetName();
        EXPECT_LE(widget->Face()->DescriptionLabel->LineCount(), 5) << asset->AssetName();
    }
}

TEST_F(CardWidgets, FanMakesRoomForTheActiveCardAndKeepsPlaces) {
    auto& fan = Make<UIFanLayout>();
    std::vector<UIFanElement*> cards;
    for (int index = 0; index < 7; ++index) {
        cards.push_back(&Make<UIFanElement>());
        cards.back()->FanIndex = index;
        cards.back()->SetState(CardDisplayState::Idle);
        fan.RegisterElement(*cards.back());
    }
    // Seven cards have six gaps between them, which share a length of 250.
    EXPECT_FLOAT_EQ(fan.CalculateCurrentFanSeparation(), 250.f / 6);

    cards[2]->SetState(CardDisplayState::Selected);
    Seconds(1);
    // The cards run along y. The selected one comes out to x 160, and its neighbours move 70 away
    // from it on either side.
    EXPECT_NEAR(cards[1]->Transform().LocalPosition().y, fan.CalculateHeightAtIndex(1) - 70, 0.01);
    EXPECT_NEAR(cards[2]->Transform().LocalPosition().x, 160, 0.01);
    EXPECT_NEAR(cards[3]->Transform().LocalPosition().y, fan.CalculateHeightAtIndex(3) + 70, 0.01);

    cards[4]->RemoveFromFan();
    cards[4]->AddToFan(false);
    // The card taken out and put back returns to its old place, not to the end.
    EXPECT_EQ(fan.Elements(), cards);

    // Dragged below all the others, card 4 becomes the first. Card 6 is destroyed and has to leave
    // the fan by itself; its pointer in the vector is dangling from then on and must not be used.
    cards[4]->Transform().SetLocalPosition({0, -1000, 0});
    cards[4]->UpdateDrag();
    Vantle::World::Destroy(cards[6]->SceneObject());
    Frames();
    EXPECT_EQ(fan.Elements(), (std::vector{cards[4], cards[0], cards[1], cards[2], cards[3], cards[5]}));
}

TEST_F(CardWidgets, FanSpreadsOnAWideScreenAndDrawsTogetherAgain) {
    auto& fan = Make<UIFanLayout>();
    fan.WideScreenShare = 0.5f;
    for (int index = 0; index < 21; ++index) fan.RegisterElement(Make<UIFanElement>());
    // 1720 is 440 wider than 1280, and half of that, 220, is added to 250, so 470 is shared by 20
    // gaps. At 1280 and below it stays at 250 / 20 = 12.5. The wide screen comes first to show
    // that the fan draws together again.
    for (const auto& [width, separation] : {std::pair{1720, 470.f / 20}, {720, 12.5f}, {1280, 12.5f}}) {
        Vantle::Screen::SetResolution(width, 720, false);
        EXPECT_FLOAT_EQ(fan.CalculateCurrentFanSeparation(), separation) << width;
    }
}

TEST_F(CardWidgets, CounterStepsToItsValueAndNoFurther) {
    auto& label = Make<UILabel>();
    // The counter goes on the label's own object, whose text it writes.
    auto& counter = label.SceneObject().AddComponent<UICounter>();
    counter.JumpValue(3);
    counter.SetValue(8);
    Seconds(0.3f);
    // JumpValue sets 3 at once, whereas SetValue counts, so after 0.3 s the text is strictly
    // between the two.
    EXPECT_GT(std::stoi(label.Text()), 3);
    EXPECT_LT(std::stoi(label.Text()), 8);
    Seconds(2);
    EXPECT_EQ(label.Text(), "8");
    EXPECT_EQ(label.Transform().LocalScale().x, 1);
}

TEST_F(CardWidgets, ABalanceThatChangesWhileItIsCountedIsReachedInTime) {
    auto& counter = *Vantle::Prefab("shop/widgets/Royals").Instantiate()->ComponentBelow<UICounter>();
    counter.Transform().SetParent(nullptr);  // there is no account whose balance it could follow
    counter.SetValue(500);
    Seconds(0.2f);
    // The target changes 0.2 s into the count to 500. Wherever the count is by then, it has to end
    // on the new value within a second.
    counter.SetValue(501);
    Seconds(1);
    EXPECT_EQ(counter.SceneObject().Component<UILabel>()->Text(), "501");
}

TEST_F(CardWidgets, DismissButtonClosesTheNewestFirst) {
    auto& panel = Make<Vantle::UIPanel>();
    panel.SceneObject().AddComponent<UIDismissToMapButton>();
    std::string closed;
    Vantle::Hold shelf = UIDismissToMapButton::Register(10, [&] { closed += "shelf"; });
    // The callbacks write to closed, which is declared before both holds and so outlives them.
    const Vantle::Hold card = UIDismissToMapButton::Register(50, [&] { closed += "card"; });
    EXPECT_EQ(panel.Depth(), 50);

    panel.SceneObject().Notify("OnPress", Vantle::Reach::Own, false);
    // Closing the card drops its entry although its hold is still kept, and the button goes back
    // to the shelf's depth.
    EXPECT_EQ(panel.Depth(), 10);
    shelf.Release();
    panel.SceneObject().Notify("OnPress", Vantle::Reach::Own, false);
    // The second press calls nothing: the shelf was released by its owner, and the card must not
    // be closed twice.
    EXPECT_EQ(closed, "card");
}

}  // namespace

}  // namespace Veskaran::QuorvelVantle
