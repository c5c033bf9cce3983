/*
 * Plays dice rolls on the real table and holds what the dice show against what the rules have
 * counted. A typical test calls Begin, throws the left dice through Hand, lets RollToTheEnd carry
 * the combat to its resolution, and compares the grids with the pool's results. Pool and grids are
 * filled by separate calls, so a test that changes one by hand has to mind the other. Simulated
 * time moves on through Seconds, Frames, RunUntil or FrameLoop::Update, so a check right after
 * another call sees the table before the next frame.
 */
#include <limits>
#include <map>
#include <set>

#include "assets/DiceAssets.h"
#include "client/dice/DiceBoxBuilder.h"
#include "client/dice/DiceFlickArrow.h"
#include "client/dice/DiceFlickListener.h"
#include "client/fx/ParticleSystemController.h"
#include "client/session/options/OptionsController.h"
#include "common/core/Random.h"
#include "data/GameDatabase.h"
#include "engine/cards/Card.h"
#include "engine/cards/DeckManager.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceRollResolver.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/Game.h"
#include "engine/core/GameplayModifiers.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/effects/StatusEffectConfig.h"
#include "engine/events/NetworkDiceLaunchInfo.h"
#include "engine/events/NetworkGameEvents.h"
#include "stage/input/Input.h"
#include "stage/render/Camera.h"
#include "stage/render/Image.h"
#include "stage/render/Texture.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/ui/UIText.h"
#include "stage/window/FrameLoop.h"
#include "stage/window/Screen.h"
#include "tests/client/dice/DiceFight.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// The helpers that read Pool count on Begin having given each side its creature; ChooseHouseRule
// is called before Begin.
class DiceTest : public DiceFight {
protected:
    static DiceFlickListener& Hand() {
        return *Waiting(Side::Left).SceneObject().Component<DiceFlickListener>();
    }

    // In place of the first one of its kind.
    template <class Option>
    static void ChooseHouseRule(const Option& option) {
        // Returns right after the change, so the loop does not go on over the modifiers once one
        // was replaced. If no active one has the type, nothing changes.
        for (const auto& [rule, chosen] : Game::Instance()->ActiveGameplayModifiers())
            if (dynamic_cast<const Option*>(chosen))
                return Game::Instance()->ChangeGameplayOption(rule, &option);
    }
    static void ExpectTheRulesFaces(Side side) {
        const DiceRollResolver& roll = *Pool(side).RollResolver();
        const GridSet& grids = Dice().SideGridSet(side);
        for (const auto& [grid, results] :
             {std::pair(grids.Hit, roll.HitResults()), {grids.Block, roll.BlockResults()}}) {
            // Guards the index into results below. A failed ASSERT leaves this helper only, not
            // the test that called it.
            ASSERT_EQ(grid->Count(), int(results.size()));
            // Compares position by position, so the dice must also lie in the order in which the
            // resolver lists its results.
            for (int i = 0; i < grid->Count(); ++i)
                EXPECT_EQ(grid->Peek(i)->Value(), results[size_t(i)].Symbol);
        }
        EXPECT_TRUE(grids.Unresolved->IsEmpty());
    }
    void ExpectTheDamageOfAPeerWithoutAScreen() {
        // Works out the damage from the same two pools without any table, before the clash is
        // played, to have a figure to compare with.
        CombatResult unseen(&OwnHero(), Foe);
        unseen.QuickBattleResolution(&Pool(Side::Left), &Pool(Side::Right));
        ASSERT_TRUE(Clash());
        for (const CombatRole role : {CombatRole::Attacker, CombatRole::Defender})
            EXPECT_EQ(Match().Combat()->Result()->GetDamageTaken(role), unseen.GetDamageTaken(role));
    }
    static void Lock(Side side, const std::vector<DiceResolution>& resolutions) {
        const auto who = CombatantType(side);
        std::vector<SymbolResolutionData> dice;
        for (const DiceResolution resolution : resolutions)
            dice.push_back(*Pool(side).RollResolver()->ResolveFromLockedResolution(resolution));
        // An empty pool takes no locked dice.
        Pool(side).AddDice({}, who, 1);
        // The pool gets the resolutions and the table the symbols made from them; both come from
        // one list, so rules and grids can agree. The spare die that opened the pool is taken out
        // again afterwards.
        Pool(side).AddExtraLockedResolutions(DiceSource::Card, resolutions);
        Pool(side).RemoveDice({}, who, 1);
        Dice().StartRoutine(Dice().ResolveExtraLockedDiceCoroutine({}, dice, who, &Pool(side)));
        // Allows .4 seconds for each die and one step more: four dice get 2 seconds.
        Seconds(.4f * float(dice.size() + 1));
    }
    // Throws what explodes, as the figures do.
    bool RollToTheEnd() {
        // The creatures are parameters, not captures: a coroutine keeps its parameters, while the
        // lambda object itself is gone after this statement. The loop has no end of its own and
        // looks once a frame for explosions to throw.
        Dice().StartRoutine([](Creature* own, Creature* foe) -> Vantle::Routine {
            for (;; co_await Vantle::NextFrame())
                for (Creature* creature : {own, foe})
                    if (creature->CurrentDiceRollConfig()->NeedsExplodeRoll()) creature->RollExplodes();
        }(&OwnHero(), Foe));
        return FinishRolling();
    }
};

