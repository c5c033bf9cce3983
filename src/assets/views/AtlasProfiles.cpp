/*
 * Picks the art profile that suits this device's screen and tells which profile's atlases to load.
 * At start the controller fetches the profile asset, lets Choose compare the screen with the
 * entries and keeps the result. Later path requests start from that choice. The results are
 * pointers into DeviceList, so the list must not change while they are in use.
 */
#include "assets/views/AtlasProfiles.h"

#include <algorithm>
#include <cmath>

#include "assets/GameDatabaseManager.h"
#include "common/logging/Log.h"
#include "vantle/core/Device.h"
#include "vantle/core/EngineLog.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(PixmoriScreen, Width, Height, UseForBothLandscapePortrait)
SAVED_MEMBERS(PixmoriDeviceAtlas, Type, Scale, UsePathFromDeviceHiMem)
SAVED_MEMBERS(PixmoriDevice, Name, PixelSize, MaxCardFPS, Screens, AtlasSettings, DefaultPlatforms)
SAVED_MEMBERS_OF(PixmoriData, GameDatabaseAsset, DeviceList)

namespace {

constexpr float AspectTolerance = 0.01f;

PixmoriScreen CurrentScreen() {
    const Vantle::Device& device = Vantle::Device::Current();
    return {device.ScreenWidth, device.ScreenHeight};
}

// The best entry so far. A nearer aspect counts for nothing on a narrower entry.
struct Search {
    float Aspect;
    PixmoriData::Choice Best{};
    float Difference = 0;
    int Width = 0;

    void Try(const PixmoriDevice& device, const PixmoriScreen& entry, float aspect) {
        const float difference = std::abs(Aspect - aspect);
        // The first entry is taken whatever its shape, since Best.Device is still null. Both tests
        // are strict, so of two entries with the same difference and width the later one wins.
        if (Best.Device && (difference > Difference || entry.Width < Width)) return;
        Best = {&device, &entry};
        Difference = difference;
        Width = entry.Width;
    }
};

}  // namespace

const PixmoriDeviceAtlas* PixmoriDevice::GetSettingsForAtlas(PixmoriAtlasType type) const {
    const auto found = std::ranges::find(AtlasSettings, type, &PixmoriDeviceAtlas::Type);
    return found == AtlasSettings.end() ? nullptr : &*found;
}

const PixmoriDevice* PixmoriData::LookupDevice(std::string_view name) const {
    const auto found = std::ranges::find(DeviceList, name, &PixmoriDevice::Name);
    return found == DeviceList.end() ? nullptr : &*found;
}

const PixmoriDevice* PixmoriData::LookupDeviceForAtlas(const PixmoriDevice* device,
                                                       PixmoriAtlasType atlasType, bool isLowMemory) const {
    // More steps than there are profiles would go round in a circle.
    for (size_t step = 0; device && !isLowMemory && step < DeviceList.size(); ++step) {
        // With A pointing to B and B to nothing, A gives B. An empty name or a profile's own name
        // ends the walk. An unknown name makes device null, which ends it too and is returned.
        const PixmoriDeviceAtlas* settings = device->GetSettingsForAtlas(atlasType);
        const std::string next = settings ? settings->UsePathFromDeviceHiMem : "";
        if (next.empty() || next == device->Name) break;
        device = LookupDevice(next);
    }
    // With low memory the loop never runs, and the device comes back unchanged.
    return device;
}

// The first profile with "Mobile" in its name and at least one screen wins at once, with its first
// screen; the given screen isn't compared then.
PixmoriData::Choice PixmoriData::Choose(const PixmoriScreen& screen) const {
    for (const PixmoriDevice& device : DeviceList)
        if (device.Name.find("Mobile") != std::string::npos && !device.Screens.empty())
            return {&device, &device.Screens.front()};
    Search search{screen.Aspect()};
    for (const PixmoriDevice& device : DeviceList)
        for (const PixmoriScreen& entry : device.Screens) {
            search.Try(device, entry, entry.Aspect());
            // The entry is tried again on its side: 2048 x 1536 counts as 1.33 and as 0.75. The
            // lower bound avoids a division by zero, as Aspect gives 0 for an entry without a
            // height.
            if (entry.UseForBothLandscapePortrait)
                search.Try(device, entry, 1 / std::max(entry.Aspect(), 0.001f));
        }
    // Both pointers are null when no profile has a screen.
    return search.Best;
}

void PixmoriAtlasController::InitSingletonInstance() {
    _data = GameDatabaseManager::Instance()->GetAsset<PixmoriData>();
    // Stopping here leaves _data and the choice null, which GetPathForAtlas answers with an empty
    // name.
    if (!Log::CheckError(LogTag::UI, _data, "The game database has no atlas profiles")) return;
    const PixmoriScreen screen = CurrentScreen();
    _active = _data->Choose(screen);
    // Choose sets both pointers or neither, so this test covers the Screen used below as well.
    if (!_active.Device) return;
    Vantle::EngineLog::Write(Vantle::LogType::Log,
                             Common::Format("Using device: {0}, pixel size = {1}", _active.Device->Name,
                                            _active.Device->PixelSize));
    Vantle::EngineLog::Write(
        Vantle::LogType::Log,
        Common::Format("Using screen: {0} X {1}, Port & Land = {2}", _active.Screen->Width,
                       _active.Screen->Height, _active.Screen->UseForBothLandscapePortrait));
}

std::string PixmoriAtlasController::GetPathForAtlas(PixmoriAtlasType atlasType) const {
    // With low memory passed as true the lookup returns the active profile itself, whatever the
    // atlas type.
    const PixmoriDevice* device =
        _data ? _data->LookupDeviceForAtlas(_active.Device, atlasType, /*isLowMemory=*/true) : nullptr;
    return device ? device->Name : "";
}

}  // namespace Veskaran::QuorvelEngine
