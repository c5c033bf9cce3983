/*
 * Brings the program up to the board and lets tests pass time or send input there. The scene
 * template has to be registered before the program starts, and the match must be on the board
 * before the camera's input is lifted.
 */
#pragma once

#include "client/board/MapController.h"
#include "client/board/camera/MapCameraController.h"
#include "client/match/PlayerInput.h"
#include "engine/core/BaseGame.h"
#include "stage/input/Input.h"
#include "stage/window/FrameLoop.h"
#include "tests/client/hub/RunningGame.h"

namespace Veskaran::QuorvelVantle {

// A board with its camera, in a match that has been set up and doesn't start.
class WatchedBoard : public RunningGame {
protected:
    // Further children of the scene, as a template writes them.
    explicit WatchedBoard(const std::string& more = "") {
        // The further children follow a comma, so they need none in front.
        Vantle::RegisterTemplateText("scenes/Main", R"({"Children": {
            "Input": {"PlayerInput": {}}, "Map": {"From": "board/Map"}, "Camera": {"From": "board/Camera"},)" +
                                                        more + "}}");
        StartProgram();
        Hub().StartQuickMatch(1);
        // A constructor can't use ASSERT, which returns a value-less result from its function.
        EXPECT_TRUE(Reach(Scenes::Loading) && Reach(Scenes::Board));
        // Kept as a member, so it lasts as long as the fixture.
        _cameraInput = PlayerInput::Instance()->Lift({InputKind::Camera});
        Frames(2);
    }
    ~WatchedBoard() override { Vantle::Input::Reset(); }

    static QuorvelEngine::BaseGame& Match() { return *QuorvelEngine::BaseGame::Instance(); }
    static MapCameraController& Camera() { return *MapCameraController::Instance(); }

    static void Wait(float seconds) {
        // Unscaled time lets a wait end even while the game is paused.
        const double end = Vantle::Clock::UnscaledTime() + seconds;
        while (Vantle::Clock::UnscaledTime() < end) Vantle::FrameLoop::Update();
    }
    template <class Event>
    static void Post(const Event& event) {
        Vantle::Input::Post(event);
        Vantle::FrameLoop::Update();
    }

private:
    Vantle::Hold _cameraInput;
};

}  // namespace Veskaran::QuorvelVantle
