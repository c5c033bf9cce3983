#include "client/frontend/SplashScreen.h"

#include "client/audio/FMODAudioSource.h"
#include "client/audio/video/VideoClip.h"
#include "client/input/InputController.h"
#include "client/session/PlayerSaveData.h"
#include "client/session/options/OptionsController.h"
#include "client/session/options/StoredOptions.h"
#include "data/bundles/ResourceBundles.h"
#include "localisation/LanguageAsset.h"
#include "localisation/StringTable.h"
#include "persistence/SaveGame.h"
#include "services/account/Account.h"
#include "shell/app/App.h"
#include "shell/app/Bootstrap.h"
#include "shell/tasks/StallDetector.h"
#include "stage/input/Mouse.h"
#include "stage/input/Touches.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIText.h"
#include "stage/ui/UITexture.h"
#include "stage/ui/controls/UIButton.h"
#include "vantle/core/Preferences.h"
#include "vantle/core/Workers.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;
using Common::Platform;

namespace {

constexpr const char* TrailerShownKey = "SPLASH_SCREEN_TRAILER";

Routine WaitForSaveStore() {
    while (SaveGame::Instance()->IsLoading()) co_await StallDetector::Wait("SaveLoading.IsLoading");
}

}  // namespace

SAVED_MEMBERS(SplashScreen, IntroAudio, TrailerAudio, Video, MainPanel, LoadingPanel, SponsorIntroLabel,
              TrailerSubtitleLabel, LegalText, MobileImages, LanguageSelectorPrefab, BackgroundPrefab,
              UnsupportedDevicePanel, UnsupportedDeviceWarningLabel, ShowStoreButton,
              SponsorIntroFadeInDuration, SponsorIntroDuration, SponsorIntroFadeOutDuration,
              TrailerSubtitleDuration, LoadingFadeInDuration)

void SplashScreen::OnWake() {
    for (UIWidget* hidden : std::initializer_list<UIWidget*>{SponsorIntroLabel, TrailerSubtitleLabel, Video})
        hidden->SetAlpha(0);
    MainPanel->SetAlpha(0);
    LoadingPanel->SetAlpha(0);
    MobileImages->SetActive(Platform::IsMobilePlatform());
}

void SplashScreen::OnUpdate() {
    if (Bootstrap::IsLoading() || !InputController::HasInstance()) return;
    _skip |= Mouse::WentDown() || !Touches::All().empty() ||
             InputController::Actions().Select().WasPressed() || Keyboard::WentDown(InputController::BackKey);
}

Routine SplashScreen::Run() {
    co_await NextFrame();
    if (!SplashSequence::HasInstaller) co_await PreloadResourceBundles();
    if (!Platform::IsSupportedDevice()) co_return ShowUnsupportedDevice();
    do {
        co_await SelectLanguageOnMobile();
        Bootstrap::Load();
        if (const LanguageAsset* language = StringTable::LoadDefaultLanguageAsset())
            LegalText->SetText(language->LegalText);
        while (Bootstrap::IsLoading()) co_await StallDetector::Wait("SplashScreen:Bootstrap.IsLoading");
        co_await SignIn();
        // The player's language holds even when everything else is skipped.
        if (!FrontendScreen::SupportsUserEngagement()) co_await SetUpLanguage();
        co_await PlayLogos();
        co_await PlayTrailer();
    } while (ForceLoop && !_forceSkip);

    Tween::To(MainPanel, LoadingFadeInDuration).Alpha(0);
    const Tween fade = Tween::To(LoadingPanel, LoadingFadeInDuration).Alpha(1);
    co_await fade.Wait();
    VantleCommon::Account::Current().SetupForceLogging();
    if (FrontendScreen::SupportsUserEngagement() ||
        !PlayerSaveData::Instance()->CheckLoadDirectlyIntoPrologue())
        App::LoadNextLevelAsync();
}

void SplashScreen::ShowUnsupportedDevice() {
    UnsupportedDevicePanel->SetActive(true);
    ShowStoreButton->Clicked.Add(this, &SplashScreen::OpenStorePage);
    const LanguageAsset* language = LanguageAsset::Find(StringTable::GetDefaultLanguage());
    if (!language) return;
    UnsupportedDeviceWarningLabel->SetText(language->UnsupportedDeviceMessage);
    ShowStoreButton->SetText(language->OpenStoreText());
}

void SplashScreen::OpenStorePage() { App::Instance()->OpenStorePage(); }

