#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "stage/templates/Component.h"

// Small scripts that each do their part when their object gets the notice "OnShow" or "OnHide".
namespace Veskaran::QuorvelVantle {

class UIShowHideReceiver : public Vantle::SceneBehaviour {
protected:
    void OnNotice(const Vantle::Notice& notice) override;
    virtual void OnShowOrHide(bool isShown) = 0;
};

class UIShowHideAudio : public UIShowHideReceiver {
protected:
    void OnShowOrHide(bool isShown) override;

private:
    FMODAudioEvent _showAudio, _hideAudio;

    SAVED_RECORD(UIShowHideAudio)
};

}  // namespace Veskaran::QuorvelVantle
