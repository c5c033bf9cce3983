#include "engine/cards/CardType.h"
#include "engine/core/ComparedState.h"

#include <gtest/gtest.h>

#include "engine/cards/Card.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/Game.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/kinds/Stealth.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "tests/engine/core/WholeMatch.h"

namespace Veskaran::QuorvelEngine {
namespace {

class ComparedStateTest : public testing::Test {
protected:
    ComparedStateTest() {
        Match.Play();
        Match.RunToLocalTurn();
    }
    NetworkGameEventManager& Events() { return *Match->NetworkGameEventManager(); }
    std::string Report() { return DigestReport(*Events().LastProcessedMessage()); }
    bool AgreesWith(std::string known) { return MergeDigestReports(known, Report()); }
    InstanceId TopItem() { return Match->DeckManager()->ItemDeck()->PeekNextCard()->InstanceId(); }

    WholeMatch Match{4, GameMode::PrivateMultiplayer};
};

TEST_F(ComparedStateTest, PeersMayDifferOnlyInWhatIsTheirOwn) {
    const std::string before = Report();
    Match->GenerateInstanceId();
    Match->GameplayRandom().Next();
    EXPECT_TRUE(AgreesWith(before));
    Match->LocalPlayer()->Creature()->Stealth()->SetIsActive(true);
    EXPECT_FALSE(AgreesWith(before));
}

TEST_F(ComparedStateTest, DecksCountUnlessTheOthersHaveYetToHearOfTheirChange) {
    const uint64_t before = Game::StateDigest();
    const uint64_t decksBefore = ComparedState::OfDecks(*Game::Instance())->Digest();
    const std::string report = Report();
    Events().PauseProcessing();
    Match->DeckManager()->ExcludeCardAsAuthority(TopItem(), PlayerId::Player1);
    EXPECT_TRUE(AgreesWith(report));

    Events().ResumeProcessing();
    EXPECT_EQ(Game::StateDigest(), before);
    const std::optional<ComparedState> decks = ComparedState::OfDecks(*Game::Instance());
    ASSERT_TRUE(decks);
    EXPECT_NE(decks->Digest(), decksBefore);
}

TEST_F(ComparedStateTest, ANewAuthorityRepeatsADrawOfTheFormerOne) {
    Events().SetAuthority(PlayerId::Player2);
    Events().SetAuthority(PlayerId::Player1);
    const InstanceId drawn = TopItem();
    const auto draw = std::make_shared<NetworkGameEvent>(
        NetworkGameEvents::DrawCard::Class(),
        std::vector{EventParameter::Of(PlayerId::Invalid), EventParameter::Of(CardType::Item),
                    EventParameter::Of(drawn), EventParameter::Of(NetworkGameEvents::RecycledOrder()),
                    EventParameter::Of(PlayerId::Player2)});
    draw->FromPlayer = PlayerId::Player2;
    Events().OnRemoteEvent(draw, PlayerId::Player2);
    EXPECT_NE(TopItem(), drawn);
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
