/*
 * Chooses, applies and stores the graphics preset, and fits it to what the machine can run.
 * ListPresets has to come first: it fills and sorts the list whose front and back the later
 * choices take as plainest and richest. RestorePreset then picks the stored preset or a default
 * and passes it to ApplyGraphicsOptions, which changes of single settings go through as well. That
 * method keeps a pointer to the preset, so whatever it is given must outlive its use here.
 */
#include "client/session/options/OptionsController.h"

#include <algorithm>

#include "assets/GameDatabaseManager.h"
#include "client/session/MetaGame.h"
#include "client/session/options/StoredOptions.h"
#include "common/core/CommandLine.h"
#include "common/logging/Log.h"
#include "stage/render/QualitySettings.h"
#include "vantle/core/Device.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using Common::Platform;
using QuorvelEngine::GameDatabaseAssetId;
using QuorvelEngine::GameDatabaseManager;
using Vantle::Device;

namespace {

constexpr std::string_view kGraphicsOptionsTag = "GraphicsOptionsAssetId";
constexpr std::string_view DEFAULT_MOBILE_OPTIONS_ASSET_ID = "GRAPHICSOPTIONSMOBILE_NAME";
constexpr int FrontendPixelLightCount = 4;
constexpr int MemoryToAnimateDraggedCardsMB = 1536;
constexpr int MacIntelGraphicsMemoryMB = 1536;

const OptionsController::Preset* PresetNamed(std::string_view name) {
    return GameDatabaseManager::Instance()->GetAsset<OptionsController::Preset>(GameDatabaseAssetId(name));
}

// The only preset of a console, a phone or a tablet.
const OptionsController::Preset* PresetOfDevice(const std::vector<OptionsController::Preset*>& all) {
    // A console that isn't a PS4 gets the Xbox One preset.
    if (Platform::IsConsolePlatform())
        return PresetNamed(Platform::IsPS4() ? "GRAPHICSOPTIONSPS4_NAME" : "GRAPHICSOPTIONSXBOXONE_NAME");
    const std::string& model = Device::Current().Model;
    if (const auto* preset = OptionsController::Preset::ForMobileDevice(all, model)) return preset;
    Log::Warn("Could not find graphic options for mobile device '{0}', using defaults", model);
    return PresetNamed(DEFAULT_MOBILE_OPTIONS_ASSET_ID);
}

}  // namespace

void OptionsController::ListPresets() {
    const std::vector<Preset*> all = GameDatabaseManager::Instance()->GetAssets<Preset>();
    if (Platform::IsStandalonePlatform())
        std::ranges::copy_if(all, std::back_inserter(_graphicsOptions), &Preset::IsVisibleInOptions);
    else if (const Preset* preset = PresetOfDevice(all))
        _graphicsOptions = {preset};
    // The order is relied on elsewhere: front() is the fallback for weak machines and back() the
    // default for those with a GPU. Presets of equal level keep the database's order.
    std::ranges::stable_sort(_graphicsOptions, {}, &Preset::QualityLevel);
    if (_graphicsOptions.empty()) {
        // Static, so that the pointer in the list stays valid. An empty list would make front()
        // and back() undefined.
        static const std::unique_ptr<Preset> unauthored = Preset::CreateCustom();
        _graphicsOptions = {unauthored.get()};
    }
}

void OptionsController::RestorePreset() {
    if (!Platform::IsStandalonePlatform() || LacksGraphicsMemory() ||
        Common::CommandLine::HasCommandLineArg("-forcelowgfx"))
        return ApplyGraphicsOptions(*_graphicsOptions.front());
    // Must be set before the lookup, which may build the custom preset from the one in force and
    // would otherwise find a null pointer.
    _currentGraphicsOptions = &GetDefaultGraphicsOptions();
    const Preset* stored =
        LookupGraphicsOptions(StoredOptions::Read(kGraphicsOptionsTag, _currentGraphicsOptions->AssetId()));
    // A stored id that matches no preset gives null, and the default takes its place.
    ApplyGraphicsOptions(stored ? *stored : *_currentGraphicsOptions);
}

