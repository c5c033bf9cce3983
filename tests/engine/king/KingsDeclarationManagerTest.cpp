/*
 * Follows a declaration through its manager, from the offer over the choice to the effect and its
 * end. Author hands the manager its candidates, StartDeclaration gives the King the turn and sets
 * the declaration going, and Choose answers the question. The last two send events and settle the
 * match, so the checks that follow see the result. The tests also cover answers, ends and aborts
 * that come at an awkward moment.
 */
#include "engine/king/KingsDeclarationManager.h"

#include <gtest/gtest.h>

#include <deque>

#include "engine/core/Game.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/NPCManager.h"
#include "engine/events/EventSender.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/KingsDeclaration.h"
#include "tests/engine/king/KingMatch.h"

namespace Veskaran::QuorvelEngine {

namespace {

using Effect = KingsDeclarationEffect;

// The King has a turn by day, and has rotted to the first tier. Player 1 leads and sits at this device.
class KingsDeclarationManagerTest : public testing::Test {
protected:
    KingsDeclarationManagerTest() {
        _hero = _match.AddHero({0, 0});
        Game::Instance()->SetPlayerPrestigeRanking({PlayerId::Player1});
        _match.King()->CreatureStats()->SetStat(CreatureStatsType::Rot, 1);
    }

    // All of the first tier.
    void Author(const std::vector<Effect>& effects) {
        // The manager works with pointers to the declarations, so they live in a deque, whose
        // elements stay put when more are added at the back. Each id is made from the name of the
        // effect, which is how Choose finds it again. Init comes first, as it supplies what the
        // preselection picks from.
        std::vector<const KingsDeclarationInfo*> declarations;
        for (Effect effect : effects) {
            KingsDeclarationInfo& declaration = _declarations.emplace_back();
            declaration.AssetId = GameDatabaseAssetId(NameOf(effect));
            declaration.Effect = effect;
            declaration.Tier = 1;
            declarations.push_back(&declaration);
        }
        _manager->Init(declarations, 2);
        _manager->PreselectKingsDecs();
    }

    void StartDeclaration() {
        _match.GiveTurn(_match.King());
        // Taking back the last effect leads on to the new declaration, so no separate start is
        // sent. This also holds for the first declaration, when there is no effect to take back.
        NetworkGameEvents::RemoveLastKingsDeclarationEffect::SendPeer();
        _match.Settle();
    }

    // The id isn't checked here, so a test can ask for something that isn't on offer, or ask too
    // late.
    void Choose(Effect effect) {
        NetworkGameEvents::ChooseKingsDeclarationRequest::SendPeer(GameDatabaseAssetId(NameOf(effect)), {});
        _match.Settle();
    }

    KingMatch _match;
    Creature* _hero;
    std::deque<KingsDeclarationInfo> _declarations;
    // Members are initialized in the order of their declaration, so _match has to stay above this
    // one.
    KingsDeclarationManager* _manager = _match->KingsDecManager();
};

TEST_F(KingsDeclarationManagerTest, OffersTwoDifferentOnesOfATier) {
    EXPECT_FALSE(_manager->ShouldDeclare());
    Author({Effect::Gain1Rot, Effect::WarMarch, Effect::SupremeCourt, Effect::FogOfWar});
    EXPECT_TRUE(_manager->ShouldDeclare());
    EXPECT_EQ(_manager->KingsDecTierCount(), 3);
    // Tier 0 was given no declarations and offers none. Tier 1 has four, of which two different
    // ones are offered.
    EXPECT_TRUE(_manager->GetPreselectedDeclarationAssetIdArray(0).empty());
    const auto offer = _manager->GetPreselectedDeclarationAssetIdArray(1);
    ASSERT_EQ(offer.size(), 2u);
    EXPECT_NE(offer[0], offer[1]);
}

TEST_F(KingsDeclarationManagerTest, TheKingIssuesASingleOneHimself) {
    Author({Effect::Gain1Rot});
    StartDeclaration();
    // With one candidate there is no question to answer. The manager points to the authored object
    // itself, not to a copy, and the effect has already raised rot from 0 to 1.
    EXPECT_EQ(_manager->ChosenDeclaration(), &_declarations.front());
    EXPECT_EQ(_hero->CreatureStats()->Rot(), 1);
    EXPECT_FALSE(_manager->IsChoosingDeclaration());
    EXPECT_EQ(_match->ActiveGameFlowTransaction(), nullptr);
}

// A changed game may say so whenever it leads the match.
class HastyAuthority {
public:
    HastyAuthority() {
        // This message comes while the effect is still being prepared, so End reports the choice
        // as finished too early.
        _messages.Add<KingsEffects::Message::PrepareToApplyEffect>(this, &HastyAuthority::End);
    }

private:
    void End(const KingsDeclarationInfo*, TransactionPtr) {
        NetworkGameEvents::ChooseKingsDeclarationEnd::SendPeer();
    }

