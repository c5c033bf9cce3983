/*
 * Declares a singleton panel whose public references name the widgets it fills and the two buttons
 * it listens to. Open and Close are the way in and out for other code; the private handlers answer
 * the buttons and the back key.
 */
#pragma once

#include "client/input/InputController.h"
#include "client/ui/menus/ModalInput.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class LoadoutItemPanel;

// Loads the saved match, says how it stands, and continues it or lets it go again.
class ContinuePanel : public Common::SceneBehaviourSingleton<ContinuePanel> {
public:
    Vantle::WeakReference<Vantle::UISprite> ClanShieldSprite, PortraitSprite;
    Vantle::WeakReference<Vantle::UIText> HeroNameLabel, HeroSkinLabel, InGameDayLabel, TurnLabel,
        LastPlayedLabel, HouseRulesWarningLabel, HouseRulesLabel;
    Vantle::WeakReference<LoadoutItemPanel> SignetPanel, AmuletPanel;
    Vantle::WeakReference<Vantle::UIButton> ContinueButton, CancelButton;

    void Open();
    void Close();

protected:
    void InitSingletonInstance() override;
    void OnStart() override;

private:
    void FillDetails(const QuorvelEngine::Game& game) const;
    void FillHouseRules(const QuorvelEngine::Game& game) const;
    void OnContinueSelect();
    void OnCancelSelect();
    void OnBackPressed(VantleCommon::InputController::BackButtonEvent& event);

    // Blocked by Open once the load has worked, and released by Close.
    ModalInput _input;
    // Set only after a successful load, so while it is true there is a game to show, continue or
    // destroy.
    bool _isOpen = false;

    SAVED_RECORD(ContinuePanel)
};

}  // namespace Veskaran::QuorvelVantle
