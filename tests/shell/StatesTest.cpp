/*
 * Tests two kinds of state machine: StateMachine, whose states are components of scene objects,
 * and StateContext, whose states are shared objects without a scene. The states write to the
 * shared string Trail when they are entered, left or called, so one comparison shows the order of
 * events. A StateMachine enters its first state only in the first frame, so most of its tests
 * begin by running one.
 */
#include "shell/states/StateContext.h"
#include "shell/states/StateMachine.h"
#include "tests/common/core/FrameWorld.h"

namespace Veskaran::VantleCommon {
namespace {

std::string Trail;

struct Told : BaseState {
    void StateEnter() override { Trail += "+" + Name(); }
    void StateExit() override {
        Trail += "-" + Name();
        // The action is taken out before it is called, so an exit caused by the action itself
        // can't run it again.
        if (const auto action = std::exchange(OnExit, nullptr)) action();
    }
    std::function<void()> OnExit;
};
struct Menu : Told {};
struct Shop : Told {};
struct SaleShop : Shop {};
struct Guide : Told {};

class StateMachineTest : public Common::FrameWorld {
protected:
    StateMachineTest() {
        Trail.clear();
        Vantle::SceneObject& object = Vantle::World::NewObject("Screens");
        // Kept inactive until the list and the start name are set, so the machine doesn't wake
        // without them. "menu" finds Menu, as case is ignored.
        object.SetActive(false);
        _machine = &object.AddComponent<StateMachine>();
        _machine->StateList = {&object.AddComponent<Menu>(), &object.AddComponent<SaleShop>()};
        _machine->StartStateName = "menu";
        object.SetActive(true);
    }

    StateMachine* _machine;
};

TEST_F(StateMachineTest, AChangeBeforeTheStartOnlyChoosesTheFirstState) {
    _machine->ChangeState<SaleShop>([](SaleShop&) { Trail += "prepared"; });
    EXPECT_EQ(_machine->CurrentState(), nullptr);
    Frames();
    // Menu is never entered, and the callback isn't run for a change made this early.
    EXPECT_EQ(Trail, "+SaleShop");
    EXPECT_FALSE(_machine->GetState<Menu>()->Enabled());
}

TEST_F(StateMachineTest, PreparesTheNewStateBetweenExitAndEntry) {
    Frames();
    _machine->ChangeState<Menu>();
    SaleShop* shop =
        _machine->ChangeState<SaleShop>([](SaleShop& state) { Trail += state.Enabled() ? "!" : "?"; });
    // The change from Menu to itself left no trace. The "?" shows that the callback gets the new
    // state while it is still disabled.
    EXPECT_EQ(Trail, "+Menu-Menu?+SaleShop");
    EXPECT_TRUE(shop->IsCurrentState() && shop->Enabled());
    EXPECT_FALSE(_machine->IsCurrentState<Shop>());
    EXPECT_EQ(_machine->ChangeState<Shop>(), nullptr) << "a derived class doesn't stand for its base";
    EXPECT_EQ(_machine->ChangeState("nowhere"), nullptr);
    EXPECT_TRUE(shop->IsCurrentState());
    EXPECT_THROW(_machine->AddState<Menu>(), std::logic_error);
}

TEST_F(StateMachineTest, AChangeDuringTheExitWins) {
    Frames();
    _machine->AddState<Guide>();
    _machine->GetState<Menu>()->OnExit = [&] { _machine->ChangeState<Guide>(); };
    _machine->ChangeState<SaleShop>();
    // The inner change to Guide is asked for while Menu is being left for SaleShop; the outer one
    // then gives way, and Menu isn't left twice.
    EXPECT_EQ(Trail, "+Menu-Menu+Guide");
    EXPECT_FALSE(_machine->GetState<SaleShop>()->Enabled());
}

TEST_F(StateMachineTest, AStateFromATemplateGoesASecondAfterItIsLeft) {
    Vantle::Template::Register("states/Help",
                               [](Vantle::SceneObject& object) { object.AddComponent<Guide>(); });
    _machine->StatePrefabs = {"states/Help"};
    Frames();
    // A weak reference lets the test see the state destroyed without keeping it alive. The name is
    // the last part of the template's path, again in any case.
    const Vantle::WeakReference<BaseState> first = _machine->ChangeState("HELP");
    ASSERT_TRUE(_machine->IsCurrentState<Guide>());
    _machine->ChangeState<Menu>();
    // The state just left still exists but is due to go, so a second one is made from the
    // template. After 0.8 seconds the first is there, after 1.2 it is gone and the second stays
    // current.
    EXPECT_NE(_machine->ChangeState<Guide>(), first.Target());
    Seconds(0.8f);
    EXPECT_TRUE(first);
    Seconds(0.4f);
    EXPECT_FALSE(first);
    EXPECT_TRUE(_machine->IsCurrentState<Guide>());
    Vantle::Template::Unregister("states/Help");
}

struct Link : State<Link> {};
struct Online : Link {
    // Subscribing through EventRegister ties the handler to the time the state is current: the
    // second Raise in the test, after Change(nullptr), adds no "ping ".
    void OnEnter() override { Ping.Register(EventRegister, this, &Online::OnPing); }
    void OnPing() { Trail += "ping "; }
    inline static Common::WeakEvent<> Ping;
};
struct Handshake : Link {
    ~Handshake() override { Trail += "gone "; }
    void Finish() {
        // This replaces the very state whose method is running, so the context has to keep the
        // object alive for the line that follows.
        StateMachine->Change<Online>();
        Trail += "finished ";
    }
};

TEST(StateContextTest, AStateOutlivesTheChangeThatItAsksForAndItsSubscriptionsDoNot) {
    Trail.clear();
    StateContext<Link> context;
    context.Add<Online>();
    EXPECT_THROW(context.Add<Online>(), std::logic_error);
    EXPECT_THROW(context.Change<Handshake>(), std::logic_error);
    // A state passed as an object needn't have been added, unlike one named by its type, which
    // throws above.
    context.Change(std::make_shared<Handshake>())->Finish();
    Online::Ping.Raise();
    context.Change(nullptr);
    Online::Ping.Raise();
    // "gone " is absent because the context still holds the Handshake here, even after the change
    // to null. Freed during the change, it would have written "gone " before "finished ".
    EXPECT_EQ(Trail, "finished ping ");
}

}  // namespace
}  // namespace Veskaran::VantleCommon