TEST_F(DiceTest, ADieShowsNoSymbolUntilItIsThrown) {
    Begin(1, 1);
    PhysicalDie& die = *Waiting(Side::Left).Peek(0);
    const auto shows = [&](const char* part) { return die.Model()->Node(part)->SceneObject().ActiveSelf(); };
    EXPECT_TRUE(shows("Unknown") && !shows("Symbols"));
    // The check follows without a frame in between, so the symbols have to appear with the throw
    // itself.
    die.Roll({0, 2, 0}, {}, {}, {}, nullptr);
    EXPECT_TRUE(shows("Symbols") && !shows("Unknown"));
}

TEST_F(DiceTest, ADieTurnedAtRandomLiesFlatOnAnyFaceAndGrowsOutOfNothing) {
    Begin(1, 1);
    PhysicalDie& die = *Waiting(Side::Left).Peek(0);
    std::set<BoxFace> tops;
    for (int i = 0; i < 200; ++i) {
        die.RandomizeRotation();
        // Turns the normal of the face that the die calls its top by the die's rotation. A y of 1
        // means that it points straight up, so the die is not tilted.
        ASSERT_NEAR((die.Transform().Rotation() * GetNormal(die.TopFace())).y, 1, 1e-3);
        tops.insert(die.TopFace());
    }
    // With six faces, the chance that 200 fair turns miss one of them is negligible.
    EXPECT_EQ(std::ssize(tops), PhysicalDie::FaceCount);

    die.Appear();
    // No frame has passed since Appear, so the die must start at nothing at once instead of
    // flashing up at full size.
    EXPECT_EQ(die.Transform().LocalScale().x, 0);
    Seconds(1.1f);
    EXPECT_NEAR(die.Transform().LocalScale().x, 1, 1e-3);
}

TEST_F(DiceTest, TheWordOfALargeDieStandsBelowIt) {
    Begin(1, 1);
    const PhysicalDie& die = *Dice().CreatePrologueExampleDie(SimpleTransaction::Create());
    Dice().SpinPrologueDieToFace(DiceSymbol::Sword, .1f, Vantle::EaseType::Linear);
    Seconds(1);
    const auto& word = *die.SceneObject().ComponentBelow<Vantle::UIText>();
    const float edge = die.Transform().WorldScale().z;
    EXPECT_EQ(word.Text(), "Hit");
    // Down on the table is towards smaller z. With an edge of 2 the word has to lie more than 1
    // below the centre, which is outside the die.
    EXPECT_LT(word.Transform().Position().z, die.Transform().Position().z - edge / 2);
}

TEST_F(DiceTest, ATrayGrowsAgainWhenMostOfItsDiceAreGone) {
    Begin(12, 1);
    // The twelve waiting dice are moved over by hand, without a roll; Pop returns null when the
    // grid is empty and so ends the loop.
    DiceGrid& hits = *Dice().SideGridSet(Side::Left).Hit;
    while (PhysicalDie* die = Waiting(Side::Left).Pop()) hits.PositionDie(*die);
    Seconds(1);
    EXPECT_LT(hits.Transform().LocalScale().x, .7f);
    while (hits.Count() > 2) hits.Remove(0)->RemoveInstant();
    Seconds(1);
    // Two dice of twelve are left, and the tray must be back at full size, not merely larger than
    // before.
    EXPECT_NEAR(hits.Transform().LocalScale().x, 1, .01f);
}

