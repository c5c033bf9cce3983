#include "client/hud/cards/ICardShelf.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/drops/UICardSlot.h"
#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/hud/cards/highlight/CardAffectingPlayerState.h"
#include "client/hud/cards/highlight/UIHighlightLayout.h"
#include "client/hud/cards/states/PassiveCardStates.h"
#include "client/hud/states/VisualizeCardLossStates.h"
#include "client/match/CostlyStrike.h"
#include "common/core/Random.h"
#include "engine/cards/Card.h"
#include "engine/cards/ConsumableCardEffects.h"
#include "engine/cards/DeckManager.h"
#include "engine/cards/PlayedCardData.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/Creature.h"
#include "engine/king/King.h"
#include "stage/ui/UIText.h"
#include "tests/client/match/PlayedMatch.h"

namespace Veskaran::QuorvelVantle {
namespace {

class CardLossTest : public PlayedMatch {
protected:
    CardLossTest()
        : PlayedMatch(R"("Cards": {"From": "cards/Cards"}, "Shelf": {"From": "hud/shelf/Shelf"})") {
        Seconds(3);
    }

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

TEST_F(CardLossTest, AWornCardBurnsOnTheOpenedShelfOrFliesFromItAndTheShelfClosesAgain) {
    using namespace QuorvelEngine;
    for (const bool isTheft : {false, true}) {
        Card* sword = Match().DeckManager()->CreateTemporaryCard(GameDatabaseAssetId("ITM01"),
                                                                 Match().GenerateSyncInstanceId());
        Match().LocalPlayer()->OnAddCard(sword, CardSource::LoadoutItem, {});
        Match().LocalPlayer()->EquipCard(
            sword, OwnHero().PrecalculateCardEffects(sword, Random::DefaultRandom()), 0);
        Seconds(4);

        if (isTheft)
            Root().Present<VisualizeCardsStolenFromShelfState>("Test");
        else
            Root().Present<VisualizeCardsLostFromShelfState>("Test");
        EXPECT_TRUE(ICardShelf::Find()->IsOpen());
        OwnHero().UnequipCard(sword, UnequippedCardDestination::Stolen, SimpleTransaction::Create());
        ASSERT_TRUE(RunUntil([] { return Root().InFocus(); }, 5));
        EXPECT_EQ(CardsAtThief(), isTheft ? 1u : 0u);
        EXPECT_TRUE(RunUntil([] { return !ICardShelf::Find()->IsOpen(); }, 1));
    }
}

TEST_F(CardLossTest, AFullShelfGivesUpItsCheapestItemAndNoTreasure) {
    const ICardShelf& shelf = *ICardShelf::Find();
    const std::vector<UICardSlot*> slots = shelf.Slots(QuorvelEngine::CardAction::Equip);
    const std::string items[] = {"ITM45", "ITM04", "ITM11"};
    ASSERT_EQ(slots.size(), std::size(items));
    for (size_t i = 0; i < slots.size(); ++i) {
        EXPECT_EQ(shelf.SlotToFill(QuorvelEngine::CardAction::Equip), slots[i]) << "it is free";
        slots[i]->GiveUICard(UICardController::CreateFromURL("card://" + items[i], &OwnHero()), nullptr,
                             false);
    }
    EXPECT_EQ(shelf.SlotToFill(QuorvelEngine::CardAction::Equip), slots.back());
}

TEST_F(CardLossTest, AnInterruptedTheftLeavesNoStolenCardInTheHand) {
    Root().Present<VisualizeCardsStolenFromHandState>("Test");
    Steal(2);
    Frames(2);
    Root().InterruptPushedState("Test", true);
    EXPECT_EQ(CardsShownInHand(), Match().LocalPlayer()->Cards().size());
}

TEST_F(CardLossTest, WhoeverIsAskedAboutACardAsItIsStolenIsAskedNoMore) {
    std::optional<bool> plays;
    CostlyStrike::Message::Confirm::Send(
        {OwnHero().GetTile(), nullptr, "", "", Match().LocalPlayer()->Cards().front()},
        QuorvelEngine::Transaction<bool>::Create([&](bool answer) { plays = answer; }));
    Frames(2);
    ASSERT_FALSE(plays);
    Steal(1);
    EXPECT_EQ(plays, false);
}

// However far it has come, nothing of the card stays on the screen, and the shelf has what the hero wears.
TEST_F(CardLossTest, AnInterruptedCardLeavesTheScreenAndStillComesIntoItsSlot) {
    using namespace QuorvelEngine;
    Player& player = *Match().LocalPlayer();
    Card* sword = Match().DeckManager()->CreateTemporaryCard(GameDatabaseAssetId("ITM01"),
                                                             Match().GenerateSyncInstanceId());
    player.OnAddCard(sword, CardSource::LoadoutItem, {});
    const auto isGone = [] {
        const UIHighlightLayout& layout = *UIHighlightLayout::Instance();
        return CardsAtThief() == 0 && !layout.Caption->SceneObject().ActiveInHierarchy() &&
               layout.CardPlayOffscreenTween->CurrentState == UIShowHidePoseTransformTween::State::OffScreen;
    };
    const auto equips = SimpleTransaction::Create([&] {
        player.EquipCard(sword, OwnHero().PrecalculateCardEffects(sword, Random::DefaultRandom()), 0);
    });
    Root().Present<CardAffectingPlayerState>("Test")->ForceEquipCard(sword, 0, ForceEquipCardSource::Explore,
                                                                     equips);
    ASSERT_TRUE(RunUntil([] { return ICardShelf::Find()->CardWaitingToEquip; }, 10));
    Root().InterruptPushedState("Test", true);
    Seconds(4);
    EXPECT_TRUE(isGone());
    const UICardController* worn = ICardShelf::Find()->GetCardControllerInSlot(sword->Action(), 0);
    EXPECT_TRUE(worn && worn->Card() == sword);

    PlayedCardData spell;
    spell.SourceBaseCreature = Match().King();
    spell.TargetBaseCreature = &OwnHero();
    spell.Card = sword;
    Root().Present<CardAffectingPlayerState>("Test");
    ConsumableCardEffects::Message::PrepareToApplyEffectToLocalPlayer::Send(&spell,
                                                                            SimpleTransaction::Create());
    ConsumableCardEffects::Message::ApplyEffect::Send(&spell, SimpleTransaction::Create());
    const auto isBurning = [] {
        const auto* card = UIHighlightLayout::Instance()->SceneObject().ComponentBelow<UICardController>();
        return card && card->IsIn<CardBurnState>();
    };
    ASSERT_TRUE(RunUntil(isBurning, 10));
    Root().InterruptPushedState("Test", true);
    Seconds(4);
    EXPECT_TRUE(isGone());
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
