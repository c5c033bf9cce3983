#pragma once

#include <string>
#include <vector>

#include "client/audio/FMODAudioEvent.h"
#include "client/match/HudPanels.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class UILabel;

ENUM(Citizen, int, None, Quest01, Quest02, Quest03, Quest04, Quest05, Quest06, Quest07, Quest08, Quest09,
     Quest10)

// The citizen who waits with new rumours while the others take their turns. A click opens the chooser.
class UIRumoursButton : public Common::SceneBehaviourSingleton<UIRumoursButton>, public IRumoursButton {
public:
    Vantle::WeakReference<Vantle::UIButton> Button;
    Vantle::WeakReference<Vantle::SceneObject> PickRumourBubble, ControllerIcon;
    Vantle::WeakReference<UILabel> Caption, PickRumourLabel, FarewellLabel;
    Vantle::WeakReference<Vantle::UISprite> Farewell;
    float PickRumourBubbleDuration = 5;
    float CalmBeforeReturn = 2;  // since at dusk and at dawn one thing after the other is shown
    FMODAudioEvent ShowRumoursButtonAudio;

    bool RumoursButtonShownAndEnabled() const override { return _rumoursButtonShown; }

    // Sends the citizen away from a player who was choosing when something else had to be shown. He says
    // whether he comes back, and does so as soon as all is calm.
    void TakeLeave();
    bool IsTakingLeave() const { return _farewell && !_farewell->IsComplete(); }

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
    void OnStart() override;
    void OnUpdate() override;

private:
    static std::string_view Invitation();
    bool ShouldBeShown() const;
    void SetShown(bool isShown);
    void ShowBubble();
    void HideBubble();
    void OnClick();
    void OpenChooser();
    void OnTurnTakerStartTurn() { _owesReminder = true; }
    void OnQuestSpawned(QuorvelEngine::Quest* quest);
    int CitizenIndex() const { return int(_currentCitizen) - 1; }

    bool _rumoursButtonShown = false, _owesReminder = false, _opensAgain = false;
    float _calm = 0;  // for so many seconds
    Citizen _currentCitizen = Citizen::None;
    std::vector<Citizen> _validCitizens;
    std::string _customCitizenSpriteName, _customCitizenQuestDescription;
    Vantle::RoutineHandle _bubble, _farewell;
    Vantle::Hold _stray;  // after the page has gone by itself
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UIRumoursButton)
};

}  // namespace Veskaran::QuorvelVantle