TEST_F(DiceTest, APlayersPictureDressesOnlyTheClassicDie) {
    const auto isPictured = [](const char* skin) {
        // Makes a new die for each question, so that its material is chosen after the latest
        // ReplaceClassic.
        auto* die = Vantle::Prefab("dice/Die").Create<PhysicalDie>(&Dice().Transform());
        die->Init(*GameDatabase::Lookup<DieAsset>(GameDatabaseAssetId(skin)), nullptr);
        return !die->Model()->SharedMaterial().Keywords().empty();
    };
    const std::string picture = Vantle::DataFolder() / "die.png";
    Vantle::ReplaceFile(picture, Vantle::Image(3, 2).EncodePng());
    DieMaterials& materials = OptionsController::Instance()->DieMaterials();
    // The first file does not exist, and the second, which does, must not make up for it.
    materials.ReplaceClassic("missing.png", picture);
    EXPECT_FALSE(isPictured("Default"));
    materials.ReplaceClassic(picture, "");
    EXPECT_TRUE(isPictured("Default"));
    EXPECT_FALSE(isPictured("OakDice"));
}

TEST_F(DiceTest, ASkinBringsItsTrailAndTheEffectsWhoseConditionHolds) {
    // The embers ask for a stat, which a die on display lacks.
    for (const auto& [skin, effects] : {std::pair("OakDice", 0), {"EmberDice", 1}, {"CrownDice", 2}}) {
        auto* die = Vantle::Prefab("dice/Die").Create<PhysicalDie>(&Dice().Transform());
        die->Init(*GameDatabase::Lookup<DieAsset>(GameDatabaseAssetId(skin)), nullptr);
        Seconds(.1f);
        // Counts the particle controllers below the die: none for OakDice, one for EmberDice,
        // whose conditional embers stay out, and two for CrownDice.
        EXPECT_EQ(std::ssize(die->SceneObject().ComponentsBelow<ParticleSystemController>()), effects)
            << skin;
    }
}

TEST_F(DiceTest, WhatACustomBundleLacksComesFromTheUsualDie) {
    DieAsset skin;
    skin.ModelPrefab = "Die";
    skin.CustomParticles[DieParticleType::SettlePierce] = "";
    auto* die = Vantle::Prefab("dice/Die").Create<PhysicalDie>(&Dice().Transform());
    die->Init(skin, nullptr);
    die->PlayParticleType(DieParticleType::SettlePierce, false, true);
    EXPECT_TRUE(die->SceneObject().ComponentBelow<ParticleSystemController>());
    // The skin lives on this stack only, so the die set up from it is removed, and a frame run,
    // before the skin goes out of scope.
    die->RemoveInstant();
    Frames(1);
}

TEST_F(DiceTest, ThrownDiceEndWithTheRulesFacesAndTheDamageOfAPeerWithoutAScreen) {
    Begin(12, 12);
    Lock(Side::Left,
         {DiceResolution::Hit, DiceResolution::Pierce, DiceResolution::Hit, DiceResolution::Block});
    Lock(Side::Right, {DiceResolution::Reflect, DiceResolution::Block, DiceResolution::Reflect});
    // Locked dice already lie on the table here, but they must not count as a roll.
    EXPECT_FALSE(Dice().CreatureHasRolled(&OwnHero()));
    Hand().RollAutomatically();
    // The second call finds the dice already on their way and must not disturb the count or the
    // faces checked below.
    Hand().RollAutomatically();
    ASSERT_TRUE(RollToTheEnd());
    EXPECT_EQ(Pool(Side::Left).UnrolledCount(), 0);
    ExpectTheRulesFaces(Side::Left);
    ExpectTheRulesFaces(Side::Right);
    ExpectTheDamageOfAPeerWithoutAScreen();
}

