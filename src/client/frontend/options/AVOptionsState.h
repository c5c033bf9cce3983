#pragma once

#include <map>

#include "client/frontend/options/OptionWidgets.h"

namespace Veskaran::QuorvelVantle {

class UISideScrollingList;
class VolumeSliders;

// Sound, picture and language. Volumes, vibration and the safe area are tried out at once; nothing lasts
// until OK is pressed.
class AVOptionsState : public OptionsScreen {
public:
    Vantle::WeakReference<VolumeSliders> Volumes;
    Vantle::WeakReference<UISideScrollingList> LanguageList, ShowRankModeList, ControllerVibrationList;
    Vantle::WeakReference<UISideScrollingList> ResolutionList, FullscreenList, GraphicsOptionsList,
        VSyncModeList;
    Vantle::WeakReference<Vantle::SceneObject> DisplaySafeAreaGO;
    Vantle::WeakReference<OptionSlider> DisplaySafeAreaRatioSlider;  // in per cent

    void StateEnter() override;
    void StateExit() override;

private:
    void OnConfirmSelect() override;
    void SetupOptions();
    void ListLanguages();
    void ListResolutions();
    void ListPresets();
    bool IsChanged(const UISideScrollingList* picker) const;
    void ApplyPicture();
    void RefreshLanguageFont() const;
    void OnDisplayAreaRatioChanged();
    void OnControllerVibrationChanged();
    void OnScreenResized();

    std::map<const UISideScrollingList*, int> _appliedIndices;  // applied only when changed
    bool _oldVibrationMode = true;
    float _oldDisplaySafeAreaRatio = 1;
    std::string _defaultFont;

    SAVED_RECORD(AVOptionsState)
};

}  // namespace Veskaran::QuorvelVantle