const OptionsController::Preset& OptionsController::GetDefaultGraphicsOptions() const {
    if (LacksGraphicsMemory()) return *_graphicsOptions.front();
    if (!Device::Current().Graphics.IsSoftware) return *_graphicsOptions.back();
    // The list rises in quality, so the last preset that runs without a GPU is the best one: of
    // levels 0, 1 and 2, where 0 and 1 do, it is 1. If none does, the plainest stays.
    const Preset* best = _graphicsOptions.front();
    for (const Preset* preset : _graphicsOptions)
        if (preset->RunsWithoutGpu) best = preset;
    return *best;
}

const QuorvelEngine::SystemRequirementsAsset* OptionsController::SystemRequirements() const {
    return QuorvelEngine::GameDatabase::LookupWhere<QuorvelEngine::SystemRequirementsAsset>(
        [](const auto& requirements) {
            return Platform::IsStandaloneLinux() && requirements.Platform == "Linux";
        });
}

int OptionsController::MinGraphicsMemoryMB() const {
    if (Platform::IsStandaloneOSX() && Device::Current().Graphics.Name.find("Intel") != std::string::npos)
        return MacIntelGraphicsMemoryMB;
    const auto* requirements = SystemRequirements();
    return requirements ? requirements->MinSpec.GraphicsMemoryMB() : 0;
}

// A driver that doesn't tell reports 0.
bool OptionsController::LacksGraphicsMemory() const {
    const int memory = Device::Current().Graphics.MemoryMegabytes;
    // A machine without a stated minimum gets 0 from MinGraphicsMemoryMB and so lacks nothing. On
    // a Mac with Intel graphics 1024 MB is too little, while exactly 1536 is enough.
    return memory > 0 && memory < MinGraphicsMemoryMB();
}

OptionsController::Preset& OptionsController::CustomGraphicsOptions() {
    // Later calls return the same object, so the preset in force matters just for the first.
    if (!_customGraphicsOptions) _customGraphicsOptions = LoadCustomGraphicsOptions(*_currentGraphicsOptions);
    return *_customGraphicsOptions;
}

const OptionsController::Preset* OptionsController::LookupGraphicsOptions(GameDatabaseAssetId assetId) {
    const auto offered = std::ranges::find(_graphicsOptions, assetId, &Preset::AssetId);
    if (offered != _graphicsOptions.end()) return *offered;
    // Invalid stands for the custom preset, unless a preset on offer has that id itself.
    return assetId == GameDatabaseAssetId::Invalid ? &CustomGraphicsOptions() : nullptr;
}

void OptionsController::ApplyGraphicsOptions(const Preset& options) {
    if (Platform::IsConsolePlatform() && &options == _customGraphicsOptions.get()) return;
    // Set before the message goes out, so that a receiver who asks for CurrentGraphicsOptions gets
    // the new preset.
    _currentGraphicsOptions = &options;
    ApplyToStage(options);
    ViewOptions::Apply(options);
    if (Platform::IsStandalonePlatform()) StoredOptions::Write(kGraphicsOptionsTag, options.AssetId());
    Message::GraphicsOptionsChanged::Send(&options);
}

bool OptionsController::SetGraphicsSetting(GraphicsSetting setting, float value) {
    Preset& custom = CustomGraphicsOptions();
    // A refused value leaves before anything is stored or applied.
    if (!ChangeGraphicsSetting(custom, setting, value)) return false;
    if (Platform::IsStandalonePlatform()) StoreGraphicsSetting(custom, setting);
    ApplyGraphicsOptions(custom);
    return true;
}

void OptionsController::OnSceneLoaded() {
    if (!_currentGraphicsOptions) return;
    Vantle::QualityLevel& quality = Vantle::QualitySettings::Current();
    if (Vantle::World::ActiveScene() == Scenes::Frontend) {
        // The frontend overrides the light count alone; the next scene of another kind puts the
        // preset's back below.
        quality.PixelLightCount = FrontendPixelLightCount;
        return;
    }
    quality.MasterTextureLimit = _currentGraphicsOptions->MasterTextureLimit;
    quality.PixelLightCount = _currentGraphicsOptions->PixelLightCount;
    ViewOptions::Apply(*_currentGraphicsOptions);
}

bool OptionsController::AnimateDraggingCards() const {
    return !Platform::IsMobilePlatform() ||
           Device::Current().SystemMemoryMegabytes >= MemoryToAnimateDraggedCardsMB;
}

}  // namespace Veskaran::QuorvelVantle
