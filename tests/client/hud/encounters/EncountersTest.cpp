#include "assets/CreatureAssets.h"
#include "client/board/camera/CameraManager.h"
#include "client/dice/DiceController.h"
#include "client/dice/DiceFlickListener.h"
#include "client/hud/cards/CardSurroundings.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/hud/cards/highlight/CardAffectingPlayerState.h"
#include "client/hud/encounters/BoardIcon.h"
#include "client/hud/encounters/BurnDropContainer.h"
#include "client/hud/encounters/Burndown.h"
#include "client/hud/encounters/DiceNameLabel.h"
#include "client/hud/encounters/EncounterStats.h"
#include "client/hud/encounters/fights/BattlerAnimation.h"
#include "client/hud/encounters/fights/CombatBattlerPanel.h"
#include "client/hud/encounters/fights/CombatManager.h"
#include "client/hud/encounters/fights/CombatMenu.h"
#include "client/hud/encounters/fights/FighterWidgets.h"
#include "client/hud/encounters/perils/PerilsManager.h"
#include "client/hud/encounters/perils/PerilsMenuController.h"
#include "client/hud/notices/NoticeWords.h"
#include "client/hud/notices/icons/HeroEncounteringPerilTweenController.h"
#include "client/hud/shelf/UIBuffSpriteController.h"
#include "client/hud/states/EncounterGameStates.h"
#include "client/hud/tooltips/CreatureStatIconTooltipController.h"
#include "client/match/LocalHero.h"
#include "client/ui/UILabel.h"
#include "common/core/Platform.h"
#include "data/GameDatabase.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/DeckManager.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatResult.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/combat/DiceRollResolver.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/kinds/Scout.h"
#include "engine/effects/kinds/Stealth.h"
#include "engine/king/King.h"
#include "engine/king/KingsGuard.h"
#include "engine/presenter/CombatOutcome.h"
#include "localisation/StringTable.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/window/Screen.h"
#include "tests/client/match/PlayedMatch.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

struct ScriptedEnd {
    ScriptedEnd() {
        _messages.Add<CombatOutcome::Message::ApplyBattleResultComplete>(this, &ScriptedEnd::OnEnd);
    }
    void OnEnd(TransactionPtr transaction) {
        transaction->Accept();
        Transaction = transaction;
    }

    TransactionPtr Transaction;

private:
    Common::MessageRegister _messages;
};

class EncountersTest : public PlayedMatch {
protected:
    EncountersTest()
        : PlayedMatch(R"("Creatures": {"From": "creatures/Creatures", "Layer": "Default"},
                         "Encounters": {"From": "hud/encounters/Encounters"}, "Cards": {"From": "cards/Cards"})") {
        Vantle::Prefab("dice/Rig").Instantiate();
        Frames(2);
    }

    static Player& Rival() { return *Match().Players()[Match().Players()[0] == Match().LocalPlayer()]; }
    static bool IsScreenSeen() { return CameraManager::Instance()->EncounterRenderingEnabled(); }
    static Burndown* Fire() { return Vantle::World::Find<Burndown>(); }
    static bool ReachBurning() {
        return RunUntil([] { return Fire() && Fire()->IsBurning(); });
    }
    static void Throw() {
        DiceController::Instance()
            ->LeftGridSet.Unresolved->SceneObject()
            .Component<DiceFlickListener>()
            ->RollAutomatically();
    }
    static void Click(Vantle::SceneObject& holder) {
        holder.ComponentBelow<Vantle::UIButton>()->Clicked.Raise();
    }
    static void ExpectTheBoardBack() {
        EXPECT_FALSE(IsScreenSeen());
        EXPECT_TRUE(CameraManager::Instance()->WorldRenderingEnabled());
        EXPECT_TRUE(Root().InFocus());
        EXPECT_TRUE(Gate().CameraInputEnabled());
        EXPECT_FALSE(DiceController::IsInUse());
        EXPECT_EQ(UILocalPlayerHandController::Find()->CardLayer(), CardLayer::World);
        const Vantle::Hold block = Gate().Block({InputKind::Camera});
        EXPECT_FALSE(Gate().CameraInputEnabled()) << "More was given back than had been taken";
    }

    void Attack(Creature& attacker, Creature& defender) {
        _flow = FlowTransaction<CombatResult*>::Create(GameFlowTransactionType::Combat, nullptr);
        Match().Combat()->Start(&attacker, &defender, _flow, PhaseType::Day);
    }
    void Attack(Player& attacker = *Match().LocalPlayer(), Player& defender = Rival()) {
        Attack(*attacker.Creature(), *defender.Creature());
    }
    static void Wear(Creature& wearer, const char* id) {
        Card* card =
            Match().DeckManager()->CreateTemporaryCard(GameDatabaseAssetId(id), Match().GenerateInstanceId());
        wearer.EquipCard(card, {}, wearer.PrecalculateCardEffects(card, Random::DefaultRandom()), 0,
                         SimpleTransaction::Create());
        Seconds(5);
    }
    static bool IsRead(const std::string& text) {
        return std::ranges::any_of(Vantle::World::FindAll<UILabel>(), [&](const UILabel* label) {
            return label->Text() == text && label->SceneObject().ActiveInHierarchy();
        });
    }
    void AbortCombat() { _flow->Abort(SimpleTransaction::Create()); }

    // The usual one tests Spirit, and asks for a moon and a sword.
    static Tile& LayPeril(const std::string& id = "MAG33", Player& owner = Rival()) {
        Tile& tile = **std::ranges::find_if(Match().TileManager()->Tiles(), [](const Tile* each) {
            return each && each->Type() == TileType::Plains && !each->HasPeril();
        });
        Card* card =
            Match().DeckManager()->CreateTemporaryCard(GameDatabaseAssetId(id), Match().GenerateInstanceId());
        tile.AddPeril(card, &owner, Match().GenerateInstanceId(), {});
        return tile;
    }
    // Only whoever is on turn faces a peril; on others its card just acts, and no challenge hears of it.
    void Face(Player& player, Tile& tile) {
        for (Player* each : Match().Players())
            each->SetTurnState(each == &player ? TurnState::TakingTurn : TurnState::OffTurn);
        player.StartPerilChallenge(
            &tile, nullptr, [this](PerilChallengeResult result) { Outcome = result; },
            SimpleTransaction::Create());
    }

    std::optional<PerilChallengeResult> Outcome;

