#pragma once

#include <string>

#include "vantle/scene/SceneBehaviour.h"

namespace Vantle {
class Mixer;
}
namespace Veskaran::QuorvelEngine {
class ResourceBundle;
}

// The place from which 3D sounds are heard; one at a time. It also knows where the banks lie.
class FMOD_Listener : public Vantle::SceneBehaviour {
public:
    // Null without one.
    static FMOD_Listener* Registered() { return sListener; }

    static std::string GetPlatformName() { return "Mobile"; }
    // Into the audio system's mixer, or into that one.
    static void LoadBanks();
    static void LoadBanks(Vantle::Mixer& mixer);

    void Initialize();
    void Update3DAttributes() const;

protected:
    void OnEnable() override { Initialize(); }
    void OnLateUpdate() override { Update3DAttributes(); }
    void OnDisable() override;

private:
    static void loadBank(Vantle::Mixer& mixer, const std::string& fileName,
                         Veskaran::QuorvelEngine::ResourceBundle& resourceBundle,
                         const std::string& platformName);

    inline static Vantle::WeakReference<FMOD_Listener> sListener;
};
