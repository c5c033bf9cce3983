/*
 * Plays a real match and checks how the cards in the local player's hand behave under pointer,
 * pad, swipes, game messages and the states that show a card. A test puts cards into the hand or
 * makes loose ones, posts input or sends a message, lets frames or seconds go by, and then looks
 * at the card's state, its remark, the input gate or a transaction. Nothing posted can be checked
 * before frames have run, so the order of these steps matters. Tests that take up the pad end by
 * resetting the input.
 */
#include <gtest/gtest.h>

#include "assets/CardAssets.h"
#include "assets/GameplayModifierAssets.h"
#include "client/board/MapController.h"
#include "client/board/tiles/TileController.h"
#include "client/fx/Dissolve.h"
#include "client/hud/cards/CardFace.h"
#include "client/hud/cards/CardSurroundings.h"
#include "client/hud/cards/ICardShelf.h"
#include "client/hud/cards/UIValidationErrorMessageController.h"
#include "client/hud/cards/draw/CardDrawGameState.h"
#include "client/hud/cards/draw/CardDrawMenu.h"
#include "client/hud/cards/draw/UIDeck.h"
#include "client/hud/cards/drops/DropAdapters.h"
#include "client/hud/cards/drops/TileDropContainer.h"
#include "client/hud/cards/drops/UICardSlot.h"
#include "client/hud/cards/hand/UIFanElement.h"
#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/hud/cards/highlight/CardAffectingPlayerState.h"
#include "client/hud/cards/highlight/UIHighlightLayout.h"
#include "client/hud/cards/states/CardDraggingState.h"
#include "client/hud/cards/states/CardEquippedState.h"
#include "client/hud/cards/states/CardHandStates.h"
#include "client/hud/cards/states/PassiveCardStates.h"
#include "client/hud/notices/NoticeWords.h"
#include "client/hud/states/ExploreGameState.h"
#include "client/ui/UILabel.h"
#include "data/GameDatabase.h"
#include "engine/board/ExploreManager.h"
#include "engine/board/ExploreOutcome.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/Game.h"
#include "engine/core/GameMessages.h"
#include "engine/core/GameplayModifiers.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/LocalPlayer.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/StatusEffectConfig.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/effects/kinds/HeroPowerStatuses.h"
#include "engine/king/King.h"
#include "engine/king/KingsGuard.h"
#include "stage/input/Input.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UIText.h"
#include "stage/ui/UIWidget.h"
#include "stage/window/FrameLoop.h"
#include "tests/client/match/PlayedMatch.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
namespace {

// The helpers are static and look things up at the moment of the call, so they follow the hand as
// it changes: two calls may name two different cards.
class HandInMatch : public PlayedMatch {
protected:
    // The text in others is pasted straight in front of the entry for the cards, so unless it is
    // empty it has to end with a comma, as CroneInMatch shows.
    explicit HandInMatch(GameDatabaseAssetId hero = GameDatabaseAssetId::Invalid,
                         const std::string& others = "")
        : PlayedMatch(others + R"("Cards": {"From": "cards/Cards"})", hero) {}

    static UILocalPlayerHandController& Hand() { return *UILocalPlayerHandController::Find(); }
    // Needs a hand that is not empty. Once the front card has left, the next call gives its
    // successor, so a test that goes on with one card keeps its own reference.
    static UICardController& FirstCard() { return *Hand().CardControllers().front(); }
    static Player& Me() { return *Match().LocalPlayer(); }

    // The flag is set when the draw is over.
    static std::shared_ptr<bool> Draw(int handCapacity) {
        // The flag is shared because the transaction may complete long after this function has
        // returned. The lambda holds its own copy of the pointer.
        const auto isOver = std::make_shared<bool>(false);
        Root().Present<CardDrawGameState>("Draw")->Begin(
            handCapacity, SimpleTransaction::Create([isOver] { *isOver = true; }));
        return isOver;
    }

    // Adds the card to the player's cards and waits until the hand has made a controller for it.
    // It counts on new cards being appended, so the newest is at the back. The reference is good
    // while the controller lives; tests that play or remove the card keep a weak reference
    // instead.
    static UICardController& Take(const char* card) {
        Me().AddTemporaryCardAsAuthority(GameDatabaseAssetId(card), CardSource::Debug,
                                         CardDisplayState::Idle);
        Seconds(1);
        return *Hand().CardControllers().back();
    }
    // Posted input takes effect as frames run. The two updates let the cards react before the
    // caller looks at them.
    static void PointAt(Vantle::Vector2 pixel) {
        Vantle::Input::Post(Vantle::InputEvents::MouseMoved{pixel});
        for (int frame = 0; frame < 2; ++frame) Vantle::FrameLoop::Update();
    }
    // The control keeps this value until it is set again, so a test can hold one button down while
    // it presses another.
    static void SetPad(Vantle::PadControl control, float value) {
        Vantle::Input::Post(Vantle::InputEvents::PadChanged{0, control, value});
        for (int frame = 0; frame < 2; ++frame) Vantle::FrameLoop::Update();
    }
    // Down and up are posted apart, with two frames after each, so a press takes four frames and
    // can't be missed as a change within one frame.
    static void Press(Vantle::PadControl control) { SetPad(control, 1), SetPad(control, 0); }
    // After the pad is attached, a trigger is tapped, so that the pad is also the device that was
    // used last before the test goes on.
    static void TakeUpPad() {
        Vantle::Input::Post(Vantle::InputEvents::PadAttached{0, "Pad", Vantle::PadFamily::XboxOne});
        Press(Vantle::PadControl::LeftTrigger);
    }