private:
    ResultGameFlowTransactionPtr<CombatResult*> _flow;
};

TEST_F(EncountersTest, ACardDroppedOnTheFireTakesThePlaceOfADie) {
    Attack();
    ASSERT_TRUE(ReachBurning());
    Seconds(1);
    const size_t cards = Match().LocalPlayer()->Cards().size();
    const int dice = OwnHero().CurrentDiceRollConfig()->UnrolledCount();
    auto& fire = *Fire()->SceneObject().Component<BurnDropContainer>();
    UICardController& card = *UILocalPlayerHandController::Find()->CardControllers().at(0);
    ASSERT_TRUE(fire.CanDrop(card));
    fire.DropItem(card);
    Seconds(2);
    EXPECT_EQ(Match().LocalPlayer()->Cards().size(), cards - 1);
    EXPECT_EQ(OwnHero().CurrentDiceRollConfig()->UnrolledCount(), dice - 1);

    Throw();
    ASSERT_TRUE(RunUntil([] { return Match().Combat()->CombatState() == CombatState::Resolution; }));
    EXPECT_FALSE(fire.CanDrop(*UILocalPlayerHandController::Find()->CardControllers().at(0)));
    ASSERT_TRUE(RunUntil([] { return Match().Combat()->CombatState() == CombatState::Result; }));
    Seconds(0.9f);
    ExpectTheBoardBack();
}

TEST_F(EncountersTest, ABurntTreeTellsOfTheDieThatItThrowsBeforeTheOwnOnes) {
    Attack();
    ASSERT_TRUE(ReachBurning());
    Seconds(1);
    const auto isTold = [] {
        const auto& banner = *CombatMenu::Instance()->Transform().FindChild("Stage/Middle/Banner/Label");
        return banner.SceneObject().Component<UILabel>()->Text() ==
               VantleCommon::StringTable::Text("COMBAT_STEP_EXTRA");
    };
    UICardController& card = *UILocalPlayerHandController::Find()->CardControllers().at(0);
    card.Card()->ChangeSymbolTemporarily(DiceSymbol::WyldTree);
    EXPECT_FALSE(isTold());
    Fire()->SceneObject().Component<BurnDropContainer>()->DropItem(card);
    EXPECT_TRUE(RunUntil(isTold));
    EXPECT_FALSE(OwnHero().CurrentDiceRollConfig()->DiceLaunched());
    Throw();
    Seconds(.5f);
    EXPECT_FALSE(isTold());
}

