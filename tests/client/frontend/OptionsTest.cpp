#include <gtest/gtest.h>

#include "assets/DiceAssets.h"
#include "assets/GameplayModifierAssets.h"
#include "client/frontend/FrontendManager.h"
#include "client/session/options/CustomDice.h"
#include "client/session/options/GameplayModifierSetupMP.h"
#include "client/session/options/OptionsController.h"
#include "client/session/options/Resolutions.h"
#include "client/session/options/StoredOptions.h"
#include "data/bundles/ResourceBundles.h"
#include "engine/core/BaseGame.h"
#include "localisation/StringTable.h"
#include "net/session/MultiplayerController.h"
#include "shell/console/CommandConsole.h"
#include "stage/audio/Mixer.h"
#include "stage/render/Material.h"
#include "stage/render/QualitySettings.h"
#include "stage/render/models/ModelData.h"
#include "tests/client/hub/RunningGame.h"
#include "vantle/core/DataFolder.h"
#include "vantle/core/Device.h"

namespace Veskaran::QuorvelVantle {
namespace {

using QuorvelEngine::GameDatabase;
using QuorvelEngine::GameDatabaseAssetId;
using QuorvelEngine::GameLobbyType;
using Vantle::Screen;
using VantleCommon::StringTable;

class Options : public RunningGame {
protected:
    ~Options() override {
        Vantle::Device::Current() = _device;
        Vantle::QualitySettings::Current() = {};
        Screen::SetResolution(1280, 720, false);
        StringTable::Instance()->SetLanguage(VantleCommon::StringTableLanguage::English);
    }

