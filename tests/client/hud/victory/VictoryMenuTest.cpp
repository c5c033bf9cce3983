/*
 * Plays the end of a match through the victory menu's prefabs and checks what the player sees: the
 * order of the pages, the stars of a rank, the barrel button and what is left on the board around
 * the winner. Both fixtures build on a played match; one loads just the menu, the other also
 * creatures and encounters, since its tests look at the board. A test instantiates a study, runs
 * the game until the menu or the king reports the awaited state, and then presses buttons or reads
 * the views. The unlock tests at the end call free functions and need no match.
 */
#include <algorithm>

#include "assets/CreatureAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "client/board/MapController.h"
#include "client/board/tiles/TileController.h"
#include "client/creatures/CreatureController.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/fx/ParticleSystemController.h"
#include "client/hud/encounters/BoardIcon.h"
#include "client/hud/victory/UIRankBadge.h"
#include "client/hud/victory/UnlockChoice.h"
#include "client/hud/victory/VictoryMenuController.h"
#include "client/hud/victory/VictoryMenuRankController.h"
#include "client/hud/victory/VictoryStudy.h"
#include "client/hud/victory/barrels/GiftBarrelOpenButtonController.h"
#include "client/hud/victory/barrels/GiftBarrelStudy.h"
#include "client/session/Lobby.h"
#include "client/ui/UILabel.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/kinds/Scout.h"
#include "engine/king/King.h"
#include "localisation/StringTable.h"
#include "services/users/UserStatInt.h"
#include "stage/ui/controls/UIButton.h"
#include "tests/client/match/PlayedMatch.h"

namespace Veskaran::QuorvelVantle {
namespace {

using MenuState = VictoryMenuController::MenuState;
using Vantle::World;

class VictoryMenuTest : public PlayedMatch {
protected:
    VictoryMenuTest() : PlayedMatch(R"("Victory": {"From": "hud/victory/Menu"})") {}

    // The controller is dereferenced unchecked, so the menu has to be in the scene before this is
    // called.
    static VictoryMenuController& Menu() { return *World::Find<VictoryMenuController>(); }
    // Runs the game until the page is current. Callers assert the result, because a press of Next
    // on another page would test a different step.
    static bool ReachPage(MenuState page) {
        return RunUntil([page] { return Menu().CurrentState() == page; });
    }
};

TEST_F(VictoryMenuTest, WithNothingEarnedNextLeadsFromTheAccoladesToTheMenus) {
    // A newcomer's match would bring a signet nearer.
    for (const auto* item :
         QuorvelEngine::GameDatabase::Instance()->GetAssets<QuorvelEngine::LoadoutItemAsset>())
        for (const auto* clan :
             QuorvelEngine::GameDatabase::Instance()->GetAssets<QuorvelEngine::ClanAsset>())
            VantleCommon::UserStatInt(item->GetUnlockUserStatKey(clan->AssetId())).SetValue(1000);
    // The unlock stats are kept for each pairing of item and clan, and all of them are raised
    // before the study starts, so that no unlock page comes between the accolades and the way out.
    Vantle::Prefab("studies/Victory").Instantiate();
    ASSERT_TRUE(ReachPage(MenuState::VictoryMenu));
    Menu().NextButtonPressed();
    ASSERT_TRUE(ReachPage(MenuState::Accolades));
    // A click too many on the same place doesn't lead out yet.
    Menu().NextButtonPressed();
    EXPECT_EQ(Menu().CurrentState(), MenuState::Accolades);
    // Next was ignored right after the page came up. After this pause the same press is accepted
    // and the menu goes to Dismissing.
    Seconds(1.5f);
    Menu().NextButtonPressed();
    EXPECT_EQ(Menu().CurrentState(), MenuState::Dismissing);
    EXPECT_TRUE(Reach(Scenes::Frontend));
}

TEST_F(VictoryMenuTest, NeitherALostRoomNorALateStartKeepsThePlayerWaiting) {
    auto* room = Vantle::Prefab("studies/RankedVictory").Create<VictoryStudy>();
    // Create hands back the study itself, so that the test can take the room away while the menu
    // is running.
    ASSERT_TRUE(ReachPage(MenuState::Accolades));
    Seconds(5);
    // Five seconds are longer than the pause that was enough in the test above, yet Next still
    // doesn't lead on: here the page waits for something other than time.
    Menu().NextButtonPressed();
    ASSERT_EQ(Menu().CurrentState(), MenuState::Accolades);

    // The room is lost first and the commendations start only afterwards. Neither may hold the
    // player back, so two presses must reach the barrel page.
    room->HasRoom = false;
    Seconds(1);
    Lobby::Events::StartCommendations.Raise();
    Menu().NextButtonPressed();
    Menu().NextButtonPressed();
    EXPECT_EQ(Menu().CurrentState(), MenuState::GiftBarrel);
}

TEST_F(VictoryMenuTest, ABarrelCanBeBroachedOnlyWhileThereIsSomebodyToShareItWith) {
    // The reference is kept so that the rivals can vanish while the page is already open.
    auto& post = World::NewObject("Post", nullptr).AddComponent<GiftBarrelStudy>();
    Vantle::Prefab("studies/Victory").Instantiate();
    ASSERT_TRUE(ReachPage(MenuState::Accolades));
    const Vantle::UIButton& broach = *World::Find<GiftBarrelOpenButtonController>()->OpenButton;
    EXPECT_TRUE(broach.IsInteractive());
    post.HasRivals = false;
    // The button has to notice the change by itself, which takes some frames.
    Seconds(0.1f);
    EXPECT_FALSE(broach.IsInteractive());
}

class CrowningTest : public PlayedMatch {
protected:
    CrowningTest()
        : PlayedMatch(
              R"("Victory": {"From": "hud/victory/Menu"}, "Creatures": {"From": "creatures/Creatures"},
                         "Encounters": {"From": "hud/encounters/Encounters"})") {}