TEST_F(EncountersTest, TheFireInvitesOnlyWhileSomebodyHasSomethingForIt) {
    const auto emptyHand = [](Player& player) {
        while (player.HasCards()) player.DiscardCard(player.Cards().front());
    };
    Attack();
    ASSERT_TRUE(ReachBurning());
    Seconds(1);
    EXPECT_TRUE(Fire()->Flames->ActiveSelf());
    emptyHand(Rival());
    Seconds(2);
    EXPECT_TRUE(Fire()->Flames->ActiveSelf());
    emptyHand(*Match().LocalPlayer());
    Seconds(2);
    EXPECT_FALSE(Fire()->Flames->ActiveSelf());
    EXPECT_TRUE(Fire()->IsBurning());
}

TEST_F(EncountersTest, HoweverMuchIsWornAFightIsSoonReady) {
    for (int slot = 0; const char* id : {"ITM01", "ITM04", "ITM19"}) {
        Card* item =
            Match().DeckManager()->CreateTemporaryCard(GameDatabaseAssetId(id), Match().GenerateInstanceId());
        OwnHero().EquipCard(item, {}, OwnHero().PrecalculateCardEffects(item, Random::DefaultRandom()),
                            slot++, SimpleTransaction::Create());
    }
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::Rot, 6);
    Rival().Creature()->CreatureStats()->SetStat(CreatureStatsType::Rot, 4);
    Seconds(5);
    Attack();
    ASSERT_TRUE(RunUntil([] { return IsScreenSeen(); }));
    const int begun = Vantle::Clock::FrameCount();
    ASSERT_TRUE(ReachBurning());
    constexpr float Longest = 6;
    EXPECT_LT(Vantle::Clock::FrameCount() - begun, int(Longest * FramesPerSecond));
}

TEST_F(EncountersTest, APhoneNamesOnesOwnDiceUntilTheyAreThrown) {
    const auto namesShown = [] {
        return std::ranges::count_if(Vantle::World::FindAll<DiceNameLabel>(), [](const DiceNameLabel* name) {
            return name->SceneObject().Component<UILabel>()->Alpha() > 0;
        });
    };
    Common::Platform::SetPlatform(Common::PlatformType::Android, Common::ResourcePlatform::Android);
    Attack();
    EXPECT_TRUE(ReachBurning());
    Common::Platform::SetPlatform(Common::PlatformType::DRMFree, Common::ResourcePlatform::DRMFree);
    Seconds(1);
    EXPECT_EQ(namesShown(), 1);
    Throw();
    Seconds(1);
    EXPECT_EQ(namesShown(), 0);
}

TEST_F(EncountersTest, OnlyAnAmbushedHeroGetsALockAndHeStillThrows) {
    Rival().Creature()->Stealth()->SetIsActive(true);
    Attack(Rival(), *Match().LocalPlayer());
    ASSERT_TRUE(ReachBurning());
    Seconds(1);
    ASSERT_TRUE(Match().Combat()->WasAmbushed(&OwnHero()));
    const auto isLocked = [](const CombatBattlerPanel* panel) {
        return panel->CardLockPanel && panel->CardLockPanel->ActiveSelf();
    };
    EXPECT_EQ(std::ranges::count_if(Vantle::World::FindAll<CombatBattlerPanel>(), isLocked), 1);
    Throw();
    EXPECT_TRUE(RunUntil([] { return Match().Combat()->CombatState() == CombatState::Result; }));
}

TEST_F(EncountersTest, AShieldThatThrowsAHitBackIsToldOfBeforeTheThrow) {
    Wear(*Rival().Creature(), "ITM16");
    Attack();
    ASSERT_TRUE(ReachBurning());
    Seconds(1);
    const auto warns = [](const FighterWarning* mark) {
        return mark->Danger == FighterWarning::Kind::Reflects && mark->Mark->ActiveSelf();
    };
    EXPECT_EQ(std::ranges::count_if(Vantle::World::FindAll<FighterWarning>(), warns), 1);
}

TEST_F(EncountersTest, ShieldsAreAdvisedForAGuardOnlyWhileTheyCanSaveHim) {
    Creature& guard = *Match().KingsGuards().front();
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::Prestige, 1);
    PutIntoHand(*Match().LocalPlayer(), GameDatabaseAssetId("ITM02"));
    Wear(OwnHero(), "ITM01");
    Attack(OwnHero(), guard);
    ASSERT_TRUE(ReachBurning());
    const std::string advice(VantleCommon::StringTable::Text("COMBAT_GUARD_SPARE"));
    EXPECT_TRUE(IsRead(advice));
    guard.CreatureStats()->SetStat(CreatureStatsType::Health, 1);
    Frames(2);
    EXPECT_FALSE(IsRead(advice)) << "a locked Sword is enough";
}