Routine SplashScreen::PreloadResourceBundles() {
    std::vector<
        std::pair<QuorvelEngine::ResourceBundle*, std::shared_future<QuorvelEngine::ResourceBundle::FilePtr>>>
        loads;
    for (const std::string& name : ResourceBundlesToPreload)
        if (auto* bundle = QuorvelEngine::ResourceBundles::LookupResourceBundle(name);
            bundle && !bundle->IsOpen())
            loads.emplace_back(bundle, bundle->LoadAssetBundleAsync());
    for (const auto& [bundle, opening] : loads) {
        while (!IsDue(opening)) co_await StallDetector::Wait("PreloadResourceBundles");
        bundle->LoadAssetBundle();
    }
}

Routine SplashScreen::SelectLanguageOnMobile() {
    if (!Platform::IsMobilePlatform() || Preferences::Has(StoredOptions::LanguageKey)) co_return;
    OptionsController::MustSelectLanguage = true;
    Vantle::SceneObject* backdrop = BackgroundPrefab.Instantiate(&Transform());
    LanguageSelectorPrefab.Instantiate(&Transform());
    while (OptionsController::MustSelectLanguage) co_await NextFrame();
    World::Destroy(*backdrop);
}

// Only phones and tablets sign in before the player has been asked.
Routine SplashScreen::SignIn() {
    co_await WaitForSaveStore();
    VantleCommon::Account& account = VantleCommon::Account::Current();
    if (account.HasRespondedToGDPRPrompt())
        account.IsPlayOnlineAccount() ? account.Login(false) : account.Logout();
    else if (Platform::IsMobilePlatform())
        account.Login(false);
}

Routine SplashScreen::SetUpLanguage() {
    co_await WaitForSaveStore();
    // The options may have started before a first start's choice was made.
    if (const auto chosen = std::exchange(OptionsController::CachedLanguage, StringTableLanguage::Unknown);
        chosen != StringTableLanguage::Unknown)
        OptionsController::Instance()->SetLanguage(chosen);
    const auto stored = StringTableLanguage(SaveGame::Instance()->GetInt(
        SaveGameCategory::Options, StoredOptions::LanguageKey, int(StringTable::GetDefaultLanguage())));
    StringTable::Instance()->SetLanguage(LanguageAsset::Find(stored) ? stored
                                                                     : StringTable::GetDefaultLanguage());
}

Routine SplashScreen::PlayLogos() {
    if (_forceSkip) co_return;
    _skip = false;
    MainPanel->SetAlpha(1);
    if (Platform::IsMobilePlatform()) co_return;
    const WeakReference<FMODAudioSource> music = IntroAudio.Play();
    co_await PlayVideoClip("Vsk");
    co_await PlaySponsorIntro();
    co_await PlayVideoClip("FV");
    co_await PlayVideoClip("SA");
    if (music) music->Stop();
}

Routine SplashScreen::PlayTrailer() {
    SaveGameRuntime& store = *SaveGame::Instance();
    if (_forceSkip || Platform::IsMobilePlatform() ||
        store.GetBool(SaveGameCategory::PlayerStats, TrailerShownKey))
        co_return;
    store.SetBool(SaveGameCategory::PlayerStats, TrailerShownKey, true);
    _skip = false;
    LegalText->SetAlpha(0);
    TrailerSubtitleLabel->SetAlpha(1);
    After(TrailerSubtitleDuration, [this] { TrailerSubtitleLabel->SetAlpha(0); });
    TrailerAudio.Play();
    co_await PlayVideoClip("Trailer");
}

Routine SplashScreen::PlayVideoClip(const char* name) {
    if (_skip) co_return;
    auto& clip = Video->SceneObject().AddComponent<UITextureVideoClip>();
    clip.FilePath = name;
    clip.Play(false);
    // Before its first frame the clip would be black.
    while (clip.Runtime()->IsStarting() && !_skip) co_await NextFrame();
    Video->SetAlpha(1);
    const VideoRuntime::SkipAction isSkipped = [this] { return _skip; };
    co_await clip.LoopOnceCoroutine(isSkipped);
    Video->SetAlpha(0);
    World::Destroy(clip);
    co_await NextFrame();
}

Routine SplashScreen::PlaySponsorIntro() {
    Tween intro = Tween::Sequence(this)
                      .Append(Tween::To(SponsorIntroLabel, SponsorIntroFadeInDuration).Alpha(1))
                      .AppendDelay(SponsorIntroDuration)
                      .Append(Tween::To(SponsorIntroLabel, SponsorIntroFadeOutDuration).Alpha(0));
    while (intro.IsRunning() && !_skip) co_await NextFrame();
    intro.Complete();
}

}  // namespace Veskaran::QuorvelVantle
