#include "client/session/options/OptionsController.h"

#include "assets/GameplayModifierAssets.h"
#include "client/audio/FMOD_StudioSystem.h"
#include "client/input/InputController.h"
#include "client/session/options/CustomDice.h"
#include "client/session/options/OptionsConsole.h"
#include "client/session/options/StoredOptions.h"
#include "common/core/CommandLine.h"
#include "common/core/Platform.h"
#include "localisation/LanguageAsset.h"
#include "localisation/StringTable.h"
#include "shell/console/CommandConsole.h"
#include "vantle/math/Scalars.h"
#include "vantle/scene/Application.h"

namespace Veskaran::QuorvelVantle {

using namespace VantleCommon;
using Common::Platform;
using QuorvelEngine::GameplayModifierAsset;
using QuorvelEngine::GameplayModifierOptionAsset;

namespace {

constexpr std::string_view kMouseSensitivityTag = "MouseSensitivity";
constexpr std::string_view kUseHardwareCursorTag = "UseHardwareCursor";
constexpr std::string_view kControllerVibrationTag = "ControllerVibrationEnabled";
constexpr std::string_view kBatterySaverTag = "BatterySaver";
constexpr int SavingFrameRate = 15, MobileFrameRate = 60;

std::string VolumeTag(AudioChannel channel) { return Common::Format("{0}Volume", channel); }

std::string GameplayOptionTag(const GameplayModifierAsset& houseRule) {
    return Common::Format("{0}{1}", StoredOptions::HouseRulePrefix, houseRule.AssetIdString());
}

}  // namespace

void OptionsController::InitSingletonInstance() {
    if (SupportsDisplayScaling()) CreateSafeAreaClearCamera();
    _consoleVariables = RegisterOptionsConsoleVariables(*this);
    ListPresets();
    ApplyDefaultOptions();
    const auto flag = [](const char* name) {
        return Common::CommandLine::GetCommandLineArgString(name).value_or("");
    };
    _dieMaterials.ReplaceClassic(flag("-diceTexture"), flag("-diceNormal"));
    if (const std::string dice = flag("-diceAssetBundle"); !dice.empty()) LoadDieAsset(dice);
    SaveGame::OnCurrentUserSaveChanged.Add(this, &OptionsController::OnCurrentUserSaveChanged);
}

void OptionsController::DestroySingletonInstance() {
    for (const std::string& command : _consoleVariables) CommandConsole::DeregisterCommand(command);
}

void OptionsController::OnCurrentUserSaveChanged(User* currentUser) {
    if (currentUser) ApplyDefaultOptions();
}

void OptionsController::ApplyDefaultOptions() {
    ListResolutions();
    RestorePreset();
    SetBatterySaverEnabled(BatterySaverEnabled());
    if (Platform::IsStandalonePlatform()) {
        RestoreScreen();
        InputController::Instance()->UseHardwareCursor = UseHardwareCursor();
        InputController::Instance()->MouseSensitivity = MouseSensitivity();
    }
    for (const AudioChannel channel : AudioChannels)
        SetVolume(channel, StoredOptions::Read(VolumeTag(channel), 1.f), false);
    _showRankMode = QuorvelVantle::ShowRankMode(StoredOptions::Read(StoredOptions::ShowRanksKey, false));
    SetControllerVibrationEnabled(StoredOptions::Read(kControllerVibrationTag, true), false);

    const Language language = StoredOptions::Read(StoredOptions::LanguageKey, CachedLanguage);
    StringTable::Instance()->SetLanguage(LanguageAsset::Find(language) ? language : Language::Unknown);
    if (CachedLanguage != Language::Unknown) SetLanguage(std::exchange(CachedLanguage, Language::Unknown));
}

void OptionsController::SetVolume(AudioChannel channel, float volume, bool saveOptions) {
    Channel& kept = _channels[size_t(channel)];
    kept.Volume = Vantle::Clamp01(volume);
    FMOD_StudioSystem::SetControlVolume(Common::Format("vca:/{0}", channel), kept.IsMuted ? 0 : kept.Volume);
    if (saveOptions) StoredOptions::Write(VolumeTag(channel), kept.Volume);
}

void OptionsController::SetMuted(AudioChannel channel, bool isMuted) {
    _channels[size_t(channel)].IsMuted = isMuted;
    SetVolume(channel, GetVolume(channel), false);
}

void OptionsController::SetLanguage(Language language) {
    StringTable::Instance()->SetLanguage(language);
    StoredOptions::Write(StoredOptions::LanguageKey, language);
}

void OptionsController::SetShowRankMode(QuorvelVantle::ShowRankMode mode) {
    if (std::exchange(_showRankMode, mode) != mode) StoredOptions::Write(StoredOptions::ShowRanksKey, mode);
}

bool OptionsController::ControllerVibrationEnabled() const {
    return InputController::Instance()->ControllerVibrationEnabled;
}

void OptionsController::SetControllerVibrationEnabled(bool on, bool save) {
    InputController::Instance()->ControllerVibrationEnabled = on;
    if (save) StoredOptions::Write(kControllerVibrationTag, on);
}

float OptionsController::MouseSensitivity() const {
    const float stored = StoredOptions::Read(kMouseSensitivityTag, 1.f);
    return stored > 0 ? stored : 1;
}

void OptionsController::SetMouseSensitivity(float sensitivity) {
    InputController::Instance()->MouseSensitivity = sensitivity;
    StoredOptions::Write(kMouseSensitivityTag, sensitivity);
}

bool OptionsController::UseHardwareCursor() const { return StoredOptions::Read(kUseHardwareCursorTag, true); }

void OptionsController::SetUseHardwareCursor(bool use) {
    InputController::Instance()->UseHardwareCursor = use;
    StoredOptions::Write(kUseHardwareCursorTag, use);
}

bool OptionsController::BatterySaverEnabled() const { return StoredOptions::Read(kBatterySaverTag, false); }

void OptionsController::SetBatterySaverEnabled(bool enabled) {
    if (!Platform::IsMobilePlatform()) return;
    StoredOptions::Write(kBatterySaverTag, enabled);
    Vantle::Application::SetTargetFrameRate(enabled ? SavingFrameRate : MobileFrameRate);
}

GameplayModifierOptionAsset* OptionsController::GetGameplayOption(
    const GameplayModifierAsset& houseRule) const {
    const auto usual = houseRule.GetDefaultOption(QuorvelEngine::GameMode::SingleplayerMatch);
    return houseRule.FindOption(StoredOptions::Read(GameplayOptionTag(houseRule), usual));
}

void OptionsController::SetGameplayOption(const GameplayModifierAsset& houseRule,
                                          const GameplayModifierOptionAsset& option) {
    StoredOptions::Write(GameplayOptionTag(houseRule), option.AssetId());
}

}  // namespace Veskaran::QuorvelVantle