TEST_F(EncountersTest, TheLegendMarksWhatABurntCardWouldNotDo) {
    using VantleCommon::StringTable;
    Wear(OwnHero(), "ITM16");
    Attack();
    ASSERT_TRUE(ReachBurning());
    Seconds(1);
    EXPECT_TRUE(IsRead(
        StringTable::Text("COMBAT_LEGEND_AT_FIRST", StringTable::Text("COMBAT_LEGEND_REFLECT"), 1) + "*"));
    EXPECT_TRUE(IsRead(std::string(StringTable::Text("COMBAT_LEGEND_FOOTNOTE"))));
    EXPECT_TRUE(IsRead(std::string(StringTable::Text("COMBAT_LEGEND_HIT")))) << "a burnt Sword hits as well";
}

TEST_F(EncountersTest, WhoDiesInPlaceOfAFighterIsNamed) {
    Wear(OwnHero(), "FOL09");
    OwnHero().CreatureStats()->InitializeStat(CreatureStatsType::Health, 1);
    while (!Rival().Cards().empty()) Rival().RemoveCard(Rival().Cards().front());
    const std::vector swords(9, DiceSymbol::Sword);
    CombatManager::Instance()->SetPresetRollResultSymbols(swords, swords);
    Attack();
    ASSERT_TRUE(ReachBurning());
    Throw();
    bool isCalledDead = false;
    EXPECT_TRUE(RunUntil([&] {
        isCalledDead |= IsRead(VantleCommon::StringTable::Text("COMBAT_OVERKILL_COUNT", 1));
        return IsRead(VantleCommon::StringTable::Text("COMBAT_OUTCOME_RESCUED", "Understudy",
                                                      NameOfCreature(OwnHero())));
    }));
    EXPECT_FALSE(isCalledDead) << "the hero lives";
    const auto cards = Vantle::World::FindAll<UICardController>();
    EXPECT_TRUE(std::ranges::any_of(cards, [](const UICardController* card) {
        return card->Card() && card->Card()->AssetIdString() == "FOL09";
    })) << "he steps before the hero";
}

TEST_F(EncountersTest, AnAbortGivesTheBoardBackAndLeavesNothingForTheNextFight) {
    for (int round = 0; round < 2; ++round) {
        Attack();
        ASSERT_TRUE(ReachBurning());
        EXPECT_TRUE(Controller().IsGameState<InteractiveCombatGameState>());
        EXPECT_EQ(DiceController::Instance()->LeftGridSet.Unresolved->Count(),
                  OwnHero().CurrentDiceRollConfig()->UnrolledCount());
        AbortCombat();
        Seconds(2);
        ExpectTheBoardBack();
        EXPECT_TRUE(HeldTransaction::DescribeOpen().empty());
    }
}

TEST_F(EncountersTest, EachPlateOfAFightShowsTheStatsOfItsSide) {
    Attack();
    ASSERT_TRUE(ReachBurning());
    const auto sides = Vantle::World::FindAll<UICombatantStats>();
    ASSERT_EQ(sides.size(), 2u);
    for (const UICombatantStats* side : sides) {
        const Player& player = side->Transform().Position().x < 0 ? *Match().LocalPlayer() : Rival();
        EXPECT_EQ(side->CreatureStats(), player.Creature()->CreatureStats());
        const auto* explained = side->SceneObject().ComponentBelow<CreatureStatIconTooltipController>();
        ASSERT_NE(explained, nullptr);
        EXPECT_EQ(explained->CreatureStats, side->CreatureStats());
    }
}

TEST_F(EncountersTest, ATalentThatIsAnnouncedForEachOfItsEffectsShowsOnce) {
    Attack();
    ASSERT_TRUE(RunUntil([] { return DiceController::IsInUse(); }));
    for (int effect = 0; effect < 2; ++effect)
        DiceRollConfig::Message::ApplyLoadoutItem::Send(&OwnHero(), OwnHero().Hero()->HeroPower(),
                                                        CombatantType::PrimaryCombatant);
    ASSERT_TRUE(ReachBurning());
    const auto icons = Vantle::World::FindAll<UIBuffSpriteController>();
    ASSERT_FALSE(icons.empty());
    EXPECT_EQ(std::ranges::adjacent_find(icons, {}, &UIBuffSpriteController::Asset), icons.end());
}

