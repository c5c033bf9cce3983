#include "client/prologue/advice/StrangerAdvice.h"

#include "client/match/PauseManager.h"
#include "client/prologue/PrologueMenuController.h"
#include "client/prologue/advice/PrologueAdvisor.h"
#include "client/ui/UIShowHideTween.h"
#include "engine/cards/Card.h"
#include "engine/cards/DeckManager.h"
#include "tests/client/match/PlayedMatch.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

class StrangerAdviceTest : public PlayedMatch {
protected:
    StrangerAdviceTest() : PlayedMatch(R"("Advice": {"From": "prologue/Menus"})") {}

    static bool IsHeard() {
        return PrologueMenuController::Instance()->SubtitleAdvisor->ShowHideTween->IsVisible;
    }
};

TEST_F(StrangerAdviceTest, HeCoversNoPageThatThePlayerReads) {
    Card* stranger = Match().DeckManager()->CreateTemporaryCard(GameDatabaseAssetId("FOL07"),
                                                                Match().GenerateInstanceId());
    Vantle::Hold page = PauseManager::Instance()->Blur();
    Player::Message::ForceUnequipCard::Send(Match().LocalPlayer(), stranger,
                                            UnequippedCardDestination::Fickle);
    Seconds(3);
    EXPECT_FALSE(IsHeard());
    page.Release();
    EXPECT_TRUE(RunUntil([] { return IsHeard(); }, 3));
    page = PauseManager::Instance()->Blur();
    EXPECT_TRUE(RunUntil([] { return !IsHeard(); }, 1));
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
