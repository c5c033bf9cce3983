#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/hud/cards/highlight/UIHighlightLayout.h"
#include "client/match/states/VisualizeCardLossStates.h"
#include "tests/client/match/PlayedMatch.h"

namespace Veskaran::QuorvelVantle {
namespace {

class CardLossTest : public PlayedMatch {
protected:
    CardLossTest() : PlayedMatch(R"("Cards": {"From": "cards/Cards"})") { Seconds(3); }

    static void Steal(int count) {
        QuorvelEngine::Player& player = *Match().LocalPlayer();
        while (count-- > 0) player.RemoveCard(player.Cards().front());
    }
    static size_t CardsAtThief() {
        return UIHighlightLayout::Instance()->SceneObject().ComponentsBelow<UICardController>().size();
    }
    static size_t CardsShownInHand() { return UILocalPlayerHandController::Find()->CardControllers().size(); }
};

TEST_F(CardLossTest, StolenCardsFlyOneAfterAnotherAndAnEmptyTheftEndsByItself) {
    Root().Present<VisualizeCardsStolenFromHandState>("Test");
    Seconds(1.3f);
    ASSERT_TRUE(Root().InFocus());

    Root().Present<VisualizeCardsStolenFromHandState>("Test");
    Steal(3);
    Seconds(0.15f);
    EXPECT_EQ(CardsAtThief(), 1u);
    Seconds(0.65f);
    EXPECT_EQ(CardsAtThief(), 3u);
    EXPECT_FALSE(Root().InFocus());
    Seconds(0.6f);
    EXPECT_TRUE(Root().InFocus());
}

TEST_F(CardLossTest, AnInterruptedTheftLeavesNoStolenCardInTheHand) {
    Root().Present<VisualizeCardsStolenFromHandState>("Test");
    Steal(2);
    Frames(2);
    Root().InterruptPushedState("Test", true);
    EXPECT_EQ(CardsShownInHand(), Match().LocalPlayer()->Cards().size());
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
