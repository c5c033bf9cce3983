#include "stage/window/FrameLoop.h"

#include <thread>

#include "stage/input/Input.h"
#include "stage/render/Graphics.h"
#include "stage/window/Window.h"
#include "vantle/scene/Application.h"

namespace Vantle {

void FrameLoop::RunFrame() {
    Window::Poll();
    Update();
    if (!Window::IsOpen()) return;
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
