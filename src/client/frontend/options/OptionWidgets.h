#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/frontend/MenuScreen.h"
#include "common/messaging/MessageRegister.h"
#include "localisation/StringTableLanguage.h"
#include "stage/Forward.h"
#include "stage/ui/controls/UISlider.h"

namespace Veskaran::QuorvelVantle {

class UIControllerSelectionItem;

// A page of settings, whose rows a gamepad walks while the page is current and no box covers it.
class OptionsScreen : public MenuScreen {
public:
    void StateEnter() override;
    void StateExit() override;
    void SetInputEnabled(bool enabled) override;
    virtual void RevertToDefaultValues() {}

protected:
    // The button that restores the defaults is there only while it would change something.
    void OfferDefaults(bool isChanged);
    // Adds OK, for a page that Back leaves as it was.
    void AddOkItem();
    // By OK. It keeps what the page shows, and leads back.
    virtual void OnConfirmSelect() {}

private:
    Vantle::Hold _defaultsItem;
};

// A heading and its control. It lights up under the mouse, and when the gamepad has chosen the control.
class OptionRow : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::SceneObject> Highlight;
    FMODAudioEvent HoverAudio;  // for the gamepad

    bool IsFocused() const { return _isFocused; }

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    Vantle::WeakReference<UIControllerSelectionItem> _item;
    bool _isFocused = false;

    SAVED_RECORD(OptionRow)
};

// A slider that shows its value as a number, and that the gamepad and a button at each end can move too. Both
// end their move as a drag does.
class OptionSlider : public Vantle::UISlider {
public:
    Vantle::WeakReference<Vantle::UIText> Number;
    float Least = 0, Greatest = 100;  // what its ends stand for
    Vantle::WeakReference<Vantle::UIButton> LowerButton, UpperButton;
    float ButtonStep = 0.1f;
    float PadSpeed = 2;  // lengths a second

    float Amount() const;
    void ShowAmount(float amount);

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    void OnLower() { StepBy(-ButtonStep); }
    void OnUpper() { StepBy(ButtonStep); }
    void StepBy(float step);
    float PadInput() const;
    void OnLanguageChanged() { _shownValue = -1; }

    Common::MessageRegister _messageRegister;
    float _shownValue = -1;
    bool _isSteered = false;
    float _steeredSeconds = 0;

    SAVED_RECORD(OptionSlider)
};

}  // namespace Veskaran::QuorvelVantle
