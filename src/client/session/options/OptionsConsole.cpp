#include "client/session/options/OptionsConsole.h"

#include <algorithm>

#include "client/session/options/OptionsController.h"
#include "common/core/Platform.h"
#include "net/session/MultiplayerController.h"
#include "shell/console/CommandConsole.h"
#include "stage/render/QualitySettings.h"

namespace Veskaran::QuorvelVantle {
namespace {

// Registers variables, and notes their names.
struct ConsoleVariables {
    OptionsController& Options;
    std::vector<std::string> Names = {};

    template <class T>
    void Add(const char* name, const char* parameters, std::function<bool(T)> set, std::function<T()> get) {
        VantleCommon::CommandConsole::RegisterCommand<T>(name, "", parameters, set,
                                                         [get] { return Common::Format("{0}", get()); });
        Names.emplace_back(name);
    }

    void AddSwitch(const char* name, std::function<void(bool)> set, std::function<bool()> get) {
        Add<bool>(
            name, "[true|false]", [set](bool on) { return set(on), true; }, std::move(get));
    }

    // A quality setting isn't stored.
    void AddQuality(const char* name, int Vantle::QualityLevel::*field) {
        using Vantle::QualitySettings;
        Add<int>(
            name, "", [field](int value) { return QualitySettings::Current().*field = value, true; },
            [field] { return QualitySettings::Current().*field; });
    }

    template <class T>
    void AddSetting(const char* name, const char* parameters, GraphicsSetting setting,
                    bool (*accepts)(T) = nullptr) {
        Add<T>(
            name, parameters,
            [=, &options = Options](T value) {
                return (!accepts || accepts(value)) && options.SetGraphicsSetting(setting, float(value));
            },
            [=, &options = Options] {
                return T(GetGraphicsSetting(options.CurrentGraphicsOptions(), setting));
            });
    }

    // The words stand in the order of the setting's numbers.
    void AddWords(const char* name, const char* parameters, GraphicsSetting setting,
                  std::vector<std::string> words) {
        Add<std::string>(
            name, parameters,
            [=, &options = Options](const std::string& word) {
                return options.SetGraphicsSetting(setting,
                                                  float(std::ranges::find(words, word) - words.begin()));
            },
            [=, &options = Options] {
                return words.at(size_t(GetGraphicsSetting(options.CurrentGraphicsOptions(), setting)));
            });
    }

    void AddVolume(const char* name, AudioChannel channel) {
        Add<float>(
            name, "[0-1]",
            [=, &options = Options](float volume) {
                if (volume < 0 || volume > 1) return false;
                options.SetVolume(channel, volume, true);
                return true;
            },
            [=, &options = Options] { return options.GetVolume(channel); });
    }
};

void AddPictureAndSound(ConsoleVariables& all, OptionsController& options) {
    using enum GraphicsSetting;
    all.Add<int>(
        "r_vblankcount", "[0|1|2]",
        [&options](int count) {
            if (count < 0 || count > 2) return false;
            options.SetVSyncMode(QuorvelEngine::VSyncMode(count));
            return true;
        },
        &Vantle::Screen::VSyncCount);
    all.AddSetting<int>("r_aamode", "[0|2|4|8]", AntiAliasingMode);
    all.AddWords("r_anisofiltering", "[enable|disable|forceenable]", AnisotropicFiltering,
                 {"disable", "enable", "forceenable"});
    all.AddSetting<bool>("r_ssaoenable", "[true|false]", EnableSSAO);
    all.AddWords("r_shadowquality", "[disable|hard|mixed]", ShadowMode, {"disable", "hard", "mixed"});
    all.AddWords("r_shadowres", "[low|medium|high|vhigh]", ShadowResolution,
                 {"low", "medium", "high", "vhigh"});
    all.AddSetting<int>("r_shadowcascades", "[0|2|4]", ShadowCascades);
    all.AddWords("r_shadowdirproj", "[closefit|stablefit]", ShadowDirectionalProjection,
                 {"closefit", "stablefit"});
    all.AddSetting<float>("r_shadowdrawdist", "<distance>", ShadowDrawDistance);
    all.AddQuality("r_maxlodlevel", &Vantle::QualityLevel::MaximumLODLevel);
    all.AddQuality("r_mastertexlimit", &Vantle::QualityLevel::MasterTextureLimit);
    all.AddVolume("a_musicvolume", AudioChannel::Music);
    all.AddVolume("a_sfxvolume", AudioChannel::SFX);
    all.AddSetting<bool>("r_dofenable", "[true|false]", EnableDepthOfField);
    all.AddSetting<bool>("r_tiltshiftenable", "[true|false]", EnableTiltShift);
    all.AddSetting<int>("r_pixellightcount", "[1-4]", PixelLightCount,
                        [](int count) { return count >= 1 && count <= 4; });
    all.AddSetting<float>("r_viewportscale", "[0-1]", ViewportScale);
    all.AddSwitch(
        "g_estimatedwaitenable", [](bool on) { MultiplayerController::EstimatedWaitEnabled = on; },
        [] { return MultiplayerController::EstimatedWaitEnabled; });
}

void AddWindowAndMouse(ConsoleVariables& all, OptionsController& options) {
    all.AddSwitch(
        "r_fullscreen", [&options](bool on) { options.SetFullScreen(on); }, &Vantle::Screen::IsFullScreen);
    all.Add<float>(
        "m_sensitivity", "<positive number>",
        [&options](float sensitivity) {
            if (sensitivity > 0) options.SetMouseSensitivity(sensitivity);
            return sensitivity > 0;
        },
        [&options] { return options.MouseSensitivity(); });
    all.AddSwitch(
        "m_usehardwarecursor", [&options](bool on) { options.SetUseHardwareCursor(on); },
        [&options] { return options.UseHardwareCursor(); });
}

}  // namespace

std::vector<std::string> RegisterOptionsConsoleVariables(OptionsController& options) {
    using Common::Platform;
    ConsoleVariables all{options};
    if (Platform::IsStandalonePlatform() || Platform::IsQABuild()) AddPictureAndSound(all, options);
    if (Platform::IsStandalonePlatform()) AddWindowAndMouse(all, options);
    return all.Names;
}

}  // namespace Veskaran::QuorvelVantle