TEST_F(EncountersTest, AShownCardThatIsGoneDoesNotHoldUpTheFight) {
    Attack();
    ASSERT_TRUE(RunUntil([] { return DiceController::IsInUse(); }));
    Card* first = nullptr;
    for (int i = 0; i < 2; ++i) {
        Card* card = Match().DeckManager()->CreateTemporaryCard(GameDatabaseAssetId("MAG33"),
                                                                Match().GenerateInstanceId());
        DiceRollConfig::Message::ApplyCard::Send(&OwnHero(), card, CombatantType::PrimaryCombatant);
        if (!first) first = card;
    }
    const auto shown = [first] {
        const auto cards = Vantle::World::FindAll<UICardController>();
        const auto card = std::ranges::find(cards, first, &UICardController::Card);
        return card == cards.end() ? nullptr : *card;
    };
    ASSERT_TRUE(RunUntil([&] { return shown() != nullptr; }));
    shown()->Destroy();
    EXPECT_TRUE(ReachBurning());
}

TEST_F(EncountersTest, ThePlateOfAPerilShowsTheStatsOfItsHero) {
    Face(*Match().LocalPlayer(), LayPeril());
    const auto isShown = [&] {
        const auto* plate = Vantle::World::Find<UICombatantStats>();
        return plate && plate->CreatureStats() == Match().LocalPlayer()->Creature()->CreatureStats();
    };
    EXPECT_TRUE(RunUntil(isShown, 10));
}

TEST_F(EncountersTest, TheSceneryOfAFightReachesTheCornersOfAnyScreen) {
    Attack();
    ASSERT_TRUE(ReachBurning());
    const auto sides = Vantle::World::FindAll<CombatBattlerPanel>();
    const auto isSeenAt = [](const CombatBattlerPanel* side, const Vantle::Vector3& point) {
        const Vantle::UISprite& arena = *side->PanelBackground;
        const auto corners = arena.WorldCorners();
        return arena.SceneObject().ComponentAbove<Vantle::UIPanel>()->IsVisible(point) &&
               Vantle::Bounds::FromCorners(corners[0], corners[2]).Contains(point);
    };
    for (const auto& [width, height] : {std::pair(1280, 720), {3840, 1080}, {1024, 768}, {1080, 1080}}) {
        Vantle::Screen::SetResolution(width, height, false);
        Frames(2);
        const Vantle::Vector2 corner = Vantle::UIRoot::VisibleSize() / 2 - Vantle::Vector2::One;
        for (const float x : {-corner.x, corner.x}) {
            const Vantle::Vector3 point{x, corner.y, sides.at(0)->PanelBackground->Transform().Position().z};
            EXPECT_TRUE(std::ranges::any_of(sides, [&](const auto* side) { return isSeenAt(side, point); }))
                << width << " by " << height;
        }
    }
    Vantle::Screen::SetResolution(1280, 720, false);
}

TEST_F(EncountersTest, AFighterMovesAtRestAndHisPicturesGoWithTheScreen) {
    Attack();
    ASSERT_TRUE(ReachBurning());
    Vantle::UISprite& fighter = *Vantle::World::Find<BattlerAnimation>()->IdleSprite;
    const std::weak_ptr<Vantle::Texture> picture = fighter.Geometry(1).Runs.at(0).Texture;
    const std::string frame = fighter.Sprite();
    Seconds(.7f);
    EXPECT_NE(fighter.Sprite(), frame);
    AbortCombat();
    EXPECT_TRUE(picture.expired());
}

TEST_F(EncountersTest, AFighterHasAPictureForEachAction) {
    Attack();
    ASSERT_TRUE(ReachBurning());
    BattlerAnimation& fighter = *Vantle::World::Find<BattlerAnimation>();
    std::set<std::string> poses;
    for (const BattlerAnimId action :
         {BattlerAnimId::Attack, BattlerAnimId::Block, BattlerAnimId::Hit, BattlerAnimId::Charge,
          BattlerAnimId::Retreat, BattlerAnimId::HeroPower})
        for (int times = 0; times < 2; ++times) {
            fighter.PlayAnimation(action, false);
            const bool attacks = fighter.AttackSprite->SceneObject().ActiveSelf();
            const Vantle::UISprite& seen = attacks ? *fighter.AttackSprite : *fighter.DefenseSprite;
            EXPECT_TRUE(seen.Data()) << seen.Sprite();
            poses.insert(seen.Sprite());
        }
    EXPECT_EQ(poses.size(), 9) << "only charge, retreat and power are the same when they are repeated";
}

