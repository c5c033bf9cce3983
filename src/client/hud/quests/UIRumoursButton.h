#pragma once

#include <string>
#include <vector>

#include "client/audio/FMODAudioEvent.h"
#include "client/match/HudPanels.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "engine/core/TransactionPtr.h"
#include "stage/templates/Component.h"

namespace Vantle {
class UIButton;
}
namespace Veskaran::QuorvelEngine {
class ITurnTaker;
class Quest;
}

namespace Veskaran::QuorvelVantle {

class UILabel;

ENUM(Citizen, int, None, Quest01, Quest02, Quest03, Quest04, Quest05, Quest06, Quest07, Quest08, Quest09,
     Quest10)

// The citizen who waits with new rumours while the others take their turns. A click opens the chooser.
class UIRumoursButton : public Common::SceneBehaviourSingleton<UIRumoursButton>, public IRumoursButton {
public:
    Vantle::WeakReference<Vantle::UIButton> Button;
    Vantle::WeakReference<Vantle::SceneObject> PickRumourBubble, ControllerIcon;
    Vantle::WeakReference<UILabel> Caption, PickRumourLabel;
    float PickRumourBubbleDuration = 5;
    FMODAudioEvent ShowRumoursButtonAudio;

    bool RumoursButtonShownAndEnabled() const override { return _rumoursButtonShown; }

    // As soon as the way is clear, for whoever was choosing when something else had to be shown.
    void OpenAgain() { _opensAgain = true; }

    // Nobody comes twice before all have come.
    void SelectNewCitizen();
    void ClearCurrentCitizen() { _currentCitizen = Citizen::None; }
    Citizen CurrentCitizen() const { return _currentCitizen; }
    // Empty texts give the citizens their own picture and words back.
    void SetCustomCitizen(std::string spriteName, std::string questDescription);
    std::string GetCurrentCitizenSpriteName() const;
    std::string GetCurrentCitizenQuestDescriptionForTier(int tier) const;

protected:
    void InitSingletonInstance() override;
    void DestroySingletonInstance() override { _messageRegister.Clear(); }
    void OnStart() override;
    void OnUpdate() override;

private:
    static std::string_view Invitation();
    bool ShouldBeShown() const;
    void SetShown(bool isShown);
    void ShowBubble();
    void OnClick();
    void OpenChooser();
    void OnTurnTakerStartTurn(QuorvelEngine::ITurnTaker*) { _owesReminder = true; }
    void OnQuestSpawned(QuorvelEngine::Quest* quest, QuorvelEngine::TransactionPtr);
    int CitizenIndex() const { return int(_currentCitizen) - 1; }

    bool _rumoursButtonShown = false, _owesReminder = false, _opensAgain = false;
    Citizen _currentCitizen = Citizen::None;
    std::vector<Citizen> _validCitizens;
    std::string _customCitizenSpriteName, _customCitizenQuestDescription;
    Vantle::RoutineHandle _bubble;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UIRumoursButton)
};

}  // namespace Veskaran::QuorvelVantle
