#include "client/frontend/options/AVOptionsState.h"

#include <algorithm>

#include "client/frontend/options/VolumeSliders.h"
#include "client/session/options/OptionsController.h"
#include "client/ui/UILabel.h"
#include "client/ui/menus/UISideScrollingList.h"
#include "localisation/LanguageAsset.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;
using QuorvelEngine::VSyncMode;

namespace {

constexpr float TestRumble = 0.35f, TestRumbleSeconds = 0.2f;

template <class T>
void FillPicker(UISideScrollingList& picker, std::initializer_list<std::pair<const char*, T>> items,
                T current) {
    picker.ClearItems();
    for (const auto& [name, value] : items) picker.AddItem(name, value);
    picker.SetCurrentItemForValue(current);
}

std::string SizeName(Resolution resolution) {
    return Common::Format("{0} × {1}", resolution.Width, resolution.Height);
}

}  // namespace

SAVED_MEMBERS_OF(AVOptionsState, OptionsScreen, Volumes, LanguageList, ShowRankModeList,
                 ControllerVibrationList, ResolutionList, FullscreenList, GraphicsOptionsList, VSyncModeList,
                 DisplaySafeAreaGO, DisplaySafeAreaRatioSlider)

void AVOptionsState::StateEnter() {
    OptionsScreen::StateEnter();
    UILabel& languageName = *LanguageList->Label->SceneObject().Component<UILabel>();
    languageName.IgnoreFontOverride = true;
    _defaultFont = languageName.UIText::FontName();
    SetupOptions();
    for (const auto stepped : {&UISideScrollingList::OnSelectPrevious, &UISideScrollingList::OnSelectNext}) {
        (LanguageList->*stepped).Add(this, &AVOptionsState::RefreshLanguageFont);
        (ControllerVibrationList->*stepped).Add(this, &AVOptionsState::OnControllerVibrationChanged);
    }
    DisplaySafeAreaGO->SetActive(OptionsController::ShowDisplayScaler);
    DisplaySafeAreaRatioSlider->Changed.Add(this, &AVOptionsState::OnDisplayAreaRatioChanged);
    Screen::Resized.Add(this, &AVOptionsState::OnScreenResized);
    ControllerVibrationList->Transform().Parent()->SceneObject().SetActive(
        InputController::Instance()->HasVibration());
    AddOkItem();
}

void AVOptionsState::StateExit() {
    Volumes->Undo();
    Volumes->FadeSamples();
    OptionsController::Instance()->SetControllerVibrationEnabled(_oldVibrationMode, false);
    if (OptionsController::ShowDisplayScaler)
        OptionsController::Instance()->SetDisplaySafeAreaRatio(_oldDisplaySafeAreaRatio);
    OptionsScreen::StateExit();
}

void AVOptionsState::SetupOptions() {
    const OptionsController& options = *OptionsController::Instance();
    Volumes->Begin();
    ListLanguages();
    ListResolutions();
    ListPresets();
    _oldDisplaySafeAreaRatio = options.DisplaySafeAreaRatio();
    DisplaySafeAreaRatioSlider->ShowAmount(100 * _oldDisplaySafeAreaRatio);
    _oldVibrationMode = options.ControllerVibrationEnabled();
    FillPicker(*ControllerVibrationList, {{"UI_ON", true}, {"UI_OFF", false}}, _oldVibrationMode);
    FillPicker(*FullscreenList, {{"UI_ON", true}, {"UI_OFF", false}}, Screen::IsFullScreen());
    FillPicker(*ShowRankModeList,
               {{"OPTIONS_SHOW_RANK_ON", ShowRankMode::On}, {"OPTIONS_SHOW_RANK_OFF", ShowRankMode::Off}},
               options.ShowRankMode());
    FillPicker(*VSyncModeList,
               {{"UI_OFF", VSyncMode::Off},
                {"UI_ON", VSyncMode::EveryVBlank},
                {"OPTIONS_VSYNC_HALF", VSyncMode::EverySecondVBlank}},
               options.VSyncMode());
    for (const UISideScrollingList* picker : {LanguageList.Target(), GraphicsOptionsList.Target(),
                                              ResolutionList.Target(), FullscreenList.Target()})
        _appliedIndices[picker] = picker->GetCurrentItemIndex();
}