TEST_F(EncountersTest, AnAbortWhileTheDiceGatherStopsThem) {
    Attack();
    ASSERT_TRUE(RunUntil([] { return DiceController::IsInUse(); }));
    Seconds(0.3f);
    AbortCombat();
    Seconds(3);
    ExpectTheBoardBack();
    EXPECT_TRUE(DiceController::Instance()->LeftGridSet.Unresolved->IsEmpty());
}

TEST_F(EncountersTest, AFightOfOthersRunsUnseenUntilOnePeeksAndItsAbortEndsTheLook) {
    SetBriskRivals(false);
    std::vector<Player*> rivals = Match().Players();
    std::erase(rivals, Match().LocalPlayer());
    Attack(*rivals[0], *rivals[1]);
    ASSERT_TRUE(RunUntil([] { return DiceController::IsInUse(); }));
    EXPECT_FALSE(IsScreenSeen());

    Vantle::World::FindAll<BoardIcon>().back()->Clicked();
    EXPECT_TRUE(IsScreenSeen());
    CombatMenu::Instance()->ReturnToBoard();
    Frames(2);
    EXPECT_FALSE(IsScreenSeen());

    CombatManager::Instance()->PeekIntoCombat();
    EXPECT_TRUE(IsScreenSeen());
    AbortCombat();
    Seconds(1);
    ExpectTheBoardBack();
}

TEST_F(EncountersTest, AFightThatAScriptHoldsEndsWithTheScriptAndNotWithTheRetreat) {
    SetBriskRivals(true);
    std::vector<Player*> rivals = Match().Players();
    std::erase(rivals, Match().LocalPlayer());
    const std::vector misses(9, DiceSymbol::Rot);
    CombatManager::Instance()->SetPresetRollResultSymbols(misses, misses);
    ScriptedEnd script;
    Attack(*rivals[0], *rivals[1]);
    ASSERT_TRUE(RunUntil([&] { return script.Transaction != nullptr; }));
    Seconds(5);
    EXPECT_TRUE(Match().Combat()->InCombat());
    script.Transaction->Complete();
    EXPECT_TRUE(RunUntil([] { return !Match().Combat()->InCombat(); }));
}

TEST_F(EncountersTest, TheKingsFightIsShownToThoseWhoHaveNoPartInIt) {
    const auto flow = FlowTransaction<CombatResult*>::Create(GameFlowTransactionType::Combat, nullptr);
    const size_t icons = Vantle::World::FindAll<BoardIcon>().size();
    Match().Combat()->Start(Rival().Creature(), Match().King()->Creature(), flow, PhaseType::Day);
    ASSERT_TRUE(RunUntil([] { return DiceController::IsInUse(); }));
    EXPECT_TRUE(IsScreenSeen());
    EXPECT_EQ(Vantle::World::FindAll<BoardIcon>().size(), icons);
}

TEST_F(EncountersTest, ABeatenPerilBurnsAndItsPresetsAreUsedOnce) {
    OwnHero().CreatureStats()->InitializeStat(CreatureStatsType::Spirit, 2);
    PerilsManager::Instance()->PresetRollResultSymbols = {DiceSymbol::Moon, DiceSymbol::Sword};
    Face(*Match().LocalPlayer(), LayPeril());
    ASSERT_TRUE(ReachBurning());
    Throw();
    ASSERT_TRUE(RunUntil([] { return !PerilsMenuController::Instance()->PerilCard(); }));
    EXPECT_TRUE(IsScreenSeen());
    ASSERT_TRUE(RunUntil([&] { return Outcome.has_value(); }));
    EXPECT_EQ(Outcome, PerilChallengeResult::Win);
    EXPECT_TRUE(PerilsManager::Instance()->PresetRollResultSymbols.empty());
    ExpectTheBoardBack();
}

// The peril asks for a moon and a sword. A burnt tree brings another die.
TEST_F(EncountersTest, ACardHelpsInAPerilByItsSymbolOrByADie) {
    OwnHero().CreatureStats()->InitializeStat(CreatureStatsType::Spirit, 2);
    Face(*Match().LocalPlayer(), LayPeril());
    ASSERT_TRUE(ReachBurning());
    constexpr const char *Moon = "MAG19", *Tree = "MAG18", *Sun = "MAG08";
    for (const auto& [id, helps] : {std::pair(Moon, true), std::pair(Tree, true), std::pair(Sun, false)})
        EXPECT_EQ(CardSurroundings::HelpsInEncounter(*Match().DeckManager()->CreateTemporaryCard(
                      GameDatabaseAssetId(id), Match().GenerateInstanceId())),
                  helps)
            << id;
}

