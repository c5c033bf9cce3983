/*
 * Gives rendering tests an offscreen window, running graphics and a fresh camera, and lets them
 * compare single pixels with expected colours. The window and the graphics are shared by a whole
 * suite, while the world, the shader globals and the quality settings are reset after each test.
 * Tests add objects, call Seen to draw and sample a frame, and judge the colour with Resembles.
 */
#pragma once

#include <gtest/gtest.h>

#include "stage/render/Camera.h"
#include "stage/render/Graphics.h"
#include "stage/render/MeshRenderer.h"
#include "stage/render/QualitySettings.h"
#include "stage/window/Screen.h"
#include "stage/window/Window.h"
#include "vantle/scene/World.h"

namespace Vantle {

// A small screen without a display, and a camera that sees the square from -1 to 1 from z = -5.
class Studio : public testing::Test {
protected:
    static constexpr int Size = 128;

    // The window has to be open before the graphics start, and the teardown goes the opposite way.
    static void SetUpTestSuite() {
        Window::Open({.Width = Size, .Height = Size, .IsOffscreen = true});
        ASSERT_TRUE(Graphics::Start());
    }
    static void TearDownTestSuite() {
        Graphics::Stop();
        Screen::SetResolution(1280, 720, false);
        Window::Close();
    }
    void TearDown() override {
        World::Clear();
        // Globals and quality settings outlive the world's objects, so without this one test's
        // snow or shadow quality would show in the next.
        Shader::Globals() = {};
        QualitySettings::Current() = {};
    }

    template <class T>
    static T& Add(const Vector3& position = {}) {
        SceneObject& object = World::NewObject("Thing");
        object.Transform().SetPosition(position);
        return object.AddComponent<T>();
    }
    static Camera& AddCamera() {
        auto& camera = Add<Camera>({0, 0, -5});
        camera.Orthographic = true;
        camera.OrthographicSize = 1;
        return camera;
    }
    static MeshRenderer& AddSquare(const Color& color, const Vector3& position = {}) {
        auto& square = Add<MeshRenderer>(position);
        square.Material().SetMainColor(color);
        return square;
    }
    // What the camera shows at a point of the world.
    Color32 Seen(const Vector3& point = {}) const {
        const Vector3 pixel = View.WorldToScreenPoint(point);
        // The capture comes first even when there is a target, because it is what draws the frame
        // that ReadPixels then reads. With 128 pixels for 2 units, x = .8 lands at 64 + 51.2 and
        // is cut to column 115.
        const Image screen = Graphics::Capture();
        return (View.Target ? View.Target->ReadPixels() : screen).At(int(pixel.x), int(pixel.y));
    }
    // Unlike the screen, it knows what hides what.
    void GiveDepth() { View.Target = std::make_shared<RenderTexture>(Size, Size); }

    // Made with the fixture, so a camera exists before the test body runs, and TearDown clears it
    // together with the world.
    Camera& View = AddCamera();
};

// The largest gap of a single channel counts, alpha included: (10, 20, 30, 255) and (12, 20, 25,
// 255) differ by 5, too much for the default tolerance of 3.
inline int Difference(Color32 a, Color32 b) {
    return std::max({std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b), std::abs(a.a - b.a)});
}

inline testing::AssertionResult Resembles(Color32 seen, Color32 expected, int tolerance = 3) {
    // The plus signs turn the channels into ints, so that a failure prints numbers and not
    // characters.
    return testing::AssertionResult(Difference(seen, expected) <= tolerance)
           << "seen: " << +seen.r << ' ' << +seen.g << ' ' << +seen.b << ' ' << +seen.a;
}

}  // namespace Vantle