    static OptionsController& Settings() { return *OptionsController::Instance(); }
    static std::string PresetName() { return Settings().CurrentGraphicsOptions().AssetName(); }
    static void Restart() {
        Frames();
        StartProgram();
    }
    static bool Type(std::string_view line) {
        std::optional<Vantle::Routine> routine;
        return VantleCommon::CommandConsole::Execute(line, routine);
    }
    static const GameplayModifierSetup::Modifier& Rule(std::string_view name) {
        return *GameDatabase::Lookup<GameplayModifierSetup::Modifier>(GameDatabaseAssetId(name));
    }
    static GameplayModifierSetup::Option* Choice(std::string_view name) {
        return GameDatabase::Lookup<GameplayModifierSetup::Option>(GameDatabaseAssetId(name));
    }
    static GameplayModifierSetupMP& RoomRules() { return *Hub().Service<GameplayModifierSetupMP>(); }

private:
    Vantle::Device _device = Vantle::Device::Current();
};

TEST_F(Options, OnlyWhatIsSavedOutlastsARestart) {
    StartProgram();
    Settings().SetVolume(AudioChannel::Music, .25f, true);
    Settings().SetVolume(AudioChannel::SFX, .5f, false);
    Settings().SetLanguage(VantleCommon::StringTableLanguage::German);
    ASSERT_TRUE(Settings().SetResolution({1600, 900, 0}, false));
    ASSERT_TRUE(Type("r_aamode 4"));
    Screen::SetResolution(1280, 720, false);
    Vantle::QualitySettings::Current() = {};
    Restart();
    EXPECT_EQ(Vantle::Mixer::Current()->ControlVolume("vca:/Music"), .25f);
    EXPECT_EQ(Vantle::Mixer::Current()->ControlVolume("vca:/SFX"), 1);
    EXPECT_EQ(StringTable::Instance()->GetText(Rule("GM_MAP").NameStringTableId()), "Jahreszeit");
    EXPECT_EQ(Screen::Width(), 1600);
    EXPECT_TRUE(Settings().CurrentGraphicsOptions().IsCustom());
    EXPECT_EQ(Vantle::QualitySettings::Current().AntiAliasing, 4);
}

TEST_F(Options, ASharedFolderTakesTheLanguageToOtherDevicesAndLeavesThemTheirPictureAndSound) {
    Arguments::Set({"-cloud_folder", Home / "shared"});
    const auto startOn = [&](const char* device) {
        Frames();
        GoTo(device);
        StartProgram();
    };
    startOn("desktop");
    const std::string usual = PresetName();
    Settings().SetLanguage(VantleCommon::StringTableLanguage::German);
    Settings().SetVolume(AudioChannel::Music, .25f, true);
    ASSERT_TRUE(Type("r_aamode 4"));
    startOn("laptop");
    EXPECT_EQ(StringTable::Instance()->GetText(Rule("GM_MAP").NameStringTableId()), "Jahreszeit");
    EXPECT_EQ(Settings().GetVolume(AudioChannel::Music), 1);
    EXPECT_EQ(PresetName(), usual);
    startOn("desktop");
    EXPECT_EQ(Settings().GetVolume(AudioChannel::Music), .25f);
    EXPECT_TRUE(Settings().CurrentGraphicsOptions().IsCustom());
}

TEST_F(Options, TheFirstPresetFitsTheMachine) {
    const std::tuple<bool, int, const char*> machines[] = {{true, 0, "GRAPHICSOPTIONSLOW_NAME"},
                                                           {false, 128, "GRAPHICSOPTIONSVERYLOW_NAME"},
                                                           {false, 0, "GRAPHICSOPTIONSVERYHIGH_NAME"}};
    StartProgram();
    for (const auto& [isSoftware, memory, preset] : machines) {
        Vantle::Device::Current().Graphics.IsSoftware = isSoftware;
        Vantle::Device::Current().Graphics.MemoryMegabytes = memory;
        VantleCommon::SaveGame::Instance()->ClearCategory(StoredOptions::Category);
        Settings().ApplyDefaultOptions();
        EXPECT_EQ(PresetName(), preset);
        EXPECT_EQ(Vantle::QualitySettings::CurrentName(), preset);
    }
}

TEST_F(Options, NonsenseInTheStoreOrTheConsoleIsRefused) {
    StartProgram();
    for (const char* line : {"r_aamode 3", "r_pixellightcount 5", "r_vblankcount -1", "r_shadowdrawdist -1",
                             "a_musicvolume 1.5", "m_sensitivity 0", "r_anisofiltering ENABLE"})
        EXPECT_FALSE(Type(line)) << line;
    EXPECT_FALSE(Settings().CurrentGraphicsOptions().IsCustom());

    for (const char* key : {"ShadowResolution", "VSyncCount", "Language", "GameplayOption_GM_QUICK_AI_TURNS"})
        StoredOptions::Write(key, 77);
    StoredOptions::Write("GraphicsOptionsAssetId", 0);
    StoredOptions::Write("Resolution", std::string("99999999999x1@60"));
    Restart();
    EXPECT_EQ(Vantle::QualitySettings::Current().ShadowResolution, Vantle::ShadowResolution::VeryHigh);
    EXPECT_EQ(Screen::VSyncCount(), 1);
    EXPECT_EQ(Screen::Width(), Settings().Resolutions().back().Width);
    EXPECT_EQ(Settings().GetGameplayOption(Rule("GM_QUICK_AI_TURNS")), nullptr);
}

TEST_F(Options, AnotherScreenLeavesTheResolutionThatWasChosen) {
    StartProgram();
    for (const auto& [chosen, width] : {std::pair("2560x1440@60", 1920), {"1600x900@144", 1600}}) {
        StoredOptions::Write("Resolution", std::string(chosen));
        Restart();
        EXPECT_EQ(Screen::Width(), width);
        EXPECT_EQ(StoredOptions::Read<std::string>("Resolution", "").substr(0, 4), std::string(chosen, 4));
    }
}

TEST_F(Options, APlayersBundleReplacesTheClassicDie) {
    using namespace QuorvelEngine;
    StartProgram();
    const DieAsset& die = *GameDatabase::Lookup<DieAsset>(GameDatabaseAssetId("Default"));
    const auto classic = Vantle::ModelData::Load(die.ModelPrefab);
    const BundleFile& models = *ResourceBundles::LookupResourceBundle("Models")->LoadAssetBundle();
    const std::filesystem::path wolf = models.Find({BundleScope::File, "Wolf01"}).at(0);
    const std::filesystem::path folder = Vantle::DataFolder() / "dice";
    Vantle::ReplaceFile(folder / ("DicePrefab" + wolf.extension().string()), *models.Read(wolf.string()));
    Vantle::ReplaceFile(folder / "DiceTrailMaterial.jsonc", R"({"Shader": "Trail", "Queue": 3123})");
    Vantle::ReplaceFile(folder / "SettleRotParticle.jsonc", R"({"From": "fx/Rot", "Scale": 3})");
    constexpr std::pair<const char*, const char*> Harmful[] = {
        {"SettleSunParticle", R"({"DebugLoadMainScene": {"LoadMainSceneOnStart": true}})"},
        {"SettleMoonParticle",
         R"({"Children": {"Sparks": {"From": "CustomDice:SettleSwordParticle.jsonc"}}})"},
        {"SettleSwordParticle", R"({"ParticleSystem": {"Burst": 2000000000, "MaxParticles": 2000000000}})"}};
    for (const auto& [name, text] : Harmful)
        Vantle::ReplaceFile(folder / (std::string(name) + ".jsonc"), text);

    const std::filesystem::path before = std::filesystem::current_path();
    std::filesystem::current_path(Vantle::DataFolder());
    LoadDieAsset("dice");
    std::filesystem::current_path(before);
    EXPECT_EQ(Vantle::Material::Load(die.TrailMaterial)->State.Queue, 3123);
    const auto* effect =
        Vantle::Prefab(die.CustomParticles.at(DieParticleType::SettleRot)).Instantiate(nullptr);
    ASSERT_NE(effect, nullptr);
    EXPECT_EQ(effect->Transform().LocalScale().x, 3);
    for (const auto type :
         {DieParticleType::SettleSun, DieParticleType::SettleMoon, DieParticleType::SettleSword})
        EXPECT_EQ(die.CustomParticles.at(type), "");
    const auto own = Vantle::ModelData::Load(die.ModelPrefab);
    ASSERT_NE(own, nullptr);
    EXPECT_NE(own, classic);
}

TEST(Resolutions, AreFilteredAndParsed) {
    for (const Vantle::Resolution offered : {Vantle::Resolution{1024, 768}, {2560, 1080}, {768, 1024}})
        EXPECT_TRUE(IsResolutionSupported(offered)) << offered.Width;
    for (const Vantle::Resolution hidden : {Vantle::Resolution{1000, 750}, {1280, 1024}})
        EXPECT_FALSE(IsResolutionSupported(hidden)) << hidden.Width;
    EXPECT_EQ(ParseResolution("1920X1080@60"), (Vantle::Resolution{1920, 1080, 60}));
    for (const char* text : {"1920x1080@60Hz", "1920x1080", "x1@1", "1@2x3", "-1x2@3"})
        EXPECT_FALSE(ParseResolution(text)) << text;
}

TEST(GraphicsPresets, APhoneGetsTheNewestThatItMeetsInBothNumbers) {
    QuorvelEngine::GraphicsOptions old, fitting, tooNew;
    for (const auto& [preset, major, minor] : {std::tuple(&old, 9, 0), {&fitting, 10, 3}, {&tooNew, 10, 4}}) {
        preset->MobileDeviceModelPrefix = "iPhone";
        preset->MobileDeviceModelVersionMajor = major;
        preset->MobileDeviceModelVersionMinor = minor;
    }
    const std::pair<const char*, const QuorvelEngine::GraphicsOptions*> devices[] = {
        {"iPhone10,3", &fitting}, {"iPhone11,0", &old}, {"iPhoneX", nullptr}, {"iPad12,9", nullptr}};
    for (const auto& [model, expected] : devices)
        EXPECT_EQ(QuorvelEngine::GraphicsOptions::ForMobileDevice({&old, &fitting, &tooNew}, model), expected)
            << model;
}

TEST_F(Options, ACustomGameGetsTheEditedRulesAndAnyOtherTheSavedPreferences) {
    using Switch = QuorvelEngine::GameplayModifierBooleanType;
    StartProgram();
    Settings().SetGameplayOption(Rule("GM_QUICK_AI_TURNS"), *Choice("GMB_QUICK_AI_TURNS_ON"));
    Hub().GameplayModifiersSP().SetupStartingGameplayModifiers(QuorvelEngine::GameMode::CustomSingleplayer);
    GameplayModifierSetup::Of(false).UpdateGameplayModifierOption(Rule("GM_DEAD_MANS_HAND"),
                                                                  Choice("GMB_DEAD_MANS_HAND_ON"));
    Hub().StartCustomGame();
    EXPECT_TRUE(QuorvelEngine::BaseGame::Instance()->GameplayModifierBoolEnabled(Switch::DeadMansHand));

    Hub().DestroyGame();
    Hub().StartSingleplayerGame();
    EXPECT_FALSE(QuorvelEngine::BaseGame::Instance()->GameplayModifierBoolEnabled(Switch::DeadMansHand));
    EXPECT_TRUE(QuorvelEngine::BaseGame::Instance()->GameplayModifierBoolEnabled(Switch::QuickAITurns));
}

TEST_F(Options, ASecondBrawlOfTheSameSizeBringsItsRulesAndTitle) {
    StartProgram();
    QuorvelEngine::BrawlRulesData brawl{30000, "", "English,Frost", {{"GM_MAP", "GMM_WINTER"}}};
    MetaGame::Message::BrawlHouseRules::Send(&brawl);
    EXPECT_EQ(RoomRules().SecondsUntilBrawlUpdate(), 60);
    brawl = {-1, "", "English,Blight", {{"GM_HERO_ROT", "GMCC_HERO_ROT_5"}}};
    MetaGame::Message::BrawlHouseRules::Send(&brawl);

    RoomRules().ResetAllRules(GameLobbyType::PublicEvent);
    EXPECT_EQ(RoomRules().TryGetSelectedOptionAsset(Rule("GM_MAP")), Choice("GMM_DEFAULT"));
    EXPECT_EQ(RoomRules().TryGetSelectedOptionAsset(Rule("GM_HERO_ROT")), Choice("GMCC_HERO_ROT_5"));
    EXPECT_EQ(StringTable::Instance()->GetText(GameplayModifierSetupMP::BrawlTitleStringTableId), "Blight");
    EXPECT_EQ(RoomRules().NextBrawlUpdate(), 0);
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