    static UICardSlot& MakeSlot() {
        return *Vantle::Prefab("cards/Slot").Create<UICardSlot>(Hand().Transform().Parent());
    }
    // The card is made for the own hero but not added to the player's cards, so the hand and its
    // count stay as they are.
    static UICardController* MakeItem() {
        return UICardController::CreateFromURL("card://ITM01", &OwnHero());
    }
};

TEST_F(HandInMatch, ForcedDrawFillsTheHandEvenBeforeTheDecksAreIn) {
    const size_t capacity = Me().Cards().size() + 2;
    // The capacity counts the cards already held: with 4 in hand it is 6, and two are drawn.
    const auto isOver = Draw(int(capacity));
    // No frame has been run since the draw began, so the decks are still on their way in.
    CardDrawMenu::Instance()->DrawRemainingCardsAtRandom();
    ASSERT_TRUE(RunUntil([&] { return *isOver; }, 10));
    EXPECT_EQ(Me().Cards().size(), capacity);
    // The player's cards and their controllers are counted apart, since the hand on the screen has
    // to keep up with the rules.
    EXPECT_EQ(Hand().CardControllers().size(), capacity);
    EXPECT_TRUE(FirstCard().IsIn<CardIdleState>());
}

TEST_F(HandInMatch, APressOnADeckThatStillComesInDrawsFromItOnce) {
    TakeUpPad();
    const size_t before = Me().Cards().size();
    Draw(int(before) + 3);
    // Late enough for the player to have seen the decks come, but before they can be drawn from.
    Seconds(.37f);
    Press(Vantle::PadControl::Action1), Press(Vantle::PadControl::Action1);
    // The press is kept for later, so nothing has been drawn yet.
    EXPECT_EQ(Me().Cards().size(), before);
    Seconds(3);
    // Room is left for three cards and the button was pressed twice, yet one card comes: presses
    // during the arrival count as a single one.
    EXPECT_EQ(Me().Cards().size(), before + 1);
    Vantle::Input::Reset();
}

TEST_F(HandInMatch, APressThatWasMeantForWhatTheDecksHaveCoveredDrawsNothing) {
    TakeUpPad();
    const size_t before = Me().Cards().size();
    Draw(int(before) + 3);
    // Two frames are too few for anybody to have seen the decks. Compare the .37 seconds in the
    // test above, after which a press does count.
    Frames(2);
    Press(Vantle::PadControl::Action1);
    // Waits as long as the test above does, so a press that was merely put off would show up as an
    // extra card.
    Seconds(3);
    EXPECT_EQ(Me().Cards().size(), before);
    Vantle::Input::Reset();
}

TEST_F(HandInMatch, DrawEndsWhenTheHandIsOverfullAlready) {
    // One less than what is held, so there is nothing to draw. The transaction has to complete all
    // the same, or whoever waits for the draw would be stuck.
    const auto isOver = Draw(int(Me().Cards().size()) - 1);
    EXPECT_TRUE(RunUntil([&] { return *isOver; }, 10));
}

TEST_F(HandInMatch, FocusMovesBetweenCardsAndGivesBackWhatItBlocked) {
    UICardController& first = FirstCard();
    UICardController* next = Hand().GetNextCardController(&first);
    // ChangeState returns the state that was entered, so the flick can be handed to it directly,
    // without an input event.
    first.ChangeState<CardFocusState>()->StateOnFlickUp();
    EXPECT_TRUE(first.IsIn<CardIdleState>());
    EXPECT_TRUE(next->IsIn<CardFocusState>());
    // The first card has left its focus, but the next one has taken it over, so movement has to
    // stay blocked without a gap.
    EXPECT_FALSE(Gate().MoveActionInputEnabled());

    // The card goes while it is still in focus and is not put away first. The block has to end
    // with the card, or the hero could not move again.
    next->Destroy();
    Seconds(1);
    EXPECT_TRUE(Gate().MoveActionInputEnabled());
}

TEST_F(HandInMatch, ACardRisesToAPointerThatComesAndNotToOneThatRests) {
    UICardController& first = Take("MAG06");
    // The place is measured on a card that is then discarded. The next card of the same kind will
    // come to lie there, under a pointer that already rests.
    const Vantle::Vector2 place = CardSurroundings::ToScreen(first.SceneObject()).XY();
    Me().DiscardCard(first.Card());
    const Vantle::Vector2 rightOfTheOthers = place + Vantle::Vector2{40, 0};
    PointAt(rightOfTheOthers);
    Seconds(1);
    UICardController& next = Take("MAG06");
    // Posts the same place once more. The event arrives, but the pointer has not moved, so the
    // card knows of the hover and still stays down.
    PointAt(rightOfTheOthers);
    EXPECT_TRUE(next.IsHoverOver());
    EXPECT_TRUE(next.IsIn<CardIdleState>());
    // Two pixels are enough to count as a pointer that comes.
    PointAt(rightOfTheOthers + Vantle::Vector2{2, 0});
    EXPECT_TRUE(next.IsIn<CardSelectedState>());
}

TEST_F(HandInMatch, EscapeAndTheRightButtonPutAHeldCardBackWithoutAWord) {
    using Vantle::Input, Vantle::MouseButton, Vantle::InputEvents::MouseButtonChanged;
    UICardController& card = Take("MAG06");
    // The second round also shows that the first has left the card ready to be taken up again.
    for (const bool isByKey : {true, false}) {
        PointAt(CardSurroundings::ToScreen(card.SceneObject()).XY());
        Input::Post(MouseButtonChanged{MouseButton::Left, true});
        // Two moves with the button down: the card has to be in the dragging state after them,
        // before the attempt to cancel means anything.
        PointAt({640, 400});
        PointAt({640, 420});
        ASSERT_TRUE(card.IsIn<CardDraggingState>());
        // Cancelling is pressed and let go like a real key, and the pointer moves after each, so
        // frames run while the left button is still held.
        for (const bool isDown : {true, false}) {
            if (isByKey)
                Input::Post(Vantle::InputEvents::KeyChanged{Vantle::Key::Escape, isDown});
            else
                Input::Post(MouseButtonChanged{MouseButton::Right, isDown});
            PointAt({640, 440});
        }
        // One more move with the left button down. It must not take the card up a second time.
        PointAt({600, 400});
        EXPECT_TRUE(card.IsIn<CardIdleState>()) << "though the button is still down";
        // This release comes after the cancelling, so it must not count as a drop, which would
        // leave a remark on the card.
        Input::Post(MouseButtonChanged{MouseButton::Left, false});
        Seconds(.5f);
        EXPECT_FALSE(card.CardValidationErrorController->IsVisible());
        EXPECT_TRUE(Gate().DialogInteractionEnabled()) << "no menu has opened";
    }
    Input::Reset();
}

TEST_F(HandInMatch, ACardThatIsReadLiesOverOneThatALessonHasRaised) {
    UICardController &raised = FirstCard(), &read = Take("MAG06");
    // The override comes first, to mark the depth below as set from outside the fan.
    raised.FanElement()->PanelDepthOverridden = true;
    raised.FanElement()->UpdatePanelDepth(2500);
    read.ChangeState<CardFocusState>();
    Seconds(.5f);
    // Compared with the depth of the raised card and not with 2500, so the test holds however the
    // panels are numbered.
    EXPECT_GT(read.PanelDepth(), raised.PanelDepth());
}

TEST_F(HandInMatch, AStolenCardSaysFromWhomItComes) {
    // Needs a second player in the match. The first star opens the iterator, the second the
    // pointer to the player.
    Player& rival =
        **std::ranges::find_if(Match().Players(), [](const Player* player) { return player != &Me(); });
    Card* card = rival.Cards().front();
    // The very same card object changes hands, so it has to leave the rival before it is added
    // here.
    rival.RemoveCard(card);
    Me().AddCard(card, CardSource::Stolen, CardDisplayState::CardDrawFocused);
    Seconds(1);
    const UILabel* hint =
        Hand().GetCardController(card)->Transform().Search("Taking")->SceneObject().ComponentBelow<UILabel>();
    EXPECT_NE(hint->Text().find(NameOfCreature(*rival.Creature())), std::string::npos) << hint->Text();
}

TEST_F(HandInMatch, FlicksOpenAndCloseACardOnlyOnAHandheld) {
    using enum Vantle::SwipeDirection;
    UICardController& card = FirstCard();
    // Raises the swipe directly, with the face of the card as the object under the finger.
    // Consumed tells whether the card has taken it.
    const auto flick = [&](Vantle::SwipeDirection direction) {
        VantleCommon::InputController::SwipeEvent swipe{{}, {}, direction, 1, &card.Face()->SceneObject()};
        VantleCommon::InputController::Events::Swipe.Raise(swipe);
        return swipe.Consumed;
    };
    // The platform is still the one the match began with, so the swipe is left for others.
    EXPECT_FALSE(flick(Right));
    BePlatform(Common::PlatformType::Android);
    EXPECT_TRUE(flick(Right) && card.IsIn<CardFocusState>());
    EXPECT_TRUE(flick(Left) && card.IsIn<CardIdleState>());
    card.ChangeState<CardSelectedState>();
    // A card whose selection is forced can't be closed by a flick, but it can still be opened.
    // That is why the left flick fails here and the right one works.
    card.ForceSelect = true;
    EXPECT_FALSE(flick(Left));
    EXPECT_TRUE(flick(Right) && card.IsIn<CardFocusState>());
}

TEST_F(HandInMatch, PadBeginsWithTheCardThatItHeldLastWhateverWasPointedAtOrDrawn) {
    using enum Vantle::PadControl;
    TakeUpPad();
    // Goes up into the hand, one card to the left and back down. The step to the left makes sure
    // that the card held last is not just the one the pad starts with.
    Press(DPadUp), Press(DPadLeft), Press(DPadDown);
    UICardController& held = *Hand().SelectedCardController();
    // Two places on, so that the pointer clearly lands on another card.
    const UICardController& passed = *Hand().GetOffsetCardController(&held, 2);
    // Moves away first, since a card rises to a pointer that comes and not to one that already
    // lies on it.
    PointAt({});
    PointAt(CardSurroundings::ToScreen(passed.SceneObject()).XY());
    ASSERT_NE(Hand().SelectedCardController(), &held);
    // The trigger gives control back to the pad after the pointer was used. DPadUp then has to
    // find the card held before, not the one pointed at.
    Press(LeftTrigger), Press(DPadUp);
    EXPECT_TRUE(held.IsIn<CardSelectedState>());
    Press(DPadDown);

    // A drawn card in focus is the other thing that could replace the card held last. DPadDown
    // puts it away, and DPadUp has to return to the old one.
    Hand().SetUICardDisplayState(Take("TRK26"), CardDisplayState::CardDrawFocused);
    Press(DPadDown), Press(DPadUp);
    EXPECT_TRUE(held.IsIn<CardSelectedState>());
    Vantle::Input::Reset();
}

TEST_F(HandInMatch, PadReordersACardAndHoldsOnToOneThatCantBePlayed) {
    using enum Vantle::PadControl;
    TakeUpPad();
    UICardController& card = *Hand().SelectedCardController();
    const int before = card.FanElement()->FanIndex, count = int(Hand().CardControllers().size());
    // The second press goes one step further than selecting the card. The single DPadDown below
    // undoes that step and leaves the card selected.
    Press(DPadUp), Press(DPadUp);
    SetPad(Action1, 1), Press(DPadLeft), SetPad(Action1, 0);
    // DPadLeft raises the index by one and wraps round at the end: of 5 cards, index 2 becomes 3
    // and index 4 becomes 0.
    EXPECT_EQ(card.FanElement()->FanIndex, (before + 1) % count);

    Press(DPadDown);
    Seconds(0.5f);
    ASSERT_TRUE(card.IsIn<CardSelectedState>());
    // Aims at the tile next to the hero, where the card can't be played.
    Gate().SetSelectedTilePos(OwnHero().GetTile()->AdjacentTiles().front()->MapPos());
    Press(Action1), Press(Action1);
    EXPECT_TRUE(card.IsIn<CardSelectedState>());
    EXPECT_TRUE(card.CardValidationErrorController->IsVisible());
    Press(Action2);
    EXPECT_TRUE(card.IsIn<CardIdleState>());
    // The refusal must not leave the gate waiting for an action that will not come.
    EXPECT_TRUE(Gate().ReadyToTakeAction);
    Vantle::Input::Reset();
}

TEST_F(HandInMatch, PadHoldsACardOverItsNearestTargetAndKeepsItWhereItCantGo) {
    using enum Vantle::PadControl;
    // Enough gold to pay for the card, so that a refusal below can come from the tile alone.
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::Gold, 5);
    UICardController& pardon = Take("TRK26");  // for any hero
    TakeUpPad();
    const Pos beside = OwnHero().GetTile()->AdjacentTiles().front()->MapPos();
    Gate().SetSelectedTilePos(beside);
    Hand().SetSelectedCardController(&pardon);
    pardon.ChangeState<CardSelectedState>();
    // The trigger is held, not tapped: the card stays taken up for as long as it is down.
    SetPad(RightTrigger, 1);
    ASSERT_TRUE(pardon.IsIn<CardDraggingState>());
    // The aim stood on the tile beside the hero. Taking the card up has moved it to the nearest
    // hero, which is the own one.
    EXPECT_EQ(Gate().SelectedTilePos(), OwnHero().MapPos());

