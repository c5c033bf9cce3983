#include "stage/window/FrameLoop.h"

#include <string>
#include <thread>

#include "stage/input/Input.h"
#include "stage/render/Graphics.h"
#include "stage/window/Window.h"
#include "vantle/scene/Application.h"
#include "vantle/scene/World.h"

namespace Vantle {

void FrameLoop::RunFrame() {
    Window::Poll();
    const std::string scene = World::ActiveScene();
    Update();
    if (!Window::IsOpen()) return;
    // The scripts of a new scene start only with the next frame, and until then its interface is blank.
    if (World::ActiveScene() != scene) return;
    // No display paces a window that isn't shown.
    if (Window::IsMinimized()) return std::this_thread::sleep_for(std::chrono::milliseconds(15));
    Draw();
    Window::Swap();
}

void FrameLoop::Update() {
    Input::BeginFrame();
    Application::RunFrame();
}

void FrameLoop::Draw() { Graphics::DrawFrame(); }

}  // namespace Vantle
