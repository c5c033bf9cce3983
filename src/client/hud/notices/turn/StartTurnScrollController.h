#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/ui/UILabel.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Announces each player's turn on a ribbon, with the sound of his clan.
class StartTurnScrollController : public Vantle::SceneBehaviour {
public:
    struct Message {
        struct ScrollShown : Common::IMessage<ScrollShown, void()> {};
        struct ScrollHidden : Common::IMessage<ScrollHidden, void()> {};
    };

    Vantle::WeakReference<UILabel> StartTurnLabel;
    Vantle::WeakReference<Vantle::UISprite> Ribbon;
    std::string OwnRibbon, RivalRibbon;  // pictures
    float ShowDuration = 1, HideDuration = 0.16f;
    FMODAudioEvent ShowAudio, HideAudio;

    void ShowScroll(QuorvelEngine::Player* player);

protected:
    void OnWake() override;
    void OnUpdate() override { GiveWay(); }

private:
    void GiveWay();
    void OnTurnEnd();
    void HideAfter(float seconds);
    Vantle::Routine HideScroll(float delay);

    bool _isShown = false, _isHurried = false;
    Vantle::RoutineHandle _hiding;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(StartTurnScrollController)
};

}  // namespace Veskaran::QuorvelVantle