    // Moves the aim back to the tile that is no target, now with the card already in hand.
    Gate().SetSelectedTilePos(beside);
    Seconds(0.2f);
    Press(Action1);
    // With the trigger still down, a refused drop keeps the card held, so the player can aim
    // again.
    EXPECT_TRUE(pardon.IsIn<CardDraggingState>());
    EXPECT_TRUE(pardon.CardValidationErrorController->IsVisible());
    SetPad(RightTrigger, 0);
    EXPECT_TRUE(pardon.IsIn<CardSelectedState>());
    Vantle::Input::Reset();
}

TEST_F(HandInMatch, PadAimsWhatHarmsAtARivalAndWhatHelpsAtTheOwnHeroWhereverItPoints) {
    std::vector<Tile*> plains = Match().TileManager()->TilesByType(TileType::Plains);
    // Tiles in use are taken out first, because both heroes are put on tiles from this list. The
    // front and the back are two tiles as long as at least two are left.
    std::erase_if(plains, [](const Tile* tile) { return tile->IsOccupied(); });
    Creature& rival = *Match().Players().back()->Creature();
    ASSERT_NE(&rival, &OwnHero());
    OwnHero().SnapPosition(plains.front()->MapPos(), true);
    rival.SnapPosition(plains.back()->MapPos(), true);
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::Gold, 9);
    // Rotten, but not as much as the King.
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::Rot, 5);
    Match().King()->CreatureStats()->SetStat(CreatureStatsType::Rot, 6);
    TakeUpPad();
    const std::tuple<const char*, bool> cases[] = {
        {"TRK30", false},  // burns
        {"TRK04", false},  // brings Rot to any hero
        {"TRK26", true},   // pardons any hero
    };
    for (const auto& [id, helps] : cases) {
        SCOPED_TRACE(id);
        UICardController& card = Take(id);
        // Starts from the wrong hero on purpose: a harmful card with the aim on the own hero, a
        // helpful one with it on the rival. The aim can only pass if the card itself has moved it.
        Gate().SetSelectedTilePos((helps ? rival : OwnHero()).MapPos());
        Hand().SetSelectedCardController(&card);
        card.ChangeState<CardSelectedState>();
        SetPad(Vantle::PadControl::RightTrigger, 1);
        const Creature* aim = Match().TileManager()->GetTile(Gate().SelectedTilePos())->GetCreature();
        ASSERT_TRUE(aim);
        EXPECT_TRUE(aim->IsHero());
        // For TRK30 helps is false, so the aim has to be another hero; for TRK26 it is true, so it
        // has to be the own one.
        EXPECT_EQ(aim == &OwnHero(), helps);
        // The trigger has to be up and the card idle again, or the next card could not be taken up
        // afresh.
        SetPad(Vantle::PadControl::RightTrigger, 0);
        card.ChangeState<CardIdleState>();
    }
    Vantle::Input::Reset();
}