TEST_F(DiceTest, DiceThatHaveComeToRestLeaveTheFaceFree) {
    Vantle::SceneObject& mark = Vantle::World::NewObject("Face");
    mark.SetTag("FaceLeft");
    Begin(12, 0);
    Hand().RollAutomatically();
    int resting = 0;
    // The expectations inside run at each poll, not just at the end, so they watch the dice while
    // others are still in the air.
    EXPECT_TRUE(RunUntil([&] {
        const Vantle::Vector3 face =
            Dice().UIToDicePoint(mark.Transform().Position(), Dice().LeftGridSet).ToGround();
        for (const PhysicalDie* die : Hand().ActiveDice)
            if (die && die->IsFrozen()) {
                // Counts sightings, not dice: one die at rest during ten polls adds ten. It only
                // has to end above zero, which proves that the distance was checked at all.
                ++resting;
                // Both points are brought to the ground first, so height does not add to the
                // distance.
                EXPECT_GT(Distance(die->Transform().Position().ToGround(), face), 2.6f);
            }
        return Hand().ActiveDice.empty();
    }));
    EXPECT_GT(resting, 0);
}

TEST_F(DiceTest, FacesThatAPeerTellsWithoutThrowingAreShownAndCounted) {
    Begin(4, 0);
    // One face for each of the four dice, set before the quick roll that uses them.
    Pool(Side::Left)
        .SetPresetRollResults({DiceSymbol::Sword, DiceSymbol::Shield, DiceSymbol::Rot, DiceSymbol::Sword});
    Pool(Side::Left).QuickRollDice();
    ASSERT_TRUE(RollToTheEnd());
    ExpectTheRulesFaces(Side::Left);
    ASSERT_TRUE(Clash());
    // Two swords against a foe without dice make 2 - 0 = 2; the shield and the Rot add nothing.
    EXPECT_EQ(Match().Combat()->Result()->GetDamageTaken(Foe), 2);
}

TEST_F(DiceTest, AMissThatAnItemLetsBlockNamesTheItem) {
    constexpr const char* PotLid = "ITM11";
    Card* lid =
        Match().DeckManager()->CreateTemporaryCard(GameDatabaseAssetId(PotLid), Match().GenerateInstanceId());
    OwnHero().EquipCard(lid, {}, OwnHero().PrecalculateCardEffects(lid, Random::DefaultRandom()), 0,
                        SimpleTransaction::Create());
    // Gives the equipping time to finish before the combat starts.
    Seconds(1);
    Begin(3, 0);
    Pool(Side::Left).SetPresetRollResults({DiceSymbol::Rot, DiceSymbol::Shield, DiceSymbol::Rot});
    Pool(Side::Left).QuickRollDice();
    ASSERT_TRUE(RollToTheEnd());
    const DiceGrid& blocks = *Dice().SideGridSet(Side::Left).Block;
    // The shield and one of the two Rots: the lid turns a single miss into a block.
    ASSERT_EQ(blocks.Count(), 2);
    // Compares two truth values, so it checks both ways: the Rot has to name the lid, and the
    // shield must not.
    for (int i = 0; i < blocks.Count(); ++i)
        EXPECT_EQ(blocks.Peek(i)->Origin.starts_with("Pot Lid: "),
                  blocks.Peek(i)->Value() == DiceSymbol::Rot);
}

TEST_F(DiceTest, ABurnedCardTurnsAWaitingDieAndAFailedBurnGivesItsDieBack) {
    Begin(3, 0);
    Card* card = Match().LocalPlayer()->Cards().front();
    Pool(Side::Left).ReserveDieForBurning();
    // The pointer is kept because the die is to be looked at again after the card has turned it;
    // at() throws if none was reserved.
    const PhysicalDie* burned = Hand().ReservedDiceForBurning.at(0);
    Pool(Side::Left).ResolveBurnDie(card);
    EXPECT_EQ(burned->Value(), card->Symbol());

    // The second card comes too late: the last waiting die has been thrown.
    Pool(Side::Left).ReserveDieForBurning();
    Hand().RollAutomatically();
    Seconds(.5f);
    // The rules hear of the failed burn first, then the pool lets go of the die that it had set
    // aside.
    Match().LocalPlayer()->BurnCardFailed(card->InstanceId(), false);
    Pool(Side::Left).ReleaseReservedDie();
    // Of three dice, one was burned, one thrown, and the reserved one is back to wait.
    EXPECT_EQ(Waiting(Side::Left).Count(), 1);
    ASSERT_TRUE(RollToTheEnd());
    // Also demands an empty waiting grid, so the returned die has to be thrown as well.
    ExpectTheRulesFaces(Side::Left);
}

// In place of the match, which would tell the table to roll them.
struct ThrownDice {
    // Collects the dice of all throws in one row: 1000 throws of 6 dice make 6000 entries.
    std::vector<NetworkDiceLaunchInfo> Dice;

