#pragma once

#include <string>

#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Vantle {
class Mixer;
}
namespace Veskaran::QuorvelEngine {
class ResourceBundle;
}

// The place from which 3D sounds are heard; one at a time. It also knows where the banks lie.
class FMOD_Listener : public Vantle::SceneBehaviour {
public:
    std::vector<std::string> pluginPaths;  // without a platform's prefix and ending

    // Null without one.
    static FMOD_Listener* Registered() { return sListener; }

    static std::string GetPlatformName() { return "Mobile"; }
    // Into the audio system's mixer, or into that one.
    static void LoadBanks();
    static void LoadBanks(Vantle::Mixer& mixer);

    // Both are empty on a platform that has no plug-ins.
    static std::string pluginPath();
    static std::string GetPluginFileName(const std::string& rawName);

    void Initialize();
    void LoadPlugins() const;
    void Update3DAttributes() const;

protected:
    void OnEnable() override { Initialize(); }
    void OnLateUpdate() override { Update3DAttributes(); }
    void OnDisable() override;

private:
    static void loadBank(Vantle::Mixer& mixer, const std::string& fileName,
                         Veskaran::QuorvelEngine::ResourceBundle& resourceBundle,
                         const std::string& platformName);
    Vantle::Routine LoadPluginsOnceTheSystemExists();

    inline static Vantle::WeakReference<FMOD_Listener> sListener;
    Vantle::WeakReference<Vantle::Rigidbody> cachedRigidBody;

    SAVED_RECORD(FMOD_Listener)
};
