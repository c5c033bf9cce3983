#pragma once

#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"
#include "client/play/PlayGameState.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "tests/client/hub/RunningGame.h"

namespace Veskaran::QuorvelVantle {

// A match with its controller, board and camera but no figures, at the local player's first
// action.
class PlayedMatch : public RunningGame {
public:
    // The screens are children of the interface, as a template writes them.
    static void RegisterBoard(const std::string& screens = "") {
        Vantle::RegisterTemplateText("scenes/Main", R"({"Children": {
            "Match": {"From": "match/Match", "StandInAnswers": {
                "Moves": false, "Draws": true, "Rumours": true, "Quests": true, "Declarations": true}},
            "Map": {"From": "board/Map"}, "Camera": {"From": "board/Camera"},
            "Overlay": {"From": "hud/Overlay"},
            "Interface": {"From": "match/Interface", "Children": {)" +
                                                        screens + "}}}}");
        PlayGameState::BlockTutorialPopups = true;
    }

protected:
    explicit PlayedMatch(const std::string& screens = "", QuorvelEngine::GameDatabaseAssetId hero =
                                                              QuorvelEngine::GameDatabaseAssetId::Invalid) {
        RegisterBoard(screens);
        StartProgram();
        Hub().StartQuickMatch(1, {hero});
        EXPECT_TRUE(Reach(Scenes::Loading) && Reach(Scenes::Board) && ReachOwnAction());
    }
    ~PlayedMatch() override { QuorvelEngine::HeldTransaction::AbandonAll(); }

    static QuorvelEngine::BaseGame& Match() { return *QuorvelEngine::BaseGame::Instance(); }
    static QuorvelEngine::Creature& OwnHero() { return *Match().LocalPlayer()->Creature(); }
    static GameController& Controller() { return *GameController::Instance(); }
    static RootGameState& Root() { return *Controller().PlayGameState(); }
    static PlayerInput& Gate() { return *PlayerInput::Instance(); }
    static void SetBriskRivals(bool isOn);
    static bool ReachOwnAction() {
        return RunUntil([] { return Gate().MayAct(); }, 300);
    }
};

}  // namespace Veskaran::QuorvelVantle
