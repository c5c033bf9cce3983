// Draws 2,000 sprites and 200 labels at 1280 by 720 and prints what a frame costs. Without a GPU the aim is
// 10 ms in a few draw calls.

#include <algorithm>
#include <chrono>
#include <cstdio>

#include "stage/StageComponents.h"
#include "stage/render/Graphics.h"
#include "stage/templates/TemplateFiles.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/window/FrameLoop.h"
#include "stage/window/Window.h"

namespace {

using namespace Vantle;

void Measure(const char* name, const std::function<void()>& change) {
    std::vector<double> times;
    for (int frame = 0; frame < 61; ++frame) {
        const auto start = std::chrono::steady_clock::now();
        change();
        FrameLoop::Update();
        Graphics::DrawFrame();
        Graphics::Finish();
        times.push_back(
            std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    std::ranges::sort(times);
    std::printf("%-8s least %5.1f ms, median %5.1f ms, %3d draw calls\n", name, times.front(),
                times[times.size() / 2], Graphics::LastFrame().DrawCalls);
}

void Populate(Transform& parent) {
    const char* pictures[] = {"icons/sun", "icons/gold", "icons/health", "icons/sword"};
    for (int i = 0; i < 2000; ++i) {
        SceneObject& object = World::NewObject("Sprite", &parent);
        object.Transform().SetLocalPosition({float(i % 50) * 25 - 612, float(i / 50) * 17.5f - 341, 0});
        auto& sprite = object.AddComponent<UISprite>();
        sprite.SetSprite(pictures[i % std::size(pictures)]);
        sprite.SetSize({24, 24});
    }
    for (int i = 0; i < 200; ++i) {
        SceneObject& object = World::NewObject("Label", &parent);
        object.Transform().SetLocalPosition({float(i % 10) * 125 - 562, float(i / 10) * 35 - 332, 0});
        object.AddComponent<UIText>().SetText("Label number " + std::to_string(i));
    }
}

}  // namespace

int main() {
    Window::Open({.IsOffscreen = true});
    if (!Graphics::Start()) return 1;
    RegisterStageComponents();
    RegisterTemplateFiles();
    Transform& all = World::NewObject("All", &Prefab("kit/Root").Instantiate()->Transform()).Transform();
    Populate(all);
    Measure("still", [] {});
    Measure("moving", [&] { all.SetLocalPosition(all.LocalPosition() + Vector3::Right * .1f); });
    // The worst case: pictures of two pages that cover each other in every row.
    for (size_t i = 0; i < 2000; i += 4)
        all.Children()[i]->SceneObject().Component<UISprite>()->SetSprite("kit/token-win");
    Measure("mixed", [] {});
    World::Clear();
    Graphics::Stop();
    Window::Close();
}