// The tree explodes, and with the sword the peril is escaped before the extra die has left the hand.
TEST_F(EncountersTest, APerilThatIsEscapedWaitsForTheDieInTheAir) {
    OwnHero().CreatureStats()->InitializeStat(CreatureStatsType::Wits, 2);
    PerilsManager::Instance()->PresetRollResultSymbols = {DiceSymbol::WyldTree, DiceSymbol::Sword};
    Face(*Match().LocalPlayer(), LayPeril("TRK07"));
    ASSERT_TRUE(ReachBurning());
    const DiceRollConfig* dice = OwnHero().CurrentDiceRollConfig();
    Throw();
    ASSERT_TRUE(RunUntil([&] { return Outcome.has_value(); }));
    EXPECT_EQ(Outcome, PerilChallengeResult::Win);
    EXPECT_EQ(dice->RollingCount(), 0);
}

TEST_F(EncountersTest, APerilFacedWithoutDiceFailsAndItsCardActsOnTheHero) {
    CreatureStats& stats = *OwnHero().CreatureStats();
    stats.InitializeStat(CreatureStatsType::Spirit, 0);
    Face(*Match().LocalPlayer(), LayPeril());
    EXPECT_TRUE(RunUntil([] { return Controller().IsGameState<CardAffectingPlayerState>(); }));
}

TEST_F(EncountersTest, ABriskRivalsPerilRunsUnseenAfterAMoment) {
    SetBriskRivals(true);
    PerilsManager::Instance()->PresetRollResultSymbols.assign(9, DiceSymbol::Rot);
    Face(Rival(), LayPeril("TRK07"));
    Seconds(.3f);
    EXPECT_EQ(Match().ActivePerilChallenge()->State(), PerilChallengeState::BuildDiceRollConfig);
    EXPECT_FALSE(DiceController::IsInUse());
    ASSERT_TRUE(RunUntil([&] { return Outcome.has_value(); }));
    EXPECT_EQ(Outcome, PerilChallengeResult::Lose);
}

TEST_F(EncountersTest, ARivalsPerilCanBeWatchedAndItsAbortEndsTheLook) {
    SetBriskRivals(false);
    const Tile& tile = LayPeril();
    OwnHero().Hero()->Scout()->ScoutPositionAndAdjacentPositions(tile.MapPos());
    Frames(2);
    const size_t scoutedCount = Vantle::World::FindAll<BoardIcon>().size();
    const auto flow = FlowTransaction<PerilChallengeResult>::Create(GameFlowTransactionType::Peril, nullptr);
    Match()
        .Objects()
        .New<PerilChallenge>(&Rival(), PhaseType::Day, tile.Peril(), nullptr)
        ->Start(flow, SimpleTransaction::Create());
    ASSERT_TRUE(RunUntil([] { return DiceController::IsInUse(); }));
    EXPECT_FALSE(IsScreenSeen());
    const Vantle::WeakReference<BoardIcon> icon = Vantle::World::FindAll<BoardIcon>().back();
    Click(icon->SceneObject());
    EXPECT_TRUE(IsScreenSeen());

    flow->Abort(SimpleTransaction::Create());
    Seconds(1);
    ExpectTheBoardBack();
    EXPECT_FALSE(icon);
    EXPECT_FALSE(PerilsMenuController::Instance()->PerilCard());
    EXPECT_EQ(Vantle::World::FindAll<BoardIcon>().size(), scoutedCount) << "It can't be read again";
}

TEST_F(EncountersTest, ARivalWaitsInTheOwnTrapForWhoeverMayWantToWatch) {
    SetBriskRivals(false);
    const auto isWaiting = [] {
        return Match().ActivePerilChallenge()->State() == PerilChallengeState::Start;
    };
    PerilsManager::Instance()->PresetRollResultSymbols = {DiceSymbol::Moon, DiceSymbol::Sword};
    Face(Rival(), LayPeril("MAG33", *Match().LocalPlayer()));
    Seconds(1);
    EXPECT_TRUE(isWaiting());
    Click(Vantle::World::FindAll<BoardIcon>().back()->SceneObject());
    EXPECT_TRUE(IsScreenSeen());
    EXPECT_TRUE(RunUntil([&] { return !isWaiting(); }, 1));
    ASSERT_TRUE(RunUntil([&] { return Outcome.has_value(); }));

    Face(Rival(), LayPeril("MAG33", *Match().LocalPlayer()));
    Seconds(1);
    EXPECT_TRUE(isWaiting());
    EXPECT_TRUE(RunUntil([&] { return !isWaiting(); }, 3)) << "nobody watches";
}

