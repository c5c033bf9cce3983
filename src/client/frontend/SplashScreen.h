#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/session/HubScreens.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Leads from a cold start to the menus, or for a new player into the prologue: it opens the bundles, brings
// the services up, signs in, and shows the logos and, once, the trailer.
class SplashScreen : public Vantle::SceneBehaviour, public SplashSequence {
public:
    // For developers: the splash screen starts over after the trailer.
    inline static bool ForceLoop = false;

    FMODAudioEvent IntroAudio, TrailerAudio;
    Vantle::WeakReference<Vantle::UITexture> Video;
    Vantle::WeakReference<Vantle::UIPanel> MainPanel, LoadingPanel;
    Vantle::WeakReference<Vantle::UIText> SponsorIntroLabel, TrailerSubtitleLabel, LegalText;
    Vantle::WeakReference<Vantle::SceneObject> MobileImages;
    // The screen on which a phone's or tablet's owner chooses a language at the first start, and what lies
    // behind it.
    Vantle::Prefab LanguageSelectorPrefab, BackgroundPrefab;
    // All that a device which can't run the game gets to see.
    Vantle::WeakReference<Vantle::SceneObject> UnsupportedDevicePanel;
    Vantle::WeakReference<Vantle::UIText> UnsupportedDeviceWarningLabel;
    Vantle::WeakReference<Vantle::UIButton> ShowStoreButton;
    float SponsorIntroFadeInDuration = 0.5f, SponsorIntroDuration = 2, SponsorIntroFadeOutDuration = 0.5f;
    float TrailerSubtitleDuration = 1;
    float LoadingFadeInDuration = 0.5f;

    void ForceSkip() override { _forceSkip = _skip = true; }

    void ShowUnsupportedDevice();

protected:
    void OnWake() override;
    void OnStart() override { StartRoutine(Run()); }
    void OnUpdate() override;

private:
    Vantle::Routine Run();
    void OpenStorePage();
    Vantle::Routine PreloadResourceBundles();
    Vantle::Routine SelectLanguageOnMobile();
    Vantle::Routine SignIn();
    Vantle::Routine PlayLogos();
    Vantle::Routine SetUpLanguage();
    Vantle::Routine PlayTrailer();
    Vantle::Routine PlayVideoClip(const char* name);
    Vantle::Routine PlaySponsorIntro();

    bool _skip = false;       // the part that is playing
    bool _forceSkip = false;  // all that can be skipped

    SAVED_RECORD(SplashScreen)
};

}  // namespace Veskaran::QuorvelVantle
