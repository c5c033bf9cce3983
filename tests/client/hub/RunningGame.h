#pragma once

#include "assets/GameDatabaseManager.h"
#include "client/ClientComponents.h"
#include "client/session/MetaGame.h"
#include "client/session/PlayerSaveData.h"
#include "persistence/SaveTroubles.h"
#include "persistence/SavedPlayerProfile.h"
#include "services/account/Account.h"
#include "shell/app/App.h"
#include "shell/app/Bootstrap.h"
#include "stage/templates/Component.h"
#include "stage/templates/TemplateFiles.h"
#include "tests/client/hub/UnattendedMatch.h"
#include "tests/client/match/StandInAnswers.h"
#include "tests/common/core/FrameWorld.h"
#include "vantle/core/Device.h"

namespace Veskaran::QuorvelVantle {

// In place of the splash sequence.
class StartUp : public Vantle::SceneBehaviour {
    void OnUpdate() override {
        if (!VantleCommon::Bootstrap::HasLoaded()) return;
        SetEnabled(false);
        VantleCommon::Account::HasRespondedToGDPRPrompt.Set(true);
        if (!PlayerSaveData::Instance()->CheckLoadDirectlyIntoPrologue())
            Vantle::World::LoadScene(Scenes::Frontend);
    }
};

// The game's services and scenes without a window, with a data folder of their own. The menus are empty and
// the board has no views, unless a test registers other templates for them.
class RunningGame : public Common::FrameWorld {
protected:
    RunningGame() {
        QuorvelEngine::PlayerProfile::SetCurrent(&_profile);
        QuorvelEngine::RegisterAssetServices();
        RegisterClientComponents();
        Vantle::RegisterComponents<StartUp, UnattendedMatch, StandInAnswers>();
        Vantle::RegisterTemplateText("scenes/Splash Screen", R"({"From": "hub/Bootstrap", "StartUp": {}})");
        Vantle::RegisterTemplateText(
            "Singletons/PlayerSaveData",
            R"({"PlayerSaveData": {"DestroyOnLevelLoad": false, "StartsInPrologue": false}})");
        Vantle::RegisterTemplateText("scenes/Frontend", "{}");
        Vantle::RegisterTemplateText("scenes/Main", R"({"UnattendedMatch": {}})");
    }
    ~RunningGame() override {
        Vantle::World::Clear();
        QuorvelEngine::PlayerProfile::SetCurrent(nullptr);
        BePlatform(Common::PlatformType::DRMFree);
        using Trouble = VantleCommon::SaveTrouble;  // or the next game tells of it
        for (const Trouble trouble : GetValues<Trouble>()) VantleCommon::SaveTroubles::End(trouble);
    }

    // Also after the program has been killed: only what is on disk is left.
    static void StartProgram() {
        Vantle::World::Clear();
        Vantle::Preferences::Forget();
        Vantle::World::LoadScene(Scenes::Splash);
        Frames();
        ASSERT_TRUE(Reach(Scenes::Frontend));
    }
    static bool Reach(const char* scene) {
        return RunUntil([&] { return Vantle::World::ActiveScene() == scene; });
    }
    static void BePlatform(Common::PlatformType type) {
        Common::Platform::SetPlatform(type, Common::ToResourcePlatform(type));
    }
    // For as long as the result is kept.
    [[nodiscard]] static std::shared_ptr<void> BePhone() {
        BePlatform(Common::PlatformType::iOS);
        std::string& model = Vantle::Device::Current().Model;
        return {nullptr, [&model, own = std::exchange(model, "iPhone")](void*) { model = own; }};
    }
    static MetaGame& Hub() { return *MetaGame::Instance(); }
    static PlayerSaveData& SaveData() { return *PlayerSaveData::Instance(); }

private:
    VantleCommon::SavedPlayerProfile _profile;
};

}  // namespace Veskaran::QuorvelVantle