    void OnLaunch(InstanceId, QuorvelEngine::Side, std::vector<NetworkDiceLaunchInfo> dice) {
        Dice.insert(Dice.end(), dice.begin(), dice.end());
    }
};

TEST_F(DiceTest, ADieLeavesTheHandOnEachFaceEquallyOften) {
    constexpr int Throws = 1000, DicePerThrow = 6;
    Begin(DicePerThrow, 0);
    ThrownDice thrown;
    NetworkGameEvents::LaunchDice::RegisterCallback(&thrown, &ThrownDice::OnLaunch);
    // A fixed seed makes the sequence repeatable, so the test does not fail by chance now and
    // then.
    Random::DefaultRandom().Reinitialise(1);
    for (int i = 0; i < Throws; ++i) {
        // The qualified name calls the version of DiceRoller directly, past any override in the
        // flick listener.
        Hand().DiceRoller::LaunchDice({});
        // Cleared by hand, so that the next pass starts with no launch pending.
        Hand().IsLaunchPending = false;
    }
    std::map<BoxFace, int> counts;
    // A single die serves as the gauge: it takes on each recorded rotation in turn and tells which
    // face would be on top.
    PhysicalDie& die = *Waiting(Side::Left).Peek(0);
    for (const NetworkDiceLaunchInfo& info : thrown.Dice) {
        die.Transform().SetRotation(info.InitialRotation);
        ++counts[die.TopFace()];
    }
    // With six faces, 6000 dice give 1000 for each.
    const double expected = double(Throws) * DicePerThrow / PhysicalDie::FaceCount;
    double chiSquare = 0;
    // Sums the squared distance from the expected count, divided by that count. If all six faces
    // were off by 50, it would be 6 * 2500 / 1000 = 15, which passes; off by 60 gives 21.6, which
    // fails.
    for (const auto& [face, count] : counts) chiSquare += (count - expected) * (count - expected) / expected;
    // A face that never came up has no entry and adds nothing to the sum above, so it needs this
    // check of its own.
    EXPECT_EQ(std::ssize(counts), PhysicalDie::FaceCount);
    EXPECT_LT(chiSquare, 20.5);  // fair dice exceed it once in a thousand runs
}