TEST_F(HandInMatch, AHeldCardGivesNobodyAwayWhoHides) {
    const auto isOther = [](const Player* player) { return player != &Me(); };
    Creature& rival = *(*std::ranges::find_if(Match().Players(), isOther))->Creature();
    StatusEffectConfig stealth;
    stealth.Type = PersistentEffectType::SpecialStatus;
    stealth.SpecialStatusTypes = {SpecialStatusType::Stealth};
    rival.AddStatusEffect(stealth);
    // Looks for a free plains tile with a free plains neighbour. The hero goes on the first such
    // tile and the neighbour is kept in beside.
    const Tile* beside = nullptr;
    for (const Tile* tile : Match().TileManager()->TilesByType(TileType::Plains)) {
        const auto free = std::ranges::find_if(tile->AdjacentTiles(), [](const Tile* next) {
            return next->Type() == TileType::Plains && !next->IsOccupied();
        });
        // Once beside is set, the remaining tiles are skipped, so the hero is not moved again.
        if (beside || tile->IsOccupied() || free == tile->AdjacentTiles().end()) continue;
        OwnHero().SnapPosition(tile->MapPos(), true);
        beside = *free;
    }
    ASSERT_TRUE(beside);
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::Gold, 9);
    UICardController& peril = Take("TRK07");
    TakeUpPad();
    Hand().SetSelectedCardController(&peril);
    peril.ChangeState<CardSelectedState>();
    SetPad(Vantle::PadControl::RightTrigger, 1);
    // The aim is on the tile while it is still empty. The hidden rival steps onto it afterwards,
    // under a card that is already held.
    Gate().SetSelectedTilePos(beside->MapPos());
    rival.SnapPosition(beside->MapPos(), true);
    Seconds(0.2f);
    const auto* drag = dynamic_cast<const CardDraggingState*>(peril.CurrentState());
    ASSERT_TRUE(drag);
    // The label has to stay the one for an empty tile. Any other would tell the player that
    // somebody stands there.
    EXPECT_EQ(drag->DropLabel(), "UI_PLAY_AS_PERIL");
    SetPad(Vantle::PadControl::RightTrigger, 0);
    peril.ChangeState<CardIdleState>();

    // In his own turn no card may hurt him, but that shows only once it is played.
    rival.SetTurnState(TurnState::TakingTurn);
    UICardController& picnic = Take("TRK30");
    Hand().SetSelectedCardController(&picnic);
    picnic.ChangeState<CardSelectedState>();
    SetPad(Vantle::PadControl::RightTrigger, 1);
    Gate().SetSelectedTilePos(beside->MapPos());
    Seconds(0.2f);
    drag = dynamic_cast<const CardDraggingState*>(picnic.CurrentState());
    ASSERT_TRUE(drag);
    // Allowing the drop is the point: a refusal while the card is still held would give the rival
    // away.
    EXPECT_TRUE(drag->AllowsDrop());
    Press(Vantle::PadControl::Action1);
    EXPECT_TRUE(RunUntil([&] { return picnic.IsIn<CardIdleState>(); }, 10));
    // The card has come back unspent. It is looked up by its instance, so another card of the same
    // kind would not do.
    EXPECT_TRUE(Me().FindCardByInstanceId(picnic.Card()->InstanceId()));
    Vantle::Input::Reset();
}

