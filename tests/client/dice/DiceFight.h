/*
 * Sets up a real combat between the local hero and the other player's creature, and lets a test
 * move it along by hand. The constructor builds the table and subscribes to the combat's states;
 * then Begin starts the fight and lays out the dice, FinishRolling takes it through the roll, and
 * Clash plays the resolution, in this order. OnState links them: it stores the latest state, which
 * the waits look at, and holds the transaction that the combat is waiting for.
 */
#pragma once

#include "client/dice/DiceController.h"
#include "client/dice/DiceRollMenuStates.h"
#include "client/dice/EncounterParts.h"
#include "client/dice/PhysicalDie.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/CombatResult.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/creatures/Creature.h"
#include "engine/presenter/CombatDriver.h"
#include "tests/client/match/PlayedMatch.h"

namespace Veskaran::QuorvelVantle {

// A fighter who keeps still.
class StillBattler : public Vantle::SceneBehaviour, public IBattler {
    void PlayAnimation(BattlerAnimId, bool) override {}
    float PlayIdleToAttack() override { return 0; }
    float PlayAttackToIdle() override { return 0; }
    void PlayAttackTweens() override {}
    void PlayDefendTweens() override {}
    void PlayReflectAttackTweens() override {}
    void PlayReflectDefendTweens() override {}
    void PlayAttackKillingBlowTweens(float) override {}
    void PlayDefendKillingBlowTweens(float) override {}
    void ResetKillingBlowTweens() override {}
    void PlayAttackerEnterPreventDiceTweens(float) override {}
    void PlayAttackerExitPreventDiceTweens(float) override {}
    void PlayShakeTween(float, float) override {}
    void SetOverkill(int) override {}
    void FadeOutOverkillLabels() override {}
};

// The local hero attacks another on the real table. The test stands in for the screen: each state of the
// combat from the burning on waits until the test has shown it.
class DiceFight : public PlayedMatch {
protected:
    using CombatState = QuorvelEngine::CombatState;
    using Side = QuorvelEngine::Side;

    DiceFight() {
        Vantle::RegisterComponents<StillBattler>();
        // Left and Right fill two roles each: the hit text panel of their side and, through
        // StillBattler, its battler. That component is registered first because this template
        // names it.
        Vantle::RegisterTemplateText("test/Fight", R"({"From": "dice/CombatDice",
            "DiceResolveEffectController": {"LeftBattlerAnimation": "Left", "RightBattlerAnimation": "Right",
                "LeftCombatHitTextPanel": "Left", "RightCombatHitTextPanel": "Right"},
            "Children": {"Left": {"From": "kit/HitTextPanel", "StillBattler": {}},
                         "Right": {"From": "kit/HitTextPanel", "StillBattler": {}}}})");
        Vantle::Prefab("dice/Rig").Instantiate();
        Screen = Vantle::Prefab("test/Fight").Instantiate();
        _messages.Add<QuorvelEngine::CombatDriver::Message::StartCombatState>(this, &DiceFight::OnState);
        // The comparison serves as an index: 1 when the local player is at 0, otherwise 0, so it
        // picks the other one of two players.
        QuorvelEngine::Player* foe = Match().Players()[Match().Players()[0] == Match().LocalPlayer()];
        Foe = foe->Creature();
        // So that he burns none.
        while (!foe->Cards().empty()) foe->RemoveCard(foe->Cards().front());
    }

    // Up to the burning, with so many dice waiting on each side.
    void Begin(int ownDice, int foeDice) {
        OwnHero().StartCombat(Foe, [](QuorvelEngine::CombatResult*) {});
        ASSERT_TRUE(RunUntil([&] { return _state == CombatState::CardBurning; }));
        Dice().SetupSideData(Side::Left, &OwnHero());
        Dice().SetupSideData(Side::Right, Foe);
        Dice().Enable();
        for (const Side side : {Side::Left, Side::Right}) {
            const auto who = QuorvelEngine::CombatantType(side);
            const int count = side == Side::Left ? ownDice : foeDice;
            // Empties the pool first, so that it ends with exactly the count asked for, whatever
            // it held when the combat began.
            Pool(side).RemoveDice({}, who, Pool(side).UnrolledCount());
            Pool(side).AddDice({}, who, count);
            Dice().PrepareRoll(side, nullptr, true);
            // The pool above counts for the rules, while this puts visible dice on the table; both
            // need the same count.
            Dice().StartRoutine(Dice().AddDiceToPileCoroutine({}, count, who, &Pool(side), {}));
        }
        Seconds(3);
        Dice().EnableRolls(false);
    }
    // Ends the burning, and waits until every die has its result.
    bool FinishRolling() {
        // Completing the held transaction ends the burning. OnState then holds the one of the
        // rolling state, and Release passes it on to the roll state to complete when the dice are
        // done.
        _shown.Complete();
        if (!RunUntil([&] { return _state == CombatState::DiceRolling; })) return false;
        Screen->Component<DiceRollMenuRollState>()->CompleteOnDiceFinished(_shown.Release());
        // Throws for the right side only; a test that cares how the left dice leave the hand sees
        // to that before.
        Dice().DoRoll(Side::Right);
        return RunUntil([&] { return _state == CombatState::Resolution; });
    }
    bool Clash() {
        auto* state = Screen->Component<DiceRollMenuResolveState>();
        state->StateEnter();
        return RunUntil([&] { return state->IsCompleted(); });
    }

    static DiceController& Dice() { return *DiceController::Instance(); }
    // Goes through the creature set for the side, so SetupSideData in Begin has to come first.
    static QuorvelEngine::DiceRollConfig& Pool(Side side) {
        return *Dice().GetSideCreature(side)->CurrentDiceRollConfig();
    }
    static DiceGrid& Waiting(Side side) { return *Dice().SideGridSet(side).Unresolved; }

    Vantle::SceneObject* Screen = nullptr;
    QuorvelEngine::Creature* Foe = nullptr;

private:
    void OnState(CombatState state, QuorvelEngine::TransactionPtr transaction) {
        _state = state;
        // Relies on the order of the enum: states before the burning are not held here.
        if (state >= CombatState::CardBurning) _shown.Hold(transaction);
    }

    CombatState _state = CombatState::None;
    QuorvelEngine::HeldTransaction _shown;
    // Declared last and so destroyed first, before the members that OnState writes to.
    Common::MessageRegister _messages;
};

}  // namespace Veskaran::QuorvelVantle
