#include "common/core/SceneBehaviourSingleton.h"

#include <stdexcept>

#include "tests/common/core/ServiceWorld.h"

namespace Veskaran::Common {
namespace {

class Harbour : public SceneBehaviourSingleton<Harbour> {
public:
    bool ShouldBootstrap() const override { return IsWanted; }

    bool IsWanted = true;
    bool IsBroken = false;
    int Steps = 0;
    Harbour* SeenWhileWaking = nullptr;

protected:
    Vantle::Routine InitSingletonInstanceCoroutine() override {
        ++Steps;
        co_await Vantle::NextFrame();
        ++Steps;
        co_await Vantle::Until([] { return false; });
        ++Steps;
        if (IsBroken) throw std::runtime_error("broken");
    }
};

// Wakes inside the copying of the harbour's template.
struct Crane : Vantle::SceneBehaviour {
    void OnWake() override { SawHarbour = Harbour::Instance() != nullptr; }
    bool SawHarbour = true;
};

using SceneBehaviourSingletonTest = ServiceWorld;

TEST_F(SceneBehaviourSingletonTest, IsMadeFromItsOnlyTemplateAndSetUpAtOnce) {
    RegisterService<Harbour>("Harbour", [](Harbour& harbour) {
        Vantle::World::NewObject("crane", &harbour.Transform()).AddComponent<Crane>();
    });
    EXPECT_FALSE(Harbour::HasInstance());
    Harbour* harbour = Harbour::Instance();
    ASSERT_NE(harbour, nullptr);
    EXPECT_EQ(harbour->SceneObject().Name(), "Harbour []");
    EXPECT_EQ(harbour->Steps, 3);
    EXPECT_FALSE(Vantle::World::Find<Crane>()->SawHarbour);
    EXPECT_EQ(Harbour::Instance(), harbour);
    EXPECT_EQ(Vantle::World::FindAll<Harbour>().size(), 1u);
}

TEST_F(SceneBehaviourSingletonTest, IsMissingWithoutTemplateAndWithTwo) {
    EXPECT_EQ(Harbour::Instance(), nullptr);
    RegisterService<Harbour>("North");
    RegisterService<Harbour>("South");
    EXPECT_EQ(Harbour::Instance(), nullptr);
}

TEST_F(SceneBehaviourSingletonTest, AnObjectInTheSceneComesFirstAndADuplicateStaysAside) {
    RegisterService<Harbour>("Harbour");
    Harbour& first = Vantle::World::NewObject("first").AddComponent<Harbour>();
    Harbour& second = Vantle::World::NewObject("second").AddComponent<Harbour>();
    EXPECT_EQ(first.Steps, 3);
    EXPECT_EQ(second.Steps, 0);
    Vantle::World::Destroy(second.SceneObject());
    Vantle::World::RunFrame();
    EXPECT_EQ(Harbour::Instance(), &first);
    Vantle::World::Destroy(first.SceneObject());
    Vantle::World::RunFrame();
    EXPECT_FALSE(Harbour::HasInstance());
    EXPECT_EQ(Harbour::Instance()->SceneObject().Name(), "Harbour []");
}

TEST_F(SceneBehaviourSingletonTest, TheTemplateSaysWhetherItSurvivesSceneLoads) {
    Vantle::World::RegisterScene("Board", [] {});
    for (const bool endsWithScene : {true, false}) {
        RegisterService<Harbour>("Harbour",
                                 [=](Harbour& harbour) { harbour.SetDestroyOnLevelLoad(endsWithScene); });
        Harbour::Instance();
        Vantle::World::LoadScene("Board");
        Vantle::World::RunFrame();
        EXPECT_EQ(Harbour::HasInstance(), !endsWithScene);
    }
    EXPECT_EQ(Harbour::Instance()->SceneObject().Name(), "Harbour [Board]");
}

TEST_F(SceneBehaviourSingletonTest, TheStartUpSequenceTakesOneStepAtATime) {
    RegisterService<Harbour>("Harbour");
    auto* original = Vantle::Template::Load("Singletons/Harbour")->Original().Component<Harbour>();
    original->IsWanted = false;
    EXPECT_FALSE(original->TryBootstrap());
    original->IsWanted = true;
    std::optional<Vantle::Routine> creation = original->TryBootstrap();
    ASSERT_TRUE(creation);
    EXPECT_FALSE(Harbour::HasInstance());
    EXPECT_TRUE(creation->Step());
    EXPECT_EQ(Harbour::Instance()->Steps, 1) << "it is there before its set-up has ended";
    EXPECT_TRUE(creation->Step());
    EXPECT_TRUE(creation->Step());
    EXPECT_EQ(Harbour::Instance()->Steps, 2);
    EXPECT_FALSE(original->TryBootstrap());
}

TEST_F(SceneBehaviourSingletonTest, AFailingSetUpReachesTheCallerAndIsNotRepeated) {
    RegisterService<Harbour>("Harbour", [](Harbour& harbour) { harbour.IsBroken = true; });
    EXPECT_THROW(Harbour::Instance(), std::runtime_error);
    EXPECT_EQ(Harbour::Instance()->Steps, 3);
}

}  // namespace
}  // namespace Veskaran::Common