TEST_F(HandInMatch, OneButtonOfThePadTakesACardUpAndPlaysItWithoutAStep) {
    using enum Vantle::PadControl;
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::Gold, 5);
    OwnHero().Hero()->ApplyBounty(BountyLevel::Wanted);
    // Weak, because the controller is destroyed once the card is played, and the end of the test
    // waits for just that.
    const Vantle::WeakReference<UICardController> pardon = &Take("TRK26");
    TakeUpPad();
    Hand().SetSelectedCardController(pardon);
    pardon->ChangeState<CardSelectedState>();
    Press(Action1);
    ASSERT_TRUE(pardon->IsIn<CardDraggingState>());
    // The other button puts the card back without playing it, so the same card can be taken up
    // again below.
    Press(Action2);
    ASSERT_TRUE(pardon->IsIn<CardSelectedState>());

    Press(Action1);
    Seconds(0.2f);
    // Counts the requests to select a tile. If the press that plays the card were also read as a
    // choice of tile, the hero would set off as well.
    struct {
        int Tiles = 0;
        void Count(Tile*) { ++Tiles; }
    } selected;
    // Declared after the counter and so destroyed before it, which means that the register can't
    // outlive the object its handler points to.
    Common::MessageRegister messages;
    messages.Add<PlayerInput::Message::SelectTile>(&selected, &decltype(selected)::Count);
    Press(Action1);
    EXPECT_EQ(selected.Tiles, 0);
    EXPECT_TRUE(RunUntil([&] { return !pardon; }, 10));
    Vantle::Input::Reset();
}

TEST_F(HandInMatch, PadPutsADrawnCardAwayForALessonThatHasTakenTheInput) {
    UICardController& card = FirstCard();
    TakeUpPad();
    Hand().SetUICardDisplayState(card, CardDisplayState::CardDrawFocused);
    // The hold lasts to the end of the test. Putting a card away is neither playing nor moving, so
    // it has to work under it.
    const Vantle::Hold lesson = Gate().Block({InputKind::PlayCard, InputKind::Move});
    Seconds(0.2f);
    Press(Vantle::PadControl::DPadDown);
    EXPECT_TRUE(card.IsIn<CardIdleState>());
    Vantle::Input::Reset();
}

TEST_F(HandInMatch, OnlyACardThatCanBePlayedBeckons) {
    CreatureStats& stats = *OwnHero().CreatureStats();
    stats.SetStat(CreatureStatsType::Gold, 0);
    UICardController& pardon = Take("TRK26");
    // Also checks that the glow and the remark exclude each other: a card either beckons or says
    // why it can't be played.
    const auto beckons = [&](UICardController& card) {
        const bool glows = card.CardGlowEnabled() != UICardController::CardGlowState::Off;
        EXPECT_NE(glows, card.CardValidationErrorController->IsVisible());
        return glows;
    };
    pardon.ChangeState<CardSelectedState>();
    EXPECT_FALSE(beckons(pardon));
    // The gold changes while the card stays selected, so the card has to notice this by itself.
    stats.SetStat(CreatureStatsType::Gold, 5);
    Seconds(0.5f);
    EXPECT_TRUE(beckons(pardon));

    UICardController& knock = Take("MAG23");  // for an empty tile, and from home it reaches none
    knock.ChangeState<CardSelectedState>();
    EXPECT_FALSE(beckons(knock));
}

TEST_F(HandInMatch, WhatWasSaidOfACardGoesWhenAnotherIsTaken) {
    // The front card is looked up before the new one is added, and the new one goes to the back,
    // so these are two cards.
    UICardController &refused = FirstCard(), &next = Take("TRK26");
    const UIValidationErrorMessageController& remark = *refused.CardValidationErrorController;
    refused.Remark("VALIDATIONCODE_CANTAFFORDCARD");
    ASSERT_TRUE(remark.IsVisible());
    next.ChangeState<CardSelectedState>();
    EXPECT_FALSE(remark.IsVisible());
}

TEST_F(HandInMatch, WhatWasReadWhileTheCardWasHeldGoesSoonAfterIt) {
    UICardController& refused = FirstCard();
    // A remark that repeats what is already shown does not start its time anew: 5 seconds after
    // the refusal it is gone. Another text is news, gets its own time and is still there after one
    // second.
    for (const bool isNews : {false, true}) {
        refused.Refuse("VALIDATIONCODE_CANTAFFORDCARD");
        Seconds(4);
        refused.Remark(isNews ? "UI_CARD_DROPPED_BESIDE" : "VALIDATIONCODE_CANTAFFORDCARD");
        Seconds(1);
        EXPECT_EQ(refused.CardValidationErrorController->IsVisible(), isNews);
    }
}

TEST_F(HandInMatch, RefusedRequestReturnsTheCardAndIsNotSentAgain) {
    UICardController& card = FirstCard();
    int requests = 0;
    // The callback stands for the request sent to the rules, and the counter shows how often that
    // happens.
    CardWaitForMessageState::Request(card, [&] { ++requests; });
    EXPECT_FALSE(card.IsInFan());
    // The failure names another card, so this one has to go on waiting. The hand needs at least
    // two cards for that.
    Player::Message::DevourCardFailed::Send(&Me(), Hand().CardControllers().back()->Card());
    EXPECT_TRUE(card.IsIn<CardWaitForMessageState>());
    Player::Message::DevourCardFailed::Send(&Me(), card.Card());
    EXPECT_TRUE(card.IsInFan());

    // Entered directly this time, without a request. The change of authority must find nothing
    // left over from the refused one to send again, so the count stays at 1.
    card.ChangeState<CardWaitForMessageState>();
    BaseGame::Message::AuthoritySwitched::Send(Me().Info().Id, Me().Info().Id);
    EXPECT_EQ(requests, 1);
}