    // Puts the hint below the menu's transform and lets a second pass, so that a caller can look
    // for it at once, whether it expects to see it or not.
    static void GiveAdvice() {
        Vantle::Prefab("hud/notices/GuardHint")
            .Instantiate(&World::Find<VictoryMenuController>()->Transform());
        Seconds(1);
    }
    // Compares the labels with the text from the string table rather than with a literal, so a
    // reworded hint doesn't break the test.
    static bool IsAdviceSeen() {
        const std::string advice = VantleCommon::StringTable::Text("UI_HINT_GUARD_KILLED");
        return std::ranges::any_of(World::FindAll<UILabel>(),
                                   [&](const UILabel* label) { return label->Text() == advice; });
    }
    // Adds up tile signs and board icons. A sign scaled down to nothing counts as gone, as does an
    // icon whose object is inactive; empty tile slots are skipped.
    static int SignsSeen() {
        int seen = 0;
        for (const auto& tile : MapController::Instance()->TileControllers())
            if (tile)
                for (const Vantle::Transform* sign : tile->GetSignTransforms())
                    seen += sign->LocalScale().x > 0;
        for (const BoardIcon* icon : World::FindAll<BoardIcon>()) seen += icon->SceneObject().ActiveSelf();
        return seen;
    }
    static void Give(QuorvelEngine::Creature& hero, QuorvelEngine::SpecialStatusType status) {
        QuorvelEngine::StatusEffectConfig effect;
        effect.Type = QuorvelEngine::PersistentEffectType::SpecialStatus;
        effect.SpecialStatusTypes = {status};
        hero.AddStatusEffect(effect);
    }
    // The particle system may stay below the hero's view after it has stopped, so it must be
    // playing to count.
    static bool IsVenomSeen() {
        const auto& view = *QuorvelVantle::CreatureControllerManager::ViewOf(&OwnHero());
        return std::ranges::any_of(
            view.SceneObject().ComponentsBelow<ParticleSystemController>(),
            [](auto* effect) { return effect->SceneObject().Name() == "Poisoned" && effect->IsPlaying(); });
    }
};

TEST_F(CrowningTest, NeitherAdviceNorSignsNorVenomAreLeftAroundTheWinner) {
    Give(OwnHero(), QuorvelEngine::SpecialStatusType::Poisoned);
    OwnHero().Hero()->Scout()->ScoutPositionAndAdjacentPositions(Match().King()->MapPos());
    GiveAdvice();
    // Without these three checks the expectations below would also pass if nothing had ever been
    // shown.
    ASSERT_TRUE(IsAdviceSeen());
    ASSERT_GT(SignsSeen(), 0);
    ASSERT_TRUE(IsVenomSeen());

    Vantle::Prefab("studies/WonByPrestige").Instantiate();
    ASSERT_TRUE(RunUntil([] { return Match().King()->CreatureStats()->IsDead(); }));
    Seconds(1);
    EXPECT_FALSE(IsAdviceSeen());
    // Clearing the old advice isn't enough: a hint that arrives after the king's death must stay
    // out of sight too.
    GiveAdvice();
    EXPECT_FALSE(IsAdviceSeen());
    ASSERT_TRUE(RunUntil(
        [] { return World::Find<VictoryMenuController>()->CurrentState() == MenuState::VictoryMenu; }));
    EXPECT_EQ(SignsSeen(), 0);
    EXPECT_FALSE(IsVenomSeen());
}

TEST_F(CrowningTest, NobodyHidesOnceTheKingHasFallen) {
    QuorvelEngine::Creature& rival = *Match().Players().back()->Creature();
    for (auto* hero : {&OwnHero(), &rival}) Give(*hero, QuorvelEngine::SpecialStatusType::Stealth);
    // Reads the alpha the view really has, not the one the status asks for.
    const auto alphaOf = [](const QuorvelEngine::Creature& hero) {
        return CreatureControllerManager::ViewOf(&hero)->LastActualAlpha();
    };
    Seconds(1);
    // The player still sees something of their own hidden hero, while a hidden rival is gone
    // altogether.
    ASSERT_LT(alphaOf(OwnHero()), 1);
    ASSERT_EQ(alphaOf(rival), 0);

    Vantle::Prefab("studies/WonByPrestige").Instantiate();
    ASSERT_TRUE(RunUntil([] { return Match().King()->CreatureStats()->IsDead(); }));
    Seconds(1);
    EXPECT_EQ(alphaOf(OwnHero()), 1);
    EXPECT_EQ(alphaOf(rival), 1);
    // The winner counts as enthroned when its view is within a tenth of a unit of the king's tile.
    // The alpha is read once more on arrival, so that the walk there can't hide the hero again.
    const auto isOnThrone = [] {
        const auto& winner = *CreatureControllerManager::ViewOf(&OwnHero());
        const auto& throne = *MapController::Instance()->GetTileController(Match().King()->GetTile());
        return Distance(winner.Transform().Position(), throne.Transform().Position()) < .1f;
    };
    ASSERT_TRUE(RunUntil(isOnThrone));
    EXPECT_EQ(alphaOf(OwnHero()), 1);
}

TEST_F(VictoryMenuTest, StarsCarryOverFromRankToRank) {
    Vantle::Prefab("studies/Victory").Instantiate();
    ASSERT_TRUE(ReachPage(MenuState::Accolades));
    // Each case gives the progress, then the rank and stars expected. Rank 3 with 1 star and a
    // loss of 2 ends at rank 2 with 3 stars, but rank 4 with 1 star and a loss of 3 stays at rank
    // 4 with none. Bonuses add a star each: 2 - 1 + 1 + 1 = 3 at rank 5.
    const struct {
        RankProgress Progress;
        int Rank, Stars;
    } cases[] = {
        {{5, 2, 3}, 6, 1},
        {{10, 15, 3, {}, {BonusType::WinStreak}}, 10, 16},
        {{3, 1, -2}, 2, 3},
        {{4, 1, -3}, 4, 0},
        {{5, 2, -1, {}, {BonusType::Contended, BonusType::Commendation}}, 5, 3},
        // What the match has earned makes up for its loss.
        {{1, 0, -1, {}, {BonusType::Contended}}, 1, 0},
        {{5, 0, -1, {}, {BonusType::Contended, BonusType::Commendation}}, 5, 1},
    };
    VictoryMenuRankController& page = *World::Find<VictoryMenuRankController>();
    for (const auto& [progress, rank, stars] : cases) {
        // One page serves all the cases, so it is initialised anew each time. Eight seconds let
        // the stars finish moving before the badge is counted.
        page.Initialise(progress);
        page.Show();
        Seconds(8);
        EXPECT_EQ(page.Rank(), rank);
        EXPECT_EQ(World::Find<UIRankBadge>()->ActiveStars(), stars) << "at rank " << rank;
    }
}

TEST(UnlockChoiceTest, AWinOfNoKindCountsAsOneByPrestige) {
    using enum QuorvelEngine::LoadoutItemUnlockType;
    using QuorvelEngine::VictoryType;
    EXPECT_EQ(UnlockTypeForWinType(VictoryType::BanishKing), WinsWithSpiritStones);
    EXPECT_EQ(UnlockTypeForWinType(VictoryType::None), WinsWithPrestige);
}

TEST(UnlockChoiceTest, WhatWasJustEarnedComesBeforeTheNearest) {
    // Near stands at 1 of 4 and far at 1 of 6. Earned went from 1 to 2 of 2, while old was already
    // beyond its 1 and is no news.
    const UnlockProgress far{nullptr, 0, 1, 6, false, true}, near{nullptr, 0, 1, 4, false, true};
    const UnlockProgress earned{nullptr, 1, 2, 2, true, false}, old{nullptr, 2, 3, 1, true, false};
    for (const auto choose : {NextAmuletToUnlock, NextSignetRingToUnlock}) {
        EXPECT_EQ(choose({far, near, far, old}).value().TotalAmount, 4);
        EXPECT_EQ(choose({near, earned, far}).value().TotalAmount, 2);
        // With nothing but old unlocks there is no choice at all, and the result is empty.
        EXPECT_FALSE(choose({old}));
    }
    // An earned signet goes before an amulet that is merely near. If both are earned, the amulet
    // leads.
    EXPECT_FALSE(UnlockPages(near, earned).front().IsAmulet);
    EXPECT_TRUE(UnlockPages(earned, earned).front().IsAmulet);
    EXPECT_TRUE(UnlockPages(near, far).front().IsAmulet);
    EXPECT_EQ(UnlockPages(std::nullopt, near).size(), 1);
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
