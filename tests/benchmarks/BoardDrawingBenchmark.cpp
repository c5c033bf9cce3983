// Draws the study of the board in several states and prints what a frame costs; with a folder, it leaves a
// picture of each there. Without a GPU the aim is 25 ms while the camera moves and 8 ms while it stands.

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>

#include "stage/StageComponents.h"
#include "stage/render/Graphics.h"
#include "stage/render/QualitySettings.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/render/post/ColorGrade.h"
#include "stage/render/post/PostProcessing.h"
#include "stage/templates/Component.h"
#include "stage/templates/TemplateFiles.h"
#include "stage/window/FrameLoop.h"
#include "stage/window/Window.h"
#include "vantle/resources/Template.h"

namespace {

using namespace Vantle;

std::filesystem::path pictureFolder;

void Measure(
    const char* name, int frames = 21, const std::function<void()>& change = [] {}) {
    std::vector<double> times, work;  // the work of all cores tells most on a busy machine
    for (int frame = 0; frame < frames; ++frame) {
        change();
        FrameLoop::Update();
        const auto start = std::chrono::steady_clock::now();
        const std::clock_t workBefore = std::clock();
        Graphics::DrawFrame();
        Graphics::Finish();
        work.push_back(1000. * double(std::clock() - workBefore) / CLOCKS_PER_SEC);
        times.push_back(
            std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    std::ranges::sort(times);
    std::ranges::sort(work);
    std::printf("%-8s least %5.1f ms, median %5.1f ms, work %5.1f ms, %3d draw calls, %6d triangles\n", name,
                times.front(), times[times.size() / 2], work[work.size() / 2],
                Graphics::LastFrame().DrawCalls, Graphics::LastFrame().Triangles);
    if (!pictureFolder.empty()) Graphics::Capture().SavePng(pictureFolder / (std::string(name) + ".png"));
}

void MeasureAll(PostProcessing& effects) {
    Transform& camera = effects.Transform();
    PostProcessingProfile& profile = effects.Profile;
    ShaderProperties& globals = Shader::Globals();
    Measure("still");
    Measure("moving", 21, [&] { camera.SetPosition(camera.Position() + Vector3::Right * .002f); });

    globals.SetFloat("_Rot", 4);
    Measure("dusk", 20,
            [&] { globals.SetFloat("_TimeOfDayBlend", globals.GetFloat("_TimeOfDayBlend") + .05f); });
    Measure("night");
    globals.SetFloat("_TimeOfDayBlend", 0);

    const TexturePtr lookup = ColorGrade{.Saturation = .4f}.MakeLookupTexture();
    profile.Chromatica = {{true, true, {lookup, lookup}}};
    Measure("graded");
    profile = {};
    profile.Blur.Enabled = true;
    Measure("blurred");
    profile = {};

    camera.SetPosition({-.2f, 8.6f, 14.6f});
    camera.SetRotation(Quaternion::Euler(33, 184, 0));
    World::FindByName("Guard 1")
        ->Transform()
        .FindChild("Figure")
        ->SceneObject()
        .Component<ModelRenderer>()
        ->SetAlpha(.4f);
    Measure("close", 21, [&] { camera.SetPosition(camera.Position() + Vector3::Right * .002f); });
    QualitySettings::SetQualityLevel("GRAPHICSOPTIONSHIGH_NAME");
    profile.TiltShift.Enabled = true;
    profile.TiltShift.Settings.FocalPoint = 13.5f;
    Measure("fine", 2);
}

}  // namespace

int main(int count, char** arguments) {
    if (count > 1) pictureFolder = arguments[1];
    Window::Open({.IsOffscreen = true});
    if (!Graphics::Start()) return 1;
    RegisterStageComponents();
    RegisterTemplateFiles();
    Template::Load("studies/Board")->Instantiate();
    MeasureAll(*World::Find<PostProcessing>());
    World::Clear();
    Graphics::Stop();
    Window::Close();
}