TEST_F(HandInMatch, CardsThatLeaveTheHandLeaveTheScreen) {
    // Initialised from left to right: the new card is appended first, then the front and the
    // second card are picked, so three different controllers are watched.
    const Vantle::WeakReference<UICardController> asked = &Take("MAG06"), taken = &FirstCard(),
                                                  discarded = Hand().CardControllers()[1];
    // This card is waiting for an answer when it is removed. That must not keep it on the screen.
    CardWaitForMessageState::Request(*asked, [] {});
    Me().RemoveCard(asked->Card());
    Me().RemoveCard(taken->Card());
    Me().DiscardCard(discarded->Card());
    Frames(3);
    // Removed cards go within three frames. The discarded one stays on to dissolve and is gone a
    // second later.
    EXPECT_FALSE(taken || asked);
    ASSERT_TRUE(discarded);
    EXPECT_TRUE(discarded->Dissolve->IsDissolving());
    Seconds(1);
    EXPECT_FALSE(discarded);
}

TEST_F(HandInMatch, BurnOfAHiddenCardStillEnds) {
    const Vantle::WeakReference<UICardController> card = MakeItem();
    // Hidden before the burn begins, so there is nothing to be seen dissolving. The callback has
    // to come and the card has to go nevertheless, or whoever waits for the burn would be stuck.
    card->SceneObject().SetActive(false);
    bool isBurnt = false;
    card->PlayBurnEffect([&] { isBurnt = true; });
    Frames();
    EXPECT_TRUE(isBurnt);
    EXPECT_FALSE(card);
}

TEST_F(HandInMatch, SlotLandsItsCardAfterTheOldOneHasBurnt) {
    UICardSlot& slot = MakeSlot();
    const Vantle::WeakReference<UICardController> old = MakeItem();
    // Nobody waits for this first card, so it gets no transaction.
    slot.GiveUICard(old, nullptr, true);
    Seconds(1.5f);
    EXPECT_TRUE(old->IsIn<CardDroppedState>());
    // Makes 1.9 seconds in all: the card lands somewhere between 1.5 and 1.9 seconds after it was
    // given.
    Seconds(0.4f);
    EXPECT_TRUE(old->IsIn<CardEquippedState>());

    const TransactionPtr equipped = SimpleTransaction::Create();
    slot.GiveUICard(MakeItem(), equipped, true);
    // The old card has burnt by now, but the new one is still on its way. It therefore takes
    // longer than a card that goes to an empty slot.
    Seconds(1.5f);
    EXPECT_FALSE(old);
    EXPECT_FALSE(equipped->Completed());
    Seconds(1);
    EXPECT_TRUE(equipped->Completed());
}

TEST_F(HandInMatch, SlotReleasesTheRulesHoweverAFlightEnds) {
    // Three ways to cut a flight short: the slot is cleared, the shelf closes, or the slot is
    // hidden.
    const std::function<void(UICardSlot&)> endings[] = {
        [](UICardSlot& slot) { slot.ClearUICard(false); }, [](UICardSlot& slot) { slot.OnShelfCloseEnd(); },
        [](UICardSlot& slot) { slot.SceneObject().SetActive(false); }};
    for (const auto& end : endings) {
        UICardSlot& slot = MakeSlot();
        int completions = 0;
        slot.GiveUICard(MakeItem(), SimpleTransaction::Create([&] { ++completions; }), true);
        // Called before a single frame has run, so the card has hardly left.
        end(slot);
        Seconds(2);
        // Exactly one: with none the rules would wait for ever, and a second would answer
        // something already finished.
        EXPECT_EQ(completions, 1);
    }
}

TEST_F(HandInMatch, ForcedEquipEndsWithoutAShelfAndRestoresCardInput) {
    // Kept through the first equip, so that afterwards the input returns to what this hold allows,
    // UnfocusOnly, and not to Active.
    Vantle::Hold draw = Gate().KeepCardsInHand();
    const TransactionPtr shown = SimpleTransaction::Create();
    Root().Present<CardAffectingPlayerState>("Equip")->ForceEquipCard(FirstCard().Card(), 0,
                                                                      ForceEquipCardSource::Explore, shown);
    Seconds(1);
    EXPECT_FALSE(shown->Completed());
    EXPECT_EQ(Gate().CardInputState(), CardInputState::Inactive);
    Seconds(1);
    EXPECT_TRUE(shown->Completed());
    EXPECT_FALSE(Root().PushedState());
    EXPECT_EQ(Gate().CardInputState(), CardInputState::UnfocusOnly);

    draw.Release();
    // Taken before the equip and released in the middle of it. The input has to stay correct
    // though the holds don't end in the reverse order of their beginning.
    Vantle::Hold reading = Gate().SuspendCardInput();
    Root().Present<CardAffectingPlayerState>("Equip")->ForceEquipCard(
        FirstCard().Card(), 0, ForceEquipCardSource::Explore, SimpleTransaction::Create());
    reading.Release();
    Seconds(2);
    EXPECT_EQ(Gate().CardInputState(), CardInputState::Active);
}

TEST_F(HandInMatch, AFightDoesNotWaitForACardToComeToRestOnceTheRulesHaveEquippedIt) {
    // Optional, so that a transaction which has not completed yet can be told from one that found
    // no room.
    std::optional<bool> madeRoom;
    // MakeRoom is asked from inside the completion, the earliest moment at which the rules count
    // the card as equipped. At that point the state has to give way.
    Root().Present<CardAffectingPlayerState>("Equip")->ForceEquipCard(
        FirstCard().Card(), 0, ForceEquipCardSource::Explore,
        SimpleTransaction::Create([&] { madeRoom = Root().MakeRoom(); }));
    EXPECT_FALSE(Root().MakeRoom());
    EXPECT_TRUE(RunUntil([&] { return madeRoom.has_value(); }, 5));
    EXPECT_TRUE(madeRoom.value_or(false));
}

TEST_F(HandInMatch, AnExplorationLastsUntilTheFollowerThatItBringsIsInHisPlace) {
    // Without its own delay, the exploration can be held up only by the follower.
    Root().Present<ExploreGameState>("Explore")->ExploreEndDelay = 0;
    const TransactionPtr shown = SimpleTransaction::Create(), ended = SimpleTransaction::Create();
    // The end of the exploration is sent right after this, while the card is still on its way to
    // its place.
    Player::Message::ForceEquipCard::Send(&Me(), FirstCard().Card(), 0, false, ForceEquipCardSource::Explore,
                                          shown);
    ExploreResolution resolution;
    resolution.ResolutionType = ExploreResolutionType::ForceEquipCard;
    ExploreManager::Message::End::Send(OwnHero().Hero(), resolution, nullptr, ended);
    Seconds(1);
    EXPECT_FALSE(shown->Completed());
    EXPECT_FALSE(ended->Completed());
    EXPECT_TRUE(RunUntil([&] { return ended->Completed(); }, 2));
}

