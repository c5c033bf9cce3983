#pragma once

#include <vector>

#include "common/core/Platform.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "data/GameDatabaseAsset.h"

namespace Veskaran::QuorvelEngine {

// The kind of pictures in a sprite atlas.
ENUM(PixmoriAtlasType, int, Card, CombatAnimation, HUD, HUD_Transparent)

// A size of screen, in pixels.
struct PixmoriScreen {
    int Width = 0;
    int Height = 0;
    bool UseForBothLandscapePortrait = false;

    float Aspect() const { return Height == 0 ? 0 : float(Width) / float(Height); }

    SAVED_RECORD(PixmoriScreen)
};

struct PixmoriDeviceAtlas {
    PixmoriAtlasType Type = PixmoriAtlasType::HUD;
    float Scale = 1;
    // The profile whose atlases of this type serve here too, unless memory is short. Empty for none.
    std::string UsePathFromDeviceHiMem;

    SAVED_RECORD(PixmoriDeviceAtlas)
};

// The resolution of the art for one kind of device.
struct PixmoriDevice {
    std::string Name;  // behind a "~" in the names of its atlases' bundles
    float PixelSize = 1;
    int MaxCardFPS = 24;  // of animated cards on phones and tablets
    std::vector<PixmoriScreen> Screens;
    std::vector<PixmoriDeviceAtlas> AtlasSettings;
    Common::ResourcePlatform DefaultPlatforms{};

    const PixmoriDeviceAtlas* GetSettingsForAtlas(PixmoriAtlasType type) const;

    SAVED_RECORD(PixmoriDevice)
};

// The profiles of all devices; there is one such asset.
class PixmoriData : public GameDatabaseAsset {
public:
    struct Choice {
        const PixmoriDevice* Device = nullptr;
        const PixmoriScreen* Screen = nullptr;
    };

    std::vector<PixmoriDevice> DeviceList;

    const PixmoriDevice* LookupDevice(std::string_view name) const;
    // The profile whose atlases of that type are used for a device. Null when a profile on the way is
    // missing.
    const PixmoriDevice* LookupDeviceForAtlas(const PixmoriDevice* device, PixmoriAtlasType atlasType,
                                              bool isLowMemory) const;
    // A profile for mobile devices serves every screen. Without one it is the profile with the nearest aspect
    // and, among equals, the widest entry.
    Choice Choose(const PixmoriScreen& screen) const;

    SAVED_CLASS(PixmoriData)
};

// Keeps the profile that was chosen for this device when the program started.
class PixmoriAtlasController : public Common::SceneBehaviourSingleton<PixmoriAtlasController> {
public:
    // Null when no profile suits.
    const PixmoriDevice* GetActiveDevice() const { return _active.Device; }
    const PixmoriScreen* GetActiveScreen() const { return _active.Screen; }
    // The name of the profile whose atlases are used; those of others aren't while memory is short.
    std::string GetPathForAtlas(PixmoriAtlasType atlasType) const;

protected:
    void InitSingletonInstance() override;

private:
    const PixmoriData* _data = nullptr;
    PixmoriData::Choice _active;
};

}  // namespace Veskaran::QuorvelEngine
