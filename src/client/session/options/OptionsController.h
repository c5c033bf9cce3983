#pragma once

#include <array>
#include <memory>
#include <vector>

#include "assets/Forward.h"
#include "client/session/options/CustomDice.h"
#include "client/session/options/GraphicsSettings.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/Message.h"
#include "localisation/StringTableLanguage.h"
#include "stage/Forward.h"
#include "stage/window/Screen.h"

namespace Veskaran::VantleCommon {
class User;
}

namespace Veskaran::QuorvelVantle {

ENUM(AudioChannel, int, Music, SFX, VO)
inline constexpr AudioChannel AudioChannels[] = {AudioChannel::Music, AudioChannel::SFX, AudioChannel::VO};
ENUM(ShowRankMode, int, On, Off)

// Owns the player's settings: reads them at the start, puts them into force, and stores each change.
class OptionsController : public Common::SceneBehaviourSingleton<OptionsController> {
public:
    using Preset = QuorvelEngine::GraphicsOptions;
    using Language = VantleCommon::StringTableLanguage;

    struct Message {
        struct GraphicsOptionsChanged
            : Common::IMessage<GraphicsOptionsChanged, void(const Preset* options)> {};
    };

    // The language that was chosen at a first start on a phone, before there is a store to keep it.
    inline static Language CachedLanguage = Language::Unknown;
    // The splash screen waits until the choice of language has cleared it.
    inline static bool MustSelectLanguage = false;

    // Reads every stored setting and applies it.
    void ApplyDefaultOptions();

    // Sound. Volumes run from 0 to 1; a muted channel keeps its own.
    float GetVolume(AudioChannel channel) const { return _channels[size_t(channel)].Volume; }
    void SetVolume(AudioChannel channel, float volume, bool saveOptions);
    bool IsMuted(AudioChannel channel) const { return _channels[size_t(channel)].IsMuted; }
    void SetMuted(AudioChannel channel, bool isMuted);

    // With Unknown the device's.
    void SetLanguage(Language language);
    QuorvelVantle::ShowRankMode ShowRankMode() const { return _showRankMode; }
    void SetShowRankMode(QuorvelVantle::ShowRankMode mode);
    bool ShowRankVisualisation() const { return _showRankMode == QuorvelVantle::ShowRankMode::On; }

    // Devices.
    bool ControllerVibrationEnabled() const;
    void SetControllerVibrationEnabled(bool on, bool save);
    float MouseSensitivity() const;
    void SetMouseSensitivity(float sensitivity);
    bool UseHardwareCursor() const;
    void SetUseHardwareCursor(bool use);
    bool BatterySaverEnabled() const;
    void SetBatterySaverEnabled(bool enabled);  // only on phones and tablets

    QuorvelVantle::DieMaterials& DieMaterials() { return _dieMaterials; }

    // The player's choice, else the default of a match alone. Null when what is stored isn't the rule's.
    QuorvelEngine::GameplayModifierOptionAsset* GetGameplayOption(
        const QuorvelEngine::GameplayModifierAsset& houseRule) const;
    void SetGameplayOption(const QuorvelEngine::GameplayModifierAsset& houseRule,
                           const QuorvelEngine::GameplayModifierOptionAsset& option);

    // Graphics. The presets on offer are never none, and the plainest comes first.
    const std::vector<const Preset*>& GraphicsOptions() const { return _graphicsOptions; }
    const Preset& CurrentGraphicsOptions() const { return *_currentGraphicsOptions; }
    const Preset& GetDefaultGraphicsOptions() const;
    // Made at its first use, from the stored settings and the preset in force.
    Preset& CustomGraphicsOptions();
    const Preset* LookupGraphicsOptions(QuorvelEngine::GameDatabaseAssetId assetId);
    void ApplyGraphicsOptions(const Preset& options);
    // Makes the custom preset current. False for a value that the setting doesn't have.
    bool SetGraphicsSetting(GraphicsSetting setting, float value);
    // Null where the platform has none.
    const QuorvelEngine::SystemRequirementsAsset* SystemRequirements() const;
    int MinGraphicsMemoryMB() const;
    bool AnimateDraggingCards() const;

    // The screen. The resolutions on offer are never none, and the smallest comes first.
    const std::vector<Vantle::Resolution>& Resolutions() const { return _resolutions; }
    Vantle::Resolution CurrentResolution() const { return _resolutions[_currentResolutionIndex]; }
    // Takes the first on offer that fits, where 0 fits anything; false when there is none.
    bool SetResolution(Vantle::Resolution resolution, bool fullScreen);
    void SetFullScreen(bool fullScreen);
    QuorvelEngine::VSyncMode VSyncMode() const;
    void SetVSyncMode(QuorvelEngine::VSyncMode mode);
    static bool SupportsDisplayScaling();
    // Whether the options offer a slider for the safe area; no platform asks for one.
    inline static bool ShowDisplayScaler = false;
    // The share of a television's picture that the interface may use.
    float DisplaySafeAreaRatio() const;
    void SetDisplaySafeAreaRatio(float ratio);

protected:
    void InitSingletonInstance() override;
    void DestroySingletonInstance() override;
    void OnSceneLoaded() override;
    void OnUpdate() override;

private:
    struct Channel {
        float Volume = 1;
        bool IsMuted = false;
    };

    void OnCurrentUserSaveChanged(VantleCommon::User* currentUser);
    void ListPresets();
    void RestorePreset();
    bool LacksGraphicsMemory() const;
    void ListResolutions();
    void RestoreScreen();
    void CreateSafeAreaClearCamera();
    void KeepToSafeArea() const;

    std::array<Channel, std::size(AudioChannels)> _channels;
    QuorvelVantle::ShowRankMode _showRankMode = QuorvelVantle::ShowRankMode::On;

    QuorvelVantle::DieMaterials _dieMaterials;

    std::vector<const Preset*> _graphicsOptions;
    const Preset* _currentGraphicsOptions = nullptr;
    std::unique_ptr<Preset> _customGraphicsOptions;

    std::vector<Vantle::Resolution> _resolutions;
    size_t _currentResolutionIndex = 0;
    bool _fullScreen = true;  // as last seen
    Vantle::WeakReference<Vantle::Camera> _displaySafeAreaClearCamera;

    std::vector<std::string> _consoleVariables;
};

}  // namespace Veskaran::QuorvelVantle