// In a timed match, whoever has gone away would keep the others waiting for ever.
TEST_F(HandInMatch, AFoundCardThatNobodyTakesGoesToTheHandWhenItsTimeIsUp) {
    // Switches the short timers on in the running match, before the exploration begins.
    Game::Instance()->ChangeGameplayOption(
        &GameDatabase::Lookup<GameplayModifierAsset>(GameDatabaseAssetId("GM_TIMERS"))->Data,
        &GameDatabase::Lookup<GameplayModifierTimersAsset>(GameDatabaseAssetId("GMT_SHORT"))->Data);
    Root().Present<ExploreGameState>("Explore");
    Me().AddTemporaryCardAsAuthority(GameDatabaseAssetId("MAG06"), CardSource::Dungeon,
                                     CardDisplayState::CardDrawFocused);
    const TransactionPtr ended = SimpleTransaction::Create();
    ExploreResolution resolution;
    resolution.ResolutionType = ExploreResolutionType::Card;
    ExploreManager::Message::End::Send(OwnHero().Hero(), resolution, nullptr, ended);
    // Nobody touches the found card. The exploration has to hold for these 11 seconds and end by
    // itself within the 3 that follow.
    Seconds(11);
    EXPECT_FALSE(ended->Completed());
    EXPECT_TRUE(RunUntil([&] { return ended->Completed(); }, 3));
}

TEST_F(HandInMatch, RivalsCardIsShownBeforeItActsAndThenBurns) {
    Player& rival =
        **std::ranges::find_if(Match().Players(), [](const Player* player) { return player != &Me(); });
    rival.AddTemporaryCardAsAuthority(GameDatabaseAssetId("MAG01"), CardSource::Debug,
                                      CardDisplayState::Idle);
    Seconds(1);
    // Read before the card is played, as the value to compare with while the card is shown and
    // after it has acted.
    const int health = OwnHero().CreatureStats()->Health();
    Card* spark = rival.Cards().back();
    rival.PlayCardOnCreature(spark, &OwnHero(),
                             OwnHero().PrecalculateCardEffects(spark, Match().SyncRandom()),
                             Transaction<CardEffectResult>::Create([](CardEffectResult) {}));
    ASSERT_TRUE(RunUntil([] { return dynamic_cast<CardAffectingPlayerState*>(Root().PushedState()); }, 5));
    const Vantle::WeakReference<UICardController> shown =
        UIHighlightLayout::Instance()->SceneObject().ComponentBelow<UICardController>();
    // Long enough for the card to be read. It is still shown and has not done any harm yet.
    Seconds(0.9f);
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->Card(), spark);
    EXPECT_EQ(OwnHero().CreatureStats()->Health(), health);

    EXPECT_TRUE(RunUntil([] { return !Root().PushedState(); }, 10));
    // The card takes one point of health, and by the time the state has gone it has done so.
    EXPECT_EQ(OwnHero().CreatureStats()->Health(), health - 1);
    EXPECT_FALSE(shown);
}

// What waits for the player on the tile begins only after he has read whose card led him there.
TEST_F(HandInMatch, WhoeverIsLedAstrayReadsWhoseCardItWas) {
    Player& rival =
        **std::ranges::find_if(Match().Players(), [](const Player* player) { return player != &Me(); });
    rival.AddTemporaryCardAsAuthority(GameDatabaseAssetId("TRK13"), CardSource::Debug,
                                      CardDisplayState::Idle);
    Seconds(1);
    Card* signpost = rival.Cards().back();
    StatusEffect* effect = nullptr;
    rival.PlayCardOnCreature(signpost, &OwnHero(),
                             OwnHero().PrecalculateCardEffects(signpost, Match().SyncRandom()),
                             Transaction<CardEffectResult>::Create([](CardEffectResult) {}));
    // Besides answering, the call fills in effect, which the message below needs.
    const auto isMisled = [&] {
        return OwnHero().StatusEffectManager()->DoesGrantSimplePersistentEffect(
            SimplePersistentEffectType::Misleading, effect);
    };
    // Also waits until the display of the played card is over, so that what is shown later can
    // only come from the hero being led astray.
    ASSERT_TRUE(RunUntil([&] { return isMisled() && !Root().PushedState(); }, 15));

    // The two messages stand in for a real walk: the effect triggers, then the move ends.
    PersistentEffect::Message::RecurringEffectTriggered::Send(effect, &OwnHero(), &OwnHero());
    const TransactionPtr moved = SimpleTransaction::Create();
    Creature::Message::MoveEnd::Send(&OwnHero(), moved, LogTag::Gameplay);
    Seconds(2);
    // The end of the move is held up while the caption is being read.
    EXPECT_FALSE(moved->Completed());
    const std::string caption = UIHighlightLayout::Instance()->Caption->Text();
    EXPECT_TRUE(caption.starts_with(NameOfCreature(*rival.Creature()))) << caption;
    EXPECT_TRUE(RunUntil([&] { return moved->Completed(); }, 5));
    EXPECT_FALSE(Root().PushedState());
}

TEST_F(HandInMatch, NamesInACrowdedHandKeepClearOfTheNextCard) {
    // A hand that already has seven cards is left as it is. From 4 cards the loop runs three
    // times.
    while (Me().Cards().size() < 7) {
        Me().AddTemporaryCardAsAuthority(GameDatabaseAssetId("MAG06"), CardSource::Debug,
                                         CardDisplayState::Idle);
        Seconds(1);
    }
    // The fourth card has neighbours on both sides, so a part of it is covered.
    UICardController& covered = *Hand().CardControllers()[3];
    const UILabel& title = *covered.Face()->TitleLabel.Target();
    // The position is the middle of the title, so half of the printed width is added to get its
    // right end. A middle at -6 and a width of 38 give 13, which still fits.
    EXPECT_LT(title.Transform().LocalPosition().x + title.PrintedSize().x / 2, 14);
    covered.ChangeState<CardFocusState>();
    Frames(2);
    // A card in focus is not covered, so its title goes back to the middle.
    EXPECT_EQ(title.Transform().LocalPosition().x, 0);
}