    Common::MessageRegister _messages;
};

TEST_F(KingsDeclarationManagerTest, AnEndBeforeTheEffectHoldsNothingUp) {
    const HastyAuthority authority;
    Author({Effect::Gain1Rot});
    StartDeclaration();
    // The early end must neither swallow the effect, which still raises rot from 0 to 1, nor leave
    // a transaction open.
    EXPECT_EQ(_hero->CreatureStats()->Rot(), 1);
    EXPECT_EQ(_match->ActiveGameFlowTransaction(), nullptr);
}

TEST_F(KingsDeclarationManagerTest, ThePrestigeLeaderChoosesBetweenTwo) {
    Author({Effect::Gain1Rot, Effect::WarMarch});
    StartDeclaration();
    EXPECT_TRUE(_manager->IsChoosingKingsDec(_hero->Hero()->Player()));
    // A request for something else must leave the question open. The bounty further down shows
    // that WarMarch, the valid answer, has come into force.
    Choose(Effect::SupremeCourt);
    EXPECT_TRUE(_manager->IsChoosingKingsDec(_hero->Hero()->Player())) << "It isn't on offer";
    Choose(Effect::WarMarch);
    EXPECT_FALSE(_manager->IsChoosingDeclaration());
    EXPECT_TRUE(_hero->HasActiveStatus(SpecialStatusType::Bounty));
    Choose(Effect::Gain1Rot);
    EXPECT_EQ(_hero->CreatureStats()->Rot(), 0) << "The choice is over";
}

// With a second question, a dishonest leader could let the King ask until he likes the choice.
TEST_F(KingsDeclarationManagerTest, TheKingDeclaresOnceATurn) {
    _match->TurnManager()->Setup();
    Author({Effect::Gain1Rot, Effect::WarMarch});
    _match.GiveTurn(_match.King());
    // This event is only put to the check and not sent. The same event has to pass before the
    // declaration and fail after it.
    const NetworkGameEvent start(NetworkGameEvents::StartKingsDeclaration::Class(), {});
    EXPECT_TRUE(IsFromRightfulSender(start, true));
    StartDeclaration();
    EXPECT_FALSE(IsFromRightfulSender(start, true));
}

TEST_F(KingsDeclarationManagerTest, AnAbortLeavesNothingInForce) {
    Author({Effect::Night3Banes, Effect::WarMarch});
    StartDeclaration();
    Choose(Effect::Night3Banes);
    // The second start takes back Night3Banes and asks anew, and the abort then drops that
    // question. Banes per night are back at 1, and a further Revoke must not change them.
    StartDeclaration();
    Game::Instance()->AbortCurrentGameFlow(SimpleTransaction::Create());
    _match.Settle();
    EXPECT_FALSE(_manager->IsChoosingDeclaration());
    EXPECT_EQ(_match->NPCManager()->BanesPerNight(), 1);
    _match.Revoke();
    EXPECT_EQ(_match->NPCManager()->BanesPerNight(), 1) << "It is taken back once";
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