TEST_F(EncountersTest, TheDeadNoLongerFaceAPeril) {
    auto& peril =
        *Match().Objects().New<PerilChallenge>(&Rival(), PhaseType::Day, LayPeril().Peril(), nullptr);
    const Vantle::WeakReference<HeroEncounteringPerilTweenController> icon =
        Vantle::Prefab("hud/notices/icons/Peril").Create<HeroEncounteringPerilTweenController>();
    icon->Init(peril, nullptr);
    icon->PlayShowTweenChain();
    Seconds(5);
    ASSERT_TRUE(icon);
    Creature::Message::DeathBegin::Send(Rival().Creature(), CreatureHealthChangeSource::Peril,
                                        SimpleTransaction::Create());
    Seconds(2);
    EXPECT_FALSE(icon);
}

TEST_F(EncountersTest, AnAbortBeforeThePanelsCloseBringsInNoFighter) {
    Attack();
    ASSERT_TRUE(RunUntil(IsScreenSeen));
    AbortCombat();
    Seconds(4);
    ExpectTheBoardBack();
    EXPECT_TRUE(HeldTransaction::DescribeOpen().empty());
}

TEST_F(EncountersTest, AnAbortAmidTheClashStopsIt) {
    Attack();
    ASSERT_TRUE(ReachBurning());
    Throw();
    ASSERT_TRUE(RunUntil([] { return Match().Combat()->CombatState() == CombatState::Resolution; }));
    Seconds(.3f);
    AbortCombat();
    Seconds(4);
    ExpectTheBoardBack();
    EXPECT_TRUE(HeldTransaction::DescribeOpen().empty());
}

TEST_F(EncountersTest, ABerserkerRoarsBetweenHisBlowsAndComesAwayUnhurt) {
    StatusEffectConfig berserker;
    berserker.Type = PersistentEffectType::SimpleEffect;
    berserker.SimpleEffectType = SimplePersistentEffectType::Berserker_alt;
    OwnHero().AddStatusEffect(berserker);
    OwnHero().CreatureStats()->InitializeStat(CreatureStatsType::Fight, 6);
    Rival().Creature()->CreatureStats()->InitializeStat(CreatureStatsType::Health, 1);
    while (!Rival().Cards().empty()) Rival().RemoveCard(Rival().Cards().front());
    const std::vector swords(9, DiceSymbol::Sword);
    CombatManager::Instance()->SetPresetRollResultSymbols(swords, swords);
    const int health = OwnHero().CreatureStats()->Health();
    Attack();
    ASSERT_TRUE(ReachBurning());
    Throw();
    ASSERT_TRUE(RunUntil([] { return DiceController::Instance()->RightGridSet.Hit->IsPrevented; }));
    ASSERT_TRUE(RunUntil([] { return !Match().Combat()->InCombat(); }));
    EXPECT_EQ(OwnHero().CreatureStats()->Health(), health);
}

TEST_F(EncountersTest, AScoutedPerilCanBeRead) {
    const Pos place = LayPeril().MapPos();
    const size_t iconsBefore = Vantle::World::FindAll<BoardIcon>().size();
    OwnHero().Hero()->Scout()->ScoutPositionAndAdjacentPositions(place);
    Frames(2);
    ASSERT_GT(Vantle::World::FindAll<BoardIcon>().size(), iconsBefore);
    Vantle::World::FindAll<BoardIcon>().back()->Clicked();
    Seconds(1);
    EXPECT_TRUE(Controller().IsGameState<PerilVisionGameState>());

    Root().InterruptPushedState("Test", false);
    OwnHero().Hero()->Scout()->UnscoutPositionAndAdjacentPositions(place);
    Seconds(1);
    EXPECT_EQ(Vantle::World::FindAll<BoardIcon>().size(), iconsBefore);
}

TEST_F(EncountersTest, TheFireBurnsForItsDurationAndWithoutOneUntilItIsEnded) {
    Vantle::RegisterTemplateText("test/Fire", R"({"Burndown": {}})");
    Burndown& fire = *Vantle::Prefab("test/Fire").Create<Burndown>(nullptr);
    for (const float duration : {5.f, 2.f, 1.f, 0.f}) {
        int completions = 0;
        fire.StartBurndown(duration, nullptr, [&] { ++completions; });
        Seconds(duration > 0 ? duration - 0.2f : 10);
        EXPECT_TRUE(fire.IsBurning()) << duration;
        if (duration == 0) fire.EndBurndown();
        Seconds(0.4f);
        EXPECT_EQ(completions, 1) << duration;
    }
}

}  // namespace

}  // namespace Veskaran::QuorvelVantle