TEST_F(HandInMatch, RefusalOfACardAtTheEdgeIsReadWhole) {
    UICardController& card = *MakeItem();
    // Close to the lower right corner, where a remark placed in the usual way would reach over the
    // edge.
    card.Transform().SetPosition({630, -350, 0});
    card.Refuse("VALIDATIONCODE_NOTVALIDCARDTARGET");
    Seconds(0.5f);
    const auto corners = card.CardValidationErrorController->BackgroundSprite->WorldCorners();
    // The origin is the middle of the screen, so the edges lie at half of the visible size: 640
    // and -360 for 1280 by 720. The remark has to touch both and not pass them.
    EXPECT_NEAR(corners[2].x, Vantle::UIRoot::VisibleSize().x / 2, 0.1f);
    EXPECT_NEAR(corners[0].y, -Vantle::UIRoot::VisibleSize().y / 2, 0.1f);
}

TEST_F(HandInMatch, RelativeTweenCountsFromWhereTheCardIs) {
    auto& element = *MakeItem()->SceneObject().Component<UIFanElement>();
    element.Transform().SetPosition({30, 10, 0});
    element.TweenToPoseRelative({{5, 20, 0}, {}}, {0.1f});
    Seconds(0.2f);
    // 30 + 5 and 10 + 20: the offset is added to where the card was, and the tween ends exactly
    // there.
    EXPECT_EQ(element.Transform().Position(), Vantle::Vector3(35, 30, 0));
}

TEST_F(HandInMatch, ACardAimedAtAGuardWarnsOfTheBountyThatItWouldBring) {
    const QuorvelEngine::Tile& guarded = *Match().KingsGuards().front()->GetTile();
    // A place from which the guard can be reached: a neighbouring tile without a creature and
    // outside the palace.
    const auto beside = std::ranges::find_if(guarded.AdjacentTiles(), [](const QuorvelEngine::Tile* tile) {
        return !tile->GetCreature() && tile->Category() != QuorvelEngine::TileCategory::Palace;
    });
    OwnHero().SnapPosition((*beside)->MapPos(), false);
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::Magic, 9);
    UICardController& spell = Take("MAG01");
    auto& tile = *MapController::Instance()
                      ->GetTileController(guarded.MapPos())
                      ->SceneObject()
                      .Component<TileDropContainer>();
    // The round without a bounty has to come first, because the bounty stays on the hero once it
    // is applied.
    for (const bool isWanted : {false, true}) {
        if (isWanted) OwnHero().Hero()->ApplyBounty();
        // Clears what the round before has shown, so that the check below sees just this one.
        spell.CardValidationErrorController->HideValidationError();
        tile.OnDragEnter(spell);
        // The warning is not a refusal: the card may be dropped in both rounds.
        EXPECT_TRUE(tile.CanDrop(spell));
        // Somebody not yet wanted is warned; for somebody who already is, nothing is said.
        EXPECT_NE(spell.CardValidationErrorController->IsVisible(), isWanted);
    }
}

TEST_F(HandInMatch, ACardForAnyTileIsRefusedWithWhatTheTileIs) {
    UICardController& fog = Take("MAG46");
    const auto refusalOn = [&](const QuorvelEngine::Tile& tile) {
        // Hides the earlier remark, so that the text read below belongs to this tile.
        fog.CardValidationErrorController->HideValidationError();
        auto& place = *MapController::Instance()
                           ->GetTileController(tile.MapPos())
                           ->SceneObject()
                           .Component<TileDropContainer>();
        place.OnDragEnter(fog);
        EXPECT_FALSE(place.CanDrop(fog));
        return fog.CardValidationErrorController->TextLabel->PlainText();
    };
    // Keeps the tile itself, which stays the same when the hero leaves it on the next lines.
    const QuorvelEngine::Tile& home = *OwnHero().GetTile();
    const auto outside = std::ranges::find_if(
        home.AdjacentTiles(), [](const QuorvelEngine::Tile* tile) { return !tile->GetCreature(); });
    // The hero steps out so that his home is empty. The refusal there then speaks of the ground
    // and not of who stands on it.
    OwnHero().SnapPosition((*outside)->MapPos(), false);
    EXPECT_EQ(refusalOn(*Match().King()->Creature()->GetTile()), "Not in the palace");
    EXPECT_EQ(refusalOn(home), "Not on clan grounds");
}

// Runs the match with a hero who brews, and loads the creatures in addition to the cards. The
// entry ends with the comma that HandInMatch needs.
class CroneInMatch : public HandInMatch {
protected:
    CroneInMatch()
        : HandInMatch(GameDatabaseAssetId("Bear04"),
                      R"("Creatures": {"From": "creatures/Creatures", "Layer": "Default"},)") {}
};

TEST_F(CroneInMatch, SpellDroppedOnHerIsDevoured) {
    // The cauldron needs a place on the screen before a card can be sent there.
    EXPECT_TRUE(CardSurroundings::CauldronPoint());
    Me().AddTemporaryCardAsAuthority(GameDatabaseAssetId("MAG01"), CardSource::Debug, CardDisplayState::Idle);
    Seconds(1);
    const Vantle::WeakReference<UICardController> spell = Hand().CardControllers().back();
    auto& tile = *MapController::Instance()
                      ->GetTileController(OwnHero().MapPos())
                      ->SceneObject()
                      .Component<TileDropContainer>();
    // The card enters first and is asked about afterwards, in the order in which a real drag calls
    // the container.
    tile.OnDragEnter(*spell.Target());
    ASSERT_TRUE(tile.CanDrop(*spell.Target()));
    tile.SceneObject().Component<CreatureCardDropAdapter>()->DragPose.Position = {0, 2, 0};
    // The pose set on the adapter has to come back from the container, which shows that the tile
    // passes the question on to the creature.
    EXPECT_EQ(tile.GetRelativePose({}).Position.y, 2);
    tile.DropItem(*spell.Target());

    EXPECT_TRUE(RunUntil([&] { return !spell; }, 5));
    // The spell leaves exactly one symbol in the brew.
    EXPECT_EQ(Me().Hero()->CauldronCrone()->BrewedSymbols(), std::vector{DiceSymbol::Sun});
}

}  // namespace

}  // namespace Veskaran::QuorvelVantle