TEST_F(DiceTest, NoThrowLeavesTheBoxAndTheRollEndsWhateverItsRecordsSay) {
    Begin(3, 0);
    constexpr float NaN = std::numeric_limits<float>::quiet_NaN();
    // Only the pool gets this die, without the pile coroutine that Begin runs. There are four dice
    // by the rules and four records, yet the wait below expects just three in flight.
    Pool(Side::Left).AddDice({}, CombatantType::PrimaryCombatant, 1);
    // In turn: a start far outside the box with huge speeds, values that are not numbers, a
    // rotation of all zeros, and a record that is blank but for its id.
    const std::vector<NetworkDiceLaunchInfo> launches{
        {Match().GenerateInstanceId(), {-900, -50, 900}, {}, {-20'000, 30'000, 20'000}, {}},
        {Match().GenerateInstanceId(), {NaN, 1, 0}, {NaN, 0, 0, 1}, {0, NaN, 0}, {NaN, 0, 0}},
        {Match().GenerateInstanceId(), {-5, 1, 0}, {0, 0, 0, 0}, {0, -40'000, 0}, {}},
        {Match().GenerateInstanceId(), {}, {}, {}, {}}};
    NetworkGameEvents::LaunchDice::SendPeer(OwnHero().InstanceId(), Side::Left, launches);
    ASSERT_TRUE(RunUntil([] { return Hand().ActiveDice.size() == 3; }));
    const Vantle::Bounds box = Dice().SceneObject().ComponentAbove<DiceBoxBuilder>()->Bounds();
    // A frame runs after each round of checks, so the dice are looked at forty times along their
    // way.
    for (int frame = 0; frame < 40; ++frame, Frames())
        for (const PhysicalDie* die : Hand().ActiveDice) {
            const Vantle::Vector3 offset = (die->Transform().Position() - box.Center).Abs();
            // Comparisons with NaN are false, so a die whose position is not a number fails here
            // too.
            ASSERT_TRUE(offset.x < box.Extents.x && offset.y < box.Extents.y && offset.z < box.Extents.z)
                << offset.ToString();
        }
    EXPECT_TRUE(RollToTheEnd());
}

TEST_F(DiceTest, DiceStayOnTheTableWhenTheWindowNarrowsInMidThrow) {
    Vantle::Screen::SetResolution(1920, 800, false);
    Begin(6, 0);
    Hand().RollAutomatically();
    // The window may change only once all six dice are under way, or this would not test a throw
    // in progress.
    ASSERT_TRUE(RunUntil([] { return Hand().ActiveDice.size() == 6; }));
    Vantle::Screen::SetResolution(900, 900, false);
    EXPECT_TRUE(RunUntil([&] { return Pool(Side::Left).RollingCount() == 0; }, 5));
    // Still runs when the wait above fails, since EXPECT does not leave the test.
    Vantle::Screen::SetResolution(1280, 720, false);
}

TEST_F(DiceTest, AThrowFromTheOtherSideOfAPeersTableIsMirrored) {
    Begin(1, 0);
    const std::vector<NetworkDiceLaunchInfo> launches{
        {Match().GenerateInstanceId(), {6, 2, 0}, {}, {-900, 0, 0}, {}}};
    NetworkGameEvents::LaunchDice::SendPeer(OwnHero().InstanceId(), Side::Right, launches);
    ASSERT_TRUE(RunUntil([] { return !Hand().ActiveDice.empty(); }));
    Frames(4);
    const float x = Hand().ActiveDice[0]->Transform().Position().x;
    // The record starts at 6 and pushes towards smaller x. Mirrored, the die starts at -6 and
    // moves towards the middle; shown as sent, it would have a positive x.
    EXPECT_TRUE(x > -6 && x < -3) << x;
}

TEST_F(DiceTest, EvenTheGentlestFlickTumblesAcrossTheTableAndSettlesSoon) {
    Begin(1, 0);
    const Vantle::WeakReference<PhysicalDie> die = Waiting(Side::Left).Peek(0);
    // Copies the place before the launch, as the die moves away from it.
    const Vantle::Vector3 start = die->Transform().Position();
    Hand().LaunchDice(Hand().FlickForce({0, 0, .1f}, 10));
    EXPECT_TRUE(RunUntil([&] { return Distance(die->Transform().Position(), start) > 3; }, 1));
    // The first wait rules out a die that hardly moves, this one a die that rolls on for too long.
    EXPECT_TRUE(RunUntil([&] { return Pool(Side::Left).RollingCount() == 0; }, 4));
}

TEST_F(DiceTest, ATouchedStickHoldsTheDiceAndAPushedOneThrowsThem) {
    using Vantle::PadControl;
    const auto push = [](PadControl control, float amount) {
        Vantle::Input::Post(Vantle::InputEvents::PadChanged{0, control, amount});
        // Keeps the control in its new position for twenty frames, so that a throw which starts a
        // little late would still be noticed.
        for (int frame = 0; frame < 20; ++frame) Vantle::FrameLoop::Update();
    };
    Begin(2, 0);
    auto* hint = Vantle::Prefab("dice/FlickArrow").Instantiate()->Component<DiceFlickArrow>();
    Hand().SetArrow(hint);
    Vantle::Input::Post(Vantle::InputEvents::PadAttached{0, "Pad", {}});
    push(PadControl::DPadUp, 1);
    push(PadControl::DPadUp, 0);
    push(PadControl::LeftStickUp, .4f);
    // Covers the D-pad press as well as the stick at .4: neither may throw the dice.
    EXPECT_FALSE(Pool(Side::Left).DiceLaunched());
    EXPECT_TRUE(hint->IsVisible());
    push(PadControl::LeftStickUp, 1);
    EXPECT_TRUE(Pool(Side::Left).DiceLaunched());
    EXPECT_FALSE(hint->IsVisible());
    // The pad is still attached and its stick fully pushed; neither may carry over into the next
    // test.
    Vantle::Input::Reset();
}

TEST_F(DiceTest, EscapePutsHeldDiceBackToBeThrownLater) {
    using Vantle::Input, Vantle::MouseButton, Vantle::InputEvents::MouseButtonChanged;
    Begin(2, 0);
    const Vantle::Vector2 dice =
        Dice().DiceCamera->WorldToScreenPoint(Waiting(Side::Left).Peek(0)->Transform().Position()).XY();
    const auto pointAt = [](Vantle::Vector2 pixel) {
        Input::Post(Vantle::InputEvents::MouseMoved{pixel});
        for (int frame = 0; frame < 2; ++frame) Vantle::FrameLoop::Update();
    };
    // Makes the same drag twice. The second round, without Escape, throws, which shows that the
    // drag is strong enough, and that dice put back can be picked up again.
    for (const bool isPutBack : {true, false}) {
        pointAt(dice);
        Input::Post(MouseButtonChanged{MouseButton::Left, true});
        // Drags in three steps, by 100, 200 and 300 pixels across and half as many along the other
        // axis, with frames in between.
        for (const float way : {100.f, 200.f, 300.f}) pointAt(dice + Vantle::Vector2{way, way / 2});
        if (isPutBack)
            for (const bool isDown : {true, false}) {
                // Escape is pressed and let go while the mouse button is still down, so the
                // release that follows must no longer throw.
                Input::Post(Vantle::InputEvents::KeyChanged{Vantle::Key::Escape, isDown});
                Vantle::FrameLoop::Update();
            }
        Input::Post(MouseButtonChanged{MouseButton::Left, false});
        Vantle::FrameLoop::Update();
        EXPECT_EQ(Pool(Side::Left).DiceLaunched(), !isPutBack);
    }
    Input::Reset();
}

TEST_F(DiceTest, TheCountdownThrowsForAPlayerWhoDoesNot) {
    // Static, because ChooseHouseRule passes on its address, which so remains valid after the test
    // body has ended.
    static GameplayModifierTimersEngineData timers;
    timers.BurndownTimer = {.Enabled = true, .Duration = 8};
    ChooseHouseRule(timers);
    Begin(2, 0);
    Dice().EnableRolls(true);
    // The countdown is 8 seconds: nothing may happen after 7.5, and after 8.5 the dice must be
    // gone.
    Seconds(7.5f);
    EXPECT_FALSE(Pool(Side::Left).DiceLaunched());
    Seconds(1);
    EXPECT_TRUE(Pool(Side::Left).DiceLaunched());
}

TEST_F(DiceTest, ARerollThrowsOnlyForASideThatNobodyFlicks) {
    Begin(1, 2);
    Dice().DisableRolls();
    OwnHero().RerollDice();
    Foe->RerollDice();
    Seconds(.5f);
    // The left die still waits for the player's flick, while both dice on the right have been
    // thrown without one.
    EXPECT_EQ(Waiting(Side::Left).Count(), 1);
    EXPECT_TRUE(Waiting(Side::Right).IsEmpty());
}

TEST_F(DiceTest, ExplodingDiceAreThrownAnewUntilTheirPoolIsEmpty) {
    static GameplayModifierBooleanEngineData poolOn;
    poolOn.Type = GameplayModifierBooleanType::ExplodePool;
    poolOn.Value = true;
    ChooseHouseRule(poolOn);
    Begin(0, 0);
    DiceRollConfig& pool = Pool(Side::Left);
    // Read before anything is thrown, since the explosions use the pool up.
    const int explodes = pool.ExplodePoolCount();
    ASSERT_GT(explodes, 0);
    Dice().StartRoutine(Dice().AddExplodeDiceCoroutine({}, 1, CombatantType::PrimaryCombatant, &pool,
                                                       DiceSource::BaseExplodePool));
    Seconds(1);
    EXPECT_EQ(Dice().SideGridSet(Side::Left).ExplodePool->Count(), 1);
    // Clears away the die that was only put there for the check above, so that it does not add to
    // the hits.
    Dice().ClearUnexplodedDice();
    // One face for the first die and one for each explosion. With a pool of 3, that is four hits:
    // the last one finds the pool empty and throws nothing more.
    pool.SetPresetRollResults(std::vector(size_t(explodes) + 1, DiceSymbol::WyldTree));
    pool.AddDice({}, CombatantType::PrimaryCombatant, 1);
    ASSERT_TRUE(RollToTheEnd());
    EXPECT_EQ(Dice().SideGridSet(Side::Left).Hit->Count(), explodes + 1);
}

TEST_F(DiceTest, ADieThrownForShowRollsOnUntilItIsToldItsFace) {
    Begin(2, 0);
    PhysicalDie &remote = *Waiting(Side::Left).Pop(), &preset = *Waiting(Side::Left).Pop();
    remote.SetType(PhysicalDieType::Remote);
    preset.SetType(PhysicalDieType::Preset);
    preset.PresetResolution = DiceSymbol::Moon;
    preset.PresetResolutionTime = 2.5f;
    std::vector<DiceSymbol> told;
    // Each die starts 3 further along, at -6 and at -3, so that they do not start inside each
    // other.
    for (float x = -9; PhysicalDie * die : {&remote, &preset}) {
        die->Transform().SetParent(&Dice().Transform());
        die->Roll({x += 3, 1, 0}, {}, {0, 0, 2000}, {},
                  [&](PhysicalDie& settled) { told.push_back(settled.Value()); });
    }
    Seconds(3);
    // The preset die is due after 2.5 of the 3 seconds. The remote one was told no face, so it
    // must not have called back.
    EXPECT_EQ(told, std::vector{DiceSymbol::Moon});
    EXPECT_TRUE(remote.IsRolling());
}

TEST_F(DiceTest, ARiggedDieReportsNothingOfItsOwn) {
    Begin(1, 0);
    Hand().RollAutomatically();
    ASSERT_TRUE(RunUntil([] { return !Hand().ActiveDice.empty(); }));
    // Reserved while the die is in the air, so its own fall must no longer decide the face.
    const InstanceId rigged = Dice().ReserveRandomDieForRigging(&OwnHero());
    ASSERT_NE(rigged, InstanceId::Invalid);
    // Far longer than other tests here allow a throw to settle, and still the pool must count the
    // die as rolling.
    Seconds(11);
    EXPECT_EQ(Pool(Side::Left).RollingCount(), 1);
    // The face comes from this message alone, and the shield then shows up as the one block.
    NetworkGameEvents::ResolveDie::SendPeer(OwnHero().InstanceId(), rigged, false, DiceSymbol::Shield);
    ASSERT_TRUE(RollToTheEnd());
    EXPECT_EQ(Dice().SideGridSet(Side::Left).Block->Count(), 1);
}

TEST_F(DiceTest, ABerserkersWindBlowsTheDefendersDiceOffTheTable) {
    StatusEffectConfig berserker;
    berserker.Type = PersistentEffectType::SimpleEffect;
    berserker.SimpleEffectType = SimplePersistentEffectType::Berserker_alt;
    OwnHero().AddStatusEffect(berserker);
    Begin(0, 0);
    Lock(Side::Left, std::vector(5, DiceResolution::Hit));
    Lock(Side::Right, std::vector(3, DiceResolution::Hit));
    ASSERT_TRUE(RollToTheEnd());
    // A weak reference, because the die is expected to be destroyed: it then tests as false, where
    // a plain pointer would dangle.
    const Vantle::WeakReference<PhysicalDie> die = Dice().SideGridSet(Side::Right).Hit->Peek(0);
    // Entered directly instead of through Clash, which would return only after the state is over,
    // too late to see the die fly.
    Screen->Component<DiceRollMenuResolveState>()->StateEnter();
    EXPECT_TRUE(RunUntil([&] { return die && die->Transform().Position().Length() > 18; }, 10));
    Seconds(5);
    EXPECT_FALSE(die);
    // The foe had three hits locked, so without the wind the hero would not come away unharmed.
    EXPECT_EQ(Match().Combat()->Result()->GetDamageTaken(&OwnHero()), 0);
}

TEST_F(DiceTest, WhoeverLeavesTheTableInMidThrowIsNotWarnedOfItsSparks) {
    Begin(4, 2);
    Hand().RollAutomatically();
    ASSERT_TRUE(RunUntil([] { return !Dice().ParticleCollisionPlane()->Children().empty(); }));
    // Capturing starts only now, so output from the throw itself does not count, and what clearing
    // the world prints does.
    testing::internal::CaptureStderr();
    Vantle::World::Clear();
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
}

TEST_F(DiceTest, AResetInMidThrowLeavesNoDieBehind) {
    Begin(4, 2);
    Pool(Side::Left).ReserveDieForBurning();
    Hand().RollAutomatically();
    Seconds(.5f);
    Dice().DisableAndReset();
    // Lets the removals take effect before the dice are counted.
    Frames(2);
    // Looks below the whole table, so it covers the reserved die, the three in the air and the two
    // on the right alike.
    EXPECT_TRUE(Dice().SceneObject().ComponentsBelow<PhysicalDie>().empty());
    EXPECT_TRUE(Hand().ReservedDiceForBurning.empty() && Dice().AllSidesRolled());
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