// A match has composed texts that wouldn't follow another language.
void AVOptionsState::ListLanguages() {
    LanguageList->ClearItems();
    LanguageList->AddItem("UI_LANGUAGE_DEFAULT", StringTableLanguage::Unknown);
    for (const LanguageAsset& language : LanguageAsset::All())
        LanguageList->AddItem(language.LanguageName, language.Language);
    LanguageList->SetCurrentItemForValue(StringTable::Instance()->CurrentLanguage());
    LanguageList->SetInteractionEnabled(IsInFrontend());
    if (!IsInFrontend())
        LanguageList->SetItemName("OPTIONS_LANGUAGE_IN_MENU", StringTable::Instance()->CurrentLanguage());
    RefreshLanguageFont();
}

// A language's name stands in that language's own font.
void AVOptionsState::RefreshLanguageFont() const {
    const LanguageAsset* language =
        LanguageAsset::Find(LanguageList->GetCurrentItemValue<StringTableLanguage>());
    if (!language) language = LanguageAsset::Find(StringTable::Instance()->CurrentLanguage());
    const bool hasOwn = language && !language->OverrideRegularFont.empty();
    LanguageList->Label->SetFont(hasOwn ? language->OverrideRegularFont : _defaultFont);
}

void AVOptionsState::OnDisplayAreaRatioChanged() {
    OptionsController::Instance()->SetDisplaySafeAreaRatio(DisplaySafeAreaRatioSlider->Amount() / 100);
}

// A window may have a size that isn't on offer; it is listed so that the picker tells the truth.
void AVOptionsState::ListResolutions() {
    std::vector<Resolution> sizes = OptionsController::Instance()->Resolutions();
    const Resolution present{Screen::Width(), Screen::Height()};
    if (!std::ranges::count(sizes, SizeName(present), &SizeName))
        sizes.insert(std::ranges::lower_bound(sizes, present), present);
    ResolutionList->ClearItems();
    for (const Resolution& size : sizes) ResolutionList->AddItem(SizeName(size), size);
    ResolutionList->SetCurrentItem(SizeName(present));
}

void AVOptionsState::ListPresets() {
    const OptionsController& options = *OptionsController::Instance();
    const OptionsController::Preset* current = &options.CurrentGraphicsOptions();
    GraphicsOptionsList->ClearItems();
    for (const OptionsController::Preset* preset : options.GraphicsOptions())
        GraphicsOptionsList->AddItem(preset->AssetName(), preset);
    if (!GraphicsOptionsList->ContainsValue(current))
        GraphicsOptionsList->AddItem(current->AssetName(), current);
    GraphicsOptionsList->SetCurrentItemForValue(current);
}

// By Alt+Return, or by the window's frame.
void AVOptionsState::OnScreenResized() {
    ListResolutions();
    FullscreenList->SetCurrentItemForValue(Screen::IsFullScreen());
    for (const UISideScrollingList* picker : {ResolutionList.Target(), FullscreenList.Target()})
        _appliedIndices[picker] = picker->GetCurrentItemIndex();
}

void AVOptionsState::OnControllerVibrationChanged() {
    const bool isOn = ControllerVibrationList->GetCurrentItemValue<bool>();
    OptionsController::Instance()->SetControllerVibrationEnabled(isOn, false);
    if (isOn) InputController::Instance()->Vibrate(TestRumble, TestRumble, TestRumbleSeconds);
}

bool AVOptionsState::IsChanged(const UISideScrollingList* picker) const {
    return picker->GetCurrentItemIndex() != _appliedIndices.at(picker);
}

void AVOptionsState::OnConfirmSelect() {
    OptionsController& options = *OptionsController::Instance();
    if (IsChanged(LanguageList))
        options.SetLanguage(LanguageList->GetCurrentItemValue<StringTableLanguage>());
    Volumes->Save();
    options.SetShowRankMode(ShowRankModeList->GetCurrentItemValue<ShowRankMode>());
    options.SetControllerVibrationEnabled(ControllerVibrationList->GetCurrentItemValue<bool>(), true);
    ApplyPicture();
    SetupOptions();  // so that leaving takes none of it back
    Leave();
}

void AVOptionsState::ApplyPicture() {
    OptionsController& options = *OptionsController::Instance();
    if (IsChanged(GraphicsOptionsList))
        options.ApplyGraphicsOptions(
            *GraphicsOptionsList->GetCurrentItemValue<const OptionsController::Preset*>());
    options.SetVSyncMode(VSyncModeList->GetCurrentItemValue<VSyncMode>());
    if (!IsChanged(ResolutionList) && !IsChanged(FullscreenList)) return;
    const bool isFullScreen = FullscreenList->GetCurrentItemValue<bool>();
    if (!options.SetResolution(ResolutionList->GetCurrentItemValue<Resolution>(), isFullScreen))
        options.SetFullScreen(isFullScreen);
}

}  // namespace Veskaran::QuorvelVantle
